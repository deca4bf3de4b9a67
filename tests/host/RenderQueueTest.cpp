/*
 * Checks what the render queue, its textures and its targets put on the screen, by drawing small
 * frames and reading single pixels back. A frame is filled inside headless.draw, whose function
 * adds commands; they are sorted and run after it returns. Design points have y upwards while
 * pixels are counted from the top, so with a height of 32 a point at y lies in row 31 - y. The
 * fixture shares one engine among its tests and sets the design size anew for each; the tests of
 * the texture cache and of a texture's lifetime make engines of their own.
 */
#include "host/Files.h"
#include "host/drawing/RenderTarget.h"
#include "support/HeadlessEngine.h"
#include "support/LogCapture.h"

#include <gtest/gtest.h>

using host::Blend;
using support::Pixel;

namespace {

constexpr Pixel black = {0, 0, 0, 255};
constexpr Pixel red = {255, 0, 0, 255};
constexpr Pixel green = {0, 255, 0, 255};
constexpr Pixel blue = {0, 0, 255, 255};

using Corners = host::Vertex[4];

// A frame of 64 x 32 whose pixels are design points, and pictures to fill it with.
class Rendering : public testing::Test {
protected:
    // Undoes the design size that an earlier test may have left. Without its two pictures a test
    // would read a null pointer, so it stops here.
    void SetUp() override
    {
        ASSERT_TRUE(white && quarters);
        headless.engine.view().setDesignResolution(64, 32);
    }

    static std::shared_ptr<host::Texture> picture(int width, int height,
                                                  const std::vector<Pixel>& pixels)
    {
        std::vector<std::uint8_t> bytes;
        for (const Pixel& pixel : pixels)
            bytes.insert(bytes.end(), pixel.begin(), pixel.end());
        return host::Texture::create(width, height, bytes);
    }

    // A square with its lower left corner at x, y. It shows the texture `repeats` times.
    void add(host::RenderQueue& queue, int order, const host::Texture& texture, float x, float y,
             float side, Pixel colour = {255, 255, 255, 255}, Blend blend = Blend::premultiplied,
             float repeats = 1)
    {
        Corners corners;
        // Counts upper left, upper right, lower left, lower right, the order that addQuad gets
        // everywhere here. The place takes 1 - down but the texture takes down, since design y
        // grows upwards and the rows of a picture downwards.
        for (int i = 0; i < 4; ++i) {
            const float right = float(i % 2);
            const float down = float(i / 2);
            corners[i] = {right * side,
                          (1 - down) * side,
                          0,
                          std::uint8_t(colour[0]),
                          std::uint8_t(colour[1]),
                          std::uint8_t(colour[2]),
                          std::uint8_t(colour[3]),
                          right * repeats,
                          down * repeats};
        }
        queue.addQuad(order, texture, blend, corners, {.tx = x, .ty = y});
    }

