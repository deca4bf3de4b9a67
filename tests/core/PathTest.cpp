/*
 * Checks how a Path turns spline points into evenly spaced samples and answers questions from
 * them. Points go in through addPoint, and segmentPath then makes the samples, which is why the
 * tests call it again after they change a point. Positions are fractions of the length, 0 at the
 * start and 1 at the end. The searches take a follower's last position and are expected to go
 * forward from it, with exceptions for loops and for followers far off the path. The last tests
 * print a path, store it and read it back.
 */
#include "core/math/Path.h"
#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "core/math/Geometry.h"
#include "support/ExpectNear.h"
#include "support/GameFolders.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace BGUI;
using support::expectNear;

namespace {

// A point is its place, its incoming handle and its outgoing handle, with both handles relative to
// the place. Points without handles are joined by straight lines.
Path pathThrough(const std::vector<SplinePoint>& points)
{
    Path path;
    for (const SplinePoint& point : points)
        path.addPoint(point);
    path.segmentPath();
    return path;
}

// 300 px to the right.
Path straight()
{
    // The handles put the control points at 100 and 300 - 100 = 200, the thirds of the line, so
    // the curve runs along it at an even speed.
    return pathThrough({{{0, 0}, {}, {100, 0}}, {{300, 0}, {-100, 0}, {}}});
}

// A route of four curves that ends where it starts, about 314 px long.
Path circle()
{
    // A cubic curve comes close to a quarter of a circle when its handles are about 0.552 of the
    // radius: 0.552 * 50 = 27.6. The first outgoing handle has a negative y and leads up the
    // screen, so the route runs counter-clockwise.
    const double k = 27.6;
    return pathThrough({{{50, 0}, {0, k}, {0, -k}},
                        {{0, -50}, {k, 0}, {-k, 0}},
                        {{-50, 0}, {0, -k}, {0, k}},
                        {{0, 50}, {-k, 0}, {k, 0}},
                        {{50, 0}, {0, k}, {0, -k}}});
}

}

// Creatures follow a path along these samples.
TEST(Path, SamplesTheCurveEvenly)
{
    const Path path = circle();
    const std::vector<Vector2d>& samples = path.getSamples();
    // 314 px in steps of 3.005 px make about 104 steps. Without this check, the loop below would
    // pass on an empty path.
    ASSERT_GT(samples.size(), 100u);
    constexpr double spacing = 3.005;
    constexpr std::size_t last = 6; // these are closer together, to end at the end of the path
    for (std::size_t i = 0; i + last < samples.size(); ++i) {
        const double distance = distanceBetweenPoints(samples[i], samples[i + 1]);
        EXPECT_NEAR(distance, spacing, 0.005) << "sample " << i;
        EXPECT_NEAR(samples[i].getR(), 50, 0.1);
    }
    expectNear(samples.front(), {50, 0});
    expectNear(samples.back(), {50, 0});
    EXPECT_NEAR(path.getLength(), 314, 4);
    // The length is the number of steps times the spacing. The shorter steps at the end count in
    // full, which is one reason for the tolerance of 4 above.
    EXPECT_DOUBLE_EQ(path.getLength(), spacing * (samples.size() - 1));
}

TEST(Path, TheOldWayOfSamplingGivesTheSameCurve)
{
    const Path path = circle();
    Path old = path;
    old.segmentPathOld();
    // The tolerance is about one step, as the two ways may differ by a sample.
    EXPECT_NEAR(old.getLength(), path.getLength(), 3.1);
    expectNear(old.getPos(0.5), path.getPos(0.5), 2);
}

TEST(Path, SamplesSharpCornersAndSlowStartsToo)
{
    // The corners zigzag while the handles stay horizontal, so the curves turn sharply. With a
    // handle of 0 a curve starts from a standstill, where equal steps of its parameter are far
    // from equal in pixels.
    const Vector2d corners[] = {{0, 0}, {700, 30}, {100, 60}, {720, 90}, {50, 500}, {60, 0}};
    for (const double handle : {0.0, 1.0, 20.0, 100.0}) {
        SCOPED_TRACE(handle);
        Path path;
        for (const Vector2d& corner : corners)
            path.addPoint({corner, {-handle, 0}, {handle, 0}});
        for (const bool old : {false, true}) {
            old ? path.segmentPathOld() : path.segmentPath();
            double widest = 0;
            for (std::size_t i = 1; i < path.getSamples().size(); ++i)
                widest = std::max(
                    widest, distanceBetweenPoints(path.getSamples()[i - 1], path.getSamples()[i]));
            // The limit is a little more than two steps of 3.005 px.
            EXPECT_LT(widest, 7) << (old ? "the old way leaves a gap"
                                         : "a follower would jump over a gap");
        }
    }
}

