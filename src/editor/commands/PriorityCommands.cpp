/*
 * Changes draw priorities, with one helper that sets an element's own number and its slot in the
 * layer's priority table together. Moving an element shifts those it passes by one step, ordering
 * deals out the same numbers again, and separating makes equal numbers distinct. A slot holds a
 * single element, so moving and ordering need the numbers of a layer to be distinct already.
 */
#include "editor/commands/PriorityCommands.h"

#include "editor/LevelEditor.h"
#include "world/ElementEngine.h"

#include <limits>
#include <ranges>

namespace {

// Overwrites the new slot and leaves the former one alone, so callers must empty or refill the
// slots concerned.
void place(Layer& layer, const std::shared_ptr<Element>& element, int priority)
{
    element->setDrawPriority(priority);
    layer.getPriorityTable()[priority] = element;
}

// The elements that it passes each move one step the other way.
void moveInTable(Layer& layer, const std::shared_ptr<Element>& element, int change)
{
    const int from = element->getDrawPriority();
    const int to = from + change;
    auto& table = layer.getPriorityTable();

    Layer::Elements moving;
    const auto end = table.upper_bound(std::max(from, to));
    // Empties the whole range before anything is placed, so that no element overwrites another.
    // With A, B and C at 5, 6 and 7, moving A by 2 puts B at 5, C at 6 and A at 7.
    for (auto slot = table.lower_bound(std::min(from, to)); slot != end; ++slot)
        if (slot->second)
            moving.push_back(std::exchange(slot->second, nullptr));

    const int step = change > 0 ? -1 : 1;
    for (const std::shared_ptr<Element>& other : moving)
        place(layer, other, other == element ? to : other->getDrawPriority() + step);
}

}

CommandChangePriority::CommandChangePriority(LevelEditor& editor, Selection elements,
                                             int priorityChange)
    : editor(editor),
      elements(std::move(elements)),
      priorityChange(priorityChange)
{}

bool CommandChangePriority::execute()
{
    if (elements.empty())
        return false;

    std::ranges::stable_sort(elements, ElementLayerPairVisualCmp);
    layerChanges.clear();
    for (int i = 0; i < editor.getNumLayers(); ++i)
        layerChanges.push_back(getAllowedChange(*editor.getLayer(i)));
    if (std::ranges::all_of(layerChanges, [](int change) { return change == 0; }))
        return false;

    executeChange(false);
    return true;
}

int CommandChangePriority::getAllowedChange(Layer& layer) const
{
    const auto firstOccupied = [](auto slots) -> std::int64_t {
        // A move can leave slots without an element, so null entries are skipped.
        for (const auto& [priority, element] : slots)
            if (element)
                return priority;
        return 0;
    };
    const auto slots = std::views::all(layer.getPriorityTable());

    // The change ends at the outermost occupied slot: from 4, with the highest one at 6 and a
    // change of 5 wanted, 2 is allowed. The 64-bit type keeps the difference of two ints from
    // overflowing.
    if (priorityChange > 0) {
        const int highest = elements.back().element->getDrawPriority();
        return int(std::clamp<std::int64_t>(firstOccupied(slots | std::views::reverse) - highest, 0,
                                            priorityChange));
    }
    const int lowest = elements.front().element->getDrawPriority();
    return int(std::clamp<std::int64_t>(firstOccupied(slots) - lowest, priorityChange, 0));
}

// The leading element moves first, so that the moved ones keep their order.
void CommandChangePriority::executeChange(bool undoing)
{
    Selection inTurn = elements;
    // Take X, Y and Z at 1, 2 and 3, with X and Y to move by 1. Y first gives X Z Y and then Z X
    // Y, but with X first the two would swap and swap back. Undoing moves the other way, so the
    // turns are reversed too.
    if ((priorityChange > 0) != undoing)
        std::ranges::reverse(inTurn);

    for (const ElementLayerPair& pair : inTurn) {
        const int layer = editor.getElementEngine()->findElementLayer(pair.element.get());
        if (layer >= 0)
            moveInTable(*editor.getLayer(layer), pair.element,
                        undoing ? -layerChanges[layer] : layerChanges[layer]);
    }
}

CommandOrderElements::CommandOrderElements(LevelEditor& editor, Selection backToFront)
    : editor(editor),
      wanted(std::move(backToFront))
{}

bool CommandOrderElements::execute()
{
    // The order alone is enough for undo, because arrange gives out the same numbers again.
    former = wanted;
    std::ranges::sort(former, ElementLayerPairVisualCmp);
    arrange(wanted);
    return true;
}

void CommandOrderElements::undo()
{
    arrange(former);
}

void CommandOrderElements::arrange(const Selection& order)
{
    // The numbers are collected before any is changed. P, Q and R at 7, 2 and 5 end up at 2, 5 and
    // 7, so the same slots are filled and none keeps an old entry.
    std::vector<int> priorities;
    for (const ElementLayerPair& pair : order)
        priorities.push_back(pair.element->getDrawPriority());
    std::ranges::sort(priorities);
    for (std::size_t i = 0; i < order.size(); ++i)
        place(*editor.getLayer(order[i].layer), order[i].element, priorities[i]);
}

void separatePriorities(Layer& layer)
{
    Layer::Elements all;
    layer.getAllElements(all);
    std::ranges::stable_sort(all, ElementVisualCmp);
    layer.getPriorityTable().clear();

    constexpr int highest = std::numeric_limits<int>::max() / 2; // leaves room for all that follow
    int next = std::numeric_limits<int>::min();
    for (const std::shared_ptr<Element>& element : all) {
        // An element keeps its number unless those before it have used it up: 3, 3, 4, 9 become 3,
        // 4, 5, 9.
        next = std::max(next, std::min(element->getDrawPriority(), highest));
        place(layer, element, next++);
    }
}
