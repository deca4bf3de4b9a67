#pragma once

#include <vector>

// Counts up the meals of a play for the victory window, one kind after the other. A kind first fades
// in and is then counted in two seconds: fewer than 60 take less, more than 20,000 take longer.
class EatenCountUp {
public:
    void restart(std::vector<int> newCounts);

    int update(); // returns how many it has added to the total, all of one kind
    void hurry(); // a player who has asked for this once also gets no fades in later counts
    void finish();

    bool isFinished() const { return currentKind >= std::ssize(counts); }
    int getCurrentKind() const { return currentKind; }
    int getTotal() const { return total; }
    int getShownCount(int kind) const;
    double getFade(int kind) const; // 0 for a kind whose turn has not come

private:
    std::vector<int> counts;
    int currentKind = 0;
    int counted = 0; // of the current kind
    int total = 0;
    double timeInKind = 0;    // seconds
    double rateRemainder = 0; // seconds that were not enough for one more
    double kindDelay = 0.2;   // seconds of each kind's fade
    bool fast = false;
};
