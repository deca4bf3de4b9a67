#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

namespace support {

// An empty folder that goes away with its test. Its path ends in "/".
class TemporaryFolder {
public:
    TemporaryFolder()
    {
        std::string pattern =
            (std::filesystem::temp_directory_path() / "morvimarine-test-XXXXXX").string();
        if (mkdtemp(pattern.data()))
            folder = pattern + "/";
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
    std::string folder;
};

}
