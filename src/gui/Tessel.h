#pragma once

class KWindow;

// The four functions through which the platform runs the toolkit. main() passes them as GameHooks.
KWindow* tesselInit(const char* commandLine); // returns null if the game can't start
void tesselUpdate();
void tesselDraw();
void tesselFinish();
