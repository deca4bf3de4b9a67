/*
 * Checks how window events, and the lines of a written script, reach the listeners of the input. A
 * listener turns each call into a word, so one expected string fixes the order, the places and the
 * finger numbers together. Most tests use a fixture that pushes SDL events, dispatches once as for
 * one frame and compares what was heard; whatever was held back appears in a later call. The
 * fixture doesn't own its engine, so a test lifts its buttons and fingers and resets its switches
 * before it ends.
 */
#include "host/window/InputScript.h"
#include "support/HeadlessEngine.h"
#include "support/SdlEvents.h"

#include <gtest/gtest.h>

#include <SDL.h>

#include <functional>
#include <sstream>

using host::Key;
using host::TouchPhase;
using namespace support::sdl;

namespace {

// Writes down what it hears, a word for each event. "moved0(3,4<1,2)" is the finger 0, now at 3, 4 and before
// at 1, 2.
class Listener : public host::InputListener {
public:
    void onTouch(const host::Touch& touch) override
    {
        // The number of the phase is the index, so these words must keep the order of
        // host::TouchPhase.
        constexpr const char* phases[] = {"began", "moved", "ended", "cancelled"};
        heard << phases[int(touch.phase)] << touch.id << "(" << touch.position.x << ","
              << touch.position.y << "<" << touch.previous.x << "," << touch.previous.y << ") ";
        // Comes after the event is written down, so a test can change the listeners in the middle
        // of a call and still read what this one heard.
        if (then)
            then();
    }
    void onKey(Key key, bool pressed) override
    {
        heard << (pressed ? "press" : "release") << int(key) << " ";
    }
    void onText(const std::string& utf8) override { heard << "text:" << utf8 << " "; }
    void onMouseMove(host::Point place) override
    {
        heard << "hover(" << place.x << "," << place.y << ") ";
    }
    void onMouseButton(int button, bool pressed, host::Point) override
    {
        heard << "button" << button << (pressed ? "down " : "up ");
    }
    void onMouseWheel(int steps, host::Point) override { heard << "wheel" << steps << " "; }

    // Empties the stream as well, so each call gives what was heard since the last one.
    std::string take()
    {
        const std::string text = heard.str();
        heard.str("");
        return text;
    }

    std::function<void()> then;

private:
    std::ostringstream heard;
};

// A safeguard: in the game only the window listens, from the start to the end.
TEST(Input, ListenersComeAndGoWhileTheyListen)
{
    support::HeadlessEngine headless;
    host::Input input(headless.engine.view());
    Listener first;
    Listener second;
    Listener late;
    // Runs while the input is still telling its listeners. The second is removed before its turn
    // and hears nothing of this touch; the newcomer has to wait for the next event.
    first.then = [&] {
        input.remove(first);
        input.remove(second);
        input.add(late);
    };
    input.add(first);
    input.add(first); // once is enough
    input.add(second);

    input.touch(0, TouchPhase::began, {1, 2});
    EXPECT_EQ(first.take(), "began0(1,2<1,2) ");
    EXPECT_EQ(second.take(), "");
    EXPECT_EQ(late.take(), "");

    input.touch(0, TouchPhase::moved, {3, 4});
    EXPECT_EQ(first.take(), "");
    // The place before is 1, 2 although this listener was not told of it: the input remembers it
    // for the finger.
    EXPECT_EQ(late.take(), "moved0(3,4<1,2) ");
}

class WindowEvents : public testing::Test {
protected:
    WindowEvents()
    {
        // Members are initialised before this body, so the engine exists by now. Events left in
        // SDL's queue by its start or by an earlier test would otherwise be heard in the first
        // frame.
        SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
        headless.engine.input().add(listener);
    }
    // The listener dies with the fixture but the engine doesn't, so it must be taken out first.
    ~WindowEvents() override { headless.engine.input().remove(listener); }

    // What the game hears before the next frame.
    std::string heardOf(std::initializer_list<SDL_Event> events)
    {
        for (SDL_Event event : events)
            SDL_PushEvent(&event);
        // One dispatch is one frame. Events that must wait stay behind, so heardOf({}) lets a
        // frame pass and shows what was held back.
        headless.engine.dispatchEvents();
        return listener.take();
    }

    // Pixel 10, 20 is heard as 10.5, 79.5: the middle of the pixel, with y counted from below, 100
    // - 20.5 = 79.5.
    static SDL_Event left(Uint32 type) { return button(type, SDL_BUTTON_LEFT, 10, 20); }
    static SDL_Event right(Uint32 type) { return button(type, SDL_BUTTON_RIGHT, 10, 20); }

