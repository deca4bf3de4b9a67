#include "platform/KWindowStage.h"
#include "platform/drawing/KMatrix.h"
#include "support/LogCapture.h"
#include "support/Stage.h"

#include <gtest/gtest.h>

#include <numbers>

namespace {

class Window : public testing::Test {
protected:
    // Where a screen pixel lands, in screen pixels.
    static host::Point map(float x, float y)
    {
        const host::Point point = KGraphicStage::getCurrentMatrix()(x, 768 - y);
        return {point.x, 768 - point.y};
    }

    support::Stage stage{{1024, 768}};
    KWindow* window = stage.window.get();
};

TEST_F(Window, OnlyTheRendererThatExistsMakesOne)
{
    EXPECT_EQ(KTSL::createKWindow(Erenderer(1), false), nullptr);
    EXPECT_NE(KTSL::createKGraphic(), nullptr);
}

// The game's picture takes this shape.
TEST_F(Window, KnowsTheSizeOfTheScreen)
{
    EXPECT_EQ(window->getDesktopWidth(), 1024);
    EXPECT_EQ(window->getDesktopHeight(), 768);
}

TEST_F(Window, WorldViewTurnsAndZoomsAboutTheMiddle)
{
    window->setWorldView(0, 0, std::numbers::pi_v<float> / 2, 2, false);
    const host::Point middle = map(512, 384);
    EXPECT_NEAR(middle.x, 512, 0.01);
    EXPECT_NEAR(middle.y, 384, 0.01);
    const host::Point right = map(522, 384); // a quarter turn to the left, twice as far
    EXPECT_NEAR(right.x, 512, 0.01);
    EXPECT_NEAR(right.y, 364, 0.01);

    window->setWorldView(10, 20, 0, 1, false);
    EXPECT_NEAR(map(0, 100).x, 10, 0.01);
    EXPECT_NEAR(map(0, 100).y, 80, 0.01); // the shift points up

    window->setDefaultWorldView();
    EXPECT_NEAR(map(3, 4).x, 3, 0.01);
    EXPECT_NEAR(map(3, 4).y, 4, 0.01);
}

// The split screen places each player's picture by it.
TEST_F(Window, WorldMatrixStartsAtTheTopLeft)
{
    KMatrix scale;
    scale.scaling(2, 3, 1);
    KMatrix shift;
    shift.translation(5, -7, 0);
    const KMatrix both = scale * shift;

    window->setWorldMatrix(&both);
    EXPECT_NEAR(map(10, 10).x, 2 * 10 + 5, 0.01);
    EXPECT_NEAR(map(10, 10).y, 3 * 10 + 7, 0.01);
}

// A safeguard: a matrix is pushed while a picture is drawn into, and the game changes no view meanwhile.
TEST_F(Window, APushedMatrixKeepsTheWorldAsItIs)
{
    window->setDefaultWorldView();
    KGraphicStage::pushStageMatrix();

    support::LogCapture log;
    KMatrix matrix;
    matrix.scaling(2, 2, 1);
    window->setWorldMatrix(&matrix);
    window->setWorldView(5, 5, 0, 1, false);
    KGraphicStage::popStageMatrix();

    EXPECT_EQ(log.count("function:setWorldMatrix"), 1);
    EXPECT_EQ(log.count("function:setWorldView"), 1);
    EXPECT_NEAR(map(3, 4).x, 3, 0.01);
}

TEST_F(Window, ClipRectangleCutsWhatIsDrawnInside)
{
    const support::Pixel white{255, 255, 255, 255};
    const support::Pixel black{0, 0, 0, 255};
    const auto picture = KTSL::createKGraphic();
    const auto fill = [&](float x1, float y1, float x2, float y2) {
        stage.draw([&] {
            window->setClipRect(true, x1, y1, x2, y2);
            picture->drawRect(0, 0, 1000, 768, 1, 1, 1, 1);
            window->setClipRect(false, 0, 0, 0, 0);
            window->setClipRect(false, 0, 0, 0, 0); // nothing left to end
            picture->drawRect(1000, 0, 1024, 768, 1, 1, 1, 1);
        });
    };

    fill(100, 50, 200, 5000);
    EXPECT_EQ(stage.headless.pixel(99, 300), black);
    EXPECT_EQ(stage.headless.pixel(100, 49), black);
    EXPECT_EQ(stage.headless.pixel(100, 50), white);
    EXPECT_EQ(stage.headless.pixel(199, 767), white);
    EXPECT_EQ(stage.headless.pixel(200, 300), black);
    EXPECT_EQ(stage.headless.pixel(1010, 0), white);

    fill(200, 50, 100, 500);
    EXPECT_EQ(stage.headless.pixel(150, 300), black);
    EXPECT_EQ(stage.headless.pixel(1010, 0), white);
}

TEST_F(Window, AWorldViewEndsTheClip)
{
    const auto picture = KTSL::createKGraphic();
    stage.draw([&] {
        window->setClipRect(true, 0, 0, 10, 10);
        window->setDefaultWorldView();
        picture->drawRect(0, 0, 20, 20, 1, 1, 1, 1);
    });
    EXPECT_EQ(stage.headless.pixel(15, 15), (support::Pixel{255, 255, 255, 255}));
}

// What the notch of a phone takes from the picture. The game has two pixels for each of the screen's.
TEST(KWindowStage, SafeAreaInsetsTakeATwentiethOfTheScreenAtMost)
{
    constexpr int screenHeight = 400, gameHeight = 2 * screenHeight;
    const struct {
        int notch;
        host::Size screen;
        float inset;
    } cases[] = {
        {0, {808, screenHeight}, 0},                                          // no notch
        {40, {808, screenHeight}, 2 * 40}, {41, {808, screenHeight}, 2 * 40}, // a twentieth is 40.4
        {41, {812, screenHeight}, 2 * 41},                                    // and here 40.6
        {41, {screenHeight, 808}, 2 * 20},                                    // upright
        {41, {0, screenHeight}, 0}, // the size isn't known yet
    };
    for (const auto& test : cases)
        EXPECT_EQ(KWindowStage::toSafeAreaInset(test.notch, test.screen, gameHeight), test.inset)
            << test.notch << " of " << test.screen.width;
}

// This platform has no real answer to them.
TEST_F(Window, DesktopQuestionsHaveSafeAnswers)
{
    char name[2] = {'x', 'y'};
    window->getAdapterName(name, 0);
    EXPECT_EQ(name[0], 'x');
    window->getAdapterName(name, 2);
    EXPECT_STREQ(name, "");

    window->setMaxFrameRate(0); // ignored
    EXPECT_DOUBLE_EQ(window->getFrameTime(), 1000 / 60.0);
    EXPECT_FALSE(window->getAccelerationCap());
}

TEST_F(Window, EndsTheGameWhenItIsTerminated)
{
    window->terminate();
    EXPECT_TRUE(window->isQuit());
    EXPECT_TRUE(stage.headless.engine.isEnding());
}

}
