/*
 * Tests the skeleton editor by using its widgets and then looking at bones, cells, key frames,
 * pixels or the saved file. SkeletonEditorTest starts on the shark, and SkeletonKeyFrameTest goes
 * on from there to a new bone without key frames, so that keyPercents() lists only what a test has
 * added. The helpers share the editor's current selection and the time of its timeline: a bone,
 * and for key frames an animation, must be selected before they are called. Times run from 0 to 1
 * over one cycle of an animation.
 */
#include "tools/skeleton/SkeletonEditor.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "support/RunLua.h"
#include "tools/ToolsDriver.h"

using BGUI::Vector2d;
using Rows = std::vector<std::string>;

namespace {

// The editor of creatures' bones, of the cells (pictures) on them, and of their animations. It is
// open on the shark.
class SkeletonEditorTest : public testing::Test {
protected:
    // This isn't done in a constructor, because ASSERT_TRUE works only in a function that returns
    // void. If it fails here, the body of the test doesn't run.
    void SetUp() override
    {
        game.openEditor(ScreenName::skeletonEditor);
        game.chooseSkeleton("shark");
        ASSERT_TRUE(editor().getSkeleton());
    }

    SkeletonEditor& editor() { return game.screen<SkeletonEditor>(ScreenName::skeletonEditor); }
    // Gives the bone of the skeleton itself, not its state in the current pose. Without a
    // selection it throws, which fails the one test instead of ending the whole run with a null
    // pointer.
    SkeletonBone& bone()
    {
        if (!editor().getSelectedBoneState())
            throw std::runtime_error("no bone is selected");
        return editor().getSelectedBoneState()->getBone();
    }

    // The view transform turns the bone's end into pixels on the screen, where the pointer can
    // take hold of it. The result is a copy, so ask again once the bone has moved.
    Vector2d endOf(const std::string& name)
    {
        return editor().getViewTransform() * editor().getPose().getBoneState(name)->getEndPos();
    }

    // Positions are cut to whole pixels. A move by (0, 0) is a plain click, and the step lets the
    // editor take in the gesture before a test reads the result.
    void dragBy(const Vector2d& from, int x, int y)
    {
        game.stroke(int(from.x), int(from.y), int(from.x) + x, int(from.y) + y);
        game.step();
    }

    // The cell goes to the selected bone and becomes the selected cell. A name without a picture
    // adds nothing.
    void addCell(const std::string& name)
    {
        game.fill("cellselector", name);
        game.hit("Add Cell");
    }

    // The timeline stays at this time, so fields and drags that follow change the new key frame.
    // While "Snap" is on, a time between the tenths would be moved, so such tests switch it off
    // first.
    void addKeyAt(double time)
    {
        game.slide("timeline", time);
        game.hit("Add Key");
    }

    // Selects a new bone at the end of the body, which no animation moves.
    void addBone()
    {
        game.pickBone("body");
        game.hit("Add Bone");
    }

    // Whole percents, in the order of the animation, spare the tests a comparison of inexact
    // numbers: a time stored as 0.2000001 still gives 20. An animation must be selected, as the
    // pointer to it isn't checked.
    std::vector<int> keyPercents()
    {
        std::vector<int> percents;
        for (const BoneAnimationFrame& frame : *editor().getBoneAnimation())
            percents.push_back(BGUI::roundToInt(frame.time * 100));
        return percents;
    }

    ToolsDriver game;
};

// A new bone is selected, and the animation "idle", in which it has no key frames yet.
class SkeletonKeyFrameTest : public SkeletonEditorTest {
protected:
    void SetUp() override
    {
        // The skeleton has to be open before a bone can be added, and the bone must be selected
        // before its animation is looked at.
        SkeletonEditorTest::SetUp();
        addBone();
        game.pickRow("animations", "idle");
    }
};

}

