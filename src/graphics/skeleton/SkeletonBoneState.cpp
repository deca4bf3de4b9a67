/*
 * Computes the pose of a bone tree: each state mirrors one bone, with child states and link states
 * in the same order as the definition's. An update works from the root down, since each bone is
 * placed by the total transform of its parent. First the stance, an angle and an offset, is taken
 * from the base values, an animation or a blend; place then turns it into the two matrices.
 * Methods that take a second pose walk both trees by index without checking, so both must have the
 * same shape.
 */
#include "graphics/skeleton/SkeletonBoneState.h"

#include "graphics/skeleton/BoneAnimationsPlaying.h"
#include "graphics/skeleton/TriggerCallback.h"

#include <algorithm>

using BGUI::Matrix2df;
using BGUI::Vector2df;

// Keeps pointers to the bone and its cells, so the definition must outlive the pose and keep its
// bones and links.
SkeletonBoneState::SkeletonBoneState(SkeletonBone& bone) : bone(&bone)
{
    for (const auto& child : bone.getChildren()) {
        children.push_back(std::make_unique<SkeletonBoneState>(*child));
        children.back()->parent = this;
    }
    links.reserve(bone.getNumCells());
    for (int i = 0; i < bone.getNumCells(); ++i)
        links.emplace_back(bone.getCell(i), *this);
}

SkeletonBoneState::SkeletonBoneState(const SkeletonBoneState& other)
    : bone(other.bone),
      stance(other.stance),
      skin(other.skin),
      total(other.total)
{
    for (const auto& child : other.children) {
        children.push_back(std::make_unique<SkeletonBoneState>(*child));
        children.back()->parent = this;
    }
    links.reserve(other.links.size());
    // The link states are built anew so that they belong to this copy, and then take over the
    // other's positioning. The bones' definitions are shared.
    for (const ImageBoneLinkState& link : other.links)
        links.emplace_back(link.getLink(), *this).copyPositioning(link);
}

// Compares the numbers of links and children at each level, not which bones they belong to. That
// is enough for the methods that walk two poses by index.
bool SkeletonBoneState::hasSameShape(const SkeletonBoneState& other) const
{
    return links.size() == other.links.size() &&
           std::ranges::equal(children, other.children,
                              [](const auto& a, const auto& b) { return a->hasSameShape(*b); });
}

SkeletonBoneState::Stance SkeletonBoneState::getBaseStance() const
{
    return {bone->getBaseAngle(), bone->getBaseTranslation()};
}

SkeletonBoneState::Stance SkeletonBoneState::getStance(int slot, float time) const
{
    Stance changed = getBaseStance();
    // A slot that doesn't exist, such as none, gives the base stance.
    if (!AnimationSlot::exists(slot))
        return changed;
    const BoneAnimation& animation = bone->getBoneAnimations()[slot];
    // An animation moves only the value that suits the kind of bone; the other keeps its base
    // value.
    if (bone->getTranslationOnly())
        changed.offset += animation.getTransAtTime(time);
    else
        changed.angle += animation.getAngleAtTime(time);
    return changed;
}

SkeletonBoneState::Stance SkeletonBoneState::blend(const Stance& from, const Stance& to,
                                                   float ratio)
{
    // Ratio 0 gives the first stance and 1 the second. Angles take the shorter way: from 170 to
    // -170 the difference is 20, so a ratio of 0.75 gives 185, which place then wraps to -175.
    return {from.angle + ratio * BGUI::angleDifference(to.angle, from.angle),
            from.offset * (1 - ratio) + to.offset * ratio};
}

void SkeletonBoneState::place(const Matrix2df& parentTransform, const Stance& newStance)
{
    stance = newStance;
    BGUI::setNeg180To180(stance.angle); // blends take the shorter way between two such angles
    // The skin matrix has the bone's direction but begins at its start; the total matrix is moved
    // on to its end, where the children begin. With an angle of 90 and a length of 50, both are
    // turned by 90 and only the total is moved, 50 along the turned axis. A translation-only bone
    // doesn't turn, so its skin is the parent's transform.
    skin = parentTransform;
    if (bone->getTranslationOnly()) {
        total = skin;
        total.translate(stance.offset);
    } else {
        skin.rotate(stance.angle);
        total = skin;
        total.translate(bone->getBaseLength(), 0);
    }
}

