#include "editor/forms/Menus.h"

#include "gui/widgets/MenuBar.h"
#include "gui/widgets/PopupMenu.h"

using namespace BGUI;

Menus::Menus(Window& parent) : widgets(parent), bar(widgets.add<MenuBar>({})) {}

Menus::~Menus() = default;

void Menus::add(const std::string& title, std::vector<Item> items)
{
    PopupMenu& popup = *popups.emplace_back(std::make_unique<PopupMenu>());
    popup.setName(title + " menu");
    for (Item& item : items) {
        auto button = std::make_unique<MenuButton>();
        button->setName(item.caption);
        button->setText(item.caption);
        button->setListener(&widgets);
        widgets.setAction(*button, item.action);
        popup.addWindow(button.get());
        entries.emplace_back(std::move(button), std::move(item));
    }
    bar.addItem(title, &popup);
}

void Menus::refresh()
{
    for (const auto& [button, item] : entries) {
        button->setDisabled(item.isEnabled && !item.isEnabled());
        if (item.isChecked)
            button->setChecked(item.isChecked());
        if (item.detail) {
            const std::string detail = item.detail();
            button->setText(detail.empty() ? item.caption : item.caption + " " + detail);
        }
    }
}

bool Menus::isOpen() const
{
    return std::ranges::any_of(popups, &Window::isVisible);
}
