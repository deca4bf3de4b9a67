#pragma once

#include <algorithm>
#include <type_traits>
#include <utility>

namespace BGUI {

constexpr bool XOR(bool a, bool b)
{
    return a != b;
}
constexpr bool implies(bool a, bool b)
{
    return !a || b;
}
inline void flipBool(bool& v)
{
    v = !v;
}
constexpr bool intToBool(int i)
{
    return i != 0;
}
constexpr int boolToInt(bool v)
{
    return v ? 1 : 0;
}

// Halves go up, so -2.5 becomes -2. The result is clamped to an int's range, and NaN becomes 0.
int roundToInt(double x);
int roundToIntF(float x);
int roundUpToInt(double x);
int roundDownToInt(double x);
int truncateToInt(double x); // toward zero

// As above, but always even on a half-size display, so that pictures drawn at half size keep whole
// pixels.
int roundToEvenInt(double x);
int roundToEvenInt(int n);

int timeMStoHundredths(int ms);

double absoluteValue(double x);
float absoluteValue(float x);
int absoluteValue(int x);

bool floatEqual(float a, float b); // to 0.0001
bool doubleEqual(double a, double b);

constexpr double getSign(double x)
{
    return x >= 0 ? 1 : -1;
}
double changeToSignOf(double x, double s); // a sign of 0 counts as negative

// One strictly above zero and the other strictly below.
constexpr bool differentSign(double a, double b)
{
    return (a > 0 && b < 0) || (a < 0 && b > 0);
}

template <class... Numbers>
constexpr auto minimum(Numbers... numbers)
{
    return std::min({static_cast<std::common_type_t<Numbers...>>(numbers)...});
}
template <class... Numbers>
constexpr auto maximum(Numbers... numbers)
{
    return std::max({static_cast<std::common_type_t<Numbers...>>(numbers)...});
}

// Tests the minimum first, which matters if min is greater than max.
void clampDouble(double& v, double low, double high);
void clampFloat(float& v, float low, float high);
void clampInt(int& v, int low, int high);
void clampLong(long& v, long low, long high);

using std::swap;

}
