/*
 * Draws a ruler between two stored world points and labels it with their distance in display
 * units. The points outlast the gesture and are converted through the view at each drawing, so the
 * ruler keeps its place in the world when the view moves. Either draw() or drawFromEditor() draws
 * it, depending on the check box.
 */
#include "editor/tools/ToolRuler.h"

#include "core/math/Numbers.h"
#include "core/math/Vectors.h"
#include "editor/LevelEditor.h"
#include "graphics/Shapes.h"
#include "graphics/text/Font.h"
#include "graphics/text/Fonts.h"
#include "gui/widgets/WidgetDrawing.h"
#include "play/UnitConverter.h"
#include "world/Level.h"

using BGUI::Colour;
using BGUI::Vector2d;

namespace {

// Draws a line between two screen points, with a tick across each end.
void drawLines(const Vector2d& a, const Vector2d& b, const Colour& colour)
{
    const auto line = [&](const Vector2d& from, const Vector2d& to) {
        BGUI::Shapes::instance().drawLine(nullptr, from.x, from.y, to.x, to.y, colour.r, colour.g,
                                          colour.b, colour.a);
    };
    // The tick is at a right angle to the line and reaches 5 pixels to each side of its end.
    const Vector2d tick = BGUI::polar(5, (b - a).getTheta() - 90);
    line(a, b);
    line(a - tick, a + tick);
    line(b - tick, b + tick);
}

void drawLabel(const std::string& text, const Vector2d& a, const Vector2d& b, const Colour& colour)
{
    const double y = std::max(a.y, b.y) + 25;
    if (Vector2d((a.x + b.x) / 2, y).getR() > 10000) // far off the screen
        return;
    BGUI::Font& font = *BGUI::Fonts::instance().getFont(BGUI::FontSlot::normal);
    BGUI::setColour(font, colour);
    // Centres the text between the ends: for ends at x 100 and 300 and a text 60 wide, it starts
    // at 170 and stops at 230.
    font.drawStringFromLeft(text, BGUI::roundToInt((a.x + b.x - font.getStringWidth(text)) / 2),
                            BGUI::roundToInt(y));
}

}

ToolRuler::ToolRuler(LevelEditor& editor)
    : Tool(editor),
      alwaysShowBox(widgets.addCheckBox("Always Show", {10, 50}))
{
    Widgets::showOverLevel(alwaysShowBox);
}

void ToolRuler::draw(const SpriteToScreen& view)
{
    // With the box ticked, drawFromEditor() does the drawing, and doing it here too would draw the
    // ruler twice.
    if (!alwaysShowBox.getSelected())
        drawRuler(view);
}

void ToolRuler::drawFromEditor(const SpriteToScreen& view) const
{
    if (alwaysShowBox.getSelected())
        drawRuler(view);
}

std::string ToolRuler::getLengthText() const
{
    if (!editor.getLevel())
        return {};
    // The distance in world pixels becomes metres by the level's own scale: a drag of (300, 400)
    // is 500 pixels, which at 0.1 metres per pixel makes 50 metres.
    const double metres = (rulerEnd - rulerStart).getR() * editor.getLevel()->getMeterPerPix();
    return UnitConverter::instance().metersToDisplay(metres, true);
}

void ToolRuler::drawRuler(const SpriteToScreen& view) const
{
    const Colour black(0, 0, 0, 1);
    const Colour lightBlue(0.7f, 0.7f, 1, 1);
    const Vector2d a = {view.spriteToScreenX(rulerStart.x), view.spriteToScreenY(rulerStart.y)};
    const Vector2d b = {view.spriteToScreenX(rulerEnd.x), view.spriteToScreenY(rulerEnd.y)};

    // Four black copies, each shifted diagonally by one pixel, form an outline. The coloured line
    // must come after them to stay on top.
    for (const Vector2d shift : {Vector2d(1, 1), {-1, -1}, {1, -1}, {-1, 1}})
        drawLines(a + shift, b + shift, black);
    drawLines(a, b, lightBlue);

    const std::string text = getLengthText();
    // The black copy is a shadow, so it is drawn before the coloured text.
    drawLabel(text, a + Vector2d(1, 1), b + Vector2d(1, 1), black);
    drawLabel(text, a, b, lightBlue);
}
