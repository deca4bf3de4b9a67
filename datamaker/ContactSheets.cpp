/*
 * Draws one overview picture per theme, showing the theme's cells in rows with their names
 * beneath. makeContactSheets finds the sources and makes one Look for all themes, and drawPage
 * turns each theme's cells into a PNG. The layout comes first, because the page's height must be
 * known before its surface can be made. It also keeps each cell's visible area, so that drawPage
 * need not search for it again.
 */
#include "datamaker/Font.h"
#include "datamaker/Makers.h"
#include "datamaker/PictureSources.h"
#include "datamaker/Problems.h"

#include <algorithm>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

constexpr const char* captionFont = "/usr/share/fonts/opentype/comic-neue/ComicNeue-Bold.otf";
constexpr int pageWidth = 1600;
constexpr int gap = 14;
constexpr int captionHeight = 16;
constexpr int captionLetter = 7; // the greatest width of a letter, in pixels

struct Place {
    int x, y;
    Area visible; // of the cell's drawing
};

// Places the cells in rows, from left to right. A row is as high as its highest cell.
std::vector<Place> layOut(const std::vector<Cell>& cells, int& pageHeight)
{
    std::vector<Place> places;
    int x = gap, y = gap, rowHeight = 0;

    for (const Cell& cell : cells) {
        const Area visible = visibleArea(cell.drawing.surface.get());
        // A cell is at least as wide as the estimate for its caption, so that neighbouring names
        // don't overlap: 10 letters reserve 70 pixels.
        const int width = std::max(visible.width, int(cell.name.size()) * captionLetter);
        // At x = 1500 a cell 90 wide would need 1604 pixels and starts a new row. The second
        // condition leaves a cell that is wider than the page at the start of its row, instead of
        // adding an empty row before it.
        if (x + width + gap > pageWidth && x > gap) {
            x = gap;
            y += rowHeight + captionHeight + gap;
            rowHeight = 0;
        }
        places.push_back({x, y, visible});
        x += width + gap;
        rowHeight = std::max(rowHeight, visible.height);
    }

    // The last row has not been added to y yet.
    pageHeight = y + rowHeight + captionHeight + gap;
    return places;
}

void drawPage(const std::vector<Cell>& cells, const fs::path& file, Problems& problems)
{
    int pageHeight = 0;
    const std::vector<Place> places = layOut(cells, pageHeight);
    const Surface page = makeSurface(pageWidth, pageHeight);
    const Painter painter(cairo_create(page.get()));
    cairo_t* cr = painter.get();

    cairo_set_source_rgb(cr, 0.45, 0.7, 0.82);
    cairo_paint(cr);
    // Cairo keeps its own reference to the face, so the font may go at the end of this statement.
    // Without the font file, the captions use cairo's default face.
    if (const Font font = openFont(captionFont))
        cairo_set_font_face(cr, font.get());
    cairo_set_font_size(cr, 12);

    for (std::size_t i = 0; i < cells.size(); ++i) {
        const auto& [x, y, visible] = places[i];
        // Shifts the drawing so that its visible corner lands on (x, y), and the rectangle then
        // cuts off the rest. With visible.x = 10 and x = 14, the surface begins at 4.
        cairo_set_source_surface(cr, cells[i].drawing.surface.get(), x - visible.x, y - visible.y);
        cairo_rectangle(cr, x, y, visible.width, visible.height);
        cairo_fill(cr);

        cairo_set_source_rgb(cr, 0, 0, 0.2);
        cairo_move_to(cr, x, y + visible.height + captionHeight - 4);
        cairo_show_text(cr, cells[i].name.c_str());
    }

    writePng(page.get(), file, problems);
}

}

void makeContactSheets(const fs::path& gamedata, const fs::path& pages, Problems& problems)
{
    const PictureSources sources = findPictures(gamedata, problems);
    const Look look(sources.look, problems);
    std::error_code error;
    fs::create_directories(pages, error);

    for (const Theme& theme : sources.themes)
        drawPage(drawCells(theme, look, problems), pages / (theme.name() + ".png"), problems);
}

}
