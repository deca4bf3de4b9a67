/*
 * Registers console commands by name and ties them to code that reads or changes the level in the
 * editor. Edits of selected elements meet in changeElements, which checks that the selection may
 * be changed and then runs one command on the editor's history; changeEntities and changeColours
 * pick the kinds of element that an edit fits. Ordering by area runs a command of its own after
 * the same check. The commands by entity type use neither selection nor history and change
 * entities directly. Reports and paths leave line by line through print.
 */
#include "editor/LevelEditorScripts.h"

#include "core/math/RandomNumbers.h"
#include "editor/LevelEditor.h"
#include "editor/LevelReports.h"
#include "editor/commands/PriorityCommands.h"
#include "editor/dialogs/EntityPropertiesWindow.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "host/Log.h"
#include "scripting/ConsolePrompt.h"
#include "world/ElementEngine.h"
#include "world/MultiLevel.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementPath.h"

using BGUI::Colour;
using BGUI::randomDouble;

namespace {

void print(const std::vector<std::string>& report)
{
    // The cast gives null if there is no console or it is of another kind; the entries then go to
    // the log alone.
    auto* console = dynamic_cast<BGUI::ConsolePrompt*>(BGUI::gameServices.console);
    for (const std::string& entry : report) {
        host::log(host::LogPriority::info, "editor", entry);
        if (console)
            console->addOldLines(entry);
    }
}

// These two leave the entity as it is if it would get a size that it can't have.
void setWidth(ElementEntity& entity, double width)
{
    if (!isUsableSize(width))
        return;
    entity.setWidth(width);
    // The area is derived from the new width, so it has to follow setWidth; calcOtherVars comes
    // last, when both are settled.
    entity.setAreaFromWidth();
    entity.calcOtherVars();
}

void setArea(ElementEntity& entity, double area)
{
    // Written as !(area > 0) so that NaN is refused too, and so that areaToWidth is not asked
    // about zero or a negative area.
    if (!(area > 0) || !isUsableSize(entity.areaToWidth(area)))
        return;
    entity.setActualArea(area);
    entity.setDisplayArea(area);
    entity.calcOtherVars();
}

void setMaxSpeedAccelToDefaults(ElementEntity& entity)
{
    // The two records are tested separately, because an entity may have either, both or neither.
    if (const auto record = entity.getContVarMoveDirection())
        EntityPropertiesWindow::getExistingMaxSpeedAccel(entity, *record);
    if (const auto record = entity.getContVarPathFollow())
        EntityPropertiesWindow::getExistingMaxSpeedAccel(entity, *record);
}

float randomChannel(double from, double to)
{
    // The limits may lie outside 0 to 1, since the drawn value is clamped and not the range: a
    // draw of -0.3 becomes 0 and one of 1.4 becomes 1. NaN fails the comparison and also becomes
    // 0.
    const double value = randomDouble(from, to);
    return value > 0 ? float(std::min(value, 1.0)) : 0;
}

}

// The bound functions keep this pointer and use the editor through it, so the object must not
// move, and the editor must outlive it, as long as commands can be called.
LevelEditorScripts::LevelEditorScripts(LevelEditor& editor) : editor(editor)
{
    bindValues();
    bindSizes();
    bindOthers();
}

void LevelEditorScripts::bindValues()
{
    bindings.add("setTransferLevel", [this](int moves) {
        changeEntities([=](ElementEntity& entity) { entity.setTransferLevels(moves); });
    });
    bindings.add("setSpecial", [this](int special) {
        changeEntities([=](ElementEntity& entity) { entity.setSpecial(special); });
    });
    bindings.add("setMaxSpeedAccelToDefaults",
                 [this] { changeEntities(setMaxSpeedAccelToDefaults); });
    bindings.add("randomizeColour",
                 [this](double r1, double r2, double g1, double g2, double b1, double b2) {
                     // Runs once per element, so the elements of a selection get different
                     // colours. The old opacity is kept; randomizeOpacity is the counterpart that
                     // keeps the colour.
                     changeColours([=](const Colour& old) {
                         return Colour{randomChannel(r1, r2), randomChannel(g1, g2),
                                       randomChannel(b1, b2), old.a};
                     });
                 });
    bindings.add("randomizeOpacity", [this](double from, double to) {
        changeColours([=](const Colour& old) {
            return Colour(old.r, old.g, old.b, randomChannel(from, to));
        });
    });
    bindings.add("randomizeInitAngVel", [this](double range) {
        changeEntities([=](ElementEntity& entity) {
            // The range is the whole span around zero: 4 draws from -2 to 2.
            entity.setInitialAngularVel(randomDouble(-range / 2, range / 2));
        });
    });
}

