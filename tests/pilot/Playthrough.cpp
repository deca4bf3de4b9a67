/*
 * Plays a level with one pilot for each player and sums the run up in an Outcome. playThrough sets
 * the options, the save point and the seed, starts the level, hands over to playToTheEnd and then
 * searches the log that it has captured from the start. playToTheEnd repeats one fixed order:
 * pilots steer, the first hook runs, the game steps, the second hook runs. An Outcome counts as
 * won while its fault is empty, so whatever writes a fault also turns a won level into a lost one.
 */
#include "pilot/Playthrough.h"

#include "pilot/Pilot.h"
#include "profile/LevelDefinitions.h"
#include "profile/MidLevelProgress.h"
#include "support/LogCapture.h"
#include "world/ElementEngine.h"
#include "world/Level.h"

#include <list>

namespace pilot {

namespace {

// Runs again and again during a level; the set of names keeps each kind once. Emitted creatures
// don't count, however long they are outside.
void noteStrays(const Level& level, Outcome& outcome)
{
    constexpr double almostGone = 4; // seconds outside

    ElementEngine::Elements elements;
    level.getElementEngine()->getAllEntities(elements);
    for (const auto& element : elements)
        if (const auto creature = elementEntityOf(element);
            creature && creature->getOutOfBoundsFor() > almostGone && !creature->getWasEmitted())
            outcome.strays.insert(creature->getName());
}

// For a level that isn't won. An eaten player comes first, because the window may report a loss
// for that too; what is neither eaten nor lost has run out of time or updates.
std::string whyNotWon(support::Play& game)
{
    for (int i = 0; i < game.window().getNumPlayers(); ++i)
        if (game.player(i).isDead() || game.player(i).getBeingEaten())
            return "eaten";

    const BGUI::Vector2d pos = game.player().getPos();
    return std::string(game.window().isLost() ? "starved" : "too slow") + " at " +
           std::to_string(int(pos.x)) + " " + std::to_string(int(pos.y)) + " with area " +
           std::to_string(int(game.player().getActualArea()));
}

}

std::vector<LevelKey> allLevels(int players)
{
    const LevelDefinitions& definitions = LevelDefinitions::instance();
    std::vector<LevelKey> keys;
    for (const auto* page :
         {&definitions.getMainLevels(players), &definitions.getBonusLevels(players)}) {
        for (const LevelDefinition& level : *page)
            keys.push_back(level.key);
    }
    return keys;
}

LevelKey keyOf(const Trial& trial)
{
    // Asks for the deadly variant first; only if that has no definition is the key a plain one.
    const LevelKey deadly = {trial.level, trial.players, true};
    return {trial.level, trial.players,
            LevelDefinitions::instance().getLevelDefinition(deadly) != nullptr};
}

double baseTimeOf(const Trial& trial)
{
    const LevelDefinition* const definition =
        LevelDefinitions::instance().getLevelDefinition(keyOf(trial));
    // Undoes gold = base * 1.15 + 1: a gold time of 70 gives (70 - 1) / 1.15 = 60 seconds.
    return definition ? std::round((definition->getGoldTime(trial.difficulty) - 1) / 1.15) : 100;
}

Outcome playThrough(support::Play& game, const Trial& trial,
                    const std::function<void()>& afterUpdate,
                    const std::function<void()>& beforeUpdate)
{
    // Must exist before the level starts, so that warnings from loading are caught too.
    const support::LogCapture log;
    Options::instance().setDifficulty(trial.difficulty);
    Options::instance().setControlMethod(trial.control);
    const LevelKey key = keyOf(trial);
    if (!trial.resumeIn.empty())
        MidLevelProgress::instance().updateNextLevelInMulti(
            {key, trial.difficulty, trial.resumeIn});
    // Comes before the start, so that whatever loading draws from std::rand follows the seed.
    std::srand(trial.seed);
    if (!game.startLevel(trial.level, trial.players, key.deadly))
        return {.fault = "does not load"};
    if (!trial.resumeIn.empty() && game.window().getLevelFilename() != trial.resumeIn)
        return {.fault = "has no sub-level " + trial.resumeIn};

    Outcome outcome = playToTheEnd(game, trial, afterUpdate, beforeUpdate);

    // The first line of at least warning priority replaces any other fault, even that of a lost
    // level.
    const auto complaint = std::ranges::find_if(
        log.lines, [](const auto& line) { return line.priority >= host::LogPriority::warning; });
    if (complaint != log.lines.end())
        outcome.fault = "logged: " + complaint->text;
    return outcome;
}

Outcome playToTheEnd(support::Play& game, const Trial& trial,
                     const std::function<void()>& afterUpdate,
                     const std::function<void()>& beforeUpdate)
{
    constexpr int updatesPerNote = 6;
    // A base time of 60 seconds allows 210 seconds, and mostUpdates is then 26,250.
    const double longest = 3 * baseTimeOf(trial) + 30;

    Hints::loadAll();
    GameWindow& window = game.window();
    Outcome outcome;
    std::list<Pilot> pilots;
    std::vector<double> areas(trial.players);
    const int mostUpdates = int(2 * longest / 0.016); // also ends a game that stands still
    for (int update = 0; !window.isWon() && !window.isLost() && window.getLevelTime() < longest &&
                         update < mostUpdates;
         ++update) {
        // A Pilot keeps a reference to its level, so each new sub-level needs new pilots.
        if (outcome.parts.empty() || outcome.parts.back().name != window.getLevelFilename()) {
            outcome.parts.push_back({window.getLevelFilename()});
            pilots.clear();
            for (int i = 0; i < trial.players; ++i)
                pilots.emplace_back(game, i);
            // With 0 as the last area, the first comparison can't count as a bite.
            std::ranges::fill(areas, 0);
        }
        for (int i = 0; i < trial.players; ++i) {
            const double area = game.player(i).getActualArea();
            // The exchange stores the new area and yields the old one. A fall from 500 to 480 is a
            // bite, one to 499.5 is not.
            outcome.bites += area < std::exchange(areas[i], area) - 1;
        }
        outcome.parts.back().seconds = window.getSubLevelTime();
        if (update % updatesPerNote == 0) {
            outcome.parts.back().track.push_back(game.player().getPos());
            noteStrays(*window.getLevel(), outcome);
        }

        if (window.isTipVisible() && !window.getTipWindow().getTransition()) {
            if (window.getTipWindow().getTipText().find("#####") != std::string::npos)
                outcome.fault = "a tip lacks its text";
            game.key(host::Key::enter);
        }
        for (Pilot& pilot : pilots)
            pilot.steer();
        if (beforeUpdate)
            beforeUpdate();
        game.step();
        if (afterUpdate)
            afterUpdate();
    }

    outcome.seconds = window.getLevelTime();
    for (const EntityNum& kind : window.getEatenEntities())
        outcome.meals += kind.count;
    // Replaces a fault that a tip left earlier; in a won level that fault stays.
    if (!window.isWon())
        outcome.fault = whyNotWon(game);
    return outcome;
}

}
