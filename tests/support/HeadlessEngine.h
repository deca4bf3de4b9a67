#pragma once

#include "host/Engine.h"
#include "support/TemporaryFolder.h"

#include <array>
#include <functional>

namespace support {

// A whole engine without a window or a sound card, with an empty folder for what the game writes.
// Hold one in a test or its fixture:
//
//     support::HeadlessEngine headless;
//     headless.draw([&](host::RenderQueue& queue) { picture.blit(queue); });
//     EXPECT_EQ(headless.pixel(10, 20), (support::Pixel{255, 0, 0, 255}));
//
// Tests that run a scene of their own step it with engine.stepFrame.
using Pixel = std::array<int, 4>; // red, green, blue, alpha

class HeadlessEngine {
    TemporaryFolder prefs; // goes last

public:
    explicit HeadlessEngine(host::Size size = {1024, 768});

    // Runs one frame of 1/60 s that draws this.
    void draw(std::function<void(host::RenderQueue&)> drawing);

    Pixel pixel(int x, int y);          // of the frame last drawn, from the top left
    void save(const std::string& file); // the frame last drawn, as PNG, to be looked at

    host::Engine engine;

private:
    struct Drawing;
    Drawing* scene = nullptr; // the engine's
    host::Image picture;      // empty until somebody asks
};

}
