#pragma once

#include "core/math/Colour.h"
#include "datamaker/world/Silhouettes.h"
#include "datamaker/world/levels/Draft.h"
#include "datamaker/world/levels/Ground.h"
#include "graphics/images/Cell.h"

class ElementDecoration;

namespace datamaker {

// Reads the lines of a sub-level that place pictures, and builds the walls that belong to them.
class Scenery {
public:
    Scenery(Draft& draft, Silhouettes& silhouettes) : draft(draft), silhouettes(silhouettes) {}

    void beginLayer();

    // Runs a command, or places the cell of that name. Returns false if the line is wrong.
    bool read(const std::string& name, Words& words);

private:
    // How a picture is placed.
    struct Placing {
        double size = 1; // factor on its natural size
        double turn = 0; // degrees
        bool flip = false;
        bool bears = false; // later pictures may stand on it
        bool solid = false; // it gets walls
    };

    struct Rock {
        std::string cell;
        BGUI::Vector2d pos;
        Placing placing;
    };

    // Single pictures (Scenery.cpp)
    bool setColour(Words& words);
    bool setSize(Words& words);
    bool setSink(Words& words);
    bool addTiles(Words& words);
    bool addSprinkle(Words& words);
    bool addObject(const std::string& cell, Words& words);
    void tile(const std::string& cell, double left, double top, double right, double bottom,
              double larger = 1);
    std::shared_ptr<ElementDecoration> place(const std::string& cell, const BGUI::Vector2d& pos,
                                             const Placing& placing);
    std::vector<BGUI::Outline> outlines(const std::string& cell, const BGUI::Vector2d& pos,
                                        const Placing& placing);
    static int pixelsOf(const BGUI::Cell& cell, double units); // for clipping; never negative
    WorldBox visibleBox() const; // the part of the layer that a camera inside the edges can show

    // Returns the cell's measures in the units of its drawing. Reports an unknown cell and returns null.
    const BGUI::Cell* find(const std::string& cell);
    // Returns the names of cells up to the word "solid" or the end of the line. The list is empty if one
    // of them is unknown.
    std::vector<std::string> readCells(Words& words);

    // Grounds and what stands on them (SceneryGround.cpp)
    bool setGround(Words& words);
    bool setHills(Words& words);
    bool addCover(Words& words);
    bool addRocks(Words& words);
    bool addMany(Words& words);
    bool addClumps(Words& words);
    void addClump(double count, double left, double right, std::vector<std::string>& cells);
    void addRow(std::vector<std::string>& cells, double depth, std::vector<Rock>& rocks);
    void fillBelow(const Ground& above, const std::string& cell, double depth);
    void addGroundWalls();
    void stand(const std::string& cell, double x, double sunk, const Placing& placing);

    // Lines in any direction (SceneryLine.cpp)
    bool setLine(Words& words);
    bool addFill(Words& words);
    bool addStrip(Words& words);
    void layAlong(const BGUI::Outline& way, const std::string& cell, double above, double under,
                  double over);
    bool addBoulders(Words& words);
    bool addWall(Words& words);
    void addWallsAlongLine(double thickness, int type);
    bool isLineClosed() const { return !line.empty() && line.front() == line.back(); }

    static constexpr double usualSink = 16; // how deep plants and objects stand in the ground
    static constexpr double overlap = 2;    // of neighbouring tiles, so that no gap can be seen
    static constexpr double fillSize = 2;   // enlarges the pictures that fill a ground

    Draft& draft;
    Silhouettes& silhouettes;
    std::map<std::string, BGUI::Cell> cellsInUnits;
    Ground ground;
    std::vector<Ground> covered; // what has been drawn in the layer with `cover`
    Ground surface;              // the upper side of the ground and of all rocks that lie on it
    BGUI::Outline line;          // a closed one ends with its first point
    BGUI::Colour colour;         // of the pictures that follow in the layer
    double size = 1;             // of the pictures that follow in the layer
    double sink = usualSink;     // how deep they stand in the ground
};

}
