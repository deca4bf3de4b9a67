#pragma once

#include "gui/Manager.h"
#include "gui/Window.h"
#include "platform/KInput.h"
#include "platform/KMiscTools.h"
#include "support/Stage.h"

#include <functional>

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

    void draw()
    {
        drawFrame(headless, [this] { manager().draw(); });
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
