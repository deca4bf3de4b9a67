// A boat floats where its buoyancy points, the mass of its shapes and its drawing agree. These tests
// put everything that has a hull on the waves.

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

    // Launches one boat after the other.
    void forEachBoat(const std::function<void(const std::string& name, const Entity& boat)>& visit)
    {
        for (const catalogue::Bases table : {catalogue::surfaceAndSkyBases, catalogue::objectBases})
            for (const catalogue::Base& base : table)
                if (base.settings.hull) {
                    const Entity boat =
                        pond->add(*ElementEntityDefs::instance().getDef(base.name), {}, 100);
                    visit(base.name, boat);
                    engine().removeElement(boat);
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

TEST_F(Floating, BoatsNeitherSinkNorHoverAboveTheWater)
{
    forEachBoat([&](const std::string& name, const Entity& boat) {
        // In widths of the boat, downwards from its middle.
        const double top = boat->getCollisionShapes().getMinPointY().y;
        const double keel = boat->getCollisionShapes().getMaxPointY().y;
        const double surface = meanOverSomeWaves(
            [&] { return -boat->getBuoyancyDepth(boat->getPos()) / boat->getWidth(); });
        EXPECT_GT(surface, top + (keel - top) / 5) << name << " is almost under water";
        EXPECT_LT(surface, keel + 0.1) << name << " hovers above the water";
    });
}

TEST_F(Floating, BoatsRockOnTheWavesWithoutTurningOver)
{
    forEachBoat([&](const std::string& name, const Entity& boat) {
        const double tilt =
            meanOverSomeWaves([&] { return std::abs(std::remainder(boat->getAngle(), 360)); });
        EXPECT_GT(tilt, 0.1) << name << " ignores the waves";
        EXPECT_LT(tilt, 30) << name << " turns over";
    });
}
