/*
 * Pushes SDL mouse, key and focus events into the queue and checks how they pause play, steer the
 * player or boost it. The constructor empties the queue and writes the level; a test then chooses
 * a control method with startPond() and sends its events. After each one, whole frames run in
 * which the host dispatches the events before the game updates, so a state may be checked as soon
 * as send() returns.
 */
#include "play/PlayFixture.h"

#include "core/time/Timer.h"
#include "platform/KInput.h"
#include "support/SdlEvents.h"

using namespace support::sdl;

namespace {

// Plays with the window system's own mouse and key events, which the host turns into touches and tilt.
class DesktopInputTest : public PlayFixture {
protected:
    DesktopInputTest()
    {
        // SDL has one event queue for the whole process, so events left over from an earlier test
        // would reach this one.
        SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
        writePond();
        run(0.05); // the host reports the tilt of a device at rest
    }

    // Hides the fixture's startPond() without arguments. The control method is set first, so that
    // the level starts under it.
    void startPond(int controlMethod)
    {
        Options::instance().setControlMethod(controlMethod);
        ASSERT_TRUE(game.startLevel("pond"));
        run(0.1);
    }

    // Runs whole frames: the events first, then the update.
    void run(double seconds)
    {
        // The time is compared before each frame, so a positive time runs at least one frame, and
        // Timer::dt runs exactly one.
        for (double time = 0; time < seconds; time += BGUI::Timer::dt) {
            game.headless.engine.dispatchEvents();
            game.step();
        }
    }

    void send(SDL_Event event, double seconds = 0.05)
    {
        // SDL copies the event into its queue, so the parameter may end with this call.
        SDL_PushEvent(&event);
        run(seconds);
    }
};

}

TEST_F(DesktopInputTest, TheRightButtonPausesUnderEveryControlMethod)
{
    for (const int method :
         {Options::touch, Options::joystick, Options::trackpad, Options::accelerometer}) {
        SCOPED_TRACE(method);
        startPond(method);
        send(button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT, 300, 300));
        send(button(SDL_MOUSEBUTTONUP, SDL_BUTTON_RIGHT, 300, 300), 0.5);
        ASSERT_TRUE(game.isShown(ScreenName::gamePaused));
        EXPECT_TRUE(game.window().isPaused());

        // Play has to go on before the next control method starts the level anew.
        game.tap(ScreenName::gamePaused, "resume");
        run(1);
        EXPECT_FALSE(game.window().isPaused());
        EXPECT_FALSE(game.window().isTipVisible()); // this player knows how to pause
    }
}

TEST_F(DesktopInputTest, PlayPausesWhileAnotherWindowHasTheFocus)
{
    startPond(Options::touch);
    send(button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 300, 300));
    SDL_Event focus = window(SDL_WINDOWEVENT_FOCUS_LOST);
    // Pushed without running a frame, so that the loss and the return of the focus are dispatched
    // together. The game has to pause for the loss, although it has the focus again by the time of
    // the update.
    SDL_PushEvent(&focus);
    focus.window.event = SDL_WINDOWEVENT_FOCUS_GAINED; // at once
    send(focus, 0.5);
    EXPECT_TRUE(game.isShown(ScreenName::gamePaused));
    EXPECT_FALSE(KInput::getLeftButtonState()); // its release went to the other window

    game.tap(ScreenName::gamePaused, "resume");
    run(1);
    EXPECT_FALSE(game.window().isPaused());
}

// Without a window manager, nobody tells the game when the other program has ended.
TEST_F(DesktopInputTest, AClickResumesPlayThoughTheFocusNeverReturned)
{
    startPond(Options::touch);
    send(window(SDL_WINDOWEVENT_FOCUS_LOST), 0.5);
    ASSERT_TRUE(game.isShown(ScreenName::gamePaused));

    const BGUI::Window& resume = *game.screen(ScreenName::gamePaused).getChild("resume");
    const int x = resume.getLeft() + 10, y = resume.getTop() + 10;
    // Clicks with real mouse events instead of game.tap(), as it is the click itself that has to
    // get through without the focus.
    send(button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, x, y));
    send(button(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, x, y), 1);
    EXPECT_FALSE(game.window().isPaused());
}

// A short click would also count as the tap of a finger, which pauses in another way.
TEST_F(DesktopInputTest, ALongClickOnThePauseButtonPauses)
{
    startPond(Options::joystick);
    const auto [x, y] = game.middleOf(display("pausebutton"));
    // The press alone must not pause, however long it lasts. The pause comes with the release.
    send(button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, x, y), 0.8);
    EXPECT_FALSE(game.window().isPaused());
    send(button(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, x, y));
    EXPECT_TRUE(game.window().isPaused());
}

