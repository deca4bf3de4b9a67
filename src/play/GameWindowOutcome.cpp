/*
 * Decides when a level is won or lost and leads the player out of it. checkTriggers compares sizes
 * or specials with the sub-level's trigger and moves on or wins, while updateOutcome looks for the
 * other victories and for failures. The moment of decision books the meals and drops the saved
 * position; the end screen waits until run.victoryTime or run.failureTime has passed a short
 * delay. A victory then goes straight to its window, or leaves run.pendingEnding for openEnding to
 * pick up once the fade-out is finished.
 */
#include "play/GameWindow.h"

#include "audio/EntityGooSounds.h"
#include "audio/NewMusicSystem.h"
#include "audio/SoundEffectSystem.h"
#include "core/math/Numbers.h"
#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "entities/EntityEmitter.h"
#include "entities/definitions/TotalEntitiesEaten.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "platform/KMiscTools.h"
#include "play/PlayFlow.h"
#include "play/dialogs/FailureWindow.h"
#include "play/dialogs/VictoryWindow.h"
#include "profile/Achievements.h"
#include "profile/LevelProgress.h"
#include "profile/MidLevelProgress.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

#include <algorithm>

using BGUI::randomDouble;
using BGUI::Timer;
using BGUI::Transition;
using BGUI::Vector2d;

namespace {

// Sparkles fly from the creature's outline, above all windows, so that they outlast the fade.
void emitVictorySparkles(const ElementEntity& creature, const PlayCameras& cameras, int player)
{
    ParticleEngine* engine = BGUI::Manager::instance().getAdditiveParticleEngine();
    if (!engine)
        return;

    const double outline =
        creature.getHelperOutlineLength() * creature.getNaturalWidth() * creature.getScale();
    ElementEntity::Points points;
    ElementEntity::Points normals;
    // One point for every two units of outline, within limits: an outline of 100 gives 50 points,
    // one of 10 is raised to 20 and one of 1000 is cut to 300.
    creature.getPosAlongHelper(std::clamp(BGUI::roundToInt(outline * 0.5), 20, 300), points,
                               normals);

    const SpriteToScreen view = cameras.getView(player);
    const SplitScreen& split = cameras.getSplitScreen();
    const BGUI::Colour colour = creature.getFinalEffectColour();
    const auto shade = [](float channel) { return channel * BGUI::randomFloat(0.9f, 1); };
    for (std::size_t i = 0; i < points.size(); ++i) {
        Particle* particle = engine->popInactive();
        // When no inactive particle is left, the sparkle is dropped and the burst is merely
        // thinner.
        if (!particle)
            continue;

        // Starts a quarter of the way inside the outline: a point 40 units from the centre moves
        // in to 30.
        const Vector2d point = creature.getPos() + (points[i] - creature.getPos()) * 0.75;
        const Vector2d pixel = {view.spriteToScreenX(point.x), view.spriteToScreenY(point.y)};
        normals[i].setR(randomDouble(250, 500));
        particle->setParticleType(ParticleType::sparkle);
        particle->pos = split.convertSplitScreenToScreenPoint(player, pixel);
        // The difference of two converted points gives the velocity, so it goes through the same
        // split-screen conversion as the position. The normal was given a random length of 250 to
        // 500 just above, which sets the speed.
        particle->vel =
            split.convertSplitScreenToScreenPoint(player, pixel + normals[i]) - particle->pos;
        particle->angle = BGUI::randomFloat(0, 360);
        particle->colour = {shade(colour.r), shade(colour.g), shade(colour.b), colour.a};
        particle->size = 10;
        particle->lifetime = BGUI::randomFloat(0.5f, 2);
        particle->additive = true;
        engine->pushActive(particle);
    }
}

// An emitter counts by the smallest entity that it can make.
bool isFoodFor(Element* element, double eaterArea)
{
    const ElementEntity* entity = elementEntityOf(element);
    if (!entity || entity->isPlayer() || entity->getEatenEntityIndex() == -1)
        return false;
    // With a width of 40 and a multiplier of 0.5, the emitter is judged as an entity of width 20.
    // Whether it is dead is not asked here, unlike for the entities below.
    if (const auto& emitter = entity->getEntityEmitter())
        return entity->widthToArea(entity->getWidth() * emitter->settings.minSizeMult) <= eaterArea;
    return !entity->isDead() && entity->getActualArea() <= eaterArea;
}

void playSound(const std::string& name)
{
    if (SoundEffect* sound = SoundEffectSystem::instance().getSoundEffect(name))
        sound->play(1, 0);
}

}

