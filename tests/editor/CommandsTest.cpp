#include "editor/EditorTest.h"
#include "editor/commands/CommandSelectElements.h"
#include "editor/commands/LayerCommands.h"
#include "editor/commands/PriorityCommands.h"
#include "editor/commands/PropertyCommands.h"
#include "entities/control/ControllerRecords.h"
#include "scripting/ConsolePrompt.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementPath.h"

#include <random>

namespace {

using CommandsTest = EditorTest;
using support::evalLua;
using support::runLua;

TEST_F(CommandsTest, AllCommandsInAnyOrderCanBeUndoneAndRedone)
{
    writeLevel("pond", 1);
    editor().loadMultiLevel("pond");
    history().run<CommandAddLayer>(editor());
    for (int i = 0; i < 8; ++i)
        addFish({40.0 * i, 0}, 900, i % 2);

    LevelEditor& e = editor();
    std::mt19937 random(7);
    const auto upTo = [&](int count) { return int(random() % unsigned(std::max(count, 1))); };
    const auto anyLayer = [&] { return upTo(e.getNumLayers()); };
    const auto setProperties = [&]<class Properties>(Properties values, auto change) {
        values.read(e);
        change(values);
        history().run<CommandSetProperties<Properties>>(e, values);
    };
    const std::function<void()> commands[] = {
        [&] { addFish({double(upTo(300)), 0}, 900, anyLayer()); },
        [&] { history().run<CommandRemoveElements>(e, selection()); },
        [&] {
            history().run<CommandChangeElements>(e, selection(), [](Element& copy) {
                copy.setPos(copy.getPos() + BGUI::Vector2d(15, 0));
            });
        },
        [&] { history().run<CommandChangePriority>(e, selection(), upTo(9) - 4); },
        [&] { history().run<CommandPaste>(e, selection(), upTo(4), upTo(2), BGUI::Vector2d()); },
        [&] {
            history().run<CommandSelectElements>(
                e, CommandSelectElements::Pick{.from = {double(upTo(300)), -5},
                                               .to = {double(upTo(300)), 5},
                                               .kinds = {ElementType::entity},
                                               .layerMask = e.getVisibleLayers(),
                                               .addToSelection = upTo(2) == 0});
        },
        [&] { history().run<CommandSelectElements>(e, CommandSelectElements::Refresh()); },
        [&] { history().run<CommandAddLayer>(e); },
        [&] { history().run<CommandRemoveLayer>(e, anyLayer()); },
        [&] { history().run<CommandMoveLayer>(e, anyLayer(), anyLayer()); },
        [&] { setProperties(LayerProperties{anyLayer()}, [](auto& v) { v.name += "x"; }); },
        [&] { setProperties(LevelProperties(), [](auto& v) { v.edges.left -= 7; }); },
        [&] { setProperties(MultiLevelProperties(), [](auto& v) { ++v.goldTime; }); },
        [&] { setProperties(GridProperties(), [](auto& v) { v.grid.x.offset += 3; }); },
    };
    const auto state = [&] {
        return std::tuple(contentOf(*e.getLevel()), e.getMultiLevel()->getGoldTime(), e.getGrid());
    };

    const auto before = state();
    for (int round = 0; round < 12; ++round) {
        history().clear();
        for (int i = 0; i < 50; ++i)
            commands[upTo(std::size(commands))]();
        const auto after = state();
        ASSERT_NE(after, before);

        const auto undoAll = [&] {
            while (history().undoAvailable())
                history().undo();
        };
        undoAll();
        ASSERT_EQ(state(), before) << round;
        for (int i = 0; i < 50; ++i)
            history().redo();
        ASSERT_EQ(state(), after) << round;
        undoAll();
    }
}

TEST_F(CommandsTest, DrawOrderMovesStopAtTheLayersEndsAndKeepTheOrderOfTheMoved)
{
    const auto a = addFish({});
    const auto b = addFish({});
    const auto c = addFish({});
    const auto priorities = [&] {
        return std::array{a->getDrawPriority(), b->getDrawPriority(), c->getDrawPriority()};
    };

    EXPECT_FALSE(history().run<CommandChangePriority>(editor(), Selection{{c, 0}}, 1));
    history().run<CommandChangePriority>(editor(), Selection{{b, 0}, {a, 0}}, 10000);
    EXPECT_EQ(priorities(), (std::array{1, 2, 0}));
    history().run<CommandChangePriority>(editor(), Selection{{b, 0}}, -1);
    EXPECT_EQ(priorities(), (std::array{2, 1, 0}));

    a->setDrawPriority(1);
    separatePriorities(*editor().getLayer(0));
    EXPECT_EQ(priorities(), (std::array{1, 2, 0}));
}

TEST_F(CommandsTest, ASnappedPasteReplacesWhatStandsThereAndAMissingLayerMeansTheSelectedOne)
{
    editor().setGrid({});
    const auto old = addFish({100, 0});
    history().run<CommandPaste>(editor(), Selection{{old, 5}}, std::nullopt, true,
                                BGUI::Vector2d(0.3, 0));
    EXPECT_EQ(countElements(), 1);
    EXPECT_EQ(selection().at(0).layer, 0);
    EXPECT_EQ(editor().getElementEngine()->findElementLayer(old.get()), -1);
}

TEST_F(CommandsTest, TheSelectionFollowsItsLayerAndLeavesWithIt)
{
    addFish({});
    menu("Layers", "Add Layer");
    history().resetChangesMade();
    menu("Layers", "Move Layer Down");
    EXPECT_TRUE(editor().needClosingSaveWindow());
    EXPECT_EQ(selection().at(0).layer, 1);
    hit("Edit");
    EXPECT_EQ(shown<BGUI::MenuButton>("Undo").getText(), "Undo Move Layer Down");
    EXPECT_FALSE(shown<BGUI::MenuButton>("Redo").isEnabled());
    menu("Layers", "Move Layer Up");
    EXPECT_EQ(selection().at(0).layer, 0);
    menu("Layers", "Move Layer Down");

    menu("Layers", "Remove Layer");
    menu("Layers", "Remove Layer");
    EXPECT_TRUE(selection().empty());
    control('Z');
    EXPECT_EQ(selection().size(), 1);

    menu("Layers", "Add Layer");
    menu("Layers", "Add Layer");
    menu("Layers", "Remove Layer");
    EXPECT_EQ(editor().getSelectedLayer(), 1) << "the next one behind it";
}

TEST_F(CommandsTest, ScriptsEditTheSelectionOnlyWithTheSelectToolAndRefuseImpossibleSizes)
{
    const auto large = addFish({}, 2000);
    const auto small = addFish({}, 500);
    history().run<CommandSelectElements>(editor(), Selection{{large, 0}, {small, 0}});
    runLua("setSpecial(3)");
    EXPECT_EQ(evalLua("getNumSelected(), getSelectedArea()"), "2.0 0.0");

    tool("Select");
    runLua("setSelectedPrioritySmallToLarge()");
    EXPECT_LT(small->getDrawPriority(), large->getDrawPriority());
    control('Z');
    EXPECT_GT(small->getDrawPriority(), large->getDrawPriority());

    EXPECT_EQ(selected<ElementEntity>().getSpecial(), 0);
    runLua("setSpecial(2.6) setSelectedWidth(40) scaleIndividualSizes(2) randomizeOpacity(.5, .5)");
    runLua("setSelectedWidth() setSelectedArea(-1) scaleIndividualSizes(1/0) setSelectedArea(0/0)");
    EXPECT_EQ(selected<ElementEntity>().getSpecial(), 3);
    EXPECT_EQ(selected<ElementEntity>().getColour().a, 0.5f);
    EXPECT_NEAR(selected<ElementEntity>().getWidth(), 80, 1e-6);

    runLua("setSelectedArea(1500)");
    EXPECT_EQ(evalLua("getSelectedArea()"), "1500.0");
    history().resetChangesMade();
    runLua("setEntityTypeToArea('clownfish_base', 777)");
    EXPECT_EQ(evalLua("getSelectedArea()"), "777.0");
    EXPECT_TRUE(editor().needClosingSaveWindow());
}

TEST_F(CommandsTest, ScriptsEditTheKindsThatTheyAreForInOneStep)
{
    const auto swimmer = support::TestLevel::makeEntity("clownfish_barrel1", 900);
    swimmer->setContVarMoveDirection(std::make_shared<ContVarMoveDirection>());
    swimmer->setContVarPathFollow(std::make_shared<ContVarPathFollow>());
    swimmer->setColour({1, 1, 1, 0.5});
    const auto star = std::make_shared<ElementDecoration>();
    star->setColour({1, 1, 1, 0.25});
    history().run<CommandCreateElements>(editor(), Selection{{swimmer, 0}, {star, 0}});
    tool("Select");

    using Entity = const ElementEntity&;
    const auto isRecoloured = [](const BGUI::Colour& c, float alpha) {
        return c.r == 0.25f && c.g >= 0.5f && c.g <= 0.75f && c.b == 0 && c.a == alpha;
    };
    const std::pair<const char*, std::function<bool(Entity)>> cases[] = {
        {"setTransferLevel(1.6)", [](Entity e) { return e.getTransferLevels() == 2; }},
        {"setMaxSpeedAccelToDefaults()",
         [](Entity e) {
             const ContVar &move = *e.getContVarMoveDirection(),
                           &follow = *e.getContVarPathFollow();
             return move.maxSpeed == 3 && move.accel == 20 && follow.maxSpeed == 3 &&
                    follow.accel == 20;
         }},
        {"randomizeColour(.25, .25, .75, .5, 0, 0)",
         [&](Entity e) {
             const auto& decoration = dynamic_cast<ElementDecoration&>(*selection().at(1).element);
             return isRecoloured(e.getColour(), 0.5f) &&
                    isRecoloured(decoration.getColour(), 0.25f);
         }},
        {"randomizeInitAngVel(20)",
         [](Entity e) {
             return e.getInitialAngularVel() != 0 && std::abs(e.getInitialAngularVel()) <= 10;
         }},
    };
    for (const auto& [command, hasWorked] : cases) {
        EXPECT_EQ(runLua(command), "");
        EXPECT_TRUE(hasWorked(selected<ElementEntity>())) << command;
        history().undo();
        EXPECT_FALSE(hasWorked(selected<ElementEntity>())) << command;
    }
}

TEST_F(CommandsTest, TheAverageWidthIsKeptInTheFile)
{
    history().run<CommandSelectElements>(
        editor(), Selection{{addFish({}, 400), 0}, {addFish({200, 0}, 3600), 0}});
    tool("Select");
    const double small = selected<ElementEntity>().getWidth();
    runLua("setToAverageWidth()");
    saveAs("averaged");

    const std::unique_ptr<Level> saved = levelFiles::load("averaged");
    ElementEngine::Elements fishes;
    saved->getElementEngine()->getAllEntities(fishes);
    ASSERT_EQ(fishes.size(), 2);
    for (const auto& element : fishes)
        EXPECT_NEAR(element->getWidth(), 2 * small, 0.01); // the other one was three times as wide
}

TEST_F(CommandsTest, ScriptsMeasureAndOrderTheSelection)
{
    writeLevel("pond", 2);
    EXPECT_EQ(evalLua("convertLevelDistanceIndex(10, 0, 1)"), "0.0");
    editor().loadMultiLevel("pond");
    editor().getMultiLevel()->getLevel(0)->setMeterPerPix(0.5);
    editor().getMultiLevel()->getLevel(1)->setMeterPerPix(0.25);
    EXPECT_EQ(evalLua("convertLevelDistanceIndex(10, 0, 1), convertLevelDistanceIndex(10, 0, 2)"),
              "20.0 10.0");

    const auto path = std::make_shared<ElementPath>();
    path->getPath().addPoint({.pos = {10, 20}});
    history().run<CommandCreateElements>(editor(), Selection{{path, 0}});
    const auto small = addFish({}, 500), large = addFish({}, 2000);
    history().run<CommandSelectElements>(editor(), Selection{{small, 0}, {large, 0}, {path, 0}});
    tool("Select");

    runLua("setSelectedPriorityLargeToSmall()");
    EXPECT_LT(large->getDrawPriority(), small->getDrawPriority());
    runLua("setEntityTypeToWidth('clownfish_base', 64) setEntityTypeToWidth('clownfish', 5)");
    EXPECT_EQ(evalLua("getSelectedWidth()"), "64.0");
    EXPECT_NEAR(small->getActualArea(), small->widthToArea(64), 1e-6);

    runLua("outputPath()");
    const auto& console = dynamic_cast<BGUI::ConsolePrompt&>(*BGUI::gameServices.console);
    EXPECT_EQ(std::ranges::count(console.getOldLines(), "point.pos.y = 80.000000;"), 1);
}

}
