/*
 * Saves and restores a level entity in two formats, XML with named attributes and a binary stream
 * whose meaning rests on position alone. Both readers fill the fields, settle the area through
 * setAreaFromRecord, then load the optional records and finish with setEntityEmitter. The binary
 * pair also shares a LevelRecords object that carries the last position and draw priority from one
 * entity to the next, so entities must be read in the order they were written. A separate helper
 * snaps angles to fixed steps.
 */
#include "entities/ElementEntity.h"

#include "core/files/BinaryFile.h"
#include "core/files/FileAttributes.h"
#include "core/math/Angles.h"
#include "core/math/Numbers.h"
#include "entities/EntityEmitter.h"
#include "entities/control/ControllerRecords.h"
#include "world/LevelRecords.h"

using BGUI::BinaryFile;
using BGUI::XmlElement;

namespace {

double readHundredths(BinaryFile& file)
{
    return file.readInt() * 0.01;
}

void writeHundredths(BinaryFile& file, double value)
{
    // Keeps two decimals: 0.126 is stored as 13 and comes back as 0.13.
    file.writeInt(BGUI::roundToInt(value * 100));
}

// The attributes that go straight to and from a field.
template <class Settings, class Attributes>
void describePlacement(Settings& entity, const Attributes& attributes)
{
    // One list serves both directions, since readXML passes a reader and writeXML a writer over
    // const settings. An attribute added here is therefore both loaded and saved under the same
    // name.
    attributes.value("posx", entity.placement.pos.x);
    attributes.value("posy", entity.placement.pos.y);
    attributes.value("tranlevs", entity.identity.transferLevels);
    attributes.value("special", entity.identity.special);
    attributes.value("initvelx", entity.physics.initialVel.x);
    attributes.value("initvely", entity.physics.initialVel.y);
    attributes.value("initangvel", entity.physics.initialAngularVel);
    attributes.value("angle", entity.placement.angle);
    attributes.value("scale", entity.size.scale);
    attributes.value("flipy", entity.placement.flipY);
    attributes.value("clipleft", entity.look.clipLeft);
    attributes.value("clipright", entity.look.clipRight);
    attributes.value("cliptop", entity.look.clipTop);
    attributes.value("clipbottom", entity.look.clipBottom);
    attributes.colour(entity.look.colour);
}

}

// Calls `action` with the XML name and the pointer of each optional record, in file order.
template <class Self, class Action>
void ElementEntity::forEachRecord(Self& self, Action action)
{
    // The binary format stores no names for these records, so this order is part of it. Reordering
    // or inserting an entry makes existing binary data load into the wrong records.
    action("movedir", self.moveDirection);
    action("pathfol", self.pathFollow);
    action("randarea", self.randomArea);
    action("entemit", self.emitter);
}

// An area that no entity can have leaves the definition's.
void ElementEntity::setAreaFromRecord(double area)
{
    const double usable = isUsableSize(area) ? area : size.actualArea;
    setActualArea(usable);
    setDisplayArea(usable);
    calcOtherVars();
}

void ElementEntity::readXML(XmlElement& element)
{
    if (!element)
        return;

    // Position and initial velocity start from zero, not from what the entity held before.
    placement.pos = {};
    physics.initialVel = {};
    describePlacement<EntitySettings>(*this, BGUI::AttributeReader(element));
    look.colour.setColour(look.colour.r, look.colour.g, look.colour.b, look.colour.a); // clamps

    double area = 0;
    element.queryDoubleAttribute("area", area);
    setAreaFromRecord(area);
    putInRightQuad();
    Element::readXML(element);

    forEachRecord(*this, [&]<class Record>(const char* name, std::shared_ptr<Record>& record) {
        // The element keeps its own place while iterating, so each search has to start again from
        // the first child. Only the first child with a given name is used, and without one the
        // pointer stays as it was.
        element.resetIterateChildren();
        if (const XmlElement child = element.iterateChildren(name)) {
            record = std::make_shared<Record>();
            record->readXML(child);
        }
    });
    // The loop assigns the pointer directly, so the setter still has to run, even when no emitter
    // was found.
    setEntityEmitter(emitter);
}

