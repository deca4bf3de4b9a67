#pragma once

#include "core/Display.h"
#include "core/math/Matrix2d.h"
#include "graphics/ClipRect.h"
#include "graphics/images/Cell.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

class KGraphic;

namespace BGUI {

class Colour;

// One picture cut into numbered cells. All art is drawn through an ImageMap. A draw uses the
// current cell, blit colour and blending, which are left over from the map's last user: set all
// three right before each draw.
//
// Nothing is drawn while the picture is not loaded or no valid cell is current. Angles are degrees,
// counter-clockwise on the screen.
class ImageMap {
public:
    ImageMap();
    explicit ImageMap(std::string filename); // a picture of the graphics folder, no extension
    ImageMap(std::string folder, std::string filename);
    ~ImageMap();

    // "NAME.png", else "NAME.jpg" with an optional "NAMEmask" picture for its opacity.
    void loadAllGraphics(); // no effect when loaded; afterwards no cell is current
    void unloadAllGraphics();
    void clearAllGraphics() { unloadAllGraphics(); }
    bool getLoaded() const { return graphic != nullptr; }
    bool canDraw() const { return graphic && !nullPiece; }

    KGraphic* getGraphic() const { return graphic.get(); } // none while unloaded
    void setGraphic(std::unique_ptr<KGraphic> picture); // uses this picture instead of loading one

    const std::string& getFilename() const { return filename; }
    int getTotalBytes() const; // of the loaded picture

    // These three apply to the next load.
    void setUseHalfResolution(bool half) { useHalfResolution = half; }
    void setUse32BitImage(bool use) { use32BitImage = use; }
    void setUseMipMaps(bool use) { useMipMaps = use; }
    void setTextureQuality(bool) {}

    void setNullPiece(bool null) { nullPiece = null; }
    bool getNullPiece() const { return nullPiece; }

    // The declared size, from which grids and full-image cells are cut; -1 until known.
    void setDim(int newWidth, int newHeight);
    void calcWidthHeight(); // takes the loaded picture's size
    int getWidth() const { return width; }
    int getHeight() const { return height; }

    // Which pictures are in memory: see ImageMaps::loadUnloadNeeded.
    void setAlwaysNeeded(bool always);
    bool getAlwaysNeeded() const { return alwaysNeeded; }
    void setNeeded(bool isNeeded) { needed = alwaysNeeded || isNeeded; }
    bool getNeeded() const { return needed; }

    // Cells are only ever added, so their numbers never change.
    void cellGrid(int cellWidth, int cellHeight, int number);       // -1 for as many as fit
    void cellGridPadded(int cellWidth, int cellHeight, int number); // a border pixel around each
    void addCell(int x1, int y1, int x2, int y2, int cropOffsetX, int cropOffsetY, int origWidth,
                 int origHeight, double scaleFromRaw);
    void addFullImageCell();

    int getNumCells() const { return static_cast<int>(cells.size()); }
    const Cell* getCell(int index) const; // none outside the cells

    void setCell(int index) { currentCell = index; }

    // Sizes of the current cell, or 0 if there is none. They are those of the untrimmed artwork,
    // unless the function's name says "visual".
    int getCellWidth() const;
    int getCellHeight() const;
    double getCellOrigWidth() const { return getCellWidth(); }
    double getCellOrigHeight() const { return getCellHeight(); }
    double getCellHalfIntOrigWidth() const { return getCellWidth() / 2; }
    double getCellHalfIntOrigHeight() const { return getCellHeight() / 2; }
    int getCellVisualWidth() const;
    int getCellVisualHeight() const;

    // Widens the box by the current cell's opaque pixels, in raw art units from the artwork's
    // centre. False, and the box stays as it is, when the platform can't measure them.
    [[nodiscard]] bool getCellNaturalExtents(int& x1, int& y1, int& x2, int& y2);

    bool isOpaque(int) const { return false; }
    double getAreaCoverage() const { return 1; }

    void setBlitColour(float r, float g, float b, float a);
    void setNormalBlending();
    void setAdditiveBlending();
    void setMultiplyBlending();
    void setTextureWrapNormal();
    void setTextureWrapRepeat();

    // While on, the draws at whole positions are cut to this screen rectangle.
    void setClip(bool on, int left, int top, int right, int bottom);

    // At whole positions: the full artwork's top-left corner lies at (x, y), flipped or not.
    void blitAlphaRect(int x, int y, bool flipX = false, bool flipY = false);
    void blitRect(int x, int y, bool flipX = false, bool flipY = false)
    {
        blitAlphaRect(x, y, flipX, flipY);
    }
    void blitAlphaRectFx(int x, int y, float angle, float zoom, float blend, bool flipX = false,
                         bool flipY = false); // ignores the world matrix

