#include "effects/EffectsTest.h"
#include "effects/particles/Particle.h"
#include "effects/water/TileImages.h"
#include "graphics/Shapes.h"
#include "platform/drawing/KMatrix.h"
#include "support/GameFolders.h"

#include <set>
#include <stdexcept>

using BGUI::Vector2d;

namespace {

class WaterDrawingTest : public EffectsTest {
protected:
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
        water.clearPools();
        water.activateVisuals();
        WavePool& pool = water.addPool(settings);
        camera.setPos(centre);
        water.initialize(view().getMatrix());
        run(100);
        return pool;
    }

    void drawPasses(const SpriteCamera& through, const TransferLevelInfo& transfer = {})
    {
        const SpriteToScreen mapping = ElementEngine::plainView(through, transfer);
        water.drawSky(mapping, transfer);
        water.drawFarBack(mapping, transfer);
        water.drawBack(mapping, transfer);
        water.drawParticles(mapping);
        water.drawFront(mapping, transfer);
    }

    // Draws over red, which no water or sky has much of, and expects none of it to show.
    void expectCovered(const std::string& name, const std::function<void()>& drawing)
    {
        stage.draw([&] {
            BGUI::Shapes::instance().drawFillRect(nullptr, 0, 0, width, height, 1, 0, 0, 1);
            drawing();
        });
        stage.headless.keepPicture(name);
        for (const int x : {0, 257, width - 1})
            for (int y = 0; y < height; ++y) {
                const support::Pixel pixel = stage.headless.pixel(x, y);
                ASSERT_LE(pixel[0], pixel[2]) << name << " at " << x << ", " << y;
            }
    }

    std::vector<host::Vertex> frontVertices(const TransferLevelInfo& transfer = {})
    {
        stage.draw([&] { water.drawFront(view(), transfer); });
        return stage.vertices();
    }
};

}