TEST_F(SkeletonEditorTest, ASavedChangeIsTheOnlyOneAndReachesThePlayer)
{
    const std::string before = game.asset("skeletons.bin");
    game.pickBone("tailfin");
    game.fill("Length:", "77");
    game.exitEditor();
    const std::string after = game.asset("skeletons.bin");
    // The loop below reads both files at the same places, so they must be equally long.
    ASSERT_EQ(after.size(), before.size());
    int changedBytes = 0;
    for (std::size_t i = 0; i < after.size(); ++i)
        changedBytes += after[i] != before[i];
    // A length is one double of eight bytes. Some of them may be the same in the old and the new
    // number, so anything from one to eight is right.
    EXPECT_TRUE(changedBytes > 0 && changedBytes <= int(sizeof(double)))
        << changedBytes << " bytes have changed instead of one number";

    // The first round uses the skeleton in memory, the second the one read from the file.
    for (const bool restarts : {false, true}) {
        if (restarts)
            game.restart();
        const ElementEntity& player = *game.loadSharkLevel().getZodiDed(0);
        EXPECT_EQ(player.getSkeleton()->getBone("tailfin")->getBaseLength(), 77);
    }
}

TEST_F(SkeletonEditorTest, AClickAtTheEndOfABoneOnlySelectsIt)
{
    // A drag over no distance is a press and a release in one place. It must not count as turning
    // the bone.
    dragBy(endOf("tailfin"), 0, 0);
    EXPECT_EQ(bone().getName(), "tailfin");
    EXPECT_FALSE(editor().hasChanges());
    game.click(512, 560); // far from all bones
    EXPECT_EQ(bone().getName(), "tailfin");
}

TEST_F(SkeletonEditorTest, CreaturesThatExistOutliveTheRemovalOfTheirBonesAndCells)
{
    // This fish is made before the first save and the next one after it, so the removal meets
    // creatures from both sides of a save.
    const auto fish = support::TestLevel::makeEntity("clownfish_base", 2000);
    const int bones = fish->getSkeleton()->getNumSubBones();
    game.chooseSkeleton(fish->getSkeleton()->getName());
    game.control('S');
    const auto afterSave = support::TestLevel::makeEntity("clownfish_base", 2000);
    // From the last row upwards, because a bone can be removed only when no others are below it.
    // The root isn't listed: with 5 bones the rows 3 to 0 are removed and 1 bone is left.
    for (int row = bones - 2; row >= 0; --row) {
        game.shown<BGUI::ListBox>("bones").setSelected(row);
        game.hit("Remove Bone");
    }
    game.control('S');

    for (const auto& existing : {fish, afterSave})
        EXPECT_EQ(existing->getSkeleton()->getNumSubBones(), bones) << "it loses bones";
    const auto next = support::TestLevel::makeEntity("clownfish_base", 2000);
    EXPECT_EQ(next->getSkeletonState()->getNumSubBones(), 1) << "a new creature has them still";
    const auto inGallery =
        EatenEntityDefs::instance().getDef(next->getEatenEntityIndex())->getDef();
    EXPECT_EQ(inGallery->getSkeleton()->getNumSubBones(), 1) << "the gallery has them still";
    // All three must still be able to animate, including the two that keep the bones the editor
    // has removed.
    for (const auto& entity : {fish, afterSave, next})
        entity->updateAnimOrWavyImage(true);
}

TEST_F(SkeletonEditorTest, ASkeletonIsChosenFromThoseThatMatch)
{
    game.fill("skeletonselector", "dolph");
    // The list waits for a pause in the typing, so it isn't there at once but has come after 0.6
    // seconds.
    EXPECT_FALSE(game.findShown("skeletonselectorlist"));
    game.wait(0.6);
    game.look("skeleton_matches");
    const auto& matches = game.shown("skeletonselectorlist");
    // A point just inside the top left corner of the list hits its first row.
    game.click(matches.getLeft() + 10, matches.getTop() + 5);
    EXPECT_EQ(editor().getSkeleton()->getName(), "dolphin");
    EXPECT_TRUE(game.shown("skeletonselector").isActive()) << "typing can't go on";
}

TEST_F(SkeletonEditorTest, ATypedNameCountsWithoutTheEnterKey)
{
    game.fill("skeletonselector", "dolphin");
    // Unlike enter(), fill() leaves the text unconfirmed, and the click takes the focus away from
    // the field.
    game.click(512, 560); // far from all widgets
    EXPECT_EQ(editor().getSkeleton()->getName(), "dolphin");
}

TEST_F(SkeletonEditorTest, TheListOfMatchesIsCoveredByNothing)
{
    game.fill("skeletonselector", "a");
    game.wait(0.6);
    EXPECT_TRUE(game.isInFront(game.shown("skeletonselectorlist")));
}

