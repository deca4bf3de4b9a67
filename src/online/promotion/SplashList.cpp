/*
 * Turns the ad server's XML list into at most one chosen ad, and checks that a picture's path
 * stays inside the server's folder. `parseInfoXML` walks the list in order, compares each ad's
 * conditions with the traits of this device, and asks the history whether the ad is due. The first
 * ad that passes both tests is read in full. The names of ads passed over for the history's sake
 * go back to the history as one more run of waiting, which changes it in memory only.
 */
#include "online/promotion/SplashList.h"

#include "core/files/XmlDocument.h"
#include "core/text/Text.h"
#include "online/promotion/SplashHistory.h"
#include "profile/Options.h"

#include <algorithm>
#include <array>

namespace BGUI {

namespace {

// Something that an ad's conditions can ask about this device.
struct Trait {
    const char* kind;
    const char* value;
};

std::array<Trait, 6> deviceTraits()
{
    return {{{"game", "morvimarine"},
             {"os", "android"},
             {"device", Options::isIPad() ? "tablet" : "phone"},
             {"version", "full"},
             {"internet", "unknown"},
             {"store", "googleplay"}}};
}

XmlElement firstChild(XmlElement& parent, const char* name)
{
    // The parent remembers how far it has been iterated. Without the reset, the search for the
    // next trait would go on after the section that the last one found.
    parent.resetIterateChildren();
    return parent.iterateChildren(name);
}

// Returns `ifUnnamed` if the conditions say nothing about this kind.
bool checkIsIncluded(XmlElement conditions, const Trait& trait, bool ifUnnamed)
{
    // Several conditions of one kind are alternatives. If "os" is named as "ios" and "android",
    // the second matches and the result is true; "ios" alone gives false, whatever `ifUnnamed` is.
    bool isNamed = false;
    while (const XmlElement condition = conditions.iterateChildren(trait.kind)) {
        if (condition.getContent() == trait.value)
            return true;
        isNamed = true;
    }
    return !isNamed && ifUnnamed;
}

bool isForThisDevice(XmlElement& splash)
{
    // Each trait has to pass both sections. The defaults differ so that an ad without conditions
    // for a kind is let in by "showonlywhen" and not kept out by "dontshowwhen".
    return std::ranges::all_of(deviceTraits(), [&](const Trait& trait) {
        return checkIsIncluded(firstChild(splash, "showonlywhen"), trait, true) &&
               !checkIsIncluded(firstChild(splash, "dontshowwhen"), trait, false);
    });
}

bool isDue(const XmlElement& splash, const std::string& name, const SplashHistory& history)
{
    // These defaults hold for an ad that sets no limits: it is shown once in all.
    int showTimes = 1;
    int showFrequency = 1;
    splash.queryIntAttribute("showtimes", showTimes);
    splash.queryIntAttribute("showfrequency", showFrequency);
    return history.localShouldBeShown(name, showTimes, showFrequency);
}

SplashAd readAd(XmlElement& splash, const std::string& name)
{
    SplashAd ad{name};
    splash.queryStringAttribute("url", ad.picture);

    XmlElement buttons = firstChild(splash, "buttons");
    while (const XmlElement element = buttons.iterateChildren("button")) {
        SplashAdsButtonDefinition& button = ad.buttons.emplace_back();
        element.queryIntAttribute("x1", button.x1);
        element.queryIntAttribute("y1", button.y1);
        element.queryIntAttribute("x2", button.x2);
        element.queryIntAttribute("y2", button.y2);
        element.queryStringAttribute("url", button.address);

        std::string action;
        element.queryStringAttribute("action", action);
        // Another action, or none, leaves the button's default kind, which dismisses the ad.
        if (action == "url")
            button.kind = SplashAdsButtonDefinition::opensAddress;
    }
    return ad;
}

}

std::optional<SplashAd> parseInfoXML(const std::string& list, SplashHistory& history)
{
    XmlDocument document;
    // An unreadable list leaves the history untouched, so no ad is counted as having waited.
    if (!document.loadString(list))
        return std::nullopt;

    std::optional<SplashAd> chosen;
    std::vector<std::string> notShown;
    XmlElement splashes = document.getRoot("splashes");
    while (XmlElement splash = splashes.iterateChildren("splash")) {
        std::string name;
        splash.queryStringAttribute("splashname", name);
        if (!chosen && !isForThisDevice(splash))
            continue;
        if (!chosen && isDue(splash, name, history))
            chosen = readAd(splash, name);
        else
            notShown.push_back(name);
    }

    // The same name may occur twice, first held back by its limits and then chosen under looser
    // ones. The chosen ad must not be counted as waiting; its record changes when it is shown.
    if (chosen)
        std::erase(notShown, chosen->name);
    history.messageNotShowing(notShown);
    return chosen;
}

// Servers decode escaped dots and slashes, and some take a backslash for a slash.
bool staysBelowServer(const std::string& path)
{
    // The added slashes let one search find ".." at the start, in the middle and at the end: ".."
    // becomes "/../". Lower case makes "%2E" and "%2e" alike, and the query is cut off because it
    // is no part of the path. "..%2Fa.png" becomes "/../a.png/" and is refused. So is "a/../b",
    // although it would end up inside the folder.
    std::string plain = "/";
    plain += stringToLower(path.substr(0, path.find_first_of("?#"))) + "/";
    searchAndReplace(plain, "%2e", ".");
    for (const char* slash : {"%2f", "%5c", "\\"})
        searchAndReplace(plain, slash, "/");
    return plain.find("/../") == std::string::npos && plain.find('\0') == std::string::npos;
}

}
