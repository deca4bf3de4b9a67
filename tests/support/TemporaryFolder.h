#pragma once

#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <string>

namespace support {

// An empty folder that goes away with its test. Its path ends in "/". It lies in memory where there
// is room for it: tests write thousands of small files, and a busy disk lets each of them wait.
// Whoever runs a program that may be killed sets TMPDIR instead, and clears that folder afterwards.
class TemporaryFolder {
public:
    TemporaryFolder()
    {
        constexpr std::uintmax_t enough = 1 << 30; // bytes, for all that run at the same time

        std::error_code ignored;
        const std::string memory = "/dev/shm";
        if (std::getenv("TMPDIR") || std::filesystem::space(memory, ignored).available < enough ||
            !makeIn(memory))
            makeIn(std::filesystem::temp_directory_path().string());
    }

    ~TemporaryFolder()
    {
        std::error_code ignored;
        if (!folder.empty())
            std::filesystem::remove_all(folder, ignored);
    }

    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::string& path() const { return folder; }

    void clear()
    {
        std::error_code ignored;
        for (const auto& entry : std::filesystem::directory_iterator(folder, ignored))
            std::filesystem::remove_all(entry, ignored);
    }

private:
    bool makeIn(const std::string& parent)
    {
        std::string pattern = parent + "/morvimarine-test-XXXXXX";
        if (!mkdtemp(pattern.data()))
            return false;
        folder = pattern + "/";
        return true;
    }

    std::string folder;
};

}
