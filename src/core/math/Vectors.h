#pragma once

#include "core/math/Vector2d.h"

// Operations on vectors that return their result, for use in expressions. Angles are degrees.
namespace BGUI {

inline Vector2d polar(double length, double degrees)
{
    Vector2d v;
    v.setPolar(length, degrees);
    return v;
}

inline Vector2d rotated(Vector2d v, double degrees)
{
    v.rotatePoint(degrees);
    return v;
}

inline Vector2d normalized(Vector2d v)
{
    v.normalize();
    return v;
}

inline double squaredLength(const Vector2d& v)
{
    return v.x * v.x + v.y * v.y;
}

inline Vector2d cutToLength(const Vector2d& v, double limit)
{
    const double length = v.getR();
    return length > limit ? v * (limit / length) : v;
}

// Returns the angle between two directions, 0 to 180.
inline double angleBetween(double a, double b)
{
    return std::abs(angleDifference(a, b));
}

}
