/*
 * Checks how a text class reads, writes and edits characters in several encodings, each chosen by
 * a number. A table of characters goes through encoding, decoding in both directions and counting;
 * further tests cover damaged text, edits in a fixed buffer and detection by the first bytes. The
 * encoder and the decoder move the position they are given, so it is set back to zero before a
 * text is read again.
 */
#include "platform/text/KTextFace.h"

#include <gtest/gtest.h>

#include <cstring>
#include <string>

// The game's texts are in UTF-8.

using std::string_literals::operator""s;

namespace {

// `bytes` is the character alone; a zero unit is added.
struct Character {
    const char* name;
    long encoding;
    unsigned long code;
    std::string bytes;
    // How far the position moves, in units of the encoding and not in bytes: the 32-bit pair takes
    // 8 bytes but 2 units.
    long units;
};

// The s suffix keeps the zeros inside the strings, where a plain literal would end. For the pairs,
// 0x1f600 less 0x10000 is 0xf600, whose halves of 10 bits give 0xd83d and 0xde00.
const Character characters[] = {
    {"8-bit", 0, 0xe9, "\xe9"s, 1},
    {"UTF-8, two bytes", 1, 0x7ff, "\xdf\xbf"s, 2},
    {"UTF-8, three bytes", 1, 0xffff, "\xef\xbf\xbf"s, 3},
    {"UTF-8, four bytes", 1, 0x1f600, "\xf0\x9f\x98\x80"s, 4},
    {"32-bit", 2, 0x20ac, "\xac\x20\0\0"s, 1},
    {"32-bit pair", 2, 0x1f600, "\x3d\xd8\0\0\0\xde\0\0"s, 2},
    {"UTF-16", 3, 0x20ac, "\xac\x20"s, 1},
    {"UTF-16 pair", 3, 0x1f600, "\x3d\xd8\0\xde"s, 2},
    {"big-endian UTF-16 pair", 4, 0x1f600, "\xd8\x3d\xde\0"s, 2},
    {"64-bit", 5, 0x1f600, "\0\xf6\x01\0\0\0\0\0"s, 1},
    {"unknown counts as 8-bit", 9, 'A', "A"s, 1},
};

TEST(TextEncoding, EveryCharacterGoesThereAndBack)
{
    for (const Character& test : characters) {
        // The zeros end the text for the counting calls. The 64-bit case needs all 16 bytes, 8 for
        // the character and 8 for its zero unit.
        char buffer[16] = {};
        long position = 0;
        KTextFace::encodeChar(test.encoding, buffer, position, test.code);
        EXPECT_EQ(std::string(buffer, test.bytes.size()), test.bytes) << test.name;
        EXPECT_EQ(position, test.units) << test.name;

        position = 0;
        EXPECT_EQ(KTextFace::decodeChar(test.encoding, buffer, position, true), test.code)
            << test.name;
        EXPECT_EQ(position, test.units) << test.name;
        // With false, the character before the position is read and the position moves back onto
        // it.
        EXPECT_EQ(KTextFace::decodeChar(test.encoding, buffer, position, false), test.code)
            << test.name;
        EXPECT_EQ(position, 0) << test.name;

        EXPECT_EQ(KTextFace::countChars(test.encoding, buffer), 1) << test.name;
        EXPECT_EQ(KTextFace::getStringLen(test.encoding, buffer), test.units) << test.name;
    }
}

TEST(TextEncoding, WhatAnEncodingCantHoldBecomesAQuestionMark)
{
    for (const auto& [encoding, code] :
         {std::pair(0L, 0x100ul), {1L, 0x110000ul}, {4L, 0x110000ul}}) {
        char buffer[16] = {};
        long position = 0;
        KTextFace::encodeChar(encoding, buffer, position, code);
        position = 0;
        EXPECT_EQ(KTextFace::decodeChar(encoding, buffer, position, true), '?') << encoding;
    }
}

TEST(TextEncoding, DecodingStaysInsideTheText)
{
    // Each text ends within a character, so the decoder has to stop at the zero instead of relying
    // on the length that the first byte announces.
    for (const char* cut : {"\xc3", "\xe2\x82", "\xf0\x9f\x98"}) {
        long position = 0;
        EXPECT_EQ(KTextFace::decodeChar(1, cut, position, true), 0u);
        EXPECT_EQ(position, static_cast<long>(std::strlen(cut))) << "decoding left the text";
    }
    long start = 0;
    EXPECT_EQ(KTextFace::decodeChar(1, "A", start, false), 0u);
    EXPECT_EQ(start, 0);
    // Both bytes only continue a character. The way back must end at the start of the text
    // although no first byte is found.
    long strays = 2;
    KTextFace::decodeChar(1, "\x80\x80", strays, false);
    EXPECT_EQ(strays, 0);
}

// The position counts characters, not bytes.
TEST(TextEncoding, CharactersAreInsertedAndDeletedWhole)
{
    char text[8] = "a\xc3\xa9z";
    EXPECT_EQ(KTextFace::getIndexFromCharPos(1, text, 2), 3);
    EXPECT_EQ(KTextFace::getIndexFromCharPos(1, text, 4), -1);

    KTextFace::insertCharAtPos(1, text, 2, sizeof text, 0xdf);
    EXPECT_STREQ(text, "a\xc3\xa9\xc3\x9fz");
    // Six bytes are in use. A seventh and the zero would take all eight, which already counts as
    // no room.
    KTextFace::insertCharAtPos(1, text, 0, sizeof text, 'b');
    EXPECT_STREQ(text, "a\xc3\xa9\xc3\x9fz") << "it was inserted without room";
    KTextFace::deleteCharAtPos(1, text, 1);
    EXPECT_STREQ(text, "a\xc3\x9fz");
    KTextFace::deleteCharAtPos(1, text, 3);
    KTextFace::insertCharAtPos(1, text, 4, sizeof text, 'b');
    EXPECT_STREQ(text, "a\xc3\x9fz") << "beyond the end";
}

TEST(TextEncoding, CharactersOfUtf16AreInsertedAndDeletedWhole)
{
    char wide[12] = {'a', 0, 'b', 0};
    KTextFace::insertCharAtPos(3, wide, 1, sizeof wide, 0x1f600);
    // The literal is in two parts since the b would otherwise be read as a digit of the
    // hexadecimal escape before it.
    EXPECT_EQ(std::string(wide, 10), "a\0\x3d\xd8\0\xde"s + "b\0\0\0"s);
    KTextFace::deleteCharAtPos(3, wide, 1);
    EXPECT_EQ(std::string(wide, 6), "a\0b\0\0\0"s);
}

// Two or three bytes at the start tell the encoding, if a text follows them.
TEST(TextEncoding, IsKnownByTheFirstBytes)
{
    const struct {
        std::string data;
        long encoding;
    } cases[] = {
        {"A", 0},           {"\xff\xfe"s, 0},    {"\xff\xfe\x41\0"s, 3},
        {"\xfe\xff\0"s, 4}, {"\xef\xbb\xbf", 0}, {"\xef\xbb\xbf\x41", 1},
    };
    for (const auto& test : cases) {
        // None of the encodings here has this number, so it shows whether the call has written
        // one.
        long encoding = -7;
        EXPECT_TRUE(KTextFace::detectEncoding(test.data.data(), test.data.size(), encoding));
        EXPECT_EQ(encoding, test.encoding) << test.data;
    }
    long untouched = -7;
    EXPECT_FALSE(KTextFace::detectEncoding("", 0, untouched));
    EXPECT_EQ(untouched, -7);
}

}
