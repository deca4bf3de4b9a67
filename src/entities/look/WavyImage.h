#pragma once

#include "core/math/Matrix2d.h"
#include "graphics/images/Cell.h"
#include "graphics/images/GridImage.h"
#include "graphics/images/ImageMapCellPair.h"

#include <optional>
#include <string>

// A picture on a grid whose points sway and ripple, for plants and soft creatures. The top moves
// most and the bottom stands still. It neither moves nor draws before initialize.
class WavyImage {
public:
    WavyImage() = default;
    WavyImage(const WavyImage& other); // waves out of step with the original
    WavyImage& operator=(const WavyImage&) = delete;

    void setImage(const std::string& cellName);
    void setGridSize(int cellsX, int cellsY);
    // The amounts are parts of the picture's width and height; the phases are radians across it.
    void setControls(double swayFrequency, double swayAmount, double swayPhasePerRow,
                     double rippleFrequency, double rippleAmount, double ripplePhasePerColumn);
    void setNoEffectRatioY(double ratio) { settings.noEffectRatioY = ratio; } // the still bottom

    void initialize(); // makes the grid, unless there is one
    void update(double seconds) { updateGrid(seconds); }
    void updateGrid(double seconds);
    void draw(const BGUI::Matrix2d& toScreen, float opacity) { drawGrid(toScreen, opacity); }
    void drawGrid(const BGUI::Matrix2d& toScreen, float opacity);

    // The same waves as one quad for each cell, without the still bottom. Entities don't use these.
    void updateSeperatePieces(double seconds);
    void drawSeperatePieces(const BGUI::Matrix2d& toScreen) const;

    BGUI::Vector2d getGridPoint(int column, int row) const; // from the picture's centre
    const BGUI::ImageMapCellPair* getCellPair() const { return settings.cellPair; }
    void countPairUse(BGUI::CellPairCounts& counts) const;

    // Widens the box by every pixel that the waving picture can cover. Returns false, and leaves the
    // box alone, when it can't be measured. Slow: for tools.
    [[nodiscard]] bool getNaturalExtents(int& x1, int& y1, int& x2, int& y2);

private:
    struct Settings {
        const BGUI::ImageMapCellPair* cellPair = nullptr;
        int cellsX = 0;
        int cellsY = 0;
        double swayFrequency = 10;
        double swayAmount = 0.5;
        double swayPhasePerRow = 10;
        double rippleFrequency = 13.1;
        double rippleAmount = 0.01;
        double ripplePhasePerColumn = 10;
        double noEffectRatioY = 0;
    };

    const BGUI::Cell* getWavingCell() const; // null unless there is a picture and a grid size
    BGUI::Vector2d getWavedPoint(int column, int row, double stillRatio) const;

    Settings settings;
    std::optional<BGUI::GridImage> gridImage;
    double waveTime = 0;
};
