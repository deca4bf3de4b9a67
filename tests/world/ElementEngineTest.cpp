/*
 * Tests how the engine files elements in layers, updates, searches, draws and removes them. The
 * fixture gives a level an engine with three layers and a view of 200 x 100 units, and fish that
 * count their calls show what has reached them. Placement is chosen around edges, as a fish
 * reaches 5 units to each side of its position. Drawing order is read from a shared list of
 * passes, to which the water, the sky and the markers add their names. Further fixtures extend
 * this with six layers for drawing, and with a searcher that looks around or ahead.
 */
#include "world/ElementEngine.h"
#include "graphics/TransferLevelInfo.h"
#include "profile/DeveloperSwitches.h"
#include "profile/Options.h"
#include "support/GameFolders.h"
#include "support/LevelModules.h"
#include "support/LogCapture.h"
#include "world/Level.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>
#include <random>

using BGUI::Vector2d;
using support::Fish;
using support::LevelModules;
using support::Searcher;

namespace {

// Notes when it is drawn, with a mark for its shadow.
struct Marker : Fish {
    explicit Marker(const std::string& name) : Fish(name) {}
    void drawShadow1(const SpriteToScreen&) override { LevelModules::pass(kind + "'"); }
    void draw(const SpriteToScreen&) override { LevelModules::pass(kind); }
};

// Runs the drawing and returns the names of its passes in order, each followed by a space, so the
// expected texts end with one too. The list is shared by all tests and must be cleared first. The
// result is empty if nothing was drawn.
std::string drawn(const auto& draw)
{
    LevelModules::passes.clear();
    draw();
    std::string text;
    for (const std::string& pass : LevelModules::passes)
        text += pass + " ";
    return text;
}

class ElementEngineTest : public testing::Test {
protected:
    ElementEngineTest()
    {
        // A camera at the origin with the default zoom now sees x from -100 to 100 and y from -50
        // to 50. The places in the tests below depend on this.
        Options::instance().setGameWidth(200);
        Options::instance().setGameHeight(100);
        level.setElementEngine(std::make_unique<ElementEngine>(nullptr));
        for (int i = 0; i < 3; ++i)
            engine().addLayer();
    }
    ~ElementEngineTest() override { Options::deleteInstance(); }

    ElementEngine& engine() { return *level.getElementEngine(); }

    // Place and kind are set before the fish is added, because the engine files it by both: what
    // is static goes to another tree.
    std::shared_ptr<Fish> add(const Vector2d& pos, int layer = 0, bool isStatic = false)
    {
        const auto fish = std::make_shared<Fish>();
        fish->pos = pos;
        fish->isStatic = isStatic;
        engine().addElement(fish, layer);
        return fish;
    }

    const support::LogCapture quiet;
    const support::GameFolders folders;
    LevelModules modules;
    Level level;
    const DisplayRect display = {0, 0, 200, 100};
};

}

