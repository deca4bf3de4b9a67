/*
 * Steers one creature by choosing a point for the hand, or none, at each call of steer(). decide()
 * ranks the sources: the script's goal, a detour when stuck, the route, and then the hunt. Every
 * 0.15 seconds or so lookAround() renews what they share, in a fixed order: it lists the other
 * creatures, marks their hazards, surveys the chart from the player's place, and only then weighs
 * the prey by the costs found. Hints and walls are read once, so a pilot serves a single
 * sub-level.
 */
#include "pilot/Pilot.h"

#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/physics/Units.h"

#include <box2d/box2d.h>

namespace pilot {

namespace {

constexpr double lookPeriod = 0.15;   // seconds
constexpr double reactionTime = 0.45; // from a meal to the next touch
constexpr double highestLeap = 520;

WorldBox widened(const WorldBox& box, double margin)
{
    return {box.left - margin, box.top - margin, box.right + margin, box.bottom + margin};
}

WorldBox boundsOf(const b2Fixture& shape)
{
    const BGUI::Vector2d low = units::toWorld(shape.GetAABB(0).lowerBound);
    const BGUI::Vector2d high = units::toWorld(shape.GetAABB(0).upperBound);
    return {low.x, low.y, high.x, high.y};
}

}

Pilot::Pilot(support::Play& game, int playerIndex)
    : game(game),
      playerIndex(playerIndex),
      level(*game.window().getLevel()),
      hints(level.getFilename()),
      chart(level, player()),
      random(playerIndex),
      restsUntil(now() + reactionTime),
      lastMoved(now()),
      hand(game, playerIndex)
{}

void Pilot::steer()
{
    // While a tip is shown or the player is dead, decide() is not called, so no look is taken and
    // the hand lets go.
    const bool canSteer = !game.window().isTipVisible() && !player().isDead();
    if (const Finger finger = canSteer ? decide() : Finger())
        hand.steerTo(*finger);
    else
        hand.rest();
}

Pilot::Finger Pilot::decide()
{
    if (prey && (prey->isDead() || prey->getBeingEaten())) {
        prey.reset();
        // After a meal at 10.0 seconds the next look, and with it the choice of new prey, waits
        // until 10.45.
        restsUntil = nextLook = now() + reactionTime;
    }
    if (now() >= nextLook)
        lookAround();

    const std::optional<Hints::Goal> goal = hints.steer(playerIndex);
    if (goal && goal->isForFinger)
        return goal->point;
    if (goal)
        return goTo(goal->point, {}, player().getRadius());
    // isStuck() also begins the detour, so both cases return the same point. It is not called
    // while a detour is under way.
    if (now() < detourUntil || isStuck())
        return detour;
    return routeIndex < hints.route.size() ? followRoute() : hunt();
}

void Pilot::lookAround()
{
    nextLook = now() + lookPeriod;

    ElementEngine::Elements elements;
    level.getElementEngine()->getAllEntities(elements);
    others.clear();
    chart.clearHazards();
    canBeSwallowed = false;
    for (const auto& element : elements) {
        const Creature other = elementEntityOf(element);
        if (!other || other->isPlayer() || other->isDead() || other->getBeingEaten())
            continue;
        others.push_back(other);
        markHazard(*other);
    }

    const Point pos = player().getPos();
    // The way may lead 520 pixels above the surface, or above the player if it is already in the
    // air: at y = -100 the limit is -620.
    chart.survey(pos, halfHeight(), std::min(pos.y, 0.0) - highestLeap);
    choosePrey();
}

void Pilot::markHazard(const ElementEntity& other)
{
    constexpr double costOfBite = 12, costNearBite = 2, costOfBump = 4;
    constexpr double secondsAhead = 0.35;

    // Where one bite ends the level, the pilot keeps a wider berth and does not pause within it.
    const bool swallows = game.window().getEffectDeadly() && other.deadlyToGoo();
    const double caution = swallows ? 70 : 0; // pixels

    if (!other.getB2Body() || hints.dare.contains(other.getName()))
        return;

    const bool hurts = other.wouldHurt(player()) || hints.fear.contains(other.getName());
    const bool blocks =
        !player().wouldEat(other) &&
        other.getReactionEffect(player(), ContactKind::body) != EntityReaction::none;
    // Where contact with the body does no more than slide, only the sensor shapes are marked as
    // biting. The comparison relies on the order of the EntityReaction values.
    const bool onlyBites =
        other.getReactionEffect(player(), ContactKind::body) <= EntityReaction::slide &&
        !hints.fear.contains(other.getName());

    for (const b2Fixture* shape = other.getB2Body()->GetFixtureList(); shape;
         shape = shape->GetNext()) {
        const WorldBox box = boundsOf(*shape);
        if (hurts && (shape->IsSensor() || !onlyBites)) {
            // A velocity of (200, -100) extends the box by 70 to the right and 35 upwards.
            const Point ahead = other.getVel() * secondsAhead;
            const WorldBox swept = {
                box.left + std::min(ahead.x, 0.0), box.top + std::min(ahead.y, 0.0),
                box.right + std::max(ahead.x, 0.0), box.bottom + std::max(ahead.y, 0.0)};
            // The player's radius is added because the chart looks up only the cell of its centre.
            // The two boxes overlap, so the inner one costs 12 + 2 = 14 a pixel, and more where
            // several shapes meet.
            chart.addHazard(widened(swept, player().getRadius() + caution), costOfBite);
            const WorldBox berth = widened(swept, player().getRadius() + 60 + 2 * caution);
            chart.addHazard(berth, costNearBite);
            canBeSwallowed |= swallows;
        } else if (blocks && !shape->IsSensor()) {
            chart.addHazard(widened(box, halfHeight()), costOfBump);
        }
    }
}

// Returns what eating it would be worth for the time that it takes, or 0.
double Pilot::appeal(const ElementEntity& other) const
{
    constexpr double wayOfAMeal = 350; // what choosing and biting cost, in pixels
    constexpr double unseen = 0.5;

    if (other.hasEntityEmitter() || !player().wouldEat(other) || !other.inLevelBounds() ||
        hints.ignore.contains(other.getName()))
        return 0;

    const double area = player().getActualArea();
    const bool isFullGrown = area >= 1.2 * level.triggerArea || level.growthRate == 0;
    // Prey with a quarter of the player's area and a multiplier of 1 is worth 0.25. Once the
    // player is full grown that falls to 0.0025, while special and preferred prey still gains 2.
    double worth = other.getActualArea() * other.getEaterGrowthMultiplier() / area;
    if (isFullGrown)
        worth *= 0.01;
    if (other.getSpecial() > 0 || hints.prefer.contains(other.getName()))
        worth += 2;
    // This keeps the pilot from wavering between two creatures of similar worth.
    if (&other == prey.get())
        worth *= 1.5;

    const SpriteToScreen view = game.window().getCameras().getView(playerIndex);
    const WorldBox seen = {view.getSpriteLeft(), view.getSpriteTop(), view.getSpriteRight(),
                           view.getSpriteBottom()};
    if (!seen.holds(other.getPos()))
        worth *= unseen;

    // The other player will get there first.
    if (const ElementEntity& partner = game.player(game.window().getNumPlayers() - 1 - playerIndex);
        (partner.getPos() - other.getPos()).getR() < (player().getPos() - other.getPos()).getR())
        worth *= 0.5;

    // A worth of 0.25 at a cost of 150 gives 0.25 / 500 = 0.0005. Prey that can't be reached costs
    // infinity and gives 0, which choosePrey() never takes.
    return worth / (chart.costTo(other.getPos(), other.getRadius() + halfHeight()) + wayOfAMeal);
}

void Pilot::choosePrey()
{
    constexpr double patience = 4; // seconds, beside those for the way
    constexpr double slowSpeed = 400;

    if (prey && now() > givesUpAt)
        shunnedUntil[prey] = now() + patience;
    std::erase_if(shunnedUntil, [&](const auto& entry) { return entry.second < now(); });

    Creature best;
    double bestAppeal = 0;
    for (const Creature& other : others)
        if (const double value = appeal(*other);
            value > bestAppeal && !shunnedUntil.contains(other)) {
            best = other;
            bestAppeal = value;
        }

    // Only new prey gets a deadline, 6 seconds for one 800 pixels away. If each look renewed it,
    // the pilot would never give up.
    if (best && best != prey) {
        givesUpAt = now() + patience + (best->getPos() - player().getPos()).getR() / slowSpeed;
        runUpShift = 0;
    }
    prey = best;
}

Pilot::Finger Pilot::followRoute()
{
    const double reach = player().getRadius() + 40;
    const Point goal = hints.route[routeIndex];
    // The index moves on only within reach, and goal is a copy, so this update still heads for the
    // place just reached. After the last one, without loop, decide() turns to hunt().
    if ((goal - player().getPos()).getR() < reach && ++routeIndex == hints.route.size() &&
        hints.loop)
        routeIndex = 0;
    return goTo(goal, {}, reach);
}

Pilot::Finger Pilot::hunt()
{
    const Point pos = player().getPos();
    // A line of one pixel makes hazardAlong() read just the player's own cell.
    const bool isInDanger = chart.hazardAlong(pos, pos + Point(1, 0)) > 0;
    // Only deadly danger breaks off a hunt or a rest; other hazards merely make ways dearer.
    if (isInDanger && canBeSwallowed)
        return flee();
    if (prey && now() >= restsUntil)
        return goTo(prey->getPos(), prey->getVel(), prey->getRadius() + halfHeight());

    lastMoved = now(); // it rests on purpose
    if (now() < restsUntil)
        return {};
    if (isInDanger || !player().isUnderwater())
        return swimTo(chart.nearestSafePlace(), 0);

    // With nothing to eat it waits near an emitter; some only work while they are in view.
    constexpr double waitingDistance = 250;
    for (const Creature& other : others)
        if (other->hasEntityEmitter() && player().wouldEat(*other)) {
            // The place is at least 100 pixels deep: for an emitter at y = 30 the pilot waits at y
            // = 100.
            const Point place(other->getPos().x, std::max(other->getPos().y, 100.0));
            return (place - pos).getR() > waitingDistance ? swimTo(place, waitingDistance)
                                                          : Finger();
        }
    return {};
}

// Makes for safe water at full speed.
Pilot::Point Pilot::flee() const
{
    Point way = swimTo(chart.nearestSafePlace(), 0) - player().getPos();
    // At 200 pixels Hand::getHaste() gives at least 1.4; for a nearer point the hand would ease
    // off.
    way.boundR(200, 1000);
    return player().getPos() + way;
}

// Begins a detour in a random direction if the creature has not moved for a while.
bool Pilot::isStuck()
{
    constexpr double leastWay = 50;
    constexpr double longestStop = 1.2; // seconds

    const Point pos = player().getPos();
    // Moving about within 50 pixels of lastPos counts as standing still.
    if ((pos - lastPos).getR() > leastWay) {
        lastPos = pos;
        lastMoved = now();
    }
    if (now() < lastMoved + longestStop)
        return false;

    detour.setPolar(250, random() % 360);
    detour += pos;
    // The clock restarts at the end of the detour: one begun at 10.0 seconds lasts until 10.3, and
    // the next can't begin before 11.5.
    detourUntil = lastMoved = now() + 0.3;
    runUpShift = double(random() % 500) - 250;
    return true;
}

}
