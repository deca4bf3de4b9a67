#pragma once

#include "gui/scrolling/Scrollable.h"

#include <string>
#include <vector>

namespace BGUI {

struct ListBoxItem {
    std::vector<std::string> texts; // one for each column
};

struct ColumnDescription {
    int x = 0;     // from the row's left edge, pixels
    int width = 0; // where the column ends, also from the row's left edge; unused with alignLeft
    int align = Window::alignLeft; // or alignRight or alignCentre
};

// A list in which at most one row is selected, by a press, the arrow keys or its owner. The
// listener gets itemSelected for every change, including changes by code. It shows nothing until it
// has a column.
class ListBox : public Scrollable {
public:
    ColumnDescription& addColumn(int x, int width, int align);

    void addItem(ListBoxItem item);
    void addItem(const std::string& first, const std::string& second = {},
                 const std::string& third = {});
    void changeItem(const std::string& oldText, const std::string& newText); // first texts
    void removeItem(int index);   // a selection from there on moves to the row before
    void swapItems(int a, int b); // the selection goes with its row
    void clear();
    int getItem(const std::string& text) const; // the row with this first text; -1 without one
    int getNumItems() const { return static_cast<int>(items.size()); }
    std::string getString(int index) const; // its first text; empty outside the list

    void setSelected(int index); // an invalid index clears the selection
    void setSelected(const std::string& text) { setSelected(getItem(text)); }
    int getSelected() const { return selected; } // -1 for none
    std::string getSelectedString() const { return getString(selected); }
    void setMustBeSelected(bool on) { mustBeSelected = on; } // then the selection cannot be cleared
    void setSelectedScroll(bool on) { selectedScroll = on; } // by the arrow keys
    void makeItemVisible(int index); // selects it without calling the listener

    void setListener(Listener* newListener) { listener = newListener; }

    void setContentY(int y) override { setContentYToLine(y); }
    void updateSelf() override;
    void draw() override;
    void messageMousePressed(int x, int y, int button) override;
    void messageCallback(DEvent& event) override;

private:
    bool isItem(int index) const { return index >= 0 && index < getNumItems(); }
    void reportChange(int selectedBefore);
    void scrollToSelected();
    void drawItemText(const ListBoxItem& item, int x, int y);

    std::vector<ListBoxItem> items;
    std::vector<ColumnDescription> columns;
    int selected = -1;
    bool mustBeSelected = false;
    bool selectedScroll = true;
    bool scrollAtUpdate = false; // scroll to a new selection, also if the list has grown since
    Watch<Listener> listener;
};

}
