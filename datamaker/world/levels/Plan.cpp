/*
 * Reads the goal of a sub-level and reckons how its food compares with the need. takeFrom moves
 * the lines about the goal into a Plan, and a Larder splits the growth up to that goal into
 * stages. setGoal must come before food is added, since it clears the stages that hold the sums.
 */
#include "datamaker/world/levels/Plan.h"

#include "datamaker/Problems.h"

#include <algorithm>
#include <cstdio>

namespace datamaker {

namespace {

// until AREA, or until COUNT specials
bool readUntil(Words& words, Plan& plan)
{
    double number = 0;
    if (!words.readNumber(number) || number <= 0)
        return false;
    if (words.take("specials"))
        plan.targetSpecials = int(number);
    else
        plan.targetArea = number;
    return true;
}

// previous X [Y], or previous none
bool readPrevious(Words& words, Plan& plan)
{
    plan.previous.reset();
    if (words.take("none"))
        return true;
    const bool hasX = words.readNumber(plan.previous.emplace().x);
    words.readNumber(plan.previous->y);
    return hasX;
}

}

Plan Plan::takeFrom(std::vector<Line>& lines, Problems& problems)
{
    Plan plan;
    // A line that is recognised is removed even if it is faulty, so the builder doesn't meet it
    // again.
    std::erase_if(lines, [&](const Line& line) {
        Words words(line);
        const auto read = words.take("until")      ? readUntil
                          : words.take("previous") ? readPrevious
                                                   : nullptr;
        if (read && !(read(words, plan) && words.next().empty()))
            problems.add(line.place, words.notUnderstood(levelsGuide));
        return read != nullptr;
    });
    return plan;
}

void Larder::setGoal(double startArea, double targetArea, double growthRate)
{
    // With a start of 100, a target of 1000, a growth rate of 0.5 and one rung limit of 300, the
    // stages are 100 to 300, which needs 400, and 300 to 1000, which needs 1400. A limit that is
    // not above the last one adds no stage.
    stages.clear();
    double from = startArea;
    const auto addStage = [&](double to) {
        if (to > from && growthRate > 0) {
            stages.push_back({from, to, (to - from) / growthRate});
            from = to;
        }
    };
    for (const double rung : rungs)
        addStage(std::min(rung * (1 + rungScatter), targetArea));
    addStage(targetArea);
}

// Finds the first stage that starts at or above the area: with starts at 100 and 300, an area of
// 250 belongs to the second. Beyond the last start it returns the number of stages, and the
// callers then count nothing.
std::size_t Larder::stageOf(double area) const
{
    return std::ranges::lower_bound(stages, area, {}, &Stage::from) - stages.begin();
}

void Larder::add(double area, double worth)
{
    if (const std::size_t i = stageOf(area); i < stages.size()) {
        stages[i].offered += worth;
        ++stages[i].count;
    }
}

void Larder::addEmitter(double area, double worthPerSecond)
{
    if (const std::size_t i = stageOf(area); i < stages.size())
        stages[i].emittedPerSecond += worthPerSecond;
}

double Larder::neededOf(double area) const
{
    const std::size_t i = stageOf(area);
    return i < stages.size() ? stages[i].needed : 0;
}

std::string Larder::report() const
{
    // The need is above 0 in each stage, as addStage requires growth, so it can be a divisor.
    std::string text;
    for (const Stage& stage : stages) {
        char row[200];
        std::snprintf(row, sizeof row,
                      "%6.0f to %5.0f: %3d new meals, %4.1f times the need; emitters add %.1f a "
                      "minute\n",
                      stage.from, stage.to, stage.count, stage.offered / stage.needed,
                      60 * stage.emittedPerSecond / stage.needed);
        text += row;
    }
    return text;
}

}
