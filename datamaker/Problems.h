#pragma once

#include <algorithm>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace datamaker {

// Collects the errors that stop the data build, one line each, with the file's name and what to do.
// A maker reports an error and continues, so that one build shows all of them. An error that is found
// several times, such as a wrong note in a refrain, is kept once.
class Problems {
public:
    void add(const std::filesystem::path& file, std::string_view faultAndRemedy)
    {
        add(file.string() + ": " + std::string(faultAndRemedy));
    }
    void add(const Problems& others)
    {
        for (const std::string& line : others.found)
            add(line);
    }

    bool none() const { return found.empty(); }
    const std::vector<std::string>& lines() const { return found; }

private:
    void add(const std::string& line)
    {
        if (std::ranges::find(found, line) == found.end())
            found.push_back(line);
    }

    std::vector<std::string> found;
};

}
