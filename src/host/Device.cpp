#include "host/Device.h"

#include "host/Http.h"
#include "host/Log.h"

#include <SDL.h>

#include <cmath>
#include <utility>

namespace host::device {

namespace {

std::map<std::string, std::string> givenSettings;
std::optional<int> givenDensity;
float givenHeldAngle = 0;

}

bool hasDesktop()
{
    const char* driver = SDL_GetCurrentVideoDriver();
    return driver && std::string_view(driver) != "offscreen" && std::string_view(driver) != "dummy";
}

int pixelsPerInch()
{
    if (givenDensity)
        return *givenDensity;

    float diagonal = 0;
    const bool isKnown = hasDesktop() && SDL_GetDisplayDPI(0, &diagonal, nullptr, nullptr) == 0;
    return isKnown && diagonal >= 1 ? int(std::lround(diagonal)) : 160;
}

void setPixelsPerInch(std::optional<int> density)
{
    givenDensity = density;
}

bool isDensityGiven()
{
    return givenDensity.has_value();
}

float heldAngle()
{
    return givenHeldAngle;
}

void setHeldAngle(float degrees)
{
    givenHeldAngle = degrees;
}

bool openUrl(const std::string& url)
{
    if (!hasScheme(url, "https") && !hasScheme(url, "http")) {
        log(LogPriority::warning, "device", "not a web address: " + withoutSecrets(url));
        return false;
    }
    log(LogPriority::info, "device", "opening " + withoutSecrets(url));
    return hasDesktop() && SDL_OpenURL(url.c_str()) == 0;
}

const std::string& setting(const std::string& name)
{
    static const std::string none;
    const auto found = givenSettings.find(name);
    return found == givenSettings.end() ? none : found->second;
}

void setSettings(std::map<std::string, std::string> settings)
{
    givenSettings = std::move(settings);
}

}
