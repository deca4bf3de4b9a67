#include "datamaker/Font.h"
#include "datamaker/Lines.h"
#include "datamaker/Makers.h"
#include "datamaker/Output.h"
#include "datamaker/Packer.h"
#include "datamaker/Problems.h"
#include "datamaker/Surface.h"

#include <cmath>
#include <sstream>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

constexpr int largestPage = 2048;
constexpr int letterMargin = 2;   // clear pixels around each letter
constexpr double boldness = 0.04; // added to each stroke, for each pixel of a capital's height
constexpr const char* fontsFolder = "game/editabledirect/fonts";

// A bitmap font, as described by a line of "fonts.txt".
struct PictureFont {
    std::string name;
    double capitals = 0; // height of the capital letters
    double rim = 0;
    double kerning = 0; // the gap that the game adds after each letter
    fs::path from;
    std::string letters;
};

struct Letter {
    char code;
    Surface surface;
    Area visible; // its x is 0: the pen stands at the left edge
    int advance;
    int top; // from the top of the capitals down to the visible area
};

// A letter's picture begins at the pen, but the width that the game measures ends before the last
// letter's rim and without its gap. A text moved by this much stands in the middle of its width.
int shiftToMiddle(const PictureFont& font)
{
    return -int(std::lround((font.rim + font.capitals * boldness + font.kerning) / 2));
}

std::string allLetters()
{
    std::string letters;
    for (char letter = '!'; letter <= '~'; ++letter)
        letters += letter;
    return letters;
}

// Draws letters of one font and size, each on a surface of its own.
class Pen {
public:
    Pen(const PictureFont& font, cairo_font_face_t* face) : font(font), face(face)
    {
        const Surface surface = makeSurface(1, 1);
        const Painter painter(cairo_create(surface.get()));
        constexpr double trial = 100;
        size = trial * font.capitals / -measure(painter.get(), "H", trial).y_bearing;
    }

    Letter draw(char code) const
    {
        const std::string text(1, code);
        const int side = int(std::ceil(3 * size));
        Letter letter{code, makeSurface(side, side), {}, 0, 0};
        const Painter painter(cairo_create(letter.surface.get()));
        cairo_t* cr = painter.get();

        const cairo_text_extents_t extents = measure(cr, text, size);
        const double capitalTop = std::ceil(size);
        // The game cannot draw left of the pen position, so a letter that overhangs there is moved
        // right.
        const double overhang = std::max(0.0, -extents.x_bearing);
        const double weight = font.capitals * boldness;
        cairo_move_to(cr, font.rim + weight + overhang, capitalTop + font.capitals);
        cairo_text_path(cr, text.c_str());

        cairo_set_line_join(cr, CAIRO_LINE_JOIN_ROUND);
        cairo_set_line_width(cr, 2 * (font.rim + weight));
        cairo_set_source_rgb(cr, 0.09, 0.13, 0.25);
        cairo_stroke_preserve(cr);

        const auto fade = std::unique_ptr<cairo_pattern_t, Releaser<cairo_pattern_destroy>>(
            cairo_pattern_create_linear(0, capitalTop, 0, capitalTop + font.capitals));
        cairo_pattern_add_color_stop_rgb(fade.get(), 0.4, 1, 1, 1);
        cairo_pattern_add_color_stop_rgb(fade.get(), 1, 0.84, 0.89, 0.95);
        cairo_set_source(cr, fade.get());
        cairo_set_line_width(cr, 2 * weight);
        cairo_stroke_preserve(cr);
        cairo_fill(cr);

        letter.visible = visibleArea(letter.surface.get());
        letter.visible.width += letter.visible.x;
        letter.visible.x = 0;
        letter.top = letter.visible.y - int(capitalTop);
        letter.advance =
            int(std::lround(extents.x_advance + overhang + font.rim + weight - font.kerning));
        return letter;
    }

private:
    cairo_text_extents_t measure(cairo_t* cr, const std::string& text, double atSize) const
    {
        cairo_text_extents_t extents;
        cairo_set_font_face(cr, face);
        cairo_set_font_size(cr, atSize);
        cairo_text_extents(cr, text.c_str(), &extents);
        return extents;
    }

