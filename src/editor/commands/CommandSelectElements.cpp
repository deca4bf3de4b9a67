/*
 * Works out a new selection from the current one and sets it, keeping the old one for undo. A pick
 * gathers the elements in a rectangle, may narrow them to one, and then removes them from the
 * selection, adds them to it or replaces it with them. The choosing waits for the first execution,
 * so it sees the level and the selection as they are then.
 */
#include "editor/commands/CommandSelectElements.h"

#include "core/math/Numbers.h"
#include "editor/LevelEditor.h"
#include "world/ElementEngine.h"

using Pick = CommandSelectElements::Pick;

namespace {

Selection findCandidates(const ElementEngine& engine, const Pick& pick)
{
    using BGUI::roundToInt;
    ElementEngine::Elements found;
    std::vector<int> layers;
    engine.getVisualIntersecting(roundToInt(pick.from.x), roundToInt(pick.from.y),
                                 roundToInt(pick.to.x), roundToInt(pick.to.y), found, layers,
                                 pick.layerMask);
    Selection candidates;
    // The two lists run in parallel: layers[i] belongs to found[i].
    for (std::size_t i = 0; i < found.size(); ++i)
        if (pick.kinds.contains(found[i]->getElementType()))
            candidates.push_back({found[i], layers[i]});
    return candidates;
}

// Returns the one candidate that a click means, or none.
Selection narrowToOne(const Selection& candidates, const Selection& selection, bool isRemoving)
{
    const auto isSelected = [&](const auto& pair) { return holds(selection, pair.element); };
    const auto end = candidates.end();
    const auto firstSelected = std::ranges::find_if(candidates, isSelected);
    if (isRemoving)
        return firstSelected != end ? Selection{*firstSelected} : Selection();
    if (candidates.empty())
        return {};

    // Looks behind the first selected candidate for one that is not selected, and starts over from
    // the front if there is none. With A, B and C overlapping, a selected B gives C, a selected C
    // gives A, and no selection gives A. If all three are selected, the result is C.
    auto next = std::find_if_not(firstSelected, end, isSelected);
    if (next == end)
        next = std::ranges::find_if_not(candidates, isSelected);
    return {next != end ? *next : candidates.back()};
}

void applyPick(const ElementEngine& engine, const Pick& pick, Selection& selection)
{
    Selection picked = findCandidates(engine, pick);
    if (pick.pickOne)
        picked = narrowToOne(picked, selection, pick.removeFromSelection);

    if (pick.removeFromSelection) {
        std::erase_if(selection, [&](const auto& pair) { return holds(picked, pair.element); });
    } else if (pick.addToSelection) {
        // Those already selected are left out, so that no element is added a second time.
        std::erase_if(picked, [&](const auto& pair) { return holds(selection, pair.element); });
        selection.insert(selection.end(), picked.begin(), picked.end());
    } else {
        selection = picked;
    }
}

}

CommandSelectElements::CommandSelectElements(LevelEditor& editor, Selection exactly)
    : editor(editor),
      after(std::move(exactly))
{
    setName("Select");
}

CommandSelectElements::CommandSelectElements(LevelEditor& editor, const Pick& pick)
    : CommandSelectElements(editor, Selection())
{
    // Captures a copy of the pick, since the caller's may be gone when the command runs.
    choose = [&editor, pick](Selection& selection) {
        applyPick(*editor.getElementEngine(), pick, selection);
    };
}

CommandSelectElements::CommandSelectElements(LevelEditor& editor, Refresh)
    : CommandSelectElements(editor, Selection())
{
    choose = [&editor](Selection& selection) {
        for (ElementLayerPair& pair : selection)
            pair.layer = editor.getElementEngine()->findElementLayer(pair.element.get());
        // A negative layer means that the element is in none.
        std::erase_if(selection, [](const auto& pair) { return pair.layer < 0; });
    };
}

bool CommandSelectElements::execute()
{
    if (!editor.getLevel())
        return false;

    before = editor.getSelection();
    if (choose) {
        after = before;
        // The function is taken out as it runs, so a redo finds `choose` empty and uses `after` as
        // it stands.
        std::exchange(choose, nullptr)(after);
    }
    editor.setSelection(after);
    return true;
}

void CommandSelectElements::undo()
{
    editor.setSelection(before);
}
