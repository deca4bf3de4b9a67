#pragma once

#include "gui/scrolling/Scrollable.h"

#include <vector>

namespace BGUI {

struct GraphicListBoxItem {
    ImageMap* imageMap = nullptr; // not owned
    int cell = 0;
};

// A grid of pictures of which one is selected, by a press, the arrow keys or its owner.
class GraphicListBox : public Scrollable {
public:
    void setColumns(int count);
    void setItemSize(int width, int height); // of each place in the grid, pixels

    void addItem(const GraphicListBoxItem& item);
    void clear();

    void setSelected(int index);                 // an invalid index clears the selection
    int getSelected() const { return selected; } // -1 for none
    void setHorSelectedScroll(bool on) { horSelectedScroll = on; } // by the arrow keys
    void setVertSelectedScroll(bool on) { vertSelectedScroll = on; }

    void updateSelf() override;
    void draw() override;
    void messageMousePressed(int x, int y, int button) override;
    void messageCallback(DEvent& event) override;

private:
    int getNumItems() const { return static_cast<int>(items.size()); }
    bool isItem(int index) const { return index >= 0 && index < getNumItems(); }
    void moveSelection(int key);

    std::vector<CellImage> items;
    int selected = 0;
    bool horSelectedScroll = true;
    bool vertSelectedScroll = true;
    int columns = 1;
    int itemWidth = 100;
    int itemHeight = 100;
};

}
