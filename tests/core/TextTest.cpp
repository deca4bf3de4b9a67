/*
 * Checks the helpers that format times and numbers, edit and match text, and hash names, as well
 * as the two debug outputs. Most tests run a table of inputs and expected results through one
 * function. The helpers keep no state between calls; only the debug outputs do, in a last message
 * and a count of lines.
 */
#include "core/text/Text.h"

#include "core/files/DebugFile.h"
#include "core/text/DebugOutput.h"
#include "support/LogCapture.h"

#include <gtest/gtest.h>

#include <climits>

using namespace BGUI;

// Minutes aren't turned into hours, so 3600 seconds read 60:00. Seconds and hundredths are padded
// to two digits.
TEST(Text, ShowsTimes)
{
    const struct {
        int seconds;
        const char* text;
    } seconds[] = {{65, "1:05"}, {600, "10:00"}, {0, "0:00"}, {59, "0:59"}, {3600, "60:00"}};
    for (const auto& c : seconds)
        EXPECT_EQ(timeSecondsToSecondDisplay(c.seconds), c.text);

    const struct {
        int hundredths;
        const char* text;
    } hundredths[] = {{6543, "1:05.43"}, {100, "0:01.00"}, {5, "0:00.05"}, {12000, "2:00.00"}};
    for (const auto& c : hundredths)
        EXPECT_EQ(timeHundredthsToHundredthsDisplay(c.hundredths), c.text);

    // The flag rounds up: 59.2 becomes 60 seconds and so a full minute. Without it the fraction is
    // dropped.
    EXPECT_EQ(doubleTimeSecondsToSecondDisplay(59.2, true), "1:00");
    EXPECT_EQ(doubleTimeSecondsToSecondDisplay(59.2, false), "0:59");
    EXPECT_EQ(getTimePreciseString(65.25), "01:05:250");
    EXPECT_EQ(getTimeString(6000), "-");
}

TEST(Text, ConvertsNumbers)
{
    EXPECT_EQ(doubleToString(2.5), "2.500000");
    EXPECT_EQ(doubleToString(2.456, 2), "2.46");
    EXPECT_EQ(doubleToStringScientific(12345), "1.2e+04");
    EXPECT_EQ(doubleToStringRemoveZeros(2.5), "2.5");
    EXPECT_EQ(doubleToStringRemoveZeros(3), "3");
    // Only zeros after the decimal point may go, or 100 would become 1.
    EXPECT_EQ(doubleToStringRemoveZeros(100), "100");
    EXPECT_EQ(doubleToStringRemoveZeros(-0.0), "-0");

    EXPECT_EQ(stringToInt(" -12abc"), -12);
    // Too large a number is held at INT_MAX instead of overflowing.
    EXPECT_EQ(stringToInt("99999999999999"), INT_MAX);
    EXPECT_EQ(stringToInt(""), 0);
    // isStringInt takes the empty text and refuses a minus sign, so it doesn't tell which texts
    // stringToInt can read.
    EXPECT_TRUE(isStringInt(""));
    EXPECT_FALSE(isStringInt("-1"));
}

