#include "world/Level.h"
#include "core/Display.h"
#include "core/files/XmlElement.h"
#include "graphics/Shapes.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/TransferLevelInfo.h"
#include "profile/Options.h"
#include "support/GameFolders.h"
#include "support/LevelModules.h"
#include "support/LogCapture.h"
#include "support/Stage.h"

#include <gtest/gtest.h>

namespace {

// The level covers a part of a white screen of 200 x 100 pixels.
class LevelEdgeTest : public testing::Test {
protected:
    LevelEdgeTest()
    {
        BGUI::display.width = 200;
        BGUI::display.height = 100;
        Options::instance().setGameWidth(200);
        Options::instance().setGameHeight(100);
        level.edges = {-50, -30, 70, 35};
    }
    ~LevelEdgeTest() override { BGUI::display = {}; }

    void draw(bool isBeingLeft = false)
    {
        stage.draw([&] {
            BGUI::Shapes::instance().drawFillRect(nullptr, 0, 0, 200, 100, 1, 1, 1, 1);
            level.drawFillBlackOutsideLevelEdge(camera, isBeingLeft);
        });
    }
    void drawWhileItIsBeingLeft() { draw(true); }

    // As a phone has them beside its notch. They let the view reach beyond the level's edges.
    static void giveTheScreenMargins() { BGUI::display.safeArea.left = 10; }

    void expectAround(int brightness)
    {
        const std::tuple<const char*, int, int> places[] = {{"left", 49, 50},
                                                            {"right", 171, 50},
                                                            {"above", 100, 19},
                                                            {"below", 100, 86},
                                                            {"in a corner", 20, 10}};
        for (const auto& [place, x, y] : places)
            EXPECT_NEAR(stage.headless.pixel(x, y)[0], brightness, 1) << place;
        EXPECT_EQ(stage.headless.pixel(168, 83)[0], 255) << "inside the level";
    }

    static constexpr int white = 255, black = 0;
    const support::LogCapture quiet;
    const support::GameFolders folders;
    support::Stage stage{{200, 100}};
    Level level;
    SpriteCamera camera;
};

}

// Only a screen with margins, such as one with a notch, shows what lies beyond a level.
TEST_F(LevelEdgeTest, BeyondItTheScreenIsBlackIfTheScreenHasMargins)
{
    draw();
    expectAround(white);
    giveTheScreenMargins();
    draw();
    expectAround(black);
}

// While play moves on, no black may appear that wasn't there before.
TEST_F(LevelEdgeTest, ALevelBeingLeftIsSurroundedByBlackOnlyIfItWasBefore)
{
    giveTheScreenMargins();
    drawWhileItIsBeingLeft();
    expectAround(white);
    draw();
    drawWhileItIsBeingLeft();
    expectAround(black);
}

// The next sub-level fades in, and the black beyond its edges with it.
TEST_F(LevelEdgeTest, TheBlackBeyondAFadingLevelFadesEvenly)
{
    giveTheScreenMargins();
    camera.setOpacity(0.85);
    draw();
    const int shadeAbove = stage.headless.pixel(100, 19)[0];
    EXPECT_GT(shadeAbove, black) << "it is wholly there before the level is";
    EXPECT_LT(shadeAbove, white) << "it isn't there when the level almost is";
    expectAround(shadeAbove);
}

// Distant layers can follow the horizon, so a level must know where its water has it.
TEST(Level, HasTheHorizonOfItsWater)
{
    const support::LevelModules modules;
    const Level level;
    static_cast<support::LevelModules::Water*>(level.getWaveEngine())->horizonY = 12;
    EXPECT_EQ(level.getHorizonY({}, {}), 12);
}

// A safeguard: the game gives every level its water.
TEST(Level, WithoutWaterHasItsHorizonAtZero)
{
    EXPECT_EQ(Level().getHorizonY({}, {}), 0);
}

// The attributes for time attacks end in "ta".
TEST(Level, TimeAttacksHaveAttributesOfTheirOwn)
{
    BGUI::XmlElement element("rule");
    element.setAttribute("fish", 3);
    element.setAttribute("fishta", 5);
    element.setAttribute("name", std::string("shoal"));
    const auto fish = [&](bool timeAttack) {
        int count = 0;
        Level::queryIntAttribute(timeAttack, element, "fish", count);
        return count;
    };
    EXPECT_EQ(fish(true), 5);
    EXPECT_EQ(fish(false), 3);
    std::string name = "none";
    Level::queryStringAttribute(true, element, "title", name);
    EXPECT_EQ(name, "none");
    Level::queryStringAttribute(true, element, "name", name);
    EXPECT_EQ(name, "shoal");
}
