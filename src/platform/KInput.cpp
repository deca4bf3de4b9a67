/*
 * Tracks keys and pointer in static state and translates the host's key codes to portable ones.
 * Key messages pass through getTSLKey, a lookup in a table built at compile time from a list of
 * runs, and set or clear one bit that isPressed reads. Pointer messages store the position and the
 * left button. A wheel value waits until getWheelValue takes it.
 */
#include "platform/KInput.h"

#include <array>
#include <bitset>
#include <utility>

using host::Key;

namespace {

// Runs of keys whose host and portable codes both ascend in steps of one.
struct Run {
    Key first;
    int portable;
    int length = 1;
};

// Host keys may share a portable code, as enter and keypadEnter do; isPressed then sees them as
// one key. The f1 entry covers twelve keys, 10 to 21. Zero has a run of its own, so nothing relies
// on the host placing digit1 right after digit0.
constexpr Run runs[] = {
    {Key::left, keyLeft},
    {Key::up, keyUp},
    {Key::down, keyDown},
    {Key::right, keyRight},
    {Key::space, keySpace},
    {Key::leftShift, keyLeftShift},
    {Key::rightShift, keyRightShift},
    {Key::enter, keyEnter},
    {Key::keypadEnter, keyEnter},
    {Key::rightControl, keyRightControl},
    {Key::leftControl, keyLeftControl},
    {Key::f1, keyF1, 12},
    {Key::backspace, keyBackspace},
    {Key::tab, keyTab},
    {Key::escape, keyEscape},
    {Key::a, keyA, 26},
    {Key::digit0, keyDigit0},
    {Key::digit1, keyDigit0 + 1, 9},
    {Key::keypad0, keyKeypad0},
    {Key::keypad1, keyKeypad0 + 1, 9},
    {Key::keypadMultiply, keyKeypadMultiply},
    {Key::keypadPlus, keyPlus},
    {Key::minus, keyMinus},
    {Key::keypadMinus, keyMinus},
    {Key::period, keyPeriod},
    {Key::keypadPeriod, keyPeriod},
    {Key::keypadDivide, keyKeypadDivide},
    {Key::menu, keyMenu},
    {Key::numLock, keyNumLock},
    {Key::scrollLock, keyScrollLock},
    {Key::grave, keyGrave},
    {Key::end, keyEnd},
    {Key::home, keyHome},
    {Key::del, keyDelete},
    {Key::insert, keyInsert},
};

// Filled with keyNone first, since a leftover 0 would read as keyLeft. Each code fits a byte,
// keyNone being the largest at 100. A run reaching past entry 255 would fail to compile.
constexpr auto portableKeys = [] {
    std::array<std::uint8_t, 256> portable{};
    portable.fill(keyNone);
    for (const Run& run : runs)
        for (int i = 0; i < run.length; ++i)
            portable[static_cast<int>(run.first) + i] = static_cast<std::uint8_t>(run.portable + i);
    return portable;
}();

// One bit for each code from 0 to 99. keyNone, 100, lies past the end and must be ruled out before
// indexing.
std::bitset<keyNone> held;

void setHeld(Key key, bool isHeld)
{
    const int portable = KInput::getTSLKey(static_cast<long>(key));
    if (portable != keyNone)
        held[portable] = isHeld;
}

}

void KInput::initialize(KWindow*)
{
    held.reset();
}

void KInput::messageKeyPressed(Key key)
{
    setHeld(key, true);
}

void KInput::messageKeyReleased(Key key)
{
    setHeld(key, false);
}

void KInput::onMouseMove(int x, int y)
{
    mouseX = x;
    mouseY = y;
}

void KInput::onMouseDown(int x, int y)
{
    onMouseMove(x, y);
    leftMouseDown = true;
}

void KInput::onMouseUp(int x, int y)
{
    onMouseMove(x, y);
    leftMouseDown = false;
}

EKeyboardLayout KInput::getTSLKey(long nativeKey)
{
    const bool isKnown = nativeKey >= 0 && nativeKey < static_cast<long>(portableKeys.size());
    return isKnown ? static_cast<EKeyboardLayout>(portableKeys[nativeKey]) : keyNone;
}

char KInput::getCharacterFromTSLKey(int key, bool shift, bool& hasCharacter)
{
    constexpr int keyComma = 84; // no key of this platform reports these two
    constexpr int keyFullStop = 86;
    constexpr const char* shiftedDigits = ")!@#$%^&*(";

    hasCharacter = true;
    if (key == keySpace)
        return ' ';
    if (key == keyBackspace)
        return '\b';
    // With shift, key 27 gives 'A' + 27 - 25 = 'C'.
    if (key >= keyA && key < keyA + 26)
        return static_cast<char>((shift ? 'A' : 'a') + key - keyA);
    // The digit row, 51 to 60, and the keypad, 61 to 70, adjoin in tens, so 53 and 63 both give
    // '2', or '@' with shift.
    if (key >= keyDigit0 && key < keyKeypad0 + 10) {
        const int digit = (key - keyDigit0) % 10;
        return static_cast<char>(shift ? shiftedDigits[digit] : '0' + digit);
    }
    if (key == keyComma)
        return shift ? '<' : ',';
    if (key == keyFullStop)
        return shift ? '>' : '.';

    hasCharacter = false;
    return '?';
}

bool KInput::isPressed(int key)
{
    return key >= 0 && key < keyNone && held[key];
}

int KInput::getWheelValue()
{
    // The cast to 16 unsigned bits turns one step down, -1, into 65535; a caller that needs the
    // sign must convert back. While touch is simulated, the stored value is neither returned nor
    // cleared.
    return touchSimulated ? 0 : static_cast<std::uint16_t>(std::exchange(wheelValue, 0));
}

bool KInput::setMouseScaling(long x, long y, float scale)
{
    static long oldX = 0;
    static long oldY = 0;
    static float oldScale = 1;

    // The three exchanges run before their results are combined. Placed directly in the `||`, the
    // first change would skip the later ones and leave old values stored.
    const bool changesX = std::exchange(oldX, x) != x;
    const bool changesY = std::exchange(oldY, y) != y;
    const bool changesScale = std::exchange(oldScale, scale) != scale;
    return changesX || changesY || changesScale;
}
