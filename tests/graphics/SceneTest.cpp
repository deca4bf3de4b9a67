/*
 * Draws frames in a headless window and reads pixels back, to see whether sprites, pictures,
 * fonts, text blocks and skeletons come out in the right place and colour. The base fixture sets
 * the global display and options, then writes a test picture and its image map into a data folder
 * from which the registries load. A test sets up its objects, draws them inside a callback and
 * then checks the finished frame. The quarters of the test picture differ in colour, so a wrong
 * turn, flip or cut shows as a wrong colour.
 */
#include "DataFolder.h"
#include "core/Display.h"
#include "graphics/Shapes.h"
#include "graphics/SpriteCamera.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/images/ChunkedImage.h"
#include "graphics/images/GridImage.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"
#include "graphics/sprites/AnimationDefs.h"
#include "graphics/sprites/Sprite.h"
#include "graphics/text/Fonts.h"
#include "graphics/text/TextBlock.h"
#include "graphics/text/TextOverlay.h"
#include "profile/Options.h"
#include "support/GameStep.h"
#include "support/LogCapture.h"
#include "support/Stage.h"
#include "support/Texts.h"

#include <gtest/gtest.h>

using namespace BGUI;
using support::Pixel;

namespace {

constexpr Pixel black = {0, 0, 0, 255};
constexpr Pixel white = {255, 255, 255, 255};
constexpr Pixel red = {255, 0, 0, 255};
constexpr Pixel green = {0, 255, 0, 255};
constexpr Pixel blue = {0, 0, 255, 255};

// 64 x 64 pixels: red and green above, blue and white below, so that a pixel tells how it was turned.
std::string quarters()
{
    // The pixels lie row by row from the top with four bytes each, 64 * 64 * 4 = 16384 in all, so
    // y must be the outer loop. At x = 40, y = 10 the choice below gives green, at x = 10, y = 40
    // blue.
    host::Image image{64, 64, 4, {}};
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) {
            const Pixel& colour = y < 32 ? (x < 32 ? red : green) : (x < 32 ? blue : white);
            image.pixels.insert(image.pixels.end(), colour.begin(), colour.end());
        }
    return host::encodePng(image);
}

// The whole module at work: files, registries, a camera and the frames that come out of it.
class SceneTest : public testing::Test {
protected:
    static constexpr int width = 640;
    static constexpr int height = 480;

    // The stage is a member and exists before this body runs, so its window can be lent to the
    // global display as a plain pointer. Display and options must be given the same size.
    SceneTest()
    {
        display.window = stage.window.get();
        display.width = width;
        display.height = height;
        Options::instance().setGameWidth(width);
        Options::instance().setGameHeight(height);

        data.write(std::string(DataFolder::graphics) + "quarters.png", quarters());
        // Being always needed, the map is loaded without a test asking for it. Its cells cut out
        // the whole picture or one quarter, such as the lower right one for "white".
        data.write(DataFolder::imageMaps, R"(<imagemaps>
            <imagemap name="quarters" alwaysneeded="true" width="64" height="64">
                <cell name="whole" x1="0" y1="0" x2="64" y2="64"/>
                <cell name="red" x1="0" y1="0" x2="32" y2="32"/>
                <cell name="white" x1="32" y1="32" x2="64" y2="64"/>
            </imagemap></imagemaps>)");
    }
    // This body runs before the members are destroyed, so the global display lets go of the window
    // while the stage still owns it. Without it, the display would keep a pointer to a window that
    // is gone.
    ~SceneTest() override { display = {}; }

    void draw(const std::function<void()>& drawing)
    {
        stage.draw(drawing);
        const auto* info = testing::UnitTest::GetInstance()->current_test_info();
        // The counter gives each frame of a test a name of its own, such as
        // ACameraShowsASpriteInItsPlace1, so that a later frame doesn't take the name of an
        // earlier one.
        stage.headless.keepPicture(info->name() + std::to_string(++frames));
    }
    Pixel pixel(int x, int y) { return stage.headless.pixel(x, y); }

