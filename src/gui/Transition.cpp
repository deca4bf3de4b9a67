/*
 * Runs a timed effect on the window that owns it. setWindow shows the window, update advances the
 * clock and applies slides and fades, drawOnTop paints the colour effects, and finish sets the
 * final visibility. The window calls update after it has worked out its own position and opacity,
 * so the effect overrides those values for that frame. The follow-up leaves through handOn, either
 * when the transition is done or when it is destroyed.
 */
#include "gui/Transition.h"

#include "core/Singleton.h"
#include "core/math/Angles.h"
#include "core/math/Numbers.h"
#include "core/time/Timer.h"
#include "graphics/Shapes.h"
#include "gui/Manager.h"
#include "gui/Window.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace BGUI {

namespace {

// A window that slides in waits off screen, at this y, until its first update has stored its
// position.
constexpr int outOfSight = -2000;

// For angle 0 the sine is 0, and the huge result makes std::min in slide choose the other axis.
double quotient(double distance, double divisor)
{
    return divisor == 0 ? std::numeric_limits<double>::max() : distance / divisor;
}

}

Transition::Transition()
    : colourR(Palette::defaultBackR),
      colourG(Palette::defaultBackG),
      colourB(Palette::defaultBackB)
{}

Transition::~Transition()
{
    handOn();
}

// Everything not listed counts as in, including none. isIn passes only the first type, so the
// second never decides the final visibility.
bool Transition::typeIsIn(Type type)
{
    return type != instantOut && type != waitOut && type != colourOut && type != slideOut &&
           type != opacityOut;
}

void Transition::setTotalTime(double seconds)
{
    // The minimum also keeps update from dividing by zero.
    totalTime = std::max(seconds, 0.05);
}

void Transition::setColour(double r, double g, double b)
{
    colourR = r;
    colourG = g;
    colourB = b;
}

void Transition::setNextTransition(std::unique_ptr<Transition> transition)
{
    nextTransition = std::move(transition);
}

void Transition::setDone(bool isDone)
{
    // Only the change to done hands on, and it does so before the flag is set.
    if (isDone && !done)
        handOn();
    done = isDone;
}

// Moving the follow-up out leaves a null pointer, so the destructor can't pass it on a second
// time. If the next window has been deleted, its watch is null and the follow-up dies with this
// transition.
void Transition::handOn()
{
    Manager* manager = Manager::existing();
    if (nextTransition && nextWindow && manager && !Shutdown::hasBegun)
        manager->addTransition(std::move(nextTransition), nextWindow.get());
}

void Transition::setWindow(Window* newWindow)
{
    window = newWindow;
    if (!window)
        return;

    window->setVisible(true);
    if (window->getTransition() != this)
        return; // a callback of setVisible has replaced this transition

    // Keeps the window from showing at full strength before the first update.
    if (typeEqual(opacityIn))
        window->setOpacity(0);
    if (typeEqual(slideIn))
        window->setPixPosY(outOfSight);
}

void Transition::update()
{
    elapsedTime += Timer::instance().getWindowingDeltaT();
    // With a total of 0.5 seconds, 0.1 elapsed gives 0.2, and a late frame at 0.7 gives 1.
    progress = std::clamp(elapsedTime / totalTime, 0.0, 1.0);
    // The effect below is still applied at its full extent; the owner calls finish in its next
    // update.
    if (progress >= 1)
        setDone(true);

    // Waits for the first update because setWindow may have moved the window out of sight, and the
    // owner has just computed its position again.
    if (captureStart) {
        startX = window->getPixPosX();
        startY = window->getPixPosY();
        captureStart = false;
    }

    // Even an instant type lasts the total time before finish is called.
    if (typeEqual(instantIn) || typeEqual(instantOut))
        return;

    if (typeEqual(slideOut))
        slide(slideFunction(progress));
    if (typeEqual(slideIn))
        slide(1 - slideFunction(progress));
    // Scales the window's own opacity: at 0.8 and halfway through, the result is 0.4.
    if (typeEqual(opacityIn))
        window->setOpacity(window->getOpacitySelf() * progress);
    if (typeEqual(opacityOut))
        window->setOpacity(window->getOpacitySelf() * (1 - progress));
}

void Transition::finish()
{
    window->setVisible(isIn());
}

void Transition::drawOnTop()
{
    double alpha;
    if (typeEqual(colourOut))
        alpha = progress;
    else if (typeEqual(colourIn))
        alpha = 1 - progress;
    else
        return;

    const int left = window->getParentPixPosX();
    const int top = window->getParentPixPosY();
    Shapes::instance().drawFillRect(nullptr, left, top, left + window->getParentPixWidth(),
                                    top + window->getParentPixHeight(), colourR, colourG, colourB,
                                    alpha);
}

// Puts the window this part of the way between its resting place and the nearest place off the screen
// in the direction of the angle.
void Transition::slide(double part)
{
    const double radians = angle * radiansPerDegree<double>;
    const double cosine = std::cos(radians);
    const double sine = std::sin(radians);

    const Distance toLeave = getDistToLeave();
    // Dividing by the cosine or sine turns a distance along one axis into a distance along the
    // slanted path. The shorter one is enough, as a window past one edge is already out of view.
    // With angle 0, 600 pixels to go and a part of 0.25, the window moves 150 to the right.
    const double alongX = std::abs(quotient(toLeave.x, cosine));
    const double alongY = std::abs(quotient(toLeave.y, sine));
    const double way = std::min(alongX, alongY) * part;

    window->setPixPosX(roundToEvenInt(startX + way * cosine));
    // Subtracts because screen y grows downwards while an angle of 90 points up.
    window->setPixPosY(roundToEvenInt(startY - way * sine));
}

// How far the window is from being off the screen, on the sides that the angle points to.
Transition::Distance Transition::getDistToLeave() const
{
    const Window& root = *Manager::instance().getRoot();
    const bool toTheRight = angleIsBetweenAngles(angle, 0, 90);
    const bool upwards = angleIsBetweenAngles(angle, 90, 90);
    // Distances to the left and upwards are negative, and slide takes their absolute value. With
    // the root at 0, a window 200 wide at x 400 has -600 to go.
    return {
        toTheRight ? root.getPixPosX() + root.getPixWidth() - startX
                   : root.getPixPosX() - (window->getPixWidth() + startX),
        upwards ? root.getPixPosY() - (window->getPixHeight() + startY)
                : root.getPixPosY() + root.getPixHeight() - startY,
    };
}

// The four curves run from 0 to 1. Halfway through, type 0 gives 0.25 on the way out and about
// 0.71 on the way in, where slide then gets the remaining 0.29.
double Transition::slideFunction(double part) const
{
    switch (slideFunctionType) {
    case 0:
        return typeEqual(slideOut) ? part * part : std::sqrt(part);
    case 1:
        return part;
    case 2:
        return std::sqrt(part);
    case 3:
        return part * part;
    default:
        return 0;
    }
}

}
