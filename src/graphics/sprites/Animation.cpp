/*
 * Moves one animation through the frames of its shared definition. The time position, the frame
 * index and the time at which that frame began belong together: update carries them forward, while
 * play and setTimePosition have findFrame work out the frame from the start. The getters then read
 * the frame at that index and fall back on a default when there is none.
 */
#include "graphics/sprites/Animation.h"

#include "core/time/Timer.h"

#include <algorithm>
#include <utility>

namespace BGUI {

Animation::Animation(AnimationListener* listener, std::shared_ptr<AnimationDef> definition,
                     double speedMult)
    : definition(std::move(definition)),
      listener(listener),
      speedMult(speedMult)
{}

void Animation::update()
{
    if (!playing)
        return;

    timePosition += speedMult * Timer::dt;

    const double total = definition->getTime();
    const int last = definition->getNumFrames() - 1;
    // An animation without frames ends here at once, even if it loops, with -1 as its frame.
    if (last < 0 || (timePosition >= total && !definition->getLooping())) {
        timePosition = total;
        frameIndex = last;
        finish();
        return;
    }
    if (timePosition >= total) {
        // Keeps what ran over the end, so a loop loses no time: 1.03 seconds into a pass of 1
        // second goes on at 0.03.
        timePosition -= total;
        frameIndex = 0;
        frameStart = 0;
    }
    // Reached, for example, when play or setTimePosition has moved a finished animation back; it
    // goes on showing its last frame.
    if (done) {
        frameIndex = last;
        return;
    }

    // Limits the frames skipped in one step, so that frames of length 0 cannot hang the game.
    constexpr int mostFramesAStep = 30;
    // The definition is shared and may have lost frames since the last step.
    frameIndex = std::clamp(frameIndex, 0, last);
    for (int i = 0; i < mostFramesAStep; ++i) {
        const double duration = definition->getRealFrameTime(frameIndex);
        if (timePosition < frameStart + duration)
            break;
        frameStart += duration;
        frameIndex = std::min(frameIndex + 1, last);
    }
}

// Calls the listener last, because it may replace this animation.
void Animation::finish()
{
    // Later updates of a finished animation can come here again, but the listener is told only
    // once.
    const bool isNews = !done;
    done = true;
    if (isNews && listener)
        listener->animationDone(this);
}

void Animation::play()
{
    playing = true;
    timePosition = definition->getTimeOffset();
    findFrame();
}

void Animation::setTimePosition(double seconds)
{
    timePosition = seconds;
    if (definition->getLooping() && timePosition >= definition->getTime())
        timePosition -= definition->getTime();
    findFrame();
}

// Here a time at the very end of a frame still belongs to it; in update it belongs to the next.
void Animation::findFrame()
{
    const int count = definition->getNumFrames();
    frameStart = 0;
    for (frameIndex = 0; frameIndex < count; ++frameIndex) {
        const double end = frameStart + definition->getRealFrameTime(frameIndex);
        if (end >= timePosition)
            return;
        frameStart = end;
    }
    frameIndex = count - 1;
}

int Animation::getCellNum() const
{
    const AnimationFrame* frame = currentFrame();
    return frame ? frame->cell : 0;
}

bool Animation::getFlipX() const
{
    const AnimationFrame* frame = currentFrame();
    return frame && frame->flipX;
}

bool Animation::getFlipY() const
{
    const AnimationFrame* frame = currentFrame();
    return frame && frame->flipY;
}

int Animation::getPriority() const
{
    const AnimationFrame* frame = currentFrame();
    // A frame's priority of -1 stands for the definition's.
    return frame && frame->priority != -1 ? frame->priority : definition->getPriority();
}

AnimationVars Animation::getCurrentVars() const
{
    return definition->getCurrentVars(frameIndex, static_cast<float>(timePosition - frameStart));
}

bool Animation::matchTimingWith(const Animation& other)
{
    if (!definition->sameTimingAs(*other.definition))
        return false;
    // Copied together, so there is no need to search for the frame. The listener isn't called,
    // even if this makes the animation done.
    timePosition = other.timePosition;
    frameIndex = other.frameIndex;
    frameStart = other.frameStart;
    speedMult = other.speedMult;
    done = other.done;
    playing = other.playing;
    return true;
}

}