    // How much of a rectangle isn't black.
    double inked(int x1, int y1, int x2, int y2)
    {
        // The result is a share from 0 to 1. The right and lower edges don't belong to the
        // rectangle, which mustn't be empty, since the count is divided by its area.
        int count = 0;
        for (int y = y1; y < y2; ++y)
            for (int x = x1; x < x2; ++x) {
                const Pixel p = pixel(x, y);
                // Very dark pixels still count as black: 20, 20, 20 adds up to 60 and isn't
                // counted, 21, 20, 20 is.
                count += p[0] + p[1] + p[2] > 60;
            }
        return double(count) / ((x2 - x1) * (y2 - y1));
    }

    // Without it, only the bitmap fonts draw.
    void addTypeface() const
    {
        // The typeface comes from the system that runs the tests, so it must be installed at this
        // path.
        data.copy("/usr/share/fonts/opentype/comic-neue/ComicNeue-Regular.otf",
                  std::string(DataFolder::fonts) + "ar.ttf");
    }

    // Declared first and so destroyed last, it is there while the stage and the data folder are
    // set up and taken down.
    const support::LogCapture quiet;
    const support::GameStep step{0.1};
    support::Stage stage{{width, height}}; // outlives the registries, which the data folder empties
    const DataFolder data;

private:
    int frames = 0;
};

// A camera that shows 2 pixels a unit, with (1000, 0) in the middle, and a sprite of the coloured quarters.
class SpriteSceneTest : public SceneTest {
protected:
    SpriteSceneTest()
    {
        // A zoom of 0.5 doubles all lengths on the screen. A point at 950, -50 lies 50 units left
        // of and above the camera, so it comes to 320 - 100 = 220 and 240 - 100 = 140.
        SpriteCamera camera;
        camera.setPos({1000, 0});
        camera.setZoom(0.5);
        view.setToCamera(camera, 1, 1, 0, 0, width, height, false, {});

        sprite.setImageMap("quarters");
        sprite.setPos({950, -50}); // its middle is at 220, 140 on the screen
        sprite.setWidth(64);
    }

    void drawSprite()
    {
        draw([&] { sprite.draw(view); });
    }

    SpriteToScreen view;
    Sprite sprite;
};

}

TEST_F(SpriteSceneTest, ACameraShowsASpriteInItsPlace)
{
    drawSprite();
    EXPECT_EQ(pixel(190, 110), red);
    EXPECT_EQ(pixel(250, 170), white);
    // The sprite is 64 units or 128 pixels wide and begins at 220 - 64 = 156, so this pixel lies 6
    // to the left of it.
    EXPECT_EQ(pixel(150, 140), black) << "it is too large";
}

TEST_F(SpriteSceneTest, ASpriteTurnsToTheLeft)
{
    sprite.angle = 90; // brings the green corner from the top right to the top left
    drawSprite();
    EXPECT_EQ(pixel(190, 110), green);
    EXPECT_EQ(pixel(190, 170), red);
}

TEST_F(SpriteSceneTest, ASpriteCanBeMirroredAndTransparent)
{
    sprite.setFlip(true, false);
    // Over black, an opacity of one half leaves 255 / 2, about 128, of a full colour. The mirrored
    // picture has green at the top left and red at the top right.
    sprite.setBlitColour(1, 1, 1, 0.5f);
    drawSprite();
    EXPECT_EQ(pixel(190, 110)[0], 0) << "it isn't mirrored";
    EXPECT_NEAR(pixel(190, 110)[1], 128, 2);
    EXPECT_NEAR(pixel(250, 110)[0], 128, 2);
}

TEST_F(SpriteSceneTest, AnAnimatedSpriteShowsOnePictureAfterTheOther)
{
    AnimationDef blink;
    blink.addFrame("red", {.length = 1});
    blink.addFrame("white", {.length = 1});
    // Two lengths of 1 become two halves of the cycle, which then lasts 0.4. Each update moves on
    // by the game step of 0.1, a quarter of the cycle.
    blink.normalizeTimes();
    blink.setTime(0.4);
    blink.setLooping(true);
    AnimationDefs::instance().addCopiedAnimation("blink", blink);
    sprite.playAnimation(AnimationDefs::get("blink"), 1, nullptr);

    // The positions after the updates are 0.25, 0.5, 0.75, 0, 0.25 and 0.5. The second picture
    // begins exactly at 0.5, and the fourth update starts the cycle again.
    const Pixel expectedBlinks[] = {red, white, white, red, red, white};
    for (const Pixel& expected : expectedBlinks) {
        sprite.update();
        drawSprite();
        EXPECT_EQ(pixel(220, 140), expected);
    }
}

