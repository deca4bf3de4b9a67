/*
 * Renders the characters of a shared map with FreeType into square texture pages and records where
 * each glyph lies on them. A new size renders at once through useNewSize; otherwise prepare
 * renders on the first query after a font is loaded. Both end in render, which lets renderGlyphs
 * pack and copy the bitmaps, moves all glyphs down by yAdjustment, then has drawPage paint each
 * page. The character map, the encoding and the library handle are static state shared by all
 * faces, so the map should be complete before a face renders.
 */
#include "platform/text/KTrueText.h"

#include "host/Files.h"
#include "platform/KTSL.h"
#include "platform/drawing/KGraphic.h"
#include "platform/drawing/KImage.h"
#include "platform/text/KText.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <bit>
#include <cstdio>
#include <sstream>
#include <utility>

namespace {

constexpr std::size_t mostCharacters = 2048;
constexpr unsigned long replacementCharacter = 0xfffd;
constexpr unsigned dotsPerInch = 96;
constexpr long defaultPoints = 12;
constexpr int gap = 2; // between the glyphs of a page, for the filtering

std::shared_ptr<FT_LibraryRec_> sharedLibrary;

// Opens FreeType on first use and hands out shared ownership. A failed start leaves the pointer
// null, so the next call tries again.
std::shared_ptr<FT_LibraryRec_> openLibrary()
{
    FT_Library library = nullptr;
    if (!sharedLibrary && FT_Init_FreeType(&library) == 0)
        sharedLibrary.reset(library, FT_Done_FreeType);
    return sharedLibrary;
}

// Puts glyphs in rows, and the rows on square pages.
class Packer {
public:
    Packer(int side, int pages) : side(side), pages(pages) {}

    // Where the glyph goes: `left` and `top` on `page`. False when the last page is full.
    bool place(int width, int rows)
    {
        // The glyph doesn't fit beside the last one, so a new row starts. rowHeight keeps its
        // value here: within a page it only grows, and it is reset only with a new page.
        if (x + width + gap > side) {
            extent = std::max(extent, x);
            x = gap;
            y += rowHeight + gap;
        }
        if (y + rowHeight > side) {
            if (page + 1 == pages)
                return false;
            ++page;
            x = y = gap;
            rowHeight = 0;
        }
        left = x;
        top = y;
        if (rows > rowHeight)
            rowHeight = rows + 5;
        x += width + gap;
        // Spans all pages, because they share one side length. The extra 1 counts the clear edge
        // that the glyph's rectangle includes.
        extent = std::max({extent, left + width + 1, top + rows + 1});
        return true;
    }

    // Returns the side length that the pages' pictures need.
    int textureSide() const
    {
        // Rounds up to a power of two: an extent of 130 gives pages of 256 by 256.
        return static_cast<int>(std::bit_ceil(unsigned(std::max(extent, y + rowHeight))));
    }

    int left = 0;
    int top = 0;
    int page = 0;

private:
    int side;
    int pages;
    int x = gap;
    int y = gap;
    int rowHeight = 0;
    int extent = 4;
};

// A rendered glyph as one byte of coverage for each pixel.
std::vector<std::uint8_t> coverage(const FT_Bitmap& bitmap)
{
    std::vector<std::uint8_t> pixels;
    pixels.reserve(std::size_t(bitmap.width) * bitmap.rows);
    for (unsigned row = 0; row < bitmap.rows; ++row) {
        // The pitch is a signed count of bytes per row and may exceed the width, so rows are found
        // through it. The cast keeps the product signed.
        const unsigned char* source = bitmap.buffer + static_cast<long>(row) * bitmap.pitch;
        for (unsigned x = 0; x < bitmap.width; ++x)
            pixels.push_back(bitmap.pixel_mode == FT_PIXEL_MODE_MONO
                                 ? (source[x / 8] & 0x80 >> x % 8 ? 255 : 0)
                                 : source[x]);
    }
    return pixels;
}

// White, multiplied by its alpha.
std::uint32_t whiteWith(std::uint32_t alpha)
{
    // For 0 to 255 this gives back alpha itself, as white times alpha should: 128 becomes 129 *
    // 255 >> 8 = 128.
    const std::uint32_t colour = (alpha + 1) * 255 >> 8;
    return colour | colour << 8 | colour << 16 | alpha << 24;
}

}

