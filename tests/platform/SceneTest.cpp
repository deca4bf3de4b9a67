/*
 * Draws one page of 800 by 600 with texts, pictures, shapes and a wave, keeps it as a picture, and
 * compares a few pixels. The helpers first make a disc whose quarters differ in colour, so that a
 * flip, a turn or a tint shows in a single pixel. The bitmap font is cut from the page that the
 * outline font saves, so the outline font needs its height before that. Tint, alpha mode and clip
 * stay set between calls, which is why the drawing puts them back after use.
 */
#include "host/Files.h"
#include "platform/drawing/KVertexList.h"
#include "platform/text/KText.h"
#include "platform/text/KTrueText.h"
#include "support/AssetRoot.h"
#include "support/Stage.h"

#include <gtest/gtest.h>

#include <cmath>
#include <sstream>
#include <string>
#include <vector>

// One page with everything that the platform draws.

using support::Pixel;

namespace {

constexpr const char* story =
    "The shark swam through the bay and ate whatever was smaller than itself. It grew with every "
    "meal, and soon the fishermen counted their boats.\nNobody had warned the dolphins.";

// A disc with a colour in each quarter: red, green, blue and white from the top left.
std::unique_ptr<KGraphic> disc()
{
    constexpr int side = 64;
    std::vector<unsigned> pixels;
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            // The lowest byte is red and the highest alpha.
            const unsigned quarters[] = {0xff0000ff, 0xff00ff00, 0xffff0000, 0xffffffff};
            // The centre lies between the pixels 31 and 32, and what is outside the circle stays
            // transparent.
            const bool isInside = std::hypot(x - 31.5f, y - 31.5f) < 31;
            // The index counts quarters by row: x = 40, y = 10 gives 1, green, and x = 40, y = 40
            // gives 3, white.
            pixels.push_back(isInside ? quarters[x / 32 + y / 32 * 2] : 0);
        }
    }
    std::unique_ptr<KGraphic> picture = KTSL::createKGraphic();
    picture->makePictureFromArray(pixels.data(), side, side);
    return picture;
}

// Cuts a bitmap font out of the page that an outline font saves.
std::unique_ptr<KText> bitmapFont(KTrueText& outline)
{
    const std::string folder = host::files::writableFolder();
    EXPECT_TRUE(outline.saveFontTableAndBitmap(folder + "font.txt", folder + "font.bmp", 0));

    std::istringstream lines(host::files::read(folder + "font.txt"));
    std::string header;
    // The first line describes the table and holds no glyph.
    std::getline(lines, header);
    std::vector<KFont> table;
    for (KFont glyph; lines >> glyph.code >> glyph.x1 >> glyph.y1 >> glyph.x2 >> glyph.y2 >>
                      glyph.advance >> glyph.height >> glyph.picture >> glyph.xOffset >>
                      glyph.yOffset;)
        table.push_back(glyph);
    // The font gets a bare pointer without a count, so an empty entry marks the end.
    table.push_back({});

    auto font = std::make_unique<KText>(folder + "font.bmp", table.data());
    font->setUseYOffset(true);
    return font;
}

