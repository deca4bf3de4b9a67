#include "datamaker/GameDataFolder.h"

#include "datamaker/Makers.h"
#include "graphics/skeleton/SkeletonManager.h"
#include "graphics/skeleton/SkeletonState.h"
#include "support/AssetRoot.h"
#include "support/EndServices.h"

namespace datamaker {
namespace {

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
        write("../data/game/built/graphics/imagemaps.xml",
              R"(<imagemaps><imagemap name="reef" width="64" height="32">
              <cell name="crab_claw" x1="0" y1="0" x2="32" y2="32"/>
              <cell name="crab_shell" x1="32" y1="0" x2="64" y2="32"/></imagemap></imagemaps>)");
        write("skeletons/crab.txt", crab);
    }
    ~Skeletons() override { support::endServices(); }

    void make()
    {
        SkeletonManager::deleteInstance();
        problems = {};
        makeSkeletons(gamedata, data, problems);
    }

private:
    const support::AssetRoot root{data.string()}; // the makers turn to their own data
};

TEST_F(Skeletons, standAndMoveAsDescribed)
{
    make();
    ASSERT_TRUE(problems.none()) << problems.lines()[0];
    SkeletonManager::deleteInstance(); // read the file
    const auto skeleton = SkeletonManager::instance().getSkeleton("crab");
    ASSERT_TRUE(skeleton);

    SkeletonState state(skeleton);
    const auto expectEnd = [&state](const char* bone, BGUI::Vector2df end) {
        const BGUI::Vector2df found = state.getBoneState(bone)->getEndPos();
        EXPECT_TRUE(found.roughlyEqual(end, 0.01f)) << bone << ' ' << found.x << ' ' << found.y;
    };
    expectEnd("shell", {20, 0});
    expectEnd("claw_joint", {20, 10});
    expectEnd("claw", {20, -10});
    expectEnd("eye", {22, -12});

    // At rest the pictures lie upright on their canvas, the first one behind.
    const auto& links = state.getOrderedBoneLinks();
    ASSERT_EQ(links.size(), 2u);
    EXPECT_EQ(links[0]->getLink().cellName, "crab_claw");
    for (const ImageBoneLinkState* link : links) {
        const BGUI::Matrix2df place =
            link->getBoneState().getSkinTransform() * link->getTransform();
        EXPECT_NEAR(place.getAngle(), 0, 0.01);
        EXPECT_NEAR(place.tx, 0, 0.01);
        EXPECT_NEAR(place.ty, 0, 0.01);
    }

    // Half a cycle after its lowest point the claw leans over by the whole swing.
    const auto turnOfClaw = [&](int slot, float time) {
        state.getRootBoneState()->updateTreeAnim({}, slot, time, time, nullptr);
        return state.getBoneState("claw")->getSkinTransform().getAngle() + 90;
    };
    EXPECT_NEAR(turnOfClaw(AnimationSlot::idle, 0.3f), 10, 0.01);
    EXPECT_NEAR(turnOfClaw(AnimationSlot::fly, 0.3f), 10, 0.01); // not described: like idle
    EXPECT_NEAR(turnOfClaw(AnimationSlot::walk, 0), -20, 0.01);
    EXPECT_NEAR(turnOfClaw(AnimationSlot::walk, 0.5f), 20, 0.01);
    expectEnd("claw_joint", {20, 15});
    EXPECT_EQ(links[0]->getLink().animations[AnimationSlot::walk].getScaleAtTime(0),
              BGUI::Vector2df(1, 2));
}

TEST_F(Skeletons, spinFollowKeysAndBite)
{
    write("skeletons/crab.txt", crab + R"(
        swim    claw       spin 2
        swim    eye        right 0.25:8 0.75:0
        swim    crab_claw  wide 0:1 0.5:-1  opacity 0:0.5
        attack  like swim
        bite    shell      30)");
    make();
    ASSERT_TRUE(problems.none()) << problems.lines()[0];
    const auto skeleton = SkeletonManager::instance().getSkeleton("crab");
    const auto motion = [&](const char* bone, int slot) {
        return skeleton->getBone(bone)->getBoneAnimations()[slot];
    };

    for (const float time : {0.1f, 0.3f, 0.99f})
        EXPECT_NEAR(
            BGUI::angleDifference(motion("claw", AnimationSlot::attack).getAngleAtTime(time),
                                  std::fmod(720 * time, 360.0f)),
            0, 0.01);
    EXPECT_NEAR(motion("eye", AnimationSlot::swim).getTransAtTime(0.25f).getR(), 8, 0.01);
    EXPECT_NEAR(motion("eye", AnimationSlot::swim).getTransAtTime(0).getR(), 4, 0.01);
    EXPECT_EQ(motion("shell", AnimationSlot::mouthOpenWide).getAngleAtTime(0), 30);
    EXPECT_LT(motion("shell", AnimationSlot::mouthOpenSmall).getAngleAtTime(0), 15);

    const CellAnimation& claw =
        skeleton->getBone("claw")->getCell(0).animations[AnimationSlot::attack];
    EXPECT_EQ(claw.getScaleAtTime(0.5f), BGUI::Vector2df(-1, 1));
    EXPECT_EQ(claw.getCornerColoursAtTime(0.5f)[0], BGUI::Colour(1, 1, 1, 0.5));
}

TEST_F(Skeletons, forgetWhatIsNoLongerDescribed)
{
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
