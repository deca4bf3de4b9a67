/*
 * Times a frame of 6000 mixed blits in two ways: through the picture class, and as ready-made
 * quads added straight to the host's queue. Both benchmarks hand their drawing as a callback to
 * drawFrames, which runs the timed loop, so only the callback differs. The second one first draws
 * the same blits through a picture to obtain their vertices, and then replays these in the loop.
 */
#include "platform/drawing/KGraphicStage.h"
#include "support/Stage.h"

#include <benchmark/benchmark.h>

#include <vector>

// A frame of blits through the pictures against the same quads handed straight to the host: the
// pictures may cost half as much again.

namespace {

constexpr int blits = 6000;

void blitMixed(KGraphic& picture)
{
    // Each pass makes six blits, hence the step of 6 and 1000 passes. The position wraps round: i
    // = 906 draws at x = 6, y = 206.
    for (int i = 0; i < blits; i += 6) {
        const int x = i % 900, y = i % 700;
        const auto fx = static_cast<float>(x), fy = static_cast<float>(y);
        picture.blitAlphaRect(0, 0, 32, 32, x, y, false, false);
        picture.blitAlphaRectFxF(8, 8, 24, 24, fx, fy, 0, 1, 1, false, false, 0, 0); // a glyph
        picture.blitAlphaRectFxF(0, 0, 32, 32, fx, fy, fx, 1.5f, 0.5f, true, false, 0, 0);
        picture.blitAlphaRectFxFScale2(0, 0, 32, 32, fx, fy, 0, 2, 1, 1, false, false, 0, 0);
        picture.stretchAlphaRect(0, 0, 32, 32, fx, fy, fx + 50, fy + 9, 1, 0, false, false, 0, 0);
        picture.blitAlphaRectFxFMat(0, 0, 32, 32, 0.8f, 0.6f, fx, -0.6f, 0.8f, fy, 1);
    }
}

// Times the frame's drawing alone.
void drawFrames(benchmark::State& state, support::Stage& stage,
                const std::function<void(host::RenderQueue&)>& drawing)
{
    host::RenderQueue& queue = stage.headless.engine.queue();
    KGraphicStage::stageRenderer = &queue;
    for (auto _ : state) {
        queue.open();
        KGraphicStage::resetStageTrianglesPools();
        drawing(queue);
        benchmark::DoNotOptimize(queue.vertices().data());
    }
    // Runs outside the timed loop, while the caller's picture and texture still exist: they are
    // declared after the stage and so are destroyed before it.
    queue.open();
    state.SetItemsProcessed(state.iterations() * blits);
}

void throughPictures(benchmark::State& state)
{
    support::Stage stage({1024, 768});
    const std::unique_ptr<KGraphic> picture = support::Stage::picture(64, 64);
    drawFrames(state, stage, [&](host::RenderQueue&) { blitMixed(*picture); });
}
BENCHMARK(throughPictures);

void straightToHost(benchmark::State& state)
{
    support::Stage stage({1024, 768});
    const std::unique_ptr<KGraphic> picture = support::Stage::picture(64, 64);
    stage.draw([&] { blitMixed(*picture); });

    const std::uint8_t white[] = {255, 255, 255, 255};
    const auto texture = host::Texture::create(1, 1, white);
    const auto queued = stage.headless.engine.queue().vertices();
    // A copy, since drawFrames opens the same queue again before each frame.
    const std::vector<host::Vertex> vertices(queued.begin(), queued.end());
    drawFrames(state, stage, [&](host::RenderQueue& queue) {
        int order = 0;
        // Four consecutive vertices make one quad. All quads share one white texture and one
        // blend, and `order` keeps them in the sequence in which the pictures queued them.
        for (std::size_t i = 0; i < vertices.size(); i += 4) {
            const host::Vertex* v = &vertices[i];
            queue.addQuad(order++, *texture, host::Blend::premultiplied, {v[0], v[1], v[2], v[3]},
                          {});
        }
    });
}
BENCHMARK(straightToHost);

}
