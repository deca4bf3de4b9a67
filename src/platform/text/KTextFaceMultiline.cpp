/*
 * Lays out text in several lines for drawing, measuring and finding positions. Each public method
 * first makes sure that there are glyphs, then steps a Lines object through the text: next() reads
 * a paragraph when needed and cuts off one line, and align() sets its position and kerning and the
 * face's space adjustment. The line is then passed to the single-line methods as a zero-terminated
 * 64-bit text. Methods that need only the breaks or heights leave out align().
 */
#include "platform/text/KTextFace.h"

#include <algorithm>
#include <array>

namespace {

constexpr long longestParagraph = 4093; // further characters are dropped
constexpr unsigned long blank = ' ';

// Returns true for scripts that are written without spaces.
bool breaksAnywhere(unsigned long code)
{
    return code >= 0x1000 && code <= 0xffff && code != KTextFace::byteOrderMark;
}

}

// Wraps a text into a column, a line at each step.
class KTextFace::Lines {
public:
    Lines(KTextFace& face, const char* text, float x1, float x2, float y, long style, float kerning,
          float lineHeight)
        : height(lineHeight < 0 ? static_cast<float>(face.getHeightPix()) : lineHeight),
          face(face),
          source(text),
          x1(x1),
          x2(x2),
          nextTop(y),
          style(style),
          textKerning(kerning)
    {}

    // align() leaves its space adjustment in the face, so it is cleared here; a value the caller
    // had set before is lost.
    ~Lines() { face.setSpaceAdjustment(0); }

    // Cuts the next line by putting a zero at its end. An empty paragraph still gives a line, so
    // an empty text has one line, and a text that ends with a line feed has an empty last line.
    bool next()
    {
        // Puts back the character that the zero replaced, which may be the first of the next line.
        // This has to happen before that line is measured.
        codes[end] = cutCode;
        if (nextFirst >= length) {
            if (sourceHasEnded)
                return false;
            readParagraph();
        }
        first = nextFirst;
        top = nextTop;
        nextTop += height + face.getYSpacing();
        wrap();
        cutCode = codes[end];
        codes[end] = 0;
        return true;
    }

    // Positions the line. A justified line fills the column, unless it is the last of its
    // paragraph: its spaces grow, or all its gaps in a script without spaces.
    void align()
    {
        kerning = textKerning;
        face.setSpaceAdjustment(0);
        width = measure();
        if (style >= styleJustified && !isLastOfParagraph()) {
            // Kerning and space adjustment are in picture pixels, so the rest is converted.
            const float rest = (x2 - x1 - width) / face.pixelScale;
            const auto blanks = std::count(codes.begin() + first, codes.begin() + end, blank);
            if (mayBreakAnywhere && end - first > 1) {
                // Five characters have four gaps: with 8 pixels to spare, each gap grows by 2. The
                // check for more than one character prevents a division by zero.
                kerning += rest / static_cast<float>(end - first - 1);
                width = measure();
            } else if (!mayBreakAnywhere && blanks > 0) {
                face.setSpaceAdjustment(rest / static_cast<float>(blanks));
            }
        }
        // In a column without width, centred text is centred on x1: with x1 and x2 at 100, a width
        // of 40 starts at 80.
        const float left = style == styleRight     ? x2 - width
                           : style == styleCentred ? (x2 - x1 - width) * 0.5f + x1
                                                   : x1;
        x = static_cast<long>(roundHalfUp(left));
    }

    // Returns the index in this line of the text's character at this position, or -1 if it is in
    // another line. The end of a paragraph belongs to its last line.
    long indexOf(long position) const
    {
        const long index = position - firstPosition();
        return index >= 0 && index < end - first + isLastOfParagraph() ? index : -1;
    }

    // Points into the paragraph buffer, so it is valid only until the next step, and it needs an
    // unsigned long of 64 bits.
    const char* text() const { return reinterpret_cast<const char*>(&codes[first]); } // 64-bit
    long firstPosition() const { return paragraphPosition + first; }
    float bottom() const { return nextTop - face.getYSpacing(); }

    const float height;
    float top = 0;

