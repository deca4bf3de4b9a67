/*
 * Builds small tar archives byte by byte and checks what KResource makes of them: which source
 * answers for a name, how names and sizes are read, and where reading stops. The bytes go into a
 * temporary folder that is also the asset root, so archives and loose files are found by their
 * bare names. A test writes an archive, adds it, and then loads, lists or opens entries. The added
 * archives are static state, which the fixture clears after each test.
 */
#include "platform/KTSL.h"
#include "platform/files/KResource.h"
#include "support/AssetRoot.h"
#include "support/OtherUser.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <cstring>
#include <fstream>
#include <map>
#include <string>
#include <vector>

namespace {

// One header block and its data, rounded up to whole blocks.
std::string entry(const std::string& name, char type, const std::string& data,
                  const std::string& size = {}, const std::string& prefix = {})
{
    // The block starts as zeros, so shorter fields are already ended by a zero.
    std::string block(512, '\0');
    block.replace(0, name.size(), name);
    char octal[13];
    // Sizes are eleven octal digits: five bytes of data give 00000000005. A size passed in
    // replaces it, so that a header can lie about its data.
    std::snprintf(octal, sizeof(octal), "%011zo", data.size());
    block.replace(124, 11, size.empty() ? octal : size);
    // The modification time, also octal: 144 is 100 seconds.
    block.replace(136, 11, "00000000144");
    block[156] = type;
    if (!prefix.empty()) {
        // The prefix field belongs to the ustar format, so the mark has to be there for it to
        // count.
        block.replace(257, 5, "ustar");
        block.replace(345, prefix.size(), prefix);
    }
    // Five bytes of data get 507 zeros. The outer remainder keeps empty data, or data of exactly
    // 512 bytes, from getting a whole block more.
    return block + data + std::string((512 - data.size() % 512) % 512, '\0');
}

// Two blocks of zeros end a tar archive.
const std::string end(1024, '\0');

// The platform can read files, also from tar archives.
class Resource : public testing::Test {
protected:
    // This body runs before the members are destroyed, so the archives are let go while their
    // folder still exists.
    ~Resource() override { KResource::cleanup(); }

    void write(const std::string& name, const std::string& bytes)
    {
        // The stream is a temporary, so the file is closed and complete when the statement ends.
        std::ofstream(folder.path() + name, std::ios::binary) << bytes;
    }

    static std::string load(const std::string& path)
    {
        std::vector<std::uint8_t> data;
        // A word for failure, as an empty string would look like an empty file.
        return KResource::loadResource(path, data) ? std::string(data.begin(), data.end()) : "none";
    }

