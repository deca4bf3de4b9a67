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

    // Writes the state and returns 0. If the buffer is null or too small, writes nothing and
    // returns the size needed.
    unsigned SaveState(void* buffer, unsigned size) const;
    bool RestoreState(const void* buffer); // returns false and changes nothing for an invalid state

private:
    void renew();

    static constexpr int length = 624;
    std::array<std::uint32_t, length> state;
    std::int32_t index = length; // of the next word to hand out
};

// The generator for values that are stored, such as the installation's identifier. Play uses
// RandomNumbers.h.
class Random : public Singleton<Random> {
public:
    std::uint32_t getRand32() { return generator.Rand32(); }

private:
    friend class Singleton<Random>;
    Random();

    TRandom generator;
};

}
