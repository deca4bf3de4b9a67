/*
 * Plays small levels built in code and checks two kinds of arrow: the helper arrow that leads the
 * player to food, and the tutorial arrows laid along a way. A test starts a level through its
 * fixture, lets game time pass so that fades can settle, and then asks the arrow for its state or
 * measures its pixels. The measuring helpers draw the arrows alone and read the finished frame, so
 * drawing has to come before counting.
 */
#include "play/PlayFixture.h"

#include "scripting/ScriptableEntities.h"
#include "support/RunLua.h"

using BGUI::ClipRect;
using BGUI::Vector2d;

namespace {

// A pixel is lit when its three channels add up to more than 60: {20, 20, 20} is still dark, {21,
// 20, 20} is lit.
int countLit(const std::vector<support::Pixel>& pixels)
{
    return static_cast<int>(std::ranges::count_if(
        pixels, [](const support::Pixel& p) { return p[0] + p[1] + p[2] > 60; }));
}

class HelperArrowTest : public PlayFixture {
protected:
    // Only the fish are food: the octopus bites whatever is smaller, and nobody eats a missile.
    void startBetweenTwoFish()
    {
        support::TestLevel level("two");
        addPond(level, "two1a");
        level.addEntity("octopus_anemone1", {0, 650}, 8000);
        level.addEntity("missile_base", {0, 420}, foodArea);
        level.addEntity(food, {100, 500}, foodArea).setScriptableName("near");
        level.addEntity(food, {-250, 500}, foodArea).setScriptableName("far");
        level.save();
        ASSERT_TRUE(game.startLevel("two"));
        // Gives the arrow time to choose a target and to appear fully: a test expects a fade of 1
        // right after this.
        game.wait(0.4);
    }

    void startBelowAFish()
    {
        support::TestLevel level("above");
        addPond(level, "above1a");
        level.addEntity(food, mealPos, foodArea).setScriptableName("meal");
        level.save();
        ASSERT_TRUE(game.startLevel("above"));
        game.wait(0.4);
    }

    const HelperArrow& arrow() { return *game.window().getEntityHelperArrow(game.player()); }
    // Returns an empty string while the arrow shows no target, so a comparison with a name fails
    // without touching a null pointer.
    std::string target()
    {
        const ElementEntity* const shown = arrow().getShownTarget();
        return shown ? shown->getScriptableName() : "";
    }

    // Draws only the arrow and the frame around its meal, and returns the area of what is near a point.
    ClipRect drawNear(const Vector2d& point)
    {
        // Draws a temporary copy: whatever draw() changes in its own members is lost with it, and
        // the game's arrow can stay const.
        support::drawFrame(game.headless, [this] {
            HelperArrow(arrow()).draw(game.window().getCameras().getView(0));
        });
        // The arrow and the frame are in the same picture. The circle of 100 pixels picks the one
        // that belongs to the point.
        const Vector2d middle = game.toScreen(point);
        return game.areaWhere([&](int x, int y) {
            return (Vector2d(x, y) - middle).getR() < 100 &&
                   countLit({game.headless.pixel(x, y)}) > 0;
        });
    }

    // Straight above the start, as y grows downwards. The arrow therefore points up, and its upper
    // and lower halves can be compared.
    static constexpr Vector2d mealPos = start - Vector2d(0, 250);
};

class TutorialArrowTest : public PlayFixture {
protected:
    static constexpr double height = 700; // of all ways

    TutorialArrowTest() { startPond(); }

    // Lays a horizontal way under a fixed name, by which the tests also remove the arrow and look
    // for it.
    void lay(double from, double to)
    {
        arrows.layTutArrow("way", pathBetween({from, height}, {to, height}));
    }

    // Draws only the arrows, and returns their greatest width in a part of their way, in pixels.
    int widthBetween(double left, double right)
    {
        support::drawFrame(game.headless,
                           [&] { arrows.draw(game.window().getCameras().getView(0), 0); });
        int greatest = 0;
        for (double x = left; x <= right; x += 5) {
            // On a horizontal way, the lit pixels of one column, a pixel wide and as high as the
            // screen, are the width of the arrow there. From 0 to 300 this measures 61 columns;
            // widthAt() measures a single one.
            const int column = static_cast<int>(game.toScreen({x, height}).x);
            greatest =
                std::max(greatest,
                         countLit(game.pixelsIn({column, 0, column + 1, game.device.size.height})));
        }
        return greatest;
    }
    int widthAt(double x) { return widthBetween(x, x); }

    // Returns how red a point of the level looks to a player, from 0 to 255.
    int redAt(const BGUI::Vector2d& point, int player)
    {
        const BGUI::Vector2d pixel = game.toScreen(point, player);
        return game.draw().pixel(static_cast<int>(pixel.x), static_cast<int>(pixel.y))[0];
    }