TEST_F(SkeletonEditorTest, ANewSkeletonCannotTakeTheNameOfAnother)
{
    game.hit("Add Skeleton");
    EXPECT_FALSE(game.says(BGUI::localText("namealreadyexists"))) << "before anything is typed";
    // The spaces around the name don't count, so this is "shark" again.
    game.enter("name", " shark ");
    EXPECT_TRUE(game.says(BGUI::localText("namealreadyexists")));
    game.inspect("enterskeletonnamewindow");
}

TEST_F(SkeletonEditorTest, ASkeletonIsCopiedUnderANewName)
{
    game.hit("Add Skeleton");
    // The copy is called "twin", without the spaces.
    game.fill("name", " twin ");
    game.fill("skeletonselector", "shark"); // which to copy
    game.hit(BGUI::localText("ok"));
    EXPECT_EQ(editor().getSkeleton()->getName(), "twin");
    EXPECT_TRUE(editor().getSkeleton()->getBone("jaw_top")) << "the copy is empty";
    EXPECT_TRUE(editor().hasChanges());
}

TEST_F(SkeletonEditorTest, ASkeletonIsRenamedAndDeleted)
{
    const SkeletonManager& skeletons = SkeletonManager::instance();
    game.hit("Edit Name");
    // The field already holds the old name, and typing goes on at its end: "shark" becomes
    // "shark2".
    game.type("2");
    game.key(host::Key::enter);
    game.step(2);
    // It has to be the very skeleton that is open, not a copy under the new name.
    EXPECT_EQ(skeletons.getSkeleton("shark2"), editor().getSkeleton());

    game.hit("Delete");
    game.hit("confirmwindow", BGUI::localText("yes"));
    // Neither the editor nor the manager may still have it, or the editor would go on with a
    // deleted skeleton.
    EXPECT_FALSE(editor().getSkeleton() || skeletons.getSkeleton("shark2"));
    EXPECT_EQ(game.rows("bones"), Rows{}) << "its bones are still listed";
}

TEST_F(SkeletonEditorTest, ABoneCannotBeTypedFarAway)
{
    addBone();
    game.hit("Translation Only"); // or it has no such field
    // The number is cut to a limit instead of being refused, so the bone moves, but not by 9999.
    game.fill("TranslateY:", "9999");
    EXPECT_GT(bone().getBaseTranslationY(), 0) << "the field does nothing";
    EXPECT_LT(bone().getBaseTranslationY(), 300);
}

// Some bones of the game's own creatures are.
TEST_F(SkeletonEditorTest, ABoneThatIsFarAwayMayStayThere)
{
    addBone();
    game.hit("Translation Only"); // or it has no such field
    // Set past the field, which wouldn't accept a number so far out for a bone that starts near.
    bone().setBaseTranslationX(-150);
    const std::string name = bone().getName();
    game.pickBone("body");
    game.pickBone(name); // the field now has the new number
    game.fill("TranslateX:", "-120");
    EXPECT_EQ(bone().getBaseTranslationX(), -120) << "it has jumped";
    // The limit is the -150 the bone had when it was picked, not the -120 typed since.
    game.fill("TranslateX:", "-9999");
    EXPECT_EQ(bone().getBaseTranslationX(), -150) << "it isn't held where it was at first";
}

TEST_F(SkeletonEditorTest, TheFieldsOfAKeyFrameKeepWhatIsEntered)
{
    addBone();
    game.hit("Translation Only"); // or it has no such fields
    game.pickRow("animations", "idle");
    addKeyAt(0.5);
    game.enter("TranslateX:", "7");
    // Entering the second number must not reset the first, so both are read only after this.
    game.enter("TranslateY:", "8");
    EXPECT_EQ(game.shown<BGUI::TextInput>("TranslateX:").getTextDouble(), 7);
    EXPECT_EQ(game.shown<BGUI::TextInput>("TranslateY:").getTextDouble(), 8);
}

TEST_F(SkeletonEditorTest, TheCheckBoxesBelongToTheSelectedBone)
{
    const auto isTicked = [&] {
        return game.shown<BGUI::CheckBox>("Translation Only").getSelected();
    };
    game.pickBone("tailfin");
    // Ticks the box for the tail fin only. Both bones must start without a tick for the checks to
    // mean something.
    game.hit("Translation Only");
    game.pickBone("body");
    EXPECT_FALSE(isTicked()) << "the box of one bone ticks that of another";
    game.pickBone("tailfin");
    EXPECT_TRUE(isTicked()) << "the tick is lost";
}

