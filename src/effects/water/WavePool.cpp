/*
 * Runs one body of water: its moving surface, the makers that drive it, its debris and light rays,
 * and the particle engines it borrows while visuals are active. Construction bounds the settings
 * and sizes everything from the largest view. Each update pushes and steps the surface, then the
 * borrowed engines, then the layers that follow the camera. Those layers ask back for the view
 * window, which is limited to the pool.
 */
#include "effects/water/WavePool.h"

#include "graphics/TransferLevelInfo.h"
#include "profile/Options.h"
#include "world/Level.h"

using BGUI::Vector2d;

namespace {

// Settings come from level files. Bounded corners bound the number of columns and wave makers.
WavePoolSettings madeSafe(WavePoolSettings settings)
{
    constexpr double farthest = 500'000;

    // NaN is tested separately because clamp would return it unchanged. It becomes 0, and a corner
    // at 2,000,000 moves to 500,000.
    for (double* value :
         {&settings.topLeft.x, &settings.topLeft.y, &settings.bottomRight.x,
          &settings.bottomRight.y, &settings.waveSize, &settings.debrisScale, &settings.maxZoomOut})
        *value = std::isnan(*value) ? 0 : std::clamp(*value, -farthest, farthest);
    return settings;
}

Vector2d largestView(const WavePoolSettings& settings)
{
    constexpr double screenMargin = 600;
    constexpr double levelMargin = 300;

    // The margin is added before the zoom: a screen of 1000 by 800 at a zoom of 2 gives 3200 by
    // 2800. With several cameras, the width also covers the whole level.
    Vector2d size =
        Vector2d(settings.screenWidth + screenMargin, settings.screenHeight + screenMargin) *
        settings.maxZoomOut;
    if (settings.numCameras >= 2)
        size.x = std::max(size.x, settings.levelWidth + levelMargin);
    return size;
}

// Returns the ends of a window around the centre, moved between low and high, relative to the centre.
std::pair<double, double> windowWithin(double centre, double size, double low, double high)
{
    // For a size of 1000 between 0 and 5000, a centre at 100 gives -100 to 900, one at 4900 gives
    // -900 to 100, and one at 2500 gives -500 to 500. If the space is smaller than the size, one
    // of the two tests must hold, and the window is the whole space.
    const double fitting = std::min(size, high - low);
    if (low > centre - size / 2)
        return {low - centre, low + fitting - centre};
    if (high < centre + size / 2)
        return {high - fitting - centre, high - centre};
    return {-size / 2, size / 2};
}

}

// Each of these initialisers reads members set before it, so the class must declare them in this
// order. The layers are made in the body because they read the finished pool.
WavePool::WavePool(const WavePoolSettings& wanted, const Level* level)
    : settings(madeSafe(wanted)),
      level(level),
      maxVisible(largestView(settings)),
      columns(getTopLeft().x, getBottomRight().x, getMaxVisibleWorldAndPoolWidth()),
      waveMakers(WaveMaker::spreadOver(getTopLeft().x, getBottomRight().x, settings.waveSize))
{
    const auto& visible = settings.debrisVisible;
    // Only the first visible layer is made: false, true, true gives the middle one, and three
    // times false gives none.
    if (const auto first = std::ranges::find(visible, true); first != visible.end())
        debris.emplace(*this, static_cast<WaterDebrisEngine::Depth>(first - visible.begin()));
    if (settings.lightRay1)
        backRays.emplace(*this, LightRayEngine::backLayer);
    if (settings.lightRay2)
        frontRays.emplace(*this, LightRayEngine::frontLayer);
    setWaterType(settings.waterType);
}

WavePool::~WavePool()
{
    deactivateVisuals();
}

void WavePool::activateVisuals()
{
    // The engines belong to WavePoolEngines. A pool that already has a set does not borrow
    // another.
    if (!lent)
        lent = &WavePoolEngines::instance().lend(*this);
}

void WavePool::deactivateVisuals()
{
    // Asks only for an owner that exists, so that a pool destroyed without one does not create it.
    if (WavePoolEngines* const owner = WavePoolEngines::existing())
        owner->takeBack(lent);
    lent = nullptr;
}

// The cells are kept apart from the settings, so a change of type has to go through here to reach
// them.
void WavePool::setWaterType(int type)
{
    settings.waterType = type;
    backCell = getLook().backCell;
    farBackCell = getLook().farBackCell;
}

