#pragma once

#include "editor/Selection.h"

class SpriteToScreen;

// The level editor's grid, in world units of the current layer.
struct Grid {
    struct Axis {
        int size = 0; // 0 for no lines
        int offset = 0;

        void normalise(); // a size that isn't negative, and an offset within half of it

        // Returns the smallest shift that puts one of two edges on a line.
        double getSnapAdjust(double firstEdge, double secondEdge) const;

        bool operator==(const Axis&) const = default;
    };

    static constexpr int mostDragCopies = 2500;

    Axis x;
    Axis y;
    bool show = false;
    bool snap = false;

    // These two snap whether or not `snap` is set. The second returns the adjusted offset.
    BGUI::Vector2d getGridSnapAdjust(const WorldBox& box) const;
    BGUI::Vector2d snapMove(const Selection& elements, const BGUI::Vector2d& offset) const;

    // Returns where a paint gesture puts copies of an element of that size: one at the start, or rows
    // of them up to the end after a drag that was long in both distance and time.
    std::vector<BGUI::Vector2d> getDragCreationPoints(BGUI::Vector2d start,
                                                      const BGUI::Vector2d& end,
                                                      const BGUI::Vector2d& size,
                                                      double heldSeconds) const;

    void draw(const SpriteToScreen& view) const;

    bool operator==(const Grid&) const = default;
};