TEST_F(SkeletonEditorTest, ANameOfABoneIsUnique)
{
    addBone();
    // Spaces around a name are dropped. "tail1" belongs to another bone and an empty name is none,
    // so after both the bone is still "horn".
    for (const char* typed : {" horn ", "tail1", ""}) { // the last two are refused
        game.enter("Bone Name:", typed);
        EXPECT_EQ(bone().getName(), "horn") << typed;
    }
    // In the list something stands before the name. The space in front makes sure that the whole
    // name is compared.
    EXPECT_TRUE(game.shown<BGUI::ListBox>("bones").getSelectedString().ends_with(" horn"));
}

TEST_F(SkeletonEditorTest, OnlyABoneWithoutOthersBelowItIsRemoved)
{
    // The new bone hangs on the body, so the first attempt below has to be refused and the second,
    // on the new bone itself, has to work.
    addBone();
    const std::string name = bone().getName();
    game.pickBone("body");
    game.hit("Remove Bone");
    EXPECT_TRUE(editor().getSkeleton()->getBone("body"));
    game.pickBone(name);
    game.hit("Remove Bone");
    EXPECT_FALSE(editor().getSkeleton()->getBone(name));
}

TEST_F(SkeletonEditorTest, CellsAreAddedRemovedAndExchanged)
{
    addBone();
    for (const char* cell : {"shell", "no such cell", "starfish"})
        addCell(cell);
    EXPECT_EQ(game.rows("cells"), (Rows{"shell", "starfish"}));
    // The cell added last is still selected, so the starfish goes and the shell stays.
    game.hit("Remove Cell");
    EXPECT_EQ(game.rows("cells"), Rows{"shell"});

    game.pickRow("cells", "shell");
    game.fill("cellselector", "pearl");
    game.hit("ChangeToCell");
    EXPECT_EQ(game.rows("cells"), Rows{"pearl"});
}

TEST_F(SkeletonEditorTest, ACellMovesOneStepInTheDrawOrder)
{
    addBone();
    addCell("shell");
    addCell("starfish");
    // With a gap of 50, a step that only lowered the number by one would change nothing in the
    // order. One press has to bring the cell past its neighbour.
    editor().getSelectedBoneLink()->drawPriority += 50; // far before the other one
    game.hit("Move Back");
    EXPECT_LT(bone().getCell(1).drawPriority, bone().getCell(0).drawPriority);
    game.hit("Move Up");
    EXPECT_GT(bone().getCell(1).drawPriority, bone().getCell(0).drawPriority);
}

TEST_F(SkeletonEditorTest, CellsFollowADraggedBoneUnlessPIsHeld)
{
    // The centre of the fin's picture in the current pose, to see whether it moves along with the
    // bone.
    const auto centre = [&] {
        return editor().getPose().getBoneState("tailfin")->getCell(0).getCenter();
    };
    const Vector2d end = endOf("tailfin"), start = centre();
    // While P is held, the bone alone moves, by the full way of the pointer, and the picture stays
    // where it was.
    game.holding(game.letter('P'), [&] { dragBy(end, -10, 40); });
    EXPECT_TRUE(endOf("tailfin").roughlyEqual(end + Vector2d(-10, 40), 0.1))
        << "the bone doesn't follow the pointer";
    EXPECT_TRUE(centre().roughlyEqual(start, 0.1)) << "the cell moves although P is held";

    // The opposite drag brings the bone back to where it began. The picture now goes along, so it
    // ends up away from its starting place.
    dragBy(endOf("tailfin"), 10, -40);
    EXPECT_FALSE(centre().roughlyEqual(start, 5)) << "the cell stays behind";
    EXPECT_TRUE(editor().hasChanges());
}

TEST_F(SkeletonEditorTest, OneCellOrAllGoBackToTheirDefaultPlaces)
{
    // The list holds pointers to the skeleton's own links, so changes that the editor makes later
    // can be counted through them.
    std::vector<ImageBoneLink*> links;
    editor().getSkeleton()->getOrderedBoneLinks(links);
    for (ImageBoneLink* link : links)
        link->translation.x = 50;
    const auto countMoved = [&] {
        return std::ranges::count_if(links, [](const auto* l) { return l->translation.x != 0; });
    };

    game.pickBone("body");
    game.shown<BGUI::ListBox>("cells").setSelected(0);
    game.hit("SetDefault");
    // With 12 links, for example, 11 must still be moved after "SetDefault".
    EXPECT_EQ(countMoved(), std::ssize(links) - 1) << "SetDefault isn't for the selected cell only";
    game.menu("Properties", "Default Pos All Cells");
    EXPECT_EQ(countMoved(), 0);
}

