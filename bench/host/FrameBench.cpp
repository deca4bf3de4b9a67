#include "support/Allocations.h"
#include "support/CpuSeconds.h"
#include "support/HeadlessEngine.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <cstdlib>

namespace {

constexpr int quadCount = 6000;
constexpr int runLength = 50;

// The figures are those of one core. Where a program paints in place of a graphics card, its threads
// would take the memory away from the one that is measured.
[[maybe_unused]] const int oneCore = setenv("LP_NUM_THREADS", "0", 0);

std::shared_ptr<host::Texture> picture()
{
    const std::vector<std::uint8_t> white(64 * 64 * 4, 255);
    return host::Texture::create(64, 64, white);
}

// All of them lie inside the window: what crosses its edge is the driver's to cut.
host::Transform turned(int number)
{
    const float angle = float(number) * 0.01f;
    const float cosine = std::cos(angle);
    const float sine = std::sin(angle);
    return {cosine, sine, -sine, cosine, 50 + float(number % 900), 50 + float(number) / 10};
}

// From the first call to the last GL draw issued. Almost nothing is painted: the scissor leaves one
// pixel, so that the figure is the engine's and not the painter's.
void quads(benchmark::State& state)
{
    support::HeadlessEngine headless;
    const std::shared_ptr<host::Texture> pictures[] = {picture(), picture(), picture(), picture()};
    const host::Vertex corners[4] = {{-16, 16, 0, 255, 255, 255, 255, 0, 0},
                                     {16, 16, 0, 255, 255, 255, 255, 1, 0},
                                     {-16, -16, 0, 255, 255, 255, 255, 0, 1},
                                     {16, -16, 0, 255, 255, 255, 255, 1, 1}};
    std::vector<host::Transform> transforms;
    for (int i = 0; i < quadCount; ++i)
        transforms.push_back(turned(i));

    host::View& view = headless.engine.view();
    host::RenderQueue& queue = headless.engine.queue();
    const auto frameSeconds = [&] {
        view.beginFrame();
        view.setScissor({0, 0, 1, 1});
        const double start = support::cpuSeconds();
        queue.open();
        for (int i = 0; i < quadCount; ++i)
            queue.addQuad(i, *pictures[i / runLength % 4], host::Blend::premultiplied, corners,
                          transforms[std::size_t(i)]);
        queue.close();
        queue.execute(view.designResolution());
        const double seconds = support::cpuSeconds() - start;
        view.present();
        return seconds;
    };

    for (int i = 0; i < 10; ++i)
        frameSeconds();
    const long before = support::allocations();
    for (auto _ : state)
        state.SetIterationTime(frameSeconds());

    state.counters["allocations"] = double(support::allocations() - before);
    state.counters["draws"] = queue.drawCalls();
    state.counters["per quad"] = benchmark::Counter(
        quadCount, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(quads)->UseManualTime()->Unit(benchmark::kMicrosecond);

// What the engine costs when nothing happens and nothing is drawn, all threads together. The window
// is small, since here a program paints the black that a graphics card paints elsewhere.
void idleFrame(benchmark::State& state)
{
    support::HeadlessEngine headless({64, 64});
    headless.draw([](host::RenderQueue&) {});
    for (auto _ : state) {
        headless.engine.dispatchEvents();
        headless.engine.stepFrame(0.016);
    }
}
BENCHMARK(idleFrame)->MeasureProcessCPUTime()->Unit(benchmark::kMicrosecond);

}
