/*
 * Keeps two lists of bone names, which are checked against a skeleton only when they are added.
 */
#include "graphics/skeleton/AnimationOverride.h"

#include "graphics/skeleton/Skeleton.h"

#include <algorithm>

void AnimationOverride::addNormalBone(const std::string& name, const Skeleton& skeleton)
{
    // Neither list is checked for the name, so a bone can be in both.
    if (skeleton.getBone(name))
        normalBones.push_back(name);
}

void AnimationOverride::addOverrideBone(const std::string& name, const Skeleton& skeleton)
{
    if (skeleton.getBone(name))
        overrideBones.push_back(name);
}

void AnimationOverride::copyPositioning(const Skeleton& skeleton, const AnimationOverride& other)
{
    // Goes through the add methods, which drop bones this skeleton lacks. The other set must be a
    // different object, since its lists are walked while these grow.
    for (const std::string& name : other.normalBones)
        addNormalBone(name, skeleton);
    for (const std::string& name : other.overrideBones)
        addOverrideBone(name, skeleton);
}

bool AnimationOverride::isNormalBone(std::string_view name) const
{
    return std::ranges::find(normalBones, name) != normalBones.end();
}

bool AnimationOverride::isOverrideBone(std::string_view name) const
{
    return std::ranges::find(overrideBones, name) != overrideBones.end();
}
