#include "datamaker/Core.h"
#include "datamaker/Lines.h"
#include "datamaker/Makers.h"
#include "datamaker/Output.h"
#include "datamaker/Packer.h"
#include "datamaker/PictureSources.h"
#include "datamaker/Problems.h"

#include <algorithm>
#include <functional>
#include <future>
#include <set>
#include <sstream>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

constexpr int largestSheet = 2048;
constexpr int cellMargin = 4; // pixels around each cell, so that mip maps don't mix neighbours
constexpr const char* graphicsFolder = "game/built/graphics";
constexpr const char* recordsFolder = "picturerecords"; // see Records

// The result of one job: its text for "imagemaps.xml" and its errors.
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
    xml << "        <cell name=\"" << escapedForXml(cell.name) << "\" x1=\"" << spot.x << "\" y1=\""
        << spot.y << "\" x2=\"" << spot.x + area.width << "\" y2=\"" << spot.y + area.height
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
        extents.push_back({area.width + 2 * cellMargin, area.height + 2 * cellMargin});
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
    xml << "    <imagemap name=\"" << escapedForXml(theme.name()) << "\" alwaysneeded=\""
        << std::boolalpha << theme.alwaysNeeded << "\" width=\"" << width << "\" height=\""
        << height << "\">\n";

    for (std::size_t i = 0; i < cells.size(); ++i) {
        const Spot spot{packing->spots[i].x + cellMargin, packing->spots[i].y + cellMargin};
        copyWithMargin(cells[i].drawing.surface.get(), areas[i], sheet.get(), spot.x, spot.y,
                       cellMargin);
        describe(cells[i], areas[i], spot, xml);
    }

    xml << "    </imagemap>\n";
    made.imageMap = xml.str();
    writePng(sheet.get(), graphics / (theme.name() + ".png"), made.problems);
    return made;
}

// Writes NAME.png, and NAME.xml, which describes it as a chunked picture. A picture that is wider
// than a sheet is cut into equal parts, which lie one below the other; the game can load such a
// picture only by its description.
void writeChunked(const Drawing& drawing, const std::string& name, const fs::path& graphics,
                  Problems& problems)
{
    const int width = drawing.width();
    const int height = drawing.height();
    const int usable = largestSheet - 2 * cellMargin;
    const int parts = width <= largestSheet ? 1 : (width + usable - 1) / usable;
    const int partWidth = (width + parts - 1) / parts;
    const int border = parts == 1 ? 0 : cellMargin;
    const Surface sheet = makeSurface(partWidth + 2 * border, parts * (height + 2 * border));

    std::ostringstream xml;
    xml << "<chunkedimage width=\"" << width << "\" height=\"" << height << "\">\n"
        << "    <file name=\"" << name << "\">\n";
    for (int i = 0; i < parts; ++i) {
        const Area part{i * partWidth, 0, std::min(partWidth, width - i * partWidth), height};
        const int top = i * (height + 2 * border) + border;
        copyWithMargin(drawing.surface.get(), part, sheet.get(), border, top, border);
        xml << "        <chunk srcX1=\"" << border << "\" srcY1=\"" << top << "\" srcX2=\""
            << border + part.width << "\" srcY2=\"" << top + height << "\" dstX=\"" << part.x
            << "\" dstY=\"0\" />\n";
    }
    xml << "    </file>\n</chunkedimage>\n";
    writePng(sheet.get(), graphics / (name + ".png"), problems);
    writeText(graphics / (name + ".xml"), xml.str(), problems);
}

Made makeWhole(const fs::path& file, const Look& look, const fs::path& graphics)
{
    Made made;
    if (const auto drawing = look.drawPage(file, made.problems))
        writeChunked(*drawing, file.stem().string(), graphics, made.problems);
    return made;
}

// Remembers from which sources each picture was made, so that only changed ones are drawn again. A
// record is a file that holds a hash of the sources and then the picture's text for "imagemaps.xml".
class Records {
public:
    // The program counts as a source of every picture.
    Records(const fs::path& data, const fs::path& look)
        : graphics(data / graphicsFolder),
          records(data / recordsFolder),
          common(hashOf(contentOf("/proc/self/exe") + contentOf(look)))
    {
        std::error_code error; // a failure is reported when the first file is written
        fs::create_directories(graphics, error);
        fs::create_directories(records, error);
    }

    // Calls `make` unless the picture of this name was made from the same sources.
    Made update(const std::string& name, const std::vector<fs::path>& sources,
                const std::function<Made()>& make) const
    {
        std::string content = common;
        for (const fs::path& source : sources) {
            content += source.string() + contentOf(source);
            for (const fs::path& borrowed : Look::borrowedBy(source))
                content += contentOf(borrowed);
        }
        const std::string hash = hashOf(content);

        const std::string record = contentOf(records / name);
        if (record.starts_with(hash) && fs::exists(graphics / (name + ".png")))
            return {record.substr(hash.size())};

        std::error_code error;
        fs::remove(records / name, error); // the making may fail half way
        Made made = make();
        if (made.problems.none())
            writeText(records / name, hash + made.imageMap, made.problems);
        return made;
    }

    void removeAllBut(const std::set<std::string>& names) const
    {
        std::error_code error;
        for (const fs::path& folder : {graphics, records})
            for (const fs::path& file : entriesOf(folder))
                if (!names.contains(file.stem().string()))
                    fs::remove_all(file, error);
    }

private:
    static std::string hashOf(const std::string& content)
    {
        return std::to_string(std::hash<std::string>()(content)) + "\n";
    }

    fs::path graphics, records;
    std::string common;
};

}

void makePictures(const fs::path& gamedata, const fs::path& data, Problems& problems)
{
    const PictureSources sources = findPictures(gamedata, problems);
    const Look look(sources.look, problems);
    if (!problems.none())
        return;

    const fs::path graphics = data / graphicsFolder;
    const Records records(data, sources.look);
    std::set<std::string> names;
    std::vector<std::future<Made>> jobs;
    const auto start = [&](const std::string& name, const std::vector<fs::path>& files,
                           const std::function<Made()>& make) {
        names.insert(name);
        jobs.push_back(std::async(std::launch::async, [&records, name, files, make] {
            const Core core;
            return records.update(name, files, make);
        }));
    };
    for (const fs::path& file : sources.whole)
        start(file.stem().string(), {file, file.parent_path() / Look::sharedFile},
              [&] { return makeWhole(file, look, graphics); });
    for (const Theme& theme : sources.themes)
        start(theme.name(), entriesOf(theme.folder),
              [&] { return makeSheet(theme, look, graphics); });
    records.removeAllBut(names);

    std::string imageMaps = "<imagemaps>\n";
    for (std::future<Made>& job : jobs) {
        const Made made = job.get();
        imageMaps += made.imageMap;
        problems.add(made.problems);
    }
    writeText(graphics / "imagemaps.xml", imageMaps + "</imagemaps>\n", problems);
}

}
