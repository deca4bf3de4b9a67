/*
 * Measures what the water engine costs for each particle when its pool is full. A round fills the
 * four particle engines afresh, then times one update and the queueing of the sky, the
 * backgrounds, the particles and the front. A round of as many plain quads follows it directly, so
 * that a change in the machine's speed touches both, and the ratio of the summed times is
 * reported.
 */
#include "effects/water/WaveEngine.h"
#include "graphics/SpriteToScreen.h"
#include "profile/Options.h"
#include "support/Allocations.h"
#include "support/CpuSeconds.h"
#include "support/GameStep.h"
#include "support/Stage.h"

#include <benchmark/benchmark.h>

#include <cstdlib>

namespace {

constexpr int width = 1280;
constexpr int height = 720;
// The sum of the counts that fill(pool) uses, 3700. The quads are drawn in this number too, so the
// two must change together.
constexpr int particleCount = 2000 + 500 + 1000 + 200;

// The software renderer's threads would disturb the one that is measured.
[[maybe_unused]] const int oneCore = setenv("LP_NUM_THREADS", "0", 0);

// Puts every particle of the engine to use.
template <class Engine>
void fill(Engine& engine, int count, double y, const auto& prepare)
{
    // Without this, a second round would add its particles on top of those of the first. The
    // popped pointers are used unchecked, so count must stay within the number of particles that
    // the engine holds.
    engine.clearActive();
    for (int i = 0; i < count; ++i) {
        auto* const particle = engine.popInactive();
        // Spreads the particles evenly from x = -600 to just below 600: of 2000, number 0 lies at
        // -600 and number 1000 at 0.
        particle->pos = {-600 + 1200.0 * i / count, y};
        particle->size = 16;
        particle->angle = float(i);
        particle->lifetime = 100;
        particle->age = 1;
        prepare(*particle, i);
        engine.pushActive(particle);
    }
}

void fill(const WavePool& pool)
{
    fill(*pool.getWaterParticleEngine(), 2000, -200,
         [](WaterParticle& particle, int i) { particle.floating = i % 2; });
    fill(*pool.getBloodParticleEngine(), 500, 100,
         [](BloodParticle& particle, int) { particle.setTypeAccordingToPosition(); });
    fill(*pool.getAirParticleEngine(), 1000, 250, [](AirParticle&, int) {});
    fill(*pool.getSpeedDebrisEngine(), 200, 200, [](SpeedDebris&, int) {});
}

// One update of a pool with every particle in use, and the queueing of all its passes. The counter
// "quads" is the cost of a particle in plain quads queued and issued, as bench_host measures them.
void fullPool(benchmark::State& state)
{
    support::Stage stage({width, height});
    const support::GameStep step(0.016);
    Options::instance().setGameWidth(width);
    Options::instance().setGameHeight(height);
    Options::instance().setBloodOn(true);
    SpriteToScreen view;
    // World x from -640 to 640 and y from -360 to 360 fills the screen at one unit to a pixel, so
    // the places that fill() gives out are all in view.
    view.set(-width / 2, -height / 2, width / 2, height / 2, 0, 0, width, height);

    WaveEngine water;
    water.activateVisuals();
    // The top of the pool, y = 0, crosses the middle of the view, so that both sky and water show.
    // The water particles start 200 above it, the other kinds below.
    const WavePool& pool = water.addPool({.topLeft = {-3000, 0},
                                          .bottomRight = {3000, 2000},
                                          .drawSkyBackground = true,
                                          .drawWaterBackground = true,
                                          .drawFrontWater = true,
                                          .drawBackWater = true,
                                          .lightRay1 = true,
                                          .lightRay2 = true,
                                          .debrisVisible = {true},
                                          .screenWidth = width,
                                          .screenHeight = height,
                                          .maxZoomOut = 1.2});
    water.initialize(view.getMatrix());

    // The scissor leaves one pixel, so that almost nothing is painted.
    host::View& screen = stage.headless.engine.view();
    host::RenderQueue& queue = stage.headless.engine.queue();
    long allocations = 0;
    const auto waterSeconds = [&] {
        // Filling and resetting come before the count and the clock, so neither is measured. Every
        // round thus starts from the same particles, whatever the last update did to them.
        fill(pool);
        KGraphicStage::stageRenderer = &queue;
        KGraphicStage::resetStageTrianglesPools();
        const long before = support::allocations();
        const double start = support::cpuSeconds();
        queue.open();
        water.update(view.getMatrix(), {});
        water.drawSky(view, {});
        water.drawFarBack(view, {});
        water.drawBack(view, {});
        water.drawParticles(view);
        water.drawFront(view, {});
        // The round ends without execute(), so the water's time holds its update and queueing,
        // while that of the quads includes the issuing.
        queue.close();
        allocations += support::allocations() - before;
        return support::cpuSeconds() - start;
    };

    const std::shared_ptr<host::Texture> picture =
        host::Texture::create(64, 64, std::vector<std::uint8_t>(64 * 64 * 4, 255));
    const auto quadSeconds = [&] {
        const host::Vertex corners[4] = {{-16, 16, 0, 255, 255, 255, 255, 0, 0},
                                         {16, 16, 0, 255, 255, 255, 255, 1, 0},
                                         {-16, -16, 0, 255, 255, 255, 255, 0, 1},
                                         {16, -16, 0, 255, 255, 255, 255, 1, 1}};
        screen.beginFrame();
        screen.setScissor({0, 0, 1, 1});
        const double start = support::cpuSeconds();
        queue.open();
        // The places stay inside the window: quad 1000 has its centre at (150, 150), and the last
        // one, 3699, is at a height of 419.9.
        for (int i = 0; i < particleCount; ++i)
            queue.addQuad(i, *picture, host::Blend::premultiplied, corners,
                          {1, 0, 0, 1, 50 + float(i % 900), 50 + float(i) / 10});
        queue.close();
        queue.execute(screen.designResolution());
        const double seconds = support::cpuSeconds() - start;
        screen.present();
        return seconds;
    };

    // Both kinds of round run ten times unmeasured, so that buffers which grow at first have their
    // size. The allocations counted meanwhile are dropped below.
    for (int i = 0; i < 10; ++i) {
        waterSeconds();
        quadSeconds();
    }
    allocations = 0;
    double waterTotal = 0;
    double quadTotal = 0;
    for (auto _ : state) {
        const double seconds = waterSeconds();
        state.SetIterationTime(seconds);
        waterTotal += seconds;
        quadTotal += quadSeconds();
    }
    // The total over all measured rounds, not the number for one.
    state.counters["allocations"] = double(allocations);
    // Both totals cover the same rounds and the same number of items, so this is also the ratio
    // for a single particle and a single quad.
    state.counters["quads"] = waterTotal / quadTotal;

    water.clearPools();
}
BENCHMARK(fullPool)->UseManualTime()->Unit(benchmark::kMicrosecond);

}
