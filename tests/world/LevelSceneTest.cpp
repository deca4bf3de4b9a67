/*
 * Builds a small bay by hand, steps its physics and draws it, then checks positions and the
 * colours of single pixels. The fixture writes a picture to a data folder, puts rocks on a far
 * layer (0) and water, corals and a floor on a near one (1), and loads the images they need. Tests
 * add fish, call draw() with a camera and ask colourAt() about places in level units. draw() also
 * stores the view that colourAt() uses, so it must come first. The developer switches are global,
 * so the destructor clears them.
 */
#include "ReefFolder.h"
#include "core/time/Timer.h"
#include "graphics/Shapes.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/TransferLevelInfo.h"
#include "graphics/images/ImageMaps.h"
#include "profile/DeveloperSwitches.h"
#include "profile/Options.h"
#include "support/LevelModules.h"
#include "support/LogCapture.h"
#include "support/Stage.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementWall.h"
#include "world/elements/ElementWater.h"
#include "world/physics/ShapeDefConPoly.h"

#include <gtest/gtest.h>

using support::Pixel;

namespace {

constexpr int width = 640;
constexpr int height = 480;
constexpr Pixel pink = {255, 128, 160, 255};
constexpr Pixel grey = {128, 128, 128, 255};
constexpr Pixel black = {0, 0, 0, 255};
constexpr Pixel orange = {255, 153, 0, 255};

// "coral" pink and "rock" grey.
std::string reefPicture()
{
    // Four bytes a pixel, row by row: the first 32 of the 64 rows are pink, the others grey.
    host::Image image{64, 64, 4, {}};
    for (int i = 0; i < 64 * 64; ++i) {
        const Pixel& colour = i < 32 * 64 ? pink : grey;
        image.pixels.insert(image.pixels.end(), colour.begin(), colour.end());
    }
    return host::encodePng(image);
}

struct OrangeFish : support::Fish {
    void draw(const SpriteToScreen& mapping) override
    {
        // The side is the diameter. The colour 1, 0.6, 0 comes out as 255, 153, 0, which the tests
        // compare exactly with orange.
        BGUI::Shapes::instance().drawFillCircle(&mapping, pos.x, pos.y, side / 2, 1, 0.6, 0, 1);
    }
};

// A bay with a floor, corals on it and rocks far behind.
class LevelSceneTest : public testing::Test {
protected:
    LevelSceneTest()
    {
        Options::instance().setGameWidth(width);
        Options::instance().setGameHeight(height);
        data.write(std::string(DataFolder::graphics) + "reef.png", reefPicture());
        level.setElementEngine(std::make_unique<ElementEngine>(nullptr));
        engine().addLayer().setParallax(0.5, 0.5);
        engine().addLayer();
        developerSwitches.showWaterInfo = true; // paints the water's region blue

        // Its corners are relative to its position, so the water reaches from y = -100 down to
        // 300.
        const auto water = add<ElementWater>(1, {0, -100}, 0);
        water->setTopLeft({-400, 0});
        water->setBottomRight({400, 400});
        for (const double x : {-300, -100, 100, 300})
            add<ElementDecoration>(0, {x, 60}, 1)->setImageName("rock");
        for (const double x : {-200, 0, 200}) {
            const auto coral = add<ElementDecoration>(1, {x, 84}, 2);
            coral->setImageName("coral");
            coral->setNaturalWidth();
            coral->calcOtherVars();
        }

        // The shape scales by the element's width: 0.05 * 800 is 40, so the slab around y = 140
        // has its top at 100 and its underside at 180.
        const auto floor = std::make_shared<ElementWall>();
        const auto slab = std::make_shared<ShapeDefConPoly>();
        for (const BGUI::Vector2d& corner :
             {BGUI::Vector2d(-0.5, -0.05), {0.5, -0.05}, {0.5, 0.05}, {-0.5, 0.05}})
            slab->addPoint(corner, true);
        floor->getShapeDefs()->getShapes().push_back(slab);
        floor->setPos({0, 140});
        floor->setWidth(800);
        floor->setHeight(80);
        engine().addElement(floor, 1);

        level.initPostLoadVars(false);
        // Old marks are cleared before the level sets its own, and loading comes last, as it goes
        // by these marks.
        BGUI::ImageMaps::instance().setAllNeeded(false);
        level.setNeededImages();
        BGUI::ImageMaps::instance().loadUnloadNeeded();
    }
    ~LevelSceneTest() override { developerSwitches = {}; }

