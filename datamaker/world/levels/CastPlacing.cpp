/*
 * Gives a creature its position, facing and angle, and reports a problem where no good place
 * exists. Cast::place first picks a spot from the order, then lets face turn the creature, and
 * only afterwards lowers or scatters it, because those steps measure the outline from bodyOf,
 * which depends on flip and angle. A last check refuses places inside walls and, for swimmers,
 * outside the water. The steps work on the creature itself, so each relies on the position that
 * the step before has left.
 */
#include "datamaker/world/levels/Cast.h"

#include "datamaker/world/levels/Plane.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "world/elements/ElementGooStart.h"
#include "world/physics/ShapeDefs.h"

namespace datamaker {

using BGUI::Outline;
using BGUI::Vector2d;
using Motion = Order::Motion;
using Place = Order::Place;

namespace {

// Returns the creature's collision shapes at its place in the level.
std::vector<Outline> bodyOf(const ElementEntity& creature)
{
    // The corners come in widths around the creature's own origin, so they are mirrored, scaled,
    // turned and moved, in that order. The outline is a copy and goes stale as soon as the
    // creature is moved or turned.
    std::vector<Outline> body;
    for (const auto& shape : creature.getCollisionShapes().getShapes())
        for (Vector2d& corner : body.emplace_back(shape->getCorners())) {
            // Mirroring has to come before turning. A creature that faces left is flipped and
            // turned by 180 degrees: its corner (1, 0.5) becomes (1, -0.5) and then (-1, 0.5), so
            // that it looks the other way without lying on its back.
            corner.y *= creature.getFlipY() ? -1 : 1;
            corner = creature.getPos() + turned(corner * creature.getWidth(), creature.getAngle());
        }
    return body;
}

// A swimmer is a creature that steers, falls in the air and is weightless in the water.
bool isSwimmer(const ElementEntity& creature)
{
    // A single point is demanded, because with several points one could still lift or sink the
    // creature under water.
    const std::vector<GravBuoyPoint>& points = creature.getGravBuoyPoints();
    return creature.getDirectedTravel() && !creature.getStaticBody() && !creature.getNoGravity() &&
           points.size() == 1 && points[0].gravity > 0 && points[0].buoyancy == 0;
}

// Returns the y at which the water begins to carry the creature, or 0 if it never does.
double floatingHeight(const ElementEntity& creature)
{
    // The centre of mass is the mean of the shapes' middle heights, weighted by area. Without any
    // area it stays at 0.
    double mass = 0, moment = 0;
    for (const auto& shape : creature.getCollisionShapes().getShapes()) {
        mass += shape->getArea();
        moment += shape->getArea() * (shape->getExtentY1() + shape->getExtentY2()) / 2;
    }
    const double centreOfMass = mass > 0 ? moment / mass : 0; // in widths, like the points

    const double width = creature.getWidth();
    // The creature is let down from two widths above the surface, one unit at a time, until the
    // pull turns upwards. With a width of 100, the centre of mass at 0 and one point at 0 with
    // gravity 1 and buoyancy 2, the pull is 1 up to y 0 and -2 at y 1, so the result is 1.
    for (double y = -2 * width; y < 2 * width; ++y) {
        double pull = 0;
        for (const GravBuoyPoint& point : creature.getGravBuoyPoints()) {
            const bool isWet = y + (centreOfMass + point.localPoint.y) * width > 0;
            pull += isWet ? -point.buoyancy : point.gravity;
        }
        // A pull of exactly 0 does not count, so a swimmer, which is weightless in the water, gets
        // 0.
        if (pull < 0)
            return y;
    }
    return 0;
}

// Returns a position on the route for each part of the stretch, evenly over all of it where a creature
// can begin. The game finds a creature's place on its path by comparing a few points of the path. On a
// narrow lane, that could be a place on the other side, where all would come towards the creature.
double placeOnRoute(const BGUI::Path& path, bool loop, const Range& stretch, double part)
{
    // The stretch is sampled at 201 places, and only those are kept that the path's own search
    // finds again.
    constexpr int steps = 200;
    constexpr double closeEnough = 50;

    std::vector<double> places;
    for (int i = 0; i <= steps; ++i) {
        const double place = std::clamp(stretch.at(double(i) / steps), 0.0, 1.0);
        const double found = path.findClosestPosOnPath(path.getPos(place), loop, 0);
        // On a loop the ends are neighbours: 0.99 found for 0.01 is an error of -0.02, not 0.98.
        const double error = loop ? std::remainder(found - place, 1) : found - place;
        if (std::abs(error) * path.getLength() < closeEnough)
            places.push_back(place);
    }
    // With fewer than 50 usable places the creatures would crowd together, so the search is
    // ignored and the plain position is taken. This also keeps the list from being empty below.
    if (places.size() < steps / 4)
        return std::clamp(stretch.at(part), 0.0, 1.0);

    // The part is spread over the kept places rather than over the stretch: with 101 places, part
    // 0.5 gives index 50. It must lie between 0 and 1, or the index leaves the list.
    const double index = part * double(places.size() - 1);
    const double before = places[std::size_t(index)], after = places[std::size_t(std::ceil(index))];
    // Neighbours in the list are normally one step apart, which is 0.005 for a stretch from 0 to
    // 1. Anything above 1.5 steps means that places between them were rejected, and a value in
    // between would fall among those.
    const bool isGap = after - before > 1.5 * (stretch.to - stretch.from) / steps;
    return isGap ? before : std::lerp(before, after, index - std::floor(index));
}

}

bool Cast::place(const Order& order, ElementEntity& creature, double part)
{
    // The route's name must be known by now, because at() throws for an unknown one.
    if (order.place == Place::path) {
        const Route& route = routes.at(order.placeName);
        if (route.loop && order.stretch.to - order.stretch.from == 1)
            part *= (order.count - 1) / order.count; // otherwise the last would meet the first
        creature.setPos(
            route.path.getPos(placeOnRoute(route.path, route.loop, order.stretch, part)));
    } else if (order.place == Place::region) {
        // The middle is provisional for creatures that scatter moves later. An order that emits
        // keeps it.
        const WorldBox box = boundsOfArea(order.placeName);
        creature.setPos({(box.left + box.right) / 2, (box.top + box.bottom) / 2});
    } else {
        creature.setPos({order.x.at(part), order.y.at(part)});
    }
    // Facing needs the position, since it looks for the nearest point of a route, and everything
    // below needs the facing.
    face(order, creature);

    const bool stands = order.place == Place::ground || order.place == Place::stacked;
    if (order.place == Place::afloat)
        creature.setPos({creature.getPos().x, floatingHeight(creature)});
    if (stands && !lower(order, creature))
        return draft.fail("finds nothing to stand on at x " +
                          std::to_string(int(creature.getPos().x)));
    if (order.place == Place::region && !order.emits && !scatter(order, creature))
        return draft.fail("finds no free place for a creature: widen the area, and keep it in the "
                          "water and, for biters, away from the start");
    // The sinking is added last, so that it counts from the height at which the creature stands or
    // floats.
    creature.setPos(creature.getPos() + Vector2d(0, order.sink));

    const Vector2d pos = creature.getPos();
    const std::string where = std::to_string(int(pos.x)) + " " + std::to_string(int(pos.y));
    // An area's parts are free of walls, but its middle, where an emitter is at first, may not be.
    if (order.sink == 0 && !creature.getNoWallReaction() && !stands &&
        order.place != Place::region && draft.isSolid(pos))
        return draft.fail("puts a creature inside a wall at " + where + ": move it");

    // Only swimmers and floating creatures have to be in the water, and not if they are meant to
    // be dry, stand on something or are thrown into the air.
    const bool floats = order.place == Place::afloat;
    if (!(floats || isSwimmer(creature)) || order.dry || stands || order.thrown != Vector2d())
        return true;
    // The upper limit is waived for what floats, because floatingHeight can return a y above the
    // surface.
    const auto [left, top, right, bottom] = draft.getWaters();
    return (pos.x >= left && pos.x <= right && (pos.y >= top || floats) && pos.y <= bottom) ||
           draft.fail("puts a swimmer outside the water at " + where +
                      ": keep it below the surface and within " +
                      std::to_string(int(Draft::wallThickness)) + " of the edges, or say \"dry\"");
}

// Returns the boxes where the creature may be found: its area if it roams there or is emitted,
// otherwise its own outline and points along its route. The creature must have been placed before.
Cast::Boxes Cast::hauntsOf(const Order& order, const ElementEntity& creature) const
{
    const auto area = areas.find(order.motionName);
    if (area != areas.end() && (order.motion == Motion::roam || order.emits))
        return area->second;

    Boxes haunts = {boundsOf(bodyOf(creature))};
    if (const auto route = routes.find(order.motionName); route != routes.end())
        for (double way = 0; way <= 1; way += 0.01)
            haunts.push_back(WorldBox::around(route->second.path.getPos(way), 0));
    return haunts;
}

void Cast::face(const Order& order, ElementEntity& creature)
{
    // The heading stays empty if nothing gives a direction. An explicit heading comes before a
    // throw, and a throw before a route.
    std::optional<double> heading;
    const std::string& pathName = order.motionName;
    if (order.motion == Motion::head) {
        heading = order.heading;
    } else if (order.thrown != Vector2d()) {
        heading = order.thrown.getTheta();
    } else if (order.motion != Motion::roam && routes.contains(pathName)) {
        const Route& route = routes.at(pathName);
        double nearest = 0;
        route.path.findClosestPosOnPathWithoutLastPos(creature.getPos(), route.loop, nearest);
        heading = route.path.getDirectionAtPos(nearest);
    }

    // An explicit side wins over the heading. A heading of 170 lies more than 90 degrees from the
    // right and so faces left, while 300 becomes -60 and faces right. Without a heading, chance
    // decides in a region, and elsewhere the creature faces right.
    const bool isLeft = order.facesLeft.value_or(
        heading ? std::abs(std::remainder(*heading, 360)) > 90
                : order.place == Place::region && draft.between(0, 1) < 0.5);
    creature.setFlipY(isLeft);
    // Only a rider is tilted along its heading. The others stay level, at 0 or 180 degrees, before
    // the order's own turn is added.
    creature.setAngle((order.motion == Motion::ride && heading ? *heading : isLeft * 180) +
                      order.turn);
}

// Tries several random places and takes the one that is farthest from the other creatures.
bool Cast::scatter(const Order& order, ElementEntity& creature)
{
    // The search ends after four usable places, or after 400 tries in a crowded area.
    constexpr int mostTries = 400;
    constexpr int choices = 4;
    constexpr double safeDistance = 800; // from the start to a creature that hurts the player

    const Boxes& boxes = areas.at(order.placeName);
    std::vector<double> sizes;
    for (const WorldBox& box : boxes)
        sizes.push_back((box.right - box.left) * (box.bottom - box.top));
    // Boxes are drawn by their size, so that a small one is not crowded: boxes of 100 by 100 and
    // 300 by 100 are chosen in the ratio 1 to 3.
    std::discrete_distribution<std::size_t> anyBox(sizes.begin(), sizes.end());

    const double keepAway = hurtsPlayer(creature) ? safeDistance : creature.getRadius() + 40;
    // A swimmer's middle stays at least half its height below the surface at y 0. For the others
    // no height is too high.
    const double highest = isSwimmer(creature) && !order.dry ? creature.getHeight() / 2 : -HUGE_VAL;
    Vector2d best;
    double bestRoom = -HUGE_VAL;
    int found = 0;
    for (int i = 0; i < mostTries && found < choices; ++i) {
        const WorldBox& box = boxes[anyBox(draft.random)];
        const Vector2d pos{draft.between(box.left, box.right), draft.between(box.top, box.bottom)};
        // The creature is moved before the tests, because isInWall measures it where it is.
        creature.setPos(pos);
        if (pos.y < highest || (pos - start->pos).getR() < keepAway ||
            (pos - partner.pos).getR() < keepAway || isInWall(creature))
            continue;

        // The room is the distance to the nearest rim of a placed creature. If none is placed yet
        // it is infinite, and the first usable place wins.
        double room = HUGE_VAL;
        for (const auto& other : placed)
            room = std::min(room, (pos - other->getPos()).getR() - other->getRadius());
        if (room > bestRoom) {
            best = pos;
            bestRoom = room;
        }
        ++found;
    }
    creature.setPos(best);
    return found > 0;
}

// Lowers the creature until it stands on a wall or, if it is to be stacked, on another creature.
bool Cast::lower(const Order& order, ElementEntity& creature)
{
    constexpr int probes = 16;
    constexpr double gap = 1; // positions are stored as whole numbers

    // This is a copy, so other creatures can join the bearers without becoming walls. Fences are
    // not among them and carry nothing.
    std::vector<Outline> bearers = draft.getSolids();
    if (order.place == Place::stacked)
        for (const auto& other : placed)
            std::ranges::move(bodyOf(*other), std::back_inserter(bearers));

    // Surfaces above this y are passed over, so that a creature can be put on a floor under a
    // roof.
    const double from = order.below.value_or(draft.level.edges.top);
    // At y 0 the outline's heights are offsets from the position. If the underside is at 30 and a
    // wall's top at 500, the creature belongs at 500 - 30 - 1 = 469.
    creature.setPos({creature.getPos().x, 0});
    // As y grows downwards, the smallest candidate is the first contact on the way down. A larger
    // one would push some part of the body into a bearer.
    double lowest = HUGE_VAL;
    for (const Outline& piece : bodyOf(creature)) {
        const WorldBox box = boundsOf({piece});
        for (int i = 0; i <= probes; ++i) {
            // The probes stay 0.1 inside the piece, away from its outermost corners, where a
            // column may have no extent.
            const double x = std::lerp(box.left + 0.1, box.right - 0.1, double(i) / probes);
            for (const Span& own : spansAt(piece, x))
                for (const Outline& bearer : bearers)
                    for (const Span& span : spansAt(bearer, x))
                        if (span.top >= from)
                            lowest = std::min(lowest, span.top - own.bottom - gap);
        }
    }
    if (lowest == HUGE_VAL)
        return false;
    creature.setPos({creature.getPos().x, lowest});
    return true;
}

bool Cast::isInWall(const ElementEntity& creature) const
{
    // The position and the corners of the outline are tested, not the edges between them.
    const auto isSolid = [this](const Vector2d& point) { return draft.isSolid(point); };
    return isSolid(creature.getPos()) ||
           std::ranges::any_of(bodyOf(creature), [&](const Outline& piece) {
               return std::ranges::any_of(piece, isSolid);
           });
}

bool Cast::hurtsPlayer(const ElementEntity& creature) const
{
    // Without a definition for the player there is nobody to compare with, and the creature counts
    // as harmless.
    const ElementEntity::Pointer player = playerAtStart();
    return player && creature.wouldHurt(*player);
}

ElementEntity::Pointer Cast::playerAtStart() const
{
    // Makes a new player for each call, as large as at the start, because whether a creature hurts
    // it may depend on its size. It is not added to the level.
    const auto definition =
        ElementEntityDefs::instance().getDef(ElementGooStart::convertEntityType(start->creature));
    const ElementEntity::Pointer player = definition ? definition->cloneEntity() : nullptr;
    if (player)
        player->setActualArea(startArea);
    return player;
}

}
