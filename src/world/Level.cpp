/*
 * Loads and saves one level and passes work that concerns all its elements on to the element
 * engine. The XML file is read first, for the level's attributes and its layers, then the binary
 * file fills those layers. Only when both are whole do the passes that prepare the elements run;
 * otherwise the content is removed again. The element engine has to be set before loading or
 * saving, whereas the path, area and water engines come with the constructor. Static helpers at
 * the end read attributes that may have a variant for time attack.
 */
#include "world/Level.h"

#include "core/files/BinaryFile.h"
#include "core/files/FileAttributes.h"
#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "host/Files.h"
#include "host/Log.h"
#include "world/DefinedAreaEngine.h"
#include "world/ElementEngine.h"
#include "world/LevelServices.h"
#include "world/LevelWater.h"
#include "world/PathEngine.h"
#include "world/elements/ElementGooStart.h"

#include <algorithm>
#include <cmath>

// The element engine stays null until setElementEngine is called, which is why some methods below
// test for it. The water engine may stay null for good.
Level::Level()
    : pathEngine(std::make_unique<PathEngine>()),
      definedAreaEngine(std::make_unique<DefinedAreaEngine>()),
      waveEngine(levelServices.createWater ? levelServices.createWater() : nullptr)
{}

Level::~Level() = default;

void Level::setElementEngine(std::unique_ptr<ElementEngine> engine)
{
    elementEngine = std::move(engine);
    elementEngine->setLevel(this);
}

bool Level::load(const std::string& name, bool editing)
{
    const std::string path = BGUI::Pathnames::instance().getLevels() + name;
    // If the XML file fails, the binary file is not opened, since its records need the layers that
    // the XML sets up.
    const bool isWhole = readNewXML(path + ".xml") && readBinary(path + ".bin");
    // Set even when loading fails, so that the level can still be found and listed by its name.
    filename = name;
    if (!isWhole) {
        setIncomplete();
        removeContent();
        host::log(host::LogPriority::warning, "level", path + " is missing or damaged");
        return false;
    }
    initPostLoadVars(editing);
    initPostAddElement();
    return true;
}

void Level::removeContent()
{
    // The path and area engines are overwritten in place, not replaced, so pointers obtained from
    // their getters stay valid. Attributes read from the XML file, such as the edges, keep their
    // values.
    gooStarts.clear();
    *pathEngine = {};
    *definedAreaEngine = {};
    if (waveEngine)
        waveEngine->clearPools();
    elementEngine->clear();
}

bool Level::save(const std::string& name)
{
    const std::string path = BGUI::Pathnames::instance().getLevels() + name;
    host::files::JointWrite files; // neither can be read with an older version of the other
    // The commit comes last, after both files have been written in full. A failure at any step
    // leaves the level's name and its complete flag as they were.
    if (!writeBinary(path + ".bin") || !writeNewXML(path + ".xml") || !files.commit())
        return false;
    filename = name;
    // The files now hold exactly what the level holds, so saving again loses nothing.
    complete = true;
    return true;
}

template <class Self, class Attributes>
void Level::describe(Self& self, const Attributes& attributes)
{
    // Shared by readNewXML and writeNewXML, which keeps the attribute names the same in both
    // directions.
    attributes.value("sidescroll", self.sideScroll);
    attributes.wholeNumber("waterlevel", self.waterLevel);
    attributes.value("edgeleft", self.edges.left);
    attributes.value("edgetop", self.edges.top);
    attributes.value("edgeright", self.edges.right);
    attributes.value("edgebottom", self.edges.bottom);
    attributes.value("growthrate", self.growthRate);
    attributes.value("characterlayernum", self.characterLayerNum);
    attributes.value("drawfarbackwaterafterlayer", self.drawFarBackWaterAfterLayer);
    attributes.value("drawbackwaterafterlayer", self.drawBackWaterAfterLayer);
    attributes.value("drawfrontwaterafterlayer", self.drawFrontWaterAfterLayer);
}

bool Level::readNewXML(const std::string& path)
{
    BGUI::XmlDocument document;
    // Reading goes on after a failure with whatever root the document has. The result tells the
    // caller, and load then removes the content.
    const bool isWhole = document.loadFile(path);
    BGUI::XmlElement root = document.getRoot();
    describe(*this, BGUI::AttributeReader(root));
    BGUI::XmlElement layers = root.iterateChildren("elementengine");
    elementEngine->readXML(layers, *this);
    return isWhole;
}

bool Level::writeNewXML(const std::string& path) const
{
    BGUI::XmlElement root("level");
    describe(*this, BGUI::AttributeWriter(root));
    BGUI::XmlElement layers("elementengine");
    elementEngine->writeXML(layers);
    root.insertEndChild(layers);

    BGUI::XmlDocument document;
    document.setRoot(root);
    return document.saveFile(path);
}

