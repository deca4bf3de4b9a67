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

// Sorts by address, so that two results can be compared whatever order the tree returns them in.
// Duplicates stay, so an element that is found twice makes the comparison fail. The pointers don't
// own anything: the elements must live on elsewhere.
std::vector<const Element*> sorted(const Quadtree::Elements& elements)
{
    std::vector<const Element*> pointers;
    for (const auto& element : elements)
        pointers.push_back(element.get());
    std::sort(pointers.begin(), pointers.end());
    return pointers;
}

// Returns the side of the smallest squares of a quadtree, where small elements lie.
double smallestSquare()
{
    // The size is measured with a stone of side 1 instead of being written down, so the tests
    // still hold if the tree is divided more or less finely. The square must be read while the
    // tree lives, as it belongs to the tree.
    Quadtree tree;
    const WorldBox square = place<Stone>(tree, {0, 0}, 1)->node->getSquare();
    return square.right - square.left;
}

// The hunter looks around for something to eat or touch.
class QuadtreeSearchTest : public testing::Test {
protected:
    // The area is what prey is compared with. It is set apart from the side of 20, from which
    // distances are measured.
    QuadtreeSearchTest() { hunter->area = 1000; }

    // The maximum goes in as the best distance so far. A creature has to be nearer than that to
    // replace the empty entry, so null means that nothing was near enough.
    std::shared_ptr<LevelEntity> findClosest(double maximum = 500, bool ignoreJustEmitted = false)
    {
        ClosestEntity best{nullptr, maximum};
        tree.getClosestEntity(searcher, ignoreJustEmitted, around, best);
        return best.entity;
    }

    // The box inside is the level, of which a test can move the right edge. An area has to be
    // below maximumArea, and a distance below radius; equal is already too much.
    std::shared_ptr<LevelEntity> findPrey(double radius = 400, double maximumArea = 1000,
                                          double rightEdgeOfTheLevel = 1000)
    {
        ClosestEntity best;
        tree.getClosestEntityWithArea(searcher, radius, {-1000, -1000, rightEdgeOfTheLevel, 1000},
                                      around, maximumArea, best);
        return best.entity;
    }

    std::shared_ptr<LevelEntity> findTouched(const Vector2d& finger)
    {
        ClosestEntity best;
        tree.getClosestTouch(searcher, finger, 20, around, best);
        return best.entity;
    }

    // The searches look at this part of the tree only. What the tests of this fixture place has to
    // lie within it, or it would be missed for the wrong reason.
    static constexpr WorldBox around = {-500, -500, 500, 500};
    // The order of these members matters: the hunter is placed in the tree, and the searcher is
    // made from the hunter, so each needs the one before it.
    Quadtree tree;
    // It is at distance 0 from itself, so a search that didn't leave out the searcher's own
    // creature would return it in place of the prey.
    const std::shared_ptr<Fish> hunter = place<Fish>(tree, {0, 0}, 20);
    Searcher searcher{hunter.get()};
};

}

// A layer keeps its elements in squares within squares. Each is in the smallest square that is larger than itself,
// so that a search for what is in the picture, or near a creature, has to look into few of them.
TEST(Quadtree, FilesByPlaceAndSize)
{
    // The position alone picks the square, and the side picks its size. The first stone reaches
    // from -0.5 to 0.5 and so across four squares, but its middle (0, 0) belongs to the square
    // that begins there. A side must be smaller than the square's: least - 1 still fits, least
    // needs twice the size. In the same way 20000 is too large for 16384 and goes into 32768. What
    // fits nowhere, or has no valid place, stays in the root, which is 65536 wide and begins at
    // -32768.
    const double least = smallestSquare();
    const struct {
        const char* what;
        Vector2d pos;
        double side;
        double nodeLeft, nodeTop, nodeSize;
    } cases[] = {
        {"small, at the centre", {0, 0}, 1, 0, 0, least},
        {"small, above left", {-1, -1}, 1, -least, -least, least},
        {"on an edge between nodes", {least, -least}, 1, least, -least, least},
        {"just within a node", {10, 10}, least - 1, 0, 0, least},
        {"as large as a node", {10, 10}, least, 0, 0, 2 * least},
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
        // These can be compared exactly, because halving 65536 again and again gives numbers that
        // a double holds without rounding.
        EXPECT_EQ(square.left, c.nodeLeft);
        EXPECT_EQ(square.top, c.nodeTop);
        EXPECT_EQ(square.right - square.left, c.nodeSize);
        EXPECT_EQ(stone->node->getRoot(), &tree);
    }
}

