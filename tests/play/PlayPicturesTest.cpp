#include "play/PlayFixture.h"

#include "support/Layout.h"

using BGUI::ClipRect;
using BGUI::Vector2d;

namespace {

// Draws every display and window of play. Set MORVIMARINE_PICTURES to look at them.
class PlayPicturesTest : public PlayFixture, public testing::WithParamInterface<support::Device> {
protected:
    // The level has the name of a built-in one, so that it has a timer and medals.
    PlayPicturesTest() : PlayFixture(GetParam())
    {
        support::TestLevel level("sink1part1");
        addPond(level, "first").triggerArea = 14000;
        level.addStart(start + Vector2d(150, 0), startArea, support::TestLevel::dolphin)
            .setMultiPlayer2(true);
        addPond(level, "second", 0.025).triggerArea = 30000;
        level.save();
    }

    ElementEntity& addToLevel(const std::string& definition, const Vector2d& pos, double area)
    {
        const auto entity = support::TestLevel::makeEntity(definition, area);
        Level& level = *game.window().getLevel();
        entity->setLevel(&level);
        entity->setPos(pos);
        level.getElementEngine()->addElement(entity, level.getCharacterLayerNum());
        return *entity;
    }

    void showTip(const char* key, const std::string& image = "")
    {
        tip.setTipText(text(key));
        tip.setTipImage(image);
        game.window().activateTipWindow();
        game.wait(0.5);
    }

    // Keeps a picture, and checks that no display, button or text covers another, and that windows stand
    // in the middle.
    void look(const std::string& name)
    {
        SCOPED_TRACE(name);
        game.keepPicture(name);
        for (const BGUI::Window* window : game.root().getChildren()) {
            if (!window->isVisible())
                continue;
            if (window == &game.window())
                support::checkParts(*window);
            else
                support::checkLayout(*window);
            support::checkIsCentred(*window);
        }
        if (tip.isVisible()) {
            EXPECT_NEAR(tip.getLeft() + tip.getRight(), game.device.size.width, 4);
        }
    }

    // Returns the brightest green beside all windows, in the lower left corner, where the joystick is.
    int lightOfJoystick()
    {
        game.draw();
        const auto [width, height] = game.device.size;
        return std::ranges::max(game.pixelsIn({0, height / 2, width / 8, height}), {},
                                [](const support::Pixel& pixel) { return pixel[1]; })[1];
    }

    TipWindow& tip = game.window().getTipWindow();
};

}

TEST_P(PlayPicturesTest, NothingCoversAnythingElseFromTheFirstMealToVictory)
{
    Options::instance().setControlMethod(Options::joystick);
    ASSERT_TRUE(game.startLevel("sink1part1"));
    const Vector2d pos = game.player().getPos();
    for (const char* meal : {food, "clownfish_base", "crab_base", "jellyfish_base", food})
        reportMeal(meal);
    game.player().setActualArea(5000);
    addToLevel(food, pos + Vector2d(220, -120), 2000);
    ElementEntity& danger = addToLevel(hunter, pos + Vector2d(-800, -100), 30000);
    game.window().getTutArrowEngine().createTutArrow(
        "way", pathBetween(pos + Vector2d(-350, -80), pos + Vector2d(0, -200)));
    game.wait(0.5);
    look("play");
    danger.removeSelf();

    pause();
    look("pause");
    game.tap(ScreenName::gamePaused, "resume");
    showTip("failureeaten");
    look("tip");
    tip.resumeGame();
    game.wait(0.5);
    showTip("tipthreetouch", "tipthreetouch");
    look("tip_picture");
    support::checkLayout(tip);
    tip.resumeGame();

    const auto grow = [&] {
        game.player().setActualArea(game.window().getLevel()->triggerArea);
        return game.window().isWon();
    };
    grow();
    game.wait(0.3);
    look("move");
    game.wait(1);
    ASSERT_TRUE(game.waitUntil(grow));
    game.wait(0.2);
    look("sparkles");
    ASSERT_TRUE(game.waitFor(ScreenName::victoryWindow));
    game.wait(1.3);
    look("victory");
}

// Only a tablet's main menu offers a game for two, so nobody sees this on a phone.
TEST_P(PlayPicturesTest, NothingCoversAnythingElseForTwoPlayers)
{
    ASSERT_TRUE(game.startLevel("sink1part1", 2));
    addToLevel(food, game.player(1).getPos() + Vector2d(200, -100), 1000);
    addToLevel(hunter, game.player().getPos() + Vector2d(-800, -100), 30000);
    game.wait(0.4);
    look("split");
    game.player().destroySelf();
    ASSERT_TRUE(game.waitFor(ScreenName::failureWindow));
    look("failure");
}

TEST_P(PlayPicturesTest, PlayDarkensBehindThePauseWindowAndATip)
{
    Options::instance().setControlMethod(Options::joystick);
    ASSERT_TRUE(game.startLevel("sink1part1"));
    const int usual = lightOfJoystick();
    pause();
    EXPECT_LT(lightOfJoystick(), 0.8 * usual) << "play stays bright behind the pause window";
    game.tap(ScreenName::gamePaused, "resume");
    game.wait(0.5);
    showTip("failureeaten");
    EXPECT_LT(lightOfJoystick(), 0.8 * usual) << "play stays bright behind a tip";
}

TEST_P(PlayPicturesTest, ATipDoesNotHideThePlayer)
{
    ASSERT_TRUE(game.startLevel("sink1part1"));
    showTip("failureeaten");
    EXPECT_GT(tip.getTop(), game.toScreen(game.player().getPos()).y);
}

// One after the other, because a change of the screen's size takes long.
INSTANTIATE_TEST_SUITE_P(Tablet, PlayPicturesTest, testing::Values(support::tablet));
INSTANTIATE_TEST_SUITE_P(Phone, PlayPicturesTest, testing::Values(support::phone));
