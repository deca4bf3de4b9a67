#pragma once

#include "core/math/Outline.h"
#include "core/math/Path.h"
#include "datamaker/Lines.h"
#include "datamaker/Problems.h"
#include "world/ElementEngine.h"
#include "world/Level.h"

#include <algorithm>
#include <map>
#include <memory>
#include <random>
#include <span>
#include <string>
#include <vector>

class ShapedElement;

namespace datamaker {

// The sub-level that is being built. The scenery and the cast share it, together with the current line
// of the source, that line's random numbers, and the walls so far.
class Draft {
public:
    static constexpr double wallThickness = 200; // of solid ground and of the border

    Draft(Level& level, Problems& problems) : level(level), problems(problems) {}

    // Random numbers depend only on the seed and the line's words, so an edit changes no other line.
    void beginLine(const Line& line);
    void addToSeed(std::string_view text) { seed += text; }
    double between(double low, double high);

    // Reports a problem with the current line, unless it has one already. Returns false.
    bool fail(const std::string& faultAndRemedy);

    bool hasFaults() const { return !problems.none(); }

    // These serve problems with a line that show only after later lines have been read.
    const std::string& getLinePlace() const { return linePlace; }
    void failAt(const std::string& place, const std::string& faultAndRemedy);

    int frontLayer() const { return level.getElementEngine()->getNumLayers() - 1; }

    // Both put the element in front of all others in its layer.
    void add(const std::shared_ptr<Element>& element, int layer);
    template <class Kind>
    std::shared_ptr<Kind> make(const BGUI::Vector2d& pos)
    {
        const auto element = std::make_shared<Kind>();
        element->setPos(pos);
        add(element, frontLayer());
        return element;
    }

    // Where the water is, which reaches a little beyond the edges. What swims beside it falls.
    WorldBox getWaters() const;

    void addWall(const BGUI::Outline& corners, int type); // convex
    const std::vector<BGUI::Outline>& getSolids() const { return solids; }
    bool isSolid(const BGUI::Vector2d& point) const;
    bool stopsPlayers(const BGUI::Vector2d& point) const;

    Level& level;
    std::mt19937 random;

private:
    Problems& problems;
    std::string linePlace;
    bool hasFailed = false;
    std::string seed;
    std::map<std::string, int> timesRead; // by a line's words
    std::vector<BGUI::Outline> solids;    // the walls that stop everything
    std::vector<BGUI::Outline> fences;    // the other walls
};

// The member function that reads the lines with this first word. It returns false if the line is wrong.
template <class Reader>
struct Command {
    std::string_view name;
    bool (Reader::*run)(Words& words);
};

// Returns the entry of that name, or null.
template <class Entry, std::size_t count>
const Entry* findNamed(const Entry (&table)[count], std::string_view name)
{
    const Entry* const found = std::ranges::find(table, name, &Entry::name);
    return found != std::end(table) ? found : nullptr;
}

bool readPoint(Words& words, BGUI::Vector2d& point);
bool readPoints(Words& words, BGUI::Outline& points); // reads all points; needs at least two
bool readBox(Words& words, WorldBox& box);
bool readColour(Words& words, BGUI::Colour& colour); // RRGGBB, in lower case

}
