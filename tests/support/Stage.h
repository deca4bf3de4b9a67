#pragma once

#include "platform/KTSL.h"
#include "platform/KWindow.h"
#include "platform/drawing/KGraphicStage.h"
#include "support/EndServices.h"
#include "support/HeadlessEngine.h"

#include <functional>
#include <memory>
#include <vector>

namespace support {

// One frame, as the game's scene draws it.
inline void drawFrame(HeadlessEngine& headless, const std::function<void()>& drawing)
{
    headless.draw([&](host::RenderQueue& queue) {
        KGraphicStage::stageRenderer = &queue;
        KGraphicStage::resetStageTrianglesPools();
        KGraphicStage::resetStageCommandClipPools();
        drawing();
    });
}

// A headless game window with the pictures' renderer ready, for tests of what draws:
//
//     support::Stage stage({200, 100});
//     stage.draw([&] { label.draw(); });
//     EXPECT_EQ(stage.vertices()[0].x, 10);
class Stage {
public:
    explicit Stage(host::Size size = {200, 100})
        : headless(HeadlessEngine::kept(size)),
          window(KTSL::createKWindow(rendererStage, true))
    {
        headless.engine.textures().clear(); // another test's files may have the same names
        window->createGameWindow(size.width, size.height, 32, true, "", 0);
    }

    // What is drawn on the stage uses services. They may hold pictures, which end before the window.
    ~Stage() { endServices(); }

    void draw(const std::function<void()>& drawing) { drawFrame(headless, drawing); }

    // The vertices of the frame last drawn, in screen pixels: y down.
    std::vector<host::Vertex> vertices()
    {
        const auto queued = headless.engine.queue().vertices();
        std::vector<host::Vertex> result(queued.begin(), queued.end());
        for (host::Vertex& vertex : result)
            vertex.y = static_cast<float>(KGraphicStage::windowHeight) - vertex.y;
        return result;
    }

    // A white picture of this size.
    static std::unique_ptr<KGraphic> picture(int width, int height)
    {
        const std::vector<unsigned> pixels(std::size_t(width) * height, 0xffffffff);
        std::unique_ptr<KGraphic> result = KTSL::createKGraphic();
        result->makePictureFromArray(pixels.data(), width, height);
        return result;
    }

    HeadlessEngine& headless;
    std::unique_ptr<KWindow> window;
};

}