bool KTrueText::initializeAsUnicode(unsigned long count, const char* const* strings, long encoding)
{
    g_nKTrueTextEncoding = encoding;
    g_nCharMap = {replacementCharacter};
    std::vector<bool> isKnown(lastCode + 1);
    // Marking both beforehand keeps U+FFFD from being entered twice and the byte order mark from
    // being entered at all.
    isKnown[replacementCharacter] = isKnown[byteOrderMark] = true;

    bool allFit = true;
    const auto add = [&](unsigned long code) {
        if (code < ' ' || code > lastCode || isKnown[code])
            return;
        isKnown[code] = true;
        // The limit includes U+FFFD. Once the map is full, further new codes only turn the result
        // to false.
        if (g_nCharMap.size() < mostCharacters)
            g_nCharMap.push_back(code);
        else
            allFit = false;
    };

    for (unsigned long code = ' '; code <= 127; ++code)
        add(code);
    for (unsigned long i = 0; i < count; ++i) {
        long position = 0;
        // A null string counts as empty, and a decoded 0 ends the text.
        while (const unsigned long code =
                   strings[i] ? decodeChar(encoding, strings[i], position, true) : 0)
            add(code);
    }
    // Sorts the map too, which was in order of first appearance until here.
    countMaxCharPages();
    return allFit;
}

// Counts the blocks of 2048 codes that the map touches. Sorting comes first, since a block is
// counted where a code's block differs from its predecessor's: 0x41 and 0xfffd lie in blocks 0 and
// 31, which makes two.
void KTrueText::countMaxCharPages()
{
    std::sort(g_nCharMap.begin(), g_nCharMap.end());
    g_nMaxCharPages = 0;
    for (std::size_t i = 0; i < g_nCharMap.size(); ++i)
        g_nMaxCharPages += i == 0 || g_nCharMap[i] >> 11 != g_nCharMap[i - 1] >> 11;
}

// The first line is the number of characters, then comes one upper-case hexadecimal code a line,
// so 65 is written as 41.
std::string KTrueText::getListOfUnicodeChars()
{
    std::string list = std::to_string(g_nCharMap.size()) + "\n";
    for (const unsigned long code : g_nCharMap) {
        char line[24];
        std::snprintf(line, sizeof line, "%lX\n", code);
        list += line;
    }
    return list;
}

void KTrueText::FaceCloser::operator()(FT_FaceRec_* face) const
{
    FT_Done_Face(face);
}

// A failed load isn't reported here: the face stays null, and the height queries then return 0.
KTrueText::KTrueText(const std::string& file)
    : KTextFace(GlyphKind::outline),
      library(openLibrary())
{
    replacement = replacementCharacter;
    // Without a map built from texts, the faces share U+FFFD and the codes 32 to 255, 225
    // characters in all.
    if (g_nCharMap.empty()) {
        g_nCharMap = {replacementCharacter};
        for (unsigned long code = ' '; code <= 255; ++code)
            g_nCharMap.push_back(code);
        countMaxCharPages();
    }
    if (!file.empty())
        loadFontFile(file);
}

KTrueText::~KTrueText() = default;

void KTrueText::cleanup()
{
    // Drops only the shared reference. Faces that still exist hold their own, and a face created
    // later opens the library anew.
    sharedLibrary.reset();
}

bool KTrueText::loadFontFile(const std::string& file)
{
    // The old face must close before fontBytes is replaced, because FreeType reads the font from
    // that memory for as long as the face is open.
    face.reset();
    sizeIsSet = false;
    pagesAreDirty = true;
    fontBytes = host::files::read(file);

    FT_Face opened = nullptr;
    // On failure the face stays null, and the next rendering leaves the font without glyphs.
    if (fontBytes.empty() || !library ||
        FT_New_Memory_Face(library.get(), reinterpret_cast<const FT_Byte*>(fontBytes.data()),
                           static_cast<FT_Long>(fontBytes.size()), 0, &opened) != 0)
        return false;
    face.reset(opened);
    fontFile = file;
    return true;
}

void KTrueText::setHalfResolution(bool half)
{
    halfResolution = half;
    updatePixelScale();
}

void KTrueText::setDoubleResolution(bool doubled)
{
    doubleResolution = doubled;
    updatePixelScale();
}

void KTrueText::updatePixelScale()
{
    // Half resolution wins if both are set. Existing pages aren't rendered again here.
    pixelScale = halfResolution ? 2.0f : doubleResolution ? 0.5f : 1.0f;
}

