/*
 * Feeds platform events into the toolkit and turns the state of the pointer into window messages.
 * An event first updates the input state or the touch tracker, then goes at once to the open
 * console or down the window tree, and last to the game. The pointer's messages take another path:
 * once an update, sendPointerMessages() compares the pointer with that of the update before, so a
 * press, release, entry or exit is a difference between two updates.
 */
#include "core/time/Timer.h"
#include "gui/GameServices.h"
#include "gui/Manager.h"
#include "gui/Window.h"
#include "gui/WindowKeeper.h"
#include "gui/input/Input.h"
#include "gui/input/MultiTouchTracker.h"
#include "platform/KEvent.h"

namespace BGUI {

namespace {

// Only records the change in Input; the windows hear of the left button when the next update reads
// it from there. Buttons other than 1 to 3 are ignored.
void tellButton(const DEvent& event)
{
    Input& input = Input::instance();
    const bool pressed = event.type == DEvent::buttonPressed;
    if (event.mouseButton == 1)
        pressed ? input.messageLeftMouseDown() : input.messageLeftMouseUp();
    else if (event.mouseButton == 2)
        pressed ? input.messageRightMouseDown() : input.messageRightMouseUp();
    else if (event.mouseButton == 3)
        pressed ? input.messageMiddleMouseDown() : input.messageMiddleMouseUp();
}

}

bool managerCallbackFuncTSL(KEvent* event)
{
    DEvent toolkitEvent(*event);
    managerCallbackFunc(toolkitEvent);
    // True even for an event that was dropped because the manager is missing or exiting.
    return true;
}

void managerCallbackFunc(DEvent& event)
{
    Manager* manager = Manager::existing();
    if (!manager || manager->isExiting())
        return;

    const WindowKeeper keeper;
    Input& input = Input::instance();
    switch (event.type) {
    case DEvent::buttonReleased:
    case DEvent::buttonPressed:
        tellButton(event);
        break;
    case DEvent::keyPressed:
        // Tab and 1 together. The digit that is typed along with it is held back by
        // isCommandKeyDown().
        if (input.isDown(keyTab) && event.key == keyDigit0 + 1)
            manager->toggleShowFramerate();
        break;
    case DEvent::pauseRequest:
        manager->pauseIfInGameWindow();
        break;
    case DEvent::touched:
        MultiTouchTracker::instance().touchMessage(event);
        break;
    case DEvent::accelerated:
        input.accelX = event.accelX;
        input.accelY = event.accelY;
        input.accelZ = event.accelZ;
        break;
    default:
        break;
    }

    // After the switch, so that a window that asks Input in its handler finds this event already
    // counted.
    manager->messageCallback(event);
    if (gameServices.frame)
        gameServices.frame->gameEvent(event);
}

void Manager::messageCallback(DEvent& event)
{
    constexpr std::size_t touchesKept = 10;
    // Moves are left out, or one long drag would push out all other touches. When ten are kept,
    // the oldest goes before the eleventh is added.
    if (event.type == DEvent::touched && event.touchPhase != DEvent::touchMoved) {
        if (recentTouchEvents.size() >= touchesKept)
            recentTouchEvents.pop_front();
        recentTouchEvents.push_back({Timer::instance().getTotalTime(), event});
    }

    // Only the character is dropped. The key press is an event of its own and still gets through,
    // and the game's hook receives both.
    if (event.type == DEvent::characterTyped && isCommandKeyDown())
        return;
    // An open console takes every event that arrives here. Pointer messages don't come this way
    // and still reach the windows.
    if (getConsolePromptOpen())
        gameServices.console->messageCallback(event);
    else
        root->messageCallback(event);
}

// The character that comes with a command is not meant for any text field: that of the console's own
// key, and the digits that Tab turns into commands.
bool Manager::isCommandKeyDown() const
{
    const Input& input = Input::instance();
    return input.isDown(keyTab) || (consoleKeyUsed && input.isDown(Input::graveKey));
}

void Manager::pauseIfInGameWindow()
{
    if (gameWindow && gameWindow->isVisible() && gameServices.play)
        gameServices.play->pausePlay();
}

bool Manager::contains(int x, int y)
{
    // The right and bottom edges lie outside: on 800 by 600 pixels, 799, 599 is on the screen and
    // 800, 599 is not.
    return x >= 0 && x < getWidth() && y >= 0 && y < getHeight();
}

Manager::Pointer Manager::readPointer() const
{
    const Input& input = Input::instance();
    return {input.getMouseX(), input.getMouseY(), input.isLeftMouseButtonDown()};
}

void Manager::sendPointerMessages()
{
    // Read once, so that all five checks judge the same position and button. previousPointer stays
    // as it is until the end of update().
    pointer = readPointer();
    mouseCursor.setPos(pointer.x, pointer.y);
    mouseCursor.update();

    checkMousePressMessage();
    checkMouseReleaseMessage();
    checkMouseDragMoveMessages();
    checkMouseEnterMessage();
    checkMouseExitMessage();
}

void Manager::checkMousePressMessage()
{
    // A press that begins off the screen is not made up for when the held pointer comes in,
    // because previousPointer.button is true by then.
    if (pointer.button && !previousPointer.button && pointer.isOnScreen())
        root->messageMousePressed(pointer.x, pointer.y, 1);
}

void Manager::checkMouseReleaseMessage()
{
    if (pointer.button || !previousPointer.button || !root->isMouseDownIn())
        return;
    if (pointer.isOnScreen())
        root->messageMouseReleased(pointer.x, pointer.y, 1);
    else
        root->messageMouseReleasedOut(pointer.x, pointer.y, 1);
}

void Manager::checkMouseDragMoveMessages()
{
    const bool moved = getMouseDeltaX() != 0 || getMouseDeltaY() != 0;
    // A drag is sent in each update while the button is held, even at rest, where `moved` is
    // false, and it goes on beyond the screen's edge. Plain moves stop at the edge.
    if (pointer.button) {
        if (root->isMouseDownIn())
            root->messageMouseDrag(pointer.x, pointer.y, 1, moved);
    } else if (pointer.isOnScreen()) {
        root->messageMouseMove(pointer.x, pointer.y, 0, moved);
    }
}

void Manager::checkMouseEnterMessage()
{
    if (pointer.isOnScreen() && !previousPointer.isOnScreen())
        root->messageMouseEnter(pointer.x, pointer.y, pointer.button);
}

void Manager::checkMouseExitMessage()
{
    // The coordinates sent are the new ones, which lie outside the screen.
    if (!pointer.isOnScreen() && previousPointer.isOnScreen())
        root->messageMouseExit(pointer.x, pointer.y, pointer.button);
}

}
