/*
 * Shows a clone of the selected definition at a fixed size and lets the pointer change its shapes
 * and points, while two child windows change its shadow and reticle. Selecting a name puts the
 * clone in `touchedDefs` and in `shown`. Pointer events are converted to widths of that clone and
 * then go to the shape panel or place a point. Each update animates the clone and draw paints it.
 * write measures the touched clones, copies their geometry to the definitions and to the entities
 * that share their shapes, and then writes the file.
 */
#include "tools/definitions/ElementEntityDefEditor.h"

#include "core/Display.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "graphics/Shapes.h"
#include "graphics/skeleton/AnimationSlots.h"
#include "gui/HandOver.h"
#include "gui/ScreenNames.h"
#include "gui/input/DEvent.h"
#include "gui/input/Input.h"
#include "gui/widgets/Slider.h"
#include "platform/KInput.h"
#include "tools/LoadChecks.h"
#include "world/physics/ShapeDefs.h"

using namespace BGUI;

namespace {

// Both sides must be at least 1, so 0 by 40 fails. For such an entity animateShown skips
// initActiveVisualRep and drawShown leaves out the picture and its shadow, but the points, outline
// and reticle are still drawn.
bool hasNaturalSize(const ElementEntity& entity)
{
    return entity.getNaturalWidth() >= 1 && entity.getNaturalHeight() >= 1;
}

// An entity without a picture keeps the measures that it has.
void measure(ElementEntity& entity)
{
    // calcSizeAndCoverage runs in every case, as it stands first. The sprite and the visual reps
    // are looked at only when it returns false.
    if (entity.calcSizeAndCoverage() || entity.getSprite() || entity.getNumVisualReps() > 0)
        entity.calcDiameter();
    // These shape sets are shared with the definition, so it gets the small versions without any
    // copying.
    entity.getCollisionShapes().generateSmallScale();
    entity.getMouthShapes().generateSmallScale();
    entity.getHelperArrowShapes().generateSmallScale();
}

// Hands over what the shared shapes do not carry. write uses it twice: from the edited copy to its
// definition, then from the definition to the entities that use the same shapes. A new geometric
// property that is not shared has to be added here, or it will not reach the definition.
void copyGeometry(const ElementEntity& from, ElementEntity& to)
{
    to.setNaturalWidth(from.getNaturalWidth());
    to.setNaturalHeight(from.getNaturalHeight());
    to.setNaturalDiameter(from.getNaturalDiameter());
    to.setAspectRatio(from.getAspectRatio());
    to.setAreaCoverage(from.getAreaCoverage());
    to.setStomachPos(from.getStomachPos());
    to.setMouthEntryPos(from.getMouthEntryPos());
    to.createRoundedHelperArrowShapes();
    EntityShadowWindow::copyShadow(from, to);

    const WorldBox& box = from.getReticlePos();
    to.setOverrideReticle(from.getOverrideReticle());
    to.setReticlePos(box);
    // This is height over width: a box from (-0.5, -0.25) to (0.5, 0.25) gives 0.5. Without an
    // override, or with a box of no width, which would divide by zero, the entity's own ratio is
    // used.
    to.setReticleAspectRatio(from.getOverrideReticle() && box.right != box.left
                                 ? (box.bottom - box.top) / (box.right - box.left)
                                 : from.getAspectRatio());
}

}

// Selecting one of the two point buttons releases the other. The action of `stomachButton` uses
// `mouthEntryButton`, which is bound only by the next initialiser, so it must not run during
// construction.
ElementEntityDefEditor::ElementEntityDefEditor()
    : AssetEditor(ScreenName::elementEntityDefEditor, intersectionsFile,
                  intersectionsLoadedWhole()),
      definitionList(
          widgets.addList("definitions", {0, 25}, 250, 600, [this] { setSelectedEntity(); })),
      shapeSetGroup(widgets.addGroup({"Collision", "Mouth", "HelpArrow"}, Place::topRight(20, 30),
                                     100, [this] { setActiveIntersectionEditor(); })),
      stomachButton(widgets.addButton("Stomach", Place::topRight(20, 500), 100,
                                      [this] { mouthEntryButton.setSelected(false); })),
      mouthEntryButton(widgets.addButton("MouthEntry", Place::topRight(20, 530), 100,
                                         [this] { stomachButton.setSelected(false); })),
      flipBox(addCheckBox("Flip Y", Place::bottomRight(20, 100))),
      rotationSlider(addSlider("rotation", Place::bottomRight(20, 70), 100, 0)),
      zoomSlider(addSlider("zoom", Place::bottomRight(20, 20), 100, 0.5))
{
    // Both windows use the entity as soon as edit is called, so their menu entries depend on this
    // condition.
    const auto hasEntity = [this] { return shown != nullptr; };
    menus.add("Edit", {{"Shadow", [this] { shadowWindow.edit(shown); }, hasEntity},
                       {"Reticle", [this] { reticleWindow.edit(shown); }, hasEntity}});
    addBackgroundMenu(Background::grey);

    // The three buttons stand at x 0, 101 and 202. The group is fitted to them after they are
    // placed.
    for (int i = 0; i < shapeSetGroup.getNumButtons(); ++i)
        shapeSetGroup.getButton(i)->setPixAlPos(101 * i, 0); // in a row
    shapeSetGroup.setFitSize();
    stomachButton.setToggleButton(true);
    mouthEntryButton.setToggleButton(true);
    shapePanel.setPixAlPosX(display.width - shapePanel.getPixWidth() - 4); // clear of the entity
    shapePanel.setVisible(true);
}

