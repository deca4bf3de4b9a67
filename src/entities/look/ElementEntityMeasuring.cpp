/*
 * Finds how large an entity's picture is, how much of that box its look fills, and how wide a
 * circle around it must be. calcSizeAndCoverage takes the box from measureNaturalSize, draws the
 * entity into it without its placement or scale, and counts the pixels. It stores the results in
 * geometry only when all of that succeeds. calcDiameter starts from the stored width and height,
 * so these must be set first.
 */
#include "entities/ElementEntity.h"

#include "entities/look/Cells.h"
#include "entities/look/WavyImage.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/images/ImageMap.h"
#include "graphics/images/NaturalExtents.h"
#include "graphics/skeleton/AnimationSlots.h"
#include "graphics/skeleton/Skeleton.h"
#include "graphics/skeleton/SkeletonState.h"

#include <algorithm>

using BGUI::Vector2d;

// Returns the size of a picture that is centred on the entity and holds its look in every pose.
std::optional<BGUI::Vector2<int>> ElementEntity::measureNaturalSize()
{
    // The box starts inside out. An entity with no skeleton, wavy image or simple image leaves it
    // so, and the test for right <= left then reports that there is no size.
    int left = 10000, top = 10000, right = -10000, bottom = -10000;

    initializeSkeletonState();
    if (look.skeleton &&
        !look.skeleton->getNaturalExtents(*skeletonState, left, top, right, bottom))
        return std::nullopt;
    if (wavyImage && !wavyImage->getNaturalExtents(left, top, right, bottom))
        return std::nullopt;
    if (look.simpleImage &&
        !selectCell(*look.simpleImage).getCellNaturalExtents(left, top, right, bottom))
        return std::nullopt;
    if (right <= left || bottom <= top)
        return std::nullopt;

    // Doubling the farther side keeps the entity's origin in the middle: left -30 and right 50
    // give a width of 100, not 80.
    return {{2 * std::max(std::abs(left), std::abs(right)),
             2 * std::max(std::abs(top), std::abs(bottom))}};
}

bool ElementEntity::calcSizeAndCoverage()
{
    // An entity with a sprite or visual reps is not measured here, so the result is false and its
    // geometry stays as it was.
    const auto natural = sprite || !visualReps.empty() ? std::nullopt : measureNaturalSize();
    if (!natural)
        return false;
    const auto [width, height] = *natural;

    if (SkeletonBoneState* const root = skeletonState ? skeletonState->getRootBoneState() : nullptr)
        root->updateTreeAnim({}, AnimationSlot::none, 0, 0, nullptr);
    SpriteToScreen mapping;
    // Both sizes are even, because measureNaturalSize doubles them, so the halves lose nothing and
    // one unit of the entity fills one pixel.
    mapping.set(-width / 2, -height / 2, width / 2, height / 2, 0, 0, width, height);

    // The drawing has to show the entity unmoved and at scale 1. Both values are put back before
    // the count is tested, so a failed count leaves them unchanged too.
    const Placement ownPlacement = std::exchange(placement, {});
    const double ownScale = std::exchange(size.scale, 1);
    const int faintestAlpha = look.includeTranslucentInCoverage ? 2 : 20;
    const std::optional<int> covered =
        BGUI::countCoveredPixels(width, height, faintestAlpha, [&] { drawBase(mapping); });
    placement = ownPlacement;
    size.scale = ownScale;
    // A count that failed and a picture without a covered pixel are treated alike.
    if (covered.value_or(0) == 0)
        return false;

    geometry.naturalWidth = width;
    geometry.naturalHeight = height;
    geometry.aspectRatio = static_cast<double>(height) / width;
    geometry.areaCoverage = static_cast<double>(*covered) / width / height;
    return true;
}

// The circle has to hold the shadow too, at every angle of the entity.
void ElementEntity::calcDiameter()
{
    const double width = geometry.naturalWidth;
    const double height = geometry.naturalHeight;
    geometry.naturalDiameter = std::hypot(width, height);
    if (shadow.type != shapeShadow && shadow.type != selfShadow)
        return;

    const bool isShape = shadow.type == shapeShadow;
    const Vector2d source = isShape ? shadow.sourceOffset * width : Vector2d();
    const double halfWidth = (isShape ? shadow.width : 1) * width / 2;
    const double halfHeight = (isShape ? shadow.height : 1) * height / 2;
    for (const Vector2d corner : {Vector2d(-halfWidth, -halfHeight),
                                  {halfWidth, -halfHeight},
                                  {halfWidth, halfHeight},
                                  {-halfWidth, halfHeight}})
        for (int angle = 0; angle < 360; ++angle) {
            Vector2d point = source + corner;
            point.rotatePoint(angle);
            // The offset is added after the rotation, so it keeps its direction while sourceOffset
            // turns with the entity. A self shadow of a 60 by 80 entity with an offset of 0.1 to
            // the right reaches 50 + 6 from the centre, which raises the diameter from 100 to
            // about 112.
            point += shadow.offset * width;
            geometry.naturalDiameter =
                std::max({geometry.naturalDiameter, 2 * std::abs(point.x), 2 * std::abs(point.y)});
        }
}