void ElementEntity::writeXML(XmlElement& element) const
{
    element.setAttribute("entitydef", identity.name);
    describePlacement<const EntitySettings>(*this, BGUI::AttributeWriter(element));
    element.setDoubleAttribute("width", size.width);
    element.setDoubleAttribute("height", size.height);
    element.setDoubleAttribute("area", size.actualArea);
    Element::writeXML(element);

    forEachRecord(*this, [&](const char* name, const auto& record) {
        if (!record)
            return;
        XmlElement child(name);
        record->writeXML(child);
        element.insertEndChild(child);
    });
}

void ElementEntity::readBinary(BinaryFile& file, LevelRecords& records)
{
    identity.scriptableName = file.readString();
    // Coordinates are stored as steps from the previous entity's. Separate statements fix the
    // order of the two reads, which function arguments would not.
    const int x = LevelRecords::advance(records.lastPosX, file.readInt());
    const int y = LevelRecords::advance(records.lastPosY, file.readInt());
    setPos(BGUI::Vector2d(x, y));
    identity.transferLevels = file.readInt();
    identity.special = file.readInt();
    physics.initialVel.x = readHundredths(file);
    physics.initialVel.y = readHundredths(file);
    physics.initialAngularVel = readHundredths(file);
    placement.angle = readHundredths(file);

    // A zero byte means no flip or clip data follows, and those fields keep their present values.
    if (file.readUnsignedChar() != 0) {
        placement.flipY = file.readBoolean();
        for (int* clip : {&look.clipLeft, &look.clipRight, &look.clipTop, &look.clipBottom})
            *clip = file.readInt();
    }

    look.colour.readBinary(file);
    setAreaFromRecord(file.readDouble());
    resetThrobArea();
    setDrawPriority(LevelRecords::advance(records.lastPriority, file.readInt()));

    forEachRecord(*this, [&]<class Record>(const char*, std::shared_ptr<Record>& record) {
        if (file.readBoolean()) {
            record = std::make_shared<Record>();
            record->readBinary(file, records.version);
        }
    });
    setEntityEmitter(emitter);
}

void ElementEntity::writeBinary(BinaryFile& file, LevelRecords& records) const
{
    // The name goes first, but readBinary begins at the scriptable name, so its caller must
    // already have consumed this string.
    file.writeString(identity.name);
    file.writeString(identity.scriptableName);
    file.writeInt(LevelRecords::difference(records.lastPosX, BGUI::roundToInt(placement.pos.x)));
    file.writeInt(LevelRecords::difference(records.lastPosY, BGUI::roundToInt(placement.pos.y)));
    file.writeInt(identity.transferLevels);
    file.writeInt(identity.special);
    writeHundredths(file, physics.initialVel.x);
    writeHundredths(file, physics.initialVel.y);
    writeHundredths(file, physics.initialAngularVel);
    writeHundredths(file, placement.angle);

    // Same order as the pointers in readBinary; the two must change together.
    const std::array clips = {look.clipLeft, look.clipRight, look.clipTop, look.clipBottom};
    const bool isFlippedOrClipped = placement.flipY || clips != std::array<int, 4>{};
    file.writeUnsignedChar(isFlippedOrClipped);
    if (isFlippedOrClipped) {
        file.writeBoolean(placement.flipY);
        for (const int clip : clips)
            file.writeInt(clip);
    }

    look.colour.writeBinary(file);
    file.writeDouble(size.actualArea);
    file.writeInt(LevelRecords::difference(records.lastPriority, getDrawPriority()));

    forEachRecord(*this, [&](const char*, const auto& record) {
        // The flag is written for a null record too, because the reader expects one per entry.
        file.writeBoolean(record != nullptr);
        if (record)
            record->writeBinary(file, records.version);
    });
}

void ElementEntity::lockAngleToIncrement(double& angle, double increment)
{
    angle = BGUI::wrapAngle(angle);
    // Written this way round, the test also turns away NaN. Zero or a negative step would keep the
    // loop below from ending.
    if (!(increment > 0))
        return;

    // With a step of 45, an angle of 50 is 5 from the stop at 45, under the limit of 22.5, and
    // becomes 45. An angle exactly halfway, such as 22.5, matches neither neighbour and stays.
    // Ending before 359 keeps rounding error in the sum from adding a stop just short of 360,
    // which would duplicate 0.
    for (double stop = 0; stop < 359; stop += increment)
        if (std::abs(BGUI::angleDifference(angle, stop)) < increment / 2)
            angle = stop;
}
