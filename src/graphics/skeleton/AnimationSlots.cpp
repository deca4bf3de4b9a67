/*
 * Translates between slot numbers and the names that files use for them.
 */
#include "graphics/skeleton/AnimationSlots.h"

#include <algorithm>

namespace {

// Must follow the order of the enum, as the position is the slot: "swim" is 2. Renaming an entry
// makes files with the old name lose that animation.
constexpr std::array<const char*, AnimationSlot::count> names = {
    "idle",
    "walk",
    "swim",
    "fly",
    "mouth_open_super_wide",
    "mouth_open_wide",
    "mouth_open_med_wide",
    "mouth_open_normal",
    "mouth_open_small",
    "attack",
    "custom1",
};

}

const char* AnimationSlotNames::getAnimName(int slot)
{
    return AnimationSlot::exists(slot) ? names[slot] : "error";
}

int AnimationSlotNames::getAnimNameIndex(std::string_view name)
{
    const auto found = std::ranges::find(names, name);
    return found != names.end() ? static_cast<int>(found - names.begin()) : AnimationSlot::none;
}
