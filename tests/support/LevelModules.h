/*
 * Fills the global levelServices with one object that answers for three interfaces, plus a factory
 * that makes a new Water on request. Drawing calls append a short word to the shared list of
 * passes, so a test can compare the order of a whole frame, while lookups by name are answered
 * from a map that the test may change. The object has to outlive any level that still uses the
 * services, because levelServices is given its address.
 */
#pragma once

#include "support/LevelStandIns.h"
#include "world/EntityDefinitions.h"
#include "world/LevelServices.h"
#include "world/LevelWater.h"
#include "world/PlaySession.h"
#include "world/ScriptableNames.h"

#include <map>
#include <string>
#include <vector>

namespace support {

// Small stand-ins for the modules above the world, in their places while it lives. They write down what
// a level asks of them.
class LevelModules : EntityDefinitions, ScriptableNames, PlaySession {
public:
    LevelModules()
    {
        // The list is static and outlives the object, so the words of an earlier test would
        // otherwise still be in it.
        passes.clear();
        levelServices = {this, this, this, [] { return std::unique_ptr<LevelWater>(new Water); }};
    }
    // Empties the services instead of putting back what was there before, so only one of these can
    // be in use at a time.
    ~LevelModules() { levelServices = {}; }
    LevelModules(const LevelModules&) = delete;
    LevelModules& operator=(const LevelModules&) = delete;

    struct Water : LevelWater {
        void addElementWater(const ElementWater&, Level&) override { ++pools; }
        void clearPools() override { pools = 0; }
        void deactivateVisuals() override { hasVisuals = false; }
        double getHorizonY(const BGUI::Matrix2d&, const TransferLevelInfo&) const override
        {
            return horizonY;
        }
        void drawSky(const SpriteToScreen&, const TransferLevelInfo&) override { pass("sky"); }
        void drawFarBack(const SpriteToScreen&, const TransferLevelInfo&) override { pass("far"); }
        void drawBack(const SpriteToScreen&, const TransferLevelInfo&) override { pass("back"); }
        void drawParticles(const SpriteToScreen&) override { pass("drops"); }
        void drawFront(const SpriteToScreen&, const TransferLevelInfo&) override { pass("front"); }

        int pools = 0;
        bool hasVisuals = true;
        double horizonY = 0;
    };

    // What was drawn between the layers, in order. Elements may add themselves.
    static inline std::vector<std::string> passes;
    static void pass(const std::string& name) { passes.push_back(name); }

    std::map<std::string, std::shared_ptr<Fish>> kinds = {
        {"herring", std::make_shared<Fish>("herring")}};
    // Weak, so that noting an entity doesn't keep it alive; the entry of one that has gone stays,
    // and locks to null.
    std::vector<std::weak_ptr<LevelEntity>> offeredToScripts;

private:
    // Hands out the map's own fish, not a clone; an unknown name gives null.
    std::shared_ptr<LevelEntity> findDefinition(const std::string& name) const override
    {
        const auto kind = kinds.find(name);
        return kind != kinds.end() ? kind->second : nullptr;
    }
    std::shared_ptr<LevelEntity> createPlainEntity() const override
    {
        return std::make_shared<Fish>();
    }

    void addIfRequired(const std::shared_ptr<LevelEntity>& entity) override
    {
        offeredToScripts.push_back(entity);
    }

    void drawTutArrows(const SpriteToScreen&) override { pass("arrows"); }
    void drawParticles(const SpriteToScreen&) override { pass("particles"); }
    BGUI::Colour getLevelAverageBackgroundColour(const std::string&) const override
    {
        return {0.5, 0.5, 0.5, 1};
    }
    bool isReallySlowUpdateLevel(const std::string& level) const override
    {
        return level == "slow";
    }
    bool isReallyReallySlowUpdateLevel(const std::string&) const override { return false; }
};

}
