#pragma once

#include "core/math/Colour.h"
#include "core/math/Vector2d.h"
#include "graphics/skeleton/AnimationSlots.h"
#include "graphics/skeleton/KeyFrames.h"

#include <array>

// Top left, top right, bottom left, bottom right.
using CornerColours = std::array<BGUI::Colour, 4>;

// The tint and the size of a cell at one moment of an animation.
struct CellAnimationFrame {
    float time = 0;
    BGUI::Colour colour; // multiplies the corners
    CornerColours corners;
    BGUI::Vector2df scale = {1, 1};

    static constexpr bool canCapEnds = false;
    static constexpr std::size_t bytes = 80; // in a binary file
    void readXML(BGUI::XmlElement& element);
    void writeXML(BGUI::XmlElement& element) const;
    void readBinary(BGUI::BinaryFile& file);
    void writeBinary(BGUI::BinaryFile& file) const;
};

// The tint and scale of one cell in one animation of its skeleton.
class CellAnimation : public KeyFrames<CellAnimationFrame> {
public:
    static constexpr const char* xmlName = "cellanim";

    CellAnimationFrame* getCellAnimationFrame(float time) { return getNearestFrame(time); }

    // Without frames these return white and a scale of 1.
    BGUI::Vector2df getScaleAtTime(float time) const;
    CornerColours getCornerColoursAtTime(float time) const;
};

using CellAnimations = AnimationSlots<CellAnimation>;
