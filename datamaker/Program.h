#pragma once

#include "datamaker/Makers.h"

#include <span>
#include <string_view>

namespace datamaker {

struct Kind {
    std::string_view name;
    Maker make;
};

// The main function of a program that makes these kinds: "PROGRAM KIND GAMEDATA TARGET".
int runProgram(std::span<const Kind> kinds, int argc, char** argv);

}
