/*
 * Moves the player through a running level and measures which part of it the first camera shows.
 * Positions and widths are read after some time of play, as the camera needs time to follow.
 */
#include "play/PlayFixture.h"

#include "support/ExpectNear.h"

using BGUI::Vector2d;

namespace {

// What the player sees of the level.
class ViewTest : public PlayFixture {
protected:
    // Asked anew at each call, because the camera moves and zooms during play.
    SpriteToScreen view() { return game.window().getCameras().getView(0); }
    double viewWidth() { return view().getSpriteRight() - view().getSpriteLeft(); }

    const Vector2d middle = {game.device.size.width / 2.0, game.device.size.height / 2.0};
};

}

TEST_F(ViewTest, BeginsAtThePlayerWithRoomAroundIt)
{
    startPond();
    support::expectNear(game.toScreen(start), middle, 50);
    const double share = game.player().getWidth() / viewWidth();
    EXPECT_LT(share, 0.2) << "the player sees little of what is around it";
    EXPECT_GT(share, 0.03) << "the player is tiny";
}

TEST_F(ViewTest, StopsAtTheEdgeOfTheLevel)
{
    startPond();
    const WorldBox& edges = game.window().getLevel()->edges;
    for (const bool isRight : {true, false}) {
        // Only 50 from the edge, a view centred on the player would reach beyond the level, so it
        // has to stop and leave the player off its middle.
        game.player().setBodyTransform({isRight ? edges.right - 50 : edges.left + 50, 1450}, 0);
        game.wait(1);
        EXPECT_NEAR(isRight ? view().getSpriteRight() : view().getSpriteLeft(),
                    isRight ? edges.right : edges.left, 1);
        EXPECT_NEAR(view().getSpriteBottom(), edges.bottom, 1);
    }
}

TEST_F(ViewTest, AFastPlayerSeesMoreAndIsNotLeftBehind)
{
    startPond();
    game.player().setBodyTransform({-1500, 500}, 0); // with room to the right
    game.wait(1);
    const double before = viewWidth();
    // The finger stays down at the right, so the player keeps swimming that way while the game
    // waits.
    game.press(1000, 384);
    game.wait(1.5);
    EXPECT_GT(viewWidth(), 1.05 * before);
    EXPECT_LT(viewWidth(), 2 * before) << "the player becomes tiny";
    EXPECT_NEAR(game.toScreen(game.player().getPos()).x, middle.x, 250);
}

TEST_F(ViewTest, AFastPlayerSeesMoreInTheNextSubLevelToo)
{
    startRiver();
    game.window().nextInMultiLevel();
    game.wait(3);
    const double before = viewWidth();
    game.press(1000, 384);
    game.wait(1.5);
    EXPECT_GT(viewWidth(), 1.05 * before);
}
