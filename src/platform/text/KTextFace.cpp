/*
 * Measures and draws single lines of text from a table that maps character codes to rectangles in
 * pictures. Strings are measured, drawn from the left and searched for positions with a Walk,
 * which has the face load its glyphs and then tracks pen and character index; drawFromRight
 * decodes backwards without one. Glyph sizes and kerning are in picture pixels, and pixelScale
 * converts to and from the caller's pixels. Drawing ends in drawGlyph, and clipped drawing hands
 * it a trimmed copy of the glyph.
 */
#include "platform/text/KTextFace.h"

#include "platform/drawing/KGraphic.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>

namespace {

constexpr int pageBits = 11;
// One page covers 2048 codes, and a page without glyphs stays an empty vector. Code 0x4e2d is
// entry 1581 of page 9.
constexpr unsigned long pageSize = 1 << pageBits;

}

// Halves go up on both sides of zero: 2.5 gives 3 and -2.5 gives -2, where std::round would give
// -3.
float KTextFace::roundHalfUp(float value)
{
    return std::floor(value + 0.5f);
}

// Goes through a text from the left and stops at each character that has a glyph.
class KTextFace::Walk {
public:
    Walk(KTextFace& face, const char* text, long encoding, float pen, float kerning,
         float scale = 1)
        : pen(pen),
          spaceAdjustment(face.spaceAdjustment),
          face(face),
          text(text),
          encoding(encoding == encodingFace ? face.getTextEncoding() : encoding),
          kerning(kerning),
          scale(scale)
    {
        face.prepare();
    }

    // Moves the pen past the current glyph, then decodes until a character has one. Characters
    // without a glyph count in the index but don't move the pen. When it returns false, the pen is
    // already past the last stop.
    bool next()
    {
        if (glyph) {
            const float gap = glyph->kerning + kerning + (code == ' ' ? spaceAdjustment : 0);
            pen += (glyph->advance + gap) * scale;
        }
        glyph = nullptr;
        // Decoding moves the position beyond the terminating zero, so hasEnded has to keep later
        // calls from reading on.
        while (!glyph && !hasEnded && index + 1 < limit) {
            code = decodeChar(encoding, text, position, true);
            ++index;
            hasEnded = code == 0;
            if (!hasEnded)
                glyph = face.findGlyph(code);
            else if (stopsAtEnd)
                glyph = face.findGlyph(' ');
        }
        if (glyph && index > 0)
            pen += glyph->penShift * scale;
        return glyph;
    }

    const Glyph* glyph = nullptr;
    unsigned long code = 0; // 0 at the end
    long index = -1;        // of the character; after the last one, their count
    float pen;              // where the glyph stands, and after the last one the end of the text

    // Set before the first step.
    float spaceAdjustment;
    long limit = std::numeric_limits<long>::max(); // this many characters
    bool stopsAtEnd = false; // once more after the last character, with the blank's glyph

private:
    KTextFace& face;
    const char* text;
    long encoding;
    long position = 0;
    float kerning;
    float scale;
    bool hasEnded = false;
};

void KTextFace::clearGlyphs()
{
    glyphs.clear();
    glyphPages.clear();
}

// Files the glyph under its code. Code 0, codes beyond Unicode and glyphs after the 65535th are
// dropped: an entry has 16 bits and holds the glyph's number from 1, with 0 for none.
void KTextFace::addGlyph(unsigned long code, const Glyph& glyph)
{
    if (code == 0 || code > lastCode || glyphs.size() == std::numeric_limits<std::uint16_t>::max())
        return;

    if (glyphPages.size() <= code >> pageBits)
        glyphPages.resize((code >> pageBits) + 1);
    std::vector<std::uint16_t>& page = glyphPages[code >> pageBits];
    page.resize(pageSize);
    if (page[code % pageSize])
        return;
    glyphs.push_back(glyph);
    page[code % pageSize] = static_cast<std::uint16_t>(glyphs.size());
}

// The pointer leads into the glyph vector, so don't keep it across addGlyph or clearGlyphs.
KTextFace::Glyph* KTextFace::findOwnGlyph(unsigned long code)
{
    const unsigned long page = code >> pageBits;
    if (page >= glyphPages.size() || glyphPages[page].empty())
        return nullptr;
    const int number = glyphPages[page][code % pageSize];
    return number ? &glyphs[number - 1] : nullptr;
}

const KTextFace::Glyph* KTextFace::findGlyph(unsigned long code)
{
    if (code == 0 || code == byteOrderMark)
        return nullptr;
    const Glyph* glyph = findOwnGlyph(code);
    // A replacement of 0 finds nothing, because addGlyph refuses code 0.
    return glyph ? glyph : findOwnGlyph(replacement);
}

