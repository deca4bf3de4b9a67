#include "tools/skeleton/SkeletonEditor.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "support/RunLua.h"
#include "tools/ToolsDriver.h"

using BGUI::Vector2d;
using Rows = std::vector<std::string>;

namespace {

class SkeletonEditorTest : public testing::Test {
protected:
    void SetUp() override
    {
        game.openEditor(ScreenName::skeletonEditor);
        game.chooseSkeleton("shark");
        ASSERT_TRUE(editor().getSkeleton());
    }

    SkeletonEditor& editor() { return game.screen<SkeletonEditor>(ScreenName::skeletonEditor); }
    SkeletonBone& bone()
    {
        if (!editor().getSelectedBoneState())
            throw std::runtime_error("no bone is selected");
        return editor().getSelectedBoneState()->getBone();
    }

    Vector2d endOf(const std::string& name)
    {
        return editor().getViewTransform() * editor().getPose().getBoneState(name)->getEndPos();
    }

    void dragBy(const Vector2d& from, int x, int y)
    {
        game.stroke(int(from.x), int(from.y), int(from.x) + x, int(from.y) + y);
        game.step();
    }

    void addCell(const std::string& name)
    {
        game.fill("cellselector", name);
        game.hit("Add Cell");
    }

    void addKeyAt(double time)
    {
        game.slide("timeline", time);
        game.hit("Add Key");
    }

    std::vector<int> keyPercents()
    {
        std::vector<int> percents;
        for (const BoneAnimationFrame& frame : *editor().getBoneAnimation())
            percents.push_back(BGUI::roundToInt(frame.time * 100));
        return percents;
    }

    ToolsDriver game;
};

}

TEST_F(SkeletonEditorTest, ASavedChangeIsTheOnlyOneAndReachesThePlayer)
{
    const std::string before = game.asset("skeletons.bin");
    dragBy(endOf("tailfin"), 0, 0);
    EXPECT_EQ(bone().getName(), "tailfin");
    game.click(512, 560); // far from all bones
    EXPECT_EQ(bone().getName(), "tailfin");
    EXPECT_FALSE(editor().hasChanges()) << "a click only selects";

    EXPECT_NEAR(game.shown<BGUI::TextInput>("Length:").getTextDouble(), bone().getBaseLength(),
                0.01);
    game.fill("Length:", "77");
    game.control('S');
    const std::string after = game.asset("skeletons.bin");
    ASSERT_EQ(after.size(), before.size());
    int changedBytes = 0;
    for (std::size_t i = 0; i < after.size(); ++i)
        changedBytes += after[i] != before[i];
    EXPECT_TRUE(changedBytes > 0 && changedBytes <= 8) << changedBytes;

    for (const bool restarts : {false, true}) {
        if (restarts)
            game.restart();
        const ElementEntity& player = *game.loadSharkLevel().getZodiDed(0);
        EXPECT_EQ(player.getSkeleton()->getBone("tailfin")->getBaseLength(), 77);
    }
}

TEST_F(SkeletonEditorTest, CreaturesThatExistOutliveTheRemovalOfTheirBonesAndCells)
{
    const auto fish = support::TestLevel::makeEntity("clownfish_base", 2000);
    const int bones = fish->getSkeleton()->getNumSubBones();
    game.chooseSkeleton(fish->getSkeleton()->getName());
    for (int row = bones - 2; row >= 0; --row) {
        game.shown<BGUI::ListBox>("bones").setSelected(row);
        game.hit("Remove Bone");
    }
    game.control('S');

    EXPECT_EQ(fish->getSkeleton()->getNumSubBones(), bones);
    const auto next = support::TestLevel::makeEntity("clownfish_base", 2000);
    EXPECT_EQ(next->getSkeletonState()->getNumSubBones(), 1);
    const auto inGallery =
        EatenEntityDefs::instance().getDef(next->getEatenEntityIndex())->getDef();
    EXPECT_EQ(inGallery->getSkeleton()->getNumSubBones(), 1);
    for (const auto& entity : {fish, next})
        entity->updateAnimOrWavyImage(true);
}

