#include "ai/placed/PlacedControllerFactory.h"
#include "catalogue/Catalogue.h"
#include "entities/control/ControllerRecords.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "support/Allocations.h"
#include "support/CpuSeconds.h"
#include "support/LogCapture.h"
#include "support/Pond.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <random>

using BGUI::Vector2d;

// One step of a level full of the game's own fish, which wander, keep apart and look out for the
// player, against the physics of the same bodies alone.

namespace {

constexpr int usualCount = 500;
constexpr int inView = 150;
constexpr double usualWidth = 6000; // of the square that the usual count fills
constexpr const char* kinds[] = {"yellow_lab1", "yellow_coral1", "yellow_anemone1"};

// The camera shows as many of the fish whatever their number.
class School {
public:
    explicit School(int count)
        : side(usualWidth * std::sqrt(double(count) / usualCount)),
          pond(side)
    {
        pond.level.edges.bottom = 3 * side;
        pond.flood();
        pond.camera.setPos(centre);
        pond.camera.setZoom(usualWidth * std::sqrt(double(inView) / usualCount / (1024 * 768)));

        std::mt19937 random(5);
        std::uniform_real_distribution<double> place(-side / 2, side / 2), tilt(-60, 60);
        for (int i = 0; i < count; ++i) {
            ElementEntity kind = *ElementEntityDefs::instance().getDef(kinds[i % std::size(kinds)]);
            const auto wander = std::make_shared<ContVarMoveDirection>();
            wander->direction = i % 2 * 180;
            wander->directionVariation = 40;
            wander->changeDirectionMinPeriod = 1;
            wander->changeDirectionMaxPeriod = 3;
            wander->maxSpeed = 1;
            kind.setContVarMoveDirection(wander);
            kind.setAngle(wander->direction + tilt(random));
            kind.setFlipY(i % 2 == 1);
            fish.push_back(
                pond.add(kind, centre + Vector2d{place(random), place(random)}, 40 + i % 5 * 15));
        }
        pond.step(200);
    }

    // Whoever has left the square comes back at the opposite side.
    void keepTogether()
    {
        for (const ElementEntity::Pointer& one : fish) {
            const Vector2d pos = one->getBodyPos() - centre;
            if (std::max(std::abs(pos.x), std::abs(pos.y)) > side / 2)
                one->setBodyTransform(
                    centre + Vector2d(std::remainder(pos.x, side), std::remainder(pos.y, side)),
                    one->getBodyAngle());
        }
    }

    double timeStep()
    {
        keepTogether();
        const std::size_t mirroring = hashOfMirroring();
        const long before = support::allocations();
        const double start = support::cpuSeconds();
        pond.step();
        const double seconds = support::cpuSeconds() - start;
        if (hashOfMirroring() == mirroring) { // a mirrored fish gets a new body
            allocations += support::allocations() - before;
            ++quietSteps;
        }
        return seconds;
    }

    // Moves the bodies as those of the other school move, without any of the game's own work.
    double timePhysicsLike(const School& other)
    {
        b2World& world = *pond.engine().getB2World();
        world.SetContactListener(nullptr);
        keepTogether();
        for (std::size_t i = 0; i < fish.size(); ++i) {
            fish[i]->setVel(other.fish[i]->getVel());
            fish[i]->setAngularVel(other.fish[i]->getAngularVel());
        }
        const double start = support::cpuSeconds();
        world.Step(BGUI::Timer::fdt, 8, 3);
        return support::cpuSeconds() - start;
    }

    int countInView() const
    {
        return static_cast<int>(std::ranges::count_if(fish, [](const ElementEntity::Pointer& one) {
            return ElementEngine::updateAreas.front().overlaps(one->getExtent());
        }));
    }

    long allocations = 0; // what is left are the nodes of the quadtree
    int quietSteps = 0;

private:
    std::size_t hashOfMirroring() const
    {
        std::size_t hash = 0;
        for (const ElementEntity::Pointer& one : fish)
            hash = 3 * hash + one->getFlipY();
        return hash;
    }

    const double side;
    const Vector2d centre = {0, 1.5 * side};
    support::Pond pond;
    std::vector<ElementEntity::Pointer> fish;
};

void stepCreatures(benchmark::State& state)
{
    const support::LogCapture quiet;
    const support::EntityServices services;
    ElementEntityDefs::buildCatalogue = buildCatalogue;
    controllerFactory = &placedControllerFactory;
    ElementEntityDefs::instance();
    support::RecordingHost host;
    School school(usualCount), bare(usualCount), large(4 * usualCount);

    // The large school takes its steps apart, so that it doesn't push the others out of the caches.
    // The ratios are medians over the rounds, which other work on the machine disturbs less.
    constexpr int steps = 25;
    std::vector<double> timesThePhysics, timesForFourfold;
    for (auto _ : state) {
        double whole = 0, physics = 0, fourfold = 0;
        for (int i = 0; i < steps; ++i)
            fourfold += large.timeStep();
        for (int i = 0; i < steps; ++i) {
            whole += school.timeStep();
            physics += bare.timePhysicsLike(school);
        }
        state.SetIterationTime(whole / steps);
        timesThePhysics.push_back(whole / physics);
        timesForFourfold.push_back(fourfold / whole);
    }
    state.counters["timesThePhysics"] = support::median(timesThePhysics);
    state.counters["timesForFourfold"] = support::median(timesForFourfold);
    state.counters["inView"] = school.countInView();
    state.counters["allocations"] = double(school.allocations) / school.quietSteps;
}

}

BENCHMARK(stepCreatures)->UseManualTime()->Iterations(40)->Unit(benchmark::kMicrosecond);
