/*
 * Checks that an entity survives being stored in a level file, and that an emitter makes copies of
 * its entity as its settings say. The file tests go through one real file in the prefs folder:
 * read() puts bytes there and loads an entity from them, written() stores an entity and returns
 * the bytes. Both start from the same made-up preceding entity, so their bytes can be compared
 * directly. The emitter tests call addSpawner(), adjust the settings it returns, let time pass and
 * look at what emitted() finds alive.
 */
#include "EntityTest.h"

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "entities/EntityEmitter.h"
#include "entities/control/ControllerRecords.h"
#include "support/Bytes.h"
#include "world/LevelRecords.h"

namespace {

// What a level file holds of a mirrored, clipped spawner, without the name of its definition. Some
// numbers are kept as differences to those of the entity before it.
std::string recordByHand(double area = 6400)
{
    support::Bytes bytes;
    bytes.name("boss").integer(10).integer(-3).integer(2).integer(1);
    // Speeds and angles are whole hundredths: 150 stands for 1.5, 9000 for 90 and 1235 for 12.35.
    bytes.integer(150).integer(-25).integer(9000).integer(1235);
    bytes.byte(1).integer(1).integer(1).integer(2).integer(3).integer(4);
    // Colour parts are bytes out of 255, so 51 is a blue of 0.2. The 5 behind the area is the draw
    // priority, counted from the 30 of the entity before, which makes 35.
    bytes.byte(255).byte(0).byte(51).byte(255).real(area).integer(5);
    bytes.integer(0).integer(0).integer(0).integer(1);
    // The emitter's settings: the numbers 1 to 11, then -2 and 3 as integers.
    for (int i = 1; i <= 11; ++i)
        bytes.real(i);
    return bytes.integer(-2).integer(3).text;
}

class RecordsTest : public EntityTest {
protected:
    bool read(ElementEntity& entity, const std::string& bytes)
    {
        folders.writePrefs("record", bytes);
        BGUI::BinaryFile file;
        // A fresh copy for each call, so that whatever reading does to the records can't shift the
        // values of the next one.
        LevelRecords records = start;
        if (!file.openReadFile(path))
            return false;
        entity.readBinary(file, records);
        // Bytes left over count as a failure just as missing ones do, so the length of the record
        // is checked too.
        return file.bytesLeft() == 0 && file.close();
    }

    // Returns the record without the name of its definition.
    std::string written(const ElementEntity& entity)
    {
        BGUI::BinaryFile file;
        LevelRecords records = start;
        EXPECT_TRUE(file.openWriteFile(path));
        entity.writeBinary(file, records);
        EXPECT_TRUE(file.close());
        // The file begins with the name of the definition, in the form that Bytes gives it, so the
        // length of that form tells how much to cut off.
        return folders.readPrefs("record").substr(
            support::Bytes().name(entity.getName()).text.size());
    }

    std::vector<Entity> emitted()
    {
        ElementEngine::Elements all;
        pond.engine().getAllEntities(all);
        std::vector<Entity> copies;
        for (const auto& element : all)
            if (const Entity entity = elementEntityOf(element);
                entity != spawner && !entity->isPlayer() && !entity->isDead())
                copies.push_back(entity);
        return copies;
    }

    EntityEmitter::Settings& addSpawner(ElementEntity& kind)
    {
        kind.setEntityEmitter(std::make_shared<EntityEmitter>());
        spawner = pond.add(kind, {500, 0}, 100);
        // Taken from the entity in the pond and not from its kind, so a caller can still change
        // them before the first step. Equal bounds leave no room for chance in the period: one
        // copy each 0.1 seconds.
        EntityEmitter::Settings& settings = spawner->getEntityEmitter()->settings;
        settings.emitMinPeriod = settings.emitMaxPeriod = 0.1;
        return settings;
    }

    const std::string path = folders.prefs.path() + "record";
    const LevelRecords start = {.lastPosX = 100, .lastPosY = 200, .lastPriority = 30};
    Entity spawner;
};

}

