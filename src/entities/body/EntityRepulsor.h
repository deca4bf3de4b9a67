#pragma once

#include <memory>
#include <vector>

class ElementEntity;
class LevelEntity;

// Pushes an entity away from its close neighbours of the same AI category, so that a school doesn't
// clump. It looks for those neighbours about once a second.
class EntityRepulsor {
public:
    EntityRepulsor();
    EntityRepulsor(const EntityRepulsor& other); // without the neighbours
    EntityRepulsor& operator=(const EntityRepulsor&) = delete;

    void update(ElementEntity& entity);
    void calcCloseEntities(const ElementEntity& entity);
    void runRepulse(ElementEntity& entity) const;

    // The push starts at the larger distance between centres and is full at the smaller one.
    static double getMaxRepulseDist(const ElementEntity& entity);
    static double getMinRepulseDist(const ElementEntity& entity);

private:
    double timeToNextScan; // seconds
    std::vector<std::weak_ptr<LevelEntity>> closeEntities;
};
