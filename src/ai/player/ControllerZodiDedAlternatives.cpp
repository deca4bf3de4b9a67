// Steering that play does not use: by mouse, keys and pads, at random, and for a view from above.
#include "ai/player/ControllerZodiDed.h"

#include "ai/PlayerControls.h"
#include "ai/Steering.h"
#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "entities/body/EntityTracker.h"
#include "gui/Manager.h"
#include "gui/input/Input.h"
#include "platform/KInput.h"
#include "profile/Options.h"

#include <box2d/b2_body.h>

#include <numeric>

using BGUI::randomDouble;
using BGUI::Timer;
using BGUI::Vector2d;
using namespace steering;

namespace {

// Makes velocities or directions from devices and random numbers. The AI override sends its random
// direction through steer, whereas the steering for a view from above writes the velocity itself,
// with its own drag. The key vectors depend on updateKeyHeldTimes having run, and the averaged
// mouse vectors on updateMovementAverages. A dash or a recent use of direct steering is remembered
// between frames and selects the drag.
constexpr double dashDuration = 2;           // seconds
// For this long after the last held direction key the strong drag of 6 stays in force, so the
// creature stops quickly.
constexpr double directSteeringMemory = 1.5; // seconds

double mouseGain()
{
    // The gain runs from 0.25 at a sensitivity of 0 to 4 at a sensitivity of 1.
    return Options::instance().getMouseSensitivity() * 3.75 + 0.25;
}

Vector2d getJoystickVector(int pad)
{
    const Vector2d stick(BGUI::Input::instance().joyX(pad), BGUI::Input::instance().joyY(pad));
    // A stick pushed by less than a tenth counts as centred, so one that rests slightly off zero
    // does not steer. Corners beyond length 1 are cut.
    return stick.getR() < 0.1 ? Vector2d() : cutToLength(stick, 1);
}

// Random input that changes at random times. All player controllers share one.
struct RandomPilot {
    Vector2d direction;
    double directionTime = 0;
    double spinTime = 0;
    double spinAngle = 0;
    double spinSense = 0; // 1 or -1 while it spins
    double boostTime = 0;

    // This subtracts as well as tests, so it must be called once per update for each countdown.
    // All countdowns start at 0 and therefore run out in the first update.
    static bool hasRunOut(double& countdown) { return (countdown -= Timer::dt) < 0; }
    static bool chance(double probability) { return BGUI::randomDouble0to1() < probability; }

    void update(bool& boosting)
    {
        if (hasRunOut(directionTime)) {
            // One choice in a hundred is held for 2 to 20 seconds; the others last 2 seconds at
            // most.
            directionTime = chance(0.01) ? randomDouble(2, 20) : randomDouble(0.01, 2);
            // The choices are a full push in any direction, a push to the right and down of
            // varying length, and no input.
            const Vector2d choices[] = {
                polar(1, randomDouble(0, 360)), {randomDouble(0, 1), randomDouble(0, 1)}, {}};
            direction = choices[BGUI::randomInt(0, 3)];
        }
        if (hasRunOut(spinTime)) {
            spinTime = randomDouble(1, 10);
            spinAngle = randomDouble(0, 360);
            // A fifth of the periods spin, half of them each way.
            spinSense = !chance(0.2) ? 0 : BGUI::randomBool() ? 1 : -1;
        }
        if (spinSense != 0) {
            spinAngle = BGUI::wrapAngle(spinAngle + spinSense * randomDouble(0, 300) * Timer::dt);
            // A spin overwrites the chosen direction, so when it ends the last heading stays until
            // directionTime runs out.
            direction = polar(1, spinAngle);
        }
        if (hasRunOut(boostTime)) {
            boostTime = chance(0.1) ? randomDouble(3, 20) : randomDouble(0.01, 3);
            // Between these moments the caller's flag keeps its value, because
            // updateBoostVariables does not run under the AI override.
            boosting = BGUI::randomBool();
        }
    }
};

}

void ControllerZodiDed::doAIOverride()
{
    // Each controller that calls this moves the shared pilot on, so with two of them the
    // countdowns run twice as fast.
    static RandomPilot pilot;

    tempMouthOpen();
    pilot.update(boosting);
    // Reset whatever the random length, since steer does so only for lengths above 1.01.
    timeSinceFasterThan1 = 0;
    steer(pilot.direction, true);
}

void ControllerZodiDed::updateKeyHeldTimes()
{
    constexpr std::array arrowKeys = {keyLeft, keyRight, keyUp, keyDown};

    const bool typing = BGUI::Manager::instance().getConsolePromptOpen();
    const auto updateKeyHeld = [&](int key, double& seconds) {
        // An open console prompt sets the times to 0, so typed letters do not steer and held keys
        // start afresh when it closes.
        seconds = !typing && BGUI::Input::instance().isDown(key) ? seconds + Timer::dt : 0;
    };
    for (std::size_t i = 0; i < arrowKeys.size(); ++i) {
        updateKeyHeld(arrowKeys[i], arrowHeldTimes[i]);
        updateKeyHeld(letterKeys[i], letterHeldTimes[i]);
    }
}

