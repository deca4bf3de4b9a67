#pragma once

#include "gui/buttons/GraphicButton.h"

#include <string>

// A picture button that shows a caption above itself while it is pressed or under the pointer.
class GraphicButtonHoverText : public BGUI::GraphicButton {
public:
    virtual void setHoverText(const std::string& text) { hoverText = text; }

    void draw() override;

private:
    std::string hoverText;
};
