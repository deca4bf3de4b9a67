#pragma once

// What the main menu needs of the downloaded splash ads. The online module implements it.
class Promotions {
public:
    // Null unless the whole game is running. Not owned; the app module sets it.
    static inline Promotions* service = nullptr;

    virtual bool hasSplashToShow() const = 0; // an ad is ready, and no other one has been shown

    // The menu is handing over to the window "splashad": prepares that window and counts the ad as
    // shown.
    virtual void beginSplash() = 0;

protected:
    ~Promotions() = default;
};
