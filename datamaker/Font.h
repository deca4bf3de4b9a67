#pragma once

#include "datamaker/Surface.h"

#include <filesystem>

namespace datamaker {

using Font = std::unique_ptr<cairo_font_face_t, Releaser<cairo_font_face_destroy>>;

// A font file to draw letters with; none when the file is missing or no font.
Font openFont(const std::filesystem::path& file);

}
