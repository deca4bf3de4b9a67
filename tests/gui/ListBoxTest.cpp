/*
 * Selects, scrolls and changes the rows of two kinds of lists, through calls as well as clicks and
 * keys. The fixture supplies a list of rows named a to j and an owner that writes down each
 * selection it hears of. Heights are given in multiples of the row height, so the numbers hold for
 * any font. The tests of the grid build their own toolkit and list.
 */
#include "gui/scrolling/ListBox.h"

#include "graphics/text/Font.h"
#include "gui/scrolling/GraphicListBox.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

using BGUI::ListBox;

namespace {

// Makes the scroll position public for the tests.
struct List : ListBox {
    using ListBox::getContentY;
};

// Ten rows, four and a half of which are in view. The editors have such lists. A player sees one only on the
// scoreboards, which need a server.
struct ListBoxTest : testing::Test {
    ListBoxTest()
    {
        list.setPixSize(200, row * 9 / 2);
        list.addColumn(0, 200, BGUI::Window::alignLeft);
        for (int i = 0; i < 10; ++i)
            list.addItem(std::string(1, static_cast<char>('a' + i)));
        list.setListener(&owner);
        toolkit.root().addWindow(&list);
        toolkit.step();
    }

    struct Owner : BGUI::Listener {
        void itemSelected(BGUI::Window*, int index) override { heard.push_back(index); }
        std::vector<int> heard;
    };

    // Declared first, so that the list is destroyed while the toolkit still exists.
    support::Toolkit toolkit;
    Owner owner;
    List list;
    // Asks the list for its font, so it has to be declared after the list.
    const int row = list.getFont()->getHeightPix();
};

using Heard = std::vector<int>;

}

TEST_F(ListBoxTest, TheListenerHearsEveryChangeOnce)
{
    // The second call changes nothing and stays unheard. The row f has index 5, and an unknown
    // name clears the selection, which is heard as -1.
    list.setSelected(3);
    list.setSelected(3);
    list.setSelected("f");
    list.setSelected("nothing of that name");
    EXPECT_EQ(owner.heard, (Heard{3, 5, -1}));

    // From here on an index without a row is refused: 99 and -1 leave row 2 selected and tell the
    // owner nothing.
    list.setMustBeSelected(true);
    list.setSelected(2);
    list.setSelected(99);
    list.setSelected(-1);
    EXPECT_EQ(list.getSelectedString(), "c");
    EXPECT_EQ(owner.heard, (Heard{3, 5, -1, 2}));
}

TEST_F(ListBoxTest, PressesAndArrowKeysSelectARow)
{
    toolkit.click(20, row / 2);
    EXPECT_EQ(list.getSelected(), 0);
    // Up stays on row 0, as there is none above it, so two steps down end on row 2.
    toolkit.key(host::Key::up);
    toolkit.key(host::Key::down);
    toolkit.key(host::Key::down);
    EXPECT_EQ(list.getSelected(), 2);
    toolkit.key(host::Key::up);
    EXPECT_EQ(list.getSelected(), 1);
}

TEST_F(ListBoxTest, APressOnTheScrollBarSelectsNoRow)
{
    list.setSelected(2);
    // The list is 200 wide and the bar lies at its right edge, so 195 is on the bar although the
    // height is that of row 0.
    toolkit.click(195, row / 2);
    EXPECT_EQ(list.getSelected(), 2);
}

// The level editor needs the arrow keys for something else while such a list is open.
TEST_F(ListBoxTest, ArrowKeysCanBeSwitchedOff)
{
    toolkit.click(20, row / 2);
    list.setSelectedScroll(false);
    toolkit.key(host::Key::down);
    EXPECT_EQ(list.getSelected(), 0);
}

TEST_F(ListBoxTest, APressBelowTheLastRowSelectsNone)
{
    list.setSelected(2);
    // The list is now twice as high as its ten rows, so a press at 15 rows is inside it but below
    // the last one.
    list.setPixHeight(row * 20);
    toolkit.step();
    toolkit.click(20, row * 15);
    EXPECT_EQ(list.getSelected(), -1);
    toolkit.key(host::Key::up);
    EXPECT_EQ(list.getSelected(), -1);
    toolkit.key(host::Key::down);
    EXPECT_EQ(list.getSelected(), 0) << "the arrow keys don't begin with the first row";
}

TEST_F(ListBoxTest, ASelectionScrollsIntoView)
{
    list.setSelected(7); // becomes the last of the four rows that fit whole
    // Rows 4 to 7 are whole and the upper half of row 8 fills the rest, so a press in the first
    // line has to find row 4.
    EXPECT_EQ(list.getContentY(), 4 * row);
    toolkit.click(20, row / 2);
    EXPECT_EQ(list.getSelected(), 4)
        << "a press selects another row than the one under the pointer";
    // Row 2 lies above the view and becomes its first row, while a row below the view becomes the
    // last whole one.
    list.setSelected(2);
    EXPECT_EQ(list.getContentY(), 2 * row);
}

TEST_F(ListBoxTest, ANewRowScrollsIntoViewWhenItIsSelectedAtOnce)
{
    list.addItem("k");
    list.setSelected(10); // before the list knows that it has grown
    toolkit.step();
    // Eleven rows end at 11 times the row height and 4.5 of them fit, so at least 6.5 have to be
    // scrolled away.
    EXPECT_GE(list.getContentY(), 11 * row - list.getPixHeight());
    toolkit.draw();
}

