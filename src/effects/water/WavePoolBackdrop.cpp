/*
 * Paints what lies behind the surface and works out the camera difference that the surface passes
 * share. Each pass gives its view matrix to getCamDiff, turns the result into world lines with
 * getPosY4 to getPosY5, and projects those to the screen. Sky and background water both start from
 * the far-back line, so they must use the same difference. The sky goes first, drawFarBack covers
 * its lower rim, and drawBack adds the far sea later.
 */
#include "core/math/Numbers.h"
#include "effects/PlayView.h"
#include "effects/water/WavePool.h"
#include "graphics/Shapes.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/images/ImageMap.h"
#include "profile/Options.h"
#include "world/ElementEngine.h"

using BGUI::Colour;
using BGUI::Matrix2d;
using BGUI::Vector2d;

namespace {

// One straight piece of the curve from the camera's depth to the camera difference.
struct Segment {
    double length;
    double slope;
};

// The segments add up to about 42.8 over a length of 76, so the camera difference seen from above
// stops at -42.8 however high the camera climbs.
constexpr Segment curveAbove[] = {{20, 1},      {7, 0.8},      {7, 0.64}, {7, 0.512}, {7, 0.4096},
                                  {7, 0.32768}, {7, 0.262144}, {7, 0.21}, {7, 0.1}};
constexpr Segment curveBelow[] = {{7, 1.3}, {7, 1.6}, {7, 1.3}, {7, 1},  {7, 0.8},
                                  {7, 0.6}, {7, 0.4}, {7, 0.2}, {7, 0.1}};

// The curve starts at 0 and is flat after its last segment.
double follow(std::span<const Segment> curve, double distance)
{
    double value = 0;
    for (const Segment& segment : curve) {
        // Once the distance is used up it turns negative, and the clamp lets later segments add
        // nothing. On curveAbove, 25 gives 20 * 1 + 5 * 0.8 = 24.
        value += std::clamp(distance, 0.0, segment.length) * segment.slope;
        distance -= segment.length;
    }
    return value;
}

double screenY(const Matrix2d& worldToScreen, double y)
{
    return (worldToScreen * Vector2d(0, y)).y;
}

// Fills the width of the screen between two screen lines with a gradient.
void fillBand(const SpriteToScreen& mapping, double top, double bottom, Colour above, Colour below)
{
    const Options& options = Options::instance();
    const double width = options.getGameWidth();
    above.a = below.a = static_cast<float>(mapping.getOpacity());
    BGUI::Shapes::instance().drawFillQuad(nullptr, 0, top, width, top, width, bottom, 0, bottom,
                                          above, above, below, below);
}

}

// The y axis points down, so a high camera gives a negative depth. Level with the surface, depth
// and result are both -20; 300 units below it, depth is 10 and the result 7 * 1.3 + 3 * 1.6 =
// 13.9.
double WavePool::getCamDiffHelper(const Matrix2d& worldToScreen, double surfaceY) const
{
    constexpr double withoutBackWater = -15;
    constexpr double edgeOnDepth = 200; // from here the camera sees the surface as a line

    if (!settings.drawBackWater)
        return withoutBackWater;
    const double depth = (getScreenCentre(worldToScreen).y - surfaceY - edgeOnDepth) * 0.1;
    return depth < 0 ? -follow(curveAbove, -depth) : follow(curveBelow, depth);
}

// During a transfer, the old and the current level both blend from the old difference to the
// current one, each in its own scale, so that their surfaces stay in step on the screen.
double WavePool::getCamDiff(const Matrix2d& worldToScreen, const TransferLevelInfo& transfer) const
{
    const double own = getCamDiffHelper(worldToScreen, getWaterLevel());
    const SpriteCamera* const otherCamera =
        transfer.isCurrentLevel ? transfer.oldCamera : transfer.camera;
    if (!transfer.active || !otherCamera)
        return own;

    // Projects this pool's surface to the screen and back through the other camera, to learn how
    // deep that camera is below the same screen line.
    const Matrix2d otherView = ElementEngine::plainView(*otherCamera, transfer).getMatrix();
    const Vector2d surfaceThere =
        otherView.getInverse() * (worldToScreen * Vector2d(0, getWaterLevel()));
    const double other = getCamDiffHelper(otherView, surfaceThere.y);

    const double t = transfer.position;
    // Position 0 gives the old level's difference and 1 the current one's; 0.5 is eased to 0.75.
    // Squaring a negative position keeps the weight from going below 0: -0.5 gives 0.25.
    const double eased = t >= 0 ? 1 - (1 - t) * (1 - t) : t * t;
    if (transfer.isCurrentLevel)
        return std::lerp(other * transfer.oldToCurrentScale, own, eased);
    return std::lerp(own, other / transfer.oldToCurrentScale, eased);
}

void WavePool::drawSky(const SpriteToScreen& mapping, const TransferLevelInfo& transfer) const
{
    constexpr double delay = 3;   // seconds
    constexpr double overlap = 2; // pixels behind the water, so that no gap shows at the horizon

    const bool isDelayed =
        settings.delayDrawBackground && playView && playView->getSubLevelTime() < delay;
    if (!settings.drawSkyBackground || isDelayed)
        return;

    const Matrix2d& matrix = mapping.getMatrix();
    const double base =
        screenY(matrix, getPosY5(getCamDiff(matrix, transfer)) + settings.skyBottomOffsetY);
    const double height = matrix.getScale() * settings.skyHeightWorld;
    const double middle = base - 0.2 * height;

    const WaterLook& look = getLook();
    fillBand(mapping, 0, base - height, look.skyTop, look.skyTop);
    fillBand(mapping, base - height, middle, look.skyTop, look.skyMiddle);
    fillBand(mapping, middle, base + overlap, look.skyMiddle, look.skyBottom);
}

