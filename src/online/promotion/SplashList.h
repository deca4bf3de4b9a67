#pragma once

#include <optional>
#include <string>
#include <vector>

namespace BGUI {

class SplashHistory;

// A clickable area of an ad, in pixels of its picture.
struct SplashAdsButtonDefinition {
    enum Kind { opensAddress = 0, dismisses = 1 };

    int x1 = 0;
    int y1 = 0;
    int x2 = 0;
    int y2 = 0;
    Kind kind = dismisses;
    std::string address;
};

struct SplashAd {
    std::string name;
    std::string picture; // its address below the ad server's
    std::vector<SplashAdsButtonDefinition> buttons;
};

// Reads the ad server's list and returns the first ad that is meant for this device and that the
// history allows. Counts this run in the history for the ads that have to wait.
std::optional<SplashAd> parseInfoXML(const std::string& list, SplashHistory& history);

// Returns whether the path, appended to a folder's address, names something inside that folder.
bool staysBelowServer(const std::string& path);

}
