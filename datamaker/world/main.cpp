/*
 * Passes runProgram a table that pairs three kind names with the functions that make them, after
 * installing the catalogue builder and, given exactly three arguments, the writable folder.
 */
#include "catalogue/Catalogue.h"
#include "datamaker/Program.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "host/Files.h"

int main(int argc, char** argv)
{
    static constexpr datamaker::Kind kinds[] = {
        {"skeletons", datamaker::makeSkeletons},
        {"geometry", datamaker::makeGeometry},
        {"levels", datamaker::makeLevels},
    };
    ElementEntityDefs::buildCatalogue = buildCatalogue;
    if (argc == 4)
        host::files::setWritableFolder(argv[3]); // the build leaves the player's own folder alone
    return datamaker::runProgram(kinds, argc, argv);
}
