#pragma once

#include "gui/buttons/ButtonLooks.h"
#include "gui/widgets/CellImage.h"
#include "gui/widgets/WidgetDrawing.h"

#include <string>

namespace BGUI {

// A box with a caption that every click ticks or clears. The listener is called after the change.
// The window is as large as the box and the caption.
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

    // Selects the cell for the current state; null if there is none.
    ImageMap* setCurrentCell() const;

    void updateSelf() override;
    void draw() override;

    // The check box is its own button listener, and passes these calls on to its owner.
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