TEST_F(SceneTest, PicturesLoadWhenTheyAreNeeded)
{
    ImageMap& map = *ImageMaps::get("quarters");
    EXPECT_TRUE(map.getLoaded()); // always needed
    EXPECT_EQ(ImageMaps::instance().getTotalPixelsInMemory(), 64u * 64u);
    // Takes away the need of all maps, yet this one stays loaded, because the mark for always
    // needed counts as well.
    ImageMaps::instance().setAllNeeded(false);
    ImageMaps::instance().loadUnloadNeeded();
    EXPECT_TRUE(map.getLoaded());

    // Both marks must be off before a map is unloaded. Changing them does nothing visible until
    // loadUnloadNeeded acts on them.
    map.setAlwaysNeeded(false);
    map.setNeeded(false);
    ImageMaps::instance().loadUnloadNeeded();
    EXPECT_FALSE(map.getLoaded());
    map.setNeeded(true);
    ImageMaps::instance().loadUnloadNeeded();
    EXPECT_TRUE(map.getLoaded());
}

TEST_F(SceneTest, NoPictureIsLoadedFromOutsideOfItsFolderOrFromABrokenFile)
{
    // This is a proper picture, so its bytes can't be the reason why it doesn't load, unlike those
    // of the broken one.
    data.write("game/built/secret.png", quarters());
    data.write(std::string(DataFolder::graphics) + "broken.png", "no picture");
    for (const char* name : {"../secret", "broken", "missing"}) {
        ImageMap other{std::string(name)};
        other.loadAllGraphics();
        EXPECT_FALSE(other.getLoaded()) << name;
    }
}

TEST_F(SceneTest, APhotoTakesItsOpacityFromItsMask)
{
    // Opaque on the left. Pictures are told by their bytes, whatever their names say.
    host::Image mask{64, 64, 4, {}};
    // Adds four equal bytes for a pixel. i % 64 is the column, so the left 32 columns get 255 and
    // the right ones 0, in the alpha as in the colours.
    for (int i = 0; i < 64 * 64; ++i)
        mask.pixels.insert(mask.pixels.end(), 4, i % 64 < 32 ? 255 : 0);
    const std::string photo = std::string(DataFolder::graphics) + "photo";
    data.write(photo + ".jpg", quarters());
    data.write(photo + "mask.png", host::encodePng(mask));

    const auto drawPhoto = [this] {
        // A new map for each drawing looks for its files again. One that was kept would still hold
        // the picture loaded before the .png was written.
        ImageMap map("photo");
        map.loadAllGraphics();
        map.addFullImageCell();
        map.setCell(0);
        draw([&] { map.blitAlphaRect(0, 0); });
    };
    drawPhoto();
    EXPECT_EQ(pixel(10, 10), red);
    EXPECT_EQ(pixel(50, 10), black);

    // The picture is opaque everywhere, so green at the right shows that the mask isn't applied to
    // it.
    data.write(photo + ".png", quarters()); // comes first, and has an opacity of its own
    drawPhoto();
    EXPECT_EQ(pixel(50, 10), green);
}

