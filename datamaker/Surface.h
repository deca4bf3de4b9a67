#pragma once

#include <cairo.h>

#include <filesystem>
#include <memory>

namespace datamaker {

class Problems;

// A deleter for smart pointers that calls a C library's release function.
template <auto release>
struct Releaser {
    template <class T>
    void operator()(T* object) const
    {
        release(object);
    }
};

using Surface = std::unique_ptr<cairo_surface_t, Releaser<cairo_surface_destroy>>;
using Painter = std::unique_ptr<cairo_t, Releaser<cairo_destroy>>;

struct Area {
    int x = 0, y = 0, width = 0, height = 0;
};

// Returns a transparent surface of 32 bits a pixel, with premultiplied colours.
Surface makeSurface(int width, int height);

// Returns the bounding box of the visible pixels; its width is 0 if there are none.
Area visibleArea(cairo_surface_t* surface);

// Copies an area of `from` and repeats its border pixels `margin` times around it, so that
// filtering at the border never reaches a neighbour.
void copyWithMargin(cairo_surface_t* from, const Area& area, cairo_surface_t* to, int x, int y,
                    int margin);

// Returns the picture at half its size; each pixel is the mean of four.
Surface halved(cairo_surface_t* surface);

void writePng(cairo_surface_t* surface, const std::filesystem::path& file, Problems& problems);

}
