/*
 * Binds Lua function names to C++ calls that assemble creature definitions out of a current
 * entity, its visual reps and its controllers. A helper template ties the functions to fields of
 * the class, so a script passes no handles: it creates an object, adjusts it, attaches it to the
 * current definition and registers that definition. The same binding methods can fill two Lua
 * states, the game's own and a private one that lives for a single script run. Both work on the
 * same current objects, which remain in the fields after the private state is closed. The free
 * functions in between deal with optional arguments, ranges and text conversion, since missing
 * arguments arrive as 0, false or empty text rather than as errors.
 */
#include "scripting/DefinitionScripts.h"

#include "ai/creatures/ControllerAttack.h"
#include "ai/creatures/ControllerAvoid.h"
#include "ai/creatures/ControllerEvade.h"
#include "ai/player/ControllerZodiDed.h"
#include "core/files/Pathnames.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "entities/look/VisualRepAnimations.h"
#include "entities/look/VisualRepGoo.h"
#include "entities/look/VisualRepImages.h"
#include "graphics/images/ImageMaps.h"
#include "scripting/ScriptManager.h"

using BGUI::Colour;

namespace {

using Entity = ElementEntity;
using Text = const std::string&;

// Binds functions to whichever object a pointer holds when they are called, and to nothing while it
// is null. A function is a member of the object, or takes the object as its first parameter.
template <class Object>
class Binder {
public:
    // Keeps a reference to the pointer variable, not a copy of the pointer, so that bound
    // functions follow it when a "...New" function replaces the object. The variable must
    // therefore outlive the bindings.
    Binder(ScriptBindings& bindings, const std::shared_ptr<Object>& current)
        : bindings(bindings),
          current(current)
    {}

    // Chosen for member functions, which may belong to a base class: VisualRep::setType is bound
    // this way to a VisualRepAnimations. A result is dropped, so the script receives nothing.
    template <class Class, class Result, class... Arguments>
    void operator()(const char* name, Result (Class::*member)(Arguments...)) const
    {
        add<Arguments...>(name, member);
    }

    // Takes free functions and lambdas. The unary plus turns a lambda into a plain function
    // pointer, from which the parameter types can be deduced; that works only for lambdas without
    // captures.
    template <class Lambda>
    void operator()(const char* name, Lambda lambda) const
    {
        addPlain(name, +lambda);
    }

private:
    // Splits off the object parameter, leaving in Arguments just what the script has to pass. For
    // setExplodes, Class is the entity and Arguments is a single bool.
    template <class Class, class... Arguments>
    void addPlain(const char* name, void (*function)(Class&, Arguments...)) const
    {
        add<Arguments...>(name, function);
    }

    template <class... Arguments, class Function>
    void add(const char* name, Function function) const
    {
        // The lambda spells out the argument types because ScriptBindings picks its conversions
        // from them. It captures the referenced pointer variable and not this Binder, which is a
        // local object that is gone by the time a script runs.
        bindings.add(name, [&current = current, function](Arguments... arguments) {
            if (current)
                std::invoke(function, *current, arguments...);
        });
    }

