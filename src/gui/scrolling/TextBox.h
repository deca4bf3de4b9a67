#pragma once

#include "gui/scrolling/Scrollable.h"
#include "gui/widgets/WidgetDrawing.h"

#include <string>

namespace BGUI {

// A text wrapped to the width of its window. One that is taller than the window scrolls by whole lines.
class TextBox : public Scrollable {
public:
    // Left, right or centred, and at the top or centred.
    TextBox(int textAlign, int vertAlign);

    void setText(const std::string& newText) { text = newText; }
    const std::string& getText() const { return text; }
    void setTextAlign(int newTextAlign, int newVertAlign);
    void setVerticalSpacing(int pixels) { verticalSpacing = pixels; } // extra, between the lines
    void setKerning(float pixels) { kerning = pixels; }
    void setTextColour(float r, float g, float b, float a) { colour = Colour(r, g, b, a); }
    void setTextShadow(bool on, int offsetX, int offsetY, float r, float g, float b, float a);

    int getFontHeight() const; // from line to line
    int getTextWidth() const { return 10; }
    void calcContentHeight(); // also runs by itself in the next update
    void updateLines(int) {}

    void setContentY(int y) override { setContentYToLine(y); }
    void updateSelf() override;
    void draw() override;

private:
    int getTextStyle() const;
    int measureHeight(int width) const;
    void drawText(int offsetX, int offsetY, const Colour& drawnIn);

    std::string text;
    int textAlign;
    int vertAlign;
    int verticalSpacing = 0;
    float kerning = 0;
    Colour colour = textColour();
    bool hasShadow = false;
    int shadowOffsetX = 1;
    int shadowOffsetY = 1;
    Colour shadowColour{0, 0, 0, 1};
};

}
