/*
 * Stacks entries below each other and fits the menu around them. An entry's vertical place is set
 * once, when it is added, while widths and the menu's size are worked out again in each update.
 */
#include "gui/widgets/PopupMenu.h"

#include "gui/widgets/WidgetDrawing.h"

#include <algorithm>

namespace BGUI {

PopupMenu::PopupMenu()
{
    setVisible(false);
    setAlwaysOnTop(true);
}

void PopupMenu::addWindow(Window* entry)
{
    int y = 0;
    for (const Window* above : getChildren())
        y += above->getPixHeight();
    // The heights of the earlier entries decide the place: after two of 20 pixels, the next goes
    // to 40.
    entry->setPixAlPos(0, y);
    Window::addWindow(entry);
    fitEntries();
}

void PopupMenu::fitEntries()
{
    int width = 0;
    int height = 0;
    for (const Window* entry : getChildren()) {
        width = std::max(width, entry->getPixWidth());
        height += entry->getPixHeight();
    }
    // Needs a second pass, because the widest entry is known only after the first.
    for (Window* entry : getChildren())
        entry->setPixWidth(width);
    setPixSize(width, height);
}

void PopupMenu::updateSelf()
{
    fitEntries();
    Window::updateSelf();
}

void PopupMenu::draw()
{
    const ClipRect area = screenRect(*this);
    fillRect(area, Colour());
    drawRectEdge(area, Colour(0, 0, 0, 1));
    Window::draw();
}

// Closes before the entry reports its release, so that the owner may open the menu again.
void PopupMenu::messageMouseReleased(int x, int y, int button)
{
    setActive(false);
    Window::messageMouseReleased(x, y, button);
}

}
