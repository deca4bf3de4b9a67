/*
 * Loads the first reef as the game would and checks both of its sub-levels: enough layers, usable
 * starts for one and for two players, and no decoration without a picture. The questions about
 * ground and room go to the fixtures of the physics world, not to the level's data. Each sub-level
 * is then drawn as a whole, after its images are loaded and its water has run for a while. The
 * fixture sets up the singletons that loading and drawing use, and deletes them afterwards.
 */
#include "effects/water/TileImages.h"
#include "effects/water/WaveEngine.h"
#include "graphics/Shapes.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/TransferLevelInfo.h"
#include "graphics/images/ImageMaps.h"
#include "profile/Options.h"
#include "support/Stage.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/LevelServices.h"
#include "world/MultiLevel.h"
#include "world/elements/ElementGooStart.h"
#include "world/physics/Units.h"

#include <box2d/box2d.h>
#include <gtest/gtest.h>

#include <algorithm>

namespace {

constexpr int width = 1280;
constexpr int height = 720;

struct View {
    int level;
    const char* name;
    BGUI::Vector2d pos;
};

constexpr View views[] = {
    {0, "Start", {0, 520}},          {0, "Surface", {300, 40}},   {0, "LeftReef", {-1960, 400}},
    {0, "LeftGarden", {-1100, 690}}, {0, "Middle", {0, 690}},     {0, "RightGarden", {1250, 650}},
    {1, "Start", {-1250, 200}},      {1, "Edge", {-400, 450}},    {1, "Terraces", {500, 850}},
    {1, "Needle", {2100, 800}},      {1, "Bottom", {1300, 1440}}, {1, "RightBottom", {2360, 1440}},
};

// The levels that the build made.
class BuiltLevelsTest : public testing::Test {
protected:
    BuiltLevelsTest()
    {
        Options::instance().setWidth(width);
        Options::instance().setHeight(height);
        Options::instance().setGameWidth(width);
        Options::instance().setGameHeight(height);
        // This must be set before a level is loaded, since draw() dereferences the WaveEngine that
        // it expects to find in the level.
        levelServices.createWater = WaveEngine::create;
    }
    // This body runs before the members are destroyed, so the images and shapes are deleted while
    // the stage still exists.
    ~BuiltLevelsTest() override
    {
        levelServices = {};
        Options::deleteInstance();
        TileImages::deleteInstance();
        BGUI::ImageMaps::deleteInstance();
        BGUI::Shapes::deleteInstance();
    }

    // TestPoint() ignores whether a fixture is a sensor, and edge or chain shapes contain no
    // point, so what counts here is the inside of circles and polygons.
    static bool isSolid(const Level& level, const BGUI::Vector2d& point)
    {
        const b2Vec2 place = units::toPhysics(point);
        for (b2Body* body = level.getElementEngine()->getB2World()->GetBodyList(); body;
             body = body->GetNext())
            for (b2Fixture* fixture = body->GetFixtureList(); fixture; fixture = fixture->GetNext())
                if (fixture->TestPoint(place))
                    return true;
        return false;
    }

    // Probes downwards, as y grows with depth, in steps of 50 units. The point is a copy, so the
    // caller's position stays as it is.
    static bool hasGround(const Level& level, BGUI::Vector2d below)
    {
        while (below.y < level.edges.bottom && !isSolid(level, below))
            below.y += 50;
        return below.y < level.edges.bottom;
    }

    // Whether a start of this kind is under water, with room around it and ground below.
    static bool hasFreeStart(const Level& level, bool (ElementGooStart::*isMeant)() const)
    {
        const auto isFree = [&](const std::shared_ptr<ElementGooStart>& start) {
            const BGUI::Vector2d pos = start->getPos();
            // With the surface at 0, a start at y 150 has its upper probe at 50 and passes, while
            // one at y 100 fails, because 0 isn't below the surface.
            constexpr double room = 100;
            return (*start.*isMeant)() && pos.y - room > level.waterLevel && !isSolid(level, pos) &&
                   !isSolid(level, pos + BGUI::Vector2d(room, 0)) &&
                   !isSolid(level, pos - BGUI::Vector2d(room, 0)) &&
                   !isSolid(level, pos + BGUI::Vector2d(0, room)) && hasGround(level, pos);
        };
        return std::ranges::any_of(level.getGooStarts(), isFree);
    }

    void draw(Level& level, const BGUI::Vector2d& pos, double zoom, const std::string& name)
    {
        SpriteCamera camera;
        camera.setLevel(&level);
        camera.setPos(pos);
        camera.setZoom(zoom);

        WaveEngine& water = *waveEngineOf(level);
        const BGUI::Matrix2d toScreen = ElementEngine::plainView(camera, {}).getMatrix();
        water.initialize(toScreen);
        // The water advances 150 times with the same view, so that the picture shows it in motion
        // and not as it was initialized.
        for (int step = 0; step < 150; ++step)
            water.update(toScreen, pos);

        stage.draw([&] { level.getElementEngine()->draw(camera, {0, 0, width, height}, {}); });
        stage.headless.keepPicture(level.getFilename() + name);
    }

    support::Stage stage{{width, height}}; // outlives the pictures
};

}

TEST_F(BuiltLevelsTest, TheFirstReefIsAPlaceToSwimIn)
{
    MultiLevel played(nullptr);
    ASSERT_TRUE(played.load("sink1part1"));
    ASSERT_EQ(played.getNumLevels(), 2);
    EXPECT_EQ(played.convertLevelPoint({0, 0}, 0, 1).y, 0) << "one surface for both";

    for (int i = 0; i < played.getNumLevels(); ++i) {
        Level& level = *played.getLevel(i);
        SCOPED_TRACE(level.getFilename());
        EXPECT_GE(level.getElementEngine()->getNumLayers(), 8);
        EXPECT_TRUE(hasFreeStart(level, &ElementGooStart::getSinglePlayer));
        EXPECT_TRUE(hasFreeStart(level, &ElementGooStart::getMultiPlayer1));
        EXPECT_TRUE(hasFreeStart(level, &ElementGooStart::getMultiPlayer2));

        // This only marks the images. The next call loads what is marked, and draw() below needs
        // them.
        level.setNeededImages();
        BGUI::ImageMaps::instance().loadUnloadNeeded();
        Layer::Elements elements;
        level.getElementEngine()->getAllElements(elements);
        // The picture's name follows this prefix, so a name that ends here belongs to a decoration
        // without a picture.
        EXPECT_TRUE(std::ranges::none_of(elements, [](const std::shared_ptr<Element>& element) {
            return element->getDebugName() == "Decoration "; // it shows nothing
        }));

        const WorldBox& edges = level.edges;
        // The zoom is in level units per pixel: edges 5120 units apart give 5120 / 1280 = 4, which
        // fits the full width into the picture.
        draw(level, {0, (edges.top + edges.bottom) / 2}, (edges.right - edges.left) / width, "All");
        // The close views serve only to be looked at, so they are skipped when no folder for
        // pictures is set.
        for (const View& view : views)
            if (view.level == i && stage.headless.picturesFolder())
                draw(level, view.pos, 1, view.name);
    }
}
