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

    // Rendering allocates and frees large blocks all the time. Keep them, because getting them back
    // from the system would take most of the time. All threads share one arena, because the others
    // give a large block back as soon as it is free.
    mallopt(M_ARENA_MAX, 1);
    mallopt(M_MMAP_THRESHOLD, largestPiece);
    mallopt(M_TRIM_THRESHOLD, largestPiece);

    Problems problems;
    kind->make(argv[2], argv[3], problems);

    for (const std::string& line : problems.lines())
        std::fprintf(stderr, "%s\n", line.c_str());
    return problems.none() ? 0 : 1;
}

}
