/*
 * Spawns varied copies of a template entity, either on a random countdown or at once on request,
 * and limits how many exist. A copy is cloned, varied, checked for danger to nearby players and
 * then added to both the emitted list and the level's engine. The length of that list is what the
 * limits are compared with, so dead copies take up places until removeDead runs. One shared field
 * list carries the settings to and from XML and binary files.
 */
#include "entities/EntityEmitter.h"

#include "core/files/BinaryFile.h"
#include "core/files/FileAttributes.h"
#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "entities/EntityHost.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/LevelRecords.h"
#include "world/physics/Units.h"

#include <algorithm>
#include <cstdint>

using BGUI::randomDouble;

namespace {

// In the order of both files.
template <class Settings, class Attributes>
void describeEmitter(Settings& settings, const Attributes& attributes)
{
    // One list serves reading, writing and MakeFinite, so a field added here takes part in all of
    // them. Settings is deduced as const when writing.
    attributes.value("minsizemult", settings.minSizeMult);
    attributes.value("maxsizemult", settings.maxSizeMult);
    attributes.value("emitwidth", settings.emitWidth);
    attributes.value("emitheight", settings.emitHeight);
    attributes.value("redrange", settings.redRange);
    attributes.value("greenrange", settings.greenRange);
    attributes.value("bluerange", settings.blueRange);
    attributes.value("opacityrange", settings.opacityRange);
    attributes.value("initialangularvelrange", settings.initialAngularVelRange);
    attributes.value("emitminperiod", settings.emitMinPeriod);
    attributes.value("emitmaxperiod", settings.emitMaxPeriod);
    attributes.value("priorityrange", settings.priorityRange);
    attributes.value("maxentities", settings.maxEntities);
}

// A binary file can hold numbers that are not finite.
struct MakeFinite {
    // Changes the setting in place through the reference. The int overload has to exist because an
    // int cannot bind to a double reference.
    void value(const char*, double& v) const { v = units::finite(v); }
    void value(const char*, int&) const {}
};

float variedChannel(float channel, double range)
{
    // A channel of 0.9 with a range of 0.2 draws from 0.7 to 1.1, and whatever lies above 1
    // becomes 1.
    return static_cast<float>(std::clamp(channel + randomDouble(-range, range), 0.0, 1.0));
}

}

// The copy has a null entity and an empty list, so emit returns false on it until setEntity is
// called.
EntityEmitter::EntityEmitter(const EntityEmitter& other)
    : settings(other.settings),
      progress(other.progress)
{}

double EntityEmitter::calcTimeToNextEmit() const
{
    return randomDouble(settings.emitMinPeriod, settings.emitMaxPeriod);
}

void EntityEmitter::update()
{
    // The first copy comes after a part of a period, which spreads a level's emitters apart.
    if (!std::exchange(progress.started, true))
        delay(randomDouble(0, calcTimeToNextEmit())); // a script may have delayed it for longer

    progress.timeToNextEmit -= BGUI::Timer::dt;
    // The countdown restarts only after a success. When the list is full or emit refuses, it stays
    // at or below 0 and every update tries again, so a copy appears as soon as it may.
    if (progress.timeToNextEmit <= 0 && std::ssize(emitted) < settings.maxEntities && emit())
        progress.timeToNextEmit = calcTimeToNextEmit();

    progress.timeToPrune -= BGUI::Timer::dt;
    if (progress.timeToPrune <= 0) {
        removeDead();
        progress.timeToPrune = randomDouble(2, 3);
    }
}

bool EntityEmitter::emit()
{
    Level* const level = entity ? entity->getLevel() : nullptr;
    if (!level)
        return false;

    const ElementEntity::Pointer copy = entity->cloneEntity();
    // An entity with an emitter does nothing but run it, so the copy must have none to move and
    // act by itself.
    copy->setEntityEmitter(nullptr);
    copy->initializeAnimatingEntity();
    copy->setWasEmitted(true);
    copy->setLevel(level);
    vary(*copy);
    int priority = entity->getDrawPriority();
    copy->setDrawPriority(LevelRecords::advance(priority, nextPriorityOffset()));
    copy->setAreaFromWidth();

    constexpr double safeGap = 300;
    // Asked of the finished copy, after its size has been varied, but measured from the template's
    // place. A refused copy has not yet joined the list or the engine, though it has used up a
    // priority offset.
    if (copy->deadlyToGoo() && distanceToPlayers(*entity) < safeGap)
        return false;

    emitted.push_back(copy);
    ElementEngine& engine = *level->getElementEngine();
    engine.addElement(copy, engine.findElementLayer(entity));
    return true;
}

