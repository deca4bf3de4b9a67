/*
 * Helpers that turn windows into rectangles, make colours, and pass both on to Shapes or a Font as
 * separate numbers. A widget typically takes screenRect, mixes a colour with its opacity, and
 * hands the two to a drawing call. Nothing is kept here between calls.
 */
#include "gui/widgets/WidgetDrawing.h"

#include "graphics/Shapes.h"
#include "graphics/text/Font.h"
#include "gui/Palette.h"
#include "gui/Window.h"

namespace BGUI {

ClipRect screenRect(const Window& window)
{
    return {window.getLeft(), window.getTop(), window.getRight(), window.getBottom()};
}

ClipRect moved(const ClipRect& area, int x, int y)
{
    // Shifts both corners alike, so the size stays the same.
    return {area.left + x, area.top + y, area.right + x, area.bottom + y};
}

Colour faded(Colour colour, double opacity)
{
    // The colour is a copy, so the caller's stays as it was. Opacity scales the alpha it already
    // has: 0.5 at opacity 0.5 gives 0.25.
    colour.a *= static_cast<float>(opacity);
    return colour;
}

Colour grey(double brightness, double opacity)
{
    const auto b = static_cast<float>(brightness);
    return Colour(b, b, b, static_cast<float>(opacity));
}

Colour textColour()
{
    // Read from the palette at each call.
    return Colour(Palette::textColourR, Palette::textColourG, Palette::textColourB,
                  Palette::textColourA);
}

void fillRect(const ClipRect& area, const Colour& colour)
{
    Shapes::instance().drawFillRect(nullptr, area.left, area.top, area.right, area.bottom, colour.r,
                                    colour.g, colour.b, colour.a);
}

void drawRectEdge(const ClipRect& area, const Colour& colour)
{
    Shapes::instance().drawRectEdge(nullptr, area.left, area.top, area.right, area.bottom, colour.r,
                                    colour.g, colour.b, colour.a);
}

void drawLine(int x1, int y1, int x2, int y2, const Colour& colour)
{
    Shapes::instance().drawLine(nullptr, x1, y1, x2, y2, colour.r, colour.g, colour.b, colour.a);
}

void setColour(Font& font, const Colour& colour)
{
    font.setColour(colour.r, colour.g, colour.b, colour.a);
}

}
