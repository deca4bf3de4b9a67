// The frame of the player's controller, its input devices, boost and the speed trail.
#include "ai/player/ControllerZodiDed.h"

#include "ai/PlayerControls.h"
#include "ai/Steering.h"
#include "core/math/Numbers.h"
#include "core/math/RandomNumbers.h"
#include "core/text/StringTable.h"
#include "core/text/Text.h"
#include "core/time/Timer.h"
#include "effects/particles/SpeedDebris.h"
#include "effects/water/WaveEngine.h"
#include "entities/ElementEntity.h"
#include "entities/EntityHost.h"
#include "gui/input/DEvent.h"
#include "gui/input/Input.h"
#include "gui/input/MultiTouchTracker.h"
#include "platform/IOSGameController.h"
#include "platform/KInput.h"
#include "profile/Options.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

using BGUI::Timer;
using BGUI::Vector2d;
using namespace steering;

namespace {

// Runs the player's creature for one frame and decides what its input means. doControl settles the
// boost and the movement averages first, then steers by a touched point or by a direction vector,
// and ends with the speed trail; an AI override replaces the first three steps with random
// steering. Touch events only gather finger movement, which the next frame averages and clears.
// The order matters because the direction vector reads the boost state and the averages of the
// same frame, while steer compares the boost with that of the frame before.
constexpr std::array deviceNames = {"all", "mouse", "arrows", "asdf", "keyboard"};

int controlMethod()
{
    return Options::instance().getEffectiveControlMethod();
}

// A language may move the letter keys to suit its keyboard layout.
int letterKey(const std::string& letter)
{
    BGUI::StringTable& texts = BGUI::StringTable::instance();
    // For "a" the entry is "keyboardleft_a"; a language without that entry keeps the plain letter.
    const std::string key = "keyboardleft_" + letter;
    return ControllerZodiDed::stringToKeyCode(texts.stringExists(key) ? texts.getString(key)
                                                                      : letter);
}

bool isDesktopBoostDown(int device, int pad)
{
    const BGUI::Input& input = BGUI::Input::instance();
    const bool space = input.isDown(keySpace);
    const bool mouseButton = input.isLeftMouseButtonDown() || input.isMiddleMouseButtonDown() ||
                             input.isRightMouseButtonDown();
    bool padButton = false;
    for (int button = 0; button < BGUI::Input::padButtonCount; ++button)
        padButton = padButton || input.joyButtonDown(pad, button);

    // The arrows and asdf devices share the space bar, so two players who split the keyboard that
    // way boost together.
    switch (device) {
    case ControllerZodiDed::allDevices:
        return mouseButton || space || padButton;
    case ControllerZodiDed::mouse:
        return mouseButton || padButton;
    case ControllerZodiDed::arrows:
    case ControllerZodiDed::asdf:
        return space;
    case ControllerZodiDed::keyboard:
        return space || padButton;
    default:
        return false;
    }
}

struct TrailShape {
    double spread;    // across the body, in radii
    double sizeRange; // the specks grow while the radius grows by this much
};

TrailShape trailShapeOf(const std::string& creature)
{
    if (creature == "goldfish")
        return {0.5, 60};
    if (creature == "dolphin")
        return {0.3, 110};
    if (creature == "shark")
        return {0.37, 110};
    return {0.5, 50};
}

}

std::string ControllerZodiDed::inputDeviceIntToString(int device)
{
    // The range check has to stay, because operator[] of std::array checks nothing: -1 or 5 falls
    // back to the first name.
    return deviceNames[device >= allDevices && device <= keyboard ? device : allDevices];
}

ControllerZodiDed::InputDevice ControllerZodiDed::inputDeviceStringToInt(const std::string& name)
{
    const auto found = std::find(deviceNames.begin(), deviceNames.end(), name);
    // The position in deviceNames is the enum value, so both lists must keep the same order:
    // "arrows" is at index 2, which is InputDevice::arrows.
    return found == deviceNames.end() ? allDevices
                                      : static_cast<InputDevice>(found - deviceNames.begin());
}

