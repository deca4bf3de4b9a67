#pragma once

#include "core/math/Vector2d.h"

#include <optional>

class ElementEntity;
class SpriteCamera;

// The on-screen controls and the views of the play window, as the player's controller needs them.
// Everything else that controllers ask of play comes through EntityHost.
class PlayerControls {
public:
    virtual BGUI::Vector2d getJoystickPos() const = 0; // y downward; length 1 at the rim
    virtual bool isBoostButtonDown() const = 0;

    virtual const SpriteCamera* getPlayerCamera(const ElementEntity& player) const = 0;

    // Converts the point of a touch to pixels of that player's view. On a split screen a touch
    // belongs to the half in which it started: it never leaves that half, and gives the other
    // player nothing.
    virtual std::optional<BGUI::Vector2d> toPlayerView(const ElementEntity& player,
                                                       const BGUI::Vector2d& start,
                                                       const BGUI::Vector2d& point) const = 0;

    // Each adds one game step to the time for which the device has been steering.
    virtual void addUsingMouseTime() = 0;
    virtual void addUsingKeyboardTime() = 0;
    virtual void addUsingGamepadTime() = 0;

protected:
    ~PlayerControls() = default;
};

// Set while there is a play window.
inline PlayerControls* playerControls = nullptr;
