/*
 * Holds the tree of bone states of one skeleton beside a flat list of pointers to its links, which
 * gives the drawing order. Whenever the tree is made anew, collectLinks has to follow, because the
 * list points into the tree. A state without a skeleton has no root, and the methods that use the
 * root allow for that.
 */
#include "graphics/skeleton/SkeletonState.h"

#include "graphics/skeleton/TriggerCallback.h"

#include <algorithm>

using BGUI::Matrix2df;

SkeletonState::SkeletonState(std::shared_ptr<Skeleton> skeleton)
{
    setSkeleton(std::move(skeleton));
}

SkeletonState::SkeletonState(const SkeletonState& other)
    : skeleton(other.skeleton),
      root(other.root ? std::make_unique<SkeletonBoneState>(*other.root) : nullptr)
{
    // Gathered from the copied tree, since the other state's list points to the other's own links.
    collectLinks();
}

void SkeletonState::setSkeleton(std::shared_ptr<Skeleton> newSkeleton)
{
    skeleton = std::move(newSkeleton);
    buildFromSkeleton();
}

void SkeletonState::buildFromSkeleton()
{
    // This destroys the old bone states, so pointers to them must be looked up again.
    root = skeleton ? std::make_unique<SkeletonBoneState>(*skeleton->getRootBone()) : nullptr;
    if (root)
        root->updateTree({});
    collectLinks();
}

void SkeletonState::collectLinks()
{
    orderedLinks.clear();
    if (root)
        root->getCellVector(orderedLinks);
}

bool SkeletonState::hasSameShape(const SkeletonState& other) const
{
    // Two states without bones count as the same shape; one with and one without do not.
    return root && other.root ? root->hasSameShape(*other.root) : root == other.root;
}

SkeletonBoneState* SkeletonState::getBoneState(std::string_view boneName) const
{
    return root ? root->findBoneWithName(boneName) : nullptr;
}

void SkeletonState::getBoneVector(std::vector<SkeletonBoneState*>& bones) const
{
    if (!root)
        return;
    bones.push_back(root.get());
    root->getBoneVector(bones);
}

// Only the editor moves links that are shown, so the list is nearly always sorted already.
const std::vector<ImageBoneLinkState*>& SkeletonState::getOrderedBoneLinks()
{
    const auto priority = [](const ImageBoneLinkState* state) {
        return state->getLink().drawPriority;
    };
    // Links of equal priority keep their order: priorities 5, 3, 3 become the two 3s as they were
    // and then the 5, which is drawn last.
    if (!std::ranges::is_sorted(orderedLinks, {}, priority))
        std::ranges::stable_sort(orderedLinks, {}, priority);
    return orderedLinks;
}

void SkeletonState::copyPositioning(const SkeletonState& other)
{
    // The root is checked as well, because two empty states have the same shape.
    if (root && hasSameShape(other))
        root->copyPositioning(*other.root);
}

void SkeletonState::combine(const SkeletonState& a, const SkeletonState& b, double ratio)
{
    if (root && hasSameShape(a) && hasSameShape(b))
        root->combine({}, *a.root, *b.root, static_cast<float>(ratio));
}

void SkeletonState::setTriggerCallback(std::shared_ptr<TriggerCallback> newCallback)
{
    callback = std::move(newCallback);
}

void SkeletonState::drawCells(const Matrix2df& m) const
{
    if (root)
        root->drawCells(m);
}

void SkeletonState::drawBones(const Matrix2df& m, const SkeletonBoneState* highlighted) const
{
    if (root)
        root->drawBones(m, highlighted);
}

void SkeletonState::drawSpecificCell(const Matrix2df& m, const BGUI::ImageMapCellPair* pair) const
{
    if (root)
        root->drawSpecificCell(m, pair);
}
