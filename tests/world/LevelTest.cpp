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

TEST(Level, IsBlackBeyondItsEdgesWhereTheScreenHasMargins)
{
    const support::LogCapture quiet;
    const support::GameFolders folders;
    support::Stage stage({200, 100});
    BGUI::display.width = 200;
    BGUI::display.height = 100;
    Options::instance().setGameWidth(200);
    Options::instance().setGameHeight(100);

    Level level;
    level.edges = {-50, -30, 70, 35};
    SpriteCamera camera;
    const auto draw = [&](bool secondPass) {
        stage.draw([&] {
            BGUI::Shapes::instance().drawFillRect(nullptr, 0, 0, 200, 100, 1, 1, 1, 1);
            level.drawFillBlackOutsideLevelEdge(camera, secondPass);
        });
        EXPECT_EQ(stage.headless.pixel(168, 83)[0], 255) << "inside";
        std::vector<int> brightness; // left, right, above and below
        for (const auto& [x, y] : {std::pair(49, 50), {171, 50}, {100, 19}, {100, 86}})
            brightness.push_back(stage.headless.pixel(x, y)[0]);
        return brightness;
    };
    const std::vector<int> white(4, 255), black(4, 0);
    EXPECT_EQ(draw(false), white) << "no margins";
    BGUI::display.safeArea.left = 10;
    EXPECT_EQ(draw(true), white) << "the first pass drew nothing";
    EXPECT_EQ(draw(false), black);
    EXPECT_EQ(draw(true), black);
    camera.setOpacity(5.0 / 6);
    EXPECT_NEAR(draw(false)[0], 128, 1);
    EXPECT_NEAR(stage.headless.pixel(20, 10)[0], 128, 1) << "a corner, once only";
    camera.setOpacity(0.6);
    EXPECT_EQ(draw(false), white);

    BGUI::display = {};
}

TEST(Level, HasTheHorizonOfItsWater)
{
    EXPECT_EQ(Level().getHorizonY({}, {}), 0);
    const support::LevelModules modules;
    const Level level;
    static_cast<support::LevelModules::Water*>(level.getWaveEngine())->horizonY = 12;
    EXPECT_EQ(level.getHorizonY({}, {}), 12);
}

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
