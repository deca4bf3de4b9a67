#include "graphics/skeleton/SkeletonState.h"

#include "DataFolder.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"
#include "graphics/skeleton/TriggerCallback.h"
#include "support/LogCapture.h"
#include "support/RecordDrawing.h"
#include "support/Stage.h"

#include <gtest/gtest.h>

using BGUI::Vector2df;

namespace {

// The root, a neck that turns by 90 degrees, and on it a jaw and a hat that only moves.
class SkeletonStateTest : public testing::Test {
protected:
    SkeletonStateTest()
    {
        neck.setName("neck");
        neck.setBaseAngle(90);
        neck.setBaseLength(10);
        jaw.setName("jaw_bottom");
        jaw.setBaseLength(4);
        hat.setName("hat");
        hat.setTranslationOnly(true);
        hat.setBaseTranslationX(5);
    }

    void expectEnd(SkeletonState& state, std::string_view bone, const Vector2df& end)
    {
        const Vector2df found = state.getBoneState(bone)->getEndPos();
        EXPECT_TRUE(found.roughlyEqual(end, 1e-4f))
            << bone << " ends at " << found.x << ", " << found.y;
    }

    std::shared_ptr<Skeleton> skeleton = std::make_shared<Skeleton>();
    SkeletonBone& neck = skeleton->getRootBone()->addBone(std::make_unique<SkeletonBone>());
    SkeletonBone& jaw = neck.addBone(std::make_unique<SkeletonBone>());
    SkeletonBone& hat = neck.addBone(std::make_unique<SkeletonBone>());
};

// The same with pictures: an eye on the neck, which is twice as large while it swims, and a fin as the hat.
class CellsOfBonesTest : public SkeletonStateTest {
protected:
    CellsOfBonesTest()
    {
        neck.addCell(BGUI::ImageMaps::instance().getPair("eye"), 2).translation = {3, 0};
        neck.getCell(0).angle = -90;
        hat.addCell(BGUI::ImageMaps::instance().getPair("fin"), 1);
        hat.addCell(nullptr, 1);
        CellAnimationFrame& key = neck.getCell(0).animations[AnimationSlot::swim].addFrame(0);
        key.scale = {2, 2};
        key.corners[1] = BGUI::Colour(0.5f, 1, 1, 1);
    }

    void draw(SkeletonState& state, const BGUI::Colour& colour = {})
    {
        blits.clear();
        for (const ImageBoneLinkState* link : state.getOrderedBoneLinks())
            link->drawFromBone({1, 0, 100, 0, 1, 200}, colour, 0.5f);
    }

    static void expectValues(const support::Blit& blit, const std::vector<float>& values)
    {
        ASSERT_GE(blit.values.size(), values.size());
        for (std::size_t i = 0; i < values.size(); ++i)
            EXPECT_NEAR(blit.values[i], values[i], 1e-4) << "value " << i;
    }

    std::vector<support::Blit>& recordFish()
    {
        data.write(DataFolder::imageMaps, R"(<imagemaps><imagemap name="fish">
            <cell name="fin" x1="0" y1="0" x2="10" y2="20"/>
            <cell name="eye" x1="50" y1="0" x2="54" y2="4"/></imagemap></imagemaps>)");
        return support::recordDrawing(*BGUI::ImageMaps::get("fish")).blits;
    }

    const support::LogCapture quiet;
    const DataFolder data;
    std::vector<support::Blit>& blits = recordFish();
};

struct CountingCallback : TriggerCallback {
    void triggerCall() override { ++calls; }
    int calls = 0;
};

}

TEST_F(SkeletonStateTest, BonesHangOnTheirParents)
{
    SkeletonState state(skeleton); // stands in its rest pose
    expectEnd(state, "neck", {0, 10});
    expectEnd(state, "jaw_bottom", {0, 14});
    expectEnd(state, "hat", {0, 15});

    // Cells of a bone that turns begin with it, those of one that moves stay with its parent's end.
    EXPECT_EQ(state.getBoneState("neck")->getStartPos(), Vector2df(0, 0));
    EXPECT_NEAR(state.getBoneState("neck")->getSkinTransform().getAngle(), 90, 1e-4);
    expectEnd(state, "neck", state.getBoneState("hat")->getStartPos());

    skeleton->getRootBone()->getBoneAnimations()[AnimationSlot::swim].addFrame(0).translation = {7,
                                                                                                 0};
    neck.getBoneAnimations()[AnimationSlot::swim].addFrame(0).angle = -90;
    hat.getBoneAnimations()[AnimationSlot::swim].addFrame(0).translation = {0, 1};
    state.getRootBoneState()->updateTreeAnim({}, AnimationSlot::swim, 0.3f, 0.3f, nullptr);
    expectEnd(state, "neck", {17, 0});
    expectEnd(state, "jaw_bottom", {21, 0});
    expectEnd(state, "hat", {22, 1});

    for (const int noSlot : {-1, int(AnimationSlot::count), 1000}) {
        state.getRootBoneState()->updateTreeAnim({}, AnimationSlot::swim, 0, 0, nullptr);
        state.getRootBoneState()->updateTreeAnim({}, noSlot, 0, 0, nullptr);
        expectEnd(state, "jaw_bottom", {0, 14});
    }
}