void KTrueText::setHeightPix(long pixels)
{
    // A width of 0 tells FreeType to use the height for both. Without a face, or with a height
    // that is not positive or is refused, the call changes nothing.
    if (face && pixels > 0 &&
        FT_Set_Pixel_Sizes(face.get(), 0, static_cast<FT_UInt>(toPictures(pixels))) == 0)
        useNewSize();
}

void KTrueText::setHeightPt(long points)
{
    // FreeType takes character sizes in 64ths of a point, so 12 points are passed as 768.
    if (face && points > 0 &&
        FT_Set_Char_Size(face.get(), 0, static_cast<FT_F26Dot6>(toPictures(points)) * 64,
                         dotsPerInch, dotsPerInch) == 0)
        useNewSize();
}

// Renders at once, so that the first text of a screen doesn't wait for it.
void KTrueText::useNewSize()
{
    sizeIsSet = true;
    // Equal scales mean the pages already have this size. If a font was loaded in between,
    // pagesAreDirty still makes prepare render it.
    if (face->size->metrics.y_scale != renderedScale)
        render();
}

void KTrueText::addToYOffset(unsigned long code, int pixels)
{
    // Rendering first matters: a later one would rebuild the glyphs and lose the offset.
    prepare();
    if (Glyph* glyph = findOwnGlyph(code))
        glyph->yOffset += static_cast<float>(pixels);
}

long KTrueText::getHeightPixNatural()
{
    // yAdjustment is known only after rendering. The metrics are in 64ths of a pixel, hence the
    // shift.
    prepare();
    return face ? yAdjustment + (face->size->metrics.height >> 6) : 0;
}

long KTrueText::getHeightPix()
{
    return static_cast<long>(static_cast<float>(getHeightPixNatural()) * pixelScale);
}

long KTrueText::getAscenderPix() const
{
    return face ? face->size->metrics.ascender >> 6 : 0;
}

long KTrueText::getDescenderPix() const
{
    // The shift rounds negative values down: -200 becomes -4.
    return face ? face->size->metrics.descender >> 6 : 0;
}

void KTrueText::prepare()
{
    if (pagesAreDirty)
        render();
}

// Holds a glyph and its pixels between packing and drawing, because the page side and yAdjustment
// are settled only when the last glyph is packed.
struct KTrueText::RenderedGlyph {
    unsigned long code;
    Glyph glyph;
    std::vector<std::uint8_t> pixels; // coverage
};

bool KTrueText::render(const std::string& saveName, long imageFormat)
{
    // Must be cleared before renderGlyphs, which asks for the height and so comes back through
    // prepare; a flag still set would recurse without end.
    pagesAreDirty = false;
    pages.clear();
    pictures.fill(nullptr);
    clearGlyphs();
    yAdjustment = 0;
    // With no face there is nothing to save, so this fails only if saving was asked for.
    if (!face)
        return saveName.empty();

    if (!sizeIsSet)
        FT_Set_Char_Size(face.get(), 0, defaultPoints * 64, dotsPerInch, dotsPerInch);
    renderedScale = face->size->metrics.y_scale;

    int side = 0;
    std::vector<RenderedGlyph> rendered = renderGlyphs(side);
    for (RenderedGlyph& character : rendered) {
        // With an ascender of 15 and a highest glyph top of 18, yAdjustment is 3: that glyph's
        // offset goes from -3 to 0, and the others move down by 3 as well.
        character.glyph.yOffset += static_cast<float>(yAdjustment);
        addGlyph(character.code, character.glyph);
    }

    // Pages fill in order, so the last glyph is on the last page.
    const int pageCount = rendered.empty() ? 0 : rendered.back().glyph.picture + 1;
    bool isSaved = true;
    std::string name = saveName;
    for (int page = 0; page < pageCount; ++page) {
        KImage image = drawPage(rendered, page, side);
        // After a failed save the remaining pages are still drawn, so the font stays usable on
        // screen.
        if (saveName.empty() || !isSaved)
            continue;
        std::string file;
        // The first page takes the name as given; each later one needs the index in it raised.
        isSaved = (page == 0 || KText::incrementIndexInName(name)) &&
                  image.encodeImage(imageFormat, file) && host::files::writeAtomic(name, file);
    }
    return isSaved;
}

