/*
 * Draws a level from back to front in two passes. The first takes the layers that don't draw above
 * and puts the sky, the water and the play window's arrows and particles between them; the second
 * takes the layers that do. Sky, water and play share views made by plainView(), while each layer
 * builds its own view from the camera and display. A layer mask narrows the layers only, not the
 * sky or water. Where a developer switch asks for it, grids and physics bodies go on top of the
 * layers just drawn.
 */
#include "graphics/SpriteCamera.h"
#include "graphics/SpriteToScreen.h"
#include "profile/DeveloperSwitches.h"
#include "profile/Options.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/LevelServices.h"
#include "world/LevelWater.h"
#include "world/PlaySession.h"

#include <box2d/b2_world.h>

#include <cmath>

namespace {

// What play adds to a level lies in the coordinates of the current one, also during a move.
PlaySession* getPlay(const TransferLevelInfo& transfer)
{
    // The condition groups as (not active, or current level) ? play : null. During a move the
    // other level gets null, so callers must test the result.
    return !transfer.active || transfer.isCurrentLevel ? levelServices.play : nullptr;
}

}

// The view spans the full game size from 0, 0, not the display rectangle that the layers and
// drawBodies() use.
SpriteToScreen ElementEngine::plainView(const SpriteCamera& camera,
                                        const TransferLevelInfo& transfer)
{
    const Options& options = Options::instance();
    SpriteToScreen view;
    view.setToCamera(camera, 1, 1, 0, 0, options.getGameWidth(), options.getGameHeight(), false,
                     transfer);
    return view;
}

// With 5 layers and limits 1, 2 and 2, this draws the sky, layers 0 and 1, the far back water,
// layer 2, the back water, no layer, the arrows, the front water, then layers 3 and 4.
void ElementEngine::drawDontDrawAboveLayers(const SpriteCamera& camera, const DisplayRect& display,
                                            const TransferLevelInfo& transfer,
                                            const LayerMask* mask)
{
    if (!level)
        return;

    // Draws the layers from where the last call stopped up to the given one.
    int next = 0;
    const auto drawUpTo = [&](int last, const SpriteCamera& view) {
        // `last` is inclusive. Comparing before adding 1 caps a limit beyond the last layer
        // without overflow, and a limit of -1 gives an end of 0, so nothing is drawn.
        const int end = last < getNumLayers() ? last + 1 : getNumLayers();
        drawLayers(next, end, false, view, display, transfer, mask);
        // Never moves back, so limits out of order draw no layer twice. After a limit of 3, a
        // limit of 1 runs no loop and leaves `next` at 4.
        next = std::max(next, end);
    };

    // While a level fades in, its water doesn't hide the sky behind it. So the sky, and all that stands on
    // the horizon, fades in later where the camera is under water.
    const double depth =
        (camera.getPos().y - level->waterLevel) / (camera.getZoom() * display.height);
    SpriteCamera farCamera = camera;
    // Depth is a share of the view's height. 540 units under water at zoom 2 and height 1080 give
    // 0.25 and an exponent of 2.5, so an opacity of 0.5 becomes about 0.18. Above water the
    // exponent is 1, and from half a height down it is 4. Full opacity stays full at any depth.
    farCamera.setOpacity(std::pow(camera.getOpacity(), 1 + 6 * std::clamp(depth, 0.0, 0.5)));
    drawSky(farCamera, transfer);
    drawUpTo(level->getDrawFarBackWaterAfterLayer(), farCamera);
    drawWaveFarBack(camera, transfer);
    drawUpTo(level->getDrawBackWaterAfterLayer(), camera);
    drawWaveBack(camera, transfer);
    drawUpTo(level->getDrawFrontWaterAfterLayer(), camera);
    // Comes before the front water, so that the water lies over the arrows.
    drawTutArrows(camera, transfer);
    drawWaveFront(camera, transfer);
    drawUpTo(getNumLayers(), camera);
}

void ElementEngine::drawDrawAboveLayers(const SpriteCamera& camera, const DisplayRect& display,
                                        const TransferLevelInfo& transfer, const LayerMask* mask)
{
    drawLayers(0, getNumLayers(), true, camera, display, transfer, mask);
}

