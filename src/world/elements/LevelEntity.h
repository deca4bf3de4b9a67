#pragma once

#include "world/elements/Element.h"
#include "world/physics/ContactOutcome.h"

class Level;
class ShapeDefs;
class b2Body;

// A creature or an object, as the level sees it. The entities module implements it.
class LevelEntity : public Element {
public:
    ElementType getElementType() const final { return ElementType::entity; }
    LevelEntity* asEntity() final { return this; }
    std::shared_ptr<LevelEntity> sharedEntity()
    {
        return std::static_pointer_cast<LevelEntity>(shared_from_this());
    }

    // A level clones an entity from its definition, and calls these in order around reading its
    // record.
    virtual void initializeAnimatingEntity() = 0;
    virtual void setLevel(Level* level) = 0;
    virtual void initNeverDeadly() = 0;

    // What the searches ask of the entities they meet.
    virtual double getActualArea() const = 0;
    virtual bool isDead() const = 0;
    virtual bool getBeingEaten() const = 0;
    virtual bool hasEntityEmitter() const = 0;    // it only emits other entities
    virtual bool recentlyEmitted() const = 0;     // less than 3 seconds ago
    virtual double getOutOfBoundsFor() const = 0; // 0 or less inside the level
    virtual int getTransferLevels() const = 0;    // for how many moves to a next level it is drawn
    double distanceToEntityCountRadius(const LevelEntity& other) const; // between their edges

    // Contacts. In the outcome, this entity is the first of the pair.
    virtual const ContactOutcome& getContactOutcome(const LevelEntity& other, ContactKind own,
                                                    ContactKind others) const = 0;
    virtual bool isPlayer() const = 0;
    virtual bool getNoWallReaction() const = 0; // no wall stops it
    virtual bool getGoThroughEdge() const = 0;  // the level's edge walls don't stop it
    virtual bool getDestroyOnWallHit() const = 0;
    virtual void destroySelf() = 0;

    // True while its body may overlap a wall, as after growing beside one. Box2D's continuous
    // collision would otherwise hold it in place.
    virtual bool getSkipContinuousCollision() const { return false; }

    // Looking ahead. The shapes are those of its body, in its own widths.
    virtual b2Body* getB2Body() const = 0; // none outside play
    virtual const ShapeDefs& getCollisionShapes() const = 0;
    virtual bool getFlipY() const = 0;
    virtual bool getDirectedTravel() const = 0; // it heads where it points, not where it drifts
    virtual bool wouldEat(const LevelEntity& other) const = 0; // with its mouth

    // The sizes of its kind.
    virtual double widthToArea(double width) const = 0;
    virtual double areaToWidth(double area) const = 0;
};
