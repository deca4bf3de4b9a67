#pragma once

#include "profile/LevelKey.h"

namespace BGUI {
class Window;
}

// The other games of the family that are on this device, or can't be offered for another reason.
struct InstalledProducts {
    bool qv1full = false;
    bool qv1lite = false;
    bool qv2full = false;
    bool pindlewick = false;
};

// What play needs of the screens and of promotion. Play finds those screens by name and runs the
// transitions itself; these calls only prepare a screen before it is brought in.
class PlayFlow {
public:
    enum class From { pauseWindow, failureWindow, victoryWindow };

    virtual void prepareLevelSelect(From origin) = 0;
    virtual void prepareLoading(const LevelKey& level, From origin) = 0; // for a restart
    virtual void prepareOptions() = 0;                                   // from the pause window

    // Comics, which the script functions of a level have queued.
    virtual void initActiveComic() = 0;
    virtual bool showingComic() const = 0;
    virtual void prepareEndComic(bool creditsFollow) = 0; // otherwise the victory window follows

    virtual void selectOnScoreboard(const LevelKey& level) = 0;
    virtual InstalledProducts getInstalledProducts() const = 0;
    virtual void preparePromotion(int product, BGUI::Window& afterwards) = 0; // product 1 to 3

protected:
    ~PlayFlow() = default;
};
