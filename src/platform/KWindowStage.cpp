/*
 * Translates the host's input into KEvents for a single callback, and turns view and clip requests
 * into matrices and rectangles for KGraphicStage. Host positions have y up and window positions y
 * down, so input passes through toWindow and clip rectangles are flipped. Both need the window
 * size, which is 0 until createGameWindow succeeds. Where a handler also feeds KInput, it does so
 * before sending the matching key or mouse event, so the callback sees the new state there.
 */
#include "platform/KWindowStage.h"

#include "host/Engine.h"
#include "platform/KMiscTools.h"
#include "platform/KSysAndroid.h"
#include "platform/KTSL.h"
#include "platform/drawing/KGraphicStage.h"
#include "platform/drawing/KMatrix.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <iterator>
#include <limits>

namespace {

constexpr float largestInset = 0.05f; // of the screen's width
constexpr int leftButton = 1;
constexpr int lastTouchTrackId = 1000000;
constexpr std::size_t mostTouchesExpected = 20;
constexpr float primaryTouchSeconds = 30; // then the next finger takes the pointer over

host::Size screenSize()
{
    host::Engine* engine = host::Engine::current();
    return engine ? engine->view().screenSizePx() : host::Size{};
}

float gameSeconds()
{
    return static_cast<float>(KMiscTools::getMilliseconds()) / 1000;
}

host::Transform translation(float x, float y)
{
    return {1, 0, 0, 1, x, y};
}

}

KWindowStage::KWindowStage()
{
    if (host::Engine* engine = host::Engine::current()) {
        engine->input().add(*this);
        engine->input().setAccelerometerOn(true);
    }
}

KWindowStage::~KWindowStage()
{
    if (host::Engine* engine = host::Engine::current()) {
        engine->input().remove(*this);
        engine->input().setAccelerometerOn(false);
    }
    // Runs whether or not there is still an engine.
    KGraphicStage::cleanup();
}

// The cut-out inset goes to the left and right margins and the curved edge to the top and bottom.
// The width isn't used, because one scale, taken from the height, serves both directions.
void KWindowStage::setupSafeAreaInsets(int, int height)
{
    const host::Size screen = screenSize();
    const float side = toSafeAreaInset(KSysAndroid::getSafeInsetBiggestSide(), screen, height);
    const float edge = toSafeAreaInset(KSysAndroid::getWaterfallPhoneBiggestSide(), screen, height);
    setSafeAreaInsetsPixels(side, edge, side, edge);
}

float KWindowStage::toSafeAreaInset(int devicePixels, host::Size screen, int gameHeight)
{
    const int shorterSide = std::min(screen.width, screen.height);
    // Without a screen size the division below would be by zero.
    if (shorterSide <= 0)
        return 0;

    // The inset is capped at a twentieth of the screen's width, rounded, and then scaled from
    // device to game pixels. On a 2400 x 1080 screen with a game height of 720, the cap is 120 and
    // the scale 2/3: an inset of 90 gives 60, and one of 150 is cut to 120 and gives 80.
    const int most = static_cast<int>(static_cast<float>(screen.width) * largestInset + 0.5f);
    const float scale = static_cast<float>(gameHeight) / static_cast<float>(shorterSide);
    return scale * static_cast<float>(std::min(most, devicePixels));
}

void KWindowStage::setSafeAreaInsetsPixels(float left, float top, float right, float bottom)
{
    safeAreaInsetLeftPixels = left;
    safeAreaInsetTopPixels = top;
    safeAreaInsetRightPixels = right;
    safeAreaInsetBottomPixels = bottom;
    // Zero is a valid margin, so the flag is what tells set margins from the initial ones.
    safeAreaInsetSet = true;
}