// The name must match exactly, including case; any other name gives type 0.
int WavePool::stringToWaterType(const std::string& name)
{
    for (int type = 0; type < WaterLook::typeCount; ++type)
        if (name == WaterLook::of(type).name)
            return type;
    return 0;
}

void WavePool::initialize(const BGUI::Matrix2d& worldToScreen, double farBackLine)
{
    updateDebrisEngines(worldToScreen, farBackLine, true);
}

void WavePool::update(const BGUI::Matrix2d& worldToScreen)
{
    constexpr BGUI::Vector2df scrollSpeed = {200, 40}; // pixels of the tile a second

    // The makers push before columns.step, so their pushes act in the same step.
    for (WaveMaker& maker : waveMakers) {
        maker.update();
        splashPosition(maker.x, static_cast<float>(maker.strength));
        if (maker.x > getBottomRight().x)
            maker.x -= getWavePoolWidth();
    }
    textureScroll += scrollSpeed * static_cast<float>(settings.waveSize) * BGUI::Timer::fdt;
    columns.step();

    if (lent) {
        lent->water.update();
        lent->blood.update();
        lent->air.update();
        lent->speedDebris.update();
    }
    updateDebrisEngines(worldToScreen, getPosY5(getCamDiff(worldToScreen, {})), false);
}

void WavePool::updateDebrisEngines(const BGUI::Matrix2d& worldToScreen, double farBackLine,
                                   bool initialising)
{
    const Vector2d centre = getScreenCentre(worldToScreen);
    if (debris) {
        const bool isFar = debris->getDepth() == WaterDebrisEngine::Depth::far;
        // Far specks fade at the far-back line, the nearer layers at the pool's own surface.
        debris->update(centre, isFar ? farBackLine : getWaterLevel(), initialising);
    }
    if (backRays)
        backRays->update(centre, initialising);
    if (frontRays)
        frontRays->update(centre, initialising);
}

bool WavePool::isPointInPool(const Vector2d& point) const
{
    // There is no upper limit, so the sky counts too. Points exactly on a side or on the bottom
    // are outside.
    return point.x > getTopLeft().x && point.x < getBottomRight().x && point.y < getBottomRight().y;
}

bool WavePool::isPointInPoolClose(const Vector2d& point) const
{
    constexpr double closeAbove = 300;
    // With the surface at 1000, points above y = 700 no longer count as close.
    return isPointInPool(point) && point.y > getWaterLevel() - closeAbove;
}

double WavePool::getWaveHeightPrecise(double x) const
{
    return getWaterLevel() + columns.preciseHeightAt(x);
}

double WavePool::getDistUnderwater(const Vector2d& point) const
{
    return point.y - getWaveHeight(point.x);
}

double WavePool::getDistUnderwaterPrecise(const Vector2d& point) const
{
    return point.y - getWaveHeightPrecise(point.x);
}

double WavePool::getMeterPerPix() const
{
    // A pool made without a level uses a scale of 1.
    return level ? level->getMeterPerPix() : 1;
}

double WavePool::getMaxVisibleWorldAndPoolWidth() const
{
    return std::min(maxVisible.x, getWavePoolWidth());
}

double WavePool::getMaxVisibleWorldAndPoolHeight() const
{
    return std::min(maxVisible.y, getWavePoolHeight());
}

WorldBox WavePool::getViewWindow(const Vector2d& centre) const
{
    // The results are offsets from the centre, like the positions of the debris.
    const auto [left, right] =
        windowWithin(centre.x, maxVisible.x, getTopLeft().x, getBottomRight().x);
    const auto [top, bottom] =
        windowWithin(centre.y, maxVisible.y, getTopLeft().y, getBottomRight().y);
    return {left, top, right, bottom};
}

Vector2d WavePool::getScreenCentre(const BGUI::Matrix2d& worldToScreen)
{
    const Options& options = Options::instance();
    return worldToScreen.getInverse() *
           Vector2d(options.getGameWidth() * 0.5, options.getGameHeight() * 0.5);
}

bool WavePool::getTransferLevelExtendEdge(const TransferLevelInfo& transfer) const
{
    // Needs a transfer in progress, a level that is not the current one, and edges that do not
    // fade.
    return transfer.active && !transfer.isCurrentLevel && !settings.fadeEdges;
}
