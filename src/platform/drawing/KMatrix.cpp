/*
 * Provides vector and matrix arithmetic for points treated as rows. Determinant and inverse share
 * one set of 2 x 2 minors, computed in double precision and narrowed at the end. The setters build
 * a complete matrix in one assignment, and the camera is put together from the vector helpers.
 * Transforming a point goes through the homogeneous form, which divides by w.
 */
#include "platform/drawing/KMatrix.h"

#include <cmath>

namespace {

KVector3 difference(const KVector3& a, const KVector3& b)
{
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}

KVector3 cross(const KVector3& a, const KVector3& b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

float dot(const KVector3& a, const KVector3& b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

// The 2 x 2 determinants of the upper and the lower two rows, from which determinant and inverse are
// made. Doubles, so that a small scaling still has a determinant.
struct Minors {
    double upper[6];
    double lower[6];

    explicit Minors(const float (&m)[16])
    {
        // The column pairs come in the order 01, 02, 03, 12, 13, 23. The determinant and the names
        // in inverse rely on it.
        int i = 0;
        for (int first = 0; first < 3; ++first) {
            for (int second = first + 1; second < 4; ++second, ++i) {
                upper[i] = double(m[first]) * m[4 + second] - double(m[second]) * m[4 + first];
                lower[i] =
                    double(m[8 + first]) * m[12 + second] - double(m[8 + second]) * m[12 + first];
            }
        }
    }

    double determinant() const
    {
        // Each upper minor meets the lower one of the two remaining columns, such as 01 with 23,
        // which are indices 0 and 5.
        return upper[0] * lower[5] - upper[1] * lower[4] + upper[2] * lower[3] +
               upper[3] * lower[2] - upper[4] * lower[1] + upper[5] * lower[0];
    }
};

}

void KVector3::normalize()
{
    const float length = std::sqrt(dot(*this, *this));
    // The right side is complete before it is assigned, so all three divisions use the old
    // components.
    if (length > 0)
        *this = {x / length, y / length, z / length};
}

KVector3 KVector3::normal(const KVector3& a, const KVector3& b, const KVector3& c)
{
    return cross(difference(a, b), difference(c, b));
}

KMatrix KMatrix::operator*(const KMatrix& b) const
{
    // A separate result keeps the operands intact while they are read, so a matrix can be
    // multiplied by itself and assigned back.
    KMatrix product;
    for (int row = 0; row < 16; row += 4)
        for (int column = 0; column < 4; ++column)
            product.m[row + column] = m[row] * b.m[column] + m[row + 1] * b.m[4 + column] +
                                      m[row + 2] * b.m[8 + column] + m[row + 3] * b.m[12 + column];
    return product;
}

float KMatrix::determinant() const
{
    return static_cast<float>(Minors(m).determinant());
}

KMatrix KMatrix::inverse() const
{
    const Minors minors(m);
    const double determinant = minors.determinant();
    // Tests the double, not the narrowed value: a uniform scale of 1e-16 has the determinant
    // 1e-48, which is 0 as a float but can still be inverted.
    if (determinant == 0 || !std::isfinite(determinant))
        return {};

    // The digits name the two columns of a minor; a stands for rows 0 and 1, b for rows 2 and 3.
    const auto& [a01, a02, a03, a12, a13, a23] = minors.upper;
    const auto& [b01, b02, b03, b12, b13, b23] = minors.lower;
    // These are the cofactors already transposed, row by row, so dividing by the determinant gives
    // the inverse.
    const double adjugate[16] = {
        m[5] * b23 - m[6] * b13 + m[7] * b12,     -m[1] * b23 + m[2] * b13 - m[3] * b12,
        m[13] * a23 - m[14] * a13 + m[15] * a12,  -m[9] * a23 + m[10] * a13 - m[11] * a12,
        -m[4] * b23 + m[6] * b03 - m[7] * b02,    m[0] * b23 - m[2] * b03 + m[3] * b02,
        -m[12] * a23 + m[14] * a03 - m[15] * a02, m[8] * a23 - m[10] * a03 + m[11] * a02,
        m[4] * b13 - m[5] * b03 + m[7] * b01,     -m[0] * b13 + m[1] * b03 - m[3] * b01,
        m[12] * a13 - m[13] * a03 + m[15] * a01,  -m[8] * a13 + m[9] * a03 - m[11] * a01,
        -m[4] * b12 + m[5] * b02 - m[6] * b01,    m[0] * b12 - m[1] * b02 + m[2] * b01,
        -m[12] * a12 + m[13] * a02 - m[14] * a01, m[8] * a12 - m[9] * a02 + m[10] * a01,
    };

    KMatrix inverse;
    for (int i = 0; i < 16; ++i)
        inverse.m[i] = static_cast<float>(adjugate[i] / determinant);
    return inverse;
}

void KMatrix::translation(float x, float y, float z)
{
    *this = {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, y, z, 1}};
}

void KMatrix::scaling(float x, float y, float z)
{
    *this = {{x, 0, 0, 0, 0, y, 0, 0, 0, 0, z, 0, 0, 0, 0, 1}};
}

// A positive quarter turn takes +y to +z. In the same way rotationY takes +z to +x and rotationZ
// takes +x to +y.
void KMatrix::rotationX(float angle)
{
    const float c = std::cos(angle), s = std::sin(angle);
    *this = {{1, 0, 0, 0, 0, c, s, 0, 0, -s, c, 0, 0, 0, 0, 1}};
}

void KMatrix::rotationY(float angle)
{
    const float c = std::cos(angle), s = std::sin(angle);
    *this = {{c, 0, -s, 0, 0, 1, 0, 0, s, 0, c, 0, 0, 0, 0, 1}};
}

void KMatrix::rotationZ(float angle)
{
    const float c = std::cos(angle), s = std::sin(angle);
    *this = {{c, s, 0, 0, -s, c, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
}

// Maps x from -width / 2..width / 2 to -1..1, and y likewise. Depth becomes (z - near) / (far -
// near): with planes 1 and 101, z = 1 gives 0 and z = 101 gives 1. The planes must differ and the
// sizes must not be zero.
void KMatrix::ortho(float width, float height, float nearPlane, float farPlane)
{
    *this = {{2 / width, 0, 0, 0,                  //
              0, 2 / height, 0, 0,                 //
              0, 0, 1 / (farPlane - nearPlane), 0, //
              0, 0, nearPlane / (nearPlane - farPlane), 1}};
}

void KMatrix::perspective(float fovY, float aspect, float nearPlane, float farPlane)
{
    // The angle covers the full height of the view: at 90 degrees the scale is 1. The matrix
    // copies z into w, so the later division shrinks distant points and brings depth to 0 at the
    // near plane and 1 at the far one.
    const float scale = 1 / std::tan(fovY / 2);
    *this = {{scale / aspect, 0, 0, 0,                    //
              0, scale, 0, 0,                             //
              0, 0, farPlane / (farPlane - nearPlane), 1, //
              0, 0, nearPlane * farPlane / (nearPlane - farPlane), 0}};
}

void KMatrix::camera(const KVector3& eye, const KVector3& at, const KVector3& up)
{
    // The view direction must not be zero or parallel to up. In either case the cross product
    // gives no usable x axis and the matrix collapses.
    KVector3 z = difference(at, eye);
    z.normalize();
    KVector3 x = cross(up, z);
    x.normalize();
    // Needs no normalising, as z and x are perpendicular unit vectors. The last matrix row below
    // moves the eye to the origin.
    const KVector3 y = cross(z, x);

    *this = {{x.x, y.x, z.x, 0, //
              x.y, y.y, z.y, 0, //
              x.z, y.z, z.z, 0, //
              -dot(x, eye), -dot(y, eye), -dot(z, eye), 1}};
}

KVector3 KMatrix::transform(const KVector3& point) const
{
    const Homogeneous result = transform4(point);
    return {result.x, result.y, result.z};
}

KMatrix::Homogeneous KMatrix::transform4(const KVector3& p) const
{
    const auto column = [&](int c) {
        return p.x * m[c] + p.y * m[4 + c] + p.z * m[8 + c] + m[12 + c];
    };
    const float w = column(3);
    // Without a usable w the coordinates are returned undivided and w is reported as 1. For
    // matrices that just move, turn or scale, w is 1 anyway.
    if (w == 0 || std::isnan(w))
        return {column(0), column(1), column(2), 1};
    return {column(0) / w, column(1) / w, column(2) / w, w};
}
