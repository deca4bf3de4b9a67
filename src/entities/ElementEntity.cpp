/*
 * Builds, copies and takes apart the game's entities, and sets their identity, position and
 * optional components. A configured entity serves as the prototype: the copy constructor takes its
 * settings, duplicates the parts that carry configuration and makes fresh ones of the parts that
 * carry only running state. Parts that refer back to their entity are then bound to the copy,
 * which starts without a level or a body. The create functions replace a component outright and
 * return the new one for configuring, so configure a prototype before copying it.
 */
#include "entities/ElementEntity.h"

#include "audio/EntityGooSounds.h"
#include "audio/EntityYumYumSound.h"
#include "audio/SoundEffectSystem.h"
#include "core/math/RandomNumbers.h"
#include "core/text/StringTable.h"
#include "effects/particles/AirBubbleEmitter.h"
#include "entities/EntityEmitter.h"
#include "entities/body/EntityForceHardTurn.h"
#include "entities/body/EntityOnGround.h"
#include "entities/body/EntityPinnedDown.h"
#include "entities/body/EntityRepulsor.h"
#include "entities/body/EntityTracker.h"
#include "entities/control/ControllerRecords.h"
#include "entities/control/EntityController.h"
#include "entities/definitions/EntityAICategories.h"
#include "entities/look/BloodyMouth.h"
#include "entities/look/EntityColourModifier.h"
#include "entities/look/EntityEyeball.h"
#include "entities/look/SwimBiteAnim.h"
#include "entities/look/TalkingAnim.h"
#include "entities/look/VisualRep.h"
#include "entities/look/WavyImage.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"
#include "graphics/skeleton/SkeletonState.h"
#include "graphics/sprites/Sprite.h"

namespace {

// Works for both unique_ptr and shared_ptr members, and null stays null. It copies by the
// pointer's declared type, so an object of a derived class would be sliced. Visual reps and
// controllers therefore go through their own clone functions.
template <class Owner>
Owner copyOf(const Owner& original)
{
    return original ? std::make_unique<typename Owner::element_type>(*original) : nullptr;
}

// Takes over only the presence of a component: the new one is default-constructed and carries none
// of the original's values.
template <class Component>
std::unique_ptr<Component> newLike(const std::unique_ptr<Component>& original)
{
    return original ? std::make_unique<Component>() : nullptr;
}

// The old component is destroyed here, so a reference or pointer to it from an earlier create
// function or getter dangles afterwards.
template <class Component>
Component& renew(std::unique_ptr<Component>& component)
{
    component = std::make_unique<Component>();
    return *component;
}

}

ElementEntity::ElementEntity()
{
    // The shape getters dereference their lists without a check, so the lists must exist from the
    // start. The copy constructor doesn't call this, because copies share the original's lists.
    resetShapes();
}

// A member that is neither in this list nor set in the body silently gets its default value in a
// copy, so a new member needs a decision here.
ElementEntity::ElementEntity(const ElementEntity& other)
    : LevelEntity(other),
      SoundingEntity(other),
      Swimmer(other),
      EntitySettings(other),
      reactions(other.reactions),
      firstMode(other.firstMode),
      sprite(copyOf(other.sprite)),
      wavyImage(copyOf(other.wavyImage)),
      swimBiteAnim(copyOf(other.swimBiteAnim)),
      talkingAnim(copyOf(other.talkingAnim)),
      bloodyMouth(copyOf(other.bloodyMouth)),
      eyeball(copyOf(other.eyeball)),
      repulsor(copyOf(other.repulsor)),
      airBubbleEmitter(copyOf(other.airBubbleEmitter)),
      moveDirection(copyOf(other.moveDirection)),
      pathFollow(copyOf(other.pathFollow)),
      randomArea(copyOf(other.randomArea)),
      boneAnimations(newLike(other.boneAnimations)),
      tracker(newLike(other.tracker)),
      onGround(newLike(other.onGround)),
      forceHardTurn(newLike(other.forceHardTurn)),
      yumYumSound(newLike(other.yumYumSound)),
      gooSounds(newLike(other.gooSounds)),
      colourModifier(newLike(other.colourModifier)),
      pinnedDown(newLike(other.pinnedDown))
{
    for (const std::unique_ptr<VisualRep>& rep : other.visualReps)
        visualReps.push_back(rep->clone());
    setSkeletonState(copyOf(other.skeletonState));
    // The setter binds the copied emitter to this entity, and it accepts the null that copyOf
    // returns when there is none.
    setEntityEmitter(copyOf(other.emitter));
    if (swimBiteAnim)
        swimBiteAnim->setEntity(this);

    // The active controller is a raw pointer into the original's list, so it can't be copied. It
    // is matched by address instead: if the original's second controller is active, the copy
    // activates its own second one.
    for (const std::shared_ptr<EntityController>& original : other.controllers) {
        EntityController& controller = *controllers.emplace_back(original->clone());
        controller.setEntity(this);
        if (original.get() == other.activeController)
            activate(controller);
    }

    // Copies pose their skeletons in different frames, which spreads the work.
    setTimeToAnimUpdate(BGUI::randomFloat(0, createTimeToAnimUpdate()));
}