TEST_F(SkeletonEditorTest, TheKeysMoveTheGuideLineUpAndDown)
{
    // Returns the area between the line's places before and after.
    const auto move = [&](char key, int times) {
        return game.changedArea([&] {
            for (int i = 0; i < times; ++i)
                game.control(key);
        });
    };
    // Five steps up change the area from the new line down to the old one. Ten steps down begin at
    // that same top and end five steps below the first place, so the tops are equal and the second
    // bottom is lower.
    const BGUI::ClipRect raised = move('O', 5);
    const BGUI::ClipRect lowered = move('L', 10);
    ASSERT_LT(raised.top, raised.bottom) << "no line moves";
    EXPECT_EQ(lowered.top, raised.top) << "O doesn't raise it";
    EXPECT_GT(lowered.bottom, raised.bottom) << "L doesn't lower it";
}

TEST_F(SkeletonEditorTest, TheViewMenuChangesWhatIsShown)
{
    // A bone hidden by the body makes a visible difference when it is brought to the front or
    // shown alone.
    game.pickBone("farfin"); // lies behind the body
    for (const char* entry : {"Showing Bones", "Show Active In Front", "Show Only Active"}) {
        const auto before = game.middle();
        game.menu("View", entry);
        EXPECT_TRUE(game.middle() != before) << entry << " changes nothing";
        // Each entry is a switch, so choosing it twice must give exactly the picture from before.
        game.menu("View", entry);
        EXPECT_TRUE(game.middle() == before) << entry << " can't be taken back";
    }
}

TEST_F(SkeletonKeyFrameTest, ABoneTurnsFromOneKeyFrameToTheNext)
{
    addKeyAt(0.3);
    addKeyAt(0.5);
    // The timeline is still at 0.5, so only that key frame turns and the one at 0.3 stays at 0.
    game.enter("Angle:", "40");
    // Measures on the screen in which direction the new bone points, from the end of the body to
    // its own end.
    const auto angleAt = [&](double time) {
        game.slide("timeline", time);
        return (endOf(bone().getName()) - endOf("body")).getTheta();
    };
    const double start = angleAt(0.3);
    // std::remainder() brings the difference into -180 to 180, so a bone that passes the full
    // circle gives no false result: 10 - 350 = -340 becomes 20. At 0.4, halfway between 0.3 and
    // 0.5, half of the 40 degrees is expected.
    EXPECT_NEAR(std::remainder(start - angleAt(0.4), 360), 20, 5) << "halfway";
    EXPECT_NEAR(std::remainder(start - angleAt(0.5), 360), 40, 5) << "at the key frame";
}

TEST_F(SkeletonKeyFrameTest, ADragTurnsABoneInTheKeyFrame)
{
    addKeyAt(0.5);
    dragBy(endOf(bone().getName()), 0, 30);
    // The new key frame starts with an angle of 0, so any other number comes from the drag.
    EXPECT_NE(editor().getBoneAnimation()->getAngleAtTime(0.5), 0);
}

TEST_F(SkeletonKeyFrameTest, MarksShowTheKeyFramesAndCanBeDragged)
{
    // With "Snap" on, the drag to 0.25 below would end at a tenth.
    game.hit("Snap"); // was on
    const auto markAt = [&](double t) { return editor().getTimeline().getFrameMarkerPos(t, true); };
    // The place of a mark depends only on its time, so it can be asked for before there is a key
    // frame.
    const Vector2d mark = markAt(0.3);
    const auto colour = [&] { return game.draw().pixel(int(mark.x), int(mark.y)); };
    const support::Pixel before = colour();
    addKeyAt(0.3);
    EXPECT_NE(colour(), before) << "the key frame has no mark";
    // The way is the distance in pixels between the places for 0.3 and 0.25, whatever the width of
    // the timeline.
    dragBy(mark, int(markAt(0.25).x - mark.x), 0);
    EXPECT_EQ(keyPercents(), std::vector{25});
}

