#include "host/InputScript.h"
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

// Writes down what it hears, a word for each event.
class Listener : public host::InputListener {
public:
    void onTouch(const host::Touch& touch) override
    {
        constexpr const char* phases[] = {"began", "moved", "ended", "cancelled"};
        heard << phases[int(touch.phase)] << touch.id << "(" << touch.position.x << ","
              << touch.position.y << "<" << touch.previous.x << "," << touch.previous.y << ") ";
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

TEST(Input, ListenersComeAndGoWhileTheyListen)
{
    host::Input input;
    Listener first;
    Listener second;
    Listener late;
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
    EXPECT_EQ(late.take(), "moved0(3,4<1,2) ");
}

class WindowEvents : public testing::Test {
protected:
    WindowEvents()
    {
        SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
        headless.engine.input().add(listener);
    }
    ~WindowEvents() override { headless.engine.input().remove(listener); }

    // What the game hears before the next frame.
    std::string heardOf(std::initializer_list<SDL_Event> events)
    {
        for (SDL_Event event : events)
            SDL_PushEvent(&event);
        headless.engine.dispatchEvents();
        return listener.take();
    }

    static SDL_Event left(Uint32 type) { return button(type, SDL_BUTTON_LEFT, 10, 20); }
    static SDL_Event right(Uint32 type) { return button(type, SDL_BUTTON_RIGHT, 10, 20); }

    Listener listener;
    support::HeadlessEngine& headless = support::HeadlessEngine::kept({100, 100});
};

TEST_F(WindowEvents, TheLeftButtonIsAFingerThatMovesOnOnlyInTheNextFrame)
{
    EXPECT_EQ(
        heardOf({motion(0, 10, 20), left(SDL_MOUSEBUTTONDOWN), motion(SDL_BUTTON_LMASK, 30, 40)}),
        "hover(10,80) began0(10,80<10,80) ");
    EXPECT_EQ(heardOf({button(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, 50, 60), motion(0, 51, 60)}),
              "moved0(30,60<10,80) ended0(50,40<30,60) ");
    EXPECT_EQ(heardOf({button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_MIDDLE, 1, 1),
                       motion(SDL_BUTTON_MMASK, 2, 2)}),
              "hover(51,40) button2down ");
    EXPECT_EQ(heardOf({button(SDL_MOUSEBUTTONUP, SDL_BUTTON_MIDDLE, 2, 2)}),
              "hover(2,98) button2up ");
}

TEST_F(WindowEvents, EachHalfOfAQuickClickGetsAFrameOfItsOwn)
{
    EXPECT_EQ(heardOf({left(SDL_MOUSEBUTTONDOWN), left(SDL_MOUSEBUTTONUP),
                       left(SDL_MOUSEBUTTONDOWN), left(SDL_MOUSEBUTTONUP), motion(0, 1, 1)}),
              "began0(10,80<10,80) ");
    for (const char* next :
         {"ended0(10,80<10,80) ", "began0(10,80<10,80) ", "ended0(10,80<10,80) ", "hover(1,99) "})
        EXPECT_EQ(heardOf({}), next);
}

TEST_F(WindowEvents, AMouseHeldStillKeepsReporting)
{
    heardOf({left(SDL_MOUSEBUTTONDOWN)});
    std::string heard;
    for (int frame = 0; frame < 45; ++frame)
        heard += heardOf({});
    EXPECT_EQ(heard, "moved0(10,80<10,80) ");
    heardOf({left(SDL_MOUSEBUTTONUP)});
}

TEST_F(WindowEvents, TheRightButtonBesideTheLeftIsAFingerInTheCorner)
{
    heardOf({left(SDL_MOUSEBUTTONDOWN)});
    EXPECT_EQ(heardOf({right(SDL_MOUSEBUTTONDOWN)}), "began100(90,10<90,10) ");
    EXPECT_EQ(heardOf({right(SDL_MOUSEBUTTONUP)}), "ended100(90,10<90,10) ");
    heardOf({right(SDL_MOUSEBUTTONDOWN)});
    EXPECT_EQ(heardOf({left(SDL_MOUSEBUTTONUP)}), "ended100(90,10<90,10) ended0(10,80<10,80) ");
    EXPECT_EQ(heardOf({right(SDL_MOUSEBUTTONUP)}), "");
}

TEST_F(WindowEvents, TheRightButtonAloneTapsWithThreeFingers)
{
    EXPECT_EQ(heardOf({right(SDL_MOUSEBUTTONDOWN)}),
              "began101(10,80<10,80) began102(10,80<10,80) began103(10,80<10,80) ");
    EXPECT_EQ(heardOf({}), "ended101(10,80<10,80) ended102(10,80<10,80) ended103(10,80<10,80) ");
    EXPECT_EQ(heardOf({right(SDL_MOUSEBUTTONUP)}), "");
}

TEST_F(WindowEvents, FingersKeepTheirSmallNumbers)
{
    EXPECT_EQ(
        heardOf({finger(SDL_FINGERDOWN, 7000, 0.1f, 0.5f), finger(SDL_FINGERDOWN, 8000, 0.2f, 0.5f),
                 finger(SDL_FINGERUP, 7000, 0.1f, 0.5f), finger(SDL_FINGERMOTION, 8000, 0.3f, 0.5f),
                 finger(SDL_FINGERDOWN, 9000, 0.4f, 0.5f)}),
        "began1(10,50<10,50) began2(20,50<20,50) ");
    EXPECT_EQ(heardOf({}), "ended1(10,50<10,50) moved2(30,50<20,50) began1(40,50<40,50) ");
}

TEST_F(WindowEvents, KeysFollowTheLayoutAndDontRepeat)
{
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
    input.showTextInput(true);
    EXPECT_EQ(heardOfHeldKeys(), "press42 press80 ");
    input.showTextInput(false);
    EXPECT_EQ(heardOfHeldKeys(), "");
}

TEST_F(WindowEvents, AStoppedGameHearsTheRestLater)
{
    host::Engine& engine = headless.engine;
    engine.stopFrameLoop();
    EXPECT_EQ(heardOf({key(SDL_KEYUP, SDL_SCANCODE_A, SDLK_a)}), "");
    engine.startFrameLoop();
    EXPECT_EQ(heardOf({}), "release4 ");
}

TEST(InputScript, PlaysEachEventBeforeItsFrame)
{
    support::HeadlessEngine headless({100, 100});
    Listener listener;
    headless.engine.input().add(listener);
    host::InputScript script;
    EXPECT_EQ(script.parse("# a session\r\n"
                           "\n"
                           "  5 text  Käpt'n Finn \n"
                           "2 touch down 0 10 20\n"
                           "3 touch move 0 30 20.5\n"
                           "5 touch up 0 30 20\n"
                           "4 key down Left Shift\n"
                           "4 key up a\n"
                           "6 mouse 1 2\n"),
              std::nullopt);

    const std::pair<int, const char*> frames[] = {
        {1, ""},
        {2, "began0(10,80<10,80) "},
        {4, "moved0(30,79.5<10,80) press225 release4 "},
        {5, "text:Käpt'n Finn  ended0(30,80<30,79.5) "},
        {6, "hover(1,98) "},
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
        const auto complaint = host::InputScript().parse(std::string("# first\n") + line + "\n");
        ASSERT_TRUE(complaint) << line;
        EXPECT_EQ(complaint->find("line 2: "), 0u) << *complaint;
        EXPECT_NE(complaint->find(line), std::string::npos) << *complaint;
    }
}

}
