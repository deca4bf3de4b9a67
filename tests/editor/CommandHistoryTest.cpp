#include "editor/commands/CommandHistory.h"
#include "editor/commands/CommandComposite.h"

#include <gtest/gtest.h>

namespace {

// What undo and redo in the level editor rest on.
class CommandHistoryTest : public testing::Test {
protected:
    // Notes its letter when it runs, and a minus before it when it is undone.
    struct Step : Command {
        Step(CommandHistoryTest& test, const char* letter) : test(test) { setName(letter); }

        bool execute() override
        {
            const bool works = getName() != test.failing;
            test.trace += works ? getName() : "";
            return works;
        }
        void undo() override { test.trace += "-" + getName(); }

        CommandHistoryTest& test;
    };

    std::unique_ptr<Step> step(const char* letter) { return std::make_unique<Step>(*this, letter); }

    CommandHistory history;
    std::string trace;
    std::string_view failing = "X"; // the command that does not work
};

TEST_F(CommandHistoryTest, AfterANewCommandNothingIsLeftToRedo)
{
    history.addAndExecute(step("A"));
    history.addAndExecute(step("B"));
    for (int i = 0; i < 3; ++i)
        history.undo(); // the last one has nothing to undo
    history.addAndExecute(step("C"));
    EXPECT_FALSE(history.redoAvailable());
    history.redo();
    EXPECT_EQ(trace, "AB-B-AC");
}

TEST_F(CommandHistoryTest, AfterACommandThatFailsTheOthersCanStillBeRedone)
{
    history.addAndExecute(step("A"));
    history.addAndExecute(step("B"));
    history.undo();
    EXPECT_FALSE(history.addAndExecute(step("X")));
    EXPECT_EQ(history.getRedoName(), "B");
}

// Without that, the editor would close without asking whether to save.
TEST_F(CommandHistoryTest, UndoAndRedoCountAsChanges)
{
    history.addAndExecute(step("A"));
    history.resetChangesMade();
    history.undo();
    EXPECT_TRUE(history.getChangesMade());
    history.resetChangesMade();
    history.redo();
    EXPECT_TRUE(history.getChangesMade());
}

TEST_F(CommandHistoryTest, ARedoThatFailsStaysToBeDone)
{
    history.addAndExecute(step("A"));
    history.undo();
    failing = "A";
    history.redo();
    EXPECT_FALSE(history.undoAvailable());
    EXPECT_EQ(history.getRedoName(), "A");
}

TEST_F(CommandHistoryTest, ACompositeThatFailsTakesBackItsEarlierParts)
{
    EXPECT_FALSE(history.run<CommandComposite>("All", step("A"), step("B"), step("X")));
    EXPECT_EQ(trace, "AB-B-A");
    EXPECT_FALSE(history.undoAvailable());
}

}
