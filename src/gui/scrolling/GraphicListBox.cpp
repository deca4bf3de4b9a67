/*
 * Shows images in a scrollable grid, filled row by row, with at most one selected. An item's index
 * gives its place: the remainder by `columns` is the column, the quotient the row. Clicks and
 * arrow keys both end in setSelected, which also scrolls the item into view. updateSelf derives
 * the content size from the item count before the base class updates.
 */
#include "gui/scrolling/GraphicListBox.h"

#include "graphics/text/Font.h"
#include "gui/input/DEvent.h"
#include "gui/widgets/WidgetDrawing.h"
#include "platform/KInput.h"

#include <algorithm>

namespace BGUI {

void GraphicListBox::setColumns(int count)
{
    // At least 1, because the count is a divisor throughout; the item sizes are kept above 0 for
    // the same reason.
    columns = std::max(count, 1);
}

void GraphicListBox::setItemSize(int width, int height)
{
    itemWidth = std::max(width, 1);
    itemHeight = std::max(height, 1);
}

void GraphicListBox::addItem(const GraphicListBoxItem& item)
{
    items.emplace_back(item.imageMap, item.cell);
}

void GraphicListBox::clear()
{
    items.clear();
    selected = -1;
}

void GraphicListBox::setSelected(int index)
{
    // An index outside the list clears the selection and leaves the scroll position as it is.
    selected = isItem(index) ? index : -1;
    if (selected < 0)
        return;

    // With 4 columns of width 32, item 10 is in column 2 of row 2, so its right edge is at 96 and
    // its left edge at 64.
    const int right = (selected % columns + 1) * itemWidth;
    const int bottom = (selected / columns + 1) * itemHeight;
    const int viewRight = getContentX() + getViewWidth();
    const int viewBottom = getContentY() + getViewHeight();
    if (right - itemWidth < getContentX())
        setContentX(right - itemWidth);
    if (right >= viewRight)
        setContentX(right - getViewWidth());
    if (bottom - itemHeight < getContentY())
        setContentY(bottom - itemHeight);
    if (bottom >= viewBottom)
        setContentY(bottom - getViewHeight());
}

void GraphicListBox::updateSelf()
{
    arrowStep = getFont()->getHeightPix();
    setContentWidth(columns * itemWidth);
    // Rounds up, so that a part-filled last row counts: 10 items in 4 columns give 13 / 4 = 3
    // rows.
    setContentHeight((getNumItems() + columns - 1) / columns * itemHeight);
    Scrollable::updateSelf();
}

void GraphicListBox::draw()
{
    Scrollable::draw();

    const ClipRect view = getViewArea();
    for (int i = 0; i < getNumItems(); ++i) {
        const int x = view.left + i % columns * itemWidth - getContentX();
        const int y = view.top + i / columns * itemHeight - getContentY();
        // Items wholly outside the view are skipped; those cut by its edge are still drawn,
        // limited to the view.
        if (x + itemWidth < view.left || y + itemHeight < view.top || x > view.right ||
            y > view.bottom)
            continue;

        if (i == selected)
            fillRect({std::max(x, view.left), std::max(y, view.top),
                      std::min(x + itemWidth, view.right), std::min(y + itemHeight, view.bottom)},
                     Colour(0.2f, 0.2f, 1, getOpacity()));
        const CellImage& image = items[i];
        // Centres the image in its cell: one 20 wide in a cell of 32 starts 6 pixels in.
        image.drawWithin(view, x + (itemWidth - image.getWidth()) / 2,
                         y + (itemHeight - image.getHeight()) / 2, grey(1, getOpacity()));
    }
}

void GraphicListBox::messageMousePressed(int x, int y, int button)
{
    const int ownX = pixParToCurX(x);
    const int ownY = pixParToCurY(y);
    if (isInView(ownX, ownY)) {
        const int column = (ownX + getContentX()) / itemWidth;
        const int row = (ownY + getContentY()) / itemHeight;
        // A click right of the last column must not count, as column 4 of row 0 in a grid of 4
        // would select the first item of row 1. A click on an empty place in the last row clears
        // the selection too, through setSelected.
        setSelected(column < columns ? column + row * columns : -1);
    }
    Scrollable::messageMousePressed(x, y, button);
}

void GraphicListBox::messageCallback(DEvent& event)
{
    Scrollable::messageCallback(event);
    if (event.type == DEvent::keyPressed)
        moveSelection(event.key);
}

// The selection does not move past the edges of the grid.
void GraphicListBox::moveSelection(int key)
{
    // Stays -1 for other keys, which isItem turns down, so the selection is kept. Left and right
    // stop at the row's ends: from item 3 of 4 columns, 4 % 4 is 0 and right does nothing. Up and
    // down need no such test, since a step off the grid gives an index without an item.
    int next = -1;
    if (key == keyLeft && horSelectedScroll && selected % columns != 0)
        next = selected - 1;
    else if (key == keyRight && horSelectedScroll && (selected + 1) % columns != 0)
        next = selected + 1;
    else if (key == keyUp && vertSelectedScroll)
        next = selected - columns;
    else if (key == keyDown && vertSelectedScroll)
        next = selected + columns;
    if (isItem(next))
        setSelected(next);
}

}