// setColor and setAlphaMode reach only the pictures present when they are called; a picture added
// later gets the stored values through this.
void KTextFace::dress(KGraphic& picture) const
{
    picture.setBlitColor(colour[0], colour[1], colour[2], colour[3]);
    picture.setAlphaMode(alphaMode);
}

void KTextFace::setColor(float r, float g, float b, float a)
{
    colour = {r, g, b, a};
    for (KGraphic* picture : pictures)
        if (picture)
            picture->setBlitColor(r, g, b, a);
}

void KTextFace::setAlphaMode(long mode)
{
    alphaMode = mode;
    for (KGraphic* picture : pictures)
        if (picture)
            picture->setAlphaMode(mode);
}

// Also true for a code that is drawn with the replacement glyph.
bool KTextFace::doesCharExist(unsigned long code)
{
    prepare();
    return findGlyph(code);
}

float KTextFace::getCharWidth(unsigned long code, float kerning)
{
    prepare();
    const Glyph* glyph = findGlyph(code);
    return glyph ? (glyph->penShift + glyph->kerning + glyph->advance + kerning) * pixelScale : 0;
}

// Returns the pen shift, not xOffset. Lines::findBreak takes it off at the start of a line, where
// a Walk doesn't apply it.
float KTextFace::getCharXOffset(unsigned long code)
{
    prepare();
    const Glyph* glyph = findGlyph(code);
    return glyph ? glyph->penShift : 0;
}

// A bitmap font's text ends with its last glyph, an outline font's after the space that follows it.
float KTextFace::getStringWidth(const char* text, float kerning, float scale, long encoding)
{
    // Two glyphs with advance 10 and a kerning of 2 bring the pen to 24. That is an outline font's
    // width, while a bitmap font drops the last gap and gives 22.
    Walk walk(*this, text, encoding, 0, kerning);
    // Widths leave the space adjustment out, so a justified line measures the same before and
    // after its blanks are stretched.
    walk.spaceAdjustment = 0;
    float lastGap = 0;
    while (walk.next())
        lastGap = walk.glyph->kerning + kerning;
    return (kind == GlyphKind::bitmap ? walk.pen - lastGap : walk.pen) * scale * pixelScale;
}

// Characters without a glyph use up the count too. The gap after the last character stays in the
// width for both kinds of font, unlike in getStringWidth. A count of 0 or less gives 0.
float KTextFace::getNCharWidth(const char* text, long count, float kerning, float scale)
{
    Walk walk(*this, text, encodingFace, 0, kerning);
    walk.spaceAdjustment = 0;
    walk.limit = count;
    while (walk.next()) {
    }
    return walk.pen * scale * pixelScale;
}

// At half resolution, positions are halved too, rounding towards zero.
float KTextFace::toPictures(long pixels) const
{
    return std::trunc(static_cast<float>(pixels) / pixelScale);
}

// Takes picture pixels and adds the glyph's own offsets, so a caller that has already added them
// must pass a glyph with zero offsets. A null picture draws nothing.
void KTextFace::drawGlyph(const Glyph& glyph, float x, float y, float zoom)
{
    if (KGraphic* picture = pictures[glyph.picture])
        picture->blitAlphaRectFxF(glyph.x1, glyph.y1, glyph.x2, glyph.y2, x + glyph.xOffset,
                                  y + glyph.yOffset * zoom, 0, zoom, blend, false, false,
                                  (glyph.x1 - glyph.x2) / 2, (glyph.y1 - glyph.y2) / 2);
}

void KTextFace::drawStringFromLeft(const char* text, long x, long y, float kerning, long encoding)
{
    Walk walk(*this, text, encoding, toPictures(x), kerning);
    // Only the drawn position is rounded and the pen keeps its fraction, so errors don't add up:
    // steps of 7.5 from 0 land on 0, 8, 15 and 23.
    while (walk.next())
        drawGlyph(*walk.glyph, roundHalfUp(walk.pen), toPictures(y), 1);
}

void KTextFace::drawStringFromLeftF(const char* text, float x, float y, float kerning, float scale,
                                    long encoding)
{
    Walk walk(*this, text, encoding, x / pixelScale, kerning, scale);
    // The Walk scales the steps and the zoom scales bitmap glyphs to match; for an outline font
    // only the spacing changes.
    while (walk.next())
        drawGlyph(*walk.glyph, walk.pen, y / pixelScale, kind == GlyphKind::bitmap ? scale : 1);
}

// Works from the last character to the first, with x as the right edge of what is left to draw.
// The gap after the last character counts: from x = 100 with advance 8 and kerning 1, the glyphs
// stand at 91, 82 and so on.
void KTextFace::drawFromRight(const char* text, float x, float y, float kerning, bool wholePixels)
{
    prepare();
    const long encoding = getTextEncoding();
    for (long position = getStringLen(encoding, text); position > 0;) {
        const Glyph* glyph = findGlyph(decodeChar(encoding, text, position, false));
        if (!glyph)
            continue;
        x -= glyph->kerning + glyph->advance + kerning;
        drawGlyph(*glyph, wholePixels ? std::floor(x) : x, y, 1);
        // The shift comes off after drawing because it lies to the left of the glyph.
        x -= glyph->penShift;
    }
}

