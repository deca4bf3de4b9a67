/*
 * Fills the registry in steps: bases first, then the geometry file, then the variants copied from
 * those bases, and the numbering last. The steps hand whole tables to addBases or addVariants, so
 * a new table has no effect until a step lists it. The order between the steps matters, because a
 * variant needs its base to be registered already.
 */
#include "catalogue/Catalogue.h"

#include "catalogue/bases/Base.h"
#include "catalogue/variants/Variant.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/definitions/ElementEntityDefs.h"

using namespace catalogue;

void buildCatalogue(ElementEntityDefs& defs)
{
    for (const auto step :
         {elementEntityDefsInit1, elementEntityDefsInit2, elementEntityDefsInit3,
          elementEntityDefsInit4, elementEntityDefsInit5, elementEntityDefsInit5b,
          elementEntityDefsInit6, elementEntityDefsInit6b, elementEntityDefsInit7,
          elementEntityDefsInit8, elementEntityDefsInit9, elementEntityDefsInit10})
        step(defs);
}

void elementEntityDefsInit5(ElementEntityDefs& defs)
{
    // The order of these tables counts too, as the rows number the eatable kinds.
    for (const Bases table : {playerBases, creatureBases, surfaceAndSkyBases})
        addBases(defs, table);
}

void elementEntityDefsInit5b(ElementEntityDefs& defs)
{
    addBases(defs, objectBases);

    // A variant takes its geometry from its base, so the file is read before the first copy is made.
    defs.readIntersectionsXML();

    for (const Variants table : {walkerVariants, objectVariants})
        addVariants(defs, table);
}

void elementEntityDefsInit6(ElementEntityDefs& defs)
{
    for (const Variants table :
         {fishVariants, airBreatherVariants, invertebrateVariants, submersibleVariants})
        addVariants(defs, table);
}

void elementEntityDefsInit6b(ElementEntityDefs& defs)
{
    for (const Variants table : {coastVariants, swimmerVariants, warshipVariants, boatVariants,
                                 birdVariants, aircraftVariants, projectileVariants})
        addVariants(defs, table);
}

void elementEntityDefsInit10(ElementEntityDefs& defs)
{
    // Comes after the steps that add definitions, because it numbers what they have registered.
    EatenEntityDefs::instance().initDefs();
    defs.setAICategoriesFromStrings();
}
