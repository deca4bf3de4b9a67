#pragma once

#include "core/math/Vector2d.h"
#include "entities/control/EntityController.h"

// Hunts the closest entity that the target rules select, and fires at it when it has a shot.
class ControllerAttack : public EntityController {
public:
    struct Weapon {
        std::string shot;         // name of a definition; empty for none
        double width = 0;         // of the shot, in widths of the shooter
        double minWidth = 20;     // world units
        double speed = 0;         // of the shot
        BGUI::Vector2d muzzle;    // in widths of the shooter: x along its body, y across
        double period = 0;        // least seconds between two shots
        double angle = 15;        // degrees by which a directed shooter may face off its target
        double range = 100000;    // world units
        int maxShotEntities = 10; // alive at once
    };

    ControllerAttack() : EntityController(0.6, 300) {}

    Type getType() const override { return Type::attack; }
    std::shared_ptr<EntityController> clone() const override;
    void setNeededImages() override;
    double getPriority() const override { return target.expired() ? 0 : getEffectivePriority(); }
    void doControl() override;
    bool allowAvoid() const override { return !touchPause; }
    ElementEntity* getAttackingEntity() const override { return target.lock().get(); }

    // Prefers large prey to near prey, and leaves what is not smaller than the hunter.
    void setAffectBiggestEdible(bool on) { affectBiggestEdible = on; }

    const Weapon& getWeapon() const { return weapon; }
    void setWeapon(Weapon newWeapon) { weapon = std::move(newWeapon); }
    void setShot(const std::string& name) { weapon.shot = name; }
    void setShotWidth(double widths) { weapon.width = widths; }
    void setMinSpriteShotWidth(double width) { weapon.minWidth = width; }
    void setShotSpeed(double speed) { weapon.speed = speed; }
    void setShotPos(double x, double y) { weapon.muzzle = {x, y}; }
    void setShotPeriod(double seconds) { weapon.period = seconds; }
    void setShootAngle(double degrees) { weapon.angle = degrees; }
    void setMaxShootDist(double distance) { weapon.range = distance; }
    void setMaxShotEntities(int count) { weapon.maxShotEntities = count; }

private:
    void updateSelf(const EntityController* active) override;
    std::shared_ptr<ElementEntity> findCandidate(double reach);
    bool updateTouchPause(const ElementEntity& prey);
    bool canShootAt(const ElementEntity& prey);
    void shoot(const ElementEntity& prey);
    BGUI::Vector2d getWorldShotPos(const ElementEntity& prey) const;

    Weapon weapon;
    bool affectBiggestEdible = false;

    std::weak_ptr<ElementEntity> target; // weak, because two hunters may chase each other
    double timeSinceShot = 1000;         // seconds; the first shot goes at once
    bool touchPause = false;             // resting after it has touched a fixed target
    double touchPauseTime = 0;           // seconds
    std::vector<std::weak_ptr<ElementEntity>> shots;
    bool markingShot = false; // while setNeededImages runs
};