// The game draws what such a search finds in the view.
TEST(Quadtree, SearchesFindExactlyWhatOverlaps)
{
    // The seed is fixed, so that a failure comes back in the next run.
    std::mt19937 random(7);
    // Positions go up to 36000, past the world's edge at 32768, so that some stones and some
    // searches lie outside. The name hides the helper place, which is why the call below spells
    // out its namespace.
    std::uniform_real_distribution<double> place(-36000, 36000);
    // Drawing the exponent gives small and large sides the same chance, from 1 to 32768. Drawing
    // the side itself would leave the smallest squares almost unused.
    std::uniform_real_distribution<double> logSide(0, 15);

    Quadtree tree;
    Quadtree::Elements all;
    for (int i = 0; i < 2000; ++i) {
        const auto stone =
            support::place<Stone>(tree, {place(random), place(random)}, std::exp2(logSide(random)));
        all.push_back(stone);
    }
    // Stones outside the world count too, as the root keeps them.
    EXPECT_EQ(tree.getNumElements(), 2000);

    for (int i = 0; i < 200; ++i) {
        const WorldBox box =
            WorldBox::around({place(random), place(random)}, std::exp2(logSide(random)));
        // The expected result comes from asking each stone in turn, without the tree. Comparing
        // whole lists shows what the search misses, what it returns in excess and what it returns
        // twice.
        Quadtree::Elements expected;
        std::copy_if(all.begin(), all.end(), std::back_inserter(expected),
                     [&](const auto& element) { return box.overlaps(element->getExtent()); });
        Quadtree::Elements found;
        tree.getUnsortedElements(box, found);
        EXPECT_EQ(sorted(found), sorted(expected));
    }
}

TEST(Quadtree, IsEmptyWhenEverythingIsRemoved)
{
    Quadtree tree;
    Quadtree::Elements all;
    // The stones stand from x = -35000 to 34300, so a few at both ends are outside the world and
    // lie in the root. Their sides run through the powers of two from 1 to 16384, which spreads
    // them over squares of many sizes.
    for (int i = 0; i < 100; ++i)
        all.push_back(place<Stone>(tree, {i * 700.0 - 35000, i * 30.0}, std::exp2(i % 15)));
    // Nothing has moved since it was filed, so a search distance of 0 is enough to find each one.
    for (const auto& element : all)
        EXPECT_TRUE(tree.removeElement(element.get(), 0));
    // Taking out the elements leaves their squares behind. The tree counts as empty here after
    // these are gone too.
    tree.removeEmptyQuadtrees();
    EXPECT_TRUE(tree.isEmpty());
}

TEST(Quadtree, TouchingIsNotOverlapping)
{
    Quadtree tree;
    // The stone reaches from -5 to 5. The first box begins at x = 5 and shares just an edge with
    // it, the second begins at 4 and overlaps it by 1.
    place<Stone>(tree, {0, 0}, 10);
    Quadtree::ElementPointers found;
    tree.getUnsortedElements({5, -5, 10, 5}, found);
    EXPECT_TRUE(found.empty());
    tree.getUnsortedElements({4, -5, 10, 5}, found);
    EXPECT_EQ(found.size(), 1u);
}

