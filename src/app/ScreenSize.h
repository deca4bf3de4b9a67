#pragma once

#include "core/Device.h"
#include "host/Geometry.h"

// Tells phones from tablets at the start of the game; the layout of every screen follows from it.

// Combines the engine's and the device's density, which may disagree. Returns 120 to 700.
int estimatePixelsPerInch(int engineDpi, int deviceDpi);

float squareInches(host::Size pixels, int pixelsPerInch);
BGUI::SizeClass sizeClassOf(float squareInches);

// Measures the screen that the game runs on, for the window manager and BGUI::device.
void measureScreen();
