/*
 * Connects the play window with the modules below it. While it lives it is registered in five
 * global pointers, through which entities, levels and controllers ask about the current level, the
 * players, growth and damage, or report meals, hits and shots. The answers mostly come from the
 * current sub-level, the players, the cameras or the `run` state, and the level queries fall back
 * on a neutral value while nothing is loaded. Creatures are matched to players by their index,
 * where a negative index means that the creature is no player.
 */
#include "play/GameWindow.h"

#include "ai/player/ControllerZodiDed.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/input/Input.h"
#include "profile/Difficulty.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/LevelServices.h"
#include "world/MultiLevel.h"

#include <algorithm>
#include <limits>

using BGUI::Vector2d;

namespace {

constexpr int veryHard = 4;

// Sets all five pointers together, so that none can be left pointing at a window that is gone.
// Null withdraws the window from every role.
void registerRoles(GameWindow* window)
{
    BGUI::gameServices.play = window;
    levelServices.play = window;
    playView = window;
    entityHost = window;
    playerControls = window;
}

}

GameWindow::GameWindow(PlayFlow& flow) : flow(flow)
{
    setName(ScreenName::gameWindow);
    setUseVirtCoordPos(true, true);
    setUseVirtCoordDim(true, true);
    setVirtSize(1, 1);

    addWindow(&eatenDisplay);
    addWindow(&levelStatus);
    addWindow(&timerDisplay);
    addWindow(&tipWindow);
    addWindow(&switchToTabletWindow);
    addWindow(&pauseButton);
    pauseButton.setListener(this);
    // Registered last, so that other modules find the window only with its displays in place.
    registerRoles(this);
}

GameWindow::~GameWindow()
{
    // The level ends while the roles are still registered, so whatever is torn down here can still
    // reach the window.
    finish();
    registerRoles(nullptr);
}

GameWindow* GameWindow::find()
{
    // The cast also gives null when the child of that name has another class.
    return dynamic_cast<GameWindow*>(BGUI::Manager::instance().getChild(ScreenName::gameWindow));
}

Level* GameWindow::getLevel() const
{
    return multiLevel ? multiLevel->getCurrentLevel() : nullptr;
}

std::string GameWindow::getLevelFilename() const
{
    return getLevel() ? getLevel()->getFilename() : std::string();
}

bool GameWindow::getEffectDeadly() const
{
    // Very hard makes every level deadly, so this can be true while getDeadly() is false.
    return levelKey.deadly || difficulty == veryHard;
}

bool GameWindow::hasCreditsAtEndOfLevel() const
{
    return multiLevel && levelKey.name == LevelTraits::finalLevel;
}

WorldBox GameWindow::getLevelExtents() const
{
    return getLevel() ? getLevel()->edges : WorldBox();
}

double GameWindow::getTimeLeft() const
{
    // A level without a limit counts as limit 0, so 0 means either no limit or no time left. With
    // a limit of 90, level time 60 gives 30 and level time 100 gives 0.
    return std::max(run.timeLimit.value_or(0) - run.levelTime, 0.0);
}

BGUI::Colour GameWindow::getLevelAverageBackgroundColour(const std::string& name) const
{
    return LevelTraits::getAverageBackgroundColour(name);
}

bool GameWindow::isReallySlowUpdateLevel(const std::string& name) const
{
    return LevelTraits::isReallySlowUpdate(name);
}

bool GameWindow::isReallyReallySlowUpdateLevel(const std::string& name) const
{
    return LevelTraits::isReallyReallySlowUpdate(name);
}

void GameWindow::addScriptedEntityEmitting(const std::string& key, double area)
{
    // There is one area for each key: adding a key again replaces its area, and a single removal
    // then clears it.
    run.scriptedEntitiesEmitting[key] = area;
}

void GameWindow::removeScriptedEntityEmitting(const std::string& key)
{
    run.scriptedEntitiesEmitting.erase(key);
}

double GameWindow::getSmallestScriptedEntityEmitting() const
{
    double smallest = std::numeric_limits<double>::max();
    for (const auto& [key, area] : run.scriptedEntitiesEmitting)
        smallest = std::min(smallest, area);
    return smallest;
}

std::shared_ptr<ElementEntity> GameWindow::getZodiDed(int player) const
{
    // Takes any index, including the -1 of a creature that is no player, and answers with null.
    return player >= 0 && player < players.size() ? players[player] : nullptr;
}

int GameWindow::getGooIndex(const ElementEntity* creature) const
{
    return players.indexOf(creature);
}

Vector2d GameWindow::getClosestGooPos(const Vector2d& point) const
{
    // With no living player the nearest camera position stands in, so callers still get a point
    // near the view.
    const std::optional<Vector2d> player = players.getClosestLivingPos(point);
    return player ? *player : cameras.getClosestPos(point);
}

const HelperArrow* GameWindow::getEntityHelperArrow(const ElementEntity& creature) const
{
    const int player = players.indexOf(&creature);
    return player >= 0 ? &players.getHelperArrow(player) : nullptr;
}

std::optional<Vector2d> GameWindow::getEyeBallTarget(const ElementEntity& creature) const
{
    if (const HelperArrow* arrow = getEntityHelperArrow(creature))
        return arrow->getEyeBallTarget();
    return std::nullopt;
}

void GameWindow::updateZodiDedMouthAnimations()
{
    for (const Players::Creature& creature : players.all())
        creature->updatePlayerTalkingLevelEnd();
}

double GameWindow::getGrowthRate() const
{
    return getLevel() ? getLevel()->growthRate : 0;
}

