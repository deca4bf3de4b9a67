/*
 * Runs the preview by keeping the time, the slider and the selected frame in agreement, and draws
 * the animations at that time. A slider moved by the user sets the time and then the frame,
 * playback sets the time and then both others, and a frame selected by hand sets the time and then
 * the slider. lastSliderValue and selectingFrameFromTime tell the user's changes from the editor's
 * own, which would otherwise feed back into the time.
 */
#include "tools/animation/AnimationEditor.h"

#include "core/text/Text.h"
#include "graphics/Shapes.h"
#include "graphics/sprites/Sprite.h"
#include "gui/widgets/Slider.h"

using namespace BGUI;

namespace {

// Each call poses a new sprite from the time alone, so no playback state is carried from one draw
// to the next.
Sprite spriteAt(const AnimationEditor::DefPtr& animation, double seconds)
{
    // A short loop may have made several passes, of which setTimePosition takes off only one.
    double time = seconds + animation->getTimeOffset();
    // With a length of 0.5, a time of 1.7 becomes 0.2. A length of 0 is left out because fmod
    // would give NaN.
    if (animation->getLooping() && animation->getTime() > 0)
        time = std::fmod(time, animation->getTime());

    Sprite sprite;
    sprite.playAnimation(animation, 1, nullptr);
    sprite.getAnimation()->setTimePosition(time);
    sprite.setScaleDraw(1);
    return sprite;
}

void drawBox(const SpriteToScreen& view, const WorldBox& box, const Colour& colour)
{
    // A box without any size is skipped, but one that is flat in a single direction is still drawn
    // as a line.
    if (box.left != box.right || box.top != box.bottom)
        Shapes::instance().drawRectEdge(&view, box.left, box.top, box.right, box.bottom, colour.r,
                                        colour.g, colour.b, colour.a);
}

}

void AnimationEditor::addPlayControls()
{
    timeLabel = &addLabel("", Place::top(30));
    widgets.addButton("Play", Place::bottom(65), 120, [this] {
        previewTime = 0;
        playing = true;
    });
    widgets.addButton("Stop", Place::bottom(40), 120, [this] { playing = false; });
    // Starting at lastSliderValue keeps the first update from taking the initial position for a
    // move by the user.
    timeSlider = &addSlider("time", Place::bottom(10), 400, lastSliderValue);
    zoomSlider = &addSlider("zoom", Place::bottomRight(20, 10), 150, 0.5);
}

double AnimationEditor::getTotalTime() const
{
    const DefPtr animation = getCurrentAnimation();
    // Without an animation the slider spans one second, which also avoids a division by 0.
    return animation ? animation->getTime() : 1;
}

void AnimationEditor::frameSelected()
{
    loadFrame();
    if (selectingFrameFromTime)
        return;

    // The sum of the earlier frames lies exactly on the border between two frames, and this moves
    // the time past it. After frames of 0.2 and 0.3 seconds, the third is shown at 0.501.
    constexpr double justInside = 0.001; // seconds
    previewTime = getCurrentFrame() ? justInside : 0;
    for (int i = 0; getCurrentFrame() && i < frameList->getSelected(); ++i)
        previewTime += getCurrentAnimation()->getRealFrameTime(i);
    updateSliderPos();
}

void AnimationEditor::updatePreviewTime()
{
    if (timeSlider->getSliderValue() != lastSliderValue) {
        lastSliderValue = timeSlider->getSliderValue();
        previewTime = lastSliderValue * getTotalTime();
        updateSelectedFrame();
    }
    // Playback comes after the slider, so it goes on from the place the user has dragged it to.
    if (playing)
        advancePlayback();
    timeLabel->setText(doubleToString(previewTime, 2));
}

void AnimationEditor::advancePlayback()
{
    const DefPtr animation = getCurrentAnimation();
    const double total = getTotalTime();
    previewTime += Timer::dt;
    if (previewTime > total) {
        // A loop carries the excess over: 2.1 of 2 seconds continues at 0.1. Anything else stops
        // and rests at its end.
        playing = animation && animation->getLooping() && total > 0;
        previewTime = playing ? std::fmod(previewTime, total) : total;
    }
    updateSelectedFrame();
    updateSliderPos();
}

void AnimationEditor::updateSliderPos()
{
    const double total = getTotalTime();
    timeSlider->setSliderValue(total > 0 ? previewTime / total : 0);
    // The value is read back from the slider and not taken from the division, because
    // updatePreviewTime compares the two exactly.
    lastSliderValue = timeSlider->getSliderValue();
}

void AnimationEditor::updateSelectedFrame()
{
    const DefPtr animation = getCurrentAnimation();
    if (!animation)
        return;
    // The list reports at once, and frameSelected would then put the time back to the start of the
    // frame. The flag must be set for just this call.
    selectingFrameFromTime = true;
    frameList->setSelected(animation->getAnimationFrameIndexAtTime(previewTime));
    selectingFrameFromTime = false;
}

// Returns the showing animations and the current one, each once, lowest priority first.
std::vector<AnimationEditor::DefPtr> AnimationEditor::getDrawnAnimations() const
{
    std::vector<DefPtr> candidates = animationsOf(*showingList);
    // Reversing puts the top row last, so it is drawn above other rows of equal priority; the
    // stable sort below keeps that order. The current animation comes after them unless it is
    // already showing.
    std::ranges::reverse(candidates);
    candidates.push_back(getCurrentAnimation());

    std::vector<DefPtr> drawn;
    for (const DefPtr& animation : candidates)
        if (animation && animation->getNumFrames() > 0 && std::ranges::count(drawn, animation) == 0)
            drawn.push_back(animation);

    std::ranges::stable_sort(drawn, {}, [this](const DefPtr& animation) {
        return spriteAt(animation, previewTime).getPriority();
    });
    return drawn;
}

void AnimationEditor::draw()
{
    const SpriteToScreen view = centredView(previewZoom(*zoomSlider));
    for (const DefPtr& animation : getDrawnAnimations())
        spriteAt(animation, previewTime).draw(view);
    if (const DefPtr current = getCurrentAnimation(); current && current->getNumFrames() > 0)
        drawOverlays(current, view);
    // The widgets are drawn last, so that they cover the preview.
    Window::draw();
}

void AnimationEditor::drawOverlays(const DefPtr& animation, const SpriteToScreen& view) const
{
    const Colour red(1, 0, 0, 1), faintRed(1, 0, 0, 0.3f), blue(0, 0, 1, 1);

    if (showCentre) {
        const Vector2d offset =
            spriteAt(animation, previewTime).getAnimation()->getCurrentVars().offset;
        drawBox(view, WorldBox::around(offset, view.screenToSpriteWidth(1)), red);
    }
    if (showBounds)
        drawBox(view, extentsOf(*animation), faintRed);

    if (const auto box = showShowingBounds ? getShowingFrameExtents() : std::nullopt) {
        // The blue box is the smallest one centred on the origin that holds the red one: -10 to 30
        // across gives -30 to 30.
        const double x = std::max(std::abs(box->left), std::abs(box->right));
        const double y = std::max(std::abs(box->top), std::abs(box->bottom));
        drawBox(view, {-x, -y, x, y}, blue);
        drawBox(view, *box, faintRed);
    }
}
