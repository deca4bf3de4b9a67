/*
 * Keeps one profile's results as a list of items, found by difficulty and level key, and beside it
 * a countdown of victories. read and write convert all this from and to XML for ProfileStore. In
 * between, setProgressVars records results and the queries look them up through
 * getLevelProgressItem. Each time is stored with a checksum, which read computes again. The
 * question about bonus levels takes its keys from LevelDefinitions.
 */
#include "profile/LevelProgress.h"

#include "profile/DeveloperSwitches.h"
#include "profile/Difficulty.h"
#include "profile/LevelDefinitions.h"

#include <algorithm>
#include <cstdint>

namespace {

// The last of the main levels in LevelDefinitions. Winning it counts as completing the main game.
constexpr const char* lastLevel = "plankton1";

// Every victory counts down, so a value from a file must leave room below it.
constexpr int fewestVictoriesUntilNag = -1'000'000;

}

LevelProgress::LevelProgress() : ProfileStore("pr") {}

LevelProgress::~LevelProgress()
{
    // Called here and not left to the base class: in its destructor the profile would be gone, and
    // virtual calls would no longer reach this class.
    finish();
}

void LevelProgress::clear()
{
    profile = {};
}

bool LevelProgress::read(BGUI::XmlElement& root)
{
    // Checked before clear(), so a file of another kind leaves the present results as they are.
    if (root.getName() != "levelprogress")
        return false;

    clear();
    root.queryIntAttribute("vicuntilnag", victoriesUntilNag);
    victoriesUntilNag = std::max(victoriesUntilNag, fewestVictoriesUntilNag);
    root.queryIntAttribute("highscoreprofileid", profile.highScoreProfileID);
    root.queryStringAttribute("highscorename", profile.highScoreName);
    root.queryStringAttribute("lastplayedlevel", profile.lastPlayedLevel);

    while (const BGUI::XmlElement child = root.iterateChildren("level")) {
        LevelProgressItem& item = profile.items.emplace_back();
        std::string difficulty;
        int check = 0;
        child.queryStringAttribute("name", item.level.name);
        child.queryIntAttribute("gameversion", item.gameVersion);
        child.queryStringAttribute("difficulty", difficulty);
        child.queryIntAttribute("numplayers", item.level.numPlayers);
        child.queryBoolAttribute("deadly", item.level.deadly);
        child.queryBoolAttribute("completed", item.completed);
        child.queryIntAttribute("time", item.bestTime);
        child.queryIntAttribute("tc", check);

        item.difficulty = difficultyToInt(difficulty);
        // A failed check costs only the time: completed stays, and any time below two hours then
        // counts as better.
        if (item.bestTime <= 0 || check != intCheck(item.bestTime, item.level.name))
            item.bestTime = LevelProgressItem::noTime;
    }
    return true;
}

BGUI::XmlElement LevelProgress::write() const
{
    BGUI::XmlElement root("levelprogress");
    root.setAttribute("vicuntilnag", victoriesUntilNag);
    root.setAttribute("highscoreprofileid", profile.highScoreProfileID);
    root.setAttribute("highscorename", profile.highScoreName);
    root.setAttribute("lastplayedlevel", profile.lastPlayedLevel);

    for (const LevelProgressItem& item : profile.items) {
        BGUI::XmlElement child("level");
        child.setAttribute("name", item.level.name);
        child.setAttribute("gameversion", item.gameVersion);
        child.setAttribute("difficulty", difficultyToString(item.difficulty));
        child.setAttribute("numplayers", item.level.numPlayers);
        child.setBoolAttribute("deadly", item.level.deadly);
        child.setBoolAttribute("completed", item.completed);
        child.setAttribute("time", item.bestTime);
        child.setAttribute("tc", intCheck(item.bestTime, item.level.name));
        root.insertEndChild(child);
    }
    return root;
}

// Multiplies modulo 2^32, unsigned so that overflow is well defined, then keeps the upper 24 bits
// and adds the name's first character. The sum is at most 16,777,215 + 255, which fits an int. For
// 1 ms in jump1 it is 10368889 + 106 = 10368995. If the formula changed, times in existing files
// would fail the check and be dropped.
int LevelProgress::intCheck(int bestTime, const std::string& levelName)
{
    const std::uint32_t mixed = static_cast<std::uint32_t>(bestTime) * 2654435761u;
    const int first = levelName.empty() ? 0 : static_cast<unsigned char>(levelName.front());
    return static_cast<int>(mixed >> 8) + first;
}

bool LevelProgress::setProgressVars(int difficulty, const LevelKey& level, bool completed, int time)
{
    if (!developerSwitches.allowLevelToCount())
        return false;

    LevelProgressItem* item = getLevelProgressItem(difficulty, level);
    const bool isNew = !item;
    if (isNew)
        item = &profile.items.emplace_back(LevelProgressItem{level, difficulty, gameVersion});

    // Set before the times are compared, so a slower victory still marks the level as completed.
    item->completed = completed;
    // A new item starts at noTime, so a first time of 90000 is stored and returns true. After that
    // 95000 returns false and 80000 true. A first time of two hours or more isn't stored, but the
    // new item still returns true.
    if (time >= item->bestTime)
        return isNew;
    item->bestTime = time;
    item->gameVersion = gameVersion;
    return true;
}

LevelProgressItem* LevelProgress::getLevelProgressItem(int difficulty, const LevelKey& level)
{
    const auto found = std::ranges::find_if(profile.items, [&](const LevelProgressItem& item) {
        return item.difficulty == difficulty && item.level == level;
    });
    return found == profile.items.end() ? nullptr : &*found;
}

LevelProgressItem* LevelProgress::getProgressVars(int difficulty, const LevelKey& level,
                                                  bool& completed, int& time)
{
    LevelProgressItem* item = getLevelProgressItem(difficulty, level);
    completed = item && item->completed;
    // 0 stands for no result, while a result whose time was rejected gives noTime.
    time = item ? item->bestTime : 0;
    return item;
}

bool LevelProgress::getLevelComplete(int difficulty, const LevelKey& level)
{
    const LevelProgressItem* item = getLevelProgressItem(difficulty, level);
    return item && item->completed;
}

bool LevelProgress::getCompletedMainGame(int difficulty, int numPlayers)
{
    return getLevelComplete(difficulty, {lastLevel, numPlayers});
}

bool LevelProgress::getCompletedMainGameAnyDifficulty()
{
    for (int difficulty = 0; difficulty < numDifficulties; ++difficulty) {
        if (getCompletedMainGame(difficulty, 1) || getCompletedMainGame(difficulty, 2))
            return true;
    }
    return false;
}

bool LevelProgress::getAnyCompletedBonusGame(int difficulty, int numPlayers)
{
    // The definitions' own keys carry the deadly flag, without which junk1 would not be found.
    return std::ranges::any_of(
        LevelDefinitions::instance().getBonusLevels(numPlayers),
        [&](const LevelDefinition& level) { return getLevelComplete(difficulty, level.key); });
}

// "two_deadly" gives 2 and true. Any text without "one" counts as two players.
void LevelProgress::HSTypeToInGame(const std::string& type, int& numPlayers, bool& deadly)
{
    numPlayers = type.find("one") != std::string::npos ? 1 : 2;
    deadly = type.find("deadly") != std::string::npos;
}
