#pragma once

#include <string>
#include <vector>

namespace BGUI {

struct SplashShownInPast {
    std::string name;
    int timesShown = 0;
    int runsSinceLastShown = 0;
};

// How often each splash ad has been shown, and how many runs ago. Changes stay in memory until
// `writeXML`.
class SplashHistory {
public:
    void readXML();
    void writeXML() const;

    // An ad may be shown `showTimes` times in all, and once in `showFrequency` runs.
    bool localShouldBeShown(const std::string& name, int showTimes, int showFrequency) const;

    void messageShowing(const std::string& name);
    void messageNotShowing(const std::vector<std::string>& names); // each counts one more run, once

private:
    std::vector<SplashShownInPast> records;
};

}
