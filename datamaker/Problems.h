#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace datamaker {

// Collects the errors that stop the data build, one line each, with the file's name and what to do.
// A maker reports an error and continues, so that one build shows all of them.
class Problems {
public:
    void add(const std::filesystem::path& file, std::string_view faultAndRemedy)
    {
        found.push_back(file.string() + ": " + std::string(faultAndRemedy));
    }
    void add(const Problems& others)
    {
        found.insert(found.end(), others.found.begin(), others.found.end());
    }

    bool none() const { return found.empty(); }
    const std::vector<std::string>& lines() const { return found; }

private:
    std::vector<std::string> found;
};

}
