/*
 * Turns raw pointer messages into the gesture calls dragStarted(), dragMoved() and dragReleased()
 * that the derived tools fill in. setPointer() runs before each of them, so they find the pointer
 * and the drag points already in world coordinates.
 */
#include "editor/tools/Tool.h"

#include "editor/LevelEditor.h"
#include "graphics/Shapes.h"

using BGUI::Vector2d;

Tool::Tool(LevelEditor& editor) : editor(editor), widgets(editor) {}

void Tool::activate()
{
    dragging = false;
    widgets.setVisible(true);
}

void Tool::deactivate()
{
    dragging = false;
    widgets.setVisible(false);
}

void Tool::setPointer(const Vector2d& pixel)
{
    pointerPixel = pixel;

    // Through the view that draws the tool, which also exists without a layer.
    const SpriteToScreen view = editor.getLayerView(editor.getSelectedLayer());
    pointer = {view.screenToSpriteX(pixel.x), view.screenToSpriteY(pixel.y)};
    if (dragging)
        dragEnd = pointer;
}

void Tool::messageMousePressed(const Vector2d& pixel)
{
    dragging = true;
    // Since dragging is already set, this also sets dragEnd, so a click without movement ends
    // where it started.
    setPointer(pixel);
    dragStart = pointer;
    dragStarted();
}

void Tool::messageMouseMove(const Vector2d& pixel)
{
    setPointer(pixel);
    if (dragging)
        dragMoved();
}

void Tool::messageMouseReleased(const Vector2d& pixel)
{
    if (!dragging)
        return;
    // The release counts as a last move, so dragMoved() has seen the final point before
    // dragReleased() acts on it.
    messageMouseMove(pixel);
    dragging = false;
    dragReleased();
}

void Tool::drawDragRectangle(const SpriteToScreen& view) const
{
    if (dragging)
        BGUI::Shapes::instance().drawRectEdge(&view, dragStart.x, dragStart.y, dragEnd.x, dragEnd.y,
                                              1, 1, 1, 0.4);
}
