#pragma once

#include "datamaker/Surface.h"

#include <filesystem>

namespace datamaker {

using Font = std::unique_ptr<cairo_font_face_t, Releaser<cairo_font_face_destroy>>;

// Opens a font file. Returns null if the file is missing or is not a font.
Font openFont(const std::filesystem::path& file);

}
