#include "world/Quadtree.h"
#include "core/math/ConvexPolygon.h"
#include "support/LevelStandIns.h"
#include "world/elements/ElementLayerPair.h"
#include "world/elements/ElementPosition.h"
#include "world/elements/ElementWall.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>

using BGUI::Vector2d;
using support::Fish;
using support::place;
using support::Searcher;
using support::Stone;

namespace {

std::vector<const Element*> sorted(const Quadtree::Elements& elements)
{
    std::vector<const Element*> pointers;
    for (const auto& element : elements)
        pointers.push_back(element.get());
    std::sort(pointers.begin(), pointers.end());
    return pointers;
}

}

TEST(Quadtree, FilesByPlaceAndSize)
{
    const struct {
        const char* what;
        Vector2d pos;
        double side;
        double nodeLeft, nodeTop, nodeSize;
    } cases[] = {
        {"small, at the centre", {0, 0}, 1, 0, 0, 256},
        {"small, above left", {-1, -1}, 1, -256, -256, 256},
        {"on an edge between nodes", {256, -256}, 1, 256, -256, 256},
        {"just within a node", {10, 10}, 255, 0, 0, 256},
        {"as large as a node", {10, 10}, 256, 0, 0, 512},
        {"large", {10, -10}, 20000, 0, -32768, 32768},
        {"too large for a quarter", {10, 10}, 40000, -32768, -32768, 65536},
        {"outside the world", {40000, 0}, 1, -32768, -32768, 65536},
        {"nowhere", {NAN, 0}, 1, -32768, -32768, 65536},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Quadtree tree;
        const auto stone = place<Stone>(tree, c.pos, c.side);
        const WorldBox square = stone->node->getSquare();
        EXPECT_EQ(square.left, c.nodeLeft);
        EXPECT_EQ(square.top, c.nodeTop);
        EXPECT_EQ(square.right - square.left, c.nodeSize);
        EXPECT_EQ(stone->node->getRoot(), &tree);
    }
}

TEST(Quadtree, SearchesFindExactlyWhatOverlaps)
{
    std::mt19937 random(7);
    std::uniform_real_distribution<double> place(-36000, 36000);
    std::uniform_real_distribution<double> logSide(0, 15);

    Quadtree tree;
    Quadtree::Elements all;
    for (int i = 0; i < 2000; ++i) {
        const auto stone =
            support::place<Stone>(tree, {place(random), place(random)}, std::exp2(logSide(random)));
        all.push_back(stone);
    }
    EXPECT_EQ(tree.getNumElements(), 2000);

    for (int i = 0; i < 200; ++i) {
        const WorldBox box =
            WorldBox::around({place(random), place(random)}, std::exp2(logSide(random)));
        Quadtree::Elements expected;
        std::copy_if(all.begin(), all.end(), std::back_inserter(expected),
                     [&](const auto& element) { return box.overlaps(element->getExtent()); });
        Quadtree::Elements found;
        tree.getUnsortedElements(box, found);
        EXPECT_EQ(sorted(found), sorted(expected));
    }

    for (const auto& element : all)
        EXPECT_TRUE(tree.removeElement(element.get(), 0));
    tree.removeEmptyQuadtrees();
    EXPECT_TRUE(tree.isEmpty());
}

TEST(Quadtree, TouchingIsNotOverlapping)
{
    Quadtree tree;
    place<Stone>(tree, {0, 0}, 10);
    Quadtree::ElementPointers found;
    tree.getUnsortedElements({5, -5, 10, 5}, found);
    EXPECT_TRUE(found.empty());
    tree.getUnsortedElements({4, -5, 10, 5}, found);
    EXPECT_EQ(found.size(), 1u);
}

TEST(Quadtree, FindsATallElementByItsFoot)
{
    Quadtree tree;
    const auto wall = std::make_shared<ElementWall>();
    wall->setWidth(10);
    wall->setHeight(2000);
    tree.addElement(wall);
    Quadtree::Elements found;
    tree.getUnsortedElements({0, 900, 5, 905}, found);
    EXPECT_EQ(found, Quadtree::Elements{wall});
}

