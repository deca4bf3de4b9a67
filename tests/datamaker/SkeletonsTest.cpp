/*
 * Describes a crab in text, lets makeSkeletons turn it into the game's data and loads that with
 * the game's own SkeletonManager. The tests then compare poses, motions and pictures with the
 * description, or look for the fault reported. The manager is a single shared instance that keeps
 * what it has loaded, so it is deleted before each making and again before the crab is loaded.
 * Positions in the text count from the corner of the canvas, those of a loaded skeleton from its
 * middle.
 */
#include "datamaker/GameDataFolder.h"

#include "datamaker/Makers.h"
#include "graphics/skeleton/SkeletonManager.h"
#include "graphics/skeleton/SkeletonState.h"
#include "support/AssetRoot.h"
#include "support/EndServices.h"

namespace datamaker {
namespace {

// The claw begins at (70, 40) but its parent ends at (70, 30), so a further bone, "claw_joint",
// bridges the gap and can be moved by that name. The text has eleven lines and ends with a line
// break, so a line added to it is the twelfth.
const std::string crab = R"(# A crab.
canvas  100 60
bone  shell  root   50 30  70 30
bone  claw   shell  70 40  70 20
point eye    claw   72 18
cell  crab_claw  claw
cell  crab_shell shell
idle  claw        10  0   0
walk  claw        0   20  0.25
walk  claw_joint  5   0   0
walk  crab_claw   1   2
)";

class Skeletons : public GameDataFolder {
protected:
    Skeletons()
    {
        // A list of cells written by hand stands in for drawn pictures. A skeleton may only use
        // cells that are named here.
        write("../data/game/built/graphics/imagemaps.xml",
              R"(<imagemaps><imagemap name="reef" width="64" height="32">
              <cell name="crab_claw" x1="0" y1="0" x2="32" y2="32"/>
              <cell name="crab_shell" x1="32" y1="0" x2="64" y2="32"/></imagemap></imagemaps>)");
        write("skeletons/crab.txt", crab);
    }
    // The body of a destructor runs before the members go, so the services end while the asset
    // root still exists.
    ~Skeletons() override { support::endServices(); }

    void make()
    {
        SkeletonManager::deleteInstance();
        problems = {};
        makeSkeletons(gamedata, data, problems);
    }

    // Loads the crab as the game does, from the file that was made.
    auto makeCrab(const std::string& furtherLines = "")
    {
        write("skeletons/crab.txt", crab + furtherLines);
        make();
        // Comparing the lines themselves, not just whether there are none, prints them if the test
        // fails.
        EXPECT_EQ(problems.lines(), std::vector<std::string>());
        SkeletonManager::deleteInstance();
        return SkeletonManager::instance().getSkeleton("crab");
    }

    // The point lies on the crab's canvas, whose middle is (50, 30).
    static void expectEnd(SkeletonState& state, const char* bone, BGUI::Vector2df point)
    {
        // The claw's end at (70, 20) on the canvas becomes (20, -10).
        const BGUI::Vector2df end = state.getBoneState(bone)->getEndPos();
        EXPECT_NEAR(end.x, point.x - 50, 0.01) << bone;
        EXPECT_NEAR(end.y, point.y - 30, 0.01) << bone;
    }

