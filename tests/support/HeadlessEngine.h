#pragma once

#include "host/Engine.h"
#include "host/Files.h"
#include "support/TemporaryFolder.h"

#include <array>
#include <cstdlib>
#include <functional>
#include <memory>
#include <string>
#include <utility>

namespace support {

using Pixel = std::array<int, 4>; // red, green, blue, alpha

// A whole engine without a window or a sound card, with an empty folder for what the game writes.
// Hold one in a test or its fixture:
//
//     support::HeadlessEngine headless;
//     headless.draw([&](host::RenderQueue& queue) { picture.blit(queue); });
//     EXPECT_EQ(headless.pixel(10, 20), (support::Pixel{255, 0, 0, 255}));
//
// Tests that run a scene of their own step it with engine.stepFrame.
class HeadlessEngine {
    TemporaryFolder prefs; // goes last

public:
    explicit HeadlessEngine(host::Size size = {1024, 768}) : engine(onlyOne(size))
    {
        engine.view().create("test");
    }

    // One that stays open for later tests, with the pictures that were loaded: for modules whose tests
    // would spend most of their time on opening it. It makes way for any other headless engine.
    static HeadlessEngine& kept(host::Size size = {1024, 768})
    {
        std::unique_ptr<HeadlessEngine>& headless = keptEngine();
        if (!headless || headless->engine.settings().size != size) {
            headless = std::make_unique<HeadlessEngine>(size);
            std::atexit(closeKept); // before the graphics driver goes
        }
        headless->engine.endScene();
        headless->engine.audio().advance(60); // ends the sounds of the test before
        headless->scene = nullptr;
        headless->prefs.clear();
        host::files::setWritableFolder(headless->prefs.path());
        return *headless;
    }
    static void closeKept() { keptEngine().reset(); }

    // Runs one frame of 1/60 s that draws this.
    void draw(std::function<void(host::RenderQueue&)> drawing)
    {
        if (!scene) {
            auto newScene = std::make_unique<Drawing>();
            scene = newScene.get();
            engine.runScene(std::move(newScene));
        }
        scene->drawing = std::move(drawing);
        if (paints)
            engine.stepFrame(1.0 / 60);
        else
            engine.drawScene();
        lastFrame = {};
    }

    // The frame last drawn. It is read once, unless a scene of the test's own draws.
    const host::Image& frame()
    {
        if (!scene || lastFrame.pixels.empty())
            lastFrame = engine.readFrame();
        return lastFrame;
    }

    // From the top left.
    Pixel pixel(int x, int y)
    {
        const host::Image& picture = frame();
        const auto* bytes = picture.pixels.data() + (std::size_t(y) * picture.width + x) * 4;
        return {bytes[0], bytes[1], bytes[2], bytes[3]};
    }

    // Keeps the frame as NAME.png, to be looked at, when MORVIMARINE_PICTURES is set to a folder.
    void keepPicture(const std::string& name)
    {
        if (const char* const folder = picturesFolder())
            host::savePng(frame(), std::string(folder) + "/" + name + ".png");
    }
    static const char* picturesFolder() { return std::getenv("MORVIMARINE_PICTURES"); }

    host::Engine engine;
    bool paints = true; // off, draw() only fills the queue, which is much faster; frame() paints it

private:
    struct Drawing : host::Scene {
        void draw(host::RenderQueue& queue) override { drawing(queue); }
        std::function<void(host::RenderQueue&)> drawing;
    };
    Drawing* scene = nullptr; // the engine's
    host::Image lastFrame;

    static std::unique_ptr<HeadlessEngine>& keptEngine()
    {
        static std::unique_ptr<HeadlessEngine> engine;
        return engine;
    }

    // A process can have only one engine.
    host::LaunchSettings onlyOne(host::Size size) const
    {
        closeKept();
        return {.headless = true, .size = size, .prefsFolder = prefs.path()};
    }
};

}
