#pragma once

namespace host {

struct Point {
    float x = 0;
    float y = 0;
};

struct Size {
    int width = 0;
    int height = 0;

    bool operator==(const Size&) const = default;
};

struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;
};

// An affine map of the plane: (x, y) becomes (a x + c y + tx, b x + d y + ty).
struct Transform {
    float a = 1, b = 0;
    float c = 0, d = 1;
    float tx = 0, ty = 0;

    Point operator()(float x, float y) const { return {a * x + c * y + tx, b * x + d * y + ty}; }

    // The map that first applies `inner`, then this one.
    Transform operator*(const Transform& inner) const
    {
        return {a * inner.a + c * inner.b,        b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,        b * inner.c + d * inner.d,
                a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }
};

}
