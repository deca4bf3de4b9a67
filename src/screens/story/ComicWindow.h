#pragma once

#include "gui/Listener.h"
#include "gui/Window.h"
#include "gui/buttons/TextButton.h"
#include "gui/widgets/CellImage.h"
#include "screens/story/ComicManager.h"

#include <memory>

namespace BGUI {
class TouchScrollArea;
}

// Shows the queued comics one after the other, and then hands over to the next screen. A tablet shows
// a whole page; on a phone the reader drags the page sideways. Hiding the window empties the queue.
class ComicWindow : public BGUI::Window, public BGUI::Listener {
public:
    enum class Next { gameWindow = 0, victoryWindow = 1, creditsWindow = 2 };

    ComicWindow();
    ~ComicWindow() override;

    ComicManager& getComicManager() { return comics; }
    void setNextWindow(Next window) { nextWindow = window; }
    void initActiveComic();                                             // scrolls to its start
    BGUI::TouchScrollArea* getScrollable() const { return scrollArea; } // null on a tablet

    void goToMainMenu();

    void updateSelf() override;
    void draw() override;
    void messageMouseMove(int x, int y, int button, bool moved) override;
    void messageMouseDrag(int x, int y, int button, bool moved) override;
    void messageMousePressed(int x, int y, int button) override;
    void messageActivate() override;
    void messageBecomeVisible() override;
    void messageBecomeInvisible() override { comics.clearComics(); }
    void messageCallback(BGUI::DEvent& event) override {}
    void buttonReleased(BGUI::Button* button) override { continueComic(); }

private:
    void continueComic();
    bool snapToNextPanel();
    void exitComicWindow();
    void goToGameWindow();
    void tellPointer(int x, int y);

    ComicManager comics;
    Next nextWindow = Next::gameWindow;

    std::unique_ptr<BGUI::Window> content;
    BGUI::TouchScrollArea* scrollArea = nullptr; // the same window on a phone, else null
    BGUI::TextButton nextButton{BGUI::TextButton::normal};

    // An arrow points at the button for a reader who keeps pressing elsewhere.
    BGUI::CellImage arrow{"tutorial_arrow"};
    int pressesOutside = 0;
    double hintTime = 0; // seconds
};
