#pragma once

#include "core/math/Vector2d.h"
#include "entities/rules/EntityReaction.h"
#include "world/physics/ContactOutcome.h"

#include <initializer_list>
#include <optional>

class ElementEntity;

// The words in which the tables give reaction rules and controllers.
//
// The first rule that matches decides, and so does the first target of a controller. Body and mouth have
// a list each. A row gives the rules in the order in which they are added, and insertRule finds each
// one its place among those before it:
//
//   - a named target goes to the very front. But without a size it goes behind the rules for the same
//     target, if those stand at the front: so write the rules for one target side by side;
//   - `everyone` goes behind all named targets: with a size in front of the other rules for everyone,
//     without one to the very end.
//
// So a row is best read from its end, and for each target the rules with a size first.
// {eatAllSmaller, mouth(player, damage), mouth(player, none, smaller)} does nothing to a smaller player,
// damages any other player, and eats whatever else is smaller.
namespace catalogue {

// A target is the name of a base, which stands for all its variants too, or one of these.
inline constexpr const char* everyone = nullptr;
inline constexpr const char* player = "player";

// A size describes the other entity.
inline constexpr auto anySize = Condition::all;
inline constexpr auto smaller = Condition::smaller;
inline constexpr auto larger = Condition::larger;
inline constexpr auto notSmaller = Condition::largerEqual;

using enum EntityReaction::EFFECT;

// What an entity does when its body or its mouth touches the target. Without a rule it slides.
struct Rule {
    ContactKind side;
    const char* target;
    EntityReaction::EFFECT effect;
    Condition::Kind size;
    bool turnsDeadly = false;
};
using Rules = std::initializer_list<Rule>;

constexpr Rule body(const char* target, EntityReaction::EFFECT effect,
                    Condition::Kind size = anySize)
{
    return {ContactKind::body, target, effect, size};
}

constexpr Rule mouth(const char* target, EntityReaction::EFFECT effect,
                     Condition::Kind size = anySize)
{
    return {ContactKind::mouth, target, effect, size};
}

// In a deadly level the rule eats instead of damaging. The mark does nothing to other effects.
constexpr Rule deadly(Rule rule)
{
    rule.turnsDeadly = true;
    return rule;
}

// Nothing collides with an entity that lets everyone pass through, but it can still be eaten.
inline constexpr Rule passThrough = body(everyone, none);
inline constexpr Rule blockPlayer = body(player, slide);
inline constexpr Rule blockSmallerPlayer = body(player, slide, smaller);
inline constexpr Rule biteSmallerPlayer = deadly(mouth(player, damage, smaller));
inline constexpr Rule eatAllSmaller = mouth(everyone, eat, smaller);

// Whom a controller hunts, flees or avoids.
struct Target {
    const char* name;
    Condition::Kind size = anySize;
    bool affect = true;
};
using Targets = std::initializer_list<Target>;

constexpr Target except(const char* name)
{
    return {name, anySize, false};
}

inline constexpr Target anyPlayer = {player};
inline constexpr Target smallerPlayer = {player, smaller};
inline constexpr Target largerPlayer = {player, larger};
inline constexpr Target allSmaller = {everyone, smaller};
inline constexpr Target allLarger = {everyone, larger};
inline constexpr Target allNotSmaller = {everyone, notSmaller};

// See ControllerAttack::Weapon for the units. Leave out only optional values, which then keep the
// controller's default.
struct Gun {
    const char* shot; // the name of a variant
    double speed;
    double width;
    std::optional<double> minWidth;
    double period;
    BGUI::Vector2d muzzle;
    double angle;
    std::optional<int> maxShots;
};

enum ControllerKind { attack, evade, avoid, avoidWater, keepDirection, keepHorizontalDirection };

struct Controller {
    struct Extras {
        std::optional<double> reach; // world units; a look-ahead factor for the avoiding kinds
        std::optional<double> priority;
        std::optional<Gun> gun;
    };

    ControllerKind kind;
    Targets targets; // `avoid` avoids walls even without any
    double maxSpeed; // widths per second
    double accel;    // widths per second squared
    Extras extras = {};
};
using Controllers = std::initializer_list<Controller>;

void addRules(ElementEntity& entity, Rules rules);
void addControllers(ElementEntity& entity, Controllers controllers);

}
