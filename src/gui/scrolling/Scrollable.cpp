/*
 * Gives a window scroll bars and moves its view over larger content. Each update decides which
 * bars are needed, leaves the view the remaining space and places the arrow buttons. Those
 * buttons, the wheel, thumb drags and presses on a track all end in setContentX or setContentY,
 * which keep the offset within the content and which derived windows override to stop at whole
 * lines. The content size has to be set before the layout, and derived windows draw their content
 * after Scrollable::draw has painted background and bars.
 */
#include "gui/scrolling/Scrollable.h"

#include "core/math/Numbers.h"
#include "core/time/Timer.h"
#include "graphics/text/Font.h"
#include "gui/input/DEvent.h"
#include "gui/widgets/WidgetDrawing.h"

#include <algorithm>

namespace BGUI {

namespace {

constexpr int wheelStep = 80;           // pixels
constexpr int thumbStrayDistance = 150; // a thumb dragged this far from the bar jumps back
constexpr double pageDelay = 0.5;       // seconds held before the track pages again
constexpr double pageInterval = 0.1;    // and between the next pages
constexpr float visibleAlpha = 0.01f;   // of the background

}

// The bars are constructed from these sizes, so the arrows must stay declared before vertBar and
// horBar.
Scrollable::Arrow::Arrow(const char* up, const char* down)
{
    button.setGraphic(up, down, up, up);
    width = button.getPixWidth();
    height = button.getPixHeight();
}

Scrollable::Scrollable()
{
    for (Arrow* arrow : {&upArrow, &downArrow, &leftArrow, &rightArrow}) {
        arrow->button.setListener(this);
        Window::addWindow(&arrow->button);
    }
}

void Scrollable::setContentX(int x)
{
    horBar.offset = horBar.getNearestOffset(x);
}

void Scrollable::setContentY(int y)
{
    vertBar.offset = vertBar.getNearestOffset(y);
}

ClipRect Scrollable::getViewArea() const
{
    return {getLeft(), getTop(), getLeft() + getViewWidth(), getTop() + getViewHeight()};
}

bool Scrollable::isInView(int ownX, int ownY) const
{
    return ownX >= 0 && ownX < getViewWidth() && ownY >= 0 && ownY < getViewHeight();
}

int Scrollable::getLineHeight() const
{
    // Callers divide by this, so a font without height must not give 0.
    return std::max(getFont()->getHeightPix(), 1);
}

void Scrollable::setContentYToLine(int y)
{
    const int lineHeight = getLineHeight();
    // Names the base version because overrides of setContentY call this method, and a virtual call
    // would recurse without end. With lines of 20, y 47 becomes 40. The clamp comes after the
    // rounding, so at the end of the content the view can start within a line.
    Scrollable::setContentY(roundToInt(static_cast<double>(y) / lineHeight) * lineHeight);
}

void Scrollable::scrollByArrow(const Button* button)
{
    if (button == &upArrow.button)
        setContentY(getContentY() - arrowStep);
    else if (button == &downArrow.button)
        setContentY(getContentY() + arrowStep);
    else if (button == &leftArrow.button)
        setContentX(getContentX() - arrowStep);
    else if (button == &rightArrow.button)
        setContentX(getContentX() + arrowStep);
}

// TextBox runs these two steps itself, because it measures its text between them.
void Scrollable::updateSelf()
{
    Window::updateSelf();
    updateScrollable();
}

void Scrollable::updateScrollable()
{
    pageTimer += Timer::instance().getWindowingDeltaT();

    // Each bar takes space from the other axis, which may then need a bar too.
    int width = getPixWidth();
    int height = getPixHeight();
    if (vertBar.isNeeded(height))
        width -= vertBar.thickness;
    const bool hasHorBar = horBar.isNeeded(width);
    if (hasHorBar)
        height -= horBar.thickness;
    // Tested again because the horizontal bar took height: in a window of 100 by 100 with bars of
    // 16, content of 110 by 90 fits in height at first, but not in the 84 that are left. The
    // horizontal bar needs no second test, since a vertical bar is newly added here only when the
    // horizontal one is already there.
    const bool hasVertBar = vertBar.isNeeded(height);
    if (hasVertBar)
        width = getPixWidth() - vertBar.thickness;

    // Both layouts come before placeArrows, which reads the view sizes and visibility they set.
    // They also pull back an offset that has become too large.
    vertBar.layOut(hasVertBar, height);
    horBar.layOut(hasHorBar, width);
    placeArrows();
}

void Scrollable::placeArrows()
{
    upArrow.button.setVisible(vertBar.isShown);
    upArrow.button.setPixAlPos(getViewWidth(), 0);
    downArrow.button.setVisible(vertBar.isShown);
    downArrow.button.setPixAlPos(getViewWidth(), getViewHeight() - downArrow.height);
    leftArrow.button.setVisible(horBar.isShown);
    leftArrow.button.setPixAlPos(0, getViewHeight());
    rightArrow.button.setVisible(horBar.isShown);
    rightArrow.button.setPixAlPos(getViewWidth() - rightArrow.width, getViewHeight());
}

void Scrollable::draw()
{
    const ClipRect area = screenRect(*this);
    if (backColour.a > visibleAlpha)
        fillRect(area, faded(backColour, getOpacity()));

    const Colour trackColour = grey(0.8, getOpacity());
    const int viewRight = area.left + getViewWidth();
    const int viewBottom = area.top + getViewHeight();
    if (vertBar.isShown) {
        fillRect(
            {viewRight, area.top + vertBar.trackStart, area.right, area.top + vertBar.trackEnd},
            trackColour);
        drawBar(viewRight, area.top + vertBar.thumbStart, area.right, area.top + vertBar.thumbEnd);
    }
    if (horBar.isShown) {
        fillRect(
            {area.left + horBar.trackStart, viewBottom, area.left + horBar.trackEnd, area.bottom},
            trackColour);
        drawBar(area.left + horBar.thumbStart, viewBottom, area.left + horBar.thumbEnd,
                area.bottom);
    }
    Window::draw();
}

// Draws a raised bar, lit from the top left, with a bevel of two pixels.
void Scrollable::drawBar(int left, int top, int right, int bottom)
{
    if (right <= left || bottom <= top)
        return;

    fillRect({left, top, right, bottom}, grey(0.75, getOpacity()));
    const Colour light = grey(0.9, getOpacity());
    const Colour dark = grey(0.2, getOpacity());
    // The right and bottom edges lie just outside the bar, hence the 1 subtracted from each. The
    // dark lines come last and so take the corners they share with light ones.
    for (const int inset : {1, 0}) {
        const int l = left + inset;
        const int t = top + inset;
        const int r = right - 1 - inset;
        const int b = bottom - 1 - inset;
        drawLine(l, t, r, t, light);
        drawLine(l, t, l, b, light);
        drawLine(l, b, r, b, dark);
        drawLine(r, t, r, b, dark);
    }
}

void Scrollable::messageMousePressed(int x, int y, int button)
{
    const int ownX = pixParToCurX(x);
    const int ownY = pixParToCurY(y);
    // Forgets a part held since an earlier press, so that at most one bar answers the drags that
    // follow.
    releaseBars();
    if (vertBar.isShown && ownX >= getViewWidth() && ownX < getPixWidth())
        if (const auto newY = vertBar.press(ownY))
            setContentY(*newY);
    if (horBar.isShown && ownY >= getViewHeight() && ownY < getPixHeight())
        if (const auto newX = horBar.press(ownX))
            setContentX(*newX);
    Window::messageMousePressed(x, y, button);
}

void Scrollable::messageMouseDrag(int x, int y, int button, bool moved)
{
    const int ownX = pixParToCurX(x);
    const int ownY = pixParToCurY(y);
    const bool isNearVertBar =
        ownX > getViewWidth() - thumbStrayDistance && ownX < getViewWidth() + thumbStrayDistance;
    // Both bars are asked, but only one whose thumb is held gives an offset.
    if (const auto newY = vertBar.dragThumb(ownY, isNearVertBar))
        setContentY(*newY);
    const bool isNearHorBar =
        ownY > getViewHeight() - thumbStrayDistance && ownY < getPixHeight() + thumbStrayDistance;
    if (const auto newX = horBar.dragThumb(ownX, isNearHorBar))
        setContentX(*newX);

    // heldTime delays the first repeat and pageTimer spaces the later ones. repeatPage gives
    // nothing once the thumb has reached the pointer, so paging stops there.
    if (heldTime > pageDelay && pageTimer > pageInterval) {
        if (const auto newY = vertBar.repeatPage(ownY)) {
            pageTimer = 0;
            setContentY(*newY);
        } else if (const auto newX = horBar.repeatPage(ownX)) {
            pageTimer = 0;
            setContentX(*newX);
        }
    }
    Window::messageMouseDrag(x, y, button, moved);
}

void Scrollable::messageMouseReleased(int x, int y, int button)
{
    releaseBars();
    Window::messageMouseReleased(x, y, button);
}

void Scrollable::messageMouseReleasedOut(int x, int y, int button)
{
    releaseBars();
    Window::messageMouseReleasedOut(x, y, button);
}

void Scrollable::releaseBars()
{
    vertBar.release();
    horBar.release();
}

void Scrollable::messageCallback(DEvent& event)
{
    if (useScrollWheel) {
        if (event.type == DEvent::wheelUp)
            setContentY(getContentY() - wheelStep);
        else if (event.type == DEvent::wheelDown)
            setContentY(getContentY() + wheelStep);
        else if (event.type == DEvent::wheelLeft)
            setContentX(getContentX() - wheelStep);
        else if (event.type == DEvent::wheelRight)
            setContentX(getContentX() + wheelStep);
    }
    Window::messageCallback(event);
}

}
