/*
 * Connects the platform's four calls to the window manager and to the game's lifecycle object,
 * which may be absent. Each update first settles whether the last frame counts for the speed
 * measurement, then runs the manager.
 */
#include "gui/Tessel.h"

#include "core/Device.h"
#include "core/Singleton.h"
#include "gui/GameServices.h"
#include "gui/Manager.h"
#include "gui/SlowDeviceTracker.h"
#include "gui/WindowKeeper.h"
#include "host/Engine.h"
#include "platform/KMiscTools.h"

#include <cstdlib>
#include <ctime>

using BGUI::Manager;

KWindow* tesselInit(const char* commandLine)
{
    const host::Engine* engine = host::Engine::current();
    const auto now = static_cast<unsigned>(std::time(nullptr));
    // A seed from the engine's settings makes the random sequence repeatable; otherwise the clock
    // supplies it.
    std::srand(engine ? engine->settings().seed.value_or(now) : now);
    KMiscTools::initMiscTools();

    const BGUI::WindowKeeper keeper;
    BGUI::Lifecycle* game = BGUI::gameServices.lifecycle;
    if ((game && !game->startUp()) || !Manager::instance().isWindowOpen())
        return nullptr;
    return Manager::instance().getWindow();
}

void tesselUpdate()
{
    const host::Engine* engine = host::Engine::current();
    if (!engine || engine->wasFrameSeen()) {
        BGUI::SlowDeviceTracker::instance().update();
        Manager::instance().countSeenFrame();
    } else {
        // An unseen frame says nothing about drawing speed, so only the start time moves on.
        BGUI::SlowDeviceTracker::instance().skipFrame();
    }

    // A slow device runs two updates for each frame that it draws.
    const BGUI::Device& device = BGUI::device;
    // Decided before the first update, so a level that changes during it counts from the next
    // call.
    const bool twice = device.slowDevice && !device.reallySlowDevice && !device.single32Update;
    Manager::instance().update();
    if (twice)
        Manager::instance().update();
}

void tesselDraw()
{
    Manager::instance().draw();
}

void tesselFinish()
{
    // Must come first, because transitions destroyed during shutdown check this flag before they
    // hand on a follow-up.
    BGUI::Shutdown::begin();
    if (BGUI::gameServices.lifecycle)
        BGUI::gameServices.lifecycle->shutDown();
}
