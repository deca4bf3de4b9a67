/*
 * Loads and holds one picture, and keeps the list of cells cut from it. Cells and the declared
 * size are independent of the loaded graphic, so they can be set up before loading and they
 * survive unloading. The current cell and the clip are plain state that later draws read, and
 * setGraphic resets both. Colour, blending and wrapping go straight to the graphic and are not
 * remembered here.
 */
#include "graphics/images/ImageMap.h"

#include "core/files/FileNames.h"
#include "core/files/Pathnames.h"
#include "core/math/Numbers.h"
#include "graphics/images/NaturalExtents.h"
#include "host/Log.h"
#include "platform/KTSL.h"
#include "platform/drawing/KGraphic.h"

#include <algorithm>
#include <utility>

namespace BGUI {

namespace {

// No sheet holds more; a damaged description must not fill the memory.
constexpr int mostGridCells = 65536;
constexpr int farthestPixel = 32768; // keeps sums of a cell's numbers far from overflowing

// The first mask that exists wins, in the order listed. An empty result means that the picture has
// no mask.
std::string findMask(const std::string& base)
{
    for (const char* ending : {"mask.bmp", "mask.png", "mask.jpg"})
        if (fileExists(base + ending))
            return base + ending;
    return {};
}

}

ImageMap::ImageMap() : ImageMap({}, {}) {}

ImageMap::ImageMap(std::string filename)
    : ImageMap(Pathnames::instance().getGraphics(), std::move(filename))
{}

ImageMap::ImageMap(std::string folder, std::string filename)
    : folder(std::move(folder)),
      filename(std::move(filename))
{}

ImageMap::~ImageMap() = default;

void ImageMap::loadAllGraphics()
{
    // A repeated call returns here, so callers may ask for loading freely. A null piece loads
    // nothing, and a filename must pass staysInFolder before it is joined to the folder.
    if (graphic || nullPiece || !staysInFolder(filename))
        return;

    const std::string base = folder + filename;
    const bool isPng = fileExists(base + ".png");
    const std::string file = base + (isPng ? ".png" : ".jpg");
    if (!fileExists(file)) {
        host::log(host::LogPriority::warning, "graphics", "no picture " + base + ".png or .jpg");
        return;
    }

    std::unique_ptr<KGraphic> picture = KTSL::createKGraphic();
    if (!picture)
        return;
    picture->generateMipMaps(useMipMaps);
    picture->setHalfResolution(useHalfResolution);

    // A mask is looked for only beside a JPEG, which has no opacity of its own.
    const std::string mask = isPng ? std::string() : findMask(base);
    const bool isLoaded = mask.empty() ? picture->loadPicture(file, use32BitImage)
                                       : picture->loadPictureWithMask(file, mask, use32BitImage);
    // On failure graphic stays null, so getLoaded remains false and a later call tries again.
    if (isLoaded)
        setGraphic(std::move(picture));
}

// The cells stay, but none is current until the next setCell, and a clip set earlier is gone.
void ImageMap::setGraphic(std::unique_ptr<KGraphic> picture)
{
    graphic = std::move(picture);
    currentCell = -1;
    clip.reset();
}

void ImageMap::unloadAllGraphics()
{
    graphic.reset();
}

// Counts 4 bytes for each pixel of the surface, so 256 by 128 gives 131072, whatever use32BitImage
// says.
int ImageMap::getTotalBytes() const
{
    return graphic ? roundToInt(graphic->getSurfaceWidth() * graphic->getSurfaceHeight() * 4) : 0;
}

void ImageMap::setDim(int newWidth, int newHeight)
{
    width = newWidth;
    height = newHeight;
}

void ImageMap::calcWidthHeight()
{
    if (graphic)
        setDim(roundToInt(graphic->getWidth()), roundToInt(graphic->getHeight()));
}

// Switching this on marks the picture as needed at once. Switching it off leaves needed as it was
// until the next setNeeded.
void ImageMap::setAlwaysNeeded(bool always)
{
    alwaysNeeded = always;
    needed = needed || always;
}

void ImageMap::cellGrid(int cellWidth, int cellHeight, int number)
{
    addGrid(cellWidth, cellHeight, number, 0);
}

void ImageMap::cellGridPadded(int cellWidth, int cellHeight, int number)
{
    addGrid(cellWidth, cellHeight, number, 1);
}

// Cuts cells from the declared size, row by row from the left. With cells 16 wide, a border of 1
// and a width of 40, the slots are 18 wide: cells start at 1 and 19, and a third at 37 would need
// 54 pixels. While the size is still -1 nothing fits and no cell is added.
void ImageMap::addGrid(int cellWidth, int cellHeight, int number, int border)
{
    if (cellWidth <= 0 || cellHeight <= 0)
        return;

    const long slotWidth = cellWidth + 2L * border;
    const long slotHeight = cellHeight + 2L * border;
    int cellsLeft = number < 0 ? mostGridCells : std::min(number, mostGridCells);

    for (long y = border; y + cellHeight + border <= height; y += slotHeight)
        for (long x = border; x + cellWidth + border <= width; x += slotWidth) {
            // Tested before a cell is added, so a number of 0 gives no cells.
            if (cellsLeft-- == 0)
                return;
            addCell(x, y, x + cellWidth, y + cellHeight, 0, 0, cellWidth, cellHeight, 1);
        }
}

void ImageMap::addCell(int x1, int y1, int x2, int y2, int cropOffsetX, int cropOffsetY,
                       int origWidth, int origHeight, double scaleFromRaw)
{
    // After this, the difference of two of these values is at most 65536 either way, so the
    // arithmetic here and in Cell stays within an int.
    for (int* value : {&x1, &y1, &x2, &y2, &cropOffsetX, &cropOffsetY, &origWidth, &origHeight})
        clampInt(*value, -farthestPixel, farthestPixel);

    // An artwork size below 1 stands for untrimmed art, and the cell's own size is used.
    cells.emplace_back(x1, y1, x2, y2, cropOffsetX, cropOffsetY,
                       origWidth < 1 ? x2 - x1 : origWidth, origHeight < 1 ? y2 - y1 : origHeight,
                       scaleFromRaw);
}

void ImageMap::addFullImageCell()
{
    const int w = graphic ? roundToInt(graphic->getWidth()) : width;
    const int h = graphic ? roundToInt(graphic->getHeight()) : height;
    addCell(0, 0, w, h, 0, 0, w, h, 1);
}

// The pointer is into the vector, so adding a cell can invalidate it; don't keep it across
// addCell.
const Cell* ImageMap::getCell(int index) const
{
    return index >= 0 && index < getNumCells() ? &cells[index] : nullptr;
}

int ImageMap::getCellWidth() const
{
    const Cell* cell = getCell(currentCell);
    return cell ? cell->origWidth : 0;
}

int ImageMap::getCellHeight() const
{
    const Cell* cell = getCell(currentCell);
    return cell ? cell->origHeight : 0;
}

int ImageMap::getCellVisualWidth() const
{
    const Cell* cell = getCell(currentCell);
    return cell ? cell->visualWidth : 0;
}

int ImageMap::getCellVisualHeight() const
{
    const Cell* cell = getCell(currentCell);
    return cell ? cell->visualHeight : 0;
}

// The helper measures the cell by drawing it through the callback, onto a temporary graphic made
// for this call. The helper is not called when there is no such graphic or no drawable cell, which
// leaves the box untouched.
bool ImageMap::getCellNaturalExtents(int& x1, int& y1, int& x2, int& y2)
{
    const std::unique_ptr<KGraphic> target = KTSL::createKGraphic();
    return target && drawableCell() &&
           widenByNaturalExtents(
               *target, [this](const Matrix2d& m) { blitAlphaRectCellSourceFxFMat(m); }, x1, y1, x2,
               y2);
}

// A colour set while the picture is unloaded is lost, so it has to be set after loading.
void ImageMap::setBlitColour(float r, float g, float b, float a)
{
    if (graphic)
        graphic->setBlitColor(r, g, b, a);
}

void ImageMap::setNormalBlending()
{
    if (graphic)
        graphic->setAlphaMode(1);
}

void ImageMap::setAdditiveBlending()
{
    if (graphic)
        graphic->setAlphaMode(0);
}

void ImageMap::setMultiplyBlending()
{
    if (graphic)
        graphic->setAlphaMode(5);
}

void ImageMap::setTextureWrapNormal()
{
    if (graphic)
        graphic->allowTextureWrap(0);
}

void ImageMap::setTextureWrapRepeat()
{
    if (graphic)
        graphic->allowTextureWrap(1);
}

void ImageMap::setClip(bool on, int left, int top, int right, int bottom)
{
    if (on)
        clip = {left, top, right, bottom};
    else
        clip.reset();
}

}
