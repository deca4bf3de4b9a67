#pragma once

#include "core/math/Colour.h"
#include "core/math/Matrix2d.h"

#include <memory>

class KGraphic;
class KVertexList;

namespace BGUI {
class ImageMap;
}

// Draws bands of a picture, each as one strip of triangles: begin, add the vertices, draw. Keep the
// object from frame to frame; it allocates only when a strip is longer than any before it.
class TriangleStrip {
public:
    TriangleStrip();
    ~TriangleStrip();

    // Returns false if the picture is missing; then neither add nor draw may follow.
    [[nodiscard]] bool begin(BGUI::ImageMap* picture, const BGUI::Matrix2d& worldToScreen,
                             int vertexCount);

    // The source is in pixels of the picture.
    void add(const BGUI::Vector2d& point, const BGUI::Vector2d& source, const BGUI::Colour& colour);
    void draw();

private:
    std::unique_ptr<KVertexList> list; // made at the first use
    KGraphic* graphic = nullptr;
    BGUI::Matrix2d toScreen;
    int added = 0;
};