// A move replaces the creatures and the trigger, so both are read anew for each player.
void GameWindow::checkTriggers()
{
    // Zero or more puts the sub-level under the rule of specials, and sizes are then not looked
    // at. A value of 0 is met at once.
    if (getLevel()->triggerSpecial >= 0) {
        levelStatus.setLimitGooFromMax(true);
        if (run.specialsEatenThisSubLevel >= getLevel()->triggerSpecial)
            reachTrigger(true);
        return;
    }

    for (int i = 0; i < players.size(); ++i) {
        // In the last sub-level, size alone wins only if that is the victory type; before it,
        // reaching the area leads onward under the other types too.
        if (players[i]->getActualArea() >= getLevel()->triggerArea)
            reachTrigger(multiLevel->getVictoryType() == MultiLevel::size);
    }
}

void GameWindow::reachTrigger(bool mayWin)
{
    if (multiLevel->hasNextLevel())
        nextInMultiLevel();
    else if (mayWin && !isWon())
        win();
}

bool GameWindow::checkVictoryAchieved() const
{
    constexpr double earliestVictory = 2; // seconds

    // Counts the specials of all sub-levels together. Without the minimum time, a level that asks
    // for 0 specials would be won as soon as it starts.
    return players.size() > 0 && run.levelTime >= earliestVictory &&
           multiLevel->getVictoryType() == MultiLevel::specials &&
           run.specialsEaten >= multiLevel->getNumSpecialEntities();
}

void GameWindow::updateOutcome()
{
    // Victory is tested before defeat, so a level already lost can still be won until its failure
    // screen opens. Once won, only the timer runs on.
    if (isWon()) {
        run.victoryTime += Timer::dt;
    } else if (checkVictoryAchieved()) {
        win();
    } else if (isLost()) {
        run.failureTime += Timer::dt;
    } else if (checkFailedLevel()) {
        run.failed = true;
        addMealsToTotals(eatenEntities.getCounts());
        // With the position gone, the next attempt starts in the first sub-level.
        resetMidLevelProgress(true, difficulty);
    }

    // The timers stay above the delay once they have passed it, so without this test the end
    // screen would be opened again during its own transition.
    if (!getTransition())
        openEndScreen();
}

void GameWindow::win()
{
    // A lost level booked its meals when it failed; booking them again would count them twice.
    if (!isLost())
        addMealsToTotals(eatenEntities.getCounts());
    run.victoryAchieved = true;
    run.failed = false;
    run.failureTime = 0;

    for (int i = 0; i < players.size(); ++i) {
        emitVictorySparkles(*players[i], cameras, i);
        if (!players[i]->isDead() && players[i]->getEntityGooSounds())
            players[i]->getEntityGooSounds()->playVictorySound();
    }
    KMiscTools::flurryLogEvent("victoryAchieved_" + levelKey.name);
    saveResult();
    // Follows saveResult, so the saved position is not given up before the result is stored.
    resetMidLevelProgress(true, difficulty);
}

// The result is on disk before anything tells of it. The victory window is still a fade away, or a
// whole comic and the credits, and the game may be ended there.
void GameWindow::saveResult()
{
    LevelProgress& progress = LevelProgress::instance();
    run.resultMilliseconds = BGUI::roundToInt(run.levelTime * 1000);
    // A cheated run stops at the first operand: setProgressVars is not called, and the run is
    // never a record. The time is in whole milliseconds, so 12.3456 seconds become 12346.
    run.isRecord = !run.cheated &&
                   progress.setProgressVars(difficulty, levelKey, true, run.resultMilliseconds);
    progress.saveActive();
}

void GameWindow::resetMidLevelProgress(bool save, int ofDifficulty)
{
    MidLevelProgress::instance().resetLevelProgress(ofDifficulty, levelKey);
    if (save)
        MidLevelProgress::instance().saveActiveIfChanged();
}

// Also tells the failure window why the level is lost.
bool GameWindow::checkFailedLevel()
{
    constexpr double longestDeath = 0.15; // seconds

    const bool isEaten = run.deadTime > longestDeath;
    if (!isEaten && !checkSmallerEntityFailed())
        return false;

    auto* window = findScreen<FailureWindow>(ScreenName::failureWindow);
    // The level is lost even without a window to explain it.
    if (!window)
        return true;

    // Ordered from the special case to the general one. After the third test isEaten must be
    // false, so the last two messages are about a lack of food.
    if (isEaten && (players.isAnyDestroyed() || levelKey.name == LevelTraits::torpedoLevel))
        window->setMessageCustom("torpedofail");
    else if (isEaten && getNumPlayers() > 1)
        window->setMessageCustom("failureeaten2");
    else if (isEaten)
        window->setMessageType(FailureWindow::eaten);
    else if (!multiLevel->getSmallerFailureStringID().empty())
        window->setMessageCustom(multiLevel->getSmallerFailureStringID());
    else
        window->setMessageType(FailureWindow::nothingSmaller);
    return true;
}

