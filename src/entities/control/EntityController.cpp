/*
 * Runs the part that behaviours share: when one looks for targets, how far it reaches and which
 * elements it accepts. An update sets the mode, counts time and calls updateSelf when a random
 * period is over. Candidates go through affectElement, which leaves entities to the rules in
 * affectEntity and judges walls by whether they collide. The entity must be set before a candidate
 * is tested.
 */
#include "entities/control/EntityController.h"

#include "core/files/XmlElement.h"
#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "world/Level.h"
#include "world/elements/ElementWall.h"

void AffectEntity::readXML(bool timeAttack, const BGUI::XmlElement& element)
{
    element.queryBoolAttribute("all", all);
    Level::queryStringAttribute(timeAttack, element, "entitydef", categoryName);

    // The present condition goes in as the default name. An unknown name becomes none, for which
    // conditionMet returns false.
    std::string conditionName = Condition::intToStringCondition(condition);
    Level::queryStringAttribute(timeAttack, element, "condition", conditionName);
    condition = Condition::stringToIntCondition(conditionName);
}

EntityController::EntityController(double defaultPriority, double defaultAffectDist)
    : priority(defaultPriority),
      firstPriority(defaultPriority),
      affectDist(defaultAffectDist),
      firstAffectDist(defaultAffectDist)
{}

LevelEntity* EntityController::getEntity() const
{
    return entity;
}

void EntityController::update(bool entityInFirstMode, const EntityController* active)
{
    // Set before the early return, since getEffectiveAffectDistance depends on it even when the
    // search is skipped.
    firstMode = entityInFirstMode;
    if (firstMode && !first && firstPriority <= 0)
        return;

    timeSinceUpdate += BGUI::Timer::dt;
    if (timeSinceUpdate < updatePeriod)
        return;

    // The excess is dropped: with a period of 0.25 and steps of 0.1, the search runs at 0.3 and
    // counting starts again from 0.
    timeSinceUpdate = 0;
    calcNewUpdatePeriod();
    updateSelf(active);
}

void EntityController::setUpdatePeriodBounds(double minimum, double maximum)
{
    minUpdatePeriod = minimum;
    maxUpdatePeriod = maximum;
    calcNewUpdatePeriod();
    // Makes the search due at the next counted update, so it has to follow the drawing of the new
    // period.
    timeSinceUpdate = updatePeriod;
}

// The random period spreads the searches of many creatures over the frames.
void EntityController::calcNewUpdatePeriod()
{
    updatePeriod = BGUI::randomDouble(minUpdatePeriod, maxUpdatePeriod);
}

void EntityController::setCurrentAffectDist(bool on, double distance)
{
    useCurrentAffectDist = on;
    currentAffectDist = distance;
}

double EntityController::getEffectiveAffectDistance(const EntityController* active) const
{
    // The first mode overrides even the distance set for the active controller.
    if (firstMode)
        return firstAffectDist;
    return active == this && useCurrentAffectDist ? currentAffectDist : affectDist;
}

void EntityController::addAffectEntity(const std::string& name, int condition)
{
    addAffectEntity(AffectEntity{{.categoryName = name, .condition = condition}, true});
}

void EntityController::addDontAffectEntity(const std::string& name, int condition)
{
    addAffectEntity(AffectEntity{{.categoryName = name, .condition = condition}, false});
}

void EntityController::addAffectEntityAll(int condition)
{
    addAffectEntity(AffectEntity{{.all = true, .condition = condition}, true});
}

void EntityController::addDontAffectEntityAll(int condition)
{
    addAffectEntity(AffectEntity{{.all = true, .condition = condition}, false});
}

void EntityController::setAICategoriesFromStrings()
{
    for (AffectEntity& rule : targetRules)
        rule.setAICategoryFromString();
}

bool EntityController::affectEntity(LevelEntity& candidate)
{
    const ElementEntity& other = elementEntityOf(candidate);
    if (entity->ignoresSmallStatic(other))
        return false;

    // The first matching rule decides, so an exception has to stand before the general rule it
    // limits. Without a match the candidate is refused.
    for (const AffectEntity& rule : targetRules) {
        if (rule.matches(other.getAICategory(), entity->getActualArea(), other.getActualArea()))
            return rule.affect;
    }
    return false;
}

bool EntityController::affectElement(Element& candidate)
{
    if (LevelEntity* const other = candidate.asEntity())
        return affectEntity(*other);
    // The type test must come first, as it makes the cast valid.
    return candidate.getElementType() == ElementType::wall &&
           static_cast<const ElementWall&>(candidate).shouldCollideEntity(*entity);
}
