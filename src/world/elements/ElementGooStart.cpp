/*
 * Keeps a starting creature's width and area in step, and loads and saves them with the game modes
 * it serves. A small table turns the creature's number into a name, and the name finds the
 * definition that converts between width and area. The creature must therefore be chosen before a
 * size is set; a later change of number does not recompute either value.
 */
#include "world/elements/ElementGooStart.h"

#include "core/files/XmlElement.h"
#include "world/EntityDefinitions.h"
#include "world/LevelServices.h"
#include "world/elements/LevelEntity.h"

#include <algorithm>
#include <array>

namespace {

struct Creature {
    const char* name;
    int partner;
};
// The position in this table is the creature's number, which is also what writeXML saves, so
// reordering changes the meaning of saved levels. The partner is another position here: dolphin
// leads to shark, shark to goldfish, goldfish to dolphin.
constexpr std::array<Creature, 3> creatures = {{{"dolphin", 1}, {"shark", 2}, {"goldfish", 0}}};
// Its partner, 2, is a real entry, so an unknown creature still gets goldfish as partner.
constexpr Creature unknownCreature = {"none", 2};

const Creature& creatureOf(int index)
{
    // Numbers are stored unchecked by the setter and by readXML, so the range is checked here.
    return index >= 0 && index < static_cast<int>(creatures.size()) ? creatures[index]
                                                                    : unknownCreature;
}

std::shared_ptr<LevelEntity> definitionOf(const ElementGooStart& start) // or none
{
    const EntityDefinitions* entities = levelServices.entities;
    return entities ? entities->findDefinition(start.getEntityTypeString()) : nullptr;
}

}

void ElementGooStart::setWidth(double newWidth)
{
    // The width is kept even when no definition is found; the area then stays as it was.
    BoxElement::setWidth(newWidth);
    if (const std::shared_ptr<LevelEntity> creature = definitionOf(*this))
        area = creature->widthToArea(newWidth);
}

void ElementGooStart::setArea(double newArea)
{
    area = std::max(0.0, newArea);
    // The base version is called because this class's own setWidth would compute the area again
    // from the width.
    if (const std::shared_ptr<LevelEntity> creature = definitionOf(*this))
        BoxElement::setWidth(creature->areaToWidth(area));
}

std::string ElementGooStart::convertEntityType(int index)
{
    return creatureOf(index).name;
}

int ElementGooStart::getDefaultPartnerEntity() const
{
    return creatureOf(entityType).partner;
}

std::string ElementGooStart::getDefaultPartnerEntityString() const
{
    return convertEntityType(getDefaultPartnerEntity());
}

void ElementGooStart::readXML(BGUI::XmlElement& element)
{
    // Position and area restart from these defaults, while the creature and the mode flags are not
    // reset before reading.
    pos = {0, 0};
    double newArea = 10;
    element.queryDoubleAttribute("x", pos.x);
    element.queryDoubleAttribute("y", pos.y);
    element.queryDoubleAttribute("area", newArea);
    element.queryIntAttribute("entitytype", entityType); // the width of an area depends on it
    setArea(newArea);
    // setArea changes the width but does not itself set the height, so it is copied from the width
    // here.
    calcOtherVars();

    element.queryBoolAttribute("singleplayer", singlePlayer);
    element.queryBoolAttribute("multiplayer1", multiPlayer1);
    element.queryBoolAttribute("multiplayer2", multiPlayer2);
    BoxElement::readXML(element);
}

void ElementGooStart::writeXML(BGUI::XmlElement& element) const
{
    element.setDoubleAttribute("x", pos.x);
    element.setDoubleAttribute("y", pos.y);
    element.setDoubleAttribute("area", area);
    element.setBoolAttribute("singleplayer", singlePlayer);
    element.setBoolAttribute("multiplayer1", multiPlayer1);
    element.setBoolAttribute("multiplayer2", multiPlayer2);
    element.setAttribute("entitytype", entityType);
    BoxElement::writeXML(element);
}

void ElementGooStart::writeFlashXML(BGUI::XmlElement& element) const
{
    // Unlike writeXML, this leaves out the modes, the creature and the base class's data.
    element.setDoubleAttribute("x", pos.x);
    element.setDoubleAttribute("y", pos.y);
    element.setDoubleAttribute("area", area);
    element.setAttribute("shadowx", 3);
    element.setAttribute("shadowy", 3);
}

std::shared_ptr<Element> ElementGooStart::clone() const
{
    return std::make_shared<ElementGooStart>(*this);
}
