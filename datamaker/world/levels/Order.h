#pragma once

#include "core/math/Colour.h"
#include "datamaker/world/levels/Draft.h"

#include <optional>
#include <string>

namespace datamaker {

// "A..B", or one number for both ends.
struct Range {
    double from = 0;
    double to = 0;

    double at(double part) const { return std::lerp(from, to, part); }
};

// The values of one line that places creatures: "COUNT DEFINITION SIZE PLACE OPTION...". Lengths are
// pixels and times are seconds. Whether the names exist is checked by Cast.
struct Order {
    enum class Place { row, region, path, afloat, ground, stacked };
    enum class Motion { none, roam, follow, beside, ride, head };

    static bool isBegunBy(std::string_view word);
    static std::optional<Order> read(std::string_view firstWord, Words& words);

    bool emits = false;
    double count = 1;
    bool countIsShare = false; // the count is a multiple of what the player must eat on this rung
    std::string definition;
    Range size;
    bool isRung = false;

    Place place = Place::row;
    Range x, y;             // of the first creature and of the last
    std::string placeName;  // of an area or a path; empty for a region that x and y give
    Range stretch = {0, 1}; // the part of the path that is used
    std::optional<double> below;
    double sink = 0;
    bool dry = false;
    std::optional<bool> facesLeft;
    double turn = 0;

    Motion motion = Motion::none;
    std::string motionName; // of an area or a path; empty for the one where it is placed
    double heading = 0;
    double wander = 0;
    double wanderPeriod = -1;
    Range speed = {120, 120};
    std::optional<double> accel;
    double priority = 0.5;
    BGUI::Vector2d thrown;
    double spin = 0;

    bool special = false;
    std::string name;
    std::optional<double> carry;
    BGUI::Colour tint;

    Range period = {3, 5};
    double most = 5;
    double tumble = 0;
};

}
