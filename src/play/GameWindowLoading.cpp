/*
 * Builds a level, carries it from sub-level to sub-level and takes it down again. loadLevel clears
 * the old level, lets loadMultiLevel create the cameras, the world and the players, and then sets
 * up displays, scripts, images and sounds before it returns to a saved position. nextInMultiLevel
 * makes one step between sub-levels, and startOnSubLevel repeats that step to reach a later one.
 * Both the first start and each step pass through beginSubLevel, which restarts the counters and
 * scripts that belong to a single sub-level.
 */
#include "play/GameWindow.h"

#include "audio/SoundEffectSystem.h"
#include "core/Device.h"
#include "core/files/XmlDocument.h"
#include "effects/water/WaveEngine.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "graphics/images/ImageMaps.h"
#include "gui/Manager.h"
#include "gui/SlowDeviceTracker.h"
#include "host/Log.h"
#include "platform/KMiscTools.h"
#include "platform/KWindow.h"
#include "play/PlayFlow.h"
#include "profile/LevelDefinitions.h"
#include "profile/LevelProgress.h"
#include "profile/MidLevelProgress.h"
#include "profile/Options.h"
#include "scripting/ScriptManager.h"
#include "scripting/ScriptableEntities.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

#include <algorithm>

namespace {

// Runs twice for a level: before the multi-level is built, and again after its tip and music
// functions have been called.
void loadLevelImages()
{
    BGUI::ImageMaps::instance().setAllNeeded(true);
    BGUI::ImageMaps::instance().loadUnloadNeeded();
}

void prepareSubLevels(const MultiLevel& levels)
{
    // All sub-levels name their sounds before the one loadNeeded call, so a single load serves the
    // whole multi-level.
    for (int i = 0; i < levels.getNumLevels(); ++i)
        levels.getLevel(i)->setNeededSounds();
    SoundEffectSystem::instance().loadNeeded();
    for (int i = 0; i < levels.getNumLevels(); ++i)
        levels.getLevel(i)->initEntityVisualReps();
}

}

// Returns false with everything torn down again when the world or the players cannot be created.
// The player count is forced into range: 0 becomes 1 and 5 becomes 2.
bool GameWindow::loadLevel(std::string name, int playerCount, bool deadlyMode)
{
    finish();
    KMiscTools::flurryLogEvent("loadMultiLevel_" + name);
    if (!loadMultiLevel({name, std::clamp(playerCount, 1, 2), deadlyMode})) {
        host::log(host::LogPriority::error, "play", "the level \"" + name + "\" cannot be played");
        finish();
        return false;
    }

    // Only reached by a level that has loaded, so a failed attempt is neither remembered as the
    // last one played nor counted.
    LevelProgress::instance().setLastPlayedLevel(name);
    Options::instance().increaseNumLevelsPlayed();
    flow.selectOnScoreboard(levelKey);

    setUpDisplays();
    ScriptManager::instance().callGlobal(multiLevel->getTipScriptFunction());
    ScriptManager::instance().callGlobal(multiLevel->getMusicLevelFunction());
    loadLevelImages();
    prepareSubLevels(*multiLevel);
    cameras.placeAt(players, *getLevel());

    activeScripts.activateScript(name + "_multilevelscript");
    // The first sub-level is begun even if a saved position follows, because the jump to that
    // position starts from here and begins each further sub-level itself.
    beginSubLevel();
    resumeSavedPosition();

    // Follows the resume, since the frame rate depends on the sub-level that is current by then.
    setSlowDeviceVars();
    updatePauseButtonVisibility();
    cameras.initializeWaterInLevel(*getLevel());
    return true;
}

// Entities refer to their sub-level, so all that holds one lets go before the multi-level ends.
void GameWindow::finish()
{
    activeScripts.reset();
    ScriptableEntities::instance().reset();
    tutArrowEngine.clear();
    move.clear();
    players.clear();
    cameras.clear();
    levelStatus.clear();
    multiLevel.reset();
}

// Expects that finish has run. The key and the difficulty are set first because resetForLevel
// looks up the time limit with them. On failure the half-built level is left for the caller to
// clear.
bool GameWindow::loadMultiLevel(const LevelKey& key)
{
    Options& options = Options::instance();
    const bool isAgain = key.name == levelKey.name; // that one is empty before the first level
    levelKey = key;
    difficulty = options.getDifficulty();
    if (key.numPlayers == 1)
        options.activateEffectsSinglePlayer();
    else
        options.activateEffectsMultiPlayer();

    loadLevelImages();
    ElementEntityDefs::instance().initializeWavyImages();
    cameras.create(SplitScreen::setUpForSplitScreen(key.numPlayers), key.numPlayers);
    resetForLevel();
    // Has to follow resetForLevel, which replaces the whole run and would wipe this out.
    run.isSameLevelAgain = isAgain;

    multiLevel = std::make_unique<MultiLevel>(this);
    // A multi-level without a current sub-level counts as a failure too, as the lines below
    // dereference getLevel().
    if (!multiLevel->loadCustomForCasual(key.name) || !getLevel())
        return false;

    if (WaveEngine* water = waveEngineOf(*getLevel()))
        water->activateVisuals();
    cameras.setLevel(*getLevel());
    return players.create(*getLevel(), key.numPlayers);
}

