#pragma once

#include "world/elements/Element.h"

// An element without a picture: an upright box around a position. The quadtree files it by the box,
// and the level editor uses the box as its handle. What the element represents may be larger.
class BoxElement : public Element {
public:
    BGUI::Vector2d getPos() const override { return pos; }
    void setPos(const BGUI::Vector2d& newPos) override { pos = newPos; }
    double getAngle() const override { return 0; }
    double getWidth() const override { return width; }
    double getHeight() const override { return height; }
    virtual void setWidth(double newWidth) { width = newWidth; }
    void setHeight(double newHeight) { height = newHeight; }
    void scaleFromCurrent(double factor) override;

    double getExtentX1() const override { return pos.x - width / 2; }
    double getExtentX2() const override { return pos.x + width / 2; }
    double getExtentY1() const override { return pos.y - height / 2; }
    double getExtentY2() const override { return pos.y + height / 2; }

    void update() override {}

protected:
    BoxElement() = default;
    explicit BoxElement(double side) : width(side), height(side) {}

    // Position and size, the same in every record.
    void readBox(const BGUI::XmlElement& element);
    void writeBox(BGUI::XmlElement& element) const;
    void readBox(BGUI::BinaryFile& file);
    void writeBox(BGUI::BinaryFile& file) const;

    void drawBox(const SpriteToScreen& mapping, double alpha) const; // in grey

    BGUI::Vector2d pos;

private:
    double width = 50;
    double height = 50;
};