void WavePool::drawFarBack(const SpriteToScreen& mapping, const TransferLevelInfo& transfer)
{
    if (settings.drawWaterBackground) {
        const double camDiff = getCamDiff(mapping.getMatrix(), transfer);
        drawWaterBackground(mapping, camDiff);
        if (settings.drawBackWater && camDiff >= 0)
            drawRow3FillBackRow(mapping, camDiff);
    }
    drawDebris(mapping, WaterDebrisEngine::Depth::far);
}

void WavePool::drawWaterBackground(const SpriteToScreen& mapping, double camDiff) const
{
    // The nudge keeps the upper edge hidden behind the surface.
    const double nudge = std::clamp(-camDiff, -1.0, 1.0);
    // A camera difference of -20 moves the edge one pixel down and 0.4 moves it 0.4 pixels up, so
    // the shift doesn't jump when the camera passes the edge-on depth.
    const double top = screenY(mapping.getMatrix(), getPosY5(camDiff)) + nudge;
    const double depth = mapping.getMatrix().getScale() * settings.waterDepthWorld;

    const WaterLook& look = getLook();
    fillBand(mapping, top + depth, Options::instance().getGameHeight(), look.waterBottom,
             look.waterBottom);
    fillBand(mapping, top + depth / 2, top + depth, look.waterMiddle, look.waterBottom);
    fillBand(mapping, top, top + depth / 2, look.waterTop, look.waterMiddle);
}

// Seen from below, the farthest row of the surface fades into this band instead of into the sky.
void WavePool::drawRow3FillBackRow(const SpriteToScreen& mapping, double camDiff) const
{
    const Matrix2d& matrix = mapping.getMatrix();
    const Vector2d from =
        matrix * Vector2d(mapping.getSpriteLeft() - 3 * WaveColumns::spacing, getPosY4(camDiff));
    const Vector2d to =
        matrix * Vector2d(mapping.getSpriteRight() + 4 * WaveColumns::spacing, getPosY5(camDiff));
    const Colour& colour = getLook().waterTop;
    BGUI::Shapes::instance().drawFillRect(nullptr, from.x, from.y, to.x, to.y, colour.r, colour.g,
                                          colour.b, mapping.getOpacity());
}

// The far sea seen from above. Its two layers follow the camera in part, so they pass more slowly.
void WavePool::drawBackLayers(const SpriteToScreen& mapping, double camDiff)
{
    // Needs a negative difference, or the pictures would be upside down. At -20 the first layer
    // spans -81.2 to -60 from the water level and the second -100 to -78.8, so they overlap by 2.4
    // units and leave no gap.
    const double centreX = getScreenCentre(mapping.getMatrix()).x;
    drawWaterBackLayer(mapping, backCell, 0.25 * centreX - 0.1 * textureScroll.x,
                       getPosY45Middle2(camDiff), getPosY4(camDiff));
    drawWaterBackLayer(mapping, farBackCell, 0.5 * centreX - 0.05 * textureScroll.x,
                       getPosY5(camDiff), getPosY45Middle1(camDiff));
}

void WavePool::drawWaterBackLayer(const SpriteToScreen& mapping, const EffectCell& picture,
                                  double startX, double top, double bottom)
{
    constexpr int mostTiles = 10'000;

    const auto [map, cell] = picture.select();
    if (!map)
        return;

    const Matrix2d toWorld = mapping.getMatrix().getInverse();
    const double left = (toWorld * Vector2d()).x;
    const double right = (toWorld * Vector2d(Options::instance().getGameWidth(), 0)).x;
    const double width = cell->origWidth;
    // The 2 makes up for the start left of the view and for the truncation: 1800 units with tiles
    // of 512 give 5.5, cut to 5.
    const int tiles = std::clamp(BGUI::truncateToInt((right - left) / width + 2), 0, mostTiles);
    // Four vertices for each tile, because the source jumps from x2 back to x1 at a seam and
    // neighbours can't share them.
    if (!strip.begin(map, mapping.getMatrix(), 4 * tiles))
        return;

    Colour white;
    white.a = static_cast<float>(mapping.getOpacity());
    const auto addEdge = [&](double x, int sourceX) {
        strip.add({x, top}, Vector2d(sourceX, cell->y1), white);
        strip.add({x, bottom}, Vector2d(sourceX, cell->y2), white);
    };
    // Starts at the last tile border left of the view. With startX 250, left 1000 and width 512,
    // 750 / 512 rounds up to 2, less 1 is one tile, so the row starts at 762.
    const double firstX = startX + (std::ceil((left - startX) / width) - 1) * width;
    for (int tile = 0; tile < tiles; ++tile) {
        addEdge(firstX + tile * width, cell->x1);
        addEdge(firstX + (tile + 1) * width, cell->x2);
    }
    strip.draw();
}

// The far, middle and near passes each ask for their own depth, so the debris is drawn in just one
// of them.
void WavePool::drawDebris(const SpriteToScreen& mapping, WaterDebrisEngine::Depth depth) const
{
    if (debris && debris->getDepth() == depth)
        debris->draw(mapping.getMatrix(), static_cast<float>(mapping.getOpacity()));
}