ElementEntity::~ElementEntity()
{
    // An entity can outlive the sound system, and then there is nothing left to stop.
    if (SoundEffectSystem::instanceExists())
        stopLoopSounds();
}

void ElementEntity::clearReferences()
{
    emitter.reset();
    swallowing.clear();
    // Cleared before the list that owns the controller, so that it doesn't dangle.
    activeController = nullptr;
    controllers.clear();
}

void ElementEntity::setName(const std::string& name, bool addCategory)
{
    identity.name = name;
    if (addCategory)
        identity.aiCategory = EntityAICategories::instance().addCategory(name);
}

void ElementEntity::setNameCustomAICategory(const std::string& name, const std::string& category)
{
    identity.name = name;
    identity.aiCategory = EntityAICategories::instance().addCategoryIfNeeded(category);
}

// Reaches only the controllers present at the time of the call.
void ElementEntity::setAICategoriesFromStrings()
{
    reactions.setAICategoriesFromStrings();
    for (const std::shared_ptr<EntityController>& controller : controllers)
        controller->setAICategoriesFromStrings();
}

void ElementEntity::setDisplayNameFromTable(const std::string& key)
{
    identity.displayName = BGUI::StringTable::instance().getString(key);
}

void ElementEntity::setPlayer(bool player)
{
    identity.player = player;
    if (player)
        findBiteSounds();
}

void ElementEntity::setLevel(Level* newLevel)
{
    level = newLevel;
    for (const std::shared_ptr<EntityController>& controller : controllers)
        controller->setLevel(level);
}

// Setting the same position again returns early and skips the quadtree. Prey being swallowed still
// moves but isn't filed again, since it has already left the level.
void ElementEntity::setPos(const BGUI::Vector2d& pos)
{
    if (pos == placement.pos)
        return;

    placement.pos = pos;
    if (!swallow.beingEaten)
        putInRightQuad();
}

// Null removes the emitter. Don't give one emitter to two entities, as the second call would bind
// it away from the first.
void ElementEntity::setEntityEmitter(std::shared_ptr<EntityEmitter> newEmitter)
{
    emitter = std::move(newEmitter);
    if (emitter)
        emitter->setEntity(this);
}

EntityTracker& ElementEntity::createEntityTracker()
{
    return renew(tracker);
}

EntityOnGround& ElementEntity::createEntityOnGround()
{
    return renew(onGround);
}

EntityForceHardTurn& ElementEntity::createEntityForceHardTurn()
{
    return renew(forceHardTurn);
}

EntityYumYumSound& ElementEntity::createEntityYumYumSound()
{
    return renew(yumYumSound);
}

EntityGooSounds& ElementEntity::createEntityGooSounds()
{
    return renew(gooSounds);
}

EntityColourModifier& ElementEntity::createEntityColourModifier()
{
    return renew(colourModifier);
}

EntityPinnedDown& ElementEntity::createEntityPinnedDown()
{
    renew(pinnedDown).newNaturalMass(*this);
    return *pinnedDown;
}

EntityRepulsor& ElementEntity::createEntityRepulsor()
{
    return renew(repulsor);
}

AirBubbleEmitter& ElementEntity::createAirBubbleEmitter()
{
    return renew(airBubbleEmitter);
}

SwimBiteAnim& ElementEntity::createSwimBiteAnim()
{
    renew(swimBiteAnim).setEntity(this);
    return *swimBiteAnim;
}

TalkingAnim& ElementEntity::createTalkingAnim()
{
    return renew(talkingAnim);
}

BloodyMouth& ElementEntity::createBloodyMouth()
{
    return renew(bloodyMouth);
}

BloodyMouth& ElementEntity::createBloodyMouth(const std::string& topBone,
                                              const std::string& bottomBone,
                                              const std::string& topCell,
                                              const std::string& bottomCell)
{
    renew(bloodyMouth).setTopAndBottom(topBone, bottomBone, topCell, bottomCell);
    return *bloodyMouth;
}
