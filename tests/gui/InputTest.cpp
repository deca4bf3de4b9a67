#include "gui/input/Input.h"

#include "gui/input/DEvent.h"
#include "gui/input/RumbleTracker.h"
#include "platform/KEvent.h"
#include "support/GameStep.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

using BGUI::DEvent;
using BGUI::Input;

TEST(Input, TheGameAndThePlatformNumberKeysAlikeButForTheGraveAccent)
{
    for (int key = 0; key <= 100; ++key)
        if (key != keyGrave) {
            EXPECT_EQ(Input::keyToSDK(key), key);
            EXPECT_EQ(Input::keyFromSDK(key), key);
        }
    EXPECT_EQ(Input::keyToSDK(Input::graveKey), keyGrave);
    EXPECT_EQ(Input::keyFromSDK(keyGrave), Input::graveKey);
    for (const int none : {-1, int(keyGrave), Input::graveKey + 1})
        EXPECT_EQ(Input::keyToSDK(none), -1) << none;
    EXPECT_EQ(Input::keyFromSDK(120), -1);
}

TEST(Input, WhatIsOutsideTheTablesIsNotPressed)
{
    support::Toolkit toolkit;
    const Input& input = Input::instance();
    toolkit.input().key(host::Key::grave, true);
    EXPECT_TRUE(input.isDown(101));
    for (const int key : {88, -1, 102, 5000})
        EXPECT_FALSE(input.isDown(key)) << key;
    toolkit.input().key(host::Key::grave, false);

    EXPECT_FALSE(input.joyButtonDown(0, 14));
    EXPECT_FALSE(input.joyButtonJustPressed(2, 0));
    EXPECT_FALSE(input.joyButtonJustReleased(-1, -1));
    EXPECT_EQ(input.joyX(0), 0);
}

// A click that is shorter than an update is seen all the same.
TEST(Input, TakesOverOneButtonChangeAnUpdateAndNoneWhenTheyPileUp)
{
    support::Toolkit toolkit;
    Input& input = Input::instance();
    input.messageLeftMouseDown();
    input.messageLeftMouseUp();
    toolkit.step();
    EXPECT_TRUE(input.leftButton);
    toolkit.step();
    EXPECT_FALSE(input.leftButton);

    for (int i = 0; i < 8; ++i)
        input.messageLeftMouseDown();
    toolkit.step(2);
    EXPECT_FALSE(input.leftButton);
}

TEST(DEvent, TakesOverWhatBelongsToItsType)
{
    support::Toolkit toolkit;
    toolkit.input().key(host::Key::rightShift, true);

    struct Case {
        KEvent platform;
        int type;
        int key = 0;
        int button = 0;
    };
    const Case cases[] = {
        {{.type = eventWheel, .wheelDelta = 1}, DEvent::wheelUp},
        {{.type = eventWheel, .wheelDelta = -3}, DEvent::wheelDown},
        {{.type = eventWheel}, DEvent::none},
        {{.type = eventButtonPressed, .mouseButton = 3}, DEvent::buttonPressed, 0, 3},
        {{.type = eventButtonPressed, .mouseButton = 4}, DEvent::buttonPressed},
        {{.type = eventPointerMoved, .mouseButton = 1}, DEvent::pointerMoved},
        {{.type = eventKeyPressed, .key = keyGrave}, DEvent::keyPressed, 101},
        {{.type = eventCharacter, .key = keyGrave}, DEvent::characterTyped},
        {{.type = 12}, DEvent::unknown},
        {{.type = -7}, DEvent::unknown},
        {{.type = 100000}, DEvent::unknown},
    };
    for (const Case& expected : cases) {
        const DEvent event(expected.platform);
        EXPECT_EQ(event.type, expected.type) << expected.platform.type;
        EXPECT_EQ(event.key, expected.key) << expected.platform.type;
        EXPECT_EQ(event.mouseButton, expected.button) << expected.platform.type;
        EXPECT_TRUE(event.shift);
        EXPECT_FALSE(event.control);
    }
    toolkit.input().key(host::Key::rightShift, false);
}

TEST(DEvent, TranslatesCharactersTouchesAndOrientations)
{
    constexpr int backspace = 8, deleteCharacter = 127;
    EXPECT_EQ(DEvent({.type = eventCharacter, .character = deleteCharacter}).character, backspace);
    EXPECT_EQ(DEvent({.type = eventTouch, .touchPhase = 9, .touchX = 5}).touchPhase, 0);
    for (const auto& [platform, expected] :
         {std::pair{0, 2}, {1, 0}, {2, 3}, {3, 1}, {-1, 4}, {17, 4}})
        EXPECT_EQ(DEvent({.type = eventOrientation, .auxValue = platform}).orientation, expected);
}

TEST(RumbleTracker, AddsUpWhatLasts)
{
    const support::GameStep step(0.25);
    BGUI::RumbleTracker rumble;
    EXPECT_EQ(rumble.update(), 0);
    rumble.addRumble(0.7, 0.25);
    rumble.addRumble(0.5, 1);
    rumble.addRumble(-3, 1);
    EXPECT_EQ(rumble.update(), 1) << "its last moment doesn't count";
    EXPECT_EQ(rumble.update(), 0.5);
}
