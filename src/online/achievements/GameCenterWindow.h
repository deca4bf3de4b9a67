#pragma once

#include "gui/widgets/Dialog.h"

// A sub-window of the options, offered only while a game centre knows the player. This platform has
// no game centre, so only the back button does anything.
class GameCenterWindow : public BGUI::Dialog {
public:
    GameCenterWindow();
};
