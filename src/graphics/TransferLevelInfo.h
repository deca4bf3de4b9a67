#pragma once

class SpriteCamera;

// Goes along with every drawing call while play moves from one sub-level to the next and both are
// drawn. The two records of a frame differ only in isCurrentLevel. A new record says that no move is
// in progress.
struct TransferLevelInfo {
    bool active = false;
    double position = 0;               // of the move, 0 to 1
    bool isCurrentLevel = false;       // drawing the level being entered, not the one being left
    double oldToCurrentScale = 1;      // a unit of the level being left in units of the one entered
    SpriteCamera* camera = nullptr;    // in the coordinates of the level being entered
    SpriteCamera* oldCamera = nullptr; // the same view in those of the level being left
};
