/*
 * Shows the result of a won level: time, medal, record marker and the eaten creatures, whose
 * numbers count up. The list and the time are set from outside, but the counting waits until the
 * window has finished its transition in, which is also when progress and options are saved. From
 * then on updateSelf advances the count, and the drawing methods read how far countUp has got.
 * Continuing leads to the level map, at times by way of a promotion.
 */
#include "play/dialogs/VictoryWindow.h"

#include "audio/NewMusicSystem.h"
#include "audio/SoundEffectSystem.h"
#include "core/math/Numbers.h"
#include "core/math/RandomNumbers.h"
#include "core/text/Text.h"
#include "core/time/Timer.h"
#include "effects/particles/ParticleEngine.h"
#include "entities/ElementEntity.h"
#include "graphics/images/ImageMap.h"
#include "graphics/text/Fonts.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/input/GamePad.h"
#include "gui/widgets/GraphicGroupBox.h"
#include "gui/widgets/Label.h"
#include "play/LevelTraits.h"
#include "play/hud/EatenEntities.h"
#include "play/hud/StarDisplay.h"
#include "profile/Achievements.h"
#include "profile/LevelProgress.h"
#include "profile/Options.h"

#include <algorithm>

using BGUI::FontSlot;
using BGUI::Manager;
using BGUI::Placement;
using BGUI::Transition;
using BGUI::Vector2d;

namespace {

constexpr int gridSize = 320; // pixels
constexpr int gridTop = 158;

BGUI::Font& getNumberFont()
{
    return *BGUI::Fonts::instance().getFont(FontSlot::smaller);
}

// Returns the largest cells that give every kind a place. Coconuts would look huge in large ones.
int chooseCellSize(EatenEntities& eaten)
{
    const bool hasCoconut = std::ranges::any_of(eaten, [](const EntityNum& entry) {
        return entry.entity->getName().find("coconut") != std::string::npos;
    });
    // Three rows give cells of 320 / 3 = 106 pixels and room for 9 kinds; a tenth kind leads to 4
    // rows of 80. With a coconut it starts at 6 rows of 53.
    int rows = hasCoconut ? 6 : 3;
    // The inner division is the cell size, the outer one the number of cells in a row. That can
    // exceed the number of rows, as sizes are rounded down: 19 rows have cells of 16 pixels, 20 to
    // a row. The limit on rows keeps a cell at least one pixel wide.
    while (rows < gridSize && gridSize / (gridSize / rows) * rows < eaten.size())
        ++rows;
    return gridSize / rows;
}

}

VictoryWindow::VictoryWindow(PlayFlow& flow)
    : Dialog(ScreenName::victoryWindow, 400, 630, undimmed),
      flow(flow),
      timeLabel(addLabel("", Placement::top(69))),
      eatenBox(add<BGUI::GraphicGroupBox>(Placement::top(148), 0)),
      totalLabel(addLabel("", Placement::top(488))),
      clickSound(SoundEffectSystem::instance().getSoundEffect("click"))
{
    setTitle(BGUI::localText("victorywindowtitle"));
    setForceAllSides(true);
    setFullScreenContains(false);
    addButton(
        "continue", Placement::bottom(30), 250, [this] { continueAction(); }, "victorycontinuetip");
    eatenBox.setPixSize(340, 340);
    totalLabel.setFont(FontSlot::smaller);
    totalLabel.setOpacitySelf(0.8 * BGUI::textColour().a);
}

void VictoryWindow::setEatenEntities(EatenEntities* list)
{
    // The pointer is kept, and the list is read again while updating and drawing. So it must stay
    // alive, and its kinds must keep their order, because countUp has only a copy of the counts.
    // Null means that nothing is counted or drawn.
    eaten = list;
    resetCountUp();
}

void VictoryWindow::setLevelTime(int milliseconds, const LevelKey& level, int difficulty)
{
    const LevelDefinitions& levels = LevelDefinitions::instance();
    levelName = level.name;
    // A level without a definition gets no medal, and getMedalType is not asked about it.
    medal = levels.getLevelDefinition(level) ? levels.getMedalType(difficulty, level, milliseconds)
                                             : LevelDefinitions::noMedal;

    const int hundredths = BGUI::timeMStoHundredths(milliseconds);
    timeLabel.setText(
        BGUI::localText("timetaken", BGUI::timeHundredthsToHundredthsDisplay(hundredths)));
}

