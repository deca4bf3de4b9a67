#include "datamaker/Makers.h"
#include "datamaker/Problems.h"

#include <algorithm>
#include <cstdio>
#include <iterator>
#include <string_view>

namespace {

struct Kind {
    std::string_view name;
    datamaker::Maker make;
};

constexpr Kind kinds[] = {
    {"pictures", datamaker::makePictures},
    {"letters", datamaker::makeLetters},
    {"strings", datamaker::makeStrings},
    {"sounds", datamaker::makeSounds},
    {"music", datamaker::makeMusic},
    {"skeletons", datamaker::makeSkeletons},
    {"contactsheets", datamaker::makeContactSheets},
};

}

int main(int argc, char** argv)
{
    const auto* kind = argc == 4 ? std::ranges::find(kinds, argv[1], &Kind::name) : std::end(kinds);

    if (kind == std::end(kinds)) {
        std::fputs("usage: datamaker KIND GAMEDATA TARGET\nKIND is one of:", stderr);
        for (const Kind& known : kinds)
            std::fprintf(stderr, " %s", known.name.data());
        std::fputs("\n", stderr);
        return 2;
    }

    datamaker::Problems problems;
    kind->make(argv[2], argv[3], problems);

    for (const std::string& line : problems.lines())
        std::fprintf(stderr, "%s\n", line.c_str());
    return problems.none() ? 0 : 1;
}
