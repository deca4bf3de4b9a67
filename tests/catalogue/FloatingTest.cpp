// A boat floats where its buoyancy points, the mass of its shapes and its drawing agree. These tests
// put the game's own boats into the water.

#include "ai/Sea.h"
#include "catalogue/Catalogue.h"
#include "entities/definitions/ElementEntityDefs.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

// The surface belongs between deck and keel. Both are in the drawing's units, down from its middle.
struct Hull {
    const char* name;
    double deck;
    double keel;
};

constexpr Hull hulls[] = {
    {"aircraftcarrier_base", -38, 44},
    {"destroyer_base", -26, 40},
    {"oiltanker_base", -28, 62},
    {"cruise_base", -26, 60},
    {"ferry_base", -6, 68},
    {"yacht_base", -6, 56},
    {"tallship_base", 30, 126},
    {"steamboat_base", -2, 50},
    {"oilplatform_base", 30, 164},
    {"hovercraft_base", 10, 82},
    {"sailboat_base", -16, 42},
    {"windsurfer_base", 110, 164},
    {"jetski_base", 0, 48},
    {"raft_base", -14, 44},
    {"aluminumfishingboat_base", -18, 36},
    {"rowboat_base", -10, 50},
    {"canoe_base", 18, 70},
    {"kayak_base", -20, 24},
    {"rubberducky_base", 6, 92},
    {"buoy_base", 26, 114},
    {"iceburg_base", -130, -40},
    {"lifering_base", -60, 60},
    {"lifevest_base", -60, 60},
    {"woodencrate_base", -60, 60},
};

class Floating : public Sea {
protected:
    Floating() { buildCatalogue(ElementEntityDefs::instance()); }

    Entity launch(const Hull& hull, double area)
    {
        const auto boat =
            std::make_shared<ElementEntity>(*ElementEntityDefs::instance().getDef(hull.name));
        boat->setActualArea(area);
        boat->setDisplayArea(area);
        boat->resetThrobArea();
        const double scale = boat->getWidth() / boat->getNaturalWidth();
        return add(boat, {0, -scale * (hull.deck + hull.keel) / 2});
    }
};

}

TEST_F(Floating, BoatsRideTheWavesUprightWithTheSurfaceBetweenDeckAndKeel)
{
    constexpr double seconds = 10;
    const BGUI::Matrix2d view(1, 0, 512, 0, 1, 384); // waves move only where a camera looks
    WaveEngine& water = *waveEngineOf(*level);
    water.clearPools();
    // Much larger waves turn small boats over.
    water.addPool({.topLeft = {-9000, 0}, .bottomRight = {9000, 9000}, .waveSize = 0.15});
    water.initialize(view);

    for (const Hull& hull : hulls)
        for (const double area : {4700, 12500}) {
            const Entity boat = launch(hull, area);
            double meanDepth = 0, largestTilt = 0;
            run(seconds, [&] {
                water.update(view, {});
                meanDepth += boat->getBuoyancyDepth(boat->getPos()) * dt / seconds;
                largestTilt =
                    std::max(largestTilt, std::abs(std::remainder(boat->getAngle(), 360)));
            });
            engine().removeElement(boat);

            const double surface = -meanDepth * boat->getNaturalWidth() / boat->getWidth();
            EXPECT_GT(surface, hull.deck) << hull.name << ' ' << area;
            EXPECT_LT(surface, hull.keel) << hull.name << ' ' << area;
            EXPECT_LT(largestTilt, 45) << hull.name << ' ' << area;
            EXPECT_GT(largestTilt, 0) << hull.name << " ignores the waves";
        }
}
