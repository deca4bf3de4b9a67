#include "platform/KWindowStage.h"

#include "host/Engine.h"
#include "platform/KGraphicStage.h"
#include "platform/KMatrix.h"
#include "platform/KSysAndroid.h"
#include "platform/KTSL.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int lastTouchTrackId = 1000000;
constexpr float largestInset = 0.05f; // of the screen's width

host::Size screenSize()
{
    host::Engine* engine = host::Engine::current();
    return engine ? engine->view().screenSizePx() : host::Size{};
}

host::Transform translation(float x, float y)
{
    return {1, 0, 0, 1, x, y};
}

}

KWindowStage::KWindowStage()
{
    if (host::Engine* engine = host::Engine::current())
        engine->input().add(*this);
}

KWindowStage::~KWindowStage()
{
    if (host::Engine* engine = host::Engine::current())
        engine->input().remove(*this);
    KGraphicStage::cleanup();
}

void KWindowStage::setupSafeAreaInsets(int, int height)
{
    const host::Size screen = screenSize();
    const int shorterSide = std::min(screen.width, screen.height);
    if (shorterSide <= 0) {
        setSafeAreaInsetsPixels(0, 0, 0, 0);
        return;
    }

    const int most = static_cast<int>(static_cast<float>(screen.width) * largestInset + 0.5f);
    const float scale = static_cast<float>(height) / static_cast<float>(shorterSide);
    const auto inset = [&](int devicePixels) {
        return scale * static_cast<float>(std::min(most, devicePixels));
    };

    const float side = inset(KSysAndroid::getSafeInsetBiggestSide());
    const float edge = inset(KSysAndroid::getWaterfallPhoneBiggestSide());
    setSafeAreaInsetsPixels(side, edge, side, edge);
}

void KWindowStage::setSafeAreaInsetsPixels(float left, float top, float right, float bottom)
{
    safeAreaInsetLeftPixels = left;
    safeAreaInsetTopPixels = top;
    safeAreaInsetRightPixels = right;
    safeAreaInsetBottomPixels = bottom;
    safeAreaInsetSet = true;
}

bool KWindowStage::createGameWindow(long width, long height, long, bool, const char*, long)
{
    host::Engine* engine = host::Engine::current();
    if (!engine || !engine->view().create("Morvimarine"))
        return false;

    windowWidth = static_cast<int>(width);
    windowHeight = static_cast<int>(height);
    engine->setFrameInterval(1.0 / 60);
    engine->view().setDesignResolution(windowWidth, windowHeight);

    KGraphicStage::setup(windowWidth, windowHeight);
    KInput::initialize(this);
    return true;
}

long KWindowStage::getDesktopWidth()
{
    return screenSize().width;
}

long KWindowStage::getDesktopHeight()
{
    return screenSize().height;
}

void KWindowStage::setWorldView(float dx, float dy, float angle, float zoom, bool flag)
{
    setClipRect(false, 0, 0, 0, 0);
    if (flag)
        KTSL::assertionFailed();
    if (KGraphicStage::posInStageMatrixStack != 0) {
        KTSL::assertionFailed();
        return;
    }

    const auto middleX = static_cast<float>(KGraphicStage::windowWidth / 2);
    const auto middleY = static_cast<float>(KGraphicStage::windowHeight / 2);
    const float cosine = std::cos(angle) * zoom;
    const float sine = std::sin(angle) * zoom;
    const host::Transform turnAndZoom{cosine, sine, -sine, cosine, 0, 0};
    KGraphicStage::getCurrentMatrix() =
        translation(middleX + dx, middleY + dy) * turnAndZoom * translation(-middleX, -middleY);
}

// The matrix works on window pixels whose y is negated, so that its translation points up.
void KWindowStage::setWorldMatrix(const KMatrix* matrix)
{
    if (KGraphicStage::posInStageMatrixStack != 0) {
        KTSL::assertionFailed();
        return;
    }

    const float* m = matrix->m;
    const auto height = static_cast<float>(KGraphicStage::windowHeight);
    const host::Transform world{m[0], m[1], m[4], m[5], m[12], m[13]};
    KGraphicStage::getCurrentMatrix() = translation(0, height) * world * translation(0, -height);
}

void KWindowStage::setClipRect(bool enable, float x1, float y1, float x2, float y2)
{
    if (!enable && !clipActive)
        return;

    clipActive = enable;
    if (!enable) {
        KGraphicStage::queueClip({});
        return;
    }

    const auto within = [](float value, int most) {
        return std::trunc(std::clamp(value, 0.0f, static_cast<float>(most)));
    };
    const float left = within(x1, windowWidth);
    const float top = within(y1, windowHeight);
    const float right = within(x2, windowWidth);
    const float bottom = within(y2, windowHeight);
    KGraphicStage::queueClip({.enabled = true,
                              .x = left,
                              .y = static_cast<float>(windowHeight) - bottom,
                              .width = std::max(right - left, 0.0f), // crossed corners clip all
                              .height = std::max(bottom - top, 0.0f)});
}

void KWindowStage::setMaxFrameRate(long framesPerSecond)
{
    host::Engine* engine = host::Engine::current();
    if (engine && framesPerSecond > 0)
        engine->setFrameInterval(1.0 / static_cast<double>(framesPerSecond));
}

void KWindowStage::setIdleTimerDisabled(bool disabled)
{
    if (host::Engine* engine = host::Engine::current())
        engine->view().setKeepScreenOn(disabled);
}

void KWindowStage::setQuit(bool quit)
{
    quitRequested = quit;
    if (host::Engine* engine = host::Engine::current())
        engine->endMainLoop();
}

void KWindowStage::setMainLoopVars(bool timed, int frameTime, int maxUpdatesSinceDraw)
{
    timedMainLoop = timed;
    timedMainLoopFrameTime = frameTime;
    timedMainLoopMaxUpdates = maxUpdatesSinceDraw;
}

void KWindowStage::simulateTouchscreen(bool on)
{
    touchscreenSimulated = on;
    KInput::simulateTouchscreen(on);
}

void KWindowStage::convertStageToWindowCoords(int x, int y, int& windowX, int& windowY) const
{
    windowX = x;
    windowY = windowHeight - y;
}

int KWindowStage::fetchNewTouchTrackID()
{
    const int id = nextTouchTrackId;
    nextTouchTrackId = id < lastTouchTrackId ? id + 1 : 0;
    return id;
}
