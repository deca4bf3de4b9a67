/*
 * Checks small helpers of the platform: a linked list, messages and file names, the clock, and the
 * translation and state of keys and mouse wheel. KMiscTools, KTSL and KInput are used without an
 * object, so what they hold is shared by the tests. The clock test therefore measures differences,
 * and the wheel tests read out what they put in. KTSL's last message also serves as a way to see a
 * warning that makeFilePath gives.
 */
#include "platform/KInput.h"
#include "platform/KList.h"
#include "platform/KMiscTools.h"
#include "platform/KTSL.h"
#include "support/LogCapture.h"

#include <gtest/gtest.h>

#include <string>

// The game uses neither KList, which holds the platform's archives, nor KInput::getWheelValue, as it scrolls
// by the window's events.

TEST(KList, KeepsItsOrderAndItsOwnItems)
{
    // The links are in the item itself, so an item can be in one list at a time.
    struct Item : KObjectListable {};
    Item a, b, c;
    KList<Item> list;
    KList<Item> other;
    list.append(a);
    list.append(b);
    list.append(c);
    list.append(b);
    other.append(a);
    other.unlink(b);
    // The second append of b adds nothing, and the other list neither takes a, which is still
    // linked in the first, nor lets go of b, which it doesn't hold.
    EXPECT_EQ(list.count, 3);
    EXPECT_EQ(other.count, 0);

    list.unlink(b);
    EXPECT_EQ(list.head, &a);
    EXPECT_EQ(KList<Item>::following(a), &c);
    EXPECT_EQ(c.prev, &a);

    list.unlink(a);
    list.unlink(c);
    // Unlinking an item that is already out changes nothing; otherwise the count would fall to -1.
    list.unlink(c);
    EXPECT_EQ(list.count, 0);
    EXPECT_EQ(list.head, nullptr);
    EXPECT_EQ(list.tail, nullptr);
}

// Only the last one is kept, for a debugger.
TEST(KTSL, MessagesAreCutAndWrittenNowhere)
{
    support::LogCapture log;
    KTSL::logMessage("%s %d", "number", 5);
    EXPECT_STREQ(KTSL::lastMessage.data(), "number 5");
    KTSL::logMessage("%s", std::string(3000, 'x').c_str());
    // Of 3000 characters 2047 are kept, with the terminating zero after them.
    EXPECT_EQ(std::string(KTSL::lastMessage.data()), std::string(2047, 'x'));
    EXPECT_TRUE(log.lines.empty());
}

TEST(KTSL, HighResolutionNamesStayInTheirFolder)
{
    EXPECT_EQ(KTSL::getIPad3VersionFileName("fish.png"), "ipad3res_fish.png");
    EXPECT_EQ(KTSL::getIPad3VersionFileName("a/b/fish.png"), "a/b/ipad3res_fish.png");
    // The prefix goes after the last separator, whether that is a slash or a backslash, and the
    // separators stay as they were.
    EXPECT_EQ(KTSL::getIPad3VersionFileName("a/b\\fish.png"), "a/b\\ipad3res_fish.png");
}

TEST(KMiscTools, ClockAdvancesInWholeMilliseconds)
{
    const struct {
        // Each step is rounded on its own: 16.6 gives 17, and if the 0.4 too much were carried
        // over, the next 16.7 would give only 16. A negative step doesn't turn the clock back.
        float seconds;
        int milliseconds;
    } cases[] = {{0.0166f, 17}, {0.0167f, 17}, {0.0004f, 0}, {0, 0}, {-1, 0}};
    for (const auto& c : cases) {
        const auto before = KMiscTools::getMilliseconds();
        KMiscTools::incrementMillisecondsBySeconds(c.seconds);
        EXPECT_EQ(KMiscTools::getMilliseconds() - before, c.milliseconds) << c.seconds;
    }
}

TEST(KMiscTools, PathsGetSlashesAndKeepTheirLength)
{
    const std::string name(300, 'x');
    EXPECT_EQ(KMiscTools::makeFilePath("a\\b/" + name), "a/b/" + name);

    EXPECT_EQ(KMiscTools::makeFilePath("/assets\\fish.png"), "/assets/fish.png");
    // The message quotes the path as it was passed in, with its backslash, while the result
    // already has slashes.
    EXPECT_STREQ(KTSL::lastMessage.data(), "!!!!!\"assets\" at start of file path (doesnt work on "
                                           "Android) /assets\\fish.png");
}

