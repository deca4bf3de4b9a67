/*
 * Gives scripts their functions for the play window by binding names to methods and lambdas. The
 * constructor registers them group by group, and a script's call then runs the bound function.
 * Level, players and cameras may be absent, so the functions ask the window for them at the time
 * of the call instead of keeping them. Searches for food and hunters go through getCreatures,
 * which filters and sorts by distance, and tests of what is in view go through luaGetViewExtents.
 */
#include "play/script/GameWindowScripts.h"

#include "ai/player/ControllerZodiDed.h"
#include "audio/EntityGooSounds.h"
#include "audio/NewMusicSystem.h"
#include "core/files/FileNames.h"
#include "core/math/RandomNumbers.h"
#include "core/text/StringTable.h"
#include "effects/particles/Puffs.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "host/Log.h"
#include "play/GameWindow.h"
#include "profile/Options.h"
#include "world/DefinedAreaEngine.h"
#include "world/ElementEngine.h"
#include "world/Layer.h"
#include "world/Level.h"
#include "world/MultiLevel.h"
#include "world/PathEngine.h"

#include <algorithm>
#include <limits>

using BGUI::Vector2d;

namespace {

using Name = const std::string&;

// clang-format off
//                            count  look              size      alpha         lifetime        speed       direction  fade-in  spin
constexpr Puffs flame      = {  1, Puffs::fire,      {20, 25}, {0.7f, 1},    {0.5f, 0.9f},   {75, 100},  {85, 95},  0.08f};
constexpr Puffs smoke      = {  1, Puffs::darkSmoke, {30, 40}, {0.3f, 0.7f}, {5, 7},         {30, 40},   {86, 94},  0.5f,    10, ParticleType::cloud};
constexpr Puffs shortFlame = {  1, Puffs::fire,      {20, 25}, {0.7f, 1},    {0.25f, 0.45f}, {75, 100},  {85, 95},  0.08f};
constexpr Puffs shortSmoke = {  1, Puffs::darkSmoke, {30, 40}, {0.3f, 0.7f}, {2.5f, 3},      {30, 40},   {86, 94},  0.4f,    10, ParticleType::cloud};
// Directions from 0 to 360 throw these out on all sides, whereas the puffs above keep within a few
// degrees of 90.
constexpr Puffs earthFire  = {100, Puffs::fire,      {20, 30}, {0.7f, 1},    {0.9f, 1.6f},   {100, 200}, {0, 360}};
constexpr Puffs earthSmoke = {200, Puffs::darkSmoke, {30, 60}, {0.3f, 0.7f}, {2, 6},         {30, 50},   {0, 360}};
// clang-format on

// Scripts call this in every update to keep a fire burning, so only a few flames come with smoke.
auto flameBurst(GameWindow& window, const Puffs& itsFlame, const Puffs& itsSmoke)
{
    // The returned function outlives this call and holds references, so the puffs passed in must
    // last as long as the bindings, as the constants above do. A temporary would dangle.
    return [&](Vector2d pos, float scale) {
        // At 60 calls a second this gives about three puffs of smoke a second.
        constexpr double chanceOfSmoke = 0.05;
        itsFlame.emitAt(window.getAdditiveParticleEngine(), pos, scale);
        if (BGUI::randomDouble0to1() < chanceOfSmoke)
            itsSmoke.emitAt(window.getParticleEngine(), pos, scale);
    };
}

void createEarthExplosion(GameWindow& window, const Vector2d& centre)
{
    earthFire.emitAt(window.getAdditiveParticleEngine(), centre);
    earthSmoke.emit(window.getParticleEngine(), [&](Vector2d outwards) {
        // The direction stays and only the distance is drawn, from 0 to 60. Since the distance is
        // spread evenly, and not the area, the points crowd towards the centre.
        outwards.setR(BGUI::randomDouble(0, 60));
        return centre + outwards;
    });
}

// Players 0 and 1 get what the options hold for them. A number above 1 gives an empty text, and a
// negative one the text for all devices.
std::string luaGet2PlayerControl(int player)
{
    if (player > 1)
        return {};
    const Options& options = Options::instance();
    return ControllerZodiDed::inputDeviceIntToString(player == 0 ? options.getTwoPlayerGoo1Control()
                                                     : player == 1
                                                         ? options.getTwoPlayerGoo2Control()
                                                         : int(ControllerZodiDed::allDevices));
}

}

