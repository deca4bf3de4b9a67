/*
 * Maps an image cell onto a triangle strip whose points can be moved. createGrid sizes the point
 * array and makes the vertex list, setVertexPos changes the array alone, and updateVertexList
 * copies it into the list. Texture coordinates wait for the first draw with a loaded picture,
 * since they need its graphic.
 */
#include "graphics/images/GridImage.h"

#include "graphics/images/ImageMap.h"
#include "platform/KTSL.h"
#include "platform/drawing/KGraphic.h"
#include "platform/drawing/KVertexList.h"

#include <algorithm>

namespace BGUI {

GridImage::GridImage() = default;
GridImage::~GridImage() = default;

GridImage::GridImage(const GridImage& other) : pair(other.pair), opacity(other.opacity)
{
    // The vertex list has a single owner, so the copy makes its own, while the pair is shared.
    if (other.vertices)
        createGrid(other.columns, other.rows);
}

void GridImage::createGrid(int newColumns, int newRows)
{
    columns = std::max(newColumns, 0);
    rows = std::max(newRows, 0);
    points.assign(static_cast<std::size_t>(columns + 1) * (rows + 1), {});
    hasSources = false;

    vertices = KTSL::createKVertexList();
    if (!vertices)
        return;
    vertices->setNumVertices(vertexCount());
    colourVertices();
    updateVertexList();
}

// With 2 columns a band has 6 vertices. Index 5 gives (2, 1), index 6 starts the next band at that
// same point and index 7 gives (2, 2), so the strip turns back without a gap.
void GridImage::getGridPos(int stripIndex, int& column, int& row) const
{
    const int band = stripIndex / stripRowLength();
    const int k = stripIndex % stripRowLength() / 2;
    column = band % 2 == 0 ? k : columns - k;
    row = band + stripIndex % 2;
}

void GridImage::setVertexPos(int column, int row, float x, float y)
{
    // Before createGrid, (0, 0) passes the range test although points is still empty.
    if (column >= 0 && column <= columns && row >= 0 && row <= rows && !points.empty())
        points[row * (columns + 1) + column] = {x, y};
}

template <class Set>
void GridImage::forEachVertex(Set set)
{
    // Without a list, columns or rows the body does not run, which also keeps setSources from
    // dividing by zero.
    for (int i = 0; vertices && i < vertexCount(); ++i) {
        int column = 0;
        int row = 0;
        getGridPos(i, column, row);
        set(i, column, row);
    }
}

void GridImage::updateVertexList()
{
    forEachVertex([this](int i, int column, int row) {
        const Point& point = points[row * (columns + 1) + column];
        vertices->setVertexPos(i, point.x, point.y);
    });
}

void GridImage::colourVertices()
{
    forEachVertex([this](int i, int, int) { vertices->setColour(i, 1, 1, 1, opacity); });
}

void GridImage::setSources()
{
    const Cell* cell = pair->imageMap->getCell(pair->cell);
    if (!cell || cell->visualWidth <= 0 || cell->visualHeight <= 0)
        return;
    forEachVertex([&](int i, int column, int row) {
        // For a cell at x1 = 10 that is 64 wide, column 1 of 4 gets u = 10 + 64 / 4 = 26.
        const float u = cell->x1 + static_cast<float>(cell->visualWidth) * column / columns;
        const float v = cell->y1 + static_cast<float>(cell->visualHeight) * row / rows;
        vertices->setSource(i, pair->imageMap->getGraphic(), u, v);
    });
    hasSources = true;
}

void GridImage::setWorldOpacity(float newOpacity)
{
    if (newOpacity == opacity)
        return;
    opacity = newOpacity;
    colourVertices();
}

void GridImage::draw(const Matrix2d& matrix, float newOpacity)
{
    setWorldOpacity(newOpacity);
    if (!vertices || !pair || !pair->imageMap->canDraw())
        return;
    if (!hasSources)
        setSources();
    if (hasSources)
        pair->imageMap->getGraphic()->blitTriStripMat(vertices.get(), matrix.a, matrix.b, matrix.tx,
                                                      matrix.c, matrix.d, matrix.ty);
}

}
