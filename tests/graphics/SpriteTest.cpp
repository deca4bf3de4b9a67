/*
 * Draws sprites into a recorder behind an image map and checks the place, scale, angle, mirroring
 * and colour that arrive there. A call of draw ends as an entry in blits, and the fixture's
 * helpers read the newest entry. A sprite keeps its settings between draws, so the steps within a
 * test build on one another and their order matters. The last tests do without the fixture: they
 * write an image map into a data folder first and then use the sprite by names.
 */
#include "graphics/sprites/Sprite.h"

#include "DataFolder.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/sprites/AnimationDefs.h"
#include "support/RecordDrawing.h"

#include <gtest/gtest.h>

using namespace BGUI;

namespace {

// The sprite holds the address of map, so map is declared before it and destroyed after it. At 32
// pixels a unit the position (5, 2) is the pixel (160, 64), from which the expected places are
// counted.
class SpriteTest : public testing::Test {
protected:
    SpriteTest()
    {
        map.addCell(0, 0, 64, 32, 0, 0, 64, 32, 1);
        graphic = &support::recordDrawing(map);

        view.set(0, 0, 10, 10, 0, 0, 320, 320); // 32 pixels a unit
        sprite.setImageMap(&map);
        sprite.setPos({5, 2});
        sprite.setWidth(4);
    }

    // The parts of the last draw.
    float drawn(int index) const { return graphic->blits.back().values[index]; }
    // The numbers must match the order in which the recorder stores its values. Something must
    // have been drawn before, as back() of an empty list is undefined.
    float sourceLeft() const { return drawn(0); }
    float sourceBottom() const { return drawn(3); }
    float left() const { return drawn(4); }
    float scale() const { return drawn(7); }
    float angle() const { return drawn(6); }
    bool isFlippedX() const { return drawn(10) != 0; }
    bool isFlippedY() const { return drawn(11) != 0; }
    float centreOffsetX() const { return drawn(12); }
    // The point on the screen about which the picture turns and grows. 32 and 16 are half the size
    // of cell 0, so this is right only for pictures of 64 x 32 pixels.
    Vector2d pivot() const { return {drawn(4) + 32 + drawn(12), drawn(5) + 16 + drawn(13)}; }

    // Replaces the map in the frame by the fixture's own. The sprite goes on using the returned
    // definition, so a test can still change priority, extent or image while it plays.
    std::shared_ptr<AnimationDef> playOneFrame(AnimationFrame frame)
    {
        auto def = std::make_shared<AnimationDef>();
        frame.imageMap = &map;
        frame.length = 1;
        def->addFrame(frame);
        sprite.playAnimation(def, 1, nullptr);
        return def;
    }

    ImageMap map;
    support::RecordingGraphic* graphic; // the map's
    SpriteToScreen view;
    Sprite sprite;
};

}

// Decorations have a width, and creatures a scale. In natural size, a pixel of the picture is one of the screen.
TEST_F(SpriteTest, HasThreeWaysToSayItsSize)
{
    sprite.draw(view);
    EXPECT_EQ(scale(), 2); // 4 units are 128 pixels
    EXPECT_EQ(pivot(), Vector2d(160, 64));
    map.addCell(0, 0, 8, 8, 0, 0, 64, 32, 1); // the rest of the artwork is empty
    sprite.setCell(1);
    sprite.draw(view);
    EXPECT_EQ(scale(), 2) << "its empty edges don't count";

    sprite.setScaleDraw(0.5);
    sprite.draw(view);
    // The scale now counts in units: 0.5 x 32 pixels a unit is 16, and the width of 4 no longer
    // matters.
    EXPECT_EQ(scale(), 16);

    sprite.setNaturalSize(true);
    sprite.draw(view);
    EXPECT_EQ(scale(), 1);
}

// Scenery that leans to the right leans to the left when it is mirrored.
TEST_F(SpriteTest, AMirroredSpriteTurnsTheOtherWayRound)
{
    sprite.angle = 30;
    const struct {
        bool x, y;
        // One flip reverses the sense of rotation, and two cancel out.
        float angle;
    } cases[] = {{false, false, 30}, {true, false, -30}, {false, true, -30}, {true, true, 30}};
    for (const auto& c : cases) {
        sprite.setFlip(c.x, c.y);
        sprite.draw(view);
        EXPECT_EQ(angle(), c.angle);
        EXPECT_EQ(isFlippedX(), c.x);
        EXPECT_EQ(isFlippedY(), c.y);
    }
}

