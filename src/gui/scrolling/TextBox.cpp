/*
 * Wraps one text to the window and draws it aligned, with an optional shadow, scrolling it when it
 * is too tall. Each update measures the wrapped height and then lays out the bar from it. draw
 * wraps to the view width which that layout left, so measuring and drawing have to agree in width,
 * style, kerning and line height, or the scroll range would not match the text.
 */
#include "gui/scrolling/TextBox.h"

#include "graphics/text/Font.h"
#include "gui/ScreenClip.h"

#include <optional>

namespace BGUI {

TextBox::TextBox(int textAlign, int vertAlign) : textAlign(textAlign), vertAlign(vertAlign) {}

void TextBox::setTextAlign(int newTextAlign, int newVertAlign)
{
    textAlign = newTextAlign;
    vertAlign = newVertAlign;
}

void TextBox::setTextShadow(bool on, int offsetX, int offsetY, float r, float g, float b, float a)
{
    hasShadow = on;
    shadowOffsetX = offsetX;
    shadowOffsetY = offsetY;
    shadowColour = Colour(r, g, b, a);
}

int TextBox::getFontHeight() const
{
    return getFont()->getHeightPix() + verticalSpacing;
}

int TextBox::getTextStyle() const
{
    if (textAlign == alignCentre)
        return 2;
    return textAlign == alignRight ? 1 : 0;
}

int TextBox::measureHeight(int width) const
{
    return getFont()->getMultilineHeight(text, getLeft(), getLeft() + width, getTop(),
                                         getTextStyle(), kerning, getFontHeight());
}

// If the text needs a scroll bar, it is wrapped narrower to leave space for it.
void TextBox::calcContentHeight()
{
    int height = measureHeight(getPixWidth());
    if (height > getPixHeight())
        height = measureHeight(getPixWidth() - getVertBarWidth());
    setContentHeight(height);
}

void TextBox::updateSelf()
{
    Window::updateSelf();
    arrowStep = getFont()->getHeightPix();
    calcContentHeight();
    updateScrollable();
}

void TextBox::draw()
{
    Scrollable::draw();

    // Declared out here so that the clip lasts for both the shadow and the text.
    std::optional<ScreenClip> clip;
    int offsetY = 0;
    if (getContentHeight() > getPixHeight()) {
        clip.emplace(screenRect(*this));
        offsetY = -getContentY();
    } else if (vertAlign == alignCentre) {
        // A text of 60 in a window of 100 starts 20 down; with other alignments it stays at the
        // top.
        offsetY = (getPixHeight() - getContentHeight()) / 2;
    }

    // The shadow goes first, so that the text covers it.
    if (hasShadow)
        drawText(shadowOffsetX, offsetY + shadowOffsetY, shadowColour);
    drawText(0, offsetY, colour);
}

void TextBox::drawText(int offsetX, int offsetY, const Colour& drawnIn)
{
    Font& font = *getFont();
    setColour(font, faded(drawnIn, getOpacity()));
    const int left = getLeft() + offsetX;
    font.drawMultiline(text, left, left + getViewWidth(), getTop() + offsetY, getTextStyle(),
                       kerning, getFontHeight());
}

}
