#pragma once

#include "core/math/Colour.h"
#include "datamaker/Lines.h"
#include "datamaker/world/Ground.h"
#include "datamaker/world/Silhouettes.h"
#include "graphics/images/Cell.h"
#include "world/ElementEngine.h"
#include "world/Level.h"

#include <memory>
#include <random>
#include <string>
#include <vector>

class ElementDecoration;

namespace datamaker {

class Problems;

// Builds a sub-level from the lines of its description, layer by layer from the back, as a person does
// in the level editor.
class LevelBuilder {
public:
    LevelBuilder(Level& level, Silhouettes& silhouettes, Problems& problems)
        : level(level),
          silhouettes(silhouettes),
          problems(problems)
    {}

    void add(const Line& line);

private:
    // What stands first in a line. Everything else is a cell.
    struct Command {
        std::string_view name;
        bool (LevelBuilder::*run)(Words& words); // false when it doesn't understand them
        bool needsLayer = true;
    };
    static const Command commands[];

    bool setEdges(Words& words);
    bool setGrowth(Words& words);
    bool setColour(Words& words);
    bool setSize(Words& words);
    bool addWater(Words& words);
    bool addLayer(Words& words);
    bool addPass(Words& words);
    bool addBorder(Words& words);
    bool addStart(Words& words);
    bool setGround(Words& words);
    bool addCover(Words& words);
    bool addRocks(Words& words);
    bool addArea(Words& words);
    bool addMany(Words& words);
    bool addObject(const std::string& cell, Words& words);

    // How a picture is placed.
    struct Placing {
        double size = 1; // of its natural one
        double turn = 0; // degrees
        bool flip = false;
        bool bears = false; // what follows may stand on it
        bool solid = false; // and nobody swims through it
    };

    struct Rock {
        std::string cell;
        BGUI::Vector2d pos;
        Placing placing;
    };

    // The cell's measures; none, and a problem, when there is no such cell.
    const BGUI::Cell* find(const std::string& cell); // its sizes are in art units
    // The names up to the word "solid" or the line's end; none when one of them is unknown.
    std::vector<std::string> readCells(Words& words);

    void addRow(std::vector<std::string>& cells, double depth, std::vector<Rock>& rocks);
    void fillGround(const std::string& cell, double depth);
    void addGroundWalls();
    void tile(const std::string& cell, double left, double top, double right, double bottom,
              double larger = 1);
    void stand(const std::string& cell, double x, double sunk, const Placing& placing);
    std::shared_ptr<ElementDecoration> place(const std::string& cell, const BGUI::Vector2d& pos,
                                             const Placing& placing);
    std::vector<BGUI::Outline> outlines(const std::string& cell, const BGUI::Vector2d& pos,
                                        const Placing& placing);
    void addWall(const BGUI::Outline& corners, int type);

    template <class Kind>
    std::shared_ptr<Kind> make(const BGUI::Vector2d& pos);

    double between(double low, double high); // a random number
    int frontLayer() const { return level.getElementEngine()->getNumLayers() - 1; }

    Level& level;
    Silhouettes& silhouettes;
    std::map<std::string, BGUI::Cell> cellsInUnits;
    Problems& problems;
    std::string linePlace;
    Ground ground;
    Ground surface;      // of the ground and of what lies there: things stand on it
    BGUI::Colour colour; // of the pictures that follow in the layer
    double size = 1;     // of the pictures that follow in the layer
    std::mt19937 random; // the same in each build
};

}