void SkeletonBoneState::setEndPos(const Vector2df& end)
{
    // The stance, the skin and the children stay as they were, and the next placing overwrites
    // this end.
    total.tx = end.x;
    total.ty = end.y;
}

void SkeletonBoneState::updateTree(const Matrix2df& parentTransform)
{
    place(parentTransform, getBaseStance());
    for (ImageBoneLinkState& link : links)
        link.updateAnim(AnimationSlot::none, 0);
    for (const auto& child : children)
        child->updateTree(total);
}

void SkeletonBoneState::updateTreeAnim(const Matrix2df& parentTransform, int slot, float time,
                                       float previousTime, TriggerCallback* callback)
{
    // The whole branch falls back to its base pose, and no triggers fire.
    if (!AnimationSlot::exists(slot)) {
        updateTree(parentTransform);
        return;
    }
    place(parentTransform, getStance(slot, time));
    if (callback && bone->getIsTrigger())
        fireTriggers(slot, time, previousTime, *callback);

    for (ImageBoneLinkState& link : links)
        link.updateAnim(slot, time);
    for (const auto& child : children)
        child->updateTreeAnim(total, slot, time, previousTime, callback);
}

void SkeletonBoneState::fireTriggers(int slot, float time, float previousTime,
                                     TriggerCallback& callback) const
{
    // A keyframe fires when it lies from previousTime up to, but not including, time. Going from
    // 0.2 to 0.3 fires one at 0.2 and leaves one at 0.3 to the next step, so none fires twice.
    // When the animation has wrapped, from 0.9 to 0.1, those at 0.95 and 0.05 fire but not one at
    // 0.5. Equal times fire nothing.
    for (const BoneAnimationFrame& frame : bone->getBoneAnimations()[slot]) {
        const bool isBehind = frame.time < time;
        const bool isAhead = frame.time >= previousTime;
        const bool hasWrapped = time < previousTime;
        if (hasWrapped ? isAhead || isBehind : isAhead && isBehind)
            callback.triggerCall();
    }
}

void SkeletonBoneState::updateTreeAnimBlend(const Matrix2df& parentTransform,
                                            const SkeletonBoneState& from, int slot, float time,
                                            float ratio)
{
    // Blends angles and offsets instead of matrices, so a rotating bone keeps its full length on
    // the way.
    place(parentTransform, blend(from.stance, getStance(slot, time), ratio));
    for (std::size_t i = 0; i < links.size(); ++i)
        links[i].updateAnimBlend(from.links[i], slot, time, ratio);
    for (std::size_t i = 0; i < children.size(); ++i)
        children[i]->updateTreeAnimBlend(total, *from.children[i], slot, time, ratio);
}

void SkeletonBoneState::updateTreeAnimBlend(const Matrix2df& parentTransform, int slotA,
                                            float timeA, int slotB, float timeB, float ratio)
{
    // Blends two animations directly, without a stored pose. Only the bones are updated; the cells
    // keep their positioning.
    place(parentTransform, blend(getStance(slotA, timeA), getStance(slotB, timeB), ratio));
    for (const auto& child : children)
        child->updateTreeAnimBlend(total, slotA, timeA, slotB, timeB, ratio);
}

void SkeletonBoneState::combine(const Matrix2df& parentTransform, const SkeletonBoneState& a,
                                const SkeletonBoneState& b, float ratio)
{
    // A bone without the flag takes its stance from pose a alone. The children still get the full
    // ratio, because each decides by its own flag, and they follow their parent's new transform
    // either way.
    const float weight = bone->getOverrideNormalBone() ? ratio : 0;
    place(parentTransform, blend(a.stance, b.stance, weight));
    for (std::size_t i = 0; i < links.size(); ++i)
        links[i].combine(a.links[i], b.links[i], weight);
    for (std::size_t i = 0; i < children.size(); ++i)
        children[i]->combine(total, *a.children[i], *b.children[i], ratio);
}