GameWindowScripts::GameWindowScripts(GameWindow& window) : window(window)
{
    // The window must already have its tip window and its arrow engine: bindTips and bindTutArrows
    // take references to them now, and the bound functions go on using these.
    bindTips();
    bindPlayers();
    bindLevel();
    bindEffects();
    bindViews();
    bindTutArrows();
    bindTimes();
}

void GameWindowScripts::bindTips()
{
    TipWindow& tip = window.getTipWindow();
    bindings.add("clearTipVars", tip, &TipWindow::clearTipVars);
    bindings.add("setTipTitle", tip, &TipWindow::setTipTitle);
    bindings.add("setTipText", tip, &TipWindow::setTipText);
    // Goes through a method of this class, not straight to the tip window like title and text,
    // because the name has to pass a check first.
    bindings.add("setTipImage", *this, &GameWindowScripts::luaSetTipImage);
    bindings.add("activateTipWindow", window, &GameWindow::activateTipWindow);
    bindings.add("isTipWindowVisible", [&tip] { return tip.isVisible(); });
}

void GameWindowScripts::bindPlayers()
{
    bindings.add("getNumPlayers", window, &GameWindow::getNumPlayers);
    bindings.add("get2PlayerControl", luaGet2PlayerControl);
    // A number out of range still answers for the first or the last player, because getPlayer
    // clamps it. The fallback 0 is for a window without players.
    bindings.add("getPlayerArea", [this](int player) {
        const auto creature = getPlayer(player);
        return creature ? creature->getActualArea() : 0;
    });
    bindings.add("getTimeSinceBite", [this](int player) {
        const auto creature = getPlayer(player);
        return creature ? creature->getTimeSinceDamage() : 0.0;
    });
    bindings.add("countFood", *this, &GameWindowScripts::luaCountFood);
    bindings.add("findFood", *this, &GameWindowScripts::luaFindFood);
    bindings.add("removeHunter", *this, &GameWindowScripts::luaRemoveHunter);
    bindings.add("getPlayerAnimalName", *this, &GameWindowScripts::luaGetPlayerAnimalName);
    bindings.add("setAllowAirControl", window, &GameWindow::setAllowAirControl);
    bindings.add("setOverridePlayerEating", window, &GameWindow::setOverridePlayerEating);

    // Makes a script function out of a method of EntityGooSounds and the arguments that it takes.
    // The result expects just the player's number and stays silent if there is no player or the
    // creature has no sounds.
    const auto voice = [this](auto say, auto... arguments) {
        // Captures copies, since the method pointer and the arguments are gone from the stack by
        // the time a script calls.
        return [=, this](int player) {
            const auto creature = getPlayer(player);
            if (creature && creature->getEntityGooSounds())
                std::invoke(say, creature->getEntityGooSounds(), arguments...);
        };
    };
    bindings.add("playerEatenSound", voice(&EntityGooSounds::playEatenSound));
    bindings.add("playerDamageSound", voice(&EntityGooSounds::playDamageSound));
    bindings.add("playerVictorySound", voice(&EntityGooSounds::playVictorySound));
    // The false is fixed here and handed on at each call; the script gives only the player.
    bindings.add("playerYumYumSound", voice(&EntityGooSounds::playYumYumSound, false));
}

void GameWindowScripts::bindLevel()
{
    bindings.add("nextInMultiLevel", [this] { window.nextInMultiLevel(); });
    bindings.add("startOnSubLevel", [this](Name name) {
        if (!window.startOnSubLevel(name))
            logUnknownName("later sub-level", name);
    });
    // The area is stored in the current level itself. Without a level the value is dropped, so a
    // script has to set it while the level is there.
    bindings.add("setNextLevelTriggerArea", [this](double area) {
        if (Level* level = window.getLevel())
            level->triggerArea = area;
    });
    bindings.add("isLevelDeadly", window, &GameWindow::getDeadly);
    bindings.add("isLevelEffectDeadly", window, &GameWindow::getEffectDeadly);
    bindings.add("getDifficulty", window, &GameWindow::getDifficulty);
    bindings.add("isSameLevelAgain", window, &GameWindow::isSameLevelAgain);

    bindings.add("addAllowedSong", [this](Name song) {
        const int number = NewMusicSystem::songStringToInt(song);
        if (number == NewMusicSystem::noSong)
            logUnknownName("song", song);
        if (MultiLevel* levels = window.getMultiLevel())
            levels->allowedSongs.push_back(number);
    });
    bindings.add("setRepeatSameSong", [] {});

    bindings.add("addScriptedEntityEmitting", window, &GameWindow::addScriptedEntityEmitting);
    bindings.add("removeScriptedEntityEmitting", window, &GameWindow::removeScriptedEntityEmitting);
    bindings.add("getDefinedAreaPoint", *this, &GameWindowScripts::luaGetDefinedAreaPoint);
    bindings.add("getEmitters", *this, &GameWindowScripts::luaGetEmitters);
    bindings.add("countNumEntity", *this, &GameWindowScripts::luaCountNumEntity);
}

