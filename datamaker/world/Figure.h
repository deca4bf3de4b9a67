#pragma once

#include "datamaker/world/Silhouettes.h"

#include <memory>
#include <vector>

class Skeleton;

namespace datamaker {

// What an entity looks like, measured without a display: by the rules of
// ElementEntity::calcSizeAndCoverage, but from the sheets' pixels. All lengths are art units, and
// points are measured from the entity's position.
class Figure {
public:
    Figure(Silhouettes& silhouettes, const BGUI::ImageMapCellPair& pair);
    Figure(Silhouettes& silhouettes, const std::shared_ptr<Skeleton>& skeleton);

    // Makes room for the movement of a wavy image; the numbers are those of WavyImage.
    void sway(double swayAmount, double rippleAmount, double noEffectRatioY);

    BGUI::Vector2d getCanvas() const { return canvas; }

    // The size of the smallest box that has the position in its middle and contains every pose.
    int getNaturalWidth() const;
    int getNaturalHeight() const;

    Mask paintAtRest() const; // of the natural size

private:
    struct Part {
        const Mask* mask;
        BGUI::Outline hull;   // in the mask's pixels
        double unitsPerPixel; // of the mask
        BGUI::Matrix2d atRest;
    };

    void addPart(Silhouettes& silhouettes, const BGUI::ImageMapCellPair& pair,
                 const BGUI::Matrix2d& atRest);
    void widen(const Part& part, const BGUI::Matrix2d& pose);
    void widen(const BGUI::Vector2d& point);

    std::vector<Part> parts;
    BGUI::Vector2d canvas;
    BGUI::Vector2d reach; // the greatest distance from the position, along each axis
};

// Returns a few convex pieces that cover the solid part of a mask. Thin parts, such as feelers and
// masts, are left out.
std::vector<BGUI::Outline> convexPiecesOf(const Mask& mask);

}