    // Known once the line is aligned.
    long x = 0;
    float width = 0;
    float kerning = 0;

private:
    bool isLastOfParagraph() const { return nextFirst >= length; }
    float measure() const { return face.getStringWidth(text(), kerning, 1, encoding64Bit); }

    void readParagraph()
    {
        length = nextFirst = 0;
        mayBreakAnywhere = style >= styleJustifiedAnywhere;
        paragraphPosition = position;
        for (;; ++position) {
            const unsigned long code =
                decodeChar(face.getTextEncoding(), source, sourcePosition, true);
            sourceHasEnded = code == 0;
            if (sourceHasEnded)
                break;
            if (code == '\n') {
                // The line feed counts as a character, so in "ab", line feed, "cd" the second
                // paragraph begins at position 3.
                ++position;
                break;
            }
            // Control characters, byte order marks and characters beyond the limit don't get into
            // the line. The limit leaves room for the zero at the end.
            if (code >= blank && code != byteOrderMark && length < longestParagraph)
                codes[length++] = code;
        }
        codes[length] = 0;
    }

    // Separates the end of this line from the start of the next, dropping the blanks between them
    // unless the style keeps them. Blanks dropped between two lines belong to neither, and indexOf
    // gives -1 for them.
    void wrap()
    {
        end = nextFirst = findBreak();
        if (style == styleJustifiedVerbatim)
            return;
        while (end > first && codes[end - 1] == blank)
            --end;
        while (nextFirst < length && codes[nextFirst] == blank)
            ++nextFirst;
    }

    // A word that is wider than the column breaks at the column's end. Every line takes at least
    // one character, or its leading spaces, so wrapping always ends. The gap after a word's last
    // letter may stick out.
    long findBreak()
    {
        const float column = x2 - x1;
        if (!(column > 0))
            return length;

        // If only leading blanks precede the break, returning the line's first index is still
        // progress, because wrap() skips those blanks.
        const bool dropsBlank = codes[first] == blank && style != styleJustifiedVerbatim;
        long lastBreak = first;
        float used = -face.getCharXOffset(codes[first]);
        for (long i = first; i < length; ++i) {
            // The break is noted before the character's width is added, so it lies in front of the
            // character that overflows. With characters 8 wide and a column of 30, "ab cd"
            // overflows at c and breaks at the blank.
            if (mayBreakAnywhere || codes[i] == blank)
                lastBreak = i;
            used += face.getCharWidth(codes[i], textKerning);
            // Holds for the rest of the paragraph, but breaks are allowed only from the following
            // character on.
            mayBreakAnywhere = mayBreakAnywhere || breaksAnywhere(codes[i]);
            if (used > column && (lastBreak > first || dropsBlank))
                return lastBreak;
            if (used - std::max(textKerning, 0.0f) * face.pixelScale > column)
                return std::max(i, first + 1);
        }
        return length;
    }

    KTextFace& face;
    const char* source;
    long sourcePosition = 0; // units of its encoding
    bool sourceHasEnded = false;
    float x1, x2;
    float nextTop;
    long style;
    float textKerning;

    // The paragraph's characters. The current line runs from `first` to `end`, and is terminated by
    // a zero.
    std::array<unsigned long, longestParagraph + 1> codes;
    long length = 0;
    long first = 0;
    long end = 0;
    long nextFirst = 0;
    unsigned long cutCode = 0;
    bool mayBreakAnywhere = false;
    long position = 0; // characters read
    long paragraphPosition = 0;
};

// Loads the glyphs before Lines asks for the line height and the widths.
bool KTextFace::hasGlyphs()
{
    prepare();
    return !glyphs.empty();
}

void KTextFace::drawMultiline(const char* text, long x1, long x2, long y, long style, float kerning,
                              float lineHeight)
{
    if (!hasGlyphs())
        return;
    Lines lines(*this, text, x1, x2, y, style, kerning, lineHeight);
    while (lines.next()) {
        lines.align();
        // Drawing picks up the space adjustment that align() has just left in the face, so the two
        // calls must stay in this order.
        drawStringFromLeft(lines.text(), lines.x, static_cast<long>(lines.top), lines.kerning,
                           encoding64Bit);
    }
}

