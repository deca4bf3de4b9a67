/*
 * Checks that makeScripts copies Lua scripts, joins the files of a folder to the script of the
 * same name and reports syntax errors. A script is parsed but not run.
 */
#include "datamaker/GameDataFolder.h"

#include "datamaker/Makers.h"

namespace datamaker {
namespace {

using Scripts = GameDataFolder;

TEST_F(Scripts, areCopiedWithoutBeingRun)
{
    // Running this script would raise an error.
    write("scripts/tips.lua", "error('not now')\n");
    makeScripts(gamedata, data, problems);
    EXPECT_TRUE(problems.none());
    EXPECT_EQ(read("game/editabledirect/scripts/tips.lua"), "error('not now')\n");
}

TEST_F(Scripts, gatherTheFilesOfTheirFolder)
{
    write("scripts/tips.lua", "a = 1");
    write("scripts/tips/reef.lua", "local b = 2");
    makeScripts(gamedata, data, problems);
    // The block around a joined file keeps its locals to itself.
    EXPECT_EQ(read("game/editabledirect/scripts/tips.lua"),
              "a = 1\ndo -- reef.lua\nlocal b = 2\nend\n");

    // The fault is on the second line of this file, though on the fourth of the joined script.
    write("scripts/tips/reef.lua", "\nlocal");
    makeScripts(gamedata, data, problems);
    EXPECT_TRUE(onlyFaultIsIn("reef.lua:2"));
}

TEST_F(Scripts, aSyntaxErrorStopsTheBuildWithFileAndLine)
{
    write("scripts/tips.lua", "function tip()\n\n    x = = 1\nend\n");
    makeScripts(gamedata, data, problems);
    EXPECT_TRUE(onlyFaultIsIn("tips.lua:3: unexpected symbol"));
}

}
}
