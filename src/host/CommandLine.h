#pragma once

#include "host/Engine.h"

#include <span>
#include <string>

namespace host {

// The parsed command line. An error or a request for help ends the program before the engine
// starts.
struct CommandLine {
    LaunchSettings settings;
    bool wantsHelp = false;
    bool isVerbose = false;
    std::string complaint;

    static CommandLine parse(std::span<const char* const> arguments); // without the program's name
    static std::string help();
};

}
