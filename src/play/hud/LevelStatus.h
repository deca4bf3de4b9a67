#pragma once

#include "gui/widgets/Graphic.h"
#include "gui/widgets/GraphicProgressBar.h"
#include "play/hud/HudText.h"

class MultiLevel;
class SplitScreen;

// Shows how near the players are to winning: a growth bar over all sub-levels with the creature's
// length, or the count of special entities. Its texts are only rebuilt when their values change.
class LevelStatus : public BGUI::Graphic {
public:
    LevelStatus();

    // For each level: clear, then these.
    void clear();
    void setMultiLevel(const MultiLevel* levels) { state.multiLevel = levels; }
    void setVictoryBySize();
    void setVictorySpecialEntities(int needed);
    void setPosition(const SplitScreen& split);

    // For each sub-level.
    void setMeterPerPix(double metres) { state.meterPerPix = metres; }
    void setGooInitialArea(double area) { state.initialArea = area; }

    // The player type is that of ElementGooStart.
    void setGooActualArea(double area, int playerType);
    void setNumSpecialEaten(int eaten);
    void setCompleteLevel() { state.complete = true; }
    void setLimitGooFromMax(bool on) { state.limitFromMax = on; } // the bar stops short of full

    double getGrowthRatio() const { return growthBar.getActualRatioFull(); }

private:
    enum class Mode { none, size, specials };

    struct State {
        Mode mode = Mode::none;
        const MultiLevel* multiLevel = nullptr; // not owned
        double meterPerPix = 0;
        double initialArea = 0;
        double shownLength = -1; // metres
        int specialsNeeded = 0;
        int shownSpecials = -1;
        bool complete = false;
        bool limitFromMax = false;
    };

    void setMode(Mode mode);
    double getProgress(double area) const;
    void setGooTextSize(double area, int playerType);

    State state;
    HudText sizeText;
    HudText specialsText;
    BGUI::GraphicProgressBar growthBar;
};
