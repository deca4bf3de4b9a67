/*
 * Checks how files are read, written, listed and moved below two roots, one for assets and one
 * writable, and that paths outside them are refused. The fixture builds both roots in a temporary
 * folder and puts a file beside them as the forbidden target. The writable folder and the
 * protection of assets are state of the whole process, so the fixture sets them before a test and
 * lifts the protection after it. The default writable folder is tested in child processes, which
 * hand back their result as an exit code.
 */
#include "host/Files.h"

#include "support/AssetRoot.h"
#include "support/FullDisk.h"
#include "support/LogCapture.h"
#include "support/OtherUser.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace files = host::files;

namespace {

class Files : public testing::Test {
protected:
    Files()
    {
        // This makes "data" as well, which the streams below need, because they create files but
        // no folders.
        std::filesystem::create_directories(outside.path() + "data/levels");
        EXPECT_TRUE(files::setWritableFolder(outside.path() + "prefs/new"));
        std::ofstream(outside.path() + "secret.txt") << "secret";
        std::ofstream(outside.path() + "data/fish.txt") << "fish";
        files::setAssetsProtected(false); // an earlier test may have left its engine running
    }
    ~Files() override { files::setAssetsProtected(false); }

    // Has to be declared before the root, whose initializer reads it. It is also destroyed last,
    // after the root and the log.
    const support::TemporaryFolder outside;
    const support::AssetRoot root{outside.path() + "data"};
    support::LogCapture log;
};

TEST_F(Files, ReadsWholeFilesOfBothRoots)
{
    // The length keeps the null character, at which the constructor would otherwise stop. The null
    // and the line end show that bytes pass unchanged in both directions.
    const std::string bytes("a\0b\r\n", 5);
    EXPECT_TRUE(files::writeAtomic(files::writableFolder() + "own.bin", bytes));

    EXPECT_EQ(files::read("fish.txt"), "fish");
    // A ".." is fine as long as the resolved path stays below the root.
    EXPECT_EQ(files::read("levels/../fish.txt"), "fish");
    EXPECT_EQ(files::read(files::assetRoot() + "fish.txt"), "fish");
    EXPECT_EQ(files::read(files::writableFolder() + "own.bin"), bytes);
    EXPECT_TRUE(files::exists("fish.txt"));

    // A folder is treated like a missing file: read gives the same for both, and exists denies
    // both.
    EXPECT_EQ(files::read("missing.txt"), "");
    EXPECT_EQ(files::read("levels"), "");
    EXPECT_FALSE(files::exists("missing.txt"));
    EXPECT_FALSE(files::exists("levels"));
}

TEST_F(Files, RefusesPathsThatLeaveTheRoots)
{
    // The relative paths start at the asset root, so "levels/../../secret.txt" climbs one folder
    // too far. The name with 13 characters has a null after "fish.txt", where a C function would
    // stop and open the existing file.
    const std::string paths[] = {
        "../secret.txt",
        "levels/../../secret.txt",
        "../prefs/new/own.txt", // the writable folder has its own absolute paths
        outside.path() + "secret.txt",
        files::assetRoot() + "../secret.txt",
        files::writableFolder() + "../../secret.txt",
        outside.path() + "database.txt", // begins like the root, but isn't in it
        std::string("fish.txt\0.png", 13),
        "/etc/hostname",
    };
    for (const std::string& path : paths) {
        EXPECT_EQ(files::read(path), "") << path;
        EXPECT_FALSE(files::exists(path)) << path;
        EXPECT_FALSE(files::writeAtomic(path, "changed")) << path;
        EXPECT_FALSE(files::remove(path)) << path;
        // The source exists, so only the target can be the reason for a failure.
        EXPECT_FALSE(files::rename("fish.txt", path)) << path;
    }
    EXPECT_TRUE(files::list("..").empty());
    // Nine paths need at least nine complaints. How many of the calls for one path complain is
    // left open.
    EXPECT_GE(log.count("refused"), int(std::size(paths)));

    // Read with the standard library, because files::read refuses this path. The content shows
    // that no write or rename got through.
    std::ifstream secret(outside.path() + "secret.txt");
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(secret), {}), "secret");
}

TEST_F(Files, AFullDiskLeavesTheOldFileWhole)
{
    const std::string path = files::writableFolder() + "options.xml";
    ASSERT_TRUE(files::writeAtomic(path, "old"));
    {
        // The disk is full only within this block, so the checks below see what the failed write
        // left behind.
        const support::FullDisk full(100);
        EXPECT_FALSE(files::writeAtomic(path, std::string(5000, 'x')));
    }
    EXPECT_EQ(files::read(path), "old");
    // The listing would also show a half-written temporary file.
    EXPECT_EQ(files::list(files::writableFolder()), std::vector<std::string>{"options.xml"});
    EXPECT_EQ(log.count("could not write"), 1);

    // An earlier failure mustn't stand in the way of the next write.
    EXPECT_TRUE(files::writeAtomic(path, "new"));
    EXPECT_EQ(files::read(path), "new");
    // A missing folder isn't created, so the write fails.
    EXPECT_FALSE(files::writeAtomic(files::writableFolder() + "nowhere/options.xml", "new"));
}

