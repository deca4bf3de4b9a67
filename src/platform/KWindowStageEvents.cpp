/*
 * Turns touches, keys, text, mouse input and acceleration from the host into KEvents for one
 * callback. A finger has an entry in touchTracks from its first contact until it lifts, and one of
 * them, the primary, also acts as the left mouse button, so code that knows only the mouse can
 * follow it. Key, button and pointer changes go to KInput before the matching event goes out.
 * Every event ends in send, which works synchronously.
 */
#include "platform/KWindowStage.h"

#include "platform/KMiscTools.h"
#include "platform/KTSL.h"

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <limits>

namespace {

constexpr int leftButton = 1;
constexpr std::size_t mostTouchesExpected = 20;
constexpr float primaryTouchSeconds = 30; // then the next finger takes the pointer over

float gameSeconds()
{
    return static_cast<float>(KMiscTools::getMilliseconds()) / 1000;
}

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
    case host::TouchPhase::ended:
    case host::TouchPhase::cancelled:
        messageOnTouchEnded(touch);
        break;
    }
}

void KWindowStage::messageOnTouchBegan(const host::Touch& touch)
{
    // The track must be in the list before sendTouch runs, as the event's index and count are
    // taken from the list.
    const Position position = toWindow(touch.position);
    const int trackId = fetchNewTouchTrackID();
    touchTracks.push_back({trackId, touch.id});
    // The list has no hard limit: the 21st finger reports a failed assertion, but its track has
    // been added by then.
    if (touchTracks.size() > mostTouchesExpected)
        KTSL::assertionFailed();
    sendTouch(touchBegan, touchTracks.back(), position, {0, 0});

    // A finger that lands over 30 seconds after the last primary press takes over: a release goes
    // out first, then its own press. The old finger's id no longer matches primaryTouchTrackId, so
    // from then on it sends touch events only. Within the 30 seconds, a finger that lands while
    // another is primary sends just its touch event.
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

void KWindowStage::messageOnTouchMoved(const host::Touch& touch)
{
    const auto found = findTrack(touch.id);
    if (found == touchTracks.end()) {
        KTSL::assertionFailed();
        return;
    }

    const int trackId = found->trackId;
    const Position position = toWindow(touch.position);
    sendTouch(touchMoved, *found, position, toWindow(touch.previous));
    if (trackId != primaryTouchTrackId)
        return;

    KInput::onMouseMove(position.x, position.y);
    sendMouse(eventPointerMoved, position, leftButton);
}

void KWindowStage::messageOnTouchEnded(const host::Touch& touch)
{
    // The host names a finger by its own id; events carry the track id instead.
    const auto found = findTrack(touch.id);
    if (found == touchTracks.end()) {
        KTSL::assertionFailed();
        return;
    }

    // Copied because erasing the track invalidates `found`, and the id is still needed for the
    // comparison below.
    const int trackId = found->trackId;
    const Position position = toWindow(touch.position);
    // Sent before the track is erased, so the lifted finger still has an index and is included in
    // touchCount: the last finger to lift reports a count of 1.
    sendTouch(touchEnded, *found, position, toWindow(touch.previous));
    std::erase_if(touchTracks, [=](const TouchTrack& track) { return track.trackId == trackId; });
    if (trackId != primaryTouchTrackId)
        return;

    KInput::onMouseUp(position.x, position.y);
    sendMouse(eventButtonReleased, position, leftButton);
    // No remaining finger is promoted. The pointer stays free until a new finger lands.
    primaryTouchTrackId = noTouch;
}

void KWindowStage::onKey(host::Key key, bool pressed)
{
    if (!pressed) {
        KInput::messageKeyReleased(key);
        sendKey(eventKeyReleased, key);
        return;
    }

    KInput::messageKeyPressed(key);
    sendKey(eventKeyPressed, key);
    if (key == host::Key::backspace) // the only character that isn't typed text
        sendCharacter('\b');
}

void KWindowStage::onText(const std::string& utf8)
{
    // Sends one event per byte, so a character outside ASCII arrives in pieces: é takes two
    // events.
    for (const char byte : utf8)
        sendCharacter(byte);
}

void KWindowStage::onMouseMove(host::Point point)
{
    const Position position = toWindow(point);
    KInput::onMouseMove(position.x, position.y);
    // Button 0 whether or not a button is held, whereas a moving primary finger sends leftButton.
    sendMouse(eventPointerMoved, position, 0);
}

void KWindowStage::onMouseButton(int, bool pressed,
                                 host::Point point) // each counts as the left one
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
    event.wheelDelta =
        static_cast<std::int16_t>(std::clamp<int>(steps, Delta::min(), Delta::max()));
    send(event);
}

// The axes are turned a quarter turn, since the device is held sideways.
void KWindowStage::onAcceleration(float x, float y, float z)
{
    KEvent event;
    event.type = eventAcceleration;
    // A reading of (1, 2, 3) is sent as (2, -1, 3).
    event.accelX = y;
    event.accelY = -x;
    event.accelZ = z;
    send(event);
}

KWindowStage::Position KWindowStage::toWindow(host::Point point) const
{
    Position position;
    convertStageToWindowCoords(static_cast<int>(point.x), static_cast<int>(point.y), position.x,
                               position.y);
    return position;
}

std::vector<KWindowStage::TouchTrack>::iterator KWindowStage::findTrack(int touchId)
{
    // Gives end() for an unknown id, which callers must check. Adding or erasing a track
    // invalidates the result.
    return std::ranges::find(touchTracks, touchId, &TouchTrack::touchId);
}

void KWindowStage::sendTouch(KTouchPhase phase, const TouchTrack& track, Position position,
                             Position previous)
{
    KEvent event;
    event.type = eventTouch;
    event.touchPhase = phase;
    event.touchTrackId = track.trackId;
    // The index is the distance from the start of the list, so `track` must refer to an element of
    // touchTracks and never to a copy.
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
    // The character is looked up from the translated key, so event.key has to be set first. The
    // call needs hasCharacter, but its value isn't used here.
    event.character = KInput::getCharacterFromTSLKey(event.key, false, hasCharacter);
    send(event);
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
    // Without a callback the event is dropped. The event is a local of the sending method, so the
    // callback must not keep the pointer after it returns.
    if (callback)
        callback(&event);
}