int ControllerZodiDed::stringToKeyCode(const std::string& letter)
{
    const std::string lower = BGUI::stringToLower(letter);
    // Both cases of a letter work, as "D" becomes "d" and gives keyA + 3. This relies on the key
    // codes of the letters being consecutive.
    const bool isLetter = lower.size() == 1 && lower[0] >= 'a' && lower[0] <= 'z';
    return keyA + (isLetter ? lower[0] - 'a' : 0);
}

// The keys are looked up in the order left, right, up, down, which getKeyVector relies on. A clone
// copies the codes without a new lookup.
ControllerZodiDed::ControllerZodiDed()
    : letterKeys{letterKey("a"), letterKey("d"), letterKey("w"), letterKey("s")}
{}

std::shared_ptr<EntityController> ControllerZodiDed::clone() const
{
    auto copy = std::make_shared<ControllerZodiDed>(*this);
    // The device and the boost power carry over from the member-wise copy. The movement samples,
    // the touched prey, the dash window and the last velocity start empty, so that the copy does
    // not move on input given to the original.
    copy->mouseMovement = {};
    copy->trackpadMovement = {};
    copy->touchTarget.reset();
    copy->dashWindow = {};
    copy->lastVelocity = {};
    return copy;
}

void ControllerZodiDed::doControl()
{
    // Counted up before steering, so a frame in which the steering resets it ends at exactly 0.
    timeSinceFasterThan1 += Timer::dt;
    if (aiOverride) {
        doAIOverride();
    } else {
        // This must come before steering: getVectorSoftSpeedLimit divides by 4 or by 40 depending
        // on the boost, and steer lengthens the direction by it.
        updateBoostVariables();
        updateMovementAverages();
        doControlSide();
    }
    emitSpeedParticles();

    // Stored after steering, because steer plays its sound only on the change from not boosting to
    // boosting. Stored earlier, both flags would agree and the sound would never start.
    wasBoosting = boosting;
    // Emptied under the AI override too, so finger movement from that time does not arrive as one
    // big sample afterwards.
    trackpadFrameDelta = {};
}

void ControllerZodiDed::doControlSide()
{
    tempMouthOpen();
    // Touch gives a target instead of a direction, so it bypasses steer and its boost.
    if (controlMethod() == Options::touch)
        doControlPoint(findTouch(TouchChoice::nearestToViewCentre));
    else
        steer(getDirectionVector(), entityHost && entityHost->getDrawAirParticles());
}

// Opens the mouth for the largest prey that the creature is about to reach.
void ControllerZodiDed::tempMouthOpen()
{
    constexpr double lookAheadSeconds = 0.3;

    const auto prey =
        level->getElementEngine()->intersectFutureLargestEdible(*this, lookAheadSeconds, 0);
    // Cleared even when no prey is found, so a bite from an earlier frame does not linger.
    entity->clearLookAheadBite();
    if (prey)
        entity->addLookAheadBite(prey);
}

void ControllerZodiDed::addBoostPower(double amount)
{
    boostPower += amount;
    // A power that setBoostPower put outside the range is also brought back here, at the latest by
    // the next recharge.
    BGUI::clampDouble(boostPower, 0, boostPowerMax);
}

void ControllerZodiDed::updateBoostVariables()
{
    constexpr double rechargePerSecond = 0.05;
    constexpr double neededPerSecond = 0.25;

    // The recharge comes before the test. From empty, a boost becomes possible after about five
    // equal frames, since each adds 0.05 and the test asks for 0.25 times the frame time. With a
    // maximum of 0 the power stays at 0 and no boost starts.
    addBoostPower(rechargePerSecond * Timer::dt);
    boosting = isBoostRequested() && boostPower >= neededPerSecond * Timer::dt;
}

