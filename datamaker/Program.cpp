#include "datamaker/Program.h"

#include "datamaker/Problems.h"

#include <malloc.h>

#include <algorithm>
#include <cstdio>

namespace datamaker {

constexpr int largestPiece = 1 << 30; // of memory

int runProgram(std::span<const Kind> kinds, int argc, char** argv)
{
    const auto kind = argc == 4 ? std::ranges::find(kinds, argv[1], &Kind::name) : kinds.end();

    if (kind == kinds.end()) {
        std::fprintf(stderr, "usage: %s KIND GAMEDATA TARGET\nKIND is one of:", argv[0]);
        for (const Kind& known : kinds)
            std::fprintf(stderr, " %s", known.name.data());
        std::fputs("\n", stderr);
        return 2;
    }

    // Drawing takes large pieces of memory and gives them back all the time. Most of its time would
    // go into fetching them from the system anew.
    mallopt(M_MMAP_THRESHOLD, largestPiece);
    mallopt(M_TRIM_THRESHOLD, largestPiece);

    Problems problems;
    kind->make(argv[2], argv[3], problems);

    for (const std::string& line : problems.lines())
        std::fprintf(stderr, "%s\n", line.c_str());
    return problems.none() ? 0 : 1;
}

}
