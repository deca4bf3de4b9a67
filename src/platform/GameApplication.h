#pragma once

#include "host/Engine.h"

class KWindow;

// What the rooms above do at each turn of the application's life. The program that starts the game
// fills it in; this room never calls upwards by name.
struct GameHooks {
    KWindow* (*tesselInit)(const char* commandLine); // the game's window; none when it can't start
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

// One frame of the game: the clock, the update, then the drawing. Its end is the game's end.
class GameScene : public host::Scene {
public:
    explicit GameScene(const GameHooks& hooks) : hooks(hooks) {}
    ~GameScene() override;

    void draw(host::RenderQueue& queue) override;

private:
    GameHooks hooks;
};
