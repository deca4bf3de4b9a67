#pragma once

#include "gui/Palette.h"
#include "gui/widgets/Label.h"

// The colour of all texts and bars on the displays of play.
inline const BGUI::Colour hudColour(BGUI::Palette::textBlueColourR, BGUI::Palette::textBlueColourG,
                                    BGUI::Palette::textBlueColourB, BGUI::Palette::textBlueColourA);

// A line of text in that colour, centred in a box of its own.
class HudText : public BGUI::Window {
public:
    HudText()
    {
        label.setColour(hudColour.r, hudColour.g, hudColour.b, hudColour.a);
        label.setAlign(alignCentre, alignCentre);
        addWindow(&label);
    }

    // Puts the text this many pixels below the top of the box, instead of in its middle.
    void setTextTop(int pixels)
    {
        label.setAlign(alignCentre, alignTop);
        label.setPixAlPosY(pixels);
    }

    BGUI::Label label;
};