TEST_F(SkeletonKeyFrameTest, AddKeyMakesNoSecondKeyFrameAtTheSameTime)
{
    addKeyAt(0.2);
    // The timeline hasn't moved since the first key frame, so this press is for the same 0.2.
    game.hit("Add Key");
    EXPECT_EQ(keyPercents(), std::vector{20});
}

// The other leg or wing of a pair needs that.
TEST_F(SkeletonKeyFrameTest, KeyFramesArePastedHalfACycleLater)
{
    for (const double time : {0.0, 0.2, 0.5})
        addKeyAt(time);
    game.control('C');
    game.control('V');
    EXPECT_EQ(keyPercents(), (std::vector{0, 50, 70})); // the last one has come round to 0
}

// The paste replaces the key frame that the drag holds.
TEST_F(SkeletonKeyFrameTest, APasteEndsADragOfAMark)
{
    addKeyAt(0.2);
    game.control('C');
    const Vector2d mark = editor().getTimeline().getFrameMarkerPos(0.2, true);
    const int x = int(mark.x), y = int(mark.y);
    game.press(x, y);
    game.control('V');
    // The button is still down. If the drag went on, it would pull a key frame away from 70.
    game.drag(x + 50, y);
    game.release(x + 50, y);
    EXPECT_EQ(keyPercents(), std::vector{70});
}

TEST_F(SkeletonKeyFrameTest, AScriptCopiesTheIdleAnimationToTheOthers)
{
    addKeyAt(0.2);
    support::runLua("copyIdleToOtherAnimations()");
    game.pickRow("animations", "attack");
    EXPECT_EQ(keyPercents(), std::vector{20});
    // "Remove Key" works on the key frame at the current time, so the timeline has to be brought
    // there first.
    game.slide("timeline", 0.2);
    game.hit("Remove Key");
    EXPECT_EQ(keyPercents(), std::vector<int>{}) << "\"Remove Key\" doesn't remove it";
}

// A key frame at the very end stops a bone from turning on into the next cycle. Pasted half a cycle
// later it no longer is at the end, so the bone has to turn on at once, not only after a restart.
TEST_F(SkeletonKeyFrameTest, ABoneTurnsOnIntoTheNextCycleOnceAPasteHasMovedTheKeyFrameAtTheEnd)
{
    addKeyAt(0.2);
    addKeyAt(1);
    // The angle goes to the key frame at the end, which was added last. The one at 0.2 keeps 0.
    game.enter("Angle:", "40");
    game.control('C');
    game.control('V');
    // 0.2 moves to 0.7, and 1 moves to 1.5, which comes round to 0.5.
    ASSERT_EQ(keyPercents(), (std::vector{50, 70}));
    // At 90% it is a quarter of the way from 0 at 70% to 40 at 50% of the next cycle.
    EXPECT_NEAR(editor().getBoneAnimation()->getAngleAtTime(0.9f), 40.0 / 4, 1e-3);
}

TEST_F(SkeletonEditorTest, NoBoneIsAddedThatAFileCouldNotHold)
{
    // The loop presses once more than the deepest level, and the last press brings the message
    // that is closed below. A new bone is selected at once, so each hangs on the one before it.
    for (int i = 0; i <= SkeletonBone::deepest; ++i)
        game.hit("Add Bone"); // below the one before
    game.hit("confirmwindow", "Ok");
    game.control('S');
    // Loading the file just saved shows that the deepest skeleton the editor allows can be read
    // again.
    EXPECT_TRUE(SkeletonManager::instance().load());
}

