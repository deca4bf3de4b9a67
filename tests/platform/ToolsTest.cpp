#include "platform/KInput.h"
#include "platform/KList.h"
#include "platform/KMiscTools.h"
#include "platform/KTSL.h"
#include "support/LogCapture.h"

#include <gtest/gtest.h>

#include <string>

// Archives of the game's files are kept in such a list.
TEST(KList, KeepsItsOrderAndItsOwnItems)
{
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
    EXPECT_EQ(list.count, 3);
    EXPECT_EQ(other.count, 0);

    list.unlink(b);
    EXPECT_EQ(list.head, &a);
    EXPECT_EQ(KList<Item>::following(a), &c);
    EXPECT_EQ(c.prev, &a);

    list.unlink(a);
    list.unlink(c);
    list.unlink(c);
    EXPECT_EQ(list.count, 0);
    EXPECT_EQ(list.head, nullptr);
    EXPECT_EQ(list.tail, nullptr);
}

TEST(KTSL, MessagesAreCutAndWrittenNowhere)
{
    support::LogCapture log;
    KTSL::logMessage("%s %d", "number", 5);
    EXPECT_STREQ(KTSL::lastMessage.data(), "number 5");
    KTSL::logMessage("%s", std::string(3000, 'x').c_str());
    EXPECT_EQ(std::string(KTSL::lastMessage.data()), std::string(2047, 'x'));
    EXPECT_TRUE(log.lines.empty());
}

TEST(KTSL, HighResolutionNamesStayInTheirFolder)
{
    EXPECT_EQ(KTSL::getIPad3VersionFileName("fish.png"), "ipad3res_fish.png");
    EXPECT_EQ(KTSL::getIPad3VersionFileName("a/b/fish.png"), "a/b/ipad3res_fish.png");
    EXPECT_EQ(KTSL::getIPad3VersionFileName("a/b\\fish.png"), "a/b\\ipad3res_fish.png");
}

TEST(KMiscTools, ClockAdvancesInWholeMilliseconds)
{
    const struct {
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
        {Key::left, 0},    {Key::right, 3},    {Key::f12, 21},     {Key::escape, 24},
        {Key::a, 25},      {Key::z, 50},       {Key::digit0, 51},  {Key::digit1, 52},
        {Key::digit9, 60}, {Key::keypad0, 61}, {Key::keypad9, 70}, {Key::grave, 88},
        {Key::insert, 96}, {Key::comma, 100},  {Key::none, 100},   {Key(255), 100},
    };
    for (const auto& c : cases)
        EXPECT_EQ(KInput::getTSLKey(int(c.key)), c.portable) << int(c.key);
    EXPECT_EQ(KInput::getTSLKey(-1), keyNone);
    EXPECT_EQ(KInput::getTSLKey(256), keyNone);
}

TEST(KInput, HeldKeysAreForgottenWithANewWindow)
{
    KInput::messageKeyPressed(host::Key::digit9);
    KInput::messageKeyPressed(host::Key::comma);
    EXPECT_TRUE(KInput::isPressed(keyDigit0 + 9));
    EXPECT_FALSE(KInput::isPressed(keyKeypad0 + 9));
    EXPECT_FALSE(KInput::isPressed(keyNone));
    EXPECT_FALSE(KInput::isPressed(-1));

    KInput::initialize();
    EXPECT_FALSE(KInput::isPressed(keyDigit0 + 9));
}

TEST(KInput, CharactersFollowTheShiftKey)
{
    const struct {
        int key;
        char plain, shifted;
        bool has;
    } cases[] = {
        {keySpace, ' ', ' ', true},   {keyBackspace, 8, 8, true},   {keyA, 'a', 'A', true},
        {keyA + 25, 'z', 'Z', true},  {51, '0', ')', true},         {55, '4', '$', true},
        {70, '9', '(', true},         {84, ',', '<', true},         {86, '.', '>', true},
        {keyPeriod, '?', '?', false}, {keyEscape, '?', '?', false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.key);
        bool has = !c.has;
        EXPECT_EQ(KInput::getCharacterFromTSLKey(c.key, false, has), c.plain);
        EXPECT_EQ(has, c.has);
        EXPECT_EQ(KInput::getCharacterFromTSLKey(c.key, true, has), c.shifted);
    }
}

TEST(KInput, TheWheelIsReadOnce)
{
    KInput::setMouseWheelValue(-1);
    KInput::simulateTouchscreen(true);
    EXPECT_EQ(KInput::getWheelValue(), 0);
    KInput::simulateTouchscreen(false);
    EXPECT_EQ(KInput::getWheelValue(), 65535);
    EXPECT_EQ(KInput::getWheelValue(), 0);
}
