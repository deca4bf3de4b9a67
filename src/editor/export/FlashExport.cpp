/*
 * Builds the Flash XML form of entity definitions and of the controllers that steer entities. One
 * entry point goes through the definitions, has small helpers fill one element for each, and saves
 * the result as a file. The other fills an element that its caller owns and will place. Both
 * consult the same adjustment tables, which replace values for certain levels and entities or
 * change how names are written. Attributes and children are added in call order, so moving a call
 * changes the layout of the output.
 */
#include "editor/export/FlashExport.h"

#include "audio/SoundEffectSystem.h"
#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "core/files/XmlElement.h"
#include "core/math/Numbers.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "entities/look/VisualRepSprites.h"
#include "world/Level.h"
#include "world/physics/ShapeDefs.h"

using BGUI::XmlElement;

namespace {

// With a pattern "bug*", both "bug" and "bugRed" match, because the rest may be empty. A "*" alone
// matches every name, and a "*" anywhere but at the end is an ordinary character.
bool matches(std::string_view pattern, std::string_view name)
{
    return pattern.ends_with('*') ? name.starts_with(pattern.substr(0, pattern.size() - 1))
                                  : name == pattern;
}

// Only the exact name is replaced, so "goo2" would stay as it is. Controller rules pass through
// here before the level's renames, whose patterns therefore have to match "zodided" and not "goo".
std::string exportedName(const std::string& target)
{
    return target == "goo" ? "zodided" : target;
}

// ---- Definitions

void writeReactShape(const std::string& name, XmlElement& element, const FlashAdjustments& adjust)
{
    // The return leaves at the first row with a matching pattern, so a special case has to stand
    // above a broader one. A name without a match gets no attribute.
    for (const auto& [shape, patterns] : adjust.reactShapes)
        if (std::ranges::any_of(patterns, [&](const auto& p) { return matches(p, name); }))
            return element.setAttribute("reactshape", shape);
}

void writeImage(const ElementEntity& definition, XmlElement& element)
{
    // The cast gives null both for a missing representation and for one of another class. In
    // either case, as when the representation has no first sprite, the definition's own sprite is
    // used.
    auto* rep = dynamic_cast<VisualRepSprites*>(definition.getVisualRep(0));
    const BGUI::Sprite* sprite =
        rep && rep->getSprite(0) ? rep->getSprite(0) : definition.getSprite();
    const CellOrAnimation shown = sprite ? sprite->getCellOrAnimation() : CellOrAnimation();
    // Whatever is neither an animation nor a cell pair writes no attribute at all.
    if (shown.getType() == CellOrAnimation::animationDef)
        element.setAttribute("animationdef", shown.getAnimationDefName());
    else if (shown.getType() == CellOrAnimation::cellPair)
        element.setAttribute("imagemap", shown.getCellPairName());
}

void writeSounds(const ElementEntity& definition, XmlElement& element)
{
    const SoundEffectSystem& system = SoundEffectSystem::instance();
    const std::pair<const char*, std::string> sounds[] = {
        {"eatensound", system.getSoundEffectName(definition.getEatenSound())},
        {"attacksound", system.getSoundEffectName(definition.getAttackSound())},
        {"damagesound", system.getSoundEffectName(definition.getDamageSound())},
        {"loopsound", system.getSoundEffectLoopName(definition.getLoopSound())},
        {"firstLoopSound", system.getSoundEffectLoopName(definition.getFirstLoopSound())},
    };
    // A sound without a name is left out, instead of being written as an empty attribute.
    for (const auto& [attribute, name] : sounds)
        if (!name.empty())
            element.setAttribute(attribute, name);
}

void writeReactions(const ElementEntity& definition, XmlElement& element,
                    const FlashAdjustments::RenamedReaction& renamed)
{
    // The effect's number is the index into this list, so the names have to follow the order of
    // the enumerators, and a new effect needs a name here.
    constexpr const char* effectNames[] = {"none",   "slide",       "eat",
                                           "damage", "destroyself", "damagedestroyself"};
    const auto write = [&](const std::string& target, int condition,
                           EntityReaction::EFFECT effect) {
        XmlElement reaction("reaction");
        reaction.setAttribute("entitydef", target);
        if (condition != Condition::all)
            reaction.setAttribute("condition", Condition::intToStringCondition(condition));
        reaction.setAttribute("effect", effectNames[effect]);
        element.insertEndChild(reaction);
    };

    const auto& rules = definition.getEntityReactions().getRules(ContactKind::body);
    for (const EntityReaction& rule : rules) {
        // This compares the name as the game has it, before exportedName, so a row for goo has to
        // say "goo" here. A renamed target skips exportedName altogether.
        const bool isRenamed =
            definition.getName() == renamed.definition && rule.categoryName == renamed.target;
        const std::string target = isRenamed ? renamed.writtenAs : exportedName(rule.categoryName);
        // A rule for everything is written as "default", whatever name was worked out for it.
        write(rule.all ? "default" : target, rule.condition, rule.effect);
    }
    // Without a rule for everything, a definition that has no static body gets a closing "default"
    // reaction that slides. A single rule to eat "bug", for example, yields two elements: eat for
    // "bug", then slide for "default".
    if (std::ranges::none_of(rules, &EntityReaction::all) && !definition.getStaticBody())
        write("default", Condition::all, EntityReaction::slide);
}

XmlElement writeDefinition(const ElementEntity& definition, const FlashAdjustments& adjustments)
{
    XmlElement element("entitydef");
    element.setAttribute("name", definition.getName());
    element.setAttribute("displayname", definition.getDisplayName());
    // The fraction is cut off, not rounded: 2.9 becomes 2.
    element.setAttribute("maxangularvel", BGUI::truncateToInt(definition.getMaxAngularVel()));
    element.setBoolAttribute("smoothturn", definition.getSmoothTurn());
    if (definition.getMoveToTurn()) {
        element.setBoolAttribute("movetoturn", true);
        element.setDoubleAttribute("turnradius", definition.getTurnRadius());
    }
    writeReactShape(definition.getName(), element, adjustments);
    writeImage(definition, element);
    element.setBoolAttribute("directedtravel", definition.getDirectedTravel());
    element.setBoolAttribute("movetoturn", definition.getMoveToTurn()); // keeps an earlier place
    element.setDoubleAttribute("aspectratio", definition.getAspectRatio());
    element.setDoubleAttribute("areacoverage", definition.getAreaCoverage());
    writeSounds(definition, element);

    const BGUI::Colour& colour = definition.getEffectColour();
    element.setDoubleAttribute("effectr", colour.r);
    element.setDoubleAttribute("effectg", colour.g);
    element.setDoubleAttribute("effectb", colour.b);
    element.setDoubleAttribute("effecta", colour.a);

    XmlElement shapes("intersectionshapes");
    definition.getCollisionShapes().writeFlashXML(shapes);
    element.insertEndChild(shapes);
    writeReactions(definition, element, adjustments.renamedReaction);
    return element;
}

// ---- Controllers

// Returns nothing if the rule for that target is left out.
std::optional<std::string> renameTarget(std::string target, const std::string& levelName,
                                        const FlashAdjustments& adjustments)
{
    // The level name has to be equal to the row's, without patterns. A level without a table keeps
    // its targets unchanged.
    const auto table =
        std::ranges::find(adjustments.renames, levelName, &FlashAdjustments::LevelRenames::level);
    if (table == adjustments.renames.end())
        return target;

    // Take the rows "a" to "b" and "b" to "c", and the target "a". Chained, the second row sees
    // "b" and the result is "c"; otherwise the loop stops at "b". The order of the rows matters in
    // both cases.
    for (const auto& [pattern, writtenAs] : table->renames) {
        if (!matches(pattern, target))
            continue;
        // In a chained table this can also drop a target that an earlier row has just renamed.
        if (writtenAs.empty())
            return std::nullopt;
        target = writtenAs;
        if (!table->areChained)
            break;
    }
    return target;
}

// A rule for everything has no target name, so renames can neither change it nor leave it out. For
// other rules, an empty result from renameTarget skips the whole child. Unlike a reaction, a child
// carries its condition even if that is Condition::all.
void writeFlashAffectEntitiesXML(const std::vector<AffectEntity>& rules, XmlElement& element,
                                 const std::string& levelName, const FlashAdjustments& adjustments)
{
    for (const AffectEntity& rule : rules) {
        XmlElement child(rule.affect ? "affect" : "dontaffect");
        if (rule.all)
            child.setBoolAttribute("all", true);
        else if (const auto name =
                     renameTarget(exportedName(rule.categoryName), levelName, adjustments))
            child.setAttribute("entitydef", *name);
        else
            continue;
        child.setAttribute("condition", Condition::intToStringCondition(rule.condition));
        element.insertEndChild(child);
    }
}

}

