#pragma once

#include "editor/dialogs/BehaviourWindows.h"
#include "editor/dialogs/ColourPickerWindow.h"
#include "editor/dialogs/ElementWindow.h"
#include "entities/ElementEntity.h"

// The property dialog of a placed entity.
class EntityPropertiesWindow : public ElementWindowOf<ElementEntity> {
public:
    explicit EntityPropertiesWindow(LevelEditor& editor);

    // Sets the record's speed and acceleration to the largest among the entity's own controllers.
    static void getExistingMaxSpeedAccel(const ElementEntity& entity, ContVar& record);

    void updateSelf() override;

private:
    // One optional behaviour. The record stays in the dialog while the box is cleared.
    template <class Dialog, class Record>
    struct Behaviour {
        explicit Behaviour(Window& editor) : dialog(editor) {}

        Dialog dialog;
        Record record;
        bool isOn = false;
        BGUI::Button* editButton = nullptr;
    };

    template <class Dialog, class Record>
    void addBehaviour(Behaviour<Dialog, Record>& behaviour, const char* caption, int y);
    void getElementVars() override;
    void setElementVars(ElementEntity& result) override;

    ColourPickerWindow colourPicker;
    Behaviour<PathFollowWindow, ContVarPathFollow> pathFollow;
    Behaviour<RandomAreaWindow, ContVarRandomArea> randomArea;
    Behaviour<MoveDirectionWindow, ContVarMoveDirection> moveDirection;
    Behaviour<EntityEmitterWindow, EntityEmitter::Settings> emitter;
};