Vector2d ControllerZodiDed::getKeyVector(const HeldTimes& heldTimes)
{
    constexpr Vector2d directions[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};

    Vector2d sum;
    for (std::size_t i = 0; i < heldTimes.size(); ++i) {
        // At 60 frames per second a key counts in its first frame, with 0.017 seconds. At 250 it
        // takes three frames, with 0.012.
        if (heldTimes[i] > 0.01) {
            // The flag is only ever set here, so a call for the letters does not undo what the
            // arrows found. Left and right together cancel out but still count as held.
            directionKeysHeld = true;
            sum += directions[i];
        }
    }
    return cutToLength(sum, 1);
}

Vector2d ControllerZodiDed::getDirectionVectorPC()
{
    enum class Source { none, mouse, keys, pad };

    // The longest vector wins; on a tie the one offered later does.
    Vector2d direction;
    Source source = Source::none;
    const auto offer = [&](Source from, const Vector2d& vector,
                           std::initializer_list<InputDevice> devices) {
        if (std::ranges::count(devices, inputDevice) > 0 && vector.getR() >= direction.getR()) {
            direction = vector;
            source = from;
        }
    };
    // A mouse vector can reach length 2 while keys and sticks stop at 1, so a fast mouse wins over
    // them.
    offer(Source::mouse,
          getVectorSoftSpeedLimit(mouseMovement.getAverage(),
                                  Options::instance().getMouseSensitivity()),
          {allDevices, mouse});
    offer(Source::keys, getKeyVector(arrowHeldTimes), {allDevices, arrows, keyboard});
    offer(Source::keys, getKeyVector(letterHeldTimes), {allDevices, asdf, keyboard});
    offer(Source::pad, getJoystickVector(getUsingJoyID()), {allDevices, mouse, keyboard});

    const bool isClear = direction.getR() > 0.1;
    usedMouse = source == Source::mouse;
    // Without any input all offers tie at 0 and the pad, offered after the mouse, becomes the
    // source. It therefore needs the length test, while a winning mouse must have moved.
    usedGamepad = source == Source::pad && isClear;
    if (playerControls) {
        if (usedMouse)
            playerControls->addUsingMouseTime();
        else if (usedGamepad)
            playerControls->addUsingGamepadTime();
        else if (isClear)
            playerControls->addUsingKeyboardTime();
    }

    // The tracker gets the direction before a level transition weakens it.
    if (EntityTracker* const tracker = entity->getEntityTracker())
        tracker->setAttemptedTravelDirection(direction);
    return limitMultiLevelInputTransition(direction);
}

Vector2d ControllerZodiDed::getMouseVectorNoSpeedLimit() const
{
    // Nothing is cut here: an average of 100 pixels gives 0.25 at the lowest gain and 4 at the
    // highest.
    return mouseMovement.getAverage() / 100 * mouseGain();
}

// Leaves lengths up to 1 alone and compresses the rest, so that 3 and more become 2.
double ControllerZodiDed::getScaledSoftLimit(double length)
{
    double result = std::min(length, 1.0);
    double from = 1;
    for (const double slope : {0.8, 0.6, 0.4, 0.2}) {
        // Each slope covers half a unit. A length of 2 gives 1 + 0.4 + 0.3 = 1.7, and a length of
        // 3 adds 0.2 and 0.1 to reach 2.
        result += slope * std::clamp(length - from, 0.0, 0.5);
        from += 0.5;
    }
    return result;
}

// Several fast movements in one direction start a dash; turning away or time ends it.
Vector2d ControllerZodiDed::getMouseVector()
{
    constexpr int dashSampleCount = 5;

    const BGUI::Input& input = BGUI::Input::instance();
    std::shift_left(dashWindow.begin(), dashWindow.end(), 1);
    // The shift drops the oldest movement, and the last place must be overwritten before the
    // window is summed.
    dashWindow.back() = Vector2d(input.getRelMouseX(), input.getRelMouseY()) * mouseGain();
    const Vector2d result = cutToLength(dashWindow.back(), 40) / 40;

    const Vector2d sum = std::accumulate(dashWindow.begin(), dashWindow.end(), Vector2d());
    const double heading = sum.getR() > 1 ? sum.getTheta() : 0;
    const auto isFastAlongHeading = [&](const Vector2d& movement) {
        // The limit applies after the gain, so at a gain of 4 a movement of more than 30 pixels is
        // enough.
        return movement.getR() > 120 &&
               BGUI::angleIsBetweenAngles(movement.getTheta(), heading, 22.5);
    };
    if (std::ranges::count_if(dashWindow, isFastAlongHeading) >= dashSampleCount) {
        dashing = true;
        // Each further fast stroke restarts the time, so a dash can outlast dashDuration.
        dashTime = 0;
        dashDirection = normalized(sum);
    }

    if (dashing) {
        const double turn = BGUI::angleDifference(result.getTheta(), dashDirection.getTheta());
        dashTime += Timer::dt;
        // A mouse at rest does not end the dash, because the angle of so short a movement means
        // nothing.
        dashing = dashTime <= dashDuration && !(result.getR() > 0.1 && std::abs(turn) > 30);
    }
    return result;
}