    // In degrees from where it was drawn.
    static float turnOfClaw(SkeletonState& state, int animation, float time)
    {
        state.getRootBoneState()->updateTreeAnim({}, animation, time, time, nullptr);
        // The claw is drawn straight up, from (70, 40) to (70, 20). As y grows downwards that is
        // an angle of -90 degrees, and adding 90 makes the drawn pose 0.
        return state.getBoneState("claw")->getSkinTransform().getAngle() + 90;
    }

private:
    const support::AssetRoot root{data.string()}; // the makers turn to their own data
};

TEST_F(Skeletons, standAsTheyWereDrawn)
{
    SkeletonState state(makeCrab());
    expectEnd(state, "shell", {70, 30});
    expectEnd(state, "claw_joint", {70, 40});
    expectEnd(state, "claw", {70, 20});
    expectEnd(state, "eye", {72, 18});
}

TEST_F(Skeletons, showTheirPicturesAsTheyWereDrawnTheFirstOneBehind)
{
    SkeletonState state(makeCrab());
    const auto& links = state.getOrderedBoneLinks();
    ASSERT_EQ(links.size(), 2u);
    EXPECT_EQ(links[0]->getLink().cellName, "crab_claw");
    // The pictures are laid out for the drawn pose, so the link's transform must undo that of its
    // bone. The claw's bone is turned by -90 degrees, and still the product has neither a turn nor
    // a shift.
    for (const ImageBoneLinkState* link : links) {
        const BGUI::Matrix2df place =
            link->getBoneState().getSkinTransform() * link->getTransform();
        EXPECT_NEAR(place.getAngle(), 0, 0.01);
        EXPECT_NEAR(place.tx, 0, 0.01);
        EXPECT_NEAR(place.ty, 0, 0.01);
    }
}

// While it walks, the crab's claw swings by 20 degrees, a quarter of a cycle late, on a joint that is 5 lower.
TEST_F(Skeletons, moveAsDescribed)
{
    SkeletonState state(makeCrab());
    EXPECT_NEAR(turnOfClaw(state, AnimationSlot::idle, 0.3f), 10, 0.01);
    // The swing is 20 * sin(360 * (time - 0.25)) in degrees: -20 at time 0 and 20 at time 0.5.
    EXPECT_NEAR(turnOfClaw(state, AnimationSlot::walk, 0), -20, 0.01);
    EXPECT_NEAR(turnOfClaw(state, AnimationSlot::walk, 0.5f), 20, 0.01);
    // This looks at the pose left by the last call of turnOfClaw, so it must follow one that
    // walks.
    expectEnd(state, "claw_joint", {70, 40 + 5});
    const auto& claw = state.getOrderedBoneLinks()[0]->getLink();
    EXPECT_EQ(claw.animations[AnimationSlot::walk].getScaleAtTime(0), BGUI::Vector2df(1, 2));
}

TEST_F(Skeletons, moveAsIfIdleWhereNothingIsDescribed)
{
    SkeletonState state(makeCrab());
    EXPECT_NEAR(turnOfClaw(state, AnimationSlot::fly, 0.3f),
                turnOfClaw(state, AnimationSlot::idle, 0.3f), 0.01);
}

TEST_F(Skeletons, canSpinSeveralTimesInACycle)
{
    const auto skeleton = makeCrab("swim claw spin 2\nattack like swim");
    const auto& claw = skeleton->getBone("claw")->getBoneAnimations()[AnimationSlot::attack];
    // Two turns make 216 degrees at time 0.3. At 0.99 they make 712.8, which is 352.8 after a full
    // turn is taken off. The difference of angles is compared, since values just below 360 and
    // just above 0 are close.
    for (const float time : {0.1f, 0.3f, 0.99f})
        EXPECT_NEAR(
            BGUI::angleDifference(claw.getAngleAtTime(time), std::fmod(2 * 360 * time, 360.0f)), 0,
            0.01)
            << time;
}

// A key is a moment of the cycle with its value.
TEST_F(Skeletons, followTheKeysOfAMotion)
{
    const auto skeleton = makeCrab("swim   eye       right 0.25:8 0.75:0\n"
                                   "swim   crab_claw wide 0:1 0.5:-1  opacity 0:0.5\n"
                                   "attack like swim");
    const auto& eye = skeleton->getBone("eye")->getBoneAnimations()[AnimationSlot::swim];
    EXPECT_NEAR(eye.getTransAtTime(0.25f).getR(), 8, 0.01);
    // The cycle is closed: after 0 at 0.75 the value climbs to 8 at 1.25, so time 0, which is also
    // time 1, has 4.
    EXPECT_NEAR(eye.getTransAtTime(0).getR(), 4, 0.01); // half-way between its keys

    const CellAnimation& claw =
        skeleton->getBone("claw")->getCell(0).animations[AnimationSlot::attack];
    // Only the width has keys, so the height stays 1. The single key of the opacity holds for the
    // whole cycle.
    EXPECT_EQ(claw.getScaleAtTime(0.5f), BGUI::Vector2df(-1, 1));
    const BGUI::Colour colour = claw.getCornerColoursAtTime(0.5f)[0];
    EXPECT_NEAR(colour.a, 0.5, 0.01);
    EXPECT_EQ(colour.r, 1) << "its opacity changes its colour";
}

TEST_F(Skeletons, openTheirMouthsLessForSmallBites)
{
    const auto skeleton = makeCrab("bite shell 30");
    const auto& animations = skeleton->getBone("shell")->getBoneAnimations();
    EXPECT_EQ(animations[AnimationSlot::mouthOpenWide].getAngleAtTime(0), 30);
    EXPECT_LT(animations[AnimationSlot::mouthOpenSmall].getAngleAtTime(0), 15);
}

TEST_F(Skeletons, forgetWhatIsNoLongerDescribed)
{
    // The first make() leaves a crab in the output, which the second has to drop. makeCrab
    // wouldn't do here, as it writes the source again.
    make();
    std::filesystem::remove(gamedata / "skeletons/crab.txt");
    write("skeletons/shell.txt", "canvas 10 10\ncell crab_shell root\n");
    make();
    EXPECT_TRUE(problems.none());
    EXPECT_FALSE(SkeletonManager::instance().getSkeleton("crab"));
    EXPECT_TRUE(SkeletonManager::instance().getSkeleton("shell"));
}

TEST_F(Skeletons, nameTheFileAndTheLineThatStopTheBuild)
{
    // Each line is added alone to the intact crab, and make() empties the problems, so the one
    // fault must name the twelfth line. Half a spin is refused: the cycle would end turned by 180
    // degrees and jump back.
    for (const char* line : {
             "cell crab_eye shell",   // no such picture
             "cell crab_claw leg",    // no such bone
             "bone leg foot 1 1 2 2", // hangs on no bone
             "bone claw shell 1 1 2 2",
             "bone leg shell 1 1 2",
             "bone leg shell 1 1 2 2 3",
             "walk leg 1 2 3",
             "walk claw 1 2",
             "dance claw 1 2 3",
             "canvas wide",
             "walk claw spin 0.5",
             "walk claw right 0:1",        // only points move
             "walk claw turn 0.5:1 0.2:3", // against the order of time
             "walk like dance",
         }) {
        write("skeletons/crab.txt", crab + line);
        make();
        EXPECT_TRUE(onlyFaultIsIn("crab.txt:12")) << line;
    }
}

}
}