// This matters in the level editor: only walls, areas and the like can be tall, and players don't see those.
TEST(Quadtree, FindsATallElementByItsFoot)
{
    // The wall keeps its first position, so it reaches about 1000 up and down from the origin. The
    // box at 900 to 905 is far from its middle, where it is filed, and a search that looked only a
    // little way around the box would miss it.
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
    // This is still in the first square, although half of the fish's side already sticks out of
    // it. The middle decides, not the extent.
    fish->pos = {smallestSquare() - 1, smallestSquare() - 1};
    fish->putInRightQuad();
    EXPECT_EQ(fish->node, first);
    // An edge belongs to the square that begins there, so this is the first x that needs another
    // square.
    fish->pos = {smallestSquare(), 20};
    fish->putInRightQuad();
    EXPECT_EQ(fish->node->getSquare().left, smallestSquare());
}

TEST(Quadtree, AnElementThatGrowsMovesToALargerSquareAndStaysThere)
{
    // The fish grows to exactly the side of its square. As an element must be smaller than its
    // square, it has to move up.
    Quadtree tree;
    const auto fish = place<Fish>(tree, {300, 10});
    Quadtree* const first = fish->node;
    fish->side = smallestSquare();
    fish->putInRightQuad();
    Quadtree* const larger = fish->node;
    EXPECT_NE(larger, first);
    // Shrinking doesn't bring it back down. The square of an element that has changed its size
    // therefore can't be worked out from its present side; ask the element for its node.
    fish->side = 10;
    fish->putInRightQuad();
    EXPECT_EQ(fish->node, larger);
}

TEST(Quadtree, AnElementThatLeavesTheWorldIsStillFound)
{
    Quadtree tree;
    const auto fish = place<Fish>(tree, {10, 10});
    // The fish goes into the root, as no smaller square covers this place.
    fish->pos = {1e9, 0};
    fish->putInRightQuad();
    Quadtree::Elements found;
    // The box lies outside the world as well. The search must look through the root's own elements
    // even though the box doesn't meet the root's square.
    tree.getUnsortedElements(WorldBox::around(fish->pos, 1), found);
    EXPECT_EQ(found.size(), 1u);
}

TEST(Quadtree, OnlyEmptySquaresAreCleanedUp)
{
    Quadtree tree;
    const auto fish = place<Fish>(tree, {10, 10});
    // Moving to the next square leaves the first one without any element.
    fish->pos = {smallestSquare(), 20};
    fish->putInRightQuad();
    // The pointer is kept to show that cleaning up leaves squares in use where they are. Creatures
    // hold such pointers, and these must stay valid.
    Quadtree* const node = fish->node;
    EXPECT_FALSE(tree.noEmptyLeafQuadtree()) << "the square that it left is gone too early";
    tree.removeEmptyQuadtrees();
    EXPECT_TRUE(tree.noEmptyLeafQuadtree());
    EXPECT_EQ(fish->node, node);
}

// A safeguard: only creatures remember their square, and nothing else is asked to look for a new one.
TEST(Quadtree, AnElementThatDoesNotRememberItsSquareMayMove)
{
    // This element has no square to start from, so the request must neither lose it nor file it a
    // second time. The count shows both.
    Quadtree tree;
    const auto probe = std::make_shared<ElementPosition>();
    tree.addElement(probe);
    probe->setPos({5000, 0});
    probe->putInRightQuad();
    EXPECT_EQ(tree.getNumElements(), 1);
}

// The game learns like this in which layer a creature is.
TEST(Quadtree, FindsTheSquareOfAnElement)
{
    Quadtree tree;
    const auto stone = place<Stone>(tree, {10, 10});
    Quadtree* node = nullptr;
    // The search goes by the element's present position and puts the square into node.
    EXPECT_TRUE(tree.findElement(stone.get(), node));
    EXPECT_EQ(node, stone->node);
    // This form is given a box instead. The box ends at 5, where the stone begins, so it is used
    // to choose the squares to look into and need not overlap the element.
    EXPECT_EQ(tree.findQuadtreeWithElement({0, 0, 5, 5}, stone.get()), node);

    // The stone is moved without being filed again, so the search looks in the wrong square and
    // gives up.
    stone->pos = {700, 10};
    EXPECT_FALSE(tree.findElement(stone.get(), node)) << "it looked everywhere, which takes long";
}

