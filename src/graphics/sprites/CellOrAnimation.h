#pragma once

#include <string>

// Names what a sprite or a decoration shows, so that it can be stored in level files and edited.
// Setting one name keeps the other.
class CellOrAnimation {
public:
    enum Type { nothing = 0, cellPair = 1, animationDef = 2 };

    void setCellPairName(const std::string& name)
    {
        type = cellPair;
        cellPairName = name;
    }
    void setAnimationDefName(const std::string& name)
    {
        type = animationDef;
        animationDefName = name;
    }

    bool operator==(const CellOrAnimation&) const = default;

    int getType() const { return type; }
    const std::string& getCellPairName() const { return cellPairName; }
    const std::string& getAnimationDefName() const { return animationDefName; }

private:
    Type type = nothing;
    std::string cellPairName;
    std::string animationDefName;
};
