/*
 * Checks how a decoration derives its size, extent, clip and look from its picture, and what it
 * passes on when it is drawn. The graphic of the "reef" map is replaced by one that records its
 * blits, so the tests read the arguments of a blit instead of pixels. Changing the width or the
 * picture works at once, but height and radius follow only with calcOtherVars(). Further tests
 * cover sprites that several decorations share, and the counts and marks by which images are
 * reported and loaded.
 */
#include "world/elements/ElementDecoration.h"

#include "ReefFolder.h"
#include "graphics/SpriteCamera.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/images/ImageMaps.h"
#include "support/LogCapture.h"
#include "support/RecordDrawing.h"

#include <gtest/gtest.h>

namespace {

class ElementDecorationTest : public testing::Test {
protected:
    ElementDecorationTest()
    {
        // The folder's data is a member and therefore ready here. The map keeps the recording
        // graphic, and the fixture only points to it.
        graphic = &support::recordDrawing(*BGUI::ImageMaps::get("reef"));
        view.set(0, 0, 100, 100, 0, 0, 200, 200); // 2 pixels a unit
        coral.setImageName("coral");
    }

    // Draws once and returns the only blit of interest. The reference points into the list that
    // the next call clears, so copy what must last longer. If nothing is drawn, at() throws and
    // the test fails.
    const support::Blit& draw(ElementDecoration& decoration)
    {
        graphic->blits.clear();
        decoration.draw(view);
        return graphic->blits.at(0);
    }

    // Where a blit has these arguments.
    enum Argument { left, top, right, bottom, angle = 6, scale, mirroredX = 10, mirroredY };

    const support::LogCapture quiet;
    const ReefFolder data;
    support::RecordingGraphic* graphic; // the map's
    SpriteToScreen view;
    ElementDecoration coral;
};

}

// The picture "coral" has 64 x 32 pixels.
TEST_F(ElementDecorationTest, KeepsThePicturesProportionsWhenItIsRecalculated)
{
    coral.setNaturalWidth();
    // The factor applies to the current width, which is 64 here, so the width becomes 192. The
    // height stays behind until calcOtherVars() derives 96 from the proportions.
    coral.scaleFromCurrent(3);
    EXPECT_EQ(coral.getWidth(), 3 * 64);
    EXPECT_NE(coral.getHeight(), 3 * 32) << "it is recalculated too early";
    coral.calcOtherVars();
    EXPECT_EQ(coral.getHeight(), 3 * 32);
}

TEST_F(ElementDecorationTest, WithoutAPictureKeepsItsSize)
{
    ElementDecoration decoration;
    // There is no picture to take proportions from, so both calls below must leave these defaults
    // alone.
    const double width = decoration.getWidth(), height = decoration.getHeight();
    decoration.setNaturalWidth();
    decoration.calcOtherVars();
    EXPECT_EQ(decoration.getWidth(), width);
    EXPECT_EQ(decoration.getHeight(), height);
}

// Its extent must hold the picture at any angle. Otherwise it would vanish while a part of it is still in view.
TEST_F(ElementDecorationTest, HasRoomToTurn)
{
    // The radius is half of the diagonal: a new decoration measures 50 x 50, which gives about
    // 35.36.
    EXPECT_NEAR(ElementDecoration().getRadius(), std::hypot(50, 50) / 2, 0.01);

    coral.setWidth(192);
    coral.calcOtherVars();
    // Width 192 gives height 96, so the radius is about 107.33 and the left extent at x 1000 is
    // about 892.67.
    const double radius = std::hypot(192, 96) / 2;
    EXPECT_NEAR(coral.getRadius(), radius, 1e-9);
    coral.setPos({1000, 0});
    EXPECT_NEAR(coral.getExtentX1(), 1000 - radius, 1e-9);
    EXPECT_NEAR(coral.getExtentBigDim(), 2 * radius, 1e-9);
}

// Authors cut pixels away from the sides of a picture. Opposite cuts that would leave nothing of it are ignored.
TEST_F(ElementDecorationTest, ClipsLeaveSomethingOfThePicture)
{
    ElementDecoration decoration;
    decoration.setClip(30, 0, 40, 0);
    EXPECT_EQ(decoration.getClipRight(), 40) << "there is no picture yet";

    decoration.setImageName("coral"); // 64 x 32 pixels
    // The two directions are judged separately. In the first case 30 + 40 = 70 exceeds the width
    // of 64, so the left cut becomes 0, but 5 + 6 fits into the height and the top cut stays. In
    // the second, 20 + 13 = 33 exceeds the height of 32. Negative cuts are kept as they are.
    const struct {
        const char* what;
        int left, top, right, bottom;
        int keptLeft, keptTop;
    } cases[] = {{"too much of the width", 30, 5, 40, 6, 0, 5},
                 {"too much of the height", 30, 20, 34, 13, 30, 0},
                 {"less than nothing", -3, -4, 5, 5, -3, -4}};
    for (const auto& c : cases) {
        decoration.setClip(c.left, c.top, c.right, c.bottom);
        EXPECT_EQ(decoration.getClipLeft(), c.keptLeft) << c.what;
        EXPECT_EQ(decoration.getClipTop(), c.keptTop) << c.what;
    }

    // Cuts of 60 fit into 64 pixels but not into the 32 of the next picture, so choosing a picture
    // must check the clip again.
    decoration.setClip(30, 0, 30, 0);
    decoration.setImageName("rock"); // half as wide
    EXPECT_EQ(decoration.getClipLeft(), 0);
}

TEST_F(ElementDecorationTest, DrawsNothingWithoutAPicture)
{
    // This draws directly, because the fixture's draw() expects a blit and would throw.
    ElementDecoration().draw(view);
    EXPECT_TRUE(graphic->blits.empty());
}