TEST_F(SkeletonEditorTest, SkeletonsAreChosenCopiedRenamedAndDeleted)
{
    game.fill("skeletonselector", "goldfish");
    game.tap(game.shown("seconds"));
    game.step(2);
    EXPECT_EQ(editor().getSkeleton()->getName(), "goldfish") << "it needs no Enter";

    game.fill("cellselector", "starfis");
    game.wait(0.4);
    EXPECT_EQ(game.rows("cellselectorlist"), Rows{"starfish"});

    game.fill("skeletonselector", "dolph");
    EXPECT_FALSE(game.findShown("skeletonselectorlist"));
    game.wait(0.4);
    game.look("skeleton_matches");
    const auto& matches = game.shown("skeletonselectorlist");
    EXPECT_GE(matches.getTop(), game.shown("skeletonselector").getBottom());
    game.click(matches.getLeft() + 10, matches.getTop() + 5);
    EXPECT_EQ(editor().getSkeleton()->getName(), "dolphin");
    EXPECT_TRUE(game.shown("skeletonselector").isActive()) << "typing may go on";

    game.fill("skeletonselector", "a");
    game.wait(0.4);
    EXPECT_TRUE(game.isInFront(game.shown("skeletonselectorlist"))) << "many lie over the bones";

    game.hit("Add Skeleton");
    EXPECT_LT(game.draw().pixel(300, 600)[0], 100) << "the editor behind is dimmed";
    EXPECT_FALSE(game.says(BGUI::localText("namealreadyexists")));
    game.fill("name", " shark ");
    game.key(host::Key::enter);
    game.inspect("enterskeletonnamewindow");
    EXPECT_TRUE(game.says(BGUI::localText("namealreadyexists")));
    game.fill("name", " twin ");
    game.fill("skeletonselector", "shark");
    game.hit(BGUI::localText("ok"));
    EXPECT_EQ(editor().getSkeleton()->getName(), "twin");
    EXPECT_TRUE(editor().hasChanges());
    EXPECT_TRUE(editor().getSkeleton()->getBone("jaw_top"));

    game.hit("Edit Name");
    EXPECT_FALSE(game.says("New skeleton name:") || game.says("Copy From:"));
    game.type("2");
    game.key(host::Key::enter);
    game.step(2);
    EXPECT_EQ(SkeletonManager::instance().getSkeleton("twin2"), editor().getSkeleton());

    game.hit("Delete");
    game.hit("confirmwindow", BGUI::localText("yes"));
    EXPECT_FALSE(editor().getSkeleton() || SkeletonManager::instance().getSkeleton("twin2"));
    EXPECT_EQ(game.rows("bones"), Rows{});
}

TEST_F(SkeletonEditorTest, ATypedTranslationStaysWithinAHundredOrAsFarAsTheBoneWas)
{
    game.chooseSkeleton("goldfish");
    game.pickBone("taillower_joint");
    const float before = bone().getBaseTranslationX();
    ASSERT_LT(before, -100);
    for (const auto& [typed, kept] : {std::pair{"-101.5", -101.5f}, {"-9999", before}}) {
        game.fill("TranslateX:", typed);
        EXPECT_EQ(bone().getBaseTranslationX(), kept);
    }
    game.fill("TranslateY:", "300");
    EXPECT_EQ(bone().getBaseTranslationY(), 100);

    game.pickRow("animations", "idle");
    addKeyAt(0.5);
    for (const char* field : {"TranslateX:", "TranslateY:"}) {
        game.fill(field, "7");
        game.key(host::Key::enter);
        game.step(2);
        EXPECT_EQ(game.shown<BGUI::TextInput>(field).getTextDouble(), 7) << "it shows what it set";
    }
}

