/*
 * Drives the animation editor through its buttons, fields, lists, menus and shortcuts, and checks
 * the outcome in the lists, the animation definitions or the drawn pixels. The fixture opens the
 * editor and narrows its list, and its helpers wrap the steps that many tests share. Most changes
 * act on the selected animation, while the script commands act on those in the "showing" list.
 * Option boxes in the search dialogs keep their state between openings, so a test that opens a
 * dialog twice has to count its hits on them.
 */
#include "tools/animation/AnimationEditor.h"
#include "support/RunLua.h"
#include "tools/ToolsDriver.h"

using BGUI::AnimationDefs;
using Rows = std::vector<std::string>;

namespace {

// The editor of flip-book animations, with two of them in its list. The first one is selected.
class AnimationEditorTest : public testing::Test {
protected:
    AnimationEditorTest()
    {
        game.openEditor(ScreenName::animationEditor);
        // The digits allow for the names that tests give: "sweed9" and "swayingweed9" must pass
        // the filter to stay in the list. The cells are filtered by it, too: "seaweed1" passes and
        // "shell" doesn't.
        game.fill("filter", "s*weed[129]*"); // leaves out what may be added to the game
        // Filling the field isn't enough: the list is filtered when the button is hit.
        game.hit("Filter");
    }

    AnimationEditor& editor() { return game.screen<AnimationEditor>(ScreenName::animationEditor); }
    void copyAnimation() { game.control('U'); }
    void showAnimation() { game.control('H'); } // adds it to the list of those that are showing
    // Rows count from 0, in the order of the animation's frames.
    void selectFrame(int row) { game.shown<BGUI::ListBox>("frames").setSelected(row); }

    // Opens a search dialog with the given button and fills it in, but leaves it open. The test
    // can then change the options before it hits "Replace" or "Cancel".
    void replace(const std::string& button, const std::string& search, const std::string& with)
    {
        game.hit(button);
        game.fill("Search For:", search);
        game.fill("Replace With:", with);
    }

    ToolsDriver game;
};

}

TEST_F(AnimationEditorTest, ASavedChangeIsTheOnlyOneAndShowsInALevel)
{
    // Without this, the editor's own save could add attributes to many lines, and the comparison
    // below would count those as changes.
    ASSERT_TRUE(AnimationDefs::instance().writeXML()); // with every attribute spelled out
    const std::string before = game.asset("animationdefs.xml");
    const auto& frames = game.shown("frames");
    // A real click near the top left corner of the list, which selects the first frame.
    game.click(frames.getLeft() + 20, frames.getTop() + 5);
    game.fill("Frame Angle:", "-30");
    game.hit("Set Frame");
    game.exitEditor();
    EXPECT_EQ(lostLines(before, game.asset("animationdefs.xml")).size(), 1u)
        << "more than the edited frame has changed, or nothing";

    // Starting again makes the game read the saved file, so the angle below can't come from the
    // editor's memory.
    game.restart();
    ASSERT_TRUE(game.screen<GameWindow>(ScreenName::gameWindow).loadLevel("sink1part1", 1, false));
    const auto weed = AnimationDefs::get("swayingweed1");
    EXPECT_EQ(weed->getFrame(0)->angle, -30);
    // One reference is held by this variable and one by the definitions, so a third one must
    // belong to something in the level.
    EXPECT_GT(weed.use_count(), 2) << "no scenery of the level plays it";
}

// The second copy takes the next number. It neither reuses "copy 1" nor appends a second suffix to
// it.
TEST_F(AnimationEditorTest, AnAnimationIsCopied)
{
    copyAnimation();
    copyAnimation();
    ASSERT_EQ(game.rows("animations"),
              (Rows{"swayingweed1", "swayingweed1 copy 1", "swayingweed1 copy 2", "swayingweed2"}));
    EXPECT_EQ(AnimationDefs::get("swayingweed1 copy 2")->getNumFrames(),
              AnimationDefs::get("swayingweed1")->getNumFrames());
}