    // Must stand before the pictures: members are initialised in this order, and a texture needs
    // an engine that is already there.
    support::HeadlessEngine& headless = support::HeadlessEngine::kept({64, 32});
    host::RenderQueue& queue = headless.engine.queue();
    std::shared_ptr<host::Texture> white = picture(1, 1, {{255, 255, 255, 255}});
    std::shared_ptr<host::Texture> quarters =
        picture(2, 2, {red, green, blue, {255, 255, 255, 255}});
};

TEST_F(Rendering, FillsExactlyThePixelsThatWereAsked)
{
    headless.draw([&](host::RenderQueue& queue) { add(queue, 0, *white, 10, 10, 10, red); });
    // The square covers y from 10 to 20, which is rows 32 - 20 = 12 to 31 - 10 = 21. Each pixel
    // inside is paired with a neighbour just outside.
    const std::pair<Pixel, Pixel> cases[] = {
        {headless.pixel(10, 12), red},   {headless.pixel(19, 21), red},
        {headless.pixel(9, 12), black},  {headless.pixel(20, 21), black},
        {headless.pixel(10, 11), black}, {headless.pixel(19, 22), black},
    };
    for (const auto& [seen, wanted] : cases)
        EXPECT_EQ(seen, wanted);
}

TEST_F(Rendering, PicturesStandUprightAndTurnWithTheirTransform)
{
    quarters->setParameters({host::Filter::nearest, host::Filter::nearest});
    headless.draw([&](host::RenderQueue& queue) {
        add(queue, 0, *quarters, 0, 16, 16);
        const Corners corners = {{0, 16, 0, 255, 255, 255, 255, 0, 0},
                                 {16, 16, 0, 255, 255, 255, 255, 1, 0},
                                 {0, 0, 0, 255, 255, 255, 255, 0, 1},
                                 {16, 0, 0, 255, 255, 255, 255, 1, 1}};
        // Takes x, y to 48 - y, 16 + x. The red corner 0, 16 lands at 32, 16, the lower left of
        // its new place, and the green one, 16, 16, at 32, 32 above it.
        const host::Transform quarterTurn = {0, 1, -1, 0, 48, 16}; // counter-clockwise
        queue.addQuad(0, *quarters, Blend::premultiplied, corners, quarterTurn);
    });
    EXPECT_EQ(headless.pixel(4, 4), red);
    EXPECT_EQ(headless.pixel(12, 4), green);
    EXPECT_EQ(headless.pixel(4, 12), blue);

    EXPECT_EQ(headless.pixel(36, 4), green);
    EXPECT_EQ(headless.pixel(36, 12), red);
    EXPECT_EQ(headless.pixel(44, 12), blue);
}

TEST_F(Rendering, RunsCommandsByOrderAndThenByCall)
{
    std::string calls;
    headless.draw([&](host::RenderQueue& queue) {
        // Red and green share an order and a place, so the green seen below proves that the later
        // call is drawn on top. The command with -5000 is added last and still runs first.
        add(queue, 5, *white, 0, 0, 10, red);
        add(queue, 5, *white, 0, 0, 10, green);
        queue.addCustom(6, [&] { calls += "b"; });
        queue.addCustom(6, [&] { calls += "c"; });
        add(queue, -7, *white, 0, 0, 20, blue);
        queue.addCustom(-5000, [&] { calls += "a"; });
    });
    EXPECT_EQ(calls, "abc");
    EXPECT_EQ(headless.pixel(5, 27), green);
    EXPECT_EQ(headless.pixel(15, 27), blue);
    // The commands can still be read after the frame, in sorted order.
    EXPECT_EQ(queue.commands().front().order, -5000);
}

TEST_F(Rendering, MixesByItsBlend)
{
    headless.draw([&](host::RenderQueue& queue) {
        // Under the veil the blue keeps 1 - 128/255 of its 100, about 50, and the red is added as
        // it is, being premultiplied already. The additive square takes nothing away: 50 and 100
        // both stay.
        add(queue, 0, *white, 0, 0, 32, {0, 0, 100, 255});
        add(queue, 1, *white, 0, 0, 16, {50, 0, 0, 128});
        add(queue, 2, *white, 16, 0, 16, {50, 0, 0, 255}, Blend::additive);
    });
    const Pixel veiled = headless.pixel(8, 24);
    EXPECT_EQ(veiled[0], 50);
    EXPECT_NEAR(veiled[2], 50, 1);
    EXPECT_EQ(veiled[3], 255);
    EXPECT_EQ(headless.pixel(24, 24), (Pixel{50, 0, 100, 255}));
}

// Each draw costs time, so a frame of many small ones would be slow.
TEST_F(Rendering, NeighboursWithOnePictureAreOneDraw)
{
    headless.draw([&](host::RenderQueue& queue) {
        for (int i = 0; i < 10; ++i)
            add(queue, i, *white, float(i), 0, 1);
        for (int i = 0; i < 10; ++i)
            add(queue, 10 + i, *quarters, float(i), 0, 1);
        // Same picture but another blend, which costs the third draw. Its colour is all zero, so
        // it adds nothing to the frame.
        add(queue, 20, *quarters, 0, 0, 1, {0, 0, 0, 0}, Blend::additive);
        // Order 5 puts it among the white squares. Its own colour does not split the draw, as
        // colour belongs to the vertices.
        add(queue, 5, *white, 40, 10, 1, red); // called late, drawn among its like
    });
    EXPECT_EQ(queue.drawCalls(), 3);
    EXPECT_EQ(queue.commands().size(), 22u);
    EXPECT_EQ(headless.pixel(40, 21), red);
}

// Many more than the queue has reserved room for.
TEST_F(Rendering, KeepsEveryCommandOfACrowdedFrame)
{
    constexpr int crowd = 20000;
    headless.draw([&](host::RenderQueue& queue) {
        add(queue, 0, *white, 0, 0, 16, red);
        // With four corners each, these squares make some 80,000 vertices, more than a 16-bit
        // index can number. The first, the last and the small ones between are looked at, so a
        // loss at either end would show.
        for (int i = 1; i < crowd; ++i)
            add(queue, i, *white, 16, 0, 1, blue);
        add(queue, crowd, *white, 32, 0, 16, green);
    });
    EXPECT_EQ(queue.commands().size(), crowd + 1u);
    EXPECT_EQ(headless.pixel(5, 25), red);
    EXPECT_EQ(headless.pixel(16, 31), blue);
    EXPECT_EQ(headless.pixel(40, 25), green);
}

TEST_F(Rendering, RefusesTrianglesOfVerticesThatDontExist)
{
    support::LogCapture log;
    headless.draw([&](host::RenderQueue& queue) {
        const host::Vertex vertices[3] = {};
        // Three vertices have the indices 0 to 2, so 3 is one too many. The queue must notice
        // before it reads that far.
        const std::uint16_t indices[] = {0, 1, 3};
        queue.addTriangles(0, *white, Blend::premultiplied, vertices, indices, {});
    });
    EXPECT_EQ(log.count("beyond"), 1);
}

TEST_F(Rendering, TakesNothingOutsideAFrame)
{
    headless.draw([](host::RenderQueue&) {});
    // Goes to the queue directly, after its frame is over. If the commands were kept, the next
    // render would draw the square and run the function that fails.
    add(queue, 0, *white, 0, 0, 32);
    queue.addCustom(0, [] { FAIL(); });
    headless.engine.render();
    EXPECT_TRUE(queue.commands().empty());
    EXPECT_EQ(headless.pixel(5, 5), black);
}

TEST_F(Rendering, TheScissorHoldsToTheEndOfItsFrame)
{
    headless.draw([&](host::RenderQueue& queue) {
        // The scissor is set by a command, so that it takes effect between others, here before the
        // square of order 1. It leaves columns 10 to 14 and rows 17 to 21.
        queue.addCustom(0, [&] { headless.engine.view().setScissor({10, 10, 5, 5}); });
        add(queue, 1, *white, 0, 0, 64, red);
    });
    EXPECT_EQ(headless.pixel(9, 19), black);
    EXPECT_EQ(headless.pixel(10, 17), red);
    EXPECT_EQ(headless.pixel(14, 21), red);
    EXPECT_EQ(headless.pixel(15, 19), black);
    EXPECT_EQ(headless.pixel(12, 22), black);

    // No scissor is set this time, and the corner is red again: the last frame's has not stayed.
    headless.draw([&](host::RenderQueue& queue) { add(queue, 0, *white, 0, 0, 64, red); });
    EXPECT_EQ(headless.pixel(0, 0), red);
}

TEST_F(Rendering, TheDesignAreaKeepsItsShapeAndItsScissor)
{
    host::View& view = headless.engine.view();
    view.setDesignResolution(100, 100); // shown in the middle, 32 pixels wide
    // The scale is 32 / 100 = 0.32, so the area takes columns 16 to 47. The square is far larger,
    // and the black beside the area shows that it is cut off there.
    headless.draw([&](host::RenderQueue& queue) { add(queue, 0, *white, -100, -100, 300, red); });
    EXPECT_EQ(headless.pixel(15, 16), black);
    EXPECT_EQ(headless.pixel(16, 0), red);
    EXPECT_EQ(headless.pixel(47, 31), red);
    EXPECT_EQ(headless.pixel(48, 16), black);

    headless.draw([&](host::RenderQueue& queue) {
        // In pixels this begins at column 16 + 50 * 0.32 = 32 and reaches 16 rows up from the
        // bottom, to row 16.
        queue.addCustom(0, [&] { view.setScissor({50, 0, 50, 50}); });
        add(queue, 1, *white, 0, 0, 100, red);
    });
    EXPECT_EQ(headless.pixel(31, 20), black);
    EXPECT_EQ(headless.pixel(32, 20), red);
    EXPECT_EQ(headless.pixel(40, 15), black);

    const host::Point nearMiddle = view.toDesign({32, 16}); // the middle of that pixel
    // Column 32 has its middle at 32.5, which is 16.5 from the area's left edge at 16; dividing by
    // the scale gives design points. From below, the middle of row 16 is 32 - 16.5 = 15.5.
    EXPECT_FLOAT_EQ(nearMiddle.x, 16.5f / 0.32f);
    EXPECT_FLOAT_EQ(nearMiddle.y, 15.5f / 0.32f);
}

// As 1366 x 768 points do on a screen of 1920 x 1080 pixels, of which they reach 1079.5.
TEST_F(Rendering, ADesignAreaThatNearlyFitsFillsTheFrame)
{
    host::View& view = headless.engine.view();
    // The first two fall short by less than a pixel: 49 points high at a scale of 0.64 are 31.36
    // rows, and 99 wide are 63.36 columns. The third has a scale of 2 and is 60 columns wide, so
    // two stay black on each side.
    for (const host::Size design : {host::Size{100, 49}, host::Size{99, 50}, host::Size{30, 16}}) {
        view.setDesignResolution(design.width, design.height);
        const auto width = float(design.width), height = float(design.height);
        headless.draw([&](host::RenderQueue& queue) {
            // A scissor around the whole design area must not bring the thin border back.
            queue.addCustom(0, [&] { view.setScissor({0, 0, width, height}); });
            add(queue, 1, *white, 0, 0, 100, red);
        });
        const Pixel border = design.width == 30 ? black : red; // this one lacks four pixels
        EXPECT_EQ(headless.pixel(0, 0), border) << width;
        EXPECT_EQ(headless.pixel(63, 31), border) << width;
    }
}

// Such a frame needn't be painted, which saves the battery.
TEST_F(Rendering, KnowsAFrameThatLooksLikeTheLastOne)
{
    const auto drawing = [&](float x, Blend blend, bool doesAsBefore) {
        headless.draw([=, this](host::RenderQueue& queue) {
            add(queue, 0, *quarters, x, 0, 10, red, blend);
            // The queue cannot look into a function, so the caller says whether it does the same
            // as in the last frame.
            queue.addCustom(1, [] {}, doesAsBefore);
        });
        return queue.looksAsBefore();
    };
    // Gives the next frame something to be compared with. After it, one thing changes at a time:
    // the place, the blend, then the word of the custom command, which counts against its own
    // frame alone.
    drawing(0, Blend::premultiplied, true);
    EXPECT_TRUE(drawing(0, Blend::premultiplied, true));
    EXPECT_FALSE(drawing(0.1f, Blend::premultiplied, true));
    EXPECT_FALSE(drawing(0.1f, Blend::additive, true));
    EXPECT_FALSE(drawing(0.1f, Blend::additive, false));
    EXPECT_TRUE(drawing(0.1f, Blend::additive, true));
}

TEST_F(Rendering, PicturesOfAnySizeRepeat)
{
    const auto stripes = picture(3, 1, {red, green, blue});
    stripes->setParameters(
        {host::Filter::nearest, host::Filter::nearest, host::Wrap::repeat, host::Wrap::repeat});
    headless.draw([&](host::RenderQueue& queue) {
        // Two repeats of three stripes over 30 pixels make each stripe 5 wide: red from 0, green
        // from 5, blue from 10, and red again from 15. A width of 3 is no power of two.
        add(queue, 0, *stripes, 0, 0, 30, {255, 255, 255, 255}, Blend::premultiplied, 2);
    });
    EXPECT_EQ(headless.pixel(2, 16), red);
    EXPECT_EQ(headless.pixel(7, 16), green);
    EXPECT_EQ(headless.pixel(17, 16), red);
    EXPECT_EQ(headless.pixel(27, 16), blue);
}

// A texture whose filter wants levels that it hasn't got would be black.
TEST_F(Rendering, FiltersWaitForTheirMipMaps)
{
    const auto checks = picture(2, 2, {red, blue, blue, red});
    // Asks for mip levels before there are any. Until generateMipMaps is called, the texture has
    // to be drawn with some other filter.
    checks->setParameters({.minify = host::Filter::linearMipLinear});
    const auto middle = [&] {
        headless.draw([&](host::RenderQueue& queue) { add(queue, 0, *checks, 10, 10, 1); });
        return headless.pixel(10, 21);
    };
    EXPECT_NE(middle(), black);
    checks->generateMipMaps();
    // The square is one pixel for a picture of 2 x 2, so the smallest level is used, the mean of
    // two red and two blue pixels: 255 / 2, about 128.
    EXPECT_NEAR(middle()[0], 128, 2);
}

TEST_F(Rendering, APictureThatIsGoneIsDrawnOnceMore)
{
    headless.draw([&](host::RenderQueue& queue) {
        // The last pointer outside the queue goes when this function returns, before the commands
        // run, so the texture's contents have to last until then.
        const auto passing = picture(1, 1, {green});
        add(queue, 0, *passing, 0, 0, 32);
    });
    EXPECT_EQ(headless.pixel(5, 5), green);
}

// Creatures are measured by drawing them into such a target.
TEST_F(Rendering, ATargetGivesItsPictureBack)
{
    host::RenderTarget target({8, 4});
    ASSERT_TRUE(target.isUsable());
    host::RenderQueue own;

    // The order matters: the target is begun before its queue runs and ended before it is read,
    // and the queue takes commands only between open and close. The size given to execute is the
    // target's.
    target.begin();
    own.open();
    add(own, 0, *white, 0, 0, 2, {100, 0, 0, 128});
    own.close();
    own.execute({8, 4});
    target.end();

    const host::Image image = target.read();
    const auto pixel = [&](int x, int y) {
        // Four bytes for each pixel, with the top row first. The square of 2 at the bottom of a
        // target 4 high therefore fills rows 2 and 3.
        const auto* from = image.pixels.data() + (y * image.width + x) * 4;
        return Pixel{from[0], from[1], from[2], from[3]};
    };
    EXPECT_EQ(pixel(1, 2), (Pixel{100, 0, 0, 128}));
    EXPECT_EQ(pixel(1, 1), (Pixel{0, 0, 0, 0}));
    EXPECT_EQ(pixel(2, 3), (Pixel{0, 0, 0, 0}));

    // The engine's own frame must come out at its full size again after the target has been in
    // use.
    headless.draw([&](host::RenderQueue& queue) { add(queue, 0, *white, 0, 0, 64, blue); });
    EXPECT_EQ(headless.pixel(60, 5), blue);
}

TEST_F(Rendering, ImpossiblePicturesAreRefused)
{
    support::LogCapture log;
    // Enough for four pixels. The first has no width, the second is over a million wide, and the
    // last would need 64 bytes; each refusal leaves one line in the log.
    const std::vector<std::uint8_t> bytes(16);
    EXPECT_FALSE(host::Texture::create(0, 4, bytes));
    EXPECT_FALSE(host::Texture::create(1 << 20, 1, bytes));
    EXPECT_FALSE(host::Texture::create(4, 4, bytes)); // fewer pixels than it says
    EXPECT_EQ(log.lines.size(), 3u);
}

}

