/*
 * Keeps rows of texts with one selected index and draws them in columns at the window font's line
 * height. Presses, arrow keys and the removal or swapping of rows all change the selection through
 * setSelected, which scrolls to the row and tells the listener. updateSelf passes the total height
 * to the scrolling base before the bars are laid out, and draw and the press handler convert
 * between pixels and rows with the same offset and line height.
 */
#include "gui/scrolling/ListBox.h"

#include "graphics/text/Font.h"
#include "gui/input/DEvent.h"
#include "gui/widgets/WidgetDrawing.h"
#include "platform/KInput.h"

#include <algorithm>
#include <utility>

namespace BGUI {

namespace {

const std::string& firstText(const ListBoxItem& item)
{
    static const std::string none;
    return item.texts.empty() ? none : item.texts.front();
}

}

// The reference is valid only until the next column is added, since the vector may then move its
// elements.
ColumnDescription& ListBox::addColumn(int x, int width, int align)
{
    return columns.emplace_back(ColumnDescription{x, width, align});
}

void ListBox::addItem(ListBoxItem item)
{
    items.push_back(std::move(item));
}

void ListBox::addItem(const std::string& first, const std::string& second, const std::string& third)
{
    addItem(ListBoxItem{{first, second, third}});
}

void ListBox::changeItem(const std::string& oldText, const std::string& newText)
{
    for (ListBoxItem& item : items)
        if (!item.texts.empty() && item.texts.front() == oldText)
            item.texts.front() = newText;
}

void ListBox::removeItem(int index)
{
    if (!isItem(index))
        return;
    // The row goes first, so that setSelected checks against the shortened list. Removing a
    // selected row 0 asks for -1, which clears the selection, or for the new row 0 if one must be
    // selected.
    items.erase(items.begin() + index);
    if (selected >= index)
        setSelected(mustBeSelected ? std::max(index - 1, 0) : index - 1);
}

void ListBox::swapItems(int a, int b)
{
    if (!isItem(a) || !isItem(b))
        return;
    std::swap(items[a], items[b]);
    if (selected == a)
        setSelected(b);
    else if (selected == b)
        setSelected(a);
}

void ListBox::clear()
{
    const int before = selected;
    items.clear();
    // A selection that must exist keeps its index, which then lies outside the list until enough
    // rows are added again.
    if (!mustBeSelected)
        selected = -1;
    reportChange(before);
}

int ListBox::getItem(const std::string& text) const
{
    const auto found = std::ranges::find(items, text, firstText);
    return found == items.end() ? -1 : static_cast<int>(found - items.begin());
}

std::string ListBox::getString(int index) const
{
    // Without columns the result is empty even for a valid row.
    return isItem(index) && !columns.empty() ? firstText(items[index]) : std::string();
}

void ListBox::setSelected(int index)
{
    const int before = selected;
    if (isItem(index)) {
        selected = index;
        scrollToSelected();
        // The scroll above was limited by the height from the last update, so a row added since
        // may have been out of reach; the next update scrolls again.
        scrollAtUpdate = true;
    } else if (!mustBeSelected) {
        selected = -1;
    }
    reportChange(before);
}

void ListBox::reportChange(int selectedBefore)
{
    if (selected != selectedBefore && listener)
        listener->itemSelected(this, selected);
}

void ListBox::makeItemVisible(int index)
{
    if (!isItem(index))
        return;
    selected = index;
    scrollToSelected();
}

void ListBox::scrollToSelected()
{
    const int rowHeight = getLineHeight();
    const int top = selected * rowHeight;
    const int belowViewTop = top - getContentY();
    if (belowViewTop < 0)
        setContentY(top);
    // With rows of 20 and a view of 110, five rows fit, so row 10 at 200 moves the view to 200 - 4
    // * 20 = 120 and becomes the last complete row.
    if (belowViewTop + rowHeight >= getViewHeight())
        setContentY(top - (getViewHeight() / rowHeight - 1) * rowHeight);
}

void ListBox::updateSelf()
{
    arrowStep = getLineHeight();
    setContentHeight(getLineHeight() * getNumItems());
    Scrollable::updateSelf();

    if (std::exchange(scrollAtUpdate, false) && isItem(selected))
        scrollToSelected();
}

// Draws only the rows that are completely visible.
void ListBox::draw()
{
    Scrollable::draw();

    const int rowHeight = getLineHeight();
    const int viewBottom = getContentY() + getViewHeight();
    // Rounds up to skip a row cut by the top edge: at offset 90 with rows of 20, (90 + 19) / 20
    // gives row 5.
    const int first = (getContentY() + rowHeight - 1) / rowHeight;
    for (int i = first; i < getNumItems() && (i + 1) * rowHeight <= viewBottom; ++i) {
        const int y = getTop() + i * rowHeight - getContentY();
        if (i == selected)
            fillRect({getLeft(), y, getLeft() + getViewWidth(), y + rowHeight},
                     Colour(0.2f, 0.2f, 1, getOpacity()));
        setColour(*getFont(), grey(i == selected ? 1 : 0, getOpacity()));
        drawItemText(items[i], getLeft(), y);
    }
}

void ListBox::drawItemText(const ListBoxItem& item, int x, int y)
{
    Font& font = *getFont();
    const std::size_t count = std::min(columns.size(), item.texts.size());
    for (std::size_t i = 0; i < count; ++i) {
        const ColumnDescription& column = columns[i];
        const int left = x + column.x;
        const int right = x + std::min(column.width, getViewWidth());
        if (column.align == alignLeft)
            font.drawStringFromLeft(item.texts[i], left, y);
        else if (column.align == alignRight)
            font.drawStringFromRight(item.texts[i], right, y);
        else if (column.align == alignCentre)
            font.drawStringCentered(item.texts[i], left, right, y);
    }
}

void ListBox::messageMousePressed(int x, int y, int button)
{
    const int ownX = pixParToCurX(x);
    const int ownY = pixParToCurY(y);
    // A press below the last row gives an invalid index, which clears the selection unless one
    // must be kept.
    if (isInView(ownX, ownY))
        setSelected((ownY + getContentY()) / getLineHeight());
    Scrollable::messageMousePressed(x, y, button);
}

void ListBox::messageCallback(DEvent& event)
{
    Scrollable::messageCallback(event);
    if (event.type != DEvent::keyPressed || !selectedScroll)
        return;
    // Up stops at row 0 instead of clearing the selection; down from no selection, -1, goes to row
    // 0.
    if (event.key == keyUp && selected >= 1)
        setSelected(selected - 1);
    else if (event.key == keyDown && selected < getNumItems() - 1)
        setSelected(selected + 1);
}

}
