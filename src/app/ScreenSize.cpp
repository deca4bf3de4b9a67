/*
 * Works out the area of the screen in square inches and tells a phone from a tablet by it.
 * measureScreen reads pixels and density from the engine, reconciles that density with the
 * device's own, and passes the results to the window manager and BGUI::device.
 */
#include "app/ScreenSize.h"

#include "core/math/Numbers.h"
#include "gui/Manager.h"
#include "host/Device.h"
#include "host/Engine.h"
#include "platform/KSysAndroid.h"
#include "platform/KTSL.h"
#include "profile/Options.h"

#include <algorithm>
#include <cmath>

int estimatePixelsPerInch(int engineDpi, int deviceDpi)
{
    constexpr int leastBelievable = 10;
    constexpr float mostDifference = 0.12f;

    // Raising both to 10 keeps a missing density of 0 from becoming a divisor.
    const auto engine = static_cast<float>(std::max(engineDpi, leastBelievable));
    const auto device = static_cast<float>(std::max(deviceDpi, leastBelievable));
    // 300 and 320 differ by 0.0625, so the device's 320 is taken. 0 and 320 do not agree, and the
    // average of 10 and 320 gives 165.
    const bool agree = std::abs(1 - engine / device) <= mostDifference;
    return std::clamp(BGUI::roundToIntF(agree ? device : (engine + device) * 0.5f), 120, 700);
}

float squareInches(host::Size pixels, int pixelsPerInch)
{
    const auto density = static_cast<float>(pixelsPerInch);
    return static_cast<float>(pixels.width) / density *
           (static_cast<float>(pixels.height) / density);
}

BGUI::SizeClass sizeClassOf(float squareInches)
{
    constexpr float largestPhone = 16;
    // 1080 x 1920 at 400 per inch is 2.7 * 4.8 = 12.96, a phone. Exactly 16 is still a phone.
    return squareInches > largestPhone ? BGUI::SizeClass::tablet : BGUI::SizeClass::phone;
}

void measureScreen()
{
    host::Size screen = {1080, 1920}; // used when there is no engine
    int engineDpi = 0;
    if (host::Engine* engine = host::Engine::current()) {
        screen = engine->view().screenSizePx();
        engineDpi = static_cast<int>(engine->view().screenDpi());
    }

    const int density = estimatePixelsPerInch(engineDpi, KSysAndroid::getBrenmoPPI());
    const float area = squareInches(screen, density);
    KTSL::logMessage("estimate display square inches: %.2f", area);

    BGUI::Manager::setPhysicalDimensions(screen.width, screen.height, density);
    BGUI::Manager::setSafeAreaInsets(0, 0, 0, 0);
    // A desktop counts as a tablet, however small or dense its window is.
    BGUI::device.sizeClass =
        host::device::isDensityGiven() ? sizeClassOf(area) : BGUI::SizeClass::tablet;
    host::device::setHeldAngle(Options::getDefaultTiltCalibrationAngle());
}
