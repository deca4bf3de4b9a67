/*
 * Draws sky and water without a real screen and checks either the pixels or the vertices of the
 * drawing. A test chooses settings, passes them to start(), which replaces the pool and lets the
 * water run, and then draws one pass or the whole sequence of drawPasses(). Gaps are found by
 * drawing the same scene over black and over white, while shape, fading and drift are read from
 * vertices. Water, camera and stage belong to the fixture, so the camera can be moved between
 * drawings without starting the pool again.
 */
#include "effects/EffectsTest.h"
#include "effects/particles/Particle.h"
#include "effects/water/TileImages.h"
#include "graphics/Shapes.h"
#include "platform/drawing/KMatrix.h"
#include "support/GameFolders.h"

#include <set>

using BGUI::Vector2d;

namespace {

class WaterDrawingTest : public EffectsTest {
protected:
    // Asks for nearly everything a pool can show, so that tests of single layers start here and
    // switch things off. Of the specks, just the middle layer is on.
    static WavePoolSettings openSea(int type = 0)
    {
        WavePoolSettings settings = sea();
        settings.waterType = type;
        settings.drawSkyBackground = settings.drawWaterBackground = true;
        settings.drawFrontWater = settings.drawBackWater = true;
        settings.lightRay1 = settings.lightRay2 = true;
        settings.debrisVisible = {false, true, false};
        settings.skyHeightWorld = 900;
        return settings;
    }

    // A pool 200 units wide with 11 columns, and only the strips of its front water.
    static WavePoolSettings pond()
    {
        return {.topLeft = {-100, 0}, .bottomRight = {100, 200}, .drawFrontWater = true};
    }

    WavePool& start(const WavePoolSettings& settings, const Vector2d& centre)
    {
        // Tests call this in loops. Without clearing, the pools of earlier rounds would be drawn
        // as well.
        water.clearPools();
        water.activateVisuals();
        WavePool& pool = water.addPool(settings);
        camera.setPos(centre);
        // The camera has to be in place by now, because the water is initialised with the matrix
        // of the view. The steps that follow give waves and particles time to develop.
        water.initialize(view().getMatrix());
        run(100);
        return pool;
    }

    // The passes run from back to front, as each paints over the one before; particles lie between
    // the back and the front water. The camera is a parameter because a sub-level that is being
    // left is seen through another one than the fixture's.
    void drawPasses(const SpriteCamera& through, const TransferLevelInfo& transfer = {})
    {
        const SpriteToScreen mapping = ElementEngine::plainView(through, transfer);
        water.drawSky(mapping, transfer);
        water.drawFarBack(mapping, transfer);
        water.drawBack(mapping, transfer);
        water.drawParticles(mapping);
        water.drawFront(mapping, transfer);
    }

    // Draws over a plain background, from black (0) to white (1).
    void drawOver(double background, const std::function<void()>& drawing)
    {
        stage.draw([&] {
            // An opaque rectangle over the whole screen, so nothing of an earlier picture remains
            // below the drawing.
            BGUI::Shapes::instance().drawFillRect(nullptr, 0, 0, width, height, background,
                                                  background, background, 1);
            drawing();
        });
    }

    // A gap shows what is behind, so the picture would differ between black and white behind it.
    void expectCovered(const std::string& name, const std::function<void()>& drawing)
    {
        // The brightness is both the background and the index of the picture. A pixel that the
        // drawing covers fully is the same in both, while one that is clear or half clear lets
        // black or white through and differs. The drawing must not advance the water, or the
        // pictures would differ without any gap.
        std::vector<unsigned char> pictures[2];
        for (const int brightness : {0, 1}) {
            drawOver(brightness, drawing);
            pictures[brightness] = stage.headless.frame().pixels;
        }
        // By now the last picture is the one over white.
        stage.headless.keepPicture(name);
        EXPECT_TRUE(pictures[0] == pictures[1]) << "there is a gap in the picture of " << name;
    }

    std::vector<host::Vertex> frontVertices(const TransferLevelInfo& transfer = {})
    {
        stage.draw([&] { water.drawFront(view(), transfer); });
        return stage.vertices();
    }

    std::vector<host::Vertex> allVertices()
    {
        stage.draw([&] { drawPasses(camera); });
        return stage.vertices();
    }