void KTextFace::drawStringFromRight(const char* text, long x, long y, float kerning)
{
    drawFromRight(text, toPictures(x), toPictures(y), kerning, true);
}

void KTextFace::drawStringFromRightF(const char* text, float x, float y, float kerning)
{
    drawFromRight(text, x / pixelScale, y / pixelScale, kerning, kind == GlyphKind::outline);
}

void KTextFace::drawStringCentered(const char* text, long x1, long x2, long y, float kerning)
{
    // The width loses its fraction. Between 100 and 200, a width of 40.6 starts at 130, and a
    // width of 121 overhangs and starts at 90.
    const long width = static_cast<long>(getStringWidth(text, kerning));
    drawStringFromLeft(text, x1 + (x2 - x1 - width) / 2, y, kerning);
}

void KTextFace::drawStringCenteredF(const char* text, float x1, float x2, float y, float kerning)
{
    drawStringFromLeftF(text, (x2 - x1 - getStringWidth(text, kerning)) * 0.5f + x1, y, kerning);
}

void KTextFace::drawStringFromLeft(long number, long x, long y, float kerning)
{
    // The temporary string lives until the call returns, so the pointer stays valid; the other
    // overloads for numbers rely on this too.
    drawStringFromLeft(std::to_string(number).c_str(), x, y, kerning);
}

void KTextFace::drawStringFromRight(long number, long x, long y, float kerning)
{
    drawStringFromRight(std::to_string(number).c_str(), x, y, kerning);
}

void KTextFace::drawStringCentered(long number, long x1, long x2, long y, float kerning)
{
    drawStringCentered(std::to_string(number).c_str(), x1, x2, y, kerning);
}

void KTextFace::drawStringFromLeftF(long number, float x, float y, float kerning, float scale)
{
    drawStringFromLeftF(std::to_string(number).c_str(), x, y, kerning, scale);
}

void KTextFace::drawStringFromRightF(long number, float x, float y, float kerning)
{
    drawStringFromRightF(std::to_string(number).c_str(), x, y, kerning);
}

void KTextFace::drawStringCenteredF(long number, float x1, float x2, float y, float kerning)
{
    drawStringCenteredF(std::to_string(number).c_str(), x1, x2, y, kerning);
}

struct KTextFace::Clip {
    float left, top, right, bottom;

    // Corners in the wrong order give an empty rectangle at x1 or y1, in which no glyph is drawn.
    Clip(float x1, float y1, float x2, float y2, float pixelScale)
        : left(x1 / pixelScale),
          top(y1 / pixelScale),
          right(std::max(x1, x2) / pixelScale),
          bottom(std::max(y1, y2) / pixelScale)
    {}
};

// Skips glyphs outside the rectangle and cuts those at its edges. Phase 2 is reported only if the
// cursor's cell was visible. The callback must not clear or add glyphs, because the loop still
// holds a reference into their table.
void KTextFace::drawClipped(const char* text, const Clip& clip, float x, float y, float kerning,
                            const Cursor& cursor, long encoding, bool wholePixels)
{
    const float lineHeight = static_cast<float>(getHeightPix()) / pixelScale;
    const float lineTop = clip.top + y / pixelScale;
    float cell[4];
    bool cursorIsVisible = false;
    const auto tell = [&](long phase) {
        cursor.callback(this, cursor.data, phase, cell[0], cell[1], cell[2], cell[3]);
    };

    Walk walk(*this, text, encoding, clip.left + x / pixelScale, kerning);
    walk.stopsAtEnd = true;
    while (walk.next()) {
        const Glyph& glyph = *walk.glyph;
        const float left = (wholePixels ? roundHalfUp(walk.pen) : walk.pen) + glyph.xOffset;
        const float top = lineTop + glyph.yOffset;
        const float width = glyph.x2 - glyph.x1, height = glyph.y2 - glyph.y1;
        // A glyph without pixels, as a blank can be in an outline font, still occupies its advance
        // and needs a cell that wide.
        const float reach = kind == GlyphKind::bitmap ? width : glyph.advance;
        if (left >= clip.right)
            break;
        if (left + reach <= clip.left || top >= clip.bottom || top + height <= clip.top)
            continue;

        const bool isAtCursor = cursor.callback && walk.index == cursor.index;
        if (isAtCursor) {
            cursorIsVisible = true;
            // The cell takes the height of the line, not of the glyph, and keeps its values for
            // phases 1 and 2.
            cell[0] = std::max(left, clip.left) * pixelScale;
            cell[1] = std::max(lineTop, clip.top) * pixelScale;
            cell[2] = std::min(left + std::max(width, reach), clip.right) * pixelScale;
            cell[3] = std::min(lineTop + lineHeight, clip.bottom) * pixelScale;
            tell(0);
        }
        // The stop at the end of the text lends the cursor a blank's cell but has nothing to draw.
        if (walk.code != 0) {
            // A glyph cut from 20 to 28 that stands at 7, in a rectangle from 10 to 13, shrinks to
            // 23 to 26 and is drawn at 10.
            Glyph part = glyph;
            part.x1 += std::max(clip.left - left, 0.0f);
            part.y1 += std::max(clip.top - top, 0.0f);
            part.x2 -= std::max(left + width - clip.right, 0.0f);
            part.y2 -= std::max(top + height - clip.bottom, 0.0f);
            // The offsets are already in left and top, and drawGlyph would add them again.
            part.xOffset = part.yOffset = 0;
            if (part.x1 < part.x2 && part.y1 < part.y2)
                drawGlyph(part, std::max(left, clip.left), std::max(top, clip.top), 1);
        }
        if (isAtCursor)
            tell(1);
    }
    if (cursorIsVisible)
        tell(2);
}

