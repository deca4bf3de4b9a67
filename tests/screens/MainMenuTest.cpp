#include "screens/menu/MainMenu.h"

#include "core/Device.h"
#include "gui/HandOver.h"
#include "profile/LevelProgress.h"
#include "profile/MidLevelProgress.h"
#include "profile/Profiles.h"
#include "support/LogCapture.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

using BGUI::SizeClass;
using BGUI::Window;

namespace {

constexpr int fadeUpdates = 16; // a quarter of a second

// The menu alone on the screen, and the screens that a test puts beside it.
class Menu {
public:
    explicit Menu(SizeClass sizeClass = SizeClass::tablet) : toolkit(use(sizeClass))
    {
        toolkit.root().addWindow(&menu);
        toolkit.step(2);
    }
    ~Menu()
    {
        LevelProgress::deleteInstance();
        MidLevelProgress::deleteInstance();
        Profiles::deleteInstance();
        BGUI::device.sizeClass = BGUI::Device().sizeClass;
    }

    void addScreen(Window& screen, const std::string& name)
    {
        screen.setName(name);
        screen.setPixSize(menu.getPixWidth(), menu.getPixHeight());
        screen.setVisible(false);
        toolkit.root().addWindow(&screen);
    }

    // Whether the bottom left corner of a button is there, counted from the menu's own.
    bool hasButtonAt(int x, int fromBottom) const
    {
        const int y = menu.getBottom() - fromBottom - 1;
        return menu.someChildContains(x, y) && !menu.someChildContains(x - 1, y) &&
               !menu.someChildContains(x, y + 1);
    }

    support::LogCapture log;
    support::Toolkit toolkit;
    MainMenu menu;

private:
    static host::Size use(SizeClass sizeClass)
    {
        BGUI::device.sizeClass = sizeClass;
        return sizeClass == SizeClass::tablet ? host::Size{1024, 768} : host::Size{1136, 640};
    }
};

struct Place {
    int x;
    int y;
};
constexpr Place play = {510, 690}; // on a tablet
constexpr Place twoPlayers = {290, 690};
constexpr Place options = {735, 690};

}

TEST(MainMenuTest, StandsAsTheDeviceNeedsIt)
{
    struct Case {
        SizeClass sizeClass;
        Place corners[3];
    };
    for (const Case& c : {Case{SizeClass::tablet, {{412, 5}, {198, 5}, {643, 4}}},
                          Case{SizeClass::phone, {{466, 12}, {279, 12}, {666, 11}}}}) {
        const Menu menu(c.sizeClass);
        for (const Place& corner : c.corners)
            EXPECT_TRUE(menu.hasButtonAt(corner.x, corner.y)) << corner.x << ", " << corner.y;
    }
}

TEST(MainMenuTest, GivesWayToTheNextScreen)
{
    Menu menu;
    Window levelSelect;
    menu.addScreen(levelSelect, "levelselect");

    menu.toolkit.click(play.x, play.y);
    ASSERT_TRUE(menu.menu.getTransition());
    menu.toolkit.click(options.x, options.y); // too late
    menu.toolkit.step(fadeUpdates);
    EXPECT_FALSE(menu.menu.isVisible());
    EXPECT_TRUE(levelSelect.isVisible());
    EXPECT_TRUE(levelSelect.isAlwaysActive());
    EXPECT_FALSE(menu.menu.isAlwaysActive());
    EXPECT_EQ(menu.log.count("optionswindow"), 0);
}

TEST(MainMenuTest, CountsThePlayers)
{
    Menu menu;
    Window levelSelect;
    menu.addScreen(levelSelect, "levelselect");
    Options::instance().setControlMethod(Options::joystick);

    menu.toolkit.click(twoPlayers.x, twoPlayers.y);
    EXPECT_EQ(Options::instance().getEffectiveControlMethod(), Options::touch); // for two
    EXPECT_TRUE(menu.toolkit.manager().getInTwoPlayerScreen());

    menu.toolkit.step(3 * fadeUpdates);
    handOver(levelSelect, "mainmenu");
    menu.toolkit.step(3 * fadeUpdates);
    EXPECT_FALSE(menu.toolkit.manager().getInTwoPlayerScreen());

    menu.toolkit.click(play.x, play.y);
    EXPECT_EQ(Options::instance().getEffectiveControlMethod(), Options::joystick);
}

TEST(MainMenuTest, StaysWhenAScreenIsMissing)
{
    Menu menu;
    menu.toolkit.click(twoPlayers.x, twoPlayers.y);
    menu.toolkit.step(fadeUpdates);
    EXPECT_TRUE(menu.menu.isVisible());
    EXPECT_FALSE(menu.menu.getTransition());
    EXPECT_FALSE(menu.toolkit.manager().getInTwoPlayerScreen());
    EXPECT_EQ(menu.log.count("there is no screen \"levelselect\""), 1);
}

TEST(MainMenuTest, IsForOnePlayerOnAPhone)
{
    Menu menu(SizeClass::phone);
    Window levelSelect;
    menu.addScreen(levelSelect, "levelselect");
    menu.toolkit.click(370, 570); // more games, where a tablet has two players
    EXPECT_FALSE(menu.menu.getTransition());
    menu.toolkit.click(570, 570);
    EXPECT_TRUE(menu.menu.getTransition());
}

TEST(MainMenuTest, OpensTheOptionsForSomebody)
{
    Menu menu;
    Window optionsWindow;
    menu.addScreen(optionsWindow, "optionswindow");
    menu.toolkit.click(options.x, options.y);
    EXPECT_EQ(Profiles::instance().getActiveName(), "Player 1");
}
