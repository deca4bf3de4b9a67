#pragma once

#include "audio/SoundEffectSystem.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "entities/definitions/EntityAICategories.h"
#include "graphics/skeleton/SkeletonManager.h"
#include "support/LogCapture.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

// An empty registry of definitions over the game's own data.
class CatalogueFixture : public testing::Test {
protected:
    explicit CatalogueFixture(host::Size screen = {1024, 768}) : toolkit(screen) {}
    ~CatalogueFixture() override
    {
        ElementEntityDefs::deleteInstance();
        EatenEntityDefs::deleteInstance();
        EntityAICategories::deleteInstance();
        SkeletonManager::deleteInstance();
        SoundEffectSystem::deleteInstance();
    }

    ElementEntity& def(const std::string& name) const { return *defs.getDefs().at(name); }

    support::Toolkit toolkit;
    support::LogCapture log;
    ElementEntityDefs& defs = ElementEntityDefs::instance();
};
