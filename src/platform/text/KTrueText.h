#pragma once

#include "platform/text/KTextFace.h"

#include <memory>
#include <string>
#include <vector>

class KImage;
struct FT_FaceRec_;
struct FT_LibraryRec_;

// The outline font: renders every character of a map that all outline faces share into texture pages,
// on first use and again when its size changes. Build the map from all texts of the game first.
class KTrueText : public KTextFace {
public:
    explicit KTrueText(const std::string& fontFile);
    ~KTrueText() override;

    bool loadFontFile(const std::string& file);

    // For screens of half or double pixel density: glyphs at half or double the size that is asked for.
    // Set it before the height.
    void setHalfResolution(bool half);
    void setDoubleResolution(bool doubled);
    void setHeightPix(long pixels);
    void setHeightPt(long points); // at 96 dots per inch

    void addToYOffset(unsigned long code, int pixels); // until the next rendering

    long getTextEncoding() const override { return g_nKTrueTextEncoding; }
    long getHeightPix() override;
    long getHeightPixNatural();
    long getAscenderPix() const;
    long getDescenderPix() const;

    // Renders the pages, and saves each as a picture file when a name is given (format 0 is BMP).
    // False when saving failed.
    bool render(const std::string& saveName = {}, long imageFormat = 0);
    bool saveFontTableAndBitmap(const std::string& tableFile, const std::string& pageFile,
                                long imageFormat);

    // Builds the shared map: U+FFFD, the codes 32 to 127 and the characters of the texts, 2048 at
    // most. Returns false if some did not fit.
    static bool initializeAsUnicode(unsigned long count, const char* const* strings, long encoding);
    static void countMaxCharPages();
    static std::string getListOfUnicodeChars();
    static inline std::vector<unsigned long> g_nCharMap; // ascending; empty until it is built
    static inline long g_nKTrueTextEncoding = encoding8Bit;
    static inline long g_nMaxCharPages = 0;

    static void cleanup(); // the library closes with the last face

private:
    struct FaceCloser {
        void operator()(FT_FaceRec_* face) const;
    };

    struct RenderedGlyph;

    void prepare() override;
    void updatePixelScale();
    void useNewSize();
    std::vector<RenderedGlyph> renderGlyphs(int& side);
    KImage drawPage(const std::vector<RenderedGlyph>& rendered, int page, int side);

    std::shared_ptr<FT_LibraryRec_> library; // outlives the face
    std::string fontFile;
    std::string fontBytes; // must outlive the open face, which reads them
    std::unique_ptr<FT_FaceRec_, FaceCloser> face;
    std::vector<std::unique_ptr<KGraphic>> pages;
    bool halfResolution = false;
    bool doubleResolution = false;
    bool sizeIsSet = false;
    bool pagesAreDirty = true;
    long renderedScale = 0; // FreeType's, of the glyphs on the pages
    long yAdjustment = 0;   // how far the tallest glyph rises above the ascender, in pixels
};
