#pragma once

#include "effects/PlayView.h"
#include "effects/Swimmer.h"
#include "effects/water/WaveEngine.h"
#include "graphics/SpriteToScreen.h"
#include "profile/Options.h"
#include "support/GameStep.h"
#include "support/Stage.h"
#include "world/ElementEngine.h"

#include <gtest/gtest.h>

#include <vector>

// An entity whose every answer is a field.
struct Diver : Swimmer {
    BGUI::Vector2d getPos() const override { return pos; }
    BGUI::Vector2d getVel() const override { return vel; }
    double getActualArea() const override { return area; }
    bool isUnderwater() const override { return pos.y > 0; }
    Level* getLevel() const override { return level; }
    BGUI::Matrix2d getEntityTransform() const override { return {2, 0, pos.x, 0, 2, pos.y}; }
    int getNaturalWidth() const override { return 100; }
    SkeletonState* getSkeletonState() const override { return nullptr; }
    void getVolumePanSplash(float& volume, float&) const override { volume = loudness; }

    BGUI::Vector2d pos;
    BGUI::Vector2d vel;
    double area = 10'000;
    float loudness = 1; // less if it is far from the players
    Level* level = nullptr;
};

// A screen of 800 x 600 with the game's pictures and sounds, and a play window with one camera.
class EffectsTest : public testing::Test, PlayView {
protected:
    static constexpr int width = 800;
    static constexpr int height = 600;

    EffectsTest()
    {
        playView = this;
        stage.headless.paints = false; // most of these tests look at the vertices only
        Options::instance().setGameWidth(width);
        Options::instance().setGameHeight(height);
    }
    ~EffectsTest() override
    {
        playView = nullptr;
        stage.headless.paints = true;
        water.clearPools();
    }

    // Plain water, 10,000 units wide, with its surface at y = 0. Its span is 1400 units wide.
    static WavePoolSettings sea()
    {
        return {.topLeft = {-5000, 0},
                .bottomRight = {5000, 2000},
                .screenWidth = width,
                .screenHeight = height,
                .maxZoomOut = 1};
    }

    // Adds an active pool whose columns are not used, so that its surface is flat everywhere.
    WavePool& addStillPool(double left = -5000, double right = 5000, const Level* level = nullptr)
    {
        WavePoolSettings settings = sea();
        settings.topLeft.x = left;
        settings.bottomRight.x = right;
        settings.maxZoomOut = 0;
        water.activateVisuals();
        return water.addPool(settings, level);
    }

    SpriteToScreen view() const { return ElementEngine::plainView(camera, {}); }

    void run(int steps)
    {
        for (int i = 0; i < steps; ++i)
            water.update(view().getMatrix(), camera.getPos());
    }

    template <class P>
    static std::vector<P> activeOf(const ParticlePool<P>& engine)
    {
        std::vector<P> particles;
        engine.forEachActive([&](const P& particle) { particles.push_back(particle); });
        return particles;
    }

    // Shows a new particle, which the caller may go on to change.
    template <class Engine>
    static auto& add(Engine& engine, const BGUI::Vector2d& pos, float lifetime)
    {
        auto* const particle = engine.popInactive();
        particle->pos = pos;
        particle->lifetime = lifetime;
        engine.pushActive(particle);
        return *particle;
    }

    support::Stage stage{{width, height}};
    const support::GameStep step{0.016};
    mutable SpriteCamera camera;
    double subLevelTime = 0;
    int numCameras = 1;
    double maxZoomOut = 1;
    bool drawAirParticles = true;
    WaveEngine water;

private:
    int getNumCameras() const override { return numCameras; }
    SpriteCamera* getSpriteCamera(int) const override { return &camera; }
    double getMaxZoomOut() const override { return maxZoomOut; }
    double getSubLevelTime() const override { return subLevelTime; }
    bool getDrawAirParticles() const override { return drawAirParticles; }
};
