#pragma once

#include "gui/Window.h"
#include "gui/widgets/WidgetDrawing.h"

#include <string>

namespace BGUI {

// One line of text, and exactly as large as it.
class Label : public Window {
public:
    Label();

    void setText(const std::string& newText) { text = newText; }
    const std::string& getText() const { return text; }
    int getTextWidth() const;

    void setColour(double r, double g, double b, double a); // the alpha is the window's opacity
    void setShadow(bool on, int offsetX, int offsetY);
    void setShadowColour(double r, double g, double b, double a);
    void setCustomKerning(bool on, float pixels); // in place of the font's

    void setUseVirtCoordDim(bool, bool) override {} // its size is always in pixels
    void updateSelf() override;
    void draw() override;

private:
    class OwnKerning;

    std::string text;
    Colour colour = textColour();
    bool hasShadow = false;
    int shadowOffsetX = 1;
    int shadowOffsetY = 1;
    Colour shadowColour;
    bool customKerning = false;
    float kerning = 0;
};

}
