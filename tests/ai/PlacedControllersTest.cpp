/*
 * Checks how the movement settings that a level stores become controllers, and how creatures then
 * swim. The records first go through both file forms and back. After that they are handed to the
 * factory directly, or set on a creature that is added to the sea. A path or area is found by its
 * name, so it has to be in the level before the creature that uses it. The other tests let time
 * run and judge positions; a path follower shows that it is done by a priority of 0.
 */
#include "ai/Sea.h"
#include "ai/placed/ControllerMoveDirection.h"
#include "ai/placed/ControllerPathFollow.h"
#include "ai/placed/ControllerRandomArea.h"
#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "support/GameFolders.h"
#include "support/LogCapture.h"
#include "world/DefinedAreaEngine.h"
#include "world/PathEngine.h"

namespace {

// The values differ from one another, so a reader that puts one field's value into another makes
// the comparison fail.
constexpr ContVar unusual = {
    .priority = 0.25, .firstPriority = 0.75, .first = true, .maxSpeed = 3, .accel = 7};

// Writes the record in both file forms and reads it again. `size` is that of the binary form, which
// levels have.
template <class Record>
void expectRoundTrip(const Record& record, std::size_t size)
{
    BGUI::XmlElement element("record");
    Record fromXML;
    fromXML.readXML(element);
    EXPECT_EQ(fromXML, Record());
    record.writeXML(element);
    fromXML.readXML(element);
    EXPECT_EQ(fromXML, record);

    const support::GameFolders folders;
    BGUI::BinaryFile file;
    ASSERT_TRUE(file.openWriteFile(folders.prefs.path() + "record.bin"));
    record.writeBinary(file, 0);
    ASSERT_TRUE(file.close());
    ASSERT_TRUE(file.openReadFile(folders.prefs.path() + "record.bin"));
    // Asked before anything is read, so this is the length of the whole file. A field added to
    // both writing and reading would still survive the round trip; only the fixed size shows that
    // the layout has changed.
    EXPECT_EQ(file.bytesLeft(), size) << "levels that were saved before can't be read any more";
    Record fromBinary;
    fromBinary.readBinary(file, 0);
    EXPECT_TRUE(file.close());
    EXPECT_EQ(fromBinary, record);
}

// By these records, a level says how a creature moves: in a direction, along a path or within an area.
TEST(ControllerRecords, SurviveBothFileForms)
{
    constexpr std::size_t number = sizeof(double), count = sizeof(int);
    // The four numbers are the two priorities, the speed and the acceleration; the flag takes up
    // an int. With 8-byte doubles and 4-byte ints this makes 4 * 8 + 4 = 36 bytes.
    constexpr std::size_t common = 4 * number + count; // what all of them hold
    // A name takes an int, its characters and one more byte: 4 + 3 + 1 = 8 for "lap". The path
    // record thus comes to 36 + 8 + 2 * 4 + 8 = 60 bytes.
    const auto sizeOfName = [](const std::string& name) { return count + name.size() + 1; };
    ContVarMoveDirection move;
    static_cast<ContVar&>(move) = unusual;
    move.direction = 30;
    move.directionVariation = 5;
    move.changeDirectionMinPeriod = 2;
    move.changeDirectionMaxPeriod = 4;
    expectRoundTrip(move, common + 4 * number);
    expectRoundTrip(ContVarPathFollow{unusual, "lap", true, 2, 1.5},
                    common + sizeOfName("lap") + 2 * count + number);
    expectRoundTrip(ContVarRandomArea{unusual, "reef"}, common + sizeOfName("reef"));
}

class Placed : public Sea {
protected:
    void addPath(const std::string& name, const std::vector<Vector2d>& points)
    {
        const auto path = std::make_shared<ElementPath>();
        path->setName(name);
        for (const Vector2d& point : points)
            path->getPath().addPoint({point});
        path->getPath().segmentPath();
        level->getPathEngine()->addPath(path);
    }

    // The record is set before the fish goes into the sea, so callers can ask for its controller
    // as soon as this returns. A priority above zero lets them tell a follower that still steers
    // from one that has yielded.
    Entity addFollower(const std::string& path, int type, const Vector2d& pos, bool loop = false)
    {
        const Entity fish = make("cod", 50);
        fish->setContVarPathFollow(std::make_shared<ContVarPathFollow>(
            ContVarPathFollow{{.priority = 0.5}, path, loop, type}));
        return add(fish, pos);
    }

