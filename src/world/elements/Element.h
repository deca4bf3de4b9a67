#pragma once

#include "core/math/Placed.h"
#include "graphics/images/ImageMapCellPair.h"
#include "world/WorldBox.h"

#include <memory>
#include <string>

namespace BGUI {
class BinaryFile;
class XmlElement;
}
class b2World;
class LevelEntity;
class Quadtree;
class SpriteToScreen;
struct LevelRecords;

enum class ElementType { entity, decoration, gooStart, position, wall, definedArea, path, water };

// When an element is updated: in every step, in those in which a camera shows it, or never.
enum class UpdateType { always, whenVisible, never };

// Everything that is placed in a layer of a level. Positions and sizes are in world units and
// angles in degrees. y grows downward, so the top of a box is its smaller y.
//
// The quadtree node that files an element owns it, along with any other shared pointer. Elements
// leave a level only when the element engine purges those that are marked for removal, so a plain
// pointer that was gathered during a step stays valid to the end of that step.
class Element : public BGUI::Placed, public std::enable_shared_from_this<Element> {
public:
    virtual ~Element() = default;

    virtual std::string getDebugName() const { return "No Debug Name"; }
    virtual ElementType getElementType() const = 0;
    virtual LevelEntity* asEntity() { return nullptr; } // null unless it is an entity

    virtual void setPos(const BGUI::Vector2d& pos) = 0;
    bool validPos(const BGUI::Vector2d& pos) const; // strictly inside the world's square
    virtual void setAngle(double degrees) {}
    virtual double getWidth() const = 0;
    virtual double getHeight() const = 0;
    virtual void scaleFromCurrent(double factor) {}
    virtual void rotateFromCurrent(double degrees) {}
    virtual void calcOtherVars() {} // recomputes derived values after a change

    // The box around the element. The quadtree files it by the centre and the larger side.
    virtual double getExtentX1() const = 0;
    virtual double getExtentX2() const = 0;
    virtual double getExtentY1() const = 0;
    virtual double getExtentY2() const = 0;
    virtual double getExtentCenterX() const { return getPos().x; }
    virtual double getExtentCenterY() const { return getPos().y; }
    virtual double getExtentBigDim() const;
    WorldBox getExtent() const
    {
        return {getExtentX1(), getExtentY1(), getExtentX2(), getExtentY2()};
    }

    virtual double getDiameter() const; // of the circle around its width and height
    virtual double getRadius() const { return getDiameter() / 2; }
    virtual double getBiggerDim() const;

    // Must not change while the element is in a layer, because removal uses it to find the element.
    virtual UpdateType getUpdateType() const { return UpdateType::always; }
    virtual void update() = 0;
    virtual bool getRemoveFromEngine() const { return false; } // no longer updated, soon gone
    virtual void clearReferences() {} // drops pointers to other objects before it is removed

    // Within a layer the higher priority is drawn later and ends up in front.
    int getDrawPriority() const { return drawPriority; }
    void setDrawPriority(int priority) { drawPriority = priority; }

    // These are called, in this order, when the element joins a level. In the editor elements have
    // no bodies.
    virtual void setb2world(const std::shared_ptr<b2World>& world) {}
    virtual void createB2Body() {}
    virtual void initPostLoadVars(bool editing) {} // the whole level has been loaded
    virtual void postAddElement() {}
    virtual void setNeededImages() {}
    virtual bool setNeededSounds() { return false; } // true if it marked a sound anew
    virtual void initActiveVisualRep() {}            // of entities: the look that they show now

    // The node that files the element. Only those that move keep it, and re-file themselves.
    virtual void setQuadtree(Quadtree* node) {}
    virtual Quadtree* getQuadtree() const { return nullptr; }
    void putInRightQuad();

    virtual void readXML(BGUI::XmlElement& element); // the draw priority, unless it is missing
    virtual void writeXML(BGUI::XmlElement& element) const;
    virtual void readBinary(BGUI::BinaryFile& file, LevelRecords& records) {}
    virtual void writeBinary(BGUI::BinaryFile& file, LevelRecords& records) const {}

    // A sorted layer draws all shadows first, then everything else.
    virtual void draw(const SpriteToScreen& mapping) = 0;
    virtual void drawShadow1(const SpriteToScreen& mapping) {}
    virtual void drawNormal1(const SpriteToScreen& mapping) { draw(mapping); }
    virtual void drawForceBatchShadowBase(const SpriteToScreen& mapping) { draw(mapping); }
    virtual void drawSelected(const SpriteToScreen& mapping) {} // as the level editor marks it

    virtual void countPairUse(BGUI::CellPairCounts& counts) const {}
    virtual void countPairMaxWidth(BGUI::CellPairWidths& widths) const {}

    virtual std::shared_ptr<Element> clone() const = 0; // in no level

protected:
    Element() = default;
    Element(const Element&) = default;
    Element& operator=(const Element&) = default;

private:
    int drawPriority = 0;
};

// The order of drawing. Equal priorities come in any order.
inline bool ElementPointerVisualCmp(const Element* a, const Element* b)
{
    return a->getDrawPriority() < b->getDrawPriority();
}
inline bool ElementVisualCmp(const std::shared_ptr<Element>& a, const std::shared_ptr<Element>& b)
{
    return ElementPointerVisualCmp(a.get(), b.get());
}
