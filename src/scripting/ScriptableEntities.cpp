/*
 * Lets scripts act on entities by name, through a map from names to weak pointers. Entities enter
 * the map through addEntity, whether they come with a level or from luaCreateEntity. A script
 * function looks its names up with findForScript, which also logs unknown ones, and acts only if
 * the entity still exists. Positions, angles, velocities and animation speeds from scripts are
 * bounded before they reach an entity. registerScriptFunctions has to run before scripts can use
 * any of this, and reset starts the names afresh.
 */
#include "scripting/ScriptableEntities.h"

#include "audio/SoundEffectSystem.h"
#include "entities/ElementEntity.h"
#include "entities/EntityEmitter.h"
#include "entities/EntityHost.h"
#include "entities/control/ControllerRecords.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "graphics/skeleton/AnimationSlots.h"
#include "scripting/ScriptManager.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

#include <algorithm>

using BGUI::Vector2d;

namespace {

// The physics works in single precision, and ends the process over a number that is not finite.
double bounded(double value)
{
    // For example, 5e7 becomes 1e6 and negative infinity becomes -1e6.
    return std::clamp(value, -1e6, 1e6);
}

Vector2d bounded(const Vector2d& value)
{
    return {bounded(value.x), bounded(value.y)};
}

// Null if there is no host, no multi-level or no current level, so callers have to check the
// result.
Level* currentLevel()
{
    const MultiLevel* levels = entityHost ? entityHost->getMultiLevel() : nullptr;
    return levels ? levels->getCurrentLevel() : nullptr;
}

int findSubLevel(const MultiLevel& levels, const std::string& name)
{
    const int index = levels.getLevelIndexWithName(name);
    if (index < 0)
        logUnknownName("sub-level", name);
    return index;
}

// Makes a script function of a conversion between two sub-levels, which scripts give by name. An
// unknown name leaves the value unchanged.
template <class Value>
auto betweenSubLevels(Value (MultiLevel::*convert)(Value, int, int) const)
{
    // Both names are looked up before either is judged, so two wrong names give two log entries.
    // Without a multi-level both indices are -1 and the value comes back with nothing logged.
    return [convert](Value value, const std::string& from, const std::string& to) {
        const MultiLevel* levels = entityHost ? entityHost->getMultiLevel() : nullptr;
        const int fromIndex = levels ? findSubLevel(*levels, from) : -1;
        const int toIndex = levels ? findSubLevel(*levels, to) : -1;
        return fromIndex < 0 || toIndex < 0 ? value : (levels->*convert)(value, fromIndex, toIndex);
    };
}

// Returns the area and the width of the largest copies that the entity emits; of itself if it doesn't emit.
std::array<double, 2> largestEmitted(const ElementEntity& entity)
{
    // Area grows with the square of the size factor, width only in proportion. With a factor of 2,
    // an area of 100 and a width of 10 become 400 and 20.
    const EntityEmitter* const emitter = entity.getEntityEmitter().get();
    const double factor = emitter ? emitter->settings.getLargestSizeMult() : 1;
    return {entity.getActualArea() * factor * factor, entity.getWidth() * factor};
}

int slotOf(const std::string& animation)
{
    // An unknown name is only logged here; its slot number still goes back to the caller.
    const int slot = AnimationSlotNames::getAnimNameIndex(animation);
    if (!AnimationSlot::exists(slot))
        logUnknownName("animation", animation);
    return slot;
}

}

// The script function takes an entity's name where `function` takes the entity. For a name that
// gives no entity it returns zeros or false.
template <class Result, class... Arguments>
void ScriptableEntities::bindToEntity(const char* name,
                                      Result (*function)(ElementEntity&, Arguments...))
{
    // The shared pointer keeps the entity alive until `function` returns, even if that removes the
    // entity from the game. Result() is zero, false or an empty string as the type requires, and
    // it also compiles for void.
    bindings->add(name, [this, function](const std::string& entityName, Arguments... arguments) {
        const auto entity = findForScript(entityName);
        return entity ? function(*entity, arguments...) : Result();
    });
}