TEST_F(RecordsTest, AnEntityIsReadFromALevelFileAndWrittenBackTheSame)
{
    const Entity entity = ball();
    ASSERT_TRUE(read(*entity, recordByHand()));

    EXPECT_EQ(entity->getScriptableName(), "boss");
    EXPECT_EQ(entity->getPos(), Vector2d(start.lastPosX + 10, start.lastPosY - 3));
    EXPECT_EQ(entity->getTransferLevels(), 2);
    EXPECT_EQ(entity->getSpecial(), 1);
    expectNear({entity->getInitialVelX(), entity->getInitialVelY()}, {1.5, -0.25});
    expectNear({entity->getInitialAngularVel(), entity->getAngle()}, {90, 12.35});
    EXPECT_TRUE(entity->getFlipY());
    EXPECT_EQ((std::array{entity->getClipLeft(), entity->getClipRight(), entity->getClipTop(),
                          entity->getClipBottom()}),
              (std::array{1, 2, 3, 4}));
    EXPECT_FLOAT_EQ(entity->getColour().b, 0.2f);
    EXPECT_EQ(entity->getInitialArea(), 6400);
    EXPECT_EQ(entity->getWidth(), std::sqrt(6400));
    EXPECT_EQ(entity->getDrawPriority(), start.lastPriority + 5);
    EXPECT_EQ(entity->getEntityEmitter()->settings,
              (EntityEmitter::Settings{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, -2, 3}));

    EXPECT_EQ(written(*entity), recordByHand());
}

TEST_F(RecordsTest, ALevelFileCutShortFailsButTheEntityCanBePlayed)
{
    const std::string whole = recordByHand();
    for (std::size_t length = 0; length < whole.size(); ++length) {
        const Entity entity = ball();
        EXPECT_FALSE(read(*entity, whole.substr(0, length))) << length;
        EXPECT_GT(entity->getActualArea(), 0) << length;
        // The entity goes into the engine directly, so that the very one with the half read record
        // has to get through a step.
        entity->setLevel(&pond.level);
        pond.engine().addElement(entity, 0);
        pond.step();
        entity->removeSelf();
    }
}

TEST_F(RecordsTest, AnImpossibleAreaInALevelFileIsIgnored)
{
    for (const double area : {0.0, -1.0, std::nan(""), HUGE_VAL}) {
        const Entity entity = ball();
        // A bad value leaves this area as it was, so the width stays 20. The rest of the record is
        // still read to its end.
        entity->setActualArea(400);
        EXPECT_TRUE(read(*entity, recordByHand(area)));
        EXPECT_EQ(entity->getActualArea(), 400);
        EXPECT_EQ(entity->getWidth(), std::sqrt(400));
    }
}

// A level can say how an entity moves: in a direction, along a path or within an area. Levels keep
// their entities in the binary form.
TEST_F(RecordsTest, BothFileFormsKeepHowAnEntityMoves)
{
    const Entity original = ball();
    ASSERT_TRUE(read(*original, recordByHand()));
    original->setContVarMoveDirection(std::make_shared<ContVarMoveDirection>());
    original->setContVarPathFollow(std::make_shared<ContVarPathFollow>());
    original->setContVarRandomArea(std::make_shared<ContVarRandomArea>());
    original->getContVarMoveDirection()->direction = 45;
    original->getContVarPathFollow()->pathName = "lane";
    original->getContVarRandomArea()->definedAreaName = "bay";
    const std::string bytes = written(*original);

    const Entity fromBinary = ball();
    ASSERT_TRUE(read(*fromBinary, bytes));
    EXPECT_EQ(written(*fromBinary), bytes);

    BGUI::XmlElement element("entity");
    original->writeXML(element);
    const Entity fromXml = ball();
    fromXml->setScriptableName("boss"); // the XML form has none
    fromXml->readXML(element);
    // Comparing the binary forms covers the whole record at once, not just the three ways of
    // moving.
    EXPECT_EQ(written(*fromXml), bytes);
}

