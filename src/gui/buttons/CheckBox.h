#pragma once

#include "gui/buttons/ButtonLooks.h"
#include "gui/widgets/CellImage.h"
#include "gui/widgets/WidgetDrawing.h"

#include <string>

namespace BGUI {

// A box with a caption that every click ticks or clears. Its listener hears of the click after the
// change. It is as large as its box and its caption.
class CheckBox : public Button, public Listener {
public:
    enum SizeType : int { small = 1, big = 2 };

    explicit CheckBox(int sizeType); // any other number is big

    void setListener(Listener* newListener) override { externalListener = newListener; }
    bool getSelected() const override { return ticked; }
    void setSelected(bool on) override { ticked = on; }

    void setText(const std::string& caption) { text = caption; }
    void setColour(float r, float g, float b, float a) { colour = Colour(r, g, b, a); }
    void setShadowColour(float r, float g, float b, float a) { shadowColour = Colour(r, g, b, a); }
    void setHasShadow(bool on) { hasShadow = on; }

    ImageMap* setCurrentCell() const; // the state's box, selected; none without a picture

    void updateSelf() override;
    void draw() override;

    // From itself: the button reports to the check box, the check box to its owner.
    void buttonPressed(Button* button) override;
    void buttonReleased(Button* button) override;
    void buttonRepeat(Button* button) override;

private:
    ButtonLooks<CellImage> boxes;
    CellImage checkMark;
    std::string text;
    Colour colour = textColour();
    bool hasShadow = false;
    Colour shadowColour{0, 0, 0, 0.7f};
    bool ticked = false;
    Watch<Listener> externalListener;
};

}