// Every definition whose name begins with "goo" is skipped, not just "goo" itself. The result is
// that of saving the file.
bool writeIntersectionsFlashXML(const ElementEntityDefs& definitions,
                                const FlashAdjustments& adjustments)
{
    XmlElement root("entitydefs");
    for (const auto& [name, definition] : definitions.getDefs())
        if (!name.starts_with("goo"))
            root.insertEndChild(writeDefinition(*definition, adjustments));

    BGUI::XmlDocument document;
    document.setRoot(root);
    return document.saveFile(BGUI::Pathnames::instance().getEditableAssets() +
                             "flashlevels/entitydefs.xml");
}

// The controller must belong to an entity, because its pointer is dereferenced without a test.
void writeFlashNormalXML(const EntityController& controller, XmlElement& element,
                         const Level& level, const FlashAdjustments& adjustments)
{
    const ElementEntity& entity = elementEntityOf(*controller.getEntity());
    // Serves both tables, since the rows of each have a member "of". A row without a type fits
    // every controller of that entity, so a row for one type has to come before it. The pointer
    // returned leads into the adjustments and is null if no row fits.
    const auto findRow = [&](const auto& table) {
        const auto row = std::ranges::find_if(table, [&](const auto& candidate) {
            return candidate.of.level == level.getFilename() &&
                   candidate.of.entity == entity.getName() &&
                   (!candidate.of.type || candidate.of.type == controller.getType());
        });
        return row != table.end() ? &*row : nullptr;
    };

    // A row replaces speed and acceleration together; it can't change one and keep the other.
    const auto* fixed = findRow(adjustments.speeds);
    const double speed = fixed ? fixed->speed : controller.getMaxSpeed();
    const double accel = fixed ? fixed->accel : controller.getAccel();
    element.setDoubleAttribute("updateperiod", controller.getUpdatePeriod());
    // Speeds count in widths of the entity, also those from the table. A speed of 2 for an entity
    // 30 wide is written as 60.
    element.setDoubleAttribute("speed", speed * entity.getWidth());
    element.setDoubleAttribute("accel", accel * entity.getWidth());
    element.setDoubleAttribute("affectdist", controller.getAffectDist());
    element.setDoubleAttribute("firstaffectdist", controller.getFirstAffectDist());
    element.setDoubleAttribute("priority", controller.getNormalPriority());
    element.setDoubleAttribute("firstpriority", controller.getFirstPriority());

    // This is a copy, so the extra targets never reach the controller itself. They go at the end
    // and then pass through the same renaming as the others.
    std::vector<AffectEntity> rules = controller.getTargetRules();
    if (const auto* extra = findRow(adjustments.extraRules))
        for (const std::string& target : extra->targets)
            rules.push_back({{.categoryName = target}, extra->affect});
    writeFlashAffectEntitiesXML(rules, element, level.getFilename(), adjustments);
}
