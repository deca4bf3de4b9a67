#include "datamaker/world/levels/Cast.h"

#include "datamaker/world/levels/Chart.h"
#include "datamaker/world/levels/Plane.h"
#include "entities/ElementEntity.h"
#include "entities/EntityEmitter.h"

#include <ranges>

namespace datamaker {

using BGUI::Vector2d;
using Motion = Order::Motion;
using Place = Order::Place;

namespace {

// Whether the creatures find to their area or path by themselves. What is carried or thrown along a path,
// and what keeps a direction, must begin at its place.
bool findsHome(const Order& order)
{
    const bool isThrownAlong = order.place == Place::path && order.thrown != Vector2d();
    return !isThrownAlong && (order.motion == Motion::roam || order.motion == Motion::follow ||
                              order.motion == Motion::beside);
}

double distanceTo(const WorldBox& box, const Vector2d& point)
{
    return (Vector2d(std::clamp(point.x, box.left, box.right),
                     std::clamp(point.y, box.top, box.bottom)) -
            point)
        .getR();
}

ElementEntity::Pointer largestCopyOf(const ElementEntity& emitting)
{
    const ElementEntity::Pointer largest = emitting.cloneEntity();
    largest->scaleFromCurrent(emitting.getEntityEmitter()->settings.getLargestSizeMult());
    largest->setAreaFromWidth();
    return largest;
}

}

// The creature must have the first size of the order, because the emitter's sizes are multiples of it.
bool Cast::setEmitter(const Order& order, ElementEntity& creature)
{
    const auto emitter = std::make_shared<EntityEmitter>();
    EntityEmitter::Settings& settings = emitter->settings;
    const double scatter = order.isRung ? rungScatter : 0;
    settings.minSizeMult = std::sqrt(1 - scatter);
    settings.maxSizeMult = std::sqrt((1 + scatter) * order.size.to / order.size.from);
    settings.emitMinPeriod = order.period.from;
    settings.emitMaxPeriod = order.period.to;
    settings.maxEntities = int(order.most);
    settings.initialAngularVelRange = 2 * order.tumble;
    creature.setEntityEmitter(emitter);

    const bool hasChoice = order.place == Place::region || order.place == Place::path ||
                           (order.place == Place::afloat && order.x.from != order.x.to);
    return !hasChoice || hideEmitter(order, creature);
}

// For the script that keeps emitters out of sight, this one has a name, and an area of the same name holds
// its places. It begins far from the players.
bool Cast::hideEmitter(const Order& order, ElementEntity& creature)
{
    const Boxes places =
        findsHome(order) ? findPlacesToComeFrom(order, creature) : placesOf(order, creature);
    if (places.empty())
        return draft.fail("finds no place from which its creatures could come: widen the area or "
                          "the water around the path");

    if (order.name.empty())
        creature.setScriptableName(draft.level.getFilename() + "_emitter" +
                                   std::to_string(++namedEmitters));
    if (!areas.emplace(creature.getScriptableName(), places).second)
        return draft.fail(nameTaken);
    addDefinedArea(creature.getScriptableName(), places);
    const auto distance = [&](const WorldBox& box) { return distanceTo(box, start->pos); };
    creature.setPos(std::ranges::max(places, {}, distance).getCentre());
    return true;
}

Cast::Boxes Cast::placesOf(const Order& order, const ElementEntity& creature) const
{
    if (order.place == Place::region)
        return areas.at(order.placeName);
    if (order.place == Place::afloat)
        return {{order.x.from, creature.getPos().y - 1, order.x.to, creature.getPos().y + 1}};

    constexpr int steps = 50;
    Boxes places;
    for (int i = 0; i <= steps; ++i)
        places.push_back(WorldBox::around(
            routes.at(order.placeName).path.getPos(order.stretch.at(double(i) / steps)), 1));
    return places;
}

// Returns the rows of places where the largest copy has room, and from which it gets to its area or path
// in a straight line. Some lie outside the edges, where no picture reaches.
Cast::Boxes Cast::findPlacesToComeFrom(const Order& order, const ElementEntity& emitting) const
{
    constexpr double apart = 80;
    constexpr double usuallyFarthest = 900; // outside any picture of the whole of a small area

    // A player can be bitten back to his first size anywhere.
    const double farthest = feedsSmallestPlayer(emitting) ? HUGE_VAL : usuallyFarthest;
    const Chart chart(draft);
    const ElementEntity::Pointer largest = largestCopyOf(emitting);
    const Vector2d half = Vector2d(largest->getWidth(), largest->getHeight()) / 2;
    const Vector2d beyond = largest->getGoThroughEdge() ? half + Vector2d(apart, apart) : -half;
    const bool floats = staysAtSurface(order);
    const auto [left, top, right, bottom] = draft.level.edges;
    const double first = floats ? emitting.getPos().y : top - beyond.y;
    const double last = floats ? first : bottom + beyond.y;

    Boxes rows;
    for (double y = first; y <= last; y += apart) {
        bool continues = false;
        for (double x = left - beyond.x; x <= right + beyond.x; x += apart) {
            const bool isFree = (floats || std::abs(y) > half.y) &&
                                chart.isOpen({x - half.x, y - half.y, x + half.x, y + half.y}) &&
                                findsWay(order, chart, {x, y}, farthest);
            if (isFree && continues)
                rows.back().right = x + 1;
            else if (isFree)
                rows.push_back({x - 1, y - 1, x + 1, y + 1});
            continues = isFree;
        }
    }
    return rows;
}

// Boats roam in areas on both sides of the surface.
bool Cast::staysAtSurface(const Order& order) const
{
    if (order.motion != Motion::roam)
        return order.place == Place::afloat;
    const WorldBox area = boundsOfArea(order.motionName);
    return area.top < 0 && area.bottom > 0;
}

// Returns whether a creature that begins there gets to its area or path without meeting a wall or the
// surface.
bool Cast::findsWay(const Order& order, const Chart& chart, const Vector2d& from,
                    double farthest) const
{
    if (order.motion == Motion::roam) {
        const Boxes& area = areas.at(order.motionName);
        const auto distance = [&](const WorldBox& part) { return distanceTo(part, from); };
        const auto isOpenTo = [&](const WorldBox& part) {
            const bool isOnSameSide = from.y < 0 ? part.top < 0 : part.bottom > 0;
            return isOnSameSide && chart.isOpen(from, part.getCentre());
        };
        const double nearest = std::ranges::min(area | std::views::transform(distance));
        return nearest == 0 || (nearest < farthest && std::ranges::all_of(area, isOpenTo));
    }

    // Whatever flies comes at the height of its lane, or it would meet those of the lanes above and below.
    constexpr double steepestInAir = 60;
    const auto& [path, loop] = routes.at(order.motionName);
    const double found = path.findClosestPosOnPath(from, loop, 0); // as the game does
    const Vector2d joined = path.getPos(found);
    if (from.y < 0 && std::abs(joined.y - from.y) > steepestInAir)
        return false;
    return (order.place != Place::path ||
            (found >= order.stretch.from && found <= order.stretch.to)) &&
           (joined - from).getR() < farthest && chart.isOpen(from, joined) &&
           (joined.y < 0) == (from.y < 0);
}

// Returns whether the player can eat every copy at the start, and soon gets another one.
bool Cast::feedsSmallestPlayer(const ElementEntity& emitting) const
{
    constexpr double longestWait = 30; // seconds

    const ElementEntity::Pointer player = playerAtStart();
    return player && player->wouldEat(*largestCopyOf(emitting)) &&
           emitting.getEntityEmitter()->settings.emitMaxPeriod <= longestWait;
}

// The game does not count a level as lost while an emitter could make food. A player who was bitten
// back to his first size would starve there for ever once all emitters are full of larger creatures.
void Cast::checkEmitters()
{
    if (!firstEmitter.empty() && !feedsAnySize)
        draft.failAt(firstEmitter,
                     "no emitter goes on feeding a player as small as at the start: add one that "
                     "makes only what he can eat, such as \"r1..r2 ... every 4..5 most 2\"");
}

}
