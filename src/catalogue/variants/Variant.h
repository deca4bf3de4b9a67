#pragma once

#include "catalogue/Rules.h"
#include "catalogue/Settings.h"

#include <span>

class ElementEntityDefs;

namespace catalogue {

// A copy of a base for one level, which the second half of its name usually gives. It keeps the
// base's geometry, AI category and eatable kind.
//
// A rule that damages the player takes nothing from him unless the row or its base sets a damage. In a
// deadly level, a rule marked `deadly` eats him all the same.
struct Variant {
    const char* name;
    const char* base;
    Rules rules = {};
    Controllers controllers = {}; // on equal priority the earlier one steers
    Settings settings = {};
};
using Variants = std::span<const Variant>;

// The order of the rows has no effect.
extern const Variants walkerVariants;
extern const Variants objectVariants;
extern const Variants fishVariants;
extern const Variants airBreatherVariants;
extern const Variants invertebrateVariants;
extern const Variants submersibleVariants;
extern const Variants coastVariants;
extern const Variants swimmerVariants;
extern const Variants warshipVariants;
extern const Variants boatVariants;
extern const Variants birdVariants;
extern const Variants aircraftVariants;
extern const Variants projectileVariants;

// Logs and skips a row whose base is not registered.
void addVariants(ElementEntityDefs& defs, Variants variants);

}
