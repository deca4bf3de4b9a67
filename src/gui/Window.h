#pragma once

#include "core/math/Vector2d.h"
#include "graphics/text/FontSlot.h"
#include "gui/Watch.h"
#include "gui/WindowAxis.h"

#include <cstddef>
#include <memory>
#include <new>
#include <optional>
#include <string>
#include <vector>

namespace BGUI {

class DEvent;
class Font;
class Transition;

// Base of every screen, dialog and widget: a node of the window tree that the window manager
// updates, draws and sends input to. Overrides call the base version. The base `updateSelf` places
// the window, so set its size and position before that call. The base `draw` draws the children, and
// the base version of most messages passes them on to the children, so these calls usually come last.
//
// Lifetimes. The tree does not own its windows. Whoever created one may delete it at any time, even
// from its own callback. A deleted window leaves its parent and children at once and gets no
// further call; its destructor runs after the current update, draw or event (see WindowKeeper).
// Children are never deleted with their parent. To keep a pointer to somebody else's window, use a
// Watch.
class Window : public Watchable {
public:
    enum Align : int {
        alignLeft = 0,
        alignRight = 1,
        alignTop = 2,
        alignBottom = 3,
        alignCentre = WindowAxis::centred, // of either axis
    };

    Window();
    virtual ~Window();
    static void operator delete(Window* window, std::destroying_delete_t);

    // A class that defines its own `delete` must also define the matching `new` and plain `delete`.
    static void* operator new(std::size_t size);
    static void operator delete(void* memory);

    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Called by the parent in every frame. An invisible window and its children are neither updated
    // nor drawn. A window that is shown after its turn in an update is first drawn after the next
    // update.
    void update();
    virtual void updateSelf();
    virtual void draw();
    virtual void drawBetweenWindowAndTransition() {}
    virtual void drawBetweenFillOutsideAndTransition() {}

    // The tree. Children may be added, removed, raised or deleted while it is being walked.
    virtual void addWindow(Window* child); // on top, but below windows that are always on top
    virtual void removeWindow(Window* child);
    // Does not set the parent, so the window keeps its own position.
    void addWindowToBottom(Window* child);
    void moveChildToTop(Window* child);
    void moveChildToBottom(Window* child);
    void moveChildToTopMes(Window* child); // after the children's next update
    void moveChildToTopMes(const std::string& childName) { moveChildToTopMes(getChild(childName)); }
    void moveChildToBottomMes(Window* child);
    void moveChildToBottomMes(const std::string& childName)
    {
        moveChildToBottomMes(getChild(childName));
    }
    Window* getParent() const { return parent; }
    const std::vector<Window*>& getChildren() const { return children; } // front = top
    // Direct children only; null if there is none.
    Window* getChild(const std::string& childName) const;
    bool setChildVisible(const std::string& childName, bool on); // false without such a child
    void setName(const std::string& newName) { name = newName; }
    const std::string& getName() const { return name; }

    // Size, in pixels or as a fraction of the parent's.
    virtual void setPixWidth(int pixels);
    virtual void setPixHeight(int pixels);
    void setPixSize(int width, int height);
    void setVirtWidth(double fraction);
    void setVirtHeight(double fraction);
    void setVirtSize(double width, double height);

    // Position, counted inwards from the edges that the alignment names.
    void setAlign(int horizontally, int vertically); // any other value switches alignment off
    int getHalign() const { return horizontal.alignment; }
    int getValign() const { return vertical.alignment; }
    void setPixAlPosX(int pixels) { horizontal.setPixAlPos(pixels); }
    void setPixAlPosY(int pixels) { vertical.setPixAlPos(pixels); }
    void setPixAlPos(int x, int y);
    void setVirtAlPosX(double fraction) { horizontal.setVirtAlPos(fraction); }
    void setVirtAlPosY(double fraction) { vertical.setVirtAlPos(fraction); }
    void setVirtAlPos(double x, double y);
    void setCenterX(); // on the screen, not in the parent
    void setCenterY();

    // Chooses whether the pixel or the virtual value is kept when the parent is resized. The
    // default is pixels.
    void setUseVirtCoordPos(bool x, bool y);
    virtual void setUseVirtCoordDim(bool width, bool height);

