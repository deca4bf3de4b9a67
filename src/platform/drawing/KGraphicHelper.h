#pragma once

#include "platform/drawing/KGraphicSpliceStruct.h"

#include <span>
#include <vector>

struct KGraphicHelperTriangle {
    struct Corner {
        float x, y;
        bool operator==(const Corner&) const = default;
    } corners[3];
};

// What a picture that is cut into splices needs to draw itself.
class KGraphicHelper {
public:
    KGraphicHelper() = delete;

    // The splices of a picture of this size; the whole of it where it can't be cut.
    static std::vector<KGraphicSpliceStruct> splice(long width, long height);

    // Returns the same area without the splices' overlaps; empty for more than 32 splices.
    static std::vector<KGraphicSpliceStruct>
    getNonOverlappingSplices(std::span<const KGraphicSpliceStruct> splices, float width,
                             float height);

    // The part of the triangle inside the rectangle, as triangles.
    static std::vector<KGraphicHelperTriangle> clipTriangle(const KGraphicHelperTriangle& triangle,
                                                            float left, float top, float right,
                                                            float bottom);

    // Texture coordinates at a point of a triangle, from those of its corners. `area2` is its doubled
    // signed area.
    static void interpolateTriPoint(float area2, const KGraphicHelperTriangle& triangle, float px,
                                    float py, float s1, float t1, float s2, float t2, float s3,
                                    float t3, float& s, float& t);
};