void GameWindowScripts::bindEffects()
{
    bindings.add("createFlameBurst", flameBurst(window, flame, smoke));
    bindings.add("createFlameBurstShort", flameBurst(window, shortFlame, shortSmoke));
    bindings.add("createEarthExplosion",
                 [this](Vector2d pos) { createEarthExplosion(window, pos); });
    bindings.add("setDrawAirParticles", window, &GameWindow::setDrawAirParticles);
}

void GameWindowScripts::bindViews()
{
    bindings.add("getViewExtents", *this, &GameWindowScripts::luaGetViewExtents);
    bindings.add("getViewExtentsAllCameras", *this,
                 &GameWindowScripts::luaGetViewExtentsAllCameras);
    // Index 3 is the bottom edge. Without a camera this gives the lowest double, so a comparison
    // with it finds everything below the view.
    bindings.add("getViewBottomExtentAllCameras",
                 [this] { return luaGetViewExtentsAllCameras()[3]; });
}

void GameWindowScripts::bindTutArrows()
{
    TutArrowEngine& arrows = window.getTutArrowEngine();
    bindings.add("createTutArrow", *this, &GameWindowScripts::luaCreateTutArrow);
    // Builds a new straight path at each call and hands it to layTutArrow, which keeps the opacity
    // of an arrow that is already there. A script can therefore call this again and again to
    // follow a moving target, where createTutArrow would start the fade afresh each time.
    bindings.add("pointTutArrow", [&arrows](Name name, int player, Vector2d from, Vector2d to) {
        const auto path = std::make_shared<ElementPath>();
        path->getPath().addPoint({from});
        path->getPath().addPoint({to});
        path->getPath().segmentPath();
        arrows.layTutArrow(name, path, player);
    });
    bindings.add("removeTutArrow", arrows, &TutArrowEngine::removeTutArrow);
    bindings.add("addTutArrowPoint", arrows, &TutArrowEngine::addTutArrowPoint);
}

void GameWindowScripts::bindTimes()
{
    // The table works because these getters share one signature. One that takes an argument or
    // returns another type has to be bound on its own.
    constexpr std::pair<const char*, double (GameWindow::*)() const> times[] = {
        {"getLevelTime", &GameWindow::getLevelTime},
        {"getSubLevelTime", &GameWindow::getSubLevelTime},
        {"getLastLevelUsingMouseTime", &GameWindow::getLastLevelUsingMouseTime},
        {"getLastLevelUsingKeyboardTime", &GameWindow::getLastLevelUsingKeyboardTime},
        {"getLastLevelUsingGamepadTime", &GameWindow::getLastLevelUsingGamepadTime},
        {"getTimeSinceUsingKeyboard", &GameWindow::getTimeSinceUsingKeyboard},
        {"getTimeSinceUsingGamepad", &GameWindow::getTimeSinceUsingGamepad},
    };
    for (const auto& [name, getter] : times)
        bindings.add(name, window, getter);
}

std::shared_ptr<ElementEntity> GameWindowScripts::getPlayer(int index) const
{
    const int count = window.getNumZodiDeds();
    // With two players, index 5 gives player 1 and index -1 gives player 0. The count is tested
    // first because std::clamp must not get an upper bound below the lower one, as 0 and -1 would
    // be.
    return count > 0 ? window.getZodiDed(std::clamp(index, 0, count - 1)) : nullptr;
}

void GameWindowScripts::luaSetTipImage(Name name)
{
    // A refused name leaves the tip with the picture that it had.
    if (BGUI::staysInFolder(name))
        window.getTipWindow().setTipImage(name);
    else
        host::log(host::LogPriority::warning, "script", "refused the tip picture " + name);
}

