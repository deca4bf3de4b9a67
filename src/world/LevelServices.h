#pragma once

#include <memory>

class EntityDefinitions;
class LevelWater;
class PlaySession;
class ScriptableNames;

// What levels need of the modules above the world. Each higher module sets its pointer at start-up.
// Where one is null, as in tools and tests, that part of a level is left out.
struct LevelServices {
    EntityDefinitions* entities = nullptr; // none of these is owned
    ScriptableNames* scripts = nullptr;
    PlaySession* play = nullptr; // while there is a play window
    std::unique_ptr<LevelWater> (*createWater)() = nullptr;
};

inline LevelServices levelServices;
