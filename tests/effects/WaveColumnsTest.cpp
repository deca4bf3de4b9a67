#include "effects/water/WaveColumns.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace {

WaveColumns calm(double left, double right, double width)
{
    WaveColumns columns(left, right, width);
    columns.centreOn(0);
    for (int step = 0; step < 2000; ++step)
        columns.step();
    return columns;
}

}

TEST(WaveColumns, ScrollingKeepsEachWaveAtItsPlaceInTheWorld)
{
    WaveColumns columns(-5000, 5000, 1500);
    ASSERT_EQ(columns.count(), 76);
    columns.centreOn(0);
    const WaveColumns before = columns;

    // The long moves take the start of the ring round its storage several times, both ways.
    for (const double centre : {70.0, -70.0, 4000.0, 13.0, -4100.0, -333.3}) {
        columns.centreOn(centre);
        if (std::abs(centre) > 500)
            continue;
        EXPECT_NEAR(columns.getX(0), centre - 750, WaveColumns::spacing);
        for (double x = -200; x <= 200; x += 7)
            ASSERT_EQ(columns.heightAt(x + 0.5), before.heightAt(x + 0.5)) << centre << ' ' << x;
    }
}

TEST(WaveColumns, TheSpanStaysWithinAColumnOfThePoolWhereverTheCameraIs)
{
    constexpr double infinity = std::numeric_limits<double>::infinity();
    WaveColumns columns(1003, 9000, 1500);
    for (const double x : {-1e300, infinity, -infinity, 1e12, std::nan(""), -50.0}) {
        columns.centreOn(x);
        EXPECT_GT(columns.getX(0), 1003 - WaveColumns::spacing) << x;
        EXPECT_LT(columns.getX(0) + 1500, 9000 + WaveColumns::spacing) << x;
        EXPECT_EQ(columns.heightAt(x), 0);
    }
    EXPECT_LT(columns.getX(0), 1003 + WaveColumns::spacing);
}

TEST(WaveColumns, TheSurfaceIsAsHighAsItsNearestColumnOrOnTheLineToTheNext)
{
    WaveColumns columns(-5000, 5000, 1500);
    columns.centreOn(0);
    EXPECT_EQ(columns.heightAt(columns.getX(0)), 0) << "the leftmost column doesn't count as calm";
    EXPECT_EQ(columns.heightAt(columns.getX(1) + 9), columns.getHeight(1));

    const double middle = columns.getX(5) + 10;
    EXPECT_NEAR(columns.preciseHeightAt(middle - 1e-6),
                (columns.getHeight(5) + columns.getHeight(6)) / 2, 1e-4);
    EXPECT_NEAR(columns.preciseHeightAt(middle + 1e-6),
                1.5 * columns.getHeight(6) - 0.5 * columns.getHeight(7), 1e-4);
}

TEST(WaveColumns, APushSinksAColumnWhichPullsItsNeighboursAndSpringsBack)
{
    WaveColumns columns = calm(-5000, 5000, 1500);
    columns.push(10, 100);
    columns.step();
    const double sunk = columns.getHeight(10);
    EXPECT_GT(sunk, 50) << "it hardly sinks";
    for (const int neighbour : {9, 11}) {
        EXPECT_GT(columns.getHeight(neighbour), 1) << "it leaves its neighbours behind";
        EXPECT_LT(columns.getHeight(neighbour), sunk / 2) << "it takes its neighbours along";
    }
    for (int step = 0; step < 2000; ++step)
        columns.step();
    EXPECT_NEAR(columns.getHeight(10), 0, 1) << "it doesn't spring back";
}

TEST(WaveColumns, APushNearAnEndOfTheSpanDoesNotReachTheOtherEnd)
{
    WaveColumns columns = calm(-5000, 5000, 1500);
    columns.pushAround(columns.getX(1), 100);
    columns.step();
    EXPECT_GT(columns.getHeight(1), 50);
    EXPECT_NEAR(columns.getHeight(columns.count() - 2), 0, 1e-3);
}
