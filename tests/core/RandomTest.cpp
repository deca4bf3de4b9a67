/*
 * Checks the random generator against known numbers, and the helpers that draw integers, floats,
 * angles and coin tosses within limits. The generator tests use a TRandom of their own with a
 * known seed or a saved state, so they can expect exact values. The helpers are called without a
 * seed, so their tests draw many times and check limits that hold for each draw.
 */
#include "core/math/Random.h"
#include "core/math/RandomNumbers.h"

#include <gtest/gtest.h>

#include <climits>
#include <cstring>
#include <vector>

using namespace BGUI;

// These are the numbers that its inventors publish for these seeds. The game draws the identifier of an
// installation from it.
TEST(Random, FollowsTheReferenceGenerator)
{
    TRandom random;
    random.Seed(5489);
    EXPECT_EQ(random.Rand32(), 3499211612u);
    // One number is drawn already and the loop draws 9998 more, so the next one is the 10000th.
    for (int i = 2; i < 10000; ++i)
        random.Rand32();
    EXPECT_EQ(random.Rand32(), 4123659995u); // the 10000th

    const std::uint32_t key[] = {0x123, 0x234, 0x345, 0x456};
    // Seeding again starts a new sequence, whatever was drawn before.
    random.SeedArray(key, 4);
    EXPECT_EQ(random.Rand32(), 1067595299u);
    EXPECT_EQ(random.Rand32(), 955945823u);
}

TEST(Random, ReplaysASavedState)
{
    constexpr unsigned size = TRandom::stateSize;
    TRandom random;
    random.Rand32();
    std::vector<char> saved(size, 'x');
    // With too little room, SaveState returns the size it needs and leaves the buffer untouched,
    // which the filling of 'x' shows. It returns 0 when it has saved.
    EXPECT_EQ(random.SaveState(saved.data(), size - 1), size) << "it fits into too little room";
    EXPECT_EQ(saved, std::vector<char>(size, 'x'));
    EXPECT_EQ(random.SaveState(saved.data(), size), 0u);

    const std::uint32_t next = random.Rand32();
    EXPECT_TRUE(random.RestoreState(saved.data()));
    EXPECT_EQ(random.Rand32(), next);

    const int wildIndex = -3;
    // The saved state begins with the generator's index into its table. A negative one would read
    // outside the table, so RestoreState must refuse it.
    std::memcpy(saved.data(), &wildIndex, sizeof wildIndex);
    EXPECT_FALSE(random.RestoreState(saved.data()));
}

constexpr int draws = 2000;

TEST(RandomNumbers, StayInTheirRange)
{
    for (int i = 0; i < draws; ++i) {
        EXPECT_EQ(randomInt(0, 1), 0); // the upper end is excluded
        EXPECT_EQ(randomInt(3, 3), 3);
        const int number = randomInt(-2, 3);
        EXPECT_TRUE(number >= -2 && number < 3) << number;
        const float single = randomFloat(2, 3);
        EXPECT_TRUE(single >= 2 && single <= 3) << single;
    }
    // 17 % 5 = 2, so the result is 12.
    EXPECT_EQ(randomIntFromPreRandomValue(17, 10, 15), 10 + 17 % 5);
}

// Crossed ends give numbers from the first one upwards, and no sum may overflow.
TEST(RandomNumbers, SurviveRangesThatAreCrossedOrTooWide)
{
    for (int i = 0; i < draws; ++i) {
        const int crossed = randomInt(5, 2);
        // The ends are 3 apart, so the number lies 0 to 2 above the first: 5, 6 or 7.
        EXPECT_TRUE(crossed >= 5 && crossed <= 5 + 2) << crossed;
        EXPECT_EQ(randomInt(INT_MAX, 0), INT_MAX);
        // The range is wider than an int can count. A draw of at most INT_MAX on top of INT_MIN
        // reaches -1.
        EXPECT_LT(randomInt(INT_MIN, INT_MAX), 0) << "it is farther up than the generator reaches";
    }
}

TEST(RandomNumbers, AnglesSpreadToBothSidesAcrossZero)
{
    bool wasBelowZero = false;
    for (int i = 0; i < draws; ++i) {
        // 350 give or take 20 is 330 to 370, and what passes 360 must come back as 0 to 10.
        const double angle = randomAngle(350, 20);
        EXPECT_TRUE((angle >= 0 && angle <= 10) || (angle >= 330 && angle < 360)) << angle;
        wasBelowZero |= angle >= 330;
    }
    EXPECT_TRUE(wasBelowZero);
}

TEST(RandomNumbers, ACoinFallsOnEachSideAboutEquallyOften)
{
    int heads = 0;
    for (int i = 0; i < draws; ++i)
        heads += randomBool();
    // Chance alone strays by about 22 from 1000, so a fair coin practically can't miss by 200.
    EXPECT_NEAR(heads, draws / 2, draws / 10);
}