void VictoryWindow::resetCountUp()
{
    std::vector<int> counts;
    if (eaten) {
        for (const EntityNum& entry : *eaten)
            counts.push_back(entry.count);
        cellSize = chooseCellSize(*eaten);
    }
    // Without a list the counts are empty, so the count is finished at once and the total stays 0.
    countUp.restart(std::move(counts));
    counting = false;
    menuSongStarted = false;
    updateTotalCountLabel();
}

void VictoryWindow::transitionFinished(bool isIn)
{
    if (!isIn)
        return;

    // Comes before the save, because it changes the victory counter in LevelProgress.
    calculateShowGenericNag();
    LevelProgress::instance().saveActive();
    Options::instance().writeXML();
    if (Achievements::service)
        Achievements::service->calculateAndReportAll();
    counting = true;
}

void VictoryWindow::calculateShowGenericNag()
{
    LevelProgress& progress = LevelProgress::instance();
    progress.deductVictoriesUntilNag();
    // With 1 victory left, the deduction makes it 0 and the promotion is due. The final level
    // brings it whatever the counter says, and the counter then starts again too.
    showPromotion = levelName == LevelTraits::finalLevel || progress.getVictoriesUntilNag() < 1;
    if (!showPromotion)
        return;

    if (progress.getCompletedMainGameAnyDifficulty())
        progress.setVictoriesUntilNagCompleted();
    else
        progress.setVictoriesUntilNagUncompleted();
}

// Picks one of the products that are not installed, or returns -1 if there is none. Both lists
// grow together, so an index chosen from the weights also fits the products. If all three are on
// offer, the weights are 1, 2 and 0.5, so product 2 has 2 of 3.5 parts; qv1lite lowers the weight
// of product 1 to 0.35.
int VictoryWindow::getGenericUseIndex(const InstalledProducts& installed)
{
    std::vector<int> products;
    std::vector<double> weights;
    const auto offer = [&](int product, bool isInstalled, double weight) {
        if (!isInstalled) {
            products.push_back(product);
            weights.push_back(weight);
        }
    };

    offer(1, installed.qv1full, installed.qv1lite ? 0.35 : 1);
    offer(2, installed.qv2full, 2);
    offer(3, installed.pindlewick, 0.5);
    return products.empty() ? -1 : products[BGUI::randomIndex(weights)];
}

void VictoryWindow::continueAction()
{
    // The count must not go on clicking and emitting particles while the window leaves.
    counting = false;
    flow.prepareLevelSelect(PlayFlow::From::victoryWindow);
    NewMusicSystem::instance().playSong(NewMusicSystem::menuSong);

    Window* levelSelect = findScreen(ScreenName::levelSelect);
    if (!levelSelect)
        return;

    const int product = showPromotion ? getGenericUseIndex(flow.getInstalledProducts()) : -1;
    Window* promotion = product != -1 ? findScreen(ScreenName::genericNagScreen) : nullptr;
    // Reached when no promotion is due, when no product is left to offer, or when the promotion
    // screen is not found.
    if (!promotion) {
        handOver(*this, *levelSelect, {.secondOut = Transition::slideOut});
        return;
    }
    flow.preparePromotion(product, *levelSelect);
    // The level map takes no part in the hand-over below, so it is made active here.
    levelSelect->setAlwaysActive(true);
    handOver(*this, *promotion);
}

void VictoryWindow::messageMousePressed(int x, int y, int button)
{
    // The point arrives in the parent's coordinates and is converted to this window's own, in
    // which eatenBox lies.
    if (eatenBox.contains(pixParToCurX(x), pixParToCurY(y)))
        countUp.hurry();
    Dialog::messageMousePressed(x, y, button);
}

