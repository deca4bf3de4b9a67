#pragma once

#include "core/math/Vector2d.h"
#include "graphics/skeleton/AnimationSlots.h"
#include "graphics/skeleton/KeyFrames.h"

// How far a bone is from its base pose at one moment of an animation.
struct BoneAnimationFrame {
    float time = 0;
    float angle = 0;             // degrees, for a bone that turns
    float lengthScale = 1;       // kept for the editor; bones keep their length
    BGUI::Vector2df translation; // for a bone that only moves

    static constexpr bool canCapEnds = true;
    static constexpr std::size_t bytes = 20; // in a binary file
    void readXML(const BGUI::XmlElement& element);
    void writeXML(BGUI::XmlElement& element) const;
    void readBinary(BGUI::BinaryFile& file);
    void writeBinary(BGUI::BinaryFile& file) const;
};

// The movement of one bone in one animation of its skeleton.
class BoneAnimation : public KeyFrames<BoneAnimationFrame> {
public:
    static constexpr const char* xmlName = "boneanim";

    BoneAnimationFrame* getBoneAnimationFrame(float time) { return getNearestFrame(time); }

    // These return 0 if there are no frames.
    float getAngleAtTime(float time) const; // the short way round between two frames
    BGUI::Vector2df getTransAtTime(float time) const;
};

using BoneAnimations = AnimationSlots<BoneAnimation>;
