#pragma once

#include "core/Singleton.h"
#include "gui/widgets/CellImage.h"

// Draws a medal as a row of three stars, in screen pixels.
class StarDisplay : public BGUI::Singleton<StarDisplay> {
public:
    static int getStarsHeight() { return 52; }

    // Gold fills three stars, silver two, bronze one, and anything else none.
    void drawMedal(int medal, int centreX, int y, double opacity) const;
    void draw(int stars, int centreX, int y, double opacity) const;

private:
    friend class BGUI::Singleton<StarDisplay>;
    StarDisplay() = default;
    ~StarDisplay() = default;

    BGUI::CellImage empty{"starempty"};
    BGUI::CellImage full{"starfull"};
};