long KTextFace::getMultilineWidth(const char* text, long x1, long x2, long y, long style,
                                  float kerning, float lineHeight)
{
    if (!hasGlyphs())
        return 0;
    float widest = 0;
    Lines lines(*this, text, x1, x2, y, style, kerning, lineHeight);
    while (lines.next()) {
        lines.align();
        widest = std::max(widest, lines.width);
    }
    return static_cast<long>(widest);
}

long KTextFace::getMultilineHeight(const char* text, long x1, long x2, long y, long style,
                                   float kerning, float lineHeight)
{
    if (!hasGlyphs())
        return 0;
    Lines lines(*this, text, x1, x2, y, style, kerning, lineHeight);
    while (lines.next()) {
    }
    // The extra spacing counts only between lines: three lines of 20 with a spacing of 4 give 68.
    return static_cast<long>(lines.bottom()) - y;
}

void KTextFace::drawMultilineClipped(const char* text, long clipX1, long clipY1, long clipX2,
                                     long clipY2, long style, long offsetX, long offsetY,
                                     float kerning, long cursor, CursorCallback callback,
                                     void* data, float lineHeight)
{
    if (!hasGlyphs())
        return;
    Lines lines(*this, text, clipX1, clipX2, clipY1, style, kerning, lineHeight);
    while (lines.next()) {
        const long top = static_cast<long>(lines.top) + offsetY;
        if (top >= clipY2 || top + static_cast<long>(lines.height) < clipY1)
            continue;
        lines.align();
        // Lines works with screen positions, while drawStringClipped counts from the rectangle's
        // corner. Lines without the cursor pass -1, so the callback runs for one line, and its
        // phase 2 comes before the later lines are drawn.
        drawStringClipped(lines.text(), clipX1, clipY1, clipX2, clipY2, offsetX + lines.x - clipX1,
                          top - clipY1, lines.kerning, lines.indexOf(cursor), callback, data,
                          encoding64Bit);
    }
}

bool KTextFace::getMultilineClippedCharCoord(const char* text, long clipX1, long clipY1,
                                             long clipX2, long, long style, long offsetX,
                                             long offsetY, float kerning, long cursor, long& x1,
                                             long& y1, long& x2, long& y2, float lineHeight)
{
    if (!hasGlyphs())
        return false;
    Lines lines(*this, text, clipX1, clipX2, clipY1, style, kerning, lineHeight);
    while (lines.next()) {
        const long index = lines.indexOf(cursor);
        if (index < 0)
            continue;
        lines.align();
        float left, right;
        if (!getClippedCharCoordF(lines.text(), clipX1, clipX2, offsetX + lines.x - clipX1,
                                  lines.kerning, index, left, right, encoding64Bit))
            return false;
        // The x values are screen positions, but the y values count from clipY1, as testY does in
        // getMultilineClippedCharPos. On failure all four stay untouched.
        x1 = static_cast<long>(left);
        x2 = static_cast<long>(right);
        y1 = static_cast<long>(lines.top) + offsetY - clipY1;
        y2 = static_cast<long>(static_cast<float>(y1) + lines.height);
        return true;
    }
    return false;
}

long KTextFace::getMultilineClippedCharPos(const char* text, long clipX1, long clipY1, long clipX2,
                                           long, long style, long offsetX, long offsetY,
                                           float kerning, long testX, long testY, float lineHeight)
{
    if (!hasGlyphs())
        return -1;
    Lines lines(*this, text, clipX1, clipX2, clipY1, style, kerning, lineHeight);
    while (lines.next()) {
        const long top = static_cast<long>(lines.top) + offsetY - clipY1;
        // The spacing below a line belongs to that line, so there are no gaps between lines; above
        // the first and below the last the result is -1.
        if (testY < top || testY >= top + lines.height + ySpacing)
            continue;
        lines.align();
        const long index =
            getClippedCharPosF(lines.text(), clipX1, clipX2, offsetX + lines.x - clipX1,
                               lines.kerning, testX, true, encoding64Bit);
        // The index counts within the line, so the line's start is added: index 1 in a line that
        // begins at 3 gives 4.
        return index < 0 ? -1 : lines.firstPosition() + index;
    }
    return -1;
}
