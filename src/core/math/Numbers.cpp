/*
 * Rounds and truncates floating-point values to ints, and compares, clamps and re-signs numbers.
 * The rounding functions apply floor or ceil first and then finish in truncateToInt, which deals
 * with NaN and overflow for them. The clamp functions change their argument in place through one
 * shared template.
 */
#include "core/math/Numbers.h"

#include "core/Display.h"

#include <cmath>
#include <limits>

namespace BGUI {

int truncateToInt(double x)
{
    using Int = std::numeric_limits<int>;
    // NaN has to be caught first: std::clamp would pass it through, and converting it to int is
    // undefined.
    if (std::isnan(x))
        return 0;
    return static_cast<int>(std::clamp<double>(x, Int::min(), Int::max()));
}

int roundToInt(double x)
{
    return truncateToInt(std::floor(x + 0.5));
}
int roundToIntF(float x)
{
    return truncateToInt(std::floor(x + 0.5f));
}
int roundUpToInt(double x)
{
    return truncateToInt(std::ceil(x));
}
int roundDownToInt(double x)
{
    return truncateToInt(std::floor(x));
}

int roundToEvenInt(double x)
{
    return roundToEvenInt(roundToInt(x));
}
int roundToEvenInt(int n)
{
    // Clearing the lowest bit rounds down for negative numbers too: 7 becomes 6 and -3 becomes -4.
    return display.isHalfSize ? n & ~1 : n;
}

int timeMStoHundredths(int ms)
{
    return roundToInt(ms / 10.0);
}

double absoluteValue(double x)
{
    return std::abs(x);
}
float absoluteValue(float x)
{
    return std::abs(x);
}
int absoluteValue(int x)
{
    // The lowest int has no positive counterpart, so it is raised by one first.
    return x < 0 ? -std::max(x, -std::numeric_limits<int>::max()) : x;
}

bool floatEqual(float a, float b)
{
    return std::abs(a - b) <= 0.0001f;
}
bool doubleEqual(double a, double b)
{
    return std::abs(a - b) <= 0.0001;
}

double changeToSignOf(double x, double s)
{
    return s > 0 ? std::abs(x) : -std::abs(x);
}

namespace {

template <class T>
void clampInPlace(T& v, T low, T high)
{
    if (v < low)
        v = low;
    else if (v > high)
        v = high;
}

}

void clampDouble(double& v, double low, double high)
{
    clampInPlace(v, low, high);
}
void clampFloat(float& v, float low, float high)
{
    clampInPlace(v, low, high);
}
void clampInt(int& v, int low, int high)
{
    clampInPlace(v, low, high);
}
void clampLong(long& v, long low, long high)
{
    clampInPlace(v, low, high);
}

}
