#pragma once

#include "platform/drawing/KGraphicSpliceStruct.h"

#include <cstddef>
#include <vector>

// Cuts a picture that is larger than a texture into splices and packs them on textures of 512 x 512.
// Where pieces meet they share a row or column, and an edge is copied once more beside its splice, so
// that filtering sees no seam.
class TextureCutter {
public:
    static constexpr long textureSide = 512;
    static constexpr std::size_t maxSplices = 32;

    bool createSplices(long width, long height);
    const std::vector<KGraphicSpliceStruct>& splices() const { return finishedSplices; }
    // The last error, even if packing then succeeded.
    const char* errorString() const { return error; }

    // 0 for equal sizes, -1 when the first one holds the second, otherwise 1.
    static int compareNodes(long w1, long h1, long w2, long h2);

private:
    // A rectangle of the picture or of a texture, cut in two until the pieces fit.
    struct Node {
        long x1, y1, x2, y2;   // x2 and y2 are exclusive
        long textureIndex = 0; // of a destination

        // Sides of a source that get a copy of their edge.
        bool padTop = true;
        bool padBottom = true;
        bool padLeft = true;
        bool padRight = true;

        bool isSplit = false;
        bool isDone = false;

        long width() const { return x2 - x1; }
        long height() const { return y2 - y1; }
        bool isFree() const { return !isSplit && !isDone; }
    };
    using Nodes = std::vector<Node>;
    enum class Packing { done, cramped, failed };

    bool failure(const char* text);
    bool initFreeTexture();
    Packing pack();
    Packing place(std::size_t source, std::size_t destination);
    bool split(Nodes& nodes, std::size_t node, long width, long height);
    bool addSplices(const Node& source, const Node& destination);

    Nodes sources;
    Nodes destinations;
    long textureCount = 0;
    std::vector<KGraphicSpliceStruct> finishedSplices;
    const char* error = "";
};
