/*
 * Measures and draws a line of text, with an optional shadow and its own kerning. The font object
 * keeps its kerning between calls, so both measuring and drawing set the label's value for a short
 * scope and then put the old one back. The text's alpha is kept as the window's opacity, which
 * also fades the shadow.
 */
#include "gui/widgets/Label.h"

#include "graphics/text/Font.h"
#include "gui/Palette.h"

namespace BGUI {

// Gives the font the label's custom kerning, if any, for as long as this object lives.
class Label::OwnKerning {
public:
    explicit OwnKerning(const Label& label)
        : font(*label.getFont()),
          kerningBefore(font.getKerning())
    {
        // The old kerning is already saved in the initialiser list, so the destructor can restore
        // it in either case.
        if (label.customKerning)
            font.setKerning(label.kerning);
    }
    ~OwnKerning() { font.setKerning(kerningBefore); }

    OwnKerning(const OwnKerning&) = delete;
    OwnKerning& operator=(const OwnKerning&) = delete;

private:
    Font& font;
    const double kerningBefore;
};

Label::Label()
    : shadowColour(Palette::textShadowColourR, Palette::textShadowColourG,
                   Palette::textShadowColourB, Palette::textShadowColourA)
{
    setOpacitySelf(colour.a);
}

int Label::getTextWidth() const
{
    // Uses whatever kerning the font has at the moment, which is why updateSelf calls this inside
    // an OwnKerning scope.
    return getFont()->getStringWidth(text);
}

void Label::setColour(double r, double g, double b, double a)
{
    // The alpha stored here is a plain 1, since draw takes the text's alpha from getOpacity.
    colour = Colour(r, g, b, 1);
    setOpacitySelf(a);
}

void Label::setShadow(bool on, int offsetX, int offsetY)
{
    hasShadow = on;
    shadowOffsetX = offsetX;
    shadowOffsetY = offsetY;
}

void Label::setShadowColour(double r, double g, double b, double a)
{
    shadowColour = Colour(r, g, b, a);
}

void Label::setCustomKerning(bool on, float pixels)
{
    customKerning = on;
    kerning = pixels;
}

// Sets the size before the base update, which needs it for the alignment.
void Label::updateSelf()
{
    {
        const OwnKerning ownKerning(*this);
        setPixSize(getTextWidth(), getFont()->getHeightPix());
    }
    Window::updateSelf();
}

void Label::draw()
{
    {
        const OwnKerning ownKerning(*this);
        Font& font = *getFont();
        // The shadow goes first so that the text covers it.
        if (hasShadow) {
            BGUI::setColour(font, faded(shadowColour, getOpacity()));
            font.drawStringFromLeft(text, getLeft() + shadowOffsetX, getTop() + shadowOffsetY);
        }
        font.setColour(colour.r, colour.g, colour.b, getOpacity());
        font.drawStringFromLeft(text, getLeft(), getTop());
    }
    // Outside the scope above, so children that share the font are drawn with its usual kerning.
    Window::draw();
}

}