std::string GameWindowScripts::luaGetPlayerAnimalName(int player) const
{
    const auto creature = getPlayer(player);
    // The text is looked up under the creature's name with an ending: a creature named "fish"
    // needs an entry "fish_lower" in the string table.
    return creature ? BGUI::StringTable::instance().getString(creature->getName() + "_lower")
                    : "error";
}

Vector2d GameWindowScripts::luaGetDefinedAreaPoint(Name name) const
{
    const Level* const level = window.getLevel();
    if (!level)
        return {};
    // The point is drawn anew at each call, so a script that needs the same place twice must keep
    // it. An unknown name is logged and gives a default vector.
    if (const auto area = level->getDefinedAreaEngine()->getDefinedArea(name))
        return area->getRandomPoint();
    logUnknownName("area", name);
    return {};
}

// Returns the emitters that may be moved: each has an area of its own name.
std::vector<std::string> GameWindowScripts::luaGetEmitters() const
{
    const Level* const level = window.getLevel();
    if (!level)
        return {};

    std::vector<std::string> names;
    ElementEngine::Elements entities;
    level->getElementEngine()->getAllEntities(entities);
    for (const auto& element : entities) {
        const auto entity = elementEntityOf(element);
        // The area is looked up under the emitter's own scriptable name. Two emitters that share a
        // name are both listed, so the name can appear twice.
        if (entity->hasEntityEmitter() &&
            level->getDefinedAreaEngine()->getDefinedArea(entity->getScriptableName()))
            names.push_back(entity->getScriptableName());
    }
    return names;
}

// Tells whether any camera shows at least a part of the entity. Without cameras the loop does not
// run and nothing counts as seen.
bool GameWindowScripts::isSeen(const ElementEntity& entity) const
{
    for (int camera = 0; camera < window.getNumCameras(); ++camera) {
        const auto [left, top, right, bottom] = luaGetViewExtents(camera);
        // The two rectangles must overlap on both axes, and touching is not enough. With the left
        // edge of the view at 0, an entity from -20 to 5 passes this side, but one from -20 to 0
        // does not.
        if (entity.getExtentX2() > left && entity.getExtentX1() < right &&
            entity.getExtentY2() > top && entity.getExtentY1() < bottom)
            return true;
    }
    return false;
}

// Returns all living creatures and things of the sub-level that suit the player, the nearest first.
GameWindowScripts::Creatures GameWindowScripts::getCreatures(int index, const Suits& suits) const
{
    // Everything below relies on this: the distances need the player, and the level is used on the
    // ground that a player is in one.
    const auto player = getPlayer(index);
    if (!player)
        return {};

    Creatures creatures;
    ElementEngine::Elements entities;
    window.getLevel()->getElementEngine()->getAllEntities(entities);
    for (const auto& element : entities) {
        const auto entity = elementEntityOf(element);
        // The general conditions come first, so suits is asked only about living creatures that
        // are neither players nor emitters.
        if (!entity->isPlayer() && !entity->hasEntityEmitter() && !entity->isDead() &&
            suits(*player, *entity))
            creatures.push_back(entity);
    }
    // Callers depend on this order: luaRemoveHunter takes the first entry, and luaFindFood keeps
    // the order within its groups. Distances run between positions, not between outlines, and
    // equal ones may come in any order.
    std::ranges::sort(creatures, {}, [&](const auto& creature) {
        return (creature->getPos() - player->getPos()).getR();
    });
    return creatures;
}

GameWindowScripts::Creatures GameWindowScripts::getFood(int player) const
{
    return getCreatures(player,
                        [](const auto& eater, const auto& prey) { return eater.wouldEat(prey); });
}

int GameWindowScripts::luaCountFood(int index, double distance) const
{
    // Food at exactly the given distance does not count. The player needs no null test in the
    // lambda, which runs only if getFood found something, and that takes a player.
    return int(std::ranges::count_if(getFood(index), [&](const auto& creature) {
        return (creature->getPos() - getPlayer(index)->getPos()).getR() < distance;
    }));
}