// An element can move without being filed again. The level editor, which alone removes single elements, then
// lets the search look some squares farther.
TEST(Quadtree, RemovesWhatHasMovedIfItSearchesFarEnough)
{
    Quadtree tree;
    const auto stone = place<Stone>(tree, {10, 10});
    // The stone is filed in the square from 0 to one side, but now stands between two and three
    // sides, in the third square. Distances 0 and 1 don't reach back to where it is filed; 2 does.
    stone->pos = {10 + 2.7 * smallestSquare(), 10};
    EXPECT_FALSE(tree.removeElement(stone.get(), 0));
    EXPECT_FALSE(tree.removeElement(stone.get(), 1));
    EXPECT_TRUE(tree.removeElement(stone.get(), 2)); // two squares farther
    // Removal has to clear this, or the stone would go on pointing to a square that the cleanup
    // below deletes.
    EXPECT_EQ(stone->node, nullptr);
    EXPECT_FALSE(tree.noEmptyLeafQuadtree()) << "its square is gone too early";
    tree.removeEmptyQuadtrees();
    EXPECT_TRUE(tree.isEmpty());
}

TEST(Quadtree, TakesOutCreaturesThatLeave)
{
    Quadtree tree;
    // Both fish are in the same place, so nothing but isLeaving can tell them apart.
    const auto leaving = place<Fish>(tree, {10, 10});
    const auto stays = place<Fish>(tree, {10, 10});
    leaving->isLeaving = true;

    tree.removeRemoveFromEngines({-1e6, -1e6, 1e6, 1e6});
    EXPECT_EQ(tree.getNumElements(), 1);
    EXPECT_EQ(stays->timesCleared, 0);
    // A creature that leaves for good is cleared, and just once.
    EXPECT_EQ(leaving->timesCleared, 1);
    // The one owner left is the variable in this test, so the tree has let go of it.
    EXPECT_EQ(leaving.use_count(), 1) << "something still holds it";
}

// Neither the game nor the level editor asks for what is at a point, but the engine can tell.
TEST(Quadtree, FindsAndRemovesWhatIsAtAPoint)
{
    Quadtree tree;
    const auto near = place<Fish>(tree, {1000, 0});
    const auto far = place<Fish>(tree, {1030, 0});
    place<Fish>(tree, {-9000, 0});

    Quadtree::Elements removed;
    // The first fish reaches down to y = 5, and 10 around the point at y = 10 reaches up to 0, so
    // they meet. The second begins at x = 1025, beyond the 1010 that is reached.
    tree.removeElementsAt({1000, 10}, 10, removed);
    EXPECT_EQ(sorted(removed), sorted({near}));
    EXPECT_EQ(near->timesCleared, 0) << "it couldn't be put back";
    tree.removeEmptyQuadtrees();
    EXPECT_TRUE(tree.noEmptyLeafQuadtree());

    Quadtree::Elements found;
    // With true, an element must really be at the point. With false, all that the squares around
    // it hold is returned, which includes the fish at 1030 but not the one at -9000.
    tree.getElementsAt({1000, 0}, 10, true, found);
    EXPECT_TRUE(found.empty());
    tree.getElementsAt({1000, 0}, 10, false, found);
    EXPECT_EQ(sorted(found), sorted({far})); // all that is filed nearby
    EXPECT_EQ(tree.getNumElements(), 2);
}

TEST(Quadtree, ForgetsItsElementsWhenItEnds)
{
    // The fish is declared outside the block so that it outlives its tree.
    std::shared_ptr<Fish> fish;
    {
        Quadtree tree;
        fish = place<Fish>(tree, {10, 10});
    }
    EXPECT_EQ(fish->node, nullptr);
    EXPECT_EQ(fish->timesCleared, 1);
    fish->putInRightQuad(); // must not look for its deleted square
}