    const PictureFont& font;
    cairo_font_face_t* face; // not owned
    double size = 0;
};

void drawPictureFont(const PictureFont& font, const std::string& place, const fs::path& folder,
                     Problems& problems)
{
    const Font face = openFont(font.from);
    if (!face) {
        problems.add(font.from, "is missing: run scripts/setup");
        return;
    }

    const Pen pen(font, face.get());
    std::vector<Letter> letters;
    std::vector<Extent> extents;
    for (const char code : font.letters) {
        letters.push_back(pen.draw(code));
        const Area& visible = letters.back().visible;
        extents.push_back({visible.width + 2 * letterMargin, visible.height + 2 * letterMargin});
    }

    const std::optional<Packing> packing = pack(extents, largestPage);
    if (!packing) {
        problems.add(place, "its letters don't fit on one picture: make them smaller");
        return;
    }

    const Surface page = makeSurface(packing->sheet.width, packing->sheet.height);
    std::ostringstream table;
    const int shift = shiftToMiddle(font); // the same for every letter
    table << "# code x1 y1 x2 y2 advance height xoffset yoffset\n"
          << "32 0 0 0 0 " << pen.draw(' ').advance << " 0 " << shift << " 0\n";

    for (std::size_t i = 0; i < letters.size(); ++i) {
        const Letter& letter = letters[i];
        const int x = packing->spots[i].x + letterMargin;
        const int y = packing->spots[i].y + letterMargin;
        const int right = x + letter.visible.width - 1;
        const int bottom = y + letter.visible.height - 1;

        copyWithMargin(letter.surface.get(), letter.visible, page.get(), x, y, 0);
        table << int(letter.code) << ' ' << x << ' ' << y << ' ' << right << ' ' << bottom << ' '
              << letter.advance << ' ' << letter.visible.height << ' ' << shift << ' ' << letter.top
              << '\n';
    }

    writePng(page.get(), folder / (font.name + ".png"), problems);
    writeText(folder / (font.name + ".glyphs"), table.str(), problems);
}

// Each of the next two functions reads the rest of a line of "fonts.txt" and makes its font. It
// returns false if the line is malformed.

// outline NAME FILE
bool makeOutlineFont(Words& words, const std::string& place, const fs::path& folder,
                     Problems& problems)
{
    const std::string name(words.next());
    const fs::path from(words.next());
    if (from.empty())
        return false;

    std::error_code error;
    if (fs::exists(folder / name))
        problems.add(place, nameTaken);
    else if (!fs::copy_file(from, folder / name, error))
        problems.add(from, "cannot be copied: run scripts/setup");
    return true;
}

// picture NAME CAPITALS RIM KERNING FILE LETTERS
bool makePictureFont(Words& words, const std::string& place, const fs::path& folder,
                     Problems& problems)
{
    PictureFont font;
    font.name = words.next();
    if (!words.readNumber(font.capitals) || !words.readNumber(font.rim) ||
        !words.readNumber(font.kerning))
        return false;
    font.from = words.next();
    font.letters = words.take("all") ? allLetters() : words.next();
    if (font.letters.empty())
        return false;

    if (fs::exists(folder / (font.name + ".png")))
        problems.add(place, nameTaken);
    else
        drawPictureFont(font, place, folder, problems);
    return true;
}

}

void makeLetters(const fs::path& gamedata, const fs::path& data, Problems& problems)
{
    const fs::path folder = data / fontsFolder;
    prepareFolder(folder);

    for (const Line& line : readLines(gamedata / "letters/fonts.txt", problems)) {
        Words words(line);
        const bool understood =
            words.take("outline")
                ? makeOutlineFont(words, line.place, folder, problems)
                : words.take("picture") && makePictureFont(words, line.place, folder, problems);
        if (!understood || !words.next().empty())
            problems.add(line.place, words.notUnderstood());
    }
}

}
