#pragma once

#include "editor/forms/Widgets.h"

class EditorScreen;

namespace BGUI {
class MenuBar;
class PopupMenu;
}

// An editor's menu bar, made from tables. An entry has its first caption as its window name. While a
// dialog is open, only the entries that change nothing but the view do their work.
class Menus {
public:
    struct Item {
        std::string caption;
        Widgets::Action action;
        std::function<bool()> isEnabled;     // always, if this is empty
        std::function<bool()> isChecked;     // never, if this is empty
        std::function<std::string()> detail; // follows the caption
        bool isOfView = false;
    };

    explicit Menus(EditorScreen& editor);
    ~Menus();

    void add(const std::string& title, std::vector<Item> items);
    void refresh(); // asks every entry for its state
    bool isOpen() const;

private:
    EditorScreen& editor;
    Widgets widgets;
    BGUI::MenuBar& bar;
    std::vector<std::unique_ptr<BGUI::PopupMenu>> popups;
    std::vector<std::pair<std::unique_ptr<BGUI::MenuButton>, Item>> entries;
};

// Makes an entry of the view that switches a flag and shows it.
Menus::Item toggle(const std::string& caption, bool& flag);
