/*
 * Edits the frames of the current animation through a list and a form for the selected row. A row
 * number is also the frame's index, so the list must keep the order and count of the animation's
 * frames. loadFrames fills the list, whose reports reach loadFrame through frameSelected, and
 * saveFrame writes the form back. Adding, removing and changing a frame are followed by
 * normalizeTimes and a reload, while moves and nudges update just what they affect.
 */
#include "tools/animation/AnimationEditor.h"

#include "core/text/Text.h"
#include "editor/Keys.h"
#include "graphics/images/ImageMaps.h"

using namespace BGUI;

void AnimationEditor::addFrameForm(int x)
{
    const int x2 = x + 125;
    addLabel("Frames In Animation", {x, 230});
    // The list reports to frameSelected and not straight to loadFrame, because the preview time
    // has to follow the selection too.
    frameList = &widgets.addList("frames", {x, 250}, 245, 110, [this] { frameSelected(); });
    widgets.addButton("Add (F)rame", {x, 364}, 120, [this] { addFrame(); });
    widgets.addButton("Up", {x2, 364}, 120, [this] { moveCurrentFrame(-1); });
    widgets.addButton("Remove", {x, 389}, 120, [this] { removeFrame(); });
    widgets.addButton("Down", {x2, 389}, 120, [this] { moveCurrentFrame(1); });
    widgets.addButton("Search & Replace", {x, 414}, 245, [this] { searchWindow.open(); });

    // Each box is paired with the member it edits. loadFrame and saveFrame both loop over this
    // table, so a further flag needs only a row here.
    frameForm.flags = {
        {&addCheckBox("Flip X", {x, 446}), &AnimationFrame::flipX},
        {&addCheckBox("Flip Y", {x2, 446}), &AnimationFrame::flipY},
        {&addCheckBox("Interpolate With Next", {x, 474}), &AnimationFrame::interpolate},
        {&addCheckBox("Smooth In", {x, 502}), &AnimationFrame::smoothIn},
        {&addCheckBox("Smooth Out", {x2, 502}), &AnimationFrame::smoothOut},
    };
    frameForm.length = &addDecimalInput("Frame Length:", {x, 532});
    frameForm.angle = &addDecimalInput("Frame Angle:", {x2, 532});
    frameForm.scale = &addDecimalInput("Frame Scale:", {x, 578});
    frameForm.opacity = &addDecimalInput("Frame Opacity:", {x2, 578});
    frameForm.priority = &addIntegerInput("Frame Priority:", {x, 624});
    widgets.addButton("Set Frame", {x2, 643}, 120, [this] { saveFrame(); });
    frameForm.offset = &addLabel("", {x, 674});
}

AnimationFrame* AnimationEditor::getCurrentFrame() const
{
    const DefPtr animation = getCurrentAnimation();
    return animation ? animation->getFrame(frameList->getSelected()) : nullptr;
}

void AnimationEditor::loadFrames()
{
    frameList->clear();
    const DefPtr animation = getCurrentAnimation();
    for (int i = 0; animation && i < animation->getNumFrames(); ++i) {
        const ImageMapCellPair* pair = animation->getFrame(i)->pair;
        // A frame without a cell is listed by its index, so that it still takes up a row and later
        // rows keep matching their frames.
        frameList->addItem(pair ? ImageMaps::instance().getPairName(pair) : intToString(i));
    }
}

void AnimationEditor::loadFrame()
{
    const auto& form = frameForm;
    const AnimationFrame* frame = getCurrentFrame();
    // The flags and the offset label cope with a missing frame themselves: the boxes are unticked
    // and the label is emptied.
    for (const auto& [box, flag] : form.flags)
        box->setSelected(frame && frame->*flag);
    showFrameOffset();
    if (!frame) {
        for (TextInput* input : {form.length, form.angle, form.scale, form.opacity, form.priority})
            input->setText("");
        return;
    }

    showNumber(*form.length, frame->length);
    showNumber(*form.angle, frame->angle);
    showNumber(*form.scale, frame->scale);
    showNumber(*form.opacity, frame->opacity);
    form.priority->setText(frame->priority);
}

void AnimationEditor::saveFrame()
{
    const auto& form = frameForm;
    AnimationFrame* frame = getCurrentFrame();
    if (!frame)
        return;

    for (const auto& [box, flag] : form.flags)
        frame->*flag = box->getSelected();
    // Length and scale must be positive, or the old value stays. Angle and opacity accept 0 and
    // negative numbers, and become 0 if the entry is too large.
    if (enteredFloat(*form.length) > 0)
        frame->length = form.length->getTextDouble();
    if (const float scale = enteredFloat(*form.scale); scale > 0)
        frame->scale = scale;
    frame->angle = enteredFloat(*form.angle);
    frame->opacity = enteredFloat(*form.opacity);
    frame->priority = form.priority->getTextInt();

    getCurrentAnimation()->normalizeTimes();
    markChanged();
    // Reading the frame back replaces entries that were not accepted, and shows the length as it
    // is after normalizeTimes.
    loadFrame();
}

void AnimationEditor::showFrameOffset()
{
    const AnimationFrame* frame = getCurrentFrame();
    frameForm.offset->setText(frame ? "Offset: (" + doubleToStringRemoveZeros(frame->offsetX) +
                                          ", " + doubleToStringRemoveZeros(frame->offsetY) + ")"
                                    : "");
}

void AnimationEditor::addFrame()
{
    const DefPtr animation = getCurrentAnimation();
    if (!animation || cellList->getSelected() < 0)
        return;
    // The new frame goes in with a length of 1, and the times are normalized with it included.
    animation->addFrame(cellList->getSelectedString(), {.length = 1});
    animation->normalizeTimes();
    markChanged();
    loadAnimation();
}

void AnimationEditor::removeFrame()
{
    if (!getCurrentFrame())
        return;
    const DefPtr animation = getCurrentAnimation();
    // The row is used before loadAnimation clears the list and with it the selection.
    animation->deleteFrame(frameList->getSelected());
    animation->normalizeTimes();
    markChanged();
    loadAnimation();
}

void AnimationEditor::moveCurrentFrame(int delta)
{
    const int row = frameList->getSelected();
    AnimationFrame* frame = getCurrentFrame();
    // Moving the first row up or the last row down depends on getFrame returning null for an index
    // outside the frames. The lengths only change places, so the times are not normalized again.
    AnimationFrame* other = frame ? getCurrentAnimation()->getFrame(row + delta) : nullptr;
    if (!other)
        return;
    std::swap(*frame, *other); // first, because the list's report loads the frame of the new row
    frameList->swapItems(row, row + delta);
    markChanged();
}

void AnimationEditor::nudgeFrame(int key, bool fine)
{
    const std::optional<Vector2d> direction = nudgeDirection(key);
    AnimationFrame* frame = getCurrentFrame();
    if (!direction || !frame)
        return;

    // The direction is taken to lie along one axis, so x + y is its signed size: (-1, 0) gives -1
    // and moves offsetX back.
    double& offset = direction->x != 0 ? frame->offsetX : frame->offsetY;
    // Only a press that moves a frame is counted. With less than 0.2 seconds between presses, the
    // first 16 move by 1, the next 15 by 5 and later ones by 25; fine steps are 0.01, 0.05 and
    // 0.3.
    offset += (direction->x + direction->y) * nudges[key].press(fine);
    // Coarse steps return to whole numbers, so 3.4 moved by 1 becomes 4. Fine steps keep their
    // fraction.
    if (!fine)
        offset = roundToInt(offset);
    markChanged();
    showFrameOffset();
}
