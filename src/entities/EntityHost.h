#pragma once

#include "core/math/Vector2d.h"

#include <memory>
#include <optional>
#include <string>

class ElementEntity;
class Level;
class MultiLevel;
class ParticleEngine;

// What entities, their controllers and scripts need of the play window.
class EntityHost {
public:
    // The players' creatures. An entry may be null.
    virtual int getNumZodiDeds() const = 0;
    virtual std::shared_ptr<ElementEntity> getZodiDed(int player) const = 0;
    virtual int getGooIndex(const ElementEntity* creature) const = 0; // -1 for other entities
    virtual BGUI::Vector2d getClosestGooPos(const BGUI::Vector2d& point) const = 0;
    // Returns the point that the creature's helper arrow makes it look at; empty without an arrow.
    virtual std::optional<BGUI::Vector2d> getEyeBallTarget(const ElementEntity& creature) const = 0;

    // The level being played.
    virtual MultiLevel* getMultiLevel() const = 0;    // null before the first level
    virtual bool getEffectDeadly() const = 0;         // marked damage rules eat instead
    virtual bool getOverridePlayerEating() const = 0; // a script stops the players from eating
    virtual bool getDrawAirParticles() const = 0;
    virtual bool getAllowAirControl() const = 0;
    virtual double getGameTime() const = 0; // seconds

    // For scripts.
    virtual void setCheated(bool cheated) = 0;
    virtual void addSpecialEntityEaten() = 0;

    // Growth and damage.
    virtual double getGrowthRate() const = 0;
    virtual double getPlayerGrowthRate(double eaterArea) const = 0;
    virtual double getDifficultyDamageMult() const = 0;
    virtual void setSinglePlayerGrowthTracker(double area) = 0;
    virtual void addSinglePlayerGrowth(double area) = 0;
    virtual void removeSinglePlayerGrowth(const ElementEntity& attacker) = 0;
    virtual void playerTookDamage(double fraction, ElementEntity& player) = 0;
    virtual void gooAteEntity(int player, const std::shared_ptr<ElementEntity>& eaten) = 0;

    virtual ParticleEngine& getParticleEngine() = 0;
    virtual ParticleEngine& getAdditiveParticleEngine() = 0;

    // Called in every update of an entity that could eat a player.
    virtual void addDeadlyWarning(ElementEntity& entity) = 0;

    // Adds a copy of the definition to the level and returns it; null for an unknown definition.
    virtual std::shared_ptr<ElementEntity> shoot(ElementEntity& shooter,
                                                 const std::string& definitionName, Level& level,
                                                 int layer, int drawPriority,
                                                 const BGUI::Vector2d& pos, double angle,
                                                 double width, double speed) = 0;

protected:
    ~EntityHost() = default;
};

// Not owned. Null while there is no play window, as in the tools and in most tests.
inline EntityHost* entityHost = nullptr;
