#pragma once

#include "app/Game.h"
#include "core/Device.h"
#include "core/files/Pathnames.h"
#include "gui/GameServices.h"
#include "host/Device.h"
#include "support/DataCopy.h"
#include "support/GuiDriver.h"
#include "support/Labels.h"

#include <cstdlib>
#include <functional>
#include <ostream>
#include <stdexcept>
#include <string>
#include <utility>

namespace support {

struct Device {
    const char* name;
    host::Size size;
    int pixelsPerInch;

    friend std::ostream& operator<<(std::ostream& out, const Device& d) { return out << d.name; }
};
inline constexpr Device tablet = {"tablet", {1024, 768}, 160};
inline constexpr Device phone = {"phone", {1136, 640}, 326};

// The whole game, started without a display for a new player, at its main menu:
//
//     support::Game game(support::phone);
//     game.click(570, 590);
//     ASSERT_TRUE(game.waitFor("levelselect"));
//     game.keepPicture("map"); // "map_phone.png"
//
// It runs on a copy of the game's data, so a test may add files; see TestLevel.h. The random numbers
// are the same in every run.
class Game : public GuiDriver {
public:
    // `prepare` runs before start-up, and may write settings or data files.
    explicit Game(const Device& device = tablet, const std::function<void()>& prepare = {})
        : GuiDriver(device.size),
          device(device)
    {
        BGUI::Pathnames::deleteInstance(); // an earlier test may have left one with its folders
        host::device::setPixelsPerInch(device.pixelsPerInch);
        if (prepare)
            prepare();
        start();
    }

    ~Game()
    {
        BGUI::gameServices.lifecycle->shutDown();
        host::device::setPixelsPerInch(std::nullopt);
        BGUI::device = {};
    }

    // Ends the game and starts it again with what it has saved.
    void restart()
    {
        BGUI::gameServices.lifecycle->shutDown();
        start();
    }

    // Throws if there is no screen of that name and class, which fails the test.
    template <class Screen = BGUI::Window>
    Screen& screen(const std::string& name)
    {
        auto* found = dynamic_cast<Screen*>(manager().getChild(name));
        if (!found)
            throw std::runtime_error("there is no screen " + name);
        return *found;
    }

    // Returns whether the screen is visible and its transition is over.
    bool isShown(const std::string& name)
    {
        return screen(name).isVisible() && !screen(name).getTransition();
    }

    void wait(double seconds) { step(static_cast<int>(seconds / stepSeconds + 0.5)); }

    // These update the game until the condition holds. They return false if the time runs out first.
    bool waitUntil(const std::function<bool()>& condition, double seconds = 5)
    {
        for (double waited = 0; waited < seconds && !condition(); waited += stepSeconds)
            step();
        return condition();
    }
    bool waitFor(const std::string& screenName, double seconds = 5)
    {
        return waitUntil([&] { return isShown(screenName); }, seconds);
    }

    static std::pair<int, int> middleOf(const BGUI::Window& widget)
    {
        return {(widget.getLeft() + widget.getRight()) / 2,
                (widget.getTop() + widget.getBottom()) / 2};
    }

    // Taps the middle of a widget, or of the one of that name which a screen shows.
    void tap(const BGUI::Window& widget)
    {
        const auto [x, y] = middleOf(widget);
        click(x, y);
    }
    void tap(const std::string& screenName, const std::string& widgetName)
    {
        const auto widgets = widgetsIn<BGUI::Window>(screen(screenName));
        const auto widget = std::ranges::find(widgets, widgetName, &BGUI::Window::getName);
        if (widget == widgets.end())
            throw std::runtime_error(screenName + " shows no " + widgetName);
        tap(**widget);
    }

    void type(const std::string& text) { input().text(text); }

    // Draws a frame, and keeps it as NAME_DEVICE.png when MORVIMARINE_PICTURES is set to a folder.
    void keepPicture(const std::string& name)
    {
        draw();
        headless.keepPicture(name + "_" + device.name);
    }

    static constexpr int updatesAtStart = 2;

    const Device device;

private:
    static constexpr double stepSeconds = 0.016;

    void start()
    {
        std::srand(1);
        BGUI::gameServices.lifecycle->startUp();
        step(updatesAtStart);
    }

    const DataCopy data;
    const ::Game wiring;
};

}
