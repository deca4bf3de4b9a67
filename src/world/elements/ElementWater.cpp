/*
 * Stores the description of one body of water, edits its rectangle, and loads, saves and overlays
 * it. The two corners are offsets from the position, so moving the handle moves the water without
 * touching them. Setting or reading corners ends in orderCorners, which lets other code rely on
 * topLeft holding the smaller coordinates. The binary form carries all the settings, while the XML
 * written here has only the name, box and corners besides what the base class adds.
 */
#include "world/elements/ElementWater.h"

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "graphics/Shapes.h"
#include "graphics/SpriteToScreen.h"
#include "profile/DeveloperSwitches.h"

#include <utility>

using BGUI::Vector2d;

// Each axis is handled alone, so corners may trade one coordinate and keep the other: (50, 10) and
// (20, 40) become (20, 10) and (50, 40).
void ElementWater::orderCorners()
{
    if (topLeft.x > bottomRight.x)
        std::swap(topLeft.x, bottomRight.x);
    if (topLeft.y > bottomRight.y)
        std::swap(topLeft.y, bottomRight.y);
}

void ElementWater::setTopLeft(const Vector2d& corner)
{
    // Going past the other corner changes both. With corners at x = 0 and x = 100, setting the
    // left one to 120 leaves 100 on the left and 120 on the right.
    topLeft = corner;
    orderCorners();
}

void ElementWater::setBottomRight(const Vector2d& corner)
{
    bottomRight = corner;
    orderCorners();
}

void ElementWater::scaleFromCurrent(double factor)
{
    BoxElement::scaleFromCurrent(factor);
    // Being relative to the position, the corners scale by plain multiplication. They stay in
    // order as long as the factor is not negative.
    topLeft *= factor;
    bottomRight *= factor;
}

void ElementWater::setDebrisVisible(int kind, bool on)
{
    // The array's index operator does not check bounds, so the number is tested first.
    if (kind >= 0 && kind < static_cast<int>(debrisVisible.size()))
        debrisVisible[kind] = on;
}

bool ElementWater::getDebrisVisible(int kind) const
{
    // The range tests must stay before the lookup: && stops at the first false one, and the array
    // is not touched.
    return kind >= 0 && kind < static_cast<int>(debrisVisible.size()) && debrisVisible[kind];
}

void ElementWater::readXML(BGUI::XmlElement& element)
{
    element.queryStringAttribute("name", name);
    readBox(element);
    // Cleared first, so that a missing attribute gives 0 and not a coordinate from before.
    topLeft = {0, 0};
    bottomRight = {0, 0};
    element.queryDoubleAttribute("x1", topLeft.x);
    element.queryDoubleAttribute("y1", topLeft.y);
    element.queryDoubleAttribute("x2", bottomRight.x);
    element.queryDoubleAttribute("y2", bottomRight.y);
    // A file may hold crossed corners, and the fields were filled directly, without the setters.
    orderCorners();
    BoxElement::readXML(element);
}

void ElementWater::writeXML(BGUI::XmlElement& element) const
{
    element.setAttribute("name", name);
    writeBox(element);
    element.setDoubleAttribute("x1", topLeft.x);
    element.setDoubleAttribute("y1", topLeft.y);
    element.setDoubleAttribute("x2", bottomRight.x);
    element.setDoubleAttribute("y2", bottomRight.y);
    BoxElement::writeXML(element);
}

void ElementWater::readBinary(BGUI::BinaryFile& file, LevelRecords&)
{
    // The fields have no tags, so their order and types must match writeBinary exactly; one field
    // too many or too few shifts everything after it.
    name = file.readString();
    drawSkyBackground = file.readBoolean();
    delayDrawBackground = file.readBoolean();
    skyBottomOffsetY = file.readDouble();
    skyHeightWorld = file.readDouble();
    drawWaterBackground = file.readBoolean();
    waterDepthWorld = file.readDouble();
    drawFrontWater = file.readBoolean();
    drawBackWater = file.readBoolean();
    fadeEdges = file.readBoolean();
    waveSize = file.readDouble();
    debrisScale = file.readDouble();
    lightRay1 = file.readBoolean();
    lightRay2 = file.readBoolean();
    waterType = file.readInt();
    // One boolean for each kind, with no count stored. The array's size is thus part of the file
    // format, and a fourth kind would misplace the box and all that follows.
    for (bool& visible : debrisVisible)
        visible = file.readBoolean();

    readBox(file);
    topLeft.x = file.readDouble();
    topLeft.y = file.readDouble();
    bottomRight.x = file.readDouble();
    bottomRight.y = file.readDouble();
    orderCorners();
    setDrawPriority(file.readInt());
}

void ElementWater::writeBinary(BGUI::BinaryFile& file, LevelRecords&) const
{
    // Change this sequence only together with readBinary.
    file.writeString(name);
    file.writeBoolean(drawSkyBackground);
    file.writeBoolean(delayDrawBackground);
    file.writeDouble(skyBottomOffsetY);
    file.writeDouble(skyHeightWorld);
    file.writeBoolean(drawWaterBackground);
    file.writeDouble(waterDepthWorld);
    file.writeBoolean(drawFrontWater);
    file.writeBoolean(drawBackWater);
    file.writeBoolean(fadeEdges);
    file.writeDouble(waveSize);
    file.writeDouble(debrisScale);
    file.writeBoolean(lightRay1);
    file.writeBoolean(lightRay2);
    file.writeInt(waterType);
    for (const bool visible : debrisVisible)
        file.writeBoolean(visible);

    writeBox(file);
    file.writeDouble(topLeft.x);
    file.writeDouble(topLeft.y);
    file.writeDouble(bottomRight.x);
    file.writeDouble(bottomRight.y);
    file.writeInt(getDrawPriority());
}

void ElementWater::draw(const SpriteToScreen& mapping)
{
    if (!developerSwitches.showWaterInfo)
        return;
    // The handle's box fades with the view: an opacity of 0.5 gives 0.125.
    drawBox(mapping, 0.25 * mapping.getOpacity());
    // The rectangle is drawn through the world mapping, so the relative corners need the position
    // added.
    const Vector2d from = getWorldTopLeft();
    const Vector2d to = getWorldBottomRight();
    BGUI::Shapes::instance().drawFillRect(&mapping, from.x, from.y, to.x, to.y, 0, 0, 1, 0.5);
}

std::shared_ptr<Element> ElementWater::clone() const
{
    return std::make_shared<ElementWater>(*this);
}
