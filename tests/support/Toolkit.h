#pragma once

#include "core/files/Pathnames.h"
#include "core/text/Languages.h"
#include "core/text/StringTable.h"
#include "core/time/EggTimers.h"
#include "core/time/Timer.h"
#include "graphics/Shapes.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/sprites/AnimationDefs.h"
#include "graphics/text/Fonts.h"
#include "gui/Manager.h"
#include "gui/Window.h"
#include "gui/input/Input.h"
#include "gui/input/MultiTouchTracker.h"
#include "platform/KInput.h"
#include "platform/KMiscTools.h"
#include "profile/Options.h"
#include "support/Stage.h"

namespace support {

// The window manager on a headless engine, without a game above it, and a finger to touch it with:
//
//     support::Toolkit toolkit;
//     toolkit.root().addWindow(&button);
//     toolkit.step();             // windows are placed, and hear the pointer, in an update
//     toolkit.press(20, 30);
//     toolkit.release(20, 30);
//
// Positions are window pixels from the top left. Each of the finger's moves takes one update.
class Toolkit {
public:
    explicit Toolkit(host::Size size = {1024, 768}) : headless(HeadlessEngine::kept(size))
    {
        KInput::onMouseUp(-1, -1); // outside, whatever came before
        Options::instance().setWidth(size.width);
        Options::instance().setHeight(size.height);
        BGUI::Manager::instance();
        step();
    }

    ~Toolkit() { deleteServices(); }

    // Ends the manager and what it used, so that the next test starts afresh.
    static void deleteServices()
    {
        BGUI::Manager::deleteInstance();
        BGUI::Timer::deleteInstance();
        BGUI::Fonts::deleteInstance();
        BGUI::Languages::deleteInstance();
        BGUI::MultiTouchTracker::deleteInstance();
        BGUI::ImageMaps::deleteInstance();
        BGUI::AnimationDefs::deleteInstance();
        BGUI::EggTimers::deleteInstance();
        BGUI::StringTable::deleteInstance();
        BGUI::Shapes::deleteInstance();
        BGUI::Input::deleteInstance();
        BGUI::Pathnames::deleteInstance();
        Options::deleteInstance();
    }

    BGUI::Manager& manager() { return BGUI::Manager::instance(); }
    BGUI::Window& root() { return *manager().getRoot(); }
    host::Input& input() { return headless.engine.input(); }

    void step(int updates = 1, double seconds = 0.016)
    {
        for (int i = 0; i < updates; ++i) {
            KMiscTools::incrementMillisecondsBySeconds(static_cast<float>(seconds));
            manager().update();
        }
    }

    void draw()
    {
        drawFrame(headless, [this] { manager().draw(); });
    }

    void press(int x, int y) { touch(host::TouchPhase::began, x, y); }
    void drag(int x, int y) { touch(host::TouchPhase::moved, x, y); }
    void release(int x, int y) { touch(host::TouchPhase::ended, x, y); }
    void click(int x, int y)
    {
        press(x, y);
        release(x, y);
    }

    // The mouse without a button.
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

private:
    host::Point toHost(int x, int y) const
    {
        return {static_cast<float>(x), static_cast<float>(BGUI::display.height - y)};
    }

    void touch(host::TouchPhase phase, int x, int y)
    {
        const host::Point position = toHost(x, y);
        input().touch({1, phase, position, lastTouch});
        lastTouch = position;
        step();
    }

    host::Point lastTouch;
};

}