    struct Sky {
        int top, bottom; // the screen lines between which its colours change
    };
    // Finds the lines from the corners of the sky's shapes. If they lie at y = 0, 0, 50, 50, 150
    // and 150, the distinct lines are 0, 50 and 150, so the colours change between 50 and 150.
    Sky drawSky(double bottomOffset, double skyHeight)
    {
        WavePoolSettings settings = openSea();
        settings.skyBottomOffsetY = bottomOffset;
        settings.skyHeightWorld = skyHeight;
        start(settings, {});
        stage.draw([&] { water.drawSky(view(), {}); });
        std::vector<long> lines;
        for (const host::Vertex& corner : stage.vertices())
            lines.push_back(std::lround(corner.y));
        // std::unique drops just neighbouring duplicates, so the lines have to be sorted first.
        std::ranges::sort(lines);
        lines.erase(std::unique(lines.begin(), lines.end()), lines.end());
        // The first line is the edge of the screen, from which the sky is plain.
        return {static_cast<int>(lines.at(1)), static_cast<int>(lines.back())};
    }

    int brightnessAt(int x, int y) const
    {
        // The sum of three colour parts, from 0 for black to 3 * 255 = 765 for white.
        const support::Pixel pixel = stage.headless.pixel(x, y);
        return pixel[0] + pixel[1] + pixel[2];
    }
};

}

TEST_F(WaterDrawingTest, SkyAndWaterCoverTheScreenFromEveryDepth)
{
    // With y growing downwards, the three depths look at the sea from above, from close to its
    // surface and from below.
    for (int type = 0; type < WaterLook::typeCount; ++type)
        for (const int depth : {-220, 20, 290}) {
            start(openSea(type), Vector2d(3000, depth));
            expectCovered(WavePool::waterTypeToString(type) + std::to_string(depth),
                          [&] { drawPasses(camera); });
        }
}

TEST_F(WaterDrawingTest, ASplashLeavesNoGap)
{
    start(openSea(), {0, -50});
    Diver diver;
    diver.vel = {200, 1200};
    water.splashPosition({-150, 0}, 12, diver.vel, diver);
    // The second swimmer leaves the water: its speed is negative and it is already above the
    // surface.
    diver.vel = {400, -1200};
    water.splashPosition({100, 0}, -12, diver.vel, diver);
    // The steps add up, so the pictures show the splashes after 4, 14 and 36 steps.
    for (const int steps : {4, 10, 22}) {
        run(steps);
        expectCovered("splash" + std::to_string(steps), [&] { drawPasses(camera); });
    }
}

// While play moves on to a larger sub-level, the camera shows more and more of the old one.
TEST_F(WaterDrawingTest, TheLevelBeingLeftStillFillsTheWideningView)
{
    start(openSea(), {0, 100});
    // Copied after start(), so it already stands at {0, 100}. The copy keeps its place when
    // start() moves the fixture's camera further down.
    SpriteCamera oldCamera = camera;
    oldCamera.setZoom(2.5);
    SpriteCamera newCamera;
    newCamera.setPos({0, 40});
    // The zoom of 2.5 and the scale of 0.4 cancel out, as 2.5 * 0.4 = 1. The struct points to both
    // cameras, so they must outlive each drawing that uses it.
    const TransferLevelInfo halfwayThere = {.active = true,
                                            .position = 0.5,
                                            .isCurrentLevel = false,
                                            .oldToCurrentScale = 0.4,
                                            .camera = &newCamera,
                                            .oldCamera = &oldCamera};
    expectCovered("leaving", [&] { drawPasses(oldCamera, halfwayThere); });

    // The pond is just 200 units wide, yet during the transfer its front water has to reach both
    // edges of the screen.
    start(pond(), {});
    const std::vector<host::Vertex> front = frontVertices(halfwayThere);
    // minmax below needs at least one vertex.
    ASSERT_FALSE(front.empty());
    const auto [left, right] = std::ranges::minmax(front, {}, &host::Vertex::x);
    EXPECT_LE(left.x, 0) << "the water of a narrow pool ends in view";
    EXPECT_GE(right.x, width) << "the water of a narrow pool ends in view";
}

