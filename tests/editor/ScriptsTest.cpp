/*
 * Runs Lua commands in the editor and checks what they do to its elements. A test first puts
 * elements into the level, where a new one becomes the selection, or picks several with select().
 * Then it sends a command as text, by runLua for its effect or evalLua for its result, and reads
 * the elements back. The fixture picks the Select tool beforehand, because a command such as
 * setSpecial changes nothing under the Paint tool.
 */
#include "editor/EditorTest.h"
#include "entities/control/ControllerRecords.h"
#include "entities/control/EntityController.h"
#include "scripting/ConsolePrompt.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementPath.h"

namespace {

using support::evalLua;
using support::runLua;

// The commands of the console that edit many elements at once.
class ScriptsTest : public EditorTest {
protected:
    ScriptsTest() { tool("Select"); }

    const ElementEntity& entity() { return selected<ElementEntity>(); }
};

TEST_F(ScriptsTest, TheyEditTheSelectionOnlyWithTheSelectTool)
{
    addFish({});
    // The fish stays selected under the Paint tool, so it is the tool alone that keeps the command
    // from working.
    tool("Paint");
    runLua("setSpecial(3)");
    EXPECT_EQ(entity().getSpecial(), 0);
    tool("Select");
    runLua("setSpecial(3)");
    EXPECT_EQ(entity().getSpecial(), 3);
}

TEST_F(ScriptsTest, OneUndoTakesACommandBack)
{
    select({{addFish({}), 0}, {addFish({}), 0}});
    const int before = entity().getTransferLevels();
    runLua("setTransferLevel(7)");
    EXPECT_EQ(entity().getTransferLevels(), 7);
    // A command that recorded one step per element would leave one of the two fish at 7 after a
    // single undo.
    control('Z');
    for (const auto& [element, layer] : selection())
        EXPECT_EQ(element->asEntity()->getTransferLevels(), before);
}

TEST_F(ScriptsTest, SizesAreSetByWidthAreaAndFactor)
{
    addFish({});
    runLua("setSelectedArea(1500)");
    EXPECT_EQ(evalLua("getSelectedArea()"), "1500.0");
    EXPECT_NEAR(entity().getWidth(), entity().areaToWidth(1500), 1e-6) << "it looks as before";
    runLua("setSelectedWidth(40)");
    EXPECT_EQ(evalLua("getSelectedWidth()"), "40.0");
    runLua("scaleIndividualSizes(2)");
    EXPECT_EQ(evalLua("getSelectedWidth()"), "80.0");
}

TEST_F(ScriptsTest, ImpossibleSizesAreRefused)
{
    const double width = addFish({})->getWidth();
    // A missing argument, a negative area, NaN (0/0) and infinity (1/0). NaN compares false with
    // everything, so a plain test for numbers below zero would let it through.
    for (const char* command : {"setSelectedWidth()", "setSelectedArea(-1)", "setSelectedArea(0/0)",
                                "scaleIndividualSizes(1/0)"}) {
        runLua(command);
        EXPECT_EQ(entity().getWidth(), width) << command;
    }
}

TEST_F(ScriptsTest, AllEntitiesOfATypeGetASize)
{
    const auto first = addFish({}), second = addFish({200, 0});
    const auto whale = support::TestLevel::makeEntity("bluewhale_sink1", 900);
    create(whale);
    // Creating the elements was a change too; clearing that mark lets the later check speak for
    // the command.
    history().resetChangesMade();
    // The whale was created last and is selected, yet the two fish have to change: the command
    // goes by type, not by selection.
    runLua("setEntityTypeToArea('clownfish_base', 777)");
    EXPECT_EQ(first->getActualArea(), 777);
    EXPECT_EQ(second->getActualArea(), 777);
    EXPECT_TRUE(editor().needClosingSaveWindow()) << "it doesn't count as a change";
    runLua("setEntityTypeToWidth('clownfish_base', 64)");
    EXPECT_EQ(first->getWidth(), 64);
    EXPECT_NEAR(first->getActualArea(), first->widthToArea(64), 1e-6);
    EXPECT_NEAR(whale->getActualArea(), 900, 1e-6) << "another type has changed";
}

TEST_F(ScriptsTest, TheAverageWidthIsKeptInTheFile)
{
    const auto star = std::make_shared<ElementDecoration>();
    create(star);
    // Width grows with the square root of the area, so 9 * 400 gives three times the width of 400.
    // The small fish comes first because entity() reads the first one selected.
    select({{addFish({}, 400), 0}, {addFish({200, 0}, 9 * 400), 0}, {star, 0}});
    const double small = entity().getWidth(); // the other fish is three times as wide
    star->setWidth(5 * small);
    // The average is (1 + 3 + 5) / 3 = 3 times the small width.
    runLua("setToAverageWidth()");
    saveAs("averaged");

    const std::unique_ptr<Level> saved = levelFiles::load("averaged");
    const auto elements = inDrawOrder(*saved->getElementEngine()->getLayer(0));
    ASSERT_EQ(elements.size(), 3);
    for (const auto& element : elements)
        EXPECT_NEAR(element->getWidth(), (small + 3 * small + 5 * small) / 3, 0.01);
}

TEST_F(ScriptsTest, TheSelectionIsOrderedBySize)
{
    const auto large = addFish({}, 2000), small = addFish({}, 500);
    select({{large, 0}, {small, 0}});
    runLua("setSelectedPrioritySmallToLarge()");
    EXPECT_LT(small->getDrawPriority(), large->getDrawPriority());
    runLua("setSelectedPriorityLargeToSmall()");
    EXPECT_GT(small->getDrawPriority(), large->getDrawPriority());
}

TEST_F(ScriptsTest, RandomColoursStayInTheirRangeAndKeepTheOpacity)
{
    const auto fish = addFish({});
    fish->setColour({1, 1, 1, 0.5});
    const auto star = std::make_shared<ElementDecoration>();
    star->setColour({1, 1, 1, 0.25});
    create(star);
    select({{fish, 0}, {star, 0}});

    // Green has its larger limit first, .75 before .5, and still has to land between them. Red and
    // blue have equal limits, which leaves one possible result and allows an exact comparison.
    runLua("randomizeColour(.25, .25, .75, .5, 0, 0)"); // a range for each of red, green and blue
    const auto check = [](const BGUI::Colour& colour, float opacity) {
        EXPECT_EQ(colour.r, 0.25f);
        EXPECT_TRUE(colour.g >= 0.5f && colour.g <= 0.75f) << colour.g;
        EXPECT_EQ(colour.b, 0);
        EXPECT_EQ(colour.a, opacity);
    };
    check(entity().getColour(), 0.5f);
    check(selected<ElementDecoration>(1).getColour(), 0.25f);
}

TEST_F(ScriptsTest, ARandomOpacityStaysInItsRange)
{
    addFish({});
    runLua("randomizeOpacity(.75, .75)");
    EXPECT_EQ(entity().getColour().a, 0.75f);
}

TEST_F(ScriptsTest, RandomTurnsGoToEitherSideByHalfTheirRange)
{
    addFish({});
    // A range of 20 means -10 to 10. The test counts on a random turn not being exactly 0.
    runLua("randomizeInitAngVel(20)");
    EXPECT_NE(entity().getInitialAngularVel(), 0);
    EXPECT_LE(std::abs(entity().getInitialAngularVel()), 20 / 2);
}

TEST_F(ScriptsTest, BehavioursGetTheSpeedOfTheirCreature)
{
    const auto swimmer = support::TestLevel::makeEntity("bluewhale_sink1", 900); // one controller
    swimmer->setContVarMoveDirection(std::make_shared<ContVarMoveDirection>());
    swimmer->setContVarPathFollow(std::make_shared<ContVarPathFollow>());
    create(swimmer);
    runLua("setMaxSpeedAccelToDefaults()");

    const EntityController& own = *swimmer->getController(0);
    for (const ContVar* record : std::initializer_list<const ContVar*>{
             entity().getContVarMoveDirection().get(), entity().getContVarPathFollow().get()}) {
        EXPECT_EQ(record->maxSpeed, own.getMaxSpeed());
        EXPECT_EQ(record->accel, own.getAccel());
    }
}

TEST_F(ScriptsTest, DistancesAreConvertedBetweenSubLevels)
{
    EXPECT_EQ(evalLua("convertLevelDistanceIndex(10, 0, 1)"), "0.0")
        << "it converts without any level";
    openPond(2);
    editor().getMultiLevel()->getLevel(0)->setMeterPerPix(0.5);
    editor().getMultiLevel()->getLevel(1)->setMeterPerPix(0.25);
    EXPECT_EQ(evalLua("convertLevelDistanceIndex(10, 0, 1)"), "20.0"); // 5 m in both
}

TEST_F(ScriptsTest, APathIsWrittenToTheConsole)
{
    const auto path = std::make_shared<ElementPath>();
    path->getPath().addPoint({.pos = {10, 20}});
    create(path);
    runLua("outputPath()");
    const std::string text = path->getPathString();
    const auto& console = dynamic_cast<BGUI::ConsolePrompt&>(*BGUI::gameServices.console);
    // Only the first line is looked for, since the console keeps its text line by line. If the
    // text has no newline, find returns npos and substr takes it whole.
    EXPECT_EQ(std::ranges::count(console.getOldLines(), text.substr(0, text.find('\n'))), 1);
}

}
