#pragma once

class KWindow;

// The toolkit's four turns in the application's life; the program that starts the game hands them to
// the platform's entry (GameHooks).
KWindow* tesselInit(const char* commandLine); // none when the game can't start
void tesselUpdate();
void tesselDraw();
void tesselFinish();
