#pragma once

#include "host/drawing/RenderQueue.h"

#include <span>
#include <vector>

namespace host {

// Sends the triangles of a RenderQueue to OpenGL, with as little work per pixel as gives the same
// picture: without a graphics card, pixels are what a frame costs.
// - The opaque parts of large quads go to the depth buffer first, and hide what lies behind them.
// - A large quad that is not reduced does without mip maps, and a plain fill without its texture.
class Painter {
public:
    using Command = RenderQueue::Command;

    Painter(); // needs a current GL context
    ~Painter();
    Painter(const Painter&) = delete;
    Painter& operator=(const Painter&) = delete;

    // `area` is the design points that fill the viewport. `isInOrder` promises that the commands'
    // vertices lie in the order in which they are drawn; a vertex's number is its depth.
    void beginFrame(Size area, std::span<const Vertex> vertices,
                    std::span<const std::uint32_t> indices, bool isInOrder);

    // Paints commands that are no callbacks, and returns the number of GL draws.
    int paint(std::span<const Command> commands);

private:
    enum class Shading { textured, withoutMipMaps, plain };

    struct Program {
        unsigned name = 0;
        int scale = 0; // the uniform's location
    };

    struct Corner {
        float x, y, depth;
    };

    bool isLargeQuad(const Command& command) const;
    float reductionOf(const Command& quad) const;
    Shading shadingOf(const Command& command) const;
    void addCovers(const Command& quad);
    void paintCovers();
    void use(const Program& program) const;
    void draw(const Command& run, Shading shading);

    Program textured;
    Program plain;
    Program depthOnly;
    unsigned vertexArray = 0;
    unsigned coverArray = 0;
    unsigned vertexBuffer = 0;
    unsigned indexBuffer = 0;
    unsigned coverBuffer = 0;
    unsigned flatSampler = 0; // ignores mip maps

    Size area;
    float pixelsPerPoint = 1;
    std::span<const Vertex> vertices;
    bool mayHide = false;
    bool isDepthClear = false;
    Shading current = Shading::textured;
    std::vector<Rect> opaqueParts; // these two are kept for their memory
    std::vector<Corner> covers;    // triangles
};

}