TEST(Quadtree, AnElementThatMovesIsFiledAgainOnlyInAnotherSquare)
{
    Quadtree tree;
    const auto fish = place<Fish>(tree, {10, 10});
    Quadtree* const first = fish->node;
    fish->pos = {255, 255};
    fish->putInRightQuad();
    EXPECT_EQ(fish->node, first);
    fish->pos = {256, 20};
    fish->putInRightQuad();
    EXPECT_EQ(fish->node->getSquare().left, 256);
}

TEST(Quadtree, AnElementThatGrowsMovesToALargerSquareAndStaysThere)
{
    Quadtree tree;
    const auto fish = place<Fish>(tree, {300, 10});
    Quadtree* const first = fish->node;
    fish->side = 256;
    fish->putInRightQuad();
    Quadtree* const larger = fish->node;
    EXPECT_NE(larger, first);
    fish->side = 10;
    fish->putInRightQuad();
    EXPECT_EQ(fish->node, larger);
}

TEST(Quadtree, AnElementThatLeavesTheWorldIsStillFound)
{
    Quadtree tree;
    const auto fish = place<Fish>(tree, {10, 10});
    fish->pos = {1e9, 0};
    fish->putInRightQuad();
    Quadtree::Elements found;
    tree.getUnsortedElements(WorldBox::around(fish->pos, 1), found);
    EXPECT_EQ(found.size(), 1u);
}

TEST(Quadtree, OnlyEmptySquaresAreCleanedUp)
{
    Quadtree tree;
    const auto fish = place<Fish>(tree, {10, 10});
    fish->pos = {256, 20};
    fish->putInRightQuad();
    Quadtree* const node = fish->node;
    EXPECT_FALSE(tree.noEmptyLeafQuadtree()) << "it has left an empty one";
    tree.removeEmptyQuadtrees();
    EXPECT_TRUE(tree.noEmptyLeafQuadtree());
    EXPECT_EQ(fish->node, node);
}

TEST(Quadtree, AnElementThatKeepsNoPlaceInTheTreeMayMove)
{
    Quadtree tree;
    const auto probe = std::make_shared<ElementPosition>();
    tree.addElement(probe);
    probe->setPos({5000, 0});
    probe->putInRightQuad();
    EXPECT_EQ(tree.getNumElements(), 1);
}

TEST(Quadtree, FindsWhatMovedWithoutBeingFiledAgain)
{
    Quadtree tree;
    const auto stone = place<Stone>(tree, {10, 10});
    Quadtree* node = nullptr;
    EXPECT_TRUE(tree.findElement(stone.get(), node));
    EXPECT_EQ(node, stone->node);
    EXPECT_EQ(tree.findQuadtreeWithElement({0, 0, 5, 5}, stone.get()), node);

    stone->pos = {700, 10};
    EXPECT_FALSE(tree.findElement(stone.get(), node));
    EXPECT_FALSE(tree.removeElement(stone.get(), 0));
    EXPECT_FALSE(tree.removeElement(stone.get(), 1));
    EXPECT_TRUE(tree.removeElement(stone.get(), 2));
    EXPECT_EQ(stone->node, nullptr);
    EXPECT_FALSE(tree.noEmptyLeafQuadtree()) << "not cleaned up yet";
    tree.removeEmptyQuadtrees();
    EXPECT_TRUE(tree.isEmpty());
}

TEST(Quadtree, TakesOutWhatLeaves)
{
    Quadtree tree;
    const auto leaving = place<Fish>(tree, {10, 10});
    const auto near = place<Fish>(tree, {1000, 0});
    const auto far = place<Fish>(tree, {1030, 0});
    const auto stays = place<Fish>(tree, {-9000, 0});
    leaving->isLeaving = true;

    tree.removeRemoveFromEngines({-1e6, -1e6, 1e6, 1e6});
    EXPECT_EQ(leaving->timesCleared, 1);
    EXPECT_EQ(leaving.use_count(), 1);

    Quadtree::Elements removed;
    tree.removeElementsAt({1000, 10}, 10, removed);
    EXPECT_EQ(sorted(removed), sorted({near}));
    EXPECT_EQ(near->timesCleared, 0) << "the editor may put it back";
    tree.removeEmptyQuadtrees();
    EXPECT_TRUE(tree.noEmptyLeafQuadtree());

    Quadtree::Elements found;
    tree.getElementsAt({1000, 0}, 10, true, found);
    EXPECT_TRUE(found.empty());
    tree.getElementsAt({1000, 0}, 10, false, found);
    EXPECT_EQ(sorted(found), sorted({far}));
    EXPECT_EQ(tree.getNumElements(), 2);
}

