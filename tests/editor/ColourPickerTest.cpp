/*
 * Opens the colour picker from an element's properties and compares three things: the picker's own
 * value, the element's colour and the pixels on the screen. The drags take their positions from
 * the shown picker window, so pickForStar or a hit on "Colour" has to come first. Changes reach
 * the picker by typing into "R" or by strokes with the pointer.
 */
#include "editor/EditorTest.h"
#include "editor/dialogs/ColourPickerWindow.h"
#include "world/elements/ElementDecoration.h"

namespace {

class ColourPickerTest : public EditorTest {
protected:
    // Paints a star of that colour, and picks another one for it.
    void pickForStar(const BGUI::Colour& present)
    {
        // Painting leaves the star selected. Its colour is set before the dialog opens, so that
        // the picker starts from it.
        paint("Decoration", 850, 300);
        selected<ElementDecoration>().setColour(present);
        openProperties();
        hit("Colour");
    }

    ColourPickerWindow& picker() { return shown<ColourPickerWindow>(); }

    void dragInSquare()
    {
        const int left = picker().getLeft(), top = picker().getTop();
        stroke(left + 150, top + 200, left + 200, top + 150);
    }
    // The bar is the first place from the right at which a drag changes the colour.
    void dragInHueBar()
    {
        const BGUI::Colour before = picker().getColour();
        const int top = picker().getTop();
        // If no drag has any effect, the loop ends at the left edge without a failure, so a test
        // that needs a new hue must check for it.
        for (int x = picker().getRight(); x > picker().getLeft() && picker().getColour() == before;
             x -= 10)
            stroke(x, top + 100, x, top + 188);
    }

    // Takes red from an element by its dialog, and checks that only the picker's "Ok" does so.
    template <class Kind>
    void checkAnswers(const char* mode)
    {
        paint(mode, 850, 300);
        const auto redAfter = [&](const char* answer) {
            openProperties();
            hit("Colour");
            fill("R", "0.25");
            hit(answer);
            hit("Ok"); // of the properties
            return selected<Kind>().getColour().r;
        };
        // Cancel has to come first, while red is still 1. The properties are accepted both times,
        // so only the picker's answer makes the difference.
        EXPECT_EQ(redAfter("Cancel"), 1) << mode << ": Cancel keeps the picked colour";
        EXPECT_EQ(redAfter("Ok"), 0.25f) << mode << ": Ok loses the picked colour";
    }
};

TEST_F(ColourPickerTest, OnlyItsOkKeepsTheColour)
{
    checkAnswers<ElementDecoration>("Decoration");
    checkAnswers<ElementEntity>("Entity");
}

TEST_F(ColourPickerTest, ADragPicksTheColourBelowThePointer)
{
    pickForStar({1, 0, 0, 1});
    dragInHueBar(); // the square now has another hue than red
    dragInSquare();
    // This is the point where dragInSquare lets go.
    const support::Pixel seen = colourAt(picker().getLeft() + 200, picker().getTop() + 150);
    const BGUI::Colour picked = picker().getColour();
    // No shade of pure red has more blue than red.
    EXPECT_GT(picked.b, picked.r) << "the bar changes nothing";
    EXPECT_NEAR(picked.r, seen[0] / 255.0, 0.02);
    EXPECT_NEAR(picked.g, seen[1] / 255.0, 0.02);
    EXPECT_NEAR(picked.b, seen[2] / 255.0, 0.02);
}

TEST_F(ColourPickerTest, ADragInTheSquareKeepsTheHue)
{
    const auto dragKeepsHue = [&] {
        const BGUI::Colour before = picker().getColour();
        dragInSquare();
        // Without this check, a drag that misses the square would pass as keeping the hue.
        EXPECT_NE(picker().getColour(), before) << "the drag picks nothing";
        return std::abs(picker().getColour().getHue() - before.getHue()) < 0.01;
    };
    pickForStar({0, 1, 0, 1});
    EXPECT_TRUE(dragKeepsHue()) << "the hue of the star is lost";
    // The next drag must start from the hue that results from the typed red, not from the star's
    // green.
    fill("R", "1");
    EXPECT_TRUE(dragKeepsHue()) << "a typed hue is lost";
}

TEST_F(ColourPickerTest, DragsKeepTheOpacity)
{
    pickForStar({1, 0, 0, 0.5});
    dragInSquare();
    dragInHueBar();
    EXPECT_EQ(picker().getColour().a, 0.5f);
}

TEST_F(ColourPickerTest, TheElementShowsTheColourWhileItIsPicked)
{
    pickForStar(BGUI::Colour());
    const auto before = colourAt(850, 300);
    // Neither dialog is answered, so the star has to change while both are open.
    fill("R", "0");
    EXPECT_NE(colourAt(850, 300), before);
}

}
