#pragma once

// A platform's service for achievements, statistics and leaderboards, as far as the game calls it.
// The online module implements it.
class Achievements {
public:
    // Null unless the whole game is running. Not owned; the app module sets it.
    static inline Achievements* service = nullptr;

    virtual void update() = 0;                 // first thing in every update
    virtual bool getOverlayActive() const = 0; // play pauses while the service covers the screen
    virtual void addTotalEaten(int count) = 0; // entities eaten in a finished level
    virtual int getTotalEaten() const = 0;     // 0 if the service keeps no total
    virtual void calculateAndReportAll() = 0;  // after a victory has been saved

protected:
    ~Achievements() = default;
};
