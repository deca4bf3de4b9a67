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
    // In levels the place may be "CALLER: PLACE". An error there is kept for the first caller only.
    void add(const std::filesystem::path& file, std::string_view faultAndRemedy)
    {
        const std::string place = file.string();
        const std::size_t caller = place.find(": ");
        const std::string ownPlace = caller == place.npos ? place : place.substr(caller + 2);
        const std::string fault = ": " + std::string(faultAndRemedy);
        addOnce(place + fault, ownPlace + fault);
    }
    void add(const Problems& others)
    {
        for (std::size_t i = 0; i < others.found.size(); ++i)
            addOnce(others.found[i], others.withoutCallers[i]);
    }

    bool none() const { return found.empty(); }
    const std::vector<std::string>& lines() const { return found; }

private:
    void addOnce(const std::string& line, const std::string& withoutCaller)
    {
        if (std::ranges::find(withoutCallers, withoutCaller) != withoutCallers.end())
            return;
        found.push_back(line);
        withoutCallers.push_back(withoutCaller);
    }

    std::vector<std::string> found;
    std::vector<std::string> withoutCallers; // the same lines
};

}
