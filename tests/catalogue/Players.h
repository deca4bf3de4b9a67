#pragma once

// What a player can be.
inline constexpr const char* playerCreatures[] = {"shark", "dolphin", "goldfish"};
