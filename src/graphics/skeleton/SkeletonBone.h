#pragma once

#include "core/math/Matrix2d.h"
#include "graphics/skeleton/BoneAnimation.h"
#include "graphics/skeleton/ImageBoneLink.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class SkeletonBoneState;

// One bone of a skeleton's definition. It owns its cells and its child bones, and begins where its
// parent ends. A rotating bone extends by its length, at its angle to the parent; a
// translation-only bone keeps its parent's direction and ends at its translation.
class SkeletonBone {
public:
    SkeletonBone() = default;
    SkeletonBone(const SkeletonBone& other); // a deep copy, without a parent
    SkeletonBone& operator=(const SkeletonBone&) = delete;

    const std::string& getName() const { return name; }
    void setName(const std::string& newName) { name = newName; }
    SkeletonBone* getParentBone() const { return parent; }
    void setParentBone(SkeletonBone* newParent) { parent = newParent; }
    int getDepth() const; // 0 for a root

    // Binary files hold no bone below this depth, which limits the recursion on a damaged one.
    static constexpr int deepest = 100;

    // Degrees and skeleton units.
    bool getTranslationOnly() const { return translationOnly; }
    void setTranslationOnly(bool only) { translationOnly = only; }
    float getBaseAngle() const { return baseAngle; }
    void setBaseAngle(float angle) { baseAngle = angle; }
    float getBaseLength() const { return baseLength; }
    void setBaseLength(float length) { baseLength = length; }
    const BGUI::Vector2df& getBaseTranslation() const { return baseTranslation; }
    float getBaseTranslationX() const { return baseTranslation.x; }
    void setBaseTranslationX(float x) { baseTranslation.x = x; }
    float getBaseTranslationY() const { return baseTranslation.y; }
    void setBaseTranslationY(float y) { baseTranslation.y = y; }

    // Returns the two values that apply: x and y of a translation-only bone, otherwise angle and
    // length.
    std::pair<float, float> getBaseValues() const;
    void setBaseValues(float first, float second);
    bool attributesEqual(const SkeletonBone& other) const; // in those

    // A trigger bone makes a sound when the animation passes one of its keyframes.
    bool getIsTrigger() const { return trigger; }
    void setIsTrigger(bool isTrigger) { trigger = isTrigger; }

    // Whether the mouth's animation moves the bone: see BoneAnimationsPlaying::setOverrideBones.
    bool getOverrideNormalBone() const { return overrideNormal; }
    void setOverrideNormalBone(bool overrides) { overrideNormal = overrides; }

    BoneAnimations& getBoneAnimations() { return animations; }
    const BoneAnimations& getBoneAnimations() const { return animations; }
    bool containsAnimation() const; // of the bone, not of its cells
    bool containsAnimationRecurse() const;
    void copyIdleToOtherAnimations();           // here and below
    void matchAnims(const SkeletonBone& other); // copies the animations of a tree of the same shape

    // The child bones.
    using Children = std::vector<std::unique_ptr<SkeletonBone>>;
    const Children& getChildren() const { return children; }
    SkeletonBone& addBone(std::unique_ptr<SkeletonBone> child);
    // Null if the bone is not a descendant.
    std::unique_ptr<SkeletonBone> removeBone(const SkeletonBone& bone);
    SkeletonBone* findBoneWithName(std::string_view name); // searches this bone and its descendants
    void getBoneVector(std::vector<SkeletonBone*>& bones) const; // adds all below
    int getNumSubBones() const;

    // The cells.
    int getNumCells() const { return static_cast<int>(links.size()); }
    ImageBoneLink& getCell(int index) const { return *links[index]; }
    ImageBoneLink& addCell(std::unique_ptr<ImageBoneLink> link);
    ImageBoneLink& addCell(const BGUI::ImageMapCellPair* pair, int drawPriority);
    void removeCell(const BGUI::ImageMapCellPair* pair); // the first link that shows it
    void removeCell(const ImageBoneLink& link);
    static void setToDefaultPos(ImageBoneLink& link);
    // Appends its own cells and its descendants'.
    void getCellVector(std::vector<ImageBoneLink*>& all) const;
    void setNeededImages() const;

    // For the editor: these move the bone's end to a point of the skeleton or the screen, by
    // changing the base values or one keyframe. The screen versions also update the displayed pose.
    float getParentBoneAngle(const SkeletonBoneState& state) const;
    void moveEndPointObject(const SkeletonBoneState& state, const BGUI::Vector2d& point);
    void moveEndPointAnimObject(const SkeletonBoneState& state, const BGUI::Vector2d& point,
                                BoneAnimationFrame& frame) const;
    void moveEndPointScreen(SkeletonBoneState& state, const BGUI::Vector2d& point,
                            const BGUI::Matrix2d& skeletonToScreen);
    void moveEndPointAnimScreen(SkeletonBoneState& state, const BGUI::Vector2d& point,
                                const BGUI::Matrix2d& skeletonToScreen,
                                BoneAnimationFrame& frame) const;

    static constexpr std::size_t leastBytes = 32; // in a binary file
    void readXML(BGUI::XmlElement& element);
    void writeXML(BGUI::XmlElement& element) const;
    void readBinary(BGUI::BinaryFile& file);
    void writeBinary(BGUI::BinaryFile& file) const;

    // The short form for comparing skeletons: only the bone's name and its two base values.
    void readDiffBoneXML(const BGUI::XmlElement& element); // without the name
    void writeDiffBoneXML(BGUI::XmlElement& element) const;
    void writeDiffBoneBinary(BGUI::BinaryFile& file) const;

private:
    void writeBaseValuesXML(BGUI::XmlElement& element) const;

    SkeletonBone* parent = nullptr;
    Children children;
    std::vector<std::unique_ptr<ImageBoneLink>> links;
    std::string name;
    float baseAngle = 0;
    float baseLength = 0;
    BGUI::Vector2df baseTranslation = {1, 0};
    bool translationOnly = false;
    bool trigger = false;
    bool overrideNormal = false;
    BoneAnimations animations;
};
