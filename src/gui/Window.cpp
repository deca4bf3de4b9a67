/*
 * Implements a tree of windows in which position, size and opacity flow from parent to child
 * during update. A window refreshes itself before its children, so they see its values from the
 * same pass. The holder is the window whose list contains this one, while the parent supplies the
 * coordinates; the two are tracked separately. The front of a list is the top, and both updating
 * and drawing start from the back. The lists hold plain pointers, so a window must leave the tree
 * before its memory goes.
 */
#include "gui/Window.h"

#include "core/Display.h"
#include "core/math/Numbers.h"
#include "core/time/Timer.h"
#include "graphics/Shapes.h"
#include "graphics/text/Fonts.h"
#include "gui/ChildWalk.h"
#include "gui/Manager.h"
#include "gui/Transition.h"
#include "gui/WindowKeeper.h"

#include <algorithm>

namespace BGUI {

// Centres the sprite coordinates on the window: a display width of 1920 gives -960 to 960.
Window::Window()
{
    horizontal.spriteEnd = display.width / 2;
    horizontal.spriteStart = -horizontal.spriteEnd;
    vertical.spriteEnd = display.height / 2;
    vertical.spriteStart = -vertical.spriteEnd;
}

Window::~Window()
{
    // Covers windows that don't end through delete. After an earlier call there is nothing left to
    // detach, so a repeat is harmless.
    leaveTree();
}

// With std::destroying_delete_t, a delete expression calls this before any destructor has run, so
// the window is still whole while it leaves the tree. The language then runs no destructor by
// itself; destroy does that and frees the memory.
void Window::operator delete(Window* window, std::destroying_delete_t)
{
    window->leaveTree();
    WindowKeeper::dispose(*window);
}

void Window::destroy(Window& window)
{
    // Must be taken before the destructor runs, since dynamic_cast needs a living object.
    void* memory = dynamic_cast<void*>(&window); // where the derived object begins
    window.~Window();
    // Calls the overload that only frees memory; a delete expression would start the disposal
    // again.
    operator delete(memory);
}

void* Window::operator new(std::size_t size)
{
    return ::operator new(size);
}

void Window::operator delete(void* memory)
{
    ::operator delete(memory);
}

void Window::leaveTree()
{
    // Comes first, so that watches already read null while the window is being detached.
    endWatches();
    if (holder)
        holder->takeOut(*this);
    // The children are detached, not deleted. takeOut shortens the list each time, which ends the
    // loop.
    while (!children.empty())
        takeOut(*children.back());
    moveToTopQueue.clear(); // otherwise a running update would add a child again
    moveToBottomQueue.clear();
}

void Window::update()
{
    activeAtUpdate = active;
    visibleAtUpdate = visible;
    // A hidden window also pauses its children, its transition and its queued moves. That is why a
    // transition shows its window at the start.
    if (!visible)
        return;

    updateSelf();
    updateChildren();
    processMoveChildMes();
}

void Window::updateSelf()
{
    if (mouseDownIn)
        heldTime += Timer::instance().getWindowingDeltaT();

    // Without a parent, the position, size and opacity last set stay in force.
    if (parent) {
        setParentPixPos(parent->getChildsParentAbsX(), parent->getChildsParentAbsY());
        setParentPixSize(parent->getPixWidth(), parent->getPixHeight());
        parentOpacity = parent->getOpacity();
    }

    // Needs the parent's values from above. The transition comes last so that its slide or fade
    // isn't overwritten by these calculations.
    calcAlignCoord();
    calcOpacity();
    horizontal.syncPosition();
    vertical.syncPosition();

    updateTooltip();
    updateTransition();
}

void Window::updateChildren()
{
    // A child's update may remove windows from this list, which would upset a plain iterator;
    // takeOut reports each removal to the running walks.
    ChildWalk walk(*this, ChildWalk::Order::fromBottom);
    while (Window* child = walk.next())
        child->update();
}

// A callback may replace the transition, so a local pointer keeps this one alive until the end.
void Window::updateTransition()
{
    const std::shared_ptr<Transition> running = transition;
    if (!running)
        return;

    if (!running->isDone()) {
        running->update();
        return;
    }

    // Reached one update after the transition became done, so its last step can be drawn first.
    running->finish();
    transitionFinished(running->isIn());
    // transitionFinished may have set a new transition, which must not be dropped here.
    if (transition == running)
        transition.reset();
}

void Window::setTransition(std::unique_ptr<Transition> newTransition)
{
    // Releases the old transition, whose destructor hands on its follow-up if it still has one.
    transition = std::move(newTransition);
    // The copy keeps the transition alive while setWindow runs, as showing the window may trigger
    // a callback that replaces it.
    if (const std::shared_ptr<Transition> bound = transition)
        bound->setWindow(this);
}

void Window::draw()
{
    if (!isDrawn())
        return;

    ChildWalk walk(*this, ChildWalk::Order::fromBottom);
    while (Window* child = walk.next())
        if (child->isDrawn() && child->drawInNormalHierarchy)
            child->draw();

    drawBetweenWindowAndTransition();
    // Paints only around a window that is smaller than the display in at least one direction, and
    // after the children, so it covers parts of them that stick out.
    if (fillOutside && (getPixWidth() < display.width || getPixHeight() < display.height))
        Shapes::instance().drawRectCutOut(nullptr, 0, 0, display.width, display.height, getLeft(),
                                          getTop(), getRight(), getBottom(), Palette::defaultBackR,
                                          Palette::defaultBackG, Palette::defaultBackB,
                                          getOpacity());
    drawBetweenFillOutsideAndTransition();

    if (transition)
        transition->drawOnTop();
}

void Window::addWindow(Window* child)
{
    addToTop(*child);
    child->setParent(this);
}

// Changes the list only; unlike addWindow, it doesn't make this window the parent.
void Window::addWindowToBottom(Window* child)
{
    addToBottom(*child);
}

void Window::removeWindow(Window* child)
{
    // A child held by another window stays in that list, but its parent is cleared in either case.
    if (child->holder == this)
        takeOut(*child);
    child->setParent(nullptr);
}

void Window::moveChildToTop(Window* child)
{
    if (child)
        addToTop(*child);
}

void Window::moveChildToBottom(Window* child)
{
    if (child)
        addToBottom(*child);
}

// Postpones the move until the children have been updated. The queue holds watches, so a child
// deleted in the meantime is skipped.
void Window::moveChildToTopMes(Window* child)
{
    moveToTopQueue.emplace_back(child);
}

void Window::moveChildToBottomMes(Window* child)
{
    moveToBottomQueue.emplace_back(child);
}

void Window::processMoveChildMes()
{
    // Handled in the order of the calls: if A and then B are queued for the top, B ends above A,
    // unless A alone is always on top.
    for (const Watch<Window>& child : moveToTopQueue)
        moveChildToTop(child.get());
    moveToTopQueue.clear();

    for (const Watch<Window>& child : moveToBottomQueue)
        moveChildToBottom(child.get());
    moveToBottomQueue.clear();
}

void Window::addToTop(Window& child)
{
    freeForPlace(child);
    // Found after freeForPlace, since erasing would invalidate it. An ordinary window goes behind
    // the leading windows that are always on top: adding C to T, A, B, where T is such a window,
    // gives T, C, A, B.
    const auto place = child.alwaysOnTop
                           ? children.begin()
                           : std::ranges::find_if_not(children, &Window::isAlwaysOnTop);
    children.insert(place, &child);
    child.holder = this;
}

void Window::addToBottom(Window& child)
{
    freeForPlace(child);
    children.push_back(&child);
    child.holder = this;
}

// Removes the window from its current list of children, because it may be in only one. A child that
// only moves within its list stays part of the running walks.
void Window::freeForPlace(Window& child)
{
    if (child.holder == this)
        std::erase(children, &child);
    else if (child.holder)
        child.holder->takeOut(child);
}

void Window::takeOut(Window& child)
{
    std::erase(children, &child);
    // Makes running walks skip the child, which may be about to be destroyed.
    ChildWalk::passOver(child);
    child.holder = nullptr;
    // A parent other than this window is left alone.
    if (child.parent == this)
        child.parent = nullptr;
}

bool Window::isChild(const Window* window) const
{
    return std::ranges::find(children, window) != children.end();
}

Window* Window::getChild(const std::string& childName) const
{
    // Searches from the top and doesn't look into grandchildren.
    const auto child = std::ranges::find(children, childName, &Window::getName);
    return child == children.end() ? nullptr : *child;
}

bool Window::setChildVisible(const std::string& childName, bool on)
{
    Window* child = getChild(childName);
    if (child)
        child->setVisible(on);
    // The pointer becomes true if the child exists, whatever its new visibility.
    return child;
}

void Window::setPixWidth(int pixels)
{
    // A size set explicitly ends the natural size; the other size setters do the same.
    naturalSize = false;
    horizontal.setPixSize(pixels);
}

void Window::setPixHeight(int pixels)
{
    naturalSize = false;
    vertical.setPixSize(pixels);
}

void Window::setPixSize(int width, int height)
{
    setPixWidth(width);
    setPixHeight(height);
}

void Window::setVirtWidth(double fraction)
{
    naturalSize = false;
    horizontal.setVirtSize(fraction);
}

void Window::setVirtHeight(double fraction)
{
    naturalSize = false;
    vertical.setVirtSize(fraction);
}

void Window::setVirtSize(double width, double height)
{
    setVirtWidth(width);
    setVirtHeight(height);
}

void Window::setAlign(int horizontally, int vertically)
{
    horizontal.alignment = horizontally;
    vertical.alignment = vertically;
}

void Window::setPixAlPos(int x, int y)
{
    setPixAlPosX(x);
    setPixAlPosY(y);
}

void Window::setVirtAlPos(double x, double y)
{
    setVirtAlPosX(x);
    setVirtAlPosY(y);
}

void Window::setCenterX()
{
    // Centres by the display's size, not the parent's, so set the width first: 400 on a display of
    // 1920 gives 760.
    setPixAlPosX((display.width - getPixWidth()) / 2);
}

void Window::setCenterY()
{
    setPixAlPosY((display.height - getPixHeight()) / 2);
}

void Window::setUseVirtCoordPos(bool x, bool y)
{
    horizontal.useVirtPos = x;
    vertical.useVirtPos = y;
}

void Window::setUseVirtCoordDim(bool width, bool height)
{
    horizontal.useVirtSize = width;
    vertical.useVirtSize = height;
}

void Window::setVirtPos(double x, double y)
{
    horizontal.setVirtPos(x);
    vertical.setVirtPos(y);
}

void Window::setParentPixPos(int x, int y)
{
    horizontal.parentPixPos = x;
    vertical.parentPixPos = y;
}

void Window::setParentPixSize(int width, int height)
{
    horizontal.parentPixSize = width;
    vertical.parentPixSize = height;
}

void Window::calcAlignCoord()
{
    // Uses the parent's position and size, so those must be up to date.
    horizontal.calcAlignCoord();
    vertical.calcAlignCoord();
}

int Window::spriteToScreenX(double x) const
{
    return roundToInt(spriteToScreenXDouble(x));
}

int Window::spriteToScreenY(double y) const
{
    return roundToInt(spriteToScreenYDouble(y));
}

int Window::windowToSpriteX(int x) const
{
    return roundToInt(getSpriteLeft() + x);
}

int Window::windowToSpriteY(int y) const
{
    return roundToInt(getSpriteTop() + y);
}

void Window::parToSprite(int x, int y, int& spriteX, int& spriteY) const
{
    // Goes from parent pixels to window pixels, then to sprite coordinates.
    spriteX = windowToSpriteX(pixParToCurX(x));
    spriteY = windowToSpriteY(pixParToCurY(y));
}

Vector2d Window::getMouseSpritePos() const
{
    const Manager& manager = Manager::instance();
    return Vector2d(screenToSpriteX(manager.getMouseX()), screenToSpriteY(manager.getMouseY()));
}

void Window::setOpacitySelf(double newOpacity)
{
    opacitySelf = std::clamp(newOpacity, 0.0, 1.0);
}

void Window::setOpacity(double newOpacity)
{
    // Lasts only until the next calcOpacity, whereas opacitySelf persists. A transition therefore
    // sets its fade anew in each update.
    opacity = std::clamp(newOpacity, 0.0, 1.0);
}

void Window::calcOpacity()
{
    // A parent at 0.5 and an own opacity of 0.8 give 0.4.
    setOpacity(parentOpacity * opacitySelf);
}

Font* Window::getFont() const
{
    // Looked up on each call, so a window without its own font follows the normal slot.
    return font ? font : Fonts::instance().getFont(FontSlot::normal);
}

void Window::setFont(FontSlot slot)
{
    setFont(Fonts::instance().getFont(slot));
}

}
