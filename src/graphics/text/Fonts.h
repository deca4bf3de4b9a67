#pragma once

#include "core/Singleton.h"
#include "graphics/text/Font.h"

#include <array>
#include <memory>
#include <string>

namespace BGUI {

// The fonts of the game by slot. Several slots may share one font.
//   0 comics   1, 3, 8 small   2 windows (the default)   4 empty   5 tiny   6 titles
//   7 subtitles   9 buttons
class Fonts : public Singleton<Fonts> {
public:
    // Never none: the empty slot and a slot outside the table give a font that draws nothing.
    Font* getFont(int slot);

    // "comic", "normal", "bigger", "smaller", "title_font", "button_font", "subtitle_font"; any
    // other name is "normal".
    Font* getFont(const std::string& name);

    // For the first loading screen, which needs its title before the others are there.
    static std::unique_ptr<Font> createTitleFont();

    static void convertLitteraToTSL() {} // glyph tables come with their pictures

private:
    friend class Singleton<Fonts>;
    Fonts();

    std::array<std::shared_ptr<Font>, 10> fonts;
    Font empty;
};

}
