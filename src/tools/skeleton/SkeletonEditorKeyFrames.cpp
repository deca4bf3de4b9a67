/*
 * Shows and changes the values of the selected bone or cell, either in the base pose or in a key
 * frame of an animation slot. The row of the animation list gives the slot, the slot and the
 * selection give an animation, and the timeline's position picks a frame in it; the fields, the
 * colour buttons and the key buttons start from that lookup. It is made afresh at each use, so no
 * frame pointer is kept while the selection changes. The last functions collect key times for the
 * timeline and its markers.
 */
#include "tools/skeleton/SkeletonEditor.h"

#include "core/Display.h"

using namespace BGUI;

namespace {

void addTimes(const auto& animation, Timeline::Times& times)
{
    for (const auto& frame : animation)
        times.push_back(frame.time);
}

}

// Runs as the initializer of `timeline`, so before the constructor's body and before the members
// declared after `timeline` exist. Only what is built earlier, such as `widgets`, may be used
// directly here; the button actions reach the rest later through `this`.
Timeline::Controls SkeletonEditor::addTimelineWidgets()
{
    const int y = display.height - 110;
    widgets.addButton("Play", {5, y}, 90, [this] { timeline.togglePlaying(); });
    widgets.addButton("Add Key", {345, y + 28}, 110, [this] { addKeyFrame(); });
    widgets.addButton("Remove Key", {345, y + 53}, 110, [this] { removeKeyFrame(); });
    addLabel("Length:", {105, y + 29});
    addLabel("Increment:", {105, y + 54});
    return {
        .slider = addSlider("timeline", {105, y}, display.width - 125, 0),
        .length = addNumberInput("seconds", {105, y + 29}, "1.0"),
        .increment = addNumberInput("increment", {105, y + 54}, "0.1"),
        .snap = addCheckBox("Snap", {105, y + 80}, true),
        .looping = addCheckBox("Looping", {215, y + 80}, true),
    };
}

void SkeletonEditor::addKeyFrameWidgets(int x)
{
    addLabel("Animations:", {x, 28});
    animationList = &widgets.addList("animations", {x, 48}, 250, 238);
    animationList->addItem("base");
    for (int slot = 0; slot < AnimationSlot::count; ++slot)
        animationList->addItem(BoneAnimations::getAnimName(slot));
    animationList->setSelected(0);

    const auto addBoneValue = [this](const char* label, int y, BoneValue which) {
        addValueField(
            label, {5, y}, [this, which] { return getBoneValue(which); },
            [this, which](float value, float before) { setBoneValue(which, value, before); });
    };
    // The two pairs share their places on the screen. getBoneValue returns values for one pair at
    // a time: the translations for a bone with translation only, angle and length for the others.
    addBoneValue("Angle:", 443, BoneValue::angle);
    addBoneValue("Length:", 473, BoneValue::length);
    addBoneValue("TranslateX:", 443, BoneValue::translateX);
    addBoneValue("TranslateY:", 473, BoneValue::translateY);

    colourButtons.addButton("Colour", {x, 502}, 124, [this] { activateColourPicker(-1); });
    // Four buttons 61 wide at steps of 63 fill the width of the list above: 3 * 63 + 61 = 250.
    // Each action captures its corner by value, before the count goes on.
    for (int corner = 0; const char* caption : {"P1 Col", "P2 Col", "P3 Col", "P4 Col"}) {
        colourButtons.addButton(caption, {x + 63 * corner, 527}, 61,
                                [this, corner] { activateColourPicker(corner); });
        ++corner;
    }

    const auto addScale = [this, x](const char* label, int y, float Vector2df::* axis) {
        addValueField(
            label, {x, y},
            [this, axis] {
                // A cell's scale is edited in key frames only, so these fields are hidden in the
                // base pose and between frames.
                const CellAnimationFrame* frame = getCellFrame();
                return frame ? std::optional(frame->scale.*axis) : std::nullopt;
            },
            [this, axis](float value, float) { getCellFrame()->scale.*axis = value; });
    };
    addScale("ScaleX:", 558, &Vector2df::x);
    addScale("ScaleY:", 584, &Vector2df::y);
}

