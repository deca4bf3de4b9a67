/*
 * Turns a table of character records into the glyphs of a bitmap font. setFontTable keeps a copy
 * of the records, and readTable builds all glyphs anew from that copy and the settings of each
 * picture slot. The setters for offsets and kerning therefore call readTable again after a change.
 * A slot's picture is either loaded and owned here or lent by the caller.
 */
#include "platform/text/KText.h"

#include "platform/KTSL.h"
#include "platform/drawing/KGraphic.h"

#include <algorithm>
#include <charconv>

namespace {

constexpr std::size_t longestName = 254;
// Nine digits plus one still fit a 32-bit long.
constexpr std::size_t mostDigits = 9;

}

KText::KText() : KTextFace(GlyphKind::bitmap) {}

KText::KText(const std::string& pictureFile, const KFont* table) : KText()
{
    setFontTable(table);
    loadFontBitmap(pictureFile, 0);
}

KText::~KText() = default;

void KText::setFontTable(const KFont* records)
{
    table.clear();
    lineHeight = 0;
    // Stops at a null table or at the record with code 0, which isn't copied.
    for (; records && records->code != 0; ++records) {
        table.push_back(*records);
        lineHeight = std::max<long>(lineHeight, records->height);
    }
    readTable();
}

void KText::readTable()
{
    clearGlyphs();
    for (const KFont& record : table) {
        const long picture = g_bExtendedCharData ? record.picture : 0;
        // Such a record yields no glyph but stays in the table, so getCharTableIndex still finds
        // it.
        if (picture < 0 || picture >= maxPictures)
            continue;

        const Page& page = pages[picture];
        Glyph glyph;
        glyph.x1 = record.x1;
        glyph.y1 = record.y1;
        // The table's right and bottom edges are inclusive and the glyph's are exclusive: x1 = 4
        // and x2 = 11 give 4 to 12, a width of 8.
        glyph.x2 = static_cast<float>(record.x2 + 1);
        glyph.y2 = static_cast<float>(record.y2 + 1);
        glyph.advance = record.advance;
        glyph.kerning = page.kerning;
        glyph.penShift = g_bExtendedCharData ? static_cast<float>(record.xOffset) : 0;
        glyph.yOffset = page.yOffset;
        // The slot's offset counts in every case, the record's own only under this condition.
        if (g_bExtendedCharData || useYOffset)
            glyph.yOffset += static_cast<float>(record.yOffset);
        glyph.picture = static_cast<int>(picture);
        addGlyph(record.code, glyph);
    }
}

long KText::getCharTableIndex(long code) const
{
    const auto record =
        std::find_if(table.begin(), table.end(), [=](const KFont& r) { return r.code == code; });
    return record == table.end() ? -1 : record - table.begin();
}

void KText::setUseYOffset(bool use)
{
    useYOffset = use;
    readTable();
}

void KText::setYOffset(long index, long value)
{
    if (index < 0 || index >= maxPictures)
        return;
    pages[index].yOffset = static_cast<float>(value);
    readTable();
}

void KText::setGlobalKerning(long index, float value)
{
    if (index < 0 || index >= maxPictures)
        return;
    pages[index].kerning = value;
    readTable();
}

bool KText::loadFontBitmap(const std::string& file, long index)
{
    if (index < 0 || index >= maxPictures)
        return false;

    std::unique_ptr<KGraphic> picture = KTSL::createKGraphic();
    const bool isLoaded = picture && picture->loadPicture(file);
    // Must come before the ownership is stored, because setKGraphic resets the slot's owned
    // picture and would delete the new one.
    setKGraphic(picture.get(), index);
    pages[index].owned = std::move(picture);
    return isLoaded;
}

void KText::setKGraphic(KGraphic* picture, long index)
{
    if (index < 0 || index >= maxPictures)
        return;
    pictures[index] = picture;
    // Frees a picture that was loaded into this slot earlier; the new one is not owned.
    pages[index].owned.reset();
    if (picture)
        dress(*picture);
}

KGraphic* KText::getKGraphicPtr(long index) const
{
    return index >= 0 && index < maxPictures ? pictures[index] : nullptr;
}

void KText::initializeAsUnicode(long encoding)
{
    g_nKTextEncoding = encoding;
    g_bExtendedCharData = true;
}

bool KText::incrementIndexInName(std::string& name)
{
    // Without a dot, rfind gives npos and the end of the name is used.
    const std::size_t end = std::min(name.rfind('.'), name.size());
    std::size_t start = end;
    while (start > 0 && name[start - 1] >= '0' && name[start - 1] <= '9')
        --start;
    if (end - start > mostDigits)
        return false;

    // from_chars leaves this value alone when there are no digits, so "page.png" becomes
    // "page2.png". "page9.png" becomes "page10.png", while leading zeros are lost: "page007.png"
    // becomes "page8.png".
    long number = 1; // for a name without a number
    std::from_chars(name.data() + start, name.data() + end, number);
    const std::string next = name.substr(0, start) + std::to_string(number + 1) + name.substr(end);
    if (next.size() > longestName)
        return false;
    name = next;
    return true;
}
