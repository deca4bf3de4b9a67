#include "pilot/Pilot.h"

#include "core/time/Timer.h"
#include "entities/control/EntityController.h"

namespace pilot {

namespace {

constexpr double leapTouch = 270; // how far ahead the finger is for a leap
constexpr double runUpDepth = 150;
constexpr double leastRunUp = 70;
constexpr double longestRunUp = 450;

}

// Returns where the finger must be to bring the creature within reach of a goal, which may move.
Pilot::Point Pilot::goTo(const Point& goal, const Point& goalVel, double reach)
{
    const Point pos = player().getPos();
    if (!player().isUnderwater()) {
        leapDirection.reset();
        return game.window().getAllowAirControl() || goal.y < 0 ? goal : swimTo(goal, reach);
    }

    if (goal.y < -reach - 20) {
        const Hits meets = [&](const Point& at, double seconds) {
            return (at - goal - goalVel * seconds).getR() < reach * 0.6;
        };
        return leap(meets, runUpNear(goal.x + goalVel.x * 0.5));
    }

    // A way that leaves the water crosses land.
    const std::vector<Point> way = chart.wayTo(goal, reach);
    const auto isDry = [](const Point& point) { return point.y < 0; };
    const auto takeOff = std::ranges::find_if(way, isDry);
    const auto landing = std::find_if_not(takeOff, way.end(), isDry);
    if (landing != way.end() && !chart.isOpen(*takeOff, *landing + Point(0, 1))) {
        const Hits landsBeyond = [&](const Point& at, double) {
            return at.y > 0 && (at.x - landing->x) * (landing->x - takeOff->x) >= 0;
        };
        return leap(landsBeyond,
                    runUpNear(takeOff->x + std::copysign(120, takeOff->x - landing->x)));
    }

    leapDirection.reset();
    const Point finger = swimTo(goal, reach);
    return finger == goal && (goal - pos).getR() > 2 * reach ? goal + goalVel * 0.1 : finger;
}

// Returns the farthest point of the cheapest way that a straight line reaches as safely.
Pilot::Point Pilot::swimTo(const Point& goal, double reach) const
{
    constexpr double tolerance = 60;
    constexpr std::size_t leastSteps = 3, mostSteps = 30;

    const Point pos = player().getPos();
    if (chart.isOpen(pos, goal) && chart.hazardAlong(pos, goal) == 0)
        return goal;

    std::vector<Point> way = chart.wayTo(goal, reach);
    way.push_back(goal);
    const auto nearest =
        std::ranges::min_element(way, {}, [&](auto& p) { return (p - pos).getR(); });
    way.erase(way.begin(), nearest);

    Point farthest = way[std::min(leastSteps, way.size() - 1)];
    double hazard = tolerance;
    for (std::size_t i = 1; i < std::min(way.size(), mostSteps); ++i) {
        hazard += chart.hazardAlong(way[i - 1], way[i]) * (way[i] - way[i - 1]).getR() / 30;
        if (i > leastSteps && chart.isOpen(pos, way[i]) && chart.hazardAlong(pos, way[i]) <= hazard)
            farthest = way[i];
    }

    // A finger close to the creature would slow it down.
    Point ahead = farthest - pos;
    if (farthest != goal)
        ahead.boundR(90, 1000);
    return farthest == goal ? goal : pos + ahead;
}

// Returns a place in open water, as near as possible to that x, from which a leap can begin.
Pilot::Point Pilot::runUpNear(double x) const
{
    for (double shift = 0; shift < 1000; shift += 40)
        for (const double side : {shift, -shift}) {
            const Point place(x + runUpShift + side, runUpDepth);
            if (chart.isOpen(place) && chart.isOpen(place, {place.x, -runUpDepth}) &&
                std::isfinite(chart.costTo(place, 0)))
                return place;
        }
    return {x, runUpDepth};
}

// Leaps if some direction hits from here, and swims to the run-up otherwise.
Pilot::Point Pilot::leap(const Hits& hits, const Point& runUp)
{
    const Point pos = player().getPos();
    if (pos.y > leastRunUp) {
        std::optional<Point> best;
        double soonest = HUGE_VAL;
        for (double angle = 20; angle <= 160; angle += 2.5) {
            Point direction;
            direction.setPolar(1, angle);
            if (const auto seconds = tryLeap(direction, hits); seconds && *seconds < soonest) {
                soonest = *seconds;
                best = direction;
            }
        }
        if (best || pos.y > runUpDepth)
            leapDirection = best;
    }
    if (leapDirection)
        return pos + *leapDirection * leapTouch;

    if ((runUp - pos).getR() < 40)
        runUpShift = double(random() % 600) - 300; // nothing hits from here
    return swimTo(runUp, 0);
}

// Follows a leap as the game would. Returns the seconds until it hits.
std::optional<double> Pilot::tryLeap(const Point& direction, const Hits& hits) const
{
    constexpr double gravity = 3500;
    constexpr double turningTime = 0.05;
    const double dt = BGUI::Timer::dt;

    Point pos = player().getPos();
    const double runUp = pos.y / -direction.y;
    const Point surface = pos + direction * runUp;
    if (runUp > longestRunUp || !chart.isOpen(pos, surface))
        return {};

    // Two players both have the speed of the smaller one.
    double area = player().getActualArea();
    for (int i = 0; i < game.window().getNumPlayers(); ++i)
        area = std::min(area, game.player(i).getActualArea());
    const double plainSpeed = 500 + 250 * std::clamp((std::sqrt(area) - 20) / 77, 0.0, 1.0);
    const double speed = plainSpeed * Hand::getHaste(leapTouch, -direction.y * leapTouch);
    const double delay = player().getController(0)->getJumpGravityDelayTime();

    const double untilSurface = turningTime + runUp / speed;
    Point vel = direction * speed;
    pos = surface;
    for (double seconds = dt; pos.y <= 1 && chart.isOpen(pos); seconds += dt) {
        vel.y += gravity * std::min(seconds / delay, 1.0) * dt;
        pos += vel * dt;
        if (hits(pos, untilSurface + seconds))
            return untilSurface + seconds;
    }
    return {};
}

}
