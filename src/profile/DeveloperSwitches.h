#pragma once

// Debug drawing and cheats. The developer keys and the level editor set them, and the modules that
// draw or play read those that have an effect. All start off, and none is saved.
struct DeveloperSwitches {
    // Debug drawing.
    bool showCollisionInfo = false; // collision shapes, walls, areas and probes
    bool showWaterInfo = false;     // water regions
    bool showPaths = false;
    bool showLayerGrids = false;  // the quadtrees
    bool showEditorWater = false; // the water itself, in the level editor's view
    bool showWorldMapPos = false; // nothing reads this one or the next three
    bool showLoadPosition = false;
    bool showAmbientSound = false;
    bool showWaveMaker = false;

    // Shows how another device would see the level: 0 is off, 1 to 8 choose a screen size.
    int simulatedScreenSize = 0;

    // The look of creatures. Only personify and felinify have an effect: an eaten entity makes no sound.
    bool wideEyes = false;
    bool smallEyes = false;
    bool bigEyes = false;
    bool cyclops = false;
    bool personify = false;
    bool felinify = false;
    bool rainbowColor = false;

    // Cheats of play. Their only effect is that no finished level is recorded.
    bool superFast = false;
    bool goThroughWalls = false;
    bool invinsible = false;
    bool gravityWell = false;

    // Returns whether a finished level may be recorded.
    bool allowLevelToCount() const
    {
        return !superFast && !goThroughWalls && !invinsible && !gravityWell;
    }
};

inline DeveloperSwitches developerSwitches;
