#pragma once

#include <memory>

class EntityDefinitions;
class LevelWater;
class PlaySession;
class ScriptableNames;

// The rooms above the world, as far as levels need them. Each writes its line at the start of the
// game. Without a room its part of a level is left out, as in the tools and the tests.
struct LevelServices {
    EntityDefinitions* entities = nullptr; // not owned, as all here
    ScriptableNames* scripts = nullptr;
    PlaySession* play = nullptr; // while there is a play window
    std::unique_ptr<LevelWater> (*createWater)() = nullptr;
};

inline LevelServices levelServices;