TEST_F(WaterDrawingTest, TwoCamerasFarApartBothSeeWaves)
{
    WavePoolSettings settings = openSea();
    settings.numCameras = 2;
    settings.levelWidth = 9700;
    // The camera stands at 0, so waves 4500 units to either side exist only if the columns cover
    // more than its surroundings.
    const WavePool& pool = start(settings, {});
    for (const double x : {-4500, 4500})
        EXPECT_NE(pool.getWaveHeight(x), 0) << "the water is flat at " << x;
}

TEST_F(WaterDrawingTest, WaterCoversBothHalvesOfASplitScreen)
{
    WavePoolSettings settings = openSea();
    settings.numCameras = 2;
    settings.levelWidth = 9700;
    start(settings, {});
    Options::instance().setGameWidth(width / 2);
    expectCovered("split", [&] {
        for (const int half : {0, 1}) {
            KMatrix moved;
            // Half 0 stays where it is and half 1 moves right by half the screen.
            moved.translation(half * width / 2.0f, 0, 0);
            stage.window->setWorldMatrix(&moved);
            // Each half is confined to its own side, so water that spills over from one can't fill
            // a gap in the other.
            stage.window->setClipRect(true, half * width / 2, 0, (half + 1) * width / 2, height);
            // The left half looks from above the surface and the right one from below, so both
            // kinds of view are checked side by side.
            camera.setPos(half == 0 ? Vector2d(-4500, -60) : Vector2d(4500, 280));
            drawPasses(camera);
        }
        // expectCovered() runs this drawing twice. The offset and clipping of the right half must
        // not carry over into the second background.
        stage.window->setDefaultWorldView();
        stage.window->setClipRect(false, 0, 0, width, height);
    });
}

// Creatures leap and splash at the waves, so that is where the surface must be seen.
TEST_F(WaterDrawingTest, TheSurfaceIsDrawnWhereTheWavesAre)
{
    const WaveColumns& columns = start(pond(), {}).getColumns();
    const std::vector<host::Vertex> vertices = frontVertices();
    // The distance allows for rounding only, as 0.01 is a hundredth of a pixel.
    const auto isDrawnAt = [&](double x, double y) {
        return std::ranges::any_of(vertices, [&](const host::Vertex& vertex) {
            return std::hypot(vertex.x - x, vertex.y - y) < 0.01;
        });
    };
    // The camera stands at the origin, which therefore appears in the middle of the screen. A
    // column at x = -100 is expected at width / 2 - 100.
    for (int i = 0; i < columns.count(); ++i)
        EXPECT_TRUE(isDrawnAt(width / 2 + columns.getX(i), height / 2 + columns.getHeight(i)))
            << "the surface is drawn elsewhere at wave " << i;
}

TEST_F(WaterDrawingTest, ThePatternOfTheSurfaceDriftsSlowly)
{
    start(pond(), {});
    const float before = frontVertices().at(0).u;
    // The camera stays where it is, so whatever changes in u comes from this one step.
    run(1);
    const float drift = std::abs(frontVertices().at(0).u - before); // in widths of the picture
    EXPECT_GT(drift, 0) << "the pattern stands still";
    EXPECT_LT(drift, 0.05) << "the pattern races";
}

TEST_F(WaterDrawingTest, SkyAndWaterFadeWithTheirSubLevel)
{
    start(openSea(), {0, 100});
    const std::vector<host::Vertex> before = allVertices();
    // No step runs between the two drawings, so the vertices correspond one to one and just their
    // opacity may change.
    camera.setOpacity(0.5);
    const std::vector<host::Vertex> faded = allVertices();
    ASSERT_FALSE(before.empty());
    // The loop reads both lists with the same index, so it must not start if their lengths differ.
    ASSERT_EQ(faded.size(), before.size());
    // Half of 255 is 127 or 128, depending on rounding, so a difference of 1 is accepted.
    for (std::size_t i = 0; i < faded.size(); ++i)
        ASSERT_NEAR(faded[i].a, before[i].a / 2, 1) << "something doesn't fade";
}

