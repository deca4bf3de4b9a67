#pragma once

#include "pilot/Pilot.h"
#include "soak/Inspector.h"
#include "soak/Monkey.h"

namespace soak {

struct Temper;

// Prints the reason and aborts, so that the sanitizer shows the way there.
[[noreturn]] void fail(const std::string& why);

// One new player's visit to the game, in which a monkey and the pilot take turns. All that happens
// follows from the seed. It prints what it does, and aborts the process at the first fault.
//
// Seeds that follow each other begin with levels that follow each other.
class Session {
public:
    explicit Session(unsigned seed);

    void run(int frames);

private:
    // The turns. Each takes some frames, and leaves no finger down.
    void takeTurn();
    void fidget();
    void pressButton();
    void mashButtons();
    void letPilotPlay();
    void seekDanger();
    void wait();
    void pause();
    void visitBackground();
    void restart();

    void openMap(int players);
    void startLevel(const LevelKey& level);
    void savePositionIn(const LevelKey& level);
    int choosePlayers();
    void chooseSettings();
    bool isPlaying();

    void frame(int count = 1);
    void draw();
    std::string describeState();
    void note(const std::string& text) const;

    const unsigned seed;
    Dice dice;
    support::Play game;
    Monkey monkey{game, dice};
    Inspector inspector{game};

    int framesDone = 0;
    int lastFrameOfPlay = 0;
    const Temper* temper = nullptr; // of the last level started
    std::string lastState;
};

}
