/*
 * Redirects stage drawing into an off-screen target and lets the result be read back. Between
 * begin and end, drawing goes to the target's own queue while the window's renderer and size wait
 * inside the target. The framebuffer is filled when the end call executes that queue, so pixels
 * are read after it.
 */
#include "platform/drawing/KGraphicStage.h"

#include "host/Engine.h"

#include <cstring>
#include <utility>

bool KGraphicStage::makeRenderTarget(long width, long height, bool, bool, bool)
{
    target.reset();
    if (!host::Engine::current() || width <= 0 || height <= 0 || width > maxSide ||
        height > maxSide)
        return false;

    target =
        std::make_unique<Target>(host::Size{static_cast<int>(width), static_cast<int>(height)});
    if (!target->framebuffer.isUsable())
        target.reset();
    return target != nullptr;
}

void KGraphicStage::beginRenderToTarget()
{
    if (!target || stageRenderer == &target->queue)
        return;

    target->queue.open();
    target->windowRenderer = std::exchange(stageRenderer, &target->queue);
    target->windowSize = {std::exchange(windowWidth, target->size.width),
                          std::exchange(windowHeight, target->size.height)};
    pushStageMatrix();
    // The target starts from a fresh matrix; the pop in endRenderToTarget brings the previous one
    // back.
    getCurrentMatrix() = {};
}

void KGraphicStage::endRenderToTarget()
{
    if (!target || stageRenderer != &target->queue)
        return;

    popStageMatrix();
    windowWidth = target->windowSize.width;
    windowHeight = target->windowSize.height;
    stageRenderer = target->windowRenderer;

    target->queue.close();
    target->framebuffer.begin();
    target->queue.execute(target->size);
    target->framebuffer.end();
}

void KGraphicStage::getPixels(unsigned int*& pixels)
{
    if (!target)
        return;

    const host::Image image = target->framebuffer.read();
    // The caller owns this array and frees it with delete[]; without a target the pointer keeps
    // its old value.
    pixels = new unsigned int[image.pixels.size() / sizeof(unsigned int)];
    std::memcpy(pixels, image.pixels.data(), image.pixels.size());
}
