#pragma once

#include <memory>

class EntityDefinitions;
class LevelWater;
class PlaySession;
class ScriptableNames;

// What levels need of the modules above the world. Where a pointer is null, as in tools and tests, that
// part of a level is left out. But a level that contains entities fails to load if `entities` is null.
struct LevelServices {
    EntityDefinitions* entities = nullptr; // none of these is owned
    ScriptableNames* scripts = nullptr;
    PlaySession* play = nullptr; // while there is a play window
    std::unique_ptr<LevelWater> (*createWater)() = nullptr;
};

inline LevelServices levelServices;
