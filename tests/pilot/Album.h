#pragma once

#include "pilot/Playthrough.h"

#include <filesystem>

namespace pilot {

// Pictures of a playthrough for the level's designer. For each sub-level it saves NAME_start,
// NAME_middle and NAME_end from play, NAME_overview of the whole as it begins, and NAME_plan, which
// adds walls, areas, paths and the first player's track.
class Album {
public:
    Album(support::Play& game, std::filesystem::path folder) : game(game), folder(std::move(folder))
    {}

    void watch(); // after each update
    void finish(const Trial& trial, const Outcome& outcome);

private:
    void saveFrames();
    void saveOverviews(Level& level, const std::vector<BGUI::Vector2d>& track);
    void save(const host::Image& picture, const std::string& name) const;

    support::Play& game;
    const std::filesystem::path folder;
    std::string subLevel;
    std::vector<host::Image> frames; // of that sub-level, at even intervals
    double interval = 0;             // seconds
    double nextFrame = 0;
};

}
