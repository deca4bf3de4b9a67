#include "editor/EditorTest.h"
#include "editor/dialogs/ColourPickerWindow.h"
#include "world/elements/ElementDecoration.h"

namespace {

class ColourPickerTest : public EditorTest {
protected:
    // Paints a star of that colour, and picks another one for it.
    void pickForStar(const BGUI::Colour& present)
    {
        paint("Decoration", 850, 300);
        selected<ElementDecoration>().setColour(present);
        openProperties();
        hit("Colour");
    }

    ColourPickerWindow& picker() { return shown<ColourPickerWindow>(); }

    // Drags to this place in the picker, from a little above or below.
    void dragTo(int x, int y)
    {
        x += picker().getLeft();
        y += picker().getTop();
        stroke(x, y < 200 ? y + 50 : y - 50, x, y);
    }
    void dragInSquare() { dragTo(200, 150); }
    void dragInHueBar() { dragTo(290, 188); }

    // Checks that the present dialog's "Colour" sets the colour of such an element if "Ok" confirms it.
    template <class Kind>
    void checkAnswers(const char* mode)
    {
        paint(mode, 850, 300);
        const BGUI::Colour before = selected<Kind>().getColour();
        for (const char* answer : {"Cancel", "Ok"}) {
            openProperties();
            hit("Colour");
            fill("R", "0.25");
            hit(answer);
            hit("Ok"); // of the properties
            if (answer == std::string("Cancel"))
                EXPECT_EQ(selected<Kind>().getColour(), before) << mode << ": Cancel sets it";
        }
        EXPECT_EQ(selected<Kind>().getColour().r, 0.25f) << mode << ": Ok doesn't set it";
    }
};

TEST_F(ColourPickerTest, OnlyItsOkKeepsTheColour)
{
    checkAnswers<ElementDecoration>("Decoration");
    checkAnswers<ElementEntity>("Entity");
}

TEST_F(ColourPickerTest, ADragPicksTheColourBelowThePointer)
{
    pickForStar(BGUI::Colour());
    dragInHueBar(); // the square now has another hue than red
    dragInSquare();
    const support::Pixel seen = colourAt(picker().getLeft() + 200, picker().getTop() + 150);
    const BGUI::Colour picked = picker().getColour();
    EXPECT_GT(picked.b, picked.r) << "the bar changes nothing";
    EXPECT_NEAR(picked.r, seen[0] / 255.0, 0.02);
    EXPECT_NEAR(picked.g, seen[1] / 255.0, 0.02);
    EXPECT_NEAR(picked.b, seen[2] / 255.0, 0.02);
}

TEST_F(ColourPickerTest, ADragInTheSquareKeepsTheHueAndTheOpacity)
{
    pickForStar({0, 1, 0, 0.5});
    dragInSquare();
    const BGUI::Colour picked = picker().getColour();
    EXPECT_NE(picked, BGUI::Colour(0, 1, 0, 0.5)) << "the drag picks nothing";
    EXPECT_NEAR(picked.getHue(), BGUI::Colour(0, 1, 0, 1).getHue(), 0.01) << "another hue";
    EXPECT_EQ(picked.a, 0.5f) << "another opacity";
}

TEST_F(ColourPickerTest, TheElementShowsTheColourWhileItIsPicked)
{
    pickForStar(BGUI::Colour());
    const auto before = colourAt(850, 300);
    fill("R", "0");
    EXPECT_NE(colourAt(850, 300), before);
}

}
