/*
 * Poses, draws and picks one cell of a skeleton. The animation functions set the corner colours
 * and the scale, and from these and the link's placement computeTransform derives the matrix on
 * the bone. Drawing goes from the cell through that matrix, then the bone's skin transform, then
 * the caller's matrix, so the bone must be posed first. The functions at the end serve the editor.
 */
#include "graphics/skeleton/ImageBoneLinkState.h"

#include "graphics/Shapes.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/skeleton/SkeletonBoneState.h"

#include <algorithm>

using BGUI::Colour;
using BGUI::Matrix2d;
using BGUI::Matrix2df;
using BGUI::Vector2d;

namespace {

// Null for a link whose cell name is unknown; callers have to test for it.
const BGUI::Cell* cellOf(const ImageBoneLink& link)
{
    return link.pair ? link.pair->imageMap->getCell(link.pair->cell) : nullptr;
}

}

void ImageBoneLinkState::computeTransform()
{
    transform.setScaleXY(scale.x, scale.y);
    transform.translate(link->translation);
    transform.rotate(link->angle);
}

void ImageBoneLinkState::copyPositioning(const ImageBoneLinkState& other)
{
    // Copied as it stands, so it reflects the placement of the other's link until computeTransform
    // runs again.
    transform = other.transform;
    corners = other.corners;
    scale = other.scale;
}

void ImageBoneLinkState::updateAnim(int slot, float time)
{
    if (AnimationSlot::exists(slot)) {
        corners = link->animations[slot].getCornerColoursAtTime(time);
        scale = link->animations[slot].getScaleAtTime(time);
    } else {
        // Without an animation the tint and scale go back to rest instead of keeping their last
        // values.
        corners = {};
        scale = {1, 1};
    }
    computeTransform();
}

void ImageBoneLinkState::updateAnimBlend(const ImageBoneLinkState& from, int slot, float time,
                                         float ratio)
{
    updateAnim(slot, time);
    // The slot's own pose is already in this object and serves as the second input. From scale 1
    // to scale 2 at ratio 0.25 gives 1.25. A slot that doesn't exist gives the rest pose at once,
    // without a fade.
    if (AnimationSlot::exists(slot))
        combine(from, *this, ratio);
}

// Either input may be this object, since each value is read before it is overwritten. The
// transform is rebuilt from the mixed scale, not mixed itself.
void ImageBoneLinkState::combine(const ImageBoneLinkState& a, const ImageBoneLinkState& b,
                                 float ratio)
{
    for (std::size_t i = 0; i < corners.size(); ++i)
        corners[i] = a.corners[i] * (1 - ratio) + b.corners[i] * ratio;
    scale = a.scale * (1 - ratio) + b.scale * ratio;
    computeTransform();
}

void ImageBoneLinkState::drawCell(const BGUI::ImageMapCellPair* pair, const Matrix2df& m,
                                  const CornerColours& colours, float opacity) const
{
    if (!pair)
        return;
    // The blit takes no cell, so the cell has to be selected first.
    pair->setCell();
    pair->imageMap->blitAlphaRectCellSourceFxFMat(m * transform, colours[0], colours[1], colours[2],
                                                  colours[3], opacity);
}

void ImageBoneLinkState::draw(const Matrix2df& m, float opacity) const
{
    drawCell(link->pair, m, corners, opacity);
}

void ImageBoneLinkState::draw(const Matrix2df& m, const Colour& colour, float opacity) const
{
    CornerColours tinted;
    std::ranges::transform(corners, tinted.begin(),
                           [&colour](const Colour& corner) { return corner * colour; });
    drawCell(link->pair, m, tinted, opacity);
}

void ImageBoneLinkState::drawFromBone(const Matrix2df& m, float opacity) const
{
    draw(m * boneState->getSkinTransform(), opacity);
}

void ImageBoneLinkState::drawFromBone(const Matrix2df& m, const Colour& colour, float opacity) const
{
    draw(m * boneState->getSkinTransform(), colour, opacity);
}

void ImageBoneLinkState::drawCellFromBone(const Matrix2df& m, const BGUI::ImageMapCellPair* other,
                                          float opacity) const
{
    // The other cell takes over this link's placement, scale and tint.
    drawCell(other, m * boneState->getSkinTransform(), corners, opacity);
}

Vector2d ImageBoneLinkState::getCenter() const
{
    // The cell is centred on the origin of its own space, so the translation of the whole matrix
    // is its centre.
    const Matrix2df placed = boneState->getSkinTransform() * transform;
    return {placed.tx, placed.ty};
}

bool ImageBoneLinkState::contains(int x, int y, const Matrix2df& m)
{
    const BGUI::Cell* cell = cellOf(*link);
    if (!cell)
        return false;
    // The editor may have moved the link since the last pose, and getCenter reads the transform.
    computeTransform();
    const Vector2d point = m.getInverse() * Vector2d(x, y);
    // Tests a circle as wide as the cell's longer side: a cell of 40 by 100 is hit within 50 of
    // its centre, even beside its narrow edge.
    return (point - getCenter()).getR() < std::max(cell->origWidth, cell->origHeight) / 2.0;
}

void ImageBoneLinkState::drawSelector(const Matrix2df& m) const
{
    const BGUI::Cell* cell = cellOf(*link);
    if (!cell)
        return;

    // Moves the origin from the centre of the uncropped cell to the corner of its visible part.
    // With an original width of 100, a crop offset of 10 and a visible width of 60, the quad runs
    // from -40 to 20.
    Matrix2d toScreen = m * transform;
    toScreen.translate(cell->cropOffsetX - cell->origWidth / 2.0,
                       cell->cropOffsetY - cell->origHeight / 2.0);
    // The corners go round the outline, unlike the row by row order of CornerColours.
    const Vector2d a = toScreen * Vector2d(0, 0);
    const Vector2d b = toScreen * Vector2d(cell->visualWidth, 0);
    const Vector2d c = toScreen * Vector2d(cell->visualWidth, cell->visualHeight);
    const Vector2d d = toScreen * Vector2d(0, cell->visualHeight);
    BGUI::Shapes::instance().drawQuad(nullptr, a.x, a.y, b.x, b.y, c.x, c.y, d.x, d.y, 1, 0, 0,
                                      0.3);
}
