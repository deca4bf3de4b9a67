#pragma once

#include "catalogue/bases/Base.h"

#include <ranges>

// The names of what a player can be.
inline const auto playerCreatures =
    std::views::transform(catalogue::playerBases, &catalogue::Base::name);