TEST_F(AnimationEditorTest, AnAnimationIsRenamedWhereverItIsListed)
{
    showAnimation();
    // The list is sorted by name, so the renamed animation moves behind "swayingweed2".
    game.fill("Animation Name:", "sweed9");
    game.hit("Set Anim");
    EXPECT_EQ(game.rows("animations"), (Rows{"swayingweed2", "sweed9"}));
    EXPECT_EQ(game.rows("showing"), Rows{"sweed9"});
}

// Both bad values are entered before a single "Set Anim", and neither may get through. A second
// animation of the same name would be ambiguous, and a length of 0 would leave no time to share
// among the frames.
TEST_F(AnimationEditorTest, ATakenNameAndALengthOfNothingAreRefused)
{
    game.fill("Animation Name:", "swayingweed2");
    game.fill("Anim Length:", "0");
    game.hit("Set Anim");
    ASSERT_EQ(game.rows("animations"), (Rows{"swayingweed1", "swayingweed2"}));
    EXPECT_GT(AnimationDefs::get("swayingweed1")->getTime(), 0);
}

TEST_F(AnimationEditorTest, AnAnimationIsDeletedWhereverItIsListed)
{
    showAnimation();
    // Playing while it is deleted is the harder case, as the preview is using the animation at
    // that moment.
    game.hit("Play");
    game.hit("Delete");
    copyAnimation(); // does nothing while the question is open
    game.hit("confirmwindow", BGUI::localText("yes"));
    // Draws once without the deleted animation, which was selected, showing and playing until now.
    game.draw();
    EXPECT_EQ(game.rows("animations"), Rows{"swayingweed2"});
    EXPECT_EQ(game.rows("showing"), Rows{});
}

TEST_F(AnimationEditorTest, ANewAnimationIsListedAndSavedWithBounds)
{
    game.hit("Add");
    ASSERT_EQ(game.rows("animations").size(), 3);
    game.menu("File", "Save");
    // The left bound is negative when the box reaches to the left of the animation's origin.
    EXPECT_LT(editor().getCurrentAnimation()->getExtentX1(), 0)
        << "it has no bounds that the editor could show";
}

TEST_F(AnimationEditorTest, TheFilterHidesOtherAnimationsAndCells)
{
    EXPECT_EQ(game.rows("animations"), (Rows{"swayingweed1", "swayingweed2"}));
    // A negative index means that the list has no such row.
    EXPECT_LT(game.shown<BGUI::ListBox>("cells").getItem("shell"), 0);
}

TEST_F(AnimationEditorTest, AnimationsAreShownBesideEachOtherAndHidden)
{
    showAnimation();
    game.pickRow("animations", "swayingweed2");
    showAnimation();
    // The animation shown last comes first.
    ASSERT_EQ(game.rows("showing"), (Rows{"swayingweed2", "swayingweed1"}));
    game.pickRow("showing", "swayingweed1");
    game.hit("Select");
    EXPECT_EQ(editor().getCurrentAnimation(), AnimationDefs::get("swayingweed1"));
    game.hit("Hide");
    EXPECT_EQ(game.rows("showing"), Rows{"swayingweed2"});
}

// A new frame goes to the end. The selection moves along with its frame: row 2 goes up to 1 and
// back down to 2, so "Remove" takes away the same "seaweed2" that was added.
TEST_F(AnimationEditorTest, FramesAreAddedMovedAndRemoved)
{
    game.pickRow("cells", "seaweed2");
    game.control('F');
    ASSERT_EQ(game.rows("frames"), (Rows{"seaweed1", "seaweed1", "seaweed2"}));
    selectFrame(2);
    game.hit("Up");
    EXPECT_EQ(game.rows("frames"), (Rows{"seaweed1", "seaweed2", "seaweed1"}));
    game.hit("Down");
    EXPECT_EQ(game.rows("frames"), (Rows{"seaweed1", "seaweed1", "seaweed2"}));
    game.hit("Remove");
    EXPECT_EQ(game.rows("frames"), (Rows{"seaweed1", "seaweed1"}));
}

