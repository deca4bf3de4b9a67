#include "play/Cheats.h"

#include "profile/Options.h"
#include "support/Game.h"

#include <gtest/gtest.h>

namespace {

class CheatsTest : public testing::Test {
protected:
    void tabAnd(int digit)
    {
        game.input().key(host::Key::tab, true);
        game.key(host::Key(static_cast<int>(host::Key::digit1) + digit - 1));
        game.input().key(host::Key::tab, false);
    }

    support::Game game;
};

}

TEST_F(CheatsTest, TheCodeSwitchesDeveloperModeOnAndOff)
{
    game.type("xwunp lax"); // a blank does not count
    EXPECT_TRUE(Cheats::instance().isDeveloperMode());
    game.type("wunplax");
    EXPECT_FALSE(Cheats::instance().isDeveloperMode());
    game.type("wunpxlax");
    EXPECT_FALSE(Cheats::instance().isDeveloperMode());
}

TEST_F(CheatsTest, AnEmptyCodeInTheSettingsRulesDeveloperModeOut)
{
    Options::instance().setDeveloperCode("");
    game.restart();
    game.type("wunplax");
    EXPECT_FALSE(Cheats::instance().isDeveloperMode());
}

TEST_F(CheatsTest, DigitsFlipSwitchesOnlyWithTabInDeveloperMode)
{
    tabAnd(2);
    game.type("wunplax");
    game.key(host::Key(static_cast<int>(host::Key::digit1) + 1));
    EXPECT_FALSE(developerSwitches.showCollisionInfo);

    tabAnd(2);
    EXPECT_TRUE(developerSwitches.showCollisionInfo);
    EXPECT_FALSE(developerSwitches.showPaths);

    for (int presses = 1; presses <= 9; ++presses) {
        tabAnd(6);
        EXPECT_EQ(developerSwitches.simulatedScreenSize, presses % 9);
    }
}