bool KWindowStage::createGameWindow(long width, long height, long, bool, const char*, long)
{
    host::Engine* engine = host::Engine::current();
    if (!engine || !engine->view().create("Morvimarine"))
        return false;

    // The size is stored only once the view exists, so a failed call leaves the old one. It has to
    // be stored before the design resolution and KGraphicStage are set up from it.
    windowWidth = static_cast<int>(width);
    windowHeight = static_cast<int>(height);
    setMaxFrameRate(60);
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
    // The clip is dropped first, so it is gone even when the new view is refused below.
    setClipRect(false, 0, 0, 0, 0);
    if (flag)
        KTSL::assertionFailed();
    // The view can be replaced only while the matrix stack is at its start. With anything pushed,
    // the call logs and leaves the matrix alone.
    if (KGraphicStage::posInStageMatrixStack != 0) {
        KTSL::assertionFailed();
        return;
    }

    const auto middleX = static_cast<float>(KGraphicStage::windowWidth / 2);
    const auto middleY = static_cast<float>(KGraphicStage::windowHeight / 2);
    const float cosine = std::cos(angle) * zoom;
    const float sine = std::sin(angle) * zoom;
    // Read the product below from right to left: the middle moves to the origin, the turn and zoom
    // are applied, and the middle moves back with the offset added. In an 800 x 600 window with
    // zoom 2 and no turn or offset, (500, 300) becomes (100, 0), then (200, 0), then (600, 300),
    // while (400, 300) stays put.
    const host::Transform turnAndZoom{cosine, sine, -sine, cosine, 0, 0};
    KGraphicStage::getCurrentMatrix() =
        translation(middleX + dx, middleY + dy) * turnAndZoom * translation(-middleX, -middleY);
}

void KWindowStage::setWorldMatrix(const KMatrix* matrix)
{
    if (KGraphicStage::posInStageMatrixStack != 0) {
        KTSL::assertionFailed();
        return;
    }

    // Only the x and y parts of the matrix are used: two axes from elements 0, 1, 4 and 5, and the
    // shift from 12 and 13. Unlike setWorldView, this leaves the clip as it is.
    const float* m = matrix->m;
    const auto height = static_cast<float>(KGraphicStage::windowHeight);
    const host::Transform world{m[0], m[1], m[4], m[5], m[12], m[13]};
    // With y up, the top left corner is at (0, height), so that point is moved to the origin and
    // back. At height 600 and a scale of 2, (10, 590) becomes (10, -10), then (20, -20), then (20,
    // 580).
    KGraphicStage::getCurrentMatrix() = translation(0, height) * world * translation(0, -height);
}

void KWindowStage::setClipRect(bool enable, float x1, float y1, float x2, float y2)
{
    // Each setWorldView call switches the clip off, so this avoids queueing a change when there is
    // none.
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
    // Corners are held inside the window and cut to whole pixels: -20 becomes 0 and 100.7 becomes
    // 100.
    const float left = within(x1, windowWidth);
    const float top = within(y1, windowHeight);
    const float right = within(x2, windowWidth);
    const float bottom = within(y2, windowHeight);
    // The rectangle is given by its lower edge, since y points up here. In a window 600 high, y
    // from 100 to 250 becomes y 350 with height 150.
    KGraphicStage::queueClip({.enabled = true,
                              .x = left,
                              .y = static_cast<float>(windowHeight) - bottom,
                              .width = std::max(right - left, 0.0f), // crossed corners clip all
                              .height = std::max(bottom - top, 0.0f)});
}

void KWindowStage::setMaxFrameRate(long framesPerSecond)
{
    host::Engine* engine = host::Engine::current();
    // Zero would divide by zero and a negative rate has no meaning, so both keep the current
    // interval.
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
    // With a height of 600, y 600 becomes 0 and y 0 becomes 600.
    windowX = x;
    windowY = windowHeight - y;
}

int KWindowStage::fetchNewTouchTrackID()
{
    const int id = nextTouchTrackId;
    nextTouchTrackId = id < lastTouchTrackId ? id + 1 : 0;
    return id;
}

void KWindowStage::onTouch(const host::Touch& touch)
{
    switch (touch.phase) {
    case host::TouchPhase::began:
        messageOnTouchBegan(touch);
        break;
    case host::TouchPhase::moved:
        messageOnTouchMoved(touch);
        break;
    // A cancelled touch must also leave the list and let go of the pointer, so it is handled as an
    // ended one.
    case host::TouchPhase::ended:
    case host::TouchPhase::cancelled:
        messageOnTouchEnded(touch);
        break;
    }
}

