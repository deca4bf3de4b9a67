#pragma once

#include "editor/forms/RecordWindow.h"
#include "entities/EntityEmitter.h"
#include "entities/control/ControllerRecords.h"

// The dialogs for the four behaviours that a level can give to one placed entity.

struct MoveDirectionWindow : RecordWindow<ContVarMoveDirection> {
    explicit MoveDirectionWindow(Window& parent);
};

struct PathFollowWindow : RecordWindow<ContVarPathFollow> {
    explicit PathFollowWindow(Window& parent);
};

struct RandomAreaWindow : RecordWindow<ContVarRandomArea> {
    explicit RandomAreaWindow(Window& parent);
};

struct EntityEmitterWindow : RecordWindow<EntityEmitter::Settings> {
    explicit EntityEmitterWindow(Window& parent);
};
