/*
 * Builds, copies, searches and takes apart the tree of bones that defines a skeleton. Ownership
 * runs downwards through unique pointers, while each bone's parent and each link's owner are plain
 * pointers back up, which addBone and addCell set. Most of the other methods recurse over the
 * children, handling a bone before those below it, so lists and searches share one order.
 */
#include "graphics/skeleton/SkeletonBone.h"

#include "graphics/images/ImageMaps.h"

#include <algorithm>

SkeletonBone::SkeletonBone(const SkeletonBone& other)
    : name(other.name),
      baseAngle(other.baseAngle),
      baseLength(other.baseLength),
      baseTranslation(other.baseTranslation),
      translationOnly(other.translationOnly),
      trigger(other.trigger),
      overrideNormal(other.overrideNormal),
      animations(other.animations)
{
    // Going through addBone and addCell points the copied children and links at this bone instead
    // of the original. The copy's own parent stays null until someone adds it to a bone.
    for (const auto& child : other.children)
        addBone(std::make_unique<SkeletonBone>(*child));
    for (const auto& link : other.links)
        addCell(std::make_unique<ImageBoneLink>(*link));
}

int SkeletonBone::getDepth() const
{
    int depth = 0;
    for (const SkeletonBone* above = parent; above; above = above->parent)
        ++depth;
    return depth;
}

std::pair<float, float> SkeletonBone::getBaseValues() const
{
    return translationOnly ? std::pair(baseTranslation.x, baseTranslation.y)
                           : std::pair(baseAngle, baseLength);
}

// The kind of bone decides where the values go, so set translationOnly first. Values stored under
// the other kind are kept but don't apply.
void SkeletonBone::setBaseValues(float first, float second)
{
    (translationOnly ? baseTranslation.x : baseAngle) = first;
    (translationOnly ? baseTranslation.y : baseLength) = second;
}

bool SkeletonBone::attributesEqual(const SkeletonBone& other) const
{
    // This bone's kind picks the values for both sides, so the comparison means something only for
    // two bones of the same kind. It is exact, without a tolerance.
    return translationOnly ? baseTranslation == other.baseTranslation
                           : baseAngle == other.baseAngle && baseLength == other.baseLength;
}

bool SkeletonBone::containsAnimation() const
{
    return !std::ranges::all_of(animations, &BoneAnimation::isEmpty);
}

bool SkeletonBone::containsAnimationRecurse() const
{
    return containsAnimation() || std::ranges::any_of(children, [](const auto& child) {
               return child->containsAnimationRecurse();
           });
}

void SkeletonBone::copyIdleToOtherAnimations()
{
    for (const auto& child : children)
        child->copyIdleToOtherAnimations();
    // Overwrites what the later slots held; slots before idle, if there are any, stay as they are.
    for (int slot = AnimationSlot::idle + 1; slot < AnimationSlot::count; ++slot)
        animations[slot] = animations[AnimationSlot::idle];
}

void SkeletonBone::matchAnims(const SkeletonBone& other)
{
    animations = other.animations;
    // Children are paired by index, not by name. If one side has more, the surplus is skipped and
    // keeps its animations.
    for (std::size_t i = 0; i < std::min(children.size(), other.children.size()); ++i)
        children[i]->matchAnims(*other.children[i]);
}

SkeletonBone& SkeletonBone::addBone(std::unique_ptr<SkeletonBone> child)
{
    child->parent = this;
    children.push_back(std::move(child));
    // The vector holds pointers, so this reference stays valid when more children are added.
    return *children.back();
}

std::unique_ptr<SkeletonBone> SkeletonBone::removeBone(const SkeletonBone& bone)
{
    for (auto child = children.begin(); child != children.end(); ++child) {
        if (child->get() == &bone) {
            // The bone is moved out before its entry is erased, or erasing would destroy it along
            // with its descendants. Erasing also invalidates the iterator, so the search has to
            // end here.
            std::unique_ptr<SkeletonBone> removed = std::move(*child);
            children.erase(child);
            removed->parent = nullptr;
            return removed;
        }
        if (auto removed = (*child)->removeBone(bone))
            return removed;
    }
    return nullptr;
}

// Looks at a bone, then at the whole branch of its first child before the second, so among
// duplicate names the first in that order wins.
SkeletonBone* SkeletonBone::findBoneWithName(std::string_view wanted)
{
    if (name == wanted)
        return this;
    for (const auto& child : children)
        if (SkeletonBone* found = child->findBoneWithName(wanted))
            return found;
    return nullptr;
}

void SkeletonBone::getBoneVector(std::vector<SkeletonBone*>& bones) const
{
    for (const auto& child : children) {
        bones.push_back(child.get());
        child->getBoneVector(bones);
    }
}

int SkeletonBone::getNumSubBones() const
{
    int count = 0;
    // The bone itself isn't counted: in a chain of three, the last returns 0, the middle one 1 and
    // the top one 2.
    for (const auto& child : children)
        count += child->getNumSubBones() + 1;
    return count;
}

ImageBoneLink& SkeletonBone::addCell(std::unique_ptr<ImageBoneLink> link)
{
    link->owner = this;
    links.push_back(std::move(link));
    return *links.back();
}

ImageBoneLink& SkeletonBone::addCell(const BGUI::ImageMapCellPair* pair, int drawPriority)
{
    ImageBoneLink& link = addCell(std::make_unique<ImageBoneLink>());
    link.pair = pair;
    link.cellName = BGUI::ImageMaps::instance().getPairName(pair);
    link.drawPriority = drawPriority;
    return link;
}

void SkeletonBone::removeCell(const BGUI::ImageMapCellPair* pair)
{
    // Stops at the first match, so a pair that was added twice is still shown once afterwards.
    const auto found =
        std::ranges::find_if(links, [pair](const auto& link) { return link->pair == pair; });
    if (found != links.end())
        links.erase(found);
}

void SkeletonBone::removeCell(const ImageBoneLink& link)
{
    // Compares addresses, so another link with the same pair stays. The link is destroyed, and the
    // caller's reference with it.
    std::erase_if(links, [&link](const auto& own) { return own.get() == &link; });
}

void SkeletonBone::setToDefaultPos(ImageBoneLink& link)
{
    link.angle = 0;
    link.translation = {};
}

void SkeletonBone::getCellVector(std::vector<ImageBoneLink*>& all) const
{
    // Own links come before those of the children; SkeletonBoneState::getCellVector follows the
    // same order.
    for (const auto& link : links)
        all.push_back(link.get());
    for (const auto& child : children)
        child->getCellVector(all);
}

void SkeletonBone::setNeededImages() const
{
    for (const auto& link : links)
        link->setNeededImages();
    for (const auto& child : children)
        child->setNeededImages();
}
