/*
 * Runs the editor's commands through its history and compares the level before and after. One test
 * mixes the commands at random and undoes and redoes them in bulk, while the others each look at a
 * single rule of pasting, of the Edit menu or of the draw order. The draw order tests share three
 * fish at one place, whose priorities 0, 1 and 2 are their places from the back.
 */
#include "editor/EditorTest.h"
#include "editor/commands/LayerCommands.h"
#include "editor/commands/PriorityCommands.h"
#include "editor/commands/PropertyCommands.h"

#include <random>

namespace {

using CommandsTest = EditorTest;

TEST_F(CommandsTest, AllCommandsInAnyOrderCanBeUndoneAndRedone)
{
    // The alternating layer of the fish needs layers 0 and 1, so one is added to the pond's own
    // before they are created.
    openPond(1);
    history().run<CommandAddLayer>(editor());
    for (int i = 0; i < 8; ++i)
        addFish({40.0 * i, 0}, 900, i % 2);

    LevelEditor& e = editor();
    // The fixed seed yields the same numbers in each run, so a failure can be repeated.
    std::mt19937 random(7);
    // Gives 0 to count - 1. A count of 0 counts as 1, which avoids a division by zero when no
    // layer is left; anyLayer then returns 0, and the commands have to cope with a layer that
    // doesn't exist.
    const auto upTo = [&](int count) { return int(random() % unsigned(std::max(count, 1))); };
    const auto anyLayer = [&] { return upTo(e.getNumLayers()); };
    // The current values are read first, so that the command differs from the present state only
    // by what change does.
    const auto setProperties = [&]<class Properties>(Properties values, auto change) {
        values.read(e);
        change(values);
        history().run<CommandSetProperties<Properties>>(e, values);
    };
    // The numbers are drawn when an entry is called, so the same entry does something else each
    // time. For example, upTo(9) - 4 moves elements by -4 to 4 places, that is, in both
    // directions.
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
            // The two corners are drawn independently, so from may lie to the right of to.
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
    // contentOf covers only the level, so the gold time of the MultiLevel and the editor's grid
    // are added.
    const auto state = [&] {
        return std::tuple(contentOf(*e.getLevel()), e.getMultiLevel()->getGoldTime(), e.getGrid());
    };

    const auto before = state();
    for (int round = 0; round < 12; ++round) {
        // Otherwise undoAll would go on to take back the layer and the fish created above, and
        // never match the state before the round.
        history().clear();
        for (int i = 0; i < 50; ++i)
            commands[upTo(std::size(commands))]();
        const auto after = state();
        // If the commands had changed nothing, the comparisons below would prove nothing.
        ASSERT_NE(after, before);

        const auto undoAll = [&] {
            while (history().undoAvailable())
                history().undo();
        };
        undoAll();
        ASSERT_EQ(state(), before) << "undo doesn't bring everything back, in round " << round;
        // A command that fails leaves no step, so there may be fewer than 50 to redo. The surplus
        // calls do nothing.
        for (int i = 0; i < 50; ++i)
            history().redo();
        ASSERT_EQ(state(), after) << "redo doesn't repeat everything, in round " << round;
        // The next round must start from the same state, because before is taken only once.
        undoAll();
    }
}

TEST_F(CommandsTest, APasteThatSnapsToTheGridReplacesWhatStandsThere)
{
    editor().setGrid({});
    const auto old = addFish({100, 0});
    const BGUI::Vector2d hardlyMoved = {0.3, 0};
    // The paste is 0.3 off, and snapping brings it back to exactly where the old fish stands.
    history().run<CommandPaste>(editor(), Selection{{old, 0}}, std::nullopt, true, hardlyMoved);
    EXPECT_EQ(countElements(), 1);
    // The count would also be 1 if the paste had done nothing, so the selection must hold another
    // element.
    EXPECT_NE(selection().at(0).element, old) << "the old one has stayed instead of the new one";
}

TEST_F(CommandsTest, TheEditMenuNamesWhatCanBeUndone)
{
    addFish({});
    hit("Edit");
    EXPECT_TRUE(shown<BGUI::MenuButton>("Undo").getText().ends_with(history().getUndoName()));
}

TEST_F(CommandsTest, TheEditMenuOffersNoRedoWhileThereIsNothingToRedo)
{
    addFish({});
    hit("Edit");
    EXPECT_FALSE(shown<BGUI::MenuButton>("Redo").isEnabled());
}

// Three fish on top of each other.
class DrawOrderTest : public EditorTest {
protected:
    using Fish = ElementEntity::Pointer;

    // Positive places lead to the front, negative ones to the back. Returns false if nothing can
    // move.
    bool moveForward(const Selection& elements, int places)
    {
        return history().run<CommandChangePriority>(editor(), elements, places);
    }

    // The places are counted from the back, and each fish must have one of its own.
    static void expectBackToFront(const std::array<Fish, 3>& order)
    {
        for (int place = 0; place < 3; ++place)
            EXPECT_EQ(order[place]->getDrawPriority(), place)
                << "another fish is at place " << place;
    }

    // The order of creation decides the places: each new fish lies in front of the earlier ones.
    const Fish back = addFish({}), between = addFish({}), front = addFish({});
};

TEST_F(DrawOrderTest, WhatIsInFrontOfAllCannotMoveForward)
{
    EXPECT_FALSE(moveForward({{front, 0}}, 1));
}

TEST_F(DrawOrderTest, WhatMovesToTheFrontStopsThereAndKeepsItsOrder)
{
    // Far more places than there are, so the move must stop at the last one. The selection names
    // between first, yet back stays behind it: the order in the level counts, not that of the
    // selection.
    moveForward({{between, 0}, {back, 0}}, 10000);
    expectBackToFront({front, back, between});
}

TEST_F(DrawOrderTest, OneStepBackwardPassesOneElement)
{
    // From 2, front goes to 1, and between moves up from 1 to 2.
    moveForward({{front, 0}}, -1);
    expectBackToFront({back, front, between});
}

TEST_F(DrawOrderTest, NeighboursMoveTogetherAndUndoBringsThemBack)
{
    // The two go from 1 and 2 to 0 and 1 without passing each other, and back takes place 2.
    moveForward({{between, 0}, {front, 0}}, -1);
    expectBackToFront({between, front, back});
    history().undo();
    expectBackToFront({back, between, front});
}

// Levels may have equal priorities, but then the user couldn't move one element before the other.
TEST_F(DrawOrderTest, ElementsOfEqualPriorityGetPlacesOfTheirOwn)
{
    // Both now have priority 1, and separating them must leave front before between.
    front->setDrawPriority(between->getDrawPriority());
    separatePriorities(*editor().getLayer(0));
    expectBackToFront({back, between, front});
}

}