    Listener listener;
    support::HeadlessEngine& headless = support::HeadlessEngine::kept({100, 100});
};

// The move to 30, 40 comes with the press but is heard a frame later, and the release waits behind
// it. The end carries its own place, 50, 60, and a hover follows because the mouse is free again.
// The hover to 51, 60 then needs a fourth frame.
TEST_F(WindowEvents, TheLeftButtonIsAFingerThatMovesOnOnlyInTheNextFrame)
{
    EXPECT_EQ(
        heardOf({motion(0, 10, 20), left(SDL_MOUSEBUTTONDOWN), motion(SDL_BUTTON_LMASK, 30, 40)}),
        "hover(10.5,79.5) began0(10.5,79.5<10.5,79.5) ");
    EXPECT_EQ(heardOf({button(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, 50, 60), motion(0, 51, 60)}),
              "moved0(30.5,59.5<10.5,79.5) ");
    EXPECT_EQ(heardOf({}), "ended0(50.5,39.5<30.5,59.5) hover(50.5,39.5) ");
    EXPECT_EQ(heardOf({button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_MIDDLE, 1, 1),
                       motion(SDL_BUTTON_MMASK, 2, 2)}),
              "hover(51.5,39.5) button2down ");
    EXPECT_EQ(heardOf({button(SDL_MOUSEBUTTONUP, SDL_BUTTON_MIDDLE, 2, 2)}), "hover(2.5,97.5) ");
    EXPECT_EQ(heardOf({}), "button2up ");
}

// Five events arrive at once and take five frames. A game that looks at its buttons once a frame
// would miss a click whose press and release fell together.
TEST_F(WindowEvents, EachHalfOfAQuickClickGetsAFrameOfItsOwn)
{
    const std::string began = "began0(10.5,79.5<10.5,79.5) ";
    const std::string ended = "ended0(10.5,79.5<10.5,79.5) hover(10.5,79.5) ";
    EXPECT_EQ(heardOf({left(SDL_MOUSEBUTTONDOWN), left(SDL_MOUSEBUTTONUP),
                       left(SDL_MOUSEBUTTONDOWN), left(SDL_MOUSEBUTTONUP), motion(0, 1, 1)}),
              began);
    for (const std::string& next : {ended, began, ended, std::string("hover(1.5,98.5) ")})
        EXPECT_EQ(heardOf({}), next);
}

TEST_F(WindowEvents, AReleaseWaitsUntilTheMovementBeforeItIsSeen)
{
    heardOf({left(SDL_MOUSEBUTTONDOWN), finger(SDL_FINGERDOWN, 7000, 0, 0)});
    EXPECT_EQ(heardOf({motion(SDL_BUTTON_LMASK, 30, 40),
                       button(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, 30, 40)}),
              "moved0(30.5,59.5<10.5,79.5) ");
    // The end of the mouse's touch and the move of finger 1 share a frame, while the end of finger
    // 1 has to wait, because it follows a move of the same finger.
    EXPECT_EQ(heardOf({finger(SDL_FINGERMOTION, 7000, 1, 0), finger(SDL_FINGERUP, 7000, 1, 0)}),
              "ended0(30.5,59.5<30.5,59.5) hover(30.5,59.5) moved1(99.5,99.5<0.5,99.5) ");
    EXPECT_EQ(heardOf({}), "ended1(99.5,99.5<99.5,99.5) ");
}

TEST_F(WindowEvents, FastClicksOfAMovingMouseDoNotPileUp)
{
    heardOf({left(SDL_MOUSEBUTTONDOWN)});
    // The same movement and release as in the test above, but with a new press behind them. Now
    // both are heard in one frame and the press in the next. With a frame for each, quick clicks
    // would come in faster than they are told.
    EXPECT_EQ(heardOf({motion(SDL_BUTTON_LMASK, 30, 40),
                       button(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, 30, 40),
                       button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 30, 40)}),
              "moved0(30.5,59.5<10.5,79.5) ended0(30.5,59.5<30.5,59.5) hover(30.5,59.5) ");
    EXPECT_EQ(heardOf({}), "began0(30.5,59.5<30.5,59.5) ");
    heardOf({left(SDL_MOUSEBUTTONUP)});
}

