#include "datamaker/Program.h"

int main(int argc, char** argv)
{
    static constexpr datamaker::Kind kinds[] = {
        {"skeletons", datamaker::makeSkeletons},
        {"levels", datamaker::makeLevels},
    };
    return datamaker::runProgram(kinds, argc, argv);
}
