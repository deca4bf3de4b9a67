/*
 * Writes small lists of pictures into a data folder of its own and checks what ImageMaps makes of
 * them: lookup by name, the substitute for unknown names, repeated names, searching, and extreme
 * sizes. Each test creates its DataFolder before it first asks for the registry, which then reads
 * that folder. Pairs join an image map to the number of a cell in it.
 */
#include "graphics/images/ImageMaps.h"

#include "DataFolder.h"
#include "support/LogCapture.h"
#include "support/RecordDrawing.h"

#include <gtest/gtest.h>

using namespace BGUI;

TEST(ImageMaps, CellsAreFoundByName)
{
    const DataFolder data;
    // The 64 x 64 map holds four cells of 32 x 32, numbered 0 to 3. The broken entries add none,
    // so "shark" becomes number 4.
    data.write(DataFolder::imageMaps, R"(<imagemaps>
        <imagemap name="fish" width="64" height="64">
            <cellgrid width="32" height="32"/>
            <cellgrid width="32"/> <!-- broken -->
            <cell name="broken" x1="0" y1="0" x2="10"/>
            <cell name="shark" x1="1" y1="2" x2="11" y2="22" cropoffsetx="3" cropoffsety="4"
                  origwidth="40" scalefromraw="2"/>
        </imagemap>
        <imagemap width="8"><cell name="nameless" x1="0" y1="0" x2="1" y2="1"/></imagemap>
        <imagemap name="sky" alwaysneeded="yes"><fullimagecell/><cellgridpadded width="1" height="1"/></imagemap>
    </imagemaps>)");

    ImageMaps& maps = ImageMaps::instance();
    const ImageMapCellPair* shark = maps.getPair("shark");
    EXPECT_EQ(shark->imageMap, ImageMaps::get("fish"));
    EXPECT_EQ(shark->cell, 4) << "it doesn't follow the four cells of the grid";
    const Cell& cell = *shark->imageMap->getCell(shark->cell);
    // The visual width is x2 - x1 = 11 - 1. The original width is given as 40, but the height
    // isn't, so it falls back to 22 - 2 = 20.
    EXPECT_EQ(cell.visualWidth, 10);
    EXPECT_EQ(cell.origWidth, 40);
    EXPECT_EQ(cell.origHeight, 20);
    EXPECT_EQ(cell.scaleFromRaw, 2);
    EXPECT_EQ(maps.getPairName(shark), "shark");
    EXPECT_EQ(maps.getPairFromImageAndCell(shark->imageMap, 4), shark);
    // Cells of a grid have no name, and so no pair either.
    EXPECT_EQ(maps.getPairFromImageAndCell(shark->imageMap, 0), nullptr);

    EXPECT_FALSE(maps.pairExists("broken"));
    EXPECT_FALSE(maps.pairExists("nameless"));
    EXPECT_EQ(ImageMaps::get("whale"), nullptr);
    ASSERT_NE(ImageMaps::get("sky"), nullptr);
    // The file says "yes", which doesn't count as true.
    EXPECT_FALSE(ImageMaps::get("sky")->getAlwaysNeeded());
    EXPECT_EQ(ImageMaps::get("sky")->getNumCells(), 1);
}

TEST(ImageMaps, AnUnknownNameGivesTheImageThatDrawsNothing)
{
    const support::LogCapture quiet;
    const DataFolder data; // without any file

    const ImageMapCellPair* pair = ImageMaps::instance().getPair("no such cell");
    ASSERT_NE(pair, nullptr);
    EXPECT_EQ(pair, ImageMaps::instance().getPair("0null"));
    EXPECT_FALSE(ImageMaps::instance().pairExists("no such cell"));

    // The image gets a graphic that records blits, so the empty list shows that it refuses to
    // draw, not that it merely lacks a picture.
    const support::RecordingGraphic& graphic = support::recordDrawing(*pair->imageMap);
    pair->setCell();
    pair->imageMap->blitAlphaRect(0, 0);
    EXPECT_TRUE(graphic.blits.empty());
}