void ControllerZodiDed::doControlTop()
{
    switch (Options::instance().getEffectiveControlMethod()) {
    case Options::accelerometer:
        // The raw tilt is passed on because doVirtualJoystickRatio applies the level transition
        // itself; getDirectionVector would apply it a second time.
        doVirtualJoystickRatio(getAccelerometerDirectionVector());
        break;
    case Options::touch:
        doControlPoint(findTouch(TouchChoice::nearestToCreature));
        break;
    case Options::joystick:
        doVirtualJoystickRatio(playerControls ? playerControls->getJoystickPos() : Vector2d());
        break;
    case Options::trackpad:
        doControlTrackpad();
        break;
    }
}

// Sets the velocity directly. Prey nearby pulls a small creature towards itself.
void ControllerZodiDed::doVirtualJoystickRatio(Vector2d ratio)
{
    // The pull is full up to a diameter of 60 and gone from 140 on.
    const double strongestPull = 200 * ramp(entity->getDiameter(), 140, 60);
    Vector2d pull;
    for (const LevelEntity* const prey : findPreyWithin(entity->getRadius() + 50)) {
        const double gap = entity->distanceToEntityCountRadius(*prey);
        // The pull begins at a gap of 50 and reaches its first full share at 10. The second share
        // grows as the bodies overlap, down to a gap of -70.
        pull += normalized(prey->getPos() - entity->getPos()) * strongestPull *
                (ramp(gap, 50, 10) + ramp(gap, 10, -70));
    }

    // The pull is added after the speed limit, so the total can exceed the maximum speed by up to
    // 200.
    const Vector2d wanted =
        cutToLength(limitMultiLevelInputTransition(ratio), 1) * getMaxAccelSpeed().maxSpeed +
        cutToLength(pull, strongestPull);
    // Averaging with the last velocity smooths the start: from rest, a wanted 400 gives 200, 300
    // and then 350.
    lastVelocity = (wanted + lastVelocity) / 2;
    entity->setVel(lastVelocity);
}

void ControllerZodiDed::doControlTrackpad()
{
    const Drive drive = getMaxAccelSpeed();
    trackpadAccumulator /= 2;
    // Halving and dropping fractions lets a stroke fade: 10 gathered pixels give 5, 2, 1 and then
    // 0.
    const Vector2d pixels(std::trunc(trackpadAccumulator.x), std::trunc(trackpadAccumulator.y));
    Vector2d thrust = cutToLength(limitMultiLevelInputTransition(pixels) * 400, drive.accel);

    timeSinceDirectSteering += Timer::dt;
    if (timeSinceDirectSteering > directSteeringMemory)
        recentDirectSteering = false;

    // The faster the creature drifts across a clear stroke, the harder the stroke pushes.
    const Vector2d velocity = entity->getVel();
    // Turning the velocity by minus the stroke's angle puts the stroke on the x axis, so y is the
    // speed across it.
    if (thrust.getR() > 100)
        thrust += normalized(thrust) * std::abs(rotated(velocity, -thrust.getTheta()).y);

    const double drag = recentDirectSteering ? 6 : 2;
    // The cap is applied before the drag. At 60 frames per second a drag of 6 keeps nine tenths of
    // the velocity.
    entity->setVel(cutToLength(velocity + thrust * Timer::dt, 1.2 * drive.maxSpeed) *
                   (1 - drag * Timer::dt));
}

void ControllerZodiDed::doControlTopPC()
{
    directionKeysHeld = false;
    const Vector2d direction = getDirectionVector();
    // Players on arrows or asdf get the strong drag in every frame; for the others it depends on
    // how recently a direction key was held.
    if (inputDevice == arrows || inputDevice == asdf) {
        recentDirectSteering = true;
    } else {
        timeSinceDirectSteering = directionKeysHeld ? 0 : timeSinceDirectSteering + Timer::dt;
        recentDirectSteering = (recentDirectSteering || directionKeysHeld) &&
                               timeSinceDirectSteering <= directSteeringMemory;
    }

    const Drive drive = getMaxAccelSpeed();
    const Vector2d velocity = entity->getVel();
    const Vector2d thrust = direction * drive.accel;
    Vector2d wanted = velocity;
    if (thrust.getR() > 1)
        wanted += rotated(thrust, -getLean(thrust, velocity)) * Timer::dt;

    // The drag of a dash rises from 1 to the usual 3, so its end brings no sudden braking.
    const double coastingDrag = dashing ? 1 + 2 * ramp(dashTime, 0, dashDuration) : 3;
    const double drag = recentDirectSteering ? 6 : coastingDrag;
    entity->setVel(cutToLength(wanted, drive.maxSpeed) - velocity * drag * Timer::dt);
    // Box2D does not move a sleeping body, so it is kept awake.
    if (b2Body* const body = entity->getB2Body())
        body->SetAwake(true);
}