// The copies are made anew, since another editor may have changed a skeleton meanwhile. Whatever
// was changed in them has been saved on leaving.
void ElementEntityDefEditor::messageBecomeVisible()
{
    // Clearing the list loses the selection, so the name is kept and selected again once the list
    // is filled.
    const std::string selected = definitionList.getSelectedString();
    touchedDefs.clear();
    definitionList.clear();
    // Definitions that use the shapes of another are not listed. write updates them through the
    // definition whose shapes they share.
    for (const auto& [name, definition] : ElementEntityDefs::instance().getDefs())
        if (!definition->getUseOthersInterVars())
            definitionList.addItem(name);
    definitionList.setSelected(selected);
}

// A name without a definition leaves `shown` as it was. The shape panel is set again in either
// case.
void ElementEntityDefEditor::setSelectedEntity()
{
    const std::string name = definitionList.getSelectedString();
    if (const ElementEntity::Pointer definition = ElementEntityDefs::instance().getDef(name)) {
        // A copy that was made earlier is used again, so unsaved changes survive a switch to
        // another entity and back.
        if (!touchedDefs.contains(name))
            touchedDefs[name] = definition->cloneEntity();
        shown = touchedDefs[name];
        shown->initializeAnimatingEntity();
        fitShown();
    }
    setActiveIntersectionEditor();
}

void ElementEntityDefEditor::fitShown()
{
    // The ratio is height over width. A ratio of 2 gives a width of 250, so that the height is the
    // side of 500; a ratio of 0.5 is raised to 1 and gives a width of 500.
    shown->setWidth(fitSize / std::max(shown->getAspectRatio(), 1.0));
    shown->calcOtherVars();
    shown->setPos({0, 0});
}

void ElementEntityDefEditor::setActiveIntersectionEditor()
{
    // Without an entity there are no shapes to edit, so the panel is emptied.
    if (!shown)
        return shapePanel.setShapeDefs(nullptr);

    // The index follows the order of the captions given to `shapeSetGroup`, which must stay the
    // order of ShapeSet. Any index other than the first two leads to the helper arrow.
    const int set = shapeSetGroup.getSelectedIndex();
    ShapeDefs& shapes = set == collisionShapes ? shown->getCollisionShapes()
                        : set == mouthShapes   ? shown->getMouthShapes()
                                               : shown->getHelperArrowShapes();
    shapePanel.setLimitNumPoints(set != helperArrowShapes);
    shapePanel.setShapeDefs({shown, &shapes});
}

void ElementEntityDefEditor::updateSelf()
{
    AssetEditor::updateSelf();
    // The queue is emptied once per update, and draw shows what has been added since.
    Shapes::instance().clearDelayDraws();
    if (shown)
        animateShown();
}

// At rest the mouth stands open, so that its shapes can be fitted to it.
void ElementEntityDefEditor::animateShown()
{
    constexpr double slowMotion = 0.25;
    // An index of -1 stands for rest. Any other is a slot that is played at a quarter of the
    // speed.
    if (animIndex >= 0) {
        shown->playAnim(animIndex, slowMotion, true);
    } else {
        shown->stopAnim();
        shown->playAnim(AnimationSlot::mouthOpenNormal, 1, true);
    }
    if (hasNaturalSize(*shown))
        shown->initActiveVisualRep();
    shown->updateAnimOrWavyImage(true);
}

void ElementEntityDefEditor::draw()
{
    // The order decides what lies on top: the entity, the edited shapes, the delayed draws, a
    // small circle at the entity's middle, and the widgets last.
    const SpriteToScreen view = getView();
    if (shown)
        drawShown(view);
    shapePanel.drawShapes(view, {0, 0}, getDisplayWidth());
    Shapes::instance().drawDelayDraws(&view);
    Shapes::instance().drawCircleEdge(&view, 0, 0, 5, 1, 0, 0, 1);
    Window::draw();
}

// The entity is turned and flipped only while it is drawn here.
void ElementEntityDefEditor::drawShown(const SpriteToScreen& view)
{
    // A slider value of 0.25 turns the entity by 90 degrees.
    shown->setAngle(rotationSlider.getSliderValue() * 360);
    shown->setFlipY(flipBox.getSelected());
    if (hasNaturalSize(*shown)) {
        shown->drawShadow(view);
        shown->drawBase(view);
    }
    shown->drawStomach(ElementEntity::createWorldView(view));
    shown->drawMouthEntry(ElementEntity::createWorldView(view));

    // The entity's middle is at (0, 0), so half its size on each side gives the outline. It takes
    // no angle and stays upright while the entity turns.
    const double x = shown->getWidth() / 2, y = shown->getHeight() / 2;
    Shapes::instance().drawRectEdge(&view, -x, -y, x, y, 1, 0, 0, 0.5);
    shown->drawReticleBox(view, 0.2);
    shown->setAngle(0);
    shown->setFlipY(false);
}

