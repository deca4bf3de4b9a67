/*
 * Swaps elements of the level for others, and swaps them back on undo. The constructors do the
 * choosing: they fill `leaving` with elements that are in the level and `joining` with those to
 * come in, and the shared execute and undo exchange the two lists. A redo puts the same objects in
 * again, not new copies, so later commands in the history still find the elements they point to.
 */
#include "editor/commands/ElementCommands.h"

#include "editor/LevelEditor.h"
#include "world/ElementEngine.h"

using BGUI::Vector2d;

int CommandReplaceElements::addLeaving(const std::shared_ptr<Element>& element)
{
    ElementEngine* engine = editor.getElementEngine();
    const int layer = engine ? engine->findElementLayer(element.get()) : -1;
    if (layer >= 0)
        leaving.push_back({element, layer});
    return layer;
}

bool CommandReplaceElements::execute()
{
    const ElementEngine* engine = editor.getElementEngine();
    const auto canJoin = [&](const ElementLayerPair& pair) {
        return engine->getLayer(pair.layer) && isUsable(*pair.element);
    };
    // Everything is checked before the first change, so a failure leaves the level as it was. The
    // engine is tested first because canJoin uses it.
    if (!engine || !std::ranges::all_of(joining, canJoin))
        return false;

    exchange(leaving, joining);
    selectionBefore = editor.getSelection();
    editor.setSelection(joining);
    return true;
}

void CommandReplaceElements::undo()
{
    exchange(joining, leaving);
    editor.setSelection(selectionBefore);
}

// All leave first, so that those that come in find their draw priorities free.
void CommandReplaceElements::exchange(const Selection& out, const Selection& in)
{
    ElementEngine& engine = *editor.getElementEngine();
    for (const auto& [element, layer] : out)
        engine.removeElement(element, layer);
    for (const auto& [element, layer] : in) {
        if (LevelEntity* entity = element->asEntity())
            entity->setLevel(editor.getLevel());
        engine.addElement(element, layer);
    }
}

CommandCreateElements::CommandCreateElements(LevelEditor& editor, Selection elements)
    : CommandReplaceElements(editor)
{
    joining = std::move(elements);
    for (auto& [element, index] : joining) {
        if (!editor.getLayer(index))
            index = editor.getSelectedLayer();
        if (Layer* layer = editor.getLayer(index))
            element->setDrawPriority(layer->createNewFrontPriority());
    }
}

CommandRemoveElements::CommandRemoveElements(LevelEditor& editor, const Selection& elements)
    : CommandReplaceElements(editor)
{
    // The layer is looked up anew, and the index in the pair is not used.
    for (const ElementLayerPair& pair : elements)
        addLeaving(pair.element);
}

CommandChangeElements::CommandChangeElements(LevelEditor& editor, const Selection& elements,
                                             const Edit& edit)
    : CommandReplaceElements(editor)
{
    for (const ElementLayerPair& pair : elements) {
        // The edit goes to a clone. The original stays as it was, for undo to put back.
        const std::shared_ptr<Element> copy = pair.element->clone();
        edit(*copy);
        addChangeElement(pair.element, copy);
    }
}

CommandChangeElements::CommandChangeElements(LevelEditor& editor,
                                             const std::shared_ptr<Element>& old,
                                             const std::shared_ptr<Element>& copy)
    : CommandReplaceElements(editor)
{
    addChangeElement(old, copy);
}

void CommandChangeElements::addChangeElement(const std::shared_ptr<Element>& old,
                                             const std::shared_ptr<Element>& copy)
{
    // If the old element is in no layer, its copy is left out too, so nothing comes in without
    // replacing something.
    if (const int layer = addLeaving(old); layer >= 0)
        joining.push_back({copy, layer});
}

// The base class needs the finished copies, so the offset is snapped while its arguments are
// built. `editor` there is the parameter, as the member is not set yet.
CommandPaste::CommandPaste(LevelEditor& editor, const Selection& originals,
                           std::optional<int> targetLayer, bool snapToGrid, const Vector2d& offset)
    : CommandCreateElements(
          editor,
          copyForPasting(originals, targetLayer,
                         snapToGrid ? editor.getGrid().snapMove(originals, offset) : offset))
{
    setName("Paste");
    if (!snapToGrid)
        return;

    // The farthest that an element may be from a copy and still be replaced. For a copy at (100,
    // 100), one at (100.3, 100.3) is about 0.42 away and goes, while one at (100.4, 100.4) is
    // about 0.57 away and stays.
    constexpr double samePlace = 0.5;
    for (const auto& [copy, index] : joining) {
        // The box narrows the search and the distance decides. An element close to two copies must
        // enter `leaving` once, or it would be removed twice.
        Layer::Elements near;
        if (const Layer* layer = editor.getLayer(index))
            layer->getUnsortedElements(WorldBox::around(copy->getPos(), samePlace), near);
        for (const std::shared_ptr<Element>& element : near)
            if ((element->getPos() - copy->getPos()).getR() <= samePlace &&
                !holds(leaving, element))
                addLeaving(element);
    }
}

Selection copyForPasting(const Selection& originals, std::optional<int> targetLayer,
                         const Vector2d& offset)
{
    const bool goesToTarget = targetLayer && getAllOnSameLayer(originals);
    Selection copies = deepCopyElements(originals);
    // CommandCreateElements gives out priorities in list order, so the copies must be sorted to
    // keep their stacking.
    std::ranges::stable_sort(copies, ElementLayerPairVisualCmp);
    for (auto& [copy, layer] : copies) {
        copy->setPos(copy->getPos() + offset);
        if (goesToTarget)
            layer = *targetLayer;
    }
    return copies;
}
