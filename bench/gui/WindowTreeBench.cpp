#include "graphics/Shapes.h"
#include "gui/Button.h"
#include "support/Toolkit.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <memory>
#include <new>
#include <vector>

namespace {

long allocations = 0;

}

[[gnu::noinline]] void* operator new(std::size_t size)
{
    ++allocations;
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}

[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    std::free(memory);
}

[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept
{
    std::free(memory);
}

namespace {

struct Panel : BGUI::Button {
    void draw() override
    {
        BGUI::Shapes::instance().drawFillRect(nullptr, getLeft(), getTop(), getRight(), getBottom(),
                                              0.5, 0.5, 0.5, getOpacity());
        Button::draw();
    }
};

// 500 visible widgets in 20 panels, each with a rectangle of its own to draw.
void updateAndDrawTree(benchmark::State& state)
{
    constexpr int panels = 20;
    constexpr int buttonsInEach = 24;

    support::Toolkit toolkit;
    std::vector<std::unique_ptr<Panel>> windows;
    const auto add = [&](BGUI::Window& parent, int x, int y, int width, int height) -> Panel& {
        Panel& panel = *windows.emplace_back(std::make_unique<Panel>());
        panel.setPixSize(width, height);
        panel.setPixAlPos(x, y);
        parent.addWindow(&panel);
        return panel;
    };
    for (int i = 0; i < panels; ++i) {
        Panel& panel = add(toolkit.root(), i % 5 * 200, i / 5 * 180, 190, 170);
        for (int j = 0; j < buttonsInEach; ++j)
            add(panel, j % 4 * 45, j / 4 * 28, 40, 24);
    }
    toolkit.hover(110, 60);

    // What the host makes of the frame afterwards isn't the toolkit's.
    for (int i = 0; i < 3; ++i)
        toolkit.draw();
    long made = 0;
    for (auto _ : state) {
        state.PauseTiming();
        support::drawFrame(toolkit.headless, [&] {
            const long before = allocations;
            state.ResumeTiming();
            toolkit.step();
            toolkit.manager().draw();
            state.PauseTiming();
            made += allocations - before;
        });
        state.ResumeTiming();
    }
    state.counters["allocations"] = static_cast<double>(made);
}

}

BENCHMARK(updateAndDrawTree)->Unit(benchmark::kMicrosecond)->Iterations(300);