// Such as the two files of a level.
TEST_F(Files, WhatBelongsTogetherIsReplacedTogether)
{
    using Names = std::vector<std::string>;
    const std::string names[] = {"table", "page"};
    // Writes both files with a joint write of their own inside a common one. Leaving without a
    // commit of the outer one has to drop both texts, even though the inner ones were committed;
    // "given up" takes this way.
    const auto write = [&](const std::string& text) {
        files::JointWrite outer;
        for (const std::string& name : names) {
            files::JointWrite inner;
            if (!files::writeAtomic("fonts/" + name, text) || !inner.commit())
                return false;
            // A read still gives the earlier content here, such as "old" while "new" is being
            // written.
            EXPECT_NE(files::read("fonts/" + name), text)
                << "the inner one didn't wait for the outer one";
        }
        return text != "given up" && outer.commit();
    };
    const auto expect = [&](const std::string& text) {
        for (const std::string& name : names)
            EXPECT_EQ(files::read("fonts/" + name), text);
        EXPECT_EQ(files::list("fonts"), (Names{"page", "table"}));
    };
    // Comes first, because writing doesn't create the folder.
    std::filesystem::create_directory(files::assetRoot() + "fonts");
    EXPECT_TRUE(write("old"));
    EXPECT_FALSE(write("given up"));
    expect("old");
    EXPECT_TRUE(write("new"));
    expect("new");
}

TEST_F(Files, ListsMovesAndRemoves)
{
    // Written out of order, so that the sorted listing below can't come from the order of
    // creation.
    for (const char* name : {"levels/b.xml", "levels/a.xml", "levels/c.xml"})
        ASSERT_TRUE(files::writeAtomic(name, "level"));
    // A folder among the files, which the listing has to leave out.
    std::filesystem::create_directory(files::assetRoot() + "levels/multilevels");

    EXPECT_EQ(files::list("levels"), (std::vector<std::string>{"a.xml", "b.xml", "c.xml"}));
    EXPECT_EQ(files::list(files::assetRoot()), std::vector<std::string>{"fish.txt"});
    EXPECT_EQ(files::list(""), std::vector<std::string>{"fish.txt"});
    EXPECT_TRUE(files::list("missing").empty());

    EXPECT_TRUE(files::rename("levels/a.xml", "levels/z.xml"));
    EXPECT_TRUE(files::remove("levels/b.xml"));
    EXPECT_FALSE(files::remove("levels/b.xml"));
    EXPECT_EQ(files::list("levels"), (std::vector<std::string>{"c.xml", "z.xml"}));
}

TEST_F(Files, AFolderThatCannotBeMadeChangesNothing)
{
    // A copy and not a reference, so that the comparison at the end would notice a change.
    const std::string before = files::writableFolder();
    // The folder was set without a slash at its end. It is added, because callers append file
    // names directly.
    EXPECT_EQ(before, outside.path() + "prefs/new/");
    // A file can't have a folder below it.
    EXPECT_FALSE(files::setWritableFolder(outside.path() + "secret.txt/prefs"));
    EXPECT_FALSE(files::setWritableFolder("/proc/prefs"));
    EXPECT_FALSE(files::setWritableFolder("")); // and not the whole disk
    EXPECT_EQ(files::writableFolder(), before);
}

TEST_F(Files, ChangesToProtectedAssetsGoToThePlayersFolder)
{
    using Names = std::vector<std::string>;
    // Written before the protection starts, so these two land in the asset root itself.
    ASSERT_TRUE(files::writeAtomic("levels/a.xml", "original"));
    ASSERT_TRUE(files::writeAtomic("levels/b.xml", "original"));
    files::setAssetsProtected(true);

    EXPECT_TRUE(files::writeAtomic("levels/a.xml", "mine"));
    // An absolute path into the asset root is redirected just like a relative one.
    EXPECT_TRUE(files::writeAtomic(files::assetRoot() + "levels/c.xml", "new"));
    EXPECT_TRUE(files::writeAtomic(files::writableFolder() + "options.xml", "settings"));
    EXPECT_EQ(files::read("levels/a.xml"), "mine");
    EXPECT_EQ(files::read(files::writableFolder() + "levels/c.xml"), "new");
    // The listing merges both folders, and "a.xml", which is in both, appears once.
    EXPECT_EQ(files::list("levels"), (Names{"a.xml", "b.xml", "c.xml"}));
    // A new file counts as well as a changed one, but "options.xml" was written to the writable
    // folder directly and doesn't.
    EXPECT_EQ(files::overriddenAssets(), (Names{"levels/a.xml", "levels/c.xml"}));

    // Removes the player's copy only. The second call finds nothing but the protected original and
    // fails, and reading gives the original again.
    EXPECT_TRUE(files::remove("levels/a.xml"));
    EXPECT_FALSE(files::remove("levels/a.xml"));
    // There is only the original of this file, and moving it would take it away from the assets.
    EXPECT_FALSE(files::rename("levels/b.xml", "levels/z.xml"));
    EXPECT_EQ(files::read("levels/a.xml"), "original");

    files::setAssetsProtected(false);
    // Without protection the player's folder is no longer mixed in, so "c.xml" is gone from the
    // list.
    EXPECT_EQ(files::list("levels"), (Names{"a.xml", "b.xml"}));
}

