#pragma once

#include "host/Geometry.h"
#include "host/Texture.h"

#include <memory>
#include <optional>
#include <string>

namespace host {

// The window on the sea. Its design area is always visible whole and at its own shape; what is left
// of the window stays black.
class View {
public:
    View(bool headless, std::optional<Size> wantedSize);
    ~View();

    Size screenSizePx() const; // valid before the view exists
    float screenDpi() const;

    bool create(const std::string& title); // once; true when it exists afterwards
    bool exists() const;
    std::optional<Size> frameSizePx() const;

    void setDesignResolution(int width, int height);
    Size designResolution() const;
    Point toDesign(Point windowPixel) const; // from pixels, origin top left, to design points

    void setScissor(const Rect& designArea);
    void clearScissor();

    void setKeepScreenOn(bool on);

    void beginFrame(); // opaque black, no scissor
    void present();
    Image readFrame() const; // the picture last drawn

private:
    struct Window;
    std::unique_ptr<Window> window;
};

}
