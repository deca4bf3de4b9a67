#pragma once

#include "core/Singleton.h"
#include "graphics/text/Font.h"
#include "graphics/text/FontSlot.h"

#include <array>
#include <memory>
#include <string>

namespace BGUI {

// The fonts of the game, loaded once and looked up by slot or by name.
class Fonts : public Singleton<Fonts> {
public:
    // Never null: an empty slot and a slot outside the table give a font that draws nothing.
    Font* getFont(FontSlot slot);

    // "comic", "normal", "bigger", "smaller", "title_font" or "subtitle_font". "button_font" is the
    // title's font too, not that of buttons. Any other name is "normal".
    Font* getFont(const std::string& name);

    // For the first loading screen, which needs its title before the others are there.
    static std::unique_ptr<Font> createTitleFont();

    static void convertLitteraToTSL() {} // glyph tables come with their pictures

private:
    friend class Singleton<Fonts>;
    Fonts();
    std::shared_ptr<Font>& at(FontSlot slot) { return fonts[static_cast<std::size_t>(slot)]; }

    std::array<std::shared_ptr<Font>, 10> fonts;
    Font empty;
};

}
