/*
 * Loads and saves the registered animations as XML and in a binary form. Both formats share one
 * list of attributes for a definition and one for a frame, which are handed a reader or a writer.
 * Reading builds a definition, adds its frames one by one and ends with normalizeTimes, because
 * new frames have no proper share until then. XML entries go straight into the registry, while
 * binary ones are collected apart and taken over only when the file closes without failure.
 */
#include "graphics/sprites/AnimationDefs.h"

#include "core/files/BinaryFile.h"
#include "core/files/FileAttributes.h"
#include "core/files/XmlDocument.h"
#include "graphics/images/ImageMaps.h"
#include "host/Log.h"

namespace BGUI {

// The binary record sizes below count the values but no attribute names, so the order here is also
// the binary layout: another order would misread existing binary files. A new attribute must be
// added to smallestDefinition too, which is now 4 + 8 + 4 + 4 + 16 + 16 + 4 = 56 bytes, including
// the animation's name and the number of frames.
template <class Self, class Attributes>
void AnimationDef::describe(Self& self, const Attributes& attributes)
{
    attributes.value("time", self.time);
    attributes.value("looping", self.looping);
    attributes.value("priority", self.priority);
    attributes.value("centerx", self.customCenterX);
    attributes.value("centery", self.customCenterY);
    attributes.value("extentx1", self.extentX1);
    attributes.value("extentx2", self.extentX2);
    attributes.value("extenty1", self.extentY1);
    attributes.value("extenty2", self.extentY2);
}

namespace {

// How a frame of the binary file names its cell.
enum FrameKind { byCellName = 0, byImageMap = 1 };

// The smallest size of each record in the binary file.
constexpr std::size_t smallestDefinition = 4 + 8 + 4 + 4 + 2 * 8 + 4 * 4 + 4;
// Adds up to 80 bytes: the kind, an empty cell name, then the twelve values of describeFrame, with
// 4 for each flag or integer and 8 for each other number. A frame given by map and cell number
// takes 4 more, so the form with a cell name sets the minimum.
constexpr std::size_t smallestFrame = 4 + 4 + 8 + 2 * 4 + 2 * 8 + 3 * 8 + 3 * 4 + 4;

// Lists a frame's attributes, apart from its cell.
template <class Frame, class Attributes>
void describeFrame(Frame& frame, const Attributes& attributes)
{
    // The length is stored and not the share, which normalizeTimes works out again after loading.
    attributes.value("time", frame.length);
    attributes.value("flipx", frame.flipX);
    attributes.value("flipy", frame.flipY);
    attributes.value("offsetx", frame.offsetX);
    attributes.value("offsety", frame.offsetY);
    attributes.value("angle", frame.angle);
    attributes.value("scale", frame.scale);
    attributes.value("opacity", frame.opacity);
    attributes.value("interpolate", frame.interpolate);
    attributes.value("smoothin", frame.smoothIn);
    attributes.value("smoothout", frame.smoothOut);
    attributes.value("priority", frame.priority);
}

void readFrame(const XmlElement& element, ImageMap* defaultMap, AnimationDef& definition)
{
    AnimationFrame frame;
    // A new frame has length 0, so 1 is put in before the attributes are read.
    frame.length = 1;
    describeFrame(frame, AttributeReader(element));

    std::string cellName;
    // A result of 0 means that the attribute was found. A cell name wins over a map and cell
    // number, and an unknown one adds no frame.
    if (element.queryStringAttribute("cellname", cellName) == 0) {
        definition.addFrame(cellName, frame);
        return;
    }
    std::string mapName;
    element.queryStringAttribute("imagemap", mapName);
    frame.imageMap = ImageMaps::get(mapName);
    // A frame without a known map of its own takes the one named on its animation.
    if (!frame.imageMap)
        frame.imageMap = defaultMap;
    element.queryIntAttribute("cell", frame.cell);
    definition.addFrame(frame);
}

AnimationDef readDefinition(XmlElement& element)
{
    AnimationDef definition;
    AnimationDef::describe(definition, AttributeReader(element));

    std::string mapName;
    element.queryStringAttribute("imagemap", mapName);
    ImageMap* defaultMap = ImageMaps::get(mapName);
    while (XmlElement frame = element.iterateChildren("frame"))
        readFrame(frame, defaultMap, definition);
    definition.normalizeTimes();
    return definition;
}

XmlElement writeFrame(const AnimationFrame& frame)
{
    XmlElement element("frame");
    // For a pair the name alone is stored, since readFrame finds the map and cell again from it.
    if (frame.pair) {
        element.setAttribute("cellname", ImageMaps::instance().getPairName(frame.pair));
    } else {
        element.setAttribute("cell", frame.cell);
        element.setAttribute("imagemap", ImageMaps::instance().getName(frame.imageMap));
    }
    describeFrame(frame, AttributeWriter(element));
    return element;
}

void readFrame(BinaryFile& file, AnimationDef& definition)
{
    AnimationFrame frame;
    std::string cellName;
    const int kind = file.readInt();
    if (kind == byCellName) {
        cellName = file.readString();
    } else if (kind == byImageMap) {
        frame.cell = file.readInt();
        frame.imageMap = ImageMaps::get(file.readString());
    }
    // These values follow the cell for either kind. The frame is added only after them, so that
    // the definition receives it complete; any other kind adds none.
    describeFrame(frame, FieldReader(file));

    if (kind == byCellName)
        definition.addFrame(cellName, frame);
    else if (kind == byImageMap)
        definition.addFrame(frame);
}

AnimationDef readDefinition(BinaryFile& file)
{
    AnimationDef definition;
    AnimationDef::describe(definition, FieldReader(file));

    const int frames = file.readCount(smallestFrame);
    // A failed read ends the loop early, and readBinary decides by the result of close whether to
    // keep what was read.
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
    describeFrame(frame, FieldWriter(file));
}

}

bool AnimationDefs::readXML()
{
    XmlDocument document;
    if (!document.loadFile(xmlPath))
        return false;

    XmlElement root = document.getRoot();
    while (XmlElement element = root.iterateChildren("animationdef")) {
        std::string name;
        // An element without a name is skipped. A name that is already registered gets a new
        // definition object, while sprites that play the old one keep it.
        if (element.queryStringAttribute("name", name) == 0)
            defs.insert_or_assign(name, std::make_shared<AnimationDef>(readDefinition(element)));
    }
    return true;
}

bool AnimationDefs::writeXML() const
{
    XmlElement root("animationdefs");
    for (const auto& [name, definition] : defs) {
        XmlElement element("animationdef");
        element.setAttribute("name", name);
        AnimationDef::describe(*definition, AttributeWriter(element));
        for (int i = 0; i < definition->getNumFrames(); ++i)
            element.insertEndChild(writeFrame(*definition->getFrame(i)));
        root.insertEndChild(element);
    }
    XmlDocument document;
    document.setRoot(root);
    return document.saveFile(xmlPath);
}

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
    // Nothing has reached defs yet, so a damaged file leaves the registry as it was.
    if (!file.close()) {
        host::log(host::LogPriority::error, "graphics", "damaged file " + binaryPath);
        return false;
    }

    // An entry from the file replaces a registered one of the same name.
    read.merge(defs);
    // If the file holds A and B while B and C are registered, the merge moves C over and leaves
    // the old B in defs, where this assignment drops it.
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
        AnimationDef::describe(*definition, FieldWriter(file));
        file.writeInt(definition->getNumFrames());
        for (int i = 0; i < definition->getNumFrames(); ++i)
            writeFrame(file, *definition->getFrame(i));
    }
    // The writes above are not checked one by one; the result of close stands for them.
    return file.close();
}

}
