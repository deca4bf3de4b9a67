#pragma once

#include "gui/Watch.h"

#include <memory>

namespace BGUI {

class Window;

// A timed change of one window's visibility. It shows the window at once, and leaves it visible
// (in) or hidden (out) at its end. When it ends or is replaced, it passes its follow-up to the
// window manager, which starts that on the next window in the next update. This is how one screen
// brings in another. No follow-up is passed on during shutdown.
class Transition {
public:
    enum Type : int {
        none = 0,
        instantIn = 1, // also stops the slides and opacity fades of the other type
        instantOut = 2,
        waitOut = 4,
        colourOut = 5, // a colour rises over the parent's whole area
        colourIn = 6,
        slideOut = 7, // off the screen, along the angle
        slideIn = 8,  // from the side that the angle points to
        opacityIn = 9,
        opacityOut = 10,
    };

    Transition();
    ~Transition();

    Transition(const Transition&) = delete;
    Transition& operator=(const Transition&) = delete;

    void setType(Type newType) { type = newType; }     // says whether it goes in or out
    void setType2(Type newType) { type2 = newType; }   // a second effect beside the first
    void setTotalTime(double seconds);                 // at least 0.05
    void setAngle(double degrees) { angle = degrees; } // 0 right, 90 up
    void setColour(double r, double g, double b);
    void setSlideFunctionType(int function) { slideFunctionType = function; }
    void setNextTransition(std::unique_ptr<Transition> transition);
    void setNextWindow(Window* next) { nextWindow = next; }

    static bool typeIsIn(Type type);
    bool typeEqual(Type either) const { return type == either || type2 == either; }
    bool isIn() const { return typeIsIn(type); }
    bool isOut() const { return !isIn(); }
    bool isDone() const { return done; }
    void setDone(bool isDone); // hands the follow-up on

    // These are called by the window that owns the transition.
    void setWindow(Window* newWindow);
    void update();
    void finish();
    void drawOnTop();

private:
    struct Distance {
        int x;
        int y;
    };

    void handOn();
    void slide(double part); // how much of the way off the screen
    Distance getDistToLeave() const;
    double slideFunction(double part) const;

    Window* window = nullptr; // its owner
    std::unique_ptr<Transition> nextTransition;
    Watch<Window> nextWindow;

    Type type = instantIn;
    Type type2 = none;
    int slideFunctionType = 0; // 0 speeds up on the way out and slows down on the way in
    double angle = 0;          // degrees
    double colourR;
    double colourG;
    double colourB;

    double totalTime = 1; // seconds
    double elapsedTime = 0;
    double progress = 0; // 0 to 1
    bool done = false;

    bool captureStart = true;
    int startX = 0; // the window's resting place
    int startY = 0;
};

}