// A damaged save is kept like this, in case that somebody can still mend it.
TEST_F(Files, AKeptCopyIsNeverReplaced)
{
    const std::string path = files::writableFolder() + "save";
    // The third round repeats a content that is already kept and must not use up a number: the
    // next new content gets ".3.bad", not ".4.bad".
    for (const char* damage : {"first", "second", "first"}) {
        ASSERT_TRUE(files::writeAtomic(path, damage));
        EXPECT_EQ(files::read(files::keepCopy(path).value()), damage);
    }
    ASSERT_TRUE(files::writeAtomic(path, "third"));
    {
        // Keeping a copy has to succeed even while the disk is full.
        const support::FullDisk full;
        EXPECT_EQ(files::keepCopy(path), path + ".3.bad");
    }
    EXPECT_EQ(files::read(path + ".bad"), "first");
    EXPECT_EQ(files::read(path + ".2.bad"), "second");
    EXPECT_EQ(files::read(path + ".3.bad"), "third");
}

// The default folder is chosen once in a process, so this needs a new one.
TEST(FilesDeathTest, AReadOnlyDefaultFolderIsStillRead)
{
    const auto readProgress = [] {
        namespace fs = std::filesystem;
        const support::TemporaryFolder home;
        const std::string folder = home.path() + "morvimarine/";
        fs::create_directory(folder);
        std::ofstream(folder + "progress") << "won";
        fs::permissions(folder, fs::perms(0555));
        // Must be set before the first call of writableFolder, which chooses the default.
        setenv("XDG_DATA_HOME", home.path().c_str(), 1);

        const support::OtherUser user(home.path());
        const bool isRead = files::read(files::writableFolder() + "progress") == "won";
        // Write permission is given back so that the temporary folder can be emptied. The error
        // code keeps a failure from throwing.
        std::error_code notTheOwner;
        fs::permissions(folder, fs::perms::all, notTheOwner);
        return isRead;
    };
    // In this style the child starts the program anew instead of continuing a fork, so no folder
    // has been chosen in it yet.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // True becomes exit code 1, so 1 means success here. The pattern is searched in what the child
    // writes to stderr.
    EXPECT_EXIT(_exit(readProgress()), testing::ExitedWithCode(1),
                "nothing can be saved: /.*/morvimarine/: Permission denied");
}

TEST(FilesDeathTest, TheDefaultFolderIsInTheDesktopsOrInTheHomeFolder)
{
    const support::TemporaryFolder home;
    const std::string usual = home.path() + ".local/share/morvimarine/";
    // A relative path such as "~/.local/share" is passed over for the usual folder, and one that
    // can't be created leads to a folder in /tmp with a complaint.
    const struct {
        const char* desktops;
        std::string folder;
        const char* complaint;
    } cases[] = {
        {"", usual, ""},
        {"~/.local/share", usual, ""}, // quoted, so that no shell has replaced the ~
        {home.path().c_str(), home.path() + "morvimarine/", ""},
        {"/proc/nowhere", "/tmp/morvimarine-", "nothing will be kept: .*'/proc/nowhere'"},
    };
    for (const auto& c : cases) {
        const auto isChosen = [&] {
            setenv("HOME", home.path().c_str(), 1);
            setenv("XDG_DATA_HOME", c.desktops, 1);
            const std::string& folder = files::writableFolder();
            // Clears away what the choice created, above all the folder in /tmp, which no
            // temporary folder cleans up.
            std::filesystem::remove(folder);
            // Only the beginning is compared, as the name in /tmp goes on after the hyphen.
            return folder.starts_with(c.folder);
        };
        // Each case runs in its own child, because a process chooses its folder once.
        EXPECT_EXIT(_exit(isChosen()), testing::ExitedWithCode(1), c.complaint) << c.desktops;
    }
}

}
