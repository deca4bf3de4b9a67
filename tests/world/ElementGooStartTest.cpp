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

    support::LevelModules modules;
    ElementGooStart start;
};

}

TEST_F(ElementGooStartTest, WidthAndAreaFollowEachOther)
{
    start.setDefaultSize();
    EXPECT_EQ(start.getArea(), 10000);
    start.scaleFromCurrent(2);
    EXPECT_EQ(start.getArea(), 40000);
    EXPECT_EQ(start.getHeight(), 10); // until the update
    start.calcOtherVars();
    EXPECT_EQ(start.getHeight(), 200);
    start.setArea(900);
    EXPECT_EQ(start.getWidth(), 30);
    start.setArea(-1);
    EXPECT_EQ(start.getArea(), 0);

    // A creature that isn't known has no proportions.
    start.setEntityTypeIndex(7);
    start.setWidth(50);
    EXPECT_EQ(start.getArea(), 0);
    start.setArea(100);
    EXPECT_EQ(start.getWidth(), 50);
}

TEST_F(ElementGooStartTest, ThePartnerIsAnotherCreature)
{
    for (int type = 0; start.setEntityTypeIndex(type), start.getEntityTypeString() != "none";
         ++type) {
        EXPECT_NE(start.getDefaultPartnerEntityString(), "none");
        EXPECT_NE(start.getDefaultPartnerEntityString(), start.getEntityTypeString());
    }
    start.setEntityTypeIndex(-1);
    EXPECT_EQ(start.getEntityTypeString(), "none");
}

TEST_F(ElementGooStartTest, IsAsLargeAsTheCreatureOfTheRecord)
{
    modules.kinds["goldfish"] = std::make_shared<support::Fish>("goldfish");
    start.setEntityTypeIndex(7); // unknown, and so without proportions
    BGUI::XmlElement record("goostart");
    record.setDoubleAttribute("x", 5);
    record.setAttribute("entitytype", 2);
    start.readXML(record);
    constexpr double areaOfARecordWithoutOne = 10;
    EXPECT_EQ(start.getArea(), areaOfARecordWithoutOne);
    EXPECT_EQ(start.getWidth(), std::sqrt(areaOfARecordWithoutOne));
    EXPECT_EQ(start.getHeight(), std::sqrt(areaOfARecordWithoutOne));
    EXPECT_TRUE(start.getSinglePlayer());
    EXPECT_FALSE(start.getMultiPlayer1());
    EXPECT_FALSE(start.getMultiPlayer2());
    EXPECT_EQ(start.getEntityTypeString(), "goldfish");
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
    EXPECT_EQ(shadow, 3);
}
