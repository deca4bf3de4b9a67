#pragma once

#include <memory>

class ElementEntity;
class Level;
class MultiLevel;

// No script can make an entity larger than this; it is wider than any level.
constexpr double largestScriptedArea = 1e10;

// The play window, as far as the developer functions and the named entities need it.
class ScriptedPlay {
public:
    // Both are null until the first level is loaded.
    virtual Level* getLevel() const = 0;
    virtual MultiLevel* getMultiLevel() const = 0;

    virtual int getNumZodiDeds() const = 0;
    virtual std::shared_ptr<ElementEntity> getZodiDed(int index) const = 0; // may be null
    virtual void setCheated(bool cheated) = 0;
    virtual void addSpecialEntityEaten() = 0;

protected:
    ~ScriptedPlay() = default;
};
