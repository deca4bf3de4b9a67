/*
 * Converts size conditions to and from their names and compares two entities by their actual
 * areas.
 */
#include "entities/control/Condition.h"

#include "world/elements/LevelEntity.h"

#include <algorithm>
#include <array>

namespace {

// Indexed by Kind, so the order has to follow the enum: "larger" is at 4, the value of
// Condition::larger.
constexpr std::array names = {"none", "all", "smaller", "smallerequal", "larger", "largerequal"};

}

bool Condition::conditionMet(int condition, const LevelEntity& own, const LevelEntity& other)
{
    return conditionMet(condition, own.getActualArea(), other.getActualArea());
}

Condition::Kind Condition::stringToIntCondition(const std::string& name)
{
    const auto found = std::find(names.begin(), names.end(), name);
    return found == names.end() ? none : static_cast<Kind>(found - names.begin());
}

std::string Condition::intToStringCondition(int condition)
{
    return names[condition >= none && condition <= largerEqual ? condition : none];
}