// To save time, what can't move is updated only while somebody sees it.
TEST_F(ElementEngineTest, UpdatesWhatMovesAndWhatIsInView)
{
    const auto mover = add({5000, 0});
    const auto near = add({0, 0}, 1, true);
    const auto far = add({5000, 0}, 1, true);
    SpriteCamera left, right;
    right.setPos({50, 0});

    // The second camera sees x from -50 to 150, so the near fish lies in both views and could be
    // updated twice. The mover is out of sight in each case and is updated anyway.
    const struct {
        const char* what;
        std::vector<const SpriteCamera*> cameras;
        int nearUpdates;
    } cases[] = {
        {"nobody looks", {}, 0},
        {"in one view", {&left}, 1},
        {"in both views, once", {&left, &right}, 1},
        {"in three views", {&left, &right, &left}, 1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        mover->timesUpdated = near->timesUpdated = far->timesUpdated = 0;
        engine().update(c.cameras);
        EXPECT_EQ(mover->timesUpdated, 1);
        EXPECT_EQ(near->timesUpdated, c.nearUpdates);
        EXPECT_EQ(far->timesUpdated, 0);
    }
}

TEST_F(ElementEngineTest, UpdatesWhatReachesIntoTheViewAndNothingBeyond)
{
    // It reaches to -99, one unit into the view. The other one begins at 51, one unit outside.
    const auto atTheEdge = add({-104, 0}, 1, true); // the view begins at -100
    const auto beyond = add({0, 56}, 1, true);      // and ends at 50 below
    const SpriteCamera camera;
    const SpriteCamera* const cameras[] = {&camera};
    engine().update(cameras);
    EXPECT_EQ(atTheEdge->timesUpdated, 1);
    EXPECT_EQ(beyond->timesUpdated, 0);
}

// Creatures outside all views may skip work, so each can ask what is seen.
TEST_F(ElementEngineTest, TellsWhatTheCamerasSeeBeforeAnythingIsUpdated)
{
    struct Watcher : Fish {
        // The areas are shared by all elements and replaced with each update, so the watcher
        // copies what it finds during its own.
        void update() override { areas = ElementEngine::updateAreas; }
        std::vector<WorldBox> areas;
    };
    const auto watcher = std::make_shared<Watcher>();
    engine().addElement(watcher, 0);
    SpriteCamera left, right;
    right.setPos({50, 0});
    const SpriteCamera* const cameras[] = {&left, &right};
    engine().update(cameras);
    ASSERT_EQ(watcher->areas.size(), 2u);
    // The areas come in the order of the cameras, so this one belongs to the camera at 50.
    EXPECT_EQ(watcher->areas[1].left, 50 - 100);
    EXPECT_EQ(watcher->areas[1].bottom, 50);
    // An update without cameras must empty the list, or creatures would still rely on views that
    // are gone.
    engine().update({});
    EXPECT_TRUE(watcher->areas.empty());
}

TEST_F(ElementEngineTest, WhoLeavesIsNotUpdatedAnyMoreAndSoonRemoved)
{
    engine().update({}); // the first step always clears out
    const auto fish = add({0, 0});
    fish->isLeaving = true;
    int steps = 0;
    // The limit is a minute of game time, converted to steps. The fish has come after the first
    // clearing out, so the loop counts the steps until the next one.
    for (; engine().getNumElements() > 0 && steps < 60 / BGUI::Timer::dt; ++steps)
        engine().update({});
    EXPECT_EQ(engine().getNumElements(), 0) << "it is still there after a minute";
    EXPECT_GT(steps, 10) << "clearing out in every step takes too long";
    EXPECT_EQ(fish->timesUpdated, 0);
    EXPECT_EQ(fish->timesCleared, 1);
    // Clearing out must also prune the tree, and not leave a leaf with nothing in it.
    EXPECT_TRUE(engine().getLayer(0)->noEmptyLeafQuadtree());
}

TEST_F(ElementEngineTest, FindsAndRemovesInAnyLayer)
{
    // The two methods report a miss differently: removeElement() returns the number of layers,
    // findElementLayer() returns -1.
    const int inNone = engine().getNumLayers();
    const auto fish = add({0, 0}, 2);
    const auto stranger = std::make_shared<Fish>();
    EXPECT_EQ(engine().findElementLayer(fish.get()), 2);
    EXPECT_EQ(engine().findElementLayer(stranger.get()), -1);
    EXPECT_EQ(engine().removeElement(stranger), inNone);
    EXPECT_EQ(engine().removeElement(fish), 2);
    EXPECT_TRUE(engine().isEmpty());
}

// A search of all layers looks only near an element's place. One in a known layer, as in the level
// editor, looks farther.
TEST_F(ElementEngineTest, RemovesWhatHasMovedWithoutBeingFiledAgain)
{
    const int inNone = engine().getNumLayers();
    const auto fish = add({0, 0}, 2);
    // The engine isn't told of this move, so the fish is still filed at its old place. Finding it
    // depends on how far around its new one the search goes.
    fish->pos = {300, 0};
    EXPECT_EQ(engine().removeElement(fish), 2);

    fish->pos = {0, 0};
    engine().addElement(fish, 2);
    fish->pos = {1500, 0};
    // At a distance of 1500 the search of all layers gives up and leaves the fish where it is. The
    // next call names the layer and succeeds.
    EXPECT_EQ(engine().removeElement(fish), inNone);
    engine().removeElement(fish, 2);
    EXPECT_TRUE(engine().isEmpty());
    EXPECT_TRUE(engine().getLayer(2)->noEmptyLeafQuadtree());
}

TEST_F(ElementEngineTest, AnElementForAMissingLayerGoesToTheLastOneAndANegativeLayerIsLogged)
{
    // With layers 0 to 2, both numbers are too high by one or more and end at 2 without a message.
    for (const int higher : {3, 5}) // from a sub-level with more layers
        EXPECT_EQ(engine().findElementLayer(add({0, 0}, higher).get()), 2);
    EXPECT_EQ(quiet.count("was added to layer"), 0);

    EXPECT_EQ(engine().findElementLayer(add({0, 0}, -1).get()), 2);
    engine().clear();
    // After clear() even layer 0 is missing, so this adds the second message to the one for layer
    // -1.
    add({0, 0}, 0);
    EXPECT_EQ(quiet.count("was added to layer"), 2);
}

// The author of a level can reorder its layers.
TEST_F(ElementEngineTest, LayersMoveWithAllThatIsInThem)
{
    const auto fish = add({0, 0}, 1);
    // The caller now owns the layer with all its elements, which the engine no longer finds. They
    // come back together with the layer.
    std::unique_ptr<Layer> taken = engine().removeLayer(1);
    EXPECT_EQ(engine().getNumLayers(), 2);
    EXPECT_EQ(engine().findElementLayer(fish.get()), -1);
    engine().addLayer(2, std::move(taken));
    EXPECT_EQ(engine().findElementLayer(fish.get()), 2);

    // Three layers end at number 2, so there is nothing to remove and the result is null.
    EXPECT_EQ(engine().removeLayer(3), nullptr);
    // Moving a layer must not clear its elements, as they live on. Deleting it does.
    EXPECT_EQ(fish->timesCleared, 0);
    engine().deleteLayer(2);
    EXPECT_EQ(fish->timesCleared, 1);
}

// Neither the game nor the level editor asks for what is at a point, but the engine can tell.
TEST_F(ElementEngineTest, FindsWhatIsAtAPointInAllLayers)
{
    constexpr double radius = 5;
    const auto under = add({0, 0}, 0);
    // This one is exactly 5 units away, as 3, 4 and 5 form a right triangle. The fish at 20 is out
    // of reach.
    const auto here = add({3, 4}, 1);
    add({20, 0}, 1);
    ElementEngine::Elements found;
    engine().getElementsAtAllLayers({0, 0}, radius, true, found);
    // The results follow the order of the layers, and a test that compares lists relies on it.
    EXPECT_EQ(found, (ElementEngine::Elements{under, here}));
}

// Neither the game nor the level editor removes anything by its place, but the engine can.
TEST_F(ElementEngineTest, RemovesWhatIsAtAPointOfOneLayerOnly)
{
    constexpr int layer = 1, missingLayer = 7;
    constexpr double radius = 5;
    add({0, 0}, 0);
    const auto here = add({3, 4}, layer);
    add({20, 0}, layer);
    ElementEngine::Elements removed;
    engine().removeElementsAt({0, 0}, layer, radius, removed);
    // A layer that doesn't exist is ignored. The list of removed elements is added to and not
    // cleared, so it still holds the one from the call before.
    engine().removeElementsAt({0, 0}, missingLayer, radius, removed);
    EXPECT_EQ(removed, ElementEngine::Elements{here});
    // The fish in layer 0 remains although it is at the very point, and so does the one at 20.
    EXPECT_EQ(engine().getNumElements(), 2);
    // Even a radius of 0 meets a fish at its own place. It was the last of its layer, whose tree
    // must now be pruned.
    engine().removeElementsAt({20, 0}, layer, 0, removed);
    EXPECT_TRUE(engine().getLayer(layer)->noEmptyLeafQuadtree());
}

TEST_F(ElementEngineTest, ADistantLayerMovesByHalfOfTheCamerasWay)
{
    const auto distant = add({300, 0}, 0);
    const auto near = add({0, 0}, 1);
    engine().getLayer(0)->setParallax(0.5, 0.5);
    SpriteCamera camera;
    // Checks the drawing and the listing together, since both must apply the layer's parallax in
    // the same way.
    const auto expectSeen = [&](const std::shared_ptr<Fish>& seen,
                                const std::shared_ptr<Fish>& hidden) {
        seen->timesDrawn = hidden->timesDrawn = 0;
        engine().draw(camera, display, {});
        EXPECT_EQ(seen->timesDrawn, 1);
        EXPECT_EQ(hidden->timesDrawn, 0);
        ElementEngine::Elements listed;
        engine().getSortedElementsCam(camera, display, listed);
        EXPECT_EQ(listed, ElementEngine::Elements{seen}) << "the camera lists what it doesn't draw";
    };
    expectSeen(near, distant); // from -100 to 100
    // The distant layer shifts by 500 x 0.5 = 250, which brings x 300 into its view. The near one
    // shifts by the full 500 and loses the fish at 0.
    camera.setPos({500, 0});
    expectSeen(distant, near); // in its layer, from 150 to 350
}

// Beside a sub-level, the editor can show the creatures that come along to it from earlier ones.
TEST_F(ElementEngineTest, DrawsTheCreaturesThatComeAlongSoManySubLevels)
{
    const auto fish = add({0, 0});
    fish->transferLevels = 1;
    engine().drawTransfers(1, {}, display);
    EXPECT_EQ(fish->timesDrawn, 1);
    // The count isn't reset, so it stays at 1 if this call draws nothing.
    engine().drawTransfers(2, {}, display);
    EXPECT_EQ(fish->timesDrawn, 1) << "drew one that doesn't come along so far";
    fish->isLeaving = true;
    engine().drawTransfers(1, {}, display);
    EXPECT_EQ(fish->timesDrawn, 1) << "drew one that has left the level";
}

TEST_F(ElementEngineTest, EveryElementTakesPartInEachStepOfLoading)
{
    struct Listener : Fish {
        void initPostLoadVars(bool editing) override { heard += editing ? "editor " : "play "; }
        void postAddElement() override { heard += "added "; }
        void setNeededImages() override { heard += "images "; }
        bool setNeededSounds() override
        {
            heard += "sounds ";
            return true;
        }
        void initActiveVisualRep() override { heard += "look "; }
        std::string heard;
    };
    std::vector<std::shared_ptr<Listener>> listeners;
    for (int layer = 0; layer < 3; ++layer) {
        listeners.push_back(std::make_shared<Listener>());
        // Static elements are filed apart, so one of them shows that each step of loading visits
        // them too.
        listeners.back()->isStatic = layer == 1; // in another tree
        engine().addElement(listeners.back(), layer);
    }
    level.initPostLoadVars(true);
    level.initPostLoadVars(false);
    // Adding an element has already called postAddElement() once, so "added" is heard first and
    // again after the two calls for editing and play.
    level.initPostAddElement();
    level.setNeededImages();
    level.setNeededSounds();
    level.initEntityVisualReps();
    for (const auto& listener : listeners)
        EXPECT_EQ(listener->heard, "added editor play added images sounds look ");
}

// Of the three layers, the middle one is hidden in the editor.
TEST_F(ElementEngineTest, TheEditorsSelectionTakesWhatItMeetsInTheLayersThatAreShown)
{
    const auto first = add({0, 0}, 0);
    add({0, 0}, 1);
    const auto third = add({30, 30}, 2);
    add({60, 60}, 2);
    ElementEngine::Elements found;
    std::vector<int> layers;
    // The corners come in reverse, as when an author drags the selection up and to the left. The
    // area ends at 40, so the fish at 60 stays out, and the mask leaves out layer 1.
    engine().getVisualIntersecting(40, 40, -10, -10, found, layers, {true, false, true});
    EXPECT_EQ(found, (ElementEngine::Elements{first, third}));
    // The list of layers runs parallel to the list of elements.
    EXPECT_EQ(layers, (std::vector{0, 2}));
}

TEST_F(ElementEngineTest, DrawsWhatReachesIntoTheViewFromAnySide)
{
    // Each of the four lies 4 units outside and reaches 1 unit into the view from its side.
    std::vector<std::shared_ptr<Fish>> school;
    for (const Vector2d& pos : {Vector2d(-104, 0), {104, 0}, {0, -54}, {0, 54}})
        school.push_back(add(pos));
    engine().draw({}, display, {});
    for (const auto& fish : school)
        EXPECT_EQ(fish->timesDrawn, 1) << fish->pos.x << ", " << fish->pos.y;
}

namespace {

// Six layers with one element each, named by the number of its layer.
class LayerDrawingTest : public ElementEngineTest {
protected:
    // Adds three layers to those of the base fixture. Unsorted layers draw no shadows, so each
    // layer appears as one number.
    LayerDrawingTest()
    {
        for (int i = 0; i < 6; ++i) {
            if (i >= engine().getNumLayers())
                engine().addLayer();
            engine().getLayer(i)->setSortedDraw(false); // no shadows
            engine().addElement(std::make_shared<Marker>(std::to_string(i)), i);
        }
        level.setDrawFarBackWaterAfterLayer(0);
        level.setDrawBackWaterAfterLayer(1);
        level.setDrawFrontWaterAfterLayer(4);
    }
    // The switches are global, and a test here changes them, so they are reset for the tests that
    // follow.
    ~LayerDrawingTest() override { developerSwitches = {}; }

    SpriteCamera camera;
    TransferLevelInfo transfer;
};

}

TEST_F(LayerDrawingTest, TheWaterLiesBetweenTheLayersThatTheLevelNames)
{
    // Each water comes right after the layer that it names. After layer 4, the arrows, drops and
    // particles are drawn before the front water, and only layer 5 covers it.
    EXPECT_EQ(drawn([&] { engine().draw(camera, display, transfer); }),
              "sky 0 far 1 back 2 3 4 arrows drops particles front 5 ");
}

TEST_F(LayerDrawingTest, TheFarWaterIsNeverInFrontOfTheBackWater)
{
    // The back water is meant to follow layer 1, but it waits until the far water has been drawn
    // after layer 2.
    level.setDrawFarBackWaterAfterLayer(2);
    EXPECT_EQ(drawn([&] { engine().draw(camera, display, transfer); }),
              "sky 0 1 2 far back 3 4 arrows drops particles front 5 ");
}

TEST_F(LayerDrawingTest, ALayerCanBeDrawnAboveAllOthers)
{
    // The layer leaves its place among the others and comes last, even after the front water.
    engine().getLayer(2)->setDrawAbove(true);
    EXPECT_EQ(drawn([&] { engine().draw(camera, display, transfer); }),
              "sky 0 far 1 back 3 4 arrows drops particles front 5 2 ");
}

TEST_F(LayerDrawingTest, TheEditorCanShowSomeLayersOnly)
{
    engine().getLayer(2)->setDrawAbove(true);
    // The mask is shorter than the number of layers, and those beyond its end count as hidden.
    // Water is drawn in its place even if the layers around it are hidden. Layer 2 appears only in
    // the second call, because it is drawn above the others.
    const ElementEngine::LayerMask mask = {true, false, true};
    EXPECT_EQ(drawn([&] { engine().drawDontDrawAboveLayers(camera, display, transfer, &mask); }),
              "sky 0 far back arrows drops particles front ");
    EXPECT_EQ(drawn([&] { engine().drawDrawAboveLayers(camera, display, transfer, &mask); }), "2 ");
}

TEST_F(LayerDrawingTest, TheEditorCanDrawElementsItself)
{
    ElementEngine::Elements all;
    engine().getAllElements(all);
    // The camera carries the list of elements to leave out, so sky and water are still drawn.
    camera.addDontDrawElements(all);
    EXPECT_EQ(drawn([&] { engine().draw(camera, display, transfer); }),
              "sky far back arrows drops particles front ");
}

TEST_F(LayerDrawingTest, TheEditorShowsWaterOnlyWhenAsked)
{
    camera.setIsLevelEditor(true);
    EXPECT_EQ(drawn([&] { engine().drawWaveFront(camera, transfer); }), "");
    developerSwitches.showEditorWater = true;
    EXPECT_EQ(drawn([&] { engine().drawWaveFront(camera, transfer); }), "drops particles front ");
}

TEST_F(LayerDrawingTest, TheLevelBeingLeftShowsNoParticles)
{
    // Together these two values describe the level that the player is leaving. Drops and front
    // water remain.
    transfer.active = true;
    transfer.isCurrentLevel = false;
    EXPECT_EQ(drawn([&] { engine().drawWaveFront(camera, transfer); }), "drops front ");
}

TEST_F(ElementEngineTest, ASortedLayerDrawsByPriorityAndShadowsFirst)
{
    const auto add = [&](const char* name, int priority, bool isStatic) {
        const auto marker = std::make_shared<Marker>(name);
        marker->setDrawPriority(priority);
        // Static elements come from another tree, so this one shows that both trees are merged
        // before they are sorted.
        marker->isStatic = isStatic;
        engine().addElement(marker, 0);
        return marker;
    };
    add("front", 3, false);
    add("back", -1, false);
    add("middle", 2, true);
    add("gone", 1, false)->isLeaving = true;

    const SpriteCamera camera;
    const auto draw = [&] { engine().getLayer(0)->draw(camera, display, {}); };
    // All shadows come before the first element, so none falls on a neighbour. The order is -1, 2,
    // 3, and the element that is leaving is skipped.
    EXPECT_EQ(drawn(draw), "back' middle' front' back middle front ");
    engine().getLayer(0)->setSortedDraw(false);
    // Without sorting, priorities and shadows don't count, the leaving element is still drawn, and
    // the static one comes after the others although it was added before "gone".
    EXPECT_EQ(drawn(draw), "front back gone middle ") << "as they are filed, to the last";
}

namespace {

// Looks around from the middle layer.
class SearchTest : public ElementEngineTest {
protected:
    // The base fixture has already made the layers when this runs. It must be declared before the
    // searcher, which takes its pointer.
    const std::shared_ptr<Fish> self = add({0, 0}, 1);
    Searcher searcher{self.get()};
};

// Stands still and looks to the right, 250 units beyond its edge for each second.
class ObstacleTest : public SearchTest {
protected:
    ObstacleTest()
    {
        self->side = 100;
        self->area = 1000;
        self->directedTravel = true;
        // The body is made after the size has been set, so that it has the new width.
        self->createB2Body();
        searcher.maxSpeed = 5;
    }

    std::shared_ptr<Element> lookAhead(double seconds = 1)
    {
        return engine().intersectFuture(searcher, seconds, 0).element;
    }
};

}

TEST_F(SearchTest, FindsTheClosestInAnyLayer)
{
    const auto far = add({100, 0}, 0);
    const auto near = add({60, 0}, 2);
    EXPECT_EQ(engine().getClosestEntity(searcher, 500, false), near);
    EXPECT_EQ(engine().getClosestEntityWithArea(searcher, 500, level, 1000), near);
    EXPECT_EQ(engine().getClosestEntity(searcher, 30, false), nullptr) << "beyond its reach";
    // The searcher can reject a candidate, and the search must then go on to the next one instead
    // of ending without a result.
    searcher.refused = near.get();
    EXPECT_EQ(engine().getClosestEntity(searcher, 500, false), far);
}

TEST_F(SearchTest, ALargeOneMeasuresFromItsEdge)
{
    const auto distant = add({1060, 0});
    // Its edge is now at 1000, so the gap to the other fish is at most 60. Measured from its
    // centre, the distance of 1060 would exceed the reach of 100.
    self->side = 2000;
    EXPECT_EQ(engine().getClosestEntity(searcher, 100, false), distant);
}

TEST_F(SearchTest, FindsWhatAFingerTouches)
{
    self->area = 150;
    const auto touched = add({100, 0}, 0);
    add({60, 0}, 2);
    // The finger is 10 units from the fish at 100 and about 41 from the one at 60, which is closer
    // to the searcher but out of the finger's reach.
    EXPECT_EQ(engine().getClosestTouch(searcher, {100, 10}, 20), touched);
}

// Emitters look for room like this.
TEST_F(SearchTest, FindsAllWithinARadius)
{
    const auto right = add({100, 0}, 0);
    const auto left = add({60, 0}, 2);
    std::vector<LevelEntity*> around;
    // The circle covers x from 64 to 96. The centres, 20 units away, are outside, but the fish
    // reach to 65 and from 95, so both are found.
    engine().getEntitiesInRadius({80, 0}, 16, 1000, around);
    EXPECT_EQ(around, (std::vector<LevelEntity*>{right.get(), left.get()}));
}

TEST_F(ObstacleTest, MeetsTheNearestObstacleInItsWholeWidth)
{
    const auto centre = add({300, 0}, 1);
    // It covers y from 43 to 53, and the searcher's half width is 50, so they would touch. Its
    // near edge at 245 comes before the one at 295 in the middle. The fish at y 150 is well clear
    // of the path.
    const auto side = add({250, 48}, 2);
    add({250, 150}, 0);
    EXPECT_EQ(lookAhead(), side) << "it would graze this one";
    searcher.refused = side.get();
    EXPECT_EQ(lookAhead(), centre);
    // In a tenth of a second it looks only to about 50 + 25 = 75.
    EXPECT_EQ(lookAhead(0.1), nullptr) << "it looks too far";
}

// The player's creature opens its mouth for this prey.
TEST_F(ObstacleTest, FindsTheLargestPreyThatItCanEat)
{
    const auto near = add({250, 0}, 2);
    const auto far = add({300, 0}, 1);
    const auto find = [&](double nearArea, double farArea) {
        near->area = nearArea;
        far->area = farArea;
        return engine().intersectFutureLargestEdible(searcher, 1, 0);
    };
    // The larger prey wins although it is farther away.
    EXPECT_EQ(find(100, 500), far);
    EXPECT_EQ(find(500, 100), near);
    EXPECT_EQ(find(100, self->area), near) << "it can't eat one of its own size";
}

TEST_F(ObstacleTest, WhoeverDriftsLooksWhereItDrifts)
{
    add({300, 0});
    const auto behind = add({-100, 0});
    // Without directed travel, the velocity decides where to look, so the fish at 300 in front is
    // not considered.
    self->directedTravel = false;
    self->body->SetLinearVelocity({-10, 0});
    EXPECT_EQ(lookAhead(), behind);
}

// A safeguard: in play, whoever looks ahead has a body.
TEST_F(ObstacleTest, NeedsABody)
{
    add({300, 0});
    self->body.reset();
    EXPECT_EQ(lookAhead(), nullptr);
}

// Physics reports what a ray meets in no order, and some of it doesn't count.
TEST_F(ElementEngineTest, TheNearestObstacleIsFoundAmongMany)
{
    struct Picky : Searcher {
        using Searcher::Searcher;
        // The cast relies on everything in this engine being a Fish.
        bool affectElement(Element& candidate) override
        {
            return static_cast<Fish&>(candidate).area > 500;
        }
    };
    const auto self = add({0, 0});
    self->directedTravel = true;
    // The fixed seed makes a failure repeatable.
    std::mt19937 random(2);
    std::vector<double> places(40);
    std::iota(places.begin(), places.end(), 1);
    std::ranges::shuffle(places, random);
    std::vector<std::shared_ptr<Fish>> row;
    // The fish stand at x from 30 to 1200 but are added in shuffled order, so that neither their
    // order in the tree nor that of the physics bodies follows the distance.
    for (const double place : places)
        row.push_back(add({place * 30, 0}));
    // Sorted by place, the row yields the expected result with a plain search from its start.
    std::ranges::sort(row, {}, [](const auto& fish) { return fish->pos.x; });

    Picky searcher(self.get());
    for (int round = 0; round < 20; ++round) {
        // The areas run from 0 to 999, so about half of the fish count in each round, and the
        // nearest of them changes.
        for (const auto& fish : row)
            fish->area = random() % 1000;
        const auto nearest =
            std::ranges::find_if(row, [](const auto& fish) { return fish->area > 500; });
        // The ray meets the near edge of the fish, 5 units before its centre.
        EXPECT_NEAR(engine().intersectFuture(searcher, 1, 2000).point.x, (*nearest)->pos.x - 5,
                    0.1);
    }
}
