/*
 * Measures the animation and the queueing of many skeletons that share one definition. Each
 * creature has its own pose and its own playing animations; in a frame the animations advance,
 * write the pose, and the pose's bone links are drawn from it. The queue is opened for each frame
 * but not executed, so the painting is left out of the time.
 */
#include "graphics/images/ImageMap.h"
#include "graphics/images/ImageMapCellPair.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"
#include "platform/drawing/KGraphicStage.h"
#include "support/Allocations.h"
#include "support/LogCapture.h"
#include "support/Stage.h"

#include <benchmark/benchmark.h>

#include <memory>
#include <vector>

// The step and the frame of a crowded sea: 200 creatures of 12 bones swim, and half of them bite.

namespace {

constexpr int creatures = 200;
constexpr int bones = 12;

// Builds a single chain: each new bone hangs on the one before, so the root and 11 added bones
// make 12. Every bone carries the same picture.
std::shared_ptr<Skeleton> makeFish(const BGUI::ImageMapCellPair& fin)
{
    auto fish = std::make_shared<Skeleton>();
    SkeletonBone* bone = fish->getRootBone();
    for (int i = 1; i < bones; ++i) {
        bone = &bone->addBone(std::make_unique<SkeletonBone>());
        bone->setName(i == 1 ? "jaw_top" : "spine");
        bone->setBaseLength(10);
        // Both animations get four frames, with angles of 0, 10, 20 and 30.
        for (const int slot : {AnimationSlot::swim, AnimationSlot::mouthOpenNormal})
            for (const float time : {0.0f, 0.25f, 0.5f, 0.75f})
                bone->getBoneAnimations()[slot].addFrame(time).angle = 40 * time;
        bone->addCell(&fin, -i);
    }
    fish->getRootBone()->addCell(&fin, 0);
    return fish;
}

// The animations are given the address of the pose, so a creature must not move in memory; the sea
// therefore holds pointers. The pose is declared first, so it is built before the animations and
// outlives them.
struct Creature {
    Creature(const std::shared_ptr<Skeleton>& skeleton, bool bites) : pose(skeleton)
    {
        animations.setSkeletonState(&pose);
        animations.setNormalAnim(AnimationSlot::swim, 1, 0, true);
        if (!bites)
            return;
        animations.playOverrideAnim(AnimationSlot::mouthOpenNormal, 1, true);
        animations.blendInOverride(0.5f);
    }

    SkeletonState pose;
    BoneAnimationsPlaying animations;
};

void poseAndDrawCreatures(benchmark::State& state)
{
    const support::LogCapture quiet;
    support::Stage stage({1024, 768});
    BGUI::ImageMap sheet("fish");
    sheet.setGraphic(support::Stage::picture(64, 64));
    sheet.addCell(0, 0, 32, 32, 0, 0, 32, 32, 1);
    const BGUI::ImageMapCellPair fin = {&sheet, 0};

    const std::shared_ptr<Skeleton> fish = makeFish(fin);
    std::vector<std::unique_ptr<Creature>> sea;
    for (int i = 0; i < creatures; ++i)
        sea.push_back(std::make_unique<Creature>(fish, i % 2 == 0));

    host::RenderQueue& queue = stage.headless.engine.queue();
    KGraphicStage::stageRenderer = &queue;
    long before = 0;
    for (auto _ : state) {
        queue.open();
        KGraphicStage::resetStageTrianglesPools();
        for (int i = 0; i < creatures; ++i) {
            sea[i]->animations.update();
            // Must come before the links are read, or they would show the pose of the frame
            // before.
            sea[i]->animations.updateSkeleton();
            const BGUI::Matrix2df place(1, 0, i * 5.0f, 0, 1, i * 3.0f);
            for (const ImageBoneLinkState* link : sea[i]->pose.getOrderedBoneLinks())
                link->drawFromBone(place, {}, 1);
        }
        if (before == 0) // the first frame makes room
            before = support::allocations();
    }
    state.counters["allocations"] = static_cast<double>(support::allocations() - before);
    // The sheet is destroyed before the stage that owns the queue, so the queue starts afresh
    // while the sheet still exists.
    queue.open();
}

}

BENCHMARK(poseAndDrawCreatures)->Unit(benchmark::kMicrosecond);
