#pragma once

class ParticleEngine;

namespace BGUI {

class BrenmoSteamworks;
class ConsolePrompt;
class DEvent;
class Manager;

// What the window manager needs of the game above it. Start-up implements it and hands it over before
// anything else; the manager then calls each step at its fixed place.
class GameServices {
public:
    virtual ~GameServices() = default;

    // The run. Start-up makes the platform window, the singletons and every screen.
    virtual bool startUp() { return true; } // false when the game can't run
    virtual void shutDown() {}
    virtual void managerCreated(Manager& manager) {} // with its window and its root
    virtual void managerEnds() {}                    // before it takes them apart
    virtual void loadingFinished() {}

    // One update, in this order.
    virtual void updateAchievements() {}
    virtual void updateAds() {}
    virtual void updateCheats() {}
    virtual void updateProgress() {}
    virtual void updateParticles() {}
    virtual void updateConsole() {}
    virtual void updateMusic() {}

    // One draw, above the window tree.
    virtual void drawParticles() {}
    virtual int getScreenPreview() const { return 0; } // of the cheats: which device's size to show
    virtual void drawConsole() {}

    // Events. An open console takes them in place of the windows; the game hears each one last.
    virtual bool isConsoleOpen() const { return false; }
    virtual void setConsoleOpen(bool open) {}
    virtual void consoleEvent(DEvent& event) {}
    virtual void gameEvent(DEvent& event) {}

    // The play window, once it exists.
    virtual void pausePlay() {} // opens the pause screen
    virtual bool isPlayPaused() const { return false; }
    virtual void deviceSpeedChanged() {}

    // Handed out by the manager to the rooms that know these classes.
    virtual ParticleEngine* getParticleEngine() { return nullptr; }
    virtual ParticleEngine* getAdditiveParticleEngine() { return nullptr; }
    virtual ConsolePrompt* getConsolePrompt() { return nullptr; }
    virtual BrenmoSteamworks* getBrenmoSteamworks() { return nullptr; }
};

}
