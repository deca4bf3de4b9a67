#pragma once

#include "graphics/images/ImageMapCellPair.h"
#include "graphics/skeleton/AnimationOverride.h"
#include "graphics/skeleton/SkeletonBone.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class SkeletonState;

// The definition of an animated creature: a tree of bones with cells attached. All creatures of a
// kind share it; each has its own pose, a SkeletonState.
//
// A pose points to the bones and links that it was made for. After adding or removing any, create
// the skeleton's poses again, or edit a copy instead.
class Skeleton {
public:
    Skeleton(); // one bone, "root", at (0, 0)
    Skeleton(const Skeleton& other);
    Skeleton& operator=(const Skeleton&) = delete;

    const std::string& getName() const { return name; }
    void setName(const std::string& newName) { name = newName; } // registered ones: SkeletonManager

    SkeletonBone* getRootBone() const { return root.get(); } // never none
    SkeletonBone* getBone(std::string_view boneName) const;  // the first of that name, or null
    int getNumSubBones() const { return root->getNumSubBones() + 1; }
    void copyOver(const Skeleton& other); // copies the bones and keeps its own name

    // These append to the list. A bone comes before its children.
    void getBoneVector(std::vector<SkeletonBone*>& bones) const;
    void getCellVector(std::vector<ImageBoneLink*>& links) const;
    void getOrderedBoneLinks(std::vector<ImageBoneLink*>& links) const; // all sorted, lowest first

    bool isBaseUnanimated() const { return root->getNumSubBones() < 2; }
    bool containsAnimation() const { return root->containsAnimationRecurse(); }
    void copyIdleToOtherAnimations() { root->copyIdleToOtherAnimations(); }
    AnimationOverride& getAnimationOverride(int slot) { return overrides[slot]; }
    const AnimationOverride& getAnimationOverride(int slot) const { return overrides[slot]; }

    // Which pictures the level needs, and how often and how wide it draws their cells.
    void setNeededImages() const { root->setNeededImages(); }
    void countPairUse(BGUI::CellPairCounts& counts) const;
    void countPairMaxWidth(BGUI::CellPairWidths& widths, double width) const;

    // The box of the opaque pixels over all animations, around the skeleton's origin; x2 < x1 when
    // there are none. False, and the box stays as it is, when the platform can't measure them. Poses
    // the state. Slow: for tools, not for play.
    [[nodiscard]] bool getNaturalExtents(SkeletonState& state, int& x1, int& y1, int& x2,
                                         int& y2) const;

    // Grows a random tree for testing: 2 to 4 bones on the given one, as many on each of them, and
    // so on.
    static void randomAdd(SkeletonBone& bone, int depth);

    static constexpr std::size_t leastBytes = 4 + SkeletonBone::leastBytes; // in a binary file
    void readXML(BGUI::XmlElement& element);
    void writeXML(BGUI::XmlElement& element) const;
    void readBinary(BGUI::BinaryFile& file);
    void writeBinary(BGUI::BinaryFile& file) const;

    // Only the base values that differ from a skeleton with the same bones.
    void readDiffXML(BGUI::XmlElement& element);
    void writeDiffXML(const Skeleton& base, BGUI::XmlElement& element) const;
    void readDiffBinary(BGUI::BinaryFile& file);
    void writeDiffBinary(const Skeleton& base, BGUI::BinaryFile& file) const;

private:
    std::string name;
    std::unique_ptr<SkeletonBone> root;
    std::array<AnimationOverride, AnimationSlot::count> overrides;
};
