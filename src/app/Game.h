#pragma once

#include "app/StartUp.h"
#include "audio/NewMusicSystem.h"
#include "core/time/Timer.h"
#include "gui/GameServices.h"
#include "profile/LevelProgress.h"

// What the window manager needs of the game, and who does it.
class Game : public BGUI::GameServices {
public:
    bool startUp() override
    {
        BGUIinit();
        return true;
    }
    void shutDown() override { BGUIfini(); }

    void updateProgress() override { LevelProgress::instance().update(); }
    void updateMusic() override { NewMusicSystem::instance().update(BGUI::Timer::dt); }
};