TEST(TextureCache, LoadsAFileOnce)
{
    support::HeadlessEngine headless({16, 16});
    const std::string path = host::files::writableFolder() + "half.png";
    const host::Image halfRed = {1, 1, 4, {255, 0, 0, 128}};
    ASSERT_TRUE(host::files::writeAtomic(path, host::encodePng(halfRed)));

    host::TextureCache& textures = headless.engine.textures();
    const auto texture = textures.load(path);
    ASSERT_TRUE(texture);
    // With the file gone, the second load can only be answered from the cache, and with the same
    // texture.
    host::files::remove(path);
    EXPECT_EQ(textures.load(path), texture);

    support::LogCapture log;
    EXPECT_FALSE(textures.load("missing.png"));
    EXPECT_EQ(log.count("missing.png"), 1);
}

TEST(TextureCache, PreloadsEachFileUnderItsOwnNameAndSkipsBrokenOnes)
{
    support::HeadlessEngine headless({16, 16});
    constexpr int count = 20, broken = 7;
    std::vector<std::string> paths;
    for (int i = 0; i < count; ++i) {
        paths.push_back(host::files::writableFolder() + std::to_string(i) + ".png");
        // Each picture is one wider than the last, so a width tells which file it came from, and a
        // mix-up among the names would show.
        std::string file = host::encodePng({i + 1, 1, 4, std::vector<std::uint8_t>(4 * (i + 1))});
        if (i == broken)
            file[file.find("IDAT") + 4] ^= 1;
        ASSERT_TRUE(host::files::writeAtomic(paths.back(), file));
    }

    host::TextureCache& textures = headless.engine.textures();
    textures.preload(paths);

    const support::LogCapture quiet;
    for (int i = 0; i < count; ++i) {
        // Removed before the load, so the texture must come from the preload. The broken one gives
        // no texture, which counts as width 0.
        host::files::remove(paths[i]);
        const auto texture = textures.load(paths[i]);
        EXPECT_EQ(texture ? texture->width() : 0, i == broken ? 0 : i + 1);
    }
}