TEST_F(ListBoxTest, NoRowSticksOutOfTheList)
{
    list.setSelected(4);
    toolkit.step();
    list.setContentY(0); // half of the selected row would be in view
    // The area that changes when the list is hidden is the area it had drawn on, so its bottom is
    // the lowest pixel of any row.
    EXPECT_LE(toolkit.changedArea([&] { list.setVisible(false); }).bottom, list.getBottom());
}

TEST_F(ListBoxTest, AShorterListIsSeenFromItsStart)
{
    // This scrolls to the end. With a single row left, the old position would show nothing.
    list.setSelected(9);
    list.clear();
    list.addItem("a");
    toolkit.step();
    EXPECT_EQ(list.getContentY(), 0);
}

TEST_F(ListBoxTest, ASelectedRowThatIsSwappedStaysSelected)
{
    list.setSelected(4);
    // The selection belongs to the row and not to the index, so it moves along with e.
    list.swapItems(4, 8);
    EXPECT_EQ(list.getSelected(), 8);
    EXPECT_EQ(list.getSelectedString(), "e");
}

TEST_F(ListBoxTest, RemovingARowSelectsTheOneBeforeItUnlessTheSelectionIsFurtherUp)
{
    list.setSelected(8);
    // Row 9 lies below the selection and leaves it alone. Removing the selected row 8 moves the
    // selection up to 7.
    list.removeItem(9);
    EXPECT_EQ(list.getSelected(), 8);
    list.removeItem(8);
    EXPECT_EQ(list.getSelected(), 7);
}

TEST_F(ListBoxTest, AClearedListHasNoSelection)
{
    list.setSelected(4);
    list.clear();
    EXPECT_EQ(list.getSelected(), -1);
    EXPECT_EQ(list.getString(0), "");
}

TEST_F(ListBoxTest, RowsThatDoNotExistAreNeitherRemovedNorSwapped)
{
    list.setSelected(2);
    list.removeItem(99);
    list.removeItem(-1);
    list.swapItems(0, 99);
    EXPECT_EQ(list.getNumItems(), 10);
    // A swap with a missing row must not be carried out by half, so a is still the first.
    EXPECT_EQ(list.getItem("a"), 0);
    EXPECT_EQ(list.getSelected(), 2);
}

TEST_F(ListBoxTest, ARenamedRowStaysInItsPlace)
{
    list.changeItem("a", "z");
    EXPECT_EQ(list.getItem("z"), 0);
}

TEST_F(ListBoxTest, ASelectionThatMustStayIsAlwaysARow)
{
    list.setMustBeSelected(true);
    list.setSelected(9);
    // The row before row 0 would be -1, which isn't allowed here, so the new first row is taken:
    // b, and after the second removal c.
    list.removeItem(0);
    EXPECT_EQ(list.getSelected(), 0);
    list.removeItem(0);
    EXPECT_EQ(list.getSelectedString(), "c");
}

TEST(GraphicListBox, ArrowsScrollByALine)
{
    struct Grid : BGUI::GraphicListBox {
        using GraphicListBox::getContentY;
    };
    support::Toolkit toolkit;
    Grid grid;
    grid.setPixWidth(200);
    for (int i = 0; i < 5; ++i)
        grid.addItem({});
    toolkit.root().addWindow(&grid);
    toolkit.step(2);
    toolkit.click(195, 95); // the lower arrow
    // The step is the height of a line of text and not that of a picture.
    EXPECT_EQ(grid.getContentY(), grid.getFont()->getHeightPix());
}

TEST(GraphicListBox, WithoutColumnsItCanBeDrawnAllTheSame)
{
    support::Toolkit toolkit;
    BGUI::GraphicListBox grid;
    grid.setColumns(0); // counts as one, or its rows would be counted by a division by zero
    toolkit.root().addWindow(&grid);
    toolkit.step();
    toolkit.draw();
}

TEST(GraphicListBox, PressesAndArrowKeysSelectAPictureOfTheGrid)
{
    support::Toolkit toolkit;
    BGUI::GraphicListBox grid;
    toolkit.root().addWindow(&grid);
    grid.setColumns(3);
    grid.setItemSize(20, 20);
    for (int i = 0; i < 8; ++i)
        grid.addItem({});
    grid.setActive(true);
    grid.setSelected(0);
    toolkit.step();

    // 0 1 2
    // 3 4 5
    // 6 7
    using host::Key;
    // A walk in which each key starts from the selection before it. Right stops at 2 instead of
    // going on to 3, and down from 5 or right from 7 would lead to 8, which doesn't exist.
    const struct {
        Key key;
        int selected;
    } presses[] = {{Key::left, 0},  {Key::up, 0},   {Key::right, 1}, {Key::right, 2},
                   {Key::right, 2}, {Key::down, 5}, {Key::down, 5},  {Key::left, 4},
                   {Key::down, 7},  {Key::right, 7}};
    for (const auto& press : presses) {
        toolkit.key(press.key);
        EXPECT_EQ(grid.getSelected(), press.selected);
    }

    // Three columns of 20 make the grid 60 wide. At 50 the press is in the third column of the
    // first row, and at 70 it is to the right of all pictures.
    toolkit.click(50, 10);
    EXPECT_EQ(grid.getSelected(), 2);
    toolkit.click(70, 10);
    EXPECT_EQ(grid.getSelected(), -1) << "a press beside the pictures selects one";
}
