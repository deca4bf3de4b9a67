#pragma once

namespace BGUI {

// One piece of a picture. Artwork is trimmed to its visible part before it is packed; the cell
// remembers where that part lay in the full artwork, so that every draw places it as if untrimmed.
struct Cell {
    Cell(int x1, int y1, int x2, int y2, int cropOffsetX, int cropOffsetY, int origWidth,
         int origHeight, double scaleFromRaw);

    int x1, y1; // in the picture, pixels
    int x2, y2; // exclusive
    int cropOffsetX, cropOffsetY;
    int origWidth, origHeight; // of the full artwork

    double halfIntOrigWidth, halfIntOrigHeight; // halves truncated to whole pixels
    float drawOffsetX, drawOffsetY;             // from the full artwork's centre to the top-left
    float centreShiftX, centreShiftY;           // from the cell's centre to the full artwork's
    int visualWidth, visualHeight;
    double scaleFromRaw; // picture pixels for each raw art unit; matrix draws divide by it
};

}