    // The folder has to be declared before the root, which is made from its path.
    const support::TemporaryFolder folder;
    const support::AssetRoot root{folder.path()};
};

TEST_F(Resource, ArchivesAnswerBeforeTheGamesFiles)
{
    write("fish.txt", "a file");
    EXPECT_EQ(load("fish.txt"), "a file");

    write("first.tar", entry("Fish.txt", '0', "first") + end);
    write("second.tar", entry("fish.txt", '\0', "second") + entry("bird.txt", '0', "bird") + end);
    ASSERT_EQ(KResource::addArchive("first.tar", false), resourceOk);
    ASSERT_EQ(KResource::addArchive("second.tar", false), resourceOk);
    // Three rules at once: the archive added first wins, it hides the loose file, and neither case
    // nor a leading slash matters.
    EXPECT_EQ(load("/fish.TXT"), "first");
    EXPECT_EQ(load("bird.txt"), "bird");
}

TEST_F(Resource, TellsWhetherAFileIsInAnArchiveAndItsSize)
{
    write("birds.tar", entry("bird.txt", '0', "bird") + end);
    ASSERT_EQ(KResource::addArchive("birds.tar", false), resourceOk);

    KResourceStat stat;
    ASSERT_TRUE(KResource::stat("bird.txt", stat));
    EXPECT_TRUE(stat.inArchive);
    EXPECT_EQ(stat.size, 4);
    EXPECT_EQ(stat.modificationTime, 100);
    // The archive itself is an ordinary file in the folder.
    ASSERT_TRUE(KResource::stat("birds.tar", stat));
    EXPECT_FALSE(stat.inArchive);
}

TEST_F(Resource, LogsWhereEachFileWasFoundWhenAskedTo)
{
    write("birds.tar", entry("bird.txt", '0', "bird") + end);
    ASSERT_EQ(KResource::addArchive("birds.tar", false), resourceOk);

    KResource::logOpens(true);
    const std::map<std::string, const char*> messages = {
        {"bird.txt", "Resource: opened 'bird.txt' (archive)"},
        {"birds.tar", "Resource: opened 'birds.tar' (filesystem)"},
        {"none.txt", "Resource: failed to open 'none.txt'"},
    };
    for (const auto& [path, message] : messages) {
        // Loading must fail for none.txt and for no other path. The message is compared right
        // after, before another load replaces it.
        EXPECT_EQ(load(path) == "none", path == "none.txt");
        EXPECT_STREQ(KTSL::lastMessage.data(), message);
    }
    // The switch is static too, so it is turned off for the tests that follow.
    KResource::logOpens(false);
}

TEST_F(Resource, LogsAMissingArchive)
{
    EXPECT_EQ(KResource::addArchive("none.tar", true), resourceArchiveNotAdded);
    EXPECT_EQ(KResource::addArchive("none.tar", false), resourceArchiveNotAdded);
    EXPECT_STREQ(KTSL::lastMessage.data(), "Resource: missing archive 'none.tar'");
}

TEST_F(Resource, AFileThatIsNotReadableIsNotTakenForAnEmptyOne)
{
    write("secret.tar", entry("fish.txt", '0', "fish") + end);
    std::filesystem::permissions(folder.path() + "secret.tar", std::filesystem::perms::none);
    // Permissions do not hold back a superuser, so the attempts below are made while this object
    // exists.
    const support::OtherUser user(folder.path());
    EXPECT_EQ(KResource::addArchive("secret.tar", true), resourceArchiveNotAdded);
    EXPECT_EQ(load("secret.tar"), "none");
    EXPECT_EQ(KResource().open("secret.tar", resourceRead), resourceCannotOpen);
}

TEST_F(Resource, NamesComeFromHeaderPrefixOrLongLink)
{
    const std::string longName = std::string(300, 'n') + ".txt";
    // The first name fills its field of 100 bytes and is cut to 99. The data of the L entry names
    // the entry after it, in place of "short". The next one is joined from prefix and name, and
    // the symbolic link is not counted, which leaves three.
    write("names.tar", entry(std::string(100, 'a'), '0', "cut at 99") +
                           entry("././@LongLink", 'L', longName) + entry("short", '0', "long") +
                           entry("short", '0', "short", {}, "in/folder") + entry("link", '2', "") +
                           end);
    KResource::addArchive("names.tar", false);
    EXPECT_STREQ(KTSL::lastMessage.data(), "Resource: added archive 'names.tar' with 3 entries");
    EXPECT_EQ(load(std::string(99, 'a')), "cut at 99");
    EXPECT_EQ(load(longName), "long");
    EXPECT_EQ(load("in/folder/short"), "short");
}

TEST_F(Resource, WildSizesEndTheArchive)
{
    // A negative size, one of about 8 GB, and octal 1001, which is 513: one byte more than the
    // single block left in the file.
    for (const char* size : {"-0000000001", "77777777777", "00000001001"}) {
        SCOPED_TRACE(size);
        write("bad.tar", entry("good", '0', "good") + entry("bad", '0', "bad", size));
        KResource::addArchive("bad.tar", false);
        // Entries before the bad one stay usable.
        EXPECT_EQ(load("good"), "good");
        EXPECT_EQ(load("bad"), "none");
        // Otherwise the archive of this round could answer for "good" in the next.
        KResource::cleanup();
    }
}

TEST_F(Resource, FoldersListWhatLiesDirectlyInThem)
{
    write("folders.tar", entry("data/", '5', "") + entry("data/a.png", '0', "a") +
                             entry("data/sub/", '5', "") + entry("data/sub/b.png", '0', "b") +
                             entry("database.png", '0', "c") + end);
    KResource::addArchive("folders.tar", false);

    const auto list = [](const char* folder) {
        std::string names;
        KResource::enumerateFolderInArchives(folder, [&](const char* name, bool isFolder) {
            names += std::string(name) + (isFolder ? " folder, " : ", ");
            return true;
        });
        return names;
    };
    // The folder itself and the deeper b.png are left out, and database.png must not match just
    // because its name begins alike.
    EXPECT_EQ(list("data/"), "a.png, sub/ folder, ");
    EXPECT_EQ(list("data"), "a.png, "); // without a slash at its end it lists only files
}

TEST_F(Resource, ReadingStaysInsideTheEntryAndTheBuffer)
{
    write("four.tar", entry("four", '0', "four") + entry("next", '0', "next") + end);
    write("file", "file");
    KResource::addArchive("four.tar", false);

    KResource resource;
    // The dots show which bytes a read has touched.
    char buffer[12] = "...........";
    int position = 0;
    EXPECT_EQ(resource.read(buffer, 1), resourceNotOpen);
    EXPECT_EQ(resource.open("four", KResourceMode(1)), resourceBadMode);
    EXPECT_EQ(resource.open("none", resourceRead), resourceCannotOpen);

    ASSERT_EQ(resource.open("four", resourceRead), resourceOk);
    // Only four bytes exist, so the read reports failure but still delivers them. Nothing of the
    // next entry follows, and the position moves on by the full 10.
    EXPECT_EQ(resource.read(buffer, 10), resourceFailed);
    EXPECT_STREQ(buffer, "four.......");
    resource.tell(position);
    EXPECT_EQ(position, 10);

    // Within an archive a position before the start is accepted. The read then fails and gives
    // three zeros, while the r from before stays.
    EXPECT_EQ(resource.seek(fromStart, -20), resourceOk);
    EXPECT_EQ(resource.read(buffer, 3), resourceFailed);
    EXPECT_EQ(std::memcmp(buffer, "\0\0\0r.......", 11), 0);
    EXPECT_EQ(resource.seek(fromEnd, -2), resourceOk);
    EXPECT_EQ(resource.read(buffer, 2), resourceOk);
    EXPECT_EQ(buffer[0], 'u');

    // Opened without closing the entry first. Unlike an archive entry, a loose file refuses a
    // position before its start.
    ASSERT_EQ(resource.open("file", resourceRead), resourceOk);
    EXPECT_EQ(resource.seek(fromStart, -1), resourceFailed);
    EXPECT_EQ(resource.seek(fromStart, 2), resourceOk);
    EXPECT_EQ(resource.read(buffer, 5), resourceFailed);
    EXPECT_EQ(std::string(buffer, 2), "le");
}

}
