/*
 * Draws the text button in layers: the body for the current state, then the icon, then the
 * caption. The constructor picks font, body pictures and height by the button's type, and the
 * setters can replace the body or the tint of a single state afterwards. The type also decides
 * whether the caption gets a shadow and whether the contents shift on a press.
 */
#include "gui/buttons/TextButton.h"

#include "graphics/text/Font.h"
#include "gui/Palette.h"
#include "gui/widgets/WidgetDrawing.h"

namespace BGUI {

namespace {

constexpr int normalHeight = 84;
constexpr int smallHeight = 36;
constexpr int iconGap = 5;   // pixels between the icon and the caption
constexpr int wrapStyle = 2; // centred lines
constexpr double wrapKerning = 1;

BarImage bodyOf(const std::string& left, const std::string& fill, const std::string& right)
{
    return {CellImage(left), CellImage(fill), CellImage(right)};
}

}

// The type has to be normal or small, as no other value gets a font, a body or a height here.
TextButton::TextButton(int buttonType) : buttonType(buttonType)
{
    if (buttonType == normal) {
        setFont(FontSlot::button);
        // A normal button has the same body in each state, so only the darker tint below marks it
        // as pressed.
        for (Look& look : looks)
            look.body = bodyOf("gui_button_left", "gui_button_fill", "gui_button_right");
        setDownColor(0.8, 0.8, 0.8, 1);
    } else if (buttonType == small) {
        setFont(FontSlot::smallButton);
        // Fills all four states first, so that disabled keeps the up body once over and down are
        // replaced.
        for (Look& look : looks)
            look.body = bodyOf("gui_small_button_up_left", "gui_small_button_up_fill",
                               "gui_small_button_up_right");
        setOverGraphics("gui_small_button_over_left", "gui_small_button_over_fill",
                        "gui_small_button_over_right");
        setDownGraphics("gui_small_button_down_left", "gui_small_button_down_fill",
                        "gui_small_button_down_right");
    }
    setDisabledColor(1, 1, 1, 0.7);
    // The argument is ignored; the call applies the fixed height of the type.
    setPixHeight(0);
}

void TextButton::setPixHeight(int)
{
    if (buttonType == normal)
        Button::setPixHeight(normalHeight);
    else if (buttonType == small)
        Button::setPixHeight(smallHeight);
}

void TextButton::setUpGraphics(const std::string& left, const std::string& fill,
                               const std::string& right)
{
    looks[stateUp].body = bodyOf(left, fill, right);
}

void TextButton::setDownGraphics(const std::string& left, const std::string& fill,
                                 const std::string& right)
{
    looks[stateDown].body = bodyOf(left, fill, right);
}

void TextButton::setOverGraphics(const std::string& left, const std::string& fill,
                                 const std::string& right)
{
    looks[stateOver].body = bodyOf(left, fill, right);
}

void TextButton::setDisabledGraphics(const std::string& left, const std::string& fill,
                                     const std::string& right)
{
    looks[stateDisabled].body = bodyOf(left, fill, right);
}

void TextButton::setUpColor(double r, double g, double b, double a)
{
    looks[stateUp].tint = Colour(r, g, b, a);
}

void TextButton::setDownColor(double r, double g, double b, double a)
{
    looks[stateDown].tint = Colour(r, g, b, a);
}

void TextButton::setOverColor(double r, double g, double b, double a)
{
    looks[stateOver].tint = Colour(r, g, b, a);
}

void TextButton::setDisabledColor(double r, double g, double b, double a)
{
    looks[stateDisabled].tint = Colour(r, g, b, a);
}

void TextButton::draw()
{
    const Look& look = looks.of(*this);
    look.body.draw(getLeft(), getRight(), getTop(), faded(look.tint, getOpacity()));
    drawIconAndCaption();
    Button::draw();
}

// The icon and the caption are centred side by side. On a small button they shift when it is
// pressed.
void TextButton::drawIconAndCaption()
{
    const Font& font = *getFont();
    const int shiftX = buttonType == small && getState() == stateDown ? 1 : 0;
    // A small button has shifts of 0 and 1 at rest and of 1 and 2 when pressed; a normal one has
    // none.
    const int shiftY = buttonType == small ? shiftX + 1 : 0;

    const int iconSpace = icon.isMissing() ? 0 : icon.getWidth() + iconGap;
    // In a width of 200, a caption of 105 and an icon of 30 with its gap of 5 leave 60, so the
    // icon starts at 30 and the caption at 65.
    const int margin = (getPixWidth() - font.getStringWidth(text) - iconSpace) / 2;
    int x = getLeft() + margin + shiftX;
    if (iconSpace > 0) {
        // On a press the icon moves two pixels right and two down. The caption beside it also
        // moves two right, but only one down; without an icon it moves one each way.
        icon.draw(x + shiftX, getTop() + 2 * shiftY + (getPixHeight() - icon.getHeight()) / 2,
                  grey(1, getOpacity()));
        x += iconSpace + shiftX;
    }
    const int y = getTop() + (getPixHeight() - font.getHeightPix()) / 2 - 1 + shiftY;

    // The shadow goes first, one pixel up and to the left, so that the caption covers it.
    if (buttonType == small)
        drawCaption(x, y, -1,
                    Colour(Palette::buttonTextShadowColourR, Palette::buttonTextShadowColourG,
                           Palette::buttonTextShadowColourB, Palette::buttonTextShadowColourA));
    drawCaption(x, y, 0,
                Colour(Palette::buttonTextColourR, Palette::buttonTextColourG,
                       Palette::buttonTextColourB, Palette::buttonTextColourA));
}

// A wrapped caption is always centred on the button.
void TextButton::drawCaption(int x, int y, int shift, const Colour& colour)
{
    Font& font = *getFont();
    // Only the down tint reaches the caption. A disabled caption is dimmed by halving its opacity
    // instead.
    const Colour tint = getState() == stateDown ? looks[stateDown].tint : Colour();
    setColour(font, faded(colour * tint, isEnabled() ? getOpacity() : getOpacity() * 0.5));

    if (!drawUsingMultiline) {
        font.drawStringFromLeft(text, x + shift, y + shift);
        return;
    }
    // The height has to be measured with the same edges, style and kerning as the drawing below,
    // or the lines would be off centre. With top 100, bottom 184 and a height of 40, they start at
    // 122. Here x and y go unused, so the shift on a press doesn't move a wrapped caption.
    const int height =
        font.getMultilineHeight(text, getLeft(), getRight(), getTop(), wrapStyle, wrapKerning, -1);
    font.drawMultiline(text, getLeft() + shift, getRight() + shift,
                       (getTop() + getBottom()) / 2 - height / 2 + shift, wrapStyle, wrapKerning,
                       -1);
}

}
