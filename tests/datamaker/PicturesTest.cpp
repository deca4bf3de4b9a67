/*
 * Draws small SVG sources with makePictures, then checks the sheets, the XML that describes their
 * cells and the faults reported. The fixture begins with a shared style, a level theme "reef" and
 * an always needed theme "menu"; a test adds or replaces sources and calls make(), often several
 * times on the same output. Cell values are searched as text in "imagemaps.xml", pixels are read
 * back from the PNG files. make() doesn't empty the problems, so a test that goes on after a fault
 * does that itself.
 */
#include "datamaker/GameDataFolder.h"

#include "datamaker/Makers.h"
#include "datamaker/Surface.h"

namespace datamaker {
namespace {

std::string svg(const std::string& attributes, const std::string& content)
{
    return "<svg xmlns=\"http://www.w3.org/2000/svg\" " + attributes + ">" + content + "</svg>";
}

const std::string square = svg("viewBox=\"0 0 20 10\"", "<path d=\"M4 3H10V8H4Z\"/>");

class Pictures : public GameDataFolder {
protected:
    Pictures()
    {
        write("pictures/look.svg", svg("", "<style>.sea { fill: #0000ff }</style>"));
        write("pictures/levels/reef/crab.svg", square);
        write("pictures/always/menu/button.svg", square);
    }

    void make() { makePictures(gamedata, data, problems); }

    // The value of an attribute of a cell in "imagemaps.xml".
    std::string value(const std::string& cell, const std::string& attribute) const
    {
        const std::string maps = read("game/built/graphics/imagemaps.xml");
        const std::size_t line = maps.find("<cell name=\"" + cell + "\"");
        // The leading space keeps a name from matching the end of a longer one. The 3 skips that
        // space, the equals sign and the opening quote. For an unknown cell the position is
        // meaningless, and the return gives "none" without using it.
        const std::size_t begin = maps.find(" " + attribute + "=\"", line) + attribute.size() + 3;
        return line == std::string::npos ? "none"
                                         : maps.substr(begin, maps.find('"', begin) - begin);
    }

