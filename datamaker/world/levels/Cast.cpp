/*
 * Builds a level's players, areas, paths and creatures in a shared draft, one source line at a
 * time; a refused line makes its method return false. The start comes first, because it gives the
 * larder its goal and the partner a default place. Areas and paths are kept by name in two maps,
 * where later creature lines look them up. A creature line has its names, room and count settled
 * first; then each creature is sized, placed, set in motion and entered in the larder. Specials
 * are only noted on the way and are tested against the walls in one go by checkSpecials.
 */
#include "datamaker/world/levels/Cast.h"

#include "datamaker/world/levels/Plane.h"
#include "datamaker/world/levels/Reach.h"
#include "entities/ElementEntity.h"
#include "entities/control/ControllerRecords.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "world/elements/ElementDefinedArea.h"
#include "world/elements/ElementGooStart.h"
#include "world/elements/ElementPath.h"

namespace datamaker {

using BGUI::Vector2d;
using Motion = Order::Motion;
using Place = Order::Place;

namespace {

// Appends the parts of the box that are free of walls, as smaller boxes. A creature that headed for a
// point inside a wall would push against that wall for a minute.
void addOpenParts(const WorldBox& box, const Draft& draft, std::vector<WorldBox>& parts)
{
    constexpr double step = 80;

    // Rounding up keeps each cell at most 80 wide and high: a box 200 wide gets 3 columns of about
    // 67. A box without width or height gets no cells and so adds nothing.
    const int columns = int(std::ceil((box.right - box.left) / step));
    const int rows = int(std::ceil((box.bottom - box.top) / step));
    const auto x = [&](int i) { return std::lerp(box.left, box.right, double(i) / columns); };
    const auto y = [&](int i) { return std::lerp(box.top, box.bottom, double(i) / rows); };
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const WorldBox part = {x(column), y(row), x(column + 1), y(row + 1)};
            if (std::ranges::any_of(cornersOf(part), [&](auto& p) { return draft.isSolid(p); }))
                continue;
            // Joins neighbouring free cells of a row into one long box. The exact comparison of
            // doubles works because both edges come from the same call, x(column + 1) here and
            // x(column) for the next cell.
            if (!parts.empty() && parts.back().right == part.left && parts.back().top == part.top)
                parts.back().right = part.right;
            else
                parts.push_back(part);
        }
}

// For these motions the order's motionName is looked up among the routes; for roam it is looked up
// among the areas.
bool followsPath(Motion motion)
{
    return motion == Motion::follow || motion == Motion::beside || motion == Motion::ride;
}

}

bool Cast::readStart(Words& words, Start& read)
{
    const std::string_view creature = words.next();
    // Tries the type indices from 0 upwards until a name matches. The index moves on inside the
    // test, and the name "none" is what ends a search without a match.
    for (read.creature = 0; ElementGooStart::convertEntityType(read.creature) != creature;)
        if (ElementGooStart::convertEntityType(read.creature++) == "none")
            return false;
    return readPoint(words, read.pos) &&
           (!draft.stopsPlayers(read.pos) || draft.fail("the start lies inside a wall: move it"));
}

// start CREATURE X Y [AREA]
bool Cast::setStart(Words& words)
{
    constexpr Vector2d toPartner(150, 0);

    if (!readStart(words, start.emplace()))
        return false;
    // The result is ignored because the area may be left out; startArea has a default for that
    // case.
    words.readNumber(startArea);
    // Must happen before any creature line, since counts given as a share are worked out from this
    // goal.
    larder.setGoal(startArea, plan.targetArea, draft.level.growthRate);

    ElementGooStart usual;
    usual.setEntityTypeIndex(start->creature);
    // Gives the second player a place 150 to the right of the first, or 150 to the left if a wall
    // stops players there. A partner line can replace this later.
    partner = {usual.getDefaultPartnerEntity(), start->pos + toPartner};
    if (draft.stopsPlayers(partner.pos))
        partner.pos = start->pos - toPartner;
    // An area of zero or less makes the line wrong.
    return startArea > 0;
}

