/*
 * Builds small skeletons bone by bone and checks them as trees: the order in which bones are
 * listed and found, copies that share nothing with their original, the cells hung on bones, and
 * animations passed from one slot or skeleton to another. The last tests drag the ends of bones,
 * which needs a pose as well. The pose computes positions from the bones and has to be updated
 * before it shows a change made to them.
 */
#include "graphics/skeleton/Skeleton.h"

#include "DataFolder.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/skeleton/SkeletonState.h"
#include "support/ExpectNear.h"
#include "support/LogCapture.h"

#include <gtest/gtest.h>

using BGUI::Vector2d;
using support::expectNear;

namespace {

SkeletonBone& addBone(SkeletonBone& parent, const std::string& name, float angle, float length)
{
    // The parent owns the new bone, so the reference is good as long as the bone stays in the
    // tree.
    SkeletonBone& bone = parent.addBone(std::make_unique<SkeletonBone>());
    bone.setName(name);
    bone.setBaseAngle(angle);
    bone.setBaseLength(length);
    return bone;
}

std::string namesOf(const Skeleton& skeleton)
{
    // The list names a bone before its children and finishes one branch before the next, so the
    // string shows the shape of the tree as well as its names.
    std::vector<SkeletonBone*> bones;
    skeleton.getBoneVector(bones);
    std::string names;
    for (const SkeletonBone* bone : bones)
        names += bone->getName() + " ";
    return names;
}

// A body with a fin in front and an eye, on a root with another fin.
class PicturedSkeleton : public testing::Test {
protected:
    PicturedSkeleton()
    {
        data.write(DataFolder::imageMaps, R"(<imagemaps><imagemap name="fish">
            <cell name="fin" x1="0" y1="0" x2="10" y2="10"/>
            <cell name="eye" x1="0" y1="0" x2="4" y2="4"/></imagemap></imagemaps>)");
        // The pairs can be looked up only after the image map is written, so they are set here and
        // not where they are declared.
        fin = BGUI::ImageMaps::instance().getPair("fin");
        eye = BGUI::ImageMaps::instance().getPair("eye");

        // The fin has the higher priority although it is added first, so the order of the cells
        // differs from the order of drawing. The angle of 9 is there for a copy to keep.
        body.addCell(fin, 5).angle = 9;
        body.addCell(eye, 0);
        root.addCell(fin, 0);
    }

    const support::LogCapture quiet;
    const DataFolder data;
    const BGUI::ImageMapCellPair* fin;
    const BGUI::ImageMapCellPair* eye;
    Skeleton skeleton;
    SkeletonBone& root = *skeleton.getRootBone();
    // Members are initialised in the order of their declaration, so skeleton and root have to stay
    // above this line.
    SkeletonBone& body = addBone(root, "body", 0, 50);
};

}

TEST(Skeleton, IsATreeOfBones)
{
    Skeleton skeleton;
    EXPECT_EQ(namesOf(skeleton), "root ");
    EXPECT_TRUE(skeleton.isBaseUnanimated());

    SkeletonBone& body = addBone(*skeleton.getRootBone(), "body", 0, 50);
    EXPECT_TRUE(skeleton.isBaseUnanimated());
    SkeletonBone& jaw = addBone(body, "fin", 0, 20);
    addBone(jaw, "tip", 0, 10);
    addBone(*skeleton.getRootBone(), "fin", 180, 40);
    EXPECT_FALSE(skeleton.isBaseUnanimated());
    EXPECT_EQ(namesOf(skeleton), "root body fin tip fin ");
    EXPECT_EQ(skeleton.getNumSubBones(), 5);
    // Two bones are called "fin", and the search returns the first in the order of the list, which
    // is the one on the body.
    EXPECT_EQ(skeleton.getBone("fin"), &jaw);
    EXPECT_EQ(skeleton.getBone("Fin"), nullptr);
}