    ScriptBindings& bindings;
    const std::shared_ptr<Object>& current;
};

// Checks the range before the cast, as a script can pass any number. With effectCount as the
// exclusive bound, -1 and effectCount itself both become none. An argument that isn't a number has
// already been read as 0, so it selects effect 0.
EntityReaction::EFFECT effectOf(int number)
{
    const bool isKnown = number >= 0 && number < EntityReaction::effectCount;
    return isKnown ? EntityReaction::EFFECT(number) : EntityReaction::none;
}

// With one argument the name counts as a category. An explicit nil as second argument is still a
// passed value and reads as false, so ("x") gives true but ("x", nil) gives false. Other argument
// counts are ignored.
void setName(Entity& entity, ArgumentCount count, Text name, std::optional<bool> isCategory)
{
    if (count.isAnyOf(1, 2))
        entity.setName(name, isCategory.value_or(true));
}

// Takes a text, or red, green and blue.
void setColour(Entity& entity, lua_State* caller)
{
    // Reads the Lua stack directly because position 1 is a text in one form and a number in the
    // other. Any count except 1 and 3 leaves the colour alone.
    const auto channel = [caller](int index) { return float(BGUI::scriptNumber(caller, index)); };
    if (lua_gettop(caller) == 1)
        entity.setColour(Colour(BGUI::scriptText(caller, 1)));
    else if (lua_gettop(caller) == 3)
        entity.setColour({channel(1), channel(2), channel(3), 1});
}

// The last argument may be left out and then reads as false. With fewer than three, the condition
// or effect would silently become 0, so such calls are dropped.
void addReaction(Entity& entity, ArgumentCount count, Text name, int condition, int effect,
                 bool turnsDeadly)
{
    if (count.isAnyOf(3, 4))
        entity.addEntityReaction(name, condition, effectOf(effect), turnsDeadly, ContactKind::body);
}

void addReactionToAll(Entity& entity, int condition, int effect)
{
    entity.addEntityReactionAllEntities(condition, effectOf(effect), ContactKind::body);
}

void setSpriteImage(Entity& entity, Text cell)
{
    // The name is looked up before it is fetched; an unknown one sets a null image instead of
    // keeping the previous one.
    const BGUI::ImageMaps& maps = BGUI::ImageMaps::instance();
    entity.setSpriteImage(maps.pairExists(cell) ? maps.getPair(cell) : nullptr);
}

// False is a choice too, not a call without effect: it selects the small destruction. A missing
// argument counts as false.
void setExplodes(Entity& entity, bool explodes)
{
    if (explodes)
        entity.setDestroySelfExplosion();
    else
        entity.setDestroySelfSmall();
}

// Accepts all four values or the switch alone, so (true) becomes (true, 1, 0.01, 100). Two or
// three arguments are ignored, since the absent speeds would otherwise be read as 0.
void setScaleToMoveSpeed(VisualRep& rep, ArgumentCount count, bool on, double normalSpeed,
                         double least, double most)
{
    if (count.value == 4)
        rep.setScaleToMoveSpeed(on, normalSpeed, least, most);
    else if (count.value == 1)
        rep.setScaleToMoveSpeed(on, 1, 0.01, 100);
}

// Takes a name and an optional colour text, which defaults to white.
template <class Rep, void (Rep::*add)(Text, const Colour&)>
void addLockedPicture(Rep& rep, ArgumentCount count, Text name, Text colour)
{
    // The count decides, not the text, so an omitted colour is never parsed. The member is a
    // template argument because a bound function must be a plain pointer and can't capture it.
    if (count.isAnyOf(1, 2))
        (rep.*add)(name, count.value == 2 ? Colour(colour) : Colour());
}

void addColouredAnimation(VisualRepAnimations& rep, Text name, float r, float g, float b)
{
    rep.addAnimationStartColour(name, {r, g, b, 1});
}

// Takes a name and an optional condition.
template <void (EntityController::*add)(Text, int)>
void addTargetRule(EntityController& controller, ArgumentCount count, Text name, int condition)
{
    // An omitted condition arrives as 0, which can't be told from a passed 0. Only the count shows
    // when Condition::all should stand in.
    if (count.isAnyOf(1, 2))
        (controller.*add)(name, count.value == 2 ? condition : Condition::all);
}

}

// A second call destroys the earlier bindings, which disables their functions, and then sets the
// names anew. The bindings are the last field of the class, so they are destroyed before the
// current objects they refer to.
void DefinitionScripts::setElementEntityDefs()
{
    bindBasics(gameBindings.emplace());
}

bool DefinitionScripts::loadElementEntityDefs()
{
    const std::unique_ptr<lua_State, decltype(&lua_close)> state(luaL_newstate(), lua_close);
    // Declared after the state so that it is destroyed first: the functions are disabled before
    // lua_close runs any finalizers of the script.
    ScriptBindings bindings(state.get());
    bindBasics(bindings);
    bindDefinitions(bindings);
    bindVisualReps(bindings);
    bindControllers(bindings);
    bindRegistries(bindings);
    return RunScript(state.get(), getScriptPath());
}

std::string DefinitionScripts::getScriptPath()
{
    return BGUI::Pathnames::instance().getScripts() + "elemententitydefs.lua";
}

// The two callers treat null differently: entDefNewCopy keeps the previous definition, while
// entDefSetEntityDef clears the current one, so that later calls on it are ignored.
std::shared_ptr<ElementEntity> DefinitionScripts::findDefinition(Text name) const
{
    auto definition = registry.getDef(name);
    if (!definition)
        logUnknownName("definition", name);
    return definition;
}