TEST_F(SkeletonEditorTest, BonesKeepUniqueNamesAndCellsTheirOrder)
{
    game.pickBone("body");
    game.hit("Remove Bone"); // it has children
    game.hit("Add Bone");
    EXPECT_GT(bone().getBaseLength(), 20) << "long enough to take hold of its end";
    for (const char* typed : {" horn ", "tail1", ""}) {
        game.fill("Bone Name:", typed);
        game.key(host::Key::enter);
        game.step(2);
        EXPECT_EQ(bone().getName(), "horn");
    }
    EXPECT_EQ(game.shown<BGUI::ListBox>("bones").getSelectedString(), "        horn");

    const auto isTicked = [&](const char* box) {
        return game.shown<BGUI::CheckBox>(box).getSelected();
    };
    game.hit("Translation Only");
    EXPECT_TRUE(bone().getTranslationOnly());
    game.pickBone("body");
    EXPECT_FALSE(isTicked("Translation Only"));
    game.pickBone("horn");
    EXPECT_TRUE(isTicked("Translation Only") && !isTicked("Trigger"));

    for (const char* cell : {"shell", "no such cell", "starfish", "shell"})
        addCell(cell);
    editor().getSelectedBoneLink()->drawPriority += 50;
    game.hit("Move Back");
    EXPECT_LT(bone().getCell(2).drawPriority, bone().getCell(1).drawPriority);
    game.hit("Move Up");
    EXPECT_GT(bone().getCell(2).drawPriority, bone().getCell(1).drawPriority);
    game.hit("Remove Cell");
    EXPECT_EQ(game.rows("cells"), (Rows{"shell", "starfish"}));
    game.pickRow("cells", "shell");
    game.fill("cellselector", "pearl");
    game.hit("ChangeToCell");
    EXPECT_EQ(game.rows("cells"), (Rows{"pearl", "starfish"}));
    game.hit("Remove Bone");
    EXPECT_FALSE(editor().getSkeleton()->getBone("horn"));
}

TEST_F(SkeletonEditorTest, CellsFollowADraggedBoneUnlessPIsHeld)
{
    const auto centre = [&] {
        return editor().getPose().getBoneState("tailfin")->getCell(0).getCenter();
    };
    const Vector2d end = endOf("tailfin"), start = centre();
    game.holding(game.letter('P'), [&] { dragBy(end, -10, 40); });
    EXPECT_TRUE(endOf("tailfin").roughlyEqual(end + Vector2d(-10, 40), 0.1));
    EXPECT_TRUE(centre().roughlyEqual(start, 0.1));

    dragBy(endOf("tailfin"), 10, -40);
    EXPECT_FALSE(centre().roughlyEqual(start, 5));

    game.shown<BGUI::ListBox>("cells").setSelected(0);
    EXPECT_NE(editor().getSelectedBoneLink()->translation.x, 0);
    const auto countMoved = [&] {
        std::vector<ImageBoneLink*> links;
        editor().getSkeleton()->getOrderedBoneLinks(links);
        return std::ranges::count_if(links, [](const auto* l) { return l->translation.x != 0; });
    };
    const auto before = countMoved();
    EXPECT_GT(before, 1);
    game.hit("SetDefault");
    EXPECT_EQ(editor().getSelectedBoneLink()->translation.x, 0);
    EXPECT_EQ(countMoved(), before - 1) << "the others stay";
    game.menu("Properties", "Default Pos All Cells");
    EXPECT_EQ(countMoved(), 0);
}

TEST_F(SkeletonEditorTest, TheKeysMoveTheGuideLineInTheView)
{
    const auto lineY = [&] {
        game.draw();
        return game
            .areaWhere([&](int x, int y) {
                const support::Pixel pixel = game.headless.pixel(x, y);
                return x == 700 && pixel[0] == 0 && pixel[1] > 100 && pixel[2] == 0;
            })
            .top;
    };
    const int start = lineY();
    for (int i = 0; i < 5; ++i)
        game.control('O');
    const int above = lineY();
    EXPECT_LT(above, start);
    for (int i = 0; i < 10; ++i)
        game.control('L');
    EXPECT_GT(lineY(), start);
    game.slide("zoom", 0);
    EXPECT_LT(lineY(), above) << "it stays below the skeleton's feet";
}

