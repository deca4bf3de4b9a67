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

}

// Whatever an author adds stands in front of all that is there.
TEST(Layer, KnowsItsElementsByPriorityInTheEditor)
{
    ElementEngine engine(nullptr);
    engine.setEditing(true);
    Layer& layer = engine.addLayer();
    EXPECT_EQ(layer.createNewFrontPriority(), 0);
    EXPECT_EQ(layer.createNewFrontPriority(), 1);

    const auto stone = add(layer, 7);
    const auto rival = add(layer, 7);
    EXPECT_EQ(layer.getPriorityTable()[7], stone) << "the first has lost its place";
    EXPECT_EQ(layer.createNewFrontPriority(), 8);
    EXPECT_TRUE(layer.removeElement(stone, 0));
    EXPECT_EQ(layer.getPriorityTable()[7], nullptr);
    EXPECT_EQ(layer.createNewFrontPriority(), 9);
    const auto other = add(layer, 12);
    other->pos = {30, 0};
    Layer::Elements removed;
    layer.removeElementsAt(other->pos, 1, removed);
    EXPECT_EQ(removed, Layer::Elements{other});
    EXPECT_EQ(layer.getPriorityTable()[12], nullptr);
    EXPECT_EQ(layer.createNewFrontPriority(), 13);

    add(layer, -5);
    add(layer, mostPriority);
    EXPECT_EQ(layer.createNewFrontPriority(), mostPriority);
    layer.addExtraPriorityGap(*rival);
    EXPECT_EQ(rival->getDrawPriority(), 7);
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

TEST(Layer, BetweenTwoLevelsOnlyCreaturesThatGoFurtherAreDrawn)
{
    ElementEngine engine(nullptr);
    Layer& layer = engine.addLayer();
    for (const int moves : {0, 1, 2}) {
        const auto fish = std::make_shared<Fish>();
        fish->transferLevels = moves;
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