void ScriptableEntities::registerScriptFunctions(lua_State* state)
{
    using Entity = ElementEntity;
    using Name = const std::string&;
    // This must come first, because the functions below are added through `bindings`. The unary
    // plus before the lambdas turns them into plain function pointers, from which bindToEntity can
    // deduce Result and Arguments; it could not deduce them from a lambda.
    bindings.emplace(state);

    // clang-format off
    bindToEntity("playAnim", +[](Entity& entity, Name animation, double speed, bool loop) {
        entity.playAnim(slotOf(animation), bounded(speed), loop);
    });
    bindToEntity("playAnimBlend",
                 +[](Entity& entity, Name animation, double speed, bool loop, double seconds) {
        entity.playAnimBlend(slotOf(animation), bounded(speed), loop, bounded(seconds));
    });
    bindToEntity("setAnim", +[](Entity& entity, Name animation, double speed, double time, bool loop) {
        entity.setAnim(slotOf(animation), bounded(speed), bounded(time), loop);
    });
    bindToEntity("isAnimDone", +[](Entity& entity) { return entity.isAnimDone(); });

    // Functions that create an entity or take two names are bound as members, since bindToEntity
    // resolves just one name.
    bindings->add("createEntity", *this, &ScriptableEntities::luaCreateEntity);
    bindToEntity("removeEntity", +[](Entity& entity) { entity.removeSelf(); });
    bindings->add("eatEntity", *this, &ScriptableEntities::luaEatEntity);
    bindToEntity("destroyEntity", +[](Entity& entity) { entity.destroySelf(); });
    bindings->add("wouldEat", *this, &ScriptableEntities::luaWouldEat);
    bindings->add("damageEntity", *this, &ScriptableEntities::luaDamageEntity);

    bindToEntity("getLargestEmitted", +[](Entity& entity) { return largestEmitted(entity); });
    // An entity without an emitter is left alone here, and gives false in hasRoomToEmit and
    // emitNow.
    bindToEntity("delayEmitter", +[](Entity& entity, double seconds) {
        if (entity.hasEntityEmitter())
            entity.getEntityEmitter()->delay(bounded(seconds));
    });
    bindToEntity("hasRoomToEmit", +[](Entity& entity) {
        return entity.hasEntityEmitter() && entity.getEntityEmitter()->hasRoom();
    });
    bindToEntity("getRoamingArea", +[](Entity& entity) {
        const auto& roaming = entity.getContVarRandomArea();
        return roaming ? roaming->definedAreaName : std::string();
    });
    bindToEntity("emitNow", +[](Entity& entity) {
        return entity.hasEntityEmitter() && entity.getEntityEmitter()->emitAtOnce();
    });

    bindToEntity("getEntityPos", +[](Entity& entity) { return entity.getPos(); });
    bindToEntity("setEntityPos", +[](Entity& entity, Vector2d pos) {
        // The body and the entity get the same bounded position. Passing the body's own angle back
        // leaves its rotation unchanged; setEntityAngle does the reverse and keeps the body's
        // position.
        entity.setBodyTransform(bounded(pos), entity.getBodyAngle());
        entity.setPos(bounded(pos));
    });
    bindToEntity("getEntityArea", +[](Entity& entity) { return entity.getActualArea(); });
    bindToEntity("getEntityWidth", +[](Entity& entity) { return entity.getWidth(); });
    bindToEntity("getEntityFlipY", +[](Entity& entity) { return entity.getFlipY(); });
    bindToEntity("getEntityAngle", +[](Entity& entity) { return entity.getAngle(); });
    bindToEntity("setEntityAngle", +[](Entity& entity, double degrees) {
        entity.setBodyTransform(entity.getBodyPos(), bounded(degrees));
        entity.setAngle(bounded(degrees));
    });
    bindToEntity("getEntityVel", +[](Entity& entity) { return entity.getVel(); });
    bindToEntity("setEntityVel", +[](Entity& entity, Vector2d vel) { entity.setVel(bounded(vel)); });
    // HUGE_VAL is positive infinity, a time that never runs out.
    bindToEntity("holdCourse", +[](Entity& entity) { entity.setMinTurnTime(HUGE_VAL); });
    // clang-format on

    bindings->add("convertLevelPos", betweenSubLevels(&MultiLevel::convertLevelPoint));
    bindings->add("convertLevelDist", betweenSubLevels(&MultiLevel::convertLevelDistance));
    bindings->add("convertLevelArea", betweenSubLevels(&MultiLevel::convertLevelArea));
    bindings->add("getCurrentLevelName",
                  [] { return currentLevel() ? currentLevel()->getFilename() : std::string(); });
    bindings->add("entityIsAlive",
                  [this](Name name) { // scripts may ask whether there is such a name
                      const auto entity = getEntity(name);
                      // A dead entity stays in the map until it is freed or replaced, so finding
                      // it is not enough.
                      return entity && !entity->isDead();
                  });
    // An absent entity counts as underwater. bindToEntity would return false for it, which is why
    // this function does its own look-up.
    bindings->add("isEntityUnderwater", [this](Name name) {
        const auto entity = findForScript(name);
        return !entity || entity->isUnderwater();
    });
}

void ScriptableEntities::reset()
{
    entities.clear();
    // The player names count as known from the start, so a script may ask for a missing player
    // without a log entry.
    knownNames = {"player_0", "player_1"}; // the second may be missing
    // The next created entity is "cse0" again, which is unambiguous only because the map has been
    // emptied too.
    counter = 0;
}