void GameWindow::resetForLevel()
{
    // Must be copied before the next line puts the run back to its defaults. That also empties the
    // time limit, so a level without a definition has none and setUpDisplays hides the timer.
    lastLevelUsage = run.usage;
    run = {};
    if (const LevelDefinition* definition =
            LevelDefinitions::instance().getLevelDefinition(levelKey))
        run.timeLimit = definition->getTimeLimit(difficulty);

    gooEatWarnings.clear();
    tipWindow.dismiss();
    eatenEntities.clear();
    eatenDisplay.hide();
    particleEngine.clearActive();
    additiveParticleEngine.clearActive();

    threeFingerTap = {};
    virtualJoystick.reset();
    virtualBoost.reset();
    setControlOpacity();
}

// The on-screen controls fade as the player gets to know where they are.
void GameWindow::setControlOpacity()
{
    struct Tier {
        double fromSeconds; // of play, over all runs
        double opacity;
    };
    constexpr Tier tiers[] = {{300, 0.65}, {600, 0.55}, {1200, 0.45}, {2400, 0.4}};

    double opacity = 0.75;
    // The tiers ascend and the last one reached wins: 700 seconds of play pass 300 and 600 and
    // give 0.55, while less than 300 leaves 0.75.
    for (const Tier& tier : tiers) {
        if (Options::instance().getTotalInGameTime() >= tier.fromSeconds)
            opacity = tier.opacity;
    }
    virtualJoystick.setDrawOpacity(opacity);
    virtualBoost.setDrawOpacity(opacity);
}

void GameWindow::setUpDisplays()
{
    timerDisplay.setVisible(run.timeLimit.has_value());
    timerDisplay.setLayout(cameras.getSplitScreen(), multiLevel->getVictoryType());

    // Only a borrowed pointer, which is why finish clears levelStatus before it releases the
    // multi-level.
    levelStatus.setMultiLevel(multiLevel.get());
    levelStatus.setMeterPerPix(getLevel()->getMeterPerPix());
    levelStatus.setGooInitialArea(players[0]->getActualArea());
    if (multiLevel->getVictoryType() == MultiLevel::specials)
        levelStatus.setVictorySpecialEntities(multiLevel->getNumSpecialEntities());
    else
        levelStatus.setVictoryBySize();
    levelStatus.setPosition(cameras.getSplitScreen());
    updateDisplays();
}

void GameWindow::resumeSavedPosition()
{
    const MidLevelProgressData* found =
        MidLevelProgress::instance().getLevelProgress(difficulty, levelKey);
    if (!found)
        return;

    const MidLevelProgressData saved = *found; // the scripts of the sub-levels may save another
    if (!startOnSubLevel(saved.subLevel))
        return;

    // Restored only after a successful jump. A position in the first sub-level is refused by
    // startOnSubLevel, and the level then keeps the time of a fresh run.
    run.levelTime = saved.levelTime;
    // Either mark is enough, so resuming cannot turn a cheated run into one that saveResult would
    // record.
    run.cheated = run.cheated || saved.cheated;
    updateDisplays();
}

void GameWindow::beginSubLevel()
{
    // Only the values of one sub-level restart here. run.levelTime and run.specialsEaten go on
    // through the whole multi-level.
    run.subLevelTime = 0;
    run.specialsEatenThisSubLevel = 0;
    run.boostTipTimer = longAgo;
    run.boostNeed = LevelTraits::getBoostNeed(getLevel()->getFilename());
    activeScripts.activateScript("commonLevelScript");
    activeScripts.activateScript(getLevel()->getFilename() + "_levelscript");
}

