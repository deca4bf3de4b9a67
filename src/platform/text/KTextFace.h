#pragma once

#include "platform/KObjectBase.h"

#include <array>
#include <cstdint>
#include <vector>

class KGraphic;

// A font: measures texts and draws them, glyph by glyph, from up to eight pictures. KText cuts its
// glyphs out of font pictures, KTrueText renders them from an outline font.
//
// Positions are screen pixels, y down, and y is the top of the line. Kerning is extra space after each
// character. A text ends at its first zero unit. Texts ignore the window's world matrix.
class KTextFace : public KObjectBase {
public:
    enum Encoding : long {
        encodingFace = -1, // the face's own
        encoding8Bit = 0,
        encodingUtf8 = 1,
        encoding32Bit = 2,   // codes above U+FFFF as two units
        encodingUtf16 = 3,   // little-endian
        encodingUtf16Be = 4, // big-endian
        encoding64Bit = 5,
    };
    static constexpr unsigned long lastCode = 0x10ffff;    // of Unicode
    static constexpr unsigned long byteOrderMark = 0xfeff; // has no glyph in any font

    virtual long getTextEncoding() const = 0;
    virtual long getHeightPix() = 0;
    float getYSpacing() const { return ySpacing; } // extra space between the lines of a text
    void setYSpacing(float spacing) { ySpacing = spacing; }
    void setSpaceAdjustment(float adjustment) { spaceAdjustment = adjustment; } // after each blank

    void setColor(float r, float g, float b, float a);
    void setBlitColor(float r, float g, float b, float a) { setColor(r, g, b, a); }
    void setBlend(float factor) { blend = factor; }
    void setAlphaMode(long mode); // as of a KGraphic

    bool doesCharExist(unsigned long code);
    float getCharWidth(unsigned long code, float kerning);
    float getCharXOffset(unsigned long code);
    float getStringWidth(const char* text, float kerning, float scale = 1,
                         long encoding = encodingFace);
    float getNCharWidth(const char* text, long count, float kerning, float scale = 1);

    // One line. From the right, x is where the text ends; centred, it stands between x1 and x2.
    void drawStringFromLeft(const char* text, long x, long y, float kerning,
                            long encoding = encodingFace);
    void drawStringFromRight(const char* text, long x, long y, float kerning);
    void drawStringCentered(const char* text, long x1, long x2, long y, float kerning);
    void drawStringFromLeftF(const char* text, float x, float y, float kerning, float scale = 1,
                             long encoding = encodingFace);
    void drawStringFromRightF(const char* text, float x, float y, float kerning);
    void drawStringCenteredF(const char* text, float x1, float x2, float y, float kerning);

    void drawStringFromLeft(long number, long x, long y, float kerning);
    void drawStringFromRight(long number, long x, long y, float kerning);
    void drawStringCentered(long number, long x1, long x2, long y, float kerning);
    void drawStringFromLeftF(long number, float x, float y, float kerning, float scale = 1);
    void drawStringFromRightF(long number, float x, float y, float kerning);
    void drawStringCenteredF(long number, float x1, float x2, float y, float kerning);

    // Called with phase 0 before the character at the cursor is drawn and 1 after it, then once more
    // with 2 after the whole text. The end of the text has a cell too.
    using CursorCallback = void (*)(KTextFace* face, void* data, long phase, float left, float top,
                                    float right, float bottom);

    // One line inside a rectangle; x and y count from its top left.
    void drawStringClipped(const char* text, long clipX1, long clipY1, long clipX2, long clipY2,
                           long x, long y, float kerning, long cursor, CursorCallback callback,
                           void* data, long encoding = encodingFace);
    void drawStringClippedF(const char* text, float clipX1, float clipY1, float clipX2,
                            float clipY2, float x, float y, float kerning, long cursor,
                            CursorCallback callback, void* data, long encoding = encodingFace);

    // Where the character stands; false and clipX1 twice when there is none at that index.
    bool getClippedCharCoord(const char* text, long clipX1, long clipX2, long x, float kerning,
                             long index, long& left, long& right, long encoding = encodingFace);
    bool getClippedCharCoordF(const char* text, float clipX1, float clipX2, float x, float kerning,
                              long index, float& left, float& right, long encoding = encodingFace);

    // Which character stands at testX. A miss gives -1, or with `clamp` the nearest position.
    long getClippedCharPos(const char* text, long clipX1, long clipX2, long x, float kerning,
                           long testX, bool clamp, long encoding = encodingFace);
    long getClippedCharPosF(const char* text, float clipX1, float clipX2, float x, float kerning,
                            float testX, bool clamp, long encoding = encodingFace);

