/*
 * Measures one step and one drawing of a large widget tree with the pointer resting on it. The
 * tree is built and drawn a few times first, so that one-time work is over before the loop. Inside
 * the loop the clock runs for the toolkit's own part alone.
 */
#include "graphics/images/ImageMaps.h"
#include "gui/buttons/TextButton.h"
#include "gui/widgets/Label.h"
#include "support/Allocations.h"
#include "support/Toolkit.h"

#include <benchmark/benchmark.h>

#include <memory>
#include <vector>

namespace {

// 20 panels of 12 buttons and 12 labels each: 500 visible widgets, most of which draw a text.
struct WidgetTree {
    explicit WidgetTree(BGUI::Window& root)
    {
        for (int i = 0; i < 20; ++i) {
            // Five panels to a row: panel 7 lies at (400, 190). Inside a panel three buttons make
            // a row, so button 7 lies at (60, 90) and its label 24 lower.
            BGUI::Window& panel = add<BGUI::Window>(root, i % 5 * 200, i / 5 * 190);
            panel.setPixSize(190, 180);
            for (int j = 0; j < 12; ++j) {
                auto& button = add<BGUI::TextButton>(panel, j % 3 * 60, j / 3 * 45, 1);
                button.setPixWidth(58);
                button.setText("Play");
                add<BGUI::Label>(panel, j % 3 * 60, j / 3 * 45 + 24).setText("Sea");
            }
        }
    }

    template <class Widget, class... Arguments>
    Widget& add(BGUI::Window& parent, int x, int y, Arguments... arguments)
    {
        // The tree owns every widget through this list, and the parent gets a bare pointer. The
        // widget itself stays in place when the list grows, so the returned reference remains
        // valid.
        auto widget = std::make_unique<Widget>(arguments...);
        Widget& added = *widget;
        added.setPixAlPos(x, y);
        parent.addWindow(&added);
        widgets.push_back(std::move(widget));
        return added;
    }

    std::vector<std::unique_ptr<BGUI::Window>> widgets;
};

void updateAndDrawTree(benchmark::State& state)
{
    support::Toolkit toolkit;
    if (!BGUI::ImageMaps::instance().pairExists("gui_small_button_up_fill")) {
        state.SkipWithError("make the game's data first: target gamedata");
        return;
    }

    const WidgetTree tree(toolkit.root());
    toolkit.hover(110, 60);
    for (int i = 0; i < 3; ++i)
        toolkit.draw();

    // What the host makes of the frame afterwards isn't the toolkit's.
    long made = 0;
    for (auto _ : state) {
        // The clock runs at the start of each iteration, so it is stopped here, started inside the
        // frame, stopped again after the drawing, and started once more for the loop.
        state.PauseTiming();
        support::drawFrame(toolkit.headless, [&] {
            const long before = support::allocations();
            state.ResumeTiming();
            toolkit.step();
            toolkit.manager().draw();
            state.PauseTiming();
            made += support::allocations() - before;
        });
        state.ResumeTiming();
    }
    state.counters["allocations"] = static_cast<double>(made);
}

}

BENCHMARK(updateAndDrawTree)->Unit(benchmark::kMicrosecond)->Iterations(300);
