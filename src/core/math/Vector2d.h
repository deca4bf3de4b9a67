#pragma once

#include "core/math/Angles.h"

#include <cmath>
#include <concepts>

struct b2Vec2;

namespace BGUI {

// A point or direction in the plane, y downward. Angles turn counter-clockwise on the screen: a
// vector of length r at angle a is (r cos a, -r sin a). Arithmetic between the two kinds keeps the
// kind of the left operand.
template <class T>
class Vector2 {
public:
    T x = 0;
    T y = 0;

    constexpr Vector2() = default;
    constexpr Vector2(T x, T y) : x(x), y(y) {}

    template <class U>
    constexpr Vector2(const Vector2<U>& v) : x(static_cast<T>(v.x)),
                                             y(static_cast<T>(v.y))
    {}

    // Conversions to and from Box2D's vector, without scaling. They are templates so that this
    // header need not include Box2D.
    template <std::same_as<b2Vec2> Physics>
    Vector2(const Physics& v) : x(v.x),
                                y(v.y)
    {}
    template <class Physics = b2Vec2>
    Physics getB2Vec2() const
    {
        return Physics(static_cast<float>(x), static_cast<float>(y));
    }

    void setCartesian(T newX, T newY) { *this = {newX, newY}; }
    void getCartesian(T& outX, T& outY) const
    {
        outX = x;
        outY = y;
    }
    void setX(T newX) { x = newX; }
    void setY(T newY) { y = newY; }
    void addToX(T dx) { x += dx; }
    void addToY(T dy) { y += dy; }

    T getR() const { return std::sqrt(x * x + y * y); }
    T getTheta() const { return std::atan2(-y, x) * degreesPerRadian<T>; }

    void getPolar(T& r, T& a) const
    {
        r = getR();
        a = getTheta();
    }
    void setPolar(T r, T a)
    {
        const T radians = a * radiansPerDegree<T>;
        *this = {r * std::cos(radians), -r * std::sin(radians)};
    }
    void setR(T r) { setPolar(r, getTheta()); } // a zero vector points along +x
    void setTheta(T a) { setPolar(getR(), a); }

    void rotatePoint(T a)
    {
        const T c = std::cos(-a * radiansPerDegree<T>);
        const T s = std::sin(-a * radiansPerDegree<T>);
        *this = {c * x - s * y, s * x + c * y};
    }

    void boundR(T min, T max)
    {
        const T r = getR();
        if (r < min)
            setR(min);
        else if (r > max)
            setR(max);
    }

    // A vector too short to have a direction becomes zero.
    void normalize()
    {
        const T r = getR();
        *this = r <= T(0.0001) ? Vector2() : *this / r;
    }

    bool roughlyEqual(const Vector2& other, T tolerance) const
    {
        return std::abs(x - other.x) < tolerance && std::abs(y - other.y) < tolerance;
    }
    bool operator==(const Vector2&) const = default;

    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2 operator+(const Vector2& v) const { return {x + v.x, y + v.y}; }
    constexpr Vector2 operator-(const Vector2& v) const { return {x - v.x, y - v.y}; }
    constexpr Vector2 operator*(T f) const { return {x * f, y * f}; }
    constexpr Vector2 operator/(T f) const { return {x / f, y / f}; }
    friend constexpr Vector2 operator*(T f, const Vector2& v) { return v * f; }

    constexpr Vector2& operator+=(const Vector2& v) { return *this = *this + v; }
    constexpr Vector2& operator-=(const Vector2& v) { return *this = *this - v; }
    constexpr Vector2& operator*=(T f) { return *this = *this * f; }
    constexpr Vector2& operator/=(T f) { return *this = *this / f; }
};

using Vector2d = Vector2<double>;
using Vector2df = Vector2<float>;

}
