/*
 * Creates the game's fonts and finds them by slot or name. The constructor picks sizes by language
 * and screen and lets several slots share one font, so a colour or kerning set through one slot
 * shows in the others that share it. Both lookups end in the slot version, which falls back to an
 * empty font.
 */
#include "graphics/text/Fonts.h"

#include "core/Display.h"
#include "core/files/Pathnames.h"
#include "core/text/Languages.h"
#include "profile/Options.h"

namespace BGUI {

namespace {

bool isInternational()
{
    return Languages::instance().useInternationalFont() || Languages::instance().useJapaneseFont();
}

// Our font file has a correct baseline at every size, so no glyph needs its own y offset.
std::shared_ptr<Font> makeOutlineFont(int points)
{
    auto font = std::make_shared<Font>();
    font->loadTrueTypeFont(
        isInternational() ? std::string() : Pathnames::instance().getFonts() + "ar.ttf", 0);
    // Has to follow the loading, since setHeightPt does nothing without an outline face.
    font->setHeightPt(points);
    font->setColour(0, 0, 0, 1);
    return font;
}

// Bitmap fonts have a picture for each size class of the display.
struct BitmapFont {
    const char* halfSize;
    const char* normal;
    const char* doubleSize;
    // In pixels of the chosen picture: the title's 6 at double size is drawn at half scale and
    // looks like the normal 3.
    std::array<int, 3> kerning; // in the same order
    // In screen pixels, so one value serves every size class.
    int lineHeight;
};
constexpr BitmapFont titleFont = {"title21.png", "title42.png", "title84.png", {1, 3, 6}, 40};
constexpr BitmapFont buttonFont = {"button25.png", "button50.png", "button100.png", {1, 2, 4}, 20};

std::unique_ptr<Font> makeBitmapFont(const BitmapFont& from)
{
    const char* picture = from.normal;
    int kerning = from.kerning[1];
    if (display.isDoubleSize) {
        picture = from.doubleSize;
        kerning = from.kerning[2];
    } else if (display.isHalfSize) {
        picture = from.halfSize;
        kerning = from.kerning[0];
    }

    auto font = std::make_unique<Font>();
    font->loadBitmapFont(Pathnames::instance().getFonts() + picture, kerning);
    font->setUseOffsetY(true);
    font->setHeightPix(from.lineHeight);
    font->setColour(0, 0, 0, 1);
    return font;
}

}

Fonts::Fonts()
{
    const bool international = isInternational();

    // The order matters: a slot that copies another must come after it, as menu after smaller and
    // smallButton after menu. The slot `bigger` is left null.
    at(FontSlot::normal) = makeOutlineFont(international ? 14 : 17);
    at(FontSlot::comic) = Options::isIPodIPhone()
                              ? at(FontSlot::normal)
                              : makeOutlineFont(Options::instance().useSmallScreen() ? 9 : 11);
    at(FontSlot::smaller) = international ? at(FontSlot::normal) : makeOutlineFont(12);
    at(FontSlot::menu) = at(FontSlot::smaller);
    at(FontSlot::tiny) = makeOutlineFont(8);
    at(FontSlot::title) = createTitleFont();
    at(FontSlot::subtitle) = makeOutlineFont(international ? 16 : 18);
    at(FontSlot::smallButton) = at(FontSlot::menu);
    at(FontSlot::button) = international ? at(FontSlot::subtitle) : makeBitmapFont(buttonFont);
}

Font* Fonts::getFont(FontSlot slot)
{
    // The range is tested before at(), which does not check its index. A negative slot turns into
    // a huge unsigned number and fails the test too.
    const bool exists = static_cast<std::size_t>(slot) < fonts.size() && at(slot);
    return exists ? at(slot).get() : &empty;
}

Font* Fonts::getFont(const std::string& name)
{
    constexpr struct {
        const char* name;
        FontSlot slot;
    } slots[] = {
        {"comic", FontSlot::comic},       {"bigger", FontSlot::bigger},
        {"smaller", FontSlot::smaller},   {"title_font", FontSlot::title},
        {"button_font", FontSlot::title}, {"subtitle_font", FontSlot::subtitle},
    };
    for (const auto& entry : slots)
        if (name == entry.name)
            return getFont(entry.slot);
    return getFont(FontSlot::normal);
}

std::unique_ptr<Font> Fonts::createTitleFont()
{
    // Builds a new font at each call, so a caller's title font is not the one in the table.
    return makeBitmapFont(titleFont);
}

}
