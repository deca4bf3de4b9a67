#pragma once

#include "effects/particles/ParticleEngine.h"
#include "gui/GameServices.h"

// The two particle engines above all windows. The window manager uses them while this object lives.
class ScreenParticleEngines final : BGUI::ScreenParticles {
public:
    ScreenParticleEngines() { BGUI::gameServices.particles = this; }
    ~ScreenParticleEngines() { BGUI::gameServices.particles = nullptr; }

private:
    static constexpr int capacity = 600;

    void update() override
    {
        normal.update();
        additive.update();
    }
    void draw() override
    {
        normal.draw(nullptr);
        additive.draw(nullptr);
    }
    ParticleEngine* getParticleEngine() override { return &normal; }
    ParticleEngine* getAdditiveParticleEngine() override { return &additive; }

    ParticleEngine normal{capacity};
    ParticleEngine additive{capacity, true};
};
