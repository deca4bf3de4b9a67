/*
 * Measures one update of a crowded level and relates it to a bare Box2D step over an equally built
 * world. Two Seas are filled from the same random seed: one is stepped through its ElementEngine,
 * while of the other only the physics world is stepped. Before each measured step, swim steers the
 * fish of both. The full step gives the reported time, and the counters add its ratio to the
 * physics and its allocations.
 */
#include "core/time/Timer.h"
#include "graphics/SpriteCamera.h"
#include "profile/Options.h"
#include "support/Allocations.h"
#include "support/CpuSeconds.h"
#include "support/EndServices.h"
#include "support/GameFolders.h"
#include "support/LevelStandIns.h"
#include "support/LogCapture.h"
#include "world/ElementEngine.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementWall.h"

#include <benchmark/benchmark.h>

#include <random>

using BGUI::Vector2d;
using support::Fish;

// One step of a full level, against the physics of the same bodies alone: 2000 elements, of which 300
// swim about in all directions and bump into each other, and 200 are walls.

namespace {

constexpr int elements = 2000;
constexpr int swimmers = 300;
constexpr int walls = 200;
constexpr int layers = 8;
constexpr int characterLayer = 7;
constexpr double reach = 3000; // from the middle, in world units

class Sea {
public:
    Sea()
    {
        for (int i = 0; i < layers; ++i)
            engine.addLayer();
        for (int i = 0; i < swimmers; ++i) {
            const auto fish = std::make_shared<Fish>();
            // Five sizes, from 40 to 200: i = 7 gives 40 + 2 * 40 = 120.
            fish->side = 40 + i % 5 * 40;
            fish->vel.setPolar(300, angle(random));
            add(fish, characterLayer);
            bodies.push_back(fish);
        }
        // One circle definition is shared by all walls.
        const auto rock = std::make_shared<ShapeDefCircle>();
        rock->setRadius(0.5);
        for (int i = 0; i < walls; ++i) {
            const auto wall = std::make_shared<ElementWall>();
            wall->setWidth(150);
            wall->getShapeDefs()->getShapes().push_back(rock);
            add(wall, characterLayer);
        }
        // The remaining 1500 elements are spread over all layers, the characters' layer included.
        for (int i = swimmers + walls; i < elements; ++i)
            add(std::make_shared<ElementDecoration>(), i % layers);
    }

    // Nobody tires or leaves.
    void swim()
    {
        for (const std::shared_ptr<Fish>& fish : bodies) {
            // The position comes from the physics body, because the bare sea's engine is never
            // updated.
            const Vector2d pos = units::toWorld(fish->body->GetPosition());
            // Past the edge, the velocity gets the sign that leads back to the middle: at x = 3100
            // a speed of 200 becomes -200. A fish that is already returning keeps its direction,
            // where a plain negation would turn it outwards again on the next step.
            if (std::abs(pos.x) > reach)
                fish->vel.x = std::copysign(fish->vel.x, -pos.x);
            if (std::abs(pos.y) > reach)
                fish->vel.y = std::copysign(fish->vel.y, -pos.y);
            fish->body->SetLinearVelocity(units::toPhysics(fish->vel));
        }
    }

    ElementEngine engine{nullptr};

private:
    void add(const std::shared_ptr<Element>& element, int layer)
    {
        element->setPos({place(random), place(random)});
        engine.addElement(element, layer);
    }

    // The fixed seed, with the same order of draws in the constructor, gives both seas the same
    // sizes, places and directions.
    std::mt19937 random{5};
    std::uniform_real_distribution<double> place{-reach, reach};
    std::uniform_real_distribution<double> angle{0, 360};
    std::vector<std::shared_ptr<Fish>> bodies;
};

void stepLevel(benchmark::State& state)
{
    const support::LogCapture quiet;
    const support::GameFolders folders;
    Options::instance().setGameWidth(1024);
    Options::instance().setGameHeight(768);
    Sea sea, bare;
    b2World& physics = *bare.engine.getB2World();
    // Without a listener and a filter, Box2D makes no callbacks into the game during the bare
    // step.
    physics.SetContactListener(nullptr);
    physics.SetContactFilter(nullptr);
    const SpriteCamera camera;
    const SpriteCamera* const cameras[] = {&camera};

    const auto step = [&] { sea.engine.update(cameras); };
    const auto stepBare = [&] { physics.Step(BGUI::Timer::fdt, 8, 3); };
    // These steps run before the measurement, so what they allocate and how long they take is not
    // counted.
    for (int i = 0; i < 100; ++i) {
        sea.swim();
        step();
    }

    double whole = 0;
    double physicsOnly = 0;
    long made = 0;
    for (auto _ : state) {
        sea.swim();
        bare.swim();
        // Cleared before the allocation count and the timing start, so neither includes it.
        Fish::collision.ran.clear();
        const long before = support::allocations();
        const double seconds = support::secondsOf(step);
        // Read before the bare step runs, so that its allocations stay out of the count.
        made += support::allocations() - before;
        whole += seconds;
        physicsOnly += support::secondsOf(stepBare);
        // With UseManualTime only this value is reported as the time. The swimming and the bare
        // step don't show in it.
        state.SetIterationTime(seconds);
    }
    state.counters["timesThePhysics"] = whole / physicsOnly;
    state.counters["allocations"] = benchmark::Counter(made, benchmark::Counter::kAvgIterations);
    support::endServices();
}

}

BENCHMARK(stepLevel)->UseManualTime()->Unit(benchmark::kMicrosecond);
