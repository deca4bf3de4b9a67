/*
 * Keeps the prototypes in a map by name and runs the set-up passes over them. The constructor
 * hands the empty registry to the catalogue function, which can fill it through addDef and
 * createStaticEntity. Lookups hand out the shared prototype itself, not a copy, so a change made
 * through one shows in the registry. Each pass walks the map in name order and leaves the work to
 * the entity, its image or its shapes.
 */
#include "entities/definitions/ElementEntityDefs.h"

#include "entities/ElementEntity.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/look/WavyImage.h"
#include "graphics/images/ImageMaps.h"
#include "world/physics/ShapeDefs.h"

ElementEntityDefs::ElementEntityDefs()
{
    // Cleared before the build, because the catalogue may set it through
    // setAICategoriesFromStrings; it is static and would otherwise keep the value of an earlier
    // registry.
    gooAIcategory = -1;
    if (buildCatalogue)
        buildCatalogue(*this);
}

void ElementEntityDefs::addDef(const std::shared_ptr<ElementEntity>& definition)
{
    definitions[definition->getName()] = definition;
}

std::shared_ptr<ElementEntity> ElementEntityDefs::getDef(const std::string& name) const
{
    const auto found = definitions.find(name);
    return found != definitions.end() ? found->second : nullptr;
}

void ElementEntityDefs::createStaticEntity(const std::string& name,
                                           const std::string& displayNameKey,
                                           const std::string& cellName,
                                           const BGUI::Colour& effectColour,
                                           const std::string& eatenSound, bool reactsToAll)
{
    const auto definition = std::make_shared<ElementEntity>();
    definition->setName(name, true);
    definition->setDisplayNameFromTable(displayNameKey);
    if (!eatenSound.empty())
        definition->setEatenSound(eatenSound);
    definition->setSpriteImage(BGUI::ImageMaps::instance().getPair(cellName));
    definition->createSpriteFromVars();
    definition->setStaticBody(true);
    if (reactsToAll)
        definition->addEntityReactionAllEntities(Condition::all, EntityReaction::none,
                                                 ContactKind::body);
    definition->setEffectColour(effectColour);

    // Definition and kind share one name. The kind list holds the same object as the registry, so
    // the number that initDefs sets later reaches this definition.
    EatenEntityDefs::instance().addAndSetEaten(name, definition);
    addDef(definition);
}

std::shared_ptr<LevelEntity> ElementEntityDefs::findDefinition(const std::string& name) const
{
    return getDef(name);
}

std::shared_ptr<LevelEntity> ElementEntityDefs::createPlainEntity() const
{
    return std::make_shared<ElementEntity>();
}

void ElementEntityDefs::setAICategoriesFromStrings()
{
    for (const auto& [name, definition] : definitions)
        definition->setAICategoriesFromStrings();
    // Read after the loop has passed over the shark too; without a definition of that name the
    // value stays as it was.
    if (const std::shared_ptr<ElementEntity> shark = getDef("shark"))
        gooAIcategory = shark->getAICategory();
}

void ElementEntityDefs::initializeAnimatingEntities()
{
    for (const auto& [name, definition] : definitions)
        definition->initializeAnimatingEntity();
}

void ElementEntityDefs::initializeWavyImages()
{
    for (const auto& [name, definition] : definitions)
        if (WavyImage* const image = definition->getWavyImage())
            image->initialize();
}

void ElementEntityDefs::calcSizeAndCoverage()
{
    for (const auto& [name, definition] : definitions)
        definition->calcSizeAndCoverage();
}

void ElementEntityDefs::calcDiameters()
{
    for (const auto& [name, definition] : definitions)
        definition->calcDiameter();
}

void ElementEntityDefs::generateSmallScaleShapes()
{
    for (const auto& [name, definition] : definitions) {
        definition->getCollisionShapes().generateSmallScale();
        definition->getMouthShapes().generateSmallScale();
    }
}
