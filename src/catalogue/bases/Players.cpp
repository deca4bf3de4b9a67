/*
 * Defines the three playable creatures and what they share. Their family names setPlayerAttributes
 * as its finish, for the movement, eating rules and controller, while each row names a function
 * that adds that creature's eyes and bloody mouth. The dolphin's face and the goldfish's eye stand
 * outside the namespace so that other code can use them too. The exceptions to the eating rules go
 * by base name, so they must be kept in step with the names in the other tables.
 */
#include "catalogue/bases/Players.h"

#include "ai/player/ControllerZodiDed.h"
#include "catalogue/bases/Base.h"
#include "entities/ElementEntity.h"
#include "entities/look/BloodyMouth.h"

void setPlayerAttributes(ElementEntity& creature)
{
    using namespace catalogue;

    // What a player can neither eat nor aim at, with what touching it does to the player.
    constexpr std::pair<const char*, EntityReaction::EFFECT> inedible[] = {
        {player, slide},         {"bullet_base", slide},        {"missile_base", slide},
        {"torpedo_base", slide}, {"torpedo_kill", destroySelf}, {"jump_hoop_damager", slide},
    };

    creature.setPlayer(true);
    creature.setGoThroughEdge(false);
    creature.setGrowEat(true);
    creature.setSidescrollAnimation(true);
    creature.createSwimBiteAnim();
    creature.createTalkingAnim();
    creature.setMoveSpeedAnim(0.8, 0.25, 3);
    creature.setFlipOnBigAngle(140);
    creature.setDestroySelfBlood();
    creature.createEntityTracker();
    creature.createEntityPinnedDown();
    creature.createEntityYumYumSound();
    creature.createEntityGooSounds();
    creature.addCenterGravBuoy(3500, 0);
    creature.setLinearDampingWater(1.5f);
    creature.setAlwaysFrequentAnimationUpdate(true);

    const auto controller = std::make_shared<ControllerZodiDed>();
    controller->addAffectEntityAll(anySize);
    addRules(creature, {eatAllSmaller, body(everyone, none, smaller)});
    // Each exception is entered twice, in the creature's rules and in the controller, and both are
    // needed: one decides what contact does, the other what the controller acts on. For
    // "torpedo_kill" the mouth does nothing, the body gets destroySelf, and the controller leaves
    // it alone.
    for (const auto& [name, effect] : inedible) {
        addRules(creature, {mouth(name, none), body(name, effect)});
        controller->addDontAffectEntity(name);
    }
    creature.addController(controller);
}

void addDolphinFace(ElementEntity& creature)
{
    creature.createBloodyMouth("jaw_top", "jaw_bottom", "dolphin_head_blood",
                               "dolphin_jawlower_blood");
    creature.createEntityEyeball(ElementEntity::dolphinEye);
}

void addGoldfishEye(ElementEntity& creature)
{
    creature.createEntityEyeball(ElementEntity::goldfishEye);
}

namespace catalogue {
namespace {

void addSharkFace(ElementEntity& creature)
{
    creature.createBloodyMouth("jaw_top", "jaw_bottom", "shark_jawupper_blood",
                               "shark_jawlower_blood");
    creature.createEntityEyeball(ElementEntity::sharkEye);
}

void addGoldfishFace(ElementEntity& creature)
{
    // Held by reference, so the two teeth pieces are added to the mouth just created and not to a
    // copy.
    BloodyMouth& blood = creature.createBloodyMouth();
    blood.addPiece("teeth_bottom", "teeth_bottom", "goldfish_teethlower_blood");
    blood.addPiece("teeth_top", "teeth_top", "goldfish_teethupper_blood");
    addGoldfishEye(creature);
}

// clang-format off
constexpr Family playable = {
    .settings = {.deathSound = "explosion", .finish = setPlayerAttributes},
    .sharedCategory = player};

// The family's shared category lets one rule cover all three: body(player, damage) on
// jump_hoop_damager need not name the shark, dolphin or goldfish.
constexpr Base playerBaseRows[] = {
    // name, family, look, display key, eaten sound, colours, settings, kind
    {"shark", playable, skeleton("shark"), "shark_disp", "fish", {"becada"},
        {.finish = addSharkFace}, uncounted},
    {"dolphin", playable, skeleton("dolphin"), "dolphin_disp", "fish", {"52add9"},
        {.bubbles = Bubbles{}, .finish = addDolphinFace}, uncounted},
    {"goldfish", playable, skeleton("goldfish"), "goldfish_disp", "fish", {"f38515"},
        {.finish = addGoldfishFace}, uncounted},
};
// clang-format on

}

constinit const Bases playerBases = playerBaseRows;

}
