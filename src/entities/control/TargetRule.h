#pragma once

#include "entities/control/Condition.h"

#include <algorithm>
#include <concepts>
#include <string>
#include <vector>

// Selects entities by category and size. The target rules of controllers and the reaction rules of
// entities derive from it and add their answer. In a list of rules the first match decides.
struct TargetRule {
    bool all = false;         // selects every category
    std::string categoryName; // otherwise the name of a definition or of a shared category
    int category = -1;        // the number of that name; -1 matches nothing
    int condition = Condition::all;

    void setAICategoryFromString(); // once all definitions have been named

    bool matches(int otherCategory, double ownArea, double otherArea) const
    {
        return (all || (category >= 0 && category == otherCategory)) &&
               Condition::conditionMet(condition, ownArea, otherArea);
    }
};

// Inserts a rule so that specific rules tend to come before general ones. This is not a sort: the
// result depends on the order of the calls, and the catalogue relies on exactly this walk.
template <std::derived_from<TargetRule> Rule>
void insertRule(std::vector<Rule>& rules, Rule rule)
{
    const auto staysInFront = [&](const TargetRule& existing) {
        if (rule.all && !existing.all)
            return true;
        const bool sameTarget = rule.all || existing.categoryName == rule.categoryName;
        return sameTarget && rule.condition == Condition::all;
    };
    const auto place = std::find_if_not(rules.begin(), rules.end(), staysInFront);
    rules.insert(place, std::move(rule));
}
