#pragma once

#include "core/math/Vector2d.h"
#include "gui/input/DEvent.h"

#include <cstdint>
#include <optional>

// The one finger that holds an on-screen control, from its first touch until it is lifted.
class HeldTouch {
public:
    // Returns whether the event belongs to this finger. While none is held, a touch that begins
    // takes hold if `mayBegin` is set.
    bool follow(const BGUI::DEvent& event, bool mayBegin)
    {
        if (event.type != BGUI::DEvent::touched)
            return false;
        if (key ? *key != event.touchKey : event.touchPhase != BGUI::DEvent::touchBegan)
            return false;
        if (event.touchPhase == BGUI::DEvent::touchBegan && !mayBegin)
            return false;

        key = event.touchKey;
        if (event.touchPhase == BGUI::DEvent::touchEnded)
            letGo();
        pos = {static_cast<double>(event.touchX), static_cast<double>(event.touchY)};
        return true;
    }

    void letGo() { key.reset(); }
    const std::optional<std::int64_t>& getKey() const { return key; }
    bool isHeld() const { return key.has_value(); }
    const BGUI::Vector2d& getPos() const { return pos; } // the last one, in screen pixels

private:
    std::optional<std::int64_t> key; // of the touch tracker
    BGUI::Vector2d pos;
};
