#pragma once

#include <memory>

class Element;
class ElementEntity;

// Makes an entity heavier while an attacker presses it against another entity, so that it can push
// its way out.
class EntityPinnedDown {
public:
    void update(ElementEntity& entity);
    void newNaturalMass(const ElementEntity& entity); // call when the body has been built

    bool isPinnedDown() const;
    double getMassMultiplier() const { return massMultiplier; }

private:
    struct Touches {
        std::weak_ptr<Element> attacker;
        bool attacked = false;
        bool otherContact = false;
    };

    Touches findTouches(ElementEntity& entity) const;
    void updateMultiplier(bool pinned);

    Touches last;          // of the previous update
    double pinnedTime = 0; // seconds
    double naturalMass = 1;
    double massMultiplier = 1;
};
