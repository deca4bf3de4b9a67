#pragma once

#include "core/math/Colour.h"

#include <string>

class SpriteToScreen;

// The play window, as far as levels need it.
class PlaySession {
public:
    // What it draws between the layers of a level.
    virtual void drawTutArrows(const SpriteToScreen& mapping) = 0;
    virtual void drawParticles(const SpriteToScreen& mapping) = 0; // the additive ones last

    // What it knows of the game's own levels, by file name.
    virtual BGUI::Colour getLevelAverageBackgroundColour(const std::string& level) const = 0;
    virtual bool isReallySlowUpdateLevel(const std::string& level) const = 0;
    virtual bool isReallyReallySlowUpdateLevel(const std::string& level) const = 0;

protected:
    ~PlaySession() = default;
};
