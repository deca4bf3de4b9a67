#include "datamaker/Packer.h"

#include <algorithm>
#include <numeric>

namespace datamaker {

namespace {

// Sides of a sheet are multiples of this, so that its first six mip maps halve it exactly.
constexpr int sideStep = 64;

// The lower edge of the area that is already used. Each step runs from its x to the next step's x.
class Skyline {
public:
    explicit Skyline(Extent sheet) : sheet(sheet), steps{{0, 0}} {}

    // Takes the highest free spot; the leftmost one on ties.
    std::optional<Spot> place(Extent extent)
    {
        std::optional<Spot> best;
        for (std::size_t i = 0; i < steps.size(); ++i) {
            const Spot spot{steps[i].x, lowestBelow(i, extent.width)};
            if (spot.x + extent.width > sheet.width || spot.y + extent.height > sheet.height)
                continue;
            if (!best || spot.y < best->y)
                best = spot;
        }
        if (best)
            cover(*best, extent);
        return best;
    }

private:
    int lowestBelow(std::size_t step, int width) const
    {
        int y = 0;
        for (const int right = steps[step].x + width; step < steps.size(); ++step) {
            if (steps[step].x >= right)
                break;
            y = std::max(y, steps[step].y);
        }
        return y;
    }

    void cover(Spot spot, Extent extent)
    {
        const int right = spot.x + extent.width;
        const auto first = std::ranges::find(steps, spot.x, &Spot::x);
        const auto last = std::find_if(first, steps.end(), [&](Spot s) { return s.x > right; });
        const int heightBehind = std::prev(last)->y;

        const auto next = steps.insert(steps.erase(first, last), {spot.x, spot.y + extent.height});
        if (right < sheet.width)
            steps.insert(next + 1, {right, heightBehind});
    }

    Extent sheet;
    std::vector<Spot> steps;
};

// The packing's sheet ends below the lowest rectangle.
std::optional<Packing> packOnto(Extent sheet, const std::vector<Extent>& extents,
                                const std::vector<std::size_t>& order)
{
    Packing packing{{sheet.width, sideStep}, std::vector<Spot>(extents.size())};
    Skyline skyline(sheet);

    for (const std::size_t i : order) {
        const std::optional<Spot> spot = skyline.place(extents[i]);
        if (!spot)
            return {};
        packing.spots[i] = *spot;
        while (packing.sheet.height < spot->y + extents[i].height)
            packing.sheet.height += sideStep;
    }
    return packing;
}

}

std::optional<Packing> pack(const std::vector<Extent>& extents, int largest)
{
    std::vector<std::size_t> tallestFirst(extents.size());
    std::iota(tallestFirst.begin(), tallestFirst.end(), 0);
    std::ranges::stable_sort(tallestFirst, std::greater(),
                             [&](std::size_t i) { return extents[i].height; });

    const auto areaOf = [](const Packing& packing) {
        return packing.sheet.width * packing.sheet.height;
    };
    std::optional<Packing> best;
    for (int width = sideStep; width <= largest; width += sideStep) {
        auto packing = packOnto({width, largest}, extents, tallestFirst);
        if (packing && (!best || areaOf(*packing) < areaOf(*best)))
            best = std::move(packing);
    }
    return best;
}

}
