/*
 * Stores the key frames of a bone and blends between the two frames around a given time.
 */
#include "graphics/skeleton/BoneAnimation.h"

#include "core/math/Angles.h"

void BoneAnimationFrame::readXML(const BGUI::XmlElement& element)
{
    // An attribute that is missing leaves its field as it was.
    element.queryFloatAttribute("time", time);
    element.queryFloatAttribute("anglediff", angle);
    element.queryFloatAttribute("lengthscale", lengthScale);
    element.queryFloatAttribute("transx", translation.x);
    element.queryFloatAttribute("transy", translation.y);
}

void BoneAnimationFrame::writeXML(BGUI::XmlElement& element) const
{
    element.setFloatAttribute("time", time);
    element.setFloatAttribute("anglediff", angle);
    element.setFloatAttribute("lengthscale", lengthScale);
    element.setFloatAttribute("transx", translation.x);
    element.setFloatAttribute("transy", translation.y);
}

void BoneAnimationFrame::readBinary(BGUI::BinaryFile& file)
{
    // The order must match writeBinary. Five floats of four bytes make the 20 in the frame's size
    // constant.
    for (float* value : {&time, &angle, &lengthScale, &translation.x, &translation.y})
        *value = file.readFloat();
}

void BoneAnimationFrame::writeBinary(BGUI::BinaryFile& file) const
{
    for (const float value : {time, angle, lengthScale, translation.x, translation.y})
        file.writeFloat(value);
}

float BoneAnimation::getAngleAtTime(float time) const
{
    const auto [first, second, ratio] = getFramesAndRatio(time);
    if (!first)
        return 0;
    // With only one frame to go by, its value holds unchanged.
    if (!second)
        return first->angle;
    // Blending the plain numbers could turn the bone the long way round. From 350 to 10 degrees
    // the difference is 20, so halfway gives 360 and not 180.
    return first->angle + BGUI::angleDifference(second->angle, first->angle) * ratio;
}

BGUI::Vector2df BoneAnimation::getTransAtTime(float time) const
{
    const auto [first, second, ratio] = getFramesAndRatio(time);
    if (!first)
        return {};
    if (!second)
        return first->translation;
    // A straight line between both: from 0 to 10 at a ratio of 0.25 gives 2.5.
    return first->translation * (1 - ratio) + second->translation * ratio;
}