void LevelEditorScripts::bindSizes()
{
    bindings.add("setToAverageWidth", *this, &LevelEditorScripts::setToAverageWidth);
    bindings.add("getSelectedArea",
                 [this] { return askLastEntity(&ElementEntity::getActualArea); });
    bindings.add("getSelectedWidth", [this] { return askLastEntity(&ElementEntity::getWidth); });
    bindings.add("setSelectedArea", [this](double area) {
        changeEntities([=](ElementEntity& entity) { setArea(entity, area); });
    });
    bindings.add("setSelectedWidth", [this](double width) {
        changeEntities([=](ElementEntity& entity) { setWidth(entity, width); });
    });
    bindings.add("scaleIndividualSizes", [this](double factor) {
        // Scales from the entity's own width, so proportions within the selection stay: widths 10
        // and 30 with factor 2 become 20 and 60.
        changeEntities(
            [=](ElementEntity& entity) { setWidth(entity, factor * entity.getWidth()); });
    });
    bindings.add("setEntityTypeToArea", [this](const std::string& name, double area) {
        changeEntitiesOfType(name, [=](ElementEntity& entity) { setArea(entity, area); });
    });
    bindings.add("setEntityTypeToWidth", [this](const std::string& name, double width) {
        changeEntitiesOfType(name, [=](ElementEntity& entity) { setWidth(entity, width); });
    });
}

void LevelEditorScripts::bindOthers()
{
    bindings.add("convertLevelDistanceIndex", [this](double distance, int from, int to) {
        const MultiLevel* multiLevel = editor.getMultiLevel();
        return multiLevel ? multiLevel->convertLevelDistance(distance, from, to) : 0;
    });
    bindings.add("setSelectedPrioritySmallToLarge", [this] { orderSelectedPriority(true); });
    bindings.add("setSelectedPriorityLargeToSmall", [this] { orderSelectedPriority(false); });
    bindings.add("getNumSelected", [this] { return editor.getSelection().size(); });
    bindings.add("resaveAllLevels", [] { print(resaveAllLevels()); });
    bindings.add("listEntityUseFrequency", [] { print(listEntityUseFrequency()); });
    bindings.add("listEntityUseSize", [] { print(listEntityUseSize()); });
    bindings.add("outputPath", *this, &LevelEditorScripts::outputPath);
}

bool LevelEditorScripts::canUseSelection() const
{
    return editor.isSelectToolCurrent() && editor.getSelectedLayer() >= 0;
}

// An open dialog edits a copy of its element, which must still be there when the user presses "Ok".
bool LevelEditorScripts::canChangeSelection() const
{
    return canUseSelection() && !editor.anySubwindowsOpen();
}

void LevelEditorScripts::changeElements(const CommandChangeElements::Edit& edit)
{
    // A refused change does nothing at all, and adds nothing to the history.
    if (canChangeSelection())
        editor.getCommandHistory().run<CommandChangeElements>(editor, editor.getSelection(), edit);
}

void LevelEditorScripts::changeEntities(const EntityEdit& edit)
{
    // The lambda holds edit by reference, so it may be called only until this method returns.
    // Elements that aren't entities pass through unchanged.
    changeElements([&](Element& copy) {
        if (ElementEntity* entity = elementEntityOf(&copy))
            edit(*entity);
    });
}