// The game gives a finger up that reports nothing for 20 seconds.
TEST_F(WindowEvents, AMouseAndAFingerHeldStillKeepReporting)
{
    heardOf({left(SDL_MOUSEBUTTONDOWN), finger(SDL_FINGERDOWN, 7000, 0, 0)});
    std::string heard;
    // Nothing is pushed here, so the moves come from the engine itself, with the same place twice.
    // A second report within the 45 frames would fail the test as surely as none.
    for (int frame = 0; frame < 45; ++frame)
        heard += heardOf({});
    EXPECT_EQ(heard, "moved0(10.5,79.5<10.5,79.5) moved1(0.5,99.5<0.5,99.5) ");
    heardOf({left(SDL_MOUSEBUTTONUP), finger(SDL_FINGERUP, 7000, 0, 0)});
}

TEST_F(WindowEvents, APressThatLeavesThePictureStaysAtItsEdge)
{
    headless.engine.view().setDesignResolution(100, 50); // with 25 black rows above and below

    // Only the finger is held back: its whole movement is told, and the mouse hovers where it is.
    heardOf({button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 50, 50)});
    // Design y is 75 minus the middle of the row, so row 74 gives 0.5. Row 75 would give -0.5 and
    // is held at 0.5; the place before is shifted along with it, from 0.5 to 1.5, which keeps the
    // true step of -1.
    EXPECT_EQ(heardOf({motion(SDL_BUTTON_LMASK, 50, 74)}), "moved0(50.5,0.5<50.5,24.5) ");
    EXPECT_EQ(heardOf({motion(SDL_BUTTON_LMASK, 50, 75)}), "moved0(50.5,0.5<50.5,1.5) ");
    EXPECT_EQ(heardOf({motion(SDL_BUTTON_LMASK, 130, 95)}), "moved0(99.5,0.5<19.5,20.5) ");
    EXPECT_EQ(heardOf({motion(SDL_BUTTON_LMASK, -20, 5)}), "moved0(0.5,49.5<150.5,-40.5) ");
    // An end is put one point further out than the held moves, at -0.5 instead of 0.5, and so lies
    // outside the picture. The hover tells the true place.
    EXPECT_EQ(heardOf({button(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, -20, 5)}),
              "ended0(-0.5,50.5<-0.5,50.5) hover(-19.5,69.5) ");

    // One that begins outside is told as it is, until it comes in.
    EXPECT_EQ(heardOf({finger(SDL_FINGERDOWN, 7000, 1, 0)}), "began1(99.5,74.5<99.5,74.5) ");
    EXPECT_EQ(heardOf({finger(SDL_FINGERMOTION, 7000, 1, 1)}), "moved1(99.5,-24.5<99.5,74.5) ");
    EXPECT_EQ(heardOf({finger(SDL_FINGERMOTION, 7000, 1, 0.5f)}), "moved1(99.5,25<99.5,-24.5) ");
    // Having been inside, the finger is now held too. Its step from 25 to -24.5 is -49.5, so the
    // place before becomes 0.5 + 49.5 = 50.
    EXPECT_EQ(heardOf({finger(SDL_FINGERMOTION, 7000, 1, 1)}), "moved1(99.5,0.5<99.5,50) ");
    heardOf({finger(SDL_FINGERUP, 7000, 1, 1)});
    headless.engine.view().setDesignResolution(100, 100);
}

// The game wants one for its boost button, while the joystick on the screen steers.
TEST_F(WindowEvents, TheRightButtonBesideTheLeftIsAFingerInTheCornerWhereTheGameWantsOne)
{
    heardOf({left(SDL_MOUSEBUTTONDOWN)});
    EXPECT_EQ(heardOf({right(SDL_MOUSEBUTTONDOWN)}), "");
    EXPECT_EQ(heardOf({right(SDL_MOUSEBUTTONUP)}), "");

    headless.engine.input().setCornerFingerOn(true);
    // Finger 100 stands ten points from the right and the lower edge, not where the mouse is. It
    // lasts until the right button is released, so the left one can lift and press again
    // meanwhile.
    EXPECT_EQ(heardOf({right(SDL_MOUSEBUTTONDOWN)}), "began100(90,10<90,10) ");
    EXPECT_EQ(heardOf({left(SDL_MOUSEBUTTONUP)}), "ended0(10.5,79.5<10.5,79.5) hover(10.5,79.5) ");
    EXPECT_EQ(heardOf({left(SDL_MOUSEBUTTONDOWN)}), "began0(10.5,79.5<10.5,79.5) ");
    EXPECT_EQ(heardOf({right(SDL_MOUSEBUTTONUP)}), "ended100(90,10<90,10) ");
    heardOf({left(SDL_MOUSEBUTTONUP)});
    headless.engine.input().setCornerFingerOn(false);
}

