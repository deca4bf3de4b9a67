#pragma once

#include "core/math/Matrix2d.h"
#include "graphics/skeleton/ImageBoneLinkState.h"
#include "graphics/skeleton/SkeletonBone.h"

#include <memory>
#include <string_view>
#include <vector>

class BoneAnimationsPlaying;
class TriggerCallback;

// One bone of a posed skeleton, with the bones below it, which it owns. Its tree has the shape of the
// definition's. A pose starts at the root with the matrix that the skeleton stands in: the identity,
// so that a pose lies in the skeleton's own space.
//
// Every operation that takes another bone state needs one of the same skeleton.
class SkeletonBoneState {
public:
    explicit SkeletonBoneState(SkeletonBone& bone);
    SkeletonBoneState(const SkeletonBoneState& other); // with everything below; without a parent
    SkeletonBoneState& operator=(const SkeletonBoneState&) = delete;

    SkeletonBone& getBone() const { return *bone; }
    SkeletonBoneState* getParentBoneState() const { return parent; }
    bool hasSameShape(const SkeletonBoneState& other) const; // with everything below

    const BGUI::Matrix2df& getTotalTransform() const { return total; } // child bones start here
    const BGUI::Matrix2df& getSkinTransform() const { return skin; }   // the bone's cells lie here
    BGUI::Vector2df getStartPos() const { return {skin.tx, skin.ty}; }
    BGUI::Vector2df getEndPos() const { return {total.tx, total.ty}; }
    void setEndPos(const BGUI::Vector2df& end); // until the next pose

    // The rest pose.
    void updateTree(const BGUI::Matrix2df& parentTransform);

    // One animation. Bones that are triggers call back for each keyframe since the previous time.
    void updateTreeAnim(const BGUI::Matrix2df& parentTransform, int slot, float time,
                        float previousTime, TriggerCallback* callback);

    // From a saved pose, at ratio 0, to an animation.
    void updateTreeAnimBlend(const BGUI::Matrix2df& parentTransform, const SkeletonBoneState& from,
                             int slot, float time, float ratio);

    // Between two animations; the cells keep their tint and scale.
    void updateTreeAnimBlend(const BGUI::Matrix2df& parentTransform, int slotA, float timeA,
                             int slotB, float timeB, float ratio);

    // Each bone by the player that it belongs to.
    void updateTreeAnimBlend(const BGUI::Matrix2df& parentTransform,
                             const BoneAnimationsPlaying& players);

    // Pose `a`, on the bones that the mouth's animation moves blended towards pose `b`.
    void combine(const BGUI::Matrix2df& parentTransform, const SkeletonBoneState& a,
                 const SkeletonBoneState& b, float ratio);

    void copyCells(const SkeletonBoneState& other);       // their tint and scale, here and below
    void copyPositioning(const SkeletonBoneState& other); // all but the tint and scale of the cells

    // These add to the list, everything below included; the bone vector leaves this one out.
    void getCellVector(std::vector<ImageBoneLinkState*>& all);
    void getBoneVector(std::vector<SkeletonBoneState*>& bones);
    int getNumSubBones() const;
    int getNumCells() const { return static_cast<int>(links.size()); }
    ImageBoneLinkState& getCell(int index) { return links[index]; }

    // By the name of the bone, or none.
    SkeletonBoneState* findBoneWithName(std::string_view name); // this one or one below
    SkeletonBoneState* getBone(std::string_view name);          // one below

    void drawCells(const BGUI::Matrix2df& m) const; // in the order of the tree

    // For the editor.
    void drawBones(const BGUI::Matrix2df& m, const SkeletonBoneState* highlighted) const;
    void drawSpecificCell(const BGUI::Matrix2df& m, const BGUI::ImageMapCellPair* pair) const;
    void findClosestBone(double x, double y, const BGUI::Matrix2d& m, SkeletonBoneState*& closest,
                         double& distance); // the end nearest to the point, if nearer than distance
    void setToDefaultPos(ImageBoneLinkState& linkState) const; // upright at the skeleton's origin

private:
    // How the bone stands against its parent: only one of the two counts, as for its base values.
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
    std::vector<ImageBoneLinkState> links; // never grows: others point to them
    Stance stance;
    BGUI::Matrix2df skin;
    BGUI::Matrix2df total;
};