TEST(KInput, EachKeyHasItsPortableCode)
{
    using host::Key;
    const struct {
        Key key;
        int portable;
    } cases[] = {
        {Key::left, keyLeft},
        {Key::right, keyRight},
        {Key::f12, keyF1 + 11},
        {Key::escape, keyEscape},
        {Key::a, keyA},
        {Key::z, keyA + 25},
        {Key::digit0, keyDigit0}, // the host has it after the 9
        {Key::digit1, keyDigit0 + 1},
        {Key::digit9, keyDigit0 + 9},
        {Key::keypad0, keyKeypad0},
        {Key::keypad9, keyKeypad0 + 9},
        {Key::grave, keyGrave},
        {Key::insert, keyInsert},
        {Key::comma, keyNone},
        {Key::none, keyNone},
        {Key(255), keyNone},
    };
    for (const auto& c : cases)
        EXPECT_EQ(KInput::getTSLKey(int(c.key)), c.portable) << int(c.key);
    // Numbers just outside 0 to 255 must give keyNone as well, not read past the end of a table.
    EXPECT_EQ(KInput::getTSLKey(-1), keyNone);
    EXPECT_EQ(KInput::getTSLKey(256), keyNone);
}

// A safeguard: the game keeps its first window to the end.
TEST(KInput, HeldKeysAreForgottenWithANewWindow)
{
    KInput::messageKeyPressed(host::Key::digit9);
    KInput::messageKeyPressed(host::Key::comma);
    EXPECT_TRUE(KInput::isPressed(keyDigit0 + 9));
    // Keys go in by the host's code and are asked for by the portable one, where the 9 of the
    // digit row and that of the keypad are two keys.
    EXPECT_FALSE(KInput::isPressed(keyKeypad0 + 9));
    // The comma has no portable code, so holding it down must not make keyNone count as pressed.
    EXPECT_FALSE(KInput::isPressed(keyNone));
    EXPECT_FALSE(KInput::isPressed(-1));

    KInput::initialize();
    EXPECT_FALSE(KInput::isPressed(keyDigit0 + 9));
}

TEST(KInput, CharactersFollowTheShiftKey)
{
    constexpr int comma = 84, fullStop = 86;
    const struct {
        int key;
        char plain, shifted;
        bool has;
    } cases[] = {
        {keySpace, ' ', ' ', true},       {keyBackspace, 8, 8, true},
        {keyA, 'a', 'A', true},           {keyA + 25, 'z', 'Z', true},
        {keyDigit0, '0', ')', true},      {keyDigit0 + 4, '4', '$', true},
        {keyKeypad0 + 9, '9', '(', true}, {comma, ',', '<', true},
        {fullStop, '.', '>', true},       {keyPeriod, '?', '?', false},
        {keyEscape, '?', '?', false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.key);
        // It starts as the opposite of what is expected, so the check fails if the call doesn't
        // set it.
        bool has = !c.has;
        EXPECT_EQ(KInput::getCharacterFromTSLKey(c.key, false, has), c.plain);
        EXPECT_EQ(has, c.has);
        // A key without a character gives '?' in both cases, so only the flag tells it from a real
        // one. A keypad digit follows Shift like the digit row: 9 becomes '('.
        EXPECT_EQ(KInput::getCharacterFromTSLKey(c.key, true, has), c.shifted);
    }
}

TEST(KInput, EachTurnOfTheWheelIsReadOnce)
{
    KInput::setMouseWheelValue(2);
    EXPECT_EQ(KInput::getWheelValue(), 2);
    EXPECT_EQ(KInput::getWheelValue(), 0);

    KInput::setMouseWheelValue(-1);
    // Only the low 16 bits come back, so a caller has to turn 0xffff into -1 itself.
    EXPECT_EQ(KInput::getWheelValue(), 0xffff) << "a turn back isn't given as an unsigned number";
}

TEST(KInput, AFingerOnASimulatedTouchscreenTurnsNoWheel)
{
    KInput::setMouseWheelValue(1);
    KInput::simulateTouchscreen(true);
    EXPECT_EQ(KInput::getWheelValue(), 0);
    KInput::simulateTouchscreen(false);
    // While the touchscreen is simulated, a read gives 0 and uses nothing up. This last read also
    // empties the wheel again.
    EXPECT_EQ(KInput::getWheelValue(), 1) << "the wheel's turn was lost";
}
