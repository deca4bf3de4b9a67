#pragma once

#include "core/Singleton.h"
#include "core/time/FramerateTimer.h"
#include "gui/Palette.h"
#include "gui/ScreenMetrics.h"
#include "gui/Watch.h"
#include "gui/input/DEvent.h"
#include "gui/input/MouseCursor.h"

#include <deque>
#include <memory>
#include <string>

class Achievements;
class KWindow;
class ParticleEngine;
struct KEvent;

namespace BGUI {

class Console;
class ManagerWidgets;
class TextBox;
class TextButton;
class Tooltip;
class Transition;
class Window;

struct RecentTouch {
    double time = 0; // seconds of Timer::getTotalTime
    DEvent event;
};

// The window manager: owns the platform window and the root of the window tree, and runs every update
// and every draw of the game in one fixed order. Events reach it between frames and go down the tree
// at once; the pointer's messages are made once an update, from where the pointer is then.
class Manager : public Singleton<Manager>, public ScreenMetrics, public Palette {
public:
    static Manager& instance(); // opens the window on first use

    static KWindow* createKWindow(); // the platform window, for the manager to open
    KWindow* getWindow() const;
    bool isWindowOpen() const { return windowOpen; } // false: the game can't start
    static bool appHasFocus();
    bool getWindowed() const { return windowed; }
    void setWindowed(bool on);
    int getDepth() const { return depth; }
    static bool getUsingDirectX() { return false; }

    // The run.
    void initRun(); // every screen is there
    void run();     // a loop of its own, for a platform that has none
    void update();
    void draw();
    void countSeenFrame() { drawFramerateTimer.countFrame(); } // for the frame rate display
    void exit(); // events are ignored from now on, and the application ends
    bool isExiting() const { return exiting; }
    static bool isApplicationActive(); // false while another window has the focus
    int getPredictedUpdates() const { return 1; }
    void notifyGameWasUpdated() { gameWasUpdated = true; }
    bool wasGameUpdatedLast() const { return gameWasUpdatedLast; }

    // The window tree. Screens are the root's direct children and are found by name.
    Window* getRoot() const { return root.get(); }
    void addWindow(Window* screen);
    void removeWindow(Window* screen);
    Window* getChild(const std::string& name) const;
    void moveChildToTopMes(Window* screen); // after the next update
    void moveChildToTopMes(const std::string& name);
    int screenToSpriteX(int x) const;
    int screenToSpriteY(int y) const;
    Window* getGameWindow() const { return gameWindow.get(); } // these three from initRun on
    Window* getLogoScreens() const { return logoScreens.get(); }
    Window* getOptionsWindow() const { return optionsWindow.get(); }

    // Queues a transition for the window, to start in the next update unless the window is deleted
    // first.
    void addTransition(std::unique_ptr<Transition> transition, Window* window);

    // Fills the screen before the tree is drawn. It lasts one frame, so call it in every update.
    void setFillBack(double r, double g, double b);
    void setFillBack() { setFillBack(defaultBackR, defaultBackG, defaultBackB); }
    void fill(double r, double g, double b); // at once
    // For developers: makes the play window fill the background with magenta.
    static inline bool fillMagentaBackground = false;

    void endBatchDraws() {} // nothing is batched
    void drawLoadBar() {}

    // The pointer of this update, in screen pixels.
    int getMouseX() const { return pointer.x; }
    int getMouseY() const { return pointer.y; }
    int getMouseDeltaX() const { return pointer.x - previousPointer.x; }
    int getMouseDeltaY() const { return pointer.y - previousPointer.y; }
    bool getMouseButtonState() const { return pointer.button; }
    static bool contains(int x, int y); // on the screen
    MouseCursor* getMouseCursor() { return &mouseCursor; }

    void messageCallback(DEvent& event);       // to the open console, else down the tree
    std::deque<RecentTouch> recentTouchEvents; // the last 10 that began or ended, oldest first
    void pauseIfInGameWindow();

    // Keeps the screen on while `disabled` is true, and for one minute of play afterwards.
    void setIdleTimerDisabled(bool disabled);
    void updateIdleTimerDisabled();
    void setInTwoPlayerScreen(bool on) { inTwoPlayerScreen = on; } // locks the orientation
    bool getInTwoPlayerScreen() const { return inTwoPlayerScreen; }

    Tooltip* getTooltip() const;
    TextBox* getDebugInfoBox() const;
    TextButton* getOkButton() const;
    TextButton* getYesButton() const;
    TextButton* getNoButton() const;
    void toggleShowFramerate();

    // These belong to higher modules (see GameServices), and are null in a toolkit without a game.
    ParticleEngine* getParticleEngine() const; // drawn above the tree, in screen pixels
    ParticleEngine* getAdditiveParticleEngine() const;
    Console* getConsolePrompt() const;
    bool getConsolePromptOpen() const;
    void setConsolePromptOpen(bool open);
    Achievements* getBrenmoSteamworks() const;

    static void moreGamesButtonPressed(); // opens the web page "moregames" of the settings, if set

    // This platform has no game centre.
    void setupGameCenter() {}
    bool getGameCenterAvailable() const { return false; }
    bool getGameCenterAuthenticated() const { return false; }

    // The first switches effects on or off by the device's speed; the second picks the level of
    // detail on the first run.
    static void setAndroidEffectsBasedOnDeviceSpeed();
    void determineHardwareSpeed();

private:
    friend class Singleton<Manager>;
    Manager();
    ~Manager();
    void create();

    struct Pointer {
        int x = 0;
        int y = 0;
        bool button = false;

        bool isOnScreen() const { return contains(x, y); }
    };

    struct QueuedTransition {
        std::unique_ptr<Transition> transition;
        Watch<Window> window;
    };

    bool openWindow();
    QueuedTransition takeQueuedTransition();
    void attachTransitions();
    void updateOrientationLock(int controlMethod);
    void drawScreenPreview();

    Pointer readPointer() const;
    void sendPointerMessages();
    void checkMousePressMessage();
    void checkMouseReleaseMessage();
    void checkMouseDragMoveMessages();
    void checkMouseEnterMessage();
    void checkMouseExitMessage();
    bool isCommandKeyDown() const;

    std::unique_ptr<Window> root;
    Watch<Window> gameWindow;
    Watch<Window> logoScreens;
    Watch<Window> optionsWindow;
    std::deque<QueuedTransition> queuedTransitions;
    std::unique_ptr<ManagerWidgets> widgets;

    bool windowOpen = false;
    bool windowed = false;
    int depth = 0;
    bool exiting = false;

    Pointer pointer;
    Pointer previousPointer; // of the update before
    MouseCursor mouseCursor;
    bool consoleKeyUsed = false; // its last press opened or closed the console

    bool fillBack = false;
    double fillColour[3] = {};

    FramerateTimer updateFramerateTimer;
    FramerateTimer drawFramerateTimer;
    bool gameWasUpdated = false;
    bool gameWasUpdatedLast = false;

    double idleTime = 0; // seconds of play since keepScreenAwake last changed
    bool idleTimerDisabled = false;
    bool keepScreenAwake = false;
    bool inTwoPlayerScreen = false;
};

// Takes one event into the input state and the touch tracker, then to the windows and to the game.
void managerCallbackFunc(DEvent& event);
bool managerCallbackFuncTSL(KEvent* event);

}
