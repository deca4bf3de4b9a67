/*
 * Works in the dialog that lists a multi-level's sub-levels, and checks the editor behind it after
 * each step. The dialog changes the open multi-level directly: choosing, moving, adding and
 * removing take effect before Ok is hit. Tests that need fresh fields close it and open it again
 * from the menu.
 */
#include "editor/EditorTest.h"

namespace {

// The dialog that lists the sub-levels of a MultiLevel, opened on two of them.
class LevelsDialogTest : public EditorTest {
protected:
    LevelsDialogTest()
    {
        openPond(2);
        menu("MultiLevels", "levels");
    }

    // Returns the input that shows this.
    BGUI::TextInput& inputWith(const std::string& text)
    {
        // Finds a field by its current text, so the text must be unique in the dialog: the first
        // match is returned.
        for (auto* input : support::widgetsIn<BGUI::TextInput>(shown("multilevellevels")))
            if (input->getText() == text)
                return *input;
        throw std::runtime_error("no field shows " + text);
    }
};

TEST_F(LevelsDialogTest, ANameChoosesTheSubLevelToEdit)
{
    hit("pond_1");
    EXPECT_EQ(editor().getLevel()->getFilename(), "pond_1");
}

TEST_F(LevelsDialogTest, UpAndDownMoveASubLevelWhichStaysTheEditedOne)
{
    hit("pond_1");
    hit("Up");
    // The edited level moves from index 1 to 0, and the current index must move with it, or the
    // editor would switch to pond_0.
    EXPECT_EQ(editor().getCurrentLevelIndex(), 0);
    EXPECT_EQ(editor().getLevel()->getFilename(), "pond_1");
    EXPECT_TRUE(editor().needClosingSaveWindow());
    hit("Down");
    EXPECT_EQ(editor().getCurrentLevelIndex(), 1);
}

// A field shows a rounded value, which would replace the exact one.
TEST_F(LevelsDialogTest, OnlyAChangedFieldIsWritten)
{
    hit("Ok");
    Level& level = *editor().getMultiLevel()->getLevel(0);
    // Neither value survives rounding: 41.5 is shown as 42. Changing that field to 37 must leave
    // the 2.5 beside it and the 0.0333 as they are, though their fields show less exact numbers.
    level.setMeterPerPix(0.0333);
    level.setPosOnNextMulti({41.5, 2.5});
    menu("MultiLevels", "levels");
    EXPECT_FALSE(editor().needClosingSaveWindow()) << "opening the dialog counts as a change";
    fill(inputWith("42"), "37");
    EXPECT_EQ(level.getPosOnNextMulti(), BGUI::Vector2d(37, 2.5));
    EXPECT_DOUBLE_EQ(level.getMeterPerPix(), 0.0333);
    EXPECT_TRUE(editor().needClosingSaveWindow());
}

TEST_F(LevelsDialogTest, TheFirstSubLevelIsOpenedAsItIsAdded)
{
    hit("Ok");
    menu("File", "New MultiLevel");
    menu("MultiLevels", "levels");
    addSubLevel("pond_1");
    EXPECT_TRUE(editor().getLevel());
}

TEST_F(LevelsDialogTest, OnlyLevelsThatExistAreAdded)
{
    addSubLevel("");
    addSubLevel("nowhere");
    EXPECT_NE(message(), "") << "nothing says that there is no such level";
    hit("Ok");
    EXPECT_EQ(editor().getMultiLevel()->getNumLevels(), 2);
}

TEST_F(LevelsDialogTest, ItSaysWhetherARemovalLosesEdits)
{
    // Reads the question before answering it, because the answer closes the window.
    const auto remove = [&] {
        hit("Remove");
        const std::string question = message();
        hit(BGUI::localText("yes"));
        return question;
    };
    hit("pond_1");
    addFish({});
    const std::string withEdits = remove();
    EXPECT_EQ(editor().getLevel()->getFilename(), "pond_0") << "it has removed another one";
    const std::string withoutEdits = remove();
    // The lengths are compared, not the words, so the test holds in any language. The names pond_1
    // and pond_0 are equally long and don't affect the result.
    EXPECT_GT(withEdits.size(), withoutEdits.size())
        << "no sentence about the loss in: " << withEdits;
    EXPECT_FALSE(editor().getLevel()) << "a removed sub-level is still open";
}

TEST_F(LevelsDialogTest, ItStaysOnTheScreenAsItGrows)
{
    // Adds the same level again and again, which is allowed, as a level may have several places.
    const auto growTo = [&](int count) {
        while (editor().getMultiLevel()->getNumLevels() < count)
            addSubLevel("pond_0");
    };
    growTo(17);
    inspect("multilevellevels");
    growTo(40);
    // This hit needs the Ok button to be within reach even with 40 rows.
    hit("multilevellevels", "Ok");
    EXPECT_FALSE(findShown("multilevellevels"));
}

}