TEST_F(SkeletonStateTest, FadesTheShortWayFromTheSavedPose)
{
    neck.setBaseAngle(0);
    neck.getBoneAnimations()[AnimationSlot::swim].addFrame(0).angle = 170;
    neck.getBoneAnimations()[AnimationSlot::fly].addFrame(0).angle = -170;
    hat.getBoneAnimations()[AnimationSlot::fly].addFrame(0).translation = {4, 0};

    SkeletonState state(skeleton);
    SkeletonBoneState& root = *state.getRootBoneState();
    root.updateTreeAnim({}, AnimationSlot::swim, 0, 0, nullptr);
    const SkeletonState saved(state);
    root.updateTreeAnimBlend({}, *saved.getRootBoneState(), AnimationSlot::fly, 0, 0.5f);
    expectEnd(state, "neck", {-10, 0});
    expectEnd(state, "hat", {-17, 0});

    // Without a saved pose, it fades between two animations.
    root.updateTree({});
    root.updateTreeAnimBlend({}, AnimationSlot::swim, 0, AnimationSlot::fly, 0, 0.5f);
    expectEnd(state, "neck", {-10, 0});

    // From the rest pose, too, a fade starts at what shows.
    root.updateTree({});
    const SkeletonState rest(state);
    root.updateTreeAnimBlend({}, *rest.getRootBoneState(), AnimationSlot::swim, 0, 0);
    expectEnd(state, "hat", {15, 0});
}

// The jaw follows the animation of a bite, and all other bones that of swimming, even if the bite would move them.
TEST_F(SkeletonStateTest, OnlyTheMouthBitesWhileTheBodySwims)
{
    neck.getBoneAnimations()[AnimationSlot::swim].addFrame(0).angle = -90;
    jaw.getBoneAnimations()[AnimationSlot::mouthOpenWide].addFrame(0).angle = 90;
    hat.getBoneAnimations()[AnimationSlot::mouthOpenWide].addFrame(0).translation = {90, 0};

    SkeletonState state(skeleton), swimming(skeleton), biting(skeleton);
    BoneAnimationsPlaying::setOverrideBones(state); // finds the mouth's bones by their names
    EXPECT_TRUE(jaw.getOverrideNormalBone());
    EXPECT_FALSE(neck.getOverrideNormalBone());
    swimming.getRootBoneState()->updateTreeAnim({}, AnimationSlot::swim, 0, 0, nullptr);
    biting.getRootBoneState()->updateTreeAnim({}, AnimationSlot::mouthOpenWide, 0, 0, nullptr);

    // Swimming, the neck reaches from 0 to 10, and the jaw of length 4 goes straight on. The bite turns it down.
    const float diagonal = 4 / std::sqrt(2.0f);
    const struct {
        double openness;
        Vector2df jawEnd;
    } cases[] = {{0, {10 + 4, 0}}, {0.5, {10 + diagonal, diagonal}}, {1, {10, 4}}};
    for (const auto& [openness, jawEnd] : cases) {
        state.combine(swimming, biting, openness);
        expectEnd(state, "jaw_bottom", jawEnd);
        expectEnd(state, "hat", {10 + 5, 0});
    }
}

// A trigger bone plays a sound at each of its keys, such as a step. Only the skeleton editor uses triggers.
TEST_F(SkeletonStateTest, TriggersFireOnceForEachKeyPassed)
{
    jaw.setIsTrigger(true);
    for (const float time : {0.0f, 0.4f, 0.97f, 1.0f}) {
        jaw.getBoneAnimations()[AnimationSlot::walk].addFrame(time);
        neck.getBoneAnimations()[AnimationSlot::walk].addFrame(time); // no trigger
    }
    SkeletonState state(skeleton);
    const struct {
        float previous, time;
        int calls;
    } cases[] = {{0.1f, 0.3f, 0},  {0.1f, 0.4f, 0}, {0.4f, 0.5f, 1},  {0.4f, 0.4f, 0},
                 {0.95f, 1.0f, 1}, {1.0f, 1.0f, 0}, {0.95f, 0.05f, 3}};
    for (const auto& [previous, time, calls] : cases) {
        CountingCallback callback;
        state.getRootBoneState()->updateTreeAnim({}, AnimationSlot::walk, time, previous,
                                                 &callback);
        EXPECT_EQ(callback.calls, calls) << previous << " to " << time;
    }
}

TEST_F(CellsOfBonesTest, CellsAreDrawnInOrderThroughTheirBones)
{
    SkeletonState state(skeleton);
    state.getRootBoneState()->updateTreeAnim({}, AnimationSlot::swim, 0, 0, nullptr);

    // The fin is at the end of the neck, turned like it; the eye upright, twice as large and twice as far down the
    // neck. The numbers are the place in the picture, a matrix that turns, scales and moves it, the opacity, and for
    // the eye the colours of its corners.
    draw(state, {1, 1, 0, 1});
    ASSERT_EQ(blits.size(), 2u);
    expectValues(blits[0], {0, 0, 10, 20, 0, -1, 100 + 10, 1, 0, 210 - 5, 1});
    expectValues(blits[1],
                 {50, 0, 54, 4,    2,    0, 100 - 4, 0,    2, 206 - 4, 1, //
                  1,  1, 0,  0.5f, 0.5f, 1, 0,       0.5f, 1, 1,       0, 0.5f, 1, 1, 0, 0.5f});

    // The editor moves a cell to the front while it shows.
    neck.getCell(0).drawPriority = 0;
    draw(state);
    EXPECT_EQ(blits[0].values[0], 50) << "the eye isn't drawn first";
}

