/*
 * Holds one finger for as long as it is down and draws the button darker meanwhile.
 */
#include "play/controls/VirtualButton.h"

#include "core/math/Geometry.h"
#include "gui/widgets/WidgetDrawing.h"
#include "play/controls/VirtualJoystick.h"
#include "profile/Options.h"

// The centre is computed from the size, so size must stay declared before it.
VirtualButton::VirtualButton()
    : size(Options::isIPad() ? 100 : 150),
      centre(
          Options::instance().getWidth() - VirtualJoystick::getStandardEdgeDistRight() - size / 2,
          Options::instance().getHeight() - VirtualJoystick::getStandardEdgeDistBottom() - size / 2)
{}

bool VirtualButton::contains(int x, int y) const
{
    constexpr double reach = 400;

    return x > Options::instance().getWidth() / 2 &&
           BGUI::distanceBetweenPoints(x, y, centre.x, centre.y) < reach;
}

void VirtualButton::touchEvent(const BGUI::DEvent& event)
{
    // The area matters only when a touch begins; a finger that slides out of it keeps the button
    // down.
    touch.follow(event, contains(static_cast<int>(event.touchX), static_cast<int>(event.touchY)));
}

void VirtualButton::draw() const
{
    image.drawStretched(squareAround(centre, size), BGUI::grey(isDown() ? 0.8 : 1, drawOpacity));
}
