/*
 * Changes the layers of the open level and then rebuilds the editor's list of them. Undo relies on
 * the strict order of the history: the layers are then as execute left them, so the stored indices
 * still fit.
 */
#include "editor/commands/LayerCommands.h"

#include "editor/LevelEditor.h"
#include "world/ElementEngine.h"

bool CommandAddLayer::execute()
{
    ElementEngine* engine = editor.getElementEngine();
    if (!engine)
        return false;
    engine->addLayer();
    editor.repopulateLayerListBox(engine->getNumLayers() - 1);
    return true;
}

void CommandAddLayer::undo()
{
    // The added layer is the last one again, since whatever was done after it has been undone.
    editor.getElementEngine()->deleteLayer(editor.getNumLayers() - 1);
    editor.repopulateLayerListBox(editor.getSelectedLayer());
}

CommandRemoveLayer::CommandRemoveLayer(LevelEditor& editor, int layerIndex)
    : editor(editor),
      layerIndex(layerIndex)
{
    setName("Remove Layer");
}

// Defined here because destroying the unique_ptr needs the full type of Layer, which the header
// only declares.
CommandRemoveLayer::~CommandRemoveLayer() = default;

bool CommandRemoveLayer::execute()
{
    if (!editor.getLayer(layerIndex))
        return false;
    removedLayer = editor.getElementEngine()->removeLayer(layerIndex);
    editor.repopulateLayerListBox(layerIndex - 1);
    return true;
}

void CommandRemoveLayer::undo()
{
    editor.getElementEngine()->addLayer(layerIndex, std::move(removedLayer));
    editor.repopulateLayerListBox(layerIndex);
}

CommandMoveLayer::CommandMoveLayer(LevelEditor& editor, int fromIndex, int toIndex)
    : editor(editor),
      fromIndex(fromIndex),
      toIndex(toIndex)
{
    setName("Move Layer");
}

bool CommandMoveLayer::move(int from, int to)
{
    if (!editor.getLayer(from) || !editor.getLayer(to))
        return false;
    ElementEngine& engine = *editor.getElementEngine();
    // `to` is an index in the list after the removal. Moving 0 to 2 in A B C D gives B C D and
    // then B C A D, and moving 2 to 0 restores the first order.
    engine.addLayer(to, engine.removeLayer(from));
    editor.repopulateLayerListBox(to);
    return true;
}
