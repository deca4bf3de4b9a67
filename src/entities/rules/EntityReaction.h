#pragma once

#include "entities/control/TargetRule.h"

// One rule of an entity: what it does when it touches an entity that the rule selects.
struct EntityReaction : TargetRule {
    enum EFFECT : int { none, slide, eat, damage, destroySelf, damageDestroySelf, effectCount };

    EFFECT effect = none;
    bool damageTurnsDeadly = false; // in a deadly level the effect `damage` becomes `eat`
};
