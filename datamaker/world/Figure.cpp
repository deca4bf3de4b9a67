/*
 * Measures pictures and skeletons in art units, and cuts masks into convex pieces. A figure is a
 * list of parts, each a mask with its hull and its pose at rest; the poses push `reach` outwards,
 * and it never shrinks. The natural size and the size of `paintAtRest` come from `reach`, so
 * `sway` has to be called before they are used. `convexPiecesOf` needs no figure, only a mask.
 */
#include "datamaker/world/Figure.h"

#include "graphics/images/ImageMap.h"
#include "graphics/skeleton/SkeletonState.h"
#include "world/physics/ShapeDefConPoly.h"

#include <algorithm>
#include <cmath>

namespace datamaker {

using BGUI::Matrix2d;
using BGUI::Outline;
using BGUI::Vector2d;

namespace {

constexpr int momentsPerAnimation = 5;

constexpr std::size_t mostPieces = 5;
constexpr int cutsTried = 12; // along each axis of a piece

// Shares of the visible area. A cut must save so much empty area to be made, and a smaller piece is
// left out.
constexpr double leastGain = 0.06;
constexpr double leastPiece = 0.02;

// Parts up to twice this share of the longer side in width count as thin and are left out. If less than
// `leastSolid` of the pixels would remain, the thin parts are the body itself and are kept.
constexpr double thinness = 0.008;
constexpr double leastSolid = 0.5;

Matrix2d placeOf(const ImageBoneLinkState& link)
{
    return link.getBoneState().getSkinTransform() * link.getTransform();
}

struct Cut {
    std::size_t piece = 0;
    std::array<Mask::Box, 2> halves;
    double gain = 0; // the empty area that the hulls of the two halves leave out
};

// Tries each piece at the shares 1/12 to 11/12 along both axes. If no cut saves anything, the
// result keeps its gain of 0, which makes the caller stop.
Cut bestCut(const Mask& mask, const std::vector<Mask::Box>& pieces)
{
    Cut best;
    for (std::size_t piece = 0; piece < pieces.size(); ++piece) {
        const double whole = areaOf(mask.hull(pieces[piece]));
        for (const bool sideBySide : {true, false})
            for (int i = 1; i < cutsTried; ++i) {
                const auto halves = pieces[piece].cut(sideBySide, double(i) / cutsTried);
                const double gain =
                    whole - areaOf(mask.hull(halves[0])) - areaOf(mask.hull(halves[1]));
                if (gain > best.gain)
                    best = {piece, halves, gain};
            }
    }
    return best;
}

}

Figure::Figure(Silhouettes& silhouettes, const BGUI::ImageMapCellPair& pair)
{
    addPart(silhouettes, pair, {});
}

Figure::Figure(Silhouettes& silhouettes, const std::shared_ptr<Skeleton>& skeleton)
{
    SkeletonState state(skeleton);
    std::vector<ImageBoneLinkState*> links = state.getOrderedBoneLinks();
    // Must come before the parts are made: `parts[i]` and `links[i]` have to belong to the same
    // picture in the loop over the animations.
    std::erase_if(links, [](const ImageBoneLinkState* link) { return !link->getLink().pair; });

    state.getRootBoneState()->updateTree({});
    for (const ImageBoneLinkState* link : links)
        addPart(silhouettes, *link->getLink().pair, placeOf(*link));

    for (int slot = 0; slot < AnimationSlot::count; ++slot)
        for (int moment = 0; moment < momentsPerAnimation; ++moment) {
            // Gives 0, 0.2, 0.4, 0.6 and 0.8; the moment 1 itself isn't measured.
            const float time = float(moment) / momentsPerAnimation;
            state.getRootBoneState()->updateTreeAnim({}, slot, time, time, nullptr);
            for (std::size_t i = 0; i < links.size(); ++i)
                widen(parts[i], placeOf(*links[i]));
        }
}

void Figure::addPart(Silhouettes& silhouettes, const BGUI::ImageMapCellPair& pair,
                     const Matrix2d& atRest)
{
    const BGUI::Cell& cell = *pair.imageMap->getCell(pair.cell);
    const Mask& mask = silhouettes.maskOf(pair);
    // The part keeps the mask's address, so the mask has to outlive the figure's use of it. With a
    // `scaleFromRaw` of 2, a pixel is half a unit.
    parts.push_back({&mask, mask.hull(mask.all(), 0), 1 / cell.scaleFromRaw, atRest});
    widen(parts.back(), atRest);
    canvas.x = std::max(canvas.x, cell.origWidth / cell.scaleFromRaw);
    canvas.y = std::max(canvas.y, cell.origHeight / cell.scaleFromRaw);
}

void Figure::widen(const Part& part, const Matrix2d& pose)
{
    for (const Vector2d& corner : part.hull)
        widen(pose * (corner * part.unitsPerPixel));
}

void Figure::widen(const Vector2d& point)
{
    // Only distances count, not sides: points at x -30 and 50 give a reach of 50, and so a width
    // of 100.
    reach = {std::max(reach.x, std::abs(point.x)), std::max(reach.y, std::abs(point.y))};
}

void Figure::sway(double swayAmount, double rippleAmount, double noEffectRatioY)
{
    for (const Part& part : parts)
        for (const Vector2d& corner : part.hull) {
            const Vector2d point = corner * part.unitsPerPixel;
            // With a `noEffectRatioY` of 0.25, a point at y = -canvas.y / 2 gets 0.75 of the
            // movement, and from canvas.y / 4 on it gets none.
            const double effect = std::max(0.0, 0.5 - point.y / canvas.y - noEffectRatioY);
            widen({std::abs(point.x) + effect * swayAmount * canvas.x,
                   std::abs(point.y) + effect * rippleAmount * canvas.y});
        }
}

int Figure::getNaturalWidth() const
{
    // Rounded before it is doubled, so the size is even: a reach of 50.4 gives 100, not 101.
    return 2 * int(std::lround(reach.x));
}

int Figure::getNaturalHeight() const
{
    return 2 * int(std::lround(reach.y));
}

Mask Figure::paintAtRest() const
{
    Mask whole(getNaturalWidth(), getNaturalHeight());
    for (const Part& part : parts) {
        Matrix2d place = part.atRest;
        place.scale(part.unitsPerPixel);
        whole.paint(*part.mask, place);
    }
    return whole;
}

std::vector<Outline> convexPiecesOf(const Mask& mask)
{
    const Mask::Box all = mask.all();
    // A longer side of 500 pixels gives 0.008 * 500 = 4 as the amount to erode.
    const Mask eroded = mask.eroded(int(std::lround(thinness * std::max(all.right, all.bottom))));
    const Mask& solid = eroded.count(all) >= leastSolid * mask.count(all) ? eroded : mask;
    const int visible = solid.count(all);

    std::vector<Mask::Box> boxes = {all};
    while (boxes.size() < mostPieces) {
        const Cut cut = bestCut(solid, boxes);
        // With 10000 visible pixels, a cut has to save more than 600.
        if (cut.gain <= leastGain * visible)
            break;
        // One half takes the place of the piece that was cut and the other goes to the end, so the
        // count grows by one and no area is listed twice.
        boxes[cut.piece] = cut.halves[0];
        boxes.push_back(cut.halves[1]);
    }

    std::vector<Outline> pieces;
    for (const Mask::Box& box : boxes)
        if (solid.count(box) > leastPiece * visible)
            pieces.push_back(simplified(solid.hull(box), ShapeDefConPoly::mostFixtureCorners));
    return pieces;
}

}
