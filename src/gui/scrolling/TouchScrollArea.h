#pragma once

#include "core/math/Vector2d.h"
#include "gui/Window.h"

#include <vector>

namespace BGUI {

// A window onto a larger plane that the player drags with a finger. Its children lie on that plane.
// When released, the plane coasts to a stop; when pulled too far, it springs back; with snap
// points, it glides to the one that the player flung it towards.
//
// A pressed child gets a release outside as soon as the press becomes a drag.
class TouchScrollArea : public Window {
public:
    void setContentSize(int width, int height);
    int getContentWidth() const { return horizontalScroll.contentSize; }
    int getContentHeight() const { return verticalScroll.contentSize; }

    // These set the point of the plane at the window's top left. The first two last only until the
    // next update, which follows the desired position. The last two set the desired position,
    // without a glide.
    void setContentX(int x) { horizontalScroll.setOffset(x); }
    void setContentY(int y) { verticalScroll.setOffset(y); }
    void setDesiredContentX(double x) { horizontalScroll.desired = x; }
    void setDesiredContentY(double y) { verticalScroll.desired = y; }
    void setContentPosXImmediate(int x);
    void setContentPosYImmediate(int y);
    int getContentX() const { return horizontalScroll.offset; }
    int getContentY() const { return verticalScroll.offset; }
    bool isAtFarRight() const { return getContentX() >= horizontalScroll.getEnd(); }

    // Points of the plane that come to rest in the middle of the window, by the order of their
    // addition.
    void addSnapPoint(int x, int y);
    void clearSnapPoints(); // and goes back to the start
    int getNumSnapPoints() const { return static_cast<int>(snapPoints.size()); }
    void getSnapPoint(int index, int& x, int& y) const; // no effect for an unknown index
    int getCurrentSnapPointIndex() const { return currentSnapPoint; } // -1 before there is one
    void setSnapPointImmediate(int index);
    void setForceSnapPoint(int index); // glides there, unless the player drags
    int getForceSnapPoint() const { return forceSnapPoint; }

    void setClipOutside(bool on) { clipOutside = on; }
    void setHasScrollingIndicators(bool on, float alpha, float size); // arrows where more lies
    void setBackColour(float r, float g, float b, float a) {}

    int getChildsParentAbsX() const override { return getAbsPixPosX() - getContentX(); }
    int getChildsParentAbsY() const override { return getAbsPixPosY() - getContentY(); }
    int pixParToCurX(int x) const override { return x - getPixPosX() + getContentX(); }
    int pixParToCurY(int y) const override { return y - getPixPosY() + getContentY(); }
    int pixCurToParX(int x) const override { return x + getPixPosX() - getContentX(); }
    int pixCurToParY(int y) const override { return y + getPixPosY() - getContentY(); }
    bool getMouseIgnoreChildren() const override { return dragging; }

    void updateSelf() override;
    void draw() override;
    void messageMousePressed(int x, int y, int button) override;
    void messageMouseDrag(int x, int y, int button, bool moved) override;
    void messageMouseReleased(int x, int y, int button) override;
    void messageMouseReleasedOut(int x, int y, int button) override;

private:
    // One axis; both follow the same rules.
    struct Scroll {
        int getEnd() const { return contentSize - viewSize; } // the largest offset
        bool canScroll() const { return contentSize > viewSize; }
        void setOffset(int newOffset);

        bool startsDrag(int pointer) const;
        void startDrag(int pointer);
        void holdContent(bool staysInside);
        void follow(int pointer);
        void measureVelocity();
        void springBack();
        void coast();

        int contentSize = 0;
        int viewSize = 0;
        int offset = 0;         // whole pixels: what is drawn and hit
        double desired = 0;     // the same with fractions
        double lastDesired = 0; // at the end of the last update
        double velocity = 0;    // pixels a second
        int anchor = 0;         // where the drag began, from the window's corner
        int offsetAtAnchor = 0;
    };

    bool isSnapPoint(int index) const { return index >= 0 && index < getNumSnapPoints(); }
    void measureView(); // also before the first update, when the window has only got its size
    void startDrag(int pointerX, int pointerY);
    void applyDesired();
    void centreViewOn(const Vector2d& point); // of the plane
    void chooseSnapPoint();
    void glideToSnapPoint();
    void drawIndicators();
    Vector2d getViewCentre() const; // on the plane

    Scroll horizontalScroll;
    Scroll verticalScroll;
    bool dragging = false;

    std::vector<Vector2d> snapPoints;
    int currentSnapPoint = -1;
    int forceSnapPoint = -1;

    bool clipOutside = false;
    bool hasScrollingIndicators = false;
    float indicatorAlpha = 1;
    float indicatorSize = 10; // pixels
};

}
