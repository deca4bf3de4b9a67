#include "host/FramePace.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

using namespace std::chrono_literals;
using Clock = host::FramePace::Clock;

constexpr auto interval = Clock::duration(1s) / 60;

// A game that waits for its screen, as it goes by a clock of its own.
struct Game {
    Game() { pace.setInterval(interval); }

    void playUntil(Clock::time_point end)
    {
        while (now < end) {
            ++frames;
            now += update;
            if (pace.paintsFrame(now)) {
                ++painted;
                now += drawing;
                now += screenFrame - now.time_since_epoch() % screenFrame;
            }
            now = std::max(now, pace.endFrame(now));
        }
    }

    host::FramePace pace;
    Clock::duration screenFrame = 1ns;
    Clock::duration update = 1ms;
    Clock::duration drawing = 4ms;
    Clock::time_point now{1h};
    int frames = 0;
    int painted = 0;
};

// The last two computers need too long for 60 pictures a second, but the game runs as quickly there.
TEST(FramePace, IsTheSameOnScreensAndComputersOfAnySpeed)
{
    const struct {
        double screenRate;
        Clock::duration drawing;
        double painted; // a second
    } cases[] = {
        {48, 4ms, 48}, {50, 4ms, 50},  {55, 4ms, 55},  {59.94, 4ms, 59.9}, {60, 4ms, 60},
        {75, 4ms, 60}, {120, 4ms, 60}, {144, 4ms, 60}, {1000, 17ms, 52.2}, {1000, 20ms, 44.8},
    };
    for (const auto& test : cases) {
        constexpr int seconds = 30;
        Game game;
        game.screenFrame = std::chrono::nanoseconds(std::lround(1e9 / test.screenRate));
        game.drawing = test.drawing;
        game.playUntil(game.now + std::chrono::seconds(seconds));
        const double playTime = std::chrono::duration<double>(game.frames * interval).count();
        EXPECT_NEAR(playTime / seconds, 1, 0.01) << test.screenRate;
        EXPECT_NEAR(game.painted / double(seconds), test.painted, 0.1) << test.screenRate;
    }
}

TEST(FramePace, PaintsEveryOtherFrameWhereTheUpdatesAloneTakeTooLong)
{
    Game game;
    game.update = interval + 1ms;
    game.playUntil(game.now + 10s);
    EXPECT_GE(2 * game.painted, game.frames);
}

// Only a delay of up to 100 ms, which is 6 frames, is made up for.
TEST(FramePace, DoesNotRaceAfterALongStall)
{
    Game game;
    game.playUntil(game.now + 1s);
    game.now += 2s;
    game.frames = 0;
    game.playUntil(game.now + 1s);
    EXPECT_LE(game.frames, 1s / interval + 7);
}

}
