/*
 * Puts the players' creatures into a sub-level, ties each to its input device, voice and arrow,
 * and balances how fast they grow. The creatures and the arrows lie in two vectors where the same
 * index means the same player, so both are always resized and cleared together. setZodiDed makes
 * that tie, both for create and for a creature that replaces another later.
 */
#include "play/Players.h"

#include "ai/player/ControllerZodiDed.h"
#include "audio/EntityGooSounds.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "host/Log.h"
#include "play/PlayerStarts.h"
#include "profile/Options.h"
#include "scripting/ScriptableEntities.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/elements/ElementGooStart.h"

#include <algorithm>
#include <limits>

using BGUI::Vector2d;

namespace {

// Stands in where a sub-level has no start at all.
ElementGooStart startInTheMiddle(const Level& level)
{
    ElementGooStart start;
    start.setPos(level.edges.getCentre());
    start.setDefaultSize();
    return start;
}

int getInputDevice(int player, int numPlayers)
{
    const Options& options = Options::instance();
    // A single player may use any device. With two, each has the device chosen in the options.
    if (numPlayers == 1)
        return ControllerZodiDed::allDevices;
    return player == 0 ? options.getTwoPlayerGoo1Control() : options.getTwoPlayerGoo2Control();
}

void chooseVoice(ElementEntity& creature)
{
    EntityGooSounds* voice = creature.getEntityGooSounds();
    if (!voice)
        return;

    // A creature with another name keeps the voice it came with.
    if (creature.getName() == "dolphin")
        voice->setDolphinSounds(creature);
    else if (creature.getName() == "shark")
        voice->setSharkSounds(creature);
    else if (creature.getName() == "goldfish")
        voice->setGoldfishSounds(creature);
}

}

bool Players::create(Level& level, int numPlayers)
{
    clear();
    // Both vectors get their full size before the loop, because setZodiDed writes by index and
    // getInputDevice depends on size(). The creatures not yet made are null until their turn.
    creatures.resize(numPlayers);
    helperArrows.resize(numPlayers);

    ElementEngine& engine = *level.getElementEngine();
    const ElementGooStart middle = startInTheMiddle(level);
    for (int player = 0; player < numPlayers; ++player) {
        const ElementGooStart* found = getPlayerStart(level, player, numPlayers);
        const ElementGooStart& start = found ? *found : middle;
        // True when the second player has no start marked for it and falls back on another one. It
        // then becomes that start's partner creature and is drawn one priority above the start's
        // own.
        const bool sharesStart = player > 0 && !start.getMultiPlayer2();

        const std::string name =
            sharesStart ? start.getDefaultPartnerEntityString() : start.getEntityTypeString();
        const Creature definition = ElementEntityDefs::instance().getDef(name);
        if (!definition) {
            host::log(host::LogPriority::error, "play", "there is no creature \"" + name + "\"");
            // Also drops a first player that was already made, so size() is 0 after a failure.
            clear();
            return false;
        }

        // The definition is shared by all creatures of its kind, so the player gets a clone that
        // can be changed freely.
        const Creature creature = definition->cloneEntity();
        creature->initializeAnimatingEntity();
        creature->setScriptableName("player_" + std::to_string(player));
        ScriptableEntities::instance().addIfRequired(creature);
        creature->setPos(start.getPos());
        creature->setActualArea(start.getArea());
        creature->setDisplayArea(start.getArea());
        creature->setAreaFromWidth();
        creature->setDrawPriority(start.getDrawPriority() + (sharesStart ? 1 : 0));
        setZodiDed(player, creature);
        creature->setLevel(&level);
        engine.addElement(creature,
                          found ? engine.findElementLayer(found) : level.getCharacterLayerNum());
    }
    return true;
}

void Players::clear()
{
    helperArrows.clear();
    creatures.clear();
    singlePlayerArea = 1;
}

void Players::setZodiDed(int player, const Creature& creature)
{
    creatures[player] = creature;
    helperArrows[player].initZodiDed(creature);
    // A creature without a player controller still gets its arrow and voice, but no input device.
    if (ControllerZodiDed* controller = getController(*creature))
        controller->setInputDevice(getInputDevice(player, size()));
    chooseVoice(*creature);
}

int Players::indexOf(const ElementEntity* creature) const
{
    const auto found = std::ranges::find(creatures, creature, &Creature::get);
    return found == creatures.end() ? -1 : static_cast<int>(found - creatures.begin());
}