TEST_F(SpriteTest, AnAnimationsFrameMovesTurnsAndMirrorsInsideTheSprite)
{
    AnimationFrame frame;
    frame.flipX = true;
    frame.angle = 10;
    frame.scale = 0.5f;
    frame.opacity = 0.5f;
    frame.offsetX = 8; // 16 pixels on the screen
    playOneFrame(frame)->setCustomCenterX(0.25);
    sprite.setBlitColour(1, 0.5f, 0, 0.5f);

    // The mirrored frame turns about three quarters of its width, the other way round.
    sprite.draw(view);
    // Sprite and frame multiply: the opacity is 0.5 x 0.5 = 0.25 and the scale 2 x 0.5 = 1. The
    // offset grows with the sprite's scale alone, 8 x 2 = 16, which moves the pivot from 160 to
    // 176.
    EXPECT_EQ(graphic->blits.back().colour, (std::array{1.0f, 0.5f, 0.0f, 0.25f}));
    EXPECT_EQ(scale(), 1);
    EXPECT_EQ(angle(), -10);
    EXPECT_TRUE(isFlippedX());
    EXPECT_EQ(pivot(), Vector2d(176, 64));
    // Mirroring turns the centre at 0.25 of the width into 0.75: that is 48 of 64 pixels, counted
    // from the middle at 32.
    EXPECT_EQ(centreOffsetX(), 48 - 32);

    // A quarter turn takes the offset along, and a flip of the sprite mirrors all of it.
    sprite.angle = 90;
    sprite.draw(view);
    // The offset (16, 0) becomes (0, -16), so a positive angle turns anticlockwise on a screen
    // whose y grows downwards. The turn leaves rounding errors, hence the tolerance.
    EXPECT_NEAR(pivot().x, 160, 0.001);
    EXPECT_NEAR(pivot().y, 48, 0.001);
    sprite.angle = 0;
    sprite.setFlip(true, false);
    sprite.draw(view);
    // The two flips cancel, which restores the angle and the centre at 0.25 x 64 = 16. The offset
    // is mirrored by the sprite's flip only: 160 - 16 = 144.
    EXPECT_FALSE(isFlippedX());
    EXPECT_EQ(angle(), 10);
    EXPECT_EQ(pivot(), Vector2d(144, 64));
    EXPECT_EQ(centreOffsetX(), 16 - 32);
}

TEST_F(SpriteTest, AShadowLiesBesideTheSpriteAndIsFainter)
{
    sprite.setBlitColour(1, 0, 0, 0.5f);
    sprite.setShadow(true, 3, 4);
    sprite.draw(view);
    // The shadow comes first in the list, or it would cover the sprite. The assertion ends the
    // test early if an entry is missing, because the lines below index both.
    ASSERT_EQ(graphic->blits.size(), 2u);
    const auto& [red, green, blue, opacity] = graphic->blits[0].colour;
    EXPECT_EQ(red + green + blue, 0);
    EXPECT_GT(opacity, 0);
    EXPECT_LT(opacity, 0.5f) << "the shadow is as strong as the sprite";
    EXPECT_EQ(graphic->blits[0].values[4], graphic->blits[1].values[4] + 3);
    EXPECT_EQ(graphic->blits[1].colour, (std::array{1.0f, 0.0f, 0.0f, 0.5f}))
        << "the sprite has the colour of its shadow";
}

