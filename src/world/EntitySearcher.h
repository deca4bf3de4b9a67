#pragma once

class Element;
class LevelEntity;

// Searches a level on behalf of an entity, and decides which others count. The controllers
// implement it. Its functions must not start another search.
class EntitySearcher {
public:
    virtual LevelEntity* getEntity() const = 0;
    virtual double getMaxSpeed() const = 0; // in widths of the entity a second
    virtual bool affectEntity(LevelEntity& candidate) = 0;
    virtual bool affectElement(Element& candidate) = 0; // of any kind, as an obstacle

protected:
    ~EntitySearcher() = default;
};