// A safeguard, as the game has only one engine. A second one gives its textures the same names, and an old
// texture that goes must not take the new one along.
TEST(Texture, OutlivesItsEngineWithoutHarm)
{
    const std::uint8_t white[] = {255, 255, 255, 255};
    std::shared_ptr<host::Texture> old;
    {
        support::HeadlessEngine headless({16, 16});
        old = host::Texture::create(1, 1, white);
    }
    support::HeadlessEngine headless({16, 16});
    const auto texture = host::Texture::create(1, 1, white);
    // The test says something only if both textures have the same name, so it stops if they don't.
    ASSERT_EQ(texture->name(), old->name());
    // Lets the old texture go while the new one is in use. If this deleted by name alone, the
    // square below would lose its picture.
    old.reset();
    headless.draw([&](host::RenderQueue& queue) {
        const Corners corners = {{0, 16, 0, 255, 0, 0, 255, 0, 0},
                                 {16, 16, 0, 255, 0, 0, 255, 1, 0},
                                 {0, 0, 0, 255, 0, 0, 255, 0, 1},
                                 {16, 0, 0, 255, 0, 0, 255, 1, 1}};
        queue.addQuad(0, *texture, Blend::premultiplied, corners, {});
    });
    EXPECT_EQ(headless.pixel(5, 5), red);
}