TEST(Skeleton, ACopyStandsOnItsOwn)
{
    Skeleton skeleton;
    SkeletonBone& body = addBone(*skeleton.getRootBone(), "body", 0, 50);
    SkeletonBone& jaw = addBone(body, "fin", 0, 20);
    addBone(jaw, "tip", 0, 10);
    SkeletonBone& tail = addBone(*skeleton.getRootBone(), "fin", 180, 40);

    const Skeleton copy(skeleton);
    // The root finds the bone although it hangs on the body, and hands over its ownership. The
    // result has to be kept, because the lines below still use the removed bone.
    const std::unique_ptr<SkeletonBone> removed = skeleton.getRootBone()->removeBone(jaw);
    EXPECT_EQ(removed.get(), &jaw);
    EXPECT_EQ(jaw.getParentBone(), nullptr);
    EXPECT_EQ(skeleton.getRootBone()->removeBone(jaw), nullptr);
    EXPECT_EQ(skeleton.getBone("fin"), &tail);
    EXPECT_EQ(namesOf(copy), "root body fin tip fin ");
    // The parents in a copy must be bones of the copy. Pointers to the original's bones would be
    // left hanging once those are gone.
    EXPECT_EQ(copy.getBone("tip")->getParentBone(), copy.getBone("fin"));
    EXPECT_EQ(copy.getBone("fin")->getParentBone()->getParentBone(), copy.getRootBone());

    skeleton.copyOver(copy);
    EXPECT_EQ(namesOf(skeleton), namesOf(copy));
}

// The skeleton editor moves pictures forward and back by this list. Creatures are drawn by another one.
TEST_F(PicturedSkeleton, KnowsItsCellsInDrawingOrder)
{
    EXPECT_EQ(body.getCell(0).cellName, "fin");
    EXPECT_EQ(body.getCell(0).owner, &body);

    std::vector<ImageBoneLink*> links;
    skeleton.getOrderedBoneLinks(links);
    // The root's fin and the eye both have priority 0 and keep the order of their bones; the
    // body's fin with 5 comes last.
    EXPECT_EQ(links, (std::vector{&root.getCell(0), &body.getCell(1), &body.getCell(0)}));
}

// The level editor reports these numbers to authors.
TEST_F(PicturedSkeleton, TellsWhichPicturesItNeedsHowOftenAndHowLarge)
{
    BGUI::CellPairCounts counts;
    skeleton.countPairUse(counts);
    EXPECT_EQ(counts, (BGUI::CellPairCounts{{fin, 2}, {eye, 1}}));

    BGUI::CellPairWidths widths = {{eye, 70}}; // somebody else shows the eye larger
    // The fin has no entry yet and gets 60. The eye keeps its 70, because a smaller width doesn't
    // replace a larger one.
    skeleton.countPairMaxWidth(widths, 60);
    EXPECT_EQ(widths, (BGUI::CellPairWidths{{fin, 60}, {eye, 70}}));

    skeleton.setNeededImages();
    EXPECT_TRUE(BGUI::ImageMaps::get("fish")->getNeeded());
}

TEST_F(PicturedSkeleton, ACopyKeepsItsCellsWhenTheOriginalLosesThem)
{
    const Skeleton copy(skeleton);
    const SkeletonBone& copiedBody = *copy.getBone("body");
    EXPECT_EQ(copiedBody.getCell(0).owner, &copiedBody);
    EXPECT_EQ(copiedBody.getCell(0).angle, 9);

    body.removeCell(fin);
    // A second removal finds no fin on this bone and must leave the eye alone.
    body.removeCell(fin);
    EXPECT_EQ(body.getNumCells(), 1);
    EXPECT_EQ(copiedBody.getNumCells(), 2);
}

// A safeguard: the definition editor gives each creature a pose before it measures it.
TEST_F(PicturedSkeleton, HasNoSizeWithoutAPose)
{
    SkeletonState state(nullptr);
    int x1 = 1, y1 = 2, x2 = 3, y2 = 4;
    EXPECT_FALSE(skeleton.getNaturalExtents(state, x1, y1, x2, y2));
    // Without a pose the four numbers keep what the caller put in.
    EXPECT_EQ((std::array{x1, y1, x2, y2}), (std::array{1, 2, 3, 4}));
}

// A command of the skeleton editor, for authors who begin with that animation.
TEST(Skeleton, TheIdleAnimationSpreadsToTheOthers)
{
    Skeleton skeleton;
    SkeletonBone& body = addBone(*skeleton.getRootBone(), "body", 0, 50);
    body.getBoneAnimations()[AnimationSlot::swim].addFrame(0.5f);
    EXPECT_TRUE(skeleton.containsAnimation());
    // The idle animation is still empty, and copying it clears the key for swimming too.
    skeleton.copyIdleToOtherAnimations();
    EXPECT_FALSE(skeleton.containsAnimation());

    body.getBoneAnimations()[AnimationSlot::idle].addFrame(0.5f).angle = 3;
    skeleton.copyIdleToOtherAnimations();
    // A single key holds for the whole cycle, so its angle of 3 already applies at moment 0.
    EXPECT_EQ(body.getBoneAnimations()[AnimationSlot::custom1].getAngleAtTime(0), 3);
}

