/*
 * Reads the image maps and their cells from an XML file when the registry is built, and answers
 * look-ups by name afterwards. Each cell goes into its map, and a cell with a name also gets a
 * pair of map pointer and cell index. The node-based containers keep those pointers valid while
 * more entries are added. After reading, a fallback pair is added that unknown names resolve to.
 * Graphics are handled separately: maps are marked as needed, and one pass then unloads, preloads
 * and loads to match the marks.
 */
#include "graphics/images/ImageMaps.h"

#include "core/files/FileNames.h"
#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "graphics/NameSearch.h"
#include "host/Engine.h"
#include "host/Log.h"

#include <algorithm>
#include <iterator>

namespace BGUI {

namespace {

// Key of the fallback in both maps and pairs. getPair looks it up without a check, so addNullPair
// must have run before the first look-up.
constexpr const char* nullName = "0null";

// For the grids of the whole file, where one short line can ask for thousands of cells.
constexpr int mostGridCellsOfAll = 200'000;

}

ImageMaps::ImageMaps()
{
    // Comes before addNullPair, so that a map or cell of the file with the fallback's name can't
    // take its place: the later entry wins in both containers. If the file can't be loaded, the
    // fallback is still added.
    readXML(Pathnames::instance().getGraphics() + "imagemaps.xml");
    addNullPair();

    loadUnloadNeeded(); // so far only those that are always needed
}

void ImageMaps::readXML(const std::string& path)
{
    XmlDocument document;
    if (!document.loadFile(path)) {
        host::log(host::LogPriority::warning, "graphics", "no image maps in " + path);
        return;
    }
    XmlElement root = document.getRoot();
    // Each call moves on to the next child and gives an empty element at the end. That is why the
    // elements that are walked through are passed as non-const.
    while (XmlElement element = root.iterateChildren("imagemap"))
        readImageMap(element);
}

void ImageMaps::readImageMap(XmlElement& element)
{
    std::string name;
    if (element.queryStringAttribute("name", name) != 0)
        return;

    // A multimap always inserts, and puts an entry behind those with an equal key. The reference
    // stays valid, and readCell stores the map's address in the pairs.
    ImageMap& map = maps.emplace(name, name)->second;

    bool alwaysNeeded = false;
    element.queryBoolAttribute("alwaysneeded", alwaysNeeded);
    map.setAlwaysNeeded(alwaysNeeded);

    // Both stay -1 when the file doesn't give a size, and setDim gets them like that.
    int width = -1;
    int height = -1;
    element.queryIntAttribute("width", width);
    element.queryIntAttribute("height", height);
    map.setDim(width, height);

    while (XmlElement child = element.iterateChildren()) {
        const std::string kind = child.getName();
        if (kind == "cell")
            readCell(child, map);
        else if (kind == "cellgrid" || kind == "cellgridpadded")
            readGrid(child, map);
        else if (kind == "fullimagecell")
            map.addFullImageCell();
    }
}

void ImageMaps::readCell(const XmlElement& element, ImageMap& map)
{
    // All four edges are required. Without one the cell is left out, and the cells after it in the
    // map move down by one index.
    int x1 = 0, y1 = 0, x2 = 0, y2 = 0;
    if (element.queryIntAttribute("x1", x1) != 0 || element.queryIntAttribute("y1", y1) != 0 ||
        element.queryIntAttribute("x2", x2) != 0 || element.queryIntAttribute("y2", y2) != 0)
        return;

    int cropOffsetX = 0;
    int cropOffsetY = 0;
    int origWidth = -1;
    int origHeight = -1;
    double scaleFromRaw = 1;
    element.queryIntAttribute("cropoffsetx", cropOffsetX);
    element.queryIntAttribute("cropoffsety", cropOffsetY);
    element.queryIntAttribute("origwidth", origWidth);
    element.queryIntAttribute("origheight", origHeight);
    element.queryDoubleAttribute("scalefromraw", scaleFromRaw);
    map.addCell(x1, y1, x2, y2, cropOffsetX, cropOffsetY, origWidth, origHeight, scaleFromRaw);

    std::string name;
    // The cell just added is the last, so its index is the count less one: the third cell gets 2.
    // If a name occurs again, even in another map, the later cell takes it over.
    if (element.queryStringAttribute("name", name) == 0)
        pairs.insert_or_assign(name, ImageMapCellPair{&map, map.getNumCells() - 1});
}

void ImageMaps::readGrid(const XmlElement& element, ImageMap& map)
{
    int width = 0;
    int height = 0;
    if (element.queryIntAttribute("width", width) != 0 ||
        element.queryIntAttribute("height", height) != 0)
        return;

    // A missing or negative number asks for as many cells as the file may still make. With 150,000
    // made, 50,000 are left, so both -1 and 60,000 become 50,000, while 12 stays 12.
    int number = -1;
    element.queryIntAttribute("number", number);
    const int cellsLeft = mostGridCellsOfAll - gridCellCount;
    if (number < 0 || number > cellsLeft)
        number = cellsLeft;

    const int cellsBefore = map.getNumCells();
    if (element.getName() == "cellgrid")
        map.cellGrid(width, height, number);
    else
        map.cellGridPadded(width, height, number);
    // Counts the cells that the map really gained, which need not be the number passed in.
    gridCellCount += map.getNumCells() - cellsBefore;
}

void ImageMaps::addNullPair()
{
    ImageMap& map = maps.emplace(nullName, nullName)->second;
    map.setNullPiece(true);
    map.addCell(0, 0, 10, 10, 0, 0, 10, 10, 1);
    // Index 0 is the cell added just above.
    pairs.insert_or_assign(nullName, ImageMapCellPair{&map, 0});
}

const ImageMapCellPair* ImageMaps::getPair(std::string_view name) const
{
    const auto found = pairs.find(name);
    if (found != pairs.end())
        return &found->second;

    // An empty name gets the fallback without a warning; other unknown names are logged at each
    // look-up.
    if (!name.empty())
        host::log(host::LogPriority::warning, "graphics", "no cell " + std::string(name));
    return &pairs.find(nullName)->second;
}

ImageMap* ImageMaps::operator[](std::string_view name)
{
    const auto [first, last] = maps.equal_range(name);
    // Equal keys stand in the order they were read, so the one before the end of the range is the
    // latest.
    return first != last ? &std::prev(last)->second : nullptr;
}

std::string ImageMaps::getName(const ImageMap* map) const
{
    // Compares addresses only and never follows the pointer, so null simply finds nothing. It
    // walks through all maps, unlike a look-up by name.
    const auto found =
        std::ranges::find_if(maps, [map](const auto& entry) { return &entry.second == map; });
    return found != maps.end() ? found->first : std::string();
}

std::string ImageMaps::getPairName(const ImageMapCellPair* pair) const
{
    const auto found =
        std::ranges::find_if(pairs, [pair](const auto& entry) { return &entry.second == pair; });
    return found != pairs.end() ? found->first : std::string();
}

const ImageMapCellPair* ImageMaps::getPairFromImageAndCell(const ImageMap* map, int cell) const
{
    const auto found = std::ranges::find_if(pairs, [map, cell](const auto& entry) {
        return entry.second.imageMap == map && entry.second.cell == cell;
    });
    return found != pairs.end() ? &found->second : nullptr;
}

void ImageMaps::getSearchedList(std::string_view search, int maxCount,
                                std::vector<const ImageMapCellPair*>& found) const
{
    // Takes the pair by reference, so that the pointer leads to the registry's own entry and not
    // to a copy.
    appendByName(pairs, search, maxCount, found,
                 [](const ImageMapCellPair& pair) { return &pair; });
}

void ImageMaps::setAllNeeded(bool needed)
{
    for (auto& [name, map] : maps)
        map.setNeeded(needed);
}

void ImageMaps::loadUnloadNeeded()
{
    std::vector<std::string> files;
    // The whole list of files is gathered before anything is loaded, so that preload gets it in
    // one call. Maps that are loaded already are not listed.
    for (auto& [name, map] : maps) {
        if (!map.getNeeded())
            map.unloadAllGraphics();
        else if (!map.getLoaded() && staysInFolder(name))
            files.push_back(Pathnames::instance().getGraphics() + name + ".png");
    }
    if (host::Engine* const engine = host::Engine::current())
        engine->textures().preload(files);

    // Needs a loop of its own, after all unloading and the preload. Without an engine there is no
    // preload, and the maps are loaded here all the same.
    for (auto& [name, map] : maps)
        if (map.getNeeded())
            map.loadAllGraphics();
}

std::uint32_t ImageMaps::getTotalPixelsInMemory() const
{
    std::uint32_t pixels = 0;
    // A loaded map of 1024 by 512 adds 524,288, however many cells it has.
    for (const auto& [name, map] : maps)
        if (map.getLoaded())
            pixels += static_cast<std::uint32_t>(map.getWidth()) * map.getHeight();
    return pixels;
}

}
