#pragma once

#include "host/window/Input.h"
#include "platform/KWindow.h"

#include <vector>

// The platform window on top of the host. Every touch is reported as a touch. One of them, the
// primary touch, also drives the pointer and its left button. A touch becomes primary if there is
// none when it begins, or if the last one began over 30 seconds ago.
class KWindowStage : public KWindow, private host::InputListener {
public:
    KWindowStage();
    ~KWindowStage() override;

    // Computes the margins for notches and curved edges, in screen pixels.
    static void setupSafeAreaInsets(int width, int height);
    static void setSafeAreaInsetsPixels(float left, float top, float right, float bottom);
    static float toSafeAreaInset(int devicePixels, host::Size screen, int gameHeight);
    static inline bool safeAreaInsetSet = false;
    static inline float safeAreaInsetLeftPixels = 0;
    static inline float safeAreaInsetTopPixels = 0;
    static inline float safeAreaInsetRightPixels = 0;
    static inline float safeAreaInsetBottomPixels = 0;

    bool createGameWindow(long width, long height, long depth, bool windowed, const char* title,
                          long flags) override;
    void setTSLCallBack(KEventCallback newCallback) override { callback = std::move(newCallback); }

    long getWindowWidth() override { return windowWidth; }
    long getWindowHeight() override { return windowHeight; }
    long getDesktopWidth() override;
    long getDesktopHeight() override;

    void setWorldView(float dx, float dy, float angle, float zoom, bool flag) override;
    void setDefaultWorldView() override { setWorldView(0, 0, 0, 1, false); }
    void setWorldMatrix(const KMatrix* matrix) override;
    void setClipRect(bool enable, float x1, float y1, float x2, float y2) override;

    void setMaxFrameRate(long framesPerSecond) override;
    void setIdleTimerDisabled(bool disabled) override;
    bool isQuit() override { return quitRequested; }
    void setQuit(bool quit) override;
    void terminate() override { setQuit(true); }

    void setMainLoopVars(bool timed, int frameTime, int maxUpdatesSinceDraw) override;
    bool getTimedMainLoop() override { return timedMainLoop; }
    int getTimedMainLoopFrameTime() override { return timedMainLoopFrameTime; }
    int getTimedMainLoopMaxUpdatesSinceDraw() override { return timedMainLoopMaxUpdates; }

    void setWindowToActualScale(float scale) override { windowToActualScale = scale; }
    float getWindowToActualScale() override { return windowToActualScale; }
    bool isTouchscreen() override { return touchscreenSimulated; }
    void simulateTouchscreen(bool on) override;

    // From design points, y up, to screen pixels, y down.
    void convertStageToWindowCoords(int x, int y, int& windowX, int& windowY) const;
    int fetchNewTouchTrackID(); // counts from 0 to 1000000, then wraps round

private:
    static constexpr int noTouch = -1;

    struct Position {
        int x;
        int y;
    };

    struct TouchTrack {
        int trackId;
        int touchId; // the host's
    };

    void onTouch(const host::Touch& touch) override;
    void onKey(host::Key key, bool pressed) override;
    void onText(const std::string& utf8) override;
    void onMouseMove(host::Point point) override;
    void onMouseButton(int button, bool pressed, host::Point point) override;
    void onMouseWheel(int steps, host::Point point) override;
    void onAcceleration(float x, float y, float z) override;

    void messageOnTouchBegan(const host::Touch& touch);
    void messageOnTouchMoved(const host::Touch& touch);
    void messageOnTouchEnded(const host::Touch& touch);

    // Reports a move or the end of a known touch. Returns whether it is the primary touch.
    bool followTouch(KTouchPhase phase, const host::Touch& touch,
                     const char* operation = __builtin_FUNCTION());

    Position toWindow(host::Point point) const;
    void sendTouch(KTouchPhase phase, const TouchTrack& track, Position position,
                   Position previous);
    void sendMouse(KEventType type, Position position, int button);
    void sendKey(KEventType type, host::Key key);
    void sendCharacterOf(host::Key key);
    void sendCharacter(char character);
    void send(KEvent& event);

    int windowWidth = 0;
    int windowHeight = 0;
    KEventCallback callback;
    std::vector<TouchTrack> touchTracks; // oldest first
    int nextTouchTrackId = 0;
    int primaryTouchTrackId = noTouch;
    float primaryTouchTime = 0; // seconds of the game's clock when the last one began
    bool clipActive = false;
    bool quitRequested = false;
    bool timedMainLoop = false;
    int timedMainLoopFrameTime = -1;
    int timedMainLoopMaxUpdates = -1;
    float windowToActualScale = 1;
    bool touchscreenSimulated = false;
};
