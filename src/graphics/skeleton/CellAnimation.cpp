/*
 * Reads, writes and evaluates the keyframes that tint and scale a cell. The frames are stored and
 * searched by KeyFrames; this code adds the layout of one frame in both file formats and the
 * mixing of two neighbouring frames. Both getters start from getFramesAndRatio, whose null
 * pointers tell them that there are no frames or that one frame holds.
 */
#include "graphics/skeleton/CellAnimation.h"

namespace {

// The element names in the file, in the order of CornerColours, since both are walked with the
// same index.
constexpr std::array cornerNames = {"p1col", "p2col", "p3col", "p4col"};

void readColour(BGUI::XmlElement& element, const char* name, BGUI::Colour& colour)
{
    // Starts the search from the first child again, so the colours may stand in any order. A
    // colour without an element keeps its value.
    element.resetIterateChildren();
    if (const BGUI::XmlElement child = element.iterateChildren(name))
        colour.readXML(child);
}

void writeColour(BGUI::XmlElement& element, const char* name, const BGUI::Colour& colour)
{
    BGUI::XmlElement child(name);
    colour.writeXML(child);
    element.insertEndChild(child);
}

}

void CellAnimationFrame::readXML(BGUI::XmlElement& element)
{
    element.queryFloatAttribute("time", time);
    element.queryFloatAttribute("scalex", scale.x);
    element.queryFloatAttribute("scaley", scale.y);
    readColour(element, "overallcol", colour);
    for (std::size_t i = 0; i < corners.size(); ++i)
        readColour(element, cornerNames[i], corners[i]);
}

void CellAnimationFrame::writeXML(BGUI::XmlElement& element) const
{
    element.setFloatAttribute("time", time);
    element.setFloatAttribute("scalex", scale.x);
    element.setFloatAttribute("scaley", scale.y);
    writeColour(element, "overallcol", colour);
    for (std::size_t i = 0; i < corners.size(); ++i)
        writeColour(element, cornerNames[i], corners[i]);
}

// The order and the two colour formats must match writeBinary. A change in size must also change
// CellAnimationFrame::bytes, which KeyFrames passes to readCount.
void CellAnimationFrame::readBinary(BGUI::BinaryFile& file)
{
    time = file.readFloat();
    scale.x = file.readFloat();
    scale.y = file.readFloat();
    colour.readBinary(file);
    for (BGUI::Colour& corner : corners)
        corner.readBinaryFloat(file);
}

void CellAnimationFrame::writeBinary(BGUI::BinaryFile& file) const
{
    file.writeFloat(time);
    file.writeFloat(scale.x);
    file.writeFloat(scale.y);
    colour.writeBinary(file);
    for (const BGUI::Colour& corner : corners)
        corner.writeBinaryFloat(file);
}

BGUI::Vector2df CellAnimation::getScaleAtTime(float time) const
{
    const auto [first, second, ratio] = getFramesAndRatio(time);
    if (!first)
        return {1, 1};
    if (!second)
        return first->scale;
    // With frames at 0.2 and 0.8, time 0.9 lies between the last frame and the first: 0.1 of a
    // span of 0.4, so the ratio is 0.25 and the scale is three quarters the last frame's.
    return first->scale * (1 - ratio) + second->scale * ratio;
}

CornerColours CellAnimation::getCornerColoursAtTime(float time) const
{
    const auto [first, second, ratio] = getFramesAndRatio(time);
    if (!first)
        return {};

    const auto blend = [&](const BGUI::Colour& from, const BGUI::Colour& to) {
        return from * (1 - ratio) + to * ratio;
    };
    // Where one frame holds, it is blended with itself, which leaves its values as they are.
    const CellAnimationFrame& to = second ? *second : *first;
    const BGUI::Colour colour = blend(first->colour, to.colour);
    CornerColours corners;
    // Corners and overall colour are blended separately and then multiplied. If both go from 0 to
    // 1, halfway gives 0.5 * 0.5 = 0.25.
    for (std::size_t i = 0; i < corners.size(); ++i)
        corners[i] = blend(first->corners[i], to.corners[i]) * colour;
    return corners;
}
