#pragma once

#include <string>

// What the game asks of the device: its screen, the apps on it, its advertising service. This
// platform has no advertising and its screen doesn't turn.
class KSysAndroid {
public:
    KSysAndroid() = delete;

    static int getBrenmoPPI(); // pixels per inch

    // Asked once and then remembered. The sides are device pixels.
    static int getWaterfallPhoneBiggestSide(); // taken by a curved edge
    static int getSafeInsetBiggestSide();      // taken by a cut-out

    static bool isAppInstalled(const std::string& storeId);

    static int getViewControllerOrientation() { return 1; }
    static void setLockOrientation(int orientation) {}
    static void setLockOrientationLandscape() {}

    static void admobInitialize() {}
    static bool admobIsInitialized() { return false; }
    static void admobLoadAd() {}
    static bool admobIsAdLoaded() { return false; }
    static void admobShowAd() {}
    static bool admobGetEarnedRewardAndConsume() { return false; }
    static void admobIsOpen() {}
    static bool admobGetAndConsumeOpenedMessage() { return false; }
    static bool admobGetAndConsumeClosedMessage() { return false; }
    static bool admobGetAndConsumeFailedToLoadMessage() { return false; }
};