TEST(Quadtree, CreaturesMaySpawnOthersAndMoveDuringAnUpdate)
{
    // Does during its own update the two things that change the tree while the tree is being
    // walked: it adds elements to the square that is being updated, and then moves itself into
    // another one.
    struct Spawner : Fish {
        Quadtree* tree = nullptr;
        std::vector<std::shared_ptr<Fish>> young;

        void update() override
        {
            Fish::update();
            for (int i = 0; i < 10; ++i)
                young.push_back(place<Fish>(*tree, pos));
            // The move is long enough to reach another square, so the spawner leaves the list from
            // which it is being updated.
            pos.x += 5000;
            putInRightQuad();
        }
    };
    Quadtree tree;
    const auto spawner = place<Spawner>(tree, {10, 10});
    // The spawner can't be given its tree while it is made, so this must come before the first
    // update.
    spawner->tree = &tree;
    const auto leaving = place<Fish>(tree, {10, 10});
    leaving->isLeaving = true;

    tree.update({0, 0, 20, 20});
    tree.updateNonRemoveFromEngine();
    // It is updated once in each pass, even though it changes its square in the first.
    EXPECT_EQ(spawner->timesUpdated, 2);
    EXPECT_EQ(leaving->timesUpdated, 1) << "the second update doesn't leave out who is leaving";
    // The first of the young is born in the first pass and left out of it, so its single update
    // comes from the second.
    EXPECT_EQ(spawner->young.front()->timesUpdated, 1);
    // The two from the start, and ten young from each pass. The one that is leaving is still
    // counted, as nothing has taken it out yet.
    EXPECT_EQ(tree.getNumElements(), 2 + 2 * 10);
}

TEST_F(QuadtreeSearchTest, TheClosestIsTheOneWithTheNearestEdge)
{
    place<Fish>(tree, {50, 0}, 10);                     // 35 away from the hunter's edge
    const auto large = place<Fish>(tree, {80, 0}, 100); // 20 away
    ClosestEntity best{nullptr, 500};
    tree.getClosestEntity(searcher, false, around, best);
    EXPECT_EQ(best.entity, large);
    // Distances run from edge to edge: 80 between the middles, less 50 and 10 for the two halves.
    // By the middles, the small one at 50 would have won.
    EXPECT_EQ(best.distance, 20);
    EXPECT_EQ(findClosest(20), nullptr) << "found one that is no nearer than the last";
}

TEST_F(QuadtreeSearchTest, TheClosestIsOneThatCounts)
{
    const auto farther = place<Fish>(tree, {100, 0});
    const auto nearest = place<Fish>(tree, {50, 0});
    EXPECT_EQ(findClosest(), nearest);
    nearest->dead = true;
    EXPECT_EQ(findClosest(), farther) << "found a dead one";
    // Each flag is reset before the next is set, so that each check has a single reason to pass
    // over the nearest.
    nearest->dead = false;
    nearest->emitter = true;
    EXPECT_EQ(findClosest(), farther) << "found the invisible source of others";
    nearest->emitter = false;
    searcher.refused = nearest.get();
    EXPECT_EQ(findClosest(), farther) << "found one that the searcher refuses";
}

// Hunters leave such prey alone for a moment.
TEST_F(QuadtreeSearchTest, ASearchCanIgnoreWhatHasJustBeenEmitted)
{
    const auto farther = place<Fish>(tree, {100, 0});
    const auto nearest = place<Fish>(tree, {50, 0});
    nearest->justEmitted = true;
    EXPECT_EQ(findClosest(500, false), nearest);
    EXPECT_EQ(findClosest(500, true), farther);
}