// The search walks the whole sub-level, so it only runs after a long time without a meal.
bool GameWindow::checkSmallerEntityFailed()
{
    constexpr double smallerEntityCheckInterval = 10; // seconds

    if (!getLevel()->checkNothingSmaller)
        return false;
    run.smallerEntityCheckTimer += Timer::dt;
    if (run.smallerEntityCheckTimer < smallerEntityCheckInterval)
        return false;
    // Set back before the search, so that a search which still finds food is repeated after ten
    // more seconds and not in the next frame.
    run.smallerEntityCheckTimer = 0;

    // The largest player is the measure: as long as that one can eat something, the level goes on.
    // Something small enough that a script emits also keeps it going.
    const double area = players.getLargestArea();
    ElementEngine::Elements elements;
    getLevel()->getElementEngine()->getAllEntities(elements);
    return getSmallestScriptedEntityEmitting() > area &&
           std::ranges::none_of(elements,
                                [&](const auto& each) { return isFoodFor(each.get(), area); });
}

void GameWindow::openEndScreen()
{
    constexpr double delay = 0.5; // seconds

    if (run.victoryTime > delay) {
        leaveForVictory();
    } else if (run.failureTime > delay) {
        setPaused(true);
        handOver(*this, ScreenName::failureWindow,
                 {.in = Transition::opacityIn, .secondIn = Transition::slideIn, .seconds = 0.5});
        NewMusicSystem::instance().playSong(NewMusicSystem::menuSong);
    }
}

void GameWindow::leaveForVictory()
{
    runMultiLevelComicEnd();
    setPaused(true);
    setVictoryVars();

    // Must come after runMultiLevelComicEnd, which may have started the comic. A comic goes before
    // the credits; openEnding tells flow if credits are to follow.
    if (flow.showingComic())
        run.pendingEnding = Ending::comic;
    else if (hasCreditsAtEndOfLevel())
        run.pendingEnding = Ending::credits;

    // Without a pending ending the victory window takes over directly. Otherwise this window fades
    // out first, and transitionFinished calls openEnding.
    if (run.pendingEnding == Ending::none)
        handOver(*this, ScreenName::victoryWindow,
                 {.secondIn = Transition::slideIn, .seconds = 0.5});
    else
        startTransition(*this, Transition::colourOut, 1);
}

void GameWindow::openEnding()
{
    // Read and cleared in one step, so that a later fade-out finds nothing left to open.
    const Ending ending = std::exchange(run.pendingEnding, Ending::none);
    if (ending == Ending::none)
        return;

    if (ending == Ending::comic)
        flow.prepareEndComic(hasCreditsAtEndOfLevel());
    handOver(*this, ending == Ending::comic ? ScreenName::comicWindow : ScreenName::creditsWindow,
             {.out = HandOver::stays, .seconds = 1});
}

void GameWindow::setVictoryVars()
{
    TotalEntitiesEaten::instance().saveActive();

    if (auto* window = findScreen<VictoryWindow>(ScreenName::victoryWindow)) {
        // Passes the address of a member of this window, which resetForLevel empties when the next
        // level loads.
        window->setEatenEntities(&eatenEntities);
        window->setLevelTime(run.resultMilliseconds, levelKey, difficulty);
        window->setIsNewRecord(run.isRecord);
    }
}

// The meals count from the moment that decides the level, because the game may be closed right after it.
void GameWindow::addMealsToTotals(std::span<const EatenCount> meals)
{
    const int count = TotalEntitiesEaten::instance().addEatenEntities(meals);
    if (Achievements::service)
        Achievements::service->addTotalEaten(count);
}

void GameWindow::timeLeftTickSound(double timeLeft, double previousTimeLeft) const
{
    constexpr int firstTick = 10; // seconds

    if (isOver())
        return;
    for (int second = firstTick; second >= 0; --second) {
        // True for each whole second crossed in this step: from 5.02 to 4.98 the 5 sounds. The
        // strict comparison on the right keeps a second that was hit exactly from sounding again
        // in the next step. Crossing 0 gives the buzz.
        if (timeLeft <= second && second < previousTimeLeft)
            playSound(second > 0 ? "clock" : "buzz");
    }
}