    // Bound before the constructor's body starts the pond, and still used after another level has
    // started. The engine must stay the same object all the while.
    TutArrowEngine& arrows = game.window().getTutArrowEngine();
};

}

TEST_F(HelperArrowTest, PointsToTheNearestFood)
{
    startBetweenTwoFish();
    EXPECT_EQ(target(), "near");
    ScriptableEntities::instance().getEntity("far")->setBodyTransform(start - Vector2d(70, 0), 0);
    game.wait(1);
    EXPECT_EQ(target(), "far") << "the arrow doesn't turn to a fish that has come nearer";
}

TEST_F(HelperArrowTest, FadesOutOnAMealBeforeItPointsToTheNext)
{
    startBetweenTwoFish();
    EXPECT_EQ(arrow().getFade(), 1);

    ScriptableEntities::instance().getEntity("near")->removeSelf();
    // Must end within the fade. Much later, the arrow would already show the next meal at full
    // strength.
    game.wait(0.08);
    EXPECT_EQ(target(), "near") << "the arrow jumps to the next meal";
    EXPECT_TRUE(0 < arrow().getFade() && arrow().getFade() < 1) << arrow().getFade();
    game.wait(1);
    EXPECT_EQ(target(), "far");
    EXPECT_EQ(arrow().getFade(), 1);
}

TEST_F(HelperArrowTest, ThePlayersEyesTurnToTheNextMealAtOnce)
{
    startBetweenTwoFish();
    ScriptableEntities::instance().getEntity("near")->removeSelf();
    game.wait(0.08);
    // The arrow itself still shows the old meal at this moment. Eyes that lingered where "near"
    // was would miss by 350 units, from 100 to -250.
    EXPECT_NEAR(arrow().getEyeBallTarget().x,
                ScriptableEntities::instance().getEntity("far")->getPos().x, 5);
}

TEST_F(HelperArrowTest, StandsBetweenThePlayerAndTheMealAndPointsThere)
{
    startBelowAFish();
    const ClipRect drawn = drawNear(game.player().getPos());
    // An empty area has no top above its bottom, so this has to hold before the bounds mean
    // anything.
    ASSERT_LT(drawn.top, drawn.bottom) << "there is no arrow";
    EXPECT_LT(drawn.bottom, game.toScreen(game.player().getPos()).y)
        << "the arrow is not on the side of the meal";

    EXPECT_LT(drawn.right - drawn.left, 60) << "the arrow is as large as the player";

    // The meal is above, so the tip is in the upper half and must light fewer pixels than the
    // lower half.
    const int middle = (drawn.top + drawn.bottom) / 2;
    EXPECT_LT(countLit(game.pixelsIn({drawn.left, drawn.top, drawn.right, middle})),
              countLit(game.pixelsIn({drawn.left, middle, drawn.right, drawn.bottom})))
        << "the arrow points backwards";
}

TEST_F(HelperArrowTest, HasTheColourOfTheMeal)
{
    startBelowAFish();
    // Each call sets the colour itself before it draws, so the two calls below may run in either
    // order.
    const auto redFor = [&](const BGUI::Colour& colour) {
        ScriptableEntities::instance().getEntity("meal")->setColour(colour);
        game.wait(0.1);
        return redIn(drawNear(game.player().getPos()));
    };
    EXPECT_LT(redFor({0, 1, 1, 1}), 0.9 * redFor({1, 0.5f, 0, 1}));
}

TEST_F(HelperArrowTest, AFrameSurroundsTheMeal)
{
    startBelowAFish();
    const ClipRect frame = drawNear(mealPos);
    const Vector2d meal = game.toScreen(mealPos);
    EXPECT_TRUE(frame.left < meal.x && meal.x < frame.right);
    EXPECT_TRUE(frame.top < meal.y && meal.y < frame.bottom);
}