// The screen is 1024 pixels wide and 768 high.
TEST_F(DesktopInputTest, APressHeldAtTheEdgeOrBeyondItSteersAsOneInside)
{
    constexpr int steps = 3; // inside, at the edge, outside
    // The left, right, upper and lower edges, then the lower right corner. Columns count from 0,
    // so the right edge is at 1023.
    const BGUI::Vector2d paths[][steps] = {
        {{3, 384}, {0, 384}, {-60, 384}},        {{1020, 384}, {1023, 384}, {1100, 384}},
        {{512, 3}, {512, 0}, {512, -60}},        {{512, 764}, {512, 767}, {512, 900}},
        {{1020, 764}, {1023, 767}, {1090, 830}},
    };
    for (const int method : {Options::touch, Options::joystick}) {
        for (const auto& path : paths) {
            BGUI::Vector2d inside;
            for (const BGUI::Vector2d& place : path) {
                SCOPED_TRACE(testing::Message() << method << ": " << place.x << ", " << place.y);
                startPond(method);
                // The press begins well inside and is then dragged to the place, so only the end
                // of the drag differs within a path.
                send(button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 400, 384));
                send(motion(SDL_BUTTON_LMASK, int(place.x), int(place.y)), 0.4);
                const BGUI::Vector2d way = game.player().getPos() - start;
                EXPECT_GT(way.getR(), 50);
                // The first place of each path is the inside one and sets the measure. The ways to
                // the other two may differ from it by a tenth of its length.
                if (&place == path)
                    inside = way;
                EXPECT_LT((way - inside).getR(), 0.1 * inside.getR());
                // Without the release, the button would still be down when the next place starts
                // the pond again.
                send(button(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, int(place.x), int(place.y)));
            }
        }
    }
}

// Where there is a boost button, the right mouse button is a second finger on it, in the lower right corner.
// Under touch there is none, and such a finger would steer there.
TEST_F(DesktopInputTest, TheRightButtonSteersNothingUnderTouch)
{
    startPond(Options::touch);
    send(button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 5, 60), 0.3);
    // Pressed at the same point as the left button, which is still held. The player must go on to
    // the left at more than 100.
    send(button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT, 5, 60), 0.3);
    EXPECT_LT(game.player().getVel().x, -100) << "the player no longer follows the left button";
    EXPECT_FALSE(game.window().isPaused());
    send(button(SDL_MOUSEBUTTONUP, SDL_BUTTON_RIGHT, 5, 60));
    send(button(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, 5, 60));
}

TEST_F(DesktopInputTest, TheRightButtonBoostsWhileTheLeftHoldsTheJoystick)
{
    startPond(Options::joystick);
    send(button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 150, 600));
    // Pulls the stick 100 pixels to the left and holds it there. Velocity to the left is negative,
    // hence the minus sign for the speed.
    send(motion(SDL_BUTTON_LMASK, 50, 600), 1);
    const double speed = -game.player().getVel().x;
    EXPECT_GT(speed, 50);

    send(button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT, 50, 600), 0.7);
    EXPECT_GT(-game.player().getVel().x, 1.3 * speed);

    send(button(SDL_MOUSEBUTTONUP, SDL_BUTTON_RIGHT, 50, 600));
    EXPECT_FALSE(game.window().isBoostButtonDown());
    // The stick still points left, so the release of the right button has not ended the hold of
    // the left one.
    EXPECT_LT(game.window().getJoystickPos().x, -0.9);
    EXPECT_FALSE(game.window().isPaused());
    send(button(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, 50, 600));
}

TEST_F(DesktopInputTest, AStrokeAnywhereSteersUnderTheTrackpad)
{
    startPond(Options::trackpad);
    send(button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 900, 300));
    // Sends 14 moves, from 880 down to 620, with one frame for each, so that they arrive as a
    // steady stroke and not as one jump.
    for (int x = 880; x > 600; x -= 20)
        send(motion(SDL_BUTTON_LMASK, x, 300), BGUI::Timer::dt);
    EXPECT_LT(game.player().getVel().x, -100);
    send(button(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, 600, 300));
}

TEST_F(DesktopInputTest, TheArrowKeysSteerUnderTilt)
{
    const struct {
        SDL_Scancode code;
        SDL_Keycode symbol;
        BGUI::Vector2d direction;
    } arrows[] = {
        {SDL_SCANCODE_LEFT, SDLK_LEFT, {-1, 0}},
        {SDL_SCANCODE_RIGHT, SDLK_RIGHT, {1, 0}},
        {SDL_SCANCODE_UP, SDLK_UP, {0, -1}},
        {SDL_SCANCODE_DOWN, SDLK_DOWN, {0, 1}},
    };

    // Keeps food from drawing the player, so that its way depends on the keys alone.
    Options::instance().setAllowAttractToEdible(false);
    for (const auto& arrow : arrows) {
        SCOPED_TRACE(SDL_GetScancodeName(arrow.code));
        startPond(Options::accelerometer);
        run(0.5);
        EXPECT_LT((game.player().getPos() - start).getR(), 5) << "the player swims without a key";

        send(key(SDL_KEYDOWN, arrow.code, arrow.symbol), 0.8);
        BGUI::Vector2d way = game.player().getPos() - start;
        EXPECT_GT(way.getR(), 50);
        way.normalize();
        // Both vectors have a length of 1, so a distance of 0.2 allows about 11 degrees to either
        // side.
        EXPECT_LT((way - arrow.direction).getR(), 0.2) << way.x << ", " << way.y;
        send(key(SDL_KEYUP, arrow.code, arrow.symbol));
    }
}
