/*
 * Fills the shared registry with the catalogue, so that a test can place creatures by name in open
 * water, remove them again and pick definitions by a condition.
 */
#pragma once

#include "ai/Sea.h"
#include "catalogue/Catalogue.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "graphics/skeleton/AnimationSlots.h"

// Open water for the game's own definitions.
class CatalogueSea : public Sea {
protected:
    using Condition = std::function<bool(const ElementEntity&)>;

    CatalogueSea()
    {
        buildCatalogue(defs);
        Options::instance().setControlMethod(Options::joystick);
    }

    Entity place(const std::string& name, const Vector2d& pos, double width)
    {
        return pond->add(*defs.getDefs().at(name), pos, width);
    }

    // Makes room for the next ones.
    void remove(std::initializer_list<Entity> entities)
    {
        for (const Entity& entity : entities)
            entity->removeSelf();
        // The entities are taken out first and the sea is stepped once afterwards, for all of them
        // together.
        step();
    }

    // Returns the names of the definitions that satisfy the condition. An empty result is a
    // failure, because a loop over it would pass without testing anybody.
    std::vector<std::string> definitionsThat(const Condition& condition) const
    {
        std::vector<std::string> names;
        for (const auto& [name, definition] : defs.getDefs())
            if (condition(*definition))
                names.push_back(name);
        EXPECT_FALSE(names.empty()) << "there is nobody to test";
        return names;
    }

    // Whether eating it is counted. Players and shots aren't meals.
    static bool isMeal(const ElementEntity& entity) { return entity.getEatenEntityIndex() >= 0; }

    static bool flies(const ElementEntity& entity)
    {
        return entity.getMoveAnimSlot() == AnimationSlot::fly;
    }

    ElementEntityDefs& defs = ElementEntityDefs::instance();
};
