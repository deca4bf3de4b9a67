/*
 * Loads and saves the layers of a level through its two files. The XML file creates the layers and
 * the binary file fills them, so readXML() must run before readBinary(). The binary file starts
 * with a table of picture names, which LevelRecords carries to each layer. Once all is read,
 * initPostLoadVars() finishes the elements and, for play, lets equal animations share a sprite.
 */
#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/sprites/AnimationDefs.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/LevelRecords.h"
#include "world/elements/ElementDecoration.h"

namespace {

template <class Visit>
void visitDecorations(const ElementEngine& engine, const Visit& visit)
{
    // The list holds shared pointers, so the elements stay alive while they are visited.
    ElementEngine::Elements all;
    engine.getAllElements(all);
    for (const std::shared_ptr<Element>& element : all)
        if (element->getElementType() == ElementType::decoration)
            visit(static_cast<ElementDecoration&>(*element));
}

}

void ElementEngine::readXML(BGUI::XmlElement& element, Level& ofLevel)
{
    element.resetIterateChildren();
    while (BGUI::XmlElement child = element.iterateChildren("layer"))
        addLayer().readXML(child, ofLevel);
}

void ElementEngine::writeXML(BGUI::XmlElement& element) const
{
    for (const auto& layer : layers) {
        BGUI::XmlElement child("layer");
        layer->writeXML(child);
        element.insertEndChild(child);
    }
}

void ElementEngine::readBinary(BGUI::BinaryFile& file, int version, Level& ofLevel)
{
    LevelRecords records;
    records.version = version;

    const int cellCount = file.readCount(sizeof(std::int32_t));
    for (int i = 0; i < cellCount; ++i) {
        const std::string name = file.readString();
        if (!BGUI::ImageMaps::instance().pairExists(name))
            records.addUnknown("picture", name);
        // An unknown name takes a place as well, since later pictures are found by position. If
        // the second of three is unknown, the third still has index 2.
        records.cells.push_back(BGUI::ImageMaps::instance().getPair(name));
    }

    if (file.readInt() != getNumLayers())
        file.setFailed(); // it does not match the XML file, which gave the layers
    for (const auto& layer : layers)
        layer->readBinary(file, records, ofLevel);
    // An unknown name doesn't fail the file. The test waits for the layers, which get the same
    // records and may add names.
    if (!records.unknownNames.empty())
        ofLevel.setIncomplete();
}

void ElementEngine::writeBinary(BGUI::BinaryFile& file, int version) const
{
    LevelRecords records;
    records.version = version;
    visitDecorations(*this, [&](const ElementDecoration& decoration) {
        const CellOrAnimation shown = decoration.getCellOrAnimation();
        // Only collects the names, and the map merges duplicates. Three decorations with two
        // pictures between them leave two entries.
        if (shown.getType() == CellOrAnimation::cellPair)
            records.cellIndices[shown.getCellPairName()] = 0;
    });

    file.writeInt(static_cast<int>(records.cellIndices.size()));
    int next = 0;
    for (auto& [name, index] : records.cellIndices) {
        // Numbering and writing share one loop, so each number equals the name's place in the
        // table that readBinary() rebuilds. The layers need these numbers, so they are written
        // last.
        index = next++;
        file.writeString(name);
    }
    file.writeInt(getNumLayers());
    for (const auto& layer : layers)
        layer->writeBinary(file, records);
}

void ElementEngine::initPostLoadVars(bool forEditor)
{
    for (const auto& layer : layers)
        layer->initPostLoadVars(forEditor);
    if (!forEditor)
        initTileAnimations();
}

// All decorations that show one animation get the sprite of the first.
void ElementEngine::initTileAnimations()
{
    visitDecorations(*this, [&](ElementDecoration& decoration) {
        const BGUI::Sprite* const sprite = decoration.getSprite().get();
        const BGUI::Animation* const animation = sprite ? sprite->getAnimation() : nullptr;
        if (!animation)
            return;
        const std::string name =
            BGUI::AnimationDefs::instance().getName(animation->getAnimationDef().get());
        // try_emplace() inserts only under a new name, so the result is the first sprite stored
        // for this animation, which may be the decoration's own.
        decoration.setSprite(
            tileAnimations.try_emplace(name, decoration.getSprite()).first->second);
        decoration.setCentralAnimUpdate(true);
    });
}
