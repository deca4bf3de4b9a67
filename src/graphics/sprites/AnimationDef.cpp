/*
 * Holds the frames of an animation and works out what is shown at a given time. Each frame has a
 * length in units of its own, which normalizeTimes turns into a share of the total time. The
 * timing goes by the shares, so call it after frames are added, deleted or replaced. Frame lookups
 * outside the list give null, 0 or default values.
 */
#include "graphics/sprites/AnimationDef.h"

#include "core/Display.h"
#include "graphics/Shapes.h"
#include "graphics/images/ImageMaps.h"

#include <algorithm>

namespace BGUI {

void AnimationDef::setExtent(int x1, int x2, int y1, int y2)
{
    extentX1 = x1;
    extentX2 = x2;
    extentY1 = y1;
    extentY2 = y2;
}

void AnimationDef::calcExtents()
{
    // Both limits must lie strictly between -500 and 500 and not both be 0; their order doesn't
    // matter. If one axis fails, both are replaced: x from -60 to 60 with y from 0 to 0 gives -400
    // to 400 for each.
    const auto isPlausible = [](int from, int to) {
        const auto [least, most] = std::minmax(from, to);
        return least > -500 && most < 500 && (least != 0 || most != 0);
    };
    if (!isPlausible(extentX1, extentX2) || !isPlausible(extentY1, extentY2))
        setExtent(-400, 400, -400, 400);
}

void AnimationDef::addFrame(const AnimationFrame& frame)
{
    frames.push_back(frame);
    // Provisional: the raw length serves as the share until normalizeTimes divides it by the sum.
    frames.back().share = frame.length;
}

void AnimationDef::addFrame(std::string_view cellName, AnimationFrame frame)
{
    if (!ImageMaps::instance().imageMapCellExists(cellName))
        return;
    frame.setCell(cellName);
    addFrame(frame);
}

void AnimationDef::deleteFrame(int index)
{
    if (hasFrame(index))
        frames.erase(frames.begin() + index);
}

void AnimationDef::setFrame(int index, const AnimationFrame& frame)
{
    if (hasFrame(index))
        frames[index] = frame;
}

void AnimationDef::normalizeTimes()
{
    double sum = 0;
    for (const AnimationFrame& frame : frames)
        sum += frame.length;
    // Lengths 1 and 3 become shares 0.25 and 0.75, which with a time of 2 last 0.5 and 1.5
    // seconds. If the lengths add up to 0, the frames share the time equally.
    for (AnimationFrame& frame : frames)
        frame.share = sum > 0 ? frame.length / sum : 1.0 / getNumFrames();
}

AnimationFrame* AnimationDef::getFrame(int index)
{
    // Points into the vector, so adding or deleting frames can invalidate it.
    return hasFrame(index) ? &frames[index] : nullptr;
}

const AnimationFrame* AnimationDef::getFrame(int index) const
{
    return hasFrame(index) ? &frames[index] : nullptr;
}

double AnimationDef::getRealFrameTime(int index) const
{
    return hasFrame(index) ? time * frames[index].share : 0;
}

int AnimationDef::getAnimationFrameIndexAtTime(double t) const
{
    double end = 0;
    for (int i = 0; i < getNumFrames(); ++i) {
        end += getRealFrameTime(i);
        // A time on the border belongs to the later frame. Times past the end give the last frame;
        // without frames the result is -1.
        if (end > t)
            return i;
    }
    return getNumFrames() - 1;
}

const AnimationFrame* AnimationDef::getAnimationFrameAtTime(double t) const
{
    return getFrame(getAnimationFrameIndexAtTime(t));
}

double AnimationDef::getTimeIntoFrame(double t) const
{
    double start = 0;
    for (int i = 0; i < getNumFrames(); ++i) {
        const double duration = getRealFrameTime(i);
        // The same border rule as in getAnimationFrameIndexAtTime, so the two agree: with frames
        // of 0.5 and 1.5 seconds, time 0.5 is 0 into the second. Past the end the last frame's
        // whole length is returned.
        if (start + duration > t)
            return t - start;
        start += duration;
    }
    return getRealFrameTime(getNumFrames() - 1);
}

namespace {

// How far a frame has blended into the next one, x of the way through it. The curved and the straight
// pieces meet with the same slope.
float blendWeight(const AnimationFrame& frame, float x)
{
    // The slope of 2 * x * x at x = 0.2929. There the curve and the line have both reached 0.1716,
    // and the line goes on to 1 at x = 1. The case of smoothOut alone is the mirror image,
    // changing over at 0.7071.
    constexpr float slope = 1.1715729f;

    const float easedIn = 2 * x * x;
    const float easedOut = 1 - 2 * (x - 1) * (x - 1);
    if (frame.smoothIn && frame.smoothOut)
        return x < 0.5f ? easedIn : easedOut;
    if (frame.smoothIn)
        return x < 0.2928932188 ? easedIn : slope * x - 0.17157288f;
    if (frame.smoothOut)
        return x < 0.70710677f ? slope * x : easedOut;
    return x;
}

}

AnimationVars AnimationDef::getCurrentVars(int index, float timeIntoFrame) const
{
    if (!hasFrame(index))
        return {};

    const AnimationFrame& frame = frames[index];
    AnimationVars vars{frame.flipX, frame.flipY,   frame.scale,
                       frame.angle, frame.opacity, {frame.offsetX, frame.offsetY}};
    const double duration = getRealFrameTime(index);
    // Also keeps a frame without length from dividing by zero below.
    if (!frame.interpolate || duration <= 0)
        return vars;

    const int last = getNumFrames() - 1;
    // In a loop the last frame blends into the first, and otherwise into itself, which holds it
    // still.
    const AnimationFrame& next = frames[index < last ? index + 1 : looping ? 0 : last];
    const float w = blendWeight(frame, static_cast<float>(timeIntoFrame / duration));
    vars.offset = vars.offset * (1 - w) + Vector2d(next.offsetX, next.offsetY) * w;
    // Blended as a plain number without wrapping: halfway from 350 to 10 is 180. The flips aren't
    // blended and stay those of the current frame.
    vars.angle = (1 - w) * frame.angle + w * next.angle;
    vars.scale = (1 - w) * frame.scale + w * next.scale;
    vars.opacity = (1 - w) * frame.opacity + w * next.opacity;
    return vars;
}

bool AnimationDef::sameTimingAs(const AnimationDef& other) const
{
    return time == other.time && looping == other.looping && getNumFrames() == other.getNumFrames();
}

ImageMap* AnimationDef::getImageMap(int index) const
{
    return hasFrame(index) ? frames[index].imageMap : nullptr;
}

std::string AnimationDef::getOneNeededImage() const
{
    for (const AnimationFrame& frame : frames)
        if (frame.imageMap)
            return frame.imageMap->getFilename();
    return {};
}

void AnimationDef::setNeededImages() const
{
    for (const AnimationFrame& frame : frames)
        if (frame.imageMap)
            frame.imageMap->setNeeded(true);
}

void AnimationDef::getUsedImageMapCellPairs(std::vector<const ImageMapCellPair*>& used) const
{
    // Adds one entry per frame, so a pair used by two frames appears twice.
    for (const AnimationFrame& frame : frames)
        if (const ImageMapCellPair* pair = frame.registeredPair())
            used.push_back(pair);
}

int AnimationDef::getLargestSourceWidth() const
{
    int largest = 0;
    for (const AnimationFrame& frame : frames)
        if (const Cell* cell = frame.getCell())
            largest = std::max(largest, cell->origWidth);
    return largest;
}

int AnimationDef::getLargestSourceHeight() const
{
    int largest = 0;
    for (const AnimationFrame& frame : frames)
        if (const Cell* cell = frame.getCell())
            largest = std::max(largest, cell->origHeight);
    return largest;
}

double AnimationDef::getAreaCoverage() const
{
    double sum = 0;
    for (const AnimationFrame& frame : frames)
        if (frame.imageMap)
            sum += frame.imageMap->getAreaCoverage();
    // Frames without an image map count as 0: coverages of 0.6 and none average 0.3.
    return frames.empty() ? 0 : sum / getNumFrames();
}

void AnimationDef::draw(int index, double t, bool showCentre, bool showExtents) const
{
    const AnimationFrame* frame = getFrame(index);
    if (!frame)
        return;

    const int centreX = display.width / 2;
    const int centreY = display.height / 2;
    // The index picks the frame and t only the time into it, so the two match only if t lies
    // within that frame.
    const AnimationVars vars = getCurrentVars(index, getTimeIntoFrame(t));
    const double x = centreX + vars.offset.x;
    const double y = centreY + vars.offset.y;

    if (ImageMap* map = frame->imageMap) {
        // Comes first, because the cell size asked of the map below is that of its current cell.
        map->setCell(frame->cell);
        map->setNormalBlending();
        map->setBlitColour(1, 1, 1, 1);
        // A flip mirrors the centre too: 0.3 of a width of 100 is 30, or 70 when flipped. One flip
        // reverses the sense of the turn, so the angle changes sign; two cancel out.
        map->blitAlphaFxFCustomCenter(
            x, y, (vars.flipX ? 1 - customCenterX : customCenterX) * map->getCellWidth(),
            (vars.flipY ? 1 - customCenterY : customCenterY) * map->getCellHeight(),
            vars.flipX == vars.flipY ? vars.angle : -vars.angle, vars.scale, vars.opacity,
            vars.flipX, vars.flipY);
    }
    if (showCentre)
        Shapes::instance().drawRectEdge(nullptr, x - 1, y - 1, x + 1, y + 1, 1, 0, 0, 1);
    // Measured from the middle of the display, without the frame's offset.
    if (showExtents)
        Shapes::instance().drawRectEdge(nullptr, centreX + extentX1, centreY + extentY1,
                                        centreX + extentX2, centreY + extentY2, 1, 0, 0, 1);
}

}
