/*
 * Turns image files and pixel arrays into textures, and keeps the state that all pictures share.
 * Each way of loading or freeing ends in adopt, which swaps the texture and brings its size,
 * mipmaps and sampling up to date. The setters store their choice first and then pass it on
 * through applyParameters, so it outlives the texture. Plain shapes need setup to have run, since
 * it makes their white texture. Clips take a number from the same drawing order as the blits, so
 * they act between the pictures queued before and after them.
 */
#include "platform/drawing/KGraphicStage.h"

#include "host/Engine.h"
#include "platform/KTSL.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace {

// The mask gives the alpha, and the colour is multiplied by it.
std::vector<std::uint8_t> masked(const host::Image& colour, const host::Image& mask)
{
    std::vector<std::uint8_t> pixels;
    pixels.reserve(std::size_t(colour.width) * colour.height * 4);

    const std::uint8_t* source = colour.pixels.data();
    // The alpha is the green byte if the mask has three or more channels, otherwise the first
    // byte.
    const std::uint8_t* brightness = mask.pixels.data() + (mask.channels < 3 ? 0 : 1);
    for (int left = colour.width * colour.height; left > 0; --left) {
        // Adding 1 before the shift lets a full mask keep the colour exactly: 255 gives 256 * 200
        // >> 8 = 200, 127 gives 100, and 0 gives 0. A grey picture repeats its first channel for
        // all three colours.
        for (int channel = 0; channel < 3; ++channel)
            pixels.push_back((*brightness + 1) * source[colour.channels < 3 ? 0 : channel] >> 8);
        pixels.push_back(*brightness);
        source += colour.channels;
        brightness += mask.channels;
    }
    return pixels;
}

}

bool KGraphicStage::loadPicture(const std::string& file, bool use32Bit, bool useAlpha, bool flag,
                                long, const KGraphicSpliceStruct* splices)
{
    if (!use32Bit || !useAlpha || flag || splices)
        KTSL::assertionFailed();

    host::Engine* engine = host::Engine::current();
    return adopt(engine ? engine->textures().load(file) : nullptr);
}

bool KGraphicStage::loadPictureWithMask(const std::string& colourFile, const std::string& maskFile,
                                        bool use32Bit, bool flag, long,
                                        const KGraphicSpliceStruct* splices)
{
    if (!use32Bit || flag || splices)
        KTSL::assertionFailed();

    // Both files are decoded before either is judged, so that two missing files are both logged.
    const std::optional<host::Image> colour = host::decodeImage(colourFile);
    const std::optional<host::Image> mask = host::decodeImage(maskFile);
    if (!colour)
        KTSL::logMessage("Couldnt find %s", colourFile.c_str());
    if (!mask)
        KTSL::logMessage("Couldnt find %s", maskFile.c_str());
    // The sizes must agree, because masked walks both images with a single count of pixels.
    if (!colour || !mask || colour->width != mask->width || colour->height != mask->height) {
        KTSL::assertionFailed();
        return adopt(nullptr);
    }
    return adopt(host::Texture::create(colour->width, colour->height, masked(*colour, *mask)));
}

bool KGraphicStage::makePictureFromArray(const unsigned int* pixels, long width, long height, bool,
                                         bool bleed, bool flag, const KGraphicSpliceStruct* splices)
{
    if (flag || splices)
        KTSL::assertionFailed();

    bleedEdges = bleed;
    // The limit also keeps the byte count below within a 32-bit long: 8192 * 8192 * 4 is
    // 268435456.
    if (!pixels || width < 1 || height < 1 || width > maxSide || height > maxSide)
        return adopt(nullptr);

    const auto* bytes = reinterpret_cast<const std::uint8_t*>(pixels);
    return adopt(host::Texture::create(static_cast<int>(width), static_cast<int>(height),
                                       {bytes, static_cast<std::size_t>(width * height * 4)}));
}

// A null texture empties the picture: its size becomes 0 and the result is false, which is how a
// failed load reports itself.
bool KGraphicStage::adopt(std::shared_ptr<host::Texture> loaded)
{
    texture = std::move(loaded);
    surfaceWidth = texture ? static_cast<float>(texture->width()) : 0;
    surfaceHeight = texture ? static_cast<float>(texture->height()) : 0;
    // The levels have to exist before applyParameters picks a filter that reads them.
    if (texture && mipMaps)
        texture->generateMipMaps();
    applyParameters();
    return texture != nullptr;
}

