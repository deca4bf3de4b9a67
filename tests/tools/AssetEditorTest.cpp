/*
 * Puts the editors of animations, skeletons and entity definitions through the same tests, by
 * clicks, keys and menus. Each row of the table tells the fixture which screen to open, how to
 * select something in it, which buttons change it and which file has to be written. open() must
 * come first in a test, because load() and the edit buttons need the editor on the screen. The
 * last test presses at random and then checks that all three files still load.
 */
#include "tools/AssetEditor.h"
#include "support/FullDisk.h"
#include "tools/LoadChecks.h"
#include "tools/ToolsDriver.h"

#include <random>

namespace {

struct Tool {
    const char* screen;
    const char* file;               // that it edits
    // It is called again between edits, so it must work while the editor is already open.
    void (*load)(ToolsDriver&);     // opens something in it
    // The first must work without the others and right after the editor is opened again, since
    // some tests press it alone. "Add Key" has to come before "Remove Key", which needs a key
    // frame to remove.
    std::vector<const char*> edits; // buttons that change what is open, in this order

    // PrintToStringParamName() takes the test's suffix from this, so a screen's name may hold only
    // letters, digits and underscores and must occur once in the table.
    friend std::ostream& operator<<(std::ostream& out, const Tool& t) { return out << t.screen; }
};

const Tool tools[] = {
    {ScreenName::animationEditor,
     animationsFile,
     [](ToolsDriver& game) {
         game.pickRow("animations", "swayingweed1");
         game.pickRow("frames", "seaweed1");
     },
     {"D(u)plicate", "Add (F)rame", "Down", "Remove", "Set Frame", "Set Anim"}},
    {ScreenName::skeletonEditor,
     skeletonsFile,
     [](ToolsDriver& game) {
         game.chooseSkeleton("shark");
         game.pickBone("body");
         game.pickRow("animations", "swim");
         game.shown<BGUI::ListBox>("cells").setSelected(0);
     },
     {"Add Bone", "Trigger", "Translation Only", "Move Up", "SetDefault", "Add Key", "Remove Key",
      "Remove Cell"}},
    {ScreenName::elementEntityDefEditor,
     intersectionsFile,
     [](ToolsDriver& game) { game.pickRow("definitions", "shark"); },
     {"Add Circle"}},
};

// What the editors of animations, skeletons and entity definitions have in common.
class AssetEditorTest : public testing::TestWithParam<Tool> {
protected:
    AssetEditor& open()
    {
        game.openEditor(tool.screen);
        tool.load(game);
        return game.screen<AssetEditor>(tool.screen);
    }

    bool isSaved() const
    {
        // This tells only that the file has been written at some time, so a test has to look
        // before its change too.
        return std::ranges::any_of(host::files::overriddenAssets(),
                                   [this](const auto& path) { return path.ends_with(tool.file); });
    }

    const Tool tool = GetParam();
    ToolsDriver game;
};

INSTANTIATE_TEST_SUITE_P(, AssetEditorTest, testing::ValuesIn(tools),
                         testing::PrintToStringParamName());

}

TEST_P(AssetEditorTest, NoWidgetCoversAnother)
{
    const AssetEditor& editor = open();
    game.look(tool.screen);
    support::checkParts(editor);
}

TEST_P(AssetEditorTest, LeavingSavesOnlyAfterAChange)
{
    open();
    game.exitEditor();
    EXPECT_TRUE(game.isShown(ScreenName::mainMenu));
    EXPECT_FALSE(isSaved());

    game.openEditor(tool.screen);
    // load() isn't called again, so the button works on what the editor has selected by itself.
    game.hit(tool.edits[0]);
    game.exitEditor();
    EXPECT_TRUE(game.isShown(ScreenName::mainMenu));
    EXPECT_TRUE(isSaved());
}

TEST_P(AssetEditorTest, EveryEditCountsAsAChangeToBeSaved)
{
    AssetEditor& editor = open();
    for (const char* edit : tool.edits) {
        // Saving clears the change made by the previous button, so that hasChanges() speaks for
        // this one alone. Loading afterwards restores a selection that the button may have
        // removed.
        editor.save();
        tool.load(game);
        game.hit(edit);
        EXPECT_TRUE(editor.hasChanges()) << edit << " is lost when the user leaves";
    }
}

TEST_P(AssetEditorTest, TheEditorStaysIfItCannotSave)
{
    const AssetEditor& editor = open();
    game.hit(tool.edits[0]);
    {
        // The disk is full only inside this block, that is, while the editor tries to save on
        // leaving.
        const support::FullDisk full;
        game.exitEditor();
    }
    EXPECT_TRUE(editor.isVisible() && editor.hasChanges());
}

TEST_P(AssetEditorTest, ClosingTheWindowAsksAfterAChange)
{
    open();
    game.hit(tool.edits[0]);
    game.headless.engine.requestClose();
    game.step(2);
    game.hit("confirmwindow", BGUI::localText("no"));
    EXPECT_FALSE(game.manager().isExiting());
}

TEST_P(AssetEditorTest, TheBackgroundIsChosenInTheMenu)
{
    open();
    game.checkBackgrounds([&](const char* colour) { game.menu("Background", colour); });
}

