/*
 * Lists the drawings to be made into pictures, and later draws the cells of one theme from that
 * list. findPictures walks the folders and passes each name through Names; drawCells takes a theme
 * it returned and renders it. Both report errors to the given Problems and carry on, so the caller
 * must look there before using the result.
 */
#include "datamaker/PictureSources.h"

#include "datamaker/Lines.h"
#include "datamaker/Problems.h"

#include <algorithm>
#include <map>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

std::vector<fs::path> drawingsIn(const fs::path& folder)
{
    std::vector<fs::path> found = entriesOf(folder);
    // The shared file is an .svg too, but it is no picture of its own.
    std::erase_if(found, [](const fs::path& file) {
        return file.extension() != ".svg" || file.filename() == Look::sharedFile;
    });
    return found;
}

std::vector<CellSource> cellsIn(const fs::path& folder)
{
    std::vector<CellSource> cells;
    for (const fs::path& file : drawingsIn(folder)) {
        // A file with parts "a" and "b" gives two cells and none for the whole. A file without
        // parts gives one cell with an empty part, which is named after the file.
        const std::vector<std::string> parts = Look::partsOf(file);
        if (parts.empty())
            cells.push_back({file});
        for (const std::string& part : parts)
            cells.push_back({file, part});
    }
    return cells;
}

bool isPlainName(const std::string& name)
{
    return std::ranges::all_of(
        name, [](char c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '_'; });
}

// Names that the game looks up must be plain and must not repeat.
class Names {
public:
    explicit Names(Problems& problems) : problems(problems) {}

    void take(const fs::path& source) { take(source, source.stem().string()); }

    void take(const fs::path& source, const std::string& name)
    {
        if (!isPlainName(name))
            problems.add(source, "rename it: the game's names are of a-z, 0-9 and _ only");

        // If the name is taken, emplace keeps the first source, so later ones are reported against
        // it.
        const auto [first, isNew] = taken.emplace(name, source);
        if (!isNew)
            problems.add(source, "shares the name " + name + " with " + first->second.string() +
                                     ": rename or remove one of them");
    }

private:
    Problems& problems;
    std::map<std::string, fs::path> taken;
};

}

PictureSources findPictures(const fs::path& gamedata, Problems& problems)
{
    const fs::path folder = gamedata / "pictures";
    PictureSources sources{folder / "look.svg", drawingsIn(folder / "whole"), {}};
    // A whole drawing and a theme may not share a name, because both become NAME.png in one
    // folder. A cell may be named like a picture.
    Names pictures(problems), cells(problems);

    for (const fs::path& picture : sources.whole)
        pictures.take(picture);

    for (const char* group : {"always", "levels"}) {
        const std::vector<fs::path> themes = entriesOf(folder / group);
        if (themes.empty())
            problems.add(folder / group, "holds no drawings: bring the folder back");
        for (const fs::path& theme : themes) {
            if (!fs::is_directory(theme))
                problems.add(theme, "belongs to no theme: move it to a folder beside it");
            pictures.take(theme);
            // The std::string makes this compare text, not pointers.
            sources.themes.push_back({theme, cellsIn(theme), group == std::string("always")});
        }
    }

    // One Names sees the cells of all themes, so a name may not repeat in another theme either.
    for (const Theme& theme : sources.themes)
        for (const CellSource& cell : theme.cells)
            cells.take(cell.file, cell.name());

    return sources;
}

std::vector<Cell> drawCells(const Theme& theme, const Look& look, Problems& problems)
{
    // Drawings that fail are left out, so indexes here may differ from those in theme.cells.
    std::vector<Cell> cells;
    for (const CellSource& cell : theme.cells)
        if (auto drawing = look.draw(cell.file, problems, cell.part))
            cells.push_back({cell.name(), std::move(*drawing)});
    return cells;
}

}
