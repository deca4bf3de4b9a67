#pragma once

#include "gui/widgets/Dialog.h"

// A notice over the level map that points the player to the flashing level.
class FlashingLevelReminder : public BGUI::Dialog {
public:
    FlashingLevelReminder();

private:
    void okAction();
};
