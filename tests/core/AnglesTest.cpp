#include "core/math/Angles.h"

#include <gtest/gtest.h>

using namespace BGUI;

TEST(Angles, WrapIntoTheirRange)
{
    const struct {
        double angle, wrapped, centred;
    } cases[] = {
        {180, 180, 180}, {-180, 180, 180}, {540, 180, 180}, {190, 190, -170},
        {-90, 270, -90}, {360, 0, 0},      {725, 5, 5},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.angle);
        EXPECT_NEAR(wrapAngle(c.angle), c.wrapped, 1e-9);
        EXPECT_NEAR(changeNeg180To180(c.angle), c.centred, 1e-9);
        float single = static_cast<float>(c.angle);
        setNeg180To180(single);
        EXPECT_NEAR(single, c.centred, 1e-3);
    }
}

// Otherwise whoever faces 350 degrees would turn the long way round to reach 10.
TEST(Angles, AreComparedAcrossZero)
{
    EXPECT_EQ(angleDifference(10.0, 350.0), 20);
    EXPECT_EQ(angleDifference(350.0f, 10.0f), -20);
    EXPECT_NEAR(getAverageAngle(350, 20), 5, 1e-9);
    EXPECT_NEAR(getAverageAngle(20, 350), 5, 1e-9);
    EXPECT_TRUE(angleIsBetweenAngles(355, 5, 11)); // less than 11 degrees apart
    EXPECT_FALSE(angleIsBetweenAngles(355, 5, 10));
}

// The player's creature steers a little beyond its new direction, which tightens the turn.
TEST(Angles, ATurnOfLessThan90GoesHalfAsFarAgain)
{
    EXPECT_NEAR(getCorrectionAngle(10, 0), 10 + 5, 1e-9);
    EXPECT_NEAR(getCorrectionAngle(350, 10), 350 - 10, 1e-9) << "after a turn across zero";
    EXPECT_NEAR(getCorrectionAngle(100, 0), 100, 1e-9) << "a wide turn goes further too";
}

TEST(Angles, PointUpTheScreenAt90)
{
    EXPECT_NEAR(getAngleToPoint(0, 0, 0, -5), 90, 1e-9);
}

// Rounding can push a sine beyond 1, where it would have no angle.
TEST(Angles, AreDegreesEvenOfSinesBeyondOne)
{
    EXPECT_NEAR(aCosDeg(1.5), 0, 1e-9);
    EXPECT_NEAR(aSinDeg(-7), -90, 1e-7);
    EXPECT_NEAR(tanDeg(45), 1, 1e-9);
}

TEST(Angles, LeadAShotToWhereItsTargetWillBe)
{
    // The shot needs a second to a target 10 away, which is then 10 further down.
    EXPECT_NEAR(leadTarget(10, 0, 0, 10, 0, 0, 10), -45, 1e-9);
    EXPECT_NEAR(leadTarget(10, 0, 0, 10, 0, 0, 0), 0, 1e-9)
        << "a shot that never arrives doesn't aim at its target";
}
