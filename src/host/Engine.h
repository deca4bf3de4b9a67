#pragma once

#include "host/FramePace.h"
#include "host/Http.h"
#include "host/drawing/RenderQueue.h"
#include "host/drawing/Texture.h"
#include "host/sound/Audio.h"
#include "host/window/Input.h"
#include "host/window/View.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace host {

class InputScript;
class WindowEvents;

// The game as the engine sees it once it runs. Its destructor ends the game, while drawing, sound,
// files and addresses still work.
class Scene {
public:
    virtual ~Scene() = default;
    virtual void draw(RenderQueue& queue) = 0; // once a frame
};

// The game's entry points.
class Application {
public:
    virtual ~Application() = default;

    virtual void libraryInit() {} // once, before anything else
    virtual SurfaceAttributes surfaceAttributes() { return {}; }
    virtual bool didFinishLaunching() = 0; // once, with a GL context current; runs the scene
    virtual void didEnterBackground() {}
    virtual void willEnterForeground() {}
};

struct LaunchSettings {
    bool headless = false;
    bool fullscreen = false;
    std::optional<Size> size;   // of the window, in pixels
    std::optional<int> dpi;     // of the screen: a phone's is high
    std::optional<int> frames;  // stop after this many
    std::optional<double> step; // a fixed frame delta in seconds, as fast as the machine allows
    std::optional<std::uint32_t> seed;
    std::string dataFolder;
    std::string requiredData; // a folder of the data; the game doesn't start if it has no files
    std::string prefsFolder;
    std::string screenshotFile;                  // the last frame as PNG
    std::string inputFile;                       // timed touches, keys and texts: InputScript
    std::map<std::string, std::string> services; // addresses and shop identifiers
};

// The small engine under the game: one per process, on one thread. The stages of a frame are
// separate calls, so that a test can send events, step by a delta of its choice and inspect the
// queue.
class Engine {
public:
    explicit Engine(LaunchSettings settings = {});
    ~Engine();

    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    static Engine* current(); // null while no engine exists

    View& view() { return *viewPart; }
    Input& input() { return *inputPart; }
    RenderQueue& queue() { return *queuePart; }
    TextureCache& textures() { return *texturePart; }
    Audio& audio() { return *audioPart; }
    Http& http() { return *httpPart; }
    const LaunchSettings& settings() const { return launchSettings; }

    int run(Application& application); // runs the game to its end; returns the exit code
    void setExitCode(int code) { exitCode = code; } // for a run in which nothing else fails

    // One frame, in this order.
    void dispatchEvents();
    void measureDelta();
    void drawScene();
    void render();
    void present();

    void stepFrame(double delta); // drawScene to present with a delta of the caller's choice

    Image readFrame(); // the frame last drawn, as a picture

    bool launch(Application& application);
    void runScene(std::unique_ptr<Scene> scene); // one for each run
    void endScene();                             // destroys the scene

    // Seconds that the last frame took; 0 at the start, after a resume and after a stall of over a second.
    float frameDelta() const { return delta; }
    void setFrameInterval(double seconds);

    // False if the last frame was not painted, since it came too late or the picture stands still, or if nobody
    // could see it. How long it took then says nothing about the computer's speed.
    bool wasFrameSeen() const;

    void endMainLoop(); // this frame is finished first; may be called again
    bool isEnding() const { return ending; }

    // The user closes the window. The game ends unless the guard returns true. Signals and the end of the desktop
    // don't ask it.
    void requestClose();
    void setCloseGuard(std::function<bool()> guard) { closeGuard = std::move(guard); }

    // False while another window has the focus. A window that never had it counts as active.
    bool isActive() const { return active; }

    void stopFrameLoop(); // no draw, no events, no clock, no sound
    void startFrameLoop();

private:
    void showFrame();
    void handleWindow(int event);
    void endWithDesktop();
    void waitForNextFrame();

    LaunchSettings launchSettings;
    bool areFoldersReady = true;
    std::unique_ptr<View> viewPart; // first, since the members below need its GL context
    std::unique_ptr<Input> inputPart;
    std::unique_ptr<RenderQueue> queuePart;
    std::unique_ptr<TextureCache> texturePart;
    std::unique_ptr<Audio> audioPart;
    std::unique_ptr<Http> httpPart;
    std::unique_ptr<WindowEvents> windowEvents;
    std::unique_ptr<InputScript> script;
    std::unique_ptr<Scene> scene;
    Application* application = nullptr; // not owned
    std::function<bool()> closeGuard;

    using Clock = FramePace::Clock;
    std::optional<Clock::time_point> lastFrame; // none at the start and after a resume
    FramePace pace;
    int stillFrames = 0;    // that looked the same, up to now
    bool wasPainted = true; // the last frame
    float delta = 0;
    int framesDone = 0;
    int exitCode = 0;
    bool ending = false;
    bool stopped = false;
    bool isInBackground = false;
    bool hasFocus = true;
    bool active = true;
};

}
