#pragma once

#include "entities/control/TargetRule.h"
#include "world/EntitySearcher.h"

#include <memory>
#include <string>
#include <vector>

namespace BGUI {
class DEvent;
class XmlElement;
}
class ElementEntity;
class Level;

// A target rule of a controller: says whether to react to the entities that it selects.
struct AffectEntity : TargetRule {
    bool affect = true;

    void readXML(bool timeAttack, const BGUI::XmlElement& element);
};

// One behaviour of an entity, such as hunting or fleeing. In every frame the entity calls `update`
// and `getPriority` on each of its controllers, and lets the one with the highest priority above 0
// steer. A sole controller isn't asked for its priority and always steers.
//
// An entity is in "first mode" while its active controller has the `first` flag. All its
// controllers then use their first priority and first affect distance.
class EntityController : public EntitySearcher {
public:
    enum class Type {
        attack,
        avoid,
        evade,
        player,
        moveDirection,
        pathFollow,
        avoidWater,
        randomArea,
        continueDirection,
    };

    virtual ~EntityController() = default;

    virtual Type getType() const = 0;
    virtual std::shared_ptr<EntityController> clone() const = 0; // follow it with setEntity

    void setEntity(ElementEntity* controlled) { entity = controlled; }
    LevelEntity* getEntity() const override;
    void setLevel(Level* newLevel) { level = newLevel; }
    Level* getLevel() const { return level; }

    // Called by the entity when it is set up in a level.
    virtual void initPostLoadVars(bool editing) {}
    virtual void postAddElement() {}
    virtual void setNeededImages() {}

    // Called by the entity in every frame. `update` runs `updateSelf` when it is due; `active` is
    // the entity's active controller or null. Only the active controller gets `doControl`.
    void update(bool entityInFirstMode, const EntityController* active);
    virtual double getPriority() const { return priority; }
    virtual void becomeActive() {}
    virtual void doControl() {}

    // Asked of the active controller.
    virtual bool allowAvoid() const { return true; }
    virtual ElementEntity* getAttackingEntity() const { return nullptr; }
    bool isAttackingEntity(const ElementEntity* other) const
    {
        return other && other == getAttackingEntity();
    }

    // Only the player's controller responds to these.
    virtual void touchEvent(const BGUI::DEvent& event) {}
    virtual void resetControls() {}
    virtual void addBoostPower(double amount) {}
    virtual double getJumpGravityDelayTime() const { return 0; }

    // Target rules. They match by name only after setAICategoriesFromStrings has run.
    void addAffectEntity(AffectEntity rule) { insertRule(targetRules, std::move(rule)); }
    void addAffectEntity(const std::string& name, int condition = Condition::all);
    void addDontAffectEntity(const std::string& name, int condition = Condition::all);
    void addAffectEntityAll(int condition);
    void addDontAffectEntityAll(int condition);
    const std::vector<AffectEntity>& getTargetRules() const { return targetRules; }
    void setAICategoriesFromStrings();
    bool affectEntity(LevelEntity& candidate) override;
    bool affectElement(Element& candidate) override; // also the walls that stop the entity

    // In widths of the entity per second, and per second squared.
    void setMaxSpeed(double speed) { maxSpeed = speed; }
    double getMaxSpeed() const override { return maxSpeed; }
    void setAccel(double acceleration) { accel = acceleration; }
    double getAccel() const { return accel; }

    void setFirst(bool on) { first = on; }
    bool isFirst() const { return first; }

    // These four ignore a negative value.
    void setPriority(double value) { setUnlessNegative(priority, value); }
    void setFirstPriority(double value) { setUnlessNegative(firstPriority, value); }
    void setAffectDist(double value) { setUnlessNegative(affectDist, value); }
    void setFirstAffectDist(double value) { setUnlessNegative(firstAffectDist, value); }

    // The settings as they were made, whatever the mode.
    double getNormalPriority() const { return priority; }
    double getFirstPriority() const { return firstPriority; }
    double getAffectDist() const { return affectDist; }
    double getFirstAffectDist() const { return firstAffectDist; }

    // A different reach while this controller is the active one.
    void setCurrentAffectDist(bool on, double distance);

    double getEffectivePriority() const { return firstMode ? firstPriority : priority; }
    double getEffectiveAffectDistance(const EntityController* active) const;

    // Seconds between two calls of `updateSelf`. The next `update` makes one at once.
    void setUpdatePeriodBounds(double minimum, double maximum);
    double getUpdatePeriod() const { return updatePeriod; }

protected:
    // The values hold both in and out of first mode.
    explicit EntityController(double defaultPriority = 0, double defaultAffectDist = 0);
    EntityController(const EntityController&) = default;
    EntityController& operator=(const EntityController&) = delete;

    // Looks at the world. It runs only a few times per second, because searches are costly.
    virtual void updateSelf(const EntityController* active) {}

    ElementEntity* entity = nullptr; // owns this
    Level* level = nullptr;

private:
    static void setUnlessNegative(double& setting, double value)
    {
        if (value >= 0)
            setting = value;
    }
    void calcNewUpdatePeriod();

    double minUpdatePeriod = 0.15; // seconds, as the next three
    double maxUpdatePeriod = 0.25;
    double updatePeriod = 0.2;
    double timeSinceUpdate = 0;

    double maxSpeed = 2;
    double accel = 10;
    double priority;
    double firstPriority;

    // A search radius in world units, or a look-ahead factor for the avoiding controllers.
    double affectDist;
    double firstAffectDist;
    bool useCurrentAffectDist = false;
    double currentAffectDist = 0;

    bool first = false;
    bool firstMode = false; // as last given to `update`
    std::vector<AffectEntity> targetRules;
};
