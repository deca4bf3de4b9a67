/*
 * Keeps the server's limits in highscorelimits.xml between runs and applies them to the active
 * profile. The constructor loads the last saved list, which is in force until a new reply replaces
 * it, and the destructor saves whatever list is held then.
 */
#include "online/scores/HighScoreLimits.h"

#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "host/Log.h"
#include "profile/Difficulty.h"
#include "profile/LevelProgress.h"

#include <algorithm>

using BGUI::XmlDocument;
using BGUI::XmlElement;

namespace {

std::string limitsPath()
{
    return BGUI::Pathnames::instance().getPreferences() + "highscorelimits.xml";
}

}

void HighScoreLimits::runLimiter() const
{
    for (const HighScoreLimit& limit : limits) {
        // A limit names no difficulty, so it applies to all of them.
        for (int difficulty = 0; difficulty < numDifficulties; ++difficulty) {
            LevelProgressItem* record =
                LevelProgress::instance().getLevelProgressItem(difficulty, limit.level);
            // With a limit of 30000 for versions before 20, a time of 25000 from version 18
            // becomes 30000, while 35000 stays, as does any time from version 20. Running this
            // again changes nothing, and of several limits for one level the slowest wins.
            if (record && record->gameVersion < limit.beforeGameVersion)
                record->bestTime = std::max(record->bestTime, limit.limitTime);
        }
    }
}

void HighScoreLimits::load()
{
    XmlDocument document;
    // Without a readable file the list stays empty, and no time is limited until the server has
    // replied.
    if (!document.loadFile(limitsPath()))
        return;

    XmlElement root = document.getRoot("highscorelimits");
    while (const XmlElement element = root.iterateChildren("highscorelimit")) {
        HighScoreLimit& limit = limits.emplace_back();
        element.queryStringAttribute("levelname", limit.level.name);
        element.queryIntAttribute("numplayers", limit.level.numPlayers);
        element.queryBoolAttribute("deadly", limit.level.deadly);
        element.queryIntAttribute("beforegameversion", limit.beforeGameVersion);
        element.queryIntAttribute("limittimems", limit.limitTime);
    }
}

void HighScoreLimits::save() const
{
    // The element and attribute names have to match those in `load`. This runs from the
    // destructor, so the paths and the log must still be usable at that point.
    XmlElement root("highscorelimits");
    for (const HighScoreLimit& limit : limits) {
        XmlElement element("highscorelimit");
        element.setAttribute("levelname", limit.level.name);
        element.setAttribute("numplayers", limit.level.numPlayers);
        element.setBoolAttribute("deadly", limit.level.deadly);
        element.setAttribute("beforegameversion", limit.beforeGameVersion);
        element.setAttribute("limittimems", limit.limitTime);
        root.insertEndChild(element);
    }

    XmlDocument document;
    document.setRoot(root);
    if (!document.saveFile(limitsPath()))
        host::log(host::LogPriority::error, "online", "can't write " + limitsPath());
}