    template <class Kind>
    static Kind& controllerOf(const Entity& entity)
    {
        return dynamic_cast<Kind&>(*entity->getController(0));
    }
};

TEST_F(Placed, AMissingOrEmptyPathOrAreaMakesNoControllerAndIsLogged)
{
    // Capturing starts before the first attempt, and each quoted name must turn up exactly once. A
    // path of a single point counts as empty.
    const support::LogCapture log;
    addPath("dot", {{0, 500}});
    EXPECT_EQ(addFollower("dot", 0, {0, 500})->getNumControllers(), 0);
    EXPECT_EQ(addFollower("lost", 0, {0, 700})->getNumControllers(), 0);
    EXPECT_FALSE(placedControllerFactory.create(ContVarRandomArea{{}, "gone"}, *level));
    for (const char* const name : {"\"dot\"", "\"lost\"", "\"gone\""})
        EXPECT_EQ(log.count(name), 1) << name;
}

TEST_F(Placed, AControllerTakesTheSettingsOfItsRecord)
{
    ContVarMoveDirection record;
    static_cast<ContVar&>(record) = unusual;
    const auto controller = placedControllerFactory.create(record);
    EXPECT_EQ(controller->getPriority(), unusual.priority);
    EXPECT_EQ(controller->getFirstPriority(), unusual.firstPriority);
    EXPECT_EQ(controller->isFirst(), unusual.first);
    EXPECT_EQ(controller->getMaxSpeed(), unusual.maxSpeed);
    EXPECT_EQ(controller->getAccel(), unusual.accel);
}

TEST_F(Placed, ANegativePriorityInARecordKeepsTheDefault)
{
    ContVarMoveDirection record;
    // The expected value comes from a freshly made controller, so the test holds whatever the
    // default is.
    record.priority = -1;
    EXPECT_EQ(placedControllerFactory.create(record)->getPriority(),
              ControllerMoveDirection().getPriority());
}

TEST_F(Placed, ADirectionVariesWithinItsBoundsAtItsPeriods)
{
    const auto record = std::make_shared<ContVarMoveDirection>();
    // The bounds are 330 and 370, which is 10 again after a full turn. Plain subtraction would put
    // a direction of 5 at 345 from 350, while the angles are only 15 apart.
    record->direction = 350;
    record->directionVariation = 20;
    record->changeDirectionMinPeriod = 1;
    record->changeDirectionMaxPeriod = 2;
    const Entity fish = make("cod", 50);
    fish->setContVarMoveDirection(record);
    const auto& controller = controllerOf<ControllerMoveDirection>(add(fish, {0, 2000}));

    double direction = controller.getDirection();
    double lastChange = 0;
    run(15, [&] {
        if (direction == controller.getDirection())
            return;
        direction = controller.getDirection();
        EXPECT_NEAR(BGUI::angleDifference(direction, record->direction), 0,
                    record->directionVariation);
        // Stores the time of this change and yields that of the one before. Changes are noticed
        // only between steps, hence the slack of two steps on either side.
        const double period = gameTime - std::exchange(lastChange, gameTime);
        EXPECT_GT(period, record->changeDirectionMinPeriod - 2 * dt) << "it changes too soon";
        EXPECT_LT(period, record->changeDirectionMaxPeriod + 2 * dt) << "it changes too late";
    });
    // No period is longer than 2 seconds, so in 15 seconds the last change must come after 13; the
    // other 0.1 is slack.
    EXPECT_GT(lastChange, 15 - 2.1) << "it stops changing";
    EXPECT_GT(fish->getPos().x, 1100) << "it doesn't swim in that direction";
}

// At the end of its path, a creature goes on to whatever else it does.
TEST_F(Placed, EveryTypeOfFollowerRoundsABendAndYieldsNearTheEnd)
{
    for (const int type : {ContVarPathFollow::moveAlong, ContVarPathFollow::steerAhead,
                           ContVarPathFollow::steerAlongside}) {
        SCOPED_TRACE(type);
        const Vector2d start(type * 2000, 1000);
        const Vector2d bend = start + Vector2d(500, 0);
        const Vector2d end = bend + Vector2d(300, 400);
        addPath(std::to_string(type), {start, bend, end});
        const Entity fish = addFollower(std::to_string(type), type, start);

        ASSERT_TRUE(runUntil([&] { return distance(fish, bend) < 30; }, 7))
            << "it doesn't get to the bend";
        ASSERT_TRUE(runUntil([&] { return fish->getController(0)->getPriority() == 0; }, 7))
            << "it never yields";
        EXPECT_LT(distance(fish, end), 100) << "it yields too early";
    }
}

TEST_F(Placed, MovingAlongKeepsTheExactSpeed)
{
    addPath("line", {{0, 1000}, {1000, 1000}});
    const Entity fish = addFollower("line", ContVarPathFollow::moveAlong, {200, 1000});
    run(4);
    // The maximum speed counts in body widths per second. At a maximum of 2, for example, a fish
    // 50 wide would get from 200 to 200 + 4 * 2 * 50 = 600.
    const double x = 200 + 4 * fish->getController(0)->getMaxSpeed() * fish->getWidth();
    EXPECT_NEAR(fish->getPos().x, x, 5);
    // The position is a share of the path's length, so on this path of 1000 from x = 0, an x of
    // 600 is 0.6.
    EXPECT_NEAR(controllerOf<ControllerPathFollow>(fish).findClosestPosOnPath(), x / 1000, 0.015);
}

TEST_F(Placed, OnlySteeringAlongsideKeepsTheStartingOffset)
{
    addPath("line", {{0, 1000}, {3000, 1000}});
    const Entity onPath = addFollower("line", ContVarPathFollow::steerAhead, {300, 900});
    const Entity beside = addFollower("line", ContVarPathFollow::steerAlongside, {50, 1100});
    run(8);
    EXPECT_NEAR(onPath->getPos().y, 1000, 10) << "one that steers ahead doesn't join the path";
    EXPECT_NEAR(beside->getPos().y, 1100, 10) << "one that steers alongside joins the path";
    EXPECT_GT(beside->getPos().x, 600) << "one that steers alongside doesn't follow the path";
}

TEST_F(Placed, ALoopingFollowerGoesRoundAndRound)
{
    for (const int type : {0, 1}) {
        const Vector2d start(type * 2000, 1000);
        addPath(std::to_string(type), {start, start + Vector2d(300, 0), start + Vector2d(300, 300),
                                       start + Vector2d(0, 300), start});
        const Entity fish = addFollower(std::to_string(type), type, start + Vector2d(0, 1), true);
        for (int lap = 0; lap < 2; ++lap) {
            // The corner opposite the start is about 424 away, the other two only 300. More than
            // 380 is thus reached only near the far corner, so a fish that turns back early
            // doesn't count as having gone round.
            ASSERT_TRUE(runUntil([&] { return distance(fish, start) > 380; }, 15)) << type;
            ASSERT_TRUE(runUntil([&] { return distance(fish, start) < 50; }, 15)) << type;
        }
        EXPECT_GT(fish->getController(0)->getPriority(), 0) << "it stops after two rounds";
    }
}

class Roamer : public Placed {
protected:
    // The area must be in the level before the fish, whose record names it. `centre` and `fish`
    // already have their values here, since member initialisers run before this body. The fish
    // starts outside: the area's left edge is at 1000 - 300 = 700.
    Roamer()
    {
        const auto area = std::make_shared<ElementDefinedArea>();
        area->setName("reef");
        setSquare(*area, centre, 600);
        level->getDefinedAreaEngine()->addDefinedArea(area);
        fish->setContVarRandomArea(
            std::make_shared<ContVarRandomArea>(ContVarRandomArea{{}, "reef"}));
        add(fish, {0, 2000});
    }