TEST_F(WaterDrawingTest, EveryLayerOfLightAndSpecksThatALevelAsksForIsDrawn)
{
    // Each entry switches on one layer. The lambdas capture nothing, which lets them convert to
    // plain function pointers.
    const std::pair<const char*, void (*)(WavePoolSettings&)> layers[] = {
        {"light behind the creatures", [](auto& settings) { settings.lightRay1 = true; }},
        {"light before the creatures", [](auto& settings) { settings.lightRay2 = true; }},
        {"far specks", [](auto& settings) { settings.debrisVisible[0] = true; }},
        {"specks among the creatures", [](auto& settings) { settings.debrisVisible[1] = true; }},
        {"near specks", [](auto& settings) { settings.debrisVisible[2] = true; }},
    };
    WavePoolSettings plain = openSea();
    // With these layers off, the count below is a baseline that each single layer has to exceed.
    plain.lightRay1 = plain.lightRay2 = plain.drawWaterBackground = false;
    plain.debrisVisible = {};
    start(plain, {0, 500});
    const std::size_t plainCount = allVertices().size();

    for (const auto& [layer, ask] : layers) {
        // Starts from a fresh copy, so that the layers don't add up from one round to the next.
        WavePoolSettings settings = plain;
        ask(settings);
        start(settings, {0, 500});
        EXPECT_GT(allVertices().size(), plainCount) << "there are no " << layer;
    }
}

TEST_F(WaterDrawingTest, ALevelMayHideItsWater)
{
    WavePoolSettings settings = pond();
    settings.drawFrontWater = settings.drawBackWater = false;
    start(settings, {0, -100});
    EXPECT_TRUE(allVertices().empty());
}

// The clearer the water, the more a white background differs from a black one.
TEST_F(WaterDrawingTest, TheWaterBeforeACreatureHidesLessThanHalfOfIt)
{
    const auto brightnessOver = [&](double background) {
        drawOver(background, [&] { water.drawFront(view(), {}); });
        std::vector<int> found;
        // Samples the screen every 10 pixels. Both backgrounds are sampled in the same order, so
        // equal indices mean the same place.
        for (int y = 5; y < height; y += 10)
            for (int x = 5; x < width; x += 10)
                found.push_back(brightnessAt(x, y));
        return found;
    };
    for (int type = 0; type < WaterLook::typeCount; ++type) {
        WavePoolSettings settings = openSea(type);
        // Near specks are drawn before the creatures too, so they count towards what hides them.
        settings.debrisVisible = {false, false, true};
        start(settings, {0, 500});
        const std::vector<int> dark = brightnessOver(0);
        const std::vector<int> bright = brightnessOver(1);
        // Water that lets a share c through leaves a difference of c * 765 between white and
        // black. The limit is 765 / 2 = 382 in whole numbers: water that hides 40 percent leaves
        // 459 and passes, while one that hides 60 percent leaves 306 and fails.
        for (std::size_t i = 0; i < dark.size(); ++i)
            ASSERT_GT(bright[i] - dark[i], 3 * 255 / 2)
                << "the " << WaterLook::of(type).name << " sea hides who swims in it";
    }
}

// The pool itself lies in the middle third of the screen.
TEST_F(WaterDrawingTest, SeenFromAboveTheFarSeaReachesBothSidesOfTheScreen)
{
    WavePoolSettings settings = pond();
    settings.drawBackWater = true;
    start(settings, {});
    // Moving the camera shifts the pool on the screen, which would open a gap on one side if the
    // far sea were just wide enough for the centre.
    for (const double x : {-30, 0, 30}) {
        camera.setPos({x, -100});
        stage.draw([&] { water.drawBack(view(), {}); });
        const std::vector<host::Vertex> vertices = stage.vertices();
        ASSERT_FALSE(vertices.empty());
        const auto [left, right] = std::ranges::minmax(vertices, {}, &host::Vertex::x);
        EXPECT_LE(left.x, 0) << "the far sea leaves a gap on the left";
        EXPECT_GE(right.x, width) << "the far sea leaves a gap on the right";
    }
}

TEST_F(WaterDrawingTest, WhenTheCameraMovesTheFarSeaPassesMoreSlowlyThanTheWaves)
{
    WavePoolSettings settings = pond();
    settings.drawFrontWater = false;
    settings.drawBackWater = true;
    start(settings, {});
    // Nothing steps between the calls, so the positions differ by the movement of the camera
    // alone.
    const auto drawAt = [&](double cameraX) {
        camera.setPos({cameraX, -100});
        stage.draw([&] { water.drawBack(view(), {}); });
        return stage.vertices(); // the waves first, the farthest sea last
    };
    const std::vector<host::Vertex> before = drawAt(0), after = drawAt(4);
    // front() and back() below need at least one vertex.
    ASSERT_FALSE(before.empty() || after.empty());
    // The camera goes to the right, so things move left on the screen and the earlier x is the
    // larger one. Both results are therefore positive for anything that doesn't stick to the
    // camera.
    const float wavesPassed = before.front().x - after.front().x;
    const float farSeaPassed = before.back().x - after.back().x;
    EXPECT_GT(farSeaPassed, 0) << "the far sea sticks to the camera";
    EXPECT_LT(farSeaPassed, wavesPassed) << "the far sea looks as near as the waves";
}

