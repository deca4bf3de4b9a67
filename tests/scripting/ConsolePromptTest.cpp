/*
 * Drives the developer console of a running game through typed text, keys and a click, and checks
 * its output, line editing, history and commands. A command typed with enter() is followed by one
 * step of the game, after which the tests read the console's lines or the player's progress. Other
 * commands go straight to Lua through runLua, which also works while the console is closed. The
 * constructor opens the console, so tests of the closed state close it first.
 */
#include "scripting/ConsolePrompt.h"

#include "core/files/Pathnames.h"
#include "core/text/Languages.h"
#include "entities/definitions/TotalEntitiesEaten.h"
#include "host/Files.h"
#include "profile/LevelProgress.h"
#include "support/Game.h"
#include "support/LogCapture.h"
#include "support/RunLua.h"

#include <gtest/gtest.h>

using host::Key;

namespace {

class ConsolePromptTest : public testing::Test {
protected:
    ConsolePromptTest() { game.manager().setConsolePromptOpen(true); }

    void enter(const std::string& command)
    {
        game.type(command);
        game.key(Key::enter);
        game.step();
    }

    // The output lines, each followed by a bar.
    std::string output() const
    {
        std::string text;
        for (const std::string& line : console.getOldLines())
            text += line + "|";
        return text;
    }

    static void saveTestersProgressAndPlay()
    {
        // The tester's win is saved under "testerpr", the file that load('tester') looks for.
        // init() then clears it from memory, so that just the player's own win remains and a later
        // check can tell whose progress is in use.
        LevelProgress& progress = LevelProgress::instance();
        progress.setProgressVars(0, testersLevel, true, 1000);
        ASSERT_TRUE(progress.save("testerpr"));
        progress.init("nobody");
        progress.setProgressVars(0, playersLevel, true, 1000);
    }
    static bool isWon(const LevelKey& level)
    {
        return LevelProgress::instance().getLevelComplete(0, level);
    }

    static inline const LevelKey testersLevel = {"ducky1"}, playersLevel = {"sink1part1"};
    support::LogCapture log;
    support::Game game;
    // This is bound once, when the fixture is built, and needs `game` to be declared above it. The
    // cast throws if the service is of another type.
    BGUI::ConsolePrompt& console = dynamic_cast<BGUI::ConsolePrompt&>(*BGUI::gameServices.console);
};

}

TEST_F(ConsolePromptTest, RunsWhatIsTypedAndShowsErrors)
{
    enter("cout(1 + 1)");
    EXPECT_EQ(output(), ">cout(1 + 1)|2|");

    enter("cout(");
    // Level 0 keeps Lua from putting a position before the text, so the line reads just "Lua
    // Error: oops".
    enter("error('oops', 0)");
    enter("cout('still alive')");
    EXPECT_NE(output().find("|Lua Error: [string \"cout(\"]:1:"), std::string::npos) << output();
    EXPECT_TRUE(output().ends_with("|Lua Error: oops|>cout('still alive')|still alive|"));
}

TEST_F(ConsolePromptTest, PrintsValuesLineByLineAndForgetsTheOldest)
{
    // Closing the console changes the picture where the panel was, which gives its bounds for the
    // check of the typed text below.
    const BGUI::ClipRect panel =
        game.changedArea([&] { game.manager().setConsolePromptOpen(false); });
    game.manager().setConsolePromptOpen(true);
    // A table and a call without arguments each print an empty line. The text "a\nb\n" makes three
    // lines, the last of them empty.
    support::runLua(R"(cout(2.5) cout(true) cout({}) cout() cout("a\nb\n"))");
    EXPECT_EQ(output(), "2.5|true|||a|b||");

    enter("for i = 1, 200 do cout(i) end");
    const auto& lines = console.getOldLines();
    ASSERT_FALSE(lines.empty());
    EXPECT_EQ(lines.back(), "200");
    // The kept lines are the last numbers in a row, so their count gives the first: with 50 lines
    // it would be 151.
    EXPECT_EQ(lines.front(), std::to_string(201 - lines.size()));
    const BGUI::ClipRect typed = game.changedArea([&] { game.type("x"); });
    EXPECT_LT(typed.top, typed.bottom) << "what is typed isn't seen";
    EXPECT_LT(typed.top, panel.bottom) << "what is typed lies below the console";
    game.key(Key::backspace);

    // Long lines, an error and a cursor within the line, for whoever looks at the picture.
    enter("cout(getString('boosttip') .. getString('boosttip'))");
    enter("bigger(");
    game.key(Key::up);
    game.key(Key::up);
    game.key(Key::left);
    game.keepPicture("console");
}