// Such a tap pauses play.
TEST_F(WindowEvents, TheRightButtonAloneTapsWithThreeFingers)
{
    // The three fingers lift by themselves in the next frame, while the button is still down; its
    // release is then silent.
    EXPECT_EQ(heardOf({right(SDL_MOUSEBUTTONDOWN)}),
              "began101(10.5,79.5<10.5,79.5) began102(10.5,79.5<10.5,79.5) "
              "began103(10.5,79.5<10.5,79.5) ");
    EXPECT_EQ(heardOf({}), "ended101(10.5,79.5<10.5,79.5) ended102(10.5,79.5<10.5,79.5) "
                           "ended103(10.5,79.5<10.5,79.5) ");
    EXPECT_EQ(heardOf({right(SDL_MOUSEBUTTONUP)}), "");
}

TEST_F(WindowEvents, TheWheelCountsUpwards)
{
    SDL_Event wheel = {};
    wheel.type = SDL_MOUSEWHEEL;
    wheel.wheel.y = 2;
    EXPECT_EQ(heardOf({wheel}), "wheel2 ");
}

TEST_F(WindowEvents, FingersKeepTheirSmallNumbersAndLandOnlyInTheFrameAfterALift)
{
    // Finger 7000 landed in this frame, so its lift waits, and so does what stands behind it.
    // Finger 9000 gets the number 1 again, and has to land a frame after the old 1 was lifted, or
    // the two would be hard to tell apart.
    EXPECT_EQ(heardOf({finger(SDL_FINGERDOWN, 7000, 0, 0.5f), finger(SDL_FINGERDOWN, 8000, 1, 0.5f),
                       finger(SDL_FINGERUP, 7000, 0, 0.5f), finger(SDL_FINGERMOTION, 8000, 1, 0),
                       finger(SDL_FINGERDOWN, 9000, 0, 0)}),
              "began1(0.5,50<0.5,50) began2(99.5,50<99.5,50) ");
    EXPECT_EQ(heardOf({}), "ended1(0.5,50<0.5,50) moved2(99.5,99.5<99.5,50) ");
    EXPECT_EQ(heardOf({}), "began1(0.5,99.5<0.5,99.5) ");
    heardOf({finger(SDL_FINGERUP, 8000, 1, 0), finger(SDL_FINGERUP, 9000, 0, 0)});
}

TEST_F(WindowEvents, ALostFocusCancelsEveryTouch)
{
    heardOf({left(SDL_MOUSEBUTTONDOWN), finger(SDL_FINGERDOWN, 7000, 0, 0)});
    EXPECT_EQ(heardOf({window(SDL_WINDOWEVENT_FOCUS_LOST)}),
              "cancelled1(0.5,99.5<0.5,99.5) cancelled0(10.5,79.5<10.5,79.5) ");

    // They are still on the screen, but no longer the game's.
    EXPECT_EQ(heardOf({finger(SDL_FINGERMOTION, 7000, 1, 1), finger(SDL_FINGERUP, 7000, 1, 1),
                       left(SDL_MOUSEBUTTONUP)}),
              "");
    heardOf({window(SDL_WINDOWEVENT_FOCUS_GAINED)});
}

TEST_F(WindowEvents, KeysFollowTheLayoutAndDontRepeat)
{
    // The symbol decides where it names a known letter or sign, so the key in the place of Q that
    // types an a is a. For 0x430, a Cyrillic letter, the place decides instead: SDL_SCANCODE_F is
    // 9.
    const std::tuple<SDL_Scancode, SDL_Keycode, Key> cases[] = {
        {SDL_SCANCODE_A, SDLK_a, Key::a},
        {SDL_SCANCODE_Q, SDLK_a, Key::a}, // a French keyboard
        {SDL_SCANCODE_M, SDLK_COMMA, Key::comma},
        {SDL_SCANCODE_F, 0x430, Key(9)}, // a Russian one
        {SDL_SCANCODE_1, SDLK_AMPERSAND, Key::digit1},
        {SDL_SCANCODE_KP_1, SDLK_KP_1, Key::keypad1},
        {SDL_SCANCODE_RETURN, SDLK_RETURN, Key::enter},
        {SDL_SCANCODE_AC_BACK, SDLK_AC_BACK, Key::escape},
        {SDL_SCANCODE_RSHIFT, SDLK_RSHIFT, Key::rightShift},
    };
    for (const auto& [code, symbol, wanted] : cases) {
        const std::string number = std::to_string(int(wanted));
        EXPECT_EQ(heardOf({key(SDL_KEYDOWN, code, symbol), key(SDL_KEYDOWN, code, symbol, true),
                           key(SDL_KEYUP, code, symbol)}),
                  "press" + number + " release" + number + " ");
    }
    EXPECT_EQ(heardOf({key(SDL_KEYDOWN, SDL_SCANCODE_MEDIASELECT, SDLK_MEDIASELECT)}), "");
}

