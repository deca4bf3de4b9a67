#include "core/files/XmlDocument.h"
#include "profile/LevelProgress.h"
#include "profile/Options.h"
#include "profile/Profiles.h"
#include "support/EndServices.h"
#include "support/GameFolders.h"
#include "support/LogCapture.h"

#include <gtest/gtest.h>

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/ptrace.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <filesystem>
#include <functional>
#include <string>
#include <thread>

// For ProgressTest. While the disk is busy, each flush waits, but no longer than ten seconds.
std::atomic<int> flushes = 0;
std::atomic<bool> isDiskBusy = false;

// What a killed process has written stays, flushed or not, and flushing takes most of the time.
extern "C" int fsync(int file)
{
    const auto path = std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(file));
    EXPECT_TRUE(std::filesystem::is_directory(path) || path.extension() == ".new")
        << path << " has its name already: a power cut could leave it empty";
    for (int i = 0; i < 10'000 && isDiskBusy; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    ++flushes;
    return 0;
}

namespace {

const LevelKey ducky = {"ducky1", 1};

void forgetEverything()
{
    Profiles::deleteInstance(); // first, so that the stores can't save
    support::endServices();
}

bool winAndSave(int time)
{
    LevelProgress::instance().setProgressVars(0, ducky, true, time);
    return Profiles::instance().saveAll();
}

int bestTimeOf(const std::string& player)
{
    Profiles::instance().setActiveProfile(player);
    const LevelProgressItem* item = LevelProgress::instance().getLevelProgressItem(0, ducky);
    return item ? item->bestTime : 0;
}

// A session of play. Each step is over when the game has told the player that it is saved.
const std::function<bool()> steps[] = {
    [] {
        Options::instance().setDifficulty(3);
        return Options::instance().writeXML();
    },
    [] {
        Profiles::instance().makeSureAProfileIsActive();
        return winAndSave(40'000);
    },
    [] {
        Profiles::instance().addProfile("Ann");
        Profiles::instance().setActiveProfile("Ann");
        return winAndSave(30'000);
    },
    [] {
        Profiles::instance().setActiveProfile("Player 1");
        return winAndSave(35'000);
    },
    [] { return Profiles::instance().changeProfileName("Player 1", "Rob"); },
    [] { return Profiles::instance().removeProfile("Ann"); },
};

// What the next start must find after so many steps, whatever the step after them was doing.
void expectNothingLost(const support::GameFolders& folders, int stepsDone)
{
    for (const std::string& file : host::files::list(folders.prefs.path())) {
        BGUI::XmlDocument document;
        EXPECT_TRUE(!file.ends_with(".xml") || document.loadFile(folders.prefs.path() + file))
            << file;
    }
    EXPECT_TRUE(stepsDone < 1 || Options::instance().getDifficulty() == 3);

    Profiles& profiles = Profiles::instance();
    profiles.makeSureAProfileIsActive();
    const bool isRenamed = profiles.profileExists("Rob");
    EXPECT_NE(profiles.profileExists("Player 1"), isRenamed);
    EXPECT_TRUE(isRenamed ? stepsDone >= 4 : stepsDone < 5);
    EXPECT_TRUE(stepsDone < 6 || !profiles.profileExists("Ann"));

    const int time = bestTimeOf(isRenamed ? "Rob" : "Player 1");
    EXPECT_TRUE(stepsDone < 2 || time == 35'000 || (stepsDone < 4 && time == 40'000)) << time;
    EXPECT_TRUE(stepsDone < 3 || stepsDone > 4 || bestTimeOf("Ann") == 30'000);
}

// Whether the stopped process is about to make, fill, replace or delete a file.
bool isChangingAFile(pid_t process)
{
    __ptrace_syscall_info call = {};
    ptrace(PTRACE_GET_SYSCALL_INFO, process, sizeof(call), &call);
    if (call.op != PTRACE_SYSCALL_INFO_ENTRY)
        return false;
    switch (call.entry.nr) {
    case SYS_openat:
        return call.entry.args[2] & O_CREAT;
    case SYS_write:
    case SYS_renameat:
    case SYS_unlinkat:
#ifdef SYS_rename // 64-bit ARM has only the two above
    case SYS_rename:
    case SYS_unlink:
#endif
        return true;
    }
    return false;
}

// Plays the session in a process of its own, which stops each time before it changes a file. The disk
// is then as if the process had been killed, and `examine` looks at it.
template <class Examine>
void play(int& stepsDone, Examine examine)
{
    const pid_t player = fork();
    if (player == 0) {
        ptrace(PTRACE_TRACEME, 0, nullptr, nullptr);
        std::raise(SIGSTOP);
        for (const auto& step : steps) {
            if (!step())
                break;
            ++stepsDone;
        }
        _exit(0);
    }

    int status = 0;
    waitpid(player, &status, 0);
    ptrace(PTRACE_SETOPTIONS, player, nullptr, PTRACE_O_TRACESYSGOOD | PTRACE_O_EXITKILL);
    while (WIFSTOPPED(status)) {
        if (isChangingAFile(player) && !testing::Test::HasFailure())
            examine();
        ptrace(PTRACE_SYSCALL, player, nullptr, nullptr);
        waitpid(player, &status, 0);
    }
}

}

// Players change their settings, win levels, and are added, renamed and removed (the main menu hides the icon
// for the last three). The game is killed before each change that it makes to a file, and the next start must
// find all that was saved until then.
TEST(KilledProcessTest, LosesNothingThatWasSaved)
{
    const support::LogCapture log;
    const support::GameFolders played;
    void* shared =
        mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT_NE(shared, MAP_FAILED);
    int& stepsDone = *static_cast<int*>(shared);

    int changes = 0;
    const auto examine = [&] {
        SCOPED_TRACE("killed at change " + std::to_string(changes++) + ", after " +
                     std::to_string(stepsDone) + " steps");
        const support::GameFolders found;
        std::filesystem::copy(played.prefs.path(), found.prefs.path(),
                              std::filesystem::copy_options::recursive);
        expectNothingLost(found, stepsDone);
        forgetEverything();
    };
    play(stepsDone, examine);
    examine();
    EXPECT_EQ(stepsDone, std::ssize(steps)) << "a step of the session failed";
    EXPECT_GT(changes, 50) << "too few changes to files were noticed";
    munmap(shared, sizeof(int));
}
