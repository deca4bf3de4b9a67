/*
 * Lays out and draws one wrapped text in a box. The setters of text, font and alignment only mark
 * the layout as out of date, and draw lets recalc renew it first. Width, height and spacing do not
 * mark it, so set them before the layout that should use them.
 */
#include "graphics/text/TextBlock.h"

#include "graphics/text/Font.h"

void TextBlock::setText(const std::string& newText)
{
    text = newText;
    needsLayout = true;
}

void TextBlock::setFont(BGUI::Font* newFont)
{
    font = newFont;
    needsLayout = true;
}

void TextBlock::setHAlign(int align)
{
    hAlign = align;
    needsLayout = true;
}

void TextBlock::setVAlign(int align)
{
    vAlign = align;
    needsLayout = true;
}

void TextBlock::setColor(float r, float g, float b, float a)
{
    red = r;
    green = g;
    blue = b;
    alpha = a;
}

int TextBlock::getFontHeight() const
{
    return font ? font->getHeightPix() + verticalSpacing : 0;
}

int TextBlock::textBlockHAlignToFontStyle(int align)
{
    switch (align) {
    case 1:
        return 2; // centred
    case 2:
        return 1; // right
    case 3:
        return 3; // justified
    default:
        return 0;
    }
}

void TextBlock::recalc()
{
    if (!needsLayout || !font)
        return;
    textHeight = font->getMultilineHeight(text, 0, width, 0, textBlockHAlignToFontStyle(hAlign), 0,
                                          getFontHeight());
    // In a box of height 100, a text of height 60 starts at 20 when centred and at 40 at the
    // bottom. A text taller than the box can get a negative offset.
    if (vAlign == 0)
        verticalOffset = 0;
    else if (vAlign == 1)
        verticalOffset = (height - textHeight) / 2;
    else if (vAlign == 2)
        verticalOffset = height - textHeight;
    needsLayout = false;
}

void TextBlock::draw(int x, int y)
{
    if (!font)
        return;
    recalc();
    // Set at each draw, because the font may be shared and still hold another user's colour.
    font->setColour(red, green, blue, alpha * opacity);
    font->drawMultiline(text, x, x + width, y + verticalOffset, textBlockHAlignToFontStyle(hAlign),
                        0, getFontHeight());
}
