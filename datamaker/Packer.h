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

// Packs rectangles on the smallest sheet whose sides are multiples of 32 up to `largest`.
// Returns nothing if they do not fit.
std::optional<Packing> pack(const std::vector<Extent>& extents, int largest);

}
