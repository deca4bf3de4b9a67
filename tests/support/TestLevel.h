#pragma once

#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "support/RunLua.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"
#include "world/elements/ElementGooStart.h"
#include "world/elements/ElementWater.h"

#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

namespace support {

// Writes the files of a small level of open water, for a test that holds a support::Game:
//
//     support::TestLevel level("pond");
//     level.addSubLevel("pond1a").triggerArea = 3000;
//     level.addStart({0, 500}, 2000);
//     level.addEntity("clownfish_base", {200, 500}, 500);
//     level.save();
//
// The surface is at y = 0. Starts and entities go into the sub-level that was added last.
class TestLevel {
public:
    enum Creature { dolphin, shark, goldfish };

    // It may take the name of a built-in level, and then goes without that level's script.
    explicit TestLevel(const std::string& name) : name(name)
    {
        multiLevel.setEditing(true);
        if (ScriptManager::existing())
            runLua(name + "_multilevelscript = nil");
    }

    Level& addSubLevel(const std::string& subLevelName, double metresPerPixel = 0.01)
    {
        auto engine = std::make_unique<ElementEngine>(nullptr);
        engine->setEditing(true);
        engine->addLayer();

        Level& level = *subLevels.emplace_back(std::make_unique<Level>());
        level.setElementEngine(std::move(engine));
        level.setFilename(subLevelName);
        level.setMeterPerPix(metresPerPixel);
        level.edges = {-2000, -800, 2000, 1500};
        level.sideScroll = true;
        level.setDrawFarBackWaterAfterLayer(-1); // behind its one layer
        level.setDrawBackWaterAfterLayer(-1);
        addWater(level.edges);
        return level;
    }

    // The start is for a single player, unless the caller marks it otherwise.
    ElementGooStart& addStart(const BGUI::Vector2d& pos, double area, Creature creature = shark)
    {
        const auto start = std::make_shared<ElementGooStart>();
        start->setEntityTypeIndex(creature);
        start->setArea(area);
        add(start, pos);
        return *start;
    }

    ElementEntity& addEntity(const std::string& definition, const BGUI::Vector2d& pos, double area)
    {
        const auto entity = makeEntity(definition, area);
        add(entity, pos);
        return *entity;
    }

    // Returns a copy of the definition with that area, in no level.
    static ElementEntity::Pointer makeEntity(const std::string& definition, double area)
    {
        const auto prototype = ElementEntityDefs::instance().getDef(definition);
        if (!prototype)
            throw std::runtime_error("there is no definition " + definition);

        const auto entity = prototype->cloneEntity();
        entity->initializeAnimatingEntity();
        entity->setWidth(entity->areaToWidth(area));
        entity->setAreaFromWidth();
        return entity;
    }

    // Adds any other element, such as a path or a defined area.
    void add(const std::shared_ptr<Element>& element, const BGUI::Vector2d& pos)
    {
        element->setPos(pos);
        element->setDrawPriority(nextPriority++);
        element->calcOtherVars();
        subLevels.back()->getElementEngine()->addElement(element, 0);
    }

    void save()
    {
        for (const std::unique_ptr<Level>& level : subLevels) {
            if (!level->save(level->getFilename()) || !multiLevel.addLevel(level->getFilename()))
                throw std::runtime_error("cannot write the sub-level " + level->getFilename());
            copyEntry(*level, *multiLevel.getLevel(multiLevel.getNumLevels() - 1));
        }
        if (!multiLevel.save(name))
            throw std::runtime_error("cannot write the level " + name);
    }

    const std::string name;
    MultiLevel multiLevel{nullptr}; // for the victory type and the names of script functions

private:
    void addWater(const WorldBox& edges)
    {
        const auto water = std::make_shared<ElementWater>();
        water->setTopLeft({edges.left, 0});
        water->setBottomRight({edges.right, edges.bottom});
        water->setDrawSkyBackground(true);
        water->setSkyHeightWorld(-edges.top);
        water->setDrawWaterBackground(true);
        water->setWaterDepthWorld(edges.bottom);
        water->setWaveSize(0.3);
        water->setDrawBackWater(true);
        water->setDrawFrontWater(true);
        add(water, {0, 0});
    }

    // Copies what the multi-level's file says about a sub-level.
    static void copyEntry(const Level& from, Level& to)
    {
        to.setMeterPerPix(from.getMeterPerPix());
        to.setPosOnNextMulti(from.getPosOnNextMulti());
        to.triggerArea = from.triggerArea;
        to.triggerSpecial = from.triggerSpecial;
        to.goToStart = from.goToStart;
        to.goToStartOnResume = from.goToStartOnResume;
    }

    std::vector<std::unique_ptr<Level>> subLevels;
    int nextPriority = 0;
};

}
