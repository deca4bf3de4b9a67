#pragma once

struct KVector2 {
    float x = 0;
    float y = 0;
};

class KVector3 {
public:
    float x = 0;
    float y = 0;
    float z = 0;

    void normalize(); // a zero vector stays as it is

    // Of the triangle a, b, c: (a - b) x (c - b), not normalised.
    static KVector3 normal(const KVector3& a, const KVector3& b, const KVector3& c);
};

// A 4 x 4 matrix for points as rows: `a * b` applies a first, and the translation stands in elements
// 12 to 14. Angles are radians. Each setter overwrites the whole matrix.
class KMatrix {
public:
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}; // row by row

    KMatrix operator*(const KMatrix& b) const;
    float determinant() const;
    KMatrix inverse() const; // the identity if there is no inverse

    void identity() { *this = {}; }
    void translation(float x, float y, float z);
    void scaling(float x, float y, float z);
    void rotationX(float angle);
    void rotationY(float angle);
    void rotationZ(float angle);

    // Left-handed, depth from 0 to 1.
    void ortho(float width, float height, float nearPlane, float farPlane);
    void perspective(float fovY, float aspect, float nearPlane, float farPlane);
    void camera(const KVector3& eye, const KVector3& at, const KVector3& up);

    struct Homogeneous {
        float x, y, z, w;
    };
    KVector3 transform(const KVector3& point) const;
    Homogeneous transform4(const KVector3& point) const; // divided by w where that is possible
};
