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

// The unit: one translucent picture over the whole screen, mip-mapped and slightly reduced.
class Unit {
public:
    explicit Unit(support::HeadlessEngine& headless) : headless(headless)
    {
        picture->generateMipMaps();
        picture->setParameters({host::Filter::linearMipLinear});
    }

    // Returns the cost of a frame in this unit. The speed of a busy machine changes from moment to
    // moment, so each round measures both, and the median counts.
    double costOf(const std::function<void()>& drawFrame, int rounds) const
    {
        std::vector<double> costs;
        for (int i = 0; i < rounds; ++i) {
            const double frame = support::secondsOf(drawFrame);
            const double eachPicture = (secondsOf(5) - secondsOf(1)) / 4;
            costs.push_back(frame / eachPicture);
        }
        return support::median(costs);
    }

private:
    double secondsOf(int count) const
    {
        const auto width = float(screen.size.width), height = float(screen.size.height);
        const host::Vertex corners[4] = {{0, height, 0, 255, 255, 255, 255, 0, 0},
                                         {width, height, 0, 255, 255, 255, 255, 1, 0},
                                         {0, 0, 0, 255, 255, 255, 255, 0, height / width},
                                         {width, 0, 0, 255, 255, 255, 255, 1, height / width}};
        return support::secondsOf([&] {
            headless.draw([&](host::RenderQueue& queue) {
                for (int i = 0; i < count; ++i)
                    queue.addQuad(i, *picture, host::Blend::premultiplied, corners, {});
            });
        });
    }

    static constexpr int side = 1600;
    support::HeadlessEngine& headless;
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

// Draws the sub-level from a grid of places, and returns the cost of each frame.
std::vector<double> drawViews(support::HeadlessEngine& headless, Level& level, SpriteCamera& camera)
{
    constexpr double dear = 4.5; // screens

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
    const Unit unit(headless);
    std::vector<double> costs;
    for (const double down : {0.35, 0.6, 0.8})
        for (const double across : {0.2, 0.5, 0.8}) {
            camera.setPos({std::lerp(edges.left, edges.right, across),
                           std::lerp(edges.top, edges.bottom, down)});
            const BGUI::Matrix2d view = ElementEngine::plainView(camera, {}).getMatrix();
            water.initialize(view);
            water.update(view, camera.getPos());
            const auto drawFrame = [&] {
                support::drawFrame(headless,
                                   [&] { level.getElementEngine()->draw(camera, whole, {}); });
            };
            drawFrame(); // may compile shaders
            headless.keepPicture(level.getFilename() + "_" + std::to_string(costs.size()));

            // Noise would decide which view is the dearest, so a dear one gets more rounds.
            const double cost = unit.costOf(drawFrame, 3);
            costs.push_back(cost < dear ? cost : unit.costOf(drawFrame, 9));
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
