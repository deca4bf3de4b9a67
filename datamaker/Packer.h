#pragma once

#include <optional>
#include <vector>

namespace datamaker {

struct Extent {
    int width = 0, height = 0;
};

struct Spot {
    int x = 0, y = 0;
};

struct Packing {
    Extent sheet;
    std::vector<Spot> spots; // in the order of the given extents
};

// Lays rectangles side by side on the smallest sheet whose sides are powers of two up to `largest`.
// None when they don't fit.
std::optional<Packing> pack(const std::vector<Extent>& extents, int largest);

}
