#pragma once

#include <algorithm>
#include <memory>
#include <vector>

namespace BGUI {
class BinaryFile;
class XmlElement;
}
class ElementEntity;

// Turns an entity of a level into a spawner. That entity is only the template: it has no body and is
// not drawn, and the emitter adds slightly varied copies of it at random intervals.
class EntityEmitter {
public:
    // The level record. The level editor reads and writes the fields directly.
    struct Settings {
        double minSizeMult = 1; // of the template's width
        double maxSizeMult = 1;
        double emitWidth = 0; // of the box around the template in which copies appear
        double emitHeight = 0;
        double redRange = 0; // the largest change of a colour channel, either way
        double greenRange = 0;
        double blueRange = 0;
        double opacityRange = 0;
        double initialAngularVelRange = 0; // degrees a second, from end to end
        double emitMinPeriod = 5;          // seconds
        double emitMaxPeriod = 10;
        int priorityRange = 0; // copies cycle from the template's draw priority up to this far
        int maxEntities = 10;  // alive at a time

        // Either of the two factors may be the larger one.
        double getLargestSizeMult() const { return std::max(minSizeMult, maxSizeMult); }

        bool operator==(const Settings&) const = default;
    };
    Settings settings;

    EntityEmitter() = default;
    EntityEmitter(const EntityEmitter& other); // without the template and its copies
    EntityEmitter& operator=(const EntityEmitter&) = delete;

    void setEntity(ElementEntity* newEntity) { entity = newEntity; }

    void update();
    bool emit(); // false when the copy would be deadly and a player is near
    // For a hungry player: allows the maximum of copies for every player. Beyond that, the copy farthest
    // from the players leaves for the new one. False if even that one is near.
    bool emitAtOnce();
    bool hasRoom() const; // whether the largest copy would begin clear of all that it collides with
    void removeDead();
    void delay(double seconds); // the next copy, at least

    void readXML(const BGUI::XmlElement& element);
    void writeXML(BGUI::XmlElement& element) const;
    void readBinary(BGUI::BinaryFile& file, int version);
    void writeBinary(BGUI::BinaryFile& file, int version) const;

private:
    double calcTimeToNextEmit() const;
    void vary(ElementEntity& copy) const;
    int nextPriorityOffset();
    static double distanceToPlayers(const ElementEntity& entity);

    struct Progress {
        bool started = false;
        double timeToNextEmit = 0; // seconds
        double timeToPrune = 0;
        int priorityOffset = 0;
    };

    ElementEntity* entity = nullptr; // the template, which owns this
    Progress progress;
    std::vector<std::shared_ptr<ElementEntity>> emitted; // dead ones count until they are pruned
};
