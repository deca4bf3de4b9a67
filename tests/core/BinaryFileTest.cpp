/*
 * Stores and reads back binary data through one file object and checks what happens when the data
 * is short, odd or missing. The tests either write with the object itself or lay down exact bytes
 * and open them, then read in the order of writing. A read that goes wrong throws no exception
 * here: later reads yield zero, and close() reports the failure at the end. Writing and copying
 * are also checked for leaving the previous file alone when they don't succeed.
 */
#include "core/files/BinaryFile.h"

#include "support/FullDisk.h"
#include "support/GameFolders.h"

#include <gtest/gtest.h>

#include <array>
#include <limits>

using namespace std::string_literals;
using BGUI::BinaryFile;

namespace {

// Levels and skeletons are stored in such files, and a player's progress in XML files.
class BinaryFileTest : public testing::Test {
protected:
    // Lays down exact bytes, so that a test fixes the stored format and not just the round trip. A
    // failed ASSERT leaves this helper only, and the calling test runs on.
    void openWith(const std::string& bytes)
    {
        ASSERT_TRUE(folders.writePrefs("test.bin", bytes));
        ASSERT_TRUE(file.openReadFile(path));
    }

    // Has to stand before path, which is built from it; members are initialised in the order of
    // their declaration.
    support::GameFolders folders;
    const std::string path = folders.prefs.path() + "test.bin";
    BinaryFile file;
};

void writeOneOfEach(BinaryFile& file)
{
    // The values are chosen to show a wrong type: 200 doesn't fit a signed char, -1e300 doesn't
    // fit a float, and the eight bytes of the long all differ. 0.25 is exact in binary, so it can
    // be compared without a tolerance.
    const std::array<unsigned char, 3> bytes = {7, 8, 9};
    file.writeInt(-2);
    file.writeUnsignedLong(0x0102030405060708);
    file.writeUnsignedChar(200);
    file.writeChar('k');
    file.writeBoolean(true);
    file.writeFloat(0.25f);
    file.writeDouble(-1e300);
    file.writeString("sea");
    file.writeString("");
    file.writeUCharArray(bytes.data(), 3);
}

}

TEST_F(BinaryFileTest, WhatIsWrittenReadsBack)
{
    ASSERT_TRUE(file.openWriteFile(path));
    writeOneOfEach(file);
    ASSERT_TRUE(file.close());

    ASSERT_TRUE(file.openReadFile(path));
    EXPECT_EQ(file.readInt(), -2);
    EXPECT_EQ(file.readUnsignedLong(), 0x0102030405060708u);
    EXPECT_EQ(file.readUnsignedChar(), 200);
    EXPECT_EQ(file.readChar(), 'k');
    EXPECT_TRUE(file.readBoolean());
    EXPECT_EQ(file.readFloat(), 0.25f);
    EXPECT_EQ(file.readDouble(), -1e300);
    EXPECT_EQ(file.readString(), "sea");
    EXPECT_EQ(file.readString(), "");
    std::array<unsigned char, 3> bytes = {};
    file.readUCharArray(bytes.data(), 3);
    EXPECT_EQ(bytes, (std::array<unsigned char, 3>{7, 8, 9}));
    EXPECT_EQ(file.bytesLeft(), 0u);
    EXPECT_TRUE(file.close());
}

// Level files keep their switches like this, such as whether a picture is mirrored.
TEST_F(BinaryFileTest, OnlyAOneReadsAsTrue)
{
    // A switch takes four bytes with the lowest first, so these are the numbers 1 and 2.
    openWith("\1\0\0\0"s + "\2\0\0\0"s);
    EXPECT_TRUE(file.readBoolean());
    EXPECT_FALSE(file.readBoolean());
}

// Each text stands behind its length, which may count a zero byte at the end that is no part of the text.
TEST_F(BinaryFileTest, TextsAreReadWithAndWithoutAClosingZero)
{
    // The second text has a length of 4 for "sea" and its zero byte. The closing 7 is read
    // correctly only if each text used up exactly its own bytes.
    openWith("\3\0\0\0abc"s + "\4\0\0\0sea\0"s + "\0\0\0\0"s + "\7"s);
    EXPECT_EQ(file.readString(), "abc");
    EXPECT_EQ(file.readString(), "sea");
    EXPECT_EQ(file.readString(), "");
    EXPECT_EQ(file.readChar(), '\7') << "what follows the texts is misread";
}

