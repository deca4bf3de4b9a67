/*
 * Draws a posed tree of bones and serves the editor's picking and placing. Each method but
 * setToDefaultPos handles its own bone first and then passes the same matrix on to the children.
 * The tree has to be posed beforehand, because the positions come from the skin and total
 * matrices.
 */
#include "graphics/Shapes.h"
#include "graphics/skeleton/SkeletonBoneState.h"

using BGUI::Matrix2d;
using BGUI::Matrix2df;
using BGUI::Vector2d;

void SkeletonBoneState::drawCells(const Matrix2df& m) const
{
    for (const ImageBoneLinkState& link : links)
        link.drawFromBone(m, 1);
    for (const auto& child : children)
        child->drawCells(m);
}

void SkeletonBoneState::drawSpecificCell(const Matrix2df& m,
                                         const BGUI::ImageMapCellPair* pair) const
{
    for (const ImageBoneLinkState& link : links)
        if (link.getLink().pair == pair) {
            link.draw(m * skin, 1);
            link.drawSelector(m * skin);
        }
    for (const auto& child : children)
        child->drawSpecificCell(m, pair);
}

void SkeletonBoneState::drawBones(const Matrix2df& m, const SkeletonBoneState* highlighted) const
{
    const Vector2d start = m * Vector2d(getStartPos());
    const Vector2d end = m * Vector2d(getEndPos());
    // The highlighted bone gets 0.2 in the first two colour channels, the others 1 throughout.
    const double c = this == highlighted ? 0.2 : 1;

    BGUI::Shapes& shapes = BGUI::Shapes::instance();
    if (bone->getTranslationOnly())
        shapes.drawDashedLine(nullptr, start.x, start.y, end.x, end.y, c, c, 1, 1);
    else
        shapes.drawLine(nullptr, start.x, start.y, end.x, end.y, c, c, 1, 1);
    shapes.drawArrowHead(nullptr, start.x, start.y, end.x, end.y, c, c, 1, 1);

    for (const auto& child : children)
        child->drawBones(m, highlighted);
}

void SkeletonBoneState::findClosestBone(double x, double y, const Matrix2d& m,
                                        SkeletonBoneState*& closest, double& distance)
{
    const double away = (m * Vector2d(getEndPos()) - Vector2d(x, y)).getR();
    // On a tie the bone visited first wins, a parent before its children. If no end is near
    // enough, closest keeps the caller's value.
    if (away < distance) {
        closest = this;
        distance = away;
    }
    for (const auto& child : children)
        child->findClosestBone(x, y, m, closest, distance);
}

void SkeletonBoneState::setToDefaultPos(ImageBoneLinkState& linkState) const
{
    // The link is placed relative to its bone, so the inverse of the skin cancels the bone's own
    // position and turn. This changes the link, not the pose.
    const Matrix2df upright = skin.getInverse();
    ImageBoneLink& link = linkState.getLink();
    link.translation = {upright.tx, upright.ty};
    link.angle = upright.getAngle();
}
