#pragma once

#include "world/NamedElements.h"
#include "world/elements/ElementDefinedArea.h"

// The defined areas of one level. Look-ups return null for an unknown index or name.
class DefinedAreaEngine {
public:
    using AreaPtr = std::shared_ptr<ElementDefinedArea>;

    void addDefinedArea(const AreaPtr& area) { areas.add(area); }
    int getNumAreas() const { return areas.size(); }
    AreaPtr getDefinedArea(int i) const { return areas.get(i); }
    AreaPtr getDefinedArea(const std::string& name) const { return areas.get(name); }
    bool entityNameExists(const std::string& name) const { return areas.get(name) != nullptr; }

private:
    NamedElements<ElementDefinedArea> areas;
};