    bool choosesAnother(const Vector2d& destination, double seconds)
    {
        return runUntil([&] { return controller().getDestination() != destination; }, seconds);
    }

    ControllerRandomArea& controller() { return controllerOf<ControllerRandomArea>(fish); }

    const Vector2d centre = {1000, 2000};
    const Entity fish = make("cod", 50);
};

TEST_F(Roamer, VisitsOnePointOfItsAreaAfterTheOther)
{
    for (int i = 0; i < 4; ++i) {
        const Vector2d destination = controller().getDestination();
        EXPECT_NEAR(destination.x, centre.x, 300) << "it leaves its area";
        EXPECT_NEAR(destination.y, centre.y, 300) << "it leaves its area";
        ASSERT_TRUE(choosesAnother(destination, 20)) << "it stays";
        EXPECT_LT(distance(fish, destination), 50) << "it turns back on the way";
    }
}

TEST_F(Roamer, GivesUpOnAPointThatItCannotReach)
{
    // Without acceleration the fish can't arrive. Its patience has to last more than 20 seconds
    // but end within the next 100, and the second round shows that a new point gets patience of
    // its own.
    controller().setAccel(0);
    for (int attempt = 0; attempt < 2; ++attempt) {
        const Vector2d destination = controller().getDestination();
        EXPECT_FALSE(choosesAnother(destination, 20)) << "it has no patience";
        EXPECT_TRUE(choosesAnother(destination, 100)) << "it never gives up";
    }
}

}