// partner CREATURE X Y
bool Cast::setPartner(Words& words)
{
    // Needs the start first, because setStart writes a default partner and would overwrite this
    // one.
    return start && readStart(words, partner);
}

bool Cast::addStarts(int layer)
{
    if (!start)
        return false;

    // The address tells the two apart: the first player's start serves single player and player 1,
    // the partner's only player 2. Both begin with the same area.
    for (const Start* player : {&partner, &*start}) {
        const bool isFirst = player != &partner;
        const auto element = std::make_shared<ElementGooStart>();
        element->setPos(player->pos);
        element->setArea(startArea);
        element->setEntityTypeIndex(player->creature);
        element->setSinglePlayer(isFirst);
        element->setMultiPlayer1(isFirst);
        element->setMultiPlayer2(!isFirst);
        draft.add(element, layer);
    }

    // A dolphin has the colour of the waves, and would be lost behind them.
    if (ElementGooStart::convertEntityType(start->creature) == "dolphin")
        draft.level.setDrawFrontWaterAfterLayer(layer - 1);
    return true;
}

// area NAME LEFT TOP RIGHT BOTTOM...
bool Cast::addArea(Words& words)
{
    const std::string name(words.next());
    Boxes boxes;
    // The body runs before the test, so at least one box is required; further boxes belong to the
    // same area.
    do {
        if (!readBox(words, boxes.emplace_back()))
            return false;
    } while (!words.atEnd());
    return defineArea(name, boxes);
}

// Serves both area lines and boxes written directly in a creature's order. What is stored under
// the name is the open parts, not the boxes as written.
bool Cast::defineArea(const std::string& name, const Boxes& boxes)
{
    Boxes open;
    for (const WorldBox& box : boxes)
        addOpenParts(box, draft, open);
    if (open.empty())
        return draft.fail("the area lies inside walls: move it");
    // emplace leaves an existing entry untouched, so a duplicate name fails here before a second
    // element of that name gets into the draft.
    if (!areas.emplace(name, open).second)
        return draft.fail(nameTaken);
    addDefinedArea(name, open);
    return true;
}

// Makes one element with an outline for each box. Emitters' hiding places are added through this
// too.
void Cast::addDefinedArea(const std::string& name, const Boxes& boxes)
{
    std::vector<BGUI::Outline> outlines;
    std::ranges::transform(boxes, std::back_inserter(outlines), cornersOf);
    const auto area = std::make_shared<ElementDefinedArea>();
    area->setName(name);
    setShapes(*area, outlines);
    draft.add(area, draft.frontLayer());
}

// path NAME X Y X Y... [straight] [loop]
bool Cast::addPath(Words& words)
{
    const std::string name(words.next());
    BGUI::Outline points;
    if (!readPoints(words, points))
        return false;
    const bool straight = words.take("straight");
    const bool loop = words.take("loop");

    // The loop flag is kept beside the path because setMotion needs it later for the creatures
    // that follow the route.
    const Route route = {pathThrough(points, straight, loop), loop};
    if (!routes.emplace(name, route).second)
        return draft.fail(nameTaken);
    const auto element = draft.make<ElementPath>(points[0]);
    element->setName(name);
    element->getPath() = route.path;
    return true;
}