ControllerZodiDed* Players::getController(const ElementEntity& creature)
{
    // Only the first controller counts. The check of its type is what makes the static_cast below
    // valid.
    if (creature.getNumControllers() == 0 ||
        creature.getController(0)->getType() != EntityController::Type::player)
        return nullptr;
    return static_cast<ControllerZodiDed*>(creature.getController(0).get());
}

bool Players::isAnyDead() const
{
    // Looks through each pointer without a test for null, so it must not be called while create is
    // still filling the vector.
    return std::ranges::any_of(creatures, &ElementEntity::isDead);
}

bool Players::isAnyDestroyed() const
{
    return std::ranges::any_of(creatures, [](const Creature& creature) {
        return creature->isDead() && !creature->getBeingEaten();
    });
}

double Players::getLargestArea() const
{
    double largest = 0;
    for (const Creature& creature : creatures)
        largest = std::max(largest, creature->getActualArea());
    return largest;
}

std::optional<Vector2d> Players::getClosestLivingPos(const Vector2d& point) const
{
    std::optional<Vector2d> closest;
    for (const Creature& creature : creatures) {
        // A dead creature is passed over, so the result is empty when nobody lives.
        if (!creature || creature->isDead()) // null while the players are being created
            continue;
        const Vector2d pos = creature->getPos();
        if (!closest || (pos - point).getR() < (*closest - point).getR())
            closest = pos;
    }
    return closest;
}

// The rate runs from the level's own for a player four times as large as the other, to four times
// that rate for the other one.
double Players::getGrowthRate(double levelRate, double eaterArea) const
{
    const int count = size();
    if (count <= 1)
        return levelRate;

    double smallest = std::numeric_limits<double>::max();
    double largest = 0;
    for (const Creature& creature : creatures) {
        // The dead do not count. A lone survivor of two is both smallest and largest, its lead is
        // 1, and it grows at twice the level's rate.
        if (creature->isDead())
            continue;
        smallest = std::min(smallest, creature->getActualArea());
        largest = std::max(largest, creature->getActualArea());
    }
    // With nobody alive `largest` is still 0. This also keeps zero areas out of the divisions
    // below.
    if (largest <= 0 || smallest <= 0 || eaterArea <= 0)
        return levelRate * count;

    // Maps a ratio of 1 to 0 and a ratio of 4 or more to 1.
    const auto imbalance = [](double ratio) { return std::clamp((ratio - 1) / 3, 0.0, 1.0); };
    // Above 1 for the larger player, below 1 for the smaller. With areas 1 and 2 the larger has a
    // lead of 2 and grows at 2 - 1/3, about 1.67 times the level's rate; the smaller has 1/2 and
    // gets 2 + 2/3, about 2.67 times. Equal players both get 2.
    const double lead = (eaterArea / smallest) / (largest / eaterArea);
    if (lead > 1)
        return levelRate * (count - (count - 1) * imbalance(lead));
    return levelRate * (count + count * imbalance(1 / lead));
}

void Players::makeSureTwoPlayersBigAsSingle()
{
    if (size() <= 1)
        return;

    ElementEntity* largest = nullptr;
    for (const Creature& creature : creatures) {
        if (!creature->isDead() &&
            creature->getActualArea() > (largest ? largest->getActualArea() : 0))
            largest = creature.get();
    }
    // Only the largest living player is raised, and nobody shrinks: with a single player's area of
    // 9, areas of 5 and 6 become 5 and 9.
    if (largest && largest->getActualArea() < singlePlayerArea)
        largest->setActualArea(singlePlayerArea);
}

void Players::updateHelperArrows()
{
    for (HelperArrow& arrow : helperArrows)
        arrow.update();
}

WorldBox getGooIntersectionExtents(const ElementEntity& creature)
{
    return WorldBox::around(creature.getBodyPos(), creature.getRadius() / 2);
}

WorldBox getGooIntersectionExtents(std::span<const Players::Creature> creatures)
{
    if (creatures.empty())
        return {};

    // Starts from the first creature and not from an empty box, which would stretch the result to
    // (0, 0).
    WorldBox all = getGooIntersectionExtents(*creatures.front());
    for (const Players::Creature& creature : creatures.subspan(1))
        all = all.joinedWith(getGooIntersectionExtents(*creature));
    return all;
}

Vector2d getAverageElementPos(std::span<const Players::Creature> creatures)
{
    // The centre of the joined box, not the mean of the positions. Creatures at x = 0 with radius
    // 100 and at x = 300 with radius 20 span -50 to 310, so the centre is 130 and not 150.
    return getGooIntersectionExtents(creatures).getCentre();
}
