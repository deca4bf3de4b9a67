#pragma once

#include "gui/widgets/CellImage.h"
#include "play/hud/HudText.h"
#include "play/hud/Rocking.h"

#include <memory>

class ElementEntity;
class GameWindow;

// The panel at the top right that shows what was eaten last. It slides in with a meal and out four
// seconds after the last one. A split screen has no room for it.
class EatenDisplay : public BGUI::Window {
public:
    static constexpr int MAX_DISP_SIZE = 30; // pixels of the picture

    explicit EatenDisplay(const GameWindow& play);

    void setEatenEntity(const ElementEntity& eaten);
    void setPosition(bool isPauseButtonShown); // keeps clear of the timer, which that button moves
    void hide();                               // at once, and forgets the meal

    void updateSelf() override;
    void draw() override;

private:
    void show(const ElementEntity& eaten);
    void slideIn();

    const GameWindow& play;
    BGUI::BarImage panel{BGUI::CellImage("eatendisplay_left"),
                         BGUI::CellImage("eatendisplay_middle"),
                         BGUI::CellImage("eatendisplay_right")};
    HudText name;
    std::shared_ptr<ElementEntity> shown; // null before the first meal
    Rocking rocking;
    double shownTime = 0; // seconds since the last meal
};
