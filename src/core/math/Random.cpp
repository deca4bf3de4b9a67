/*
 * Generates 32-bit random numbers with the Mersenne Twister. Seeding fills the state and marks it
 * as used up, so the first Rand32 renews the block before it hands out words. Rand32 then
 * scrambles one word per call until the block runs out. Saving and restoring copy the index and
 * the words, so a sequence can continue where it stopped.
 */
#include "core/math/Random.h"

#include <algorithm>
#include <cstring>
#include <ctime>

namespace BGUI {

namespace {

constexpr std::uint32_t mixed(std::uint32_t word)
{
    return word ^ (word >> 30);
}

}

TRandom::TRandom()
{
    constexpr std::uint32_t words[] = {0xD4C4CF4B, 0x3E2019A7, 0xE6489797, 0x5746FCB5};
    SeedArray(words, 4);
}

void TRandom::Seed(std::uint32_t s)
{
    state[0] = s;
    for (int i = 1; i < length; ++i)
        state[i] = 1812433253u * mixed(state[i - 1]) + i;
    index = length;
}

void TRandom::SeedArray(const std::uint32_t* words, unsigned count)
{
    // A fixed base that the words are mixed into. Without words it remains the seed.
    Seed(19650218);
    if (!words || count == 0)
        return;

    int i = 1;
    const auto advance = [&] {
        if (++i < length)
            return;
        // Word 1 is mixed with the word before it, so the last word is copied to the front when
        // the index wraps.
        state[0] = state[length - 1];
        i = 1;
    };

    // Runs for the longer of the two, so that no seed word and no state word from 1 up is left
    // out.
    for (unsigned step = 0; step < std::max<unsigned>(length, count); ++step) {
        const unsigned j = step % count;
        state[i] = (state[i] ^ (mixed(state[i - 1]) * 1664525u)) + words[j] + j;
        advance();
    }
    for (int step = 1; step < length; ++step) {
        state[i] = (state[i] ^ (mixed(state[i - 1]) * 1566083941u)) - i;
        advance();
    }
    // Guarantees a state that is not all zero, which would produce nothing but zeros.
    state[0] = 0x80000000;
}

std::uint32_t TRandom::Rand32()
{
    if (index >= length)
        renew();

    std::uint32_t y = state[index++];
    y ^= y >> 11;
    y ^= (y << 7) & 0x9D2C5680;
    y ^= (y << 15) & 0xEFC60000;
    return y ^ (y >> 18);
}

// Works in place, so later words are computed from words that were already renewed.
void TRandom::renew()
{
    for (int k = 0; k < length; ++k) {
        const std::uint32_t y = (state[k] & 0x80000000) | (state[(k + 1) % length] & 0x7FFFFFFF);
        state[k] = state[(k + 397) % length] ^ (y >> 1) ^ (y & 1 ? 0x9908B0DF : 0);
    }
    index = 0;
}

unsigned TRandom::SaveState(void* buffer, unsigned size) const
{
    static_assert(stateSize == sizeof index + sizeof state);
    // Returning the needed size lets a caller pass null to ask for it; 0 means success.
    if (!buffer || size < stateSize)
        return stateSize;

    std::memcpy(buffer, &index, sizeof index);
    std::memcpy(static_cast<char*>(buffer) + sizeof index, state.data(), sizeof state);
    return 0;
}

bool TRandom::RestoreState(const void* buffer)
{
    if (!buffer)
        return false;

    std::int32_t savedIndex;
    std::memcpy(&savedIndex, buffer, sizeof savedIndex);
    // Checked before anything is changed, so a failed restore keeps the current sequence. An index
    // equal to `length` is valid and means that a renewal is due.
    if (savedIndex < 0 || savedIndex > length)
        return false;

    index = savedIndex;
    std::memcpy(state.data(), static_cast<const char*>(buffer) + sizeof index, sizeof state);
    return true;
}

Random::Random()
{
    generator.Seed(static_cast<std::uint32_t>(std::time(nullptr)));
}

}
