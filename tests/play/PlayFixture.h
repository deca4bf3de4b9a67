#pragma once

#include "core/text/StringTable.h"
#include "core/text/Text.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "support/Labels.h"
#include "support/Play.h"
#include "support/TestLevel.h"
#include "world/elements/ElementPath.h"

#include <gtest/gtest.h>

using support::labelsIn;

// A game and the small levels that the tests of play share.
class PlayFixture : public testing::Test {
protected:
    static constexpr BGUI::Vector2d start = {0, 500};
    static constexpr BGUI::Vector2d foodPos = {200, 500};
    static constexpr double startArea = 2000;
    static constexpr double foodArea = 800;
    static constexpr const char* food = "fish_base"; // stays where it is
    static constexpr const char* hunter = "greatwhiteshark_pac1";

    // A built-in level, whose files a test may replace. Only built-in levels show a timer.
    static constexpr const char* listedLevel = "ducky1";

    explicit PlayFixture(const support::Device& device = support::tablet) : game(device) {}

    // Open water with a start, which no meal is enough to win.
    static Level& addPond(support::TestLevel& level, const std::string& name, double metres = 0.01)
    {
        Level& pond = level.addSubLevel(name, metres);
        pond.growthRate = 0.5;
        level.addStart(start, startArea);
        return pond;
    }

    // The level "pond": one fish to the right of the start.
    static void writePond(double triggerArea = 100000)
    {
        support::TestLevel level("pond");
        addPond(level, "pond1a").triggerArea = triggerArea;
        level.addEntity(food, foodPos, foodArea);
        level.save();
    }

    // The level "river": the first fish leads on to a second sub-level at half the scale.
    static constexpr double riverGoal = 2300; // the area that leads on
    // Returns the position in the second sub-level of a point of the first.
    static BGUI::Vector2d moved(const BGUI::Vector2d& point)
    {
        return point / 2 + BGUI::Vector2d(100, 400);
    }
    static void writeRiver()
    {
        support::TestLevel level("river");
        Level& first = addPond(level, "river1a");
        first.triggerArea = riverGoal;
        first.setPosOnNextMulti(moved({0, 0}));
        level.addEntity(food, foodPos, foodArea);
        level.addEntity(food, {-300, 700}, 8000).setScriptableName("large");
        addPond(level, "river1b", 0.02);
        level.addEntity(food, {900, 900}, 100);
        level.save();
    }

    static std::shared_ptr<ElementPath> pathBetween(const BGUI::Vector2d& from,
                                                    const BGUI::Vector2d& to)
    {
        const auto path = std::make_shared<ElementPath>();
        path->getPath().addPoint({from});
        path->getPath().addPoint({to});
        path->getPath().segmentPath();
        return path;
    }

    void startPond()
    {
        writePond();
        ASSERT_TRUE(game.startLevel("pond"));
    }

    void startRiver()
    {
        writeRiver();
        ASSERT_TRUE(game.startLevel("river"));
    }

    bool eatFood(const BGUI::Vector2d& pos = foodPos)
    {
        const int before = countMeals();
        game.touchWorld(pos);
        return game.waitUntil([&] { return countMeals() > before; });
    }

    static Particle& addParticle(ParticleEngine& engine, const BGUI::Vector2d& pos)
    {
        Particle& particle = *engine.popInactive();
        particle.setParticleType(ParticleType::drop);
        particle.pos = pos;
        particle.lifetime = 1;
        engine.pushActive(&particle);
        return particle;
    }

    // Reports a meal of that definition, from which the player does not grow.
    void reportMeal(const char* definition, int player = 0)
    {
        game.window().gooAteEntity(player, ElementEntityDefs::instance().getDef(definition));
    }

    int countMeals()
    {
        int meals = 0;
        for (const EntityNum& entry : game.window().getEatenEntities())
            meals += entry.count;
        return meals;
    }

    void pause()
    {
        game.key(host::Key::escape);
        ASSERT_TRUE(game.waitFor(ScreenName::gamePaused, 1));
    }

    BGUI::Window& display(const char* name) { return *game.window().getChild(name); }

    // Draws a frame, and returns the number of corners of all its pictures.
    std::size_t countCorners()
    {
        game.draw();
        return game.headless.engine.queue().vertices().size();
    }

    // Returns the mean red of an area of the frame last drawn, from 0 to 255.
    double redIn(const BGUI::ClipRect& area)
    {
        const std::vector<support::Pixel> pixels = game.pixelsIn(area);
        double sum = 0;
        for (const support::Pixel& pixel : pixels)
            sum += pixel[0];
        return sum / double(pixels.size());
    }

    static std::string text(const char* key)
    {
        return BGUI::StringTable::instance().getString(key);
    }

    support::Play game;
};