void GameWindow::nextInMultiLevel(const SubLevelMove::Settings& settings)
{
    if (!multiLevel || !multiLevel->hasNextLevel())
        return;

    // From here on getLevel() is the new sub-level. The frame rate, the displays, the scripts and
    // the water below all read it, so none of them may move above this call.
    move.begin(*multiLevel, players, cameras, settings);
    setSlowDeviceVars();
    particleEngine.convertOldToCurrentLevel(*multiLevel);
    additiveParticleEngine.convertOldToCurrentLevel(*multiLevel);
    levelStatus.setGooInitialArea(players.all().back()->getActualArea());
    levelStatus.setMeterPerPix(getLevel()->getMeterPerPix());
    tutArrowEngine.clear();

    // A level that is over has forgotten its position, and must not get one again.
    if (!settings.direct && !isOver())
        MidLevelProgress::instance().updateNextLevelInMulti(
            {levelKey, difficulty, getLevelFilename(), run.levelTime, run.cheated});

    beginSubLevel();
    cameras.initializeWaterInLevel(*getLevel());
}

// Refuses the first sub-level and those before the current one, and then changes nothing. If the
// target is already current, the loop makes no step and the result is still true.
bool GameWindow::startOnSubLevel(const std::string& name)
{
    const int target = multiLevel ? multiLevel->getLevelIndexWithName(name) : -1;
    if (target < 1 || target < multiLevel->getCurrentLevelIndex())
        return false;

    // What is smaller than the players will be stays behind, as if they had eaten it.
    const double area = multiLevel->getLevel(target - 1)->triggerArea;
    // The trigger area of the sub-level before the target is converted into the units of each
    // sub-level on the way. From index 0 to target 3, the area of sub-level 2 is expressed in the
    // units of 0, 1 and 2 in turn, for three moves.
    while (multiLevel->getCurrentLevelIndex() < target) {
        SubLevelMove::Settings jump = {.minTransferArea = multiLevel->convertLevelArea(
                                           area, target - 1, multiLevel->getCurrentLevelIndex()),
                                       .direct = true};
        if (getLevelFilename() == "dinowater1a") // not a shipped level; see LevelTraits.cpp
            jump.position = {-700, 600};
        nextInMultiLevel(jump);
    }

    // The jumps leave a zoom and a transition under way; both are ended here so that play starts
    // settled in the target.
    cameras.skipZooming();
    cameras.updateCameras(players, *multiLevel);
    multiLevel->setFinishTransition();
    return true;
}

// Counts the level elements in the file without building a MultiLevel. A file that does not load
// gives 0.
int GameWindow::readNumberOfSubLevels(const std::string& name)
{
    BGUI::XmlDocument document;
    document.loadFile(MultiLevel::levelNameToMultiLevelPath(MultiLevel::getUseFilename(name)));
    if (!document.isLoadOkay())
        return 0;

    BGUI::XmlElement root = document.getRoot();
    int count = 0;
    while (root.iterateChildren("level"))
        ++count;
    return count;
}

void GameWindow::runMultiLevelComicStart()
{
    if (multiLevel)
        runComic(multiLevel->getComicStartFunction());
}

void GameWindow::runMultiLevelComicEnd()
{
    if (multiLevel)
        runComic(multiLevel->getComicEndFunction());
}

void GameWindow::runComic(const std::string& function)
{
    // An empty name stands for no comic and leaves flow untouched; leaveForVictory asks flow right
    // after this whether a comic is showing.
    if (function.empty())
        return;
    ScriptManager::instance().callGlobal(function);
    flow.initActiveComic();
}

void GameWindow::rerunMultiLevelTipScript()
{
    if (multiLevel)
        ScriptManager::instance().callGlobal(multiLevel->getTipScriptFunction());
    tipWindow.setupWindows();
}

// A slow device shows fewer frames, and still fewer in the sub-levels that are known to be heavy.
void GameWindow::setSlowDeviceVars()
{
    constexpr int fullRate = 60;
    constexpr int frameMilliseconds[] = {17, 33, 50, 66};

    BGUI::Device& device = BGUI::device;
    const Level* level = getLevel();
    const int heavy = level && level->reallySlowUpdate ? 1 : 0;

    int divisor = 1;
    // The device object is global, so the flag of an earlier sub-level would persist without this.
    device.single32Update = false;
    // The slowest class is tested first and decides. The divisor stays between 1 and 4, which the
    // table of frame times must cover: a heavy sub-level on the slowest class gives 3 + 1 = 4,
    // thus 15 frames a second and 66 milliseconds. For slowDevice the divisor is 2 whether the
    // sub-level is heavy or not.
    if (device.reallyReallySlowDevice) {
        divisor = 3 + heavy;
    } else if (device.reallySlowDevice) {
        divisor = 2 + heavy;
    } else if (device.slowDevice) {
        divisor = 2;
        device.single32Update = level && level->reallyReallySlowUpdate;
    }
    BGUI::Manager::instance().getWindow()->setMaxFrameRate(fullRate / divisor);
    BGUI::SlowDeviceTracker::instance().setExpectedFrameTime(frameMilliseconds[divisor - 1]);
}