// Fills in the names of areas and paths that the order leaves out, and checks that all of them exist.
bool Cast::resolveNames(Order& order)
{
    const auto check = [&](const auto& known, const std::string& name, const std::string& kind) {
        if (name.empty())
            return draft.fail("leaves out the " + kind + ": name one that is written above");
        return known.contains(name) || draft.fail("there is no " + kind + " \"" + name +
                                                  "\": mend the name or write it above");
    };

    if (order.place == Place::region && order.placeName.empty()) {
        // Numbered by the count of areas so far, so with 3 areas it is "area 3". The map only
        // grows, so two such names cannot clash.
        order.placeName = "area " + std::to_string(areas.size()); // no source can have this name
        if (!defineArea(order.placeName, {{order.x.from, order.y.from, order.x.to, order.y.to}}))
            return false;
    }
    // Must follow the naming of the box above, so that a creature placed in an unnamed box also
    // roams in that box.
    if (order.motionName.empty())
        order.motionName = order.placeName;

    // Each name is checked only if the order uses it in that role. A creature that is placed on a
    // path and roams without naming an area therefore fails, unless an area shares the path's
    // name.
    return (order.place != Place::region || check(areas, order.placeName, "area")) &&
           (order.place != Place::path || check(routes, order.placeName, "path")) &&
           (order.motion != Motion::roam || check(areas, order.motionName, "area")) &&
           (!followsPath(order.motion) || check(routes, order.motionName, "path"));
}

// Creatures that roam steer straight for their next place. One with a wall on its way would push against
// that for a minute. Returns a place where a wall stands between two parts of the area.
std::optional<Vector2d> Cast::findWallAcross(const std::string& areaName) const
{
    constexpr double step = 40;

    const Boxes& parts = areas.at(areaName);
    const WorldBox bounds = boundsOfArea(areaName);
    // Walks one line of samples and remembers the last solid one after a part of the area was met.
    // Only when a part follows again does that wall count: part, wall, part returns the wall,
    // while walls before the first part or after the last are ignored.
    const auto findAlong = [&](Vector2d at, const Vector2d& by) {
        std::optional<Vector2d> wall;
        bool hasBegun = false;
        for (; at.x < bounds.right && at.y < bounds.bottom; at += by) {
            if (draft.isSolid(at)) {
                if (hasBegun)
                    wall = at;
            } else if (std::ranges::any_of(parts, [&](auto& part) { return part.holds(at); })) {
                if (wall)
                    return wall;
                hasBegun = true;
            }
        }
        // The type is spelled out because all returns of a lambda must deduce the same type.
        return std::optional<Vector2d>();
    };

    // Scans rows, then columns, 40 apart, so that walls are found whether they part the area
    // sideways or in height.
    for (double y = bounds.top + step / 2; y < bounds.bottom; y += step)
        if (const auto wall = findAlong({bounds.left + 1, y}, {step, 0}))
            return wall;
    for (double x = bounds.left + step / 2; x < bounds.right; x += step)
        if (const auto wall = findAlong({x, bounds.top + 1}, {0, step}))
            return wall;
    return {};
}

// A creature that roams looks for another place as soon as it is closer to the last one than its own
// size. In an area little larger than itself it would turn round several times a second, for ever.
// What floats never comes that close to a place far below it, and would go to and fro above it.
bool Cast::hasRoomToRoam(const Order& order, const ElementEntity& definition)
{
    constexpr double leastWidths = 4;

    // The largest creature sets the width: if it is 50 wide, the area must be at least 200 wide.
    const double needed =
        leastWidths * definition.areaToWidth(std::max(order.size.from, order.size.to));
    // Looks the name up with at(), which throws for an unknown one, so resolveNames must have
    // succeeded before.
    const WorldBox box = boundsOfArea(order.motionName);
    // The surface is at y = 0 and y grows downwards, so the larger of -top and bottom is how far
    // the area reaches from it. The smallest creature has to come closest to its goal, so its
    // width is the limit.
    const double smallest = definition.areaToWidth(std::min(order.size.from, order.size.to));
    if (order.place == Place::afloat && std::max(-box.top, box.bottom) > smallest)
        return draft.fail("floats, but roams an area that reaches far from the surface: let the "
                          "area end " +
                          std::to_string(int(smallest)) + " above and below the surface");
    if (const auto wall =
            definition.getNoWallReaction() ? std::nullopt : findWallAcross(order.motionName))
        return draft.fail("roams an area that a wall parts at " + std::to_string(int(wall->x)) +
                          " " + std::to_string(int(wall->y)) +
                          ": keep the area on one side of the wall, or above it");
    return box.right - box.left >= needed ||
           draft.fail("roams an area that is too small for it: make the area at least " +
                      std::to_string(int(std::ceil(needed))) + " wide, or let it lie still");
}

