/*
 * Keeps category names in a list whose indices are the category numbers, and finds them by linear
 * search.
 */
#include "entities/definitions/EntityAICategories.h"

#include <algorithm>

int EntityAICategories::addCategory(const std::string& name)
{
    // Names are only appended, so a number once given stays valid.
    names.push_back(name);
    return static_cast<int>(names.size()) - 1;
}

int EntityAICategories::addCategoryIfNeeded(const std::string& name)
{
    const int category = getCategoryFromName(name);
    return category != noCategory ? category : addCategory(name);
}

int EntityAICategories::getCategoryFromName(const std::string& name) const
{
    const auto found = std::ranges::find(names, name);
    return found != names.end() ? static_cast<int>(found - names.begin()) : noCategory;
}