void LevelEditorScripts::changeColours(const std::function<Colour(const Colour&)>& change)
{
    changeElements([&](Element& copy) {
        if (ElementEntity* entity = elementEntityOf(&copy))
            entity->setColour(change(entity->getColour()));
        else if (auto* decoration = dynamic_cast<ElementDecoration*>(&copy))
            decoration->setColour(change(decoration->getColour()));
    });
}

// In place, and in every layer.
void LevelEditorScripts::changeEntitiesOfType(const std::string& name, const EntityEdit& edit)
{
    // An unknown name is only logged. The search below still runs, as it compares the names that
    // the entities carry.
    if (!ElementEntityDefs::instance().getDef(name))
        logUnknownName("definition", name);

    // Stays empty without a level or while a dialog is open, which turns the loop below into a
    // no-op.
    ElementEngine::Elements all;
    if (editor.getLevel() && !editor.anySubwindowsOpen())
        editor.getElementEngine()->getAllEntities(all);

    for (const std::shared_ptr<Element>& element : all) {
        // Dereferenced without a test, which relies on getAllEntities to deliver nothing but
        // entities.
        ElementEntity& entity = *elementEntityOf(element.get());
        if (entity.getName() != name)
            continue;
        edit(entity);
        // Has to follow the edit, so that the entity is placed by its new size. No command records
        // this change, hence the explicit markChanged.
        entity.putInRightQuad();
        editor.markChanged();
    }
}

double LevelEditorScripts::askLastEntity(double (ElementEntity::*get)() const) const
{
    // Later entities overwrite the answer, so the last one in selection order wins. It is 0 if no
    // entity is selected or the selection can't be used.
    double answer = 0;
    for (const ElementLayerPair& pair : editor.getSelection())
        if (const ElementEntity* entity = elementEntityOf(pair.element.get()))
            answer = (entity->*get)();
    return canUseSelection() ? answer : 0;
}

void LevelEditorScripts::setToAverageWidth()
{
    // The mean covers all selected elements, also those of kinds that aren't resized below.
    // Dividing inside the loop means that an empty selection never divides by zero. Widths 10, 20
    // and 60 give 30.
    double mean = 0;
    for (const ElementLayerPair& pair : editor.getSelection())
        mean += pair.element->getWidth() / double(editor.getSelection().size());

    changeElements([mean](Element& copy) {
        if (ElementEntity* entity = elementEntityOf(&copy)) {
            setWidth(*entity, mean);
        } else if (auto* decoration = dynamic_cast<ElementDecoration*>(&copy)) {
            decoration->setWidth(mean);
            decoration->calcOtherVars();
        }
    });
}

void LevelEditorScripts::orderSelectedPriority(bool smallToLarge)
{
    // A copy, because it is filtered and sorted below while the editor's selection must stay as it
    // is.
    Selection entities = editor.getSelection();
    const auto isElsewhere = [&](const auto& pair) {
        return pair.layer != editor.getSelectedLayer();
    };
    // Tested before the filter, so even an element that isn't an entity stops the command if it
    // lies in another layer.
    if (!canChangeSelection() || std::ranges::any_of(entities, isElsewhere))
        return;

    // From here on asEntity can't give null, which the sort relies on.
    std::erase_if(entities, [](const auto& pair) { return !pair.element->asEntity(); });
    if (entities.size() < 2)
        return;

    std::ranges::sort(entities, {}, [=](const ElementLayerPair& pair) {
        const double area = pair.element->asEntity()->getActualArea();
        // Negating the area, instead of reversing the sort, keeps entities of equal area in rising
        // draw priority both ways. Areas 5, 9, 5 with priorities 3, 1, 2 come out as priorities 2,
        // 3, 1 from small to large, and as 1, 2, 3 from large to small.
        return std::pair(smallToLarge ? area : -area, pair.element->getDrawPriority());
    });
    editor.getCommandHistory().run<CommandOrderElements>(editor, entities);
}

void LevelEditorScripts::outputPath() const
{
    if (!canUseSelection())
        return;
    for (const ElementLayerPair& pair : editor.getSelection())
        if (const auto* path = dynamic_cast<const ElementPath*>(pair.element.get()))
            print({path->getPathString()});
}
