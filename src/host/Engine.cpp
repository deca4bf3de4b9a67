#include "host/Engine.h"

#include "host/Device.h"
#include "host/Files.h"
#include "host/Log.h"
#include "host/QuitSignals.h"
#include "host/window/InputScript.h"
#include "host/window/WindowEvents.h"

#include <SDL.h>
#include <malloc.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <thread>
#include <utility>

namespace host {

namespace {

Engine* running = nullptr;

// A longer frame counts as 0 seconds: a level was loading, or the machine was asleep.
constexpr double longestFrame = 1.0;

constexpr int stillFramesPainted = 30;

// A software renderer takes and frees the same megabytes in every frame. The C library would hand them
// back to the system each time and fetch them again page by page, which costs more than the drawing.
// All threads share one heap, or each that has decoded a picture would keep as much for itself.
void keepFreedMemory()
{
    constexpr int enough = 32 * 1024 * 1024;
    mallopt(M_MMAP_THRESHOLD, enough);
    mallopt(M_TRIM_THRESHOLD, 2 * enough);
    mallopt(M_TOP_PAD, enough / 2);
    mallopt(M_ARENA_MAX, 1);
}

bool openFolders(const LaunchSettings& settings)
{
    if (!settings.dataFolder.empty())
        files::setAssetRoot(settings.dataFolder);
    if (!settings.requiredData.empty() && !files::holdsAssets(settings.requiredData)) {
        log(LogPriority::error, "engine",
            "the game's data is missing: there are no files in " + files::assetRoot() +
                settings.requiredData);
        return false;
    }
    if (!settings.prefsFolder.empty() && !files::setWritableFolder(settings.prefsFolder))
        return false;

    files::setAssetsProtected(true);
    for (const std::string& path : files::overriddenAssets())
        log(LogPriority::warning, "engine", "using your own " + files::writableFolder() + path);
    return true;
}

// A given density stands for a phone's screen, which is wider than the usual window, and small.
std::optional<Size> wantedWindowSize(const LaunchSettings& settings)
{
    constexpr Size phone = {1280, 720};
    return settings.dpi && !settings.size ? phone : settings.size;
}

bool isPress(const SDL_Event& event)
{
    return event.type == SDL_KEYDOWN || event.type == SDL_MOUSEBUTTONDOWN ||
           event.type == SDL_FINGERDOWN;
}

bool readScript(const std::string& path, InputScript& script)
{
    if (path.empty())
        return true;

    // getline turns a read error, such as that of a folder, into a flag instead of an exception.
    std::ifstream file(path);
    std::string text;
    for (std::string line; std::getline(file, line);)
        text += line + '\n';
    const std::optional<std::string> complaint =
        file.eof() ? script.parse(text) : std::optional<std::string>("can't be read");
    if (complaint)
        log(LogPriority::error, "engine", path + ": " + *complaint);
    return !complaint;
}

// Xlib calls exit in the middle of a frame when the X server has gone, and a script can do so too. The destructors
// of static objects would then save what is still in use, to folders whose names are destroyed already.
void skipDestructors(int exitCode, void*)
{
    if (!Engine::current())
        return;
    std::fflush(nullptr);
    std::_Exit(exitCode);
}

}

Engine::Engine(LaunchSettings settings)
    : launchSettings(std::move(settings)),
      areFoldersReady(openFolders(launchSettings)),
      viewPart(std::make_unique<View>(launchSettings.headless, wantedWindowSize(launchSettings),
                                      launchSettings.fullscreen)),
      inputPart(std::make_unique<Input>(*viewPart)),
      queuePart(std::make_unique<RenderQueue>()),
      texturePart(std::make_unique<TextureCache>()),
      audioPart(std::make_unique<Audio>(launchSettings.headless)),
      httpPart(std::make_unique<Http>()),
      windowEvents(std::make_unique<WindowEvents>(*inputPart, *viewPart)),
      script(std::make_unique<InputScript>())
{
    keepFreedMemory();
    device::setSettings(launchSettings.services);
    device::setPixelsPerInch(launchSettings.dpi);
    running = this;
}

Engine::~Engine()
{
    endScene();
    texturePart.reset();
    Texture::forgetContext();
    files::setAssetsProtected(false);
    running = nullptr;
}

Engine* Engine::current()
{
    return running;
}

int Engine::run(Application& application)
{
    if (!areFoldersReady)
        return 1;

    // Two copies would overwrite each other's progress.
    const files::FolderLock lock;
    if (lock.isHeldByAnother()) {
        log(LogPriority::error, "engine",
            "the game is already running with the folder " + files::writableFolder());
        return 1;
    }

    const QuitSignals signals;
    if (!launch(application))
        return 1;
    // What is registered last runs first, so this comes before the clean-up of the graphics driver too.
    [[maybe_unused]] static const int registered = on_exit(skipDestructors, nullptr);

    while (!ending) {
        if (signals.hasArrived())
            endMainLoop();
        dispatchEvents();
        if (stopped) {
            std::this_thread::sleep_for(pace.getInterval());
            continue;
        }
        measureDelta();
        drawScene();
        showFrame();
        if (launchSettings.frames && framesDone >= *launchSettings.frames)
            endMainLoop();
        else
            waitForNextFrame();
    }

    const bool isSaved = launchSettings.screenshotFile.empty() ||
                         savePng(readFrame(), launchSettings.screenshotFile);
    endScene();
    return isSaved ? exitCode : 1;
}

bool Engine::launch(Application& newApplication)
{
    if (!areFoldersReady || !readScript(launchSettings.inputFile, *script))
        return false;

    application = &newApplication;
    application->libraryInit();
    if (!viewPart->openSurface(application->surfaceAttributes()))
        return false;
    if (application->didFinishLaunching() && scene)
        return true;
    log(LogPriority::error, "engine", "the game did not start");
    return false;
}

void Engine::runScene(std::unique_ptr<Scene> newScene)
{
    if (scene)
        log(LogPriority::error, "engine", "there is a scene already");
    else
        scene = std::move(newScene);
}

void Engine::endScene()
{
    scene.reset();
}

// While the loop is stopped only window events are taken; input waits, so that no release is lost.
void Engine::dispatchEvents()
{
    if (!viewPart->pumpEvents()) {
        endWithDesktop();
        return;
    }
    if (!stopped) {
        windowEvents->beginFrame();
        active = hasFocus; // one frame late, so that the game notices the shortest loss
    }

    SDL_Event event;
    const auto next = [&](SDL_eventaction action) {
        return SDL_PeepEvents(&event, 1, action, SDL_FIRSTEVENT,
                              stopped ? SDL_WINDOWEVENT : SDL_LASTEVENT) > 0;
    };
    while (next(SDL_PEEKEVENT) && !windowEvents->mustWait(event) && next(SDL_GETEVENT)) {
        if (event.type == SDL_WINDOWEVENT)
            handleWindow(event.window.event);
        else
            windowEvents->handle(event);
        if (!hasFocus && isPress(event)) { // nobody returns the focus without a window manager
            hasFocus = true;
            viewPart->takeFocus();
        }
    }
    if (stopped)
        return;
    windowEvents->endFrame();
    script->play(framesDone + 1, *inputPart, *viewPart);
    httpPart->update();
}

void Engine::handleWindow(int event)
{
    stillFrames = 0; // the window may have lost its picture
    if (event == SDL_WINDOWEVENT_CLOSE)
        requestClose();
    if (event == SDL_WINDOWEVENT_FOCUS_GAINED)
        hasFocus = true;
    if (event == SDL_WINDOWEVENT_FOCUS_LOST) {
        hasFocus = active = false;
        windowEvents->letGo();
    }

    if (!application)
        return;
    if (event == SDL_WINDOWEVENT_MINIMIZED && !std::exchange(isInBackground, true)) {
        windowEvents->letGo();
        application->didEnterBackground();
    }
    if (event == SDL_WINDOWEVENT_RESTORED && std::exchange(isInBackground, false))
        application->willEnterForeground();
}

void Engine::measureDelta()
{
    const Clock::time_point now = Clock::now();
    const std::chrono::duration<double> elapsed = now - lastFrame.value_or(now);
    lastFrame = now;
    delta =
        float(launchSettings.step.value_or(elapsed.count() > longestFrame ? 0 : elapsed.count()));
}

void Engine::drawScene()
{
    queuePart->open();
    Texture::freeReleased();
    if (scene)
        scene->draw(*queuePart);
    queuePart->close();
}

// Paints no picture that has stood still for half a second, and none that comes too late.
void Engine::showFrame()
{
    const bool isInTime = launchSettings.step || pace.paintsFrame(Clock::now());
    const bool isStill = !std::exchange(Texture::hasAnyChanged, false) &&
                         queuePart->looksAsBefore() && !launchSettings.step;
    stillFrames = isStill ? stillFrames + 1 : 0;
    wasPainted = isInTime && stillFrames <= stillFramesPainted;
    if (!wasPainted) {
        ++framesDone;
        return;
    }
    render();
    present();
}

bool Engine::wasFrameSeen() const
{
    return wasPainted && viewPart->isSeen();
}

void Engine::render()
{
    viewPart->beginFrame();
    queuePart->execute(viewPart->designResolution());
}

void Engine::present()
{
    viewPart->present();
    ++framesDone;
}

void Engine::stepFrame(double newDelta)
{
    delta = float(newDelta);
    drawScene();
    render();
    present();
}

Image Engine::readFrame()
{
    render();
    return viewPart->readFrame();
}

void Engine::setFrameInterval(double seconds)
{
    if (seconds > 0)
        pace.setInterval(std::chrono::duration<double>(seconds));
}

void Engine::waitForNextFrame()
{
    if (!launchSettings.step)
        std::this_thread::sleep_until(pace.endFrame(Clock::now()));
}

void Engine::requestClose()
{
    if (!closeGuard || !closeGuard())
        endMainLoop();
    else
        viewPart->askForAttention(); // the question may wait in a minimised window
}

// Nobody could answer a question any more. Another frame could hang in SDL or crash in the graphics driver.
void Engine::endWithDesktop()
{
    stopFrameLoop();
    endMainLoop();
}

void Engine::endMainLoop()
{
    ending = true;
}

void Engine::stopFrameLoop()
{
    stopped = true;
    audioPart->pauseAll();
}

void Engine::startFrameLoop()
{
    if (!std::exchange(stopped, false))
        return;
    lastFrame.reset();
    audioPart->resumeAll();
}

}