TEST_F(SkeletonEditorTest, TheViewMenuChoosesWhatIsShown)
{
    game.pickBone("tailfin");
    const auto otherMarked = game.middle();
    game.pickBone("body");
    EXPECT_NE(game.middle(), otherMarked) << "the selected bone stands out";

    const Vector2d end = endOf("body"); // inside the fish
    const auto atEnd = [&] {
        const int x = int(end.x), y = int(end.y);
        game.draw();
        return game.pixelsIn({x - 5, y - 5, x + 6, y + 6});
    };
    const auto withBones = atEnd();
    game.menu("View", "Showing Bones");
    EXPECT_NE(atEnd(), withBones) << "the bones lie before the pictures";

    game.menu("View", "Show Only Active");
    const auto hasPicture = [&] {
        return game.draw().pixel(512, 384) != game.draw().pixel(700, 600);
    };
    EXPECT_TRUE(hasPicture());
    game.pickBone("tailfin");
    EXPECT_FALSE(hasPicture()) << "the body has gone";

    game.menu("View", "Show Only Active");
    for (const auto& [bone, isCovered] : {std::pair("pectoralfin", false), {"farfin", true}}) {
        game.pickBone(bone);
        const auto before = game.middle();
        game.menu("View", "Show Active In Front");
        EXPECT_EQ(game.middle() != before, isCovered) << bone;
        game.menu("View", "Show Active In Front");
    }
}

TEST_F(SkeletonEditorTest, KeyFramesAreAddedDraggedAndPastedHalfACycleLater)
{
    game.pickBone("body");
    game.hit("Add Bone");
    game.pickRow("animations", "idle");
    game.hit("Snap");
    EXPECT_FALSE(game.findShown("Angle:"));
    for (const double time : {0.0, 0.005, 0.3, 0.5})
        addKeyAt(time);
    game.fill("Angle:", "40");
    EXPECT_EQ(editor().getBoneAnimation()->getAngleAtTime(0.5), 40);
    game.key(host::Key::enter);
    const auto angleAt = [&](double time) {
        game.slide("timeline", time);
        return (endOf(bone().getName()) - endOf("body")).getTheta();
    };
    const double start = angleAt(0.3);
    EXPECT_NEAR(std::remainder(start - angleAt(0.4), 360), 20, 5) << "halfway";
    EXPECT_NEAR(std::remainder(start - angleAt(0.5), 360), 40, 5);
    EXPECT_NEAR(game.shown<BGUI::TextInput>("Angle:").getTextDouble(), 40, 0.01);
    dragBy(endOf(bone().getName()), 0, 30);
    EXPECT_NE(editor().getBoneAnimation()->getAngleAtTime(0.5), 40);

    const auto marker = [&](double t) { return editor().getTimeline().getFrameMarkerPos(t, true); };
    game.draw();
    EXPECT_EQ(game.headless.pixel(int(marker(0.3).x), int(marker(0.3).y)),
              (support::Pixel{255, 0, 0, 255}));
    const Vector2d above = editor().getTimeline().getFrameMarkerPos(0.3, false);
    const support::Pixel ofAllBones = game.headless.pixel(int(above.x), int(above.y));
    EXPECT_GT(ofAllBones[0], ofAllBones[1] + 20) << "a faint red";
    dragBy(marker(0.3), int(marker(0.25).x - marker(0.3).x), 0);
    dragBy(marker(0.25) - Vector2d(0, 50), 30, 0); // beside it
    EXPECT_EQ(keyPercents(), (std::vector{0, 25, 50}));

    game.control('C');
    const int x = int(marker(0.25).x), y = int(marker(0.25).y);
    game.press(x, y);
    game.control('V'); // ends the drag
    game.drag(x + 50, y);
    game.release(x + 50, y);
    EXPECT_EQ(keyPercents(), (std::vector{0, 50, 75}));

    support::runLua("copyIdleToOtherAnimations()");
    game.pickRow("animations", "attack");
    game.hit("Remove Key");
    EXPECT_EQ(keyPercents(), (std::vector{0, 75}));
}