void KWindowStage::messageOnTouchBegan(const host::Touch& touch)
{
    const Position position = toWindow(touch.position);
    const int trackId = fetchNewTouchTrackID();
    // The track is added before the event is sent, so that the event's index and count include the
    // new touch.
    touchTracks.push_back({trackId, touch.id});
    if (touchTracks.size() > mostTouchesExpected)
        KTSL::assertionFailed();
    sendTouch(touchBegan, touchTracks.back(), position, {0, 0});

    // Say the primary touch began at second 100 and is still held: a touch at 125 is reported as a
    // touch only, while one at 131 releases the button and presses it again as the new primary.
    // The older finger then sends touch events only.
    if (gameSeconds() - primaryTouchTime > primaryTouchSeconds) {
        KInput::onMouseUp(position.x, position.y);
        sendMouse(eventButtonReleased, position, leftButton);
    } else if (primaryTouchTrackId != noTouch) {
        return;
    }

    primaryTouchTrackId = trackId;
    primaryTouchTime = gameSeconds();
    KInput::onMouseDown(position.x, position.y);
    sendMouse(eventButtonPressed, position, leftButton);
}

// The callback may change the list of tracks, so the touch is identified by its id afterwards.
bool KWindowStage::followTouch(KTouchPhase phase, const host::Touch& touch, const char* operation)
{
    const auto found = std::ranges::find(touchTracks, touch.id, &TouchTrack::touchId);
    if (found == touchTracks.end()) {
        // Passing the operation makes the log name the handler that called, not this helper.
        KTSL::assertionFailed(__FILE__, operation);
        return false;
    }

    const int trackId = found->trackId;
    // Sent before the track is erased, so the event for an ending touch still counts that touch
    // and has a valid index.
    sendTouch(phase, *found, toWindow(touch.position), toWindow(touch.previous));
    if (phase == touchEnded)
        std::erase_if(touchTracks, [=](const TouchTrack& t) { return t.trackId == trackId; });
    return trackId == primaryTouchTrackId;
}

void KWindowStage::messageOnTouchMoved(const host::Touch& touch)
{
    if (!followTouch(touchMoved, touch))
        return;

    const Position position = toWindow(touch.position);
    KInput::onMouseMove(position.x, position.y);
    sendMouse(eventPointerMoved, position, leftButton);
}

void KWindowStage::messageOnTouchEnded(const host::Touch& touch)
{
    if (!followTouch(touchEnded, touch))
        return;

    const Position position = toWindow(touch.position);
    KInput::onMouseUp(position.x, position.y);
    sendMouse(eventButtonReleased, position, leftButton);
    // The next touch to begin may now take the pointer. Fingers that are already down stay plain
    // touches.
    primaryTouchTrackId = noTouch;
}

void KWindowStage::onKey(host::Key key, bool pressed)
{
    if (!pressed) {
        KInput::messageKeyReleased(key);
        sendKey(eventKeyReleased, key);
        return;
    }

    // Text input gives every character but Backspace. While it is off, the keys themselves do, because the
    // developer code can be typed anywhere.
    const bool givesCharacter =
        key == host::Key::backspace || !host::Engine::current()->input().isTextInputOn();
    // KInput comes first, because sendCharacterOf reads the shift keys from it. Whether a
    // character follows was settled above, before the callback could switch text input on or off.
    KInput::messageKeyPressed(key);
    sendKey(eventKeyPressed, key);
    if (givesCharacter)
        sendCharacterOf(key);
}

void KWindowStage::onText(const std::string& utf8)
{
    // Each byte is an event of its own, so a character outside ASCII arrives as several.
    for (const char byte : utf8)
        sendCharacter(byte);
}

void KWindowStage::onMouseMove(host::Point point)
{
    const Position position = toWindow(point);
    KInput::onMouseMove(position.x, position.y);
    // Mouse moves carry button 0, while moves of the primary touch carry the left button.
    sendMouse(eventPointerMoved, position, 0);
}