// A safeguard: the build refuses pictures that share a name.
TEST(ImageMaps, TheLaterOfTwoNamesIsFoundAndTheEarlierStaysUsable)
{
    const DataFolder data;
    data.write(DataFolder::imageMaps, R"(<imagemaps>
        <imagemap name="fish"><cell name="a" x1="0" y1="0" x2="1" y2="1"/>
                              <cell name="b" x1="0" y1="0" x2="1" y2="1"/></imagemap>
        <imagemap name="fish"><cell name="b" x1="0" y1="0" x2="2" y2="2"/></imagemap>
    </imagemaps>)");

    ImageMaps& maps = ImageMaps::instance();
    EXPECT_EQ(maps.getPair("b")->imageMap, ImageMaps::get("fish"));
    // The name "fish" now leads to the later map, yet the pair of "a" still points to the earlier
    // one, which therefore has to stay alive.
    EXPECT_NE(maps.getPair("a")->imageMap, ImageMaps::get("fish"));
    EXPECT_EQ(maps.getPair("a")->imageMap->getCell(0)->x2, 1);
    EXPECT_EQ(maps.getPair("b")->imageMap->getCell(0)->x2, 2);
}

// The skeleton editor offers pictures to authors like this.
TEST(ImageMaps, SearchPutsNamesThatBeginWithTheTextFirst)
{
    const DataFolder data;
    data.write(DataFolder::imageMaps, R"(<imagemaps><imagemap name="m">
        <cell name="aab" x1="0" y1="0" x2="1" y2="1"/><cell name="ab2" x1="0" y1="0" x2="1" y2="1"/>
        <cell name="ab1" x1="0" y1="0" x2="1" y2="1"/><cell name="b" x1="0" y1="0" x2="1" y2="1"/>
    </imagemap></imagemaps>)");

    // Joins the found names in their order, each followed by a space, so one string shows both the
    // choice and the sorting.
    const auto search = [](std::string_view text, int maxCount) {
        std::vector<const ImageMapCellPair*> found;
        ImageMaps::instance().getSearchedList(text, maxCount, found);
        std::string names;
        for (const ImageMapCellPair* pair : found)
            names += ImageMaps::instance().getPairName(pair) + " ";
        return names;
    };
    // "aab" merely contains the text, so it comes after the names that begin with it, although it
    // sorts before them.
    EXPECT_EQ(search("ab", 20), "ab1 ab2 aab ");
    EXPECT_EQ(search("ab", 1), "ab1 ab2 ") << "it doesn't stop as soon as it has more than one";
    // An empty text matches each name, including the built-in "0null".
    EXPECT_EQ(search("", 20), "0null aab ab1 ab2 b ");
    EXPECT_EQ(search("AB", 20), "");
}

TEST(ImageMaps, AWildFileNeitherOverflowsNorFillsTheMemory)
{
    // The true width, 2147483647 + 2147483648, doesn't fit into an int. The test asks just for a
    // positive one.
    std::string text = R"(<imagemaps><imagemap name="wild">
        <cell x1="-2147483648" y1="0" x2="2147483647" y2="1" cropoffsetx="-2147483648"/></imagemap>)";
    // Each grid asks for 4096 * 4096 cells, almost 17 million, and the twenty together for over
    // 335 million.
    for (int i = 0; i < 20; ++i)
        text += "<imagemap name='grid" + std::to_string(i) +
                "' width='4096' height='4096'><cellgrid width='1' height='1'/></imagemap>";
    const DataFolder data;
    data.write(DataFolder::imageMaps, text + "</imagemaps>");

    EXPECT_GT(ImageMaps::get("wild")->getCell(0)->visualWidth, 0);
    EXPECT_GT(ImageMaps::get("grid0")->getNumCells(), 0);
    // The grids are alike, yet the first gets cells and the last none, so the limit covers the
    // maps together and not each by itself.
    EXPECT_EQ(ImageMaps::get("grid19")->getNumCells(), 0);
}
