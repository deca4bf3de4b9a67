#pragma once

#include "datamaker/world/levels/Cast.h"
#include "datamaker/world/levels/Draft.h"
#include "datamaker/world/levels/Scenery.h"

namespace datamaker {

// Builds a sub-level from the plain lines of its source, layer by layer from the back. It reads the
// lines about layers, water and edges itself, and passes the others to the scenery and the cast.
class LevelBuilder {
public:
    LevelBuilder(Level& level, const Plan& plan, Silhouettes& silhouettes, Problems& problems);

    void add(const Line& line);
    [[nodiscard]] bool finish(); // returns false if the sub-level has no start

    const Larder& getLarder() const { return cast.getLarder(); }

private:
    bool run(const std::string& name, Words& words);

    bool setEdges(Words& words) { return readBox(words, level.edges); }
    bool setGrowth(Words& words) { return words.readNumber(level.growthRate); }
    bool setSeed(Words& words);
    bool addLayer(Words& words);
    bool addCreatureLayer(Words& words);
    bool addPass(Words& words);
    bool addWater(Words& words);
    bool addBorder(Words& words);
    Layer& beginLayer(const std::string& name);

    Level& level;
    Draft draft;
    Scenery scenery;
    Cast cast;
};

}