TEST_F(RecordsTest, AnAngleCanSnapToTheNearestMultipleOfAnIncrement)
{
    struct Case {
        double angle, increment, snapped;
    };
    // On the circle 370 is 10, nearest to 0, and -30 is 330, nearest to 7 * 45 = 315. The multiple
    // nearest to 359.9 is 360, which has to come out as 0.
    for (const Case& c : {Case{370, 45, 0}, {-30, 45, 315}, {359.9, 45, 0}, {359, 1, 359}}) {
        double angle = c.angle;
        ElementEntity::lockAngleToIncrement(angle, c.increment);
        EXPECT_EQ(angle, c.snapped) << c.angle << " in steps of " << c.increment;
    }
    double free = 7;
    ElementEntity::lockAngleToIncrement(free, 0);
    EXPECT_EQ(free, 7) << "it snaps without an increment";
}

TEST_F(RecordsTest, AnEmitterKeepsItsNumberOfCopiesAlive)
{
    const Entity kind = ball();
    kind->addEntityReactionAllEntities(Condition::all, EntityReaction::none, ContactKind::body);
    addSpawner(*kind).maxEntities = 4; // at ten a second

    wait(0.15);
    EXPECT_LE(emitted().size(), 2u) << "they come all at once";
    // More than a second at this pace would bring over ten copies, so it is the limit that holds
    // them at 4.
    wait(1);
    EXPECT_EQ(spawner->getB2Body(), nullptr) << "the emitter itself can be touched";
    EXPECT_EQ(emitted().size(), 4u);
    for (const Entity& copy : emitted()) {
        EXPECT_EQ(pond.engine().findElementLayer(copy.get()), 1) << "in another layer";
        copy->removeSelf();
    }
    wait(5);
    EXPECT_EQ(emitted().size(), 4u) << "dead copies aren't replaced";
}

TEST_F(RecordsTest, AnEmitterVariesItsCopiesWithinItsSettings)
{
    const Entity kind = ball();
    kind->setDrawPriority(10);
    kind->setFixedRotation(true);
    kind->setColour({0.5f, 1, 1, 1});
    kind->addEntityReactionAllEntities(Condition::all, EntityReaction::none, ContactKind::body);
    EntityEmitter::Settings& settings = addSpawner(*kind);
    settings.maxEntities = 4;
    // Priorities go down from 10 by one for each copy and start again after 8, so four copies get
    // 10, 9, 8 and 10.
    settings.priorityRange = -2;
    settings.minSizeMult = 0.5;
    settings.maxSizeMult = 0.6;
    // A field of 200 around the emitter reaches 100 to each side of its position.
    settings.emitWidth = settings.emitHeight = 200;
    settings.redRange = 0.5;

    wait(1);
    std::multiset<int> priorities;
    // Sets drop duplicates, so a size of 4 means that the four copies all differ. The priorities
    // do repeat and need a multiset.
    std::set<double> widths, columns, rows;
    std::set<float> shades;
    for (const Entity& copy : emitted()) {
        EXPECT_NEAR(copy->getWidth(), 55, 6); // 50 to 60
        EXPECT_NEAR(copy->getPos().x, 500, 100);
        EXPECT_NEAR(copy->getPos().y, 0, 100);
        priorities.insert(copy->getDrawPriority());
        widths.insert(copy->getWidth());
        columns.insert(copy->getPos().x);
        rows.insert(copy->getPos().y);
        shades.insert(copy->getColour().r);
    }
    EXPECT_EQ(priorities, (std::multiset{8, 9, 10, 10})) << "they don't cycle from 10 down to 8";
    EXPECT_EQ(widths.size(), 4u) << "some have the same size";
    EXPECT_EQ(columns.size(), 4u) << "some start in the same column";
    EXPECT_EQ(rows.size(), 4u) << "some start in the same row";
    EXPECT_EQ(shades.size(), 4u) << "some have the same colour";
}

TEST_F(RecordsTest, NothingDeadlyAppearsNextToAPlayer)
{
    const Entity player = pond.add(*shark(), {300, 0}, 100); // 200 units from the emitter
    host.players = {player};
    const Entity kind = ball();
    kind->setAlwaysDeadlyToGoo(true);
    addSpawner(*kind);

    wait(1);
    EXPECT_TRUE(emitted().empty());
    // This half shows that it was the nearness of the player that held the emitter back. With an
    // emitter that does nothing at all, the first check would pass as well.
    player->setBodyTransform({-1000, 0}, 0);
    wait(1);
    EXPECT_FALSE(emitted().empty()) << "nothing appears far away either";
}