bool Level::readBinary(const std::string& path)
{
    BGUI::BinaryFile file;
    if (!file.openReadFile(path))
        return false;
    const int version = file.readInt();
    elementEngine->readBinary(file, version, *this);
    // Bytes left over mean that the records were not understood as they were written, so the file
    // counts as damaged. This has to be asked before the file is closed.
    const bool isAtEnd = file.bytesLeft() == 0;
    // close stands first so that it runs whether or not the end was reached.
    return file.close() && isAtEnd;
}

bool Level::writeBinary(const std::string& path) const
{
    constexpr int version = 0;

    BGUI::BinaryFile file;
    if (!file.openWriteFile(path))
        return false;
    file.writeInt(version);
    elementEngine->writeBinary(file, version);
    return file.close();
}

int Level::getCharacterLayerNum() const
{
    // With the default of 7 and five layers, last is 4 and the result is 4. With no layers last is
    // -1, and the outer max still gives 0. Without an engine the stored number is only kept from
    // being negative.
    const int last = elementEngine ? elementEngine->getNumLayers() - 1 : characterLayerNum;
    return std::max(0, std::min(characterLayerNum, last));
}

void Level::setMeterPerPix(double metres)
{
    // MultiLevel divides by this scale, so zero and tiny values must not get in. NaN fails the
    // comparison, and isfinite stops infinity.
    if (metres > 1e-19 && std::isfinite(metres))
        meterPerPix = metres;
}

void Level::swapPlaceInMultiLevel(Level& other)
{
    // Content, edges and file name stay where they are. MultiLevel::swapContents relies on this to
    // give each slot its old place back after it has exchanged the levels.
    std::swap(meterPerPix, other.meterPerPix);
    std::swap(posOnNextMulti, other.posOnNextMulti);
    std::swap(triggerArea, other.triggerArea);
    std::swap(triggerSpecial, other.triggerSpecial);
    std::swap(goToStart, other.goToStart);
    std::swap(goToStartOnResume, other.goToStartOnResume);
    std::swap(editorOpacity, other.editorOpacity);
    std::swap(editorTransferOpacity, other.editorTransferOpacity);
}

void Level::initPostLoadVars(bool editing)
{
    elementEngine->initPostLoadVars(editing);
}

void Level::initPostAddElement()
{
    elementEngine->initPostAddElement();
}

void Level::setNeededImages()
{
    if (elementEngine)
        elementEngine->setNeededImages();
}

void Level::setNeededSounds()
{
    if (elementEngine)
        elementEngine->setNeededSounds();
}

void Level::initEntityVisualReps()
{
    if (elementEngine)
        elementEngine->initEntityVisualReps();
}

void Level::readEnd(BGUI::XmlElement& element)
{
    hasEndComic = true;
    // The page's file names are fixed; the element supplies only creditsonly. Each call adds one
    // more page.
    endComicFrames.push_back({"comic10.png.xml", "comic10textoverlay.xml"});
    element.queryBoolAttribute("creditsonly", creditsOnly);
}

std::string Level::getAreaDisplayType(const std::string& area)
{
    constexpr std::pair<std::string_view, const char*> names[] = {
        {"sky", "Sky"},
        {"park", "Park"},
        {"city", "City"},
        {"ocean", "Ocean"},
        {"orbit", "Orbit"},
        {"cosmos", "Cosmos"},
        {"outside", "Outside"},
        {"endurance", "Endurance"},
        {"laboratory", "Laboratory"},
        {"picnictable", "Picnic Table"},
    };
    // The match is exact, including case: "picnictable" gives "Picnic Table", but "Park" gives an
    // empty string.
    const auto found =
        std::ranges::find(names, area, [](const auto& entry) { return entry.first; });
    return found != std::end(names) ? found->second : "";
}

namespace {

template <class Value>
void query(int (BGUI::XmlElement::*read)(const std::string&, Value&) const, bool timeAttack,
           const BGUI::XmlElement& element, const std::string& name, Value& value)
{
    // A read returns 0 on success. In time attack "speed" is looked up as "speedta" first, and the
    // plain name is read only if that fails. Otherwise the plain name is the only one tried. The
    // result of the last read is dropped, so a caller that needs a default sets it in value
    // beforehand.
    if (!timeAttack || (element.*read)(Level::getTimeAttackName(name), value) != 0)
        (element.*read)(name, value);
}

}

void Level::queryIntAttribute(bool timeAttack, const BGUI::XmlElement& element,
                              const std::string& name, int& value)
{
    query(&BGUI::XmlElement::queryIntAttribute, timeAttack, element, name, value);
}

void Level::queryDoubleAttribute(bool timeAttack, const BGUI::XmlElement& element,
                                 const std::string& name, double& value)
{
    query(&BGUI::XmlElement::queryDoubleAttribute, timeAttack, element, name, value);
}

void Level::queryBoolAttribute(bool timeAttack, const BGUI::XmlElement& element,
                               const std::string& name, bool& value)
{
    query(&BGUI::XmlElement::queryBoolAttribute, timeAttack, element, name, value);
}

void Level::queryStringAttribute(bool timeAttack, const BGUI::XmlElement& element,
                                 const std::string& name, std::string& value)
{
    query(&BGUI::XmlElement::queryStringAttribute, timeAttack, element, name, value);
}
