#pragma once

class SpriteCamera;

// Passed to every drawing call while play moves from one sub-level to the next and both are drawn.
// The two records of a frame differ only in isCurrentLevel. They have no cameras where the two levels
// are not seen together. A default record means that no move is in progress.
struct TransferLevelInfo {
    bool active = false;
    double position = 0;            // of the move, 0 to 1
    bool isCurrentLevel = false;    // drawing the level being entered, not the one being left
    double oldToCurrentScale = 1;   // converts lengths from the level being left to the one entered
    SpriteCamera* camera = nullptr; // in the coordinates of the level being entered
    SpriteCamera* oldCamera = nullptr; // the same view in those of the level being left
};
