#include "app/Game.h"

#include "app/StartUp.h"
#include "audio/NewMusicSystem.h"
#include "core/time/Timer.h"
#include "profile/LevelProgress.h"

using BGUI::gameServices;

Game::Game()
{
    gameServices.lifecycle = this;
    gameServices.frame = this;
}

Game::~Game()
{
    gameServices = {};
}

bool Game::startUp()
{
    BGUIinit();
    return true;
}

void Game::managerCreated(BGUI::Manager& manager)
{
    // ScreenParticles

    // ConsolePrompt

    // BrenmoSteamworks
}

void Game::loadingFinished()
{
    // InitialLoadingGraphic
}

void Game::managerEnds()
{
    // BrenmoSteamworks

    // ScreenParticles

    // ConsolePrompt
}

void Game::shutDown()
{
    BGUIfini();
}

void Game::updateAds()
{
    // SplashAds
}

void Game::updateCheats()
{
    // Cheats
}

void Game::updateProgress()
{
    LevelProgress::instance().update();
}

void Game::updateMusic()
{
    NewMusicSystem::instance().update(BGUI::Timer::dt);
}

int Game::getScreenPreview() const
{
    return 0; // Cheats
}

void Game::gameEvent(BGUI::DEvent& event)
{
    // BGUICallback
}
