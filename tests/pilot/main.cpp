// playthrough LEVEL PLAYERS DIFFICULTY SEED CONTROL [PICTURES]: lets the pilot play one level and prints
// one row. scripts/playthrough runs it for many levels side by side.

#include "pilot/Album.h"
#include "profile/LevelDefinitions.h"

#include <cstdio>

namespace {

struct Control {
    std::string_view name;
    int method;
    int pixelsPerInch; // the joystick is the default of a phone, and only a phone offers tilting
};
constexpr Control controls[] = {
    {"touch", Options::touch, 160},
    {"joystick", Options::joystick, 300},
    {"trackpad", Options::trackpad, 160},
    {"tilt", Options::accelerometer, 300},
};

// A lost level shows a dash for its medal. The ratio in brackets compares the run with the base
// time, so 1.00 equals a good player's clean run.
void printRow(const pilot::Trial& trial, const pilot::Outcome& outcome)
{
    constexpr const char* medals[] = {"gold", "silver", "bronze", "none"};
    // The medal is looked up by milliseconds, while an outcome counts seconds.
    const int medal = LevelDefinitions::instance().getMedalType(
        trial.difficulty, pilot::keyOf(trial), int(outcome.seconds * 1000));
    const double base = pilot::baseTimeOf(trial);

    std::printf("%-17s %-4s seed %u %6.1f s of %3.0f (%.2f) %-6s %3d meals %2d bites ",
                trial.level.c_str(), outcome.isWon() ? "won" : "LOST", trial.seed, outcome.seconds,
                base, outcome.seconds / base, outcome.isWon() ? medals[medal] : "-", outcome.meals,
                outcome.bites);
    // The last character of its name stands for a sub-level: one that ends in b and took 41.6
    // seconds prints as b:42.
    for (const pilot::Outcome::Part& part : outcome.parts)
        std::printf(" %c:%.0f", part.name.back(), part.seconds);
    for (const std::string& kind : outcome.strays)
        std::printf("  stray %s", kind.c_str());
    std::printf("  %s\n", outcome.fault.c_str());
}

}

int main(int argc, char** argv)
{
    // Too few arguments and an unknown control method both end up at std::end, so one test below
    // covers them.
    const Control* const control =
        argc > 5 ? std::ranges::find(controls, argv[5], &Control::name) : std::end(controls);
    if (argc > 7 || control == std::end(controls)) {
        std::fprintf(
            stderr,
            "usage: %s LEVEL PLAYERS DIFFICULTY SEED touch|joystick|trackpad|tilt [PICTURES]\n",
            argv[0]);
        return 2;
    }
    // Numbers outside the range are pulled into it, and atoi makes 0 of a word, so PLAYERS then
    // becomes 1.
    pilot::Trial trial = {argv[1], std::clamp(std::atoi(argv[2]), 1, 2),
                          std::clamp(std::atoi(argv[3]), 0, 4), unsigned(std::atoi(argv[4])),
                          control->method};
    // LEVEL may name a sub-level after a colon: "a:b" starts level a in sub-level b. The second
    // part must be copied before resize cuts it off.
    if (const std::size_t colon = trial.level.find(':'); colon != std::string::npos) {
        trial.resumeIn = trial.level.substr(colon + 1);
        trial.level.resize(colon);
    }

    support::Play game({"wide", {1280, 720}, control->pixelsPerInch});
    std::optional<pilot::Album> album;
    if (argc == 7)
        album.emplace(game, argv[6]);

    const pilot::Outcome outcome = pilot::playThrough(game, trial, [&] {
        if (album)
            album->watch();
    });
    printRow(trial, outcome);
    if (album)
        album->finish(trial, outcome);
    // 0 means won and 1 not won; 2 above is kept for wrong usage.
    return outcome.isWon() ? 0 : 1;
}