TEST_P(AssetEditorTest, WhatIsEditedGrowsWithTheZoom)
{
    open();
    game.menu("Background", "Red");
    // This point must lie beside the picture, as every pixel of another colour is counted as part
    // of it.
    const support::Pixel background = game.draw().pixel(700, 600);
    const auto height = [&] {
        const BGUI::ClipRect area =
            game.areaInView([&](const support::Pixel& pixel) { return pixel != background; });
        return area.bottom - area.top;
    };
    game.slide("zoom", 0.1);
    const int small = height();
    EXPECT_GT(small, 0) << "nothing shows";
    game.slide("zoom", 0.2);
    EXPECT_GT(height(), small);
}

TEST_P(AssetEditorTest, AFileThatDidNotLoadIsWrittenOverOnlyAfterAsking)
{
    const std::string whole = game.asset(tool.file);
    // Cut in the middle, the file can't be read whole after the restart.
    const std::string half = whole.substr(0, whole.size() / 2);
    ASSERT_TRUE(host::files::writeAtomic(game.assetPath(tool.file), half));
    game.restart();
    game.openEditor(tool.screen);

    game.menu("File", "Save");
    game.hit("confirmwindow", BGUI::localText("no"));
    // Comparing inside EXPECT_TRUE keeps a failure from printing both files in full.
    EXPECT_TRUE(game.asset(tool.file) == half);

    game.menu("File", "Save");
    game.hit("confirmwindow", BGUI::localText("yes"));
    EXPECT_FALSE(game.asset(tool.file) == half);
}

// For the sanitizers. Most presses go to a widget, since a random point rarely hits one.
TEST_P(AssetEditorTest, RandomGesturesLeaveAFileThatLoadsAndPlays)
{
    AssetEditor& editor = open();
    // The seed is 1 unless --gtest_random_seed is given, so a failure can be repeated.
    std::mt19937 random(1 + GTEST_FLAG_GET(random_seed));
    // Gives 0 to limit - 1. A limit of 0, as from a widget without width, counts as 1 instead of
    // dividing by zero.
    const auto below = [&random](int limit) { return int(random() % std::max(limit, 1)); };
    const auto somewhere = [&] {
        if (below(4) == 0)
            return std::pair(300 + below(420), 200 + below(460));
        const BGUI::Window* window = &editor;
        // Goes down from the editor, through one random child at a time, to a widget without
        // visible children or to a list box.
        do {
            // An open dialog is known by containing even (-1, -1), a point outside the screen. The
            // children that come after it are left out.
            std::vector<const BGUI::Window*> children;
            for (const BGUI::Window* child : window->getChildren())
                if (child->isVisible() && (children.empty() || !children.back()->contains(-1, -1)))
                    children.push_back(child); // nothing below an open dialog
            if (children.empty())
                break;
            window = children[below(int(children.size()))];
        } while (!dynamic_cast<const BGUI::ListBox*>(window));
        return std::pair(window->getLeft() + below(window->getPixWidth()),
                         window->getTop() + below(window->getPixHeight()));
    };
    // Not every editor has a child of each name, so a missing one counts as not hit.
    const auto isOver = [&editor](const char* name, int x, int y) {
        return editor.getChild(name) && editor.getChild(name)->contains(x, y);
    };
    const auto someKey = [&] {
        using Key = host::Key;
        const std::array others = {Key::enter, Key::backspace, Key::up, Key::down, Key::digit1};
        if (below(3) == 0)
            game.key(others[below(others.size())]);
        else
            game.control("WADFHUCVP"[below(9)]);
    };
    const std::array texts = {"-", "0",     "7",       ".5", "99999999999999999999",
                              " ", "shark", "seaweed1"};

    for (int move = 0; move < 3000; ++move) {
        if (!editor.isVisible() || editor.getTransition()) {
            game.settle();
            game.openEditor(tool.screen);
        }
        // A press that is skipped below still uses up one of the 3000 moves.
        const auto [x, y] = somewhere();
        // Saving measures every definition that was shown, which is slow.
        if (isOver("definitions", x, y) || isOver("File menu", x, y))
            if (below(20) > 0)
                continue;

        // One move in eight is a drag with a key pressed in the middle of it, one a key, one a
        // text, and the other five are clicks.
        switch (below(8)) {
        case 0:
            game.press(x, y);
            someKey();
            game.drag(x + below(81) - 40, y + below(81) - 40);
            game.release(below(1024), below(768));
            break;
        case 1:
            someKey();
            break;
        case 2:
            game.type(texts[below(texts.size())]);
            break;
        default:
            game.click(x, y);
        }
        game.step();
        if (move % 40 == 0)
            game.draw();
        // Now and then something is selected again, in case the gestures have removed it. An open
        // dialog would keep load() from reaching the lists.
        if (move % 200 == 0 && !game.findShown("confirmwindow") &&
            !editor.someChildContains(-1, -1))
            tool.load(game);
    }

    // Called directly, since a dialog left open by the gestures could block the File menu.
    editor.save();
    game.restart();
    EXPECT_TRUE(animationsLoadedWhole() && skeletonsLoadedWhole() && intersectionsLoadedWhole());
    game.loadSharkLevel();
}