void ScriptableEntities::addIfRequired(const std::shared_ptr<LevelEntity>& entity)
{
    if (entity && !elementEntityOf(*entity).getScriptableName().empty())
        addEntity(elementEntityOf(entity));
}

void ScriptableEntities::addEntity(const std::shared_ptr<ElementEntity>& entity)
{
    // An earlier owner of the name lives on, but scripts can no longer reach it.
    entities[entity->getScriptableName()] = entity;
    knownNames.insert(entity->getScriptableName());
}

void ScriptableEntities::removeEntitiesBelongingToLevel(const Level* level)
{
    if (!level)
        return;
    // Entries whose entity has been freed can't tell their level and stay; getEntity returns null
    // for them. The removed names remain in knownNames, so later look-ups of them are not logged.
    std::erase_if(entities, [level](const auto& entry) {
        const auto entity = entry.second.lock();
        return entity && entity->getLevel() == level;
    });
}

void ScriptableEntities::switchEntityToNewLevelEntity(
    const ElementEntity& oldEntity, const std::shared_ptr<ElementEntity>& newEntity)
{
    // Erasing comes first because both entities may have the same name: in the other order the new
    // entry would be the one erased. An old entity that was not in the map brings no new one in.
    if (entities.erase(oldEntity.getScriptableName()) > 0)
        addEntity(newEntity);
}

std::shared_ptr<ElementEntity> ScriptableEntities::getEntity(const std::string& name) const
{
    const auto found = entities.find(name);
    return found != entities.end() ? found->second.lock() : nullptr;
}

// All sub-levels are loaded with the level, so the names in them are known from the beginning.
std::shared_ptr<ElementEntity> ScriptableEntities::findForScript(const std::string& name)
{
    // insert reports true only the first time, so a script that asks for "whale" every frame
    // causes one log entry. The tests before it keep names from being recorded while no level is
    // loaded.
    if (currentLevel() && !name.empty() && knownNames.insert(name).second)
        logUnknownName("entity", name);
    return getEntity(name);
}

// Uses up and returns a name even when nothing can be created.
std::string ScriptableEntities::luaCreateEntity(const std::string& definitionName, Vector2d pos,
                                                double angle, Vector2d vel, double area,
                                                double angularVel, int drawPriority,
                                                std::optional<int> transferLevels)
{
    const std::string name = "cse" + std::to_string(counter++);
    // The name is known at once, so a script that goes on to use it after a failed creation gets
    // default results without a log entry.
    knownNames.insert(name);
    Level* const level = currentLevel();
    if (!level || area <= 0)
        return name;
    const auto definition = ElementEntityDefs::instance().getDef(definitionName);
    if (!definition) {
        logUnknownName("definition", definitionName);
        return name;
    }

    const auto entity = definition->cloneEntity();
    entity->initializeAnimatingEntity();
    // Sounds are loaded only if the entity reports that it needs some.
    if (entity->setNeededSounds())
        SoundEffectSystem::instance().loadNeeded();
    entity->setLevel(level);
    entity->setActualArea(std::min(area, largestScriptedArea));
    // Reading the area back gives the display area the capped value too.
    entity->setDisplayArea(entity->getActualArea());
    entity->setTransferLevels(transferLevels.value_or(1));
    entity->setPos(bounded(pos));
    entity->setAngle(bounded(angle));
    entity->setInitialVelX(bounded(vel.x));
    entity->setInitialVelY(bounded(vel.y));
    entity->setInitialAngularVel(bounded(angularVel));
    entity->setDrawPriority(drawPriority);
    // The name has to be set before addEntity, which files the entity under it.
    entity->setScriptableName(name);

    // The map holds only a weak pointer, so the entity outlives this function only through the
    // element engine.
    level->getElementEngine()->addElement(entity, level->getCharacterLayerNum());
    addEntity(entity);
    return name;
}

void ScriptableEntities::luaEatEntity(const std::string& eaterName, const std::string& preyName)
{
    // Both names are looked up before the test, so each unknown one is logged. The comparison
    // keeps an entity from eating itself when a script gives the same name twice.
    const auto eater = findForScript(eaterName);
    const auto prey = findForScript(preyName);
    if (eater && prey && eater != prey)
        eater->eatEntity(prey);
}

bool ScriptableEntities::luaWouldEat(const std::string& eaterName, const std::string& preyName)
{
    const auto eater = findForScript(eaterName);
    const auto prey = findForScript(preyName);
    return eater && prey && eater->wouldEat(*prey);
}

void ScriptableEntities::luaDamageEntity(const std::string& attackerName,
                                         const std::string& victimName)
{
    const auto attacker = findForScript(attackerName);
    const auto victim = findForScript(victimName);
    // Unlike luaEatEntity, this accepts the same entity in both roles.
    if (attacker && victim)
        attacker->damageEntity(*victim);
}
