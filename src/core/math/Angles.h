#pragma once

#include <cmath>

// Angles are degrees. 0 points along +x and a positive angle turns counter-clockwise on the screen,
// whose y grows downward, so a direction (x, y) has the angle aTan2Deg(-y, x).
namespace BGUI {

// Both use pi to eleven digits, and the float values are not the double values rounded. Stored
// levels and poses depend on exactly these numbers.
template <class T>
inline constexpr T radiansPerDegree = 0.017453292519944444;
template <>
inline constexpr float radiansPerDegree<float> = 0.017453294f;

template <class T>
inline constexpr T degreesPerRadian = 57.29577951307855;
template <>
inline constexpr float degreesPerRadian<float> = 57.295776f;

double tanDeg(double a);
double aSinDeg(double x); // clamps x to -1..1
double aCosDeg(double x);
double aTanDeg(double x);

inline double aTan2Deg(double y, double x)
{
    return std::atan2(y, x) * degreesPerRadian<double>;
}
inline float aTan2Degf(float y, float x)
{
    return std::atan2(y, x) * degreesPerRadian<float>;
}

double wrapAngle(double a); // into [0, 360)

void setNeg180To180(float& a); // into (-180, 180]
void setNeg180To180(double& a);
float changeNeg180To180(float a);
double changeNeg180To180(double a);

// The signed turn from b to a, for angles within a turn of each other.
double angleDifference(double a, double b);
float angleDifference(float a, float b);

bool angleIsBetweenAngles(double a, double b, double tolerance);
double getAverageAngle(double a, double b);

// The angle a, pushed further away from b by half their difference when that is below 90.
double getCorrectionAngle(double a, double b);

double getAngleToPoint(double x1, double y1, double x2, double y2);

// Returns the angle at which to shoot from (sx, sy) at a moving target that is now at (tx, ty). The lead is
// estimated from the target's present distance.
double leadTarget(double tx, double ty, double vx, double vy, double sx, double sy, double speed);

}
