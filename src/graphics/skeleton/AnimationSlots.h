#pragma once

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"

#include <array>
#include <string>
#include <string_view>

// What a skeleton can play. Every bone and every cell has an animation of its own for each slot; files
// and scripts call the slots by name.
namespace AnimationSlot {

enum : int {
    none = -1, // the rest pose; any number that is not a slot means the same
    idle,
    walk,
    swim,
    fly,
    mouthOpenSuperWide,
    mouthOpenWide,
    mouthOpenMedWide,
    mouthOpenNormal,
    mouthOpenSmall,
    attack,
    custom1,
    count
};

constexpr bool exists(int slot)
{
    return slot >= 0 && slot < count;
}

}

class AnimationSlotNames {
public:
    static const char* getAnimName(int slot);           // "error" for none
    static int getAnimNameIndex(std::string_view name); // -1 for none
};

// One animation for each slot: BoneAnimations and CellAnimations.
template <class Animation>
class AnimationSlots : public AnimationSlotNames {
public:
    Animation& operator[](int slot) { return animations[slot]; }
    const Animation& operator[](int slot) const { return animations[slot]; }
    auto begin() const { return animations.begin(); }
    auto end() const { return animations.end(); }

    // Animations for unknown slots are skipped.
    void readXML(BGUI::XmlElement& element);
    void writeXML(BGUI::XmlElement& element) const;
    void readBinary(BGUI::BinaryFile& file);
    void writeBinary(BGUI::BinaryFile& file) const;

private:
    std::array<Animation, AnimationSlot::count> animations;
};

template <class Animation>
void AnimationSlots<Animation>::readXML(BGUI::XmlElement& element)
{
    while (BGUI::XmlElement child = element.iterateChildren(Animation::xmlName)) {
        std::string name;
        child.queryStringAttribute("name", name);
        if (const int slot = getAnimNameIndex(name); AnimationSlot::exists(slot))
            animations[slot].readXML(child);
    }
}

template <class Animation>
void AnimationSlots<Animation>::writeXML(BGUI::XmlElement& element) const
{
    for (int slot = 0; slot < AnimationSlot::count; ++slot) {
        BGUI::XmlElement child(Animation::xmlName);
        child.setAttribute("name", getAnimName(slot));
        animations[slot].writeXML(child);
        element.insertEndChild(child);
    }
}

template <class Animation>
void AnimationSlots<Animation>::readBinary(BGUI::BinaryFile& file)
{
    constexpr std::size_t leastBytes = 8; // an empty name and no frames
    const int count = file.readCount(leastBytes);
    for (int i = 0; i < count && !file.hasFailed(); ++i) {
        const int slot = getAnimNameIndex(file.readString());
        Animation unknown;
        (AnimationSlot::exists(slot) ? animations[slot] : unknown).readBinary(file);
    }
}

template <class Animation>
void AnimationSlots<Animation>::writeBinary(BGUI::BinaryFile& file) const
{
    file.writeInt(AnimationSlot::count);
    for (int slot = 0; slot < AnimationSlot::count; ++slot) {
        file.writeString(getAnimName(slot));
        animations[slot].writeBinary(file);
    }
}