TEST_F(SkeletonEditorTest, ACellsKeyFrameTakesAScaleAndColours)
{
    game.pickBone("body");
    game.pickRow("animations", "swim");
    game.shown<BGUI::ListBox>("cells").setSelected(0);
    // With a cell selected, the key frame goes into the animation of the cell, not into that of
    // the bone.
    addKeyAt(0.5);
    game.fill("ScaleY:", "1.5");
    game.look("skeleton_cell_key");
    // Opens the picker, gives it a colour directly and checks that it can't be passed over before
    // confirming with Ok.
    const auto pick = [&](const char* button, const BGUI::Colour& colour) {
        game.hit(button);
        game.shown<ColourPickerWindow>().setColour(colour);
        EXPECT_TRUE(game.insistsOnDialog()) << "one can leave without an answer: " << button;
        game.hit("Ok");
    };
    // The corners are counted from 0, so the second is corners[1].
    pick("P2 Col", {1, 0, 0, 1}); // of the second corner
    pick("Colour", {0, 1, 0, 1}); // of all

    // The cell had no key frames in this animation, so the first is the one just added.
    const CellAnimationFrame& frame = *editor().getCellAnimation()->begin();
    EXPECT_EQ(frame.scale.y, 1.5);
    EXPECT_EQ(frame.corners[0], BGUI::Colour()) << "another corner has changed";
    EXPECT_EQ(frame.corners[1], BGUI::Colour(1, 0, 0, 1));
    // The colour of the whole cell is kept apart from those of its corners: the second corner
    // stays red after this one has become green.
    EXPECT_EQ(frame.colour, BGUI::Colour(0, 1, 0, 1));
}

TEST_F(SkeletonEditorTest, AKeyFrameOfACellIsRemoved)
{
    game.pickBone("body");
    game.pickRow("animations", "swim");
    game.shown<BGUI::ListBox>("cells").setSelected(0);
    addKeyAt(0.5);
    // Makes sure that there is something to remove, or the last check would pass without the
    // button.
    ASSERT_FALSE(editor().getCellAnimation()->isEmpty());
    game.hit("Remove Key");
    EXPECT_TRUE(editor().getCellAnimation()->isEmpty());
}

TEST_F(SkeletonEditorTest, TheTimelineSnapsToTheNearestTenth)
{
    const auto snapped = [&](double time) { return editor().getTimeline().getSnapPos(time, {}); };
    EXPECT_NEAR(snapped(0.35), 0.3, 1e-9) << "halfway it doesn't take the earlier one";
    // 0.351 is 0.049 away from 0.4 but 0.051 from 0.3.
    EXPECT_NEAR(snapped(0.351), 0.4, 1e-9);
}

TEST_F(SkeletonKeyFrameTest, TheTimelineSnapsToAKeyFrameThatIsNearer)
{
    game.hit("Snap"); // was on
    // With "Snap" on, this key frame would be put at 0.7.
    addKeyAt(0.73);
    game.hit("Snap");
    // The key frame is 0.01 away and the tenth at 0.7 is 0.02 away, so the key frame wins.
    game.slide("timeline", 0.72);
    EXPECT_NEAR(editor().getTimeline().getTime(), 0.73, 1e-6);
}

TEST_F(SkeletonEditorTest, PlayingStopsAtTheEndUnlessItLoops)
{
    const auto playFrom = [&](double time) {
        game.slide("timeline", time);
        game.hit("Play");
        game.wait(0.5);
        return editor().getTimeline().getTime();
    };
    game.fill("seconds", "2");
    // At two seconds a cycle, half a second is a quarter of it: 0.9 + 0.25 goes past the end and
    // comes round to 0.15.
    EXPECT_NEAR(playFrom(0.9), 0.9 + 0.5 / 2 - 1, 0.05) << "it doesn't loop in two seconds";
    game.hit("Play"); // stops it
    game.hit("Looping");
    // From 0.9 the end is reached after 0.2 seconds, so the timeline has been standing there for
    // the rest of the wait.
    EXPECT_EQ(playFrom(0.9), 1) << "it doesn't stop";
    // Standing at the end, "Play" has to start again from 0, or nothing would be left to play.
    game.hit("Play");
    EXPECT_LT(editor().getTimeline().getTime(), 0.1) << "it doesn't begin anew";
}

// Only this editor makes footsteps heard.
TEST_F(SkeletonEditorTest, PlayingMovesThePoseAndMakesFootstepsHeard)
{
    game.pickRow("animations", "swim");
    game.pickBone("tailfin");
    game.hit("Trigger"); // the bone sounds like a foot
    // Taken before playing starts, as the place from which the fin has to move by more than 3
    // pixels.
    const Vector2d atStart = endOf("tailfin");
    game.hit("Play");
    EXPECT_TRUE(game.waitUntil([&] { return !endOf("tailfin").roughlyEqual(atStart, 3); }, 1));
    // The sound comes at some point of the movement, so the test waits for it up to a limit
    // instead of checking at a fixed time.
    EXPECT_TRUE(game.waitUntil([&] { return game.isHeard("cat_footstep"); }, 1));
}
