/*
 * Drives the level editor with simulated mouse, keyboard and menu input. One test follows a fixed
 * script: it draws a basin with goo and fish, saves it, wraps it in a multilevel and wins it in
 * play. The other makes 4000 random moves and checks after each that the selection agrees with the
 * layers and the draw order. Steps build on what earlier ones left open, selected, zoomed or
 * saved, so their order matters.
 */
#include "editor/EditorTest.h"
#include "play/GameWindow.h"
#include "profile/DeveloperSwitches.h"

#include <random>

namespace {

using WalkTest = EditorTest;

// The steps of docs/editors.md, with fish that keep still so that one straight swim eats them.
TEST_F(WalkTest, ANewcomerMakesALevelAndWinsIt)
{
    menu("File", "Level Properties");
    hit("Sidescrolling");
    fill("DrawFarBackWaterAfterLayer:", "-1");
    fill("DrawBackWaterAfterLayer:", "-1");
    hit("Ok");
    menu("View", "25% Zoom");

    paint("Water", 512, 484);
    tool("Water");
    stroke(487, 459, 300, 384);
    stroke(537, 509, 724, 596);
    openProperties();
    for (const char* box : {"Draw Sky Background", "Draw Water Background", "Draw Front Water"})
        hit(box);
    hit("Ok");

    paint("Wall", 512, 600);
    tool("Intersection");
    // Each row is the left, top, right and bottom of a rectangle: a floor and two side walls. The
    // water's strokes ended at x = 300 and 724 and at y = 596, which lies within the walls (290 to
    // 312, 712 to 734) and the floor (584 to 610), so no gap is left between water and wall.
    for (const auto& [left, top, right, bottom] :
         {std::array{290, 584, 734, 610}, {290, 200, 312, 610}, {712, 200, 734, 610}}) {
        hit("Add Convex Poly");
        for (const auto& [x, y] :
             {std::pair{left, top}, {right, top}, {right, bottom}, {left, bottom}})
            click(x, y);
    }
    hit("Set Entity Size");

    menu("View", "100% Zoom");
    paint("Goo Start", 400, 550);
    openProperties();
    fill("Area:", "2000");
    hit("Ok");
    paint("Entity", 550, 550);
    tool("Select");
    holding(letter('T'), [&] { stroke(750, 550, 590, 550); });
    control('C');
    // Six copies, from 610 to 910, continue the row that the fish at 550 began. The mouse moves
    // first, to give each copy its place.
    for (int x = 610; x <= 910; x += 60) {
        hover(x, 550);
        control('V');
    }
    look("editor_newcomer");
    saveAs("mypond1");

    menu("File", "New MultiLevel");
    menu("MultiLevels", "levels");
    addSubLevel("mypond1");
    const auto headers = support::labelsIn(shown("multilevellevels"));
    // The header's text leads to its left edge, and the input with exactly the same left edge is
    // the one in its column.
    const BGUI::Label& header = **std::ranges::find(headers, "trigArea", &BGUI::Label::getText);
    const auto inputs = support::widgetsIn<BGUI::TextInput>(shown("multilevellevels"));
    // The input stands below its header.
    fill(**std::ranges::find(inputs, header.getLeft(), &BGUI::TextInput::getLeft), "2500");
    hit("Ok");
    saveAs("mypond");
    menu("File", "Exit");
    settle();
    EXPECT_FALSE(developerSwitches.showCollisionInfo) << "the editor's overlays stay on in play";

    choose("playbutton");
    key(Key::grave);
    type("loadLevel('mypond')");
    key(Key::enter);
    key(Key::grave);
    ASSERT_TRUE(waitUntil([&] {
        settle();
        return isShown(ScreenName::gameWindow);
    }));

    GameWindow& play = *GameWindow::find();
    // No release follows, so the button stays down to the right of the goo while the test waits
    // for the win.
    press(900, 384);
    EXPECT_TRUE(waitUntil([&] { return play.isWon(); }, 10));
    keepPicture("editor_newcomer_plays");
    EXPECT_TRUE(waitFor(ScreenName::victoryWindow));
}

// Collects the widgets that a press can reach.
void findWidgets(BGUI::Window& window, std::vector<BGUI::Window*>& found)
{
    for (BGUI::Window* child : window.getChildren()) {
        if (!child->isVisible())
            continue;
        if (child->getChildren().empty() || dynamic_cast<BGUI::ListBox*>(child))
            found.push_back(child);
        else
            findWidgets(*child, found);
        // A form that isn't a panel ends the search at this depth: the siblings after it are left
        // out, while the callers go on with their own lists.
        if (const auto* form = dynamic_cast<Form*>(child); form && !form->isPanel())
            return;
    }
}

// Run it with --gtest_random_seed and --gtest_shuffle for other sequences.
TEST_F(WalkTest, RandomGesturesKeysAndMenuChoicesKeepTheEditorConsistent)
{
    removeShippedLevels();
    writeLevel("pond", 3);
    // Without shuffling the seed is 1, so an ordinary run repeats the same moves.
    const bool isShuffled = testing::GTEST_FLAG(shuffle);
    std::mt19937 random(isShuffled ? testing::UnitTest::GetInstance()->random_seed() : 1);
    const auto upTo = [&](std::size_t count) { return int(random() % count); };
    const auto anyOf = [&]<class T>(std::initializer_list<T> all) {
        return all.begin()[upTo(all.size())];
    };
    const auto anyStroke = [&] {
        const int x = 350 + 50 * upTo(8);
        const int y = 250 + 50 * upTo(6);
        press(x, y);
        step(upTo(20) == 0 ? 35 : 0);
        drag(x + 40 * (upTo(7) - 3), y + 40 * (upTo(3) - 1));
        // One stroke in eight gets a shortcut while the button is still down, in the middle of the
        // drag.
        if (upTo(8) == 0)
            control(anyOf({'Z', 'I', 'X'}));
        if (upTo(8) == 0)
            draw();
        release(manager().getMouseX(), manager().getMouseY());
    };
    const auto tapAnyWidget = [&] {
        std::vector<BGUI::Window*> widgets;
        findWidgets(editor(), widgets);
        const BGUI::Window& widget = *widgets[upTo(widgets.size())];
        if (widget.getName() != "Exit")
            tap(widget);
    };
    const auto tapIfShown = [&](const char* name) {
        if (const BGUI::Window* widget = findShown(name))
            tap(*widget);
    };
    // Every entry is equally likely, so repeats serve as weights: plain strokes are 3 of the 14.
    const std::function<void()> moves[] = {
        anyStroke,
        anyStroke,
        anyStroke,
        tapAnyWidget,
        tapAnyWidget,
        tapAnyWidget,
        [&] { holding(anyOf({letter('R'), letter('T'), Key::digit1}), anyStroke); },
        [&] { control(anyOf({'Z', 'Y', 'C', 'V', 'X', 'I', 'I', 'O', 'L', 'S'})); },
        [&] {
            key(anyOf({Key::del, Key::backspace, Key::enter, Key::escape, letter('W'), letter('O'),
                       letter('L')}));
        },
        [&] { type(anyOf({"0", "-", "99999999999", ".001", "pond", "pond_1", "/"})); },
        [&] { input().mouseWheel(anyOf({-1, 1}), {500, 400}); },
        [&] { tapIfShown(anyOf({"Ok", "Cancel", "Don't Save"})); },
        [&] { tapIfShown(anyOf({"Select", "Paint", "Intersection", "Path", "Water", "Entity"})); },
        [&] {
            tapIfShown(anyOf({"File", "Edit", "View", "Layers", "MultiLevels"}));
            step();
            const auto& entries = editor().getChildren();
            for (const BGUI::Window* popup : entries)
                if (popup->isVisible() && popup->getName().ends_with(" menu")) {
                    const auto& entry = *popup->getChildren()[upTo(popup->getChildren().size())];
                    // Returning after the first open menu also keeps the loop from going on
                    // through a list of children that the tap may have changed.
                    return entry.getName() != "Exit" ? tap(entry) : void();
                }
        },
    };

    for (int i = 0; i < 4000; ++i) {
        if (editor().getNumLayers() == 0 && upTo(20) == 0 && !editor().anySubwindowsOpen())
            editor().loadMultiLevel("pond");
        moves[upTo(std::size(moves))]();
        step();
        if (i % 40 == 0)
            draw();
        // A move can leave the editor or begin to. It is opened again so that the next moves still
        // have something to act on.
        if (!editor().isVisible() || editor().getTransition())
            openEditor(ScreenName::levelEditor);

        for (const auto& [element, layer] : selection()) {
            // An assertion ends the test at the first bad move, whose number together with the
            // seed is enough to repeat it.
            ASSERT_EQ(editor().getElementEngine()->findElementLayer(element.get()), layer)
                << "an element is selected that isn't in its layer, after move " << i;
            ASSERT_EQ(editor().getLayer(layer)->getPriorityTable()[element->getDrawPriority()],
                      element)
                << "its place in the draw order belongs to another element, after move " << i;
        }
    }
}

}