TEST_F(AnimationEditorTest, TheChosenFrameAndThePreviewTimeFollowEachOther)
{
    const auto animation = editor().getCurrentAnimation();
    animation->setTime(3);
    selectFrame(1);
    // Two frames of equal length share 3 seconds, so the second one starts at 1.5.
    EXPECT_NEAR(editor().getPreviewTime(), 1.5, 0.01);
    // The slider takes a fraction of the length: 0.2 of 3 seconds is 0.6, which lies in the first
    // frame.
    game.slide("time", 0.2);
    EXPECT_EQ(editor().getCurrentFrame(), animation->getFrame(0));
}

TEST_F(AnimationEditorTest, AFrameTakesItsShareOfTheTime)
{
    editor().getCurrentAnimation()->setTime(3);
    selectFrame(0);
    game.fill("Frame Length:", "2"); // twice that of the other one
    game.hit("Set Frame");
    selectFrame(1);
    // Frame lengths are relative weights. With 2 and 1, the first frame takes two thirds of the 3
    // seconds, and the second one starts at 2.
    EXPECT_NEAR(editor().getPreviewTime(), 2, 0.01);
}

TEST_F(AnimationEditorTest, ThePreviewShowsTheAnimationAtItsTime)
{
    // The mark would change the pixels in the middle even if the animation itself stood still.
    game.menu("View", "Center Point"); // hides its mark, which moves as well
    game.slide("time", 0);
    const auto atStart = game.middle();
    game.slide("time", 0.5);
    EXPECT_TRUE(game.middle() != atStart) << "the picture stands still";
}

TEST_F(AnimationEditorTest, PlayingLoopsUntilItIsStopped)
{
    editor().getCurrentAnimation()->setTime(3);
    game.hit("Play");
    game.wait(3.5);
    // 3.5 seconds in a loop of 3 leave 0.5. The tolerance allows for the length of the update
    // steps.
    EXPECT_NEAR(editor().getPreviewTime(), 0.5, 0.1);
    game.hit("Stop");
    EXPECT_FALSE(editor().isPlaying());
    // A stop that rewound the preview would give 0 here.
    EXPECT_GT(editor().getPreviewTime(), 0.3) << "it doesn't stop where it is";
}

TEST_F(AnimationEditorTest, PlayingEndsWithAnAnimationThatDoesNotLoop)
{
    const auto animation = editor().getCurrentAnimation();
    animation->setTime(0.1);
    animation->setLooping(false);
    game.hit("Play");
    game.wait(0.2);
    EXPECT_FALSE(editor().isPlaying());
    // The time is held at the very end of the animation, neither past it nor back at 0, though
    // twice its length has gone by.
    EXPECT_EQ(editor().getPreviewTime(), 0.1);
}

// One update lasts vastly longer than this loop. Taking the length off the time again and again
// would never end, since a double doesn't change when 1e-30 is subtracted from a time of ordinary
// size.
TEST_F(AnimationEditorTest, EvenTheShortestLoopPlays)
{
    editor().getCurrentAnimation()->setTime(1e-30);
    game.hit("Play");
    EXPECT_TRUE(editor().isPlaying());
}

TEST_F(AnimationEditorTest, TheFormsKeepWhatIsEntered)
{
    using Fields = std::initializer_list<std::pair<const char*, const char*>>;
    // These lists need names because an initializer_list doesn't own its elements: the copies that
    // the lambdas receive refer to the arrays that live as long as these variables.
    const Fields ofFrame = {{"Frame Angle:", "-30"},
                            {"Frame Scale:", "3"},
                            {"Frame Opacity:", "0.5"},
                            {"Frame Priority:", "7"}};
    const Fields ofAnimation = {
        {"Anim Length:", "3"}, {"Animation Priority:", "4"}, {"Center:", "0.25"}};
    const auto enter = [&](Fields fields, const char* button) {
        for (const auto& [field, text] : fields)
            game.fill(field, text);
        game.hit(button);
    };
    // Compares the text itself, so a number must come back as it was typed, without added zeros.
    const auto check = [&](Fields fields) {
        for (const auto& [field, text] : fields)
            EXPECT_EQ(game.shown<BGUI::TextInput>(field).getText(), text) << field;
    };

    selectFrame(0);
    // The starting state comes from the game's data, so the test compares with it instead of
    // expecting a fixed value.
    const bool wasSmooth = editor().getCurrentFrame()->smoothIn;
    game.hit("Flip X");
    game.hit("Smooth In");
    enter(ofFrame, "Set Frame");
    game.hit("Loop Animation"); // was on
    enter(ofAnimation, "Set Anim");
    // Going to another animation and back fills the form anew, so the checks read what was stored
    // and not what was left in the fields.
    game.pickRow("animations", "swayingweed2");
    game.pickRow("animations", "swayingweed1");
    check(ofAnimation);
    EXPECT_NE(editor().getCurrentAnimation()->getCustomCenterY(), 0.25)
        << "the field for the horizontal centre sets the vertical one, too";
    EXPECT_FALSE(game.shown<BGUI::CheckBox>("Loop Animation").getSelected());
    // The frame's form shows the selected frame, so that frame has to be chosen again as well.
    selectFrame(0);
    check(ofFrame);
    EXPECT_TRUE(game.shown<BGUI::CheckBox>("Flip X").getSelected());
    const BGUI::AnimationFrame& frame = *editor().getCurrentFrame();
    EXPECT_TRUE(frame.flipX);
    EXPECT_NE(frame.smoothIn, wasSmooth);
    EXPECT_EQ(frame.scale, 3);
    EXPECT_EQ(frame.opacity, 0.5);
}

