/*
 * Turns dice rolls into touches, keys, mouse events and tilts for the game's input. Touches go
 * through one method, which also records in `fingers` where each finger is down, and `heldKeys`
 * does the same for keys. Later calls read these records to decide what may follow, so a finger
 * moves or lifts only after it came down. A call to fidget() gives each finger one event at most,
 * and the caller steps the game between calls.
 */
#include "soak/Monkey.h"

#include "gui/buttons/Button.h"

namespace soak {

using host::Key;
using host::TouchPhase;

namespace {

constexpr int firstFingerId = 3; // the pilots have those below

void findButtons(const BGUI::Window& window, std::vector<const BGUI::Window*>& buttons)
{
    // Leaves out the whole subtree, so a visible button in a hidden window isn't found.
    if (!window.isVisible())
        return;
    if (dynamic_cast<const BGUI::Button*>(&window))
        buttons.push_back(&window);
    for (const BGUI::Window* child : window.getChildren())
        findButtons(*child, buttons);
}

}

void Monkey::fidget()
{
    for (int i = 0; i < std::ssize(fingers); ++i)
        moveFinger(i);
    if (dice.oneIn(12))
        useKeyboard();
    if (dice.oneIn(40))
        useMouse();
    if (dice.oneIn(10))
        tilt();
}

// Each finger is used less than the one before it.
void Monkey::moveFinger(int index)
{
    constexpr int longestMove = 60; // pixels

    const std::optional<host::Point> point = fingers[index];
    if (!point) {
        // The shift makes later fingers rarer: for index 0 to 4 the odds are one in 8, 16, 64, 128
        // and 512.
        if (dice.oneIn(8 << (index * 3 / 2)))
            touch(index, TouchPhase::began, anywhere());
    } else if (dice.oneIn(15)) {
        touch(index, dice.oneIn(10) ? TouchPhase::cancelled : TouchPhase::ended, *point);
    } else if (dice.oneIn(3)) {
        touch(index, TouchPhase::moved,
              {point->x + float(dice.between(-longestMove, longestMove)),
               point->y + float(dice.between(-longestMove, longestMove))});
    }
}

void Monkey::useKeyboard()
{
    constexpr Key usual[] = {Key::enter, Key::escape, Key::space, Key::tab,  Key::backspace,
                             Key::left,  Key::right,  Key::up,    Key::down, Key::leftShift};
    constexpr const char* texts[] = {"a", "Z", " ", "7", "<", "&", "%s", "/", "ß", "魚"};

    // The check for empty comes first, since the next line dereferences begin().
    const bool releases = !heldKeys.empty() && !dice.oneIn(3);
    const Key key = releases        ? *heldKeys.begin()
                    : dice.oneIn(2) ? dice.pick(usual)
                                    : Key(dice.between(1, 255));
    // Toggles the key: erase() returns 0 if it wasn't held, so this is a press. A random key that
    // is already held gets released instead.
    const bool isPressed = heldKeys.erase(key) == 0;
    if (isPressed)
        heldKeys.insert(key);
    game.input().key(key, isPressed);
    if (isPressed && dice.oneIn(2))
        game.type(dice.pick(texts));
}

void Monkey::useMouse()
{
    const host::Point point = anywhere();
    game.input().mouseMove(point);
    if (dice.oneIn(3))
        game.input().mouseWheel(dice.between(-3, 3), point);
}

void Monkey::tilt()
{
    std::array<float, 3> force;
    for (float& part : force)
        part = float(dice.between(-4, 4)) / 4;
    game.input().acceleration(force[0], force[1], force[2]);
}

void Monkey::pressButton()
{
    std::vector<const BGUI::Window*> buttons;
    findButtons(game.root(), buttons);
    if (buttons.empty())
        return;

    const BGUI::Window& button = *dice.pick(buttons);
    press(
        BGUI::Vector2d(button.getLeft() + button.getRight(), button.getTop() + button.getBottom()) /
        2);
}

void Monkey::press(const BGUI::Vector2d& pixel)
{
    // Touches count y from the bottom: on a display 768 high, pixel y 100 becomes 668.
    touch(0, TouchPhase::began, {float(pixel.x), float(BGUI::display.height - pixel.y)});
}

void Monkey::letGo()
{
    for (int i = 0; i < std::ssize(fingers); ++i) {
        if (fingers[i])
            touch(i, TouchPhase::ended, *fingers[i]);
    }
    // Empties the set before the loop, which runs over the old content.
    for (const Key key : std::exchange(heldKeys, {}))
        game.input().key(key, false);
}

void Monkey::touch(int index, TouchPhase phase, host::Point point)
{
    // A cancelled finger is up too, so its slot becomes free for a new touch.
    const bool isDown = phase == TouchPhase::began || phase == TouchPhase::moved;
    fingers[index] = isDown ? std::optional(point) : std::nullopt;
    game.input().touch(firstFingerId + index, phase, point);
}

// Includes the bars beside the picture, in a window of another shape.
host::Point Monkey::anywhere()
{
    constexpr int bar = 30; // pixels

    return {float(dice.between(-bar, BGUI::display.width + bar)),
            float(dice.between(-bar, BGUI::display.height + bar))};
}

}
