/*
 * Opens and closes the platform window, builds the root of the window tree, and passes tree,
 * widget and service calls on to the objects that do the work. The first call of instance()
 * constructs the manager and then runs create(), which opens the window, fits the root to it,
 * connects the event callback and makes the toolkit's own widgets last. Once the screens exist,
 * initRun() looks them up, and run() alternates update and draw until the window quits. The
 * platform window is held outside the manager, so it can be there before the manager is.
 */
#include "gui/Manager.h"

#include "core/Device.h"
#include "core/math/Numbers.h"
#include "core/text/Text.h"
#include "gui/GameServices.h"
#include "gui/ManagerWidgets.h"
#include "gui/ScreenNames.h"
#include "gui/Transition.h"
#include "gui/Window.h"
#include "gui/input/Input.h"
#include "gui/input/TextInputSwitch.h"
#include "host/Device.h"
#include "host/Engine.h"
#include "host/Log.h"
#include "platform/KMiscTools.h"
#include "platform/KTSL.h"
#include "platform/KWindowStage.h"
#include "profile/Achievements.h"
#include "profile/Options.h"

#include <array>

namespace BGUI {

namespace {

// Held here because the static createKWindow() can be called without a manager; create() then uses
// the window that it finds. display.window mirrors this pointer and has to change with it.
std::unique_ptr<KWindow> classWindow;

}

KWindow* Manager::createKWindow()
{
    classWindow.reset(); // the old window must unregister its input listener first
    classWindow = KTSL::createKWindow(rendererStage, false);
    display.window = classWindow.get();
    return classWindow.get();
}

// create() runs after construction, because the objects that it makes call instance() themselves.
Manager& Manager::instance()
{
    // A nested call made while create() runs ends here with the half-built manager, and so doesn't
    // start create() a second time.
    if (Manager* manager = existing())
        return *manager;
    Manager& manager = Singleton<Manager>::instance();
    manager.create();
    return manager;
}

// Defined here because the unique pointers need Window and ManagerWidgets as complete types, which
// the header only declares.
Manager::Manager() = default;

void Manager::create()
{
    if (!classWindow)
        createKWindow();

    windowOpen = openWindow();
    // A failed opening is tried once more with the default resolution, on a new platform window.
    // openWindow() reads the options again, so they have to be reset before the second call.
    if (!windowOpen) {
        Options::instance().setDefaultResolution();
        Options::instance().writeXML();
        createKWindow();
        windowOpen = openWindow();
    }
    // A second failure is only logged and creation goes on; callers learn of it from
    // isWindowOpen().
    if (!windowOpen)
        host::log(host::LogPriority::error, "gui", "no window could be opened");

    classWindow->setMainLoopVars(false, 16, 1);
    setAndroidEffectsBasedOnDeviceSpeed();
    classWindow->setIdleTimerDisabled(idleTimerDisabled);
    classWindow->setDefaultWorldView();
    fill(0, 0, 0);

    root = std::make_unique<Window>();
    // The root has no parent to measure itself by, so it is given the screen's size as that of its
    // parent, and its sprite's edges are set by hand.
    root->setParentPixSize(getWidth(), getHeight());
    root->setVirtSize(1, 1);
    root->setSpriteLeft(0);
    root->setSpriteTop(0);
    root->setSpriteRight(getWidth());
    root->setSpriteBottom(getHeight());

    // Connected only now, because messageCallback() passes events to the root without testing it
    // for null.
    classWindow->setTSLCallBack(managerCallbackFuncTSL);
    classWindow->enableMultiTouch(true);
    // With both set to the same reading, a button that is already held here doesn't count as a new
    // press in the first update.
    pointer = previousPointer = readPointer();

    // The hook may add to the root, but the widgets are still null: getTooltip(), getOkButton()
    // and the like work only after the next line.
    if (gameServices.lifecycle)
        gameServices.lifecycle->managerCreated(*this);
    widgets = std::make_unique<ManagerWidgets>(*root);
}

bool Manager::openWindow()
{
    // The size is stored first, as the safe area and the window below are set up from it.
    const Options& options = Options::instance();
    display.width = options.getWidth();
    display.height = options.getHeight();
    depth = options.getUseDepth();
    windowed = options.getWindowed();

    KWindowStage::setupSafeAreaInsets(getWidth(), getHeight());
    setSafeAreaInsets(roundToInt(KWindowStage::safeAreaInsetLeftPixels),
                      roundToInt(KWindowStage::safeAreaInsetTopPixels),
                      roundToInt(KWindowStage::safeAreaInsetRightPixels),
                      roundToInt(KWindowStage::safeAreaInsetBottomPixels));
    setActualToRenderMult(1);

    return classWindow->createGameWindow(getWidth(), getHeight(), depth, windowed,
                                         options.getWindowTitle().c_str(), 0);
}

Manager::~Manager()
{
    // The hook comes first, while the tree, the widgets and the platform window still exist. The
    // platform window goes last.
    if (gameServices.lifecycle)
        gameServices.lifecycle->managerEnds();
    root.reset();
    widgets.reset();
    while (!queuedTransitions.empty())
        takeQueuedTransition(); // deleting a transition may queue its successor

    classWindow.reset();
    display.window = nullptr;
}

KWindow* Manager::getWindow() const
{
    return classWindow.get();
}

// Without a manager there is no window to ask, and the answer is true.
bool Manager::appHasFocus()
{
    return !existing() || classWindow->hasFocus();
}

bool Manager::isApplicationActive()
{
    const host::Engine* engine = host::Engine::current();
    return !engine || engine->isActive();
}

void Manager::setWindowed(bool on)
{
    if (on == windowed)
        return;
    windowed = on;
    // The platform asks for the opposite value: full screen is true where windowed is false.
    classWindow->toggleFullScreen(!on);
}

void Manager::initRun()
{
    if (gameServices.lifecycle)
        gameServices.lifecycle->loadingFinished();
    // Looked up after the hook, so that screens added by it are found. Later code tests gameWindow
    // and optionsWindow before each use, so either may be empty.
    gameWindow = getChild(ScreenName::gameWindow);
    logoScreens = getChild(ScreenName::logoScreens);
    optionsWindow = getChild(ScreenName::optionsWindow);
}

void Manager::run()
{
    // Quitting is noticed only between frames: after an exit() during update(), that frame is
    // still drawn and flipped.
    while (!classWindow->isQuit()) {
        update();
        draw();
        classWindow->flipBackBuffer(true);
    }
}

void Manager::exit()
{
    // Set before terminate(), so that events arriving during the shutdown are already ignored by
    // managerCallbackFunc().
    exiting = true;
    classWindow->terminate();
}

void Manager::addWindow(Window* screen)
{
    root->addWindow(screen);
}

void Manager::removeWindow(Window* screen)
{
    root->removeWindow(screen);
}

Window* Manager::getChild(const std::string& name) const
{
    return root->getChild(name);
}

void Manager::moveChildToTopMes(Window* screen)
{
    root->moveChildToTopMes(screen);
}

void Manager::moveChildToTopMes(const std::string& name)
{
    root->moveChildToTopMes(name);
}

int Manager::screenToSpriteX(int x) const
{
    return root->screenToSpriteX(x);
}

int Manager::screenToSpriteY(int y) const
{
    return root->screenToSpriteY(y);
}

void Manager::addTransition(std::unique_ptr<Transition> transition, Window* window)
{
    // The plain pointer becomes a Watch in the queue, which is how attachTransitions() notices
    // that the window has been deleted in the meantime.
    queuedTransitions.push_back({std::move(transition), window});
}

// Takes the entry off the queue before the caller starts or destroys the transition, since either
// may append to the queue. The queue must not be empty.
Manager::QueuedTransition Manager::takeQueuedTransition()
{
    QueuedTransition first = std::move(queuedTransitions.front());
    queuedTransitions.pop_front();
    return first;
}

Tooltip* Manager::getTooltip() const
{
    return widgets->getTooltip();
}

TextBox* Manager::getDebugInfoBox() const
{
    return widgets->getDebugInfoBox();
}

TextButton* Manager::getOkButton() const
{
    return widgets->getOkButton();
}

TextButton* Manager::getYesButton() const
{
    return widgets->getYesButton();
}

TextButton* Manager::getNoButton() const
{
    return widgets->getNoButton();
}

void Manager::toggleShowFramerate()
{
    widgets->toggleShowFramerate();
}

ParticleEngine* Manager::getParticleEngine() const
{
    return gameServices.particles ? gameServices.particles->getParticleEngine() : nullptr;
}

ParticleEngine* Manager::getAdditiveParticleEngine() const
{
    return gameServices.particles ? gameServices.particles->getAdditiveParticleEngine() : nullptr;
}

Console* Manager::getConsolePrompt() const
{
    return gameServices.console;
}

bool Manager::getConsolePromptOpen() const
{
    return gameServices.console && gameServices.console->getConsolePromptOpen();
}

void Manager::setConsolePromptOpen(bool open)
{
    if (gameServices.console)
        gameServices.console->setConsolePromptOpen(open);
    // Tells whether the console's own key made this change. If so, isCommandKeyDown() holds back
    // that key's character while it is down; if the console was switched in another way, the
    // character passes.
    consoleKeyUsed = Input::instance().isDown(Input::graveKey);

    // On some layouts the console's key is a dead one, which would alter the next letter.
    TextInputSwitch::turnOn();
}

Achievements* Manager::getBrenmoSteamworks() const
{
    return Achievements::service;
}

void Manager::moreGamesButtonPressed()
{
    const std::string& address = host::device::setting("moregames");
    if (!address.empty())
        KMiscTools::launchURL(address);
}

void Manager::setAndroidEffectsBasedOnDeviceSpeed()
{
    // A slowish device keeps the frequent animation updates but loses debris and light rays; a
    // slow one loses all three. With several players they are off on every device.
    const bool isFast = !device.slowDevice && !device.slowishDevice;
    Options& options = Options::instance();
    options.setSinglePlayerEffectFrequentAnimationUpdate(!device.slowDevice);
    options.setSinglePlayerEffectLotsOfDebris(isFast);
    options.setSinglePlayerEffectLotsOfLightRays(isFast);
    options.setMultiPlayerEffectFrequentAnimationUpdate(false);
    options.setMultiPlayerEffectLotsOfDebris(false);
    options.setMultiPlayerEffectLotsOfLightRays(false);
}

void Manager::determineHardwareSpeed()
{
    Options& options = Options::instance();
    // From the second run on, the stored choice stands.
    if (options.getNumRuns() > 1)
        return;

    constexpr long enoughMemory = 500000;
    constexpr long largeTexture = 4096;
    long textureWidth = 0;
    long textureHeight = 0;
    classWindow->getMaxTextureSize(textureWidth, textureHeight);
    // Filled with zeros, so a name that is never written reads as empty text.
    std::array<char, 2048> adapterName{};
    classWindow->getAdapterName(adapterName.data(), adapterName.size());
    const std::string adapter = stringToLower(adapterName.data());

    // All conditions must hold together. One larger side is enough for the desktop: 1280 by 720
    // passes by its width, while 1024 by 768 fails. A texture limit of exactly 4096 both ways
    // fails too. The adapter's name is in lower case by now, so the search finds any spelling.
    options.setHighDetail((options.getDesktopWidth() > 1024 || options.getDesktopHeight() > 768) &&
                          classWindow->getVidMem() >= enoughMemory &&
                          (textureWidth > largeTexture || textureHeight > largeTexture) &&
                          adapter.find("intel") == std::string::npos &&
                          adapter.find("integrated") == std::string::npos);
}

}
