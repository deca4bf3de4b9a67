/*
 * Turns the command line into engine settings and runs the game with five callbacks for start,
 * update, drawing, finish and saving. A bad command line exits with 2 and the help on stderr; a
 * request for help exits with 0 and prints it on stdout.
 */
#include "app/Game.h"
#include "app/StartUp.h"
#include "core/files/Pathnames.h"
#include "gui/Tessel.h"
#include "host/CommandLine.h"
#include "host/Log.h"
#include "host/StandardFiles.h"
#include "platform/GameApplication.h"

#include <cstdio>

int main(int argumentCount, char** arguments)
{
    host::secureStandardFiles();
    auto line = host::CommandLine::parse({arguments + 1, std::size_t(argumentCount - 1)});
    if (!line.complaint.empty()) {
        std::fprintf(stderr, "%s\n\n%s", line.complaint.c_str(), host::CommandLine::help().c_str());
        return 2;
    }
    if (line.wantsHelp) {
        std::printf("%s", host::CommandLine::help().c_str());
        return 0;
    }

    line.settings.requiredData = BGUI::Pathnames::dataFolderName;

    host::setLogVerbose(line.isVerbose);
    // Declared before the application and the engine, so it is destroyed after both.
    const Game game;
    GameApplication application({tesselInit, tesselUpdate, tesselDraw, tesselFinish, saveGame});
    host::Engine engine(line.settings);
    return engine.run(application);
}
