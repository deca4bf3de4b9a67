#pragma once

#include "host/Engine.h"

class KWindow;

// The functions through which the platform starts, updates, draws and ends the game. main() fills
// them in, so that this module need not know the higher ones.
struct GameHooks {
    // Returns the game's window; null if it can't start.
    KWindow* (*tesselInit)(const char* commandLine);
    void (*tesselUpdate)();
    void (*tesselDraw)();
    void (*tesselFinish)();
    void (*save)() = nullptr; // before the background, where the process may be ended at any time
};

// The entry points of the game: builds it at launch and hands its one scene to the host.
class GameApplication : public host::Application {
public:
    explicit GameApplication(const GameHooks& hooks) : hooks(hooks) {}

    void libraryInit() override;
    bool didFinishLaunching() override;
    void didEnterBackground() override;
    void willEnterForeground() override;

private:
    GameHooks hooks;
};

// Runs one frame of the game: the clock, the update, then the drawing. Its destructor ends the
// game.
class GameScene : public host::Scene {
public:
    explicit GameScene(const GameHooks& hooks) : hooks(hooks) {}
    ~GameScene() override;

    void draw(host::RenderQueue& queue) override;

private:
    GameHooks hooks;
};