TEST_F(HelperArrowTest, EachOfTwoPlayersSeesTheFrameAroundItsOwnMealOnly)
{
    support::TestLevel level("pair");
    level.addSubLevel("pair1a");
    level.addStart({-150, 500}, startArea).setMultiPlayer1(true);
    level.addStart({150, 500}, startArea).setMultiPlayer2(true);
    // Each meal is 150 units above its player's start and about 335 from the other's, so the
    // nearest food differs for the two players.
    level.addEntity(food, {-150, 350}, foodArea).setScriptableName("meal0");
    level.addEntity(food, {150, 350}, foodArea).setScriptableName("meal1");
    level.save();
    ASSERT_TRUE(game.startLevel("pair", 2));
    game.wait(0.4);
    game.draw();
    for (const int player : {0, 1})
        for (const int owner : {0, 1}) {
            const auto meal =
                ScriptableEntities::instance().getEntity("meal" + std::to_string(owner));
            const WorldBox frame = meal->getReticleLocalPos();
            // The box is relative to the entity, so its position is added before the corner is
            // looked up in this player's view.
            const Vector2d corner =
                game.toScreen(meal->getPos() + Vector2d(frame.left, frame.top), player);
            const int x = static_cast<int>(corner.x);
            const int y = static_cast<int>(corner.y);
            // Takes the greatest pixel of a square of 8 by 8, so that a line slightly beside the
            // rounded corner still counts.
            const int red = std::ranges::max(game.pixelsIn({x - 4, y - 4, x + 4, y + 4}))[0];
            EXPECT_EQ(red > 150, player == owner) << player << " sees the meal of " << owner;
        }
}

TEST_F(HelperArrowTest, GrowsFaintCloseToTheMeal)
{
    startBelowAFish();
    const auto brightest = [&] {
        const std::vector<support::Pixel> drawn = game.pixelsIn(drawNear(mealPos));
        // max() needs at least one pixel, so an area in which nothing was drawn counts as 0.
        return drawn.empty() ? 0 : std::ranges::max(drawn)[0];
    };
    // Has to be measured before the player moves from 250 units below the meal to 45.
    const int usual = brightest();
    game.player().setBodyTransform(mealPos + Vector2d(0, 45), 0);
    game.step();
    EXPECT_LT(brightest(), 0.6 * usual) << "the arrow covers what the player is about to eat";
}

TEST_F(TutorialArrowTest, ItsHeadIsAtTheEndOfTheWay)
{
    lay(-300, 300);
    game.wait(0.3);
    // The head is wider than the shaft, so the greatest width must be in the half where the way
    // ends.
    EXPECT_GT(widthBetween(0, 300), widthBetween(-300, 0));
}

TEST_F(TutorialArrowTest, AScriptPointsItsHeadToAPlace)
{
    // The last four numbers are the ends of the way that lay(-300, 300) describes.
    support::runLua("pointTutArrow('there', 0, -300, 700, 300, 700)");
    game.wait(0.3);
    EXPECT_GT(widthBetween(0, 300), widthBetween(-300, 0));
}

TEST_F(TutorialArrowTest, ALongWayDoesNotStretchItsHead)
{
    // The way is 2700 units long and x = 0 is 600 before its end. A head that took a quarter of
    // the way, 675 units, would already be wider there than the shaft at -300.
    lay(-2100, 600);
    game.wait(0.3);
    ASSERT_GT(widthAt(0), 0) << "there is no arrow";
    EXPECT_LT(widthAt(0), 1.2 * widthAt(-300)) << "the head begins too early";
}

TEST_F(TutorialArrowTest, FadesOutWhenItIsRemoved)
{
    lay(-300, 300);
    game.wait(0.3);
    arrows.removeTutArrow("way");
    game.step();
    EXPECT_GT(widthAt(0), 0) << "it vanishes at once";
    game.wait(1);
    EXPECT_FALSE(arrows.hasTutArrow("way"));
}

TEST_F(TutorialArrowTest, ComesBackWhenItIsLaidAgainAsItFades)
{
    lay(-300, 300);
    game.wait(0.3);
    arrows.removeTutArrow("way");
    // Short enough for the arrow to be still fading. The full second after it is laid again would
    // outlast that fade.
    game.wait(0.1);
    lay(-300, 300);
    game.wait(1);
    EXPECT_GT(widthAt(0), 0);
}

TEST_F(TutorialArrowTest, DoesNotFlicker)
{
    lay(-300, 300);
    game.wait(0.3);
    const int before = widthAt(0);
    ASSERT_GT(before, 0) << "there is no arrow";
    game.step();
    EXPECT_NEAR(widthAt(0), before, 3);
}

TEST_F(TutorialArrowTest, OneOfTwoPlayersSeesAnArrowThatIsMeantForIt)
{
    support::TestLevel level("pair");
    addPond(level, "pair1a");
    level.addStart({600, 500}, startArea).setMultiPlayer2(true);
    level.save();
    ASSERT_TRUE(game.startLevel("pair", 2));
    // The last argument is the player for whom the arrow is meant, counted from 0.
    arrows.layTutArrow("way", pathBetween({200, height}, {400, height}), 1);
    game.wait(0.4);
    // Compares the same place in both views, so the water behind it weighs equally on both sides.
    EXPECT_GT(redAt({220, height}, 1), redAt({220, height}, 0) + 50);
}
