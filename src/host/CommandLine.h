#pragma once

#include "host/Engine.h"

#include <span>
#include <string>

namespace host {

// What was asked for on the command line. A complaint or a wish for help ends the program before the
// engine is made.
struct CommandLine {
    LaunchSettings settings;
    bool wantsHelp = false;
    bool isVerbose = false;
    std::string complaint;

    static CommandLine parse(std::span<const char* const> arguments); // without the program's name
    static std::string help();
};

}