TEST_F(WaterDrawingTest, SkyAndWaterCoverTheScreenFromEveryDepth)
{
    for (int type = 0; type < WaterLook::typeCount; ++type)
        for (const int depth : {-220, 20, 200, 290, 600}) {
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
    diver.vel = {400, -1200};
    water.splashPosition({100, 0}, -12, diver.vel, diver);
    for (const int steps : {4, 10, 14, 22}) {
        run(steps);
        expectCovered("splash" + std::to_string(steps), [&] { drawPasses(camera); });
    }
}

TEST_F(WaterDrawingTest, TheLevelBeingLeftStillFillsTheWideningView)
{
    start(openSea(), {0, 100});
    SpriteCamera oldCamera = camera;
    oldCamera.setZoom(2.5);
    SpriteCamera newCamera;
    newCamera.setPos({0, 40});
    const TransferLevelInfo transfer = {true, 0.5, false, 0.4, &newCamera, &oldCamera};
    expectCovered("leaving", [&] { drawPasses(oldCamera, transfer); });

    const std::vector<host::Vertex> front = frontVertices(transfer);
    EXPECT_GT(front[0].x, -100) << "only the edge columns are moved";
    start(pond(), {});
    EXPECT_NEAR(frontVertices(transfer)[0].x, frontVertices()[0].x - 2000, 0.01);
}

TEST_F(WaterDrawingTest, TwoCamerasFarApartBothSeeWaves)
{
    WavePoolSettings settings = openSea();
    settings.numCameras = 2;
    settings.levelWidth = 9700;
    const WavePool& pool = start(settings, {});
    EXPECT_EQ(pool.getColumns().count(), 501);

    Options::instance().setGameWidth(width / 2);
    expectCovered("split", [&] {
        for (const int half : {0, 1}) {
            KMatrix moved;
            moved.translation(half * width / 2.0f, 0, 0);
            stage.window->setWorldMatrix(&moved);
            stage.window->setClipRect(true, half * width / 2, 0, (half + 1) * width / 2, height);
            camera.setPos(half == 0 ? Vector2d(-4500, -60) : Vector2d(4500, 280));
            drawPasses(camera);
        }
        stage.window->setDefaultWorldView();
        stage.window->setClipRect(false, 0, 0, width, height);
    });
}

TEST_F(WaterDrawingTest, TheFrontStripsFollowTheColumns)
{
    const WaveColumns& columns = start(pond(), {}).getColumns();
    const std::vector<host::Vertex> vertices = frontVertices();
    ASSERT_EQ(vertices.size(), 22u + 22 + 24);
    const std::span row = std::span(vertices).first(22);
    const std::span tint = std::span(vertices).subspan(22, 22);
    const std::span foam = std::span(vertices).last(24);

    for (int i = 0; i < 11; ++i) {
        const double waveY = height / 2 + columns.getHeight(i);
        EXPECT_NEAR(row[2 * i].x, width / 2 + columns.getX(i), 0.01);
        EXPECT_NEAR(row[2 * i].y, waveY + 15, 0.01);
        EXPECT_NEAR(row[2 * i + 1].y, waveY, 0.01);
        EXPECT_EQ(std::pair(+row[2 * i].a, +row[2 * i + 1].a), std::pair(153, 191));
        EXPECT_EQ(tint[2 * i].y, row[2 * i].y);
        EXPECT_NEAR(tint[2 * i + 1].y, height / 2 + 200, 0.01);
        EXPECT_NEAR(foam[2 * i].y, waveY + 11, 0.01);
        EXPECT_NEAR(foam[2 * i + 1].y, waveY + 19, 0.01);
    }
    EXPECT_GT(foam[0].a, 100) << "the foam is clearly seen";
    EXPECT_EQ(foam[22].x, foam[20].x);
    EXPECT_EQ(foam[22].u, foam[0].u) << "the picture starts again";

    camera.setOpacity(0.5); // as in a move to the next sub-level
    EXPECT_EQ(frontVertices()[0].a, 153 / 2);

    run(1);
    const float flow = std::abs(frontVertices()[0].u - row[0].u); // in widths of the picture
    EXPECT_GT(flow, 0);
    EXPECT_LT(flow, 0.05);
}

TEST_F(WaterDrawingTest, EveryLayerOfLightAndOfDebrisIsDrawn)
{
    const auto verticesWith = [&](bool back, bool front, std::array<bool, 3> specks) {
        WavePoolSettings settings = openSea();
        settings.lightRay1 = back;
        settings.lightRay2 = front;
        settings.debrisVisible = {specks[0], specks[1], specks[2]};
        start(settings, {0, 500});
        stage.draw([&] { drawPasses(camera); });
        return stage.vertices().size();
    };
    const std::size_t plain = verticesWith(false, false, {});
    EXPECT_GT(verticesWith(true, false, {}), plain);
    const auto isRay = [](const host::Vertex& corner) { return corner.a > 0 && corner.a < 40; };
    EXPECT_GT(std::ranges::count_if(stage.vertices(), isRay), 20) << "the rays are faint";
    EXPECT_GT(verticesWith(false, true, {}), plain);
    EXPECT_GT(verticesWith(false, false, {true, false, false}), plain);
    EXPECT_GT(verticesWith(false, false, {false, true, false}), plain);
    EXPECT_GT(verticesWith(false, false, {false, false, true}), plain);
}

TEST_F(WaterDrawingTest, TheWaterBeforeACreatureHidesLittleOfIt)
{
    const auto brightnessOver = [&](double background) {
        stage.draw([&] {
            BGUI::Shapes::instance().drawFillRect(nullptr, 0, 0, width, height, background,
                                                  background, background, 1);
            water.drawFront(view(), {});
        });
        std::vector<int> green;
        for (int y = 5; y < height; y += 10)
            for (int x = 5; x < width; x += 10)
                green.push_back(stage.headless.pixel(x, y)[1]);
        return green;
    };
    for (int type = 0; type < WaterLook::typeCount; ++type) {
        WavePoolSettings settings = openSea(type);
        settings.debrisVisible = {false, false, true};
        start(settings, {0, 500});
        const std::vector<int> dark = brightnessOver(0);
        const std::vector<int> bright = brightnessOver(1);
        for (std::size_t i = 0; i < dark.size(); ++i)
            ASSERT_GT(bright[i] - dark[i], 180) << type << ' ' << i;
    }
}

// The pool itself lies in the middle third of the screen.
TEST_F(WaterDrawingTest, SeenFromAboveTheFarSeaReachesBothSidesOfTheScreenAndPassesSlowly)
{
    WavePoolSettings settings = pond();
    settings.drawBackWater = true;
    const WavePool& pool = start(settings, {});
    std::vector<float> nearEnds, farEnds; // of the two layers of the far sea
    const auto drawAt = [&](double x) {
        camera.setPos({x, -100});
        stage.draw([&] { water.drawBack(view(), {}); });
        const std::vector<host::Vertex> vertices = stage.vertices();
        if (vertices.empty())
            throw std::runtime_error("there is no far sea");
        const auto [left, right] = std::ranges::minmax(vertices, {}, &host::Vertex::x);
        EXPECT_LE(left.x, 0) << x;
        EXPECT_GE(right.x, width) << x;
        const auto leftEndAt = [&](double line) {
            const double y = (view().getMatrix() * Vector2d(0, line)).y;
            float end = width;
            for (const host::Vertex& vertex : vertices)
                if (std::abs(vertex.y - y) < 0.01)
                    end = std::min(end, vertex.x);
            return end;
        };
        const double camDiff = pool.getCamDiff(view().getMatrix(), {});
        nearEnds.push_back(leftEndAt(pool.getPosY45Middle2(camDiff)));
        farEnds.push_back(leftEndAt(pool.getPosY45Middle1(camDiff)));
    };
    drawAt(30);
    run(1);
    drawAt(30);
    EXPECT_NEAR(nearEnds[0], nearEnds[1], 2) << "it hardly moves by itself";
    nearEnds.clear();
    farEnds.clear();
    for (const double x : {-30, 0, 30})
        drawAt(x);
    const float nearWay = nearEnds.front() - nearEnds.back();
    EXPECT_LT(nearWay, 55) << "it passes more slowly than the waves";
    EXPECT_LT(farEnds.front() - farEnds.back(), nearWay - 5) << "the farther, the more slowly";
}

TEST_F(WaterDrawingTest, EachWaterTypeHasASurfaceAndAFarSeaOfItsOwn)
{
    const struct {
        const char* what;
        double cameraY;
        int x, top, bottom; // of a part that no wave moves
    } parts[] = {{"surface from below", 270, width / 2, 60, 72},
                 {"far sea", -100, 50, 294, 314},
                 {"farthest sea", -100, 50, 265, 284}};
    WavePoolSettings settings = pond();
    settings.drawBackWater = true;
    for (const auto& part : parts) {
        WavePool& pool = start(settings, {0, part.cameraY});
        std::set<std::vector<support::Pixel>> looks;
        for (int type = 0; type < WaterLook::typeCount; ++type) {
            pool.setWaterType(type);
            stage.draw([&] { water.drawBack(view(), {}); });
            std::vector<support::Pixel> look;
            for (int y = part.top; y < part.bottom; ++y)
                look.push_back(stage.headless.pixel(part.x, y));
            looks.insert(look);
        }
        EXPECT_EQ(looks.size(), WaterLook::typeCount) << part.what;
    }
}

TEST_F(WaterDrawingTest, SkyAndWaterAreBrightestAtTheHorizon)
{
    std::set<support::Pixel> skies;
    for (int type = 0; type < WaterLook::typeCount; ++type) {
        WavePoolSettings settings = openSea(type);
        settings.skyHeightWorld = 300;
        settings.waterDepthWorld = 300;
        start(settings, {0, -40}); // with the horizon at y = 224
        const auto drawBackdrop = [&](double opacity) {
            camera.setOpacity(opacity);
            stage.draw([&] {
                water.drawSky(view(), {});
                water.drawFarBack(view(), {});
            });
        };
        const auto brightness = [&](int y) {
            const support::Pixel pixel = stage.headless.pixel(0, y);
            return pixel[0] + pixel[1] + pixel[2];
        };
        drawBackdrop(1);
        skies.insert(stage.headless.pixel(0, 50));
        const int horizon = brightness(230);
        EXPECT_GT(brightness(215), brightness(50) + 50) << type;
        EXPECT_GT(horizon, brightness(590) + 50) << type;
        for (const int step : {0, 1, 2, 3}) {
            EXPECT_GT(brightness(55 + 50 * step), brightness(5 + 50 * step)) << type << ' ' << step;
            EXPECT_LT(brightness(320 + 90 * step), brightness(230 + 90 * step))
                << type << ' ' << step;
        }
        drawBackdrop(0.5);
        EXPECT_NEAR(brightness(230), horizon / 2, 5) << "it fades with its sub-level";
    }
    EXPECT_EQ(skies.size(), WaterLook::typeCount);
}

TEST_F(WaterDrawingTest, TheSkyReachesDownByItsOffsetAndUpByItsHeight)
{
    const auto heights = [&](double offset) {
        WavePoolSettings settings = openSea();
        settings.skyBottomOffsetY = offset;
        settings.skyHeightWorld = 100;
        start(settings, {});
        stage.draw([&] { water.drawSky(view(), {}); });
        std::set<int> found;
        for (const host::Vertex& corner : stage.vertices())
            found.insert(static_cast<int>(std::lround(corner.y)));
        if (found.size() < 2)
            throw std::runtime_error("there is no sky");
        return found;
    };
    const int horizon = *heights(0).rbegin();
    EXPECT_EQ(*heights(30).rbegin(), horizon + 30);
    const int top = *std::next(heights(0).begin()); // of the gradient, below a plain part
    EXPECT_NEAR(horizon - top, 100, 5);
}

TEST_F(WaterDrawingTest, SeenFromBelowTheSurfaceEndsInWaterAndNotInSky)
{
    for (int type = 0; type < WaterLook::typeCount; ++type) {
        start(openSea(type), {0, 270});
        stage.draw([&] { water.drawFarBack(view(), {}); });
        const auto horizon =
            static_cast<int>(height / 2 + water.getHorizonY(view().getMatrix(), {}) - 270);
        EXPECT_LT(stage.headless.pixel(9, horizon - 3)[0],
                  stage.headless.pixel(9, horizon + 3)[0] + 20)
            << type;
    }
}

TEST_F(WaterDrawingTest, FarBelowTheWavesTheTintIsOneQuadOverTheWholePool)
{
    start(pond(), {0, height / 2 + 100});
    const std::vector<host::Vertex> vertices = frontVertices();
    ASSERT_EQ(vertices.size(), 22u + 4 + 24);
    const std::span tint = std::span(vertices).subspan(22, 4);

    for (const int side : {0, 1}) {
        EXPECT_NEAR(tint[2 * side].x, width / 2 - 100 + 200 * side, 0.01);
        EXPECT_LT(tint[2 * side].y, 0);
        EXPECT_NEAR(tint[2 * side + 1].y, 100, 0.01);
    }
}

TEST_F(WaterDrawingTest, TheRowsJoinWithoutGapsUpToTheHorizon)
{
    WavePoolSettings settings = pond();
    settings.drawBackWater = true;
    start(settings, {0, 270});
    stage.draw([&] { water.drawBack(view(), {}); });
    const std::vector<host::Vertex> rows = stage.vertices(); // the farthest first
    ASSERT_EQ(rows.size(), 4u * 22);

    EXPECT_NEAR(rows[1].y, height / 2 - 270 + 5 * 9.1, 0.01);
    EXPECT_EQ(rows[1].a, 0);
    for (int near = 0; near < 3 * 22; near += 2) {
        const host::Vertex& joining = rows[near + 22 + 1];
        EXPECT_EQ(std::tie(rows[near].y, rows[near].v, rows[near].a),
                  std::tie(joining.y, joining.v, joining.a));
        EXPECT_EQ(rows[near].a, 255) << "nothing shows through";
    }

    start(pond(), {0, 270});
    stage.draw([&] { water.drawBack(view(), {}); });
    EXPECT_EQ(stage.vertices().size(), 3u * 22 + 24) << "without a horizon, foam ends the surface";
}

TEST_F(WaterDrawingTest, ThePatternOfTheSurfaceRepeats)
{
    BGUI::ImageMap& tile = *TileImages::instance().getWaterTile(0);
    const int side = tile.getCellWidth();
    std::vector<unsigned char> pictures[2];
    for (const int i : {0, 1}) {
        stage.draw([&] {
            tile.blitAlphaRectFxFMat(i * side, 0, (i + 1) * side, side, 1, 0, 0, 0, 1, 0, 1);
        });
        pictures[i] = stage.headless.frame().pixels;
    }
    EXPECT_TRUE(pictures[0] == pictures[1]);
}

TEST_F(WaterDrawingTest, FadedEdgesAreClear)
{
    WavePoolSettings settings = pond();
    settings.fadeEdges = true;
    const WaveColumns& columns = start(settings, {}).getColumns();
    const std::vector<host::Vertex> vertices = frontVertices();
    ASSERT_EQ(vertices.size(), 22u + 22 + 8 + 24);
    for (const host::Vertex& vertex : vertices) {
        const double x = vertex.x - width / 2;
        const bool isEdge =
            x < columns.getX(0) + 1 || x > columns.getX(10) - 1 || vertex.y > height / 2 + 199;
        EXPECT_EQ(vertex.a == 0, isEdge);
    }
}

TEST_F(WaterDrawingTest, ADelayedSkyAppearsAfterThreeSeconds)
{
    WavePoolSettings settings = openSea();
    settings.delayDrawBackground = true;
    start(settings, {});
    for (const double time : {2.9, 3.0}) {
        subLevelTime = time;
        stage.draw([&] { water.drawSky(view(), {}); });
        EXPECT_EQ(stage.vertices().empty(), time < 3);
    }
}

TEST_F(WaterDrawingTest, MissingPicturesAndSoundsAreSkipped)
{
    const support::GameFolders empty;
    start(openSea(), {});
    Diver diver;
    diver.vel = {0, 1200};
    water.splashPosition({}, 10, diver.vel, diver);
    run(5);
    stage.draw([&] { drawPasses(camera); });
    EXPECT_LE(stage.vertices().size(), 6u * 4) << "only the gradients need no picture";
}

TEST_F(WaterDrawingTest, TheGameHasEveryPictureThatAParticleOrAWaterTypeNames)
{
    const auto expectCells = [](std::span<const char* const> names) {
        for (const char* const name : names)
            EXPECT_TRUE(!name || EffectCell(name).select().cell) << name;
    };
    expectCells(Particle::pictures);
    expectCells(WaterParticle::pictures);
    expectCells(BloodParticle::pictures);
    expectCells(AirParticle::pictures);
    for (int type = 0; type < WaterLook::typeCount; ++type) {
        expectCells(std::array{WaterLook::of(type).backCell, WaterLook::of(type).farBackCell});
        EXPECT_TRUE(TileImages::instance().getWaterTile(type)->canDraw());
    }
}
