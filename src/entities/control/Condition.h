#pragma once

#include <string>

class LevelEntity;

// A size test of one entity against another. It describes the other entity: `smaller` holds when
// the other one has less area than the entity that owns the rule.
struct Condition {
    enum Kind : int { none, all, smaller, smallerEqual, larger, largerEqual };

    // Compares exactly. Returns false for a number that is not a Kind.
    static constexpr bool conditionMet(int condition, double ownArea, double otherArea)
    {
        switch (condition) {
        case all:
            return true;
        case smaller:
            return otherArea < ownArea;
        case smallerEqual:
            return otherArea <= ownArea;
        case larger:
            return otherArea > ownArea;
        case largerEqual:
            return otherArea >= ownArea;
        default:
            return false;
        }
    }
    static bool conditionMet(int condition, const LevelEntity& own, const LevelEntity& other);

    static Kind stringToIntCondition(const std::string& name); // `none` for an unknown name
    static std::string intToStringCondition(int condition);    // "none" for an unknown number
};
