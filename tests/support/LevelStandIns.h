/*
 * Provides elements whose answers come mostly from public fields, so that code working on
 * quadtrees, levels or contacts can be driven by setting values. A test fills in the fields, hands
 * the element over, and then reads the counters, the made string or the recorded pairs to see
 * which calls arrived. A fish starts as a plain square; after setb2world and createB2Body, each
 * update takes its position from the body.
 */
#pragma once

#include "core/files/BinaryFile.h"
#include "world/EntitySearcher.h"
#include "world/LevelRecords.h"
#include "world/Quadtree.h"
#include "world/elements/LevelEntity.h"
#include "world/physics/ShapeDefCircle.h"
#include "world/physics/ShapeDefs.h"
#include "world/physics/Units.h"

#include <cmath>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace support {

// An element that is nothing but a square somewhere, and knows its quadtree node.
template <class Base>
class SquareElement : public Base {
public:
    BGUI::Vector2d getPos() const override { return pos; }
    // Changes only the field: the quadtree isn't told, and a fish with a body takes the body's
    // position again at its next update.
    void setPos(const BGUI::Vector2d& newPos) override { pos = newPos; }
    double getAngle() const override { return 0; }
    double getWidth() const override { return side; }
    double getHeight() const override { return side; }
    // The position is the middle: at x = 100 with a side of 10, the extents are 95 and 105.
    double getExtentX1() const override { return pos.x - side / 2; }
    double getExtentX2() const override { return pos.x + side / 2; }
    double getExtentY1() const override { return pos.y - side / 2; }
    double getExtentY2() const override { return pos.y + side / 2; }
    double getDiameter() const override { return side; }
    bool getRemoveFromEngine() const override { return isLeaving; }
    void clearReferences() override { ++timesCleared; }
    void setQuadtree(Quadtree* newNode) override { node = newNode; }
    Quadtree* getQuadtree() const override { return node; }
    void update() override { ++timesUpdated; }
    void draw(const SpriteToScreen&) override { ++timesDrawn; }

    BGUI::Vector2d pos;
    double side = 10;
    bool isLeaving = false;
    Quadtree* node = nullptr;
    int timesCleared = 0;
    int timesUpdated = 0;
    int timesDrawn = 0;
};

class Stone : public SquareElement<Element> {
public:
    ElementType getElementType() const override { return ElementType::wall; }
    std::shared_ptr<Element> clone() const override { return std::make_shared<Stone>(*this); }
};

// What comes of two fish touching, and between whom it came to that.
struct Outcome : ContactOutcome {
    using Pair = std::pair<const LevelEntity*, const LevelEntity*>;

    bool getNoEffect() const override { return noEffect; }
    bool getNoCollision() const override { return noCollision; }
    // Writes down the pair in the order given, even if noEffect is set; asking getNoEffect first
    // is up to the caller.
    void runEffect(const std::shared_ptr<LevelEntity>& first,
                   const std::shared_ptr<LevelEntity>& second) const override
    {
        ran.push_back({first.get(), second.get()});
    }

    bool noEffect = false;
    bool noCollision = false;
    // Mutable because fish hand out their outcomes as const. The plain pointers are for comparing
    // and don't keep the fish alive.
    mutable std::vector<Pair> ran;
};

// A round creature whose every answer is a field. In a level it floats along with its body.
class Fish : public SquareElement<LevelEntity> {
public:
    Fish() = default;
    explicit Fish(const std::string& kind) : kind(kind) {}
    // Copies what the base classes hold, the kind and the area; the rest starts afresh, so a clone
    // has no world, body or level until it is given them. A clone of a static fish with area 50
    // has area 50 but isn't static.
    Fish(const Fish& other) : SquareElement(other), kind(other.kind), area(other.area) {}
    std::shared_ptr<Element> clone() const override { return std::make_shared<Fish>(*this); }

    void setb2world(const std::shared_ptr<b2World>& newWorld) override { world = newWorld; }
    void createB2Body() override
    {
        body = shapes().createB2Body(world, pos, 0, false, 0, 0, *this, side, false, false,
                                     isStatic, 1, 0, 0);
        // This class reads vel only here, so changing it later has no effect on a body that
        // already exists.
        body->SetLinearVelocity(units::toPhysics(vel));
    }
    void update() override
    {
        // Counted before the check for a body, so a fish without one is counted too, and stays
        // where it was put.
        SquareElement::update();
        if (!body)
            return;
        // The position comes first, or the fish would be sorted into the tree by where it was
        // before.
        pos = units::toWorld(body->GetPosition());
        putInRightQuad();
    }
    UpdateType getUpdateType() const override
    {
        return isStatic ? UpdateType::whenVisible : UpdateType::always;
    }

