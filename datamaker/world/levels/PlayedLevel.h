#pragma once

#include "datamaker/world/levels/Plan.h"

#include <filesystem>
#include <map>
#include <set>
#include <string>

class MultiLevel;

namespace datamaker {

// The names of the script functions and texts that levels may use.
struct Names {
    // Reads the sources in `gamedata`. A script that asks for a missing text is a problem.
    Names(const std::filesystem::path& gamedata, Problems& problems);

    std::set<std::string> functions;
    std::set<std::string> texts;
};

// A level as the player chooses it, read from its source.
class PlayedLevel {
public:
    using Plans = std::map<std::string, Plan>; // of all sub-levels, by name

    PlayedLevel(const std::vector<Line>& lines, const Plans& plans, const Names& names,
                Problems& problems);

    const std::vector<std::string>& getSubLevels() const { return subLevels; }

    // Loads the sub-levels that were made, and joins them. Returns false if one cannot be played.
    [[nodiscard]] bool build(MultiLevel& level) const;

private:
    std::string read(Words& words, const Names& names); // returns the fault, or an empty text

    const Plans& plans;
    std::vector<std::string> subLevels;
    double length = 1; // of the player at the start, in metres
    double specials = 0;
    std::vector<std::pair<void (MultiLevel::*)(const std::string&), std::string>> namesToSet;
};

}
