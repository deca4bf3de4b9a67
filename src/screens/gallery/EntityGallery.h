#pragma once

#include "gui/widgets/Dialog.h"

#include <vector>

class GalleryItem;

// A sub-window of the options that shows every eatable kind, on pages of six by three. The kinds and
// their order are fixed at start-up; the counts are read whenever the window opens.
class EntityGallery : public BGUI::Dialog {
public:
    EntityGallery();

    int getNumPages() const { return static_cast<int>(pages.size()); } // at least 1
    int getCurrentPage() const { return currentPage; }
    const std::vector<GalleryItem*>& getItems() const { return items; } // in reading order

    void updateSelf() override;
    void messageBecomeVisible() override;
    void buttonReleased(BGUI::Button* button) override;

private:
    void initSubWindows();
    void createSubWindow();
    void addArrow(const std::string& cell, BGUI::Placement place, int step);
    void turnPage(int step);
    bool subWindowTransitioning() const;

    BGUI::Window* frame = nullptr; // around the pages
    std::vector<Window*> pages;
    std::vector<GalleryItem*> items;
    int currentPage = 0;
    int labelledPage = -1; // the label changes when the page before has slid out
    BGUI::Label* eatenLabel;
    BGUI::Label* pageLabel;
};
