#pragma once

#include "audio/NewMusicSystem.h"
#include "gui/ScreenNames.h"
#include "profile/LevelDefinitions.h"
#include "profile/LevelProgress.h"
#include "profile/Options.h"
#include "screens/levels/LevelSelect.h"
#include "support/Layout.h"
#include "support/LogCapture.h"
#include "support/Play.h"
#include "support/TestLevel.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

inline constexpr support::Device desktop = {"desktop", {1920, 1080}, 160};

// The whole game, with the moves that a player makes on its screens.
class Player : public support::Play {
public:
    using Play::Play;

    // The topmost visible window of that name, at any depth; null if there is none.
    BGUI::Window* findShown(const std::string& name) { return findIn<BGUI::Window>(root(), name); }

    // The same for a class; without a name any window of the class will do.
    template <class Widget = BGUI::Window>
    Widget& shown(const std::string& name = {})
    {
        Widget* widget = findIn<Widget>(root(), name);
        if (!widget)
            throw std::runtime_error("nothing shows \"" + name + "\"");
        return *widget;
    }

    // Shows or hides a widget of a screen, at any depth.
    static bool setShown(BGUI::Window& window, const std::string& name, bool on)
    {
        return window.setChildVisible(name, on) ||
               std::ranges::any_of(window.getChildren(),
                                   [&](auto* child) { return setShown(*child, name, on); });
    }

    // Taps a widget and waits until the transitions that it starts are over.
    void choose(const std::string& widgetName)
    {
        tap(shown(widgetName));
        settle();
    }

    // Some screens wait until they have been drawn, so this draws whenever the game seems at rest.
    // Nothing that a player chooses takes longer than four seconds.
    void settle()
    {
        constexpr int mostUpdates = 250;

        int quiet = 0;
        for (int updates = 0; quiet < 3 && updates < mostUpdates; ++updates) {
            step();
            quiet = isMoving(root()) ? 0 : quiet + 1;
            if (quiet == 1)
                draw();
        }
        EXPECT_EQ(quiet, 3) << "a screen is slow to come or go";
    }

    // Checks the layout of all that is in sight, and keeps a picture.
    void look(const std::string& pictureName)
    {
        step(2);
        support::checkLayout(root());
        for (const BGUI::Window* screen : root().getChildren())
            if (screen->isVisible())
                support::checkIsCentred(*screen);
        keepPicture(pictureName);
    }

    // Whether a dialog looks as if it were drawn alone: nothing covers it or shows through.
    bool isInFront(BGUI::Window& dialog)
    {
        constexpr int frame = 40; // has round corners

        const BGUI::ClipRect inner = {dialog.getLeft() + frame, dialog.getTop() + frame,
                                      dialog.getRight() - frame, dialog.getBottom() - frame};
        draw();
        const std::vector<support::Pixel> amongOthers = pixelsIn(inner);
        EXPECT_FALSE(amongOthers.empty()) << dialog.getName() << " has no inner part";
        support::drawFrame(headless, [&] { dialog.draw(); });
        return pixelsIn(inner) == amongOthers;
    }

    // Whether the screen behind a dialog is darker than without it.
    bool isDimmedBy(BGUI::Window& dialog)
    {
        const auto brightness = [&](double opacity) {
            dialog.setOpacity(opacity);
            draw();
            int sum = 0;
            for (const support::Pixel& pixel : pixelsIn({0, 0, BGUI::display.width, 40}))
                sum += pixel[0] + pixel[1] + pixel[2];
            return sum;
        };
        const int without = brightness(0);
        return brightness(1) < without;
    }

    LevelSelect& map() { return screen<LevelSelect>(ScreenName::levelSelect); }

    static void win(const std::string& level, int milliseconds = 1000)
    {
        LevelProgress::instance().setProgressVars(Options::instance().getDifficulty(), {level},
                                                  true, milliseconds);
    }

    static void winMainGame()
    {
        for (const LevelDefinition& level : LevelDefinitions::instance().getMainLevels(1))
            win(level.key.name);
    }

    // Replaces a level by open water in which nothing happens.
    static void writeLevel(const std::string& name, int subLevels,
                           const std::function<void(MultiLevel&)>& adjust = {})
    {
        support::TestLevel level(name);
        for (int i = 0; i < subLevels; ++i) {
            level.addSubLevel(name + "_" + std::to_string(i)).triggerArea = 50000;
            level.addStart({0, 500}, 2000);
        }
        if (adjust)
            adjust(level.multiLevel);
        level.save();
    }

    support::LogCapture log;

private:
    template <class Widget>
    static Widget* findIn(BGUI::Window& window, const std::string& name)
    {
        for (BGUI::Window* child : window.getChildren()) {
            if (!child->isVisible())
                continue;
            auto* found = dynamic_cast<Widget*>(child);
            if (!found || (!name.empty() && child->getName() != name))
                found = findIn<Widget>(*child, name);
            if (found)
                return found;
        }
        return nullptr;
    }

    static bool isMoving(const BGUI::Window& window)
    {
        return window.isVisible() &&
               (window.getTransition() ||
                std::ranges::any_of(window.getChildren(), [](auto* c) { return isMoving(*c); }));
    }
};
