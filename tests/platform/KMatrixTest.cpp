/*
 * Checks matrices and vectors against points worked out by hand. Two helpers fill a fresh matrix
 * through a pointer to one of its setters, so that products can be written as single expressions
 * in the case tables. Points are compared with a small tolerance, as the float cosine of a quarter
 * turn isn't exactly zero.
 */
#include "platform/drawing/KMatrix.h"

#include <gtest/gtest.h>

#include <numbers>

// The split screen moves and turns the players' pictures with these matrices. The game uses neither their
// inverses nor their cameras.

namespace {

constexpr float pi = std::numbers::pi_v<float>;

KMatrix made(void (KMatrix::*setter)(float), float angle)
{
    KMatrix matrix;
    (matrix.*setter)(angle);
    return matrix;
}

KMatrix made(void (KMatrix::*setter)(float, float, float), float x, float y, float z)
{
    KMatrix matrix;
    (matrix.*setter)(x, y, z);
    return matrix;
}

void expectPoint(const KVector3& actual, const KVector3& expected, const char* name)
{
    EXPECT_NEAR(actual.x, expected.x, 1e-5) << name;
    EXPECT_NEAR(actual.y, expected.y, 1e-5) << name;
    EXPECT_NEAR(actual.z, expected.z, 1e-5) << name;
}

TEST(KMatrix, AProductDoesWhatItsLeftFactorDoesFirst)
{
    const KMatrix moved = made(&KMatrix::translation, 1, 2, 3);

    // The order shows in the first case: the origin moves to (1, 2, 3), and the quarter turn about
    // z then makes that (-2, 1, 3).
    const struct {
        const char* name;
        KMatrix matrix;
        KVector3 point, expected;
    } cases[] = {
        {"moved, then turned", moved * made(&KMatrix::rotationZ, pi / 2), {0, 0, 0}, {-2, 1, 3}},
        {"turned, then moved", made(&KMatrix::rotationZ, pi / 2) * moved, {1, 0, 0}, {1, 3, 3}},
        {"about x", made(&KMatrix::rotationX, pi / 2), {0, 1, 0}, {0, 0, 1}},
        {"about y", made(&KMatrix::rotationY, pi / 2), {0, 0, 1}, {1, 0, 0}},
        {"scaled", made(&KMatrix::scaling, 2, 3, 4), {1, 1, 1}, {2, 3, 4}},
    };
    for (const auto& test : cases)
        expectPoint(test.matrix.transform(test.point), test.expected, test.name);
}

TEST(KMatrix, InverseUndoesEveryMatrixThatHasOne)
{
    KMatrix perspective;
    perspective.perspective(1, 1.5f, 1, 100);

    // The tiny scales have a determinant of about 1e-45, at the very edge of what a float can
    // hold, so comparing it with a small threshold would reject a matrix that has an inverse. The
    // perspective needs the full 4 x 4 inverse, as its w depends on the point.
    const KMatrix cases[] = {
        made(&KMatrix::scaling, -1, 1, 1), // a mirror has a negative determinant
        made(&KMatrix::scaling, 1e-15f, 1e-15f, 1e-15f),
        made(&KMatrix::translation, 5, -6, 7) * made(&KMatrix::rotationX, 0.3f) *
            made(&KMatrix::rotationY, 1.1f) * made(&KMatrix::scaling, 2, 3, -4),
        perspective,
    };
    for (const KMatrix& matrix : cases) {
        const KMatrix product = matrix * matrix.inverse();
        for (int i = 0; i < 16; ++i)
            EXPECT_NEAR(product.m[i], i % 5 == 0 ? 1 : 0, 1e-5) << i;
    }

    EXPECT_EQ(made(&KMatrix::scaling, 1, 0, 1).inverse().m[5], 1)
        << "not the identity where there is no inverse";
    // The rotations and the translation contribute a factor of 1 each, so -24 is left.
    EXPECT_FLOAT_EQ(cases[2].determinant(), 2 * 3 * -4); // its scales
}

TEST(KMatrix, ProjectsDepthFromZeroToOne)
{
    KMatrix ortho, perspective, camera;
    ortho.ortho(200, 100, 10, 110);
    // A view of a quarter turn reaches 10 up at a depth of 10, and twice that sideways for an
    // aspect of 2, so (20, 10, 10) is the near corner.
    perspective.perspective(pi / 2, 2, 10, 110);
    camera.camera({5, 0, -10}, {5, 0, 0}, {0, 1, 0});

    expectPoint(ortho.transform({100, 50, 10}), {1, 1, 0}, "near corner");
    expectPoint(ortho.transform({-100, -50, 110}), {-1, -1, 1}, "far corner");
    expectPoint(perspective.transform({20, 10, 10}), {1, 1, 0}, "near corner in perspective");
    expectPoint(perspective.transform({0, 0, 110}), {0, 0, 1}, "far middle in perspective");
    EXPECT_FLOAT_EQ(perspective.transform4({20, 10, 10}).w, 10);
    expectPoint(camera.transform({6, 2, 0}), {1, 2, 10}, "seen from a camera");
}

// A perspective divides each point by its depth.
TEST(KMatrix, APointWithADepthOfZeroIsNotDivided)
{
    KMatrix withoutDepth = made(&KMatrix::scaling, 2, 2, 2);
    // Now w comes out as 0. transform then leaves the point undivided, and transform4 reports 1
    // instead.
    withoutDepth.m[15] = 0;

    expectPoint(withoutDepth.transform({1, 2, 3}), {2, 4, 6}, "undivided");
    EXPECT_EQ(withoutDepth.transform4({1, 2, 3}).w, 1);
}

TEST(KVector3, StandsUprightOnATriangleAndStaysZeroWithoutADirection)
{
    KVector3 zero;
    zero.normalize();
    expectPoint(zero, {}, "zero vector");
    // The length is 2, the product of the two sides, so the normal isn't brought to a length of
    // one.
    expectPoint(KVector3::normal({1, 0, 0}, {}, {0, 2, 0}), {0, 0, 2}, "normal");
}

}
