#include "datamaker/GameDataFolder.h"

#include "datamaker/Makers.h"

namespace datamaker {
namespace {

using Scripts = GameDataFolder;

TEST_F(Scripts, areCopiedWithoutBeingRun)
{
    write("scripts/tips.lua", "error('not now')\n");
    makeScripts(gamedata, data, problems);
    EXPECT_TRUE(problems.none());
    EXPECT_EQ(read("game/editabledirect/scripts/tips.lua"), "error('not now')\n");
}

TEST_F(Scripts, aSyntaxErrorStopsTheBuildWithFileAndLine)
{
    write("scripts/tips.lua", "function tip()\n\n    x = = 1\nend\n");
    makeScripts(gamedata, data, problems);
    EXPECT_TRUE(onlyFaultIsIn("tips.lua:3: unexpected symbol"));
}

}
}