TEST_F(ElementDecorationTest, DrawsOnlyWhatItsClipLeaves)
{
    // A copy, since the second draw() clears the blit that the first one returned.
    const std::vector<float> whole = draw(coral).values;
    coral.setClip(1, 2, 3, 4);
    const std::vector<float> clipped = draw(coral).values;
    EXPECT_EQ(clipped[left], whole[left] + 1);
    EXPECT_EQ(clipped[top], whole[top] + 2);
    EXPECT_EQ(clipped[right], whole[right] - 3);
    EXPECT_EQ(clipped[bottom], whole[bottom] - 4);
}

TEST_F(ElementDecorationTest, IsDrawnAtItsSizeAngleAndColour)
{
    // 32 units at 2 pixels each are 64 pixels, the width of the picture, hence the scale of 1
    // below.
    coral.setWidth(32); // half of the picture's, and there are two pixels a unit
    coral.setAngle(10);
    // This adds to the 10 degrees set before. The check takes the absolute value, so either
    // direction of turning is accepted.
    coral.rotateFromCurrent(20);
    coral.setColour({0.75f, 0.5, 0.25, 0.8f});
    const support::Blit& blit = draw(coral);
    EXPECT_EQ(blit.values[scale], 1);
    EXPECT_EQ(std::abs(blit.values[angle]), 30);
    EXPECT_EQ(blit.colour, (std::array{0.75f, 0.5f, 0.25f, 0.8f}));
}

// Decorations share animations, so each must also undo the mirroring of the one before.
TEST_F(ElementDecorationTest, CanBeMirroredBothWays)
{
    // In this order, y is switched off in the second and the fourth round and x in the third, so
    // mirroring that isn't reset would show.
    for (const bool x : {true, false})
        for (const bool y : {true, false}) {
            coral.setFlipX(x);
            coral.setFlipY(y);
            const support::Blit& blit = draw(coral);
            EXPECT_EQ(blit.values[mirroredX] == 1, x);
            EXPECT_EQ(blit.values[mirroredY] == 1, y);
        }
}

TEST_F(ElementDecorationTest, FadesWithItsSubLevel)
{
    SpriteCamera camera;
    // The view takes over the camera's opacity, which is multiplied with the decoration's own: 0.5
    // x 0.8 = 0.4.
    camera.setOpacity(0.5);
    view.setToCamera(camera, 1, 1, 0, 0, 200, 200, false, {});
    coral.setColour({1, 1, 1, 0.8f});
    EXPECT_EQ(draw(coral).colour[3], 0.4f);
}

// A safeguard: in play, decorations share an animation, but only the level editor changes their pictures.
TEST_F(ElementDecorationTest, ANewPictureLeavesTheSharedAnimationToTheOthers)
{
    ElementDecoration first, second;
    first.setAnimationName("weed");
    // Both now hold the same sprite object, so a change made inside it would show in both.
    second.setSprite(first.getSprite());
    first.setCentralAnimUpdate(true);
    second.setCentralAnimUpdate(true);

    const auto copy = std::static_pointer_cast<ElementDecoration>(second.clone());
    EXPECT_TRUE(copy->getCentralAnimUpdate());
    EXPECT_EQ(copy->getSprite(), first.getSprite());

    // The decoration must get a sprite of its own here. It also leaves the central update, which
    // belongs to the shared animation.
    second.setImageName("coral");
    EXPECT_FALSE(second.getCentralAnimUpdate());
    EXPECT_EQ(first.getDebugName(), "Decoration weed");
    EXPECT_EQ(copy->getDebugName(), "Decoration weed");
    EXPECT_EQ(second.getDebugName(), "Decoration coral");
}

TEST_F(ElementDecorationTest, APictureReplacesAnAnimation)
{
    ElementDecoration decoration;
    decoration.setAnimationName("weed");
    decoration.setImageName("coral");
    EXPECT_EQ(decoration.getCellOrAnimation(), coral.getCellOrAnimation())
        << "it would be saved with its old animation";
}

TEST_F(ElementDecorationTest, KeepsItsPictureIfNoneIsChosen)
{
    const CellOrAnimation before = coral.getCellOrAnimation();
    // An empty choice is ignored and doesn't clear the picture.
    coral.setCellOrAnimation({});
    EXPECT_TRUE(coral.hasImage());
    EXPECT_EQ(coral.getCellOrAnimation(), before);
}

// The level editor reports which levels use a picture, and whether it is sharp enough for its greatest width.
TEST_F(ElementDecorationTest, CountsHowOftenAndHowLargeItsPictureIsUsed)
{
    const BGUI::ImageMapCellPair* pair = BGUI::ImageMaps::instance().getPair("coral");
    BGUI::CellPairCounts counts;
    BGUI::CellPairWidths widths;
    ElementDecoration().countPairUse(counts);
    EXPECT_TRUE(counts.empty());

    // The larger width comes first, so a maximum that merely kept the latest value would end at
    // 200.
    for (const double width : {300.0, 200.0}) {
        coral.setWidth(width);
        coral.countPairUse(counts);
        coral.countPairMaxWidth(widths);
    }
    EXPECT_EQ(counts[pair], 2);
    EXPECT_EQ(widths[pair], 300);
}

TEST_F(ElementDecorationTest, LoadsItsPictureOrThoseOfItsAnimation)
{
    ElementDecoration weed;
    weed.setAnimationName("weed");
    for (ElementDecoration* const decoration : {&coral, &weed}) {
        // The marks are cleared each time, or the first decoration's mark would let the second one
        // pass.
        BGUI::ImageMaps::instance().setAllNeeded(false);
        decoration->setNeededImages();
        EXPECT_TRUE(BGUI::ImageMaps::get("reef")->getNeeded()) << decoration->getDebugName();
    }
}