// A large picture may be cut into pieces, which lie in any order in one or more files.
TEST_F(SceneTest, ThePiecesOfAPictureStandTogetherAtAnySize)
{
    // Here the right half comes first.
    data.write("comics/page.xml", R"(<page width="64" height="64"><file name="piece">
        <chunk srcX1="0" srcY1="0" srcX2="32" srcY2="64" dstX="32" dstY="0"/>
        <chunk srcX1="32" srcY1="0" srcX2="64" srcY2="64" dstX="0" dstY="0"/>
        <chunk srcX1="32" srcY1="0" srcX2="64" srcY2="64" dstX="0"/>
    </file><file name="missing"><chunk srcX1="0" srcY1="0" srcX2="9" srcY2="9" dstX="0" dstY="0"/>
    </file><file/></page>)");
    data.write("comics/piece.png", quarters());

    ChunkedImage image;
    EXPECT_FALSE(image.isImageLoaded());
    // Of the pieces, only the first two are usable. The third has no dstY. Drawn last with 0 in
    // its place, it would lay green and white over the red and blue at the right. The missing file
    // and the one without a name mustn't stop the loading either.
    image.loadXML("comics/", "page");
    EXPECT_EQ(image.getWidth(), 64);
    draw([&] {
        image.blitAlphaRectFx(10, 10, 1);
        image.blitAlphaRectSize(100, 10, 128, 32, 1);
    });
    // The halves have changed places: green and white stand at the left now, red and blue at the
    // right. In the second drawing the picture is 128 x 32, so 110, 36 is its point 5, 52, which
    // is white, and y = 44 lies below its end at 42.
    EXPECT_EQ(pixel(20, 20), green);
    EXPECT_EQ(pixel(60, 20), red);
    EXPECT_EQ(pixel(110, 36), white);
    EXPECT_EQ(pixel(220, 36), blue);
    EXPECT_EQ(pixel(220, 44), black);
}

// The title and the comics fade like this.
TEST_F(SceneTest, APictureInOneFileCanBeTintedAndFadeOut)
{
    data.write("comics/piece.png", quarters());
    ChunkedImage image;
    image.loadNonChunked("comics/", "piece");
    image.setBlitColour(1, 0, 1, 1); // without green, so that white becomes purple
    draw([&] { image.blitAlphaRect(10, 10); });
    EXPECT_EQ(pixel(60, 60), (Pixel{255, 0, 255, 255}));

    draw([&] {
        image.blitAlphaRectFx(10, 10, 0);
        image.blitAlphaRectSize(100, 10, 128, 32, 0);
    });
    EXPECT_EQ(inked(0, 0, width, height), 0) << "it is seen though it has faded out";
}

// Swaying plants are drawn like this.
TEST_F(SceneTest, APictureOnAGridBendsAndWaitsUntilItIsLoaded)
{
    ImageMap& map = *ImageMaps::get("quarters");
    // The map is always needed and so already loaded. It is unloaded by hand to have a grid whose
    // picture isn't there yet.
    map.unloadAllGraphics();
    GridImage grid;
    grid.setCell(ImageMaps::instance().getPair("whole"));
    // Two cells each way have three rows and three columns of corners, hence the loops up to and
    // including 2.
    grid.createGrid(2, 2);
    for (int row = 0; row <= 2; ++row)
        for (int column = 0; column <= 2; ++column)
            grid.setVertexPos(column, row, column * 40.0f, row * 40.0f + (column == 1 ? 30 : 0));
    grid.updateVertexList();

    Matrix2d place;
    place.setTranslate(100, 50);
    draw([&] { grid.draw(place, 1); });
    EXPECT_EQ(inked(0, 0, width, height), 0);

    map.loadAllGraphics();
    draw([&] { grid.draw(place, 1); });
    // The left edge of the grid is at x = 100, the middle at 140 and the right edge at 180. The
    // outer columns have their corners at y = 50, 90 and 130, the middle one at 80, 120 and 160.
    // So 140, 70 is still above the picture, and 144, 150 is in its lower right quarter.
    EXPECT_EQ(pixel(105, 60), red);
    EXPECT_EQ(pixel(175, 60), green);
    EXPECT_EQ(pixel(105, 125), blue);
    EXPECT_EQ(pixel(140, 70), black); // the middle column hangs lower
    EXPECT_EQ(pixel(144, 150), white);
    draw([&] { grid.draw(place, 0); });
    EXPECT_EQ(inked(0, 0, width, height), 0) << "it is seen though it has faded out";

    GridImage copy(grid); // has no shape of its own yet
    draw([&] { copy.draw(place, 1); });
    EXPECT_EQ(inked(0, 0, width, height), 0);
}

namespace {

// With the game's two bitmap fonts, whose letters are "A", which is red, and "B", which is white and hangs lower.
class FontSceneTest : public SceneTest {
protected:
    FontSceneTest()
    {
        for (const char* name : {"title42", "button50"}) {
            data.write(std::string(DataFolder::fonts) + name + ".png", quarters());
            // The A is cut from the red quarter and the B from the white one. The line of nonsense
            // stands between them to show that reading goes on after it, and the last line ends in
            // a comment.
            data.write(std::string(DataFolder::fonts) + name + ".glyphs",
                       "# code x1 y1 x2 y2 advance height xoffset yoffset\n"
                       "65 0 0 15 19 18 20 0 0\nnonsense\n66 32 32 47 51 18 20 0 6 # lower\n");
        }
    }
};

}