// Prey seems 100 units farther away for each time that the hunter is larger. In the game, only the arrow that
// points players to their prey goes by this; creatures hunt the closest.
TEST_F(QuadtreeSearchTest, AHunterPrefersLargerPreyToNearerPrey)
{
    const auto near = place<Fish>(tree, {40, 0});
    near->area = hunter->area / 10; // seems 25 + 10 * 100 away
    const auto far = place<Fish>(tree, {300, 0});
    far->area = hunter->area / 2; // seems 285 + 2 * 100 away

    // The first seems 1025 away and the second 485, so the second wins although it is really
    // farther.
    EXPECT_EQ(findPrey(), far);
    // The radius is compared with the real distance. The far one is exactly 285 away and drops
    // out, while the near one counts with its 25, although it seems 1025 away.
    EXPECT_EQ(findPrey(285), near) << "it hunts prey beyond its reach";
    EXPECT_EQ(findPrey(400, far->area), near) << "it hunts prey that is too large";
    // The far one has its middle at x = 300, right on the level's edge, and that is no longer
    // inside.
    EXPECT_EQ(findPrey(400, 1000, 300), near) << "it hunts prey on the level's edge";
    EXPECT_EQ(findPrey(400, near->area / 2), nullptr) << "it hunts prey that is too large";
    far->emitter = true;
    EXPECT_EQ(findPrey(), near) << "it hunts the invisible source of others";
}

// A player who puts a finger on a creature hunts it.
TEST_F(QuadtreeSearchTest, AFingerTouchesPreyThatIsSmallerButWorthIt)
{
    // The finger at x = 110 is 5 beyond the prey's edge, near enough in each case, so the area
    // alone decides. A hundredth of the hunter's area is too little, and prey as large as the
    // hunter is too much.
    const auto prey = place<Fish>(tree, {100, 0});
    const struct {
        double area; // the hunter has 1000
        bool isTouched;
    } cases[] = {{10, false}, {200, true}, {999, true}, {1000, false}};
    for (const auto& [area, isTouched] : cases) {
        prey->area = area;
        EXPECT_EQ(findTouched({110, 0}) == prey, isTouched) << area;
    }
}

TEST_F(QuadtreeSearchTest, AFingerTouchesNothingThatIsOutsideTheLevelOrBeingEaten)
{
    const auto prey = place<Fish>(tree, {100, 0});
    prey->area = 500;
    prey->emitter = true; // even the invisible source of others counts
    EXPECT_EQ(findTouched({110, 0}), prey);
    // Even a short time outside is enough to rule it out.
    prey->outOfBoundsFor = 0.1;
    EXPECT_EQ(findTouched({110, 0}), nullptr);
    prey->outOfBoundsFor = 0;
    prey->beingEaten = true;
    EXPECT_EQ(findTouched({110, 0}), nullptr);
}

TEST(Quadtree, ListsCreaturesWithoutThings)
{
    Quadtree tree;
    place<Stone>(tree, {0, 0});
    const auto fish = place<Fish>(tree, {20, 0});
    Quadtree::Elements entities;
    tree.getAllEntities(entities);
    EXPECT_EQ(sorted(entities), sorted({fish}));
}

// Only the level editor asks for them, to show them beside a later sub-level.
TEST(Quadtree, ListsCreaturesThatComeAlongToLaterSubLevels)
{
    Quadtree tree;
    // Neither the stone nor the fish with its usual setting may be listed; the third asks for
    // sub-level 2 and is.
    place<Stone>(tree, {0, 0});
    place<Fish>(tree, {20, 0});
    const auto traveller = place<Fish>(tree, {30, 0});
    traveller->transferLevels = 2;
    Quadtree::Elements travellers;
    tree.getUnsortedElementsTransfers(2, {-100, -100, 100, 100}, travellers);
    EXPECT_EQ(sorted(travellers), sorted({traveller}));
}

