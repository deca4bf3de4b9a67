/*
 * Draws one frame of play, as a single view or as one view for each camera of a split screen. Both
 * ways share drawWorld for the level, its creatures and the helper arrows, then lay the camera's
 * colour overlay on top, and the child windows follow over the whole screen. While a world is
 * drawn, `drawnView` tells the callback for tutorial arrows which view it is in. Without a level
 * only the child windows are drawn.
 */
#include "play/GameWindow.h"

#include "graphics/Shapes.h"
#include "play/LevelPainter.h"
#include "play/controls/Steering.h"
#include "profile/DeveloperSwitches.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

using BGUI::Shapes;

namespace {

void drawWaterLineAndEdges(const Level& level, const SpriteToScreen& mapping)
{
    if (level.sideScroll) {
        const double y = mapping.spriteToScreenY(level.waterLevel);
        Shapes::instance().drawLine(nullptr, 0, y, mapping.getDisplayRight(), y, 0, 0, 1, 1);
    }
    level.drawLevelEdge(mapping);
}

}

void GameWindow::draw()
{
    if (!multiLevel)
        Window::draw();
    else if (cameras.getSplitScreen().isSplit())
        drawSplitScreen();
    else
        drawOneView();
}

void GameWindow::drawOneView()
{
    const SpriteToScreen mapping = cameras.getView(0);
    drawWorld(0, mapping);
    // These controls are no child windows, so they are drawn by hand, below the colour overlay,
    // which tints them with the world.
    if (Steering::byOnScreenJoystick()) {
        virtualJoystick.draw();
        virtualBoost.draw();
    }
    cameras[0].drawColourOverlay(0, 0, mapping.getDisplayRight(), mapping.getDisplayBottom());
    Window::draw();
    // Comes after the child windows, so that the delayed shapes lie over the displays too.
    Shapes::instance().drawDelayDraws(&mapping);
}

// The signs lie on top of the displays, but darken with them when the screen fades out.
void GameWindow::drawBetweenWindowAndTransition()
{
    // On a split screen drawSplitScreen draws the signs itself, once with the mapping of each
    // view.
    if (multiLevel && !cameras.getSplitScreen().isSplit())
        gooEatWarnings.draw(cameras.getView(0));
}

void GameWindow::drawSplitScreen()
{
    const SplitScreen& split = cameras.getSplitScreen();
    for (int view = 0; view < cameras.size(); ++view) {
        const SpriteToScreen mapping = cameras.getView(view);
        split.beginView(view);
        drawWorld(view, mapping);
        cameras[view].drawColourOverlay(0, 0, mapping.getDisplayRight(),
                                        mapping.getDisplayBottom());
        gooEatWarnings.draw(mapping);
        Shapes::instance().drawDelayDraws(&mapping);
    }
    // The views end before the divider and the displays, which belong to the whole screen and not
    // to one view.
    split.endViews();
    split.drawDivider();
    Window::draw();
}

void GameWindow::drawWorld(int view, const SpriteToScreen& mapping)
{
    const DisplayRect display = {0, 0, mapping.getDisplayRight(), mapping.getDisplayBottom()};
    const bool isSplit = cameras.getSplitScreen().isSplit();

    // Must be set before the level is drawn, as drawTutArrows is given only a mapping and reads
    // the view from here.
    drawnView = view;
    drawLevelOrMultiLevel(*multiLevel, players.all(), cameras[view], display, Layers::lower);
    for (int player = 0; player < players.size(); ++player) {
        // Each half shows just its own player's arrow, while a single view shows them all. They
        // are drawn between the two layer passes, so the upper layers cover them.
        if (!isSplit || player == view)
            players.getHelperArrow(player).draw(mapping);
    }
    drawLevelOrMultiLevel(*multiLevel, players.all(), cameras[view], display, Layers::above);
    // Follows both passes, so that the fade darkens the arrows as well; the developer lines stay
    // visible over it.
    drawFadeToBlackLevelTransition(*multiLevel);
    if (developerSwitches.showCollisionInfo)
        drawWaterLineAndEdges(*getLevel(), mapping);
}

// The level editor draws its levels in the same way, but nothing of play.
void GameWindow::drawTutArrows(const SpriteToScreen& mapping)
{
    if (isVisible())
        tutArrowEngine.draw(mapping, drawnView);
}

void GameWindow::drawParticles(const SpriteToScreen& mapping)
{
    if (!isVisible())
        return;
    particleEngine.draw(&mapping);
    additiveParticleEngine.draw(&mapping);
}
