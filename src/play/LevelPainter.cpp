/*
 * Draws the current sub-level, or both sub-levels while a move between them is under way. For a
 * move, drawLevelOrMultiLevel derives a second camera with the same view in the old sub-level,
 * bundles everything in a Move and chooses between a fade through black, a leap in scale and a
 * plain cross-fade. Lower and above layers are drawn by separate calls, and each transition treats
 * them differently where they overlap. drawFadeToBlackLevelTransition supplies the darkness for
 * the first kind and has to be drawn over the levels.
 */
#include "play/LevelPainter.h"

#include "entities/ElementEntity.h"
#include "graphics/Shapes.h"
#include "graphics/SpriteCamera.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/TransferLevelInfo.h"
#include "gui/Manager.h"
#include "gui/widgets/Dialog.h"
#include "play/LevelTraits.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

#include <algorithm>

namespace {

bool requireFadingToBlackLevelTransition(const MultiLevel& levels)
{
    // The last level may be null, so it is tested before its file name is read.
    return levels.getTransitioningLevel() && levels.getLastLevel() &&
           LevelTraits::fadesThroughBlack(levels.getLastLevel()->getFilename(),
                                          levels.getCurrentLevel()->getFilename());
}

void drawLevel(Level& level, SpriteCamera& camera, double opacity, const DisplayRect& display,
               Layers layers, const TransferLevelInfo& transfer)
{
    camera.setOpacity(opacity);
    if (layers == Layers::lower) {
        level.getElementEngine()->drawDontDrawAboveLayers(camera, display, transfer);
    } else {
        level.getElementEngine()->drawDrawAboveLayers(camera, display, transfer);
        // Of the two sub-levels of a move only the old one passes true, because drawNew marks its
        // copy of the info as current.
        level.drawFillBlackOutsideLevelEdge(camera, transfer.active && !transfer.isCurrentLevel);
    }
    // The camera belongs to the caller, so a faded opacity must not stay on it.
    camera.setOpacity(1);
}

// The two sub-levels of a move, as one camera sees them.
struct Move {
    // Holds references, also to a camera that is local to drawLevelOrMultiLevel, so a Move must
    // not outlive that call.
    const MultiLevel& levels;
    SpriteCamera& camera;
    SpriteCamera& oldCamera; // the same view in the old sub-level
    const DisplayRect& display;
    Layers layers;
    TransferLevelInfo info;

    void drawOld(double opacity) const
    {
        drawLevel(*levels.getLastLevel(), oldCamera, opacity, display, layers, info);
    }

    void drawNew(double opacity) const
    {
        TransferLevelInfo entering = info;
        entering.isCurrentLevel = true;
        drawLevel(*levels.getCurrentLevel(), camera, opacity, display, layers, entering);
    }
};

void drawFade(const Move& move, double opacity)
{
    // The order is reversed here: the new sub-level lies opaque below and the old one fades away
    // on top.
    if (BGUI::Manager::fillMagentaBackground) {
        move.drawNew(1);
        move.drawOld(1 - opacity);
        return;
    }
    // The old lower layers stay opaque under the new ones. If both were half transparent, a
    // quarter of the background would show through in the middle of the fade. The above layers
    // have to fade out, or they would remain in full until the end.
    move.drawOld(move.layers == Layers::lower ? 1 : 1 - opacity);
    move.drawNew(opacity);
}

// The screen is black in the middle of this move.
void drawFadeThroughBlack(const Move& move)
{
    // A hard switch: 0.4 still shows the old sub-level and 0.6 the new one. The jump is hidden
    // because drawFadeToBlackLevelTransition is fully dark at 0.5.
    drawFade(move, move.info.position < 0.5 ? 0 : 1);
}

// One level takes the other's place when the light is brightest. Half transparent, a level that is so much
// enlarged would show where its pictures overlap. The players stay in front of the light.
void drawLeap(const Move& move, std::span<const Players::Creature> players)
{
    constexpr double brightest = 0.25; // positions in the move
    constexpr double lightEnd = 0.375;

    const double position = move.info.position;
    const bool isBefore = position < brightest;
    // Rises to 1 at position 0.25 and is back at 0 by 0.375: both 0.125 and 0.3125 give 0.5. Later
    // positions would turn negative and are held at 0.
    const double light = isBefore ? position / brightest
                                  : std::max((lightEnd - position) / (lightEnd - brightest), 0.0);
    // The light is painted with the lower layers only, so the above layers fade by the same amount
    // and are gone when it is brightest.
    const double opacity = move.layers == Layers::lower ? 1 : 1 - light;
    if (isBefore)
        move.drawOld(opacity);
    else
        move.drawNew(opacity);
    if (light == 0 || move.layers == Layers::above)
        return;

    const DisplayRect& display = move.display;
    BGUI::Shapes::instance().drawFillRect(nullptr, display.left, display.top,
                                          display.left + display.width,
                                          display.top + display.height, 1, 0.95, 0.8, light);
    SpriteToScreen view;
    // Uses the camera of the new sub-level even before the switch, while the picture below still
    // shows the old one.
    view.setToCamera(move.camera, 1, 1, display.left, display.top, display.width, display.height,
                     false, {});
    for (const Players::Creature& player : players)
        player->draw(view);
}

}

void drawLevelOrMultiLevel(const MultiLevel& levels, std::span<const Players::Creature> players,
                           SpriteCamera& camera, const DisplayRect& display, Layers layers)
{
    Level* const oldLevel = levels.getLastLevel();
    if (!levels.getTransitioningLevel() || !oldLevel) {
        drawLevel(*levels.getCurrentLevel(), camera, 1, display, layers, {});
        return;
    }

    SpriteCamera oldCamera;
    // Position and zoom are converted from the current camera on every call, which keeps the two
    // pictures aligned while that camera moves.
    oldCamera.setPos(levels.currentToOldLevelPoint(camera.getPos()));
    oldCamera.setZoom(levels.currentToOldLevelDistance(camera.getZoom()));
    oldCamera.setLevel(oldLevel);

    const bool isThroughBlack = requireFadingToBlackLevelTransition(levels);
    // Black takes precedence, so a move that qualifies for both is not drawn as a leap.
    const bool isLeap = !isThroughBlack && levels.isLeapInScale();
    // In a leap both camera pointers of the info are null, so whatever reads them has to allow for
    // that.
    const Move move = {levels,
                       camera,
                       oldCamera,
                       display,
                       layers,
                       {.active = true,
                        .position = levels.getTransitionPosition(),
                        .oldToCurrentScale = levels.oldToCurrentLevelDistance(1),
                        .camera = isLeap ? nullptr : &camera,
                        .oldCamera = isLeap ? nullptr : &oldCamera}};
    if (isThroughBlack)
        drawFadeThroughBlack(move);
    else if (isLeap)
        drawLeap(move, players);
    else
        drawFade(move, move.info.position);
}

void drawFadeToBlackLevelTransition(const MultiLevel& levels)
{
    if (!requireFadingToBlackLevelTransition(levels))
        return;

    const double position = levels.getTransitionPosition();
    // Darkness rises and falls evenly: 0.25 gives 0.5, the middle gives 1, and both ends give 0.
    BGUI::dimScreen(2 * std::min(position, 1 - position));
}