TEST_F(SpriteTest, AHighlightAddsWhiteToTheSpriteAndLeavesItAsItWas)
{
    sprite.setBlitColour(1, 0, 0, 0.5f);
    sprite.drawHighlight(view, 0.5f);
    ASSERT_EQ(graphic->blits.size(), 2u);
    constexpr long usual = 1, additive = 0;
    EXPECT_EQ(graphic->blits[0].alphaMode, usual);
    EXPECT_EQ(graphic->blits[1].alphaMode, additive);
    // The opacity is the highlight's 0.5 times the sprite's 0.5. The plain draw below shows that
    // neither the white nor the additive mode stays.
    EXPECT_EQ(graphic->blits[1].colour, (std::array{1.0f, 1.0f, 1.0f, 0.25f}));

    sprite.draw(view);
    EXPECT_EQ(graphic->blits.back().alphaMode, usual);
    EXPECT_EQ(graphic->blits.back().colour, (std::array{1.0f, 0.0f, 0.0f, 0.5f}));
}

// Scripts can give a creature's pictures a colour of their own, which stays when the creature is tinted.
TEST_F(SpriteTest, ALockedColourTakesTheOpacityOnly)
{
    const Colour blue(0, 0, 1, 1);
    sprite.setBlitColour(0, 1, 0, 1);
    sprite.setLockColour(true);
    sprite.setBlitColour(1, 0, 0, 0.5f);
    // Under the lock a forced colour holds for one draw, and green returns with the new opacity of
    // 0.5. Without the lock, the forced blue stays for the next draw.
    sprite.drawForceColour(view, blue);
    EXPECT_EQ(graphic->blits.back().colour, (std::array{0.0f, 0.0f, 1.0f, 1.0f}));
    sprite.draw(view);
    EXPECT_EQ(graphic->blits.back().colour, (std::array{0.0f, 1.0f, 0.0f, 0.5f}));

    sprite.setLockColour(false);
    sprite.drawForceColour(view, blue);
    sprite.draw(view);
    EXPECT_EQ(graphic->blits.back().colour, (std::array{0.0f, 0.0f, 1.0f, 1.0f}));
}

TEST_F(SpriteTest, TellsWhichPictureItShowsAndHowThatIsMirrored)
{
    const auto expectShown = [this](int cell, bool flipX, bool flipY) {
        ImageMap* shownMap = nullptr;
        int shownCell = -1;
        bool isFlippedX = false;
        bool isFlippedY = false;
        sprite.getImageMapAndCell(shownMap, shownCell, isFlippedX, isFlippedY);
        EXPECT_EQ(shownMap, &map);
        EXPECT_EQ(shownCell, cell);
        EXPECT_EQ(isFlippedX, flipX);
        EXPECT_EQ(isFlippedY, flipY);
    };
    sprite.setFlip(true, true);
    expectShown(0, true, true);
    map.addCell(0, 0, 8, 8, 0, 0, 10, 20, 1);
    playOneFrame({.cell = 1, .flipX = true});
    expectShown(1, false, true); // mirrored twice
}

// Scenery gets its shape from the height in the last line.
TEST_F(SpriteTest, IsAsLargeAsItsPictureOrAsItsAnimationSays)
{
    const auto extents = [this] {
        return std::array{sprite.getNaturalExtentX1(), sprite.getNaturalExtentX2(),
                          sprite.getNaturalExtentY1(), sprite.getNaturalExtentY2()};
    };
    EXPECT_EQ(extents(), (std::array{-32, 32, -16, 16}));
    map.addCell(0, 0, 8, 8, 0, 0, 10, 20, 1);
    playOneFrame({.cell = 1})->setExtent(-1, 2, -3, 4);
    EXPECT_EQ(extents(), (std::array{-1, 2, -3, 4}));
    // This is the height of the whole picture, not the 8 pixels of its source.
    EXPECT_EQ(sprite.getLargestSourceHeight(), 20);
}

// The animation editor draws what has a higher priority in front.
TEST_F(SpriteTest, TheFramesPriorityCountsBeforeThatOfItsAnimation)
{
    EXPECT_EQ(sprite.getPriority(), 0);
    const auto swim = playOneFrame({});
    swim->setPriority(7);
    EXPECT_EQ(sprite.getPriority(), 7);
    swim->getFrame(0)->priority = 9;
    EXPECT_EQ(sprite.getPriority(), 9);
}

