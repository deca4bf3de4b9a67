#pragma once

#include "core/math/Vector2d.h"

#include <type_traits>

namespace BGUI {

// An affine map of the plane: (x, y) becomes (a x + b y + tx, c x + d y + ty). Each step added by
// rotate, translate or scale acts in the frame of the steps before it. A positive angle turns
// clockwise on the screen, against the sense of vectors.
template <class T>
class Matrix2 {
public:
    T a = 1, b = 0, tx = 0;
    T c = 0, d = 1, ty = 0;

    constexpr Matrix2() = default;
    constexpr Matrix2(T a, T b, T tx, T c, T d, T ty) : a(a), b(b), tx(tx), c(c), d(d), ty(ty) {}

    template <class U>
    constexpr Matrix2(const Matrix2<U>& m)
        : a(static_cast<T>(m.a)),
          b(static_cast<T>(m.b)),
          tx(static_cast<T>(m.tx)),
          c(static_cast<T>(m.c)),
          d(static_cast<T>(m.d)),
          ty(static_cast<T>(m.ty))
    {}
    Matrix2<double> getMatrix2d() const { return *this; }

    void setIdentity() { *this = {}; }
    void setMatrix(T newA, T newB, T newTx, T newC, T newD, T newTy)
    {
        *this = {newA, newB, newTx, newC, newD, newTy};
    }
    void setRotation(T degrees)
    {
        const T cosine = std::cos(degrees * radiansPerDegree<T>);
        const T sine = std::sin(degrees * radiansPerDegree<T>);
        *this = {cosine, -sine, 0, sine, cosine, 0};
    }
    void setTranslate(T x, T y) { *this = {1, 0, x, 0, 1, y}; }
    void setScale(T s) { setScaleXY(s, s); }
    void setScaleXY(T sx, T sy) { *this = {sx, 0, 0, 0, sy, 0}; }

    void rotate(T degrees)
    {
        Matrix2 rotation;
        rotation.setRotation(degrees);
        *this *= rotation;
    }
    void translate(T x, T y)
    {
        tx += a * x + b * y;
        ty += c * x + d * y;
    }
    void translate(const Vector2<T>& v) { translate(v.x, v.y); }
    void scale(T s) { scale(s, s); }
    void scale(T sx, T sy)
    {
        scaleX(sx);
        scaleY(sy);
    }
    void scaleX(T s)
    {
        a *= s;
        c *= s;
    }
    void scaleY(T s)
    {
        b *= s;
        d *= s;
    }

    void apply(const Matrix2& after) { *this = after * *this; }

    // The right operand acts first.
    Matrix2 operator*(const Matrix2& n) const
    {
        return {a * n.a + b * n.c, a * n.b + b * n.d, a * n.tx + b * n.ty + tx,
                c * n.a + d * n.c, c * n.b + d * n.d, c * n.tx + d * n.ty + ty};
    }
    Matrix2& operator*=(const Matrix2& n) { return *this = *this * n; }

    // A double point stays double, whatever the matrix holds.
    template <class U>
    Vector2<std::common_type_t<T, U>> operator*(const Vector2<U>& p) const
    {
        return {a * p.x + b * p.y + tx, c * p.x + d * p.y + ty};
    }

    template <class U>
    void getTranslate(U& x, U& y) const
    {
        x = static_cast<U>(tx);
        y = static_cast<U>(ty);
    }
    T getAngle() const { return std::atan2(c, a) * degreesPerRadian<T>; }
    T getScale() const { return std::sqrt(a * a + c * c); } // of the x axis
    T getDeterminant() const { return a * d - b * c; }

    // Returns the identity if the matrix has no inverse.
    Matrix2 getInverse() const
    {
        const T k = 1 / getDeterminant();
        if (!std::isfinite(k))
            return {};
        return {d * k, -b * k, k * (b * ty - d * tx), -c * k, a * k, k * (c * tx - a * ty)};
    }

    bool operator==(const Matrix2&) const = default;
};

using Matrix2d = Matrix2<double>;
using Matrix2df = Matrix2<float>;

}
