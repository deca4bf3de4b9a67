/*
 * Checks three sets of free functions: where lines and rectangles meet, how loud a sound is at a
 * distance, and how file names are cut. They are called with plain values and share no state, so
 * the tests can run in any order.
 */
#include "core/math/Geometry.h"
#include "core/SoundPlacement.h"
#include "core/files/FileNames.h"

#include <gtest/gtest.h>

using namespace BGUI;

TEST(Geometry, SegmentsMeetAtTheirEndsButNeverWhenParallel)
{
    const struct {
        double x1, y1, x2, y2, x3, y3, x4, y4;
        bool meet;
        Vector2d at;
    } cases[] = {
        {0, 0, 2, 2, 0, 2, 2, 0, true, {1, 1}}, {0, 0, 2, 0, 2, 0, 2, 5, true, {2, 0}},
        {0, 0, 2, 0, 3, -1, 3, 1, false, {}},   {0, 0, 2, 0, 1, 1, 1, 5, false, {}},
        {0, 0, 1, 0, 2, 0, 3, 0, false, {}},    {0, 0, 2, 0, 1, 0, 3, 0, false, {}},
    };
    for (const auto& c : cases) {
        // The start value shows that the result is left alone when the lines don't meet. This
        // includes the last case, where two lines on the same axis overlap between 1 and 2.
        Vector2d at(-7, -7);
        EXPECT_EQ(
            lineSegmentIntersectPoint(c.x1, c.y1, c.x2, c.y2, c.x3, c.y3, c.x4, c.y4, at.x, at.y),
            c.meet);
        EXPECT_EQ(at, c.meet ? c.at : Vector2d(-7, -7));
    }
}

TEST(Geometry, FindsTheNearestPlaceOnALine)
{
    const Vector2d a(0, 0), b(10, 0);
    // The result is a part of the way from a to b, not a point: 5 of 10 is 0.5. Places before a or
    // beyond b are held at 0 and 1.
    EXPECT_EQ(getClosetPointOnLine(a, b, {5, 3}), 0.5);
    EXPECT_EQ(getClosetPointOnLine(a, b, {-4, 1}), 0);
    EXPECT_EQ(getClosetPointOnLine(a, b, {20, 0}), 1);
    EXPECT_EQ(getClosetPointOnLine(a, a, {5, 3}), 1) << "not the end of a line without a length";
}

TEST(Geometry, RectanglesMeetWhenTheyTouch)
{
    EXPECT_TRUE(rectIntersect(0, 0, 1, 1, 1, 1, 2, 2));
    EXPECT_FALSE(rectIntersect(0.0, 0.0, 1.0, 1.0, 1.1, 0.0, 2.0, 2.0));
}

TEST(SoundPlacement, FadesWithTheDistance)
{
    // 0.6 and 0.8 make a direction of length 1, so 200 becomes (120, 160), which is 200 away. The
    // pan starts at 9 to show that it gets set.
    const auto volumeAt = [](double distance, auto place) {
        float volume, pan = 9;
        place({0.6 * distance, 0.8 * distance}, {}, volume, pan);
        EXPECT_EQ(pan, 0);
        return volume;
    };
    for (const auto place : {getVolumeAndPan, getVolumeAndPanLoud}) {
        EXPECT_EQ(volumeAt(0, place), 1);
        EXPECT_GT(volumeAt(200, place), volumeAt(500, place));
        EXPECT_EQ(volumeAt(2000, place), 0);
    }
    EXPECT_LT(volumeAt(400, getVolumeAndPan), volumeAt(400, getVolumeAndPanLoud))
        << "a loud sound carries no farther";
}

TEST(FileNames, AreCutAtFolderAndExtension)
{
    EXPECT_EQ(stripFolder("levels/sea/level1.xml"), "level1.xml");
    EXPECT_EQ(stripFolder("c:level1.xml"), "level1.xml");
    EXPECT_EQ(stripFolder("level1"), "level1");
    EXPECT_EQ(stripExtension("levels/sea/level1.xml"), "levels/sea/level1");
    EXPECT_EQ(stripExtension("level1"), "level1");
    // An extension needs a name in front of it, and its case has to match.
    EXPECT_FALSE(fileHasExtension(".xml", ".xml"));
    EXPECT_TRUE(fileHasExtension("a.xml", ".xml"));
    EXPECT_FALSE(fileHasExtension("a.XML", ".xml"));
}
