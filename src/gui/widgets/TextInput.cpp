/*
 * Turns character, key and mouse messages into edits of one UTF-8 line, and draws the part of it
 * that fits into the box. Typed bytes go from messageCallback to typeByte, which gathers a
 * character, checks it against the filters and the room, and inserts it at the cursor. The cursor
 * is a byte offset that must stay between two characters, so steps go through nextCharacter and
 * previousCharacter, while getCursorPos and setCursorPos convert to and from counts of characters.
 * Clicks and drawing both start from getFirstShown, so a click lands on the character seen there.
 */
#include "gui/widgets/TextInput.h"

#include "core/text/Text.h"
#include "core/text/Utf8.h"
#include "core/time/Timer.h"
#include "graphics/text/Font.h"
#include "gui/Manager.h"
#include "gui/input/DEvent.h"
#include "gui/input/Input.h"
#include "gui/input/TextInputSwitch.h"
#include "gui/widgets/WidgetDrawing.h"
#include "platform/KInput.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace BGUI {

namespace {

constexpr int marginX = 3; // pixels around the text
constexpr int marginY = 1;
constexpr double blinkSeconds = 0.5;

bool isLetter(char c)
{
    return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

bool isLetterOrNumber(char c)
{
    return isLetter(c) || isDigit(c) || c == ' ';
}

// Returns a character's length in bytes, given its first byte; 0 if the byte cannot start one.
std::size_t characterLength(char first)
{
    // A plain char may be signed, and bytes from 0x80 up would then compare as negative.
    const auto byte = static_cast<unsigned char>(first);
    if (byte < 0x80)
        return 1;
    // Bytes 0x80 to 0xbf continue a character, 0xc0 and 0xc1 could only spell ASCII in two bytes,
    // and Unicode ends before 0xf5.
    if (byte < 0xc2 || byte > 0xf4)
        return 0;
    return byte < 0xe0 ? 2 : byte < 0xf0 ? 3 : 4;
}

std::size_t nextCharacter(const std::string& text, std::size_t at)
{
    // At the end of the text this steps one byte too far, and the min below brings it back.
    do
        ++at;
    while (at < text.size() && isContinuation(text[at]));
    return std::min(at, text.size());
}

std::size_t previousCharacter(const std::string& text, std::size_t at)
{
    // Looks at the byte before the position each time, and stops at a character's first byte or at
    // 0.
    while (at > 0 && isContinuation(text[--at]))
        ;
    return at;
}

int countCharacters(std::string_view text)
{
    // A character has exactly one byte that is not a continuation, so "aé", with three bytes,
    // gives 2.
    return static_cast<int>(std::ranges::count_if(text, std::not_fn(isContinuation)));
}

}

void TextInput::setUseVirtCoordDim(bool width, bool)
{
    // The height is refused virtual units because updateSelf sets it in pixels from the font.
    Window::setUseVirtCoordDim(width, false);
}

void TextInput::setFilter(Filter filter, bool on)
{
    // Each filter is one bit: ints and letters together give 1 | 4 = 5, and turning ints off
    // leaves 4. At 0 the default in accepts applies again.
    filters = on ? filters | filter : filters & ~filter;
}

bool TextInput::isValidEmailAddressChar(char c)
{
    constexpr std::string_view others = "!#$%&'*+-/=?^_`{|}~.@";
    return isLetter(c) || isDigit(c) || others.find(c) != std::string_view::npos;
}

bool TextInput::isValidSorvatNameChar(char c)
{
    return isLetterOrNumber(c) || c == '_' || c == 127;
}

bool TextInput::isValidSorvatPasswordChar(char c)
{
    return static_cast<unsigned char>(c) >= 32;
}

// Characters beyond ASCII count by their first byte.
bool TextInput::accepts(char c) const
{
    if (filters == 0)
        return Input::isPrintableChar(c);
    // One matching filter is enough, so combined filters widen what can be typed.
    return ((filters & ints) && (isDigit(c) || c == '-')) ||
           ((filters & floats) && (isDigit(c) || c == '-' || c == '.')) ||
           ((filters & letters) && isLetter(c)) ||
           ((filters & lettersOrNumbers) && isLetterOrNumber(c)) ||
           ((filters & lettersOrNumbersOrUnderscore) && (isLetterOrNumber(c) || c == '_')) ||
           ((filters & emailAddress) && isValidEmailAddressChar(c)) ||
           ((filters & sorvatName) && isValidSorvatNameChar(c)) ||
           ((filters & sorvatPassword) && isValidSorvatPasswordChar(c));
}

// Events deliver a character byte by byte; it is inserted when it is complete.
bool TextInput::typeByte(char byte)
{
    // A byte that starts a character drops whatever was left of the one before, finished or not.
    if (!isContinuation(byte))
        typed.clear();
    typed += byte;
    // For é, 0xc3 announces two bytes, so the first call returns false and the second, with 0xa9,
    // goes on. A stray continuation byte has length 0 and never matches.
    if (typed.size() != characterLength(typed.front()) || !accepts(typed.front()))
        return false;

    // The insertion is tried on a copy, so a refused character leaves text and cursor as they
    // were.
    std::string longer = text;
    longer.insert(cursor, typed);
    if (!textFitsBox(longer))
        return false;
    text = std::move(longer);
    cursor += typed.size();
    return true;
}

bool TextInput::eraseBeforeCursor()
{
    if (cursor == 0)
        return false;
    const std::size_t start = previousCharacter(text, cursor);
    text.erase(start, cursor - start);
    cursor = start;
    return true;
}

bool TextInput::setText(const std::string& newText)
{
    const bool fits = textFitsBox(newText);
    // Counted before the text changes, because the byte offset may fall inside a character of the
    // new text.
    const int charactersBefore = getCursorPos();
    text = newText;
    // Drops whole characters from the end. The result in fits was taken before this, so a text
    // that is cut here returns false.
    while (characterLimit >= 0 && countCharacters(text) > characterLimit)
        text.resize(previousCharacter(text, text.size()));
    setCursorPos(charactersBefore);
    return fits;
}

bool TextInput::setText(int number)
{
    return setText(intToString(number));
}

int TextInput::getTextInt() const
{
    return stringToInt(text);
}

double TextInput::getTextDouble() const
{
    return stringToDouble(text);
}

float TextInput::getTextFloat() const
{
    return stringToFloat(text);
}

int TextInput::getCursorPos() const
{
    return countCharacters(std::string_view(text).substr(0, cursor));
}

void TextInput::setCursorPos(int characters)
{
    // Walks from the start, so a count beyond the end stops at the end and a negative one gives 0.
    cursor = 0;
    for (; characters > 0 && cursor < text.size(); --characters)
        cursor = nextCharacter(text, cursor);
}

int TextInput::getBoxWidth() const
{
    return getPixWidth() - 2 * marginX;
}

const std::string& TextInput::getShown(std::string_view part) const
{
    // Widths are measured on the asterisks too, so they match what is drawn. The returned
    // reference holds only until the next call, which reuses the buffer.
    if (passwordBox)
        shown.assign(countCharacters(part), '*');
    else
        shown = part;
    return shown;
}

int TextInput::getWidth(std::string_view part) const
{
    return getFont()->getStringWidth(getShown(part));
}

bool TextInput::textFitsBox(const std::string& candidate) const
{
    // A character limit replaces the check of the width, even without scrolling.
    if (characterLimit >= 0)
        return countCharacters(candidate) <= characterLimit;
    return scrolling || getWidth(candidate) <= getBoxWidth();
}

void TextInput::messageCallback(DEvent& event)
{
    if (enabled && event.type == DEvent::characterTyped) {
        // Backspace arrives as a typed character, not as a key. A refused or incomplete character
        // does not reach the listener.
        const bool changed =
            event.character == '\b' ? eraseBeforeCursor() : typeByte(event.character);
        if (changed && listener)
            listener->textChanged(this);
    } else if (enabled && event.type == DEvent::keyPressed) {
        pressKey(event.key);
    }
    Window::messageCallback(event);
}

void TextInput::pressKey(int key)
{
    if (key == keyRight)
        cursor = nextCharacter(text, cursor);
    else if (key == keyLeft)
        cursor = previousCharacter(text, cursor);
    else if (key == keyEnter && listener)
        listener->textEntered(this);
}

void TextInput::messageMousePressed(int x, int y, int button)
{
    if (enabled) {
        // The text begins marginX inside the window, so x is made relative to that.
        cursor = getCursorAt(pixParToCurX(x) - marginX);
        TextInputSwitch::turnOn();
    }
    Window::messageMousePressed(x, y, button);
}

// Returns the position before the first character whose middle is right of x.
std::size_t TextInput::getCursorAt(int x) const
{
    const std::size_t first = getFirstShown();
    std::size_t at = first;
    int left = 0;
    while (at < text.size()) {
        const std::size_t next = nextCharacter(text, at);
        const int right = getWidth(std::string_view(text).substr(first, next - first));
        // With characters 10 pixels wide, x = 14 is left of the second one's middle at 15 and
        // gives the position before it; x = 15 goes past it.
        if (x < right - (right - left) / 2)
            break;
        at = next;
        left = right;
    }
    return at;
}

std::size_t TextInput::getFirstShown() const
{
    std::size_t first = 0;
    // Drops characters on the left until the part before the cursor fits. With a box of 50 pixels,
    // characters of 10 and the cursor after the eighth, three are dropped. An inactive box shows
    // its text from the start.
    while (scrolling && isActive() && first < cursor &&
           getWidth(std::string_view(text).substr(first, cursor - first)) > getBoxWidth())
        first = nextCharacter(text, first);
    return first;
}

void TextInput::messageMouseMove(int x, int y, int button, bool moved)
{
    if (enabled)
        Manager::instance().getMouseCursor()->setCursorType(MouseCursor::caret);
    Window::messageMouseMove(x, y, button, moved);
}

void TextInput::messageMouseDrag(int x, int y, int button, bool moved)
{
    if (enabled)
        Manager::instance().getMouseCursor()->setCursorType(MouseCursor::caret);
    Window::messageMouseDrag(x, y, button, moved);
}

void TextInput::messageActivate()
{
    // Starts a full blink phase with the cursor shown, so that it is seen at once.
    cursorVisible = enabled;
    blinkTimer = 0;
}

void TextInput::messageDeactivate()
{
    cursorVisible = false;
}

void TextInput::updateSelf()
{
    setPixHeight(getFont()->getHeightPix() + 2 * marginY);
    if (takesText()) {
        // Repeated in each update for as long as the box takes text.
        TextInputSwitch::request();
        blinkTimer += Timer::instance().getWindowingDeltaT();
        if (blinkTimer > blinkSeconds) {
            blinkTimer = 0;
            cursorVisible = !cursorVisible;
        }
    } else {
        blinkTimer = 0;
        cursorVisible = false;
    }
    Window::updateSelf();
}

void TextInput::draw()
{
    const ClipRect box = screenRect(*this);
    fillRect(box, grey(0.8, getOpacity()));
    drawRectEdge(box, grey(1, getOpacity()));

    // Draws as much of the text as fits into the box.
    const std::size_t first = getFirstShown();
    std::string_view visible = std::string_view(text).substr(first);
    // Cuts whole characters from the right. previousCharacter works on offsets in the whole text,
    // hence first is added and taken off again.
    while (!visible.empty() && getWidth(visible) > getBoxWidth())
        visible = visible.substr(0, previousCharacter(text, first + visible.size()) - first);
    Font& font = *getFont();
    setColour(font, grey(enabled ? 0 : 0.4, getOpacity()));
    font.drawStringFromLeft(getShown(visible), box.left + marginX, box.top + marginY);

    if (cursorVisible) {
        const int end = getWidth(std::string_view(text).substr(first, cursor - first));
        // A text set by code may be wider than the box, so the cursor line is held at the right
        // edge.
        const int x = box.left + marginX + std::min(end, getBoxWidth());
        drawLine(x, box.top + marginY + 2, x, box.bottom - marginY - 2, grey(0, getOpacity()));
    }
    Window::draw();
}

}
