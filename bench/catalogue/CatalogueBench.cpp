/*
 * Times the building of the entity catalogue from nothing and compares it with the loading of the
 * menu's pictures. Each round drops the image maps and textures, loads the pictures again, builds
 * the catalogue, and then deletes the definition, skeleton and sound singletons, so that the next
 * round can't reuse them.
 */
#include "audio/SoundEffectSystem.h"
#include "catalogue/Catalogue.h"
#include "core/files/Pathnames.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "entities/definitions/EntityAICategories.h"
#include "graphics/images/ChunkedImage.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/skeleton/SkeletonManager.h"
#include "support/CpuSeconds.h"
#include "support/Toolkit.h"

#include <benchmark/benchmark.h>

namespace {

// The time includes reading the skeletons, the sound table and the geometry. "share" is that time
// divided by the time that the pictures of the main menu take to load.
void buildWholeCatalogue(benchmark::State& state)
{
    support::Toolkit toolkit;
    double catalogue = 0;
    double menu = 0;
    for (auto _ : state) {
        BGUI::ImageMaps::deleteInstance();
        toolkit.headless.engine.textures().clear();
        BGUI::ChunkedImage title;
        menu += support::secondsOf([&] {
            BGUI::ImageMaps::instance().loadUnloadNeeded();
            title.loadNonChunked(BGUI::Pathnames::instance().getGraphics(), "main_page_ipad");
        });

        // The build alone is the iteration's time; the loading of the pictures goes into a sum of
        // its own.
        const double seconds =
            support::secondsOf([] { buildCatalogue(ElementEntityDefs::instance()); });
        state.SetIterationTime(seconds);
        catalogue += seconds;

        ElementEntityDefs::deleteInstance();
        EatenEntityDefs::deleteInstance();
        EntityAICategories::deleteInstance();
        SkeletonManager::deleteInstance();
        SoundEffectSystem::deleteInstance();
    }
    // Both sums cover the same rounds, so the number of rounds cancels out: 30 ms against 20 ms in
    // each gives 1.5.
    state.counters["share"] = catalogue / menu;
}

}

BENCHMARK(buildWholeCatalogue)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(10);
