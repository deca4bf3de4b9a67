/*
 * Does trigonometry and angle arithmetic in degrees. The private templates serve float and double
 * alike: wrapped() copes with several turns, while normalised() corrects by one turn at most.
 * Averages and corrections take the shorter way round through normalised() and wrap their result.
 */
#include "core/math/Angles.h"

#include <algorithm>

namespace BGUI {

namespace {

// Wraps the difference of two angles into [-180, 180], by adding or subtracting at most one turn.
template <class T>
T normalised(T difference)
{
    if (difference > 180)
        difference -= 360;
    if (difference < -180)
        difference += 360;
    return difference;
}

template <class T>
T wrapped(T a)
{
    // floor() rounds downward for negative angles too: -90 gives -1, hence 270.
    return a - 360 * std::floor(a * T(0.002777777777777778));
}

template <class T>
T neg180To180(T a)
{
    const T turn = wrapped(a);
    return turn > 180 ? turn - 360 : turn;
}

}

double tanDeg(double a)
{
    return std::tan(a * radiansPerDegree<double>);
}

double aSinDeg(double x)
{
    // Rounding can push a computed sine slightly above 1, for which asin() would return NaN.
    return std::asin(std::clamp(x, -1.0, 1.0)) * degreesPerRadian<double>;
}

double aCosDeg(double x)
{
    return std::acos(std::clamp(x, -1.0, 1.0)) * degreesPerRadian<double>;
}

double aTanDeg(double x)
{
    return std::atan(x) * degreesPerRadian<double>;
}

double wrapAngle(double a)
{
    return wrapped(a);
}

void setNeg180To180(float& a)
{
    a = neg180To180(a);
}
void setNeg180To180(double& a)
{
    a = neg180To180(a);
}
float changeNeg180To180(float a)
{
    return neg180To180(a);
}
double changeNeg180To180(double a)
{
    return neg180To180(a);
}

double angleDifference(double a, double b)
{
    return normalised(a - b);
}
float angleDifference(float a, float b)
{
    return normalised(a - b);
}

bool angleIsBetweenAngles(double a, double b, double tolerance)
{
    return std::abs(normalised(b - a)) < tolerance;
}

double getAverageAngle(double a, double b)
{
    // For 350 and 20 the short way is 30, so the result is 365, wrapped to 5.
    return wrapped(a + normalised(b - a) / 2);
}

double getCorrectionAngle(double a, double b)
{
    const double difference = normalised(a - b);
    if (std::abs(difference) >= 90)
        return a;

    // For a = 30 and b = 10, beyond is 50 and the result lies halfway back to a, at 40.
    const double beyond = wrapped(a + difference);
    return wrapped(beyond + normalised(a - beyond) / 2);
}

double getAngleToPoint(double x1, double y1, double x2, double y2)
{
    return aTan2Deg(-(y2 - y1), x2 - x1);
}

double leadTarget(double tx, double ty, double vx, double vy, double sx, double sy, double speed)
{
    const double time = std::hypot(tx - sx, ty - sy) / speed;
    // A speed of zero gives infinity, or NaN if the target is also at the shooter. The aim is then
    // at its present place.
    if (!std::isfinite(time))
        return getAngleToPoint(sx, sy, tx, ty);
    return getAngleToPoint(sx, sy, tx + vx * time, ty + vy * time);
}

}
