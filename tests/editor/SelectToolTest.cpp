/*
 * Plays mouse and key input to the selection tool, then compares the selection, the elements or
 * the picture with what is expected. The level's origin lies at (512, 384) on the screen, one unit
 * is one pixel and y grows downwards, so a fish at (100, 0) is clicked at (612, 384). New and
 * pasted elements become the selection, which many tests rely on instead of clicking first. A
 * stroke is a press, a drag and a release in one.
 */
#include "editor/EditorTest.h"

namespace {

// The tool that selects elements, and moves, copies and deletes what is selected.
class SelectToolTest : public EditorTest {
protected:
    SelectToolTest() { tool("Select"); }

    // Selects two fish, the second one on the right. Their middle is at (552, 414) on the screen.
    void selectTwoFish()
    {
        const auto left = addFish({-60, 30}), right = addFish({140, 30});
        select({{left, 0}, {right, 0}});
    }
    const ElementEntity& secondFish() { return selected<ElementEntity>(1); }
};

TEST_F(SelectToolTest, RepeatedClicksStepThroughTheElementsBelowThePointer)
{
    // The last fish is selected from the start, so the first click goes on to stack[0], and the
    // fourth wraps round to it again.
    const std::array stack = {addFish({}), addFish({}), addFish({})};
    for (int i = 0; i < 4; ++i) {
        stroke(512, 384, 513, 385); // a click during which the pointer moves a little
        ASSERT_EQ(selection().size(), 1);
        EXPECT_EQ(selection()[0].element, stack[i % 3]);
    }
}

TEST_F(SelectToolTest, ADragSelectsAllInItsRectangleEvenIfItEndsOnAPanel)
{
    addFish({-100, 0});
    addFish({0, 0});
    addFish({200, 0});
    // The rectangle spans x from 100 to 600 and takes in the fish at 412 and 512, not the one at
    // 712. That one was selected for being new and has to drop out.
    stroke(600, 450, 100, 200);
    EXPECT_EQ(selection().size(), 2);
}

TEST_F(SelectToolTest, ClicksAddToTheSelectionWith1AndRemoveFromItWith2)
{
    addFish({-100, 0});
    addFish({-100, 0});                   // a click takes only one of these two
    const auto other = addFish({100, 0}); // selected, because it is new
    holding(Key::digit1, [&] { click(412, 384); });
    EXPECT_EQ(selection().size(), 2);
    // The key after digit1, that is 2. Of the two fish at this point, the click has to take the
    // selected one.
    holding(Key(int(Key::digit1) + 1), [&] { click(412, 384); });
    ASSERT_EQ(selection().size(), 1);
    EXPECT_EQ(selection()[0].element, other);
}

TEST_F(SelectToolTest, AClickBesideAllElementsAKeyAndTheMenuEmptyTheSelection)
{
    // A new fish starts out selected, so each of the three ways has something to empty.
    addFish({});
    click(600, 500);
    EXPECT_TRUE(selection().empty()) << "the click doesn't";
    addFish({});
    holding(Key::leftShift, [&] { control('A'); });
    EXPECT_TRUE(selection().empty()) << "Control-Shift-A doesn't";
    addFish({});
    menu("Edit", "Select None");
    EXPECT_TRUE(selection().empty()) << "the menu doesn't";
}

TEST_F(SelectToolTest, OnlyTheTickedKindsAreSelected)
{
    paint("Wall", 512, 384);
    tool("Select");
    click(512, 384);
    EXPECT_TRUE(selection().empty());
    // Walls aren't ticked at first, so the same click finds nothing until this is done.
    hit("selectfilter", "Wall");
    click(512, 384);
    EXPECT_EQ(selection().size(), 1);
}

TEST_F(SelectToolTest, AFrameMarksWhatIsSelected)
{
    const WorldBox box = addFish({})->getExtent();
    const int x = 512 + int(box.left), y = 384 + int(box.top); // a corner, beside the fish itself
    EXPECT_FALSE(isEmpty(x, y)) << "there is no frame";
    click(600, 500);
    EXPECT_TRUE(isEmpty(x, y)) << "the frame is still there";
}

TEST_F(SelectToolTest, ItTellsWhereTheSelectedElementIs)
{
    addFish({123, -45});
    step();
    EXPECT_TRUE(says("123.") && says("-45."));
}

TEST_F(SelectToolTest, KeysMoveTheSelectionForwardAndBackward)
{
    // Made in this order, they are drawn in it, and moved is selected as the newest. A lower
    // priority is further back.
    const auto back = addFish({}), next = addFish({}), moved = addFish({});
    key(letter('L'));
    EXPECT_LT(moved->getDrawPriority(), next->getDrawPriority()) << "L: not behind the next one";
    key(letter('O'));
    EXPECT_GT(moved->getDrawPriority(), next->getDrawPriority()) << "O: not before the next one";
    control('L');
    EXPECT_LT(moved->getDrawPriority(), back->getDrawPriority()) << "Control-L: not behind all";
    control('O');
    EXPECT_GT(moved->getDrawPriority(), next->getDrawPriority()) << "Control-O: not before all";
}

TEST_F(SelectToolTest, DragsAndKeysMoveTheSelection)
{
    addFish({});
    stroke(512, 384, 542, 394);
    expectAt(selected<Element>().getPos(), 30, 10);
    key(letter('A'));
    expectAt(selected<Element>().getPos(), 29, 10);
}

TEST_F(SelectToolTest, ADragWithRTurnsTheSelectionAroundItsMiddle)
{
    selectTwoFish();
    // Relative to the middle, the pointer goes from (50, 0) to (0, -50), a quarter turn. The right
    // fish goes from (100, 0) to (0, -100) likewise, hence (40, -70).
    holding(letter('R'), [&] { stroke(602, 414, 552, 364); }); // from the right to the top
    expectAt(secondFish().getPos(), 40, -70);
    EXPECT_NEAR(secondFish().getAngle(), 90, 1e-6);
}

TEST_F(SelectToolTest, ADragWithTScalesTheSelectionAroundItsMiddleButNotToNothing)
{
    selectTwoFish();
    const double width = secondFish().getWidth();
    // The factor is the new distance from the middle over the old one, 100 / 50 = 2, so the right
    // fish lands 200 from the middle, at 240. The second drag would give 0 / 50 and has to change
    // nothing.
    holding(letter('T'), [&] { stroke(602, 414, 652, 414); }); // to twice the distance
    holding(letter('T'), [&] { stroke(602, 414, 552, 414); }); // to the middle
    expectAt(secondFish().getPos(), 240, 30);
    EXPECT_NEAR(secondFish().getWidth(), 2 * width, 1e-6);
}

TEST_F(SelectToolTest, ADragShowsWhereTheSelectionWillBe)
{
    addFish({-100, 0});
    press(412, 384);
    drag(612, 384);
    EXPECT_FALSE(isEmpty(612, 384)) << "nothing shows at the new place";
    EXPECT_TRUE(isEmpty(412, 384)) << "it still shows at the old place";
    look("editor_select");
}

TEST_F(SelectToolTest, ACopyShowsWhereItWillBePasted)
{
    addFish({});
    control('C');
    hover(612, 384);
    EXPECT_FALSE(isEmpty(612, 384));
}

TEST_F(SelectToolTest, TheClipboardOutlastsTheLevelAndPastesAtThePointer)
{
    addFish({300, 100});
    control('X');
    EXPECT_EQ(countElements(), 0);

    editor().newLevel();
    // This paste must do nothing; a stray element would make the count below 2.
    control('V'); // there is no layer yet
    menu("Layers", "Add Layer");
    hover(532, 374);
    control('V');
    ASSERT_EQ(countElements(), 1);
    expectAt(selected<Element>().getPos(), 20, -10);
}

TEST_F(SelectToolTest, PastedElementsKeepTheirLayersAndTheirOrder)
{
    const auto back = addFish({0, 0}), front = addFish({50, 0});
    menu("Layers", "Add Layer");
    const auto above = addFish({100, 0}, 900, 1);
    // Selected from front to back, so a paste that simply followed the order of the selection
    // would turn the drawing order round.
    select({{above, 1}, {front, 0}, {back, 0}});
    control('C');
    control('V');

    Selection pasted = selection();
    // The copies keep their distances from one another, so sorting by x tells which is which:
    // back, front, above.
    std::ranges::sort(pasted, {}, [](const auto& pair) { return pair.element->getPos().x; });
    ASSERT_EQ(pasted.size(), 3);
    EXPECT_EQ(pasted[1].layer, 0);
    EXPECT_EQ(pasted[2].layer, 1);
    EXPECT_LT(pasted[0].element->getDrawPriority(), pasted[1].element->getDrawPriority());
}

TEST_F(SelectToolTest, WhatWasCopiedFromALayerThatIsGoneIsPastedIntoTheSelectedOne)
{
    menu("Layers", "Add Layer");
    select({{addFish({0, 0}), 0}, {addFish({100, 0}, 900, 1), 1}});
    control('C');
    menu("Layers", "Remove Layer"); // the new one, with its fish
    control('V');
    // The fish in the first layer is still there, beside both copies.
    EXPECT_EQ(countElements(), 1 + 2) << "a copy is lost";
    for (const ElementLayerPair& copy : selection())
        EXPECT_EQ(copy.layer, editor().getSelectedLayer());
}

TEST_F(SelectToolTest, TheEditMenuCopiesPastesAndCuts)
{
    addFish({});
    for (const auto& [entry, count] : {std::pair("Copy", 1), {"Paste", 2}, {"Cut", 1}}) {
        menu("Edit", entry);
        EXPECT_EQ(countElements(), count) << entry;
    }
}

TEST_F(SelectToolTest, DeleteAndBackspaceDeleteTheSelection)
{
    for (const auto& [name, remover] :
         {std::pair("Delete", Key::del), {"Backspace", Key::backspace}}) {
        addFish({});
        key(remover);
        EXPECT_EQ(countElements(), 0) << name << " doesn't delete";
    }
}

}