bool Cast::addCreatures(Order order)
{
    constexpr double mostInLine = 500;

    const auto definition = ElementEntityDefs::instance().getDef(order.definition);
    if (!definition)
        return draft.fail("there is no definition \"" + order.definition +
                          "\" in src/catalogue/: mend the name or add it there");
    if (definition->isPlayer())
        return draft.fail("would follow the player's finger, as all of the players' creatures do: "
                          "take another one");
    // The larder's goal, and the distance that emitters keep from the players, both depend on the
    // start.
    if (!start)
        return draft.fail("comes before the start: write that above");
    if (!resolveNames(order))
        return false;
    if (order.motion == Motion::roam && !hasRoomToRoam(order, *definition))
        return false;

    if (order.countIsShare) {
        // Turns a share of the needed food into a number of creatures. If neededOf gives 3000 and
        // one creature is worth 100, a share of 0.5 becomes 15.
        const double area = order.size.at(0.5);
        order.count *= larder.neededOf(area) / (area * definition->getEaterGrowthMultiplier());
    }
    // Rounds up before the limits are tested, so 0.2 still gives one creature, while zero and
    // negative counts are refused.
    order.count = std::ceil(order.count);
    if (order.count < 1 || order.count > mostInLine)
        return draft.fail("comes to no creature or to too many: write another number");

    for (int i = 0; i < order.count; ++i)
        if (!addCreature(order, *definition, i))
            return false;
    return true;
}

bool Cast::addCreature(const Order& order, const ElementEntity& definition, int index)
{
    const double part = order.count > 1 ? index / (order.count - 1) : 0;
    // Sizes grow by a constant factor instead of a constant step: three creatures from 100 to 400
    // get 100, 200 and 400. A single creature gets the first size.
    double area = order.size.from * std::pow(order.size.to / order.size.from, part);
    // Emitters skip this scatter, because setEmitter puts it into their size multiples, which
    // count from the exact first size.
    if (order.isRung && !order.emits)
        area *= 1 + draft.between(-rungScatter, rungScatter);

    const ElementEntity::Pointer creature = definition.cloneEntity();
    creature->setWidth(creature->areaToWidth(area));
    creature->setAreaFromWidth();
    // Comes before setEmitter, which reads the height of a floating creature from its position.
    if (!place(order, *creature, part))
        return false;

    const bool staysBehind =
        order.place == Place::ground || order.place == Place::stacked || creature->getStaticBody();
    // A carry in the order itself wins. Otherwise creatures on the ground, stacked or static ones
    // get 0, and the rest get the level's carry.
    creature->setTransferLevels(int(order.carry.value_or(staysBehind ? 0 : carry)));
    creature->setSpecial(order.special);
    creature->setColour(creature->getColour() * order.tint);
    // Numbers start at 1 and appear only if there are several. The name must be set before
    // setEmitter, which also names the emitter's area after it.
    if (!order.name.empty())
        creature->setScriptableName(order.name +
                                    (order.count > 1 ? std::to_string(index + 1) : ""));
    setMotion(order, *creature);
    // Nobody can tell how far those get that keep a direction or are thrown.
    if (order.special && order.motion != Motion::head && order.thrown == Vector2d())
        specials.push_back({draft.getLinePlace(), hauntsOf(order, *creature)});

    const double worth = area * creature->getEaterGrowthMultiplier();
    if (order.emits) {
        if (!setEmitter(order, *creature))
            return false;
        // An emitter counts by its worth per second: a worth of 600 every 5 seconds enters as 120.
        larder.addEmitter(area, worth / order.period.at(0.5));
        if (firstEmitter.empty())
            firstEmitter = draft.getLinePlace();
        // One emitter that feeds the smallest player is enough for the whole sub-level;
        // checkEmitters reads this at the end.
        feedsAnySize |= feedsSmallestPlayer(*creature);
    } else {
        placed.push_back(creature);
        larder.add(area, worth);
    }
    draft.add(creature, draft.frontLayer());
    return true;
}

