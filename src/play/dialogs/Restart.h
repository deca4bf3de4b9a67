#pragma once

#include "play/PlayFlow.h"

class GameWindow;

// The two ways in which the pause and failure windows start the level again, from its beginning and at the
// difficulty of the settings.

// A level of several sub-levels takes a while to load, so the loading window fades in over `leaving`
// and loads it. Returns false, and does nothing, for a shorter level.
bool restartThroughLoadingWindow(GameWindow& play, BGUI::Window& leaving, PlayFlow::From origin);

// Loads the level at once and unpauses it. Returns false if it no longer loads.
bool restartInPlace(GameWindow& play);