void SkeletonBoneState::updateTreeAnimBlend(const Matrix2df& parentTransform,
                                            const BoneAnimationsPlaying& players)
{
    // Each bone asks which player it belongs to, so parts of one tree can play different
    // animations. While that player is blending out after a stop, the bone is posed by the normal
    // animation first and the stopped pose is mixed in below.
    const BoneAnimationPlaying& owner = players.getBelongPlaying(*bone);
    const bool isStopping = owner.isStopBlending();
    const BoneAnimationPlaying& player = isStopping ? players.getNormalAnimation() : owner;
    const int slot = player.getUsingAnimationType();

    // Without a blend or a matching bone to start from, the animation's stance is used as it is.
    const SkeletonBoneState* from =
        player.isBlending() ? player.getFromBoneMatching(*this) : nullptr;
    const float time = player.isBlending() ? player.getToAnimTime() : player.getAnimTime();
    const float ratio = player.getBlendRatio();
    Stance newStance = getStance(slot, time);
    if (from)
        newStance = blend(from->stance, newStance, ratio);
    // The links must have their new positioning before the stop blend, which uses it as its
    // target.
    for (std::size_t i = 0; i < links.size(); ++i)
        if (from)
            links[i].updateAnimBlend(from->links[i], slot, time, ratio);
        else
            links[i].updateAnim(slot, time);

    if (const SkeletonBoneState* stopped =
            isStopping ? owner.getFromBoneMatching(*this) : nullptr) {
        // The ratio leads away from the stopped pose: from 40 degrees there to 0 in the normal
        // animation, 0.25 gives 30.
        newStance = blend(stopped->stance, newStance, owner.getStopBlendRatio());
        for (std::size_t i = 0; i < links.size(); ++i)
            links[i].combine(stopped->links[i], links[i], owner.getStopBlendRatio());
    }
    // Placed once, after all blending, because the children need the final transform.
    place(parentTransform, newStance);
    for (const auto& child : children)
        child->updateTreeAnimBlend(total, players);
}

// Copies only the cells' positioning, while copyPositioning copies only the bones' stances and
// matrices. A full copy of a pose onto another needs both.
void SkeletonBoneState::copyCells(const SkeletonBoneState& other)
{
    for (std::size_t i = 0; i < links.size(); ++i)
        links[i].copyPositioning(other.links[i]);
    for (std::size_t i = 0; i < children.size(); ++i)
        children[i]->copyCells(*other.children[i]);
}

void SkeletonBoneState::copyPositioning(const SkeletonBoneState& other)
{
    stance = other.stance;
    skin = other.skin;
    total = other.total;
    for (std::size_t i = 0; i < children.size(); ++i)
        children[i]->copyPositioning(*other.children[i]);
}

void SkeletonBoneState::getCellVector(std::vector<ImageBoneLinkState*>& all)
{
    // These pointers lead into the pose's own links, so they are valid no longer than the pose.
    for (ImageBoneLinkState& link : links)
        all.push_back(&link);
    for (const auto& child : children)
        child->getCellVector(all);
}

void SkeletonBoneState::getBoneVector(std::vector<SkeletonBoneState*>& bones)
{
    // Leaves out this bone; a caller that wants it has to add it.
    for (const auto& child : children) {
        bones.push_back(child.get());
        child->getBoneVector(bones);
    }
}

int SkeletonBoneState::getNumSubBones() const
{
    int count = 0;
    for (const auto& child : children)
        count += child->getNumSubBones() + 1;
    return count;
}

SkeletonBoneState* SkeletonBoneState::findBoneWithName(std::string_view name)
{
    // This and getBone call each other down the tree: this one tests the bone itself first, while
    // getBone starts with the children and so never returns the bone it is called on.
    return bone->getName() == name ? this : getBone(name);
}

SkeletonBoneState* SkeletonBoneState::getBone(std::string_view name)
{
    for (const auto& child : children)
        if (SkeletonBoneState* found = child->findBoneWithName(name))
            return found;
    return nullptr;
}