TEST_F(WaterDrawingTest, EachWaterTypeHasASurfaceAndAFarSeaOfItsOwn)
{
    const struct {
        const char* what;
        double cameraY;
        int x; // of a screen column in which there is nothing else
    } parts[] = {{"surface", 270, width / 2}, {"far sea", -100, 0}};
    // The surface is examined from below, in the middle of the screen. The far sea is examined
    // from above, at the left edge, which the narrow pool doesn't reach.
    WavePoolSettings settings = pond();
    settings.drawBackWater = true;
    for (const auto& part : parts) {
        WavePool& pool = start(settings, {0, part.cameraY});
        // Equal columns of pixels collapse into one entry, so the set has as many entries as there
        // are types only if no two look the same.
        std::set<std::vector<support::Pixel>> looks;
        for (int type = 0; type < WaterLook::typeCount; ++type) {
            // The type changes within the same pool and without a step, so differences between the
            // looks can't come from the waves.
            pool.setWaterType(type);
            stage.draw([&] { water.drawBack(view(), {}); });
            std::vector<support::Pixel> look;
            for (int y = 0; y < height; ++y)
                look.push_back(stage.headless.pixel(part.x, y));
            looks.insert(look);
        }
        EXPECT_EQ(looks.size(), WaterLook::typeCount)
            << "two types of water have the same " << part.what;
    }
}

TEST_F(WaterDrawingTest, SkyAndWaterAreLightestAtTheHorizon)
{
    for (int type = 0; type < WaterLook::typeCount; ++type) {
        const char* const name = WaterLook::of(type).name;
        start(openSea(type), {});
        // Just the two backgrounds are drawn, as waves or specks could change the brightness at
        // the points compared below.
        stage.draw([&] {
            water.drawSky(view(), {});
            water.drawFarBack(view(), {});
        });
        // getHorizonY() gives a height in the level, which the matrix of the view turns into a
        // line of the screen.
        const Vector2d horizon =
            view().getMatrix() * Vector2d(0, water.getHorizonY(view().getMatrix(), {}));
        const int y = static_cast<int>(horizon.y);
        // Sky and water are each compared at two points: 9 lines from the horizon, which keeps
        // clear of the boundary itself, and at the edge of the screen.
        EXPECT_GT(brightnessAt(0, y - 9), brightnessAt(0, 0)) << name << ": the sky is upside down";
        EXPECT_GT(brightnessAt(0, y + 9), brightnessAt(0, height - 1))
            << name << ": the water is upside down";
    }
}

TEST_F(WaterDrawingTest, TheSkyReachesAsFarDownAsItsLevelSays)
{
    constexpr double skyHeight = 100;
    // The offset counts downwards, so a sky with an offset of 30 ends 30 lines lower than one
    // without.
    EXPECT_EQ(drawSky(30, skyHeight).bottom, drawSky(0, skyHeight).bottom + 30);
}

TEST_F(WaterDrawingTest, TheColoursOfTheSkyReachAsFarUpAsItsLevelSays)
{
    constexpr double bottomOffset = 0;
    // Both skies end at the same line, so the one that is 50 units higher begins 50 lines further
    // up, at a smaller y. Rounding to whole lines may shift that by 1.
    EXPECT_NEAR(drawSky(bottomOffset, 150).top, drawSky(bottomOffset, 100).top - 50, 1);
}

// Usually the sky is behind the surface, and would hide a hole.
TEST_F(WaterDrawingTest, SeenFromBelowTheSurfaceHasNoHoles)
{
    for (int type = 0; type < WaterLook::typeCount; ++type) {
        WavePoolSettings settings = openSea(type);
        settings.drawSkyBackground = false;
        // Flat waves can't swing down into the view, whose upper edge is just 30 units below the
        // surface.
        settings.waveSize = 0;
        start(settings, {0, height / 2 + 30}); // the waves, which are clear, are out of view
        expectCovered(std::string("below") + WaterLook::of(type).name, [&] { drawPasses(camera); });
    }
}

