/*
 * Answers the toolkit's calls over the life of the game. Start-up and shut-down lead to BGUIinit
 * and BGUIfini, and the update steps pass on to the services concerned. The particles, console and
 * achievements are made in managerCreated and destroyed in managerEnds, so they must not be used
 * outside that span.
 */
#include "app/Game.h"

#include "app/StartUp.h"
#include "audio/NewMusicSystem.h"
#include "core/time/Timer.h"
#include "online/promotion/SplashAds.h"
#include "play/Cheats.h"
#include "profile/LevelProgress.h"
#include "screens/menu/InitialLoadingGraphic.h"

using BGUI::gameServices;

Game::Game()
{
    gameServices.lifecycle = this;
    gameServices.frame = this;
}

Game::~Game()
{
    // Clears the whole record, not just the two entries that the constructor set.
    gameServices = {};
}

bool Game::startUp()
{
    BGUIinit();
    return true;
}

void Game::managerCreated(BGUI::Manager& manager)
{
    particles.emplace();
    console.emplace(manager);
    Achievements::service = &achievements.emplace();
    achievements->init();
}

void Game::loadingFinished()
{
    InitialLoadingGraphic::deleteInstance();
}

void Game::managerEnds()
{
    // Cleared first, because it points into the achievements object that is destroyed next.
    Achievements::service = nullptr;
    achievements.reset();
    particles.reset();
    console.reset();
}

void Game::shutDown()
{
    BGUIfini();
}

void Game::updateAds()
{
    BGUI::SplashAds::instance().update();
}

void Game::updateCheats()
{
    Cheats::instance().update();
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
    return developerSwitches.simulatedScreenSize;
}

void Game::gameEvent(BGUI::DEvent& event)
{
    Cheats::instance().messageCallback(event);
}
