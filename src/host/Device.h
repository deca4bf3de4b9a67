#pragma once

#include <map>
#include <optional>
#include <string>

// Facts about the machine, and what it can be asked to do. Needs no engine.
namespace host::device {

bool hasDesktop(); // false in headless runs and tests, where nothing may pop up

int pixelsPerInch();                               // of the screen; 160 when the system doesn't say
void setPixelsPerInch(std::optional<int> density); // overrides what the system says
bool isDensityGiven();

// How far the device leans toward the player, in degrees from lying flat, where no sensor tells.
float heldAngle();
void setHeldAngle(float degrees);

// A desktop has no curved edges, no notch and no list of installed games.
inline int waterfallInset()
{
    return 0;
}
inline int safeInset()
{
    return 0;
}
inline bool isAppInstalled(const std::string& identifier)
{
    return false;
}

// Hands an http or https address to the desktop's browser, without a shell. False for anything else.
bool openUrl(const std::string& url);

// Server, shop and web addresses and shop identifiers, by name. Empty unless given at start.
const std::string& setting(const std::string& name);
void setSettings(std::map<std::string, std::string> settings);

}