// Both axes are divided by the width. With a width of 500, a point 125 to the right of the middle
// has x 0.25. For an entity of 250 by 500 the upper and lower edges lie a distance of 1 from the
// middle. Without an entity, `fitSize` is the divisor, which keeps it above zero.
Vector2d ElementEntityDefEditor::pixParToIntersection(int x, int y) const
{
    const SpriteToScreen view = getView();
    return Vector2d(view.screenToSpriteX(x), view.screenToSpriteY(y)) / getDisplayWidth();
}

void ElementEntityDefEditor::messageMousePressed(int x, int y, int button)
{
    // A press on a widget must not change the entity beneath it. Elsewhere a selected point button
    // comes before the shapes.
    if (!someChildContains(x, y)) {
        if (stomachButton.getSelected() || mouthEntryButton.getSelected())
            placePoint(pixParToIntersection(x, y));
        else
            shapePanel.messageMousePressedIntersect(pixParToIntersection(x, y));
    }
    Window::messageMousePressed(x, y, button);
}

// One press places one point: both buttons are released at the end, so the next press goes to the
// shapes again. It is called only while one of them is selected, so the other case is the mouth
// entry.
void ElementEntityDefEditor::placePoint(const Vector2d& point)
{
    if (shown) {
        if (stomachButton.getSelected())
            shown->setStomachPos(point);
        else
            shown->setMouthEntryPos(point);
        markChanged();
    }
    stomachButton.setSelected(false);
    mouthEntryButton.setSelected(false);
}

void ElementEntityDefEditor::messageMouseDrag(int x, int y, int button, bool moved)
{
    // The second test keeps a drag that began on a widget, such as a slider, from moving shape
    // points once the pointer has left that widget.
    if (!someChildContains(x, y) && !someChildIsActive())
        shapePanel.messageMouseDragIntersect(pixParToIntersection(x, y));
    Window::messageMouseDrag(x, y, button, moved);
}

void ElementEntityDefEditor::messageMouseReleased(int x, int y, int button)
{
    // This is passed on even over a widget, so that a shape drag that ends there is finished too.
    shapePanel.messageMouseReleasedIntersect();
    Window::messageMouseReleased(x, y, button);
}

void ElementEntityDefEditor::messageMouseReleasedOut(int x, int y, int button)
{
    shapePanel.messageMouseReleasedIntersect();
    Window::messageMouseReleasedOut(x, y, button);
}

void ElementEntityDefEditor::messageCallback(DEvent& event)
{
    // Steps through the slots and back to rest: with three slots the index goes -1, 0, 1, 2, -1.
    if (isShortcut(event) && event.key == keyDigit0 + 1)
        animIndex = animIndex + 1 < AnimationSlot::count ? animIndex + 1 : -1;

    const int x = Input::instance().getMouseX(), y = Input::instance().getMouseY();
    // The panel gets keys only while the pointer is off the widgets, together with the pointer's
    // place.
    if (!someChildContains(x, y))
        shapePanel.directMessageCallback(pixParToIntersection(x, y), event);
    Window::messageCallback(event);
}

bool ElementEntityDefEditor::write()
{
    const ElementEntityDefs& defs = ElementEntityDefs::instance();
    // The names in this map were found by getDef when the copies were made.
    for (const auto& [name, copy] : touchedDefs) {
        measure(*copy);
        ElementEntity& base = *defs.getDef(name);
        copyGeometry(*copy, base);

        // Its variants share its shapes. They copy from the base, which may keep a custom coverage.
        for (const auto& [variantName, variant] : defs.getDefs())
            if (variant->getUseOthersInterVars() &&
                &variant->getCollisionShapes() == &base.getCollisionShapes())
                copyGeometry(base, *variant);
        // Sharing is recognised by the address of the collision shapes, so a separate set with
        // equal contents does not count.
        for (const auto& inGallery : EatenEntityDefs::instance().getDisplayEntities())
            if (&inGallery->getCollisionShapes() == &base.getCollisionShapes())
                copyGeometry(base, *inGallery);
    }
    // The shown copy stays in the map because editing goes on in it. If it were dropped, the next
    // save would miss its later changes.
    std::erase_if(touchedDefs, [this](const auto& entry) { return entry.second != shown; });
    // measure has recalculated this copy, so it is brought back to its size and place on screen.
    if (shown)
        fitShown();
    return defs.writeIntersectionsXML();
}

void ElementEntityDefEditor::goToMainMenu()
{
    handOver(*this, ScreenName::mainMenu,
             {.in = Transition::opacityIn, .isTogether = true, .onTop = HandOver::next});
}