    // The actual position. An aligned window returns to its aligned position at its next update.
    void setPixPosX(int pixels) { horizontal.setPixPos(pixels); }
    void setPixPosY(int pixels) { vertical.setPixPos(pixels); }
    void setVirtPos(double x, double y);

    int getPixPosX() const { return horizontal.pixPos; }
    int getPixPosY() const { return vertical.pixPos; }
    int getPixWidth() const { return horizontal.pixSize; }
    int getPixHeight() const { return vertical.pixSize; }
    double getVirtPosX() const { return horizontal.virtPos; }
    double getVirtPosY() const { return vertical.virtPos; }
    double getVirtWidth() const { return horizontal.virtSize; }
    double getVirtHeight() const { return vertical.virtSize; }
    int getParentPixPosX() const { return horizontal.parentPixPos; }
    int getParentPixPosY() const { return vertical.parentPixPos; }
    int getParentPixWidth() const { return horizontal.parentPixSize; }
    int getParentPixHeight() const { return vertical.parentPixSize; }
    void setParentPixPos(int x, int y); // for the root, which has no parent
    void setParentPixSize(int width, int height);

    // Absolute edges in screen pixels.
    int getLeft() const { return getAbsPixPosX(); }
    int getTop() const { return getAbsPixPosY(); }
    int getRight() const { return getLeft() + getPixWidth(); }
    int getBottom() const { return getTop() + getPixHeight(); }
    int getAbsPixPosX() const { return relToAbsX(getPixPosX()); }
    int getAbsPixPosY() const { return relToAbsY(getPixPosY()); }
    int relToAbsX(int x) const { return horizontal.parentPixPos + x; }
    int relToAbsY(int y) const { return vertical.parentPixPos + y; }

    // Where the children's coordinates begin. A window that scrolls its children overrides all six.
    virtual int getChildsParentAbsX() const { return getAbsPixPosX(); }
    virtual int getChildsParentAbsY() const { return getAbsPixPosY(); }
    virtual int pixParToCurX(int x) const { return x - getPixPosX(); }
    virtual int pixParToCurY(int y) const { return y - getPixPosY(); }
    virtual int pixCurToParX(int x) const { return x + getPixPosX(); }
    virtual int pixCurToParY(int y) const { return y + getPixPosY(); }

    // Fractions of the parent's size, and with "cur" of the window's own.
    int virtToPixX(double x) const { return horizontal.virtToPix(x); }
    int virtToPixY(double y) const { return vertical.virtToPix(y); }
    int virtToPixWidth(double width) const { return horizontal.virtToPix(width); }
    int virtToPixHeight(double height) const { return vertical.virtToPix(height); }
    double pixToVirtX(int x) const { return horizontal.pixToVirt(x); }
    double pixToVirtY(int y) const { return vertical.pixToVirt(y); }
    double pixToVirtWidth(int width) const { return horizontal.pixToVirt(width); }
    double pixToVirtHeight(int height) const { return vertical.pixToVirt(height); }
    int curVirtToPixX(double x) const { return horizontal.curVirtToPix(x); }
    int curVirtToPixY(double y) const { return vertical.curVirtToPix(y); }
    int curVirtToPixWidth(double width) const { return horizontal.curVirtToPix(width); }
    int curVirtToPixHeight(double height) const { return vertical.curVirtToPix(height); }
    double curPixToVirtX(int x) const { return horizontal.curPixToVirt(x); }
    double curPixToVirtY(int y) const { return vertical.curPixToVirt(y); }
    double curPixToVirtWidth(int width) const { return horizontal.curPixToVirt(width); }
    double curPixToVirtHeight(int height) const { return vertical.curPixToVirt(height); }

    // The sprite frame: the part of the sprite space that the window shows, stretched over it.
    void setSpriteLeft(double x) { horizontal.spriteStart = x; }
    void setSpriteRight(double x) { horizontal.spriteEnd = x; }
    void setSpriteTop(double y) { vertical.spriteStart = y; }
    void setSpriteBottom(double y) { vertical.spriteEnd = y; }
    double getSpriteLeft() const { return horizontal.spriteStart; }
    double getSpriteRight() const { return horizontal.spriteEnd; }
    double getSpriteTop() const { return vertical.spriteStart; }
    double getSpriteBottom() const { return vertical.spriteEnd; }

