#include "editor/EditorTest.h"
#include "editor/commands/LayerCommands.h"
#include "editor/commands/PriorityCommands.h"
#include "editor/commands/PropertyCommands.h"

#include <random>

namespace {

using CommandsTest = EditorTest;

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

TEST_F(CommandsTest, TheEditMenuNamesWhatCanBeUndone)
{
    addFish({});
    hit("Edit");
    EXPECT_TRUE(shown<BGUI::MenuButton>("Undo").getText().ends_with(history().getUndoName()));
    EXPECT_FALSE(shown<BGUI::MenuButton>("Redo").isEnabled()) << "there is nothing to redo";
}

}