    // The source and destination of such a draw, after clipping.
    struct Placement {
        int srcX1 = 0, srcY1 = 0, srcX2 = 0, srcY2 = 0;
        int dstX1 = 0, dstY1 = 0, dstX2 = 0, dstY2 = 0;

        bool isEmpty() const { return srcX1 >= srcX2 || srcY1 >= srcY2; }
    };
    Placement getCoords(int x, int y, bool flipX = false, bool flipY = false) const;

    // A point of the full artwork lies at (x, y), and the cell turns and scales about it: the point
    // (cx, cy), the centre or the top-left corner.
    void blitAlphaFxFCustomCenterStretch(float x, float y, float cx, float cy, float angle,
                                         float scaleX, float scaleY, float blend,
                                         bool flipX = false, bool flipY = false);
    void blitAlphaFxFCustomCenter(float x, float y, float cx, float cy, float angle, float zoom,
                                  float blend, bool flipX = false, bool flipY = false);
    void blitAlphaFxFCenter(float x, float y, float angle, float zoom, float blend,
                            bool flipX = false, bool flipY = false);
    void blitAlphaFxFCenterStretch(float x, float y, float angle, float scaleX, float scaleY,
                                   float blend, bool flipX = false, bool flipY = false);
    void blitAlphaFxFTopLeft(float x, float y, float angle, float zoom, float blend,
                             bool flipX = false, bool flipY = false);

    // The same with pixels trimmed from the cell's sides; what is left stays in its place.
    struct Trim {
        int left = 0;
        int top = 0;
        int right = 0;
        int bottom = 0;
    };
    void blitAlphaFxFCustomCenterClipSource(float x, float y, float cx, float cy, float angle,
                                            float zoom, float blend, bool flipX, bool flipY,
                                            const Trim& trim);
    void blitAlphaFxFCenterClipSource(float x, float y, float angle, float zoom, float blend,
                                      bool flipX, bool flipY, const Trim& trim);

    // The cell without its crop offsets, stretched over a rectangle or a quad (clockwise from the
    // top left).
    void stretchAlphaRect(float x1, float y1, float x2, float y2, float angle, float blend,
                          bool flipX = false, bool flipY = false);
    void blitAlphaQuad(float x1, float y1, float x2, float y2, float x3, float y3, float x4,
                       float y4);

    // Through a matrix that takes raw art units, measured from the full artwork's centre, to the
    // screen.
    void blitAlphaRectCellSourceFxFMat(const Matrix2d& m);
    void blitAlphaRectCellSourceFxFMat(const Matrix2d& m, const Colour& topLeft,
                                       const Colour& topRight, const Colour& bottomLeft,
                                       const Colour& bottomRight, float blend);

    // Through a matrix that takes pixels of the cell, or of a source rectangle, to the screen.
    void blitAlphaRectCellSourceFxFMat(float a, float b, float tx, float c, float d, float ty);
    void blitAlphaRectFxFMat(float srcX1, float srcY1, float srcX2, float srcY2, float a, float b,
                             float tx, float c, float d, float ty, float blend);

    // Any rectangle of the picture onto the quad of four points that go through the matrix.
    void blitAlphaQuadFxFMat(float srcX1, float srcY1, float srcX2, float srcY2, const Matrix2d& m,
                             float x1, float y1, float x2, float y2, float x3, float y3, float x4,
                             float y4, float r, float g, float b, float a);

    // Four points of the picture, or of the cell, onto four points of the screen.
    void blitArbitraryQuadCustomUV(float u1, float v1, float u2, float v2, float u3, float v3,
                                   float u4, float v4, float x1, float y1, float x2, float y2,
                                   float x3, float y3, float x4, float y4);
    void blitArbitraryQuadCustomUVOffsetCell(float u1, float v1, float u2, float v2, float u3,
                                             float v3, float u4, float v4, float x1, float y1,
                                             float x2, float y2, float x3, float y3, float x4,
                                             float y4);

    void blitAlphaPlain(int, int, float, bool, bool) {}
    void blitAlphaFloatWithCenter(double, double, double, double, float, float, float) {}

private:
    const Cell* drawableCell() const; // null if nothing can be drawn
    void blitAboutPoint(const Cell& cell, const Trim& trim, float x, float y, float cx, float cy,
                        float angle, float scaleX, float scaleY, float blend, bool flipX,
                        bool flipY);
    void addGrid(int cellWidth, int cellHeight, int number, int border);

    std::string folder;
    std::string filename;
    std::unique_ptr<KGraphic> graphic; // present exactly while loaded
    std::vector<Cell> cells;
    int currentCell = -1;
    std::optional<ClipRect> clip;
    int width = -1;
    int height = -1;
    bool use32BitImage = true;
    bool useMipMaps = true;
    bool useHalfResolution = display.isHalfSize;
    bool nullPiece = false;
    bool alwaysNeeded = false;
    bool needed = false;
};

}
