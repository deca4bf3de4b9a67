/*
 * Bends a picture by moving the points of a grid with two sine waves that share one clock,
 * waveTime. The picture, grid size and controls are set first, then initialize builds the grid,
 * updateGrid advances the clock and moves the points, and drawGrid shows them. getWavedPoint holds
 * the wave formula for both the grid and the separate quads. The quads need no initialize, but
 * they use the same clock, so running both updates in one frame speeds up the waves.
 */
#include "entities/look/WavyImage.h"

#include "core/math/RandomNumbers.h"
#include "entities/look/Cells.h"
#include "graphics/images/ImageMap.h"
#include "graphics/images/NaturalExtents.h"
#include "platform/KTSL.h"
#include "platform/drawing/KGraphic.h"

#include <algorithm>

using BGUI::Matrix2d;
using BGUI::Vector2d;
using BGUI::Vector2df;

namespace {

// Units of the wave clock per second. At a frequency of 10 the sine advances about 3 radians per
// second, roughly one swing in two seconds.
constexpr double clockRate = 0.3;

}

// The copied grid still has the original's points, so updateGrid must run after waveTime has its
// own random start. Without a grid in the original, the copy needs initialize as well.
WavyImage::WavyImage(const WavyImage& other)
    : settings(other.settings),
      gridImage(other.gridImage),
      waveTime(BGUI::randomDouble(0, 100))
{
    updateGrid(BGUI::randomDouble0to1());
}

void WavyImage::setImage(const std::string& cellName)
{
    settings.cellPair = findCell(cellName);
}

void WavyImage::setGridSize(int cellsX, int cellsY)
{
    // These counts must be settled before initialize. The grid is created once with them, while
    // updateGrid reads them anew on each call and would address points outside a smaller grid.
    settings.cellsX = cellsX;
    settings.cellsY = cellsY;
}

void WavyImage::setControls(double swayFrequency, double swayAmount, double swayPhasePerRow,
                            double rippleFrequency, double rippleAmount,
                            double ripplePhasePerColumn)
{
    settings.swayFrequency = swayFrequency;
    settings.swayAmount = swayAmount;
    settings.swayPhasePerRow = swayPhasePerRow;
    settings.rippleFrequency = rippleFrequency;
    settings.rippleAmount = rippleAmount;
    settings.ripplePhasePerColumn = ripplePhasePerColumn;
}

const BGUI::Cell* WavyImage::getWavingCell() const
{
    // Every divisor that getWavedPoint takes from the artwork size and the grid counts is checked
    // here, so callers need only test for null.
    const BGUI::ImageMapCellPair* const pair = settings.cellPair;
    const BGUI::Cell* const cell = pair ? pair->imageMap->getCell(pair->cell) : nullptr;
    const bool isUsable = cell && cell->origWidth > 0 && cell->origHeight > 0 &&
                          settings.cellsX > 0 && settings.cellsY > 0;
    return isUsable ? cell : nullptr;
}

void WavyImage::initialize()
{
    // A second call keeps the existing grid. Without a usable picture and grid size nothing is
    // built, and a later call can still succeed.
    if (gridImage || !getWavingCell())
        return;

    gridImage.emplace();
    gridImage->setCell(settings.cellPair);
    gridImage->createGrid(settings.cellsX, settings.cellsY);
    updateGrid(0);
}

Vector2d WavyImage::getWavedPoint(int column, int row, double stillRatio) const
{
    const BGUI::Cell* const cell = getWavingCell();
    if (!cell)
        return {};

    // The grid spans the trimmed cell, and the waves span the full artwork.
    const double u =
        (cell->cropOffsetX + static_cast<double>(cell->visualWidth) * column / settings.cellsX) /
        cell->origWidth;
    const double v =
        (cell->cropOffsetY + static_cast<double>(cell->visualHeight) * row / settings.cellsY) /
        cell->origHeight;
    // Movement fades from the top, where v is 0, to nothing at the still part. With a still ratio
    // of 0.2, v = 0 gives 0.8, v = 0.5 gives 0.3 and v = 0.9 gives 0 rather than a reversed wave.
    const double freedom = std::max(1 - v - stillRatio, 0.0);
    const double sway = std::sin(waveTime * settings.swayFrequency + v * settings.swayPhasePerRow);
    const double ripple =
        std::sin(waveTime * settings.rippleFrequency + u * settings.ripplePhasePerColumn);
    // Subtracting 0.5 puts the origin at the centre of the artwork. With u = 0.5, freedom 0.3,
    // sway amount 0.5 and sway at its peak of 1, the point moves right by 0.15 of the artwork
    // width, before the division by the cell's scale.
    return Vector2d(cell->origWidth * (u - 0.5 + freedom * settings.swayAmount * sway),
                    cell->origHeight * (v - 0.5 + freedom * settings.rippleAmount * ripple)) /
           cell->scaleFromRaw;
}