// The definition gets a copy, which becomes the current rep, so later calls still change it.
template <class Rep>
void DefinitionScripts::addToDefinition(CurrentRep<Rep>& current)
{
    // A rep goes to one definition only. After entDefNew, the current rep still belongs to the
    // earlier definition, and adding it again does nothing until a new rep is made.
    if (!entityDef || !current.rep || current.isAdded)
        return;

    auto copy = std::make_unique<Rep>(*current.rep);
    // This pointer refers to the copy but shares the reference count of the definition, which will
    // own the copy. The rep is thus never deleted twice, and its definition stays alive while it
    // is current. It has to be set before the move below, which empties `copy`.
    current = {std::shared_ptr<Rep>(entityDef, copy.get()), true};
    entityDef->addVisualRep(std::move(copy));
}

void DefinitionScripts::bindBasics(ScriptBindings& bindings)
{
    const Binder definition(bindings, entityDef);
    // The old definition is released, not changed; it lives on if something else, such as the
    // registry, still holds it.
    bindings.add("entDefNew", [this] { entityDef = std::make_shared<Entity>(); });
    definition("entDefSetName", setName);
    definition("entDefSetDisplayNameFromTable", &Entity::setDisplayNameFromTable);
    definition("entDefSetEatenSound", &Entity::setEatenSound);
    definition("entDefSetDirectedTravel", &Entity::setDirectedTravel);
    definition("entDefSetMoveToTurn", &Entity::setMoveToTurn);
    definition("entDefSetMaxAngularVel", &Entity::setMaxAngularVel);
    definition("entDefSetAngularAccel", &Entity::setAngularAccel);
    definition("entDefSetAnimFeetDistFromCenter", &Entity::setAnimFeetDistFromCenter);
    definition("entDefSetEffectColour",
               [](Entity& entity, Text colour) { entity.setEffectColour(Colour(colour)); });
    bindings.add("entDefAddVisualRepAn", [this] { addToDefinition(visualRepAnimations); });
    definition("entDefCreateSpriteFromVars", &Entity::createSpriteFromVars);
    definition("entDefComputeInitialVars", &Entity::computeInitialVars);

    // Refers to the pointer inside the struct. Assigning a whole new struct, as visRepAnNew does,
    // changes that pointer in place, so the reference stays valid. The assignment also resets
    // isAdded, which lets the new rep be added.
    const Binder animations(bindings, visualRepAnimations.rep);
    bindings.add("visRepAnNew",
                 [this] { visualRepAnimations = {std::make_shared<VisualRepAnimations>()}; });
    animations("visRepAnSetScaleToMoveSpeed", setScaleToMoveSpeed);
    animations("visRepAnAddAnimation", &VisualRepAnimations::addAnimation);

    // Uses the definition's name at the time of the call as the kind, so the name should be set
    // first. eatenEntityDefsAddAndSetEatenName takes the kind from the script instead.
    bindings.add("eatenEntityDefsAddAndSetEaten", [this] {
        if (entityDef)
            EatenEntityDefs::instance().addAndSetEaten(entityDef->getName(), entityDef);
    });
    bindings.add("elementEntityDefsAddDef", [this] {
        if (entityDef)
            registry.addDef(entityDef);
    });
}

