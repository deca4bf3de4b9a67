/*
 * Gives the benchmarks a common screen and the names of the levels to run, split at white space.
 */
#pragma once

#include "support/Game.h"

#include <cstdlib>
#include <iterator>
#include <sstream>
#include <string>
#include <vector>

namespace bench {

inline constexpr support::Device screen = {"wide", {1280, 720}, 160};

inline std::vector<std::string> wordsOf(const std::string& text)
{
    std::istringstream words(text);
    return {std::istream_iterator<std::string>(words), {}};
}

// Returns the levels that MORVIMARINE_LEVEL lists, or else the usual ones.
inline std::vector<std::string> levelsToMeasure(const char* usual)
{
    const char* const names = std::getenv("MORVIMARINE_LEVEL");
    // A variable that is set but empty yields no levels at all, not the usual ones.
    return wordsOf(names ? names : usual);
}

}