TEST_F(WaterDrawingTest, TheWholePoolIsTintedWithAndWithoutItsWavesInView)
{
    // From height / 2 + 100 the upper edge of the screen lies at y = 100, so the waves near 0 are
    // out of view while the points from 110 down are still visible.
    for (const double cameraY : {100, height / 2 + 100}) {
        start(pond(), {0, cameraY});
        // Over white, even a faint tint lowers the brightness below 3 * 255.
        drawOver(1, [&] { water.drawFront(view(), {}); });
        // The points lie 10 units inside the sides and the bottom of the pool, clear of its edges.
        for (const Vector2d& corner : {Vector2d(-90, 110), {90, 110}, {-90, 190}, {90, 190}}) {
            const Vector2d point = view().getMatrix() * corner;
            EXPECT_LT(brightnessAt(static_cast<int>(point.x), static_cast<int>(point.y)), 3 * 255)
                << "the water has no colour at " << corner.x << ", " << corner.y;
        }
    }
}

namespace {

// The surface of a pond, seen from below. It recedes to the horizon in rows, one behind the other.
class RecedingSurfaceTest : public WaterDrawingTest {
protected:
    static constexpr int rowCount = 4;

    // Starts and draws once for each test, so the tests just read the vertices. From y = 270 the
    // camera looks at the surface from below.
    RecedingSurfaceTest()
    {
        WavePoolSettings settings = pond();
        settings.drawBackWater = true;
        columnCount = start(settings, {0, 270}).getColumns().count();
        stage.draw([&] { water.drawBack(view(), {}); });
        vertices = stage.vertices();
    }

    // The farthest row is the first. Each column gives it a vertex on either edge.
    const host::Vertex& nearEdge(int row, int column) const
    {
        // With the 11 columns of a pond, row 1 and column 2 give 2 * (11 + 2) = 26 for the near
        // edge, and the far edge follows at 27. Indices past the end throw.
        return vertices.at(2 * (row * columnCount + column));
    }
    const host::Vertex& farEdge(int row, int column) const
    {
        return vertices.at(2 * (row * columnCount + column) + 1);
    }

    int columnCount = 0;
    std::vector<host::Vertex> vertices;
};

}

TEST_F(RecedingSurfaceTest, HasNoSeamsBetweenItsRows)
{
    // The two accessors rely on this layout. For 11 columns it amounts to 2 * 4 * 11 = 88
    // vertices.
    ASSERT_EQ(std::ssize(vertices), 2 * rowCount * columnCount);
    for (int row = 0; row + 1 < rowCount; ++row)
        for (int column = 0; column < columnCount; ++column) {
            // The near edge of a row and the far edge of the next nearer one are the same line, so
            // position, pattern and opacity have to match exactly. Four rows have three such
            // lines.
            const host::Vertex& behind = nearEdge(row, column);
            const host::Vertex& before = farEdge(row + 1, column);
            EXPECT_EQ(behind.y, before.y) << "there is a gap between two rows";
            EXPECT_EQ(behind.v, before.v) << "the pattern breaks off between two rows";
            EXPECT_EQ(behind.a, before.a) << "one row is clearer than the next";
        }
}

TEST_F(RecedingSurfaceTest, FadesOutAtTheHorizon)
{
    const double horizon = water.getHorizonY(view().getMatrix(), {});
    // Row 0 is the farthest, so its far edge is where the surface ends.
    EXPECT_NEAR(farEdge(0, 0).y, (view().getMatrix() * Vector2d(0, horizon)).y, 0.01)
        << "it doesn't end at the horizon";
    EXPECT_EQ(farEdge(0, 0).a, 0) << "it ends in a hard edge";
}

