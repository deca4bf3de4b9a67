/*
 * Checks how a camera moves and zooms, and how a view made from it maps the level onto the
 * display. The fixture starts with a camera at (1000, 500) and a zoom of 2 units a pixel; tests
 * change it, call update for one step, and build a new view to see the result. Zoom, speed and
 * position carry over from one update to the next, so many expected numbers depend on the steps
 * before them.
 */
#include "core/Display.h"
#include "graphics/SpriteCamera.h"
#include "graphics/SpriteToScreen.h"
#include "profile/DeveloperSwitches.h"
#include "profile/Options.h"
#include "support/GameStep.h"

#include <gtest/gtest.h>

#include <cmath>

using BGUI::Vector2d;

// Only the addresses of elements are used here, so an empty type is enough. Inside the unnamed
// namespace it would be a different type.
class Element {};

namespace {

class ViewsTest : public testing::Test {
protected:
    ViewsTest()
    {
        Options::instance().setGameWidth(800);
        Options::instance().setGameHeight(600);
        camera.setPos({1000, 500});
        camera.setZoom(2);
        camera.setDesiredZoom(2);
    }
    // Both are globals that outlive the fixture, and a notch or screen size left behind would
    // change the results of later tests.
    ~ViewsTest() override
    {
        BGUI::display = {};
        developerSwitches.simulatedScreenSize = 0;
    }

    // Builds the view from the camera as it is now, so call it again after the camera has changed.
    SpriteToScreen look(double parallax = 1, bool horizonLocked = false)
    {
        SpriteToScreen view;
        view.setToCamera(camera, parallax, parallax, 0, 0, 800, 600, horizonLocked, {});
        return view;
    }

    // In a level so large that no edge matters.
    void update(const std::array<double, 4>* box = nullptr)
    {
        constexpr double far = 1e6;
        const std::array<double, 4> b = box ? *box : std::array<double, 4>{};
        // Without a box the four zeros are just fillers, as the flag before them is false. The
        // last two arguments are the index of the camera and the number of players.
        camera.update(-far, far, -far, far, box != nullptr, b[0], b[1], b[2], b[3], 0, 1);
    }

    const support::GameStep step{0.016};
    SpriteCamera camera;
};

}

// The display of 800 x 600 pixels shows 1600 x 1200 units of the level.
TEST_F(ViewsTest, MapsTheLevelOntoTheDisplayAndBack)
{
    const SpriteToScreen view = look();
    // Half the display is 400 pixels or 800 units, so the view begins at 1000 - 800 = 200. Level x
    // = 1000 is then at (1000 - 200) / 2 = 400 pixels.
    EXPECT_EQ(view.getSpriteLeft(), 200);
    EXPECT_EQ(view.getSpriteRight(), 1800);
    EXPECT_EQ(view.getSpriteTop(), -100);
    EXPECT_EQ(view.getSpriteBottom(), 1100);
    EXPECT_EQ(view.spriteToScreenX(1000), 400);
    EXPECT_EQ(view.spriteToScreenWidth(10), 5);
    EXPECT_EQ(view.screenToSpriteY(0), -100);
    for (const Vector2d& point : {Vector2d(1000, 500), Vector2d(200, -100), Vector2d(1234, 777)}) {
        const Vector2d byMatrix = view.getMatrix() * point;
        EXPECT_NEAR(byMatrix.x, view.spriteToScreenX(point.x), 1e-9);
        EXPECT_NEAR(byMatrix.y, view.spriteToScreenY(point.y), 1e-9);
        EXPECT_NEAR(view.screenToSpriteX(byMatrix.x), point.x, 1e-9);
    }
}

TEST_F(ViewsTest, ADistantLayerFollowsTheCameraOnlyHalfWay)
{
    const SpriteToScreen distant = look(0.5);
    EXPECT_EQ(distant.getSpriteLeft(), 1000 / 2 - 1600 / 2);
    EXPECT_EQ(distant.getSpriteBottom(), 500 / 2 + 1200 / 2);
}

// With two players, each has a part of the screen.
TEST_F(ViewsTest, AViewMayBeginInTheMiddleOfTheScreen)
{
    SpriteToScreen moved;
    EXPECT_EQ(moved.spriteToScreenX(7), 7);
    moved.setToCamera(camera, 1, 1, 100, 50, 400, 300, false, {});
    EXPECT_EQ(moved.spriteToScreenX(moved.getSpriteLeft()), 100);
    EXPECT_EQ(moved.screenToSpriteY(50), moved.getSpriteTop());
}

TEST_F(ViewsTest, AViewWithoutASizeStillHasAPlaceForEachPixel)
{
    SpriteToScreen flat;
    flat.set(5, 5, 5, 5, 0, 0, 0, 0);
    // Both sizes are zero, and a plain division of one by the other would give no finite number.
    EXPECT_TRUE(std::isfinite(flat.screenToSpriteX(3)));
}

