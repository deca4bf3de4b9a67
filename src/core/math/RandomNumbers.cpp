/*
 * Turns draws from std::rand into doubles, floats, ints, booleans and angles. The real-valued
 * functions stretch a fraction of 0 to 1 over their range, while the integer ones take a
 * remainder. The draws share the C library's one generator, so an added or reordered draw changes
 * what later calls get; only randomIntFromPreRandomValue draws nothing.
 */
#include "core/math/RandomNumbers.h"

#include "core/math/Angles.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <limits>

namespace BGUI {

static_assert(RAND_MAX == 2147483647, "the fractions below count on it");

namespace {

// Returns min + draw % (max - min), also when max - min would overflow an int.
int intInRange(int draw, int min, int max)
{
    using Int = std::numeric_limits<int>;
    const std::int64_t range = std::int64_t(max) - min;
    if (range == 0)
        return min;
    // With draw 17, min 5 and max 15, the range is 10 and the result 5 + 7 = 12.
    const std::int64_t value = min + draw % range;
    return static_cast<int>(std::clamp<std::int64_t>(value, Int::min(), Int::max()));
}

}

double randomDouble0to1()
{
    return std::rand() / 2147483647.0;
}

// The mean of two even draws has a triangular distribution with its peak at 0.5.
double randomDouble0to1Centered2()
{
    const double first = randomDouble0to1();
    return (first + randomDouble0to1()) * 0.5;
}

double randomDouble(double min, double max)
{
    return (max - min) * randomDouble0to1() + min;
}

double randomDoubleCentered2(double min, double max)
{
    return (max - min) * randomDouble0to1Centered2() + min;
}

float randomFloat0to1()
{
    // The largest draw, 2^31 - 1, rounds to 2^31 as a float, so the result can be exactly 1.
    return static_cast<float>(std::rand()) * 0x1p-31f;
}

float randomFloat(float min, float max)
{
    return (max - min) * randomFloat0to1() + min;
}

int randomInt(int min, int max)
{
    return intInRange(std::rand(), min, max);
}

int randomIntFromPreRandomValue(int value, int min, int max)
{
    return intInRange(value, min, max);
}

bool randomBool()
{
    return std::rand() & 1;
}

double randomAngle(double centre, double spread)
{
    return wrapAngle(randomDouble(centre - spread, centre + spread));
}

}
