#pragma once

#include "datamaker/Surface.h"

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace datamaker {

class Problems;

// An SVG drawing as pixels. The viewBox is the drawing's own size, in the game's art units; a width
// on the root element asks for more or fewer pixels than units.
struct Drawing {
    Surface surface;
    double scaleFromRaw = 1; // pixels for each unit

    int width() const { return cairo_image_surface_get_width(surface.get()); }
    int height() const { return cairo_image_surface_get_height(surface.get()); }
};

// The styles and filters of "look.svg", which every drawing may use. They give all pictures the
// same light and outline. Definitions for the drawings of one folder are in that folder's
// "shared.svg".
class Look {
public:
    static constexpr const char* sharedFile = "shared.svg";

    Look(const std::filesystem::path& file, Problems& problems);

    // The names of the file's groups `<g data-cell="NAME">`, each of which is a cell of its own.
    static std::vector<std::string> partsOf(const std::filesystem::path& file);

    // The drawings that the file includes with `<g data-from="FILE"/>`, directly or through another
    // drawing.
    static std::vector<std::filesystem::path> borrowedBy(const std::filesystem::path& file);

    // Draws the file; with the name of a part, the other parts are hidden.
    std::optional<Drawing> draw(const std::filesystem::path& file, Problems& problems,
                                const std::string& part = {}) const
    {
        return draw(file, problems, part, false);
    }

    // Draws a file that shows other drawings at a smaller size. A filter's thin lines get dotted there,
    // so a small page is drawn twice as large and then reduced.
    std::optional<Drawing> drawPage(const std::filesystem::path& file, Problems& problems) const;

private:
    std::optional<Drawing> draw(const std::filesystem::path& file, Problems& problems,
                                const std::string& part, bool isPage) const;

    std::string definitions; // the SVG elements inside the file's root
};

}
