/*
 * Works on the raw pixels of cairo image surfaces: finds the visible part of a picture, copies it
 * with a repeated border and shrinks it by half. The functions that read pixels flush cairo's
 * pending drawing first, and those that write them mark the surface dirty afterwards, so that
 * cairo and direct access see the same picture.
 */
#include "datamaker/Surface.h"

#include "datamaker/Output.h"
#include "datamaker/Problems.h"

#include <algorithm>
#include <cstdint>

namespace datamaker {

namespace {

// Rows are found by the stride in bytes, which may exceed 4 * width. Each pixel is one number with
// alpha in its top 8 bits.
std::uint32_t* row(cairo_surface_t* surface, int y)
{
    auto* bytes = cairo_image_surface_get_data(surface);
    return reinterpret_cast<std::uint32_t*>(bytes + y * cairo_image_surface_get_stride(surface));
}

}

Surface makeSurface(int width, int height)
{
    return Surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
}

Area visibleArea(cairo_surface_t* surface)
{
    cairo_surface_flush(surface);
    const int width = cairo_image_surface_get_width(surface);
    const int height = cairo_image_surface_get_height(surface);
    // The box starts inside out, so if no pixel is visible, `right` stays below `left` or equal to
    // it and the result is an empty area.
    int left = width, top = height, right = 0, bottom = 0;

    for (int y = 0; y < height; ++y) {
        const std::uint32_t* pixels = row(surface, y);
        for (int x = 0; x < width; ++x) {
            if (pixels[x] >> 24 == 0)
                continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            // Needs no max, because y only grows.
            bottom = y + 1;
        }
    }

    return right > left ? Area{left, top, right - left, bottom - top} : Area{};
}

// The area must not be empty, or the clamps get an upper limit below 0. `to` needs room for the
// margin on all sides of the area placed at x, y.
void copyWithMargin(cairo_surface_t* from, const Area& area, cairo_surface_t* to, int x, int y,
                    int margin)
{
    cairo_surface_flush(from);
    cairo_surface_flush(to);

    for (int v = -margin; v < area.height + margin; ++v) {
        const std::uint32_t* source = row(from, area.y + std::clamp(v, 0, area.height - 1));
        std::uint32_t* target = row(to, y + v);
        // With a width of 10 and a margin of 2, u runs from -2 to 11, and columns 0 and 9 are each
        // read three times.
        for (int u = -margin; u < area.width + margin; ++u)
            target[x + u] = source[area.x + std::clamp(u, 0, area.width - 1)];
    }

    cairo_surface_mark_dirty(to);
}

Surface halved(cairo_surface_t* surface)
{
    constexpr std::uint32_t everySecondByte = 0x00ff00ff;

    cairo_surface_flush(surface);
    // An odd last column or row is dropped.
    const int width = cairo_image_surface_get_width(surface) / 2;
    const int height = cairo_image_surface_get_height(surface) / 2;
    Surface half = makeSurface(width, height);
    for (int y = 0; y < height; ++y) {
        const std::uint32_t* above = row(surface, 2 * y);
        const std::uint32_t* below = row(surface, 2 * y + 1);
        std::uint32_t* target = row(half.get(), y);
        for (int x = 0; x < width; ++x) {
            // Each number sums two channels in 16-bit lanes. Four bytes and the 2 reach at most 4
            // * 255 + 2 = 1022, so no lane spills into the next. Values 1, 2, 2, 2 give (7 + 2) >>
            // 2 = 2.
            std::uint32_t even = 0x00020002, odd = 0x00020002; // rounds to the nearest
            for (const std::uint32_t pixel :
                 {above[2 * x], above[2 * x + 1], below[2 * x], below[2 * x + 1]}) {
                even += pixel & everySecondByte;
                odd += pixel >> 8 & everySecondByte;
            }
            // The mask removes the bits that the shift pushes from the upper lane into the lower
            // one.
            target[x] = (even >> 2 & everySecondByte) | (odd >> 2 & everySecondByte) << 8;
        }
    }
    cairo_surface_mark_dirty(half.get());
    return half;
}

void writePng(cairo_surface_t* surface, const std::filesystem::path& file, Problems& problems)
{
    if (cairo_surface_write_to_png(surface, file.c_str()) != CAIRO_STATUS_SUCCESS)
        problems.add(file, notWritten);
}

}
