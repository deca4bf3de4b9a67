/*
 * Builds menus from tables of entries and keeps their captions, ticks and disabled state up to
 * date. Each entry's button reports to one shared Widgets object, which runs the action set up
 * here. The state is only as fresh as the last refresh.
 */
#include "editor/forms/Menus.h"

#include "editor/EditorScreen.h"
#include "gui/widgets/MenuBar.h"
#include "gui/widgets/PopupMenu.h"

using namespace BGUI;

Menus::Menus(EditorScreen& editor) : editor(editor), widgets(editor), bar(widgets.add<MenuBar>({}))
{}

// Defined here because destroying the popups needs their complete class, which the header only
// declares.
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
        // The lambda copies what it needs, because the item is moved away below. For an entry of
        // the view, insistOnDialog isn't even called.
        widgets.setAction(*button, [this, action = item.action, isOfView = item.isOfView] {
            if (isOfView || !editor.insistOnDialog())
                action();
            if (Form* dialog = Form::topmostDialog(editor))
                dialog->setActive(true); // the press on the menu has taken the keys from it
        });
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
        // "Grid" with the detail "20" reads "Grid 20"; the window name stays "Grid".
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

// The flag is held by reference and has to outlive the menu.
Menus::Item toggle(const std::string& caption, bool& flag)
{
    return {.caption = caption,
            .action = [&flag] { flag = !flag; },
            .isChecked = [&flag] { return flag; },
            .isOfView = true};
}
