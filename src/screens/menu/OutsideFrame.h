#pragma once

#include "gui/widgets/FancyWindow.h"

#include <memory>

// Adds a frame around a screen that is smaller than the display. The screen owns and draws it.
std::unique_ptr<BGUI::FancyWindow> addOutsideFrame(BGUI::Window& screen);