    // Several lines: a line feed begins a paragraph, and each is wrapped at blanks to the column from
    // x1 to x2. A column without width doesn't wrap. A line height below 0 means the face's own.
    enum Style : long {
        styleLeft = 0,
        styleRight = 1,
        styleCentred = 2,
        styleJustified = 3,
        styleJustifiedAnywhere = 4, // breaks at any character
        styleJustifiedVerbatim = 5, // and keeps the blanks at the breaks
    };
    void drawMultiline(const char* text, long x1, long x2, long y, long style, float kerning,
                       float lineHeight);
    long getMultilineWidth(const char* text, long x1, long x2, long y, long style, float kerning,
                           float lineHeight); // of the widest line
    long getMultilineHeight(const char* text, long x1, long x2, long y, long style, float kerning,
                            float lineHeight);

    void drawMultilineClipped(const char* text, long clipX1, long clipY1, long clipX2, long clipY2,
                              long style, long offsetX, long offsetY, float kerning, long cursor,
                              CursorCallback callback, void* data, float lineHeight);
    bool getMultilineClippedCharCoord(const char* text, long clipX1, long clipY1, long clipX2,
                                      long clipY2, long style, long offsetX, long offsetY,
                                      float kerning, long cursor, long& x1, long& y1, long& x2,
                                      long& y2, float lineHeight);
    long getMultilineClippedCharPos(const char* text, long clipX1, long clipY1, long clipX2,
                                    long clipY2, long style, long offsetX, long offsetY,
                                    float kerning, long testX, long testY, float lineHeight);

    // Encodings. Positions count units of the encoding; an unknown encoding counts as 8-bit.
    static bool detectEncoding(const char* data, long size, long& encoding); // by its first bytes
    static unsigned long decodeChar(long encoding, const char* text, long& position, bool forward);
    static void encodeChar(long encoding, char* buffer, long& position, unsigned long code);
    static long countChars(long encoding, const char* text);
    static long getStringLen(long encoding, const char* text);                      // in units
    static long getIndexFromCharPos(long encoding, const char* text, long charPos); // -1 beyond
    static void
    insertCharAtPos(long encoding, char* buffer, long charPos, long bufferSize,
                    unsigned long code); // does nothing if the buffer (size in bytes) is full
    static void deleteCharAtPos(long encoding, char* buffer, long charPos);

protected:
    static constexpr int maxPictures = 8;

    struct Glyph {
        float x1 = 0; // in its picture; x2 and y2 are exclusive
        float y1 = 0;
        float x2 = 0;
        float y2 = 0;
        float advance = 0;
        float kerning = 0;  // of its picture
        float penShift = 0; // moves the pen first, except at the start of a text
        float xOffset = 0;  // moves the glyph alone
        float yOffset = 0;
        int picture = 0;
    };

    enum class GlyphKind {
        bitmap, // zoomed with the text
        outline // rendered for one size, and never zoomed
    };
    explicit KTextFace(GlyphKind kind) : kind(kind) {}

    virtual void prepare() {} // loads the glyphs; called before measuring and drawing

    // The first glyph given for a code is the one that stays.
    void addGlyph(unsigned long code, const Glyph& glyph);
    void clearGlyphs();
    Glyph* findOwnGlyph(unsigned long code); // without the replacement
    void dress(KGraphic& picture) const;     // applies the face's colour and blending
    float toPictures(long pixels) const;     // whole ones

    std::array<KGraphic*, maxPictures> pictures{}; // the derived face knows who owns them
    unsigned long replacement = 0;                 // drawn for a code without a glyph; 0 for none
    float pixelScale = 1; // the caller's pixels for each pixel of the pictures

private:
    static float roundHalfUp(float value);

    class Walk;
    class Lines;
    struct Clip;
    struct Cursor {
        long index;
        CursorCallback callback;
        void* data;
    };

    bool hasGlyphs();
    const Glyph* findGlyph(unsigned long code);
    void drawGlyph(const Glyph& glyph, float x, float y, float zoom);
    void drawFromRight(const char* text, float x, float y, float kerning, bool wholePixels);
    void drawClipped(const char* text, const Clip& clip, float x, float y, float kerning,
                     const Cursor& cursor, long encoding, bool wholePixels);

    GlyphKind kind;
    std::vector<Glyph> glyphs;
    std::vector<std::vector<std::uint16_t>> glyphPages; // by code: the glyph's number from 1
    std::array<float, 4> colour{1, 1, 1, 1};
    long alphaMode = 1;
    float blend = 1;
    float spaceAdjustment = 0;
    float ySpacing = 0;
};
