#pragma once

#include "host/Geometry.h"
#include "host/drawing/Image.h"

#include <memory>
#include <optional>
#include <string>

namespace host {

// What the drawing surface should offer; asked of the application before the surface exists.
struct SurfaceAttributes {
    int redBits = 8;
    int greenBits = 8;
    int blueBits = 8;
    int alphaBits = 8;
    int depthBits = 24;
    int stencilBits = 8;
    int samples = 0;
};

// The game's window. The design area is scaled to fit and keeps its shape; the rest of the window
// stays black.
class View {
public:
    View(bool headless, std::optional<Size> wantedSize, bool fullscreen);
    ~View();

    // In window pixels. Before the view exists, this is its size outside the full screen.
    Size screenSizePx() const;
    float screenDpi() const;

    // Makes the GL context current, so that pictures can load before the window shows. Where only the
    // processor can draw, it may run the whole program anew: what came before then happens twice.
    bool openSurface(const SurfaceAttributes& attributes);
    bool create(const std::string& title); // shows the window; true when it exists afterwards
    bool exists() const;

    void setDesignResolution(int width, int height);
    Size designResolution() const;
    Point toDesign(Point windowPixel) const; // the middle of a pixel, counted from the top left
    float pixelSize() const;                 // in design points

    void setScissor(const Rect& designArea);
    void clearScissor();

    void toggleFullscreen();
    void takeFocus();       // where no window manager gives it
    void askForAttention(); // in the taskbar, unless the window has the focus
    void setIcon(const Image& picture);
    void setKeepScreenOn(bool on);

    // Collects the window system's events in SDL's queue. Returns false if the desktop has ended.
    [[nodiscard]] bool pumpEvents();

    void beginFrame(); // opaque black, no scissor
    void present();
    bool isSeen() const;     // false while nobody can see the window, if the desktop tells that
    Image readFrame() const; // what was drawn since beginFrame

private:
    struct Window;
    std::unique_ptr<Window> window;
};

}