// Returns x, y of all food. What is in the player's picture comes before the rest; in both groups, that to which no
// wall bars the way comes first, and then the nearest.
std::vector<double> GameWindowScripts::luaFindFood(int index) const
{
    Creatures food = getFood(index);
    const auto [left, top, right, bottom] = luaGetViewExtents(index);
    const WorldBox view = {left, top, right, bottom};
    // The less important test has to be applied first, because the later partition decides the
    // main groups and keeps the order inside them. Take A at 10, in view but walled off; B at 20,
    // open but out of view; and C at 30, open and in view. This step gives B, C, A, and the next
    // gives C, A, B.
    std::ranges::stable_partition(food, [&](const auto& creature) {
        return window.getLevel()->getElementEngine()->hasOpenWay(*getPlayer(index),
                                                                 creature->getPos());
    });
    std::ranges::stable_partition(
        food, [&](const auto& creature) { return view.holds(creature->getPos()); });

    // The list is flat: x of the first creature, its y, then x of the second. Three creatures give
    // six numbers, and no food gives an empty list.
    std::vector<double> places;
    for (const auto& creature : food)
        places.insert(places.end(), {creature->getPos().x, creature->getPos().y});
    return places;
}

// Removes the nearest of those that would hurt the player and that nobody sees, but nothing that is fixed
// to its place, such as a mine. Returns whether there was one.
bool GameWindowScripts::luaRemoveHunter(int index)
{
    // Sight is tested last, since isSeen goes through the cameras and is needed only for creatures
    // that pass the rest. It asks about every camera, so a hunter in another player's picture
    // stays too.
    const Creatures hunters = getCreatures(index, [&](const auto& player, const auto& creature) {
        return creature.getSpecial() == 0 && !creature.getStaticBody() &&
               creature.wouldHurt(player) && !isSeen(creature);
    });
    // The front is the nearest, thanks to the sorting in getCreatures. The list shares ownership,
    // so the creature stays alive while it removes itself.
    if (!hunters.empty())
        hunters.front()->removeSelf();
    return !hunters.empty();
}

int GameWindowScripts::luaCountNumEntity(Name definitionName) const
{
    const Level* const level = window.getLevel();
    // Only the character layer is searched, whereas getCreatures asks the whole element engine.
    // Without a level there is no layer, and the count is 0.
    const Layer* const layer =
        level ? level->getElementEngine()->getLayer(level->getCharacterLayerNum()) : nullptr;
    if (!layer)
        return 0;
    // An unknown definition is only reported. The count goes on and compares names as usual.
    if (!ElementEntityDefs::instance().getDef(definitionName))
        logUnknownName("definition", definitionName);

    Layer::Elements entities;
    layer->getAllEntities(entities);
    // Leaves out the dead, but not players or emitters, which getCreatures would skip.
    return int(std::ranges::count_if(entities, [&](const std::shared_ptr<Element>& element) {
        const ElementEntity* const entity = elementEntityOf(element.get());
        return entity->getName() == definitionName && !entity->isDead();
    }));
}

GameWindowScripts::Extents GameWindowScripts::luaGetViewExtents(int camera) const
{
    // Without cameras the result is four zeros, an empty rectangle at the origin, unlike the
    // inside-out one that luaGetViewExtentsAllCameras gives.
    if (window.getNumCameras() == 0)
        return {};
    const SpriteToScreen view = window.getCameras().getView(camera);
    return {view.getSpriteLeft(), view.getSpriteTop(), view.getSpriteRight(),
            view.getSpriteBottom()};
}

// Without a camera the rectangle is inside out, so that no point lies in it.
GameWindowScripts::Extents GameWindowScripts::luaGetViewExtentsAllCameras() const
{
    constexpr double most = std::numeric_limits<double>::max();
    // These start values lose every comparison, so the first camera replaces all four. The lowest
    // double is -max; numeric_limits::min would be a tiny positive number and spoil views that lie
    // below zero.
    Extents all = {most, most, -most, -most};
    for (int camera = 0; camera < window.getNumCameras(); ++camera) {
        const auto [left, top, right, bottom] = luaGetViewExtents(camera);
        // The result is one rectangle round all views, gaps included: views from 0 to 100 and from
        // 300 to 400 give 0 to 400, though nobody sees what lies between them.
        all = {std::min(all[0], left), std::min(all[1], top), std::max(all[2], right),
               std::max(all[3], bottom)};
    }
    return all;
}

void GameWindowScripts::luaCreateTutArrow(Name arrowName, Name pathName)
{
    const Level* const level = window.getLevel();
    if (!level)
        return;
    const auto path = level->getPathEngine()->getPath(pathName);
    if (!path)
        logUnknownName("path", pathName);
    // A null path may be passed on, because createTutArrow returns at once for it. After an
    // unknown path name, an arrow that already has this name therefore stays as it was.
    window.getTutArrowEngine().createTutArrow(arrowName, path);
}
