/*
 * Loads a font file with FreeType and wraps it for cairo. The FreeType library is started on the
 * first call and then shared.
 */
#include "datamaker/Font.h"

#include <cairo-ft.h>

namespace datamaker {

Font openFont(const std::filesystem::path& file)
{
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    static const cairo_user_data_key_t faceOfFont = {};

    FT_Face face = nullptr;
    if (FT_New_Face(library, file.c_str(), 0, &face))
        return {};

    Font font(cairo_ft_font_face_create_for_ft_face(face, 0));
    // Cairo does not free the FreeType face itself, so the face is attached as user data and
    // released when the last reference to the font goes.
    cairo_font_face_set_user_data(font.get(), &faceOfFont, face,
                                  [](void* used) { FT_Done_Face(static_cast<FT_Face>(used)); });
    return font;
}

}
