#pragma once

#include "gui/buttons/MenuButton.h"

#include <memory>
#include <string>
#include <vector>

namespace BGUI {

class PopupMenu;

// A strip of menu titles along the top of its parent. A click on a title opens its menu below; the
// menus are the parent's children and belong to whoever made them.
class MenuBar : public Window, public Listener {
public:
    MenuBar();

    void addItem(const std::string& title, PopupMenu* menu);

    void updateSelf() override;
    void draw() override;
    void buttonReleased(Button* button) override;

protected:
    void setParent(Window* newParent) override;

private:
    struct Item {
        std::unique_ptr<MenuButton> title;
        Watch<PopupMenu> menu;
    };

    std::vector<Item> items;
};

}
