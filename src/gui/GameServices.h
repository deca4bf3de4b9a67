#pragma once

class ParticleEngine;

// What the window manager needs of the modules above it, as one small interface for each role.

namespace BGUI {

class DEvent;
class Manager;

// Starts and ends the game.
class Lifecycle {
public:
    virtual bool startUp() = 0; // creates every service and screen; false if the game can't run
    virtual void managerCreated(Manager& manager) = 0; // its window and root window exist
    virtual void loadingFinished() = 0;
    virtual void managerEnds() = 0; // its window and root window still exist
    virtual void shutDown() = 0;

protected:
    ~Lifecycle() = default;
};

// The game's own steps in every update and event. The manager calls each at a fixed place.
class FrameSteps {
public:
    virtual void updateAds() = 0;
    virtual void updateCheats() = 0;
    virtual void updateProgress() = 0;
    virtual void updateMusic() = 0;
    virtual int getScreenPreview() const = 0;  // which other device's screen size to outline, or 0
    virtual void gameEvent(DEvent& event) = 0; // receives every event, after the windows

protected:
    ~FrameSteps() = default;
};

// The particles that are drawn above all windows, in screen pixels.
class ScreenParticles {
public:
    virtual void update() = 0;
    virtual void draw() = 0;
    virtual ParticleEngine* getParticleEngine() = 0;
    virtual ParticleEngine* getAdditiveParticleEngine() = 0;

protected:
    ~ScreenParticles() = default;
};

// The developer console. While it is open, it receives the events instead of the windows.
class Console {
public:
    virtual void update() = 0;
    virtual void draw() = 0;
    virtual bool getConsolePromptOpen() const = 0;
    virtual void setConsolePromptOpen(bool open) = 0;
    virtual void messageCallback(DEvent& event) = 0;

protected:
    ~Console() = default;
};

// The play window, as far as the toolkit has to interrupt it.
class RunningPlay {
public:
    virtual void pausePlay() = 0; // opens the pause screen
    virtual bool isPlayPaused() const = 0;
    virtual void deviceSpeedChanged() = 0;

protected:
    ~RunningPlay() = default;
};

// Who plays each role; none of them is owned. Each object sets its own pointer when it is made, and
// clears it when it ends. The toolkit skips a role that is null.
struct GameServices {
    Lifecycle* lifecycle = nullptr;
    FrameSteps* frame = nullptr;
    ScreenParticles* particles = nullptr;
    Console* console = nullptr;
    RunningPlay* play = nullptr;
};

inline GameServices gameServices;

}
