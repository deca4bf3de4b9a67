#pragma once

#include "graphics/skeleton/Skeleton.h"
#include "graphics/skeleton/SkeletonBoneState.h"

#include <memory>
#include <string_view>
#include <vector>

// The pose of one creature's skeleton. BoneAnimationsPlaying poses it; the creature draws it:
//
//     for (const ImageBoneLinkState* link : state.getOrderedBoneLinks())
//         link->drawFromBone(skeletonToScreen, colour, opacity);
//
// Bone states stay where they are, so look one up by name once and keep it.
class SkeletonState {
public:
    // A null skeleton gives a pose without bones.
    explicit SkeletonState(std::shared_ptr<Skeleton> skeleton);
    SkeletonState(const SkeletonState& other); // without the trigger callback
    SkeletonState& operator=(const SkeletonState&) = delete;

    const std::shared_ptr<Skeleton>& getSkeleton() const { return skeleton; }
    void setSkeleton(std::shared_ptr<Skeleton> newSkeleton);
    void buildFromSkeleton(); // call it after bones or links were added or removed
    bool hasSameShape(const SkeletonState& other) const;

    SkeletonBoneState* getRootBoneState() const { return root.get(); } // or none
    SkeletonBoneState* getBoneState(std::string_view boneName) const;  // or none
    void getBoneVector(std::vector<SkeletonBoneState*>& bones) const;  // adds all, the root first
    int getNumSubBones() const { return root ? root->getNumSubBones() + 1 : 0; }

    // In the order in which they are drawn.
    const std::vector<ImageBoneLinkState*>& getOrderedBoneLinks();

    // Does nothing if the other pose has a different tree of bones.
    void copyPositioning(const SkeletonState& other);

    // See SkeletonBoneState::combine.
    void combine(const SkeletonState& a, const SkeletonState& b, double ratio);

    void setTriggerCallback(std::shared_ptr<TriggerCallback> newCallback);
    const std::shared_ptr<TriggerCallback>& getTriggerCallback() const { return callback; }

    void drawCells(const BGUI::Matrix2df& m) const; // in the order of the tree
    void drawBones(const BGUI::Matrix2df& m, const SkeletonBoneState* highlighted) const;
    void drawSpecificCell(const BGUI::Matrix2df& m, const BGUI::ImageMapCellPair* pair) const;

private:
    void collectLinks();

    std::shared_ptr<Skeleton> skeleton;
    std::unique_ptr<SkeletonBoneState> root;
    std::vector<ImageBoneLinkState*> orderedLinks;
    std::shared_ptr<TriggerCallback> callback;
};