TEST(Path, AnswersPositionsFromEndToEnd)
{
    const Path path = straight();
    expectNear(path.getPos(0), {0, 0});
    // The middle needn't fall on a sample, so half a step of 3.005 px is allowed.
    expectNear(path.getPos(0.5), {150, 0}, 1.6);
    expectNear(path.getPos(1), {300, 0});
    expectNear(path.getPos(1.5), {300, 0});
    // NaN is neither below 0 nor above 1, so limits checked by < and > alone would let it pass.
    // Any finite point will do here.
    EXPECT_TRUE(std::isfinite(path.getPos(NAN).x));
    EXPECT_TRUE(std::isfinite(path.getPos(-1e300).x));
}

TEST(Path, HasADirectionFromEndToEnd)
{
    const Path path = straight();
    EXPECT_NEAR(path.getDirectionAtPos(1), 0, 1e-6) << "it doesn't end to the right";
    // The line from one sample to the next leans from the true direction by half the angle of a
    // step: 3.005 / 50 / 2 radians, about 1.7 degrees.
    EXPECT_NEAR(circle().getDirectionAtPos(0), 90, 2) << "it doesn't begin up the screen";
}

// Unusable points are passed over, so a path ends at its last usable one. A path made of fewer
// than two points answers the origin: a alone gives {0, 0}, not {10, 20}.
TEST(Path, SurvivesPointsThatCoincideOrMakeNoSense)
{
    const SplinePoint a{{10, 20}, {}, {}};
    const SplinePoint b{{40, 20}, {}, {}};
    const struct {
        const char* what;
        std::vector<SplinePoint> points;
        Vector2d end;
    } cases[] = {
        {"no point", {}, {}},
        {"one point", {a}, {}},
        {"only one place", {a, a, a}, {10, 20}},
        {"a doubled start", {a, a, b}, {40, 20}},
        {"a doubled end", {a, b, b}, {40, 20}},
        {"a doubled middle", {a, b, b, a}, {10, 20}},
        {"shorter than a sample", {a, {{11, 20}, {}, {}}}, {11, 20}},
        {"out of this world", {a, {{1e300, 0}, {}, {}}, b}, {40, 20}},
        {"no number", {a, {{NAN, 0}, {}, {}}, b}, {40, 20}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Path path = pathThrough(c.points);
        expectNear(path.getPos(1), c.end);
        // Losing the first point must not move the end. In "shorter than a sample" this leaves
        // {11, 20} as the one usable point, and with no point at all there is no index 0 to
        // replace.
        path.setSplinePoint(0, {{NAN, 0}, {}, {}});
        path.segmentPath();
        expectNear(path.getPos(1), c.end);
        // The answers of these three calls don't matter, only that they return.
        path.getDirectionAtPos(0.5);
        path.findClosestPosOnPath({0, 0}, true, 0.3);
        path.findClosestPosOnPath({1e6, 0}, false, 0.3);
        path.segmentPathOld();
        expectNear(path.getPos(1), c.end);
    }
}

TEST(Path, PassesOverPointsThatCoincide)
{
    const SplinePoint a{{110, 100}, {}, {}};
    const SplinePoint b{{110, -200}, {}, {}};
    EXPECT_NEAR(pathThrough({a, a, b}).getLength(), 300, 4);
    EXPECT_NEAR(pathThrough({a, b, b}).getLength(), 300, 4);
    // There and back is 2 * 300 px, and the repeated points add nothing.
    EXPECT_NEAR(pathThrough({a, a, b, b, b, a}).getLength(), 600, 7);
}

TEST(Path, FollowersDontTurnBack)
{
    const Path path = straight();
    const double late = path.findClosestPosOnPath({240, 10}, false, 0.75);
    EXPECT_NEAR(late, 240 / 300.0, 0.01);
    // The nearest place, 230 / 300 = 0.767, lies behind the last position of about 0.8, so that
    // position comes back unchanged.
    EXPECT_EQ(path.findClosestPosOnPath({230, 10}, false, late), late);

    // The legs are 60, 20 and 60 px long, and {30, 20} lies at (60 + 20 + 30) / 140 = 0.79. From
    // 0.35, at about {49, 0}, the distance first grows towards the corner at {60, 0}, so a search
    // that stopped at the first rise would stay on the first leg.
    const Path bend = pathThrough({{{0, 0}}, {{60, 0}}, {{60, 20}}, {{0, 20}}});
    EXPECT_GT(bend.findClosestPosOnPath({30, 20}, false, 0.35), 0.7)
        << "a follower that has cut a bend turns back to it";
}

TEST(Path, AFollowerThatWasCarriedFarAwayGoesToTheNearestPoint)
{
    const Path path = straight();
    double pos;
    // From this far off, the search from the last position gives up and returns false. The general
    // search then covers the whole path and may go back, here from 0.9 to 0.5.
    EXPECT_FALSE(path.findClosestPosOnPathFromLastPos({0, 900}, false, 0.9, pos));
    EXPECT_NEAR(path.findClosestPosOnPath({150, 900}, false, 0.9), 0.5, 0.01);
}

TEST(Path, FollowersCrossTheSeamOfALoop)
{
    const Path path = circle();
    // The follower is just past the seam, at about 0.003. Only a loop may go on from 0.99 to
    // there; otherwise the follower stays at the end.
    EXPECT_LT(path.findClosestPosOnPath({50, -1}, true, 0.99), 0.2);
    EXPECT_GE(path.findClosestPosOnPath({50, -1}, false, 0.99), 0.99);

    // Round after round, always forward.
    double pos = 0;
    // 200 steps of 5 degrees are almost three rounds, 5 px outside the circle. Each search starts
    // from the previous answer, so a single wrong jump would carry on into the next steps.
    for (int step = 0; step < 200; ++step) {
        Vector2d follower;
        follower.setPolar(55, step * 5);
        const double next = path.findClosestPosOnPath(follower, true, pos);
        // The remainder takes whole rounds out of the difference: 0.99 against 1.01 is off by
        // 0.02, and so is 0.99 against 0.01.
        EXPECT_NEAR(std::remainder(next - step * 5 / 360.0, 1), 0, 0.03) << step;
        pos = next;
    }
}

TEST(Path, WholePathSearchFindsTheNearestSample)
{
    const Path path = circle();
    for (int angle = 0; angle < 360; angle += 7) {
        Vector2d p;
        p.setPolar(80, angle);
        for (const bool loop : {false, true}) {
            double pos;
            path.findClosestPosOnPathWithoutLastPos(p, loop, pos);
            EXPECT_NEAR(std::remainder(pos - angle / 360.0, 1), 0, 0.02) << angle;
        }
    }
}

// A command of the level editor does.
TEST(Path, CanBePrintedAsSourceCodeAtFourTimesItsSize)
{
    const Path path = pathThrough({{{10, 20}, {}, {}}});
    EXPECT_EQ(path.getPathString(), "BGUI::Path* path = new BGUI::Path( ) ;\n"
                                    "BGUI::SplinePoint point;\n"
                                    "point.coefIn.x = 0.000000;\n"
                                    "point.coefIn.y = 0.000000;\n"
                                    "point.coefOut.x = 0.000000;\n"
                                    "point.coefOut.y = 0.000000;\n"
                                    "point.pos.x = 40.000000;\n"
                                    "point.pos.y = 80.000000;\n"
                                    "path->addPoint( point );\n"
                                    "path->segmentPath( ) ;");
}

TEST(Path, IsStoredAsXml)
{
    const Path path = pathThrough({{{10, 20}, {}, {}}, {{1, 2}, {3, 4}, {5, 6}}});
    XmlElement element("path");
    path.writeXML(element);
    Path copy;
    copy.readXML(element);
    ASSERT_EQ(copy.getNumSplinePoints(), 2);
    expectNear(copy.getSplinePoint(1).coefIn, {3, 4});
    expectNear(copy.getSplinePoint(1).coefOut, {5, 6});
    // Nobody called segmentPath on the copy, so reading must make the samples as well.
    EXPECT_FALSE(copy.getSamples().empty());
}

TEST(Path, BinaryRecordsAreNotTrusted)
{
    support::GameFolders folders;
    const std::string file = folders.prefs.path() + "path.bin";
    // A failing ASSERT leaves only this lambda, not the test that calls it.
    const auto write = [&](const Path& path) {
        BinaryFile out;
        ASSERT_TRUE(out.openWriteFile(file));
        path.writeBinary(out, 0);
        ASSERT_TRUE(out.close());
    };
    // The answer comes from close, which is how a record that ended too early is noticed.
    const auto read = [&](Path& path) {
        BinaryFile in;
        EXPECT_TRUE(in.openReadFile(file));
        path.readBinary(in, 0);
        return in.close();
    };

    const Path path = circle();
    write(path);
    Path copy;
    EXPECT_TRUE(read(copy));
    EXPECT_EQ(copy.getSamples(), path.getSamples());

    const std::string whole = host::files::read(file);
    // The record is cut after 1, 8, 15 and so on bytes. A failed read must leave no points behind,
    // not even those that were complete before the cut.
    for (std::size_t length = 1; length < whole.size(); length += 7) {
        ASSERT_TRUE(host::files::writeAtomic(file, whole.substr(0, length)));
        Path cut;
        EXPECT_FALSE(read(cut)) << length;
        EXPECT_EQ(cut.getNumSplinePoints(), 0) << length;
    }
}
