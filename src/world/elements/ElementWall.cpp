/*
 * Decides which creatures a wall stops, builds its physics body and loads, saves and overlays it.
 * The type is a number in memory but a name in files, and one table converts both ways. A body
 * exists only after a world has been set and createB2Body called; from then on calcOtherVars
 * rebuilds it from the current position, angle, width and shapes.
 */
#include "world/elements/ElementWall.h"

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "core/math/Colour.h"
#include "graphics/SpriteToScreen.h"
#include "profile/DeveloperSwitches.h"
#include "world/elements/LevelEntity.h"

#include <array>

namespace {

struct WallKind {
    const char* name;
    int colourType; // on the overlay
};
// The order must follow the WallType enum, since the type is the index. The names are stored in
// levels: after renaming one, walls saved under the old name would load as everything.
constexpr std::array<WallKind, 3> kinds = {{{"goo_only", 5}, {"everything", 0}, {"edge", 4}}};

const WallKind* kindOf(int wallType) // or none
{
    return wallType >= 0 && wallType < static_cast<int>(kinds.size()) ? &kinds[wallType] : nullptr;
}

}

// The world is left out as well as the body, so createB2Body does nothing on a copy until
// setb2world gives it one.
ElementWall::ElementWall(const ElementWall& other) : ShapedElement(other), wallType(other.wallType)
{}

std::string ElementWall::wallTypeIntToString(int type)
{
    const WallKind* kind = kindOf(type);
    return kind ? kind->name : "";
}

int ElementWall::wallTypeStringToInt(const std::string& typeName)
{
    // kindOf returns null past the last entry, which ends the loop. For "edge" the third pass
    // matches and returns 2.
    for (int type = 0; const WallKind* kind = kindOf(type); ++type)
        if (typeName == kind->name)
            return type;
    return everything;
}

bool ElementWall::shouldCollideEntity(const LevelEntity& entity) const
{
    // This exemption comes before the type, so such an entity passes even an everything wall.
    if (entity.getNoWallReaction())
        return false;
    switch (wallType) {
    case gooOnly:
        return entity.isPlayer();
    case everything:
        return true;
    case edge:
        return !entity.getGoThroughEdge();
    // setWallType accepts any number; one outside the enum stops nothing.
    default:
        return false;
    }
}

void ElementWall::calcOtherVars()
{
    // Only an existing body is rebuilt, so a wall that has none, as in the editor, does not gain
    // one here.
    if (body)
        createB2Body();
}

void ElementWall::createB2Body()
{
    constexpr double damping = 4;
    constexpr double density = 1;
    constexpr double friction = 1;
    constexpr double restitution = 0;

    // Without a world this does nothing. The body gets the position, angle and width of this
    // moment, hence the rebuild after a change.
    if (world)
        body = getShapeDefs()->createB2Body(world, pos, getAngle(), false, damping, damping, *this,
                                            getWidth(), false, false, true, density, friction,
                                            restitution);
}

// If the record has no type, the wall keeps its current one.
void ElementWall::readWallType(const std::string& typeName)
{
    // A name that is present but unknown does change the wall: it becomes everything.
    if (!typeName.empty())
        wallType = wallTypeStringToInt(typeName);
}

void ElementWall::readXML(BGUI::XmlElement& element)
{
    readBox(element);
    // Stays empty if the attribute is missing, which readWallType takes as no type.
    std::string typeName;
    element.queryStringAttribute("walltype", typeName);
    readWallType(typeName);
    readShapes(element);
    ShapedElement::readXML(element);
}

void ElementWall::writeXML(BGUI::XmlElement& element) const
{
    writeBox(element);
    element.setAttribute("walltype", wallTypeIntToString(wallType));
    writeShapes(element);
    ShapedElement::writeXML(element);
}

void ElementWall::readBinary(BGUI::BinaryFile& file, LevelRecords&)
{
    // The same order as in writeBinary: box, type name, shapes, draw priority.
    readBox(file);
    readWallType(file.readString());
    readShapes(file);
    setDrawPriority(file.readInt());
}

void ElementWall::writeBinary(BGUI::BinaryFile& file, LevelRecords&) const
{
    writeBox(file);
    file.writeString(wallTypeIntToString(wallType));
    writeShapes(file);
    file.writeInt(getDrawPriority());
}

void ElementWall::draw(const SpriteToScreen& mapping)
{
    if (!developerSwitches.showCollisionInfo)
        return;
    const WallKind* kind = kindOf(wallType);
    // An unknown type shares colour 0 with everything.
    BGUI::Colour colour(kind ? kind->colourType : 0);
    // The overlay fades with the view: at an opacity of 0.5 its alpha is 0.15.
    colour.a = static_cast<float>(0.3 * mapping.getOpacity());
    drawShapes(mapping, colour);
}

std::shared_ptr<Element> ElementWall::clone() const
{
    return std::make_shared<ElementWall>(*this);
}