// The player's steering looks for prey like this, emitters for room, and ships for others to keep away from.
TEST(Quadtree, FindsLivingCreaturesWithinARadius)
{
    Quadtree tree;
    place<Stone>(tree, {0, 0});
    const auto fish = place<Fish>(tree, {20, 0}); // its edge is 15 away
    const auto large = place<Fish>(tree, {0, 30});
    large->area = 300;
    // Runs both forms of the search with the same values, so that each check below tests the two
    // together.
    const auto count = [&tree](double radius, double maximumArea) {
        const WorldBox box = {-100, -100, 100, 100};
        std::vector<std::shared_ptr<LevelEntity>> shared;
        tree.getEntitiesInRadiusShared({0, 0}, radius, maximumArea, box, shared);
        std::vector<LevelEntity*> pointers;
        tree.getEntitiesInRadius({0, 0}, radius, maximumArea, box, pointers);
        EXPECT_EQ(pointers.size(), shared.size()) << "the two forms of the search differ";
        return pointers.size();
    };
    // The edge is exactly 15 away, and a distance must be below the radius.
    EXPECT_EQ(count(15, 1000), 0u) << "found one that only touches the circle";
    EXPECT_EQ(count(16, 1000), 1u);
    // The second fish is 30 away, less 5 for half its side, so a radius of 50 reaches its edge at
    // 25.
    EXPECT_EQ(count(50, 1000), 2u);
    // The limit is its very area of 300, which has to be below the limit to count.
    EXPECT_EQ(count(50, 300), 1u) << "found one that is too large";
    fish->dead = true;
    large->beingEaten = true;
    EXPECT_EQ(count(50, 1000), 0u) << "found a dead one, or one that is being eaten";
}

TEST(Quadtree, TheEditorsSelectionTakesAllThatItMeets)
{
    Quadtree tree;
    const auto inside = place<Stone>(tree, {5, 5});
    const auto across = place<Stone>(tree, {100, 0}); // from 95 to 105
    place<Stone>(tree, {100, 100});

    // An element at the origin carries the selection, so that its corners are places in the level
    // as they stand. It must live as long as the selection, which is given its address.
    const ElementPosition origin;
    BGUI::ConvexPolygon selection;
    selection.createRect(0, 0, 96, 10);
    selection.setElement(&origin);
    Quadtree::Elements found;
    // The first stone lies wholly inside. The second begins at 95 and the selection ends at 96, so
    // one unit is enough.
    tree.getVisualIntersecting({0, 0, 96, 10}, selection, found);
    EXPECT_EQ(sorted(found), sorted({inside, across}));
}

// The level editor lets no path leave the world.
TEST(Element, KnowsTheWorldsEdges)
{
    const ElementPosition probe;
    // The edges at 32768 and -32768 are themselves outside. A position that is not a number must
    // fail too, though it is neither too large nor too small.
    EXPECT_TRUE(probe.validPos({32767.9, -32767.9}));
    EXPECT_FALSE(probe.validPos({32768, 0}));
    EXPECT_FALSE(probe.validPos({0, -32768}));
    EXPECT_FALSE(probe.validPos({NAN, 0}));
}

// The level editor keeps this order when it pastes several elements or moves them forwards.
TEST(Element, SelectedOnesAreSortedByPriorityWhateverTheirLayers)
{
    std::vector<ElementLayerPair> pairs;
    // The layers run against the priorities: sorting by layer would give 4, 3, 1 instead of 1, 3,
    // 4. The first pair names its type, and the others follow it.
    for (const auto& [priority, layer] : {std::pair(4, 0), {1, 2}, {3, 1}}) {
        const auto probe = std::make_shared<ElementPosition>();
        probe->setDrawPriority(priority);
        pairs.push_back({probe, layer});
    }
    std::sort(pairs.begin(), pairs.end(), ElementLayerPairVisualCmp);
    EXPECT_EQ(pairs[0].element->getDrawPriority(), 1);
    EXPECT_EQ(pairs[2].element->getDrawPriority(), 4);
}

// All elements copy their priority like this.
TEST(Element, ACopyIsInTheSamePlaceWithTheSamePriority)
{
    ElementPosition probe;
    probe.setDrawPriority(4);
    probe.setPos({2, 2});
    EXPECT_EQ(probe.clone()->getPos(), Vector2d(2, 2));
    EXPECT_EQ(probe.clone()->getDrawPriority(), 4);
}
