/*
 * Handles a named region made of a box and shapes: it picks random points inside, converts to
 * another level's coordinates, loads, saves and shows an overlay. Shape points are scaled by the
 * width and moved by the position, so both must be current before a point is asked for. The XML
 * and binary readers each pair with a writer.
 */
#include "world/elements/ElementDefinedArea.h"

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "core/math/Colour.h"
#include "profile/DeveloperSwitches.h"
#include "world/MultiLevel.h"

BGUI::Vector2d ElementDefinedArea::getRandomPoint() const
{
    // With the position at (100, 50) and a width of 200, the shape point (0.5, 0) becomes (200,
    // 50).
    return pos + getShapeDefs()->getRandomPoint() * getWidth();
}

void ElementDefinedArea::convertOldToCurrent(const MultiLevel& levels)
{
    // The position is converted as a point, the width as a distance.
    setPos(levels.oldToCurrentLevelPoint(pos));
    setWidth(levels.oldToCurrentLevelDistance(getWidth()));
}

void ElementDefinedArea::readXML(BGUI::XmlElement& element)
{
    element.queryStringAttribute("name", name);
    readBox(element);
    readShapes(element);
    ShapedElement::readXML(element);
}

void ElementDefinedArea::writeXML(BGUI::XmlElement& element) const
{
    element.setAttribute("name", name);
    writeBox(element);
    writeShapes(element);
    ShapedElement::writeXML(element);
}

void ElementDefinedArea::readBinary(BGUI::BinaryFile& file, LevelRecords&)
{
    // Binary fields carry no names, so this order must match writeBinary: name, box, shapes, draw
    // priority.
    name = file.readString();
    readBox(file);
    readShapes(file);
    setDrawPriority(file.readInt());
}

void ElementDefinedArea::writeBinary(BGUI::BinaryFile& file, LevelRecords&) const
{
    file.writeString(name);
    writeBox(file);
    writeShapes(file);
    file.writeInt(getDrawPriority());
}

void ElementDefinedArea::draw(const SpriteToScreen& mapping)
{
    if (developerSwitches.showCollisionInfo)
        drawShapes(mapping, {1, 0.6f, 0.6f, 0.3f});
}

std::shared_ptr<Element> ElementDefinedArea::clone() const
{
    return std::make_shared<ElementDefinedArea>(*this);
}
