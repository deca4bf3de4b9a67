#pragma once

#include "world/NamedElements.h"
#include "world/elements/ElementPath.h"

// The paths of one level. Look-ups return null for an unknown index or name.
class PathEngine {
public:
    using PathPtr = std::shared_ptr<ElementPath>;

    void addPath(const PathPtr& path) { paths.add(path); }
    int getNumPaths() const { return paths.size(); }
    PathPtr getPath(int i) const { return paths.get(i); }
    PathPtr getPath(const std::string& name) const { return paths.get(name); }

private:
    NamedElements<ElementPath> paths;
};
