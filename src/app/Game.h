#pragma once

#include "app/ScreenParticleEngines.h"
#include "gui/GameServices.h"
#include "online/achievements/BrenmoSteamworks.h"
#include "scripting/ConsolePrompt.h"

#include <optional>

// Connects the window manager to the rest of the game. Create it before anything else; it registers
// itself with the toolkit for as long as it lives.
class Game final : BGUI::Lifecycle, BGUI::FrameSteps {
public:
    Game();
    ~Game();
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

private:
    bool startUp() override;
    void managerCreated(BGUI::Manager& manager) override;
    void loadingFinished() override;
    void managerEnds() override;
    void shutDown() override;

    void updateAds() override;
    void updateCheats() override;
    void updateProgress() override;
    void updateMusic() override;
    int getScreenPreview() const override;
    void gameEvent(BGUI::DEvent& event) override;

    // These exist while the window manager does.
    std::optional<ScreenParticleEngines> particles;
    std::optional<BGUI::ConsolePrompt> console;
    std::optional<BGUI::BrenmoSteamworks> achievements;
};
