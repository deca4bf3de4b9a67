#pragma once

#include <string>

namespace BGUI {
class BinaryFile;
class XmlElement;
}

// The behaviours that a level gives to one placed entity, as the level's files store them. They are
// plain values for the editor and the data maker to fill; ControllerFactory makes the controllers.
// An attribute that is missing from the XML form leaves its field unchanged.

struct ContVar {
    double priority = 0;
    double firstPriority = 0.55;
    bool first = false;
    double maxSpeed = 2; // entity widths per second
    double accel = 10;   // entity widths per second squared

    bool operator==(const ContVar&) const = default;
};

// Keeps moving in a direction.
struct ContVarMoveDirection : ContVar {
    ContVarMoveDirection() : ContVar{.priority = 0.5, .firstPriority = 0.5} {}

    double direction = 0;                 // degrees
    double directionVariation = 0;        // degrees to either side
    double changeDirectionMinPeriod = -1; // seconds; a negative one keeps the first direction
    double changeDirectionMaxPeriod = -1;

    void readXML(const BGUI::XmlElement& element);
    void writeXML(BGUI::XmlElement& element) const;
    void readBinary(BGUI::BinaryFile& file, int version);
    void writeBinary(BGUI::BinaryFile& file, int version) const;
    bool operator==(const ContVarMoveDirection&) const = default;
};

// Follows a path of the level.
struct ContVarPathFollow : ContVar {
    enum Type : int {
        moveAlong,      // is carried along the path exactly
        steerAhead,     // steers to a point ahead on the path
        steerAlongside, // the same, but keeps its starting distance to the side of the path
    };

    std::string pathName;
    bool loop = false;
    int type = moveAlong;
    double aimAhead = 1; // entity widths

    void readXML(const BGUI::XmlElement& element);
    void writeXML(BGUI::XmlElement& element) const;
    void readBinary(BGUI::BinaryFile& file, int version);
    void writeBinary(BGUI::BinaryFile& file, int version) const;
    bool operator==(const ContVarPathFollow&) const = default;
};

// Roams inside a defined area of the level.
struct ContVarRandomArea : ContVar {
    std::string definedAreaName;

    void readXML(const BGUI::XmlElement& element);
    void writeXML(BGUI::XmlElement& element) const;
    void readBinary(BGUI::BinaryFile& file, int version);
    void writeBinary(BGUI::BinaryFile& file, int version) const;
    bool operator==(const ContVarRandomArea&) const = default;
};