    int spriteToScreenX(double x) const;
    int spriteToScreenY(double y) const;
    double spriteToScreenXDouble(double x) const
    {
        return horizontal.spriteToWindow(x) + getLeft();
    }
    double spriteToScreenYDouble(double y) const { return vertical.spriteToWindow(y) + getTop(); }
    double spriteToScreenWidth(double w) const { return horizontal.spriteToWindowLength(w); }
    double spriteToScreenHeight(double h) const { return vertical.spriteToWindowLength(h); }

    // These inverse conversions assume one sprite unit per pixel, and ignore any stretching.
    int screenToSpriteX(int x) const { return windowToSpriteX(x - getLeft()); }
    int screenToSpriteY(int y) const { return windowToSpriteY(y - getTop()); }
    int windowToSpriteX(int x) const;
    int windowToSpriteY(int y) const;
    void parToSprite(int x, int y, int& spriteX, int& spriteY) const;
    Vector2d getMouseSpritePos() const;
    void copyPointerPosToClipboard(int x, int y) {}

    // Opacities run from 0 to 1. The drawn one is the parent's times the window's own.
    void setOpacitySelf(double newOpacity);
    double getOpacitySelf() const { return opacitySelf; }
    void setOpacity(double newOpacity); // until the next update
    double getOpacity() const { return opacity; }

    Font* getFont() const;
    void setFont(Font* newFont) { font = newFont; }
    void setFont(FontSlot slot);

    // Covers the rest of the screen in the background colour.
    void setFillOutside(bool on) { fillOutside = on; }
    // With false, the parent skips this window and its owner has to draw it.
    void setDrawInNormalHierarchy(bool on) { drawInNormalHierarchy = on; }

    // A transition shows the window at once; an out transition hides it at its end. During a
    // transition the window receives no events, and neither it nor its children receive presses.
    // Only a modal window that is always active still takes them.
    void setTransition(std::unique_ptr<Transition> newTransition);
    Transition* getTransition() const { return transition.get(); }
    virtual void transitionFinished(bool isIn) {}

    // The callbacks run before the state changes, and only if it does change.
    void setVisible(bool on);
    bool isVisible() const { return visible; }
    virtual void messageBecomeVisible() {}
    virtual void messageBecomeInvisible() {}

    // A press activates the window under it and deactivates its siblings.
    void setActive(bool on);
    void setActiveWholePath(); // the ancestors too, from the root down
    bool isActive() const { return active; }
    virtual void messageActivate() {}
    virtual void messageDeactivate() {}
    void setAlwaysActive(bool on);
    bool isAlwaysActive() const { return alwaysActive; }
    void setAlwaysOnTop(bool on) { alwaysOnTop = on; }
    bool isAlwaysOnTop() const { return alwaysOnTop; }

    // Where the pointer hits the window, in the parent's pixels or virtual coordinates.
    bool contains(int x, int y) const;
    bool contains(double x, double y) const;
    bool dontCheckContains() const; // invisible, in a transition, or under a parent in one
    double getContainsDistance(int x, int y) const; // to the middle of the hit shape
    bool someChildContains(int x, int y) const;
    bool someChildIsActive() const;
    void setNeverContains(bool on) { neverContains = on; }
    void setFullScreenContains(bool on) { fullScreenContains = on; } // modal: hit everywhere
    void setContainCircle(int x, int y, int radius);
    void setContainRect(int left, int top, int right, int bottom);
    void setUseClosestContains(bool on) { useClosestContains = on; } // among overlapping children
    void setMouseMoveToTop(bool on) { mouseMoveToTop = on; }         // a press raises the window

    // The pointer's messages. x and y are in the parent's pixels, and `button` is 1 while it is
    // held. All base versions but that of `messageMouseEnter` pass them on to the children. A window
    // gets a release if it was pressed and the pointer is still over it, and a drop if the press
    // began elsewhere.
    virtual void messageMouseMove(int x, int y, int button, bool moved);
    virtual void messageMouseDrag(int x, int y, int button, bool moved); // every update while held
    virtual void messageMouseEnter(int x, int y, int button);
    virtual void messageMouseExit(int x, int y, int button);
    virtual void messageMousePressed(int x, int y, int button);
    virtual void messageMouseReleased(int x, int y, int button);
    virtual void messageMouseReleasedOut(int x, int y, int button);
    virtual void messageMouseDrop(int x, int y, int button);
    bool isMouseDownIn() const { return mouseDownIn; }

