/*
 * Checks the conventions that users of the vectors and matrices depend on: which way an angle
 * turns, what becomes of a vector without a length, and in which order matrices act. With y
 * growing downwards, a vector's angle of 90 points to {0, -1}, while a matrix turned by 90 takes
 * {1, 0} to {0, 1}. The matrix tests run for both matrix types, so their tolerances must suit
 * single precision.
 */
#include "core/math/Matrix2d.h"
#include "core/math/Vector2d.h"
#include "support/ExpectNear.h"

#include <gtest/gtest.h>

using namespace BGUI;
using support::expectNear;

namespace {

template <class Matrix>
class Matrices : public testing::Test {};
using MatrixKinds = testing::Types<Matrix2d, Matrix2df>;
TYPED_TEST_SUITE(Matrices, MatrixKinds);

}

TEST(Vectors, TurnCounterClockwiseOnTheScreen)
{
    Vector2d v;
    v.setPolar(1, 90);
    expectNear(v, {0, -1});

    v = {1, 0};
    v.rotatePoint(90);
    expectNear(v, {0, -1});

    double r, a;
    Vector2d(0, 1).getPolar(r, a);
    EXPECT_NEAR(r, 1, 1e-9);
    EXPECT_NEAR(a, -90, 1e-9);
    // Straight to the left is both, by the sign of the zero.
    EXPECT_NEAR(Vector2d(-1, 0).getTheta(), -180, 1e-9);
    EXPECT_NEAR(Vector2d(-1, -0.0).getTheta(), 180, 1e-9);

    v = {3, -4};
    v.setTheta(0);
    expectNear(v, {5, 0});
}

TEST(Vectors, KeepTheirDirectionWhenTheLengthChanges)
{
    // The bounds are 1 and 2: a length of 0.5 grows to 1 and 3 shrinks to 2, while lengths on a
    // bound stay.
    const struct {
        Vector2d start, bounded;
    } cases[] = {
        {{0, 0.5}, {0, 1}}, {{0, 1}, {0, 1}}, {{0, 2}, {0, 2}}, {{0, 3}, {0, 2}}, {{0, 0}, {1, 0}},
    };
    for (const auto& c : cases) {
        Vector2d v = c.start;
        v.boundR(1, 2);
        expectNear(v, c.bounded);
    }

    Vector2d zero;
    zero.setR(5);
    expectNear(zero, {5, 0}); // without a direction, it grows to the right
}

TEST(Vectors, NormalizeDropsWhatHasNoDirection)
{
    Vector2d v(3, 4);
    v.normalize();
    expectNear(v, {0.6, 0.8});

    // So short a vector counts as zero, and the result is exactly zero instead of {1, 0}.
    v = {0.0001, 0};
    v.normalize();
    EXPECT_EQ(v, Vector2d());

    Vector2df single(0, 0.00005f);
    single.normalize();
    EXPECT_EQ(single, Vector2df());
}

TEST(Vectors, ADifferenceIsAsPreciseAsItsLeftSide)
{
    static_assert(std::is_same_v<decltype(Vector2d() - Vector2df()), Vector2d>);
    static_assert(std::is_same_v<decltype(Vector2df() - Vector2d()), Vector2df>);

    // The float rounds 0.1, and going back to double keeps that rounding.
    const Vector2df single(Vector2d(0.1, 0.2));
    EXPECT_EQ(Vector2d(single), Vector2d(0.1f, 0.2f));
}

TEST(Vectors, AreRoughlyEqualOnlyWithinTheTolerance)
{
    EXPECT_FALSE(Vector2d(1, 0).roughlyEqual({0, 0}, 1));
}

TYPED_TEST(Matrices, TurnClockwiseOnTheScreen)
{
    TypeParam m;
    m.setRotation(90);
    expectNear(m * Vector2d(1, 0), {0, 1}, 1e-6);
    EXPECT_NEAR(m.getAngle(), 90, 1e-4);

    m.setTranslate(10, 0);
    m.rotate(90); // in the translated frame
    expectNear(m * Vector2d(1, 0), {10, 1}, 1e-6);
}

TYPED_TEST(Matrices, WhatIsAppliedActsAfterwardsAndARightFactorFirst)
{
    TypeParam turn, move;
    turn.setRotation(90);
    move.setTranslate(10, 0);

    // The move takes {1, 0} to {11, 0}, and the turn then takes that to {0, 11}. With *= the turn
    // comes first: {0, 1}, then {10, 1}.
    TypeParam m = move;
    m.apply(turn);
    expectNear(m * Vector2d(1, 0), {0, 11}, 1e-5);

    m = move;
    m *= turn;
    expectNear(m * Vector2d(1, 0), {10, 1}, 1e-5);
}

TYPED_TEST(Matrices, ScaleAndInvert)
{
    TypeParam m;
    m.setTranslate(5, -3);
    m.rotate(30);
    m.scale(2, 4);
    EXPECT_NEAR(m.getScale(), 2, 1e-6) << "not the scale of the x axis";
    EXPECT_NEAR(m.getDeterminant(), 8, 1e-5);
    expectNear(m.getInverse() * (m * Vector2d(7, 9)), {7, 9}, 1e-5);

    // This makes the determinant 0, and getInverse() answers with a default matrix.
    m.scaleX(0);
    EXPECT_EQ(m.getInverse(), TypeParam()) << "a flat matrix has an inverse";
}
