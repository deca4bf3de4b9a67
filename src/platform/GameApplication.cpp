/*
 * Forwards the host's life-cycle calls to the functions in GameHooks. A successful launch gives
 * the engine a GameScene with its own copy of the hooks; from then on each draw runs one frame,
 * and destroying the scene finishes the game. The frame loop stops in the background and starts
 * again on return.
 */
#include "platform/GameApplication.h"

#include "host/Log.h"
#include "platform/KMiscTools.h"
#include "platform/KTSL.h"
#include "platform/drawing/KGraphicStage.h"

#include <memory>

void GameApplication::libraryInit()
{
    host::log(host::LogPriority::debug, "main", "libraryInit");
}

bool GameApplication::didFinishLaunching()
{
    if (!hooks.tesselInit("")) {
        host::log(host::LogPriority::error, "main", "the game has no window and can't start");
        return false;
    }

    host::Engine::current()->runScene(std::make_unique<GameScene>(hooks));
    return true;
}

void GameApplication::didEnterBackground()
{
    // The one hook that may be null; the others are called unchecked.
    if (hooks.save)
        hooks.save();
    host::Engine::current()->stopFrameLoop();
    KTSL::logMessage("the application entered the background");
}

void GameApplication::willEnterForeground()
{
    host::Engine::current()->startFrameLoop();
    KTSL::logMessage("the application will enter the foreground");
}

GameScene::~GameScene()
{
    hooks.tesselFinish();
}

void GameScene::draw(host::RenderQueue& queue)
{
    KMiscTools::incrementMillisecondsBySeconds(host::Engine::current()->frameDelta());
    hooks.tesselUpdate();

    // The queue and the reset pools must be in place before tesselDraw runs.
    KGraphicStage::stageRenderer = &queue;
    KGraphicStage::resetStageTrianglesPools();
    KGraphicStage::resetStageCommandClipPools();
    hooks.tesselDraw();
}
