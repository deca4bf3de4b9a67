/*
 * Keeps the running count of meals for each eatable kind, by the kind's name, and stores it as
 * XML. clear makes one zero entry per kind, and the other methods only change or read entries that
 * exist, so a name without a kind never gets in. Files use names, not numbers, so counts survive a
 * change in the kinds' order.
 */
#include "entities/definitions/TotalEntitiesEaten.h"

#include "core/files/XmlElement.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/EatenEntityDefs.h"

#include <algorithm>
#include <cstdint>
#include <limits>

namespace {

// A file may hold any count, so sums stop at the largest int.
int sumOf(int a, int b)
{
    // Adds in 64 bits, where two ints can't overflow, then clamps: 2147483647 + 5 stays
    // 2147483647, and a negative sum becomes 0.
    return static_cast<int>(
        std::clamp<std::int64_t>(std::int64_t{a} + b, 0, std::numeric_limits<int>::max()));
}

}

TotalEntitiesEaten::TotalEntitiesEaten() : ProfileStore("ea")
{
    clear();
    copyActiveToGallery();
}

TotalEntitiesEaten::~TotalEntitiesEaten()
{
    finish();
}

void TotalEntitiesEaten::clear()
{
    active.clear();
    // May be null, and the map then stays empty.
    const EatenEntityDefs* const kinds = EatenEntityDefs::existing();
    for (int kind = 0; kinds && kind < kinds->getNumDefs(); ++kind)
        active[kinds->getDef(kind)->getName()] = {kind, 0};
}

bool TotalEntitiesEaten::read(BGUI::XmlElement& root)
{
    // Kinds that the file doesn't mention end at 0.
    clear();
    while (const BGUI::XmlElement element = root.iterateChildren("eatenentity")) {
        std::string name;
        int count = 0;
        element.queryStringAttribute("name", name);
        element.queryIntAttribute("num", count);
        // A negative count becomes 0, and a repeated name keeps its last count.
        if (const auto total = active.find(name); total != active.end())
            total->second.count = std::max(count, 0);
    }
    copyActiveToGallery();
    return true;
}

BGUI::XmlElement TotalEntitiesEaten::write() const
{
    BGUI::XmlElement root("eatenentities");
    for (const auto& [name, total] : active) {
        BGUI::XmlElement element("eatenentity");
        element.setAttribute("name", name);
        element.setAttribute("num", total.count);
        root.insertEndChild(element);
    }
    return root;
}

int TotalEntitiesEaten::addEatenEntities(std::span<const EatenCount> meals)
{
    int sum = 0;
    for (const EatenCount& meal : meals) {
        add(meal);
        // Counts a meal even when add finds no total for its kind.
        sum = sumOf(sum, meal.count);
    }
    return sum;
}

void TotalEntitiesEaten::addEntities(const ElementEntity& entity, int count)
{
    add({entity.getEatenEntityIndex(), count});
}

void TotalEntitiesEaten::add(const EatenCount& meal)
{
    const std::shared_ptr<EatenEntityDef> kind = EatenEntityDefs::instance().getDef(meal.kind);
    // A null kind takes the same way out as a missing entry: nothing is added.
    if (const auto total = kind ? active.find(kind->getName()) : active.end();
        total != active.end())
        total->second.count = sumOf(total->second.count, meal.count);
}

int TotalEntitiesEaten::getTotalEntitiesEaten() const
{
    int sum = 0;
    for (const auto& [name, total] : active)
        sum = sumOf(sum, total.count);
    return sum;
}

int TotalEntitiesEaten::getNumEatenSpecificType(const std::string& kindName) const
{
    const auto total = active.find(kindName);
    return total != active.end() ? total->second.count : 0;
}