TEST_F(FontSceneTest, EveryFontDrawsItsTextButTheMissingOnes)
{
    addTypeface();
    draw([&] {
        // Goes one slot beyond the known ones at both ends. Even there getFont must give a font
        // that can be used, as its result is dereferenced at once. The rows are 30 pixels apart,
        // from y = 0 for slot -1 to 330 for slot 10.
        for (int slot = -1; slot <= 10; ++slot) {
            Font& font = *Fonts::instance().getFont(static_cast<BGUI::FontSlot>(slot));
            font.setColour(1, 1, 1, 1);
            font.drawStringFromLeft("BAA", 10, 30 + slot * 30);
            font.drawStringFromRight("BAA", 630, 30 + slot * 30);
        }
    });
    for (int slot = -1; slot <= 10; ++slot) {
        const bool hasFace = slot >= 0 && slot <= 9 && slot != int(FontSlot::bigger);
        const int y = 30 + slot * 30;
        // Each end of the row is looked at in a box of 50 x 30 pixels, so a font that draws must
        // ink more than 45 of its 1500.
        EXPECT_EQ(inked(10, y, 60, y + 30) > 0.03, hasFace) << slot;
        EXPECT_EQ(inked(580, y, 630, y + 30) > 0.03, hasFace) << slot;
    }
}

TEST_F(FontSceneTest, AnUnknownNameGivesTheNormalFont)
{
    // Compares pointers: a name leads to the same font object as its slot.
    EXPECT_EQ(Fonts::instance().getFont("title_font"), Fonts::instance().getFont(FontSlot::title));
    EXPECT_EQ(Fonts::instance().getFont("no such name"),
              Fonts::instance().getFont(FontSlot::normal));
}

TEST_F(FontSceneTest, ABitmapFontTakesItsLettersAndTheirPlacesFromItsTable)
{
    Font& title = *Fonts::instance().getFont(FontSlot::title);
    title.setColour(1, 1, 1, 1);
    draw([&] { title.drawStringFromLeft("BA", 10, 10); });
    constexpr int letterWidth = 18, gap = 3;
    EXPECT_EQ(title.getHeightPix(), 40);
    EXPECT_EQ(title.getStringWidth("AB"), letterWidth + gap + letterWidth);
    // The B begins 6 pixels down, at y = 16, so 13 is above it and 20 inside. The A begins at x =
    // 10 + 18 + 3 = 31 and isn't lowered, so it is already there at y = 13.
    EXPECT_EQ(pixel(12, 10 + 3), black) << "the B doesn't hang lower";
    EXPECT_EQ(pixel(12, 10 + 10), white);
    EXPECT_EQ(pixel(10 + letterWidth + gap + 3, 10 + 3), red);
}

TEST_F(SceneTest, AClippedTextIsDrawnWholeOrNotAtAll)
{
    addTypeface();
    Font& font = *Fonts::instance().getFont(FontSlot::smaller);
    font.setColour(1, 1, 1, 1);
    const int textWidth = font.getStringWidth("WWWW");
    const int textHeight = font.getHeightPix();

    const struct {
        int left, top, right, bottom; // how far the clip rectangle reaches beyond the text
        bool isDrawn;
    } cases[] = {
        {0, 0, 0, 0, true},   {-5, 0, -5, 0, true},         {0, -1, 0, 0, false},
        {0, 0, 0, -1, false}, {-textWidth, 0, 9, 0, false}, {9, 0, -textWidth, 0, false},
    };
    for (const auto& c : cases) {
        // A negative reach cuts into the text. With -5 at the left and the right the text is still
        // drawn whole, but a single pixel missing at the top or bottom hides it. With -textWidth
        // the rectangle lies wholly beside the text.
        font.setClipping(true, 100 - c.left, 100 - c.top, 100 + textWidth + c.right,
                         100 + textHeight + c.bottom);
        draw([&] { font.drawStringFromLeft("WWWW", 100, 100); });
        for (const int x : {100, 100 + textWidth - 10}) // at both ends
            EXPECT_EQ(inked(x, 100, x + 10, 100 + textHeight) > 0, c.isDrawn)
                << c.left << " " << c.top << " " << c.right << " " << c.bottom;
    }
}

