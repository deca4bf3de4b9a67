/*
 * Draws a tick box with its caption and keeps the tick. The constructor makes the box its own
 * Button listener, so presses, releases and repeats arrive here first and then go on to the
 * owner's listener. The size is worked out anew in each updateSelf, so a new caption counts from
 * the next update.
 */
#include "gui/buttons/CheckBox.h"

#include "core/math/Numbers.h"
#include "graphics/text/Font.h"

#include <algorithm>

namespace BGUI {

namespace {

constexpr int textGap = 4; // pixels between the box and the caption

}

CheckBox::CheckBox(int sizeType)
{
    if (sizeType == small) {
        // Down, over and disabled share this picture; only up gets its own below.
        for (CellImage& box : boxes)
            box = CellImage("gui_checkbox_over");
        boxes[stateUp] = CellImage("gui_checkbox_up");
        checkMark = CellImage("gui_checkbox_selected");
        setFont(FontSlot::smaller);
    } else {
        for (CellImage& box : boxes)
            box = CellImage("gui_checkbox_up_big");
        checkMark = CellImage("gui_checkbox_selected_big");
        setFont(FontSlot::normal);
    }
    // The call must name Button: the box's own setListener would store it as the external listener
    // and leave Button without one.
    Button::setListener(this);
}

void CheckBox::buttonPressed(Button* button)
{
    if (externalListener)
        externalListener->buttonPressed(button);
}

void CheckBox::buttonReleased(Button* button)
{
    flipBool(ticked);
    if (externalListener)
        externalListener->buttonReleased(button);
}

void CheckBox::buttonRepeat(Button* button)
{
    if (externalListener)
        externalListener->buttonRepeat(button);
}

ImageMap* CheckBox::setCurrentCell() const
{
    return boxes.of(*this).select(Colour());
}

void CheckBox::updateSelf()
{
    Button::updateSelf();
    const CellImage& box = boxes.of(*this);
    setPixSize(getFont()->getStringWidth(text) + box.getWidth() + textGap,
               std::max(getFont()->getHeightPix(), box.getHeight()));
}

void CheckBox::draw()
{
    const CellImage& box = boxes.of(*this);
    // Disabling dims the tick and the caption to half, but not the box or the shadow.
    const double opacity = isEnabled() ? getOpacity() : getOpacity() * 0.5;
    const int middle = (getTop() + getBottom()) / 2;
    const int boxTop = middle - box.getHeight() / 2;
    box.draw(getLeft(), boxTop, grey(1, getOpacity()));
    if (ticked)
        checkMark.draw(getLeft() + 2, boxTop - 2, grey(1, opacity));

    Font& font = *getFont();
    const int x = getLeft() + box.getWidth() + textGap;
    const int y = middle - font.getHeightPix() / 2;
    if (hasShadow) {
        // BGUI:: is needed because the member setColour hides the free function. The shadow lands
        // one pixel right of and below the caption.
        BGUI::setColour(font, faded(shadowColour, getOpacity()));
        font.drawStringFromLeft(text, x + 1, y);
    }
    BGUI::setColour(font, faded(colour, opacity));
    font.drawStringFromLeft(text, x, y - 1);
    Button::draw();
}

}
