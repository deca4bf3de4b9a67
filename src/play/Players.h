#pragma once

#include "play/hud/HelperArrow.h"
#include "world/WorldBox.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

class ControllerZodiDed;
class ElementEntity;
class Level;

// The players' creatures, each with its helper arrow, and the rules that keep two players level
// with each other. A creature is never null, but a move to the next sub-level replaces it.
class Players {
public:
    using Creature = std::shared_ptr<ElementEntity>;

    // Puts new creatures on the sub-level's starts. Returns false if a definition is missing.
    [[nodiscard]] bool create(Level& level, int numPlayers);
    void clear();

    // Makes the creature that player's, with the player's input device, voice and arrow.
    void setZodiDed(int player, const Creature& creature);

    int size() const { return static_cast<int>(creatures.size()); }
    const Creature& operator[](int player) const { return creatures[player]; }
    std::span<const Creature> all() const { return creatures; }
    int indexOf(const ElementEntity* creature) const; // -1 for any other entity
    HelperArrow& getHelperArrow(int player) { return helperArrows[player]; }
    const HelperArrow& getHelperArrow(int player) const { return helperArrows[player]; }

    // Returns null once the creature has been eaten.
    static ControllerZodiDed* getController(const ElementEntity& creature);

    bool isAnyDead() const;
    bool isAnyDestroyed() const;   // dead, but not eaten: only a torpedo does that
    double getLargestArea() const; // of the living and the dead
    std::optional<BGUI::Vector2d> getClosestLivingPos(const BGUI::Vector2d& point) const;

    // Two players share the food, so each grows faster, and the smaller one fastest.
    double getGrowthRate(double levelRate, double eaterArea) const;
    void makeSureTwoPlayersBigAsSingle();

    void updateHelperArrows();

    double singlePlayerArea = 1; // how large one player would be with the meals and hits of both

private:
    std::vector<Creature> creatures;
    std::vector<HelperArrow> helperArrows;
};

// The square that cameras keep in view: its side is the creature's radius.
WorldBox getGooIntersectionExtents(const ElementEntity& creature);

// The box around those squares, and its centre. Both are at (0, 0) for an empty list.
WorldBox getGooIntersectionExtents(std::span<const Players::Creature> creatures);
BGUI::Vector2d getAverageElementPos(std::span<const Players::Creature> creatures);