// Each button counts as the left one.
void KWindowStage::onMouseButton(int, bool pressed, host::Point point)
{
    const Position position = toWindow(point);
    if (pressed)
        KInput::onMouseDown(position.x, position.y);
    else
        KInput::onMouseUp(position.x, position.y);
    sendMouse(pressed ? eventButtonPressed : eventButtonReleased, position, leftButton);
}

void KWindowStage::onMouseWheel(int steps, host::Point point)
{
    using Delta = std::numeric_limits<std::int16_t>;

    const Position position = toWindow(point);
    KEvent event;
    event.type = eventWheel;
    event.mouseX = position.x;
    event.mouseY = position.y;
    // Clamped before it is narrowed to 16 bits: 40000 steps become 32767 instead of wrapping to a
    // negative number.
    event.wheelDelta =
        static_cast<std::int16_t>(std::clamp<int>(steps, Delta::min(), Delta::max()));
    send(event);
}

// The axes are turned a quarter turn, since the device is held sideways.
void KWindowStage::onAcceleration(float x, float y, float z)
{
    KEvent event;
    event.type = eventAcceleration;
    // For example, (0.25, 1, z) is reported as (1, -0.25, z).
    event.accelX = y;
    event.accelY = -x;
    event.accelZ = z;
    send(event);
}

// A pixel is named by its top left corner. Since y is turned round, that is upward here.
KWindowStage::Position KWindowStage::toWindow(host::Point point) const
{
    Position position;
    // In a window 600 high, a point at (10.4, 599.2) is rounded to (10, 600) and becomes pixel
    // (10, 0). A y of 0.5 is rounded up to 1 and gives row 599, the last.
    convertStageToWindowCoords(static_cast<int>(std::floor(point.x)),
                               static_cast<int>(std::ceil(point.y)), position.x, position.y);
    return position;
}

void KWindowStage::sendTouch(KTouchPhase phase, const TouchTrack& track, Position position,
                             Position previous)
{
    KEvent event;
    event.type = eventTouch;
    event.touchPhase = phase;
    event.touchTrackId = track.trackId;
    // The index comes from the track's address, so the track must be an element of touchTracks,
    // not a copy. It is read only before the send, since the callback may change the list.
    event.touchIndex = &track - touchTracks.data();
    event.touchCount = std::ssize(touchTracks);
    event.touchX = position.x;
    event.touchY = position.y;
    event.touchPrevX = previous.x;
    event.touchPrevY = previous.y;
    event.touchKey = track.trackId;
    send(event);
}

void KWindowStage::sendMouse(KEventType type, Position position, int button)
{
    KEvent event;
    event.type = type;
    event.mouseX = position.x;
    event.mouseY = position.y;
    event.mouseButton = button;
    send(event);
}

void KWindowStage::sendKey(KEventType type, host::Key key)
{
    bool hasCharacter = false;
    KEvent event;
    event.type = type;
    event.nativeKey = static_cast<std::int64_t>(key);
    event.key = KInput::getTSLKey(event.nativeKey);
    // Key events carry the character without shift. The shifted one goes out separately through
    // sendCharacterOf.
    event.character = KInput::getCharacterFromTSLKey(event.key, false, hasCharacter);
    send(event);
}

void KWindowStage::sendCharacterOf(host::Key key)
{
    const bool shift = KInput::isPressed(keyLeftShift) || KInput::isPressed(keyRightShift);
    bool hasCharacter = false;
    const char character = KInput::getCharacterFromTSLKey(KInput::getTSLKey(static_cast<long>(key)),
                                                          shift, hasCharacter);
    // Keys that stand for no character send nothing here.
    if (hasCharacter)
        sendCharacter(character);
}

void KWindowStage::sendCharacter(char character)
{
    KEvent event;
    event.type = eventCharacter;
    event.character = character;
    send(event);
}

void KWindowStage::send(KEvent& event)
{
    // The event lives on the sender's stack, so the callback must not keep the pointer. Until a
    // callback is set, events are dropped, though KInput is still updated.
    if (callback)
        callback(&event);
}