// A bloody mouth is painted over the clean one like this.
TEST_F(CellsOfBonesTest, AnotherPictureCanBeDrawnInThePlaceOfACell)
{
    neck.getCell(0).drawPriority = 0; // so that the eye comes first
    SkeletonState state(skeleton);
    state.getRootBoneState()->updateTreeAnim({}, AnimationSlot::swim, 0, 0, nullptr);
    const ImageBoneLinkState& eyeState = *state.getOrderedBoneLinks()[0];
    eyeState.drawCellFromBone({}, hat.getCell(0).pair, 1);
    eyeState.drawCellFromBone({}, nullptr, 1);
    ASSERT_EQ(blits.size(), 1u);
    expectValues(blits[0], {0, 0, 10, 20, 2, 0, -10, 0, 2, 6 - 20, 1});
}

TEST_F(CellsOfBonesTest, SizesAndColoursFadeBetweenPoses)
{
    neck.getCell(0).drawPriority = 0; // so that the eye is drawn first
    neck.setOverrideNormalBone(true);
    const SkeletonState resting(skeleton);
    SkeletonState swimming(skeleton);
    swimming.getRootBoneState()->updateTreeAnim({}, AnimationSlot::swim, 0, 0, nullptr);
    const auto expectHalfway = [&](SkeletonState& state) {
        draw(state);
        EXPECT_NEAR(blits[0].values[4], 1.5, 1e-4) << "between its own and twice its size";
        EXPECT_NEAR(blits[0].values[15], 0.75, 1e-4) << "between all and half of its red";
    };

    SkeletonState nextAnimation(skeleton);
    nextAnimation.getRootBoneState()->updateTreeAnimBlend({}, *swimming.getRootBoneState(),
                                                          AnimationSlot::fly, 0, 0.5f);
    expectHalfway(nextAnimation);
    SkeletonState combined(skeleton);
    combined.combine(swimming, resting, 0.5);
    expectHalfway(combined);
}

TEST_F(SkeletonStateTest, TheEditorShowsBonesAsArrowsAndPicksThemByTheirEnds)
{
    support::Stage stage;
    const BGUI::Matrix2d toScreen(5, 0, 100, 0, 5, 10);
    SkeletonState state(skeleton);
    SkeletonBoneState* const neckState = state.getBoneState("neck");
    stage.draw([&] { state.drawBones(toScreen, neckState); });

    // The neck leads from (100, 10) down to (100, 60); its arrowhead is blue, the others white.
    const auto vertices = stage.vertices();
    const auto isDrawn = [&vertices](float x, float y, bool isBlue) {
        return std::ranges::any_of(vertices, [&](const host::Vertex& v) {
            return std::abs(v.x - x) < 1.1 && std::abs(v.y - y) < 1.1 && (v.r < 128) == isBlue;
        });
    };
    for (const Vector2df& corner : {Vector2df(100, 60), Vector2df(96, 52), Vector2df(104, 52)})
        EXPECT_TRUE(isDrawn(corner.x, corner.y, true)) << corner.x << ", " << corner.y;
    for (const Vector2df& corner : {Vector2df(100, 80), Vector2df(96, 72), Vector2df(104, 72)})
        EXPECT_TRUE(isDrawn(corner.x, corner.y, false)) << corner.x << ", " << corner.y;

    SkeletonBoneState* closest = nullptr;
    double distance = 3;
    state.getRootBoneState()->findClosestBone(100, 64, toScreen, closest, distance);
    EXPECT_EQ(closest, nullptr);
    distance = 100;
    state.getRootBoneState()->findClosestBone(100, 64, toScreen, closest, distance);
    EXPECT_EQ(closest, neckState);
    EXPECT_NEAR(distance, 4, 1e-3);
}

TEST_F(SkeletonStateTest, WithoutASkeletonNothingHappens)
{
    SkeletonState state(nullptr);
    EXPECT_EQ(state.getNumSubBones(), 0);
    EXPECT_EQ(state.getBoneState("root"), nullptr);
    EXPECT_TRUE(state.getOrderedBoneLinks().empty());
    state.drawCells({});
    state.copyPositioning(SkeletonState(skeleton));
    state.combine(state, state, 1);
    const SkeletonState copy(state);

    BoneAnimationsPlaying animations;
    animations.updateSkeleton();
    animations.playOverrideAnim(AnimationSlot::attack, 1, true);
    animations.setSkeletonState(&state);
    animations.playNormalAnimBlend(AnimationSlot::swim, 1, true, 1, state);
    animations.update();
    animations.updateSkeleton();
}
