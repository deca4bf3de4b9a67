#include "world/elements/ElementGooStart.h"

#include "core/files/XmlElement.h"
#include "support/LevelModules.h"

#include <gtest/gtest.h>

namespace {

// The place where an author lets the player begin, in a sea of dolphins, whose area is the square of
// their width.
class ElementGooStartTest : public testing::Test {
protected:
    ElementGooStartTest() { modules.kinds["dolphin"] = std::make_shared<support::Fish>("dolphin"); }

    static constexpr int goldfish = 2, unknownCreature = 7;
    support::LevelModules modules;
    ElementGooStart start;
};

}

// The author sets the width or the area of the player's creature; here a dolphin's area is its width squared.
TEST_F(ElementGooStartTest, WidthAndAreaFollowEachOther)
{
    start.setDefaultSize();
    EXPECT_EQ(start.getArea(), start.getWidth() * start.getWidth());
    start.setWidth(20);
    EXPECT_EQ(start.getArea(), 20 * 20);
    start.scaleFromCurrent(2);
    EXPECT_EQ(start.getArea(), 40 * 40);
    start.setArea(30 * 30);
    EXPECT_EQ(start.getWidth(), 30);
    start.setArea(-1);
    EXPECT_EQ(start.getArea(), 0);
}

// Only the level editor needs the height, to frame and select a start.
TEST_F(ElementGooStartTest, TheHeightFollowsWhenItIsRecalculated)
{
    start.setWidth(20);
    EXPECT_NE(start.getHeight(), 20);
    start.calcOtherVars();
    EXPECT_EQ(start.getHeight(), 20);
}

// A damaged level file can name one.
TEST_F(ElementGooStartTest, WidthAndAreaOfAnUnknownCreatureLeaveEachOtherAlone)
{
    start.setArea(0);
    start.setEntityTypeIndex(unknownCreature);
    start.setWidth(50);
    EXPECT_EQ(start.getArea(), 0);
    start.setArea(100);
    EXPECT_EQ(start.getWidth(), 50);
}

// Where a level has no start for the second player, that one plays the partner of the first one's creature.
TEST_F(ElementGooStartTest, ThePartnerIsAnotherCreature)
{
    for (int type = 0; ElementGooStart::convertEntityType(type) != "none"; ++type) {
        start.setEntityTypeIndex(type);
        EXPECT_NE(start.getDefaultPartnerEntityString(), "none");
        EXPECT_NE(start.getDefaultPartnerEntityString(), start.getEntityTypeString());
    }
    EXPECT_EQ(ElementGooStart::convertEntityType(-1), "none");
}

// A record has an area. Its width depends on the creature, which must therefore be read first.
TEST_F(ElementGooStartTest, IsAsWideAsTheCreatureOfItsRecord)
{
    modules.kinds["goldfish"] = std::make_shared<support::Fish>("goldfish");
    start.setEntityTypeIndex(unknownCreature);
    BGUI::XmlElement record("goostart");
    record.setDoubleAttribute("area", 30 * 30);
    record.setAttribute("entitytype", goldfish);
    start.readXML(record);
    EXPECT_EQ(start.getEntityTypeString(), "goldfish");
    EXPECT_EQ(start.getArea(), 30 * 30);
    EXPECT_EQ(start.getWidth(), 30);
    EXPECT_EQ(start.getHeight(), 30);
}

TEST_F(ElementGooStartTest, IsForASinglePlayerIfItsRecordSaysNothingElse)
{
    BGUI::XmlElement record("goostart");
    start.readXML(record);
    EXPECT_GT(start.getArea(), 0) << "the player's creature has no size";
    EXPECT_TRUE(start.getSinglePlayer());
    EXPECT_FALSE(start.getMultiPlayer1());
    EXPECT_FALSE(start.getMultiPlayer2());
}

TEST_F(ElementGooStartTest, TheFlashExportHasItsPlaceAndSize)
{
    start.setPos({5, 0});
    start.setArea(10);

    BGUI::XmlElement exported("goostart");
    start.writeFlashXML(exported);
    double x = 0, area = 0;
    int shadow = 0;
    exported.queryDoubleAttribute("x", x);
    exported.queryDoubleAttribute("area", area);
    exported.queryIntAttribute("shadowy", shadow);
    EXPECT_EQ(x, 5);
    EXPECT_EQ(area, 10);
    EXPECT_GT(shadow, 0) << "it casts no shadow";
}
