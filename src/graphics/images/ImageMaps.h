#pragma once

#include "core/Singleton.h"
#include "graphics/images/ImageMap.h"
#include "graphics/images/ImageMapCellPair.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace BGUI {

class XmlElement;

// Every picture of the game's art and every cell in it that has a name, read from "imagemaps.xml" in
// the graphics folder. Everything refers to art by cell name. Maps and pairs live until the registry
// is deleted, so plain pointers to them are safe.
//
// Pictures that aren't always needed are loaded in passes: mark the maps that the next screen needs,
// then call loadUnloadNeeded.
class ImageMaps : public Singleton<ImageMaps> {
public:
    // Never returns null. An unknown name gives the pair "0null", whose map draws nothing.
    const ImageMapCellPair* getPair(std::string_view name) const;
    const auto& getPairs() const { return pairs; } // by name
    bool pairExists(std::string_view name) const { return pairs.contains(name); }
    bool imageMapCellExists(std::string_view name) const { return pairExists(name); }

    static ImageMap* get(std::string_view name) { return instance()[name]; }
    ImageMap* operator[](std::string_view name); // none when unknown

    // These return an empty name for something that is not registered.
    std::string getName(const ImageMap* map) const;
    std::string getPairName(const ImageMapCellPair* pair) const;

    // Returns the first matching pair in name order, or null.
    const ImageMapCellPair* getPairFromImageAndCell(const ImageMap* map, int cell) const;

    // Appends pairs in name order, first those whose name begins with the text, then those that
    // contain it. Stops as soon as the list is longer than maxCount.
    void getSearchedList(std::string_view search, int maxCount,
                         std::vector<const ImageMapCellPair*>& found) const;

    void setAllNeeded(bool needed); // maps that are always needed stay so
    void loadUnloadNeeded(); // unloads first, so that old and new are never in memory together
    std::uint32_t getTotalPixelsInMemory() const;

private:
    friend class Singleton<ImageMaps>;
    ImageMaps();
    ~ImageMaps() = default;

    void readXML(const std::string& path);
    void readImageMap(XmlElement& element);
    void readCell(const XmlElement& element, ImageMap& map);
    void readGrid(const XmlElement& element, ImageMap& map);
    void addNullPair();

    // If several maps have one name, a look-up finds the last one read. The others keep their
    // cells.
    std::multimap<std::string, ImageMap, std::less<>> maps;
    std::map<std::string, ImageMapCellPair, std::less<>> pairs;
    int gridCellCount = 0; // made while the file is read
};

}