void KGraphicStage::applyParameters()
{
    using host::Filter;
    // Only shrinking depends on the quality and the mipmaps; enlarging is linear in each case.
    const Filter minify = mipMaps ? (isSmooth ? Filter::linearMipLinear : Filter::linearMipNearest)
                                  : (isSmooth ? Filter::linear : Filter::nearest);
    if (texture)
        texture->setParameters({minify, Filter::linear, wrap, wrap});
}

void KGraphicStage::setTextureQuality(bool smooth)
{
    if (smooth == isSmooth)
        return;
    isSmooth = smooth;
    applyParameters();
}

void KGraphicStage::generateMipMaps(bool on)
{
    if (on == mipMaps)
        return;
    mipMaps = on;
    if (texture && mipMaps)
        texture->generateMipMaps();
    // Switching off only goes back to a filter without levels; the levels are not removed here.
    applyParameters();
}

void KGraphicStage::allowTextureWrap(long mode)
{
    if (mode == wrapMode)
        return;
    wrapMode = mode;
    switch (mode) {
    case 0:
        wrap = host::Wrap::clamp;
        break;
    case 1:
        wrap = host::Wrap::repeat;
        break;
    case 2:
        wrap = host::Wrap::mirror;
        break;
    // An unknown mode is logged and the previous wrapping stays in force.
    default:
        KTSL::assertionFailed();
    }
    applyParameters();
}

void KGraphicStage::setAlphaMode(long mode)
{
    if (mode == alphaMode)
        return;
    alphaMode = mode;
    // The blending is handed over with each blit, so a change affects only later commands and
    // needs no applyParameters.
    if (mode == 0)
        blending = host::Blend::additive;
    else if (mode == 1)
        blending = host::Blend::premultiplied;
    else
        KTSL::assertionFailed(); // an unsupported mode leaves the blending unchanged
}

void KGraphicStage::setBlitColor(float r, float g, float b, float a)
{
    blitColor = {KStageColour::unit(r), KStageColour::unit(g), KStageColour::unit(b),
                 KStageColour::unit(a)};
    // Caches the colour for a blend of 1, which tint returns without computing it again. It must
    // follow each change of blitColor.
    fullColor = faded(1);
}

void KGraphicStage::setup(int width, int height)
{
    windowWidth = width;
    windowHeight = height;

    constexpr std::uint8_t white[] = {255, 255, 255, 255};
    if (stageWhiteTexture2d)
        KTSL::assertionFailed();
    else
        stageWhiteTexture2d = host::Texture::create(1, 1, white);
}

void KGraphicStage::cleanup()
{
    stageRenderer = nullptr;
    stageWhiteTexture2d.reset();
    // The position goes back first, so that the line below resets the world matrix and not the
    // entry that happened to be on top.
    posInStageMatrixStack = 0;
    getCurrentMatrix() = {};
}

void KGraphicStage::pushStageMatrix()
{
    // Index 49 is the last of the 50 entries, so a push from there is refused.
    if (posInStageMatrixStack + 1 == static_cast<int>(stageMatrixStack.size())) {
        KTSL::assertionFailed();
        return;
    }
    // The copy comes before the step up, because getCurrentMatrix depends on the position.
    stageMatrixStack[posInStageMatrixStack + 1] = getCurrentMatrix();
    ++posInStageMatrixStack;
}

void KGraphicStage::popStageMatrix()
{
    if (posInStageMatrixStack == 0)
        KTSL::assertionFailed();
    else
        --posInStageMatrixStack;
}

void KGraphicStage::queueClip(const KStageClip& clip)
{
    if (!stageRenderer)
        return;
    // Growing a deque at its end leaves references to its elements valid, so commands already
    // queued keep their clips. A vector could move them.
    if (firstUnusedCommandClip == commandClips.size())
        commandClips.emplace_back();

    KStageClip& queued = commandClips[firstUnusedCommandClip++];
    // Stores the new clip and compares it with what the slot held before, usually the clip at the
    // same place in the previous frame. The queue is told whether it is unchanged.
    const bool isAsBefore = std::exchange(queued, clip) == clip;
    stageRenderer->addCustom(globalZOrder++, [&queued] { queued.doAction(); }, isAsBefore);
}

void KStageClip::doAction() const
{
    host::View& view = host::Engine::current()->view();
    if (enabled)
        view.setScissor({x, y, width, height});
    else
        view.clearScissor();
}