// Renders the characters of the map and packs them. A character that the font cannot render gets no
// glyph.
std::vector<KTrueText::RenderedGlyph> KTrueText::renderGlyphs(int& side)
{
    Packer packer(getHeightPix() < 20 ? 256 : 512, maxPictures);
    const long ascender = getAscenderPix();

    std::vector<RenderedGlyph> rendered;
    for (const unsigned long code : g_nCharMap) {
        if (FT_Load_Char(face.get(), code, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT) != 0)
            continue;
        const FT_GlyphSlot slot = face->glyph;
        const int width = static_cast<int>(slot->bitmap.width);
        const int rows = static_cast<int>(slot->bitmap.rows);
        if (!packer.place(width, rows)) {
            KTSL::logMessage("KTrueText: %s: maximum graphics per font reached, some characters "
                             "will be missing, WARNING.",
                             fontFile.c_str());
            // The map is ascending, so the highest codes are the ones left out.
            break;
        }

        Glyph glyph;
        glyph.x1 = static_cast<float>(packer.left);
        glyph.y1 = static_cast<float>(packer.top);
        glyph.x2 = static_cast<float>(packer.left + width + 1); // with the clear edge beside it
        glyph.y2 = static_cast<float>(packer.top + rows + 1);
        glyph.advance = static_cast<float>(slot->advance.x >> 6);
        glyph.xOffset = static_cast<float>(slot->bitmap_left);
        glyph.yOffset = static_cast<float>(ascender - slot->bitmap_top);
        glyph.picture = packer.page;
        yAdjustment = std::max(yAdjustment, slot->bitmap_top - ascender);
        // The pixels are copied now because the next FT_Load_Char reuses the slot.
        rendered.push_back({code, glyph, coverage(slot->bitmap)});
    }
    side = packer.textureSide();
    return rendered;
}

KImage KTrueText::drawPage(const std::vector<RenderedGlyph>& rendered, int page, int side)
{
    KImage::Pixels pixels(std::size_t(side) * side);
    for (const auto& [code, glyph, coverage] : rendered) {
        if (glyph.picture != page)
            continue;
        // Takes off the clear edge that renderGlyphs added to x2.
        const auto left = static_cast<int>(glyph.x1), right = static_cast<int>(glyph.x2) - 1;
        auto alpha = coverage.begin();
        // The rows end when the coverage runs out, so a blank such as the space draws nothing.
        for (auto y = static_cast<int>(glyph.y1); alpha != coverage.end(); ++y)
            for (int x = left; x < right; ++x)
                pixels[std::size_t(y) * side + x] = whiteWith(*alpha++);
    }

    if (std::unique_ptr<KGraphic> picture = KTSL::createKGraphic()) {
        picture->makePictureFromArray(pixels.data(), side, side);
        picture->setTextureQuality(true);
        dress(*picture);
        // pages owns the picture; this is only a pointer to it, which is why render resets both
        // together.
        pictures[page] = picture.get();
        pages.push_back(std::move(picture));
    }
    KImage image;
    image.setPixels(side, side, true, std::move(pixels));
    return image;
}

bool KTrueText::saveFontTableAndBitmap(const std::string& tableFile, const std::string& pageFile,
                                       long imageFormat)
{
    host::files::JointWrite files; // the table says where the glyphs are on the pages
    // Renders afresh, which discards offsets set through addToYOffset.
    if (!render(pageFile, imageFormat))
        return false;

    std::ostringstream lines; // every number is a whole one
    int count = 0;
    for (const unsigned long code : g_nCharMap) {
        const Glyph* glyph = findOwnGlyph(code);
        if (!glyph)
            continue;
        // Leaves out the clear edge: a glyph 7 wide and 10 high at 2, 2 has x2 = 10 and y2 = 13,
        // and is written with right 9, bottom 12 and height 10.
        const float right = glyph->x2 - 1, bottom = glyph->y2 - 1;
        lines << code << ' ' << glyph->x1 << ' ' << glyph->y1 << ' ' << right << ' ' << bottom
              << ' ' << glyph->advance << ' ' << bottom - glyph->y1 << ' ' << glyph->picture << ' '
              << glyph->xOffset << ' ' << glyph->yOffset << '\n';
        ++count;
    }
    std::ostringstream table;
    // The header needs the count, so the lines are gathered first.
    table << "%ktext 1 " << pages.size() << ' ' << count << '\n' << lines.str();
    return host::files::writeAtomic(tableFile, table.str()) && files.commit();
}
