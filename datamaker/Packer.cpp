#include "datamaker/Packer.h"

#include <algorithm>
#include <numeric>
#include <tuple>
#include <utility>

namespace datamaker {

namespace {

// Sides of a sheet are multiples of this, so that its first five mip maps halve it exactly.
constexpr int sideStep = 32;

struct Box {
    bool holds(const Box& other) const
    {
        return left <= other.left && top <= other.top && right >= other.right &&
               bottom >= other.bottom;
    }
    bool overlaps(const Box& other) const
    {
        return left < other.right && other.left < right && top < other.bottom && other.top < bottom;
    }

    int left, top, right, bottom;
};

// The free space of a sheet, kept as the largest empty boxes. These may overlap each other.
class FreeSpace {
public:
    explicit FreeSpace(Extent sheet) : boxes{{0, 0, sheet.width, sheet.height}} {}

    // Takes the highest free spot, or the leftmost of several at that height.
    std::optional<Spot> place(Extent extent)
    {
        std::optional<Box> best;
        for (const Box& box : boxes) {
            const Box wanted = {box.left, box.top, box.left + extent.width,
                                box.top + extent.height};
            if (box.holds(wanted) &&
                (!best || std::tie(box.top, box.left) < std::tie(best->top, best->left)))
                best = wanted;
        }
        if (!best)
            return {};
        take(*best);
        return Spot{best->left, best->top};
    }

private:
    void take(const Box& used)
    {
        std::vector<Box> before = std::exchange(boxes, {}), cut;
        for (const Box& box : before)
            (box.overlaps(used) ? cut : boxes).push_back(box);
        for (const Box& box : cut) {
            add({box.left, box.top, used.left, box.bottom});
            add({box.left, box.top, box.right, used.top});
            add({used.right, box.top, box.right, box.bottom});
            add({box.left, used.bottom, box.right, box.bottom});
        }
    }

    void add(const Box& added)
    {
        if (added.left >= added.right || added.top >= added.bottom ||
            std::ranges::any_of(boxes, [&](const Box& box) { return box.holds(added); }))
            return;
        std::erase_if(boxes, [&](const Box& box) { return added.holds(box); });
        boxes.push_back(added);
    }

    std::vector<Box> boxes;
};

// Packs in the given order, and then cuts the sheet off below the lowest rectangle. Returns nothing
// if the rectangles do not fit.
std::optional<Packing> packOnto(Extent sheet, const std::vector<Extent>& extents,
                                const std::vector<std::size_t>& order)
{
    Packing packing{{sheet.width, sideStep}, std::vector<Spot>(extents.size())};
    FreeSpace space(sheet);

    for (const std::size_t i : order) {
        const std::optional<Spot> spot = space.place(extents[i]);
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
    const auto areaOf = [](const Packing& packing) {
        return packing.sheet.width * packing.sheet.height;
    };
    std::optional<Packing> best;
    for (const auto side : {&Extent::height, &Extent::width}) {
        std::vector<std::size_t> longestFirst(extents.size());
        std::iota(longestFirst.begin(), longestFirst.end(), 0);
        std::ranges::stable_sort(longestFirst, std::greater(),
                                 [&](std::size_t i) { return extents[i].*side; });

        for (int width = sideStep; width <= largest; width += sideStep) {
            auto packing = packOnto({width, largest}, extents, longestFirst);
            if (packing && (!best || areaOf(*packing) < areaOf(*best)))
                best = std::move(packing);
        }
    }
    return best;
}

}
