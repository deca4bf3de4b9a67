#pragma once

#include <iterator>
#include <random>

namespace soak {

// The soak's own random numbers, which leave those of the game alone.
class Dice {
public:
    explicit Dice(unsigned seed) : generator(seed) {}

    int below(int limit) { return static_cast<int>(generator() % static_cast<unsigned>(limit)); }
    int between(int least, int most) { return least + below(most - least + 1); }
    bool oneIn(int count) { return below(count) == 0; }

    template <class Range>
    const auto& pick(const Range& range)
    {
        return range[below(static_cast<int>(std::size(range)))];
    }

private:
    std::mt19937 generator;
};

}
