#pragma once

#include "world/LevelEntity.h"
#include "world/Quadtree.h"

#include <memory>

namespace support {

// An element that is nothing but a square somewhere, and knows its quadtree node.
template <class Base>
class SquareElement : public Base {
public:
    BGUI::Vector2d getPos() const override { return pos; }
    void setPos(const BGUI::Vector2d& newPos) override { pos = newPos; }
    double getAngle() const override { return 0; }
    double getWidth() const override { return side; }
    double getHeight() const override { return side; }
    double getExtentX1() const override { return pos.x - side / 2; }
    double getExtentX2() const override { return pos.x + side / 2; }
    double getExtentY1() const override { return pos.y - side / 2; }
    double getExtentY2() const override { return pos.y + side / 2; }
    double getDiameter() const override { return side; }
    bool getRemoveFromEngine() const override { return isLeaving; }
    void clearReferences() override { ++timesCleared; }
    void setQuadtree(Quadtree* newNode) override { node = newNode; }
    Quadtree* getQuadtree() const override { return node; }
    void update() override { ++timesUpdated; }
    void draw(const SpriteToScreen&) override { ++timesDrawn; }

    BGUI::Vector2d pos;
    double side = 10;
    bool isLeaving = false;
    Quadtree* node = nullptr;
    int timesCleared = 0;
    int timesUpdated = 0;
    int timesDrawn = 0;
};

class Stone : public SquareElement<Element> {
public:
    ElementType getElementType() const override { return ElementType::wall; }
    std::shared_ptr<Element> clone() const override { return std::make_shared<Stone>(*this); }
};

// A creature whose every answer is a field.
class Fish : public SquareElement<LevelEntity> {
public:
    std::shared_ptr<Element> clone() const override { return std::make_shared<Fish>(*this); }

    double getActualArea() const override { return area; }
    bool isDead() const override { return dead; }
    bool getBeingEaten() const override { return beingEaten; }
    bool hasEntityEmitter() const override { return emitter; }
    bool recentlyEmitted() const override { return justEmitted; }
    double getOutOfBoundsFor() const override { return outOfBoundsFor; }
    int getTransferLevels() const override { return transferLevels; }

    double area = 100;
    bool dead = false;
    bool beingEaten = false;
    bool emitter = false;
    bool justEmitted = false;
    double outOfBoundsFor = 0;
    int transferLevels = 0;
};

template <class Kind>
std::shared_ptr<Kind> place(Quadtree& tree, const BGUI::Vector2d& pos, double side = 10)
{
    const auto element = std::make_shared<Kind>();
    element->pos = pos;
    element->side = side;
    tree.addElement(element);
    return element;
}

}
