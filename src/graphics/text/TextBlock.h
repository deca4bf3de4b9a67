#pragma once

#include <string>

namespace BGUI {
class Font;
}

// One text as wrapped lines in a box. The layout is made at the first draw after the text, the font
// or an alignment changed.
class TextBlock {
public:
    void setText(const std::string& newText);
    void setFont(BGUI::Font* newFont); // not owned; nothing is drawn without one
    void setHAlign(int align);         // 0 left, 1 centred, 2 right, 3 justified
    void setVAlign(int align);         // 0 top, 1 centred, 2 bottom
    void setWidth(int pixels) { width = pixels; }
    void setHeight(int pixels) { height = pixels; } // only for the vertical alignment
    void setVerticalSpacing(int pixels) { verticalSpacing = pixels; } // extra, between lines
    void setColor(float r, float g, float b, float a);
    void setOpacity(float newOpacity) { opacity = newOpacity; }

    int getTextHeight() const { return textHeight; } // 0 before the first layout
    int getFontHeight() const;                       // from line to line
    static int textBlockHAlignToFontStyle(int align);

    void recalc(); // redoes the layout if it is out of date
    void draw(int x, int y);

private:
    std::string text;
    BGUI::Font* font = nullptr;
    int hAlign = 0;
    int vAlign = 0;
    float red = 0;
    float green = 0;
    float blue = 0;
    float alpha = 1;
    float opacity = 1;
    int width = -1;
    int height = -1;
    int verticalSpacing = 0;
    int textHeight = 0;
    int verticalOffset = 0; // of the first line in the box
    bool needsLayout = true;
};
