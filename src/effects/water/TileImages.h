#pragma once

#include "core/Singleton.h"
#include "graphics/images/ImageMap.h"

#include <array>

// The repeating pictures of the water's surface, and a plain white one for filled strips. They are
// loaded at the first use and stay until shutdown; each has one cell, which is selected.
class TileImages : public BGUI::Singleton<TileImages> {
public:
    BGUI::ImageMap* getWaterTile(int waterType); // null for an unknown type
    BGUI::ImageMap& getWhiteTile() { return whiteTile; }

private:
    friend class BGUI::Singleton<TileImages>;
    TileImages();
    ~TileImages() = default;

    std::array<BGUI::ImageMap, 3> waterTiles{BGUI::ImageMap("tilewatertrop"),
                                             BGUI::ImageMap("tilewatertemp"),
                                             BGUI::ImageMap("tilewaterarct")};
    BGUI::ImageMap whiteTile{"white"};
};
