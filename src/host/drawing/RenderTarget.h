#pragma once

#include "host/Geometry.h"
#include "host/drawing/Image.h"

namespace host {

// What the current framebuffer shows in its lower left corner of this size, the top row first.
Image readPixels(Size size);

// A transparent picture to draw into and read back. Draw between begin and end with a queue of your
// own: open it, add, close it and execute it with the target's size.
class RenderTarget {
public:
    explicit RenderTarget(Size size);
    ~RenderTarget();

    RenderTarget(const RenderTarget&) = delete;
    RenderTarget& operator=(const RenderTarget&) = delete;

    bool isUsable() const { return framebuffer != 0; }
    void begin(); // what is drawn from here on lands in the target
    void end();
    Image read() const; // premultiplied RGBA

private:
    Size size;
    unsigned framebuffer = 0;
    unsigned colour = 0;
    int previousFramebuffer = 0;
    int previousViewport[4] = {};
};

}
