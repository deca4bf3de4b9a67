/*
 * Measures the update and the queueing of many sprites that play the same looping animation. Each
 * frame opens the queue, resets the triangle pools, and then updates and draws one sprite after
 * the other. Nothing is executed, so the painting stays out of the time.
 */
#include "graphics/SpriteToScreen.h"
#include "graphics/images/ImageMap.h"
#include "graphics/sprites/Sprite.h"
#include "support/Allocations.h"
#include "support/LogCapture.h"
#include "support/Stage.h"

#include <benchmark/benchmark.h>

#include <memory>
#include <vector>

// The step and the frame of a level full of sprites, each with a playing flip-book.

namespace {

constexpr int spriteCount = 2400;

void playAndDrawSprites(benchmark::State& state)
{
    const support::LogCapture quiet;
    support::Stage stage({1024, 768});
    BGUI::ImageMap sheet("fish");
    sheet.setGraphic(support::Stage::picture(64, 64));
    sheet.setDim(64, 64);
    sheet.cellGrid(16, 16, -1);

    const auto swim = std::make_shared<BGUI::AnimationDef>();
    // One frame for each cell of the sheet, all of equal length.
    for (int cell = 0; cell < sheet.getNumCells(); ++cell)
        swim->addFrame({.imageMap = &sheet, .cell = cell, .length = 1, .interpolate = true});
    swim->normalizeTimes();
    swim->setLooping(true);
    std::vector<BGUI::Sprite> sprites(spriteCount);
    for (BGUI::Sprite& sprite : sprites)
        sprite.playAnimation(swim, 1, nullptr);

    const SpriteToScreen view;
    host::RenderQueue& queue = stage.headless.engine.queue();
    KGraphicStage::stageRenderer = &queue;
    // Zero means that the count hasn't been taken yet. The setup has allocated by then, so the
    // count is above zero once it is read.
    long before = 0;
    for (auto _ : state) {
        queue.open();
        KGraphicStage::resetStageTrianglesPools();
        for (BGUI::Sprite& sprite : sprites) {
            sprite.update();
            sprite.draw(view);
        }
        if (before == 0) // the first frame makes room
            before = support::allocations();
    }
    // The total over all frames after the first, not the number for one.
    state.counters["allocations"] = static_cast<double>(support::allocations() - before);
    queue.open();
}

}

BENCHMARK(playAndDrawSprites)->Unit(benchmark::kMicrosecond);