int SkeletonEditor::getCurrentAnimIndex() const
{
    // Row 0 is the base pose and gives -1, row 1 gives slot 0. Without a selected row the
    // difference is -2, which is raised to -1 and so counts as the base pose.
    return std::max(animationList->getSelected() - 1, -1);
}

BoneAnimation* SkeletonEditor::getBoneAnimation() const
{
    SkeletonBone* bone = getSelectedBone();
    const int slot = getCurrentAnimIndex();
    return bone && slot >= 0 ? &bone->getBoneAnimations()[slot] : nullptr;
}

CellAnimation* SkeletonEditor::getCellAnimation() const
{
    ImageBoneLink* link = getSelectedBoneLink();
    const int slot = getCurrentAnimIndex();
    return link && slot >= 0 ? &link->animations[slot] : nullptr;
}

BoneAnimationFrame* SkeletonEditor::getBoneFrame() const
{
    BoneAnimation* animation = getBoneAnimation();
    return animation ? animation->getBoneAnimationFrame(timeline.getTime()) : nullptr;
}

CellAnimationFrame* SkeletonEditor::getCellFrame() const
{
    CellAnimation* animation = getCellAnimation();
    return animation ? animation->getCellAnimationFrame(timeline.getTime()) : nullptr;
}

// Returns the base value or that of the key frame; nothing if the selected bone has no such value.
std::optional<float> SkeletonEditor::getBoneValue(BoneValue which) const
{
    const SkeletonBone* bone = getSelectedBone();
    const BoneAnimationFrame* frame = getBoneFrame();
    const bool isTranslation = which == BoneValue::translateX || which == BoneValue::translateY;
    // In a slot there is nothing to edit between key frames; in the base pose a missing frame is
    // normal and the bone's own values are used.
    if (!bone || bone->getTranslationOnly() != isTranslation || (getBoneAnimation() && !frame))
        return std::nullopt;

    switch (which) {
    case BoneValue::angle:
        return frame ? frame->angle : bone->getBaseAngle();
    case BoneValue::length:
        // The same field shows a scale in a key frame and a length in the base pose.
        return frame ? frame->lengthScale : bone->getBaseLength();
    case BoneValue::translateX:
        return frame ? frame->translation.x : bone->getBaseTranslationX();
    default:
        return frame ? frame->translation.y : bone->getBaseTranslationY();
    }
}

// Only for a value that getBoneValue returns. A bone that was further away than the limit, as some of
// the game's own are, may stay there.
void SkeletonEditor::setBoneValue(BoneValue which, float value, float before)
{
    if (BoneAnimationFrame* frame = getBoneFrame()) {
        // The order must stay that of BoneValue, whose number picks the entry. Values in key
        // frames have no limit here.
        const std::array values = {&frame->angle, &frame->lengthScale, &frame->translation.x,
                                   &frame->translation.y};
        *values[static_cast<int>(which)] = value;
        return;
    }

    // The limit is 100, or the old distance if that was greater: from 20, a typed 150 becomes 100;
    // from -130, a typed 120 stays and 150 becomes 130.
    const float longestTranslation = std::max(100.0f, std::abs(before));
    const float translation = std::clamp(value, -longestTranslation, longestTranslation);
    SkeletonBone& bone = *getSelectedBone();
    switch (which) {
    case BoneValue::angle:
        return bone.setBaseAngle(value);
    case BoneValue::length:
        return bone.setBaseLength(value);
    case BoneValue::translateX:
        return bone.setBaseTranslationX(translation);
    case BoneValue::translateY:
        return bone.setBaseTranslationY(translation);
    }
}

