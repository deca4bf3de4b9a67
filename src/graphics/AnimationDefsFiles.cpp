/*
 * Loads and saves the registered animation definitions as XML and as a binary file. The reading
 * and writing functions of a format must change together; the binary one has no field names, so
 * order and type alone tie a value to its field. Reading sets a definition's properties, adds its
 * frames and then normalizes the times, which needs all frames in place. Loaded definitions go
 * into the map defs and replace those of the same name. A frame names its picture either by cell
 * name or by image map and cell number.
 */
#include "graphics/AnimationDefs.h"

#include "core/BinaryFile.h"
#include "core/XmlDocument.h"
#include "graphics/ImageMaps.h"
#include "host/Log.h"

namespace BGUI {

namespace {

// How a frame of the binary file names its cell.
enum FrameKind { byCellName = 0, byImageMap = 1 };

// The least bytes that one takes in the binary file.
constexpr std::size_t smallestDefinition = 4 + 8 + 4 + 4 + 2 * 8 + 4 * 4 + 4;
// Counts a frame that goes by cell name, with an empty name: kind 4, string length 4, time 8, two
// flips 8, offsets 16, angle, scale and opacity 24, three more flags 12 and priority 4, together
// 80 bytes. A frame by image map also has a cell number. The sum must not exceed what writeFrame()
// can produce, so it has to shrink if a field is removed there.
constexpr std::size_t smallestFrame = 4 + 4 + 8 + 2 * 4 + 2 * 8 + 3 * 8 + 3 * 4 + 4;

void readFrame(const XmlElement& element, ImageMap* defaultMap, AnimationDef& definition)
{
    AnimationFrame frame;
    // Serves for a frame that gives no time of its own.
    frame.length = 1;
    element.queryDoubleAttribute("time", frame.length);
    element.queryBoolAttribute("flipx", frame.flipX);
    element.queryBoolAttribute("flipy", frame.flipY);
    element.queryDoubleAttribute("offsetx", frame.offsetX);
    element.queryDoubleAttribute("offsety", frame.offsetY);
    element.queryFloatAttribute("angle", frame.angle);
    element.queryFloatAttribute("scale", frame.scale);
    element.queryFloatAttribute("opacity", frame.opacity);
    element.queryBoolAttribute("interpolate", frame.interpolate);
    element.queryBoolAttribute("smoothin", frame.smoothIn);
    element.queryBoolAttribute("smoothout", frame.smoothOut);
    element.queryIntAttribute("priority", frame.priority);

    std::string cellName;
    // The query returns 0 when it finds the attribute. A cell name is enough by itself, so
    // imagemap and cell are not looked at then.
    if (element.queryStringAttribute("cellname", cellName) == 0) {
        definition.addFrame(cellName, frame);
        return;
    }
    std::string mapName;
    element.queryStringAttribute("imagemap", mapName);
    frame.imageMap = ImageMaps::get(mapName);
    // A frame whose own name yields no map takes the one of its definition, which can be null as
    // well.
    if (!frame.imageMap)
        frame.imageMap = defaultMap;
    element.queryIntAttribute("cell", frame.cell);
    definition.addFrame(frame);
}

AnimationDef readDefinition(XmlElement& element)
{
    bool looping = false;
    int priority = 0;
    double centerX = 0.5;
    double centerY = 0.5;
    int x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    double time = 1;
    std::string mapName;
    element.queryBoolAttribute("looping", looping);
    element.queryIntAttribute("priority", priority);
    element.queryDoubleAttribute("centerx", centerX);
    element.queryDoubleAttribute("centery", centerY);
    element.queryIntAttribute("extentx1", x1);
    element.queryIntAttribute("extentx2", x2);
    element.queryIntAttribute("extenty1", y1);
    element.queryIntAttribute("extenty2", y2);
    element.queryDoubleAttribute("time", time);
    element.queryStringAttribute("imagemap", mapName);

    AnimationDef definition;
    definition.setLooping(looping);
    definition.setPriority(priority);
    definition.setCustomCenterX(centerX);
    definition.setCustomCenterY(centerY);
    definition.setExtent(x1, x2, y1, y2);
    definition.setTime(time);

    // Only a fallback for readFrame(). writeXML() doesn't write this attribute; it names the map
    // on each frame that has no pair.
    ImageMap* defaultMap = ImageMaps::get(mapName);
    while (XmlElement frame = element.iterateChildren("frame"))
        readFrame(frame, defaultMap, definition);
    definition.normalizeTimes();
    return definition;
}

XmlElement writeFrame(const AnimationFrame& frame)
{
    XmlElement element("frame");
    // A pair is saved by its name, and readFrame() finds it again by that name; cell number and
    // map serve for frames without a pair.
    if (frame.pair) {
        element.setAttribute("cellname", ImageMaps::instance().getPairName(frame.pair));
    } else {
        element.setAttribute("cell", frame.cell);
        element.setAttribute("imagemap", ImageMaps::instance().getName(frame.imageMap));
    }
    element.setDoubleAttribute("time", frame.length);
    element.setBoolAttribute("flipx", frame.flipX);
    element.setBoolAttribute("flipy", frame.flipY);
    element.setDoubleAttribute("offsetx", frame.offsetX);
    element.setDoubleAttribute("offsety", frame.offsetY);
    element.setDoubleAttribute("angle", frame.angle);
    element.setDoubleAttribute("scale", frame.scale);
    element.setDoubleAttribute("opacity", frame.opacity);
    element.setBoolAttribute("interpolate", frame.interpolate);
    element.setBoolAttribute("smoothin", frame.smoothIn);
    element.setBoolAttribute("smoothout", frame.smoothOut);
    element.setAttribute("priority", frame.priority);
    return element;
}

void readFrame(BinaryFile& file, AnimationDef& definition)
{
    AnimationFrame frame;
    std::string cellName;
    const int kind = file.readInt();
    // What follows the kind differs: a name alone, or a cell number and then a map name. With any
    // other kind nothing is read here, and the frame is not added at the end.
    if (kind == byCellName) {
        cellName = file.readString();
    } else if (kind == byImageMap) {
        frame.cell = file.readInt();
        frame.imageMap = ImageMaps::get(file.readString());
    }
    frame.length = file.readDouble();
    frame.flipX = file.readBoolean();
    frame.flipY = file.readBoolean();
    frame.offsetX = file.readDouble();
    frame.offsetY = file.readDouble();
    frame.angle = static_cast<float>(file.readDouble());
    frame.scale = static_cast<float>(file.readDouble());
    frame.opacity = static_cast<float>(file.readDouble());
    frame.interpolate = file.readBoolean();
    frame.smoothIn = file.readBoolean();
    frame.smoothOut = file.readBoolean();
    frame.priority = file.readInt();

    if (kind == byCellName)
        definition.addFrame(cellName, frame);
    else if (kind == byImageMap)
        definition.addFrame(frame);
}

AnimationDef readDefinition(BinaryFile& file)
{
    AnimationDef definition;
    definition.setTime(file.readDouble());
    definition.setLooping(file.readBoolean());
    definition.setPriority(file.readInt());
    definition.setCustomCenterX(file.readDouble());
    definition.setCustomCenterY(file.readDouble());
    // Read one by one because C++ doesn't fix the order in which the arguments of a call are
    // evaluated; with the reads inside setExtent() the four numbers could change places.
    const int x1 = file.readInt();
    const int x2 = file.readInt();
    const int y1 = file.readInt();
    const int y2 = file.readInt();
    definition.setExtent(x1, x2, y1, y2);

    const int frames = file.readCount(smallestFrame);
    // Stops at the first failed read instead of running through the rest of the count;
    // readBinary() learns of the failure from close().
    for (int i = 0; i < frames && !file.hasFailed(); ++i)
        readFrame(file, definition);
    definition.normalizeTimes();
    return definition;
}

void writeFrame(BinaryFile& file, const AnimationFrame& frame)
{
    if (frame.pair) {
        file.writeInt(byCellName);
        file.writeString(ImageMaps::instance().getPairName(frame.pair));
    } else {
        file.writeInt(byImageMap);
        file.writeInt(frame.cell);
        file.writeString(ImageMaps::instance().getName(frame.imageMap));
    }
    file.writeDouble(frame.length);
    file.writeBoolean(frame.flipX);
    file.writeBoolean(frame.flipY);
    file.writeDouble(frame.offsetX);
    file.writeDouble(frame.offsetY);
    file.writeDouble(frame.angle);
    file.writeDouble(frame.scale);
    file.writeDouble(frame.opacity);
    file.writeBoolean(frame.interpolate);
    file.writeBoolean(frame.smoothIn);
    file.writeBoolean(frame.smoothOut);
    file.writeInt(frame.priority);
}

}

// Entries go into defs one at a time, so a later element replaces an earlier one of the same name,
// and elements without a name are skipped. False means that the document didn't load, and then
// defs is untouched.
bool AnimationDefs::readXML()
{
    XmlDocument document;
    if (!document.loadFile(xmlPath))
        return false;

    XmlElement root = document.getRoot();
    while (XmlElement element = root.iterateChildren("animationdef")) {
        std::string name;
        if (element.queryStringAttribute("name", name) == 0)
            defs.insert_or_assign(name, std::make_shared<AnimationDef>(readDefinition(element)));
    }
    return true;
}

bool AnimationDefs::writeXML() const
{
    XmlElement root("animationdefs");
    // The map is ordered by name, so definitions are saved in that order and not in the order of
    // loading.
    for (const auto& [name, definition] : defs) {
        XmlElement element("animationdef");
        element.setAttribute("name", name);
        element.setDoubleAttribute("time", definition->getTime());
        element.setBoolAttribute("looping", definition->getLooping());
        element.setAttribute("priority", definition->getPriority());
        element.setDoubleAttribute("centerx", definition->getCustomCenterX());
        element.setDoubleAttribute("centery", definition->getCustomCenterY());
        element.setAttribute("extentx1", definition->getExtentX1());
        element.setAttribute("extentx2", definition->getExtentX2());
        element.setAttribute("extenty1", definition->getExtentY1());
        element.setAttribute("extenty2", definition->getExtentY2());
        for (int i = 0; i < definition->getNumFrames(); ++i)
            element.insertEndChild(writeFrame(*definition->getFrame(i)));
        root.insertEndChild(element);
    }
    XmlDocument document;
    document.setRoot(root);
    return document.saveFile(xmlPath);
}

// Unlike readXML() this takes all or nothing: the entries collect in a local map, and defs changes
// only after close() has reported success. A damaged file leaves the registered definitions as
// they were.
bool AnimationDefs::readBinary()
{
    BinaryFile file;
    if (!file.openReadFile(binaryPath))
        return false;

    file.readInt(); // version
    std::map<std::string, DefPtr, std::less<>> read;
    const int count = file.readCount(smallestDefinition);
    for (int i = 0; i < count && !file.hasFailed(); ++i) {
        const std::string name = file.readString();
        read.insert_or_assign(name, std::make_shared<AnimationDef>(readDefinition(file)));
    }
    if (!file.close()) {
        host::log(host::LogPriority::error, "graphics", "damaged file " + binaryPath);
        return false;
    }

    // What is registered already gives way to the file, like an earlier entry of the same name.
    read.merge(defs);
    // With a and b registered and b and c in the file, the result is the old a and the file's b
    // and c. The old b was left behind by merge() and goes with this assignment, though it lives
    // on for whoever still holds its shared pointer.
    defs = std::move(read);
    return true;
}

bool AnimationDefs::writeBinary() const
{
    BinaryFile file;
    if (!file.openWriteFile(binaryPath))
        return false;

    file.writeInt(0); // version
    file.writeInt(static_cast<int>(defs.size()));
    for (const auto& [name, definition] : defs) {
        file.writeString(name);
        file.writeDouble(definition->getTime());
        file.writeBoolean(definition->getLooping());
        file.writeInt(definition->getPriority());
        file.writeDouble(definition->getCustomCenterX());
        file.writeDouble(definition->getCustomCenterY());
        file.writeInt(definition->getExtentX1());
        file.writeInt(definition->getExtentX2());
        file.writeInt(definition->getExtentY1());
        file.writeInt(definition->getExtentY2());
        file.writeInt(definition->getNumFrames());
        for (int i = 0; i < definition->getNumFrames(); ++i)
            writeFrame(file, *definition->getFrame(i));
    }
    // The writes are not checked one by one; this gives the result for the whole file.
    return file.close();
}

}
