/*
 * Holds the settings in memory for the whole run and answers what the game asks about controls,
 * screen size and profile files. Construction fixes the order of things: sizes come from the
 * desktop, then come defaults, then the options file overrides what it contains, and the raised
 * run count is written straight back. Control methods travel as enum values in memory and as words
 * in the file and in scripts, with one name table translating both ways. The size class of the
 * device picks many of the defaults, so it has to be known before the first use.
 */
#include "profile/Options.h"

#include "core/Display.h"
#include "core/files/Pathnames.h"
#include "core/math/Numbers.h"
#include "core/math/Random.h"
#include "core/text/StringTable.h"
#include "core/text/Text.h"
#include "core/time/Timer.h"
#include "host/Device.h"
#include "platform/IOSGameController.h"
#include "platform/KInput.h"
#include "platform/KWindow.h"
#include "profile/DisplayModes.h"

#include <algorithm>
#include <iterator>

namespace {

// Indexed by ControlMethod, so the order must match the enum: "touch" is at 2 and "none" at 8.
// Saved files hold these words, and a renamed one would be read back as accelerometer.
constexpr const char* controlMethodNames[] = {"mousekeyboard", "accelerometer",    "touch",
                                              "joystick",      "physicaljoystick", "thrust",
                                              "slide",         "trackpad",         "none"};

}

Options::Options()
    : desktopWidth(DisplayModes::instance().getDesktopWidth()),
      desktopHeight(DisplayModes::instance().getDesktopHeight())
{
    setDisplaySize();
    gameWidth = width;
    gameHeight = height;
    setDefaultOptions();
    // Drawn before the file is read, so that saved numbers replace them. They are made
    // non-negative because Reader raises negative integers to 0.
    for (int& value : randomValues)
        value = BGUI::absoluteValue(static_cast<int>(BGUI::Random::instance().getRand32()));

    readXML();
    ++numRuns;
    writeXML();
}

// The height belongs to the size class, and the width follows the screen's shape.
void Options::setDisplaySize()
{
    const float longSide = static_cast<float>(std::max(desktopWidth, desktopHeight));
    const float shortSide = static_cast<float>(std::min(desktopWidth, desktopHeight));

    // Long side over short side gives the same result however the device is held. On a phone with
    // a 2532 x 1170 desktop, 2.164 * 640 is cut to 1385, made even as 1386, and passes the minimum
    // of 960.
    height = isIPad() ? 768 : 640;
    width = static_cast<int>(longSide / shortSide * static_cast<float>(height));
    width = std::max(width + width % 2, isIPad() ? 1024 : 960);
    saveWidth = width;
    saveHeight = height;
}

void Options::setDefaultResolution()
{
    depth = saveDepth = 16;
    windowed = saveWindowed = false;
    setDisplaySize();
}

bool Options::validDisplayResolution(int width, int height, bool windowed)
{
    // Without a window the windowed check is skipped and the size limits alone decide. Both ends
    // of the limits are allowed.
    KWindow* window = BGUI::display.window;
    if (windowed && window && !window->checkWindowedMode(width, height))
        return false;
    return width >= 800 && width <= 4096 && height >= 600 && height <= 2160;
}

bool Options::isHighScoreAvailable()
{
    return !host::device::setting("scores").empty();
}

std::string Options::getWindowTitle() const
{
    BGUI::StringTable& texts = BGUI::StringTable::instance();
    const char* asciiSafe = "windowtitleasciisafe";
    return texts.getString(texts.stringExists(asciiSafe) ? asciiSafe : "windowtitle");
}

int Options::getTitleScreenWidth()
{
    if (isIPad())
        return 1024;
    return isIPodIPhone40orAbove() ? 1136 : 960;
}

void Options::incrementTotalInGameTime()
{
    totalInGameTime += BGUI::Timer::dt;
}

int Options::getEffectiveControlMethod() const
{
    // The order is the precedence: with two players it is touch even when a game pad is connected,
    // and a connected pad beats the player's own choice.
    if (numPlayers > 1)
        return touch;
    if (IOSGameController::instance().isControllerConnected())
        return physicalJoystick;
    return controlMethod;
}

bool Options::isThreeFingerTapPauseOnlyMode() const
{
    const int method = getEffectiveControlMethod();
    return method == touch || method == trackpad;
}

int Options::controlMethodStringToInt(const std::string& name)
{
    const auto found =
        std::find(std::begin(controlMethodNames), std::end(controlMethodNames), name);
    if (found == std::end(controlMethodNames))
        return accelerometer;
    return static_cast<int>(found - std::begin(controlMethodNames));
}

std::string Options::controlMethodIntToString(int method)
{
    // Guards the array index, so a number outside the enum gives "accelerometer", the same
    // fallback as for an unknown name.
    const bool isKnown = method >= mouseKeyboard && method <= noControlMethod;
    return controlMethodNames[isKnown ? method : accelerometer];
}

void Options::setTiltSensitivity(double sensitivity)
{
    tiltSensitivity = std::clamp(sensitivity, 0.0, 1.0);
}

void Options::setJoystickSize(double size)
{
    joystickSize = std::clamp(size, 0.0, 1.0);
}

void Options::setDefaultOptions()
{
    joystickOn = false;
    joystickFloating = true;
    joystickSize = isIPad() ? 0.375 : 0.34;
    tiltSensitivity = isIPad() ? 0.2 : 0.271;
    tiltCalibrationAngle = getDefaultTiltCalibrationAngle();
    trackpadSensitivity = 0.25;
    controlMethod = defaultControlMethod;
    // noControlMethod means that no default was set, and the device decides. That is the case
    // during construction, while a later call may find a default that came from the file.
    if (controlMethod == noControlMethod)
        controlMethod = isIPad() ? touch : joystick;
}

void Options::setHighDetail(bool on)
{
    // Returning early keeps effects that were set one by one, since the call below overwrites all
    // three sets.
    if (on == highDetail)
        return;
    highDetail = on;
    setEffectsBasedOnHighDetail();
}

void Options::setEffectsBasedOnHighDetail()
{
    effects = singlePlayerEffects = multiPlayerEffects = {highDetail, highDetail, highDetail};
}

void Options::setCustomCursor(bool on)
{
    customCursor = on;
    if (on)
        KInput::hidePointer();
    else
        KInput::showPointer();
}

const std::string& Options::getInstallHash()
{
    static const std::string hash =
        BGUI::stringHashDigits("brenmogamesinstall", getInstallHashDigits());
    return hash;
}

void Options::scanForInstallFiles()
{
    const BGUI::Pathnames& folders = BGUI::Pathnames::instance();
    installFiles.clear();
    folders.getAllFilesInFolder(folders.getPreferences(), installFiles);
    std::erase_if(installFiles,
                  [](const std::string& name) { return !name.starts_with(getInstallHash()); });
}

void Options::resetIterateInstallFiles()
{
    // The scan doesn't move the index, so it is put back to 0 here for nextInstallFile() to start
    // at the first name. After the last name that method returns an empty string.
    scanForInstallFiles();
    nextInstallFileIndex = 0;
}

std::string Options::nextInstallFile()
{
    return hasMoreInstallFiles() ? installFiles[nextInstallFileIndex++] : std::string();
}

std::string Options::getVarString() const
{
    std::string query;
    // Numbering starts at 1, and only the first pair gets the question mark: ?split1=13&split2=11
    // and so on up to split5.
    for (std::size_t i = 0; i < splitVars.size(); ++i)
        query += (i == 0 ? "?split" : "&split") + BGUI::intToString(static_cast<int>(i) + 1) + "=" +
                 BGUI::intToString(splitVars[i]);
    return query;
}
