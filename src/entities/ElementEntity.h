#pragma once

#include "audio/SoundingEntity.h"
#include "core/math/Matrix2d.h"
#include "effects/Swimmer.h"
#include "entities/EntitySettings.h"
#include "entities/rules/EntityReactions.h"
#include "graphics/sprites/CellOrAnimation.h"
#include "world/elements/LevelEntity.h"
#include "world/physics/PhysicsBody.h"

#include <array>
#include <cmath>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace BGUI {
class DEvent;
class Sprite;
}
class AirBubbleEmitter;
class BloodyMouth;
class BoneAnimationsPlaying;
class EntityColourModifier;
class EntityController;
class EntityEmitter;
class EntityEyeball;
class EntityForceHardTurn;
class EntityOnGround;
class EntityPinnedDown;
class EntityRepulsor;
class EntityTracker;
class EntityYumYumSound;
class SkeletonBoneState;
class SkeletonState;
class SwimBiteAnim;
class TalkingAnim;
class VisualRep;
class VisualRepGoo;
class WaveEngine;
class WavyImage;
struct ContVarMoveDirection;
struct ContVarPathFollow;
struct ContVarRandomArea;

// Every creature and object of the game, the players' creatures included. There are no subclasses: a
// kind of entity is a configured prototype in ElementEntityDefs, and each entity of a level is a copy
// of one. Hold entities in a shared_ptr.
//
// A change of size or mirroring (calcOtherVars, setDisplayArea, turning) replaces the physics body,
// so never keep a body or a contact across such a call. Push the body only through the functions
// here, which hand the force on to the new body.
//
// Lengths are in sprite units, angles in degrees, counter-clockwise on the screen, and times in
// seconds. "Widths" are multiples of the entity's own width.
class ElementEntity final : public LevelEntity,
                            public SoundingEntity,
                            public Swimmer,
                            private EntitySettings {
public:
    using Pointer = std::shared_ptr<ElementEntity>;
    using Points = std::vector<BGUI::Vector2d>;
    enum EYEBALL_TYPE { sharkEye, dolphinEye, goldfishEye };
    enum ShadowType : int { noShadow, shapeShadow, selfShadow };

    // ---- Copies and identity (ElementEntity.cpp)

    ElementEntity();
    // The copy is in no level and has no body. It shares the shapes and the skeleton, and gets
    // components and controllers of its own.
    ElementEntity(const ElementEntity& other);
    ElementEntity& operator=(const ElementEntity&) = delete;
    ~ElementEntity() override;

    Pointer cloneEntity() const { return std::make_shared<ElementEntity>(*this); }
    std::shared_ptr<Element> clone() const override { return cloneEntity(); }
    void clearReferences() override;
    void computeInitialVars() {}

    // With `addCategory` the entity gets a new AI category of that name; otherwise it keeps its own.
    void setName(const std::string& name, bool addCategory);
    void setNameCustomAICategory(const std::string& name, const std::string& category);
    const std::string& getName() const { return identity.name; }
    std::string getDebugName() const override { return "Entity " + identity.name; }
    int getAICategory() const { return identity.aiCategory; }
    void setAICategoriesFromStrings(); // resolves the names in its rules and its controllers' rules

    void setScriptableName(const std::string& name) { identity.scriptableName = name; }
    const std::string& getScriptableName() const { return identity.scriptableName; }
    void setDisplayName(const std::string& name) { identity.displayName = name; }
    void setDisplayNameFromTable(const std::string& key);
    const std::string& getDisplayName() const { return identity.displayName; }
    void setEatenEntityIndex(int kind) { identity.eatenEntityIndex = kind; } // see EatenEntityDefs
    int getEatenEntityIndex() const { return identity.eatenEntityIndex; }
    void setPlayer(bool player);
    bool isPlayer() const override { return identity.player; }
    // Marks a definition that has the geometry of its base and no entry in the intersection file.
    void setUseOthersInterVars(bool on) { identity.useOthersInterVars = on; }
    bool getUseOthersInterVars() const { return identity.useOthersInterVars; }
    void setTransferLevels(int moves) { identity.transferLevels = moves; }
    int getTransferLevels() const override { return identity.transferLevels; }
    void setSpecial(int special) { identity.special = special; } // above 0: counts for a victory
    int getSpecial() const { return identity.special; }

    // ---- Place in the level

    void setLevel(Level* newLevel) override;
    Level* getLevel() const override { return level; }
    void setQuadtree(Quadtree* node) override { quadtree = node; }
    Quadtree* getQuadtree() const override { return quadtree; }

    // These setters leave the body where it is, and the next update takes the body's values again.
    void setPos(const BGUI::Vector2d& pos) override;
    void setAngle(double degrees) override { placement.angle = degrees; }
    void rotateFromCurrent(double degrees) override { placement.angle += degrees; }
    // Mirrors from top to bottom. An existing body follows only when calcOtherVars rebuilds it.
    void setFlipY(bool flip) { placement.flipY = flip; }
    BGUI::Vector2d getPos() const override { return placement.pos; }
    double getAngle() const override { return placement.angle; }
    bool getFlipY() const override { return placement.flipY; }

    double getExtentX1() const override { return placement.pos.x - getRadius(); }
    double getExtentX2() const override { return placement.pos.x + getRadius(); }
    double getExtentY1() const override { return placement.pos.y - getRadius(); }
    double getExtentY2() const override { return placement.pos.y + getRadius(); }
    double getExtentCenterX() const override { return placement.pos.x; }
    double getExtentCenterY() const override { return placement.pos.y; }
    double getExtentBigDim() const override { return size.diameter; }

    // ---- Components. Each create function replaces the one of its kind; getters may return null.

    EntityTracker& createEntityTracker();
    EntityOnGround& createEntityOnGround();
    EntityForceHardTurn& createEntityForceHardTurn();
    EntityYumYumSound& createEntityYumYumSound();
    EntityGooSounds& createEntityGooSounds();
    EntityColourModifier& createEntityColourModifier();
    EntityPinnedDown& createEntityPinnedDown();
    EntityEyeball& createEntityEyeball(EYEBALL_TYPE type);
    EntityRepulsor& createEntityRepulsor();
    AirBubbleEmitter& createAirBubbleEmitter();
    SwimBiteAnim& createSwimBiteAnim();
    TalkingAnim& createTalkingAnim();
    BloodyMouth& createBloodyMouth();
    BloodyMouth& createBloodyMouth(const std::string& topBone, const std::string& bottomBone,
                                   const std::string& topCell, const std::string& bottomCell);

    EntityTracker* getEntityTracker() const { return tracker.get(); }
    EntityOnGround* getEntityOnGround() const { return onGround.get(); }
    EntityForceHardTurn* getEntityForceHardTurn() const { return forceHardTurn.get(); }
    EntityYumYumSound* getEntityYumYumSound() const { return yumYumSound.get(); }
    EntityGooSounds* getEntityGooSounds() const override { return gooSounds.get(); }
    EntityColourModifier* getEntityColourModifier() const { return colourModifier.get(); }
    EntityPinnedDown* getEntityPinnedDown() const { return pinnedDown.get(); }
    EntityEyeball* getEntityEyeball() const { return eyeball.get(); }
    EntityRepulsor* getEntityRepulsor() const { return repulsor.get(); }
    AirBubbleEmitter* getAirBubbleEmitter() const { return airBubbleEmitter.get(); }
    SwimBiteAnim* getSwimBiteAnim() const { return swimBiteAnim.get(); }
    TalkingAnim* getTalkingAnim() const { return talkingAnim.get(); }
    BloodyMouth* getBloodyMouth() const { return bloodyMouth.get(); }

    // ---- Level records (ElementEntityRecords.cpp)

    void readXML(BGUI::XmlElement& element) override;
    void writeXML(BGUI::XmlElement& element) const override;
    // The writer begins with the definition's name; the layer has read it before the reader runs.
    void readBinary(BGUI::BinaryFile& file, LevelRecords& records) override;
    void writeBinary(BGUI::BinaryFile& file, LevelRecords& records) const override;
    static void lockAngleToIncrement(double& angle, double increment);

    // The behaviours that the level gives this one entity; each may be null.
    void setContVarMoveDirection(std::shared_ptr<ContVarMoveDirection> r) { moveDirection = r; }
    void setContVarPathFollow(std::shared_ptr<ContVarPathFollow> r) { pathFollow = r; }
    void setContVarRandomArea(std::shared_ptr<ContVarRandomArea> r) { randomArea = r; }
    std::shared_ptr<ContVarMoveDirection> getContVarMoveDirection() const { return moveDirection; }
    std::shared_ptr<ContVarPathFollow> getContVarPathFollow() const { return pathFollow; }
    std::shared_ptr<ContVarRandomArea> getContVarRandomArea() const { return randomArea; }

    // An entity with an emitter does nothing but emit. The setter binds the emitter to the entity.
    void setEntityEmitter(std::shared_ptr<EntityEmitter> newEmitter);
    const std::shared_ptr<EntityEmitter>& getEntityEmitter() const { return emitter; }
    bool hasEntityEmitter() const override { return emitter != nullptr; }

    // ---- Set-up, update and controllers (ElementEntityUpdate.cpp)

    void initPostLoadVars(bool editing) override;
    void postAddElement() override;
    UpdateType getUpdateType() const override;
    void update() override;

    void addController(const std::shared_ptr<EntityController>& controller); // ignores null
    int getNumControllers() const { return static_cast<int>(controllers.size()); }
    const std::shared_ptr<EntityController>& getController(int i) const { return controllers[i]; }
    EntityController* getActiveController() const { return activeController; } // or null
    void updateActiveControllers();
    bool isAttackingEntity(const ElementEntity* other) const;
    void touchEvent(const BGUI::DEvent& event); // these two go to the active controller
    void resetControls();

    // ---- Size (body/ElementEntitySize.cpp)

    // The actual area counts in the game. The display area follows it smoothly and sets the width.
    // Both setters ignore an area that is not finite and above 0.
    void setActualArea(double area);
    void setDisplayArea(double area);
    // Damage only removes what is above this.
    void setInitialArea(double area) { size.initialArea = area; }
    void setAreaFromWidth();
    void resetThrobArea();
    double getActualArea() const override { return size.actualArea; }
    double getDisplayArea() const { return size.displayArea; }
    double getInitialArea() const { return size.initialArea; }
    double widthToArea(double width) const override;
    double areaToWidth(double area) const override;

    // These only store the width; calcOtherVars derives the rest and rebuilds the body.
    void setWidth(double width) { size.width = width; }
    void setToNaturalWidth() { size.width = geometry.naturalWidth; }
    void scaleFromCurrent(double factor) override { size.width *= factor; }
    void calcOtherVars() override;
    double getWidth() const override { return size.width; }
    double getHeight() const override { return size.height; }
    double getScale() const { return size.scale; } // width over natural width
    double getDiameter() const override { return size.diameter; }
    double getRadius() const override { return size.diameter / 2; }

    // The unscaled look, in pixels. Setters ignore a width or ratio that is not finite and above 0.
    void setNaturalWidth(int pixels);
    void setNaturalHeight(int pixels) { geometry.naturalHeight = pixels; }
    void setNaturalDiameter(double pixels); // of the circle around the look and its shadow
    void setAspectRatio(double heightOverWidth);
    void setAreaCoverage(double fraction);       // of width x height; no effect after a custom one
    void setCustomAreaCoverage(double fraction); // keeps the intersection file from replacing it
    int getNaturalWidth() const override { return geometry.naturalWidth; }
    int getNaturalHeight() const { return geometry.naturalHeight; }
    double getNaturalDiameter() const { return geometry.naturalDiameter; }
    double getAspectRatio() const { return geometry.aspectRatio; }
    double getAreaCoverage() const { return geometry.areaCoverage; }

    // Measurements for tools (look/ElementEntityMeasuring.cpp). The first returns false, and changes
    // nothing, unless the entity is drawn by a skeleton, a wavy image or a simple image alone.
    bool calcSizeAndCoverage();
    void calcDiameter();
    void setIncludeTranslucentInCoverage(bool on) { look.includeTranslucentInCoverage = on; }

    // Prey goes from the mouth entry to the stomach. The local points are in widths.
    void setStomachPos(const BGUI::Vector2d& pos) { geometry.stomachPos = pos; }
    void setMouthEntryPos(const BGUI::Vector2d& pos) { geometry.mouthEntryPos = pos; }
    const BGUI::Vector2d& getStomachPos() const { return geometry.stomachPos; }
    const BGUI::Vector2d& getMouthEntryPos() const { return geometry.mouthEntryPos; }
    BGUI::Vector2d getStomachWorldPos() const;
    BGUI::Vector2d getMouthEntryWorldPos() const;

    // ---- Shapes, outline and reticle (look/ElementEntityOutline.cpp)

    // The lists are in widths and are shared by a definition and all its copies.
    void resetShapes(); // gives this entity new, empty lists
    ShapeDefs& getCollisionShapes() const override { return *geometry.collisionShapes; }
    ShapeDefs& getMouthShapes() const { return *geometry.mouthShapes; }
    ShapeDefs& getHelperArrowShapes() const { return *geometry.helperArrowShapes; }
    ShapeDefs& getRoundedHelperArrowShapes() const { return *geometry.roundedHelperArrowShapes; }
    void createRoundedHelperArrowShapes(); // the helper outline with its corners cut off

    static double getShapeLength(const ShapeDefs& shapes); // of its polygons, in widths
    double getHelperOutlineLength() const;
    double getRoundedHelperOutlineLength() const;
    // These append about `count` world points along the outline, and their outward directions.
    void getPosAlongShape(const ShapeDefs& shapes, int count, Points& points,
                          Points& normals) const;
    void getPosAlongHelper(int count, Points& points, Points& normals) const;
    void getPosAlongRoundedHelper(int count, Points& points, Points& normals) const;

    // The frame that helper arrows put around the entity: its width and height, or a box of its own
    // in widths. The local form is in sprite units from the position.
    void setOverrideReticle(bool on) { geometry.overrideReticle = on; }
    bool getOverrideReticle() const { return geometry.overrideReticle; }
    void setReticlePos(const WorldBox& box) { geometry.reticle = box; }
    const WorldBox& getReticlePos() const { return geometry.reticle; }
    WorldBox getReticleLocalPos() const;
    void setReticleLocalLeft(double x) { geometry.reticle.left = x / size.width; }
    void setReticleLocalTop(double y) { geometry.reticle.top = y / size.width; }
    void setReticleLocalRight(double x) { geometry.reticle.right = x / size.width; }
    void setReticleLocalBottom(double y) { geometry.reticle.bottom = y / size.width; }
    void setReticleOrder();
    void setReticleAspectRatio(double ratio) { geometry.reticleAspectRatio = ratio; }
    double getReticleAspectRatio() const { return geometry.reticleAspectRatio; }

    // For the definition editor: the corners on the screen, and its markers.
    struct ReticleCorner {
        double WorldBox::* x;
        double WorldBox::* y;
    };
    static constexpr ReticleCorner topLeft = {&WorldBox::left, &WorldBox::top};
    static constexpr ReticleCorner topRight = {&WorldBox::right, &WorldBox::top};
    static constexpr ReticleCorner bottomRight = {&WorldBox::right, &WorldBox::bottom};
    static constexpr ReticleCorner bottomLeft = {&WorldBox::left, &WorldBox::bottom};
    BGUI::Vector2d getReticleCornerScreen(ReticleCorner corner,
                                          const SpriteToScreen& mapping) const;
    void setReticleCornerScreen(ReticleCorner corner, const SpriteToScreen& mapping,
                                const BGUI::Vector2d& point);
    void drawReticleBox(const SpriteToScreen& mapping, double alpha) const;
    void drawStomach(const BGUI::Matrix2d& worldToScreen) const;
    void drawMouthEntry(const BGUI::Matrix2d& worldToScreen) const;

    // ---- Physics body (body/ElementEntityBody.cpp). Without a body these do nothing or return 0.

    void setb2world(const std::shared_ptr<b2World>& newWorld) override { world = newWorld; }
    void createB2Body() override;
    void deleteB2Body() { body.reset(); }
    b2Body* getB2Body() const override { return body.get(); }
    bool getSkipContinuousCollision() const override { return skipContinuousCollision; }

    BGUI::Vector2d getVel() const override; // sprite units a second
    void setVel(const BGUI::Vector2d& velocity);
    double getAngularVel() const; // degrees a second
    void setAngularVel(double degreesPerSecond);
    double getBodyAngle() const;            // 0 to 360; the entity's angle without a body
    BGUI::Vector2d getBodyPos() const;      // the entity's position without a body
    BGUI::Vector2d getTurningPoint() const; // the centre of mass, or the position
    void setBodyTransform(const BGUI::Vector2d& pos, double degrees);

    // Accelerate by `direction` x `factor` sprite units a second squared for the next physics step.
    void applyAccelDirection(const BGUI::Vector2d& direction, double factor);
    void applyAccelAtPoint(const BGUI::Vector2d& acceleration, const BGUI::Vector2d& worldPoint);

    int getNumStaticContacts() const;
    bool isContactingElement(const Element* element) const;
    void collided(const ElementEntity& other);

    // These take effect when the body is made.
    void setStaticBody(bool on) { physics.staticBody = on; }
    void setFixedRotation(bool on) { physics.fixedRotation = on; }
    void setPhysicsDensity(float density) { physics.density = density; }
    void setCoefficientFriction(float friction) { physics.friction = friction; }
    void setPhysicsBounce(float bounce) { physics.bounce = bounce; }
    bool getStaticBody() const { return physics.staticBody; }
    bool getFixedRotation() const { return physics.fixedRotation; }

    void setLinearDamping(float damping); // in water and in air
    void setAngularDamping(float damping);
    void setLinearDampingWater(float damping) { physics.linearDampingWater = damping; }
    void setLinearDampingAir(float damping) { physics.linearDampingAir = damping; }
    void setAngularDampingWater(float damping) { physics.angularDampingWater = damping; }
    void setAngularDampingAir(float damping) { physics.angularDampingAir = damping; }
    void setSpinOnCollide(float radiansPerSecond) { physics.spinOnCollide = radiansPerSecond; }
    void setWobble(bool on) { physics.wobble = on; } // rocks gently
    bool getWobble() const { return physics.wobble; }

    // The motion with which it enters the level, in widths and in degrees a second.
    void setInitialVelX(double speed) { physics.initialVel.x = speed; }
    void setInitialVelY(double speed) { physics.initialVel.y = speed; }
    void setInitialAngularVel(double speed) { physics.initialAngularVel = speed; }
    double getInitialVelX() const { return physics.initialVel.x; }
    double getInitialVelY() const { return physics.initialVel.y; }
    double getInitialAngularVel() const { return physics.initialAngularVel; }

    void setGoThroughEdge(bool on) { physics.goThroughEdge = on; }
    void setNoWallReaction() { physics.noWallReaction = true; }
    void setDestroyOnWallHit() { physics.destroyOnWallHit = true; }
    bool getGoThroughEdge() const override { return physics.goThroughEdge; }
    bool getNoWallReaction() const override { return physics.noWallReaction; }
    bool getDestroyOnWallHit() const override { return physics.destroyOnWallHit; }

    // ---- Water (body/ElementEntityWater.cpp). An entity without buoyancy points feels no gravity.

    void addCenterGravBuoy(double gravity, double buoyancy);
    void addGravBuoyPoint(const BGUI::Vector2d& localPoint, double gravity, double buoyancy);
    void addBoatBuoyPoints(double halfWidth, double sideHeight, double keelHeight);
    const std::vector<GravBuoyPoint>& getGravBuoyPoints() const { return water.buoyancyPoints; }
    void setDefaultBoatAttributes();
    void setNoGravity(bool on) { water.noGravity = on; }
    bool getNoGravity() const { return water.noGravity; }
    void setGenerateSplash(bool on) { water.generateSplash = on; }
    void setCheckBuoyancyAgainstWaves(bool on) { water.checkBuoyancyAgainstWaves = on; }
    bool getCheckBuoyancyAgainstWaves() const { return water.checkBuoyancyAgainstWaves; }

    void calcUnderwater();
    // Always true in a level seen from above.
    bool isUnderwater() const override { return water.underwater; }
    double getDistanceUnderwater() const; // negative above the surface
    // The depth of a point as the entity's buoyancy sees it: below the waves or the still surface.
    double getBuoyancyDepth(const BGUI::Vector2d& point) const;
    double getTimeSinceSubstanceChange() const { return water.timeSinceSubstanceChange; }
    double getSplashSize() const;

    // ---- Steering (body/ElementEntitySteering.cpp)

    // Steers towards the point for one step. Speed and acceleration are in widths. With
    // `thrustOnlyWhenFacing` an entity with directed travel turns first.
    void goToPos(const BGUI::Vector2d& target, double maxSpeed, double accel,
                 bool thrustOnlyWhenFacing);
    void turnToAngle(double target, double angularAccel, double maxAngularVel);
    void turnToAngleTopDown(double target, double angularAccel, double maxAngularVel);
    void turnToAngleSidescroll(double target, double angularAccel, double maxAngularVel);
    void checkForSpin(double heading); // starts to right an entity that is upside down
    void mirror();                     // flips it from top to bottom at once, body and all
    void limitMaxSpeedSmooth(double) {}
    double getTimeSinceTurn() const { return steering.turnFlip.getElapsed(); }

    void setSidescrollAnimation(bool on)
    {
        steering.sidescroll = on;
    } // turns as seen from the side
    void setDirectedTravel(bool on) { steering.directedTravel = on; }
    void setMoveToTurn(bool on) { steering.moveToTurn = on; } // turns on a circle, by its speed
    void setTurnRadius(double heights) { steering.turnRadius = heights; }
    void setMinTurnTime(double seconds) { steering.minTurnTime = seconds; }
    void setMaxAngularVel(double speed) { steering.maxAngularVel = speed; }
    void setAngularAccel(double accel) { steering.angularAccel = accel; }
    void setSmoothTurn(bool on) { steering.smoothTurn = on; }
    void setLimitToHorizontalMovement(bool on, double limitAngle);
    void setFlipOnBigAngle(double degrees) { steering.flipOnBigAngle = degrees; }
    void setAllowTurn(bool on) { steering.allowTurn = on; } // about at once, with its turn rep
    void setAllowSpin(bool on) { steering.allowSpin = on; } // upright at once, with its spin rep
    void setApplyForceOnlyInWater(bool on) { steering.applyForceOnlyInWater = on; }
    bool getSidescrollAnimation() const { return steering.sidescroll; }
    bool getDirectedTravel() const override { return steering.directedTravel; }
    bool getMoveToTurn() const { return steering.moveToTurn; }
    double getTurnRadius() const { return steering.turnRadius; }
    double getMaxAngularVel() const { return steering.maxAngularVel; }
    double getAngularAccel() const { return steering.angularAccel; }
    bool getSmoothTurn() const { return steering.smoothTurn; }
    double getFlipOnBigAngle() const { return steering.flipOnBigAngle; }
    bool getApplyForceOnlyInWater() const { return steering.applyForceOnlyInWater; }

    // ---- Reaction rules (rules/ElementEntityReactions.cpp). `condition` is a Condition::Kind.

    void addEntityReaction(const std::string& category, int condition,
                           EntityReaction::EFFECT effect, bool damageTurnsDeadly, ContactKind kind);
    void addEntityReactionAllEntities(int condition, EntityReaction::EFFECT effect,
                                      ContactKind kind);
    void resetEntityReactions() { reactions = {}; }
    const EntityReactions& getEntityReactions() const { return reactions; }
    EntityReaction::EFFECT getReactionEffect(const ElementEntity& other, ContactKind kind) const;
    const ContactOutcome& getContactOutcome(const LevelEntity& other, ContactKind own,
                                            ContactKind others) const override;
    bool wouldEat(const LevelEntity& other) const override;
    bool wouldHurt(const ElementEntity& other) const; // by eating or damaging it

    // It ignores static objects that are smaller than itself by more than this factor.
    void setIgnoreIfBiggerArea(double factor) { harm.ignoreIfBiggerArea = factor; }
    double getIgnoreIfBiggerArea() const { return harm.ignoreIfBiggerArea; }
    bool ignoresSmallStatic(const ElementEntity& other) const
    {
        return other.getStaticBody() && !getStaticBody() && !isPlayer() && !other.isPlayer() &&
               getActualArea() > getIgnoreIfBiggerArea() * other.getActualArea();
    }
    void setAlwaysDeadlyToGoo(bool on) { harm.alwaysDeadlyToGoo = on; }
    void initNeverDeadly() override { harm.neverDeadly = reactions.getNeverDeadlyToGoo(); }
    bool deadlyToGoo() const; // it would eat one of the players' creatures

    // A shot and the entity that fired it ignore each other.
    void setWasEmitted(bool on) { life.wasEmitted = on; }
    bool getWasEmitted() const { return life.wasEmitted; }
    void setEntityThatEmittedUs(ElementEntity* source);
    ElementEntity* getEntityThatEmittedUs() const; // null once that entity is gone
    bool recentlyEmitted() const override { return life.wasEmitted && life.livedFor < 3; }

    // ---- Eating (rules/ElementEntityEating.cpp)

    // The prey leaves the level at once; the eater updates and draws it until it is swallowed.
    void eatEntity(const Pointer& prey);
    void setBeingEaten(ElementEntity& newEater);
    bool getBeingEaten() const override { return swallow.beingEaten; }
    const std::vector<Pointer>& getEatingEntities() const { return swallowing; }
    bool eatenExists(const Pointer& prey) const;
    void finishedEatingEntity(const ElementEntity& prey);
    void setFastEat() { swallow.speed = 2; }
    void setAllEatingFastEat();

    void setGrowEat(bool on) { eating.growEat = on; }
    // How much of this entity's area an eater gains.
    void setEaterGrowthMultiplier(double factor) { eating.eaterGrowthMultiplier = factor; }
    double getEaterGrowthMultiplier() const { return eating.eaterGrowthMultiplier; }

    // The mouth opens early for prey that the player's controller expects to bite.
    void addLookAheadBite(std::weak_ptr<LevelEntity> prey) { lookAheadBites.push_back(prey); }
    void clearLookAheadBite() { lookAheadBites.clear(); }
    double getBiggestEatingArea() const;
    void startedOpeningMouth() {}
    void finishedClosingMouth();

    // These carry a player's state over from its creature in the previous sub-level, whose lengths
    // are multiplied by `scale`.
    void copyTransferEatingArea(const ElementEntity& source, double scale);
    void copyBloodyMouth(ElementEntity& source, double scale);
    void copyAnimationPositioning(const ElementEntity& source);
    void copySwimBite(const ElementEntity& source);
    void copyUnderwater(const ElementEntity& source); // so that it doesn't splash on arrival

    // ---- Damage and death (rules/ElementEntityDamage.cpp)

    void damageEntity(ElementEntity& victim) { victim.takeDamage(*this); }
    void takeDamage(const ElementEntity& damager); // at most once in 1.5 seconds

    // A hit takes a fraction of the victim's area and a fixed area. The fraction runs between two
    // ends, by the ratio of this entity's area to the victim's. Getters include the difficulty.
    void setFracDamage(double fraction) { harm.fracMin = harm.fracMax = {fraction, 1}; }
    void setFracDamageMin(double fraction, double ratio) { harm.fracMin = {fraction, ratio}; }
    void setFracDamageMax(double fraction, double ratio) { harm.fracMax = {fraction, ratio}; }
    void setAbsDamage(double area) { harm.absDamage = area; }
    void setDamagerAreaMult(float factor) { harm.damagerAreaMult = factor; }
    double getFracDamage(double victimArea) const;
    double getAbsDamage() const { return harm.absDamage * getDifficultyDamageMult(); }
    double getTimeSinceDamage() const { return harm.timeSinceDamage; } // seconds
    double getDamageAmount(double victimArea) const;
    static double getDifficultyDamageMult();

    void setBleedAmount(float amount) { harm.bleedAmount = amount; }
    float getBleedAmount() const; // scaled by the player's blood setting
    double getBloodActualArea() const { return size.actualArea * getBleedAmount(); }

    // Neither has an effect on an entity that is dead or being eaten.
    void destroySelf() override; // with its sound and particles
    void removeSelf();           // silently
    void setDestroySelfNone() { life.burst = Life::Burst::none; }
    void setDestroySelfSmall() { life.burst = Life::Burst::small; }
    void setDestroySelfExplosion() { life.burst = Life::Burst::explosion; }
    void setDestroySelfBlood() { life.burst = Life::Burst::blood; }

    void setDead();
    bool isDead() const override { return life.dead; }
    void setRemoveFromEngine(bool on) { life.removeFromEngine = on; }
    bool getRemoveFromEngine() const override { return life.removeFromEngine; }
    void setLifeLength(double seconds) { life.length = seconds; }
    double getLivedFor() const { return life.livedFor; }
    bool inLevelBounds() const;
    double getOutOfBoundsFor() const override { return life.outOfBoundsFor; }

    // ---- Particles (look/ElementEntityParticles.cpp)

    void emitDestroySelfPartTypeBlood();
    void emitDestroySelfPartTypeSmall();
    void emitNonGooEatenParticles();
    void emitDamageParticles(const ElementEntity& damager);
    void createBloodParticle(const BGUI::Vector2d& pos, double particleSize);
    void createJawBlood(int count, double area);

    // While on, the particles that it gives to play are moved from the previous sub-level's
    // coordinates to the current. Those in the water stay in the previous sub-level.
    void setConvertOldToNewParticles(bool on) { convertOldToNewParticles = on; }

    // ---- Look (look/ElementEntityLook.cpp). An entity draws every kind of look that it has.

    void setSkeleton(std::shared_ptr<Skeleton> skeleton);
    const std::shared_ptr<Skeleton>& getSkeleton() const { return look.skeleton; }
    void initializeSkeletonState(); // makes the pose, unless there is one
    void initializeAnimatingEntity() override { initializeSkeletonState(); }
    void setSkeletonState(std::unique_ptr<SkeletonState> state);
    SkeletonState* getSkeletonState() const override { return skeletonState.get(); }
    BoneAnimationsPlaying* getBoneAnimationsPlaying() const { return boneAnimations.get(); }
    const SkeletonBoneState* getEyeballBone() const { return eyeballBone; }

    void setSimpleImageName(const std::string& cellName);
    void setWavyImage(std::unique_ptr<WavyImage> image);
    WavyImage* getWavyImage() const { return wavyImage.get(); }

    // The first four replace the sprite; createSpriteFromVars uses what the next two have set.
    void setImageName(const std::string& cellName);
    void setAnimationName(const std::string& animationName);
    void setCellOrAnimation(const CellOrAnimation& shown);
    void createSpriteFromVars();
    void setSpriteImage(const BGUI::ImageMapCellPair* pair) { look.spriteImage = pair; }
    void setSpriteAnimation(std::shared_ptr<BGUI::AnimationDef> a) { look.spriteAnimation = a; }
    CellOrAnimation getCellOrAnimation() const;
    BGUI::Sprite* getSprite() const { return sprite.get(); }
    void setClip(int left, int top, int right, int bottom); // pixels cut from the sprite's sides
    int getClipLeft() const { return look.clipLeft; }
    int getClipTop() const { return look.clipTop; }
    int getClipRight() const { return look.clipRight; }
    int getClipBottom() const { return look.clipBottom; }

    void addVisualRep(std::unique_ptr<VisualRep> rep);
    int getNumVisualReps() const { return static_cast<int>(visualReps.size()); }
    VisualRep* getVisualRep(int index) const; // null outside the list
    VisualRep* getActiveVisualRep() const { return getVisualRep(look.activeVisualRep); }
    VisualRepGoo* getVisualRepGoo() const;
    bool getCurrentVisualRepIsAction() const;
    void setDontUseMini(bool on) { look.dontUseMini = on; }
    void initActiveVisualRep() override;
    void updateActiveVisualRep(double moveSpeed);
    void playAttackAnimation();

    // The effect colours are those of its particles. The final ones are tinted by its colour.
    void setColour(const BGUI::Colour& colour) { look.colour = colour; }
    void setEffectColour(const BGUI::Colour& colour) { look.effectColour = colour; }
    void setSecondEffectColour(const BGUI::Colour& colour) { look.secondEffectColour = colour; }
    const BGUI::Colour& getColour() const { return look.colour; }
    const BGUI::Colour& getEffectColour() const { return look.effectColour; }
    bool hasSecondEffectColour() const { return look.secondEffectColour.has_value(); }
    BGUI::Colour getSecondEffectColour() const;
    BGUI::Colour getFinalEffectColour() const { return look.colour * look.effectColour; }
    BGUI::Colour getFinalSecondEffectColour() const
    {
        return look.colour * getSecondEffectColour();
    }
    BGUI::Colour getDamageParticleColour() const { return getFinalEffectColour(); }
    void setHeavyDebris(bool on) { look.heavyDebris = on; }
    bool getHeavyDebris() const { return look.heavyDebris; }
    void setHighlightSmall(bool on); // a ring shows where it is while it is small

    void setNeededImages() override;
    std::string getOneNeededImage() const;
    void countPairUse(BGUI::CellPairCounts& counts) const override;
    void countPairMaxWidth(BGUI::CellPairWidths& widths) const override;

    // ---- Animation (look/ElementEntityAnimation.cpp). `slot` is an AnimationSlot.

    // Without a skeleton these do nothing, and return false or AnimationSlot::none.
    void playAnim(int slot, double speed, bool loop);
    void playAnimBlend(int slot, double speed, bool loop, double blendSeconds);
    void setAnim(int slot, double speed, double position, bool loop);
    void stopAnim();
    bool isAnimDone() const;
    int getAnimType() const;
    int getCurrentAnimationType() const;
    int getToAnimationType() const;
    int getAnimationType() const;       // the current one, or the one that it blends to
    void playDefaultDrawToScreenAnim(); // the one that suits it in a display
    bool hasMoreMouthOpenings() const { return talkingAnim != nullptr; }

    // Advances the animations by a step. The pose follows at a lower rate, unless `force` is set.
    void updateAnimOrWavyImage(bool force);
    void updateSkeleton();
    void updateSwimBite();
    void updateBite(double preyArea);
    void updatePlayerTalkingLevelEnd(); // keeps the mouth moving after play has stopped

    // Which animation it plays while it moves; the first of the three that is set counts.
    void setFlying(bool on) { animation.flying = on; }
    void setWalking(bool on, bool swimsUnderwater);
    void setBoat(bool on) { animation.boat = on; }
    int getMoveAnimSlot() const; // idle for an entity that neither flies, walks nor swims
    // It plays at its speed in widths times the multiplier, kept between the two limits.
    void setMoveSpeedAnim(double multiplier, double least, double most);
    void setIdleSpeed(double speed) { animation.idleSpeed = speed; }
    void setAnimFeetDistFromCenter(double widths) { animation.feetDistFromCenter = widths; }
    void setAlwaysFrequentAnimationUpdate(bool on) { animation.alwaysFrequentUpdate = on; }
    void setNoSwimForceAppliedRecently(bool on) { animation.noSwimForceAppliedRecently = on; }

    // ---- Drawing (look/ElementEntityDrawing.cpp)

    void draw(const SpriteToScreen& mapping) override;
    void drawShadow1(const SpriteToScreen& mapping) override;
    void drawNormal1(const SpriteToScreen& mapping) override;
    void drawShadow(const SpriteToScreen& mapping);
    void drawBase(const SpriteToScreen& mapping);
    void drawShapes(const SpriteToScreen& mapping) const; // the collision shapes, for developers
    // Draws it as a picture whose larger side has `pixels`. It keeps that size afterwards, so use an
    // entity that was made for display.
    void drawToScreen(const BGUI::Vector2d& screenPos, double angle, double pixels, double opacity,
                      bool shadowOnly);

    BGUI::Matrix2d getEntityTransform() const override; // from natural pixels to the world
    static BGUI::Matrix2d createWorldView(const SpriteToScreen& mapping);
    BGUI::Matrix2d getTotalEntityTransform(const SpriteToScreen& mapping) const;

    // A shape shadow is a picture of its own; a self shadow is the sprite or visual rep in black.
    // The offsets are in widths, and only the source offset always turns with the entity. Width and
    // height are fractions of the entity's.
    void setShadowType(int type) { shadow.type = type; }
    void setShadowPair(const BGUI::ImageMapCellPair* pair) { shadow.pair = pair; }
    void setShadowSourceOffsetEnt(const BGUI::Vector2d& offset) { shadow.sourceOffset = offset; }
    void setShadowOffsetEnt(const BGUI::Vector2d& offset) { shadow.offset = offset; }
    void setShadowWidthEnt(double fraction) { shadow.width = fraction; }
    void setShadowHeightEnt(double fraction) { shadow.height = fraction; }
    void setShadowOpacity(double opacity) { shadow.opacity = opacity; }
    void setRotateShadowWithEntity(bool on) { shadow.rotateWithEntity = on; }
    int getShadowType() const { return shadow.type; }
    const BGUI::ImageMapCellPair* getShadowPair() const { return shadow.pair; }
    const BGUI::Vector2d& getShadowSourceOffsetEnt() const { return shadow.sourceOffset; }
    const BGUI::Vector2d& getShadowOffsetEnt() const { return shadow.offset; }
    double getShadowWidthEnt() const { return shadow.width; }
    double getShadowHeightEnt() const { return shadow.height; }
    double getShadowOpacity() const { return shadow.opacity; }
    bool getRotateShadowWithEntity() const { return shadow.rotateWithEntity; }
    static std::string shadowTypeIntToString(int type);
    static int shadowTypeStringToInt(const std::string& name);

    // ---- Sounds (ElementEntitySounds.cpp). An unknown name leaves the entity without that sound.

    void setEatenSound(const std::string& name);
    void setEaten2Sound(const std::string& name);
    void setNormalDeathSound(const std::string& name);
    void setAttackSound(const std::string& name);
    void setDamageSound(const std::string& name);
    void setLoopSound(const std::string& name);
    void setFirstLoopSound(const std::string& name); // replaces the loop sound in first mode
    void setEatenSoundVolumeMod(float factor) { sounds.eatenVolumeMod = factor; }
    void setEaten2SoundVolumeMod(float factor) { sounds.eaten2VolumeMod = factor; }
    // Plays whenever the skeleton's animation fires a trigger. Copies don't take it over.
    void addTriggerSound(const std::string& soundName, double volume);
    SoundEffect* getEatenSound() const { return sounds.eaten; }
    SoundEffect* getEaten2Sound() const { return sounds.eaten2; }
    SoundEffect* getNormalDeathSound() const { return sounds.normalDeath; }
    SoundEffect* getAttackSound() const { return sounds.attack; }
    SoundEffect* getDamageSound() const { return sounds.damage; }
    SoundEffectLoop* getLoopSound() const { return sounds.loop; }
    SoundEffectLoop* getFirstLoopSound() const { return sounds.firstLoop; }
    bool setNeededSounds() override;

    // How loud it is, by its size and its distance to the nearest player, and from which side.
    void getVolumePan(float& volume, float& pan) const override;
    void getVolumePanSplash(float& volume, float& pan) const override;
    void getVolumePanLoopSound(float& volume, float& pan) const;
    float getSoundSizeMultiplier() const;
    float getSoundSizeMultiplierSplash() const;
    float getSoundSizeMultiplierLoopSound() const;

    void playEatenSound();
    void playDamageSound();
    void playAttackSound() const { playSound(sounds.attack); }
    void stopLoopSound();
    void stopFirstLoopSound();
    void stopLoopSounds();
    void loopSoundStopped(SoundEffectLoop& loop) override;
    void animateSoundSample(const SoundSample& sample) override;

private:
    // Records
    template <class Self, class Action>
    static void forEachRecord(Self& self, Action action);
    void setAreaFromRecord(double area);

    // Update
    void activate(EntityController& controller);
    EntityController* updateAndRankControllers();
    void readBackBody();
    void updateComponents();
    void updateTint();
    void updateSprite();

    // Size, body, water and steering
    static bool isUsableSize(double value) { return std::isfinite(value) && value > 0; }
    void easeDisplayArea();
    void rebuildBody();
    void applyAccel(const BGUI::Vector2d& acceleration, const b2Vec2& point);
    void updateWobble();
    void limitSidewaysMovement();
    bool isInSideScrollLevel() const;
    WaveEngine* getWaveEngine() const;
    void updateWater();
    bool touchesWater() const;
    void crossSurface(WaveEngine& waves);
    void applyBuoyancy();
    BGUI::Vector2d turnAndAim(const BGUI::Vector2d& way, bool onlyWhenFacing);
    bool turnsAtOnce() const;
    void setTurnSpeed(double degreesPerSecond);

    // Eating and death
    void growFromMeal(const ElementEntity& prey);
    double getThroatAngle() const;
    void updatePrey();
    void updateBeingSwallowed();
    void followThroat(const ElementEntity& throatOwner, double progress);
    void updateBloodTrail();
    void updateLifeLength();
    void updateOutOfBounds();
    void leavePlay();

    // Particles and sounds
    struct Speck;
    void emit(const Speck& speck) const;
    void emitBits(int count, double mostSpeed, double width) const;
    void emitBubbles(int count, double leastSpeed, double mostSpeed, double leastSpread,
                     double mostSpread) const;
    void emitSwallowBurst(bool eatenByPlayer) const;
    void emitExplosion() const;
    BGUI::Vector2d getHitPoint(const ElementEntity& damager) const;
    void playSound(SoundEffect* sound, float volumeFactor = 1) const;
    void findBiteSounds();
    void playBiteSound(const ElementEntity& prey) const;
    void getVolumePanHelper(double fullVolumeDistance, float sizeMultiplier, float& volume,
                            float& pan) const;
    void updateLoopSound();

    // Animation and drawing
    const BGUI::ImageMapCellPair* getWavyCell() const;
    std::optional<BGUI::Vector2<int>> measureNaturalSize();
    void updateLocomotionAnim();
    double getMoveAnimSpeed(double widthsPerSecond) const;
    bool doAnimUpdate() const;
    float createTimeToAnimUpdate() const;
    void setTimeToAnimUpdate(float seconds) { timeToAnimUpdate = animUpdatePeriod = seconds; }
    void updateVisualReps();
    void placeVisualRep(VisualRep& rep) const;
    void playActionRep(int type);
    void spinIfNeeded();
    void placeSprite(const BGUI::Vector2d& pos) const;
    void drawSkeleton(const BGUI::Matrix2d& toScreen, float opacity);
    void drawShadowSelf(const SpriteToScreen& mapping);
    void drawShadowShape(const SpriteToScreen& mapping) const;
    void drawHighlightSmall(const SpriteToScreen& mapping) const;

    // What a copy gets copies of.
    EntityReactions reactions;
    std::vector<std::shared_ptr<EntityController>> controllers;
    EntityController* activeController = nullptr; // one of those, or null
    bool firstMode = true;                        // see EntityController
    std::unique_ptr<BGUI::Sprite> sprite;
    std::vector<std::unique_ptr<VisualRep>> visualReps;
    std::unique_ptr<SkeletonState> skeletonState;
    std::unique_ptr<WavyImage> wavyImage;
    std::unique_ptr<SwimBiteAnim> swimBiteAnim;
    std::unique_ptr<TalkingAnim> talkingAnim;
    std::unique_ptr<BloodyMouth> bloodyMouth;
    std::unique_ptr<EntityEyeball> eyeball;
    std::unique_ptr<EntityRepulsor> repulsor;
    std::unique_ptr<AirBubbleEmitter> airBubbleEmitter;
    std::shared_ptr<ContVarMoveDirection> moveDirection;
    std::shared_ptr<ContVarPathFollow> pathFollow;
    std::shared_ptr<ContVarRandomArea> randomArea;
    std::shared_ptr<EntityEmitter> emitter;

    // What a copy gets new, if the original has it.
    std::unique_ptr<BoneAnimationsPlaying> boneAnimations;
    std::unique_ptr<EntityTracker> tracker;
    std::unique_ptr<EntityOnGround> onGround;
    std::unique_ptr<EntityForceHardTurn> forceHardTurn;
    std::unique_ptr<EntityYumYumSound> yumYumSound;
    std::unique_ptr<EntityGooSounds> gooSounds;
    std::unique_ptr<EntityColourModifier> colourModifier;
    std::unique_ptr<EntityPinnedDown> pinnedDown;

    // What a copy doesn't take over.
    Level* level = nullptr;       // owns this
    Quadtree* quadtree = nullptr; // the node that files this
    std::shared_ptr<b2World> world;
    PhysicsBody body;
    b2Vec2 appliedForce = {0, 0}; // since the last physics step; Box2D doesn't reveal its own sum
    bool skipContinuousCollision = false;
    std::vector<Pointer> swallowing; // the prey on its way down, oldest first
    std::weak_ptr<Element> eater;
    std::vector<std::weak_ptr<LevelEntity>> lookAheadBites;
    const SkeletonBoneState* eyeballBone = nullptr; // these point into the skeleton state
    std::array<const SkeletonBoneState*, 4> jawBloodBones = {};
    float timeToAnimUpdate = 0;
    float animUpdatePeriod = 0;
    int loopVoice = -1; // -1 while silent
    int firstLoopVoice = -1;
    bool customAreaCoverage = false;
    bool convertOldToNewParticles = false;
};

// Every LevelEntity of the game is an ElementEntity. These are the only casts between the two.
inline ElementEntity& elementEntityOf(LevelEntity& entity)
{
    return static_cast<ElementEntity&>(entity);
}

inline const ElementEntity& elementEntityOf(const LevelEntity& entity)
{
    return static_cast<const ElementEntity&>(entity);
}

// These two return null for null and for an element that is no entity.
inline ElementEntity* elementEntityOf(Element* element)
{
    return element ? static_cast<ElementEntity*>(element->asEntity()) : nullptr;
}

inline ElementEntity::Pointer elementEntityOf(const std::shared_ptr<Element>& element)
{
    return elementEntityOf(element.get()) ? std::static_pointer_cast<ElementEntity>(element)
                                          : nullptr;
}
