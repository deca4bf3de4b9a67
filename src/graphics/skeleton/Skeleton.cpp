/*
 * Owns a creature's bone tree and answers questions about the whole of it, leaving most of the
 * recursion to the root bone. The lists it fills hold plain pointers into that tree, so they last
 * only as long as the bones and links themselves. Measuring the extents takes another path: it
 * poses a given state at sample moments of each animation slot and measures what is drawn.
 */
#include "graphics/skeleton/Skeleton.h"

#include "core/math/RandomNumbers.h"
#include "graphics/images/NaturalExtents.h"
#include "graphics/skeleton/SkeletonState.h"
#include "platform/KTSL.h"
#include "platform/drawing/KGraphic.h"

#include <algorithm>

Skeleton::Skeleton() : root(std::make_unique<SkeletonBone>())
{
    root->setName("root");
    root->setTranslationOnly(true);
    // A bone's translation starts as (1, 0), so x is cleared to make the root end at the origin,
    // where its children begin.
    root->setBaseTranslationX(0);
}

Skeleton::Skeleton(const Skeleton& other)
    : name(other.name),
      root(std::make_unique<SkeletonBone>(*other.root)),
      overrides(other.overrides)
{}

SkeletonBone* Skeleton::getBone(std::string_view boneName) const
{
    return root->findBoneWithName(boneName);
}

void Skeleton::copyOver(const Skeleton& other)
{
    // The old tree is destroyed here, so pointers to its bones and links dangle afterwards. The
    // animation overrides stay, like the name.
    root = std::make_unique<SkeletonBone>(*other.root);
}

void Skeleton::getBoneVector(std::vector<SkeletonBone*>& bones) const
{
    bones.push_back(root.get());
    root->getBoneVector(bones);
}

void Skeleton::getCellVector(std::vector<ImageBoneLink*>& links) const
{
    root->getCellVector(links);
}

void Skeleton::getOrderedBoneLinks(std::vector<ImageBoneLink*>& links) const
{
    getCellVector(links);
    // Links of equal priority keep their tree order, a parent's before its children's, so the
    // order doesn't change between calls.
    std::ranges::stable_sort(links, {}, &ImageBoneLink::drawPriority);
}

void Skeleton::countPairUse(BGUI::CellPairCounts& counts) const
{
    std::vector<ImageBoneLink*> links;
    getCellVector(links);
    for (const ImageBoneLink* link : links)
        ++counts[link->pair];
}

void Skeleton::countPairMaxWidth(BGUI::CellPairWidths& widths, double width) const
{
    std::vector<ImageBoneLink*> links;
    getCellVector(links);
    for (const ImageBoneLink* link : links) {
        // A new pair starts at this width and a known one keeps its own: 40 followed by 30 stays
        // 40, followed by 50 it becomes 50.
        double& widest = widths.try_emplace(link->pair, width).first->second;
        widest = std::max(widest, width);
    }
}

bool Skeleton::getNaturalExtents(SkeletonState& state, int& x1, int& y1, int& x2, int& y2) const
{
    SkeletonBoneState* rootState = state.getRootBoneState();
    const std::unique_ptr<KGraphic> target = KTSL::createKGraphic();
    if (!rootState || !target)
        return false;

    // Starts with an inverted box, by which callers recognise a skeleton that shows nothing.
    int left = 997952, top = left;
    int right = -1002048, bottom = right;

    constexpr int momentsPerAnimation = 5;
    const auto drawEveryPose = [&](const BGUI::Matrix2d& m) {
        for (int slot = 0; slot < AnimationSlot::count; ++slot)
            for (int i = 0; i < momentsPerAnimation; ++i) {
                // Samples the times 0, 0.2, 0.4, 0.6 and 0.8.
                const float time = static_cast<float>(i) / momentsPerAnimation;
                // Without a callback, posing fires no triggers.
                rootState->updateTreeAnim({}, slot, time, time, nullptr);
                state.drawCells(m);
            }
    };
    if (!BGUI::widenByNaturalExtents(*target, drawEveryPose, left, top, right, bottom))
        return false;

    x1 = left;
    y1 = top;
    x2 = right;
    y2 = bottom;
    return true;
}

void Skeleton::randomAdd(SkeletonBone& bone, int depth)
{
    if (depth <= 0)
        return;
    for (int i = BGUI::randomInt(2, 5); i > 0; --i) {
        SkeletonBone& child = bone.addBone(std::make_unique<SkeletonBone>());
        child.setBaseAngle(BGUI::randomFloat(-50, 50));
        child.setBaseLength(BGUI::randomFloat(50, 100));
        randomAdd(child, depth - 1);
    }
}
