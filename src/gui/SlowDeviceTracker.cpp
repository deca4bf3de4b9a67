#include "gui/SlowDeviceTracker.h"

#include "core/Device.h"
#include "gui/GameServices.h"
#include "gui/Manager.h"
#include "platform/KMiscTools.h"
#include "platform/KTSL.h"

namespace BGUI {

namespace {

constexpr std::size_t framesWatched = 480;
// Milliseconds; longer frames are stalls, and are ignored.
constexpr std::int64_t longestFrame = 100;
constexpr double tolerance = 1.2;
// The last level slows play down. Since the host leaves up to every other frame unpainted, play is faster without
// that level until a painted frame takes three times as long as it should. By then play expects 33 milliseconds or
// more for a frame, and a frame of more than three times that counts as a stall, so the game never reaches the last
// level.
constexpr double lastTolerance = 3;

}

void SlowDeviceTracker::recordFrameTime()
{
    const auto now = static_cast<std::int64_t>(KMiscTools::getMilliseconds());
    const std::int64_t frameTime = now - lastMilliseconds;
    if (frameTime >= 1 && frameTime < longestFrame) {
        frameTimes.push_back(frameTime);
        frameTimeSum += frameTime;
        if (frameTimes.size() > framesWatched) {
            frameTimeSum -= frameTimes.front();
            frameTimes.pop_front();
        }
    }
    lastMilliseconds = now;
}

void SlowDeviceTracker::skipFrame()
{
    lastMilliseconds = static_cast<std::int64_t>(KMiscTools::getMilliseconds());
}

void SlowDeviceTracker::update()
{
    if (device.reallyReallySlowDevice)
        return;

    recordFrameTime();
    if (frameTimes.size() < framesWatched)
        return;

    const double average = static_cast<double>(frameTimeSum) / framesWatched;
    if (average / expectedFrameTime > (device.reallySlowDevice ? lastTolerance : tolerance))
        raiseLevel();
}

void SlowDeviceTracker::raiseLevel()
{
    if (!device.slowishDevice || !device.slowDevice) {
        device.slowishDevice = true;
        device.slowDevice = true;
        KTSL::logMessage("switching to slowDevice");
    } else if (!device.reallySlowDevice) {
        device.reallySlowDevice = true;
        KTSL::logMessage("switching to reallySlowDevice");
    } else {
        device.reallyReallySlowDevice = true;
        KTSL::logMessage("switching to reallyReallySlowDevice");
    }

    Manager::setAndroidEffectsBasedOnDeviceSpeed();
    if (gameServices.play)
        gameServices.play->deviceSpeedChanged();

    frameTimes.clear();
    frameTimeSum = 0;
}

}