TEST_F(AnimationEditorTest, TheBoundsLieAroundTheAnimation)
{
    // If part of the picture were cut off by the view, its measured area would be too small.
    game.slide("zoom", 0.25); // half the size, so that all is in view
    // Everything that isn't pure black counts as part of the picture.
    const BGUI::ClipRect picture =
        game.areaInView([](const support::Pixel& p) { return p[0] + p[1] + p[2] > 0; });
    showAnimation(); // for the bounds of all that are showing
    for (const char* entry : {"Bounds", "Showing Bounds"}) {
        // Switching the entry on changes only the pixels of the box, so the changed area is the
        // box itself.
        const BGUI::ClipRect box = game.changedArea([&] { game.menu("View", entry); });
        EXPECT_TRUE(box.left <= picture.left && box.right >= picture.right &&
                    box.top <= picture.top && box.bottom >= picture.bottom)
            << entry << " cut through the picture";
        // Switches the box off again, so that the next entry is measured alone.
        game.menu("View", entry);
    }
}

// The short animation must start over while the long one is still in its first round. The slider's
// time runs up to 10 seconds, the length of the longer one.
TEST_F(AnimationEditorTest, AShortLoopGoesOnBesideALongerAnimation)
{
    const auto shortOne = AnimationDefs::get("swayingweed1");
    const auto longOne = AnimationDefs::get("swayingweed2");
    shortOne->setTime(1);
    longOne->setTime(10);
    shortOne->getFrame(0)->priority = 1; // in front in its first half
    // With no angles and no blending between frames, both pictures stand still. What is left to
    // see is which one lies in front, and that depends on the short one's current frame.
    for (const auto& animation : {shortOne, longOne})
        for (int i = 0; i < 2; ++i) { // so only their order changes
            animation->getFrame(i)->angle = 0;
            animation->getFrame(i)->interpolate = false;
        }

    showAnimation();
    game.pickRow("animations", "swayingweed2");
    const auto middleAt = [&](double seconds) {
        // The slider wants a fraction, so 3.25 seconds becomes 0.325.
        game.slide("time", seconds / 10);
        return game.middle();
    };
    const auto first = middleAt(0.25);
    EXPECT_TRUE(middleAt(0.75) != first) << "it stands still";
    // 3.25 seconds are three rounds of 1 second and 0.25 more, so the picture must equal the first
    // one.
    EXPECT_TRUE(middleAt(3.25) == first) << "it has ended";
}

TEST_F(AnimationEditorTest, QuickNudgesGrowAndAPauseResetsThem)
{
    selectFrame(0);
    // A reference, so that it follows each nudge of the frame.
    const double& offset = editor().getCurrentFrame()->offsetX;
    game.control('D');
    EXPECT_EQ(offset, 1);
    // Together with the first one this makes 32 nudges. At a steady 1 pixel they would add up to
    // 32, so a sum above 64 proves that they grow.
    for (int i = 1; i < 32; ++i)
        game.control('D');
    EXPECT_GT(offset, 2 * 32) << "they don't grow";
    EXPECT_TRUE(editor().hasChanges());

    // Long enough for the next nudge to count as a new series.
    game.wait(0.5);
    const double before = offset;
    game.control('D');
    EXPECT_EQ(offset, before + 1) << "the pause doesn't reset them";
}

