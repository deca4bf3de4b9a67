/*
 * Checks rounding, signs, comparison and clamping of numbers, above all at the edges: halves,
 * zero, NAN and values that no int can hold. Rounding to even also depends on the global display,
 * which its test changes and puts back.
 */
#include "core/math/Numbers.h"
#include "core/Display.h"

#include <gtest/gtest.h>

#include <climits>
#include <cmath>

using namespace BGUI;

TEST(Numbers, RoundsHalvesUpAndSaturates)
{
    const struct {
        double value;
        int nearest, up, down, truncated;
    } cases[] = {
        {2.5, 3, 3, 2, 2},
        {-2.5, -2, -2, -3, -2},
        {-0.5, 0, 0, -1, 0},
        {2.4999, 2, 3, 2, 2},
        {1e12, INT_MAX, INT_MAX, INT_MAX, INT_MAX},
        {-INFINITY, INT_MIN, INT_MIN, INT_MIN, INT_MIN},
        {NAN, 0, 0, 0, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.value);
        EXPECT_EQ(roundToInt(c.value), c.nearest);
        EXPECT_EQ(roundToIntF(static_cast<float>(c.value)), c.nearest);
        EXPECT_EQ(roundUpToInt(c.value), c.up);
        EXPECT_EQ(roundDownToInt(c.value), c.down);
        EXPECT_EQ(truncateToInt(c.value), c.truncated);
    }
}

TEST(Numbers, MillisecondsAreRoundedToHundredthsOfASecond)
{
    // 12,345 ms are 1,234.5 hundredths, and the half goes up.
    EXPECT_EQ(timeMStoHundredths(12'345), 1'235);
}

// Other devices have half-size displays.
TEST(Numbers, RoundsToEvenOnHalfSizeDisplaysOnly)
{
    EXPECT_EQ(roundToEvenInt(3.2), 3);

    display.isHalfSize = true;
    // 3.2 is first rounded to 3, and an odd result then goes down, so -3 becomes -4.
    EXPECT_EQ(roundToEvenInt(3.2), 2);
    EXPECT_EQ(roundToEvenInt(-3), -4);
    EXPECT_EQ(roundToEvenInt(4), 4);
    // Other tests share this setting. The checks above are EXPECTs, which go on after a failure,
    // so this line is still reached.
    display.isHalfSize = false;
}

TEST(Numbers, TheSignOfZeroDependsOnTheFunction)
{
    EXPECT_EQ(getSign(0), 1);
    EXPECT_EQ(changeToSignOf(5, 0), -5);
    EXPECT_EQ(changeToSignOf(-5, 2), 5);
    EXPECT_FALSE(differentSign(0, -1));
    EXPECT_TRUE(differentSign(0.1, -0.1));
}

TEST(Numbers, TheSmallestNumberHasAnAbsoluteValueToo)
{
    // Its positive counterpart is one more than INT_MAX.
    EXPECT_EQ(absoluteValue(INT_MIN), INT_MAX);
}

TEST(Numbers, AreEqualDespiteRoundingErrors)
{
    EXPECT_TRUE(floatEqual(1, 1.00005f));
    EXPECT_FALSE(doubleEqual(1, 1.0002));
}

TEST(Numbers, AreClampedToTheirLowerEndFirst)
{
    int i = 9;
    clampInt(i, 0, 7);
    EXPECT_EQ(i, 7);

    double v = 1;
    // 1 is below 5 and is raised to it; a further comparison with 3 would lower it again.
    clampDouble(v, 5, 3);
    EXPECT_EQ(v, 5) << "where the ends are crossed, the upper one counts first";
}
