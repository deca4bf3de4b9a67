#pragma once

// What the developer cheats and the level editor switch on and off in the drawing of levels. They
// write it, the world only reads.
struct LevelOverlays {
    bool collisionInfo = false; // collision shapes, walls and areas
    bool waterInfo = false;     // water regions
    bool paths = false;
    bool layerGrids = false;  // the quadtrees
    bool editorWater = false; // the water itself, in the level editor's view
};

inline LevelOverlays levelOverlays;
