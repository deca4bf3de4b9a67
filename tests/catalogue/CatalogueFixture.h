/*
 * Gives a test the shared definition registry, a toolkit of the chosen screen size and a log
 * capture.
 */
#pragma once

#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "support/LogCapture.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

// An empty registry of definitions over the game's own data.
class CatalogueFixture : public testing::Test {
protected:
    explicit CatalogueFixture(host::Size screen = {1024, 768}) : toolkit(screen) {}

    // An unknown name makes at() throw, so the test fails there.
    ElementEntity& def(const std::string& name) const { return *defs.getDefs().at(name); }

    support::Toolkit toolkit;
    support::LogCapture log;
    ElementEntityDefs& defs = ElementEntityDefs::instance();
};