TEST_F(AnimationEditorTest, WithShiftANudgeIsAFractionOfAPixel)
{
    selectFrame(0);
    const double& offset = editor().getCurrentFrame()->offsetY;
    const double before = offset;
    game.holding(host::Key::leftShift, [&] { game.control('W'); }); // up
    // Up is negative, as y grows downwards.
    EXPECT_LT(offset, before);
    EXPECT_GT(offset, before - 0.5);
}

TEST_F(AnimationEditorTest, CellsAreReplacedInAnAnimationOrInOneOfItsFrames)
{
    selectFrame(1);
    // The search matches part of a cell's name: "1" to "2" turns "seaweed1" into "seaweed2".
    replace("Search & Replace", "1", "2");
    game.hit("Only Affect Selected Frame");
    game.inspect("searchandreplacewindow");
    game.hit("Replace");
    EXPECT_EQ(game.rows("frames"), (Rows{"seaweed1", "seaweed2"}));
    EXPECT_TRUE(editor().hasChanges());
    // The dialog opens with the option as it was left, so the next hit switches it off and the
    // first frame is reached as well.
    replace("Search & Replace", "1", "2");
    game.hit("Only Affect Selected Frame"); // was on
    game.hit("Replace");
    EXPECT_EQ(game.rows("frames"), (Rows{"seaweed2", "seaweed2"}));
}

TEST_F(AnimationEditorTest, CellsAreReplacedInAllListedAnimations)
{
    // Added directly to the definitions, under a name that the filter doesn't match. It has the
    // same cells as the listed animation, so it would change if the replacement ignored the
    // filter.
    AnimationDefs::instance().addCopiedAnimation("unlisted", *editor().getCurrentAnimation());
    // Selects the animation that isn't searched for, to show that the replacement isn't limited to
    // the selected one.
    game.pickRow("animations", "swayingweed2");
    replace("Search & Replace All", "seaweed1", "starfish"); // of the other animation
    game.inspect("searchandreplaceallwindow");
    game.hit("Replace");
    game.pickRow("animations", "swayingweed1");
    EXPECT_EQ(game.rows("frames"), (Rows{"starfish", "starfish"}));
    EXPECT_NE(AnimationDefs::get("unlisted")->getFrame(0)->pair,
              editor().getCurrentAnimation()->getFrame(0)->pair)
        << "it also changes what the list leaves out";
}

TEST_F(AnimationEditorTest, NamesOfAnimationsAreReplacedAsWell)
{
    replace("Search & Replace All", "weed1", "weed9");
    game.hit("Replace");
    EXPECT_EQ(game.rows("animations"), (Rows{"swayingweed2", "swayingweed9"}));
    // The selection has to follow the animation to its new name.
    EXPECT_EQ(editor().getCurrentAnimation(), AnimationDefs::get("swayingweed9"))
        << "another animation is selected";
}

TEST_F(AnimationEditorTest, CancelReplacesNothing)
{
    replace("Search & Replace All", "weed1", "weed9");
    game.hit("searchandreplaceallwindow", BGUI::localText("cancel"));
    EXPECT_EQ(game.rows("animations"), (Rows{"swayingweed1", "swayingweed2"}));
}

// The replacement has to look up each new cell name first, or the frames would be left without a
// picture.
TEST_F(AnimationEditorTest, ACellIsNotReplacedByOneThatDoesNotExist)
{
    replace("Search & Replace All", "seaweed1", "seaweed9");
    game.hit("Replace");
    EXPECT_EQ(game.rows("frames"), (Rows{"seaweed1", "seaweed1"}));
}

