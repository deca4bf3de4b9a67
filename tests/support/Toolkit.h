#pragma once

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

    ~Toolkit() { endServices(); }
};

}
