#pragma once

#include "core/Singleton.h"

#include <string>
#include <vector>

// The names of the AI categories; a category's number is its index. Rules name their targets, and
// are resolved to numbers once the catalogue is complete, so that play only compares integers.
class EntityAICategories : public BGUI::Singleton<EntityAICategories> {
public:
    static constexpr int noCategory = -1;

    int addCategory(const std::string& name); // a new one even when the name is taken
    int addCategoryIfNeeded(const std::string& name);
    int getCategoryFromName(const std::string& name) const; // the first, or noCategory

private:
    friend class BGUI::Singleton<EntityAICategories>;
    EntityAICategories() = default;

    std::vector<std::string> names;
};