void KTextFace::drawStringClipped(const char* text, long clipX1, long clipY1, long clipX2,
                                  long clipY2, long x, long y, float kerning, long cursor,
                                  CursorCallback callback, void* data, long encoding)
{
    drawClipped(text, Clip(clipX1, clipY1, clipX2, clipY2, pixelScale), x, y, kerning,
                {cursor, callback, data}, encoding, true);
}

void KTextFace::drawStringClippedF(const char* text, float clipX1, float clipY1, float clipX2,
                                   float clipY2, float x, float y, float kerning, long cursor,
                                   CursorCallback callback, void* data, long encoding)
{
    drawClipped(text, Clip(clipX1, clipY1, clipX2, clipY2, pixelScale), x, y, kerning,
                {cursor, callback, data}, encoding, false);
}

bool KTextFace::getClippedCharCoord(const char* text, long clipX1, long clipX2, long x,
                                    float kerning, long index, long& left, long& right,
                                    long encoding)
{
    float exactLeft, exactRight;
    const bool found = getClippedCharCoordF(text, clipX1, clipX2, x, kerning, index, exactLeft,
                                            exactRight, encoding);
    left = static_cast<long>(roundHalfUp(exactLeft));
    // The width is cut on its own, so rounding the position doesn't change it: 10.5 to 18.25 gives
    // 11 and 18.
    right = left + static_cast<long>(exactRight - exactLeft);
    return found;
}

bool KTextFace::getClippedCharCoordF(const char* text, float clipX1, float, float x, float kerning,
                                     long index, float& left, float& right, long encoding)
{
    // The Walk runs in the caller's pixels, as pixelScale is its scale. The right edge of the
    // rectangle is ignored, so characters outside it are found too. The index after the last
    // character gives the end's cell, but a character without a glyph isn't found.
    left = right = clipX1;
    Walk walk(*this, text, encoding, clipX1 + x, kerning, pixelScale);
    walk.stopsAtEnd = true;
    while (walk.next()) {
        if (walk.index == index) {
            left = walk.pen;
            right = walk.pen + walk.glyph->advance * pixelScale;
            return true;
        }
    }
    return false;
}

long KTextFace::getClippedCharPos(const char* text, long clipX1, long clipX2, long x, float kerning,
                                  long testX, bool clamp, long encoding)
{
    return getClippedCharPosF(text, clipX1, clipX2, x, kerning, testX, clamp, encoding);
}

long KTextFace::getClippedCharPosF(const char* text, float clipX1, float, float x, float kerning,
                                   float testX, bool clamp, long encoding)
{
    Walk walk(*this, text, encoding, clipX1 + x, kerning, pixelScale);
    walk.stopsAtEnd = true;
    // This check has to follow the creation of the Walk, which loads the glyphs.
    if (glyphs.empty())
        return -1;
    if (clamp && testX < walk.pen)
        return 0;

    while (walk.next()) {
        float width = walk.glyph->advance;
        if (kind == GlyphKind::outline) // its characters leave no gaps between them
            width +=
                std::max(kerning, 0.0f) + (walk.code == ' ' ? std::max(spaceAdjustment, 0.0f) : 0);
        // In a bitmap font with advance 8 and kerning 2, characters cover 0 to 8 and 10 to 18. A
        // testX of 9 misses without clamp and gives 1 with it; an outline font's first character
        // reaches to 10 and gives 0.
        if (testX < walk.pen + width * pixelScale && (clamp || testX >= walk.pen))
            return walk.index;
    }
    // The Walk has read the terminating zero by now, so its index is the number of characters.
    return clamp ? walk.index : -1;
}
