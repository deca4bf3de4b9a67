/*
 * Steers a player's creature by touch, joystick, trackpad, tilt and keys, and judges the outcome
 * by its position, velocity and angle. Each test calls the fixture's `start`, which sets the
 * control method, builds a fresh controller and creature and centres the view. Input then arrives
 * through the toolkit's touches, the shared Input object, events sent to the creature, or fixture
 * fields such as `joystick`, and takes effect while `run` or `step` advances the sea. These fields
 * keep their values when `start` is called again, so a test that starts repeatedly has to set them
 * anew where they matter.
 */
#include "ai/Sea.h"
#include "ai/player/ControllerZodiDed.h"
#include "audio/SoundEffectSystem.h"
#include "gui/input/DEvent.h"
#include "gui/input/Input.h"
#include "support/SoundFolder.h"

namespace {

using BGUI::Vector2d;

// Right, left, down and up, since y grows downwards.
const Vector2d directions[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

class Player : public Sea {
protected:
    // Replaces the player's creature by a new one at rest, and centres the view on it.
    void start(int controlMethod, const Vector2d& pos = {0, 4000}, double size = 50)
    {
        // Only the first player is taken out, and the list is replaced below. A test that adds a
        // second player should therefore do so after its last start.
        if (!players.empty())
            engine().removeElement(players[0]);

        Options::instance().setControlMethod(controlMethod);
        controller = std::make_shared<ControllerZodiDed>();
        controller->addAffectEntityAll(Condition::all);
        const Entity creature = make("player", size, {controller});
        creature->setPlayer(true);
        creature->setDirectedTravel(false);
        creature->setLinearDampingWater(1.5);
        creature->addEntityReactionAllEntities(Condition::all, EntityReaction::none,
                                               ContactKind::body);
        players = {add(creature, pos)};
        camera.setPos(pos);
        camera.setZoom(1);
        // Input that is already set acts during this time. A test that needs a creature at rest
        // must clear the joystick first, while others set it beforehand and use these 0.2 seconds
        // as part of the swim or fall.
        run(0.2);
    }

    const Entity& player() const { return players[0]; }

    void press(const Vector2d& point, int finger = 1)
    {
        // Turns a place in the sea into a pixel, with the camera at the middle of a view of 1024
        // by 768. With the camera at (0, 4000), the point (400, 3800) becomes (912, 184). This
        // holds only at zoom 1, which `start` sets.
        const Vector2d pixel = point - camera.getPos() + Vector2d(512, 384);
        toolkit.press(static_cast<int>(pixel.x), static_cast<int>(pixel.y), finger);
    }

    void tap(const Vector2d& point)
    {
        press(point);
        // One step with the finger down lets the controller see the touch before it ends.
        step();
        toolkit.release(0, 0);
    }

    // Sends the same movement at every step, like a finger that keeps sliding at an even pace.
    // Fractions are rounded, so less than half a pixel counts as no movement.
    void strokeTrackpad(const Vector2d& pixels, double seconds)
    {
        BGUI::DEvent stroke;
        stroke.type = BGUI::DEvent::touched;
        stroke.touchPhase = BGUI::DEvent::touchMoved;
        stroke.touchX = std::lround(pixels.x);
        stroke.touchY = std::lround(pixels.y);
        run(seconds, [&] { player()->touchEvent(stroke); });
    }

    void expectHeading(const Vector2d& direction)
    {
        const double wanted = direction.getTheta();
        // The angle of a velocity near zero says nothing, so there has to be real speed first. The
        // body may lag behind the motion, hence its wider margin. Differences are taken as angles,
        // so that 359 and 1 are 2 apart.
        EXPECT_GT(player()->getVel().getR(), 100) << wanted;
        EXPECT_NEAR(BGUI::angleDifference(player()->getVel().getTheta(), wanted), 0, 3);
        EXPECT_NEAR(BGUI::angleDifference(player()->getAngle(), wanted), 0, 10);
    }

    std::shared_ptr<ControllerZodiDed> controller;
};

TEST_F(Player, SwimsToAHeldFingerAndStaysThere)
{
    start(Options::touch);
    const Vector2d point(-300, 4200);
    press(point);
    EXPECT_TRUE(runUntil([&] { return distance(player(), point) < 25; }, 1.5)) << "it is too slow";
    run(2);
    EXPECT_LT(distance(player(), point), 12) << "it swims on past the finger";
}

TEST_F(Player, SwimsFasterToAFarFinger)
{
    // Moving the body back leaves its velocity alone, so the speed that the finger calls for can
    // be read although the distance stays the same.
    const auto speedTowards = [&](double distance) {
        start(Options::touch);
        press({distance, 4000});
        // The player is held in place, or it would come near the finger.
        run(0.5, [&] { player()->setBodyTransform({0, 4000}, 0); });
        toolkit.release(0, 0);
        return player()->getVel().x;
    };
    EXPECT_GT(speedTowards(500), 1.3 * speedTowards(70));
}

TEST_F(Player, ReachesATappedPointAndThenBrakes)
{
    start(Options::touch);
    const Vector2d point(400, 3800);
    tap(point);
    EXPECT_TRUE(runUntil([&] { return distance(player(), point) < 25; }, 1.5));
    // Nothing holds the player at the point once the finger is gone, so it may drift on by up to
    // 120, much more than with a held finger, but it must come to rest.
    run(1.5);
    EXPECT_LT(distance(player(), point), 120);
    EXPECT_LT(player()->getVel().getR(), 2);
}

TEST_F(Player, FollowsATapThatIsOverBeforeItsNextUpdateButOnlyOnce)
{
    start(Options::touch);
    const Vector2d start = player()->getPos(), point = start + Vector2d(300, 0);
    for (const auto phase : {host::TouchPhase::began, host::TouchPhase::ended})
        toolkit.input().touch(1, phase, {512 + 300, 384}); // the player is in the middle
    step();
    toolkit.step();

    run(2.5);
    EXPECT_LT(distance(player(), point), 120) << "so quick a tap is missed";
    // By now the player has come to rest. Put back where it began, it would set off again if the
    // tap were still remembered.
    player()->setBodyTransform(start, 0);
    run(0.3);
    EXPECT_LT(distance(player(), start), 5) << "it follows the same tap again";
}

TEST_F(Player, OfSeveralFingersFollowsTheOneNearestTheMiddleOfItsOwnView)
{
    start(Options::touch);
    press({400, 4000}, 1);
    press({-300, 4000}, 2);

    // No step has run since the fingers went down, so the player hasn't reacted to them yet and
    // its velocity can be expected to be exactly zero.
    touchesAreTheOtherPlayers = true;
    run(0.2);
    EXPECT_EQ(player()->getVel(), Vector2d()) << "it follows the fingers of the other player";

    touchesAreTheOtherPlayers = false;
    run(0.2);
    EXPECT_LT(player()->getVel().x, -50) << "it follows the finger that is farther out";
}

TEST_F(Player, ChasesATappedFishUnlessItHasAirControl)
{
    for (const bool withAirControl : {false, true}) {
        airControl = withAirControl;
        start(Options::touch);
        const Entity fish = add(make("cod", 30), {300, 4000});
        // The tap is 20 above the middle of the fish, which still counts as tapping it. The fish
        // is then moved about 335 away from that point, so that chasing it and swimming to the
        // tapped place end far apart.
        tap({300, 3980});
        fish->setBodyTransform({200, 4300}, 0);
        EXPECT_EQ(runUntil([&] { return distance(player(), fish->getPos()) < 25; }, 1.4),
                  !withAirControl)
            << (withAirControl ? "it chases the fish instead of going to the tapped point"
                               : "it doesn't chase the fish");
        fish->removeSelf();
    }
}

TEST_F(Player, LetsGoOfItsPreyWhenThatLeavesTheViewOrIsGoneOrPlayWasPaused)
{
    // Each event gets the test's own handle by reference, so that the second one can empty it as
    // well as remove the fish. In the first, 700 is out of sight, because the view reaches only
    // 512 to either side.
    const std::pair<const char*, std::function<void(Entity&)>> events[] = {
        {"the prey leaves the view", [](Entity& fish) { fish->setBodyTransform({700, 4000}, 0); }},
        {"the prey is gone",
         [&](Entity& fish) { engine().removeElement(std::exchange(fish, nullptr)); }},
        {"play was paused", [&](Entity&) { player()->resetControls(); }},
    };
    for (const auto& [what, event] : events) {
        start(Options::touch);
        Entity fish = add(make("cod", 30), {400, 4000});
        tap(fish->getPos());
        event(fish);
        run(1);
        EXPECT_LT(player()->getPos().x, 250) << "it swims on although " << what;
    }
}

TEST_F(Player, GivesAFishUpThatItDoesNotCatch)
{
    start(Options::touch);
    tap(add(make("cod", 30), {400, 4000})->getPos());
    // Holding the player back keeps it from ever reaching the fish, so the chase can end only
    // because it is given up. The velocity still shows whether it is trying.
    const auto holdBack = [&] { player()->setBodyTransform({0, 4000}, 0); };
    run(0.5, holdBack);
    EXPECT_GT(player()->getVel().x, 100) << "it doesn't chase the fish";
    run(4, holdBack);
    EXPECT_LT(player()->getVel().x, 50) << "it never gives up";
}

TEST_F(Player, LeapsOnceForAPointInTheAirAndFallsBack)
{
    start(Options::touch, {0, 100});
    tap({0, -110});
    double highest = 0;
    int leaps = 0;
    bool wasUnderwater = true;
    // A leap is a change from water to air between two steps: the exchange yields the previous
    // state and stores the new one. Water, air, air, water thus counts as one leap, however long
    // it lasts.
    run(4, [&] {
        highest = std::min(highest, player()->getPos().y);
        leaps +=
            std::exchange(wasUnderwater, player()->isUnderwater()) && !player()->isUnderwater();
    });
    EXPECT_LT(highest, -110) << "it doesn't reach the point";
    EXPECT_EQ(leaps, 1);
    EXPECT_TRUE(player()->isUnderwater());
}

TEST_F(Player, LeapsWithForceEvenForANearPoint)
{
    const auto heightOfLeapFor = [&](double height) {
        start(Options::touch, {0, 100});
        tap({0, -height});
        double highest = 0;
        run(1, [&] { highest = std::min(highest, player()->getPos().y); });
        return -highest;
    };
    // If the height grew in proportion to that of the tapped point, the ratio would be 110 / 250 =
    // 0.44. Asking for 0.6 shows that a near point gets more force than that.
    EXPECT_GT(heightOfLeapFor(110), 0.6 * heightOfLeapFor(250));
}

TEST_F(Player, TopSpeedGrowsWithSizeAndWithBoost)
{
    const auto topSpeed = [&](double size, bool boost) {
        // Cleared before the start, or the input of the previous call would already speed up the
        // new creature while it settles.
        joystick = {};
        start(Options::joystick, {0, 4000}, size);
        joystick = {1, 0};
        boostButton = boost;
        run(1);
        return player()->getVel().x;
    };
    const double small = topSpeed(15, false);
    EXPECT_GT(topSpeed(120, false), 1.1 * small) << "a large player isn't faster";
    EXPECT_GT(topSpeed(15, true), 1.3 * small) << "the boost does nothing";
    EXPECT_GT(small, 150) << "it creeps";
    EXPECT_LT(small, 2000) << "it crosses the screen in less than half a second";
}

TEST_F(Player, ABoostIsHeardOnlyWhenItBegins)
{
    support::SoundFolder sounds;
    sounds.addEffect("waterspeed");
    SoundEffect& rush = *SoundEffectSystem::instance().getSoundEffect("waterspeed");
    start(Options::joystick);
    joystick = {1, 0};
    boostButton = true;
    step();
    EXPECT_TRUE(rush.isPlaying()) << "the boost is silent";
    // The button stays down, so if the effect were triggered at each step of a boost, it would be
    // playing again after the next few steps.
    rush.stopAllSamples();
    run(0.1);
    EXPECT_FALSE(rush.isPlaying()) << "the sound begins again and again";
}

// A safeguard: a boost needs a little of this power, but uses none up.
TEST_F(Player, AMealNeverFillsTheBoostPowerBeyondItsMaximum)
{
    start(Options::joystick);
    controller->addBoostPower(5);
    EXPECT_EQ(controller->getBoostPower(), controller->getBoostPowerMax());
}

TEST_F(Player, OpensItsMouthForAFishThatItIsAboutToReach)
{
    start(Options::joystick);
    player()->addEntityReactionAllEntities(Condition::smaller, EntityReaction::eat,
                                           ContactKind::mouth);
    const Entity fish = add(make("cod", 30), {400, 4000});
    const auto mouthIsOpen = [&] { return player()->getBiggestEatingArea() > 0; };
    joystick = {1, 0};
    run(0.1);
    EXPECT_FALSE(mouthIsOpen()) << "the mouth opens too early";
    EXPECT_TRUE(runUntil(mouthIsOpen, 2)) << "the mouth stays closed";
    EXPECT_LT(player()->getPos().x, fish->getPos().x - 20) << "the mouth opens too late";
}

TEST_F(Player, TwoPlayersMoveLikeTheSmallerOneWhileItLives)
{
    start(Options::touch, {0, 4000}, 20);
    const double small = controller->getMaxAccelSpeed().accel;
    start(Options::touch, {0, 4000}, 100);
    const double large = controller->getMaxAccelSpeed().accel;
    ASSERT_NE(small, large);

    // The second player only joins the list and never enters the sea; that is enough for the
    // controller to take it into account. Once dead, it no longer counts.
    players.push_back(make("player", 20));
    EXPECT_EQ(controller->getMaxAccelSpeed().accel, small);
    players[1]->setDead();
    EXPECT_EQ(controller->getMaxAccelSpeed().accel, large);
}

TEST_F(Player, TheJoystickSteersInAllDirections)
{
    for (const Vector2d& direction : directions) {
        joystick = direction;
        start(Options::joystick);
        run(1);
        expectHeading(direction);
    }
}

TEST_F(Player, TheTrackpadSteersInAllDirections)
{
    for (const Vector2d& direction : directions) {
        start(Options::trackpad);
        strokeTrackpad(15 * direction, 1);
        expectHeading(direction);

        // Without new events, the steering must drop to exactly zero within this time.
        run(0.2);
        EXPECT_EQ(controller->getDirectionVector(), Vector2d())
            << "it goes on steering when the finger has stopped";
    }
}

TEST_F(Player, AMoreSensitiveTrackpadSteersHarder)
{
    start(Options::trackpad);
    const auto steering = [&](double sensitivity) {
        Options::instance().setTrackpadSensitivity(sensitivity);
        strokeTrackpad({5, 0}, 0.3);
        return controller->getDirectionVector().getR();
    };
    EXPECT_GT(steering(1), steering(0));
}

TEST_F(Player, TiltSteersInAllDirectionsFromTheCalibratedAngle)
{
    constexpr double calibration = 30;
    Options::instance().setTiltCalibrationAngle(calibration);
    Options::instance().setTiltSensitivity(0.375);
    constexpr double tilt = 10; // degrees; about half of what gives full input

    for (const Vector2d& direction : directions) {
        Vector2d gravity(0, -1);
        // Tilting up or down turns gravity around the calibrated angle: 30 + 10 = 40 degrees
        // steers down, 20 steers up, and 30 is neutral. Tilting sideways goes into `accelY` alone,
        // as -tan(10), about -0.18, for the right.
        gravity.rotatePoint(calibration + tilt * direction.y);
        BGUI::Input& input = BGUI::Input::instance();
        input.accelX = static_cast<float>(gravity.x);
        input.accelY = static_cast<float>(-BGUI::tanDeg(tilt * direction.x));
        input.accelZ = static_cast<float>(gravity.y);

        start(Options::accelerometer);
        run(1);
        expectHeading(direction);
        EXPECT_NEAR(controller->getDirectionVector().getR(), 0.5, 0.2)
            << "the steering is too strong or too weak";
    }

    const double usual = controller->getDirectionVector().getR();
    Options::instance().setTiltSensitivity(0); // the most sensitive
    // No step runs after the change, so the vector has to be worked out from the current options
    // whenever it is asked for.
    EXPECT_GT(controller->getDirectionVector().getR(), usual)
        << "the player can't make it more sensitive";
}

TEST_F(Player, WithTiltAFingerAnywhereBoosts)
{
    start(Options::accelerometer);
    BGUI::Input::instance().accelX = 0.7f; // to the right
    const auto topSpeed = [&] {
        run(1);
        return player()->getVel().getR();
    };
    const double usual = topSpeed();
    toolkit.press(100, 100);
    EXPECT_GT(topSpeed(), 1.2 * usual);
}

TEST_F(Player, InTheAirLittleControlIsLeftUnlessTheLevelAllowsIt)
{
    const Vector2d highInTheAir = {0, -3000};
    joystick = {0.6, -0.8}; // up and to the right
    start(Options::joystick, highInTheAir);
    // The creature has been falling for the 0.2 seconds that `start` runs, with the joystick held
    // all the while. A positive y is downwards, so the upward push must not have lifted it.
    const Vector2d usual = player()->getVel();
    EXPECT_GT(usual.x, 0) << "no control is left";
    EXPECT_GT(usual.y, 0) << "it flies up";

    airControl = true;
    start(Options::joystick, highInTheAir);
    EXPECT_GT(player()->getVel().x, 3 * usual.x) << "the level allows it, but it does nothing";
    EXPECT_GT(player()->getVel().y, 0) << "it flies up where the level allows control";
}

TEST_F(Player, InTheAirItTurnsAlongItsFlight)
{
    joystick = {0.6, -0.8};
    for (const auto control : {Options::joystick, Options::touch}) {
        start(control, {0, -3000});
        tap({400, -3000}); // only touch control uses it
        run(0.3);
        const double flight = player()->getVel().getTheta();
        EXPECT_NEAR(BGUI::angleDifference(player()->getAngle(), flight), 0, 5);
    }
}

TEST_F(Player, DoesNotSkipOverTheSurfaceWhileUpIsHeld)
{
    start(Options::joystick, {0, -150});
    ASSERT_TRUE(runUntil([&] { return player()->isUnderwater(); }, 2));
    // Up is pressed only once the creature has fallen into the water. It has to keep sinking for
    // the first 0.08 seconds, and must have turned upwards 0.23 seconds after the press.
    joystick = {0, -1};
    run(0.08);
    EXPECT_GT(player()->getVel().y, 100) << "it turns up again as soon as it touches the water";
    run(0.15);
    EXPECT_LT(player()->getVel().y, 0) << "it goes on sinking";
}

TEST_F(Player, ASmallCreatureIsDrawnTowardsPreyAhead)
{
    const struct {
        const char* what;
        double size;
        double preySize;
        bool allowed;
        bool drawn;
    } cases[] = {{"a small creature", 40, 25, true, true},
                 {"with the help switched off", 40, 25, false, false},
                 {"a large creature", 80, 25, true, false},
                 {"prey that isn't worth it", 40, 3, true, false}};
    for (const auto& c : cases) {
        Options::instance().setAllowAttractToEdible(c.allowed);
        joystick = {1, 0};
        start(Options::joystick, {0, 4000}, c.size);
        const Entity fish = add(make("cod", c.preySize), {400, 4040});
        // The joystick points straight to the right, so a change of height comes from the pull of
        // the fish, which is 40 lower. Ending more than 10 lower counts as drawn. The result of
        // the wait is ignored, since only the height matters.
        runUntil([&] { return player()->getPos().x > 400; }, 2);
        EXPECT_EQ(player()->getPos().y > 4010, c.drawn) << c.what;
        engine().removeElement(fish);
    }
}

TEST_F(Player, LeavesATrailOnlyAtSpeed)
{
    waveEngineOf(*level)->activateVisuals();
    const SpeedDebrisEngine& trail = *waveEngineOf(*level)->getSpeedDebrisEngine({0, 4000});
    joystick = {0.3, 0};
    start(Options::joystick);
    run(0.3);
    EXPECT_EQ(trail.getNumActive(), 0) << "even a slow player leaves a trail";

    joystick = {1, 0};
    boostButton = true;
    run(0.3);
    EXPECT_GT(trail.getNumActive(), 5) << "a fast player leaves no trail";
}

TEST_F(Player, ItsTrailStaysBehindItAndSoonVanishes)
{
    waveEngineOf(*level)->activateVisuals();
    const SpeedDebrisEngine& trail = *waveEngineOf(*level)->getSpeedDebrisEngine({0, 4000});
    joystick = {1, 0};
    boostButton = true;
    start(Options::joystick);
    run(0.3);
    ASSERT_GT(trail.getNumActive(), 0);
    // The player swims to the right, so its front is half its width ahead of its middle, and the
    // trail has to stay to the left of that.
    const double nose = player()->getPos().x + player()->getWidth() / 2;
    trail.forEachActive(
        [&](const SpeedDebris& speck) { EXPECT_LT(speck.pos.x, nose) << "it hides the way"; });

    joystick = {};
    boostButton = false;
    run(2, [&] { waveEngineOf(*level)->update({}, {}); });
    EXPECT_EQ(trail.getNumActive(), 0) << "it stays";
}

// This steering is for levels that are seen from above.
TEST_F(Player, SeenFromAboveTheJoystickSpeedsItUpStepByStep)
{
    start(Options::joystick, {0, 4000}, 20);
    joystick = {0, 1};
    // Called directly and without a step between, so each gain in speed comes from one call alone.
    controller->doControlTop();
    const double first = player()->getVel().y;
    EXPECT_GT(first, 0) << "it doesn't move";
    controller->doControlTop();
    EXPECT_GT(player()->getVel().y, first) << "it doesn't speed up";
}

// This is another way to steer by keys, which play doesn't use: each player has some of them.
TEST_F(Player, LetterKeysSteerOnlyAPlayerWhoseDeviceHasThem)
{
    start(Options::mouseKeyboard);
    const auto holdUpAndRight = [&](bool down) {
        // Counts on the key codes of the letters following one another as in the alphabet: 'd' is
        // 3 after 'a', and 'w' is 22.
        for (const char letter : {'w', 'd'})
            toolkit.input().key(host::Key(static_cast<int>(host::Key::a) + letter - 'a'), down);
    };
    holdUpAndRight(true);
    // The controller takes note of the keys in this call, so it must come while they are down.
    // Releasing them afterwards doesn't change what the loop below finds, as the call isn't
    // repeated.
    controller->updateKeyHeldTimes();
    holdUpAndRight(false);

    for (const std::string device : {"all", "mouse", "arrows", "asdf", "keyboard"}) {
        controller->setInputDevice(ControllerZodiDed::inputDeviceStringToInt(device));
        const bool hasLetters = device != "mouse" && device != "arrows";
        // Two keys at once still give a vector of length 1, so each part is sqrt(0.5), about 0.71.
        // The y part is negative because up is.
        const double expected = hasLetters ? std::sqrt(0.5) : 0; // to the right, and up
        EXPECT_NEAR(controller->getDirectionVectorPC().x, expected, 1e-9) << device;
        EXPECT_NEAR(controller->getDirectionVectorPC().y, -expected, 1e-9) << device;
    }
    EXPECT_EQ(controller->getDirectionVector(), Vector2d()) << "play uses it";
}

}