TEST_F(WaterDrawingTest, ThePatternOfTheSurfaceRepeats)
{
    BGUI::ImageMap& tile = *TileImages::instance().getWaterTile(0);
    const int side = tile.getCellWidth();
    std::vector<unsigned char> pictures[2];
    for (const int i : {0, 1}) {
        stage.draw([&] {
            // For i = 1 the range from side to 2 * side lies wholly beyond the first picture, so
            // it looks the same only if the pattern starts over.
            tile.blitAlphaRectFxFMat(i * side, 0, (i + 1) * side, side, 1, 0, 0, 0, 1, 0, 1);
        });
        pictures[i] = stage.headless.frame().pixels;
    }
    EXPECT_TRUE(pictures[0] == pictures[1]) << "the pattern ends after one picture";
    // Two blank pictures would be equal as well, so an empty drawing has to differ from the
    // pattern.
    stage.draw([] {});
    EXPECT_FALSE(stage.headless.frame().pixels == pictures[0]) << "the pattern isn't seen";
}

TEST_F(WaterDrawingTest, APoolWithFadedEdgesIsTransparentThereAndOnlyThere)
{
    WavePoolSettings settings = pond();
    settings.fadeEdges = true;
    const WaveColumns& columns = start(settings, {}).getColumns();
    const std::vector<host::Vertex> vertices = frontVertices();
    ASSERT_FALSE(vertices.empty());
    for (const host::Vertex& vertex : vertices) {
        // Undoes the mapping to the screen: the camera stands at the origin, which is drawn in the
        // middle.
        const double x = vertex.x - width / 2, y = vertex.y - height / 2; // in the level
        // The margin of 1 absorbs rounding. Neighbouring columns of the pond are about 20 units
        // apart, so none but the outermost falls within it. The surface isn't treated as an edge
        // and has to stay visible.
        const bool isOnTheLeft = x < columns.getX(0) + 1;
        const bool isOnTheRight = x > columns.getX(columns.count() - 1) - 1;
        const bool isAtTheBottom = y > settings.bottomRight.y - 1;
        if (isOnTheLeft || isOnTheRight || isAtTheBottom) {
            EXPECT_EQ(vertex.a, 0) << "an edge is hard";
        } else {
            EXPECT_GT(vertex.a, 0) << "there is no water between the edges";
        }
    }
}

TEST_F(WaterDrawingTest, ADelayedSkyAppearsAfterSomeSeconds)
{
    WavePoolSettings settings = openSea();
    settings.delayDrawBackground = true;
    start(settings, {});
    for (const double seconds : {1, 10}) {
        // Time is set directly instead of running the water. The sky must be absent after 1 second
        // and present after 10.
        subLevelTime = seconds;
        stage.draw([&] { water.drawSky(view(), {}); });
        EXPECT_EQ(stage.vertices().empty(), seconds == 1) << "after " << seconds << " seconds";
    }
}

TEST_F(WaterDrawingTest, WithoutItsPicturesAndSoundsTheWaterIsDrawnInPlainColours)
{
    // Needs a name, as a temporary would be gone before start() looks for any picture.
    const support::GameFolders folderWithoutPicturesAndSounds;
    start(openSea(), {});
    Diver diver;
    diver.vel = {0, 1200};
    // The splash brings in flecks and a sound, which have to do without their files too.
    water.splashPosition({}, 10, diver.vel, diver);
    run(5);
    stage.draw([&] { drawPasses(camera); });
    // Six rectangles with 4 corners each allow for 24 vertices. Anything drawn from a picture
    // would come on top of these.
    constexpr std::size_t colours = 6; // rectangles of the sky and the water
    EXPECT_LE(stage.vertices().size(), colours * 4) << "a picture is drawn that is missing";
}

TEST_F(WaterDrawingTest, TheGameHasEveryPictureThatAParticleOrAWaterTypeNames)
{
    // A null name is accepted and stands for no picture, so just the names that are given have to
    // lead to a cell.
    const auto expectCells = [](std::span<const char* const> names) {
        for (const char* const name : names)
            EXPECT_TRUE(!name || EffectCell(name).select().cell) << name << " is missing";
    };
    expectCells(Particle::pictures);
    expectCells(WaterParticle::pictures);
    expectCells(BloodParticle::pictures);
    expectCells(AirParticle::pictures);
    for (int type = 0; type < WaterLook::typeCount; ++type) {
        // The temporary array lives until the call is over, which is as long as the span needs it.
        expectCells(std::array{WaterLook::of(type).backCell, WaterLook::of(type).farBackCell});
        EXPECT_TRUE(TileImages::instance().getWaterTile(type)->canDraw())
            << "the surface of the " << WaterLook::of(type).name << " sea";
    }
}
