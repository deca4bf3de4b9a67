// A boat floats where its buoyancy points, the mass of its shapes and its drawing agree. These tests
// put everything that rides the waves on some.

#include "catalogue/CatalogueSea.h"
#include "catalogue/bases/Base.h"

#include <cmath>

namespace {

// Whether it lies on the surface by itself, like a boat or a barrel.
bool isAfloat(const ElementEntity& definition)
{
    const bool isPartOfAPier = definition.getName().starts_with("pier");
    return definition.getCheckBuoyancyAgainstWaves() && !definition.getStaticBody() &&
           !definition.getSwimBiteAnim() && !isPartOfAPier;
}

class Floating : public CatalogueSea {
protected:
    Floating()
    {
        water.clearPools();
        // Much larger waves turn small boats over.
        pond->flood({.waveSize = 0.15});
        water.initialize(view);
    }

    using Visit = std::function<void(const catalogue::Base& base, const Entity& thing)>;

    // Drops one after the other into the water.
    void forEachAfloat(const Visit& visit)
    {
        for (const catalogue::Bases table : {catalogue::surfaceAndSkyBases, catalogue::objectBases})
            for (const catalogue::Base& base : table) {
                if (!isAfloat(*defs.getDef(base.name)))
                    continue;
                const Entity thing = place(base.name, {0, -150}, 100);
                visit(base, thing);
                engine().removeElement(thing);
            }
    }

    // Returns the mean of a value that the waves change.
    double meanOverSomeWaves(const std::function<double()>& getValue)
    {
        constexpr double seconds = 6;
        double mean = 0;
        run(seconds, [&] {
            water.update(view, {});
            mean += getValue() * dt / seconds;
        });
        return mean;
    }

private:
    const BGUI::Matrix2d view{1, 0, 512, 0, 1, 384}; // waves move only where a camera looks
    WaveEngine& water = pond->waves();
};

}

TEST_F(Floating, BoatsAndBarrelsNeitherSinkNorHoverAboveTheWater)
{
    forEachAfloat([&](const catalogue::Base& base, const Entity& thing) {
        const ShapeEdges edges = thing->getCollisionShapes().getEdges(0, false); // in widths
        const double depth =
            meanOverSomeWaves([&] { return thing->getBuoyancyDepth(thing->getPos()); });
        const double top = depth + edges.top.y * thing->getWidth();
        const double keel = depth + edges.bottom.y * thing->getWidth();
        EXPECT_LT(top, (top - keel) / 5) << base.name << " is almost under water";
        EXPECT_GT(keel, -0.1 * thing->getWidth()) << base.name << " hovers above the water";
    });
}

TEST_F(Floating, BoatsRockOnTheWavesWithoutTurningOver)
{
    forEachAfloat([&](const catalogue::Base& base, const Entity& boat) {
        if (!base.settings.hull)
            return;
        const double tilt =
            meanOverSomeWaves([&] { return std::abs(std::remainder(boat->getAngle(), 360)); });
        EXPECT_GT(tilt, 0.1) << base.name << " ignores the waves";
        EXPECT_LT(tilt, 60) << base.name << " turns over";
    });
}
