#include "datamaker/world/Silhouettes.h"

#include "core/files/Pathnames.h"
#include "graphics/images/ImageMap.h"
#include "graphics/images/ImageMapCellPair.h"
#include "world/physics/ShapeDefConPoly.h"

#include <algorithm>

namespace datamaker {

using BGUI::Outline;

namespace {

constexpr double mostEmpty = 0.1; // the share of an outline's area that may be empty
constexpr int smallest = 48;      // pixels; a box with shorter sides is not cut in two
constexpr int crumb = 64;         // a box with fewer visible pixels gets no outline

// Adds an outline around what is visible in the box. If too much of that outline would be empty, it
// cuts the box in two and outlines each half.
void addOutlines(const Mask& mask, const Mask::Box& box, std::vector<Outline>& outlines)
{
    const int visible = mask.count(box);
    if (visible < crumb)
        return;

    const Outline hull = mask.hull(box);
    if (areaOf(hull) * (1 - mostEmpty) <= visible ||
        std::max(box.width(), box.height()) < smallest) {
        outlines.push_back(simplified(hull, ShapeDefConPoly::mostFixtureCorners));
        return;
    }
    for (const Mask::Box& half : box.cut(box.width() > box.height(), 0.5))
        addOutlines(mask, half, outlines);
}

}

const std::vector<Outline>& Silhouettes::outlinesOf(const BGUI::ImageMapCellPair& pair)
{
    const auto [place, isNew] = outlines.try_emplace(&pair);
    if (isNew) {
        addOutlines(maskOf(pair), maskOf(pair).all(), place->second);
        for (Outline& outline : place->second)
            for (BGUI::Vector2d& corner : outline)
                corner /= pair.imageMap->getCell(pair.cell)->scaleFromRaw;
    }
    return place->second;
}

const Mask& Silhouettes::maskOf(const BGUI::ImageMapCellPair& pair)
{
    return masks
        .try_emplace(&pair, sheet(pair.imageMap->getFilename()), *pair.imageMap->getCell(pair.cell))
        .first->second;
}

const host::Image& Silhouettes::sheet(const std::string& name)
{
    const auto [place, isNew] = sheets.try_emplace(name);
    if (isNew)
        if (auto image =
                host::decodeImage(BGUI::Pathnames::instance().getGraphics() + name + ".png"))
            place->second = std::move(*image);
    return place->second;
}

}
