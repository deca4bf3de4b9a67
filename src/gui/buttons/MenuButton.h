#pragma once

#include "core/math/Colour.h"
#include "gui/buttons/ButtonLooks.h"

#include <string>

namespace BGUI {

// A flat entry of a menu or a list, as large as its caption unless told otherwise. It can wear a check
// mark, which its owner sets.
class MenuButton : public Button {
public:
    MenuButton();

    void setText(const std::string& caption);
    const std::string& getText() const { return text; }
    void setChecked(bool on);
    bool getChecked() const { return checked; }
    void setLeftAlign(bool on) { leftAlign = on; } // else centred
    void setAutoSize(bool on) { autoSize = on; }
    void calcAutoSize();
    int getNaturalButtonWidth() const; // includes space for the check mark

    void setUpBackColour(float r, float g, float b, float a);
    void setUpEdgeColour(float r, float g, float b, float a);
    void setUpTextColour(float r, float g, float b, float a);
    void setDownBackColour(float r, float g, float b, float a);
    void setDownEdgeColour(float r, float g, float b, float a);
    void setDownTextColour(float r, float g, float b, float a);
    void setOverBackColour(float r, float g, float b, float a);
    void setOverEdgeColour(float r, float g, float b, float a);
    void setOverTextColour(float r, float g, float b, float a);
    void setDisabledBackColour(float r, float g, float b, float a);
    void setDisabledEdgeColour(float r, float g, float b, float a);
    void setDisabledTextColour(float r, float g, float b, float a);

    void draw() override;

private:
    struct Look {
        Colour back{0, 0, 0, 0};
        Colour edge{0, 0, 0, 0};
        Colour text{0, 0, 0, 0};
    };

    std::string text;
    bool checked = false;
    bool autoSize = true;
    bool leftAlign = true;
    ButtonLooks<Look> looks;
};

}
