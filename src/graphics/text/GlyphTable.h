#pragma once

#include "platform/text/KText.h"

#include <string>
#include <vector>

namespace BGUI {

// Reads the glyphs of a bitmap font from the text file beside its picture: "title.png" has
// "title.glyphs". A glyph is a line of whole numbers: code x1 y1 x2 y2 advance height xoffset
// yoffset. "#" begins a comment, and malformed lines are skipped. The table always ends with a
// terminating record.
std::vector<KFont> readGlyphTable(const std::string& picture);

}