    // Doesn't read the kind, which writeBinary puts first: the caller has to take that string from
    // the file beforehand. The numbers must keep the order x, y, priority on both sides.
    void readBinary(BGUI::BinaryFile& file, LevelRecords& records) override
    {
        made += "read ";
        pos.x = LevelRecords::advance(records.lastPosX, file.readInt());
        pos.y = LevelRecords::advance(records.lastPosY, file.readInt());
        setDrawPriority(LevelRecords::advance(records.lastPriority, file.readInt()));
    }
    void writeBinary(BGUI::BinaryFile& file, LevelRecords& records) const override
    {
        file.writeString(kind);
        // The cast drops the fraction, so 12.7 is saved as 12 and -12.7 as -12.
        file.writeInt(LevelRecords::difference(records.lastPosX, static_cast<int>(pos.x)));
        file.writeInt(LevelRecords::difference(records.lastPosY, static_cast<int>(pos.y)));
        file.writeInt(LevelRecords::difference(records.lastPriority, getDrawPriority()));
    }

    void initializeAnimatingEntity() override { made += "animated "; }
    void setLevel(Level* newLevel) override { level = newLevel; }
    void initNeverDeadly() override { made += "judged "; }
    void postAddElement() override { made += "added "; }

    double getActualArea() const override { return area; }
    bool isDead() const override { return dead; }
    bool getBeingEaten() const override { return beingEaten; }
    bool hasEntityEmitter() const override { return emitter; }
    bool recentlyEmitted() const override { return justEmitted; }
    double getOutOfBoundsFor() const override { return outOfBoundsFor; }
    int getTransferLevels() const override { return transferLevels; }

    // Only body against body gives bodies; any other pairing gives mouths. The other fish isn't
    // looked at, so the answer depends on which of the two is asked.
    const ContactOutcome& getContactOutcome(const LevelEntity&, ContactKind own,
                                            ContactKind others) const override
    {
        return own == ContactKind::body && others == ContactKind::body ? *bodies : *mouths;
    }
    bool isPlayer() const override { return player; }
    bool getNoWallReaction() const override { return noWallReaction; }
    bool getGoThroughEdge() const override { return goThroughEdge; }
    bool getDestroyOnWallHit() const override { return destroyOnWallHit; }
    // Only counts: the fish is neither dead nor leaving until the test sets those fields.
    void destroySelf() override { ++timesDestroyed; }
    bool getSkipContinuousCollision() const override { return skipContinuousCollision; }

    b2Body* getB2Body() const override { return body.get(); }
    const ShapeDefs& getCollisionShapes() const override { return shapes(); }
    bool getFlipY() const override { return false; }
    bool getDirectedTravel() const override { return directedTravel; }
    // Strictly smaller, so of two fish with area 100 neither would eat the other.
    bool wouldEat(const LevelEntity& other) const override
    {
        return other.getActualArea() < getActualArea();
    }
    // A width of 10 gives an area of 100, and areaToWidth leads back to 10. The default side and
    // area agree with this, but setting one doesn't change the other.
    double widthToArea(double width) const override { return width * width; }
    double areaToWidth(double ownArea) const override { return std::sqrt(ownArea); }

    std::string kind;
    BGUI::Vector2d vel; // it starts with, in world units a second
    bool isStatic = false;
    double area = 100;
    bool dead = false;
    bool beingEaten = false;
    bool emitter = false;
    bool justEmitted = false;
    double outOfBoundsFor = 0;
    int transferLevels = 0;
    bool player = false;
    bool noWallReaction = false;
    bool goThroughEdge = false;
    bool destroyOnWallHit = false;
    bool skipContinuousCollision = false;
    bool directedTravel = false;
    int timesDestroyed = 0;

    // Shared by all fish that aren't given outcomes of their own, and kept from test to test:
    // flags and recorded pairs stay until a test resets them.
    static inline Outcome collision;
    Outcome* bodies = &collision;
    Outcome* mouths = &collision;

    // Declared before the body, so that the fish lets go of the world only after its body is gone.
    std::shared_ptr<b2World> world;
    PhysicsBody body;
    Level* level = nullptr;
    // Each step appends its word and a space: initializeAnimatingEntity and then postAddElement
    // leave "animated added ".
    std::string made; // the steps of its making

private:
    static const ShapeDefs& shapes()
    {
        // Built on the first call and shared by all fish, whatever their size; the side goes
        // separately to createB2Body.
        static const ShapeDefs circle = [] {
            const auto shape = std::make_shared<ShapeDefCircle>();
            shape->setRadius(0.5);
            ShapeDefs list;
            list.getShapes().push_back(shape);
            return list;
        }();
        return circle;
    }
};

// Looks around for a fish. Everything but one counts.
struct Searcher : EntitySearcher {
    explicit Searcher(LevelEntity* entity = nullptr) : entity(entity) {}
    LevelEntity* getEntity() const override { return entity; }
    double getMaxSpeed() const override { return maxSpeed; }
    bool affectEntity(LevelEntity& candidate) override { return &candidate != refused; }
    bool affectElement(Element& candidate) override { return &candidate != refused; }

    LevelEntity* entity;
    double maxSpeed = 0;
    // Holds for entities and elements alike. Null refuses none, as no candidate has a null
    // address.
    const Element* refused = nullptr;
};

// Sets the position and side before adding, so that the tree gets the element with its final
// extents.
template <class Kind>
std::shared_ptr<Kind> place(Quadtree& tree, const BGUI::Vector2d& pos, double side = 10)
{
    const auto element = std::make_shared<Kind>();
    element->pos = pos;
    element->side = side;
    tree.addElement(element);
    return element;
}

}
