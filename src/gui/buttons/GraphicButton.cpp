/*
 * Draws a picture button from a table with one picture and one tint per state. The setters fill
 * the table, and draw looks up the current state in it each time, so a change shows at the next
 * draw. Without a given size, the button takes its size from the current picture, both when the
 * pictures are set and in each updateSelf.
 */
#include "gui/buttons/GraphicButton.h"

#include "core/text/Languages.h"
#include "graphics/text/Font.h"
#include "gui/widgets/WidgetDrawing.h"

namespace BGUI {

void GraphicButton::setGraphic(const std::string& up, const std::string& down,
                               const std::string& over, const std::string& disabled)
{
    looks[stateUp].image = CellImage(up);
    looks[stateDown].image = CellImage(down);
    looks[stateOver].image = CellImage(over);
    looks[stateDisabled].image = CellImage(disabled);
    // Sizes the button at once, so that its owner needn't wait for the first update to lay it out.
    takeNaturalSize();
}

void GraphicButton::setGraphic(ImageMap* map, int up, int down, int over, int disabled)
{
    looks[stateUp].image = CellImage(map, up);
    looks[stateDown].image = CellImage(map, down);
    looks[stateOver].image = CellImage(map, over);
    looks[stateDisabled].image = CellImage(map, disabled);
    takeNaturalSize();
}

void GraphicButton::setShiftOnDown(int x, int y)
{
    shiftOnDownX = x;
    shiftOnDownY = y;
}

void GraphicButton::setUpColor(double r, double g, double b, double a)
{
    looks[stateUp].tint = Colour(r, g, b, a);
}

void GraphicButton::setDownColor(double r, double g, double b, double a)
{
    looks[stateDown].tint = Colour(r, g, b, a);
}

void GraphicButton::setOverColor(double r, double g, double b, double a)
{
    looks[stateOver].tint = Colour(r, g, b, a);
}

void GraphicButton::setDisabledColor(double r, double g, double b, double a)
{
    looks[stateDisabled].tint = Colour(r, g, b, a);
}

void GraphicButton::setColorAll(double r, double g, double b, double a)
{
    // Overwrites the tints of all four states, so a tint for a single state has to be set after
    // this.
    for (Look& look : looks)
        look.tint = Colour(r, g, b, a);
}

ImageMap* GraphicButton::getCurrentCell() const
{
    const Look& look = looks.of(*this);
    return look.image.select(look.tint);
}

void GraphicButton::updateSelf()
{
    Button::updateSelf();
    takeNaturalSize();
}

void GraphicButton::takeNaturalSize()
{
    // The test looks at the up picture, but the size comes from the picture of the current state.
    // Pictures of different sizes therefore make the button change size with its state.
    if (!naturalSize || !looks[stateUp].image.getImageMap())
        return;
    const CellImage& image = looks.of(*this).image;
    horizontal.setPixSize(image.getWidth());
    vertical.setPixSize(image.getHeight());
}

void GraphicButton::draw()
{
    const Look& look = looks.of(*this);
    const Colour tint = faded(look.tint, getOpacity());
    ClipRect area = screenRect(*this);
    // Only the picture moves. The window's own rectangle and the translation stay where they are.
    if (getState() == stateDown)
        area = moved(area, shiftOnDownX, shiftOnDownY);

    if (naturalSize)
        look.image.draw(area.left, area.top, tint);
    else
        look.image.drawStretched(area, tint);

    if (!translation.empty() && Languages::instance().showGraphicButtonTranslation())
        drawTranslation();
    Button::draw();
}

// The text's bottom is three quarters of the way down the button.
void GraphicButton::drawTranslation()
{
    Font& font = *getFont();
    const int width = font.getStringWidth(translation);
    const int height = font.getHeightPix();
    const int x = (getLeft() + getRight()) / 2 - width / 2;
    // With top 100, bottom 180 and a text height of 20, the middle is 140, the text's bottom is
    // 160 and y is 140.
    const int y = (getBottom() + (getTop() + getBottom()) / 2) / 2 - height;

    // The dark backing reaches one pixel past the text on each side, and has to be drawn before
    // it.
    fillRect({x - 1, y - 1, x + width + 1, y + height + 1}, grey(0, getOpacity() * 0.5));
    setColour(font, grey(1, getOpacity()));
    font.drawStringCentered(translation, x, x + width, y);
}

}
