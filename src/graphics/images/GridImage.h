#pragma once

#include "core/math/Matrix2d.h"
#include "graphics/images/ImageMapCellPair.h"

#include <memory>
#include <vector>

class KVertexList;

namespace BGUI {

// Draws one image cell on a grid of movable points, so that the picture can bend and wave. Set the
// cell, create the grid, place its points, then call updateVertexList. Nothing is drawn until the
// cell's picture is loaded.
class GridImage {
public:
    GridImage();
    GridImage(const GridImage& other); // copies the grid's size, with all points at (0, 0)
    GridImage& operator=(const GridImage&) = delete;
    ~GridImage();

    void setCell(const ImageMapCellPair* newPair) { pair = newPair; }
    void createGrid(int newColumns, int newRows); // in cells; one more point each way

    void setVertexPos(int column, int row, float x, float y);
    void updateVertexList();

    void setWorldOpacity(float newOpacity);
    void draw(const Matrix2d& matrix, float newOpacity);

    // The grid point of a vertex of the strip, which zig-zags down the grid: even rows run to the
    // right, odd rows to the left, upper and lower line in turn.
    void getGridPos(int stripIndex, int& column, int& row) const;

    void getListPos(int, int, int&, int&) {}
    void drawGrid(const Matrix2d&) {}

private:
    struct Point {
        float x = 0;
        float y = 0;
    };

    int stripRowLength() const { return 2 * (columns + 1); }
    int vertexCount() const { return columns > 0 ? stripRowLength() * rows : 0; }
    template <class Set>
    void forEachVertex(Set set); // index, column, row
    void colourVertices();
    void setSources();

    const ImageMapCellPair* pair = nullptr; // not owned
    int columns = 0;
    int rows = 0;
    std::vector<Point> points; // row by row
    std::unique_ptr<KVertexList> vertices;
    bool hasSources = false; // the texture coordinates need the loaded picture's size
    float opacity = 1;
};

}
