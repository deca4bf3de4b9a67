#pragma once

#include "core/math/Colour.h"
#include "graphics/images/ImageMapCellPair.h"

#include <string_view>

namespace BGUI {

struct Cell;
struct ClipRect;

struct Flip {
    bool x = false;
    bool y = false;
};

// One cell of the game's art as a widget shows it: in screen pixels, in a tint whose alpha is the
// opacity. A cell that is missing has no size and draws nothing.
class CellImage {
public:
    CellImage() = default;
    explicit CellImage(std::string_view cellName);
    explicit CellImage(const ImageMapCellPair* pair); // none: a missing cell
    CellImage(ImageMap* map, int cell) : pair{map, cell} {}

    ImageMap* getImageMap() const { return pair.imageMap; }
    int getCell() const { return pair.cell; }
    bool isMissing() const { return getWidth() <= 0 || getHeight() <= 0; }
    int getWidth() const;
    int getHeight() const;

    // Readies the image map for drawing this cell.
    ImageMap* select(const Colour& tint) const;

    void draw(int x, int y, const Colour& tint, Flip flip = {}) const;
    void drawWithin(const ClipRect& clip, int x, int y, const Colour& tint) const;
    void drawStretched(const ClipRect& area, const Colour& tint) const;

    // Tiles the cell from the top left, and cuts off what sticks out.
    void drawRow(int left, int right, int y, const Colour& tint, Flip flip = {}) const;
    void drawColumn(int x, int top, int bottom, const Colour& tint, Flip flip = {}) const;
    void drawTiles(const ClipRect& area, const Colour& tint, Flip flip = {}) const;

private:
    const Cell* findCell() const;

    ImageMapCellPair pair;
};

// A bar of any width: two ends and what is repeated between them.
struct BarImage {
    void draw(int leftEdge, int rightEdge, int y, const Colour& tint) const;

    CellImage left;
    CellImage middle;
    CellImage right;
};

// A frame of any size: four corners, four repeated edges and a repeated filling.
struct FrameImage {
    struct Margins {
        int top = 0;
        int right = 0;
        int bottom = 0;
        int left = 0;
    };

    // The margins lie between the frame's edge and its filling.
    void draw(const ClipRect& area, const Margins& margins, const Colour& tint) const;

    CellImage topLeft;
    CellImage topRight;
    CellImage bottomRight;
    CellImage bottomLeft;
    CellImage top;
    CellImage right;
    CellImage bottom;
    CellImage left;
    CellImage filling;
};

}