TEST_F(ConsolePromptTest, ACommandShowsTheFrameRate)
{
    game.manager().setConsolePromptOpen(false);
    const BGUI::ClipRect shown = game.changedArea([&] {
        support::runLua("fps()");
        game.step();
    });
    EXPECT_LT(shown.top, shown.bottom);
}

TEST_F(ConsolePromptTest, EditsTheLineAtTheCursor)
{
    game.type("a\\`c"); // a backslash and a backquote are not written
    game.key(Key::right);
    game.key(Key::left);
    game.type("b");
    EXPECT_EQ(console.getCurrentLine(), ">abc");

    // The cursor stands behind the b, so two presses delete "ab" and two find nothing left. The
    // prompt sign and the c behind the cursor stay.
    for (int i = 0; i < 4; ++i)
        game.key(Key::backspace);
    game.key(Key::left);
    game.type("x");
    EXPECT_EQ(console.getCurrentLine(), ">xc");
}

TEST_F(ConsolePromptTest, WalksThroughItsHistory)
{
    game.type("x = 1");
    game.key(Key::up);
    EXPECT_EQ(console.getCurrentLine(), ">x = 1");
    // Up found no history and left "x = 1" in the line, so pressing Enter now runs that and makes
    // it the oldest entry.
    enter("");
    enter("y = 2");

    // Going past the oldest entry stays there, and going past the newest gives an empty line.
    const std::pair<Key, const char*> steps[] = {
        {Key::up, ">y = 2"},   {Key::up, ">x = 1"}, {Key::up, ">x = 1"},
        {Key::down, ">y = 2"}, {Key::down, ">"},    {Key::down, ">"},
    };
    for (const auto& [key, line] : steps) {
        game.key(key);
        EXPECT_EQ(console.getCurrentLine(), line);
    }

    game.click(game.manager().getWidth() - 50, 15); // the Up button
    EXPECT_EQ(console.getCurrentLine(), ">y = 2");
}

TEST_F(ConsolePromptTest, ReloadsTheTexts)
{
    const std::string file = BGUI::Pathnames::instance().getStringsFolder() +
                             BGUI::Languages::instance().getStringsFile();
    std::string texts = host::files::read(file);
    // The new row goes before the first one. If the file had no row, find() would return npos and
    // insert() would throw.
    texts.insert(texts.find("<Row"),
                 "<Row><Cell><Data>new</Data></Cell><Cell><Data>New</Data></Cell></Row>");
    ASSERT_TRUE(host::files::writeAtomic(file, texts));
    enter("reload()");
    EXPECT_EQ(support::evalLua("getString('new')"), "New");
}

// "load" replaces the player's progress by that of somebody else, such as a tester.
TEST_F(ConsolePromptTest, LoadsOtherProgressOnlyWhileOpen)
{
    saveTestersProgressAndPlay();
    game.manager().setConsolePromptOpen(false);
    support::runLua("load('tester')");
    game.step();
    EXPECT_FALSE(isWon(testersLevel));
    EXPECT_TRUE(isWon(playersLevel));

    game.manager().setConsolePromptOpen(true);
    // The request made while the console was closed has been kept: opening it and stepping once is
    // enough, without a second load.
    game.step();
    EXPECT_TRUE(isWon(testersLevel));
    EXPECT_FALSE(isWon(playersLevel));
}

TEST_F(ConsolePromptTest, LoadsOtherProgressOnlyFromThePlayersFolder)
{
    saveTestersProgressAndPlay();
    enter("load('../tester')");
    EXPECT_TRUE(output().ends_with("|load: the name leaves the folder of the saved files|"));
    EXPECT_TRUE(isWon(playersLevel));
}

TEST_F(ConsolePromptTest, LoadKeepsTheProgressForWhichItFindsNoFile)
{
    const EatenCount meals[] = {{0, 12}};
    LevelProgress::instance().setProgressVars(0, playersLevel, true, 1000);
    TotalEntitiesEaten::instance().addEatenEntities(meals);
    ASSERT_TRUE(LevelProgress::instance().save("testerpr"));

    // The first command succeeds silently. The other two name no existing file, an absent name
    // counting as an empty one, and must leave the progress as it is.
    for (const char* command : {"load('tester')", "load()", "load('tetser')"})
        enter(command);
    EXPECT_EQ(output(), ">load('tester')|>load()|load: nothing was loaded from \"\"|"
                        ">load('tetser')|load: nothing was loaded from \"tetser\"|");

    game.restart();
    EXPECT_TRUE(isWon(playersLevel));
    EXPECT_EQ(TotalEntitiesEaten::instance().getTotalEntitiesEaten(), 12);
}
