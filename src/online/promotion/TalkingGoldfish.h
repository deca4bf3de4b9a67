#pragma once

#include "core/math/Vector2d.h"

#include <memory>

namespace BGUI {
class Window;
}
class ElementEntity;

// The goldfish of the promotion screen, which bobs, looks around and makes noises. Without its
// definition, or before `load`, it shows nothing and is silent.
class TalkingGoldfish {
public:
    void load();
    void unload() { creature.reset(); }

    void speak();
    void update();
    void draw(const BGUI::Window& screen) const;

private:
    void lookAround();
    void bob();

    std::shared_ptr<ElementEntity> creature;

    BGUI::Vector2d lookTarget;
    double lookTime = 0; // seconds
    double lookInterval = 2;

    double bobOffset = 0; // pixels of the design
    double bobSpeed = 0;
    bool bobRising = true; // it is pushed towards larger offsets
};
