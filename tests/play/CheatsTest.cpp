/*
 * Feeds text and key presses to a running game and checks when they switch developer mode, open
 * the console or flip a switch, and when they arrive as text instead. The console and the switches
 * answer in developer mode only, so their tests type the code first.
 */
#include "play/Cheats.h"

#include "gui/widgets/TextInput.h"
#include "profile/Options.h"
#include "support/Game.h"

#include <gtest/gtest.h>

namespace {

class CheatsTest : public testing::Test {
protected:
    // Holds Tab down around the press of a digit. The digit counts from 1, so 6 becomes the key
    // five after digit1.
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
    // A wrong letter inside the code spoils it, whereas the x in front of the first attempt did no
    // harm.
    game.type("wunpxlax");
    EXPECT_FALSE(Cheats::instance().isDeveloperMode());
}

// An input method would keep the letters to itself if the menu took text.
TEST_F(CheatsTest, TheCodeArrivesAsKeysWhereNothingTakesText)
{
    ASSERT_FALSE(game.input().isTextInputOn());
    // Turns letters into keys by their distance from a: w is 22 keys further.
    for (const char letter : std::string("wunplax"))
        game.key(host::Key(int(host::Key::a) + letter - 'a'));
    EXPECT_TRUE(Cheats::instance().isDeveloperMode());
}

TEST_F(CheatsTest, TheConsoleTakesTextWhileItIsOpen)
{
    game.type("wunplax");
    game.key(host::Key::grave);
    EXPECT_TRUE(game.input().isTextInputOn());
    game.step();
    EXPECT_TRUE(game.input().isTextInputOn());
    game.key(host::Key::grave);
    game.step(2);
    EXPECT_FALSE(game.input().isTextInputOn());
}

TEST_F(CheatsTest, AnEmptyCodeInTheSettingsRulesDeveloperModeOut)
{
    Options::instance().setDeveloperCode("");
    // Comes after the change, so that the game starts with the empty code.
    game.restart();
    game.type("wunplax");
    EXPECT_FALSE(Cheats::instance().isDeveloperMode());
}

TEST_F(CheatsTest, TheKeysOfCommandsTypeNothing)
{
    BGUI::TextInput field;
    field.setPixWidth(200);
    game.root().addWindow(&field);
    field.setActive(true);
    game.step();
    const auto pressAndType = [&](host::Key key, const char* text) {
        // The key stays down while its text arrives, so the game can tell that the text belongs to
        // a command.
        game.input().key(key, true);
        game.type(text);
        game.input().key(key, false);
    };

    pressAndType(host::Key::grave, "`"); // no command yet
    game.type("wunplax");
    for (const bool isOpen : {true, false}) {
        pressAndType(host::Key::grave, "`");
        EXPECT_EQ(game.manager().getConsolePromptOpen(), isOpen);
    }
    game.input().key(host::Key::tab, true);
    pressAndType(host::Key::digit1, "1");
    game.input().key(host::Key::tab, false);
    pressAndType(host::Key::digit1, "1"); // no command without Tab
    // The first grave, the code and the last 1 arrive. The two graves that open and close the
    // console, and the 1 under Tab, are swallowed.
    EXPECT_EQ(field.getText(), "`wunplax1");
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
}

TEST_F(CheatsTest, TabAndSixChooseEachSimulatedScreenSizeAndAtLastNone)
{
    constexpr int none = 0;
    game.type("wunplax");
    int last = none;
    // The sizes must come as 1, 2, 3 and so on until the choice returns to none. The limit of 100
    // ends the loop if it never does.
    for (tabAnd(6); developerSwitches.simulatedScreenSize != none && last < 100; tabAnd(6))
        EXPECT_EQ(developerSwitches.simulatedScreenSize, ++last);
    EXPECT_GT(last, 1) << "there is no choice of sizes";
    EXPECT_EQ(developerSwitches.simulatedScreenSize, none) << "the simulation can't be ended";
}
