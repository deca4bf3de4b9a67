/*
 * Reads and writes three kinds of behaviour record in XML and binary form. All the methods go
 * through describe, which hands each field to a reader or a writer. One list of fields thus serves
 * all four directions, and a field added there is both saved and loaded.
 */
#include "entities/control/ControllerRecords.h"

#include "core/files/BinaryFile.h"
#include "core/files/FileAttributes.h"

#include <type_traits>

namespace {

// The binary form holds the same fields in the same order as the XML form, without their names.
template <class Record, class Fields>
void describe(Record& record, const Fields& fields)
{
    // The order is part of the binary format: a field moved or inserted here shifts whatever
    // follows it in existing files.
    fields.value("priority", record.priority);
    fields.value("firstpriority", record.firstPriority);
    fields.value("first", record.first);
    fields.value("maxspeed", record.maxSpeed);
    fields.value("accel", record.accel);

    // When writing, Record is a const type, which is_base_of_v ignores and is_same_v would not.
    if constexpr (std::is_base_of_v<ContVarMoveDirection, Record>) {
        fields.value("direction", record.direction);
        fields.value("directionvariation", record.directionVariation);
        fields.value("changedirectionminperiod", record.changeDirectionMinPeriod);
        fields.value("changedirectionmaxperiod", record.changeDirectionMaxPeriod);
    } else if constexpr (std::is_base_of_v<ContVarPathFollow, Record>) {
        fields.value("pathname", record.pathName);
        fields.value("loop", record.loop);
        // Stored as a plain number, so the enumerators of Type must keep their values.
        fields.value("type", record.type);
        fields.value("aimahead", record.aimAhead);
    } else {
        fields.value("definedareaname", record.definedAreaName);
    }
}

}

// A missing attribute keeps the constructor's value, so a new record without a priority stays at
// 0.5, where the other records have 0.
void ContVarMoveDirection::readXML(const BGUI::XmlElement& element)
{
    describe(*this, BGUI::AttributeReader(element));
}

void ContVarMoveDirection::writeXML(BGUI::XmlElement& element) const
{
    describe(*this, BGUI::AttributeWriter(element));
}

void ContVarMoveDirection::readBinary(BGUI::BinaryFile& file, int version)
{
    describe(*this, BGUI::FieldReader(file));
}

void ContVarMoveDirection::writeBinary(BGUI::BinaryFile& file, int version) const
{
    describe(*this, BGUI::FieldWriter(file));
}

void ContVarPathFollow::readXML(const BGUI::XmlElement& element)
{
    describe(*this, BGUI::AttributeReader(element));
}

void ContVarPathFollow::writeXML(BGUI::XmlElement& element) const
{
    describe(*this, BGUI::AttributeWriter(element));
}

void ContVarPathFollow::readBinary(BGUI::BinaryFile& file, int version)
{
    describe(*this, BGUI::FieldReader(file));
}

void ContVarPathFollow::writeBinary(BGUI::BinaryFile& file, int version) const
{
    describe(*this, BGUI::FieldWriter(file));
}

void ContVarRandomArea::readXML(const BGUI::XmlElement& element)
{
    describe(*this, BGUI::AttributeReader(element));
}

void ContVarRandomArea::writeXML(BGUI::XmlElement& element) const
{
    describe(*this, BGUI::AttributeWriter(element));
}

// Takes the five shared fields and then the area's name, in the order in which writeBinary put
// them.
void ContVarRandomArea::readBinary(BGUI::BinaryFile& file, int version)
{
    describe(*this, BGUI::FieldReader(file));
}

void ContVarRandomArea::writeBinary(BGUI::BinaryFile& file, int version) const
{
    describe(*this, BGUI::FieldWriter(file));
}
