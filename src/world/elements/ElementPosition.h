#pragma once

#include "world/elements/Element.h"

// A bare point, for functions that take an element but use only its position. It is in no level. A
// polygon that is already in world coordinates uses one at the origin as its owner.
class ElementPosition : public Element {
public:
    std::string getDebugName() const override { return "Position"; }
    ElementType getElementType() const override { return ElementType::position; }

    BGUI::Vector2d getPos() const override { return pos; }
    void setPos(const BGUI::Vector2d& newPos) override { pos = newPos; }
    double getAngle() const override { return 0; }
    double getWidth() const override { return 1; }
    double getHeight() const override { return 1; }

    // A box that doesn't follow the position.
    double getExtentX1() const override { return 1; }
    double getExtentX2() const override { return 1; }
    double getExtentY1() const override { return 1; }
    double getExtentY2() const override { return 1; }
    double getExtentBigDim() const override { return 1; }
    double getDiameter() const override { return 2; }

    void update() override {}
    void draw(const SpriteToScreen&) override {}
    std::shared_ptr<Element> clone() const override
    {
        return std::make_shared<ElementPosition>(*this);
    }

private:
    BGUI::Vector2d pos;
};