// Orders give speeds in pixels, but the game measures them in the creature's own widths.
void Cast::setMotion(const Order& order, ElementEntity& creature)
{
    constexpr double usualAccel = 4; // how many times its speed a creature gains in a second
    constexpr double leastAgainstRepulsor = 600; // twice what a neighbour's repulsor pushes with

    // The width must be final by now, as everything below is divided by it: 300 pixels a second is
    // 6 for a creature 50 wide.
    const double width = creature.getWidth();
    creature.setInitialVelX(order.thrown.x / width);
    creature.setInitialVelY(order.thrown.y / width);
    creature.setInitialAngularVel(order.spin);

    const double speed = order.speed.at(draft.between(0, 1));

    // Two slow ships that met would otherwise push each other backwards for a long time.
    const double accel = order.accel.value_or(
        std::max(usualAccel * speed, creature.getEntityRepulsor() ? leastAgainstRepulsor : 0));
    // Fills in the fields that all three kinds of record share. A motion that matches none of the
    // branches below gets no record.
    const auto prepared = [&]<class Record>(Record record) {
        record.priority = order.priority;
        record.maxSpeed = speed / width;
        record.accel = accel / width;
        return std::make_shared<Record>(record);
    };

    if (order.motion == Motion::roam) {
        ContVarRandomArea record;
        record.definedAreaName = order.motionName;
        creature.setContVarRandomArea(prepared(record));
    } else if (order.motion == Motion::head) {
        ContVarMoveDirection record;
        record.direction = order.heading;
        record.directionVariation = order.wander;
        // Varies the period by 30 percent either way, so 10 becomes 7 to 13.
        record.changeDirectionMinPeriod = order.wanderPeriod * 0.7;
        record.changeDirectionMaxPeriod = order.wanderPeriod * 1.3;
        creature.setContVarMoveDirection(prepared(record));
    } else if (followsPath(order.motion)) {
        // The aim is also counted in widths and is at least 1: with a width of 50, a speed of 300
        // aims 3 ahead, and a speed of 60 would give 0.6 and is raised to 1.
        ContVarPathFollow record;
        record.pathName = order.motionName;
        record.loop = routes.at(order.motionName).loop;
        record.type = order.motion == Motion::ride     ? ContVarPathFollow::moveAlong
                      : order.motion == Motion::follow ? ContVarPathFollow::steerAhead
                                                       : ContVarPathFollow::steerAlongside;
        // Aims half a second ahead, because a nearer aim would make the creature weave.
        record.aimAhead = std::max(1.0, speed / 2 / width);
        creature.setContVarPathFollow(prepared(record));
    }
}

void Cast::checkSpecials()
{
    if (specials.empty() || !start)
        return;

    // Worked out once for all specials, from the walls in the draft at this moment, so it belongs
    // after the lines that build walls. One haunt within reach is enough; a special without haunts
    // is reported.
    const Reach reach(draft, start->pos);
    for (const auto& [line, haunts] : specials)
        if (std::ranges::none_of(haunts, [&](const WorldBox& box) { return reach.touches(box); }))
            draft.failAt(line, "places a special that walls keep from the players: move it, or "
                               "leave a way to it from the start");
}

// Spans the open parts only, so it can be smaller than the boxes in the source, and it includes
// any walls between the parts.
WorldBox Cast::boundsOfArea(const std::string& name) const
{
    std::vector<BGUI::Outline> outlines;
    std::ranges::transform(areas.at(name), std::back_inserter(outlines), cornersOf);
    return boundsOf(outlines);
}

}
