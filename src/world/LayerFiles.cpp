/*
 * Stores a layer in the two files of its level. The XML element takes the layer's own attributes
 * and its goo starts, and the binary file takes the other elements, in one counted group for each
 * kind. What is read joins the layer, and goo starts, areas, paths, scripted entities and water
 * regions are also handed to the part of the level that works with them. Groups carry no tag, so
 * readBinary and writeBinary must keep the same order of kinds, and both restart the running
 * values in LevelRecords at each group.
 */
#include "world/Layer.h"

#include "core/files/BinaryFile.h"
#include "core/files/FileAttributes.h"
#include "world/DefinedAreaEngine.h"
#include "world/EntityDefinitions.h"
#include "world/Level.h"
#include "world/LevelRecords.h"
#include "world/LevelServices.h"
#include "world/LevelWater.h"
#include "world/PathEngine.h"
#include "world/ScriptableNames.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementGooStart.h"
#include "world/elements/ElementWall.h"
#include "world/elements/ElementWater.h"

template <class Self, class Attributes>
void Layer::describe(Self& self, const Attributes& attributes)
{
    // One list serves both directions: with a reader it fills the fields, with a writer it stores
    // them from a const layer. An attribute added here is therefore read and written under the
    // same name.
    attributes.value("name", self.name);
    attributes.value("sorteddraw", self.sortedDraw);
    attributes.value("drawabove", self.drawAbove);
    attributes.value("parx", self.parallaxX);
    attributes.value("pary", self.parallaxY);
    attributes.value("horlock", self.horizonLocked);
}

void Layer::readXML(BGUI::XmlElement& element, Level& level)
{
    describe(*this, BGUI::AttributeReader(element));

    element.resetIterateChildren();
    while (BGUI::XmlElement child = element.iterateChildren("goostart")) {
        const auto start = std::make_shared<ElementGooStart>();
        start->readXML(child);
        addExtraPriorityGap(*start);
        addElement(start);
        level.addGooStart(start);
    }
}

void Layer::writeXML(BGUI::XmlElement& element) const
{
    describe(*this, BGUI::AttributeWriter(element));

    Elements all;
    getAllElements(all);
    for (const std::shared_ptr<Element>& start : all) {
        // The other kinds go to the binary file, through writeBinary.
        if (start->getElementType() != ElementType::gooStart)
            continue;
        BGUI::XmlElement child("goostart");
        start->writeXML(child);
        element.insertEndChild(child);
    }
}

// Each record is read by a new element from `make`. If `make` returns null, it has consumed the
// record itself.
template <class Make, class Join>
void Layer::readGroup(BGUI::BinaryFile& file, LevelRecords& records, const Make& make,
                      const Join& join)
{
    // The first record of a group is stored as a difference from zero. Without the restart it
    // would be added to the last position of the group before.
    records.startGroup();
    const int count = file.readCount(1);
    for (int i = 0; i < count; ++i) {
        const auto element = make();
        if (element)
            element->readBinary(file, records);
        // Tested before the null check, so that a failure inside `make` ends the group, while a
        // record that was merely skipped lets the loop go on.
        if (file.hasFailed())
            return;
        if (!element)
            continue;
        addExtraPriorityGap(*element);
        addElement(element);
        join(element);
    }
}

namespace {

template <class Kind>
std::shared_ptr<Kind> make()
{
    return std::make_shared<Kind>();
}

// Creates an entity of the kind that the record names. Skips the record of an unknown kind.
std::shared_ptr<LevelEntity> makeEntity(BGUI::BinaryFile& file, LevelRecords& records, Level& level)
{
    const std::string name = file.readString();
    const EntityDefinitions* const definitions = levelServices.entities;
    if (!definitions) {
        file.setFailed(); // without the entities module the record cannot be skipped
        return nullptr;
    }
    const std::shared_ptr<LevelEntity> definition = definitions->findDefinition(name);
    if (!definition) {
        records.addUnknown("entity", name);
        // The throwaway entity reads the record to its end. This leaves the file at the next
        // record and moves the running position and priority on, which the next entity's
        // differences build on.
        definitions->createPlainEntity()->readBinary(file, records);
        return nullptr;
    }
    const auto entity = std::static_pointer_cast<LevelEntity>(definition->clone());
    entity->initializeAnimatingEntity();
    entity->setLevel(&level);
    return entity;
}

}

void Layer::readBinary(BGUI::BinaryFile& file, LevelRecords& records, Level& level)
{
    const auto nothingMore = [](const auto&) {};

    readGroup(file, records, make<ElementWall>, nothingMore);
    readGroup(file, records, make<ElementDefinedArea>,
              [&](const auto& area) { level.getDefinedAreaEngine()->addDefinedArea(area); });
    readGroup(file, records, make<ElementPath>,
              [&](const auto& path) { level.getPathEngine()->addPath(path); });
    readGroup(
        file, records, [&] { return makeEntity(file, records, level); },
        [&](const auto& entity) {
            // By now the entity has read its record and belongs to the layer. Scripts are attached
            // for play only, not in the editor.
            entity->initNeverDeadly();
            if (!editing && levelServices.scripts)
                levelServices.scripts->addIfRequired(entity);
        });
    readGroup(file, records, make<ElementDecoration>, nothingMore);
    readGroup(file, records, make<ElementWater>, [&](const auto& region) {
        // Without water the region still stays in the layer as an element, so saving the level
        // writes it again.
        if (LevelWater* const water = level.getWaveEngine())
            water->addElementWater(*region, level);
    });
}

void Layer::writeBinary(BGUI::BinaryFile& file, LevelRecords& records) const
{
    Elements all;
    getAllElements(all);
    for (const ElementType kind :
         {ElementType::wall, ElementType::definedArea, ElementType::path, ElementType::entity,
          ElementType::decoration, ElementType::water}) {
        Elements group;
        // Keeps the order of the elements within their kind. Goo starts match none of these kinds
        // and are left out.
        std::copy_if(all.begin(), all.end(), std::back_inserter(group),
                     [&](const auto& element) { return element->getElementType() == kind; });

        records.startGroup();
        file.writeInt(static_cast<int>(group.size()));
        for (const std::shared_ptr<Element>& element : group)
            element->writeBinary(file, records);
    }
}