void DefinitionScripts::bindDefinitions(ScriptBindings& bindings)
{
    // The clone becomes current, so later calls leave the definition it came from alone.
    // entDefSetEntityDef makes no clone.
    bindings.add("entDefNewCopy", [this](Text name) {
        if (const auto base = findDefinition(name))
            entityDef = base->cloneEntity();
    });
    // Goes straight to the registry and neither needs nor changes the current definition. The
    // sixth argument reads as false when left out.
    bindings.add("entDefCreateStaticEntity", [this](ArgumentCount count, Text name, Text key,
                                                    Text cell, Text colour, Text sound,
                                                    bool reactsToAll) {
        if (count.isAnyOf(5, 6))
            registry.createStaticEntity(name, key, cell, Colour(colour), sound, reactsToAll);
    });
    bindings.add("entDefSetEntityDef", [this](Text name) { entityDef = findDefinition(name); });
    // Bound to an empty function so that a script calling it carries on; calling an undefined
    // global would stop the script with an error.
    bindings.add("entDefSetRandomCatName", [] {});
    bindings.add("entDefAddVisualRepIm", [this] { addToDefinition(visualRepImages); });

    const Binder definition(bindings, entityDef);
    definition("entDefSetAttackSound", &Entity::setAttackSound);
    definition("entDefSetNormalDeathSound", &Entity::setNormalDeathSound);
    definition("entDefSetLoopSound", &Entity::setLoopSound);
    definition("entDefSetFracDamage", &Entity::setFracDamage);
    definition("entDefSetColour", setColour);
    // Each call hands over a new rep. It never becomes a current object, so scripts can't adjust
    // it afterwards.
    definition("entDefAddVisualRepGoo",
               [](Entity& entity) { entity.addVisualRep(std::make_unique<VisualRepGoo>()); });
    definition("entDefAddEntityReaction", addReaction);
    definition("entDefAddEntityReactionAllEntities", addReactionToAll);
    definition("entDefCreateEntityForceHardTurn", &Entity::createEntityForceHardTurn);
    definition("entDefSetDefaultImagePair", setSpriteImage);
    definition("entDefSetStaticBody", &Entity::setStaticBody);
    definition("entDefSetLinearDamping", &Entity::setLinearDamping);
    definition("entDefSetAngularDamping", &Entity::setAngularDamping);
    definition("entDefSetWobble", &Entity::setWobble);
    definition("entDefSetCustomAreaCoverage", &Entity::setCustomAreaCoverage);
    definition("entDefSetTransferLevels", &Entity::setTransferLevels);
    definition("entDefSetIgnoreIfBiggerArea", &Entity::setIgnoreIfBiggerArea);
    definition("entDefSetLifeLength", &Entity::setLifeLength);
    definition("entDefSetFracDamageMax", &Entity::setFracDamageMax);
    definition("entDefSetFracDamageMin", &Entity::setFracDamageMin);
    definition("entDefSetDestroySelfExplosion", setExplodes);
    definition("entDefSetGrowEat", &Entity::setGrowEat);
    definition("entDefCreateEntityTracker", &Entity::createEntityTracker);
    definition("entDefCreateEntityOnGround", &Entity::createEntityOnGround);
    definition("entDefCreateEntityPinnedDown", &Entity::createEntityPinnedDown);
    definition("entDefCreateEntityYumYumSound", &Entity::createEntityYumYumSound);
    definition("entDefCreateEntityColourModifier", &Entity::createEntityColourModifier);
    definition("entDefCreateEntityGooSounds", &Entity::createEntityGooSounds);
    definition("entDefAddCenterGravBuoy", &Entity::addCenterGravBuoy);
    definition("entDefSetSmoothTurn", &Entity::setSmoothTurn);
    definition("entDefSetPlayer", &Entity::setPlayer);
    definition("entDefSetGoThroughEdge", &Entity::setGoThroughEdge);
    definition("entDefSetUseOthersInterVars", &Entity::setUseOthersInterVars);
    definition("entDefSetAlwaysDeadlyToGoo", &Entity::setAlwaysDeadlyToGoo);
    definition("entDefSetInitialAngularVel", &Entity::setInitialAngularVel);
}

void DefinitionScripts::bindVisualReps(ScriptBindings& bindings)
{
    using Animations = VisualRepAnimations;
    const Binder animations(bindings, visualRepAnimations.rep);
    animations("visRepAnSetMoveSpeedBounds", &VisualRep::setMoveSpeedBounds);
    animations("visRepAnAddAnimationLockColour",
               addLockedPicture<Animations, &Animations::addAnimationLockColour>);
    animations("visRepAnAddAnimationStartColour", addColouredAnimation);
    animations("visRepAnAddSound", &Animations::addSound);
    animations("visRepAnSetType", &VisualRep::setType);

    using Images = VisualRepImages;
    const Binder images(bindings, visualRepImages.rep);
    bindings.add("visRepImagesNew", [this] { visualRepImages = {std::make_shared<Images>()}; });
    images("visRepImagesAddImageLockColour", addLockedPicture<Images, &Images::addImageLockColour>);
    images("visRepImagesAddImage", &Images::addImage);
    images("visRepImagesSetMiniImage", &Images::setMiniImage);
}

template <class Controller>
void DefinitionScripts::bindController(ScriptBindings& bindings, const char* newName,
                                       const char* addName, std::shared_ptr<Controller>& current)
{
    bindings.add(newName, [&current] { current = std::make_shared<Controller>(); });
    // Unlike a visual rep, the controller isn't copied: the pointer itself is handed over. A
    // script that wants separate controllers for two definitions must call the "...New" function
    // between them.
    bindings.add(addName, [this, &current] {
        if (entityDef && current)
            entityDef->addController(current);
    });
}

