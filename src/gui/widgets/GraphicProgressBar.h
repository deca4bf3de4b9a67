#pragma once

#include "gui/widgets/CellImage.h"
#include "gui/widgets/ProgressBar.h"

#include <string>

namespace BGUI {

// A progress bar made of pictures: a bar on a background, each with two ends and a repeated middle.
class GraphicProgressBar : public ProgressBar {
public:
    // The bar begins at the offset from the background's top left. A full one reaches the window's
    // right edge plus the adjustment.
    GraphicProgressBar(const std::string& barLeft, const std::string& barMiddle,
                       const std::string& barRight, const std::string& backLeft,
                       const std::string& backMiddle, const std::string& backRight, int barOffsetX,
                       int barOffsetY, int barWidthAdjust);

    virtual void setBarColour(float r, float g, float b, float a) { barTint = Colour(r, g, b, a); }
    virtual void setBackColour(float r, float g, float b, float a)
    {
        backTint = Colour(r, g, b, a);
    }

    int getMaxBarWidth() const override;
    void draw() override;

private:
    void drawGraphicBar(int left, int right, int y, const BarImage& image, const Colour& tint);

    BarImage bar;
    BarImage back;
    Colour barTint;
    Colour backTint;
    int barOffsetX;
    int barOffsetY;
    int barWidthAdjust;
};

}
