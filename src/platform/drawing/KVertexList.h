#pragma once

class KGraphic;

// A strip of triangles that a picture draws with `blitTriStripMat`: vertices i, i + 1 and i + 2 make
// triangle i. Keep the list from frame to frame: it allocates only where it grows, and growing clears
// the vertices.
class KVertexList {
public:
    virtual ~KVertexList() = default;

    virtual void setNumVertices(int count) = 0; // fewer than 3 draw nothing
    virtual int getNumVertices() const = 0;

    // Vertices outside the list are ignored.
    virtual void setVertexPos(int vertex, float x, float y) = 0;
    virtual void setColour(int vertex, float r, float g, float b, float a) = 0;
    virtual void setSource(int vertex, const KGraphic* picture, float u,
                           float v) = 0; // pixels of it
};
