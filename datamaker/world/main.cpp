#include "datamaker/Program.h"
#include "host/Files.h"

int main(int argc, char** argv)
{
    static constexpr datamaker::Kind kinds[] = {
        {"skeletons", datamaker::makeSkeletons},
        {"geometry", datamaker::makeGeometry},
        {"levels", datamaker::makeLevels},
    };
    if (argc == 4)
        host::files::setWritableFolder(argv[3]); // the build leaves the player's own folder alone
    return datamaker::runProgram(kinds, argc, argv);
}
