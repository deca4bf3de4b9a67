#pragma once

#include "core/math/Matrix2d.h"
#include "graphics/skeleton/ImageBoneLinkState.h"
#include "graphics/skeleton/SkeletonBone.h"

#include <memory>
#include <string_view>
#include <vector>

class BoneAnimationsPlaying;
class TriggerCallback;

// One bone of a posed skeleton. It owns its children, and its tree has the same shape as the
// definition's. The root is posed with the identity matrix, so a pose is in the skeleton's own
// space.
//
// A bone state that is passed as an argument must belong to the same skeleton.
class SkeletonBoneState {
public:
    explicit SkeletonBoneState(SkeletonBone& bone);
    SkeletonBoneState(const SkeletonBoneState& other); // a deep copy, without a parent
    SkeletonBoneState& operator=(const SkeletonBoneState&) = delete;

    SkeletonBone& getBone() const { return *bone; }
    SkeletonBoneState* getParentBoneState() const { return parent; }
    bool hasSameShape(const SkeletonBoneState& other) const; // with everything below

    const BGUI::Matrix2df& getTotalTransform() const { return total; } // child bones start here
    const BGUI::Matrix2df& getSkinTransform() const { return skin; }   // places the bone's cells
    BGUI::Vector2df getStartPos() const { return {skin.tx, skin.ty}; }
    BGUI::Vector2df getEndPos() const { return {total.tx, total.ty}; }
    void setEndPos(const BGUI::Vector2df& end); // until the next pose

    // Poses the tree at rest.
    void updateTree(const BGUI::Matrix2df& parentTransform);

    // Poses the tree by one animation. Trigger bones call back for each keyframe since the previous
    // time.
    void updateTreeAnim(const BGUI::Matrix2df& parentTransform, int slot, float time,
                        float previousTime, TriggerCallback* callback);

    // Blends from a saved pose (ratio 0) to an animation.
    void updateTreeAnimBlend(const BGUI::Matrix2df& parentTransform, const SkeletonBoneState& from,
                             int slot, float time, float ratio);

    // Blends between two animations; the cells keep their tint and scale.
    void updateTreeAnimBlend(const BGUI::Matrix2df& parentTransform, int slotA, float timeA,
                             int slotB, float timeB, float ratio);

    // Poses each bone by the animation player that it belongs to: the normal one or the override.
    void updateTreeAnimBlend(const BGUI::Matrix2df& parentTransform,
                             const BoneAnimationsPlaying& players);

    // Takes pose `a`, and blends the mouth's bones towards pose `b`.
    void combine(const BGUI::Matrix2df& parentTransform, const SkeletonBoneState& a,
                 const SkeletonBoneState& b, float ratio);

    void copyCells(const SkeletonBoneState& other);       // their tint and scale, here and below
    void copyPositioning(const SkeletonBoneState& other); // all but the tint and scale of the cells

    // These append to the list, descendants included. getBoneVector leaves out this bone itself.
    void getCellVector(std::vector<ImageBoneLinkState*>& all);
    void getBoneVector(std::vector<SkeletonBoneState*>& bones);
    int getNumSubBones() const;
    int getNumCells() const { return static_cast<int>(links.size()); }
    ImageBoneLinkState& getCell(int index) { return links[index]; }

    // These find a bone by name, and return null if there is none.
    // Searches this bone and its descendants.
    SkeletonBoneState* findBoneWithName(std::string_view name);
    SkeletonBoneState* getBone(std::string_view name); // one below

    void drawCells(const BGUI::Matrix2df& m) const; // in the order of the tree

    // For the editor.
    void drawBones(const BGUI::Matrix2df& m, const SkeletonBoneState* highlighted) const;
    void drawSpecificCell(const BGUI::Matrix2df& m, const BGUI::ImageMapCellPair* pair) const;
    void findClosestBone(double x, double y, const BGUI::Matrix2d& m, SkeletonBoneState*& closest,
                         double& distance); // the end nearest to the point, if nearer than distance
    void setToDefaultPos(ImageBoneLinkState& linkState) const; // upright at the skeleton's origin

private:
    // The bone's position relative to its parent. As with its base values, only one of the two
    // fields applies.
    struct Stance {
        float angle = 0;
        BGUI::Vector2df offset;
    };
    static Stance blend(const Stance& from, const Stance& to, float ratio);
    Stance getBaseStance() const;
    Stance getStance(int slot, float time) const;
    void place(const BGUI::Matrix2df& parentTransform, const Stance& newStance);
    void fireTriggers(int slot, float time, float previousTime, TriggerCallback& callback) const;

    SkeletonBone* bone;
    SkeletonBoneState* parent = nullptr;
    std::vector<std::unique_ptr<SkeletonBoneState>> children;
    std::vector<ImageBoneLinkState> links; // never resized, because others point to its items
    Stance stance;
    BGUI::Matrix2df skin;
    BGUI::Matrix2df total;
};
