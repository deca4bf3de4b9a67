/*
 * Resolves a rule's category name to the number that matches() compares.
 */
#include "entities/control/TargetRule.h"

#include "entities/definitions/EntityAICategories.h"

void TargetRule::setAICategoryFromString()
{
    if (!all)
        category = EntityAICategories::instance().getCategoryFromName(categoryName);
}
