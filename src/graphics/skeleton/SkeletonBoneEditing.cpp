/*
 * Turns a point to which a bone's end was dragged into the values that put it there. The object
 * versions do the calculation in skeleton coordinates, for the base values or for one keyframe.
 * The screen versions first convert the point with the inverse matrix and move the displayed end,
 * then call them.
 */
#include "graphics/skeleton/SkeletonBone.h"
#include "graphics/skeleton/SkeletonBoneState.h"

using BGUI::Matrix2d;
using BGUI::Vector2d;
using BGUI::Vector2df;

// The result is counter-clockwise on the screen, like a vector's angle. Bone angles are clockwise.
float SkeletonBone::getParentBoneAngle(const SkeletonBoneState& state) const
{
    const SkeletonBoneState* parentState = state.getParentBoneState();
    return parentState ? -parentState->getTotalTransform().getAngle() : 0;
}

void SkeletonBone::moveEndPointObject(const SkeletonBoneState& state, const Vector2d& point)
{
    Vector2df way = Vector2df(point) - state.getStartPos();
    const float parentAngle = getParentBoneAngle(state);
    if (translationOnly) {
        way.rotatePoint(-parentAngle);
        baseTranslation = way;
    } else {
        baseLength = way.getR();
        // The subtraction converts to a clockwise angle relative to the parent: with the parent at
        // 30 and the point at 90, both counter-clockwise, the bone gets -60.
        baseAngle = parentAngle - way.getTheta();
    }
}

void SkeletonBone::moveEndPointAnimObject(const SkeletonBoneState& state, const Vector2d& point,
                                          BoneAnimationFrame& frame) const
{
    Vector2df way = Vector2df(point) - state.getStartPos();
    const float parentAngle = getParentBoneAngle(state);
    if (translationOnly) {
        way.rotatePoint(-parentAngle);
        // A keyframe holds the offset from the base, since getStance adds the two: with a base of
        // (10, 0), a target of (13, 2) gives (3, 2).
        frame.translation = way - baseTranslation;
    } else {
        // Keyframes don't change the length, so the bone turns towards the point but may end short
        // of it or beyond it.
        frame.angle = BGUI::angleDifference(parentAngle - way.getTheta(), baseAngle);
    }
}

void SkeletonBone::moveEndPointScreen(SkeletonBoneState& state, const Vector2d& point,
                                      const Matrix2d& skeletonToScreen)
{
    const Vector2d end = skeletonToScreen.getInverse() * point;
    // Only this bone's end moves at once. Its children follow when the pose is next updated.
    state.setEndPos(end);
    moveEndPointObject(state, end);
}

void SkeletonBone::moveEndPointAnimScreen(SkeletonBoneState& state, const Vector2d& point,
                                          const Matrix2d& skeletonToScreen,
                                          BoneAnimationFrame& frame) const
{
    const Vector2d end = skeletonToScreen.getInverse() * point;
    state.setEndPos(end);
    moveEndPointAnimObject(state, end, frame);
}
