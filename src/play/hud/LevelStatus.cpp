/*
 * Two displays share one window: setMode picks the background and the visible children, and clear
 * selects a mode that shows neither. Growth goes from setGooActualArea through getProgress to the
 * bar and the size text, while the special entities go from setNumSpecialEaten to their label. The
 * needed number has to be set before the eaten one, which is limited by it.
 */
#include "play/hud/LevelStatus.h"

#include "graphics/images/ImageMaps.h"
#include "gui/Manager.h"
#include "gui/widgets/Dialog.h"
#include "play/SplitScreen.h"
#include "play/UnitConverter.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

#include <algorithm>
#include <cmath>

using BGUI::Manager;

LevelStatus::LevelStatus()
    : growthBar("growthbar_progress_bar_left", "growthbar_progress_bar_middle",
                "growthbar_progress_bar_right", "", "", "", 0, 0, 0)
{
    setName("levelstatus");

    sizeText.setPixSize(209, 53);
    sizeText.setTextTop(7);
    sizeText.label.setFont(BGUI::FontSlot::smaller);
    addWindow(&sizeText);

    growthBar.setPixWidth(183);
    growthBar.setPixAlPos(13, 27);
    growthBar.setBarColour(hudColour.r, hudColour.g, hudColour.b, hudColour.a);
    addWindow(&growthBar);

    specialsText.setPixSize(88, 74);
    specialsText.setTextTop(11);
    specialsText.label.setFont(BGUI::FontSlot::smaller);
    addWindow(&specialsText);

    clear();
}

void LevelStatus::clear()
{
    // This also drops the levels, the scale and the initial area, so they have to be set again
    // afterwards.
    state = {};
    growthBar.setActualDisplayRatioFull(0);
    setMode(Mode::none);
}

void LevelStatus::setVictoryBySize()
{
    setMode(Mode::size);
}

void LevelStatus::setVictorySpecialEntities(int needed)
{
    // A negative number would give the clamp in setNumSpecialEaten an upper limit below its lower
    // one.
    state.specialsNeeded = std::max(needed, 0);
    setMode(Mode::specials);
}

void LevelStatus::setMode(Mode mode)
{
    state.mode = mode;
    setCellPair(
        BGUI::ImageMaps::instance().getPair(mode == Mode::specials ? "timer" : "growthbar_back"));
    sizeText.setVisible(mode == Mode::size);
    growthBar.setVisible(mode == Mode::size);
    specialsText.setVisible(mode == Mode::specials);
}

// On a split screen it stands on the divider, where both players see it.
void LevelStatus::setPosition(const SplitScreen& split)
{
    if (split.isSideBySide()) {
        setAlign(alignCentre, alignTop);
        setPixAlPos(0, std::max(Manager::getSafeAreaInsetTopRender(), 0) + 4);
        return;
    }
    // Players one above the other have their divider at half height.
    setAlign(alignLeft, split.isSplit() ? alignCentre : alignTop);
    setPixAlPos(Manager::getInGameSafeLeft(), Manager::getInGameSafeTop());
}

void LevelStatus::setGooActualArea(double area, int playerType)
{
    constexpr double shortOfFull = 0.98;

    if (state.mode != Mode::size)
        return;

    setGooTextSize(area, playerType);
    const double most = state.limitFromMax ? shortOfFull : 1;
    // Completion overrides the limit of 0.98, so the bar can then fill up.
    growthBar.setActualRatioFull(state.complete ? 1 : std::min(getProgress(area), most));
}

// Each sub-level has an equal share of the bar. The root makes the first meals show.
double LevelStatus::getProgress(double area) const
{
    const MultiLevel* levels = state.multiLevel;
    if (!levels || !levels->getCurrentLevel())
        return 1;

    const double way = levels->getCurrentLevel()->triggerArea - state.initialArea;
    // A trigger area no larger than the initial one counts as reached, which also avoids a
    // division by zero.
    const double grown = way > 0 ? std::clamp((area - state.initialArea) / way, 0.0, 1.0) : 1;
    // In the second of four sub-levels, a quarter of the growth gives (1 + 0.5) / 4 = 0.375.
    return (levels->getCurrentLevelIndex() + std::sqrt(grown)) / levels->getNumLevels();
}

void LevelStatus::setGooTextSize(double area, int playerType)
{
    // How much longer each creature is than a circle of its area: dolphin, shark, goldfish.
    constexpr double slenderness[] = {1.94, 1.62, 1.39};
    constexpr double pi = 3.14159265359;

    const bool isKnown = playerType >= 0 && playerType < std::ssize(slenderness);
    // An area of 314.16 has a radius of 10, so a dolphin is 20 * 1.94 = 38.8 pixels long, or 0.388
    // metres at 0.01 metres a pixel. An unknown type counts as a circle.
    const double length =
        2 * std::sqrt(area / pi) * (isKnown ? slenderness[playerType] : 1) * state.meterPerPix;
    if (length == state.shownLength)
        return;

    state.shownLength = length;
    sizeText.label.setText(UnitConverter::instance().metersToDisplay(length, true));
}

void LevelStatus::setNumSpecialEaten(int eaten)
{
    // Seven eaten of five needed show as five.
    eaten = std::clamp(eaten, 0, state.specialsNeeded);
    // After a clear the shown number is -1, which the clamp cannot return, so a first count of 0
    // is written too.
    if (eaten == state.shownSpecials)
        return;

    state.shownSpecials = eaten;
    specialsText.label.setText(BGUI::localText("numberoutofnumbereaten", std::to_string(eaten),
                                               std::to_string(state.specialsNeeded)));
}
