#pragma once

#include "core/Singleton.h"

#include <array>
#include <cstdint>

namespace BGUI {

// The reference 32-bit Mersenne Twister.
class TRandom {
public:
    static constexpr unsigned stateSize = 2500;

    TRandom();

    void Seed(std::uint32_t s);
    void SeedArray(const std::uint32_t* words, unsigned count);

    std::uint32_t Rand32();

    // Writes the state and returns 0; a buffer that is missing or too small stays untouched, and
    // the answer is the size it needs.
    unsigned SaveState(void* buffer, unsigned size) const;
    bool RestoreState(const void* buffer); // false, and no effect, for what no generator saved

private:
    void renew();

    static constexpr int length = 624;
    std::array<std::uint32_t, length> state;
    std::int32_t index = length; // of the next word to hand out
};

// The generator for values that last, such as an installation's own. Play uses RandomNumbers.h.
class Random : public Singleton<Random> {
public:
    std::uint32_t getRand32() { return generator.Rand32(); }

private:
    friend class Singleton<Random>;
    Random();

    TRandom generator;
};

}