    // True while the window keeps the pointer to itself, for a gesture of its own.
    virtual bool getMouseIgnoreChildren() const { return false; }

    // Receives events of every kind, the pointer's included, and passes them to the active, visible
    // children that are not in a transition.
    virtual void messageCallback(DEvent& event);

    // The tooltip's text and timing are stored, but nothing displays them.
    void setTooltip(bool on, const std::string& text);
    void setTooltipVisibleAfter(double seconds) { tooltipVisibleAfter = seconds; }
    void startTooltipTimer() { tooltipTimerRunning = true; }
    void resetTooltipTimer();
    void drawTooltip() {}

    void calcAlignCoord(); // places the window now instead of at its next update

protected:
    // Called by the parent's addWindow and removeWindow.
    virtual void setParent(Window* newParent) { parent = newParent; }

    // From here on, positions are the window's own pixels.
    Window* getClosestContains(int x, int y) const;
    void releaseIterate(int x, int y, int button);

    WindowAxis horizontal{alignLeft, alignRight};
    WindowAxis vertical{alignTop, alignBottom};
    bool naturalSize = true; // sized by its content, until a size is set

    double opacity = 1;
    double heldTime = 0;   // seconds since the press on this window
    double mouseVirtX = 0; // the pointer at the last move or drag, in fractions of the own size
    double mouseVirtY = 0;
    bool mouseInside = false;

    bool tooltipVisible = false; // its delay has run out
    double tooltipPosX = 0;      // the pointer at that moment, in fractions of the own size
    double tooltipPosY = 0;

private:
    friend class WindowKeeper;
    class ChildWalk;

    struct Point {
        int x;
        int y;
    };
    enum class HitShape { rectangle, circle, innerRectangle };

    void updateChildren();
    void updateTooltip();
    void updateTransition();
    void processMoveChildMes();
    void calcOpacity();
    bool isDrawn() const { return visible && visibleAtUpdate; }

    static void destroy(Window& window);
    void leaveTree();
    void addToTop(Window& child);
    void addToBottom(Window& child);
    void freeForPlace(Window& child);
    void takeOut(Window& child);
    bool isChild(const Window* window) const;

    Point toOwn(int x, int y) const { return {pixParToCurX(x), pixParToCurY(y)}; }
    Point trackPointer(int x, int y);
    Window* childAt(Point own) const;
    void enterAndExit(Window* target, Point own, int button);
    void endPress(int x, int y, int button);
    std::optional<bool> containsAnyPoint() const;

    std::string name;
    Window* parent = nullptr;
    Window* holder = nullptr;      // the window whose list of children contains this one
    std::vector<Window*> children; // not owned
    std::vector<Watch<Window>> moveToTopQueue;
    std::vector<Watch<Window>> moveToBottomQueue;
    // Shared, so that a replaced one lives until its call returns.
    std::shared_ptr<Transition> transition;

    double parentOpacity = 1;
    double opacitySelf = 1;
    Font* font = nullptr; // none: the default font
    bool fillOutside = false;
    bool drawInNormalHierarchy = true;

    bool visible = true;
    bool visibleAtUpdate = true;
    bool active = false;
    bool activeAtUpdate = false;
    bool alwaysActive = false;
    bool alwaysOnTop = false;
    bool mouseDownIn = false;
    bool mouseMoveToTop = false;

    bool neverContains = false;
    bool fullScreenContains = false;
    bool useClosestContains = false;
    HitShape hitShape = HitShape::rectangle;
    int hitLeft = 0; // of the inner rectangle, from the window's corner
    int hitTop = 0;
    int hitRight = 0;
    int hitBottom = 0;
    int circleX = 0; // from the window's corner
    int circleY = 0;
    int circleRadius = 0;

    std::string tooltipText = "None";
    bool hasTooltip = false;
    bool tooltipTimerRunning = false;
    double tooltipTimer = 0;          // seconds
    double tooltipVisibleAfter = 0.7; // seconds
};

}
