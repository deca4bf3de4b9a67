#include "Levels.h"

#include "pilot/Playthrough.h"
#include "support/Allocations.h"
#include "support/CpuSeconds.h"

#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <algorithm>
#include <numeric>

// Whole levels, played by the pilot.

namespace {

constexpr const char* busiestLevels = "slidehard2 grass1 flying2";
constexpr const char* longest = "plankton1";

// The processor time of a frame's update and queued drawing, without the pilot and the painting.
// Counters are shares of the game's step: the mean, the slowest frame in a thousand, and the slowest
// frame that moves to another sub-level.
void playFrame(benchmark::State& state, const std::string& level)
{
    constexpr double step = 0.016; // seconds

    support::Play game(bench::screen);
    game.headless.paints = false;
    std::vector<double> shares;
    double slowestMove = 0;
    long allocations = 0;

    const Level* subLevel = nullptr;
    double start = 0;
    const auto beforeUpdate = [&] {
        subLevel = game.window().getLevel();
        allocations -= support::allocations();
        start = support::cpuSeconds();
    };
    const auto afterUpdate = [&] {
        game.draw();
        const double share = (support::cpuSeconds() - start) / step;

        allocations += support::allocations();
        shares.push_back(share);
        if (game.window().getLevel() != subLevel)
            slowestMove = std::max(slowestMove, share);
    };
    const auto mean = [&] { return std::reduce(shares.begin(), shares.end()) / shares.size(); };

    for (auto _ : state) {
        state.SetLabel(pilot::playThrough(game, {level}, afterUpdate, beforeUpdate).fault);
        if (shares.empty())
            return state.SkipWithError("the level does not load");
        state.SetIterationTime(mean() * step);
    }

    std::ranges::sort(shares, std::greater());
    state.counters["shareOfStep"] = mean();
    state.counters["slowestIn1000"] = shares[shares.size() / 1000];
    state.counters["slowestMove"] = slowestMove;
    state.counters["allocations"] = double(allocations) / shares.size();
}

[[maybe_unused]] const bool isRegistered = [] {
    for (const std::string& level : bench::levelsToMeasure(busiestLevels))
        benchmark::RegisterBenchmark(("playFrame/" + level).c_str(), playFrame, level)
            ->Iterations(1)
            ->UseManualTime()
            ->Unit(benchmark::kMicrosecond);
    return true;
}();

// The time is that of loading it as the first level of a run, with all its pictures. `megabytes` is the
// most that the process has held when the level is played to its end, so run this benchmark alone.
void longestLevel(benchmark::State& state)
{
    constexpr int updatesPerPicture = 200;

    support::Play game(bench::screen);
    game.draw();
    for (auto _ : state)
        if (!game.window().loadLevel(longest, 1, false))
            return state.SkipWithError("the level does not load");

    int updates = 0;
    const auto drawSometimes = [&] {
        if (++updates % updatesPerPicture == 0)
            game.draw();
    };
    state.SetLabel(pilot::playThrough(game, {longest}, drawSometimes).fault);

    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    state.counters["megabytes"] = double(usage.ru_maxrss) * 1024 / 1e6;
}
BENCHMARK(longestLevel)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

}