TEST(Quadtree, ForgetsItsElementsWhenItEnds)
{
    std::shared_ptr<Fish> fish;
    {
        Quadtree tree;
        fish = place<Fish>(tree, {10, 10});
    }
    EXPECT_EQ(fish->node, nullptr);
    EXPECT_EQ(fish->timesCleared, 1);
    fish->putInRightQuad();
}

TEST(Quadtree, UpdatesMayChangeTheTree)
{
    struct Spawner : Fish {
        Quadtree* tree = nullptr;
        std::vector<std::shared_ptr<Fish>> young;

        void update() override
        {
            Fish::update();
            for (int i = 0; i < 10; ++i)
                young.push_back(place<Fish>(*tree, pos));
            pos.x += 5000;
            putInRightQuad();
        }
    };
    Quadtree tree;
    const auto spawner = place<Spawner>(tree, {10, 10});
    spawner->tree = &tree;
    const auto leaving = place<Fish>(tree, {10, 10});
    leaving->isLeaving = true;

    tree.update({0, 0, 20, 20});
    tree.updateNonRemoveFromEngine();
    EXPECT_EQ(spawner->timesUpdated, 2);
    EXPECT_EQ(leaving->timesUpdated, 1) << "the second pass leaves it out";
    EXPECT_EQ(spawner->young.front()->timesUpdated, 1);
    EXPECT_EQ(tree.getNumElements(), 22);
}

TEST(Quadtree, FindsTheClosestByItsEdge)
{
    Quadtree tree;
    const auto self = place<Fish>(tree, {0, 0}, 20);
    const auto small = place<Fish>(tree, {50, 0}, 10);  // 35 away
    const auto large = place<Fish>(tree, {80, 0}, 100); // 20 away
    const WorldBox box = WorldBox::around(self->pos, 500);
    Searcher all(self.get());
    const auto closest = [&](double maximum = 500, bool ignoreJustEmitted = false) {
        ClosestEntity best{nullptr, maximum};
        tree.getClosestEntity(all, ignoreJustEmitted, box, best);
        return best;
    };

    EXPECT_EQ(closest().entity, large);
    EXPECT_EQ(closest().distance, 20);
    EXPECT_EQ(closest(20).entity, nullptr) << "strictly nearer than what is there";
    large->dead = true;
    EXPECT_EQ(closest().entity, small);
    large->dead = false;
    large->emitter = true;
    EXPECT_EQ(closest().entity, small);
    large->emitter = false;
    large->justEmitted = true;
    EXPECT_EQ(closest().entity, large);
    EXPECT_EQ(closest(500, true).entity, small);
    all.refused = large.get();
    EXPECT_EQ(closest().entity, small);
}

TEST(Quadtree, PrefersTheLargerPrey)
{
    Quadtree tree;
    const auto self = place<Fish>(tree, {0, 0}, 20);
    self->area = 1000;
    const auto near = place<Fish>(tree, {40, 0});
    near->area = 100; // 25 + 100 * 10
    const auto far = place<Fish>(tree, {300, 0});
    far->area = 500; // 285 + 100 * 2
    const WorldBox box = WorldBox::around(self->pos, 500);
    const WorldBox edges = {-1000, -1000, 1000, 1000};
    Searcher all(self.get());
    const auto closest = [&](double radius, double maximumArea, const WorldBox& level) {
        ClosestEntity best;
        tree.getClosestEntityWithArea(all, radius, level, box, maximumArea, best);
        return best.entity;
    };

    EXPECT_EQ(closest(400, 1000, edges), far);
    EXPECT_EQ(closest(285, 1000, edges), near) << "beyond the radius";
    EXPECT_EQ(closest(400, 500, edges), near) << "too large";
    EXPECT_EQ(closest(400, 1000, {-1000, -1000, 300, 1000}), near) << "on the level's edge";
    EXPECT_EQ(closest(400, 50, edges), nullptr);
    far->emitter = true;
    EXPECT_EQ(closest(400, 1000, edges), near);
}

