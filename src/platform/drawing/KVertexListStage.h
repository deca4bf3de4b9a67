#pragma once

#include "host/drawing/RenderQueue.h"
#include "platform/drawing/KVertexList.h"

#include <cstdint>
#include <span>
#include <vector>

// Keeps the strip in the form that the host's queue copies: local design points, y up.
class KVertexListStage : public KVertexList {
public:
    void setNumVertices(int count) override;
    int getNumVertices() const override { return count; }
    void setVertexPos(int vertex, float x, float y) override;
    void setColour(int vertex, float r, float g, float b, float a) override;
    void setSource(int vertex, const KGraphic* picture, float u, float v) override;

    std::span<const host::Vertex> vertices() const;
    std::span<const std::uint16_t> indices() const; // three for each triangle, all wound alike

private:
    bool holds(int vertex) const { return vertex >= 0 && vertex < count; }

    int count = 0;
    std::vector<host::Vertex> pool;
    std::vector<std::uint16_t> pattern;
};
