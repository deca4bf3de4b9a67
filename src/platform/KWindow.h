#pragma once

#include "platform/KEvent.h"
#include "platform/KObjectBase.h"

class KMatrix;
class KPixelShader;
struct KDisplay;
struct KWindow3dLight;
enum class KWindow3dCulling : int;

// The window as the higher modules see it. It opens the view, passes the player's input to one
// callback, and sets the world matrix and the clip rectangle for all drawing. Sizes and positions
// are screen pixels, y down. Other desktop window operations have no effect.
class KWindow : public KObjectBase {
public:
    virtual bool createGameWindow(long width, long height, long depth, bool windowed,
                                  const char* title, long flags) = 0;
    virtual void setTSLCallBack(KEventCallback callback) = 0;

    virtual long getWindowWidth() = 0;
    virtual long getWindowHeight() = 0;
    virtual long getDesktopWidth() = 0; // of the real window, in window pixels
    virtual long getDesktopHeight() = 0;

    // What is drawn from here on is turned and zoomed about the middle of the window and moved by
    // (dx, dy), where dy points up. The angle is in radians, counter-clockwise.
    virtual void setWorldView(float dx, float dy, float angle, float zoom, bool flag) = 0;
    virtual void setDefaultWorldView() = 0;

    // The same by a matrix about the window's top left corner. Its y points up too.
    virtual void setWorldMatrix(const KMatrix* matrix) = 0;

    virtual void setClipRect(bool enable, float x1, float y1, float x2, float y2) = 0;

    virtual void setMaxFrameRate(long framesPerSecond) = 0;
    virtual void setIdleTimerDisabled(bool disabled) = 0; // true keeps the screen on
    virtual bool isQuit() = 0;
    virtual void setQuit(bool quit) = 0; // ends the main loop, whatever the flag
    virtual void terminate() = 0;

    virtual void setMainLoopVars(bool timed, int frameTime, int maxUpdatesSinceDraw) = 0;
    virtual bool getTimedMainLoop() = 0;
    virtual int getTimedMainLoopFrameTime() = 0;
    virtual int getTimedMainLoopMaxUpdatesSinceDraw() = 0;

    virtual bool isTouchscreen() = 0;
    virtual void simulateTouchscreen(bool on) = 0;

    virtual void setWindowToActualScale(float scale) {}
    virtual float getWindowToActualScale() { return 1; }

    virtual bool hasFocus() { return true; }
    virtual double getFrameTime() { return 1000.0 / 60; } // milliseconds
    virtual void resetFrameTime() {}
    virtual void processEvents() {}           // the host delivers them by itself
    virtual void flipBackBuffer(bool wait) {} // and presents the frames
    virtual void setOrientation(long orientation) {}
    virtual void enableMultiTouch(bool on) {} // touches are always tracked
    virtual bool getAccelerationCap() { return false; }

    virtual void setFixedAspectRatio(bool fixed) {}
    virtual void setRequirements(long textureSize, unsigned long flags, long memory) {}
    virtual long getDesktopDisplayFrequency() { return 60; }
    virtual bool checkWindowedMode(long width, long height) { return true; }
    virtual bool toggleFullScreen(bool fullScreen) { return false; }
    virtual void forceWindowed() {}
    virtual void setTitle(const char* title) {}
    virtual void setGamma(float gamma) {}
    virtual bool isWidescreenAvailable() { return false; }
    virtual void minimize() {}
    virtual void restore() {}
    virtual long getActualWindowWidth() { return 0; }
    virtual long getActualWindowHeight() { return 0; }
    virtual long getWindowDepth() { return -1; }
    virtual long getVidMem() { return -1; }
    virtual long getAvailVidMem() { return 0; }
    virtual void getAdapterName(char* buffer, long size) // empty
    {
        if (size > 0)
            *buffer = 0;
    }
    virtual bool getMaxTextureSize(long& width, long& height)
    {
        width = height = 0;
        return true;
    }
    virtual bool getRectangleTexCap() { return false; }
    virtual void setRectangleTexCap(bool capable) {}
    virtual void setClearColor(float r, float g, float b, float a) {}
    virtual void displayMouse(bool shown) {}
    virtual bool canDisplayMouse() { return hasFocus(); }
    virtual bool saveBackBuffer(const char* path, long, long, long) { return false; }
    virtual void enumerateDisplays(bool (*callback)(KDisplay*)) {}
    virtual float getScreenScale() { return 1; }

    virtual void setPixelShader(KPixelShader* shader) {} // none ever loads
    virtual void setPixelShaderParam(long parameter, const float* values) {}

    virtual void begin3d(bool, bool, KWindow3dCulling culling) {}
    virtual void set3dMatrix(long which, const KMatrix* matrix) {}
    virtual void set3dAmbientLight(float r, float g, float b, float a) {}
    virtual void set3dLight(long which, const KWindow3dLight* light) {}
    virtual void set3dMatColor(float r, float g, float b, float a) {}
    virtual void end3d() {}
};
