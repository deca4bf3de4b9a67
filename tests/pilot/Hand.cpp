#include "pilot/Hand.h"

namespace pilot {

namespace {

using Point = Hand::Point;

Point cutTo(double length, Point vector)
{
    vector.boundR(0, length);
    return vector;
}

Point screenSize()
{
    return Point(BGUI::display.width, BGUI::display.height);
}

}

double Hand::getHaste(double distance, double height)
{
    return 1 + std::max(std::clamp((distance - 100) / 250, 0.0, 1.0),
                        std::clamp((height - 20) / 130, 0.0, 1.0));
}

void Hand::steerTo(const Point& goal)
{
    const int method = Options::instance().getEffectiveControlMethod();
    if (method == Options::touch) {
        touch(goal);
        return;
    }

    const Point way = goal - game.player(playerIndex).getPos();
    Point drive = way;
    drive.setR(getHaste(way.getR(), -goal.y) * std::clamp((way.getR() - 10) / 50, 0.0, 1.0));
    if (method == Options::trackpad) {
        stroke(drive);
        return;
    }

    // A boost doubles the deflection. It is not begun and ended all the time.
    const bool boosts = drive.getR() > (boosting.place ? 0.8 : 1.1);
    if (boosts)
        put(boosting, screenSize() * 0.9);
    else
        lift(boosting);
    const Point deflection = cutTo(1, boosts ? drive / 2 : drive);
    if (method == Options::joystick)
        pushStick(deflection);
    else if (method == Options::accelerometer)
        tilt(deflection);
}

void Hand::rest()
{
    lift(steering);
    lift(boosting);
    if (Options::instance().getEffectiveControlMethod() == Options::accelerometer)
        tilt({});
}

// Puts the finger on the screen, as far towards the goal as the player's view reaches.
void Hand::touch(const Point& goal)
{
    constexpr double margin = 8;

    const SpriteToScreen view = game.window().getCameras().getView(playerIndex);
    const WorldBox seen = {view.getSpriteLeft() + margin, view.getSpriteTop() + margin,
                           view.getSpriteRight() - margin, view.getSpriteBottom() - margin};
    const Point pos = game.player(playerIndex).getPos();
    Point point = goal;
    while (!seen.holds(point) && (point - pos).getR() > margin)
        point = pos + (point - pos) * 0.95;
    put(steering, game.toScreen(point, playerIndex));
}

// The thumb watches the stick and moves on until that is where it should be.
void Hand::pushStick(const Point& direction)
{
    constexpr double pixelsForFull = 30; // about

    if (steering.place)
        pixel += (direction - game.window().getJoystickPos()) * pixelsForFull;
    else
        pixel = {screenSize().x * 0.2, screenSize().y * 0.7};
    put(steering, pixel);
}

// Near the edge of the screen the finger is lifted, and put down again where there is room ahead.
void Hand::stroke(const Point& drive)
{
    constexpr double pixelsForFull = 20.4; // an update, at the default sensitivity
    constexpr double margin = 40;
    constexpr int updatesToReturn = 6;

    if (updatesUntilDown > 0 && --updatesUntilDown > 0)
        return;
    const Point size = screenSize();
    if (steering.place) {
        pixel += cutTo(2, drive) * pixelsForFull;
    } else {
        const Point back = cutTo(1, drive);
        pixel = {size.x * (0.5 - 0.4 * back.x), size.y * (0.5 - 0.4 * back.y)};
    }

    const WorldBox pad = {margin, margin, size.x - margin, size.y - margin};
    if (pad.holds(pixel)) {
        put(steering, pixel);
    } else {
        lift(steering);
        updatesUntilDown = updatesToReturn;
    }
}

// A device can't be turned at once.
void Hand::tilt(const Point& direction)
{
    constexpr double mostDegrees = 3; // an update
    constexpr double radians = BGUI::radiansPerDegree<double>;

    const double degreesForFull = 40 * Options::instance().getTiltSensitivity() + 5;
    lean += cutTo(mostDegrees, direction * degreesForFull - lean);
    const double roll = lean.x * radians;
    const double pitch = (Options::instance().getTiltCalibrationAngle() + lean.y) * radians;
    game.input().acceleration(float(std::sin(roll)), float(-std::sin(pitch) * std::cos(roll)),
                              float(-std::cos(pitch) * std::cos(roll)));
}

void Hand::put(Finger& finger, const Point& pixel)
{
    const host::TouchPhase phase = finger.place ? host::TouchPhase::moved : host::TouchPhase::began;
    finger.place = {float(pixel.x), float(BGUI::display.height - pixel.y)};
    game.input().touch(finger.id, phase, *finger.place);
}

void Hand::lift(Finger& finger)
{
    if (finger.place)
        game.input().touch(finger.id, host::TouchPhase::ended, *finger.place);
    finger.place.reset();
}

}