bool ControllerZodiDed::isBoostRequested() const
{
    switch (controlMethod()) {
    case Options::mouseKeyboard:
        return isDesktopBoostDown(inputDevice, getUsingJoyID());
    // While tilting steers, a finger anywhere on the screen boosts. The tracker remembers its
    // place in the iteration, so it must be reset before asking for the first touch.
    case Options::accelerometer: {
        BGUI::MultiTouchTracker& touches = BGUI::MultiTouchTracker::instance();
        touches.resetIterateTouches();
        return touches.iterateTouches() != nullptr;
    }
    case Options::joystick:
        return playerControls && playerControls->isBoostButtonDown();
    case Options::physicalJoystick: {
        const IOSGameController& pad = IOSGameController::instance();
        return pad.isFaceButtonPressed() || pad.isL1Pressed() || pad.isL2Pressed() ||
               pad.isR1Pressed() || pad.isR2Pressed();
    }
    // Touch and trackpad control end up here. A touched point gets its extra speed from its
    // distance in touchGoToPoint instead.
    default:
        return false;
    }
}

void ControllerZodiDed::touchEvent(const BGUI::DEvent& event)
{
    if (!playerControls || controlMethod() != Options::trackpad ||
        event.touchPhase == BGUI::DEvent::touchBegan)
        return;

    const Vector2d movement(static_cast<double>(event.touchX - event.touchPrevX),
                            static_cast<double>(event.touchY - event.touchPrevY));
    // The two sums have different readers: doControlTrackpad halves this one at each use, while
    // doControl empties the other in each frame.
    trackpadAccumulator += movement;
    trackpadFrameDelta += movement;
}

void ControllerZodiDed::updateMovementAverages()
{
    const BGUI::Input& input = BGUI::Input::instance();
    // A sample is added even when nothing moved, so the average falls once the mouse or finger
    // rests.
    mouseMovement.add(Vector2d(input.getRelMouseX(), input.getRelMouseY()));
    // A sensitivity of 0 halves the movement and 1 doubles it.
    trackpadMovement.add(trackpadFrameDelta *
                         (Options::instance().getTrackpadSensitivity() * 1.5 + 0.5));
}

Vector2d ControllerZodiDed::getDirectionVector()
{
    // The trackpad acts like a mouse of this sensitivity; its own setting scales the samples.
    constexpr double trackpadAsMouse = 0.75;

    Vector2d direction;
    // A control method without a case, such as touch or mouse and keyboard, leaves the vector at
    // zero.
    switch (controlMethod()) {
    case Options::accelerometer:
        direction = cutToLength(getAccelerometerDirectionVector(), 1);
        break;
    case Options::joystick:
        direction = playerControls ? playerControls->getJoystickPos() : Vector2d();
        break;
    case Options::physicalJoystick:
        direction = getGameControllerVector();
        break;
    case Options::trackpad:
        direction = getVectorSoftSpeedLimit(trackpadMovement.getAverage(), trackpadAsMouse);
        break;
    }
    return limitMultiLevelInputTransition(direction);
}

// The result may be longer than 1, so callers have to cut it.
Vector2d ControllerZodiDed::getAccelerometerDirectionVector() const
{
    const BGUI::Input& input = BGUI::Input::instance();
    const Options& options = Options::instance();

    const Vector2d gravity =
        rotated({input.accelX, input.accelZ}, 90 - options.getTiltCalibrationAngle());
    // With the rotated gravity at (-1, 0) and accelY at 0, the two angles are 180 and 90, so pitch
    // and roll are both 0 and the creature gets no input.
    const double pitch = BGUI::wrapAngle(gravity.getTheta()) - 180;
    const double roll = BGUI::aTan2Deg(-gravity.x, input.accelY) - 90;
    const double degreesForFullInput = 40 * options.getTiltSensitivity() + 5;
    return Vector2d(roll, pitch) / degreesForFullInput;
}

