#include "tools/animation/AnimationEditor.h"
#include "support/RunLua.h"
#include "tools/ToolsDriver.h"

using BGUI::AnimationDefs;
using Rows = std::vector<std::string>;

namespace {

class AnimationEditorTest : public testing::Test {
protected:
    AnimationEditorTest()
    {
        game.openEditor(ScreenName::animationEditor);
        game.fill("filter", "s*weed*");
        game.hit("Filter");
    }

    AnimationEditor& editor() { return game.screen<AnimationEditor>(ScreenName::animationEditor); }
    void selectFrame(int row) { game.shown<BGUI::ListBox>("frames").setSelected(row); }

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
    ASSERT_TRUE(AnimationDefs::instance().writeXML()); // with every attribute spelled out
    const std::string before = game.asset("animationdefs.xml");
    const auto& frames = game.shown("frames");
    game.click(frames.getLeft() + 20, frames.getTop() + 5);
    game.fill("Frame Angle:", "-30");
    game.hit("Set Frame");
    game.exitEditor();
    EXPECT_EQ(lostLines(before, game.asset("animationdefs.xml")).size(), 1u);

    game.restart();
    ASSERT_TRUE(game.screen<GameWindow>(ScreenName::gameWindow).loadLevel("sink1part1", 1, false));
    const auto weed = AnimationDefs::get("swayingweed1");
    EXPECT_EQ(weed->getFrame(0)->angle, -30);
    EXPECT_GT(weed.use_count(), 2) << "the lagoon's scenery plays it";
}

TEST_F(AnimationEditorTest, AnimationsAreCopiedRenamedAndDeleted)
{
    game.control('U');
    game.control('U');
    game.control('H');
    game.control('H');
    ASSERT_EQ(game.rows("animations"),
              (Rows{"swayingweed1", "swayingweed1 copy 1", "swayingweed1 copy 2", "swayingweed2"}));
    EXPECT_GT(AnimationDefs::get("swayingweed1 copy 2")->getNumFrames(), 1);
    EXPECT_LT(game.shown<BGUI::ListBox>("cells").getItem("shell"), 0) << "the filter is for both";

    game.fill("Animation Name:", "swayingweed2"); // taken
    game.fill("Anim Length:", "0");
    game.fill("Animation Priority:", "4");
    game.hit("Set Anim");
    EXPECT_EQ(AnimationDefs::get("swayingweed1")->getPriority(), 4);
    EXPECT_GT(AnimationDefs::get("swayingweed1")->getTime(), 0);

    game.hit("Select");
    game.fill("Animation Name:", "sweed");
    game.hit("Set Anim");
    EXPECT_EQ(game.rows("showing"), (Rows{"sweed", "sweed"}));
    game.control('H');
    game.hit("Hide");
    EXPECT_EQ(game.rows("showing"), (Rows{"sweed", "sweed"}));

    game.hit("Play");
    game.hit("Delete");
    game.control('U'); // no shortcut while the question is open
    game.hit("confirmwindow", BGUI::localText("yes"));
    game.draw();
    EXPECT_EQ(game.rows("showing"), Rows{});
    EXPECT_EQ(game.rows("animations").size(), 3u);
    game.hit("Add");
    ASSERT_EQ(game.rows("animations").size(), 4u);
    game.menu("File", "Save");
    EXPECT_LT(editor().getCurrentAnimation()->getExtentX1(), 0) << "or it would vanish too early";
}

TEST_F(AnimationEditorTest, FramesAndThePreviewTimeFollowEachOther)
{
    game.pickRow("cells", "seaweed2");
    game.control('F');
    game.fill("Anim Length:", "3");
    game.hit("Set Anim");
    selectFrame(2);
    EXPECT_NEAR(editor().getPreviewTime(), 2.001, 1e-9);

    game.hit("Up");
    EXPECT_EQ(game.rows("frames"), (Rows{"seaweed1", "seaweed2", "seaweed1"}));
    EXPECT_EQ(game.shown<BGUI::TextInput>("Frame Angle:").getText(), "0");
    game.fill("Frame Length:", "2");
    game.hit("Set Frame");
    EXPECT_EQ(editor().getCurrentFrame()->share, 0.5);
    selectFrame(2);
    EXPECT_NEAR(editor().getPreviewTime(), 2.25, 0.01) << "the frame before is longer now";

    EXPECT_EQ(game.shown<BGUI::TextInput>("Anim Length:").getText(), "3");

    game.menu("View", "Center Point"); // its mark moves as well
    game.slide("time", 0.5);
    const auto second = game.middle();
    game.slide("time", 0.8);
    EXPECT_NE(game.middle(), second);
    EXPECT_EQ(editor().getCurrentFrame(), editor().getCurrentAnimation()->getFrame(2));
    EXPECT_TRUE(game.says("2.40"));

    game.hit("Play");
    game.wait(3.5);
    EXPECT_NEAR(editor().getPreviewTime(), 0.5, 0.1);
    EXPECT_NEAR(game.shown<BGUI::Slider>("time").getSliderValue() * 3, 0.5, 0.1);
    game.hit("Stop");
    EXPECT_FALSE(editor().isPlaying());
    EXPECT_GT(editor().getPreviewTime(), 0.3) << "it stops where it is";
    game.hit("Play");
    editor().getCurrentAnimation()->setTime(1e-30);
    game.step(2);
    EXPECT_TRUE(editor().isPlaying());
    editor().getCurrentAnimation()->setLooping(false);
    game.step(2);
    EXPECT_FALSE(editor().isPlaying());
    editor().getCurrentAnimation()->setTime(0.1);
    game.hit("Play");
    game.wait(0.2);
    EXPECT_EQ(editor().getPreviewTime(), 0.1) << "it stays at its end";
}

TEST_F(AnimationEditorTest, TheFormsChangeTheAnimationAndItsFrames)
{
    const auto animation = editor().getCurrentAnimation();
    selectFrame(0);
    game.hit("Down");
    EXPECT_TRUE(editor().hasChanges());

    selectFrame(0);
    game.hit("Flip X");
    game.hit("Smooth In"); // was on
    game.fill("Frame Angle:", "-30");
    game.fill("Frame Scale:", "3");
    game.fill("Frame Opacity:", "0.5");
    game.fill("Frame Priority:", "7");
    game.hit("Set Frame");
    const BGUI::AnimationFrame& frame = *animation->getFrame(0);
    EXPECT_TRUE(frame.flipX && !frame.smoothIn && frame.smoothOut);
    EXPECT_EQ(std::tuple(frame.scale, frame.opacity, frame.priority), std::tuple(3, 0.5f, 7));
    selectFrame(1);
    selectFrame(0);
    for (const auto& [input, text] : {std::pair("Frame Angle:", "-30"),
                                      {"Frame Scale:", "3"},
                                      {"Frame Opacity:", "0.5"},
                                      {"Frame Priority:", "7"}})
        EXPECT_EQ(game.shown<BGUI::TextInput>(input).getText(), text) << input;

    game.fill("Center:", "0.25");
    game.hit("Loop Animation");
    game.hit("Set Anim");
    EXPECT_EQ(animation->getCustomCenterX(), 0.25);
    EXPECT_FALSE(animation->getLooping());

    selectFrame(1);
    game.hit("Remove");
    ASSERT_EQ(animation->getNumFrames(), 1);
    EXPECT_EQ(animation->getFrame(0)->priority, 7) << "the other one stays";
}

TEST_F(AnimationEditorTest, TheMarksShowAFramesPlaceAndTheBoundsOfTheAnimation)
{
    selectFrame(0);
    game.slide("zoom", 0.25); // half the size, so that all is in view
    const auto isRed = [](const support::Pixel& p) { return p[0] == 255 && p[1] + p[2] == 0; };
    for (const int offset : {60, 0}) {
        editor().getCurrentFrame()->offsetX = offset;
        EXPECT_NEAR(game.areaInView(isRed).left, 512 + offset / 2, 3)
            << "the mark lies before the picture";
    }

    const BGUI::ClipRect picture =
        game.areaInView([](const support::Pixel& p) { return p[1] > 0; });
    const auto checkIsAroundPicture = [&](auto isLine) {
        const BGUI::ClipRect box = game.areaInView(isLine);
        EXPECT_TRUE(box.left <= picture.left && box.right >= picture.right);
        EXPECT_TRUE(box.top <= picture.top && box.bottom >= picture.bottom);
        return box;
    };
    game.menu("View", "Bounds");
    const BGUI::ClipRect bounds = checkIsAroundPicture([](const support::Pixel& p) {
        return p[0] > 50 && p[0] < 100 && p[1] + p[2] == 0; // a faint red line
    });
    EXPECT_LT(bounds.bottom - bounds.top, 1.5 * (picture.bottom - picture.top));
    game.control('H');
    game.menu("View", "Showing Bounds");
    checkIsAroundPicture([](const support::Pixel& p) { return p[2] > 150 && p[1] == 0; });
}

TEST_F(AnimationEditorTest, AShortLoopGoesOnBesideALongerAnimation)
{
    game.pickRow("animations", "swayingweed1");
    game.control('H');
    game.pickRow("animations", "swayingweed2");
    game.control('H');
    EXPECT_EQ(game.rows("showing"), (Rows{"swayingweed2", "swayingweed1"}));
    AnimationDefs::get("swayingweed1")->setTime(1);
    AnimationDefs::get("swayingweed1")->getFrame(0)->priority = 1; // in front in its first half
    editor().getCurrentAnimation()->setTime(10);
    for (const char* name : {"swayingweed1", "swayingweed2"})
        for (int i = 0; i < 2; ++i)
            AnimationDefs::get(name)->getFrame(i)->angle = 0; // so only their order changes

    const auto middleAt = [&](double seconds) {
        game.slide("time", seconds / 10);
        return game.middle();
    };
    const auto first = middleAt(0.25);
    EXPECT_FALSE(middleAt(0.75) == first);
    EXPECT_TRUE(middleAt(3.25) == first);

    game.pickRow("showing", "swayingweed1");
    game.hit("Select");
    EXPECT_EQ(editor().getCurrentAnimation(), AnimationDefs::get("swayingweed1"));
    game.hit("Hide");
    EXPECT_EQ(game.rows("showing"), Rows{"swayingweed2"});
}

TEST_F(AnimationEditorTest, QuickNudgesGrowAndAPauseResetsThem)
{
    selectFrame(0);
    for (int i = 0; i < 32; ++i)
        game.control('D');
    EXPECT_EQ(editor().getCurrentFrame()->offsetX, 16 * 1 + 15 * 5 + 25);
    EXPECT_TRUE(editor().hasChanges());

    editor().getCurrentFrame()->offsetY = 7;
    game.control('W');
    EXPECT_TRUE(game.says("Offset: (116, 6)"));

    game.wait(0.3);
    game.holding(host::Key::leftShift, [&] { game.control('D'); });
    EXPECT_DOUBLE_EQ(editor().getCurrentFrame()->offsetX, 116.01);
}

TEST_F(AnimationEditorTest, TheSearchDialogsReplaceCellsNamesAndPriorities)
{
    selectFrame(1);
    replace("Search & Replace", "1", "2");
    game.hit("Only Affect Selected Frame");
    game.inspect("searchandreplacewindow");
    game.hit("Replace");
    EXPECT_EQ(game.rows("frames"), (Rows{"seaweed1", "seaweed2"}));

    game.control('U');
    replace("Search & Replace All", "weed1", "weed9"); // there is no such cell
    game.inspect("searchandreplaceallwindow");
    game.hit("Replace");
    EXPECT_EQ(game.rows("animations"),
              (Rows{"swayingweed1 copy 1", "swayingweed2", "swayingweed9"}));
    EXPECT_EQ(editor().getCurrentAnimation(), AnimationDefs::get("swayingweed9"));
    EXPECT_EQ(game.rows("frames"), (Rows{"seaweed1", "seaweed2"}));
    for (const char* name : {"swayingweed1 copy 1", "swayingweed1"}) {
        replace("Search & Replace All", "seaweed2", "seaweed1");
        game.hit("Remove Copy Name"); // was on
        game.hit("Replace");
        EXPECT_EQ(game.rows("animations").front(), name);
    }
    EXPECT_EQ(AnimationDefs::get("swayingweed2")->getFrame(0)->pair,
              editor().getCurrentAnimation()->getFrame(0)->pair);

    editor().getCurrentAnimation()->setPriority(5);
    editor().getCurrentAnimation()->getFrame(1)->priority = 3;
    replace("Search & Replace Priority", "", "10");
    game.hit("Add to Priorities");
    game.inspect("searchandreplacepriority");
    game.hit("Replace");
    EXPECT_EQ(editor().getCurrentAnimation()->getPriority(), 15);
    EXPECT_EQ(editor().getCurrentAnimation()->getFrame(0)->priority, -1);
    EXPECT_EQ(editor().getCurrentAnimation()->getFrame(1)->priority, 13);
    EXPECT_EQ(AnimationDefs::get("swayingweed2")->getPriority(), 0);

    editor().getCurrentAnimation()->getFrame(1)->priority = 15;
    replace("Search & Replace Priority", "15", "2");
    game.hit("Add to Priorities");
    game.hit("Replace Animation Priorities");
    game.hit("Replace");
    EXPECT_EQ(editor().getCurrentAnimation()->getPriority(), 15);
    EXPECT_EQ(editor().getCurrentAnimation()->getFrame(0)->priority, -1);
    EXPECT_EQ(editor().getCurrentAnimation()->getFrame(1)->priority, 2);
}

TEST_F(AnimationEditorTest, ScriptCommandsMoveTheFramesOfTheShowingAnimations)
{
    const auto animation = editor().getCurrentAnimation();
    animation->setExtent(-10, 30, -5, 5);
    EXPECT_EQ(support::runLua("centerFramePositionsX() moveFramePositions(1, 0)"), "");
    EXPECT_FALSE(editor().hasChanges());

    game.control('H');
    support::runLua("centerFramePositionsX() moveFramePositions(3)");
    game.control('H');
    support::runLua("scaleFramePositions(2)");
    EXPECT_EQ(animation->getFrame(1)->offsetX, -28);
}