// One number and its dot are removed, and only if something stands on both sides of the dot.
// "1.2.c" therefore keeps its 2.
TEST(Text, RemovesNumericPrefixesOnly)
{
    const struct {
        const char *text, *expected;
    } cases[] = {
        {"12.water", "water"}, {".x", ".x"}, {"12.", "12."}, {"a.b", "a.b"}, {"1.2.c", "2.c"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(removeNumPrefix(c.text), c.expected);
}

TEST(Text, ReplacesInOnePass)
{
    const auto replaced = [](std::string text, const char* search, const char* replacement) {
        searchAndReplace(text, search, replacement);
        return text;
    };
    EXPECT_EQ(replaced("a<br>b<br>", "<br>", "\n"), "a\nb\n");
    EXPECT_EQ(replaced("aa", "a", "aba"), "abaaba") << "what was inserted is searched again";
    // An empty search text would fit at every place without moving on, so nothing is replaced.
    EXPECT_EQ(replaced("aa", "", "b"), "aa");
}

// The editors filter their lists of pictures and animations by such patterns.
TEST(Text, MatchesWildcards)
{
    // A bracket right after the opening one belongs to the set, a range that runs backwards holds
    // nothing, and a bracket that is never closed stands for itself.
    const struct {
        const char *pattern, *name;
        bool matches;
    } cases[] = {
        {"w*k", "walk", true},
        {"w?k", "walk", false},
        {"w??k", "walk", true},
        {"[!a]*", "apple", false},
        {"[!a]*", "pear", true},
        {"[a-c]x", "bx", true},
        {"[c-a]x", "bx", false},
        {"[]x]", "]", true},
        {"[x", "[x", true},
        {"[x", "x", false},
        {"*a*b*c", "xaxbxbxc", true},
        {"*a*b*c", "xaxcxb", false},
        {"abc", "abcd", false},
        // What has no real name yet matches everything.
        {"x", "123", true},
        {"x", "0null", true},
        {"x", "", true},
        {"*", "", true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(wildcardMatch(c.pattern, c.name), c.matches) << c.pattern << " on " << c.name;
}

// Trying every way to match would take for ever here.
TEST(Text, ManyWildcardsAreMatchedInAMoment)
{
    std::string stars;
    for (int i = 0; i < 2000; ++i)
        stars += "*a";
    // The pattern needs 2000 letters and the name has 1999, so the failure shows only at the very
    // end, after which a naive search would try all other splits.
    EXPECT_FALSE(wildcardMatch(stars, std::string(1999, 'a')));
}

// This simpler search knows only the star, and takes its first fit.
TEST(Text, ASimpleSearchMatchesStarsOnly)
{
    EXPECT_TRUE(wildcardFit2("ab*cd", "abxcd"));
    // The star stops at the first "cd", which leaves "cdx" over. A fit must reach the end of the
    // name.
    EXPECT_FALSE(wildcardFit2("ab*cd", "abcdcdx"));
    EXPECT_FALSE(wildcardFit2("b", "ab"));
    EXPECT_TRUE(wildcardFit2("a*", "ab"));
}

// With other digits, the game wouldn't find the saves that players have.
TEST(Text, HashesNameSaveFilesForever)
{
    // The digits are the last ones of the hash, so a longer result ends with the shorter one.
    // Short hashes are filled up with zeros in front.
    EXPECT_EQ(stringHashDigits("abc", 5), "85963");
    EXPECT_EQ(stringHashDigits("abc", 7), "3485963");
    EXPECT_EQ(stringHashDigits("Player 1", 7), "0210365");
    EXPECT_EQ(stringHashDigits("", 5), "05381");
    EXPECT_EQ(stringHashDigits("abc", 40).size(), 9u);
    // No save is named with this one.
    EXPECT_EQ(stringHashMaxSize("", 99), 81);
    // A limit of -1 leaves no range to choose from, and the answer is 0.
    EXPECT_EQ(stringHashMaxSize("abc", -1), 0);
}

TEST(DebugOutput, APercentSignIsTextAndNoFormat)
{
    // Taken as a format, %s would read an argument that nobody passed.
    debugOutput("100%s");
    EXPECT_STREQ(KTSL::lastMessage.data(), "100%s");
}

// This platform has no file of debug output, and players should find none.
TEST(DebugFile, CountsItsLinesAndWritesNothing)
{
    const support::LogCapture log;
    EXPECT_EQ(DebugFile::instance(), nullptr);
    DebugFile file;
    // The count is shared by all debug files, so the test compares it with its earlier value.
    const int before = DebugFile::getNumLines();
    for (const char* line : {"one", "two", "three"})
        file.writeLine(line);
    file.writeInt(4);
    // writeInt adds no line to the count.
    EXPECT_EQ(DebugFile::getNumLines(), before + 3);
    EXPECT_TRUE(log.lines.empty());
}
