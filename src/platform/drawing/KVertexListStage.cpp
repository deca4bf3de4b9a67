/*
 * Holds a triangle strip as vertices plus an index list that turns it into separate triangles.
 * Both buffers grow with the largest count requested, and the accessors expose just the part that
 * the current count covers.
 */
#include "platform/drawing/KVertexListStage.h"

#include "platform/drawing/KGraphic.h"
#include "platform/drawing/KStageColour.h"

#include <algorithm>

namespace {

constexpr int mostVertices = 65536; // that 16-bit indices reach

}

void KVertexListStage::setNumVertices(int wanted)
{
    count = std::clamp(wanted, 0, mostVertices);
    // Shrinking keeps the buffers and their contents.
    if (static_cast<std::size_t>(count) <= pool.size())
        return;

    pool.assign(count, {});
    // Continues after the triangles already listed. Odd ones swap two corners to keep the winding:
    // triangle 0 is 0, 1, 2 and triangle 1 is 1, 3, 2.
    for (int j = static_cast<int>(pattern.size()) / 3; j < count - 2; ++j)
        for (const int corner : {j, j + 1 + j % 2, j + 2 - j % 2})
            pattern.push_back(static_cast<std::uint16_t>(corner));
}

void KVertexListStage::setVertexPos(int vertex, float x, float y)
{
    if (!holds(vertex))
        return;
    pool[vertex].x = x;
    // Callers count y downwards, the stored points upwards.
    pool[vertex].y = -y;
}

void KVertexListStage::setColour(int vertex, float r, float g, float b, float a)
{
    if (!holds(vertex))
        return;
    const KStageColour colour(r, g, b, a);
    const host::Vertex& old = pool[vertex];
    pool[vertex] = colour.at(old.x, old.y, old.u, old.v);
}

void KVertexListStage::setSource(int vertex, const KGraphic* picture, float u, float v)
{
    if (!holds(vertex) || !picture || !(picture->getSurfaceWidth() > 0))
        return;
    // Turns picture pixels into fractions of the surface: 32 on a width of 128 gives 0.25.
    pool[vertex].u = u / picture->getSurfaceWidth();
    pool[vertex].v = v / picture->getSurfaceHeight();
}

std::span<const host::Vertex> KVertexListStage::vertices() const
{
    return {pool.data(), static_cast<std::size_t>(count)};
}

std::span<const std::uint16_t> KVertexListStage::indices() const
{
    return {pattern.data(), static_cast<std::size_t>(std::max(count - 2, 0)) * 3};
}
