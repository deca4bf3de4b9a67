/*
 * Turns a text file into the glyph array that a bitmap font is built from.
 */
#include "graphics/text/GlyphTable.h"

#include "core/files/FileNames.h"
#include "host/Files.h"
#include "host/Log.h"

#include <sstream>

namespace BGUI {

std::vector<KFont> readGlyphTable(const std::string& picture)
{
    const std::string path = stripExtension(picture) + ".glyphs";
    std::istringstream file(host::files::read(path));

    std::vector<KFont> table;
    for (std::string line; std::getline(file, line);) {
        std::istringstream numbers(line);
        KFont glyph;
        numbers >> glyph.code >> glyph.x1 >> glyph.y1 >> glyph.x2 >> glyph.y2 >> glyph.advance >>
            glyph.height >> glyph.xOffset >> glyph.yOffset;
        // A line with fewer than nine numbers, or one that begins with "#", leaves the stream
        // failed and adds nothing.
        if (numbers && glyph.code > 0)
            table.push_back(glyph);
    }
    if (table.empty())
        host::log(host::LogPriority::warning, "graphics", "no glyphs in " + path);
    // Added even to an empty table: loadBitmapFont reads the first record and hands KText a bare
    // pointer without a count.
    table.push_back({});
    return table;
}

}
