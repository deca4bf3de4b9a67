#pragma once

#include "graphics/ClipRect.h"
#include "gui/widgets/CellImage.h"
#include "play/controls/HeldTouch.h"

// The on-screen joystick: a nub inside a round outline. A floating one appears where the finger
// touches, follows a finger that drags past its rim, and goes home a second after it was let go. A
// fixed one stays in its corner. All positions and sizes are screen pixels.
class VirtualJoystick {
public:
    enum Side : int { eitherSide = 0, leftSide = 1, rightSide = 2 };

    VirtualJoystick();

    // How far the on-screen controls stay from the edges. They follow the screen's size in inches.
    static int getStandardEdgeDistLeft();
    static int getStandardEdgeDistRight();
    static int getStandardEdgeDistLeftRightPreSafeInset();
    static int getStandardEdgeDistBottom();

    void setForceSide(int side); // the half of the screen where a touch takes the joystick
    void setDrawOpacity(double opacity) { drawOpacity = opacity; }

    void touchEvent(const BGUI::DEvent& event);
    const std::optional<std::int64_t>& getCurrentTouchRef() const { return touch.getKey(); }

    // The deflection, from -1 to 1; y grows downward.
    double getJoystickPosX() const { return deflection(nubCentre.x - outlineCentre.x); }
    double getJoystickPosY() const { return deflection(nubCentre.y - outlineCentre.y); }

    void setOutlineCenter(double x, double y); // a fixed joystick ignores the point
    double getOutlineCenterX() const { return outlineCentre.x; }
    double getOutlineCenterY() const { return outlineCentre.y; }
    void setNubCenter(double x, double y); // kept inside the outline
    void setOutlineDiameter(double diameter) { outlineDiameter = diameter; }
    void updateJoystickSize(); // from the settings

    void reset();
    void update();
    void updatePaused();
    void draw() const;

private:
    double getTravel() const; // of the nub, from the centre to the rim
    double deflection(double offset) const { return getTravel() > 0 ? offset / getTravel() : 0; }
    BGUI::Vector2d getHome(bool onLeft) const;
    void followTouch();
    void springBack();

    BGUI::CellImage outlineImage{"joystick_back"};
    BGUI::CellImage nubImage{"joystick_top"};
    double drawOpacity = 1;

    BGUI::Vector2d outlineCentre;
    BGUI::Vector2d nubCentre;
    double outlineDiameter = 0;
    double nubDiameter;
    int leftDistance = getStandardEdgeDistLeft();
    int bottomDistance = getStandardEdgeDistBottom();

    HeldTouch touch;
    double idleTime = 0; // seconds since the nub came to rest
    int forcedSide = leftSide;
    bool isOnLeft = true;
};

// Returns the square of whole pixels that a round control covers.
BGUI::ClipRect squareAround(const BGUI::Vector2d& centre, double size);
