/*
 * Draws and measures text through one platform face, either an outline font or a bitmap font.
 * Loading fixes the scale factors from the display's size class. After that, a drawing call
 * converts screen positions to the face's coordinates, and drawWithFace draws under a world matrix
 * that undoes the resolution. Measurements go the opposite way, through widthFactor. For an
 * outline font both factors stay 1, so its positions and measures pass unscaled.
 */
#include "graphics/text/Font.h"

#include "core/Display.h"
#include "core/math/Numbers.h"
#include "core/text/StringTable.h"
#include "graphics/text/GlyphTable.h"
#include "platform/KWindow.h"
#include "platform/drawing/KMatrix.h"
#include "platform/text/KText.h"
#include "platform/text/KTrueText.h"

#include <vector>

namespace BGUI {

namespace {

// Scales the world matrix to cancel the font's resolution, for as long as this object lives.
class ResolutionUndone {
public:
    explicit ResolutionUndone(double resolution) : isNeeded(resolution != 1 && display.window)
    {
        if (!isNeeded)
            return;
        KMatrix matrix;
        matrix.scaling(1 / resolution, 1 / resolution, 1);
        display.window->setWorldMatrix(&matrix);
    }
    ~ResolutionUndone()
    {
        if (!isNeeded)
            return;
        // Puts back the identity, not the matrix that was set before, so a caller's own world
        // matrix does not outlast a scaled draw.
        const KMatrix identity;
        display.window->setWorldMatrix(&identity);
    }
    ResolutionUndone(const ResolutionUndone&) = delete;
    ResolutionUndone& operator=(const ResolutionUndone&) = delete;

private:
    // Decided once, so that the destructor resets the matrix exactly when the constructor has set
    // one.
    bool isNeeded;
};

// All outline fonts share one map of characters: those of every text in the game.
void mapAllCharacters()
{
    // The pointers lead into these strings, so the vector must stay alive and unchanged until the
    // call below returns.
    const std::vector<std::string> texts = StringTable::instance().getAllStrings();
    std::vector<const char*> pointers;
    pointers.reserve(texts.size());
    for (const std::string& text : texts)
        pointers.push_back(text.c_str());
    KTrueText::initializeAsUnicode(pointers.size(), pointers.data(), KTextFace::encodingUtf8);
}

double displayResolution()
{
    return display.isHalfSize ? 0.5 : display.isDoubleSize ? 2 : 1;
}

}

// Defined here, where KText and KTrueText are complete types. The header only declares them, and
// the unique_ptr members need the full types to delete their objects.
Font::Font() = default;
Font::~Font() = default;

// Expects a font that has loaded nothing yet: positionFactor and widthFactor are left at their
// initial 1, and a bitmap face would stay in place.
void Font::loadTrueTypeFont(const std::string& file, double newKerning)
{
    resolution = displayResolution();
    fontName = file;
    setKerning(newKerning);

    mapAllCharacters();
    outline = std::make_unique<KTrueText>(file);
    outline->setHalfResolution(resolution < 1);
    outline->setDoubleResolution(resolution > 1);
}

void Font::loadBitmapFont(const std::string& picture, double newKerning)
{
    resolution = displayResolution();
    // At resolution 2, a screen x of 100 becomes 200 in the face, and the world matrix halves it
    // to 100 again. A width of 90 in the face is reported as 45.
    positionFactor = resolution;
    widthFactor = 1 / resolution;
    fontName = picture;
    setKerning(newKerning);

    const std::vector<KFont> glyphs = readGlyphTable(picture);
    // The first glyph's offset serves the whole font. front() is valid even if no glyph could be
    // read, because the table still holds its terminating record.
    shift = static_cast<int>(glyphs.front().xOffset);
    bitmap = std::make_unique<KText>(picture, glyphs.data());
}

KTextFace* Font::face() const
{
    if (outline)
        return outline.get();
    return bitmap.get();
}

void Font::setColour(double r, double g, double b, double a)
{
    if (KTextFace* f = face())
        f->setColor(r, g, b, a);
}

void Font::setKerning(double pixels)
{
    kerning = roundToInt(pixels);
}

void Font::setHeightPix(int pixels)
{
    if (outline)
        outline->setHeightPix(pixels);
    else
        bitmapHeight = pixels;
}

void Font::setHeightPt(int points)
{
    if (outline)
        outline->setHeightPt(points);
}

void Font::addToYOffset(int character, int pixels)
{
    if (outline)
        outline->addToYOffset(character, pixels);
}

void Font::setUseOffsetY(bool use)
{
    if (bitmap)
        bitmap->setUseYOffset(use);
}

void Font::setClipping(bool on, int left, int top, int right, int bottom)
{
    if (on)
        clip = {left, top, right, bottom};
    else
        clip.reset();
}

int Font::getHeightPix() const
{
    if (outline)
        return static_cast<int>(outline->getHeightPix());
    // A bitmap font reports the height given to setHeightPix, which is 0 until that is called.
    return bitmap ? bitmapHeight : 1;
}

int Font::getStringWidth(const std::string& text) const
{
    // The kerning goes to the face unscaled, so for a bitmap font it counts in pixels of the
    // picture. The result is cut to whole pixels: 101 at a factor of 0.5 gives 50.
    KTextFace* f = face();
    return f ? static_cast<int>(f->getStringWidth(text.c_str(), kerning) * widthFactor) : 1;
}

int Font::toFace(int position) const
{
    return static_cast<int>(position * positionFactor);
}

int Font::toFaceX(int x) const
{
    return toFace(x) + shift;
}

bool Font::isClippedAway(const std::string& text, int x, int y) const
{
    // Works in screen pixels. With top 100, bottom 200 and a height of 20, a text at y 185 would
    // end at 205 and is skipped whole. Sideways, a text is skipped only when no part of it reaches
    // the rectangle.
    return clip && (y < clip->top || y + getHeightPix() > clip->bottom || x >= clip->right ||
                    x + getStringWidth(text) <= clip->left);
}

template <class Draw>
void Font::drawWithFace(Draw draw)
{
    if (KTextFace* f = face()) {
        // Must be a named object: a temporary would be destroyed at the end of this line, and the
        // matrix would be reset before the draw.
        const ResolutionUndone undone(resolution);
        draw(*f);
    }
}

void Font::drawStringFromLeft(const std::string& text, int x, int y)
{
    if (isClippedAway(text, x, y))
        return;
    drawWithFace(
        [&](KTextFace& f) { f.drawStringFromLeft(text.c_str(), toFaceX(x), toFace(y), kerning); });
}

void Font::drawStringFromRight(const std::string& text, int x, int y)
{
    drawWithFace(
        [&](KTextFace& f) { f.drawStringFromRight(text.c_str(), toFaceX(x), toFace(y), kerning); });
}

void Font::drawStringFromRightF(const std::string& text, double x, double y)
{
    drawWithFace([&](KTextFace& f) {
        // Scales without toFace, which would cut off the fraction.
        f.drawStringFromRightF(text.c_str(), x * positionFactor + shift, y * positionFactor,
                               kerning);
    });
}

void Font::drawStringCentered(const std::string& text, int x1, int x2, int y)
{
    drawWithFace([&](KTextFace& f) {
        f.drawStringCentered(text.c_str(), toFaceX(x1), toFaceX(x2), toFace(y), kerning);
    });
}

void Font::drawStringCenteredF(const std::string& text, double x1, double x2, double y)
{
    drawWithFace([&](KTextFace& f) {
        f.drawStringCenteredF(text.c_str(), x1 * positionFactor + shift,
                              x2 * positionFactor + shift, y * positionFactor, kerning);
    });
}

// The column of a wrapped text, in the face's coordinates.
struct Font::Column {
    long x1, x2, y, style;
    float kerning, pitch;
};

Font::Column Font::toFace(int x1, int x2, int y, int style, double lineKerning,
                          double linePitch) const
{
    // Only a bitmap font's positive pitch is scaled: 30 becomes 60 at resolution 2. A negative one
    // is a marker for the font's height and goes through as it is.
    const double pitch = bitmap && linePitch > 0 ? linePitch * resolution : linePitch;
    return {toFaceX(x1),
            toFaceX(x2),
            toFace(y),
            dStyleToTslStyle(style),
            static_cast<float>(lineKerning * resolution),
            static_cast<float>(pitch)};
}

void Font::drawMultiline(const std::string& text, int x1, int x2, int y, int style,
                         double lineKerning, double linePitch)
{
    const Column c = toFace(x1, x2, y, style, lineKerning, linePitch);
    drawWithFace([&](KTextFace& f) {
        f.drawMultiline(text.c_str(), c.x1, c.x2, c.y, c.style, c.kerning, c.pitch);
    });
}

int Font::getMultilineHeight(const std::string& text, int x1, int x2, int y, int style,
                             double lineKerning, double linePitch) const
{
    KTextFace* f = face();
    if (!f)
        return 0;
    const Column c = toFace(x1, x2, y, style, lineKerning, linePitch);
    // Uses the same column conversion as drawMultiline, so that the measure fits the drawn text.
    // widthFactor brings heights back to the screen as well as widths.
    return static_cast<int>(widthFactor * f->getMultilineHeight(text.c_str(), c.x1, c.x2, c.y,
                                                                c.style, c.kerning, c.pitch));
}

int Font::getMultilineWidth(const std::string& text, int x1, int x2, int y, int style,
                            double lineKerning, double linePitch) const
{
    KTextFace* f = face();
    if (!f)
        return 0;
    const Column c = toFace(x1, x2, y, style, lineKerning, linePitch);
    return static_cast<int>(widthFactor * f->getMultilineWidth(text.c_str(), c.x1, c.x2, c.y,
                                                               c.style, c.kerning, c.pitch));
}

}
