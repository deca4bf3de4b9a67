/*
 * Moves, scales, rotates, loads, saves and draws a named spline together with its handle. The
 * control points are in world coordinates, so each transformation of the handle is applied to them
 * too, through changePoints. Loading a binary level also adds this path's samples to a count in
 * the shared records, which limits what a whole level may use.
 */
#include "world/elements/ElementPath.h"

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "graphics/ShapesCanvas.h"
#include "profile/DeveloperSwitches.h"
#include "world/LevelRecords.h"

using BGUI::SplinePoint;
using BGUI::Vector2d;

namespace {

// For all paths of a level, where a few bytes can ask for megabytes. That is 3 million px of path.
constexpr std::size_t mostSamplesInLevel = 1'000'000;

}

// Takes each point out as a copy, changes it and puts it back. The path is segmented once at the
// end, when all the points are in place.
template <class Change>
void ElementPath::changePoints(const Change& change)
{
    for (int i = 0; i < path.getNumSplinePoints(); ++i) {
        SplinePoint point = path.getSplinePoint(i);
        change(point);
        path.setSplinePoint(i, point);
    }
    path.segmentPath();
}

void ElementPath::setPos(const Vector2d& newPos)
{
    // The shift must be computed before pos is overwritten. Moving the handle from (10, 10) to
    // (15, 10) takes a point at (40, 20) to (45, 20).
    const Vector2d shift = newPos - pos;
    changePoints([&](SplinePoint& point) { point.pos += shift; });
    pos = newPos;
}

void ElementPath::scaleFromCurrent(double factor)
{
    BoxElement::scaleFromCurrent(factor);
    changePoints([&](SplinePoint& point) {
        // The handle is the fixed centre: with it at x = 100 and a factor of 2, a point at 130
        // goes to 160. The coefficients are offsets, not places, so they are only multiplied.
        point.pos = pos + (point.pos - pos) * factor;
        point.coefIn *= factor;
        point.coefOut *= factor;
    });
}

void ElementPath::rotateFromCurrent(double degrees)
{
    changePoints([&](SplinePoint& point) {
        // Rotation needs the point relative to the handle; the coefficients are directions already
        // and turn without being shifted.
        Vector2d fromHandle = point.pos - pos;
        fromHandle.rotatePoint(degrees);
        point.pos = pos + fromHandle;
        point.coefIn.rotatePoint(degrees);
        point.coefOut.rotatePoint(degrees);
    });
}

void ElementPath::readXML(BGUI::XmlElement& element)
{
    element.queryStringAttribute("name", name);
    readBox(element);
    element.resetIterateChildren();
    // Without a path child the current route stays.
    if (BGUI::XmlElement child = element.iterateChildren("path"))
        path.readXML(child);
    BoxElement::readXML(element);
}

void ElementPath::writeXML(BGUI::XmlElement& element) const
{
    element.setAttribute("name", name);
    writeBox(element);
    BGUI::XmlElement child("path");
    path.writeXML(child);
    element.insertEndChild(child);
    BoxElement::writeXML(element);
}

void ElementPath::readBinary(BGUI::BinaryFile& file, LevelRecords& records)
{
    name = file.readString();
    readBox(file);
    // A byte other than 1 means no path data follows, and the draw priority is read next.
    if (file.readUnsignedChar() == 1)
        path.readBinary(file, records.version);
    setDrawPriority(file.readInt());

    // The total carries over from path to path. If 999,000 samples are counted and this path has
    // 1,500, the sum of 1,000,500 fails the file; exactly 1,000,000 still passes.
    records.pathSamples += path.getSamples().size();
    if (records.pathSamples > mostSamplesInLevel)
        file.setFailed();
}

void ElementPath::writeBinary(BGUI::BinaryFile& file, LevelRecords& records) const
{
    file.writeString(name);
    writeBox(file);
    // The marker that readBinary expects before path data.
    file.writeUnsignedChar(1);
    path.writeBinary(file, records.version);
    file.writeInt(getDrawPriority());
}

void ElementPath::drawPath(const SpriteToScreen& mapping, const BGUI::Colour& colour)
{
    BGUI::ShapesCanvas canvas(&mapping);
    path.draw(canvas, colour);
}

void ElementPath::draw(const SpriteToScreen& mapping)
{
    if (!developerSwitches.showPaths)
        return;
    drawBox(mapping, 0.25);
    drawPath(mapping, {1, 1, 1, 1});
}

void ElementPath::drawSelected(const SpriteToScreen& mapping)
{
    // The selection shows whatever the developer switch says, unlike draw.
    drawPath(mapping, {0, 1, 0, 0.35f});
}

std::shared_ptr<Element> ElementPath::clone() const
{
    return std::make_shared<ElementPath>(*this);
}
