#include "gui/input/Input.h"

#include "gui/input/DEvent.h"
#include "gui/input/RumbleTracker.h"
#include "platform/KEvent.h"
#include "support/GameStep.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

using BGUI::DEvent;
using BGUI::Input;

// The grave accent opens the console. The game has a number of its own for it.
TEST(Input, TheGameAndThePlatformNumberKeysAlikeButForTheGraveAccent)
{
    for (int key = 0; key <= 100; ++key)
        if (key != keyGrave) {
            EXPECT_EQ(Input::keyToSDK(key), key);
            EXPECT_EQ(Input::keyFromSDK(key), key);
        }
    EXPECT_EQ(Input::keyToSDK(Input::graveKey), keyGrave);
    EXPECT_EQ(Input::keyFromSDK(keyGrave), Input::graveKey);
    constexpr int noKey = -1;
    for (const int unknown : {-1, int(keyGrave), Input::graveKey + 1})
        EXPECT_EQ(Input::keyToSDK(unknown), noKey) << unknown;
    EXPECT_EQ(Input::keyFromSDK(120), noKey);
}

// A safeguard: the game asks only for keys that exist, and no game pad is read.
TEST(Input, KeysAndPadButtonsThatDoNotExistAreNotPressed)
{
    support::Toolkit toolkit;
    const Input& input = Input::instance();
    toolkit.input().key(host::Key::grave, true);
    EXPECT_TRUE(input.isDown(Input::graveKey));
    for (const int key : {int(keyGrave), -1, Input::graveKey + 1, 5000})
        EXPECT_FALSE(input.isDown(key)) << key;
    toolkit.input().key(host::Key::grave, false);

    EXPECT_FALSE(input.joyButtonDown(0, 14));
    EXPECT_FALSE(input.joyButtonJustPressed(2, 0));
    EXPECT_FALSE(input.joyButtonJustReleased(-1, -1));
    EXPECT_EQ(input.joyX(0), 0);
}

TEST(Input, AClickShorterThanAnUpdateIsSeen)
{
    support::Toolkit toolkit;
    Input& input = Input::instance();
    input.messageLeftMouseDown();
    input.messageLeftMouseUp();
    toolkit.step();
    EXPECT_TRUE(input.leftButton);
    toolkit.step();
    EXPECT_FALSE(input.leftButton);
}

// Each update takes one change. After a pause, a long queue of old ones would play on for a while.
TEST(Input, OldClicksAreForgottenWhenTheyPileUp)
{
    support::Toolkit toolkit;
    Input& input = Input::instance();
    for (int i = 0; i < 8; ++i)
        input.messageLeftMouseDown();
    toolkit.step(2);
    EXPECT_FALSE(input.leftButton) << "an old press is still carried out";
}

// The game's windows hear of the platform's events in this form.
TEST(DEvent, KeepsOnlyWhatBelongsToItsType)
{
    support::Toolkit toolkit;
    toolkit.input().key(host::Key::rightShift, true);

    struct Case {
        const char* name;
        KEvent platform;
        int type;
        int key = 0;
        int button = 0;
    };
    const Case cases[] = {
        {"wheel up", {.type = eventWheel, .wheelDelta = 1}, DEvent::wheelUp},
        {"wheel down", {.type = eventWheel, .wheelDelta = -3}, DEvent::wheelDown},
        {"wheel at rest", {.type = eventWheel}, DEvent::none},
        {"button 3", {.type = eventButtonPressed, .mouseButton = 3}, DEvent::buttonPressed, 0, 3},
        {"unknown button", {.type = eventButtonPressed, .mouseButton = 4}, DEvent::buttonPressed},
        {"move", {.type = eventPointerMoved, .mouseButton = 1}, DEvent::pointerMoved},
        {"key", {.type = eventKeyPressed, .key = keyGrave}, DEvent::keyPressed, Input::graveKey},
        {"character", {.type = eventCharacter, .key = keyGrave}, DEvent::characterTyped},
        {"unused type", {.type = 12}, DEvent::unknown},
        {"negative type", {.type = -7}, DEvent::unknown},
        {"large type", {.type = 100000}, DEvent::unknown},
    };
    for (const Case& expected : cases) {
        const DEvent event(expected.platform);
        EXPECT_EQ(event.type, expected.type) << expected.name;
        EXPECT_EQ(event.key, expected.key) << expected.name;
        EXPECT_EQ(event.mouseButton, expected.button) << expected.name;
        EXPECT_TRUE(event.shift);
        EXPECT_FALSE(event.control);
    }
    toolkit.input().key(host::Key::rightShift, false);
}

// Some keyboards send it for the backspace key.
TEST(DEvent, TheDeleteCharacterIsABackspace)
{
    constexpr int backspace = 8, deleteCharacter = 127;
    EXPECT_EQ(DEvent({.type = eventCharacter, .character = deleteCharacter}).character, backspace);
}

// A safeguard: the platform sends no other phases than a beginning, a move and an end.
TEST(DEvent, AnUnknownTouchPhaseCountsAsABeginning)
{
    EXPECT_EQ(DEvent({.type = eventTouch, .touchPhase = 9, .touchX = 5}).touchPhase, 0);
}

// The platform and the toolkit number the ways to hold a device differently.
TEST(DEvent, TranslatesTheNumbersOfOrientations)
{
    for (const auto& [platform, expected] :
         {std::pair{0, 2}, {1, 0}, {2, 3}, {3, 1}, {-1, 4}, {17, 4}})
        EXPECT_EQ(DEvent({.type = eventOrientation, .auxValue = platform}).orientation, expected);
}

// For game pads.
TEST(RumbleTracker, OverlappingRumblesAddUpToFullStrengthAtMost)
{
    const support::GameStep step(0.25);
    BGUI::RumbleTracker rumble;
    EXPECT_EQ(rumble.update(), 0);
    rumble.addRumble(0.7, 0.25); // for one step
    rumble.addRumble(0.5, 1);
    rumble.addRumble(-3, 1); // nonsense
    EXPECT_EQ(rumble.update(), 1) << "the short one doesn't last for its step";
    EXPECT_EQ(rumble.update(), 0.5) << "the short one lasts too long";
}