TEST_F(ViewsTest, AHorizonLockedViewFollowsTheWaterline)
{
    class Sea : public ViewedLevel {
    public:
        double getHorizonY(const BGUI::Matrix2d& view, const TransferLevelInfo&) const override
        {
            EXPECT_EQ((view * Vector2d(1000, 500)).y, 300); // as it is without the lock
            return 40;
        }
    } sea;

    EXPECT_EQ(look(1, true).getSpriteTop(), -100); // no level, no horizon
    camera.setLevel(&sea);
    const SpriteToScreen view = look(1, true);
    // The horizon of 40 is taken off the top, -100 - 40 = -140, so level y = 460 now appears at
    // pixel 300, where 500 was before. The horizontal place stays.
    EXPECT_EQ(view.getSpriteTop(), -140);
    EXPECT_EQ(view.getSpriteLeft(), 200);
    EXPECT_EQ((view.getMatrix() * Vector2d(1000, 460)).y, 300);

    struct Hills {
        double getParallaxX() const { return 0.5; }
        double getParallaxY() const { return 1; }
        bool getHorizonLocked() const { return true; }
    };
    SpriteToScreen hills;
    // A layer can be of any type with these three getters. Half the parallax gives 1000 / 2 - 800
    // = -300 on the left, while the top follows the horizon as above.
    hills.setToCameraLayer(camera, Hills(), 0, 0, 800, 600, {});
    EXPECT_EQ(Vector2d(hills.getSpriteLeft(), hills.getSpriteTop()), Vector2d(-300, -140));
}

// The level editor leaves out what is being moved, and draws the moved copy instead.
TEST_F(ViewsTest, ACameraCanLeaveOutSomeElements)
{
    const auto hidden = std::make_shared<Element>();
    const Element shown;
    EXPECT_TRUE(look().shouldDrawElement(hidden.get()));
    // The same element twice does no harm, and one clear removes it.
    camera.addDontDrawElements({hidden, hidden});
    EXPECT_FALSE(look().shouldDrawElement(hidden.get()));
    EXPECT_TRUE(look().shouldDrawElement(&shown));
    camera.clearDontDrawElements();
    EXPECT_TRUE(look().shouldDrawElement(hidden.get()));
}

TEST_F(ViewsTest, TheZoomSettlesOnItsGoalWithoutPassingIt)
{
    constexpr double unseen = 0.001; // less than a pixel at the edge of the view
    for (const double goal : {3.0, 1.5}) {
        camera.setDesiredZoom(goal);
        const double start = camera.getZoom();
        update();
        EXPECT_NE(camera.getZoomVel(), 0);
        EXPECT_EQ(camera.getZoomingIn(), goal < start);
        for (int i = 0; i < 1000; ++i) {
            update();
            // The second goal starts from the first, so the zoom goes out from 2 to 3 and then in
            // from 3 to 1.5. At 400 pixels from the middle, a difference of 0.001 is 0.4 units,
            // about a quarter of a pixel at a zoom of 1.5.
            EXPECT_LE(std::min(start, goal), camera.getZoom() + unseen);
            EXPECT_GE(std::max(start, goal), camera.getZoom() - unseen);
        }
        EXPECT_EQ(camera.getZoom(), goal);
        EXPECT_EQ(camera.getZoomVel(), 0);
    }

    constexpr double farTooFast = 100;
    camera.setZoomVel(farTooFast);
    update();
    // At full speed one step would add 100 x 0.016 = 1.6. Less than half of that is allowed.
    EXPECT_LT(camera.getZoom(), 1.5 + farTooFast * 0.016 / 2) << "it zooms at any speed";
}

TEST_F(ViewsTest, TheZoomNeverReachesZero)
{
    camera.setDesiredZoom(-1);
    for (int i = 0; i < 1000; ++i)
        update();
    EXPECT_GT(camera.getZoom(), 0);
    camera.setZoom(0);
    EXPECT_GT(camera.getZoom(), 0);
}

// Two players who share a view part quickly, and none of them may be out of sight.
TEST_F(ViewsTest, TheZoomTurnsRoundFasterForTwoPlayersInOneView)
{
    constexpr int onePlayer = 0, twoPlayers = 1;
    for (const double goal : {1.0, 3.0}) {
        const double away = goal < 2 ? 1 : -1;
        // Sets everything anew on each call, so the calls can be compared. The zoom starts at
        // speed 1 away from its goal, and getZoomingIn already tells the direction of the goal,
        // not that of the movement.
        const auto speedAfterAStep = [&](int type) {
            camera.setZoom(2);
            camera.setZoomType(type);
            camera.setDesiredZoom(goal);
            camera.setZoomVel(away);
            update();
            EXPECT_EQ(camera.getZoomingIn(), goal < 2);
            return std::abs(camera.getZoomVel());
        };
        EXPECT_LT(speedAfterAStep(onePlayer), 1) << "it doesn't slow down";
        EXPECT_LT(speedAfterAStep(twoPlayers), speedAfterAStep(onePlayer));
    }
}

