#pragma once

#include "entities/definitions/TotalEntitiesEaten.h"
#include "play/hud/Rocking.h"

#include <memory>
#include <vector>

class ElementEntity;

// How many of one kind were eaten, and a creature to show for them.
struct EntityNum {
    std::shared_ptr<ElementEntity> entity; // a copy of the first one's definition; never null
    int eatenEntityIndex = -1;
    int count = 0;
    Rocking rocking;

    void updateAnim(); // rocks and animates the creature
};

// What the players have eaten in one play of a level, in the order of each kind's first meal.
class EatenEntities {
public:
    void addEntity(const ElementEntity& eaten); // skips one that has no definition
    void clear() { entries.clear(); }

    int size() const { return static_cast<int>(entries.size()); }
    const EntityNum* getEntityNumByIndex(int i) const; // null outside the list
    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    std::vector<EatenCount> getCounts() const;

private:
    std::vector<EntityNum> entries;
};

// Returns a new copy of the entity's definition, ready for drawToScreen; null without a definition.
std::shared_ptr<ElementEntity> copyForDisplay(const ElementEntity& entity);
