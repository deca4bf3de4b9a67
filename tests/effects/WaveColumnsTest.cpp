#include "effects/water/WaveColumns.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace {

// Only the part of the surface that cameras can see has waves. It moves along with them.
constexpr double spanWidth = 1500;

WaveColumns calm()
{
    WaveColumns columns(-5000, 5000, spanWidth);
    columns.centreOn(0);
    for (int step = 0; step < 2000; ++step)
        columns.step();
    return columns;
}

}

TEST(WaveColumns, TheWavesStayWhereTheyAreWhenTheCameraMoves)
{
    WaveColumns columns(-5000, 5000, spanWidth);
    ASSERT_EQ(columns.count(), spanWidth / WaveColumns::spacing + 1);
    columns.centreOn(0);
    const WaveColumns before = columns;

    // The long moves take the start of the ring round its storage several times, both ways.
    for (const double centre : {70.0, -70.0, 4000.0, 13.0, -4100.0, -333.3}) {
        columns.centreOn(centre);
        if (std::abs(centre) > 500)
            continue; // from there, none of the first waves can be seen
        EXPECT_NEAR(columns.getX(0), centre - spanWidth / 2, WaveColumns::spacing);
        for (double x = -199.5; x <= 200; x += 7)
            ASSERT_EQ(columns.heightAt(x), before.heightAt(x))
                << "the wave at " << x << " changes when the camera moves to " << centre;
    }
}

TEST(WaveColumns, TheWavesStayInTheirPoolWhereverTheCameraIs)
{
    constexpr double infinity = std::numeric_limits<double>::infinity();
    constexpr double left = 1003, right = 9000; // the ends of the pool
    WaveColumns columns(left, right, spanWidth);
    for (const double x : {-1e300, infinity, -infinity, 1e12, std::nan(""), -50.0}) {
        columns.centreOn(x);
        EXPECT_GT(columns.getX(0), left - WaveColumns::spacing) << x;
        EXPECT_LT(columns.getX(0) + spanWidth, right + WaveColumns::spacing) << x;
        EXPECT_EQ(columns.heightAt(x), 0) << "there is a wave outside the pool, at " << x;
    }
    EXPECT_LT(columns.getX(0), left + WaveColumns::spacing)
        << "the waves don't come back to the left end with the camera";
}

// Boats and buoys float on this surface.
TEST(WaveColumns, TheSurfaceIsAsHighAsItsNearestColumn)
{
    WaveColumns columns(-5000, 5000, spanWidth);
    columns.centreOn(0);
    const double almostHalfway = WaveColumns::spacing * 0.45;
    EXPECT_EQ(columns.heightAt(columns.getX(1) + almostHalfway), columns.getHeight(1));
    EXPECT_EQ(columns.heightAt(columns.getX(2) - almostHalfway), columns.getHeight(2));
    EXPECT_EQ(columns.heightAt(columns.getX(0)), 0) << "the leftmost column doesn't count as calm";
}

// Foam, blood and bubbles keep to this smoother surface.
TEST(WaveColumns, ThePreciseSurfaceLiesOnTheLineFromTheNearestColumnToTheNext)
{
    WaveColumns columns(-5000, 5000, spanWidth);
    columns.centreOn(0);
    const auto heightOnLineFrom = [&](int column, double x) {
        return std::lerp(columns.getHeight(column), columns.getHeight(column + 1),
                         (x - columns.getX(column)) / WaveColumns::spacing);
    };
    const double halfway = (columns.getX(5) + columns.getX(6)) / 2;
    EXPECT_NEAR(columns.preciseHeightAt(halfway - 1e-6), heightOnLineFrom(5, halfway), 1e-4);
    EXPECT_NEAR(columns.preciseHeightAt(halfway + 1e-6), heightOnLineFrom(6, halfway), 1e-4);
}

TEST(WaveColumns, APushSinksAColumnWhichPullsItsNeighboursAndSpringsBack)
{
    WaveColumns columns = calm();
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

// Both ends are neighbours in the memory, but far apart in the water.
TEST(WaveColumns, TheHalfOfAPushBeyondAnEndOfTheSpanIsNotFeltAtTheOtherEnd)
{
    WaveColumns columns = calm();
    columns.pushAround(columns.getX(1), 100);
    columns.step();
    EXPECT_GT(columns.getHeight(1), 50);
    EXPECT_NEAR(columns.getHeight(columns.count() - 2), 0, 1e-3);
}