TEST(Scene, ShowsTextsAndPictures)
{
    support::Stage stage({800, 600});
    const support::AssetRoot fonts("/usr/share/fonts/opentype/comic-neue/");
    KTrueText outline("ComicNeue-Bold.otf");
    // Comes before bitmapFont, which saves the glyphs rendered at this height.
    outline.setHeightPix(24);
    const std::unique_ptr<KText> bitmap = bitmapFont(outline);
    const std::unique_ptr<KGraphic> picture = disc();

    // A wave of two colours, as deep as a sea.
    constexpr int columns = 40;
    const std::unique_ptr<KVertexList> wave = KTSL::createKVertexList();
    // The strip runs in pairs, an upper vertex at 2 * i and a lower one at 2 * i + 1.
    wave->setNumVertices(2 * columns);
    for (int i = 0; i < columns; ++i) {
        const auto x = static_cast<float>(i);
        for (const int bottom : {0, 1}) {
            const int vertex = 2 * i + bottom;
            // The last column stands at 39 * 20.6 = 803.4, just past the right edge of the page.
            wave->setVertexPos(vertex, x * 20.6f, bottom ? 80 : 15 * std::sin(x / 3));
            wave->setColour(vertex, 0, bottom ? 0.2f : 0.8f, 1, 1);
            // The point (48, 48) is in the white quarter, so the vertex colours are not tinted by
            // the picture.
            wave->setSource(vertex, picture.get(), 48, 48);
        }
    }

    stage.draw([&] {
        KGraphic& p = *picture;
        // The background is 0.1, 0.15 and 0.3 of 255, cut to the 25, 38 and 76 expected below.
        p.drawRect(0, 0, 800, 600, 0.1f, 0.15f, 0.3f, 1);

        outline.setColor(1, 1, 0.8f, 1);
        outline.drawMultiline(story, 20, 380, 20, KTextFace::styleLeft, 0, -1);
        bitmap->setColor(0.6f, 1, 0.6f, 1);
        bitmap->drawMultiline(story, 420, 780, 20, KTextFace::styleCentred, 0, 30);
        outline.drawStringCentered("centred", 0, 800, 260, 0);
        outline.drawStringFromRight(2718281828L, 790, 260, 0);

        p.blitAlphaRect(0, 0, 64, 64, 20, 320, false, false);
        p.blitAlphaRect(0, 0, 64, 64, 100, 320, true, false);
        // Turned by 45 degrees about its centre, (212, 352), the disc has green at the top.
        p.blitAlphaRectFx(0, 0, 64, 64, 180, 320, 45, 1, 1, false, false, 0, 0);
        p.blitAlphaRectFx(0, 0, 64, 64, 270, 320, 0, 1.3f, 0.5f, false, false, 0, 0);
        p.setBlitColor(1, 0.5f, 0.5f, 1);
        p.blitAlphaRect(0, 0, 64, 64, 360, 320, false, false);
        p.setBlitColor(1, 1, 1, 1);

        // Half red lies under the disc, and mode 0 adds to it: green on top gives 127, 255, 0.
        p.drawRect(440, 320, 504, 384, 0.5f, 0, 0, 1);
        p.setAlphaMode(0);
        p.blitAlphaRect(0, 0, 64, 64, 440, 320, false, false);
        p.setAlphaMode(1);

        // The disc would reach to x = 584, so the clip at 560 cuts off its right part.
        stage.window->setClipRect(true, 520, 330, 560, 374);
        p.blitAlphaRect(0, 0, 64, 64, 520, 320, false, false);
        stage.window->setClipRect(false, 0, 0, 0, 0);

        p.stretchAlphaRect(0, 0, 64, 64, 600, 340, 780, 370, 1, 0, false, false, 0, 0);
        p.drawLine(20, 420, 780, 440, 1, 1, 0, 1);
        p.drawArbitraryQuad(20, 450, 200, 440, 220, 500, 40, 490, 1, 0, 0, 1, 0, 1, 0, 1, 0, 0, 1,
                            1, 1, 1, 0, 1);
        // The six numbers are two rows: x stays as it is and y gets 530 added, so the lower edge
        // at 610 falls below the page.
        p.blitTriStripMat(wave.get(), 1, 0, 0, 0, 1, 530);
    });
    // Kept before the pixels are compared, so the picture is there even when a comparison fails.
    stage.headless.keepPicture("Platform");

    const struct {
        const char* what;
        int x, y;
        Pixel colour;
    } cases[] = {
        {"background", 5, 5, {25, 38, 76, 255}},
        {"red from the top left", 40, 340, {255, 0, 0, 255}},
        {"green after a flip", 120, 340, {0, 255, 0, 255}},
        {"green, turned from the right to the top", 212, 330, {0, 255, 0, 255}},
        {"tinted white", 404, 364, {255, 127, 127, 255}},
        {"green added to red", 484, 340, {127, 255, 0, 255}},
        {"clipped on the left only", 525, 350, {255, 0, 0, 255}},
        {"nothing beyond the clip", 562, 352, {25, 38, 76, 255}},
    };
    for (const auto& test : cases)
        EXPECT_EQ(stage.headless.pixel(test.x, test.y), test.colour) << test.what;
}

}
