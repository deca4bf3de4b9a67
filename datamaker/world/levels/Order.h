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

// What one line asks for: "COUNT DEFINITION SIZE PLACE OPTION...". Lengths are pixels and times are
// seconds. Names are not checked here.
struct Order {
    enum class Place { row, region, path, afloat, ground, stacked };
    enum class Motion { none, roam, follow, beside, ride, head };

    static bool isBegunBy(std::string_view word);
    static std::optional<Order> read(std::string_view firstWord, Words& words);

    bool emits = false;
    double count = 1;
    bool countIsShare = false; // of what the player must eat to outgrow the rung
    std::string definition;
    Range size;
    bool isRung = false;

    Place place = Place::row;
    Range x, y;             // of the first and the last
    std::string placeName;  // an area or a path; a region without one is the box of x and y
    Range stretch = {0, 1}; // of the path
    std::optional<double> below;
    double sink = 0;
    bool dry = false;
    std::optional<bool> facesLeft;
    double turn = 0;

    Motion motion = Motion::none;
    std::string motionName; // an area or a path; empty for that of the place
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
