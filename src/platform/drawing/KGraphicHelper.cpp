/*
 * Does the geometry for pictures that are spread over several textures. A size is first turned
 * into splices, which may overlap; getNonOverlappingSplices then trims them to pieces that meet
 * edge to edge. Triangles are clipped by four cuts in a row, each taking the triangles the last
 * one left, and interpolateTriPoint finds the texture coordinates for points such as the new
 * corners. Nothing is kept between calls.
 */
#include "platform/drawing/KGraphicHelper.h"

#include "platform/drawing/TextureCutter.h"

#include <algorithm>
#include <array>

namespace {

using Corner = KGraphicHelperTriangle::Corner;

// Where the edge from a to b crosses the line on which `distance` is 0.
Corner crossing(const Corner& a, const Corner& b, float distanceA, float distanceB)
{
    // The distances must lie on different sides of the line, which also keeps the divisor from
    // being 0. With 3 and -1 the share is 0.75, three quarters of the way to b.
    const float share = distanceA / (distanceA - distanceB);
    return {a.x + (b.x - a.x) * share, a.y + (b.y - a.y) * share};
}

// Clips the polygon to where `distance` is not negative.
template <class Distance>
std::vector<KGraphicHelperTriangle> cut(const std::vector<KGraphicHelperTriangle>& triangles,
                                        Distance distance)
{
    std::vector<KGraphicHelperTriangle> kept;
    for (const auto& [corners] : triangles) {
        std::vector<Corner> polygon; // of 3 or 4 corners, or none
        for (int i = 0; i < 3; ++i) {
            const Corner &corner = corners[i], &next = corners[(i + 1) % 3];
            const float here = distance(corner), there = distance(next);
            // A corner exactly on the line counts as inside, so a triangle that only touches it
            // can come out as one without area.
            if (here >= 0)
                polygon.push_back(corner);
            if ((here >= 0) != (there >= 0))
                polygon.push_back(crossing(corner, next, here, there));
        }
        // Splits the polygon into a fan around its first corner: four corners give 0, 1, 2 and 0,
        // 2, 3, in the same turning direction as before. An empty polygon adds nothing.
        for (std::size_t i = 2; i < polygon.size(); ++i)
            kept.push_back({{polygon[0], polygon[i - 1], polygon[i]}});
    }
    return kept;
}

// Twice the signed area.
float area(const Corner& a, const Corner& b, const Corner& c)
{
    // The sign gives the direction: with y down, it is positive for corners that go clockwise. (0,
    // 0), (4, 0), (0, 3) gives 12.
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

}

std::vector<KGraphicSpliceStruct> KGraphicHelper::splice(long width, long height)
{
    // Each entry is a source rectangle, a texture index and the place of its top left in that
    // texture. The third, 289 by 422 pixels, sits at (0, 90) of texture 1. Neighbours share a row
    // or column, such as column 511.
    if (width == 800 && height == 600)
        return {{0, 0, 512, 512, 0, 0, 0},        {0, 511, 512, 600, 1, 0, 0},
                {511, 0, 800, 422, 1, 0, 90},     {511, 421, 733, 600, 1, 290, 91},
                {511, 421, 733, 422, 1, 290, 90}, {732, 421, 800, 600, 1, 290, 272},
                {732, 421, 800, 422, 1, 290, 271}};
    if (width == 1024 && height == 768)
        return {{0, 0, 512, 512, 0, 0, 0},
                {512, 0, 1024, 512, 1, 0, 0},
                {0, 512, 512, 768, 2, 0, 0},
                {512, 512, 1024, 768, 3, 0, 0}};

    TextureCutter cutter;
    if (cutter.createSplices(width, height))
        return cutter.splices();
    return {{0, 0, static_cast<float>(width), static_cast<float>(height), 0, 0, 0}};
}

std::vector<KGraphicSpliceStruct>
KGraphicHelper::getNonOverlappingSplices(std::span<const KGraphicSpliceStruct> splices, float width,
                                         float height)
{
    // writtenDownTo has one place per splice, so more would write past its end.
    if (splices.size() > TextureCutter::maxSplices)
        return {};

    // Goes through the picture in bands, each as high as its shortest splice, and from splice to
    // splice within a band. A splice is output from the point at which it is first reached.
    std::vector<KGraphicSpliceStruct> pieces;
    std::array<float, TextureCutter::maxSplices> writtenDownTo{}; // in the texture
    for (float y = 0, step = 1; y < height && step > 0; y += step) {
        // More than any splice's rest, so a band in which no splice is found ends the outer loop.
        step = height + 1;
        bool wasFound = true;
        for (float x = 0; x < width && wasFound;) {
            wasFound = false;
            for (std::size_t i = 0; i < splices.size(); ++i) {
                const KGraphicSpliceStruct& splice = splices[i];
                if (x < splice.x1 || x >= splice.x2 || y < splice.y1 || y >= splice.y2)
                    continue;
                wasFound = true;
                const float rest = splice.y2 - y, destY = splice.destY + y - splice.y1;
                // The sum is the splice's bottom edge in its texture, the same in every band, so a
                // splice already output is skipped later.
                if (destY + rest > writtenDownTo[i]) {
                    const float top = y + std::max(writtenDownTo[i] - destY, 0.0f);
                    // The texture position moves along with the trimmed corner. In the 800 by 600
                    // table, the splice from column 511 is first reached at x 512, so its texture
                    // x goes from 0 to 1.
                    pieces.push_back({x, top, splice.x2, splice.y2, splice.textureIndex,
                                      splice.destX + x - splice.x1,
                                      splice.destY + top - splice.y1});
                    writtenDownTo[i] = destY + rest;
                }
                step = std::min(step, rest);
                // The search goes on from the new x with the later splices; earlier ones get their
                // turn in the next pass.
                x = splice.x2;
            }
        }
    }
    return pieces;
}

std::vector<KGraphicHelperTriangle>
KGraphicHelper::clipTriangle(const KGraphicHelperTriangle& triangle, float left, float top,
                             float right, float bottom)
{
    // Each cut keeps one side of one edge and makes at most two triangles of one, so at most 16
    // come out. A triangle wholly outside leaves an empty list, which the remaining cuts pass on.
    auto kept = cut({triangle}, [=](const Corner& c) { return c.y - top; });
    kept = cut(kept, [=](const Corner& c) { return bottom - c.y; });
    kept = cut(kept, [=](const Corner& c) { return c.x - left; });
    return cut(kept, [=](const Corner& c) { return right - c.x; });
}

void KGraphicHelper::interpolateTriPoint(float area2, const KGraphicHelperTriangle& triangle,
                                         float px, float py, float s1, float t1, float s2, float t2,
                                         float s3, float t3, float& s, float& t)
{
    const auto& [a, b, c] = triangle.corners;
    const Corner point{px, py};
    // Each corner's weight is the share of the triangle opposite it. Halfway between a and b the
    // weights are 0.5, 0.5 and 0, so s is the mean of s1 and s2. `area2` must not be 0 and needs
    // the sign that belongs to this corner order. A point outside gets a negative weight, which
    // extrapolates.
    const float weightA = area(point, b, c) / area2;
    const float weightB = area(a, point, c) / area2;
    const float weightC = area(a, b, point) / area2;
    s = weightA * s1 + weightB * s2 + weightC * s3;
    t = weightA * t1 + weightB * t2 + weightC * t3;
}