// An outline font renders only the letters of the game's texts. The sign for a missing one is wider than an "i".
TEST_F(SceneTest, AnAccentedLetterIsOneLetterIfATextOfTheGameHasIt)
{
    addTypeface();
    // The word brings the accented letter into the game's texts before the font is first asked
    // for. In UTF-8 it has two bytes, which would be measured as two letters if they were taken
    // one by one.
    const support::Texts texts{{"yes", "Sí"}};
    const Font& font = *Fonts::instance().getFont(FontSlot::smaller);
    EXPECT_EQ(font.getStringWidth("í"), font.getStringWidth("i"));
}

// Texts of comics and the credits are drawn like this.
TEST_F(SceneTest, ATextBlockWrapsAndAlignsInItsBox)
{
    addTypeface();
    TextBlock block;
    block.setText("four words, two lines");
    block.setWidth(100);
    block.setHeight(200);
    block.setVAlign(2);                // at the bottom
    draw([&] { block.draw(20, 20); }); // no font yet
    EXPECT_EQ(inked(0, 0, width, height), 0);

    Font& font = *Fonts::instance().getFont(FontSlot::smaller);
    block.setFont(&font);
    block.setHAlign(2); // at the right
    block.setColor(1, 1, 1, 1);
    // The height is known only after a drawing with a font, since the text is broken into lines
    // there.
    EXPECT_EQ(block.getTextHeight(), 0);
    draw([&] { block.draw(20, 20); });
    EXPECT_EQ(block.getTextHeight(), 2 * font.getHeightPix());
    // The box reaches from 20, 20 to 120, 220. Text aligned at the bottom begins its own height
    // above 220.
    const int right = 20 + 100, bottom = 20 + 200, top = bottom - block.getTextHeight();
    EXPECT_GT(inked(right - 50, top, right, bottom), 0.05)
        << "it isn't at the right and the bottom";
    EXPECT_EQ(inked(0, 0, width, top - 5), 0) << "it begins higher up";
    EXPECT_EQ(inked(right + 3, 0, width, height), 0) << "it sticks out of its box";

    // Only the alpha follows the opacity.
    block.setOpacity(0);
    draw([&] { block.draw(20, 20); });
    EXPECT_EQ(inked(0, 0, width, height), 0);
}

TEST_F(SceneTest, ACentredTextBlockStandsInTheMiddleOfItsBox)
{
    addTypeface();
    TextBlock block;
    block.setFont(Fonts::instance().getFont(FontSlot::smaller));
    block.setColor(1, 1, 1, 1);
    block.setWidth(100);
    block.setHeight(200);
    block.setHAlign(1);
    block.setVAlign(1);
    const int middle = 20 + 200 / 2;
    for (const char* text : {"four words, two lines", "One"}) {
        block.setText(text);
        // The block must be drawn before its height is read below, or the height wouldn't belong
        // to the new text.
        draw([&] { block.draw(20, 20); });
        const int half = block.getTextHeight() / 2;
        EXPECT_GT(inked(45, middle - half, 95, middle), 0) << text << " stands too low";
        EXPECT_GT(inked(45, middle, 95, middle + half), 0) << text << " stands too high";
    }
    // Reads the last frame, the one with "One". The box is centred on x = 70, so the word has 25
    // pixels to either side.
    EXPECT_EQ(inked(0, 0, 45, height), 0) << "the short text stands too far left";
    EXPECT_EQ(inked(95, 0, width, height), 0) << "the short text stands too far right";
}