void VictoryWindow::updateSelf()
{
    Manager::instance().setFillBack();
    Dialog::updateSelf();

    updateNewRecordMarker();
    if (counting)
        updateCountUp();
    startMenuSongAfterCheers();
    // Kinds whose turn has not come are animated too.
    if (eaten)
        std::ranges::for_each(*eaten, &EntityNum::updateAnim);
    if (isPadPressedOn(*this))
        continueAction();
}

void VictoryWindow::updateNewRecordMarker()
{
    constexpr double blinkSeconds = 0.3;

    blinkTimer += BGUI::Timer::dt;
    // The marker is on for 0.3 s and off for 0.3 s. The timer runs even without a new record.
    if (blinkTimer > blinkSeconds) {
        markerShown = !markerShown;
        blinkTimer = 0;
    }
}

void VictoryWindow::updateCountUp()
{
    constexpr int mostParticles = 3;

    // Read before the update, which moves on to the next kind when this one is complete. The
    // particles belong to the kind just counted.
    const int kind = countUp.getCurrentKind();
    const int added = countUp.update();
    if (added == 0)
        return;

    updateTotalCountLabel();
    // A fast count can add thousands in one frame, hence the cap.
    emitEatenParticles(std::min(added, mostParticles), kind);
    // Starts no new click before the last one has ended.
    if (clickSound && !clickSound->isPlaying())
        clickSound->play(1, 0);
}

void VictoryWindow::setFinishedCountingEntities()
{
    // Jumps to the full numbers without particles or clicks; later updates add nothing more.
    countUp.finish();
    updateTotalCountLabel();
}

void VictoryWindow::updateTotalCountLabel()
{
    totalLabel.setText(BGUI::localText("totaleaten", BGUI::intToCommaString(countUp.getTotal())));
}

void VictoryWindow::startMenuSongAfterCheers()
{
    if (menuSongStarted)
        return;
    // Checked on each update until none of these sounds is playing. A sound that is not found does
    // not hold up the music.
    for (const char* name : {"dolphinvictory", "goovictory1", "goovictory2"}) {
        const SoundEffect* cheer = SoundEffectSystem::instance().getSoundEffect(name);
        if (cheer && cheer->isPlaying())
            return;
    }
    NewMusicSystem::instance().playSong(NewMusicSystem::menuSong);
    menuSongStarted = true;
}

// Cells fill row by row from the upper left. In a window 400 wide the grid starts 40 from the
// left. With cells of 80, kind 5 is in column 1 of row 1, counted from 0, so its centre is 40 + 40
// + 80 = 160 to the right of the window's corner and 158 + 40 + 80 = 278 below it.
Vector2d VictoryWindow::getCellCentre(int kind) const
{
    const int perRow = gridSize / cellSize;
    const int gridLeft = (getPixWidth() - gridSize) / 2;
    return Vector2d(getLeft() + gridLeft + cellSize / 2 + kind % perRow * cellSize,
                    getTop() + gridTop + cellSize / 2 + kind / perRow * cellSize);
}

// Returns the upper right corner of the number, in whole pixels. The number ends 0.42 of a cell to
// the right of the centre and below it, which is 33.6 pixels for a cell of 80.
Vector2d VictoryWindow::getNumberCorner(int kind) const
{
    const Vector2d centre = getCellCentre(kind);
    return {std::trunc(centre.x + 0.42 * cellSize),
            std::trunc(centre.y + 0.42 * cellSize - getNumberFont().getHeightPix())};
}

// They rise from the middle of the kind's number.
void VictoryWindow::emitEatenParticles(int count, int kind) const
{
    ParticleEngine* engine = Manager::instance().getParticleEngine();
    // eaten is not null here: particles follow only when something was counted, and resetCountUp
    // takes counts from nothing but that list.
    const EntityNum* entry = eaten->getEntityNumByIndex(kind);
    if (!engine || !entry)
        return;

    const BGUI::Font& font = getNumberFont();
    // For a kind that was completed in this frame, getShownCount already gives the full count,
    // which is also what gets drawn.
    const int width = font.getStringWidth(std::to_string(countUp.getShownCount(kind)));
    for (int i = 0; i < count; ++i) {
        Particle* particle = engine->popInactive();
        // When no particle is free, the effect just gets thinner.
        if (!particle)
            continue;

        particle->setParticleType(ParticleType::cloud);
        particle->pos = getNumberCorner(kind) + Vector2d(-width, font.getHeightPix()) / 2;
        // y grows downward, so a negative speed rises.
        particle->vel = {0, -BGUI::randomDouble(150, 300)};
        particle->angle = BGUI::randomFloat(0, 360);
        particle->colour = entry->entity->getFinalEffectColour();
        particle->size = BGUI::randomFloat(24, 30);
        particle->lifetime = 0.3f;
        engine->pushActive(particle);
    }
}

