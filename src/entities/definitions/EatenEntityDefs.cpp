/*
 * Collects the declared eatable kinds and turns them into a numbered list. Declarations only queue
 * up in two lists; initDefs then makes a kind from each entry of the first list and looks up the
 * entries of the second by name. The lookups and the display list work on the finished kinds, so
 * they find nothing before initDefs has run.
 */
#include "entities/definitions/EatenEntityDefs.h"

#include "entities/ElementEntity.h"
#include "entities/look/WavyImage.h"

#include <algorithm>

void EatenEntityDefs::addAndSetEaten(const std::string& name,
                                     const std::shared_ptr<ElementEntity>& definition)
{
    addAndSetList.push_back({name, definition});
}

void EatenEntityDefs::setEaten(const std::string& name,
                               const std::shared_ptr<ElementEntity>& definition)
{
    setList.push_back({name, definition});
}

bool EatenEntityDefs::nameAlreadyInAddAndSetList(const std::string& name) const
{
    return std::ranges::find(addAndSetList, name, &Declaration::name) != addAndSetList.end();
}

void EatenEntityDefs::initDefs()
{
    for (const auto& [name, definition] : addAndSetList) {
        // The number is taken before the push, so it equals the index that the kind is about to
        // get: 0 for the first.
        definition->setEatenEntityIndex(getNumDefs());
        kinds.push_back(std::make_shared<EatenEntityDef>(definition->cloneEntity(), name));
    }
    // Runs second because it searches the finished kinds; a name without one gives -1.
    for (const auto& [name, definition] : setList)
        definition->setEatenEntityIndex(getIndexFromName(name));
}

std::shared_ptr<EatenEntityDef> EatenEntityDefs::getDef(int index) const
{
    return index >= 0 && index < getNumDefs() ? kinds[index] : nullptr;
}

int EatenEntityDefs::getIndexFromName(const std::string& name) const
{
    const auto found = std::ranges::find(kinds, name, &EatenEntityDef::getName);
    return found != kinds.end() ? static_cast<int>(found - kinds.begin()) : -1;
}

std::vector<std::shared_ptr<ElementEntity>> EatenEntityDefs::getDisplayEntities() const
{
    std::vector<std::shared_ptr<ElementEntity>> entities;
    for (const std::shared_ptr<EatenEntityDef>& kind : kinds)
        entities.push_back(kind->getDef());
    return entities;
}

void EatenEntityDefs::initializeWavyImages()
{
    for (const std::shared_ptr<EatenEntityDef>& kind : kinds)
        if (WavyImage* const image = kind->getDef()->getWavyImage())
            image->initialize();
}