void ElementEngine::draw(const SpriteCamera& camera, const DisplayRect& display,
                         const TransferLevelInfo& transfer)
{
    drawDontDrawAboveLayers(camera, display, transfer);
    drawDrawAboveLayers(camera, display, transfer);
}

void ElementEngine::drawLayers(int first, int end, bool above, const SpriteCamera& camera,
                               const DisplayRect& display, const TransferLevelInfo& transfer,
                               const LayerMask* mask)
{
    const auto isDrawn = [&](int i) {
        return layers[i]->getDrawAbove() == above && (!mask || isIn(*mask, i));
    };
    for (int i = first; i < end; ++i)
        if (isDrawn(i))
            layers[i]->draw(camera, display, transfer);

    // A second loop, so that no later layer of the range covers the grid of an earlier one.
    if (developerSwitches.showLayerGrids)
        for (int i = first; i < end; ++i)
            if (isDrawn(i))
                layers[i]->drawGrid(camera, display);
    // Bodies belong to the world and not to a layer, so neither the range nor the mask limits
    // them.
    if (developerSwitches.showCollisionInfo)
        drawBodies(camera, display, transfer);
}

void ElementEngine::drawBodies(const SpriteCamera& camera, const DisplayRect& display,
                               const TransferLevelInfo& transfer)
{
    SpriteToScreen view;
    view.setToCamera(camera, 1, 1, display.left, display.top, display.width, display.height, false,
                     transfer);
    debugDraw.SetFlags(b2Draw::e_shapeBit);
    debugDraw.setSpriteToScreen(&view);
    world->DebugDraw();
    // The view is a local variable, so the pointer to it must not outlive this call.
    debugDraw.setSpriteToScreen(nullptr);
}

void ElementEngine::drawTransfers(int transferCount, const SpriteCamera& camera,
                                  const DisplayRect& display) const
{
    for (const auto& layer : layers)
        layer->drawTransfers(transferCount, camera, display);
}

LevelWater* ElementEngine::getWater() const
{
    return level ? level->getWaveEngine() : nullptr;
}

// Governs the back and front water. The sky and the far back water don't ask it, so they also show
// in the editor.
bool ElementEngine::showWater(const SpriteCamera& camera)
{
    return !camera.getIsLevelEditor() || developerSwitches.showEditorWater;
}

void ElementEngine::drawSky(const SpriteCamera& camera, const TransferLevelInfo& transfer) const
{
    if (LevelWater* const water = getWater())
        water->drawSky(plainView(camera, transfer), transfer);
}

void ElementEngine::drawWaveFarBack(const SpriteCamera& camera,
                                    const TransferLevelInfo& transfer) const
{
    if (LevelWater* const water = getWater())
        water->drawFarBack(plainView(camera, transfer), transfer);
}

void ElementEngine::drawWaveBack(const SpriteCamera& camera,
                                 const TransferLevelInfo& transfer) const
{
    LevelWater* const water = getWater();
    if (water && showWater(camera))
        water->drawBack(plainView(camera, transfer), transfer);
}

void ElementEngine::drawTutArrows(const SpriteCamera& camera,
                                  const TransferLevelInfo& transfer) const
{
    if (PlaySession* const play = getPlay(transfer))
        play->drawTutArrows(plainView(camera, transfer));
}

// The play window's particles are drawn between the water's particles and its surface.
void ElementEngine::drawWaveFront(const SpriteCamera& camera,
                                  const TransferLevelInfo& transfer) const
{
    // This leaves out the play window's particles too, not just the water.
    if (!showWater(camera))
        return;
    const SpriteToScreen view = plainView(camera, transfer);
    LevelWater* const water = getWater();
    if (water)
        water->drawParticles(view);
    // Stands between two tests of `water` because the particles are also drawn in a level without
    // water.
    if (PlaySession* const play = getPlay(transfer))
        play->drawParticles(view);
    if (water)
        water->drawFront(view, transfer);
}