void DefinitionScripts::bindControllers(ScriptBindings& bindings)
{
    using Controller = EntityController;

    const Binder player(bindings, contZodiDed);
    bindController(bindings, "conZodiDedNew", "entDefAddConZodiDed", contZodiDed);
    player("conZodiDedAddAffectEntityAll", &Controller::addAffectEntityAll);
    player("conZodiDedAddDontAffectEntity",
           [](Controller& controller, Text name) { controller.addDontAffectEntity(name); });

    const Binder evade(bindings, contEvade);
    bindController(bindings, "conEvadeNew", "entDefAddConEvade", contEvade);
    // The condition is always read here, so leaving it out passes 0. conAttackAddAffectEntity,
    // bound through addTargetRule, passes Condition::all in that case.
    evade("conEvadeAddAffectEntity", [](Controller& controller, Text name, int condition) {
        controller.addAffectEntity(name, condition);
    });
    evade("conEvadeSetMaxSpeed", &Controller::setMaxSpeed);
    evade("conEvadeSetAccel", &Controller::setAccel);
    evade("conEvadeSetAffectDist", &Controller::setAffectDist);
    evade("conEvadeSetCurrentAffectDist", &Controller::setCurrentAffectDist);

    const Binder avoid(bindings, contAvoid);
    bindController(bindings, "conAvoidNew", "entDefAddConAvoid", contAvoid);
    avoid("conAvoidAddAffectEntityAll", &Controller::addAffectEntityAll);
    avoid("conAvoidAddDontAffectEntity", addTargetRule<&Controller::addDontAffectEntity>);
    avoid("conAvoidSetMaxSpeed", &Controller::setMaxSpeed);
    avoid("conAvoidSetAccel", &Controller::setAccel);
    avoid("conAvoidSetFirstAffectDist", &Controller::setFirstAffectDist);
    avoid("conAvoidSetAffectDist", &Controller::setAffectDist);
    // Only the name is read; a condition passed by the script has no effect.
    avoid("conAvoidAddAffectEntity",
          [](Controller& controller, Text name) { controller.addAffectEntity(name); });

    const Binder attack(bindings, contAttack);
    bindController(bindings, "conAttackNew", "entDefAddConAttack", contAttack);
    attack("conAttackAddAffectEntityAll", &Controller::addAffectEntityAll);
    attack("conAttackAddAffectEntity", addTargetRule<&Controller::addAffectEntity>);
    attack("conAttackSetMaxSpeed", &Controller::setMaxSpeed);
    attack("conAttackSetAccel", &Controller::setAccel);
    attack("conAttackSetAffectDist", &Controller::setAffectDist);
    attack("conAttackSetPriority", &Controller::setPriority);
    attack("conAttackSetFirstPriority", &Controller::setFirstPriority);
    attack("conAttackSetShot", &ControllerAttack::setShot);
    attack("conAttackSetShotWidth", &ControllerAttack::setShotWidth);
    attack("conAttackSetShotSpeed", &ControllerAttack::setShotSpeed);
    attack("conAttackSetShotPos", &ControllerAttack::setShotPos);
    attack("conAttackSetShotPeriod", &ControllerAttack::setShotPeriod);
    attack("conAttackSetMaxShootDist", &ControllerAttack::setMaxShootDist);
    attack("conAttackSetAffectBiggestEdible", &ControllerAttack::setAffectBiggestEdible);
}

void DefinitionScripts::bindRegistries(ScriptBindings& bindings)
{
    bindings.add("eatenEntityDefsAddAndSetEatenName", [this](Text kind) {
        if (entityDef)
            EatenEntityDefs::instance().addAndSetEaten(kind, entityDef);
    });
    // Calls setEaten alone, without the adding step of the function above.
    bindings.add("eatenEntityDefsSetEatenName", [this](Text kind) {
        if (entityDef)
            EatenEntityDefs::instance().setEaten(kind, entityDef);
    });
    bindings.add("readIntersections", [this] { registry.readIntersectionsBinary(); });
    bindings.add("eatenEntityDefsInitDefs", [] { EatenEntityDefs::instance().initDefs(); });
    bindings.add("setAICategoriesFromStrings", registry,
                 &ElementEntityDefs::setAICategoriesFromStrings);
}