TEST(Skeleton, TakesTheAnimationsOfAnotherWithTheSameBones)
{
    Skeleton skeleton;
    SkeletonBone& body = addBone(*skeleton.getRootBone(), "body", 0, 50);
    body.getBoneAnimations()[AnimationSlot::fly].addFrame(0.5f);

    Skeleton other;
    addBone(*other.getRootBone(), "body", 0, 50);
    // The animations go from the argument to the bone that is called, and on down to the children.
    other.getRootBone()->matchAnims(*skeleton.getRootBone());
    EXPECT_EQ(other.getBone("body")->getBoneAnimations()[AnimationSlot::fly].getNumFrames(), 1);
}

// Dragging the end of a bone, whatever its parents do, puts it where the pointer is.
TEST(Skeleton, ABonesEndGoesWhereItIsDragged)
{
    const auto skeleton = std::make_shared<Skeleton>();
    SkeletonBone& spine = addBone(*skeleton->getRootBone(), "spine", 30, 50);
    SkeletonBone& joint = addBone(spine, "joint", 0, 0);
    joint.setTranslationOnly(true);
    SkeletonBone& jaw = addBone(joint, "jaw", 10, 20);
    const BGUI::Matrix2d toScreen(2, 0, 100, 0, 2, 50);

    SkeletonState state(skeleton);
    SkeletonBoneState& root = *state.getRootBoneState();
    // The joint only moves and the jaw turns, so both ways of following the pointer are tried.
    for (SkeletonBone* bone : {&joint, &jaw}) {
        SCOPED_TRACE(bone->getName());
        SkeletonBoneState& dragged = *state.getBoneState(bone->getName());

        bone->moveEndPointScreen(dragged, {300, 70},
                                 toScreen); // {100, 10} in the creature's own units
        expectNear(dragged.getEndPos(), {100, 10}, 1e-3);
        root.updateTree({});
        // The same place before and after the update shows that the pose and the base values of
        // the bone agree.
        expectNear(dragged.getEndPos(), {100, 10}, 1e-3);

        // With a key it goes there only at that moment; a bone that turns keeps its length.
        BoneAnimationFrame& key = bone->getBoneAnimations()[AnimationSlot::attack].addFrame(0.5f);
        const BGUI::Vector2df start = dragged.getStartPos();
        const double length = (dragged.getEndPos() - start).getR();
        // The direction (-0.6, 0.8) has length 1, since 0.36 + 0.64 = 1. The goal is therefore as
        // far from the start as the end is now, and a bone that turns can reach it by its angle
        // alone.
        const Vector2d goal = Vector2d(start) + Vector2d(-0.6, 0.8) * length;
        bone->moveEndPointAnimScreen(dragged, toScreen * goal, toScreen, key);
        root.updateTree({});
        expectNear(dragged.getEndPos(), {100, 10}, 1e-3);
        root.updateTreeAnim({}, AnimationSlot::attack, 0.5f, 0.5f, nullptr);
        expectNear(dragged.getEndPos(), goal, 1e-3);
        // A key left on the joint would carry the jaw along in the next round, whose goal is
        // worked out from the rest pose.
        bone->getBoneAnimations()[AnimationSlot::attack].removeFrame(key);
        root.updateTree({});
    }
}

// The build makes the bones of all creatures like this, too.
TEST(Skeleton, ABoneGetsTheLengthAndAngleThatReachItsDraggedEnd)
{
    const auto skeleton = std::make_shared<Skeleton>();
    SkeletonBone& bone = addBone(*skeleton->getRootBone(), "bone", 0, 1);
    SkeletonState state(skeleton);
    bone.moveEndPointObject(*state.getBoneState("bone"), {0, -100});
    EXPECT_EQ(bone.getBaseLength(), 100);
    // The end lies straight along negative y, 100 away from the start at (0, 0), and the angle is
    // given as -90 and not as 270.
    EXPECT_EQ(bone.getBaseAngle(), -90);
}
