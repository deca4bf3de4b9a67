#pragma once

#include "core/Singleton.h"
#include "scripting/ScriptBindings.h"
#include "world/LevelServices.h"
#include "world/ScriptableNames.h"

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>

class ElementEntity;
class Level;

// No script can make an entity larger than this; it is wider than any level.
constexpr double largestScriptedArea = 1e10;

// The entities that scripts address by name, and the script functions that act on them. The table
// keeps no entity alive: a freed entity reads as absent, and a function given an absent name does
// nothing and returns its default. It logs a name only if nothing in the level has ever had it.
class ScriptableEntities final : public BGUI::Singleton<ScriptableEntities>,
                                 public ScriptableNames {
public:
    void registerScriptFunctions(lua_State* state);

    // Forgets every name and restarts the numbering of created entities.
    void reset();

    // Enters the entity under its script name, replacing an earlier owner of that name.
    void addIfRequired(const std::shared_ptr<LevelEntity>& entity) override; // if it has a name
    void addEntity(const std::shared_ptr<ElementEntity>& entity);
    void removeEntitiesBelongingToLevel(const Level* level);
    void switchEntityToNewLevelEntity(const ElementEntity& oldEntity,
                                      const std::shared_ptr<ElementEntity>& newEntity);

    std::shared_ptr<ElementEntity> getEntity(const std::string& name) const; // may be null
    bool entityNameExists(const std::string& name) const { return entities.contains(name); }

private:
    friend class BGUI::Singleton<ScriptableEntities>;
    ScriptableEntities() { levelServices.scripts = this; }
    ~ScriptableEntities() { levelServices.scripts = nullptr; }

    template <class Result, class... Arguments>
    void bindToEntity(const char* name, Result (*function)(ElementEntity&, Arguments...));

    std::shared_ptr<ElementEntity> findForScript(const std::string& name);
    std::string luaCreateEntity(const std::string& definitionName, BGUI::Vector2d pos, double angle,
                                BGUI::Vector2d vel, double area, double angularVel,
                                int drawPriority, std::optional<int> transferLevels);
    void luaEatEntity(const std::string& eaterName, const std::string& preyName);
    bool luaWouldEat(const std::string& eaterName, const std::string& preyName);
    void luaDamageEntity(const std::string& attackerName, const std::string& victimName);

    std::map<std::string, std::weak_ptr<ElementEntity>> entities;
    std::set<std::string> knownNames; // also of entities that have gone, and those already logged
    int counter = 0;                  // of the names that "createEntity" has handed out
    std::optional<ScriptBindings> bindings;
};
