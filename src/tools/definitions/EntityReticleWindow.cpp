/*
 * edit remembers the box and the override flag of the entity and opens the form. From then on the
 * check box and the drags write straight into the entity, so draw shows each change at once. "Ok"
 * has nothing left to store and only decides whether to report a change.
 */
#include "tools/definitions/EntityReticleWindow.h"

#include "tools/AssetEditor.h"

using BGUI::Vector2d;

EntityReticleWindow::EntityReticleWindow(Window& parent, Widgets::Action onChanged)
    : Form(parent, "entityreticle", "Entity Reticle", 700, 700),
      overrideBox(widgets.addCheckBox("Override", {20, 40})),
      view(AssetEditor::centredView(0.7))
{
    setDraggable(false); // the entity is drawn in the middle of the screen
    widgets.setAction(overrideBox,
                      [this] { entity->setOverrideReticle(overrideBox.getSelected()); });
    const auto keep = [this, onChanged] {
        // A drag counts only if the override is on. If it was off at the start and still is,
        // moving the corners reports nothing.
        if (entity->getOverrideReticle() != savedOverride || (savedOverride && dragged))
            onChanged();
        return true;
    };
    addOkCancel(keep, "Ok", [this] {
        entity->setOverrideReticle(savedOverride);
        entity->setReticlePos(savedBox);
    });
}

void EntityReticleWindow::edit(ElementEntity::Pointer shown)
{
    entity = std::move(shown);
    savedOverride = entity->getOverrideReticle();
    // This is read before a default box is set below, so "Cancel" brings back the box without
    // width.
    savedBox = entity->getReticlePos();
    dragged = false;
    overrideBox.setSelected(savedOverride);

    // An entity without a box of its own starts with the one that it is seen with.
    if (savedBox.left == savedBox.right) {
        // The box is one entity width wide. A ratio of 0.5 gives the corners (-0.5, -0.25) and
        // (0.5, 0.25).
        const double halfHeight = entity->getAspectRatio() / 2;
        entity->setReticlePos({-0.5, -halfHeight, 0.5, halfHeight});
    }
    open();
}

void EntityReticleWindow::draw()
{
    Form::draw();
    entity->drawBase(view);
    entity->drawReticleBox(view, 1);
}

void EntityReticleWindow::messageMousePressed(int x, int y, int button)
{
    // Of two corners that are equally near, the first in this list is taken.
    constexpr std::array corners = {ElementEntity::bottomLeft, ElementEntity::bottomRight,
                                    ElementEntity::topRight, ElementEntity::topLeft};
    const bool isInFrame = x >= getLeft() && x < getRight() && y >= getTop() && y < getBottom();
    // The corner of the last drag is forgotten first. Otherwise a press on a button or outside the
    // frame, followed by a drag, would move it.
    dragCorner.reset();
    if (isInFrame && !someChildContains(x, y))
        dragCorner = std::ranges::min(corners, {}, [&](ElementEntity::ReticleCorner corner) {
            // The distance is measured in screen pixels, so the choice matches what is seen at
            // this zoom.
            return (entity->getReticleCornerScreen(corner, view) - Vector2d(x, y)).getR();
        });
    Form::messageMousePressed(x, y, button);
}

void EntityReticleWindow::messageMouseDrag(int x, int y, int button, bool moved)
{
    if (dragCorner) {
        entity->setReticleCornerScreen(*dragCorner, view, Vector2d(x, y));
        dragged = true;
    }
    Form::messageMouseDrag(x, y, button, moved);
}