TEST_F(SkeletonEditorTest, APastedAnimationMovesAsItWillAfterTheNextStart)
{
    game.pickBone("body");
    game.hit("Add Bone");
    game.pickRow("animations", "idle");
    addKeyAt(0.2);
    addKeyAt(1); // the cycle's ends hold their values
    game.fill("Angle:", "40");
    game.key(host::Key::enter);
    game.control('C');
    game.control('V');
    ASSERT_EQ(keyPercents(), (std::vector{50, 70}));
    EXPECT_NEAR(editor().getBoneAnimation()->getAngleAtTime(0.9f), 10, 1e-3);
}

TEST_F(SkeletonEditorTest, AddsNoBoneThatAFileCouldNotHold)
{
    for (int i = 0; i <= SkeletonBone::deepest; ++i)
        game.hit("Add Bone"); // below the one before
    game.hit("confirmwindow", "Ok");
    game.control('S');
    EXPECT_TRUE(SkeletonManager::instance().load());
}

TEST_F(SkeletonEditorTest, ACellsKeyFrameTakesAScaleAndCornerColours)
{
    game.pickBone("body");
    game.pickRow("animations", "swim");
    game.pickRow("cells", "shark_body");
    EXPECT_FALSE(game.findShown("P2 Col"));
    addKeyAt(0.5);
    game.fill("ScaleY:", "1.5");
    game.look("skeleton_cell_key");
    game.hit("P2 Col");
    game.shown<ColourPickerWindow>().setColour({1, 0, 0, 1});
    EXPECT_TRUE(game.insistsOnDialog());
    game.look("skeleton_colour");
    game.hit("Ok");

    EXPECT_LT(game.shown("P1 Col").getLeft(), game.shown("P2 Col").getLeft());

    const CellAnimationFrame& frame = *editor().getCellAnimation()->begin();
    EXPECT_EQ(frame.scale.y, 1.5);
    EXPECT_EQ(frame.corners[1].g, 0);
    EXPECT_EQ(frame.corners[0].g, 1);

    game.hit("P2 Col");
    EXPECT_EQ(game.shown<ColourPickerWindow>().getColour().r, 1)
        << "it starts with what was chosen";
    game.hit("Ok");
    game.hit("Colour");
    game.shown<ColourPickerWindow>().setColour({0, 1, 0, 1});
    game.hit("Ok");
    EXPECT_EQ(frame.colour.r, 0);
    game.hit("Remove Key");
    EXPECT_EQ(editor().getCellAnimation()->begin(), editor().getCellAnimation()->end());
}

TEST_F(SkeletonEditorTest, TheTimelineSnapsAndStopsAtItsEndWithoutLooping)
{
    for (const auto& [text, input] : {std::pair("Length:", "seconds"), {"Increment:", "increment"}})
        EXPECT_TRUE(std::ranges::any_of(support::labelsIn(editor()), [&](const auto* label) {
            return label->getText() == text &&
                   std::abs(label->getTop() - game.shown(input).getTop()) < 5;
        })) << text;

    const Timeline& timeline = editor().getTimeline();
    for (const auto& [time, snapped] : {std::pair(0.35, 0.3), {0.351, 0.4}, {0.72, 0.73}})
        EXPECT_NEAR(timeline.getSnapPos(time, {0.73}), snapped, 1e-9) << time;

    game.pickRow("animations", "swim");
    game.pickBone("tailfin");
    game.hit("Trigger");
    const Vector2d atStart = endOf("tailfin");
    game.slide("timeline", 0.9);
    EXPECT_FALSE(endOf("tailfin").roughlyEqual(atStart, 3)) << "the pose follows the time";
    game.hit("Play");
    EXPECT_TRUE(game.waitUntil([&] { return game.isHeard("cat_footstep"); }, 0.5));
    game.wait(0.5);
    EXPECT_LT(timeline.getTime(), 0.9);
    game.hit("Play");

    game.hit("Looping");
    game.slide("timeline", 0.9);
    game.hit("Play");
    game.wait(0.5);
    EXPECT_EQ(timeline.getTime(), 1);
    game.fill("seconds", "10");
    game.hit("Play");
    game.wait(0.5);
    EXPECT_LT(timeline.getTime(), 0.1);
}