Vector2d ControllerZodiDed::getGameControllerVector()
{
    const IOSGameController& pad = IOSGameController::instance();
    // With opposite buttons held, the negative side wins: left over right, and up over down.
    const auto axis = [](bool negative, bool positive) { return negative ? -1.0 : positive; };

    // The y axis is negated because a direction vector points down for positive y.
    const Vector2d stick(pad.getLeftJoystickXAxis(), -pad.getLeftJoystickYAxis());
    const Vector2d cross = cutToLength({axis(pad.getDPadLeftPressed(), pad.getDPadRightPressed()),
                                        axis(pad.getDPadUpPressed(), pad.getDPadDownPressed())},
                                       1);
    // On a tie the cross wins, so a full press beats a stick pushed to length 1.
    const bool stickWins = stick.getR() > cross.getR();
    const Vector2d direction = stickWins ? stick : cross;
    // Without input the flag keeps its last value. getAttractionAreaLimit reads it to help larger
    // creatures aim when the cross steers.
    if (direction != Vector2d())
        usedDPad = !stickWins;
    return direction;
}

// Turns pixels per frame into a direction vector.
Vector2d ControllerZodiDed::getVectorSoftSpeedLimit(const Vector2d& movement,
                                                    double sensitivity) const
{
    // A sensitivity of 0.5 gives a factor of 1, while 0 gives a fifth and 1 gives five. At 0.5, 20
    // pixels per frame become 0.5, or 5 with a boost, which is cut to 2.
    return cutToLength(movement / (boosting ? 4 : 40) * std::pow(5, 2 * sensitivity - 1),
                       maxInputLength);
}

// Control fades in while play moves to the next sub-level.
Vector2d ControllerZodiDed::limitMultiLevelInputTransition(const Vector2d& input)
{
    // A missing host or level set leaves the input unchanged. At a transition position of 0.25 a
    // quarter of it is left.
    const MultiLevel* const levels = entityHost ? entityHost->getMultiLevel() : nullptr;
    return levels && levels->getTransitioningLevel() ? input * levels->getTransitionPosition()
                                                     : input;
}

void ControllerZodiDed::emitSpeedParticles() const
{
    using BGUI::randomDouble;
    constexpr int specksPerFrame = 2;

    // The trail starts above a speed of 500 and reaches its full 0.2 at 1000. A slower creature is
    // done here, before any search for water.
    const double opacity = 0.2 * ramp(entity->getVel().getR(), 500, 1000);
    const WaveEngine* const water = opacity > 0 ? waveEngineOf(*level) : nullptr;
    SpeedDebrisEngine* const engine =
        water ? water->getSpeedDebrisEngine(entity->getPos()) : nullptr;
    if (!engine)
        return;

    const TrailShape shape = trailShapeOf(entity->getName());
    const double radius = entity->getRadius();
    // A goldfish's specks grow from 8 at radius 50 to 15 at radius 110.
    const double size = 8 + 7 * ramp(radius, 50, 50 + shape.sizeRange);
    for (int i = 0; i < specksPerFrame; ++i) {
        SpeedDebris* const speck = engine->popInactive();
        // The engine may have no inactive speck left; the trail is then thinner for this frame.
        if (!speck)
            continue;

        // Velocity and offset are made in the creature's own frame, where -x is backwards, and
        // then turned by its angle, so the trail streams out behind it.
        speck->vel = rotated({-100, randomDouble(-50, 50)}, entity->getAngle());
        const double across = shape.spread * radius * randomDouble(-1, 1);
        const double along = 0.2 * radius * randomDouble(-1, 1);
        speck->pos = entity->getPos() + rotated({along, across}, entity->getAngle());
        speck->angle = randomDouble(0, 360);
        speck->size = randomDouble(0.9 * size, 1.1 * size);
        speck->lifetime = randomDouble(0.3, 0.5);
        speck->peakOpacity = randomDouble(0.9 * opacity, 1.1 * opacity);
        engine->pushActive(speck);
    }
}