    ElementEngine& engine() { return *level.getElementEngine(); }

    template <class Kind>
    std::shared_ptr<Kind> add(int layer, const BGUI::Vector2d& pos, int priority)
    {
        const auto element = std::make_shared<Kind>();
        element->setPos(pos);
        element->setDrawPriority(priority);
        engine().addElement(element, layer);
        return element;
    }

    void draw(const SpriteCamera& camera, const std::string& name)
    {
        stage.draw([&] { engine().draw(camera, {0, 0, width, height}, {}); });
        stage.headless.keepPicture("LevelScene" + name);
        // This view leaves out the parallax of the far layer, so it fits places on the near one.
        view = ElementEngine::plainView(camera, {});
    }

    // The colour that the picture last drawn has at a place in the level.
    Pixel colourAt(const BGUI::Vector2d& place)
    {
        const BGUI::Vector2d pixel = view.getMatrix() * place;
        return stage.headless.pixel(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    }

    // The colour of the water where nothing is in front of it or behind it.
    Pixel waterColour() { return colourAt({0, -50}); }

    std::shared_ptr<OrangeFish> addFish(const BGUI::Vector2d& pos, const BGUI::Vector2d& vel)
    {
        const auto fish = std::make_shared<OrangeFish>();
        fish->pos = pos;
        fish->side = 30;
        fish->vel = vel;
        fish->setDrawPriority(5);
        engine().addElement(fish, 1);
        return fish;
    }

    // Members are destroyed in reverse order: the level goes before the modules, the data folder
    // and the stage. The log capture is made first and goes last, so it spans the life of the
    // others.
    const support::LogCapture quiet;
    support::Stage stage{{width, height}}; // outlives the pictures
    const ReefFolder data;
    support::LevelModules modules;
    Level level;
    SpriteToScreen view;
};

}

TEST_F(LevelSceneTest, FishSwimAndComeToRestOnTheFloor)
{
    const auto swimmer = addFish({-150, 0}, {100, 0});
    const auto diver = addFish({100, 0}, {0, 300});
    for (int i = 0; i < 60; ++i)
        engine().update({});
    EXPECT_NEAR(swimmer->pos.x, -150 + 100 * 60 * BGUI::Timer::dt, 1);
    // The top of the slab, and half the side that addFish() gives a fish. The diver's middle must
    // therefore end near 100 - 15 = 85.
    constexpr double floor = 100, radius = 15;
    EXPECT_NEAR(diver->pos.y, floor - radius, 2) << "it doesn't lie on the floor";
}

TEST_F(LevelSceneTest, TwoCamerasSeeTheSameBay)
{
    const auto fish = addFish({-150, 0}, {});
    SpriteCamera near, far;
    near.setPos({-50, 0});
    far.setPos({100, 0});
    far.setZoom(2); // everything looks half as large
    // Nothing moves between the two pictures and places are in level units, so the same
    // expectations hold for both cameras.
    for (const SpriteCamera* const camera : {&near, &far}) {
        draw(*camera, camera == &near ? "Near" : "Far");
        EXPECT_EQ(colourAt(fish->pos), orange) << "the fish";
        EXPECT_EQ(colourAt({0, 84}), pink) << "a coral";
        EXPECT_GT(waterColour()[2], 0) << "the water isn't blue";
        EXPECT_EQ(colourAt({0, -140}), black) << "above the water";
    }
}

TEST_F(LevelSceneTest, RocksFarBehindMoveHalfAsFarAsTheCamera)
{
    SpriteCamera camera;
    camera.setPos({-100, 0});
    draw(camera, "Rocks");
    // The camera is 100 to the left, but the far layer shifts by half of that. The rock at x = 100
    // therefore appears where the near layer has x = 50.
    EXPECT_NE(colourAt({100 - 50, 60}), waterColour()) << "there is no rock";
    EXPECT_EQ(colourAt({100, 60}), waterColour()) << "they move like what is near";
}

TEST_F(LevelSceneTest, DevelopersSeeTheBodyOfTheFloorWhereItIs)
{
    developerSwitches.showCollisionInfo = true;
    engine().update({});
    draw({}, "Bodies");
    // Each height is 5 units off an edge of the slab, which spans 100 to 180. The water goes on to
    // 300, so a colour other than its own means the floor's body.
    for (const auto& [y, isFloor] :
         {std::pair(95.0, false), {105, true}, {175, true}, {185, false}})
        EXPECT_EQ(colourAt({-50, y}) != waterColour(), isFloor) << y;
}