    Surface picture(const std::string& name) const
    {
        return Surface(cairo_image_surface_create_from_png(
            (data / "game/built/graphics" / (name + ".png")).c_str()));
    }
};

// A cell is one drawing on a sheet of several, with a border of 4 pixels around it. Here each drawing has 20 x 10 pixels
// and shows a square from (4, 3) to (10, 8).
TEST_F(Pictures, cutsCellsOfLevelsToWhatIsVisible)
{
    make();
    ASSERT_TRUE(problems.none());

    // The crab's square begins at (4, 3), so with one clear pixel the cut begins at (3, 2). It
    // keeps 6 + 2 by 5 + 2 pixels, which lie behind the border from (4, 4) to (12, 11). The button
    // keeps its 20 x 10 and ends at (24, 14).
    const struct {
        const char *cell, *attribute, *expected;
    } cases[] = {
        {"crab", "cropoffsetx", "3"},
        {"crab", "cropoffsety", "2"}, // one clear pixel remains
        {"crab", "origwidth", "20"},
        {"crab", "origheight", "10"},
        {"crab", "x1", "4"},
        {"crab", "x2", "12"},
        {"crab", "y1", "4"},
        {"crab", "y2", "11"},
        {"button", "cropoffsetx", "0"},
        {"button", "cropoffsety", "0"}, // widgets stretch it whole
        {"button", "x2", "24"},
        {"button", "y2", "14"},
    };
    for (const auto& [cell, attribute, expected] : cases)
        EXPECT_EQ(value(cell, attribute), expected) << cell << ' ' << attribute;
}

TEST_F(Pictures, areLoadedWithTheirLevelsUnlessTheyAreAlwaysNeeded)
{
    make();

    // The searched text holds both attributes, so each flag is checked for its own theme and the
    // two must stand next to each other.
    const std::string maps = read("game/built/graphics/imagemaps.xml");
    EXPECT_NE(maps.find("name=\"menu\" alwaysneeded=\"true\""), std::string::npos);
    EXPECT_NE(maps.find("name=\"reef\" alwaysneeded=\"false\""), std::string::npos);
}

// The two halves lie below each other on the sheet, each with a border of 4 pixels.
TEST_F(Pictures, foldsAWidePictureOntoOneSheet)
{
    write("pictures/whole/map.svg", svg("viewBox=\"0 0 3001 10\"", "<path d=\"M0 0H9V9Z\"/>"));
    make();
    ASSERT_TRUE(problems.none());

    // 3001 pixels split into 1501 and 1500. The first half lies from (4, 4) to (1505, 14). Its
    // lower border and the upper one of the second half add 8, so the second lies from (4, 22) to
    // (1504, 32) and is put back at x 1501.
    constexpr int border = 4, widerHalf = 1501;
    EXPECT_EQ(cairo_image_surface_get_width(picture("map").get()), border + widerHalf + border);
    const std::string description = read("game/built/graphics/map.xml");
    for (const char* expected :
         {R"(width="3001" height="10")", R"(srcX1="4" srcY1="4" srcX2="1505" srcY2="14" dstX="0")",
          R"(srcX1="4" srcY1="22" srcX2="1504" srcY2="32" dstX="1501")"})
        EXPECT_NE(description.find(expected), std::string::npos) << expected;
}

// The filter gives hard steps, as one does whose line is thinner than a pixel.
TEST_F(Pictures, smoothsThePixelStepsOfFiltersInWholePictures)
{
    // The discrete table makes each alpha either 0 or full, so without smoothing no pixel of the
    // slanted edge would be in between.
    write("pictures/whole/page.svg",
          svg("viewBox=\"0 0 40 40\"",
              "<filter id=\"hard\"><feComponentTransfer><feFuncA type=\"discrete\" "
              "tableValues=\"0 1\"/></feComponentTransfer></filter>"
              "<path filter=\"url(#hard)\" d=\"M5 5L35 14V35H5Z\"/>"));
    make();
    ASSERT_TRUE(problems.none()) << problems.lines()[0];

    const Surface page = picture("page");
    const unsigned char* pixels = cairo_image_surface_get_data(page.get());
    // Counts the pixels that are partly clear. A pixel has four bytes, the last of them alpha on a
    // little-endian machine, and the rows follow each other without gaps, so one index runs
    // through all 1600.
    int between = 0;
    for (int i = 0; i < 40 * 40; ++i)
        between += pixels[4 * i + 3] > 0 && pixels[4 * i + 3] < 255;
    EXPECT_GT(between, 15);
}

TEST_F(Pictures, readsAttributesHoweverTheyAreWritten)
{
    // The remark holds a false size and a false cell name that must be passed over. The real tag
    // has single quotes, a line break, a tab and spaces around an equals sign. Its width of 60 for
    // 30 units doubles the drawing, hence the expected 60.
    write("pictures/levels/reef/eel.svg",
          "<!-- <svg viewBox=\"0 0 9 9\"> data-cell=\"old\" -->\n"
          "<svg xmlns='http://www.w3.org/2000/svg'\n\tviewBox = '0 0 30 10' width='60'>"
          "<defs><path id='body' d='M4 3H10V8H4Z'/></defs>"
          "<g data-cell='eel_head'><use href='#body'/></g></svg>");
    make();
    ASSERT_TRUE(problems.none()) << problems.lines()[0];
    EXPECT_EQ(value("eel_head", "origwidth"), "60");
}

TEST_F(Pictures, reportsTheUseOfAShapeThatDoesNotExist)
{
    write("pictures/levels/reef/eel.svg", svg("viewBox='0 0 9 9'", "<use href='#nobody'/>"));
    make();
    EXPECT_TRUE(onlyFaultIsIn("uses #nobody"));
}

// Otherwise gaps show between tiles, because drawing mixes neighbouring pixels.
TEST_F(Pictures, repeatsTheBorderAroundACell)
{
    // The tile fills its whole canvas, so its edge pixels are painted and can be repeated. With a
    // clear border the visible area would begin at 4 and measure 8, not 16.
    write("pictures/always/effects/tile.svg",
          svg("viewBox=\"0 0 8 8\"", "<path d=\"M0 0H8V8H0Z\"/>"));
    make();

    const Surface sheet = picture("effects");
    const Area painted = visibleArea(sheet.get());
    constexpr int withBorders = 4 + 8 + 4;
    EXPECT_EQ(painted.x, 0);
    EXPECT_EQ(painted.y, 0);
    EXPECT_EQ(painted.width, withBorders);
    EXPECT_EQ(painted.height, withBorders);
}

// "look.svg" says that whatever is of the class "sea" is blue.
TEST_F(Pictures, takesTheStyleThatAllDrawingsShare)
{
    write("pictures/always/effects/tile.svg",
          svg("viewBox=\"0 0 8 8\"", "<path class=\"sea\" d=\"M0 0H8V8H0Z\"/>"));
    make();

    // Alpha, red, green and blue from the highest byte down. Cairo keeps pixels as 32-bit numbers
    // in the machine's own byte order, so they are compared as numbers, not byte by byte.
    constexpr std::uint32_t blue = 0xff0000ff;
    const Surface sheet = picture("effects");
    const auto* pixel =
        reinterpret_cast<const std::uint32_t*>(cairo_image_surface_get_data(sheet.get()));
    // The first pixel belongs to the border, which is blue because it repeats the edge of the
    // tile.
    EXPECT_EQ(*pixel, blue);
}

TEST_F(Pictures, lendsAFoldersSharedShapesToItsDrawings)
{
    write("pictures/levels/reef/shared.svg",
          svg("", "<defs><path id=\"leg\" d=\"M0 0H9V3H0Z\"/></defs>"));
    write("pictures/levels/reef/crableg.svg",
          svg("viewBox=\"0 0 30 10\"", "<use xlink:href=\"#leg\" x=\"10\"/>"));
    make();

    ASSERT_TRUE(problems.none());
    EXPECT_EQ(value("crableg", "cropoffsetx"), "9"); // one clear pixel before the leg at 10
    // The file of shared shapes has no size and must not become a cell itself.
    EXPECT_EQ(value("shared", "x1"), "none");
}

TEST_F(Pictures, borrowsOtherDrawingsAndFollowsTheirChanges)
{
    // Every fish calls its shape "skin", so the ids clash unless each borrowed drawing keeps its
    // own. The cod's skin begins at 2 and would give the pair an offset of 1, the eel's begins at
    // 10 and gives 9.
    const auto writeFish = [&](const std::string& name, const std::string& shape) {
        write("pictures/cast/" + name + ".svg",
              svg("", "<defs><path id='skin' d='" + shape + "'/></defs><g data-cell='" + name +
                          "_body'><use href='#skin'/></g>"));
    };
    writeFish("cod", "M2 2H4V8H2Z");
    writeFish("eel", "M10 2H14V8H10Z");
    // The path in "data-from" starts at the folder of the borrowing drawing. "eel_body" is nowhere
    // an id: it is the name of a cell in the borrowed file, by which the part can be used.
    write("pictures/levels/reef/pair.svg",
          svg("viewBox='0 0 30 10'", "<defs><g id='cod' data-from='../../cast/cod.svg'/>"
                                     "<g id='eel' data-from='../../cast/eel.svg'/></defs>"
                                     "<use href='#eel_body'/>"));
    make();
    ASSERT_TRUE(problems.none());
    EXPECT_EQ(value("pair", "cropoffsetx"), "9"); // the eel's own skin, not the cod's

    // Only the borrowed file changes, "pair.svg" stays as it is. A check for changes that looked
    // at the theme's own files alone would keep the old sheet.
    writeFish("eel", "M20 2H24V8H20Z");
    make();
    EXPECT_EQ(value("pair", "cropoffsetx"), "19") << "the eel has its old skin";
}

TEST_F(Pictures, reportsADrawingThatBorrowsFromItself)
{
    // The eel names its own file. Following such a loan without a check would never come to an
    // end.
    write("pictures/cast/eel.svg", svg("", "<g data-from='eel.svg'/>"));
    write("pictures/levels/reef/pair.svg",
          svg("viewBox='0 0 30 10'",
              "<defs><g id='eel' data-from='../../cast/eel.svg'/></defs><use href='#eel_body'/>"));
    make();
    EXPECT_TRUE(onlyFaultIsIn("borrows from itself"));
}

TEST_F(Pictures, makesACellOfEachNamedPart)
{
    write("pictures/levels/reef/eel.svg",
          svg("viewBox=\"0 0 30 10\"", "<g data-cell=\"tail\"><path d=\"M2 2H9V8H2Z\"/></g>"
                                       "<g data-cell=\"head\"><path d=\"M20 2H28V8H20Z\"/></g>"));
    make();

    // A part has the size of the whole drawing and an offset of its own, so parts laid on each
    // other fit as drawn: the head begins at 20, less one clear pixel is 19. The drawing itself
    // then gives no cell.
    EXPECT_EQ(value("head", "cropoffsetx"), "19");
    EXPECT_EQ(value("head", "origwidth"), "30");
    EXPECT_EQ(value("tail", "cropoffsetx"), "1");
    EXPECT_EQ(value("eel", "x1"), "none");
}

TEST_F(Pictures, drawsOnlyChangedThemesAgainAndRemovesThoseThatAreGone)
{
    write("pictures/levels/sand/worm.svg", square);
    make();
    // A marker in place of the sheet: drawing "menu" again would overwrite it. Its source is
    // unchanged, so the marker has to survive the next make().
    write("../data/game/built/graphics/menu.png", "untouched");
    write("pictures/levels/reef/crab.svg",
          svg("viewBox=\"0 0 40 10\"", "<path d=\"M4 3H10V8Z\"/>"));
    std::filesystem::remove_all(gamedata / "pictures/levels/sand");
    make();

    EXPECT_EQ(read("game/built/graphics/menu.png"), "untouched");
    // The list of cells covers skipped themes too, so the button must still be in it although its
    // sheet wasn't drawn.
    EXPECT_EQ(value("button", "origwidth"), "20");
    EXPECT_EQ(value("crab", "origwidth"), "40");
    EXPECT_EQ(value("worm", "x1"), "none");
    EXPECT_FALSE(std::filesystem::exists(data / "game/built/graphics/sand.png"));

    // The shared style can change any drawing, so a change to it must draw even the themes whose
    // own files stayed the same.
    write("pictures/look.svg", svg("", ""));
    make();
    EXPECT_NE(read("game/built/graphics/menu.png"), "untouched");
}

// The whale is 40 units long and asks for a width of 20 pixels.
TEST_F(Pictures, haveAsManyPixelsAsTheirDrawingAsksFor)
{
    write("pictures/levels/reef/whale.svg",
          svg("viewBox=\"0 0 40 20\" width=\"20\"", "<path d=\"M0 0H40V20H0Z\"/>"));
    write("pictures/whole/title.svg", square);
    make();

    // 20 pixels for 40 units give a scale of 0.5, which also turns the height of 20 units into 10
    // pixels.
    EXPECT_EQ(value("whale", "scalefromraw"), "0.5");
    EXPECT_EQ(value("whale", "origwidth"), "20");
    EXPECT_EQ(value("whale", "origheight"), "10");
    EXPECT_EQ(cairo_image_surface_get_width(picture("title").get()), 20)
        << "a drawing that asks for nothing has another width than its 20 units";
}

TEST_F(Pictures, namesTheFileThatStopsTheBuild)
{
    // The last three draw a visible square as well, so that their fault is the missing shape, the
    // missing paint or the bad colour and not an empty picture.
    const struct {
        const char* file;
        std::string text;
    } faults[] = {
        {"pictures/levels/lonely.svg", square},    // in no theme
        {"pictures/levels/sand/crab.svg", square}, // a second cell of that name
        {"pictures/whole/reef.svg", square},       // a second picture of that name
        {"pictures/levels/reef/Red Crab.svg", square},
        {"pictures/levels/reef/broken.svg", "<svg"},
        {"pictures/levels/reef/empty.svg", ""},
        {"pictures/levels/reef/unmeasured.svg", svg("", "<path d=\"M0 0H8V8H0Z\"/>")},
        {"pictures/levels/reef/invisible.svg", svg("viewBox=\"0 0 8 8\"", "")},
        {"pictures/levels/reef/legless.svg",
         svg("viewBox=\"0 0 20 10\"", "<path d=\"M4 3H10V8H4Z\"/><use xlink:href=\"#leg\"/>")},
        {"pictures/levels/reef/unlit.svg",
         svg("viewBox=\"0 0 20 10\"", "<path fill=\"url(#light)\" d=\"M4 3H10V8H4Z\"/>")},
        {"pictures/levels/reef/blackened.svg",
         svg("viewBox=\"0 0 20 10\"", "<path fill=\"#ff00zz\" d=\"M4 3H10V8H4Z\"/>")},
    };

    for (const auto& [file, text] : faults) {
        write(file, text);
        // Each fault is tried alone: the problems are emptied before it and its file is removed
        // after it. Otherwise an earlier fault would be reported along with the next.
        problems = {};
        make();
        const std::string stem = std::filesystem::path(file).stem();
        EXPECT_TRUE(onlyFaultIsIn(stem)) << file;
        std::filesystem::remove(gamedata / file);
    }
}

TEST_F(Pictures, stopsAtMissingFoldersAndAtAFullSheet)
{
    // The drawing is painted to its edges, so nothing can be cut off. With its borders it needs 4
    // + 2047 + 4 = 2055 pixels, too many for a sheet, and the fault names the theme.
    write("pictures/levels/deep/wide.svg",
          svg("viewBox=\"0 0 2047 2\"", "<path d=\"M0 0H2047V2H0Z\"/>"));
    make();
    EXPECT_TRUE(onlyFaultIsIn("deep"));

    std::filesystem::remove_all(gamedata / "pictures/levels");
    problems = {};
    make();
    EXPECT_TRUE(onlyFaultIsIn("levels"));

    // The level comes back first, so that the missing style is the only fault left.
    write("pictures/levels/reef/crab.svg", square);
    std::filesystem::remove(gamedata / "pictures/look.svg");
    problems = {};
    make();
    EXPECT_TRUE(onlyFaultIsIn("look.svg"));
}

}
}
