/*
 * Lays out menu titles from left to right and opens the matching menu when one is released. The
 * bar owns the title buttons, but the menus are added to the bar's parent and only watched from
 * here. Items may be added before or after the bar gets its parent, as both paths attach the
 * menus.
 */
#include "gui/widgets/MenuBar.h"

#include "gui/widgets/PopupMenu.h"
#include "gui/widgets/WidgetDrawing.h"

#include <algorithm>

namespace BGUI {

MenuBar::MenuBar()
{
    setAlwaysOnTop(true);
}

void MenuBar::addItem(const std::string& title, PopupMenu* menu)
{
    // A new title starts where the others end: after titles 40 and 60 pixels wide it is placed at
    // 100.
    int x = 0;
    int height = 0;
    for (const Item& item : items) {
        x += item.title->getPixWidth();
        height = std::max(height, item.title->getPixHeight());
    }

    auto button = std::make_unique<MenuButton>();
    button->setName(title);
    button->setText(title);
    button->setPixAlPos(x, 0);
    button->setListener(this);
    addWindow(button.get());
    setPixHeight(std::max(height, button->getPixHeight()));
    items.push_back({std::move(button), menu});

    // Without a parent yet, the menu waits in items until setParent attaches it.
    if (getParent() && menu)
        getParent()->addWindow(menu);
}

void MenuBar::setParent(Window* newParent)
{
    Window::setParent(newParent);
    if (!newParent)
        return;
    for (const Item& item : items)
        if (item.menu)
            newParent->addWindow(item.menu.get());
}

void MenuBar::updateSelf()
{
    if (getParent())
        setPixWidth(getParent()->getPixWidth());
    Window::updateSelf();
}

void MenuBar::draw()
{
    fillRect(screenRect(*this), Colour());
    Window::draw();
}

void MenuBar::buttonReleased(Button* button)
{
    const auto item = std::ranges::find_if(
        items, [=](const Item& candidate) { return candidate.title.get() == button; });
    // A title may have no menu, or its menu may be gone by now.
    if (item == items.end() || !item->menu)
        return;

    PopupMenu& menu = *item->menu.get();
    menu.setVisible(true);
    menu.setActive(true);
    menu.setPixAlPos(button->getPixPosX(), button->getPixPosY() + button->getPixHeight());
}

}
