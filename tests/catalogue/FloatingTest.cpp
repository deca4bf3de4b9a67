// A boat floats where its buoyancy points, the mass of its shapes and its drawing agree. These tests
// put everything that rides the waves on some.

#include "ai/Sea.h"
#include "catalogue/Catalogue.h"
#include "catalogue/bases/Base.h"
#include "entities/definitions/ElementEntityDefs.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

class Floating : public Sea {
protected:
    Floating()
    {
        buildCatalogue(ElementEntityDefs::instance());
        water.clearPools();
        // Much larger waves turn small boats over.
        water.addPool({.topLeft = {-9000, 0}, .bottomRight = {9000, 9000}, .waveSize = 0.15});
        water.initialize(view);
    }

    // Drops one boat, buoy, barrel and so on after the other into the water.
    void
    forEachFloat(const std::function<void(const catalogue::Base& base, const Entity& thing)>& visit)
    {
        for (const catalogue::Bases table : {catalogue::surfaceAndSkyBases, catalogue::objectBases})
            for (const catalogue::Base& base : table) {
                const ElementEntity& definition =
                    *ElementEntityDefs::instance().getDefs().at(base.name);
                const bool isFish = definition.getSwimBiteAnim() != nullptr;
                const bool isPartOfAPier = definition.getName().starts_with("pier");
                if (!definition.getCheckBuoyancyAgainstWaves() || definition.getStaticBody() ||
                    isFish || isPartOfAPier)
                    continue;
                const Entity thing = pond->add(definition, {0, -150}, 100);
                visit(base, thing);
                engine().removeElement(thing);
            }
    }

    // Returns the mean of a value that the waves change.
    double meanOverSomeWaves(const std::function<double()>& getValue)
    {
        constexpr double seconds = 10;
        double mean = 0;
        run(seconds, [&] {
            water.update(view, {});
            mean += getValue() * dt / seconds;
        });
        return mean;
    }

private:
    const BGUI::Matrix2d view{1, 0, 512, 0, 1, 384}; // waves move only where a camera looks
    WaveEngine& water = *waveEngineOf(*level);
};

}

TEST_F(Floating, BoatsAndBarrelsNeitherSinkNorHoverAboveTheWater)
{
    forEachFloat([&](const catalogue::Base& base, const Entity& thing) {
        // In its widths, downwards from its middle.
        const double top = thing->getCollisionShapes().getMinPointY().y;
        const double keel = thing->getCollisionShapes().getMaxPointY().y;
        const double surface = meanOverSomeWaves(
            [&] { return -thing->getBuoyancyDepth(thing->getPos()) / thing->getWidth(); });
        EXPECT_GT(surface, top + (keel - top) / 5) << base.name << " is almost under water";
        EXPECT_LT(surface, keel + 0.1) << base.name << " hovers above the water";
    });
}

TEST_F(Floating, BoatsRockOnTheWavesWithoutTurningOver)
{
    forEachFloat([&](const catalogue::Base& base, const Entity& boat) {
        if (!base.settings.hull)
            return;
        const double tilt =
            meanOverSomeWaves([&] { return std::abs(std::remainder(boat->getAngle(), 360)); });
        EXPECT_GT(tilt, 0.1) << base.name << " ignores the waves";
        EXPECT_LT(tilt, 30) << base.name << " turns over";
    });
}