// A text overlay holds places for texts on a picture.
TEST_F(SceneTest, ATextOverlayAddsUpTheBlocksOfItsFiles)
{
    data.write(std::string(DataFolder::graphics) + "overlay.xml",
               R"(<overlay><block id="ok" x1="1" y1="2" x2="3" y2="4" angle="45.5" r="0.1" g="0.2"
               b="0.3" a="0.4"/><picture/><block/></overlay>)");
    // The constructor already reads the file once. The missing file adds nothing, and the second
    // reading appends the same blocks again, hence two pairs.
    TextOverlay overlay("overlay.xml");
    overlay.readXML("missing.xml");
    overlay.readXML("overlay.xml");
    const TextOverlayBlock whole = {1, 2, 3, 4, 45.5, 0.1, 0.2, 0.3, 0.4};
    // A block without attributes has zeros for its place, angle and colour but is opaque. The
    // picture element isn't taken for a block.
    const TextOverlayBlock plain = {0, 0, 0, 0, 0, 0, 0, 0, 1};
    EXPECT_EQ(overlay.getBlocks(), (std::vector{whole, plain, whole, plain}));
}

TEST_F(SceneTest, AMovingCameraShowsEverythingInItsPlace)
{
    addTypeface();

    // A body that dives while it swims, and a jaw at its front that opens by a quarter turn.
    const auto fish = std::make_shared<Skeleton>();
    SkeletonBone& body = fish->getRootBone()->addBone(std::make_unique<SkeletonBone>());
    body.setBaseLength(40);
    body.addCell(ImageMaps::instance().getPair("red"), 0);
    body.getBoneAnimations()[AnimationSlot::swim].addFrame(0).angle = 0;
    body.getBoneAnimations()[AnimationSlot::swim].addFrame(0.5f).angle = 90;
    SkeletonBone& jaw = body.addBone(std::make_unique<SkeletonBone>());
    jaw.setName("jaw_bottom");
    jaw.addCell(ImageMaps::instance().getPair("white"), 1).translation = {40, 0};
    jaw.getBoneAnimations()[AnimationSlot::mouthOpenWide].addFrame(0).angle = 90;

    SkeletonState pose(fish);
    BoneAnimationsPlaying animations;
    animations.setSkeletonState(&pose);
    animations.setNormalAnim(AnimationSlot::swim, 1, 0, true);
    animations.playOverrideAnim(AnimationSlot::mouthOpenWide, 1, true);

    SpriteCamera camera;
    // The animations must be put into the pose before its links are drawn. The view is made anew
    // for each frame because the camera moves between them.
    const auto drawAll = [&] {
        animations.updateSkeleton();
        SpriteToScreen view;
        view.setToCamera(camera, 1, 1, 0, 0, width, height, false, {});
        draw([&] {
            Shapes::instance().drawFillRect(&view, -100, 100, 100, 110, 0, 0, 1, 1);
            Shapes::instance().drawCircleEdge(&view, 0, 0, 90, 1, 1, 1, 1);
            for (const ImageBoneLinkState* link : pose.getOrderedBoneLinks())
                link->drawFromBone(view.getMatrix(), 1);
            Font& font = *Fonts::instance().getFont(FontSlot::normal);
            font.setColour(1, 1, 1, 1);
            font.drawStringCentered("fish", 0, width, 440);
        });
    };

    drawAll();
    // The jaw's joint is at the end of the body, 40 units along, and its picture 40 further, so it
    // is seen at 320 + 80 = 400. The opening of the mouth plays already but has no effect yet.
    EXPECT_EQ(pixel(320, 240), red);
    EXPECT_EQ(pixel(400, 240), white);
    EXPECT_EQ(pixel(320, 345), blue);

    // Brings in the override at once. The jaw turns down by 90 degrees around its joint at 360,
    // 240, which takes its picture to 360, 280.
    animations.blendInOverride(0);
    drawAll();
    EXPECT_EQ(pixel(400, 240), black);
    EXPECT_EQ(pixel(360, 280), white);

    // Starts the swimming at 0.5, where the body points straight down. The jaw's joint is then 40
    // units below the body's, and its own quarter turn makes it point left, so its picture is at
    // -40, 40, or 80 pixels left and down at this zoom.
    animations.setNormalAnim(AnimationSlot::swim, 1, 0.5f, true);
    camera.setPos({50, 0});
    camera.setZoom(0.5); // the body's joint is at 220, 240 now
    drawAll();
    EXPECT_EQ(pixel(220, 240), red);
    EXPECT_EQ(pixel(220 - 80, 240 + 80), white);
    EXPECT_EQ(pixel(220, 450), blue);
}
