#pragma once

#include "core/math/Colour.h"
#include "graphics/ClipRect.h"

// The plain strokes that widgets are made of, in screen pixels.
namespace BGUI {

class Font;
class Window;

ClipRect screenRect(const Window& window);
ClipRect moved(const ClipRect& area, int x, int y);

Colour faded(Colour colour, double opacity);
Colour grey(double brightness, double opacity);
Colour textColour(); // of every text that has no colour of its own

void fillRect(const ClipRect& area, const Colour& colour);
void drawRectEdge(const ClipRect& area, const Colour& colour);
void drawLine(int x1, int y1, int x2, int y2, const Colour& colour);
void setColour(Font& font, const Colour& colour);

}
