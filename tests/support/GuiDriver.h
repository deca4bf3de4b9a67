#pragma once

#include "core/Display.h"
#include "graphics/ClipRect.h"
#include "gui/Manager.h"
#include "gui/Window.h"
#include "gui/widgets/WidgetDrawing.h"
#include "platform/KInput.h"
#include "platform/KMiscTools.h"
#include "support/Stage.h"

#include <algorithm>
#include <functional>
#include <vector>

namespace support {

// Updates and draws the window manager on a headless engine, and sends it touches and keys. It is the
// base of Toolkit and Game. Positions are screen pixels from the top left.
class GuiDriver {
public:
    BGUI::Manager& manager() { return BGUI::Manager::instance(); }
    BGUI::Window& root() { return *manager().getRoot(); }
    host::Input& input() { return headless.engine.input(); }

    void step(int updates = 1, double seconds = 0.016)
    {
        for (int i = 0; i < updates; ++i) {
            KMiscTools::incrementMillisecondsBySeconds(static_cast<float>(seconds));
            manager().update();
            if (afterStep)
                afterStep();
        }
    }

    // Returns the engine, which holds the frame.
    HeadlessEngine& draw()
    {
        drawFrame(headless, [this] { manager().draw(); });
        return headless;
    }

    // The colours in an area, row by row, as far as it lies on the screen.
    std::vector<Pixel> pixelsIn(const BGUI::ClipRect& area)
    {
        const int right = std::min(area.right, BGUI::display.width);
        const int bottom = std::min(area.bottom, BGUI::display.height);
        std::vector<Pixel> pixels;
        for (int y = std::max(area.top, 0); y < bottom; ++y)
            for (int x = std::max(area.left, 0); x < right; ++x)
                pixels.push_back(pixelAt(x, y));
        return pixels;
    }

    // The colours that are now seen in the place of a window, row by row.
    std::vector<Pixel> lookOf(const BGUI::Window& window)
    {
        draw();
        return pixelsIn(BGUI::screenRect(window));
    }

    // Returns the smallest area around all places of the screen where this is true.
    static BGUI::ClipRect areaWhere(const std::function<bool(int x, int y)>& isPart)
    {
        BGUI::ClipRect area = {BGUI::display.width, BGUI::display.height, 0, 0};
        for (int y = 0; y < BGUI::display.height; ++y)
            for (int x = 0; x < BGUI::display.width; ++x)
                if (isPart(x, y))
                    area = {std::min(area.left, x), std::min(area.top, y),
                            std::max(area.right, x + 1), std::max(area.bottom, y + 1)};
        return area;
    }

    // Returns the smallest area around all that looks different after a change.
    BGUI::ClipRect changedArea(const std::function<void()>& change)
    {
        const std::vector<Pixel> before = lookOf(root());
        change();
        const std::vector<Pixel> after = lookOf(root());
        return areaWhere([&](int x, int y) {
            const std::size_t at = std::size_t(y) * BGUI::display.width + x;
            return after[at] != before[at];
        });
    }

    // Draws only this on a black screen, and returns the smallest area around all that shows.
    BGUI::ClipRect drawnArea(const std::function<void()>& drawing)
    {
        drawFrame(headless, drawing);
        return areaWhere([this](int x, int y) {
            const Pixel pixel = pixelAt(x, y);
            return pixel[0] + pixel[1] + pixel[2] > 60;
        });
    }

    // Each of these moves takes one update, and a click two.
    void press(int x, int y, int finger = 1) { touch(host::TouchPhase::began, x, y, finger); }
    void drag(int x, int y, int finger = 1) { touch(host::TouchPhase::moved, x, y, finger); }
    void release(int x, int y, int finger = 1) { touch(host::TouchPhase::ended, x, y, finger); }
    void click(int x, int y)
    {
        press(x, y);
        release(x, y);
    }

    // Moves the mouse without a button.
    void hover(int x, int y)
    {
        input().mouseMove(toHost(x, y));
        step();
    }

    void key(host::Key key)
    {
        input().key(key, true);
        input().key(key, false);
    }

    HeadlessEngine& headless;
    std::function<void()> afterStep;

protected:
    explicit GuiDriver(host::Size size) : headless(HeadlessEngine::kept(size))
    {
        KInput::onMouseUp(-1, -1); // outside, whatever came before
    }
    ~GuiDriver() = default;

private:
    // On a desktop, the frame is larger than the screen.
    Pixel pixelAt(int x, int y)
    {
        const host::Image& frame = headless.frame();
        return headless.pixel(x * frame.width / BGUI::display.width,
                              y * frame.height / BGUI::display.height);
    }

    host::Point toHost(int x, int y) const
    {
        return {static_cast<float>(x), static_cast<float>(BGUI::display.height - y)};
    }

    void touch(host::TouchPhase phase, int x, int y, int finger)
    {
        input().touch(finger, phase, toHost(x, y));
        step();
    }
};

}
