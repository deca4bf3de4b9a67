#pragma once

#include "support/TemporaryFolder.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace support {

// The game's own program, from the test's build folder, running as a process of its own. A process that
// still runs at the end is killed, also if the test's process dies. Its log goes to a file of its own,
// unless it is given another one.
class RealProgram {
public:
    // The environment is the test's own, changed by variables such as "DISPLAY=:1".
    explicit RealProgram(const std::vector<std::string>& arguments,
                         const std::vector<std::string>& variables = {}, int otherLog = -1)
    {
        const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        std::vector<std::string> command = {"/usr/bin/env"};
        command.insert(command.end(), variables.begin(), variables.end());
        command.insert(command.end(), {"setpriv", "--pdeathsig", "KILL", folder / "morvimarine"});
        command.insert(command.end(), arguments.begin(), arguments.end());
        std::vector<char*> words;
        for (std::string& word : command)
            words.push_back(word.data());
        words.push_back(nullptr);

        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, logFile.c_str(),
                                         O_WRONLY | O_CREAT, 0600);
        if (otherLog >= 0)
            posix_spawn_file_actions_adddup2(&actions, otherLog, STDERR_FILENO);
        const int error = posix_spawn(&process, words[0], &actions, nullptr, words.data(), environ);
        posix_spawn_file_actions_destroy(&actions);
        if (error)
            throw std::runtime_error("can't start the game");
    }

    ~RealProgram()
    {
        if (process) {
            kill(process, SIGKILL);
            waitForEnd();
        }
    }

    bool hasEnded() const
    {
        siginfo_t end = {};
        return waitid(P_PID, id_t(process), &end, WEXITED | WNOHANG | WNOWAIT) == 0 && end.si_pid;
    }

    // Returns the exit status, or -1 if a signal ended the process.
    int waitForEnd()
    {
        int status = 0;
        waitpid(std::exchange(process, 0), &status, 0);
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }

    // The warnings and errors so far.
    std::string getLog() const
    {
        std::ifstream file(logFile);
        return {std::istreambuf_iterator<char>(file), {}};
    }

private:
    const TemporaryFolder scratch;
    const std::string logFile = scratch.path() + "log";
    pid_t process = 0;
};

}
