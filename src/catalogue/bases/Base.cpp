/*
 * Builds an entity from each row of the base tables and registers it, and looks up a row by its
 * name. An entity is put together from the general to the particular: name, sounds, colours and
 * look, then the settings and rules along the family chain, then those of the base itself. The
 * finished entity is entered under an eatable kind, unless its row is uncounted, and then as a
 * definition.
 */
#include "catalogue/bases/Base.h"

#include "entities/ElementEntity.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "entities/look/WavyImage.h"
#include "graphics/skeleton/SkeletonManager.h"
#include "host/Log.h"

namespace catalogue {
namespace {

void applyFamily(const Family& family, ElementEntity& entity)
{
    // The recursion reaches the top of the chain before anything is applied. For walker, steered
    // and its parents go first, and then walker adds its maxTilt of 0.
    if (family.parent)
        applyFamily(*family.parent, entity);
    family.settings.applyTo(entity);
    addRules(entity, family.rules);
}

std::unique_ptr<WavyImage> makeWavyImage(const char* cell, const Sway& values)
{
    auto wavy = std::make_unique<WavyImage>();
    wavy->setImage(cell);
    wavy->setGridSize(values.gridCells, values.gridCells);
    wavy->setControls(values.sway.frequency, values.sway.amount, values.sway.phase,
                      values.ripple.frequency, values.ripple.amount, values.ripple.phase);
    wavy->setNoEffectRatioY(values.stillPart);
    return wavy;
}

std::shared_ptr<Skeleton> findSkeleton(const char* name, const ElementEntity& entity)
{
    std::shared_ptr<Skeleton> skeleton = SkeletonManager::instance().getSkeleton(name);
    if (!skeleton)
        host::log(host::LogPriority::warning, "catalogue",
                  entity.getName() + " has no skeleton: \"" + name + "\" is missing");
    return skeleton;
}

void applyLook(const Look& look, ElementEntity& entity)
{
    // The last branch serves both skeleton types and is passed over when the skeleton is missing.
    // ownSkeleton gives the entity a Skeleton object of its own, made from the shared one.
    if (look.type == Look::image)
        entity.setSimpleImageName(look.name);
    else if (look.type == Look::swayingImage)
        entity.setWavyImage(makeWavyImage(look.name, look.sway));
    else if (const auto shared = findSkeleton(look.name, entity))
        entity.setSkeleton(look.type == Look::ownSkeleton ? std::make_shared<Skeleton>(*shared)
                                                          : shared);
    if (look.movingParts)
        entity.setSkeleton(findSkeleton(look.movingParts, entity));
}

ElementEntity::Pointer build(const Base& base)
{
    const auto entity = std::make_shared<ElementEntity>();
    // The name has to be set before the look, since findSkeleton quotes it in its warning.
    if (base.family.sharedCategory)
        entity->setNameCustomAICategory(base.name, base.family.sharedCategory);
    else
        entity->setName(base.name, true);
    entity->setDisplayNameFromTable(base.displayKey);

    if (base.eatenSound)
        entity->setEatenSound(base.eatenSound);
    if (base.colours.first)
        entity->setEffectColour(BGUI::Colour(base.colours.first));
    if (base.colours.second)
        entity->setSecondEffectColour(BGUI::Colour(base.colours.second));
    applyLook(base.look, *entity);

    applyFamily(base.family, *entity);
    base.settings.applyTo(*entity);
    // Added last, so a rule here for a named target with a size goes in front of the family's
    // rules and decides.
    addRules(*entity, base.rules);
    return entity;
}

}

const Base* findBase(std::string_view name)
{
    for (const Bases table : {playerBases, creatureBases, surfaceAndSkyBases, objectBases}) {
        const auto found = std::ranges::find(table, name, &Base::name);
        // The result points to the row inside its table, so the caller must not free it. If a name
        // occurred twice, the first table in the list would win.
        if (found != table.end())
            return &*found;
    }
    return nullptr;
}

void addBases(ElementEntityDefs& defs, Bases bases)
{
    for (const Base& base : bases) {
        const ElementEntity::Pointer entity = build(base);
        // fish_slider, for example, is entered under the existing kind "fish_base", while kid_base
        // is uncounted and becomes a definition without a kind.
        if (base.kind.type == Kind::own)
            EatenEntityDefs::instance().addAndSetEaten(base.getKindName(), entity);
        else if (base.kind.type == Kind::existing)
            EatenEntityDefs::instance().setEaten(base.getKindName(), entity);
        defs.addDef(entity);
    }
}

}