void SkeletonEditor::activateColourPicker(int corner)
{
    const auto colourIn = [corner](CellAnimationFrame& frame) -> Colour& {
        return corner < 0 ? frame.colour : frame.corners[corner];
    };
    if (!getCellFrame())
        return;
    // The frame is looked up again when a colour arrives, because the selection or the timeline
    // may have moved since the picker opened. The colour goes to the frame that is current then,
    // or nowhere if there is none.
    colourPicker.pick(colourIn(*getCellFrame()), [this, colourIn](const Colour& colour) {
        if (CellAnimationFrame* frame = getCellFrame()) {
            colourIn(*frame) = colour;
            markChanged();
        }
    });
}

// With a cell selected, these two work on the cell's animation and leave the bone's alone.
void SkeletonEditor::addKeyFrame()
{
    // A time that already has a frame doesn't get a second one. If a cell is selected, that case
    // ends in the last branch and doesn't fall through to the bone.
    if (getCellAnimation() && !getCellFrame())
        getCellAnimation()->addFrame(timeline.getTime());
    else if (!getCellAnimation() && getBoneAnimation() && !getBoneFrame())
        getBoneAnimation()->addFrame(timeline.getTime());
    else
        return;
    markChanged();
}

void SkeletonEditor::removeKeyFrame()
{
    if (getCellFrame())
        getCellAnimation()->removeFrame(*getCellFrame());
    else if (!getCellAnimation() && getBoneFrame())
        getBoneAnimation()->removeFrame(*getBoneFrame());
    else
        return;
    markChanged();
}

// The copy is half a cycle later, which is what the other leg or wing of a pair needs.
void SkeletonEditor::pasteAnimation()
{
    BoneAnimation* animation = getBoneAnimation();
    if (!animation || !copiedAnimation)
        return;

    // The drag may hold one of the key frames that the assignment replaces.
    drag = {};
    *animation = *copiedAnimation;
    // Moves each time by half of a cycle of length 1: 0.2 becomes 0.7 and 0.8 becomes 0.3. The
    // later frame now comes first, so the frames are sorted before computeCapEnds.
    for (BoneAnimationFrame& frame : *animation)
        frame.time += frame.time < 0.5f ? 0.5f : -0.5f;
    animation->sortFrames();
    animation->computeCapEnds();
    markChanged();
}

// Returns the times of all bones below the root, in the current slot.
Timeline::Times SkeletonEditor::getBoneKeyTimes() const
{
    Timeline::Times times;
    // The base pose has no key frames, so the result is empty there. Otherwise it goes bone by
    // bone, unsorted, and a time that two bones share appears twice.
    if (const int slot = getCurrentAnimIndex(); slot >= 0)
        for (const SkeletonBoneState* state : boneRows)
            addTimes(state->getBone().getBoneAnimations()[slot], times);
    return times;
}

Timeline::Times SkeletonEditor::getActiveMarkerTimes() const
{
    Timeline::Times times;
    // A selected cell hides the bone's times, even if its own animation is empty, just as the key
    // buttons then work on the cell.
    if (const CellAnimation* ofCell = getCellAnimation())
        addTimes(*ofCell, times);
    else if (const BoneAnimation* ofBone = getBoneAnimation())
        addTimes(*ofBone, times);
    return times;
}

Timeline::Times SkeletonEditor::getOtherMarkerTimes() const
{
    // The times of the selected bone are in here too, so they overlap with the active ones. The
    // root has no row and is added apart, which needs a skeleton whenever a slot is chosen.
    Timeline::Times times = getBoneKeyTimes();
    const int slot = getCurrentAnimIndex();
    if (slot >= 0)
        addTimes(getSkeleton()->getRootBone()->getBoneAnimations()[slot], times);
    // A cell animation exists only when a slot is chosen, so `slot` is a valid index in this loop.
    if (getCellAnimation())
        for (const ImageBoneLink* link : getOrderedLinks())
            addTimes(link->animations[slot], times);
    return times;
}
