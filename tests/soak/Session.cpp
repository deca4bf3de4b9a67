#include "soak/Session.h"

#include "app/StartUp.h"
#include "core/files/XmlDocument.h"
#include "gui/HandOver.h"
#include "pilot/Playthrough.h"
#include "platform/GameApplication.h"
#include "profile/MidLevelProgress.h"
#include "screens/levels/LevelLoadingWindow.h"
#include "screens/levels/LevelSelect.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

#include <csignal>
#include <cstdio>
#include <list>
#include <sys/time.h>

namespace soak {

// How a level is played. The weights count against those of the other turns.
struct Temper {
    int pilotWeight;
    int dangerWeight;
    bool needsTouch; // no other control method swims to where the screen is tapped
};

namespace {

constexpr int second = 60; // frames

constexpr Temper tempers[] = {
    {10, 5, false}, {30, 5, false}, {100, 10, true}, {400, 0, true}, {20, 300, true}};

constexpr support::Device devices[] = {support::tablet,
                                       support::tablet,
                                       {"wide", {1280, 720}, 160},
                                       {"wide", {1280, 720}, 160},
                                       support::phone,
                                       {"small phone", {960, 640}, 326}};

// Returns a point on the way to the nearest danger, near enough to be in view.
std::optional<BGUI::Vector2d> findDanger(const Level& level, const ElementEntity& player)
{
    constexpr double farthest = 220;

    ElementEngine::Elements elements;
    level.getElementEngine()->getAllEntities(elements);
    std::optional<BGUI::Vector2d> way;
    for (const auto& element : elements) {
        const auto other = elementEntityOf(element);
        if (!other || other->isDead() || !other->wouldHurt(player))
            continue;
        if (const BGUI::Vector2d to = other->getPos() - player.getPos();
            !way || to.getR() < way->getR())
            way = to;
    }
    if (!way)
        return {};
    return player.getPos() + *way * (farthest / std::max(way->getR(), farthest));
}

// A frame that uses this much processor time hangs. The signal lets the sanitizer show where.
void rewindWatchdog()
{
    constexpr itimerval limit = {.it_value = {.tv_sec = 30}};

    std::signal(SIGPROF, [](int) { std::abort(); });
    setitimer(ITIMER_PROF, &limit, nullptr);
}

}

void fail(const std::string& why)
{
    std::fprintf(stderr, "FAULT: %s\n", why.c_str());
    std::abort();
}

Session::Session(unsigned seed) : seed(seed), dice(seed), game(dice.pick(devices))
{
    std::srand(seed);
    note(std::string("started on the device ") + game.device.name);
}

void Session::note(const std::string& text) const
{
    std::printf("%6d %s\n", framesDone, text.c_str());
    std::fflush(stdout);
}

void Session::run(int frames)
{
    constexpr int longestInMenus = 25 * second;

    pilot::Hints::loadAll();
    const int players = choosePlayers();
    const std::vector<LevelKey> levels = pilot::allLevels(players);
    openMap(players);
    startLevel(levels[seed % levels.size()]);

    while (framesDone < frames) {
        const LevelMap* map = game.screen<LevelSelect>(ScreenName::levelSelect).getMap();
        if (map && game.isShown(ScreenName::levelSelect) && dice.oneIn(2)) {
            startLevel(dice.pick(pilot::allLevels(map->getLevels().front().level.numPlayers)));
        } else if (game.manager().isExiting() || framesDone > lastFrameOfPlay + longestInMenus) {
            restart();
        } else {
            takeTurn();
        }
    }
    // Any difference between two runs of a seed changes how many numbers the game has drawn.
    note("ended; the game's next random number is " + std::to_string(std::rand()));
}

void Session::takeTurn()
{
    struct Turn {
        const char* name;
        void (Session::*take)();
        int weightInPlay;
        int weightElsewhere;
    };
    const Turn turns[] = {
        {"pilot", &Session::letPilotPlay, temper->pilotWeight, 0},
        {"danger", &Session::seekDanger, temper->dangerWeight, 0},
        {"fidget", &Session::fidget, 30, 25},
        {"button", &Session::pressButton, 2, 120},
        {"mash", &Session::mashButtons, 4, 15},
        {"wait", &Session::wait, 5, 10},
        {"pause", &Session::pause, 8, 25},
        {"background", &Session::visitBackground, 4, 5},
        {"restart", &Session::restart, 1, 1},
    };

    std::vector<const Turn*> lots;
    for (const Turn& turn : turns)
        lots.insert(lots.end(), isPlaying() ? turn.weightInPlay : turn.weightElsewhere, &turn);
    const Turn& turn = *dice.pick(lots);
    note(turn.name);
    (this->*turn.take)();
}

void Session::fidget()
{
    for (int left = dice.between(1, 3 * second); left > 0; --left) {
        monkey.fidget();
        frame();
    }
    monkey.letGo();
    frame();
}

// Half of the presses come before the last one's transition is over.
void Session::pressButton()
{
    monkey.pressButton();
    frame(dice.oneIn(5) ? dice.between(1, second) : 1);
    monkey.letGo();
    frame(dice.oneIn(2) ? dice.between(1, second / 3) : second / 2);
}

// Presses and keys that all fall into the transitions of those before them.
void Session::mashButtons()
{
    for (int left = dice.between(5, 30); left > 0; --left) {
        monkey.pressButton();
        frame();
        if (dice.oneIn(4))
            game.key(dice.oneIn(3) ? host::Key::enter : host::Key::escape);
        monkey.letGo();
        frame(dice.between(1, 6));
    }
}

// The pilots stop when anything interrupts play, since they must not outlive their sub-level.
void Session::letPilotPlay()
{
    GameWindow& play = game.window();
    const Level* level = play.getLevel();
    std::list<pilot::Pilot> pilots;
    for (int i = 0; i < play.getNumPlayers(); ++i)
        pilots.emplace_back(game, i);

    for (int left = dice.between(second, 20 * second);
         left > 0 && isPlaying() && play.getLevel() == level; --left) {
        for (pilot::Pilot& pilot : pilots)
            pilot.steer();
        frame();
    }
    pilots.clear();
    frame();
}

// Taps on the nearest creature that can hurt the first player. Few creatures kill, so now and then the
// player is simply destroyed at the end.
void Session::seekDanger()
{
    for (int taps = dice.between(5, 60); taps > 0 && isPlaying(); --taps) {
        const std::optional<BGUI::Vector2d> danger =
            findDanger(*game.window().getLevel(), game.player());
        if (!danger)
            break;
        monkey.press(game.toScreen(*danger));
        frame(second / 4);
        monkey.letGo();
    }
    if (isPlaying() && dice.oneIn(5))
        game.player().destroySelf();
    frame();
}

void Session::wait()
{
    frame(dice.between(1, 4 * second));
}

// The key also ends a pause.
void Session::pause()
{
    game.key(host::Key::escape);
    frame(dice.between(1, second));
    if (game.isShown(ScreenName::gamePaused) && dice.oneIn(2))
        chooseSettings();
}

// Fingers that were down come up only afterwards.
void Session::visitBackground()
{
    for (int left = dice.below(10); left > 0; --left) {
        monkey.fidget();
        frame();
    }
    GameApplication application({.save = saveGame});
    application.didEnterBackground();
    application.willEnterForeground();
    monkey.letGo();
    frame();
}

// Ends the game wherever it is. Often the same level goes on, from the position that was saved.
void Session::restart()
{
    const LevelKey last = game.window().getLevelKey();
    game.restart();
    std::srand(dice.below(1 << 30));
    pilot::Hints::loadAll();

    const bool isSameLevel = !last.name.empty() && dice.oneIn(2);
    const int players = isSameLevel ? last.numPlayers : choosePlayers();
    openMap(players);
    startLevel(isSameLevel ? last : dice.pick(pilot::allLevels(players)));
}

void Session::openMap(int players)
{
    game.tap(ScreenName::mainMenu, players == 1 ? "playbutton" : "2playerbutton");
    if (!game.waitFor(ScreenName::levelSelect))
        fail("the map does not open");
}

// Leaves the map as its start panel does, for any level: a new player could open only the first.
void Session::startLevel(const LevelKey& level)
{
    note("level " + level.name);
    temper = &dice.pick(tempers);
    chooseSettings();
    if (dice.oneIn(2))
        savePositionIn(level);
    lastFrameOfPlay = framesDone;

    auto& loading = game.screen<LevelLoadingWindow>(ScreenName::levelLoadingWindow);
    loading.setLevel(level, LevelLoadingWindow::From::levelStartPanel);
    handOver(game.screen(ScreenName::levelSelect), loading,
             {.out = BGUI::Transition::waitOut,
              .in = BGUI::Transition::opacityIn,
              .isTogether = true,
              .onTop = HandOver::next});
    frame(dice.between(1, second));
}

// As if the player had left the level in one of its later sub-levels.
void Session::savePositionIn(const LevelKey& level)
{
    BGUI::XmlDocument document;
    document.loadFile(MultiLevel::levelNameToMultiLevelPath(level.name));
    BGUI::XmlElement root = document.getRoot();
    std::vector<std::string> names;
    while (const BGUI::XmlElement subLevel = root.iterateChildren("level"))
        subLevel.queryStringAttribute("name", names.emplace_back());

    if (names.size() > 1)
        MidLevelProgress::instance().updateNextLevelInMulti(
            {level, Options::instance().getDifficulty(), dice.pick(std::span(names).subspan(1)),
             30});
}

// Only a tablet takes two players.
int Session::choosePlayers()
{
    return Options::isIPad() ? dice.between(1, 2) : 1;
}

// The settings file may name any control method, also those that the options don't offer.
void Session::chooseSettings()
{
    Options& options = Options::instance();
    options.setDifficulty(dice.below(numDifficulties));
    options.setControlMethod(temper->needsTouch ? Options::touch
                                                : dice.below(Options::noControlMethod));
    options.setJoystickFloating(dice.oneIn(2));
    options.setBloodOn(dice.oneIn(2));
}

bool Session::isPlaying()
{
    const GameWindow& play = game.window();
    return game.isShown(ScreenName::gameWindow) && !play.isPaused() && !play.isTipVisible() &&
           !play.isWon() && !play.isLost();
}

void Session::frame(int count)
{
    for (int i = 0; i < count; ++i) {
        rewindWatchdog();
        game.step();
        draw();
        ++framesDone;

        if (isPlaying())
            lastFrameOfPlay = framesDone;
        if (const std::string state = describeState(); std::exchange(lastState, state) != state)
            note(state);
        if (const std::string fault = inspector.findFault(); !fault.empty()) {
            game.keepPicture("soak");
            fail(fault);
        }
    }
}

// scripts/soak counts from these lines what the runs have reached.
std::string Session::describeState()
{
    if (!isPlaying())
        return "shows" + inspector.getVisibleScreens();

    const GameWindow& play = game.window();
    return "plays " + play.getLevelKey().name + " " + play.getLevelFilename() +
           " players=" + std::to_string(play.getNumPlayers()) +
           " difficulty=" + std::to_string(play.getDifficulty()) + " control=" +
           Options::controlMethodIntToString(Options::instance().getEffectiveControlMethod());
}

// Pixels cost many times what the game does, so most frames are only queued. Some are left out,
// as on a slow device.
void Session::draw()
{
    constexpr int framesPerPicture = 1000;
    constexpr int framesPerDrawing = 4;

    game.headless.paints = (framesDone + 1) % framesPerPicture == 0;
    if ((framesDone + 1) % framesPerDrawing == 0)
        game.draw();
}

}
