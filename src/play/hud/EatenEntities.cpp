/*
 * Tallies meals by kind. The first meal of a kind appends an entry with a display copy, and later
 * ones only raise its count. The copy is cloned from the definition found by name, so the eaten
 * entity itself is not kept.
 */
#include "play/hud/EatenEntities.h"

#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"

#include <algorithm>

std::shared_ptr<ElementEntity> copyForDisplay(const ElementEntity& entity)
{
    const ElementEntity* definition =
        ElementEntityDefs::instance().getDefRawPointer(entity.getName());
    if (!definition)
        return nullptr;

    const std::shared_ptr<ElementEntity> copy = definition->cloneEntity();
    copy->initializeAnimatingEntity();
    return copy;
}

void EntityNum::updateAnim()
{
    rocking.update();
    entity->playDefaultDrawToScreenAnim();
    entity->updateAnimOrWavyImage(true);
}

void EatenEntities::addEntity(const ElementEntity& eaten)
{
    const int kind = eaten.getEatenEntityIndex();
    // The kinds 3, 5, 3 give an entry for 3 with count 2, then one for 5 with count 1.
    const auto found = std::ranges::find(entries, kind, &EntityNum::eatenEntityIndex);
    if (found != entries.end())
        ++found->count;
    else if (std::shared_ptr<ElementEntity> copy = copyForDisplay(eaten))
        entries.push_back({std::move(copy), kind, 1});
}

const EntityNum* EatenEntities::getEntityNumByIndex(int i) const
{
    // The pointer leads into the vector, so a new kind or a clear can make it invalid.
    return i >= 0 && i < size() ? &entries[i] : nullptr;
}

std::vector<EatenCount> EatenEntities::getCounts() const
{
    std::vector<EatenCount> counts;
    for (const EntityNum& entry : entries)
        counts.push_back({entry.eatenEntityIndex, entry.count});
    return counts;
}
