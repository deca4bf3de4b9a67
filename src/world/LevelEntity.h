#pragma once

#include "world/Element.h"

// A creature or an object, as the level sees it: what its searches ask of the entities they meet. The
// room of the entities implements it.
class LevelEntity : public Element {
public:
    ElementType getElementType() const final { return ElementType::entity; }
    LevelEntity* asEntity() final { return this; }
    std::shared_ptr<LevelEntity> sharedEntity()
    {
        return std::static_pointer_cast<LevelEntity>(shared_from_this());
    }

    virtual double getActualArea() const = 0;
    virtual bool isDead() const = 0;
    virtual bool getBeingEaten() const = 0;
    virtual bool hasEntityEmitter() const = 0;    // it makes others and is none itself
    virtual bool recentlyEmitted() const = 0;     // less than 3 seconds ago
    virtual double getOutOfBoundsFor() const = 0; // 0 or less inside the level
    virtual int getTransferLevels() const = 0;    // for how many moves to a next level it is drawn
    virtual void initActiveVisualRep() {}         // its look in play

    double distanceToEntityCountRadius(const LevelEntity& other) const; // between their edges
};

// Whatever searches a level on behalf of an entity, and decides which others count.
class EntitySearcher {
public:
    virtual bool affectEntity(LevelEntity& candidate) = 0;

protected:
    ~EntitySearcher() = default;
};
