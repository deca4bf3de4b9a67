#pragma once

#include "catalogue/Rules.h"
#include "catalogue/Settings.h"

#include <span>
#include <string_view>

class ElementEntityDefs;

namespace catalogue {

// What several bases have in common. It is applied after its parent and before a base's own values.
struct Family {
    const Family* parent = nullptr;
    Settings settings;
    Rules rules;
    const char* sharedCategory = nullptr; // otherwise each base is an AI category of its own
};

// See WavyImage.
struct Sway {
    struct Wave {
        double frequency;
        double amount;
        double phase;
    };

    int gridCells; // in each direction
    Wave sway;
    Wave ripple;
    double stillPart;
};

struct Look {
    enum Type { image, swayingImage, sharedSkeleton, ownSkeleton };

    Type type;
    const char* name;
    Sway sway = {};
    const char* movingParts = nullptr; // a skeleton behind the image
};

constexpr Look image(const char* cell, const char* movingParts = nullptr)
{
    return {.type = Look::image, .name = cell, .movingParts = movingParts};
}

constexpr Look swaying(const char* cell, const Sway& sway)
{
    return {Look::swayingImage, cell, sway};
}

constexpr Look skeleton(const char* name)
{
    return {Look::sharedSkeleton, name};
}

constexpr Look skeletonCopy(const char* name)
{
    return {Look::ownSkeleton, name};
}

// Those of its particles and of its marks in the displays, as "rrggbb". Either may be null.
struct Colours {
    const char* first = nullptr;
    const char* second = nullptr;
};

// Under which eatable kind a meal of this base, or of one of its variants, is counted.
struct Kind {
    enum Type { own, existing, uncounted };

    Type type = own;
    const char* name = nullptr; // null for the name of the base
};

inline constexpr Kind uncounted = {Kind::uncounted};

constexpr Kind countsAs(const char* kind)
{
    return {Kind::existing, kind};
}

constexpr Kind ownKindNamed(const char* kind)
{
    return {Kind::own, kind};
}

// A definition that is built from scratch.
struct Base {
    const char* name;
    const Family& family;
    Look look;
    const char* displayKey;
    const char* eatenSound; // may be null
    Colours colours;
    Settings settings = {};
    Kind kind = {};
    Rules rules = {};

    const char* getKindName() const { return kind.name ? kind.name : name; }
};
using Bases = std::span<const Base>;

// The order of the rows numbers the eatable kinds. The gallery has an order of its own.
extern const Bases playerBases;
extern const Bases creatureBases;
extern const Bases surfaceAndSkyBases;
extern const Bases objectBases;

const Base* findBase(std::string_view name); // in those tables; null when it is in none

void addBases(ElementEntityDefs& defs, Bases bases);

}
