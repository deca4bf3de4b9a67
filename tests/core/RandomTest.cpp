#include "core/math/Random.h"
#include "core/math/RandomNumbers.h"

#include <gtest/gtest.h>

#include <climits>
#include <cstring>
#include <vector>

using namespace BGUI;

TEST(Random, FollowsTheReferenceGenerator)
{
    TRandom random;
    random.Seed(5489);
    EXPECT_EQ(random.Rand32(), 3499211612u);
    for (int i = 2; i < 10000; ++i)
        random.Rand32();
    EXPECT_EQ(random.Rand32(), 4123659995u); // the 10000th

    const std::uint32_t key[] = {0x123, 0x234, 0x345, 0x456};
    random.SeedArray(key, 4);
    EXPECT_EQ(random.Rand32(), 1067595299u);
    EXPECT_EQ(random.Rand32(), 955945823u);
}

TEST(Random, ReplaysASavedState)
{
    TRandom random;
    random.Rand32();
    std::vector<char> saved(2500, 'x');
    EXPECT_EQ(random.SaveState(saved.data(), 2499), 2500u);
    EXPECT_EQ(saved, std::vector<char>(2500, 'x'));
    EXPECT_EQ(random.SaveState(saved.data(), 2500), 0u);

    const std::uint32_t next = random.Rand32();
    EXPECT_TRUE(random.RestoreState(saved.data()));
    EXPECT_EQ(random.Rand32(), next);

    const int wildIndex = -3;
    std::memcpy(saved.data(), &wildIndex, sizeof wildIndex);
    EXPECT_FALSE(random.RestoreState(saved.data()));
}

TEST(RandomNumbers, StayInTheirRange)
{
    bool sawAnUpperAngle = false;
    int heads = 0;
    for (int i = 0; i < 2000; ++i) {
        EXPECT_EQ(randomInt(0, 1), 0);
        EXPECT_EQ(randomInt(3, 3), 3);

        const int upwards = randomInt(-2, 3);
        EXPECT_TRUE(upwards >= -2 && upwards < 3) << upwards;
        const int crossed = randomInt(5, 2);
        EXPECT_TRUE(crossed >= 5 && crossed <= 7) << crossed;
        EXPECT_LT(randomInt(INT_MIN, INT_MAX), 0) << "it is farther up than the generator reaches";
        EXPECT_EQ(randomInt(INT_MAX, 0), INT_MAX);

        const double angle = randomAngle(350, 20);
        EXPECT_TRUE((angle >= 0 && angle <= 10) || (angle >= 330 && angle < 360)) << angle;
        sawAnUpperAngle |= angle >= 330;
        heads += randomBool();

        const float single = randomFloat(-1, 1);
        EXPECT_TRUE(single >= -1 && single <= 1) << single;
    }
    EXPECT_TRUE(sawAnUpperAngle);
    EXPECT_NEAR(heads, 1000, 200);
    EXPECT_EQ(randomIntFromPreRandomValue(17, 10, 15), 12);
}
