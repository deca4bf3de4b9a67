/*
 * Reads and writes the online ID and name in the progress of the active player, without a copy of
 * its own, so they follow a change of profile.
 */
#include "online/scores/OnlineProfile.h"

#include "entities/definitions/TotalEntitiesEaten.h"
#include "host/Log.h"
#include "profile/LevelProgress.h"

namespace OnlineProfile {

namespace {

LevelProgressProfile& progress()
{
    return *LevelProgress::instance().getLevelProgressProfile();
}

}

int getID()
{
    return progress().highScoreProfileID;
}

const std::string& getName()
{
    return progress().highScoreName;
}

void store(int id, const std::string& name)
{
    progress().highScoreProfileID = id;
    progress().highScoreName = name;
    TotalEntitiesEaten::instance().saveActive();
    // After a failed save the new values still hold in memory.
    if (!LevelProgress::instance().saveActive())
        host::log(host::LogPriority::error, "online", "the online profile was not saved");
}

}
