/*
 * Turns a medal into a number of stars and draws three images side by side, the full ones from the
 * left.
 */
#include "play/hud/StarDisplay.h"

#include "gui/widgets/WidgetDrawing.h"
#include "profile/LevelDefinitions.h"

void StarDisplay::drawMedal(int medal, int centreX, int y, double opacity) const
{
    // The subtraction needs gold as the lowest number, with silver, bronze and noMedal following
    // one by one.
    const bool isMedal = medal >= LevelDefinitions::gold && medal < LevelDefinitions::noMedal;
    draw(isMedal ? LevelDefinitions::noMedal - medal : 0, centreX, y, opacity);
}

void StarDisplay::draw(int stars, int centreX, int y, double opacity) const
{
    const int width = empty.getWidth();
    // The outer stars overlap the middle one by about 2 pixels and hang 4 lower.
    const int half = width / 2;
    const BGUI::Colour tint = BGUI::grey(1, opacity);

    (stars >= 1 ? full : empty).draw(centreX - (width + half) + 2, y + 10, tint);
    (stars >= 2 ? full : empty).draw(centreX - half, y + 6, tint);
    (stars >= 3 ? full : empty).draw(centreX + half - 2, y + 10, tint);
}