double GameWindow::getPlayerGrowthRate(double eaterArea) const
{
    return players.getGrowthRate(getGrowthRate(), eaterArea);
}

double GameWindow::getDifficultyDamageMult() const
{
    // Indexed by difficulty: 2 is the neutral 1, the initial difficulty of 1 gives 0.25 and very
    // hard gives 6. An index outside the table counts as neutral.
    constexpr double factors[numDifficulties] = {0.0625, 0.25, 1, 4, 6};
    return difficulty >= 0 && difficulty < numDifficulties ? factors[difficulty] : 1;
}

void GameWindow::removeSinglePlayerGrowth(const ElementEntity& attacker)
{
    // The loss is worked out from the tracked area itself, before that area is reduced.
    players.singlePlayerArea -= attacker.getDamageAmount(players.singlePlayerArea);
}

void GameWindow::playerTookDamage(double fraction, ElementEntity& player)
{
    constexpr double heavyHit = 0.075; // of the player's area, at normal difficulty
    constexpr double rumbleSeconds = 0.33;

    const int index = players.indexOf(&player);
    if (index < 0)
        return;

    // The overlay reacts to every hit on a player. Without an active controller only the rumble
    // below is left out.
    cameras[index].getInjureOverlay().takeDamage(fraction);
    if (!player.getActiveController())
        return;

    const ControllerZodiDed* controller = Players::getController(player);
    // The hit is measured against a heavy one at this difficulty. At difficulty 1 a heavy hit is
    // 0.075 * 0.25 = 0.01875, so a fraction of 0.015 rumbles at 0.8, while 0.03 is capped at 1.
    // Slight hits still rumble at 0.5.
    const double strength = std::clamp(fraction / (heavyHit * getDifficultyDamageMult()), 0.5, 1.0);
    BGUI::Input::instance().joyRumble(controller ? controller->getUsingJoyID() : 0, strength,
                                      rumbleSeconds);
}

void GameWindow::gooAteEntity(int, const std::shared_ptr<ElementEntity>& eaten)
{
    eatenDisplay.setEatenEntity(*eaten);
    eatenEntities.addEntity(*eaten);
    // Once the level is won or lost, each further meal goes to the totals at once, as a batch of
    // one.
    if (isOver()) {
        const EatenCount lateMeal = {eaten->getEatenEntityIndex(), 1};
        addMealsToTotals({&lateMeal, 1});
    }
    // Counts the entity once, however far its special value lies above 1.
    if (eaten->getSpecial() >= 1)
        addSpecialEntityEaten();
    // Any meal restarts the wait before the next search for smaller food.
    resetLastSmallerEntityCheck();
}

void GameWindow::addSpecialEntityEaten()
{
    ++run.specialsEaten;
    ++run.specialsEatenThisSubLevel;
}

void GameWindow::addDeadlyWarning(ElementEntity& entity)
{
    gooEatWarnings.add(entity, cameras.all());
}

// Builds a shot from the named definition and hands it to the level's engine. An unknown name
// gives null and leaves the level unchanged.
std::shared_ptr<ElementEntity> GameWindow::shoot(ElementEntity& shooter,
                                                 const std::string& definitionName, Level& level,
                                                 int layer, int drawPriority, const Vector2d& pos,
                                                 double angle, double width, double speed)
{
    const ElementEntity* definition =
        ElementEntityDefs::instance().getDefRawPointer(definitionName);
    if (!definition)
        return nullptr;

    const std::shared_ptr<ElementEntity> shot = definition->cloneEntity();
    shot->setEntityEmitter(nullptr);
    shot->initializeAnimatingEntity();
    shot->setWasEmitted(true);
    shot->setEntityThatEmittedUs(&shooter);
    shot->setLevel(&level);
    shot->setWidth(width);
    shot->setPos(pos);
    shot->setAngle(angle);
    // A shot that heads left would be turned upside down by its angle, so it is mirrored. Angle
    // 170 is 10 away from 180 and is flipped; 45 is 135 away and is not, nor is exactly 90.
    if (std::abs(BGUI::angleDifference(angle, 180.0)) < 90)
        shot->setFlipY(true);

    Vector2d velocity;
    velocity.setPolar(speed, angle);
    shot->setInitialVelX(velocity.x);
    shot->setInitialVelY(velocity.y);
    shot->setDrawPriority(drawPriority);
    // Needs the width set above.
    shot->setAreaFromWidth();
    // Added last, so that the engine receives the shot with its position, speed and size complete.
    level.getElementEngine()->addElement(shot, layer);
    return shot;
}

const SpriteCamera* GameWindow::getSpriteCamera(int index) const
{
    // Without a level there are no cameras, so the count is checked before indexing.
    return cameras.size() > 0 ? &cameras[index] : nullptr;
}

const SpriteCamera* GameWindow::getPlayerCamera(const ElementEntity& player) const
{
    return getSpriteCamera(players.indexOf(&player));
}

std::optional<Vector2d> GameWindow::toPlayerView(const ElementEntity& player, const Vector2d& start,
                                                 const Vector2d& point) const
{
    const SplitScreen& split = cameras.getSplitScreen();
    // The view is chosen by where the gesture started, not by the point, so a drag that crosses
    // the divider stays with its player. On a split screen a start in another player's view gives
    // nothing; on a single screen all players share the view.
    const int view = split.getViewAt(start);
    if (split.isSplit() && view != players.indexOf(&player))
        return std::nullopt;
    return split.getPixelInView(view, point);
}