void EntityEmitter::vary(ElementEntity& copy) const
{
    // A factor of 0 or less leaves the template's size unchanged.
    if (const double factor = randomDouble(settings.minSizeMult, settings.maxSizeMult); factor > 0)
        copy.scaleFromCurrent(factor);

    // The offsets are centred on the template: an emitWidth of 100 moves a copy by up to 50 to
    // either side.
    copy.setPos(copy.getPos() + BGUI::Vector2d{randomDouble(-0.5, 0.5) * settings.emitWidth,
                                               randomDouble(-0.5, 0.5) * settings.emitHeight});

    const BGUI::Colour colour = copy.getColour();
    copy.setColour({variedChannel(colour.r, settings.redRange),
                    variedChannel(colour.g, settings.greenRange),
                    variedChannel(colour.b, settings.blueRange),
                    variedChannel(colour.a, settings.opacityRange)});

    copy.setInitialAngularVel(copy.getInitialAngularVel() +
                              randomDouble(-0.5, 0.5) * settings.initialAngularVelRange);
}

// Counts from 0 to the range, which may be negative, and then starts again.
int EntityEmitter::nextPriorityOffset()
{
    // A range of 2 yields 0, 1, 2, 0 and a range of -2 yields 0, -1, -2, 0. A range of 0 stays at
    // 0.
    const int offset = progress.priorityOffset;
    const int range = settings.priorityRange;
    if (range > 0)
        progress.priorityOffset = offset < range ? offset + 1 : 0;
    else
        progress.priorityOffset = offset > range ? offset - 1 : 0;
    return offset;
}

bool EntityEmitter::emitAtOnce()
{
    constexpr double outOfSight = 1300;

    // Pruned first, so that dead copies neither fill the limit nor get picked as the farthest.
    removeDead();
    const int players = entityHost ? entityHost->getNumZodiDeds() : 0;
    // Widened to 64 bits because the product of the limit and the players could overflow an int.
    // With 10 copies and 2 players, up to 20 may exist. A limit of 0 can get here with an empty
    // list, which the end check below catches.
    if (std::ssize(emitted) >= std::int64_t{settings.maxEntities} * players) {
        const auto distance = [](const auto& copy) { return distanceToPlayers(*copy); };
        const auto farthest = std::ranges::max_element(emitted, {}, distance);
        if (farthest == emitted.end() || distance(*farthest) < outOfSight)
            return false;
        (*farthest)->removeSelf();
    }
    return emit();
}

double EntityEmitter::distanceToPlayers(const ElementEntity& entity)
{
    // Stays infinite without a host or players, which then counts as far away in both callers.
    double least = HUGE_VAL;
    for (int i = 0; entityHost && i < entityHost->getNumZodiDeds(); ++i)
        if (const ElementEntity::Pointer player = entityHost->getZodiDed(i))
            least = std::min(least, player->distanceToEntityCountRadius(entity));
    return least;
}

bool EntityEmitter::hasRoom() const
{
    constexpr double gap = 40; // for those that already move, while the copy gains speed
    static std::vector<LevelEntity*> neighbours; // keeps its memory

    // Needs a template that is in a level, as neither pointer is tested here.
    const double factor = settings.getLargestSizeMult();
    // A width of 100 and a factor of 1.5 give 150 + 80 = 230. A neighbour 50 wide then blocks if
    // its centre is less than 140 away sideways and the heights overlap likewise. Neighbours
    // without a body, or with which the template would not collide, never block.
    const double width = entity->getWidth() * factor + 2 * gap;
    const double height = entity->getHeight() * factor + 2 * gap;
    neighbours.clear();
    entity->getLevel()->getElementEngine()->getEntitiesInRadius(
        entity->getPos(), entity->getRadius() * factor + gap, HUGE_VAL, neighbours);
    return std::ranges::none_of(neighbours, [&](const LevelEntity* neighbour) {
        const ElementEntity& other = elementEntityOf(*neighbour);
        const BGUI::Vector2d way = other.getPos() - entity->getPos();
        return other.getB2Body() && 2 * std::abs(way.x) < width + other.getWidth() &&
               2 * std::abs(way.y) < height + other.getHeight() &&
               !entity->getContactOutcome(other, ContactKind::body, ContactKind::body)
                    .getNoCollision();
    });
}

void EntityEmitter::removeDead()
{
    std::erase_if(emitted, [](const ElementEntity::Pointer& copy) { return copy->isDead(); });
}

void EntityEmitter::delay(double seconds)
{
    // Can only lengthen the wait: with 3 seconds left, a delay of 2 changes nothing and a delay of
    // 5 makes it 5.
    progress.timeToNextEmit = std::max(progress.timeToNextEmit, seconds);
}

void EntityEmitter::readXML(const BGUI::XmlElement& element)
{
    describeEmitter(settings, BGUI::AttributeReader(element));
}

void EntityEmitter::writeXML(BGUI::XmlElement& element) const
{
    describeEmitter(settings, BGUI::AttributeWriter(element));
}

void EntityEmitter::readBinary(BGUI::BinaryFile& file, int version)
{
    describeEmitter(settings, BGUI::FieldReader(file));
    // A second pass over the same fields, once all are read. An infinite period, for example,
    // would keep the countdown from ever reaching 0.
    describeEmitter(settings, MakeFinite());
}

void EntityEmitter::writeBinary(BGUI::BinaryFile& file, int version) const
{
    describeEmitter(settings, BGUI::FieldWriter(file));
}
