// A new player's whole visit, played by the real program from an input file.
//
// The file is not kept, since every change to a screen or to the first level would outdate it. The
// test rehearses the visit in its own process, where it can find buttons by name and has the pilot,
// and records the touches. With the same seed the real program must then come to the same end.

#include "pilot/Playthrough.h"
#include "screens/Player.h"
#include "support/InputRecorder.h"
#include "support/RealProgram.h"
#include "world/ElementEngine.h"

#include <fstream>

namespace {

const std::string firstLevel = "sink1part1";

// One run of the game, from its start.
struct Session {
    std::string input;
    int frames = 0;
    host::Image lastFrame;
};

// Records what `act` does to a game that has just been started. Like the real program, the game draws
// after each update, because drawing takes random numbers too.
Session rehearse(Player& player, const std::function<void()>& act)
{
    support::InputRecorder recorder(player.headless.engine);
    for (int i = 0; i < Player::updatesAtStart; ++i)
        recorder.endFrame();
    player.headless.paints = false;
    player.afterStep = [&] {
        player.draw();
        recorder.endFrame();
    };
    act();
    player.afterStep = {};
    player.headless.paints = true;
    return {recorder.getText(), recorder.getFrames(), player.headless.frame()};
}

// Returns the share of the pixels that clearly differ.
double difference(const host::Image& a, const host::Image& b)
{
    if (a.width != b.width || a.height != b.height)
        return 1;

    int count = 0;
    for (int i = 0; i < a.width * a.height; ++i)
        count += !std::equal(&a.pixels[i * a.channels], &a.pixels[i * a.channels] + 3,
                             &b.pixels[i * b.channels],
                             [](int one, int other) { return std::abs(one - other) < 8; });
    return double(count) / (a.width * a.height);
}

// Plays the session in the real program, which must end with the same picture and without a warning.
void replay(const Session& session, const std::string& prefs)
{
    const support::TemporaryFolder scratch;
    const std::string input = scratch.path() + "input", picture = scratch.path() + "last.png";
    std::ofstream(input) << session.input;

    support::RealProgram game({"--headless", "--size=1024x768", "--step=0.016", "--seed=1",
                               "--prefs=" + prefs, "--frames=" + std::to_string(session.frames),
                               "--input=" + input, "--screenshot=" + picture});
    EXPECT_EQ(game.waitForEnd(), 0);
    EXPECT_EQ(game.getLog(), "");

    std::ifstream file(picture, std::ios::binary);
    const std::vector<std::uint8_t> bytes(std::istreambuf_iterator<char>(file), {});
    const std::optional<host::Image> lastFrame = host::decodeImage(bytes);
    ASSERT_TRUE(lastFrame);
    EXPECT_EQ(difference(*lastFrame, session.lastFrame), 0)
        << "the same touches end with another picture than in the rehearsal";
}

}

TEST(VisitTest, ALevelIsWonAndItsMedalIsOnTheMapAtTheNextStart)
{
    ElementEngine::updateAreas.clear(); // the real program has shown no level yet
    Player player;
    const auto go = [&](const std::string& widget, const std::string& screen) {
        player.choose(widget);
        EXPECT_EQ(player.shown().getName(), screen) << "after " << widget;
    };

    const Session first = rehearse(player, [&] {
        go("optionsbutton", ScreenName::optionsWindow);
        go("difficultywindowbutton", ScreenName::difficultyWindow);
        player.choose("veryeasy");
        go("ok", ScreenName::optionsWindow);
        go("ok", ScreenName::mainMenu);

        go("playbutton", ScreenName::levelSelect);
        player.choose(firstLevel);
        go("playlevelwindowplaybutton", ScreenName::comicWindow);
        go("nextcomic", ScreenName::gameWindow);
        EXPECT_EQ(pilot::playToTheEnd(player, {.level = firstLevel, .difficulty = 0}).fault, "");

        EXPECT_TRUE(player.waitFor(ScreenName::victoryWindow));
        player.wait(4);
        player.keepPicture("visit_victory");
        go("continue", ScreenName::levelSelect);
    });

    player.restart();
    const Session second = rehearse(player, [&] {
        go("playbutton", ScreenName::levelSelect);
        player.choose(firstLevel); // the panel shows the best time
    });
    player.keepPicture("visit_map");
    EXPECT_EQ(Options::instance().getDifficulty(), 0);
    EXPECT_NE(player.map().getMap()->findLevel(firstLevel)->medal, LevelDefinitions::noMedal);
    ASSERT_FALSE(HasFailure()) << "the rehearsal went wrong";

    const support::TemporaryFolder prefs;
    replay(first, prefs.path());
    replay(second, prefs.path());
}
