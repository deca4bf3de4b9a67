#include "datamaker/Makers.h"
#include "datamaker/Output.h"
#include "datamaker/Packer.h"
#include "datamaker/PictureSources.h"
#include "datamaker/Problems.h"

#include <algorithm>
#include <future>
#include <sstream>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

constexpr int largestSheet = 2048;
constexpr int margin = 4; // pixels around each cell; smaller copies of the sheet blend them
constexpr const char* graphicsFolder = "game/built/graphics";

// What one job made: the text for "imagemaps.xml" and what went wrong.
struct Made {
    std::string imageMap;
    Problems problems;
};

// Widgets stretch and tile the cells of menus and effects, so these keep their empty borders.
// The others are cut to what is visible and one clear pixel around it, which smooths their edge.
Area areaToPack(const Theme& theme, const Drawing& drawing)
{
    if (theme.alwaysNeeded)
        return {0, 0, drawing.width(), drawing.height()};

    const Area visible = visibleArea(drawing.surface.get());
    const int left = std::max(visible.x - 1, 0);
    const int top = std::max(visible.y - 1, 0);
    const int right = std::min(visible.x + visible.width + 1, drawing.width());
    const int bottom = std::min(visible.y + visible.height + 1, drawing.height());
    return {left, top, right - left, bottom - top};
}

void describe(const Cell& cell, const Area& area, Spot spot, std::ostream& xml)
{
    xml << "        <cell name=\"" << cell.name << "\" x1=\"" << spot.x << "\" y1=\"" << spot.y
        << "\" x2=\"" << spot.x + area.width << "\" y2=\"" << spot.y + area.height
        << "\" cropoffsetx=\"" << area.x << "\" cropoffsety=\"" << area.y << "\" origwidth=\""
        << cell.drawing.width() << "\" origheight=\"" << cell.drawing.height()
        << "\" scalefromraw=\"" << cell.drawing.scaleFromRaw << "\" />\n";
}

Made makeSheet(const Theme& theme, const Look& look, const fs::path& graphics)
{
    Made made;
    const std::vector<Cell> cells = drawCells(theme, look, made.problems);

    std::vector<Area> areas;
    std::vector<Extent> extents;
    for (const Cell& cell : cells) {
        const Area area = areaToPack(theme, cell.drawing);
        areas.push_back(area);
        extents.push_back({area.width + 2 * margin, area.height + 2 * margin});
    }

    const std::optional<Packing> packing = pack(extents, largestSheet);
    if (!packing) {
        made.problems.add(theme.folder, "holds more than fits on a sheet of 2048 x 2048: move some "
                                        "drawings to a new folder beside it");
        return made;
    }

    const auto [width, height] = packing->sheet;
    const Surface sheet = makeSurface(width, height);
    std::ostringstream xml;
    xml << "    <imagemap name=\"" << theme.name() << "\" alwaysneeded=\"" << std::boolalpha
        << theme.alwaysNeeded << "\" width=\"" << width << "\" height=\"" << height << "\">\n";

    for (std::size_t i = 0; i < cells.size(); ++i) {
        const Spot spot{packing->spots[i].x + margin, packing->spots[i].y + margin};
        copyWithMargin(cells[i].drawing.surface.get(), areas[i], sheet.get(), spot.x, spot.y,
                       margin);
        describe(cells[i], areas[i], spot, xml);
    }

    xml << "    </imagemap>\n";
    made.imageMap = xml.str();
    writePng(sheet.get(), graphics / (theme.name() + ".png"), made.problems);
    return made;
}

Made makeWhole(const fs::path& file, const Look& look, const fs::path& graphics)
{
    Made made;
    if (const auto drawing = look.draw(file, made.problems))
        writePng(drawing->surface.get(), graphics / (file.stem().string() + ".png"), made.problems);
    return made;
}

}

void makePictures(const fs::path& gamedata, const fs::path& data, Problems& problems)
{
    const PictureSources sources = findPictures(gamedata, problems);
    const Look look(sources.look, problems);
    if (!problems.none())
        return;

    const fs::path graphics = data / graphicsFolder;
    prepareFolder(graphics);
    std::vector<std::future<Made>> jobs;
    for (const fs::path& file : sources.whole)
        jobs.push_back(std::async(std::launch::async, makeWhole, file, std::cref(look), graphics));
    for (const Theme& theme : sources.themes)
        jobs.push_back(
            std::async(std::launch::async, makeSheet, std::cref(theme), std::cref(look), graphics));

    std::string imageMaps = "<imagemaps>\n";
    for (std::future<Made>& job : jobs) {
        const Made made = job.get();
        imageMaps += made.imageMap;
        problems.add(made.problems);
    }
    writeText(graphics / "imagemaps.xml", imageMaps + "</imagemaps>\n", problems);
}

}