TEST_F(WindowEvents, OnlyHeldKeysThatEditATextRepeatAndOnlyInTextInput)
{
    const auto heardOfHeldKeys = [&] {
        return heardOf({key(SDL_KEYDOWN, SDL_SCANCODE_BACKSPACE, SDLK_BACKSPACE, true),
                        key(SDL_KEYDOWN, SDL_SCANCODE_LEFT, SDLK_LEFT, true),
                        key(SDL_KEYDOWN, SDL_SCANCODE_P, SDLK_p, true)});
    };
    host::Input& input = headless.engine.input();
    input.setTextInputOn(true);
    EXPECT_EQ(heardOfHeldKeys(), "press42 press80 "); // backspace and the left arrow
    input.setTextInputOn(false);
    EXPECT_EQ(heardOfHeldKeys(), "");
}

TEST_F(WindowEvents, AStoppedGameHearsTheRestLater)
{
    host::Engine& engine = headless.engine;
    // A stopped loop leaves events in the queue. If the release were dropped, the game would go on
    // taking the key as held.
    engine.stopFrameLoop();
    EXPECT_EQ(heardOf({key(SDL_KEYUP, SDL_SCANCODE_A, SDLK_a)}), "");
    engine.startFrameLoop();
    EXPECT_EQ(heardOf({}), "release4 ") << "the release of the key A was lost";
}

TEST(InputScript, PlaysEachEventBeforeItsFrame)
{
    support::HeadlessEngine headless({100, 100});
    Listener listener;
    headless.engine.input().add(listener);
    host::InputScript script;
    // The lines need not be in the order of their frames. A text runs to the end of its line, so
    // the space after Finn belongs to it and two spaces follow it in frame 5.
    EXPECT_EQ(script.parse("# a session\r\n"
                           "\n"
                           "  5 text  Käpt'n Finn \n"
                           "2 touch down 0 10 20\n"
                           "3 touch move 0 30 40\n"
                           "5 touch up 0 30 20\n"
                           "4 key down Left Shift\n"
                           "4 key up a\n"
                           "6 mouse 1 2\n"),
              std::nullopt);

    // Frame 3 is not played, yet its move is heard in frame 4, as play catches up with what is
    // due. Within a frame the order of the lines holds. Frame 7 shows that nothing is played
    // twice.
    const std::pair<int, const char*> frames[] = {
        {1, ""},
        {2, "began0(10.5,79.5<10.5,79.5) "},
        {4, "moved0(30.5,59.5<10.5,79.5) press225 release4 "},
        {5, "text:Käpt'n Finn  ended0(30.5,79.5<30.5,59.5) "},
        {6, "hover(1.5,97.5) "},
        {7, ""},
    };
    for (const auto& [frame, wanted] : frames) {
        script.play(frame, headless.engine.input(), headless.engine.view());
        EXPECT_EQ(listener.take(), wanted) << frame;
    }
}

TEST(InputScript, NamesItsBadLine)
{
    const char* lines[] = {
        "touch down 0 1 1",
        "0 touch down 0 1 1",
        "1 touch down 0 1",
        "1 touch down 0 1 1 1",
        "1 touch hold 0 1 1",
        "1 key down Finn",
        "1 key move A",
        "1 key down",
        "1 text",
        "1 wheel 3",
        "1 mouse 3",
        "1 mouse -1e38 3",
        "1 touch down 0 1 1e38",
        "1 touch down -1 1 1",
        "one key down A",
    };
    for (const char* line : lines) {
        // The comment in front makes the bad line the second, so the number in the complaint must
        // count comments too.
        const auto complaint = host::InputScript().parse(std::string("# first\n") + line + "\n");
        ASSERT_TRUE(complaint) << line << " is accepted";
        EXPECT_EQ(complaint->find("line 2: "), 0u) << *complaint;
        EXPECT_NE(complaint->find(line), std::string::npos) << *complaint;
    }
}

}
