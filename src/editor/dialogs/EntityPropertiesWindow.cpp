/*
 * Edits a placed entity through fields that are bound either straight to the edited entity or to
 * working copies of four optional behaviours. `getElementVars` fills the copies from the entity,
 * the check boxes and the Edit dialogs change them, and `setElementVars` builds new objects from
 * them for the result. A behaviour that is switched off reaches the result as null, whatever its
 * copy holds.
 */
#include "editor/dialogs/EntityPropertiesWindow.h"

#include "editor/LevelEditor.h"
#include "entities/control/EntityController.h"

using enum Field::Kind;

EntityPropertiesWindow::EntityPropertiesWindow(LevelEditor& editor)
    : ElementWindowOf(editor, "Entityproperties", "Entity", 260, 600),
      colourPicker(editor),
      pathFollow(editor),
      randomArea(editor),
      moveDirection(editor),
      emitter(editor)
{
    using E = ElementEntity;
    const auto of = [this](auto get, auto set) { return bindTo(edited, get, set); };
    addFields({
        {"Scriptable Name:", text, {20, 45}, of(&E::getScriptableName, &E::setScriptableName)},
        {"FlipY", checkBox, {20, 95}, of(&E::getFlipY, &E::setFlipY)},
        {"Transfer Levels:", integer, {20, 120}, of(&E::getTransferLevels, &E::setTransferLevels)},
        {"Special", integer, {20, 165}, of(&E::getSpecial, &E::setSpecial)},
        {"Initial Velocity X", shortDecimal, {20, 210}, of(&E::getInitialVelX, &E::setInitialVelX)},
        {"Initial Velocity Y", shortDecimal, {20, 255}, of(&E::getInitialVelY, &E::setInitialVelY)},
        {"Initial Angular Velocity",
         shortDecimal,
         {20, 300},
         of(&E::getInitialAngularVel, &E::setInitialAngularVel)},
    });
    // The colour has no field of its own: the picker starts from the entity's colour, and its
    // callback writes the choice straight into `edited`.
    widgets.addButton("Colour", {20, 355}, 70, [this] {
        colourPicker.pick(edited->getColour(), [this](const auto& c) { edited->setColour(c); });
    });
    addSubDialog(colourPicker);

    addBehaviour(pathFollow, "Follow Path", 405);
    addBehaviour(randomArea, "Random Area", 435);
    addBehaviour(moveDirection, "Move Direction", 465);
    addBehaviour(emitter, "Emitter", 505);
}

template <class Dialog, class Record>
void EntityPropertiesWindow::addBehaviour(Behaviour<Dialog, Record>& behaviour, const char* caption,
                                          int y)
{
    addFields({{caption, checkBox, {20, y + 2}, bindTo(behaviour.isOn)}});
    // The callbacks keep a reference to the behaviour, so it has to live as long as the window.
    // The constructor passes members only.
    behaviour.editButton = &widgets.addButton("Edit", {170, y}, 70, [&behaviour] {
        behaviour.dialog.setVars(behaviour.record, [&behaviour](const Record& record) {
            behaviour.record = record;
            return true;
        });
    });
    // The four buttons share the caption "Edit", so each gets a name of its own, such as "Edit
    // Emitter".
    behaviour.editButton->setName(std::string("Edit ") + caption);
    addSubDialog(behaviour.dialog);
}

// The two maxima are independent: controllers with speeds 2 and 5 and accelerations 3 and 1 give 5
// and 3. Without controllers both values end as 0.
void EntityPropertiesWindow::getExistingMaxSpeedAccel(const ElementEntity& entity, ContVar& record)
{
    record.maxSpeed = 0;
    record.accel = 0;
    for (int i = 0; i < entity.getNumControllers(); ++i) {
        record.maxSpeed = std::max(record.maxSpeed, entity.getController(i)->getMaxSpeed());
        record.accel = std::max(record.accel, entity.getController(i)->getAccel());
    }
}

void EntityPropertiesWindow::getElementVars()
{
    // The record is copied, so edits in the window don't reach the entity's own object. A
    // behaviour that the entity lacks starts from a default record with the speeds of its present
    // controllers, ready for when the box is ticked.
    const auto take = [this]<class Record>(auto& behaviour, const std::shared_ptr<Record>& own) {
        behaviour.isOn = own != nullptr;
        behaviour.record = own ? *own : Record();
        if (!own)
            getExistingMaxSpeedAccel(*edited, behaviour.record);
    };
    take(pathFollow, edited->getContVarPathFollow());
    take(randomArea, edited->getContVarRandomArea());
    take(moveDirection, edited->getContVarMoveDirection());

    emitter.isOn = edited->hasEntityEmitter();
    emitter.record =
        emitter.isOn ? edited->getEntityEmitter()->settings : EntityEmitter::Settings();
}

void EntityPropertiesWindow::setElementVars(ElementEntity& result)
{
    if (colourPicker.isVisible()) // it covers "Ok", so this only reaches the preview
        result.setColour(colourPicker.getColour());

    // Each call makes a new copy, so the entity never shares a record with the window. `decltype`
    // of the member gives its declared type, without the const of the parameter.
    const auto recordOf = [](const auto& behaviour) {
        using Record = decltype(behaviour.record);
        return behaviour.isOn ? std::make_shared<Record>(behaviour.record) : nullptr;
    };
    result.setContVarPathFollow(recordOf(pathFollow));
    result.setContVarRandomArea(recordOf(randomArea));
    result.setContVarMoveDirection(recordOf(moveDirection));

    // The new emitter has to be in place before its settings can be written through `result`. Only
    // the settings carry over from the window.
    result.setEntityEmitter(emitter.isOn ? std::make_shared<EntityEmitter>() : nullptr);
    if (emitter.isOn)
        result.getEntityEmitter()->settings = emitter.record;
}

void EntityPropertiesWindow::updateSelf()
{
    ElementWindowOf::updateSelf();
    // The button pointers are null until `addBehaviour` has run, so a new behaviour must be added
    // in the constructor before it is used here.
    pathFollow.editButton->setDisabled(!pathFollow.isOn);
    randomArea.editButton->setDisabled(!randomArea.isOn);
    moveDirection.editButton->setDisabled(!moveDirection.isOn);
    emitter.editButton->setDisabled(!emitter.isOn);
}