Vector2d WavyImage::getGridPoint(int column, int row) const
{
    return getWavedPoint(column, row, settings.noEffectRatioY);
}

void WavyImage::updateGrid(double seconds)
{
    if (!gridImage)
        return;

    // The random factor is drawn anew on each call, so pictures with equal settings drift apart.
    // Zero seconds leaves the clock alone and only recomputes the points.
    waveTime += clockRate * seconds * BGUI::randomDouble(0.9, 1.1);
    // Both loops include the upper bound because the grid has one more point than cells each way:
    // 4 cells need 5 points.
    for (int row = 0; row <= settings.cellsY; ++row)
        for (int column = 0; column <= settings.cellsX; ++column) {
            const Vector2df point = getGridPoint(column, row);
            gridImage->setVertexPos(column, row, point.x, point.y);
        }
    gridImage->updateVertexList();
}

void WavyImage::drawGrid(const Matrix2d& toScreen, float opacity)
{
    if (!gridImage || !settings.cellPair)
        return;

    selectCell(*settings.cellPair);
    gridImage->draw(toScreen, opacity);
}

void WavyImage::updateSeperatePieces(double seconds)
{
    waveTime += clockRate * seconds * BGUI::randomDouble(0.99, 1.01);
}

void WavyImage::drawSeperatePieces(const Matrix2d& toScreen) const
{
    const BGUI::Cell* const cell = getWavingCell();
    if (!cell)
        return;

    BGUI::ImageMap& map = selectCell(*settings.cellPair);
    // The divisions are done in float, so a trimmed width of 10 over 4 cells gives source pieces
    // of 2.5 and loses no pixels to rounding.
    const float width = static_cast<float>(cell->visualWidth) / settings.cellsX;
    const float height = static_cast<float>(cell->visualHeight) / settings.cellsY;
    for (int row = 0; row < settings.cellsY; ++row)
        for (int column = 0; column < settings.cellsX; ++column) {
            const float left = cell->x1 + column * width;
            const float top = cell->y1 + row * height;
            // The corners run around the quad: top left, top right, bottom right, bottom left.
            // Neighbouring quads compute their common corners from the same indices, so the pieces
            // meet without gaps.
            const Vector2df a = getWavedPoint(column, row, 0);
            const Vector2df b = getWavedPoint(column + 1, row, 0);
            const Vector2df c = getWavedPoint(column + 1, row + 1, 0);
            const Vector2df d = getWavedPoint(column, row + 1, 0);
            map.blitAlphaQuadFxFMat(left, top, left + width, top + height, toScreen, a.x, a.y, b.x,
                                    b.y, c.x, c.y, d.x, d.y, 1, 1, 1, 1);
        }
}

void WavyImage::countPairUse(BGUI::CellPairCounts& counts) const
{
    if (settings.cellPair)
        ++counts[settings.cellPair];
}

bool WavyImage::getNaturalExtents(int& x1, int& y1, int& x2, int& y2)
{
    // At the default sway frequency of 10, one unit covers 10 radians, more than a full swing of
    // about 6.28.
    constexpr int moments = 20; // of one unit of the wave clock

    initialize();
    const std::unique_ptr<KGraphic> target = KTSL::createKGraphic();
    if (!gridImage || !target)
        return false;

    // Measuring moves the real clock and grid. The clock is put back afterwards, and updateGrid(0)
    // rebuilds the points for it, so the picture shows no jump.
    const double shownTime = waveTime;
    const auto drawEveryMoment = [this](const Matrix2d& toTarget) {
        for (int i = 0; i < moments; ++i) {
            waveTime = static_cast<double>(i) / moments;
            updateGrid(0.01);
            drawGrid(toTarget, 1);
        }
    };
    const bool isMeasured = BGUI::widenByNaturalExtents(*target, drawEveryMoment, x1, y1, x2, y2);
    waveTime = shownTime;
    updateGrid(0);
    return isMeasured;
}
