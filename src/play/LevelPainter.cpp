#include "play/LevelPainter.h"

#include "graphics/Shapes.h"
#include "graphics/SpriteCamera.h"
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
        level.drawFillBlackOutsideLevelEdge(camera, transfer.active && !transfer.isCurrentLevel);
    }
    camera.setOpacity(1);
}

}

void drawLevelOrMultiLevel(const MultiLevel& levels, SpriteCamera& camera,
                           const DisplayRect& display, Layers layers)
{
    Level& level = *levels.getCurrentLevel();
    Level* oldLevel = levels.getLastLevel();
    if (!levels.getTransitioningLevel() || !oldLevel) {
        drawLevel(level, camera, 1, display, layers, {});
        return;
    }

    SpriteCamera oldCamera;
    oldCamera.setPos(levels.currentToOldLevelPoint(camera.getPos()));
    oldCamera.setZoom(levels.currentToOldLevelDistance(camera.getZoom()));
    oldCamera.setLevel(oldLevel);

    const double position = levels.getTransitionPosition();
    const bool isThroughBlack = requireFadingToBlackLevelTransition(levels);
    const bool isLeap = !isThroughBlack && levels.isLeapInScale();
    const TransferLevelInfo leaving = {.active = true,
                                       .position = position,
                                       .oldToCurrentScale = levels.oldToCurrentLevelDistance(1),
                                       .camera = isLeap ? nullptr : &camera,
                                       .oldCamera = isLeap ? nullptr : &oldCamera};
    TransferLevelInfo entering = leaving;
    entering.isCurrentLevel = true;

    double opacity = position;
    if (isThroughBlack)
        opacity = position < 0.5 ? 0 : 1;

    if (BGUI::Manager::fillMagentaBackground) {
        drawLevel(level, camera, 1, display, layers, entering);
        drawLevel(*oldLevel, oldCamera, 1 - opacity, display, layers, leaving);
        return;
    }
    if (!isLeap) {
        drawLevel(*oldLevel, oldCamera, layers == Layers::lower ? 1 : 1 - opacity, display, layers,
                  leaving);
        drawLevel(level, camera, opacity, display, layers, entering);
        return;
    }

    // One level takes the other's place when the light is brightest. Half transparent, a level that is so
    // much enlarged would show where its pictures overlap.
    const bool isBefore = position < 0.25;
    const double light = isBefore ? 4 * position : std::max(3 - 8 * position, 0.0);
    const double shown = layers == Layers::lower ? 1 : 1 - light;
    if (isBefore)
        drawLevel(*oldLevel, oldCamera, shown, display, layers, leaving);
    else
        drawLevel(level, camera, shown, display, layers, entering);
    if (light > 0 && layers == Layers::lower) {
        BGUI::Shapes::instance().drawFillRect(nullptr, display.left, display.top,
                                              display.left + display.width,
                                              display.top + display.height, 1, 0.95, 0.8, light);
        drawLevel(level, camera, 0, display, layers, entering); // only the players, who stay opaque
    }
}

void drawFadeToBlackLevelTransition(const MultiLevel& levels)
{
    if (!requireFadingToBlackLevelTransition(levels))
        return;

    const double position = levels.getTransitionPosition();
    BGUI::dimScreen(2 * std::min(position, 1 - position));
}
