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
    ElementDecorationTest() { graphic = &support::recordDrawing(*BGUI::ImageMaps::get("reef")); }

    const support::LogCapture quiet;
    const ReefFolder data;
    support::RecordingGraphic* graphic; // the map's
};

}

TEST_F(ElementDecorationTest, SizesFollowTheWidthWhenToldTo)
{
    ElementDecoration decoration;
    EXPECT_EQ(decoration.getRadius(), 35.355);
    EXPECT_EQ(decoration.getUpdateType(), UpdateType::never);
    decoration.setNaturalWidth();
    decoration.calcOtherVars();
    EXPECT_EQ(decoration.getHeight(), 50) << "nothing to take proportions from";

    decoration.setImageName("coral");
    decoration.setNaturalWidth();
    decoration.scaleFromCurrent(3);
    EXPECT_EQ(decoration.getWidth(), 192);
    EXPECT_EQ(decoration.getHeight(), 50);
    decoration.calcOtherVars();
    EXPECT_EQ(decoration.getHeight(), 96);
    EXPECT_NEAR(decoration.getRadius(), std::hypot(96, 48), 1e-9);
    decoration.setPos({1000, 0});
    EXPECT_NEAR(decoration.getExtentX1(), 1000 - std::hypot(96, 48), 1e-9);
    EXPECT_NEAR(decoration.getExtentBigDim(), decoration.getDiameter(), 1e-9);
}

TEST_F(ElementDecorationTest, ClipsLeaveSomethingOfThePicture)
{
    ElementDecoration decoration;
    decoration.setClip(30, 0, 40, 0);
    EXPECT_EQ(decoration.getClipRight(), 40) << "there is no picture yet";

    decoration.setImageName("coral");
    const struct {
        int left, top, right, bottom;
        int keptLeft, keptTop;
    } cases[] = {{30, 5, 40, 6, 0, 5}, {30, 20, 34, 13, 30, 0}, {-3, -4, 5, 5, -3, -4}};
    for (const auto& c : cases) {
        decoration.setClip(c.left, c.top, c.right, c.bottom);
        EXPECT_EQ(decoration.getClipLeft(), c.keptLeft);
        EXPECT_EQ(decoration.getClipTop(), c.keptTop);
    }

    decoration.setClip(30, 0, 30, 0);
    decoration.setImageName("rock"); // half as wide
    EXPECT_EQ(decoration.getClipLeft(), 0);
}

TEST_F(ElementDecorationTest, DrawsAllThatWasSet)
{
    SpriteToScreen view;
    view.set(0, 0, 100, 100, 0, 0, 200, 200); // 2 pixels a unit
    ElementDecoration decoration;
    decoration.draw(view);
    EXPECT_TRUE(graphic->blits.empty());

    decoration.setImageName("coral");
    decoration.setPos({50, 40});
    decoration.setAngle(10);
    decoration.rotateFromCurrent(20);
    decoration.setWidth(16);
    decoration.setClip(1, 2, 3, 4);
    decoration.setFlipY(true);
    decoration.setColour({0.75f, 0.5, 0.25, 0.8f});
    decoration.draw(view);
    ASSERT_EQ(graphic->blits.size(), 1u);
    const support::Blit& blit = graphic->blits[0];
    EXPECT_EQ(std::vector(blit.values.begin(), blit.values.begin() + 4),
              (std::vector<float>{1, 2, 61, 28}));
    EXPECT_EQ(blit.values[6], -30) << "flipped";
    EXPECT_EQ(blit.values[7], 0.5f) << "32 pixels on the screen";
    EXPECT_EQ(blit.values[10], 0);
    EXPECT_EQ(blit.values[11], 1);
    EXPECT_EQ(blit.colour, (std::array{0.75f, 0.5f, 0.25f, 0.8f}));

    SpriteCamera camera;
    camera.setPos(decoration.getPos());
    camera.setOpacity(0.5);
    view.setToCamera(camera, 1, 1, 0, 0, 200, 200, false, {});
    decoration.setFlipX(true);
    decoration.draw(view);
    EXPECT_EQ(graphic->blits.back().values[10], 1);
    EXPECT_EQ(graphic->blits.back().colour[3], 0.4f);
}

TEST_F(ElementDecorationTest, ANewPictureLeavesTheSharedOneToTheOthers)
{
    ElementDecoration first, second;
    first.setAnimationName("weed");
    second.setSprite(first.getSprite());
    first.setCentralAnimUpdate(true);
    second.setCentralAnimUpdate(true);

    const auto copy = std::static_pointer_cast<ElementDecoration>(second.clone());
    EXPECT_TRUE(copy->getCentralAnimUpdate());
    EXPECT_EQ(copy->getSprite(), first.getSprite());

    second.setImageName("coral");
    EXPECT_FALSE(second.getCentralAnimUpdate());
    EXPECT_EQ(first.getDebugName(), "Decoration weed");
    EXPECT_EQ(copy->getDebugName(), "Decoration weed");
    EXPECT_EQ(second.getDebugName(), "Decoration coral");
    second.setCellOrAnimation({});
    EXPECT_TRUE(second.hasImage()) << "no choice, no change";
    first.setImageName("coral");
    EXPECT_EQ(first.getCellOrAnimation(), second.getCellOrAnimation());
}

TEST_F(ElementDecorationTest, TellsWhichPicturesItNeeds)
{
    const BGUI::ImageMapCellPair* coral = BGUI::ImageMaps::instance().getPair("coral");
    ElementDecoration decoration;
    BGUI::CellPairCounts counts;
    BGUI::CellPairWidths widths;
    decoration.countPairUse(counts);
    EXPECT_TRUE(counts.empty());

    decoration.setImageName("coral");
    for (const double width : {300.0, 200.0}) {
        decoration.setWidth(width);
        decoration.countPairUse(counts);
        decoration.countPairMaxWidth(widths);
    }
    EXPECT_EQ(counts[coral], 2);
    EXPECT_EQ(widths[coral], 300);

    for (const bool isAnimated : {false, true}) {
        if (isAnimated)
            decoration.setAnimationName("weed");
        BGUI::ImageMaps::instance().setAllNeeded(false);
        decoration.setNeededImages();
        EXPECT_TRUE(coral->imageMap->getNeeded()) << isAnimated;
    }
}