TEST_F(BinaryFileTest, AfterABadReadEverythingIsZero)
{
    constexpr int recordBytes = 8;
    const std::string wildCounts[] = {
        "\xff\xff\xff\x7f",         // far more than there is
        "\xff\xff\xff\xff",         // negative
        "\2\0\0\0aaaaaaaaaaaaaaa"s, // one byte short of two records
    };
    // A count is checked against the bytes behind it: 2 records of 8 need 16, and 15 are refused.
    // After that even the bytes that do exist are out of reach, so readChar() gives 0 and not 'a'.
    for (const std::string& bytes : wildCounts) {
        openWith(bytes);
        EXPECT_EQ(file.readCount(recordBytes), 0);
        EXPECT_EQ(file.bytesLeft(), 0u);
        EXPECT_EQ(file.readChar(), 0);
        EXPECT_EQ(file.readString(), "");
        EXPECT_FALSE(file.close());
    }

    openWith("\2\0\0\0aaaaaaaaaaaaaaaa"s);
    EXPECT_EQ(file.readCount(recordBytes), 2) << "two whole records count as a bad read";
    EXPECT_FALSE(file.hasFailed());

    // Three bytes are wanted and two are there. The array starts with ones to show that it is
    // cleared as a whole, without keeping "ab".
    openWith("ab");
    std::array<unsigned char, 3> bytes = {1, 1, 1};
    file.readUCharArray(bytes.data(), 3);
    EXPECT_EQ(bytes, (std::array<unsigned char, 3>{}));
}

TEST_F(BinaryFileTest, WhatIsNoNumberReadsAsZero)
{
    ASSERT_TRUE(file.openWriteFile(path));
    file.writeDouble(std::numeric_limits<double>::quiet_NaN());
    file.writeFloat(std::numeric_limits<float>::infinity());
    file.writeInt(5);
    ASSERT_TRUE(file.close());

    ASSERT_TRUE(file.openReadFile(path));
    EXPECT_EQ(file.readDouble(), 0);
    EXPECT_EQ(file.readFloat(), 0);
    // The 5 shows that the two values before it were consumed and didn't count as a bad read,
    // after which this would be 0.
    EXPECT_EQ(file.readInt(), 5);
}

TEST_F(BinaryFileTest, TheOldFileStaysUntilTheNewOneIsWhole)
{
    ASSERT_TRUE(folders.writePrefs("test.bin", "old"));

    ASSERT_TRUE(file.openWriteFile(path));
    writeOneOfEach(file);
    {
        // The disk fills up only after the writing calls, so it is close() that has to notice and
        // report it.
        const support::FullDisk disk(10);
        EXPECT_FALSE(file.close());
    }
    EXPECT_EQ(folders.readPrefs("test.bin"), "old");

    {
        // Destroyed without close(), which must not put the unfinished file in place of the old
        // one.
        BinaryFile abandoned;
        ASSERT_TRUE(abandoned.openWriteFile(path));
        writeOneOfEach(abandoned);
    }
    EXPECT_EQ(folders.readPrefs("test.bin"), "old");
}

// A player's files are copied like this when the player gets another name.
TEST_F(BinaryFileTest, CopyingNothingLeavesTheOldFile)
{
    ASSERT_TRUE(folders.writePrefs("test.bin", "old"));
    const std::string other = folders.prefs.path() + "other.bin";
    // The source comes first. It is missing here and empty in the next try, and both are refused
    // before the target changes.
    EXPECT_FALSE(BinaryFile::copyFile(other, path));
    ASSERT_TRUE(folders.writePrefs("other.bin", ""));
    EXPECT_FALSE(BinaryFile::copyFile(other, path));
    EXPECT_EQ(folders.readPrefs("test.bin"), "old");
    EXPECT_TRUE(BinaryFile::copyFile(path, other));
    EXPECT_EQ(folders.readPrefs("other.bin"), "old");
}

TEST_F(BinaryFileTest, AMissingFileReadsAsZero)
{
    EXPECT_FALSE(file.openReadFile(folders.prefs.path() + "none.bin"));
    EXPECT_EQ(file.readInt(), 0);
    EXPECT_FALSE(file.close());
}
