#pragma once

#include "ai/player/RecentMovement.h"
#include "entities/control/EntityController.h"

#include <array>
#include <optional>

class SpriteCamera;
class SpriteToScreen;

// Turns the player's input into a force on the player's creature. It is the creature's only
// controller. Touch control swims to a point or chases a touched prey; every other control method
// gives a direction vector, whose length 1 means normal speed.
//
// The numbers and the order of the steps make the feel of the game, so change them with care.
class ControllerZodiDed : public EntityController {
public:
    // Which devices belong to this player under the mouse and keyboard control method.
    enum InputDevice : int { allDevices, mouse, arrows, asdf, keyboard };
    static std::string inputDeviceIntToString(int device);              // "all" when unknown
    static InputDevice inputDeviceStringToInt(const std::string& name); // allDevices when unknown
    static int stringToKeyCode(const std::string& letter); // the code of A unless it is one letter

    struct Drive {
        double accel = 0;    // world units per second squared
        double maxSpeed = 0; // world units per second
    };

    ControllerZodiDed();

    Type getType() const override { return Type::player; }
    std::shared_ptr<EntityController> clone() const override;
    double getPriority() const override { return 1; }
    void doControl() override;
    void touchEvent(const BGUI::DEvent& event) override;
    void resetControls() override;
    double getJumpGravityDelayTime() const override;

    void setInputDevice(int device) { inputDevice = device; }
    int getInputDevice() const { return inputDevice; }
    int getUsingJoyID() const { return inputDevice == mouse ? 1 : 0; }

    // Boosting needs a little power but does not use it up.
    void setBoostPower(double power) { boostPower = power; }
    double getBoostPower() const { return boostPower; }
    void addBoostPower(double amount) override;
    void setBoostPowerMax(double power) { boostPowerMax = power; }
    double getBoostPowerMax() const { return boostPowerMax; }
    double getTimeSinceFasterThan1() const { return timeSinceFasterThan1; }

    // Grows with the creature. Two players both move like the smaller one.
    Drive getMaxAccelSpeed() const;

    // The input of the control method in force; zero under touch control.
    BGUI::Vector2d getDirectionVector();

    // Steering that play does not use: for levels seen from above, and by mouse, keys and pads.
    void doControlTop();
    void doControlTopPC();
    void updateKeyHeldTimes();
    BGUI::Vector2d getDirectionVectorPC();
    BGUI::Vector2d getMouseVector(); // also detects a dash
    BGUI::Vector2d getMouseVectorNoSpeedLimit() const;
    static double getScaledSoftLimit(double length);

private:
    using Vector2d = BGUI::Vector2d;

    // The longest direction vector, and the factor of a boost.
    static constexpr double maxInputLength = 2;

    // ControllerZodiDed.cpp
    void updateBoostVariables();
    bool isBoostRequested() const;
    void updateMovementAverages();
    Vector2d getAccelerometerDirectionVector() const;
    Vector2d getGameControllerVector();
    Vector2d getVectorSoftSpeedLimit(const Vector2d& movement, double sensitivity) const;
    static Vector2d limitMultiLevelInputTransition(const Vector2d& input);
    void doControlSide();
    void tempMouthOpen();
    void emitSpeedParticles() const;

    // ControllerZodiDedSteering.cpp
    static bool hasAirControl();
    double getSize() const; // the square root of the area
    double getHeightAboveWater(const Vector2d& point) const;
    const std::vector<LevelEntity*>& findPreyWithin(double radius);
    void steer(Vector2d direction, bool mayPlayBoostSound);
    void preventInstaJump(Vector2d& direction) const;
    double getAttractionAreaLimit() const;
    Vector2d attractToPrey(const Vector2d& direction, double maxSpeed);
    void turnWithInput(const Vector2d& input, const Vector2d& steered);
    void turnTo(double degrees);
    void turnTowards(const Vector2d& direction);
    void pushAlong(const Vector2d& direction, Drive drive);
    void touchGoToPoint(const Vector2d& point);
    void coast();
    Vector2d doOutOfWaterControlLimit(double& maxSpeed) const;
    static double getLean(const Vector2d& thrust, const Vector2d& velocity); // degrees
    Vector2d leanIntoTurn(const Vector2d& thrust, const Vector2d& velocity) const;
    Vector2d brakeInWater(const Vector2d& velocity, double allowedSpeed) const;
    void changeVelocityTo(const Vector2d& velocity);

    // ControllerZodiDedTouch.cpp
    enum class TouchChoice { nearestToViewCentre, nearestToCreature };
    std::optional<Vector2d> findTouch(TouchChoice choice) const; // in pixels of the view
    const SpriteCamera* getCamera() const;                       // null outside play
    SpriteToScreen getView() const;
    void doControlPoint(const std::optional<Vector2d>& pixel);
    void aimAtTouch(const Vector2d& pixel);
    void doControlTouchEntity();
    void doControlTouchPoint();
    bool entityWayOffscreen(const ElementEntity& other) const;
    bool hasJumpedAndFallenBack() const;
    bool isDoneWithTouchPoint() const;

    // ControllerZodiDedAlternatives.cpp
    using HeldTimes = std::array<double, 4>; // seconds: left, right, up, down
    Vector2d getKeyVector(const HeldTimes& heldTimes);
    void doAIOverride();
    void doVirtualJoystickRatio(Vector2d ratio);
    void doControlTrackpad();

    int inputDevice = allDevices;
    bool aiOverride = false; // random steering replaces the input
    bool usedMouse = false;  // these three tell what gave the last direction vector
    bool usedGamepad = false;
    bool usedDPad = false;
    RecentMovement mouseMovement;
    RecentMovement trackpadMovement;
    Vector2d trackpadFrameDelta; // pixels

    bool boosting = false;
    bool wasBoosting = false;
    double boostPower = 0;
    double boostPowerMax = 1;
    double timeSinceFasterThan1 = 0; // seconds since the direction vector was longer than 1
    double noForceTime = 0;          // seconds

    // What the last touch asked for.
    bool chasing = false; // a prey was touched; otherwise a point
    bool straightToPoint = false;
    std::weak_ptr<ElementEntity> touchTarget;
    Vector2d touchPoint;
    Vector2d touchStartPos; // of the creature
    bool underwaterSinceTouch = false;
    bool leftWaterSinceTouch = false;
    double timeSinceTouch = 0; // seconds

    std::vector<LevelEntity*> nearby; // kept between frames for its memory

    // Only for the steering that play does not use.
    std::array<int, 4> letterKeys; // left, right, up, down
    HeldTimes arrowHeldTimes{};
    HeldTimes letterHeldTimes{};
    bool directionKeysHeld = false;
    bool recentDirectSteering = false;
    double timeSinceDirectSteering = 10000;
    std::array<Vector2d, 7> dashWindow; // the last mouse movements, oldest first
    bool dashing = false;
    double dashTime = 0;
    Vector2d dashDirection;
    Vector2d trackpadAccumulator; // pixels of finger movement that have not been used yet
    Vector2d lastVelocity;
};
