#pragma once

#include "play/PlayFlow.h"

#include <string>

// One of the maker's other games. Its texts, pictures and settings are all named after its code.
struct SiblingGame {
    std::string code;
    int numTalkingLines = 0;

    static const SiblingGame* find(int type); // 1 to 3; null for any other number

    std::string getTitle() const;
    std::string getTalkingLine(int number) const;    // from 1
    std::string getScreenshotName(int number) const; // from 1
    const std::string& getStorePage() const;         // empty unless it was given as a setting
};

// These ask the device for the store identifiers of the settings.
bool qv1fullInstalled();
bool qv1liteInstalled();
bool qv2fullInstalled();
bool pindlewickInstalled();

// The games that must not be promoted: those on this device, and those without a store page.
InstalledProducts getProductsNotToPromote();
