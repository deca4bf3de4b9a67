/*
 * Remembers, for a difficulty and a multi-level, the sub-level in which play can resume. Changes
 * are made in memory and start a countdown; update runs it down and then saves, so changes close
 * together cost one write. A lookup also tidies up, removing a position whose sub-level file is
 * gone. read and write convert the positions for ProfileStore.
 */
#include "profile/MidLevelProgress.h"

#include "core/files/FileNames.h"
#include "core/files/Pathnames.h"
#include "core/time/Timer.h"
#include "host/Files.h"
#include "profile/Difficulty.h"
#include "profile/LevelProgress.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr double saveDelay = 5; // seconds after the last change

// Play never resumes in these sub-levels.
constexpr const char* excludedSubLevels[] = {
    "slideeasy2a", "slideeasy2b", "slideeasy2c", "slideeasy2d", "dinoegg1c", "dino7",    "egypt1g",
    "rome1c",      "future1za",   "future1zb",   "future1zm",   "future1zn", "future1zo"};

}

MidLevelProgress::MidLevelProgress() : ProfileStore("ml") {}

MidLevelProgress::~MidLevelProgress()
{
    finish();
}

void MidLevelProgress::clear()
{
    positions.clear();
    // If this stayed set, update would go on to save the emptied list.
    changed = false;
}

bool MidLevelProgress::read(BGUI::XmlElement& root)
{
    clear();
    while (const BGUI::XmlElement child = root.iterateChildren("midlevel")) {
        MidLevelProgressData& position = positions.emplace_back();
        std::string difficulty;
        position.multiLevel.numPlayers = 0; // matches no play
        child.queryStringAttribute("multilevelname", position.multiLevel.name);
        child.queryStringAttribute("difficulty", difficulty);
        child.queryIntAttribute("numplayers", position.multiLevel.numPlayers);
        child.queryBoolAttribute("deadly", position.multiLevel.deadly);
        child.queryStringAttribute("levelname", position.subLevel);
        // In seconds, while LevelProgressItem counts milliseconds, so the fallback below is
        // 7,200,000 / 1000 = 7200.
        child.queryDoubleAttribute("leveltime", position.levelTime);
        child.queryBoolAttribute("cheated", position.cheated);
        position.difficulty = difficultyToInt(difficulty);
        // No play saves such a time. The position still counts, but not for a best time.
        if (position.levelTime <= 0)
            position.levelTime = LevelProgressItem::noTime / 1000.0;
    }
    return true;
}

BGUI::XmlElement MidLevelProgress::write() const
{
    BGUI::XmlElement root("midlevelprogress");
    for (const MidLevelProgressData& position : positions) {
        BGUI::XmlElement child("midlevel");
        child.setAttribute("multilevelname", position.multiLevel.name);
        child.setAttribute("difficulty", difficultyToString(position.difficulty));
        child.setAttribute("numplayers", position.multiLevel.numPlayers);
        child.setBoolAttribute("deadly", position.multiLevel.deadly);
        child.setAttribute("levelname", position.subLevel);
        child.setDoubleAttribute("leveltime", position.levelTime);
        child.setBoolAttribute("cheated", position.cheated);
        root.insertEndChild(child);
    }
    return root;
}

// Returns the first match, or end() if there is none. The iterator is valid only until positions
// changes.
std::vector<MidLevelProgressData>::iterator
MidLevelProgress::findLevelProgress(int difficulty, const LevelKey& multiLevel)
{
    return std::ranges::find_if(positions, [&](const MidLevelProgressData& position) {
        return position.difficulty == difficulty && position.multiLevel == multiLevel;
    });
}

void MidLevelProgress::updateNextLevelInMulti(const MidLevelProgressData& position)
{
    // Comparing with a std::string compares the characters, not the pointers. For an excluded
    // sub-level the earlier position stays, so play resumes there.
    if (std::ranges::find(excludedSubLevels, position.subLevel) != std::end(excludedSubLevels))
        return;

    const auto known = findLevelProgress(position.difficulty, position.multiLevel);
    if (known == positions.end())
        positions.push_back(position);
    else
        *known = position;
    scheduleSave();
}

void MidLevelProgress::resetLevelProgress(int difficulty, const LevelKey& multiLevel)
{
    const auto known = findLevelProgress(difficulty, multiLevel);
    // Nothing is removed, so nothing needs saving.
    if (known == positions.end())
        return;
    positions.erase(known);
    scheduleSave();
}

// The result points into positions, so it is valid only until a position is added or removed.
const MidLevelProgressData* MidLevelProgress::getLevelProgress(int difficulty,
                                                               const LevelKey& multiLevel)
{
    const auto known = findLevelProgress(difficulty, multiLevel);
    if (known == positions.end())
        return nullptr;
    if (BGUI::fileExists(BGUI::Pathnames::instance().getLevels() + known->subLevel + ".xml"))
        return &*known;

    // Erases the element that known refers to, so known can't be used after this. The removal is
    // saved later like any other change.
    resetLevelProgress(difficulty, multiLevel);
    return nullptr;
}

void MidLevelProgress::scheduleSave()
{
    changed = true;
    // Each change starts the full delay again: changes at 0 and 3 seconds lead to one save at
    // about 8 seconds.
    saveCountdown = saveDelay;
}

void MidLevelProgress::update()
{
    if (!changed)
        return;
    saveCountdown -= BGUI::Timer::dt;
    if (saveCountdown > 0)
        return;

    // Play doesn't wait for the disk. If the write fails, the end of the game saves everything again.
    const host::files::BackgroundWrite background;
    // The named object above lives until the function ends and so covers this save; an unnamed one
    // would be gone before it.
    saveActiveIfChanged();
}

bool MidLevelProgress::saveActiveIfChanged()
{
    // With nothing changed, saveActive isn't called and the result is true. If saveActive returns
    // false, changed stays set, and update tries again once the countdown has run out.
    changed = changed && !saveActive();
    return !changed;
}