// It changes for a while when the player comes into the next part of a level.
TEST_F(ViewsTest, TheZoomGoesBackToItsUsualSpeed)
{
    camera.setZoomType(0); // for one player
    const double usual = camera.getZoomOutAccel();
    camera.setZoomOutAccel(5);
    camera.resetZoomOutAccel();
    EXPECT_EQ(camera.getZoomOutAccel(), usual);
}

TEST_F(ViewsTest, SlowsDownBeforeTheLevelsEdgeAndStaysInside)
{
    // The view begins at 200, close to the edge at 100.
    camera.setVel({-50000, 50000});
    camera.update(100, 5000, -5000, 5000, false, 0, 0, 0, 0, 0, 1);
    // Both speeds start equal, but only the left edge is near. Comparing x with y leaves out the
    // slowing that happens without an edge.
    EXPECT_LT(std::abs(camera.getVel().x), 0.8 * camera.getVel().y);
    EXPECT_LT(look().getSpriteLeft(), 200);
    EXPECT_GE(look().getSpriteLeft(), 100);

    // Without a speed, only the limits can move the camera back inside.
    camera.setVel({});
    camera.setPos({-9000, 0});
    camera.update(100, 5000, -5000, 5000, false, 0, 0, 0, 0, 0, 1);
    EXPECT_EQ(look().getSpriteLeft(), 100);
    camera.setPos({9000, 9000});
    camera.update(100, 5000, -5000, 5000, false, 0, 0, 0, 0, 0, 1);
    EXPECT_EQ(look().getSpriteRight(), 5000);
    EXPECT_EQ(look().getSpriteBottom(), 5000);
}

TEST_F(ViewsTest, TheCameraZoomsInUntilASmallLevelFillsTheView)
{
    // The narrower fit decides: 800 units on 800 pixels allow a zoom of 1, while the height would
    // allow 1200 / 600 = 2. Below it is 480 / 960 = 0.5. One update is enough, without a gradual
    // change.
    camera.update(0, 800, 0, 1200, false, 0, 0, 0, 0, 0, 1);
    EXPECT_EQ(camera.getZoom(), 1);
    developerSwitches.simulatedScreenSize = 7; // 960 x 640
    camera.update(0, 480, 0, 1200, false, 0, 0, 0, 0, 0, 1);
    EXPECT_EQ(camera.getZoom(), 0.5);
}

// The boxes are left, right, top and bottom. The view reaches from 200 to 1800 and from -100 to 1100.
TEST_F(ViewsTest, KeepsTheFollowedCreatureInView)
{
    const std::array<double, 4> beyondTheCorner = {1700, 1850, 1000, 1120};
    update(&beyondTheCorner);
    // The box sticks out by 50 on the right and 20 at the bottom, and the camera moves by just
    // that much.
    EXPECT_EQ(camera.getPos(), Vector2d(1050, 520));

    const std::array<double, 4> wider = {150, 2000, 0, 10}; // than the view, by 100 and 150
    update(&wider);
    // The corrections for both sides add up, 1050 - 100 + 150 = 1100, so a box that is too wide
    // isn't centred.
    EXPECT_EQ(camera.getPos(), Vector2d(1100, 520));

    const std::array<double, 4> above = {1000, 1010, -150, 0};
    update(&above);
    EXPECT_EQ(camera.getPos(), Vector2d(1100, 450));
}

// So that a player at the edge isn't hidden by it.
TEST_F(ViewsTest, TheLevelsEdgeSlidesUnderANotch)
{
    BGUI::display.safeAreaRender = {10, 20, 30, 40}; // left, top, right, bottom
    const struct {
        int camera, players;
        Vector2d topLeft;
    } cases[] = {
        {0, 1, {-20, -40}}, // 2 units a pixel
        {0, 2, {-40, 0}},
        {1, 2, {-80, 0}},
    };
    for (const auto& c : cases) {
        camera.setPos({-5000, -5000});
        camera.update(0, 9000, 0, 9000, false, 0, 0, 0, 0, c.camera, c.players);
        EXPECT_EQ(Vector2d(look().getSpriteLeft(), look().getSpriteTop()), c.topLeft);
    }
}

TEST_F(ViewsTest, ACameraOnItsWayTakesNoOtherDestination)
{
    EXPECT_TRUE(camera.panCameraTo({1, 2}, true, 10));
    // The refused call must not touch the destination either, which the position (1, 2) below
    // proves.
    EXPECT_FALSE(camera.panCameraTo({3, 4}, true, 10));
    camera.moveCameraToDest();
    EXPECT_EQ(camera.getPos(), Vector2d(1, 2));
    camera.stopCameraPan();
    EXPECT_FALSE(camera.isPanning());
}
