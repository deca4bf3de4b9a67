#pragma once

#include "scripting/ScriptBindings.h"

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class ElementEntity;
class GameWindow;

// The functions through which scripts drive the play window; docs/scripting.md lists them. They
// exist from start-up on. One that needs a level, a player or a camera does nothing while there is
// none.
class GameWindowScripts {
public:
    explicit GameWindowScripts(GameWindow& window);

private:
    using Extents = std::array<double, 4>; // left, top, right, bottom
    using Creatures = std::vector<std::shared_ptr<ElementEntity>>;
    using Suits = std::function<bool(const ElementEntity& player, const ElementEntity& creature)>;

    void bindTips();
    void bindPlayers();
    void bindLevel();
    void bindEffects();
    void bindViews();
    void bindTutArrows();
    void bindTimes();

    std::shared_ptr<ElementEntity> getPlayer(int index) const; // the index is clamped; may be null

    void luaSetTipImage(const std::string& name);
    std::string luaGetPlayerAnimalName(int player) const;
    BGUI::Vector2d luaGetDefinedAreaPoint(const std::string& name) const;
    std::vector<std::string> luaGetEmitters() const;
    bool isSeen(const ElementEntity& entity) const;
    Creatures getCreatures(int player, const Suits& suits) const;
    Creatures getFood(int player) const;
    int luaCountFood(int player, double distance) const;
    std::vector<double> luaFindFood(int player) const;
    bool luaRemoveHunter(int player);
    int luaCountNumEntity(const std::string& definitionName) const;
    Extents luaGetViewExtents(int camera) const;
    Extents luaGetViewExtentsAllCameras() const;
    void luaCreateTutArrow(const std::string& arrowName, const std::string& pathName);

    GameWindow& window; // owns this
    ScriptBindings bindings;
};
