#include "support/LevelStandIns.h"
#include "world/ElementEngine.h"

#include <gtest/gtest.h>

#include <limits>

using support::Fish;
using support::Stone;

namespace {

constexpr int mostPriority = std::numeric_limits<int>::max();

std::shared_ptr<Stone> add(Layer& layer, int priority)
{
    const auto stone = std::make_shared<Stone>();
    stone->setDrawPriority(priority);
    layer.addElement(stone);
    return stone;
}

// A layer in the level editor.
class EditedLayerTest : public testing::Test {
protected:
    EditedLayerTest() { layer.setEditing(true); }

    ElementEngine engine{nullptr};
    Layer& layer = engine.addLayer();
};

}

// Whatever an author adds stands in front of all that is there.
TEST_F(EditedLayerTest, GivesEachNewElementAPlaceInFront)
{
    EXPECT_EQ(layer.createNewFrontPriority(), 0);
    EXPECT_EQ(layer.createNewFrontPriority(), 1);

    const auto stone = add(layer, 7);
    EXPECT_EQ(layer.createNewFrontPriority(), 8);
    layer.removeElement(stone, 0);
    EXPECT_EQ(layer.createNewFrontPriority(), 9) << "a place was given twice";

    add(layer, -5);
    EXPECT_EQ(layer.createNewFrontPriority(), 10);
    add(layer, mostPriority);
    EXPECT_EQ(layer.createNewFrontPriority(), mostPriority);
}

// The author moves elements forwards and backwards by this table.
TEST_F(EditedLayerTest, ListsItsElementsByTheirPriority)
{
    const auto stone = add(layer, 7);
    add(layer, 7);
    EXPECT_EQ(layer.getPriorityTable()[7], stone) << "the first has lost its place";
    EXPECT_TRUE(layer.removeElement(stone, 0));
    EXPECT_EQ(layer.getPriorityTable()[7], nullptr);

    const auto other = add(layer, 12);
    other->pos = {30, 0};
    Layer::Elements removed;
    layer.removeElementsAt(other->pos, 1, removed);
    EXPECT_EQ(removed, Layer::Elements{other});
    EXPECT_EQ(layer.getPriorityTable()[12], nullptr);
}

TEST_F(EditedLayerTest, KeepsThePrioritiesOfAFile)
{
    Stone stone;
    stone.setDrawPriority(7);
    layer.addExtraPriorityGap(stone);
    EXPECT_EQ(stone.getDrawPriority(), 7) << "it moved to the front, as it should in play only";
}

// The gap leaves room for what play adds behind.
TEST(Layer, InPlayAllThatIsLoadedMovesToTheFrontInItsOrder)
{
    ElementEngine engine(nullptr);
    const Layer& layer = engine.addLayer();
    const auto inPlay = [&](int priority) {
        Stone stone;
        stone.setDrawPriority(priority);
        layer.addExtraPriorityGap(stone);
        return stone.getDrawPriority();
    };
    EXPECT_GT(inPlay(0), 100);
    EXPECT_EQ(inPlay(7), inPlay(0) + 7);
    EXPECT_EQ(inPlay(-5), inPlay(0) - 5);
    EXPECT_EQ(inPlay(mostPriority - 3), mostPriority);
}

// Beside a sub-level, the level editor can show the creatures that come along to it from earlier ones.
TEST(Layer, ListsTheCreaturesThatComeAlongSoManySubLevels)
{
    ElementEngine engine(nullptr);
    Layer& layer = engine.addLayer();
    for (const int moves : {0, 1, 2}) {
        const auto fish = std::make_shared<Fish>();
        fish->transferLevels = moves; // so many more sub-levels will it come along
        fish->setDrawPriority(-moves);
        layer.addElement(fish);
    }
    add(layer, 0);
    Layer::Elements found;
    layer.getSortedElementsTransfers(1, WorldBox::around({0, 0}, 100), found);
    ASSERT_EQ(found.size(), 2u);
    EXPECT_EQ(found[0]->asEntity()->getTransferLevels(), 2)
        << "the one with less priority isn't first";
}
