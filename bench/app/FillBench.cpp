#include "Levels.h"

#include "core/Device.h"
#include "effects/PlayView.h"
#include "effects/water/WaveEngine.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/TransferLevelInfo.h"
#include "graphics/images/ImageMaps.h"
#include "profile/Options.h"
#include "support/CpuSeconds.h"
#include "support/Game.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <numeric>
#include <set>
#include <utility>

// What a frame costs a machine without a graphics card, where every blended pixel takes time. The
// counter `screens` is that cost in units of one picture blended over the whole screen.

namespace {

namespace fs = std::filesystem;
using bench::screen;

// The software renderer then paints on the thread that is measured.
[[maybe_unused]] const int oneCore = setenv("LP_NUM_THREADS", "0", 0);

// The least of a few runs: the first also compiles shaders.
double frameSeconds(const auto& drawFrame)
{
    double least = 1e9;
    for (int i = 0; i < 3; ++i) {
        const double start = support::cpuSeconds();
        drawFrame();
        least = std::min(least, support::cpuSeconds() - start);
    }
    return least;
}

// The unit: one translucent picture over the whole screen, mip-mapped and slightly reduced.
class Unit {
public:
    Unit()
    {
        picture->generateMipMaps();
        picture->setParameters({host::Filter::linearMipLinear});
    }

    // What each such picture adds to a frame.
    double seconds(support::HeadlessEngine& headless) const
    {
        return (secondsOf(headless, 5) - secondsOf(headless, 1)) / 4;
    }

private:
    double secondsOf(support::HeadlessEngine& headless, int pictures) const
    {
        const auto width = float(screen.size.width), height = float(screen.size.height);
        const host::Vertex corners[4] = {{0, height, 0, 255, 255, 255, 255, 0, 0},
                                         {width, height, 0, 255, 255, 255, 255, 1, 0},
                                         {0, 0, 0, 255, 255, 255, 255, 0, height / width},
                                         {width, 0, 0, 255, 255, 255, 255, 1, height / width}};
        return frameSeconds([&] {
            headless.draw([&](host::RenderQueue& queue) {
                for (int i = 0; i < pictures; ++i)
                    queue.addQuad(i, *picture, host::Blend::premultiplied, corners, {});
            });
        });
    }

    static constexpr int side = 1600;
    const std::shared_ptr<host::Texture> picture =
        host::Texture::create(side, side, std::vector<std::uint8_t>(side* side * 4, 128));
};

// One camera at zoom 1, in the place of the play window.
struct Viewer : PlayView {
    Viewer() : before(std::exchange(playView, this)) {}
    ~Viewer() { playView = before; }

    int getNumCameras() const override { return 1; }
    SpriteCamera* getSpriteCamera(int) const override { return &camera; }
    double getMaxZoomOut() const override { return 1; }
    double getSubLevelTime() const override { return 0; }
    bool getDrawAirParticles() const override { return true; }

    mutable SpriteCamera camera;
    PlayView* const before;
};

// Draws the sub-level from a grid of places, and returns the cost of each frame. The unit is measured
// beside each, because the speed of a busy machine changes from second to second.
std::vector<double> drawViews(support::HeadlessEngine& headless, Level& level, SpriteCamera& camera)
{
    level.setNeededImages();
    BGUI::ImageMaps::instance().loadUnloadNeeded();
    level.initEntityVisualReps();
    WaveEngine& water = *waveEngineOf(level);
    water.activateVisuals();
    camera.setLevel(&level);
    camera.setZoom(1);

    const Options& options = Options::instance();
    const DisplayRect whole = {0, 0, options.getWidth(), options.getHeight()};
    const WorldBox& edges = level.edges;
    const Unit unit;
    std::vector<double> costs;
    for (const double down : {0.35, 0.6, 0.8})
        for (const double across : {0.2, 0.5, 0.8}) {
            camera.setPos({std::lerp(edges.left, edges.right, across),
                           std::lerp(edges.top, edges.bottom, down)});
            const BGUI::Matrix2d view = ElementEngine::plainView(camera, {}).getMatrix();
            water.initialize(view);
            water.update(view, camera.getPos());
            const double seconds = frameSeconds([&] {
                support::drawFrame(headless,
                                   [&] { level.getElementEngine()->draw(camera, whole, {}); });
            });
            headless.keepPicture(level.getFilename() + "_" + std::to_string(costs.size()));
            costs.push_back(seconds / unit.seconds(headless));
        }
    water.deactivateVisuals();
    return costs;
}

void fill(benchmark::State& state, const std::string& subLevel)
{
    support::Game game(screen);
    Viewer viewer;
    MultiLevel levels(nullptr);
    if (!levels.addLevel(subLevel))
        return state.SkipWithError("the sub-level does not load");

    std::vector<double> costs;
    for (auto _ : state)
        costs = drawViews(game.headless, *levels.getLevel(0), viewer.camera);

    state.counters["screens"] = std::reduce(costs.begin(), costs.end()) / double(costs.size());
    state.counters["dearest"] = std::ranges::max(costs);
}

// Returns the other words of the first line that begins with the keyword.
std::vector<std::string> wordsAfter(const std::string& keyword, const fs::path& file)
{
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);)
        if (const auto words = bench::wordsOf(line); !words.empty() && words[0] == keyword)
            return {words.begin() + 1, words.end()};
    return {};
}

// One benchmark for each sub-level, named fill/SETTING/SUBLEVEL.
[[maybe_unused]] const bool isRegistered = [] {
    const fs::path sources = LEVEL_SOURCES;
    std::string allLevels;
    for (const auto& entry : fs::directory_iterator(sources))
        allLevels += entry.path().stem().string() + ' ';

    std::set<std::pair<std::string, std::string>> found;
    for (const std::string& level : bench::levelsToMeasure(allLevels.c_str()))
        for (const std::string& subLevel : wordsAfter("sublevels", sources / (level + ".txt"))) {
            const auto setting = wordsAfter("setting", sources / "sublevels" / (subLevel + ".txt"));
            found.emplace(setting.empty() ? "none" : setting[0], subLevel);
        }
    for (const auto& [setting, subLevel] : found)
        benchmark::RegisterBenchmark(("fill/" + setting + "/" + subLevel).c_str(), fill, subLevel)
            ->Iterations(1)
            ->Unit(benchmark::kMillisecond);
    return true;
}();

}