// Authors of levels cut off the edges of decorations like this.
TEST_F(SpriteTest, ATrimmedSourceKeepsItsPlace)
{
    sprite.setClipSource(true, 10, 0, 0, 8);
    sprite.draw(view);
    // The trims count inwards from each edge, so the source ends at 32 - 8 = 24. The left edge
    // moves by the same 10 pixels, to 138, and the rest of the picture doesn't shift.
    EXPECT_EQ(sourceLeft(), 10);
    EXPECT_EQ(sourceBottom(), 24);
    EXPECT_EQ(left(), 160 - (32 - 10)); // unscaled, from the point about which it grows
    sprite.setClipSource(false, 10, 0, 0, 8);
    sprite.draw(view);
    EXPECT_EQ(sourceLeft(), 0);
    EXPECT_EQ(sourceBottom(), 32);
}

TEST_F(SpriteTest, DrawsNothingWithoutAnImageOrASize)
{
    // The draws meet, in turn, a cell without a size, a cell that doesn't exist, a frame without a
    // map, an animation without frames and no map at all. One check at the end covers them, as the
    // recorder keeps what earlier draws added.
    map.addCell(0, 0, 0, 0, 0, 0, 0, 0, 1);
    sprite.setCell(1);
    sprite.draw(view);
    sprite.setCell(7);
    sprite.draw(view);
    playOneFrame({})->getFrame(0)->imageMap = nullptr;
    sprite.draw(view);
    sprite.playAnimation(std::make_shared<AnimationDef>(), 1, nullptr);
    sprite.draw(view);
    sprite.playAnimation(nullptr, 1, nullptr);
    EXPECT_EQ(sprite.getAnimation(), nullptr);
    sprite.setImageMap(nullptr);
    sprite.draw(view);
    EXPECT_TRUE(graphic->blits.empty());
    EXPECT_EQ(sprite.getLargestSourceWidth(), 0);
}

TEST_F(SpriteTest, ACopyPlaysOnByItself)
{
    playOneFrame({})->setTime(10);
    sprite.update();
    Sprite copy = sprite;
    copy.update();
    // The copy has its own time, so its update leaves the original behind, but both share one
    // definition.
    EXPECT_GT(copy.getAnimation()->getTimePosition(), sprite.getAnimation()->getTimePosition());
    EXPECT_EQ(copy.getAnimation()->getAnimationDef(), sprite.getAnimation()->getAnimationDef());
}

// The level editor saves a decoration by these names.
TEST(SpriteNames, NamesWhatItShows)
{
    const DataFolder data;
    data.write(DataFolder::imageMaps, R"(<m><imagemap name="fish">
        <cell name="fin" x1="0" y1="0" x2="10" y2="10"/></imagemap></m>)");
    AnimationDefs::instance().addAnimation("swim");

    Sprite sprite;
    EXPECT_EQ(sprite.getCellOrAnimation().getType(), CellOrAnimation::nothing);
    sprite.playAnimation(AnimationDefs::get("swim"), 1, nullptr);
    EXPECT_EQ(sprite.getCellOrAnimation().getAnimationDefName(), "swim");
    sprite.setImageMap("fish");
    EXPECT_EQ(sprite.getCellOrAnimation().getType(), CellOrAnimation::cellPair);
    EXPECT_EQ(sprite.getCellOrAnimation().getCellPairName(), "fin");
}

// The level editor reports it to authors.
TEST(SpriteNames, CountsHowOftenAndHowLargeAPictureIsShown)
{
    const DataFolder data;
    data.write(DataFolder::imageMaps, R"(<m><imagemap name="fish">
        <cell name="fin" x1="0" y1="0" x2="10" y2="10"/></imagemap></m>)");
    Sprite sprite;
    sprite.setImageMap("fish");
    CellPairCounts counts;
    CellPairWidths widths;
    // The larger width comes first: keeping merely the latest one would give 20.
    for (const double width : {30, 20}) {
        sprite.setWidth(width);
        sprite.countPairUse(counts);
        sprite.countPairMaxWidth(widths);
    }
    EXPECT_EQ(counts, (CellPairCounts{{ImageMaps::instance().getPair("fin"), 2}}));
    EXPECT_EQ(widths, (CellPairWidths{{ImageMaps::instance().getPair("fin"), 30}}));
}