void VictoryWindow::drawBetweenWindowAndTransition()
{
    if (newRecord && markerShown)
        drawNewRecordMarker();
    // Includes the kind being counted, hence the + 1; after the last kind the size of the list is
    // the limit. Before the count starts, the first kind has a fade of 0, though its number is
    // already drawn as 0.
    const int shown = eaten ? std::min(countUp.getCurrentKind() + 1, eaten->size()) : 0;
    for (int kind = 0; kind < shown; ++kind)
        drawKind(kind);
    for (int kind = 0; kind < shown; ++kind) // after all pictures, which may be larger than a cell
        drawNumber(kind);
    StarDisplay::instance().drawMedal(medal, (getLeft() + getRight()) / 2, getTop() + 86,
                                      getOpacity());
}

// Red alone is hardly legible on the yellow window, so black letters lie below it.
void VictoryWindow::drawNewRecordMarker() const
{
    BGUI::Font& font = *BGUI::Fonts::instance().getFont(FontSlot::tiny);
    const int top = (timeLabel.getTop() + timeLabel.getBottom()) / 2 - font.getHeightPix() / 2;
    for (const BGUI::Colour& colour : {BGUI::Colour(0, 0, 0, 1), BGUI::Colour(1, 0, 0, 0.5)}) {
        BGUI::setColour(font, BGUI::faded(colour, getOpacity()));
        font.drawStringFromLeft(BGUI::localText("newrecord"), timeLabel.getRight() + 4, top);
    }
}

void VictoryWindow::drawKind(int kind) const
{
    // Not checked for null, because the caller keeps kind below the size of the list.
    const EntityNum& entry = *eaten->getEntityNumByIndex(kind);
    const Vector2d centre = getCellCentre(kind);
    if (!cellBack.isMissing()) {
        BGUI::ImageMap& back = *cellBack.select(BGUI::grey(1, 0.1));
        // Scales the back to 0.8 of a cell whatever its own size: 64 pixels in a cell of 80.
        back.blitAlphaFxFCenter(centre.x, centre.y, 0, 0.8 * cellSize / cellBack.getWidth(),
                                getOpacity());
    }

    // The shadow comes first, so that it lies under the picture. Both follow the fade of the kind,
    // unlike the back and the number.
    for (const bool isShadow : {true, false})
        entry.entity->drawToScreen(centre + Vector2d(0, entry.rocking.getVerticalOffset()),
                                   entry.rocking.getAngle(), BGUI::roundToInt(0.9 * cellSize),
                                   getOpacity() * countUp.getFade(kind), isShadow);
}

// A pale rim keeps the number legible on a picture that reaches below it.
void VictoryWindow::drawNumber(int kind) const
{
    const std::string number = std::to_string(countUp.getShownCount(kind));
    const Vector2d corner = getNumberCorner(kind);
    BGUI::Font& font = getNumberFont();
    font.setColour(1, 0.95, 0.6, 0.45 * getOpacity());
    // Nine copies, shifted by -2, 0 and 2 pixels in both directions, make up the rim. They must
    // come before the number itself, which would otherwise be covered.
    for (int right = -2; right <= 2; right += 2)
        for (int down = -2; down <= 2; down += 2)
            font.drawStringFromRightF(number, corner.x + right, corner.y + down);
    // The font still has the colour of the rim.
    BGUI::setColour(font, BGUI::faded(BGUI::textColour(), getOpacity()));
    font.drawStringFromRightF(number, corner.x, corner.y);
}
