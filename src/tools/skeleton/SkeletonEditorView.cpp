/*
 * Turns mouse input into edits of the pose and of key frames, and draws the view. A press decides
 * what is held and stores the edit as a function in drag: a bone end first, or a frame marker if
 * no bone end could be taken. Moves and the release go through dragTo, which runs that function
 * and then calls markChanged. The function holds plain pointers to bones or frames, so drag is
 * emptied at each press and release.
 */
#include "tools/skeleton/SkeletonEditor.h"

#include "core/Display.h"
#include "editor/Keys.h"
#include "graphics/Shapes.h"
#include "gui/input/Input.h"

#include <limits>

using namespace BGUI;

namespace {

// Pixels within which a press takes hold.
constexpr double boneReach = 20;
constexpr double markerReach = 8;

}

// Selects the bone whose end is at the pointer. Returns whether that end can be dragged.
bool SkeletonEditor::grabBone(const Vector2d& pointer)
{
    SkeletonBoneState* root = pose.getRootBoneState();
    SkeletonBoneState* closest = nullptr;
    double distance = std::numeric_limits<double>::max();
    root->findClosestBone(pointer.x, pointer.y, getViewTransform(), closest, distance);
    // The root is never taken, and a distance of exactly 20 is already too far.
    if (!closest || closest == root || distance >= boneReach)
        return false;

    boneList->setSelected(int(std::ranges::find(boneRows, closest) - boneRows.begin()));
    // The bone is selected by now, but an animation without a current frame has nothing to write
    // the move to. Returning false lets the press go on to the markers.
    if (getBoneAnimation() && !getBoneFrame())
        return false;

    // Keeps the end from jumping to the pointer. With the end at (100, 50) and a press at (106,
    // 47) the offset is (6, -3), and a move to (116, 47) asks for (110, 50).
    const Vector2d offset = pointer - getViewTransform() * closest->getEndPos();
    // Read once at the press, so letting go of the key during the drag changes nothing.
    const bool keepCells = !getBoneAnimation() && Input::instance().isDown(letterKey('P'));
    drag = [this, closest, offset, keepCells](const Vector2d& to) {
        if (keepCells)
            moveBoneEndUnderCells(*closest, to - offset);
        else
            moveBoneEnd(*closest, to - offset);
    };
    return true;
}

template <class Animation, class Frame>
void SkeletonEditor::grabMarker(Animation& animation, Frame* frame, const Vector2d& pointer)
{
    if (!frame)
        return;
    const Vector2d offset = pointer - timeline.getFrameMarkerPos(frame->time, true);
    if (offset.getR() >= markerReach)
        return;

    drag = [this, &animation, frame, offset](const Vector2d& to) {
        const double time = timeline.getFramePosOnSlider(to.x - offset.x);
        frame->time = static_cast<float>(timeline.getSnapPos(time, getBoneKeyTimes()));
        // A marker can be dragged past its neighbours, so the order is restored after each move.
        // The next move uses the same frame pointer, which must therefore survive the sort.
        animation.sortFrames();
        animation.computeCapEnds();
    };
}

void SkeletonEditor::messageMousePressed(int x, int y, int button)
{
    drag = {};
    lastPointer = Vector2d(x, y);
    // getSkeleton() is tested first because grabBone uses the root bone unchecked.
    if (getSkeleton() && !someChildContains(x, y) && !grabBone(lastPointer)) {
        const auto time = static_cast<float>(timeline.getFramePosOnSlider(x));
        if (CellAnimation* ofCell = getCellAnimation())
            grabMarker(*ofCell, ofCell->getCellAnimationFrame(time), lastPointer);
        else if (BoneAnimation* ofBone = getBoneAnimation())
            grabMarker(*ofBone, ofBone->getBoneAnimationFrame(time), lastPointer);
    }
    Window::messageMousePressed(x, y, button);
}

// A click without movement only selects.
void SkeletonEditor::dragTo(int x, int y)
{
    const Vector2d pointer(x, y);
    // The order matters: lastPointer changes only if something is held and no child is under the
    // pointer. A release where the last move ended repeats no edit.
    if (!drag || someChildContains(x, y) || std::exchange(lastPointer, pointer) == pointer)
        return;
    drag(pointer);
    markChanged();
}

void SkeletonEditor::messageMouseDrag(int x, int y, int button, bool moved)
{
    dragTo(x, y);
    Window::messageMouseDrag(x, y, button, moved);
}

void SkeletonEditor::messageMouseReleased(int x, int y, int button)
{
    dragTo(x, y);
    drag = {};
    Window::messageMouseReleased(x, y, button);
}

void SkeletonEditor::messageMouseReleasedOut(int x, int y, int button)
{
    drag = {};
    Window::messageMouseReleasedOut(x, y, button);
}

void SkeletonEditor::moveBoneEnd(SkeletonBoneState& state, const Vector2d& target)
{
    if (!getBoneAnimation())
        state.getBone().moveEndPointScreen(state, target, getViewTransform());
    else if (BoneAnimationFrame* frame = getBoneFrame())
        state.getBone().moveEndPointAnimScreen(state, target, getViewTransform(), *frame);
}

// Moves the bone in the base pose, and places every cell anew so that it stays where it was.
void SkeletonEditor::moveBoneEndUnderCells(SkeletonBoneState& state, const Vector2d& target)
{
    const auto skinOf = [](const ImageBoneLinkState& link) {
        return link.getBoneState().getSkinTransform().getMatrix2d();
    };
    std::vector<std::pair<ImageBoneLinkState*, Matrix2d>> skinsBefore;
    for (ImageBoneLinkState* link : pose.getOrderedBoneLinks())
        skinsBefore.emplace_back(link, skinOf(*link));

    state.getBone().moveEndPointScreen(state, target, getViewTransform());
    pose.getRootBoneState()->updateTree({});

    for (const auto& [link, before] : skinsBefore) {
        if (skinOf(*link) == before)
            continue;
        // A cell is placed by skin * link, so the new link must be inverse(after) * before * link
        // to keep that product. If the skin shifts from 0 to 5 along x, a link at 2 becomes -3,
        // and 5 - 3 is 2 again.
        const Matrix2df onBone =
            skinOf(*link).getInverse() * before * link->getTransform().getMatrix2d();
        link->getLink().translation = {onBone.tx, onBone.ty};
        link->getLink().angle = onBone.getAngle();
        link->computeTransform();
    }
}

void SkeletonEditor::draw()
{
    const Matrix2d view = getViewTransform();
    drawCells(view);
    if (show.bones)
        pose.drawBones(view, selectedBoneState);
    if (getSkeleton())
        timeline.drawMarkers(getActiveMarkerTimes(), getOtherMarkerTimes());

    // Only the height of the guide follows the view; the line spans the whole display at any zoom.
    const double y = (view * Vector2d(0, guideLineY)).y;
    Shapes::instance().drawLine(nullptr, 0, y, display.width, y, 0, 0.5, 0, 1);
    Window::draw();
}

void SkeletonEditor::drawCells(const Matrix2df& view)
{
    const ImageBoneLinkState* inFront = nullptr;
    for (const ImageBoneLinkState* link : pose.getOrderedBoneLinks()) {
        const bool isActive = &link->getBoneState() == selectedBoneState;
        if (isActive && show.activeInFront && !show.onlyActive)
            inFront = link;
        else if (isActive || !show.onlyActive)
            link->drawFromBone(view, 1);
    }
    if (inFront)
        inFront->drawFromBone(view, 1);
}
