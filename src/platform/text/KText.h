#pragma once

#include "platform/text/KTextFace.h"

#include <memory>
#include <string>
#include <vector>

// One glyph of a font picture. A record with code 0 ends a table.
struct KFont {
    long code = 0;
    short x1 = 0; // in the picture; x2 and y2 are inclusive
    short y1 = 0;
    short x2 = 0;
    short y2 = 0;
    short advance = 0;
    short height = 0; // the largest height is the line height
    long picture = 0; // this and xOffset count with extended character data only
    long xOffset = 0;
    long yOffset = 0;
};

// The bitmap font: glyphs cut out of font pictures by a table.
class KText : public KTextFace {
public:
    KText();
    KText(const std::string& pictureFile, const KFont* table);
    ~KText() override;

    void setFontTable(const KFont* table);   // copies it; null leaves the face without glyphs
    long getCharTableIndex(long code) const; // -1 without a record
    void setUseYOffset(bool use);

    bool loadFontBitmap(const std::string& file, long index);
    void setKGraphic(KGraphic* picture, long index); // stays the caller's
    KGraphic* getKGraphicPtr(long index) const;
    void setYOffset(long index, long value); // of every glyph of that picture
    void setGlobalKerning(long index, float value);

    long getTextEncoding() const override { return g_nKTextEncoding; }
    long getHeightPix() override { return lineHeight; }

    // Call it before the faces are made: they then read texts in this encoding, and their tables with
    // extended character data.
    static void initializeAsUnicode(long encoding);
    static inline long g_nKTextEncoding = encoding8Bit;
    static inline bool g_bExtendedCharData = false;

    // "page.png", "page2.png", "page3.png" and so on. False when the name would grow too long.
    static bool incrementIndexInName(std::string& name);

    static bool loadFontTable(const char* file, long& first, long& last) { return false; }
    static bool loadFontTableAndBitmap(const char* table, const char* picture) { return false; }
    static void cleanup() {}

private:
    struct Page {
        std::unique_ptr<KGraphic> owned;
        float yOffset = 0;
        float kerning = 0;
    };

    void readTable();

    std::vector<KFont> table;
    std::array<Page, maxPictures> pages;
    bool useYOffset = false;
    long lineHeight = 0;
};
