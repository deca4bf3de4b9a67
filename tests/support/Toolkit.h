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
#include "gui/input/Input.h"
#include "gui/input/MultiTouchTracker.h"
#include "profile/Options.h"
#include "support/GuiDriver.h"

namespace support {

// The window manager on a headless engine, without a game above it, and a finger to touch it with:
//
//     support::Toolkit toolkit;
//     toolkit.root().addWindow(&button);
//     toolkit.step();             // windows are placed, and hear the pointer, in an update
//     toolkit.press(20, 30);
//     toolkit.release(20, 30);
class Toolkit : public GuiDriver {
public:
    explicit Toolkit(host::Size size = {1024, 768}) : GuiDriver(size)
    {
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
};

}