TEST(Quadtree, TouchesPreyOfAReasonableSize)
{
    Quadtree tree;
    const auto self = place<Fish>(tree, {0, 0}, 20);
    self->area = 1000;
    const auto prey = place<Fish>(tree, {100, 0});
    const WorldBox box = WorldBox::around({100, 0}, 50);
    Searcher all(self.get());
    const auto isTouched = [&] {
        ClosestEntity best;
        tree.getClosestTouch(all, {110, 0}, 20, box, best);
        return best.entity == prey;
    };

    const struct {
        double area;
        bool touched;
    } cases[] = {{10, false}, {200, true}, {999, true}, {1000, false}};
    for (const auto& c : cases) {
        prey->area = c.area;
        EXPECT_EQ(isTouched(), c.touched) << c.area;
    }
    prey->area = 500;
    prey->emitter = true;
    EXPECT_TRUE(isTouched());
    prey->outOfBoundsFor = 0.1;
    EXPECT_FALSE(isTouched());
    prey->outOfBoundsFor = 0;
    prey->beingEaten = true;
    EXPECT_FALSE(isTouched());
}

TEST(Quadtree, CollectsEntitiesOnly)
{
    Quadtree tree;
    place<Stone>(tree, {0, 0});
    const auto fish = place<Fish>(tree, {20, 0});
    const auto traveller = place<Fish>(tree, {30, 0});
    traveller->transferLevels = 2;
    traveller->area = 300;
    const WorldBox box = {-100, -100, 100, 100};

    Quadtree::Elements entities, travellers;
    tree.getAllEntities(entities);
    EXPECT_EQ(sorted(entities), sorted({fish, traveller}));
    tree.getUnsortedElementsTransfers(2, box, travellers);
    EXPECT_EQ(sorted(travellers), sorted({traveller}));

    std::vector<std::shared_ptr<LevelEntity>> shared;
    tree.getEntitiesInRadiusShared({0, 0}, 16, 300, box, shared);
    EXPECT_EQ(shared.size(), 1u);
    std::vector<LevelEntity*> pointers;
    tree.getEntitiesInRadius({0, 0}, 15, 1000, box, pointers); // the fish's edge is 15 away
    EXPECT_TRUE(pointers.empty());
    fish->dead = true;
    traveller->beingEaten = true;
    tree.getEntitiesInRadius({0, 0}, 50, 1000, box, pointers);
    EXPECT_TRUE(pointers.empty());
}

TEST(Quadtree, SelectsByOutline)
{
    Quadtree tree;
    const auto inside = place<Stone>(tree, {5, 5});
    const auto across = place<Stone>(tree, {100, 0});
    place<Stone>(tree, {100, 100});

    const ElementPosition origin;
    BGUI::ConvexPolygon selection;
    selection.createRect(0, 0, 96, 10);
    selection.setElement(&origin);
    Quadtree::Elements found;
    tree.getVisualIntersecting({0, 0, 96, 10}, selection, found);
    EXPECT_EQ(sorted(found), sorted({inside, across}));
}

TEST(Element, KnowsTheWorldsEdges)
{
    const ElementPosition probe;
    EXPECT_TRUE(probe.validPos({32767.9, -32767.9}));
    EXPECT_FALSE(probe.validPos({32768, 0}));
    EXPECT_FALSE(probe.validPos({0, -32768}));
    EXPECT_FALSE(probe.validPos({NAN, 0}));
}

TEST(Element, IsDrawnByPriority)
{
    std::vector<ElementLayerPair> pairs;
    for (const int priority : {4, 1, 3}) {
        const auto probe = std::make_shared<ElementPosition>();
        probe->setDrawPriority(priority);
        probe->setPos({2, 2});
        pairs.push_back({probe->clone(), 9 - priority});
    }
    std::sort(pairs.begin(), pairs.end(), ElementLayerPairVisualCmp);
    EXPECT_EQ(pairs[0].element->getDrawPriority(), 1);
    EXPECT_EQ(pairs[2].element->getDrawPriority(), 4);
    EXPECT_EQ(pairs[0].element->getPos(), Vector2d(2, 2));
}
