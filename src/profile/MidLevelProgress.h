#pragma once

#include "core/Singleton.h"
#include "profile/LevelKey.h"
#include "profile/ProfileStore.h"

#include <string>
#include <vector>

// A saved position inside a multi-level, from which play resumes.
struct MidLevelProgressData {
    LevelKey multiLevel;
    int difficulty = 0;
    std::string subLevel;
    double levelTime = 0; // seconds, when the sub-level was entered
    bool cheated = false;
};

// The active profile's positions inside multi-levels. The play window records one whenever it
// enters the next sub-level, and forgets it when the multi-level is won, lost or begun again.
class MidLevelProgress : public BGUI::Singleton<MidLevelProgress>, public ProfileStore {
public:
    void updateNextLevelInMulti(const MidLevelProgressData& position);
    void resetLevelProgress(int difficulty, const LevelKey& multiLevel);

    // Null when there is none. A position in a sub-level that no longer exists is dropped.
    const MidLevelProgressData* getLevelProgress(int difficulty, const LevelKey& multiLevel);
    bool multiLevelHasSavedProgress(int difficulty, const LevelKey& multiLevel)
    {
        return getLevelProgress(difficulty, multiLevel) != nullptr;
    }

    void update(); // in every step of play: saves some seconds after the last change
    bool saveActiveIfChanged();

private:
    friend class BGUI::Singleton<MidLevelProgress>;
    MidLevelProgress();
    ~MidLevelProgress() override;

    void clear() override;
    bool read(BGUI::XmlElement& root) override;
    BGUI::XmlElement write() const override;
    std::vector<MidLevelProgressData>::iterator findLevelProgress(int difficulty,
                                                                  const LevelKey& multiLevel);
    void scheduleSave();

    std::vector<MidLevelProgressData> positions;
    bool changed = false;
    double saveCountdown = 0; // seconds
};
