#pragma once

#include "gui/buttons/Button.h"
#include "gui/widgets/CellImage.h"

#include <string>

namespace BGUI {

// A button in the manner of a link in a text: a background under the pointer and a bullet point. The
// text itself isn't drawn.
class TextLink : public Button {
public:
    void setText(const std::string& text) {}
    void setUpFormatting(const std::string& before, const std::string& after) {}
    void setDownFormatting(const std::string& before, const std::string& after) {}
    void setOverFormatting(const std::string& before, const std::string& after) {}
    void setDisabledFormatting(const std::string& before, const std::string& after) {}
    void setDefaultTextColour(float r, float g, float b, float a) {}
    void setMaxWidth(int pixels) {}
    void setPadText(int left, int top, int right, int bottom) {}
    void varsAreSet() {}
    void generateTextGraphic() {}

    void setForcePixWidth(int pixels) { setPixWidth(pixels); }
    void setForcePixHeight(int pixels) { setPixHeight(pixels); }
    void setBulletPoint(const std::string& cellName, int value, int x, int y);
    void setDownOffset(int x, int y); // moves the link while it is down
    void setOverBackgroundColour(float r, float g, float b, float a);
    void setDownBackgroundColour(float r, float g, float b, float a);

    void draw() override;

private:
    CellImage bullet;
    int bulletOffsetX = 0;
    int bulletOffsetY = 0;
    int downOffsetX = 0;
    int downOffsetY = 0;
    Colour overBackground{0, 0, 0, 0};
    Colour downBackground{0, 0, 0, 0};
};

}