TEST_F(AnimationEditorTest, RemoveCopyNameTurnsTheNameOfACopyIntoThatOfItsOriginal)
{
    copyAnimation();
    // Were the original still there, its name would be taken and the copy couldn't get it.
    AnimationDefs::instance().deleteAnimation("swayingweed1"); // so that its name is free
    game.hit("Filter");                                        // lists the animations anew
    game.hit("Search & Replace All");
    // With the option off, the first replacement must leave the suffix alone.
    game.hit("Remove Copy Name"); // was on
    game.hit("Replace");
    EXPECT_EQ(game.rows("animations"), (Rows{"swayingweed1 copy 1", "swayingweed2"}));

    game.hit("Search & Replace All");
    // The option stayed off from the first time, so this hit switches it on.
    game.hit("Remove Copy Name");
    game.hit("Replace");
    EXPECT_EQ(game.rows("animations"), (Rows{"swayingweed1", "swayingweed2"}));
}

TEST_F(AnimationEditorTest, WithoutReplaceAnimationPrioritiesOnlyThoseOfFramesAreReplaced)
{
    // The animation and its frame get the same priority, so that only the option can tell them
    // apart.
    const auto animation = editor().getCurrentAnimation();
    animation->setPriority(5);
    animation->getFrame(0)->priority = 5;
    replace("Search & Replace Priority", "5", "2");
    game.hit("Replace Animation Priorities"); // was on
    game.hit("Replace");
    EXPECT_EQ(animation->getPriority(), 5);
    EXPECT_EQ(animation->getFrame(0)->priority, 2);
}

TEST_F(AnimationEditorTest, TheSearchDialogReplacesPrioritiesOrAddsToThem)
{
    const auto animation = editor().getCurrentAnimation();
    const auto priorities = [&] {
        return std::array{animation->getPriority(), animation->getFrame(0)->priority,
                          animation->getFrame(1)->priority};
    };
    animation->setPriority(5);
    animation->getFrame(0)->priority = -1; // it has none of its own, which must stay so
    animation->getFrame(1)->priority = 5;

    replace("Search & Replace Priority", "", "10");
    game.hit("Add to Priorities");
    game.inspect("searchandreplacepriority");
    game.hit("Replace");
    // 5 + 10 gives 15, while -1 stays -1 instead of becoming 9, which would be a real priority.
    EXPECT_EQ(priorities(), (std::array{15, -1, 15}));

    // Now a plain replacement: both values of 15 become 2, and -1 doesn't match.
    replace("Search & Replace Priority", "15", "2");
    game.hit("Add to Priorities"); // was on
    game.hit("Replace");
    EXPECT_EQ(priorities(), (std::array{2, -1, 2}));
}

// The animation is selected but not in the "showing" list, which isn't enough for the commands.
// The empty result also proves that both commands exist, as a Lua error would come back as text.
TEST_F(AnimationEditorTest, ScriptCommandsLeaveAnimationsAloneThatAreNotShowing)
{
    EXPECT_EQ(support::runLua("centerFramePositionsX() moveFramePositions(1, 0)"), "");
    EXPECT_FALSE(editor().hasChanges());
}

// The commands build on each other. Centring subtracts the middle of the bounds, giving (-10, -5)
// in two steps. Moving by (3, 1) gives (-7, -4), and scaling by 2 doubles that to (-14, -8).
TEST_F(AnimationEditorTest, ScriptCommandsCentreMoveAndScaleTheFramesOfTheShowingAnimations)
{
    const auto animation = editor().getCurrentAnimation();
    animation->setExtent(-10, 30, -5, 15); // its middle is at (10, 5)
    BGUI::AnimationFrame& frame = *animation->getFrame(1);
    frame.offsetX = frame.offsetY = 0;
    showAnimation();
    const auto offsetAfter = [&](const std::string& command) {
        // The result is dropped, since a command that failed would show in the offsets.
        support::runLua(command);
        return std::pair(frame.offsetX, frame.offsetY);
    };
    EXPECT_EQ(offsetAfter("centerFramePositionsX()"), std::pair(-10.0, 0.0));
    EXPECT_EQ(offsetAfter("centerFramePositionsY()"), std::pair(-10.0, -5.0));
    EXPECT_EQ(offsetAfter("moveFramePositions(3, 1)"), std::pair(-7.0, -4.0));
    EXPECT_EQ(offsetAfter("scaleFramePositions(2)"), std::pair(-14.0, -8.0));
}
