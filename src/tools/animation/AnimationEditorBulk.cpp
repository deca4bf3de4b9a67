/*
 * Changes many frames or animations in one go: cell names, animation names, priorities and frame
 * offsets. The search windows call the replace methods, which work on the current animation or on
 * those in the filtered animation list, while the script commands for positions work on the
 * showing list. Both kinds turn listed names into definitions through animationsOf, edit these
 * directly and then refresh what the forms show.
 */
#include "tools/animation/AnimationEditor.h"

#include "core/text/Text.h"
#include "graphics/images/ImageMaps.h"

using namespace BGUI;

void AnimationEditor::bindScriptCommands()
{
    // Scaling and moving share one method. A move passes a factor of 1, which keeps the old offset
    // whole before the step is added.
    bindings.add("scaleFramePositions",
                 [this](double factor) { changeFramePositions(factor, {}); });
    bindings.add("moveFramePositions", [this](Vector2d step) { changeFramePositions(1, step); });
    bindings.add("centerFramePositionsX", [this] { centerFramePositions(true); });
    bindings.add("centerFramePositionsY", [this] { centerFramePositions(false); });
    bindings.add("topToRightAnims", [] {});
}

// An animation that is listed twice is returned twice.
std::vector<AnimationEditor::DefPtr> AnimationEditor::animationsOf(const ListBox& list)
{
    std::vector<DefPtr> animations;
    // A listed name that has no definition is skipped, so callers need no null check.
    for (int row = 0; row < list.getNumItems(); ++row)
        if (const DefPtr animation = AnimationDefs::get(list.getString(row)))
            animations.push_back(animation);
    return animations;
}

void AnimationEditor::searchAndReplaceFrames(AnimationDef& animation, const SearchForm& form,
                                             bool onlySelected)
{
    const ImageMaps& maps = ImageMaps::instance();
    for (int i = 0; i < animation.getNumFrames(); ++i) {
        // The selected row belongs to the current animation, so onlySelected makes sense for that
        // one alone.
        if (onlySelected && i != frameList->getSelected())
            continue;
        AnimationFrame& frame = *animation.getFrame(i);
        const std::string oldName = maps.getPairName(frame.pair);
        std::string name = oldName;
        searchAndReplace(name, form.getSearchString(), form.getReplaceString());
        // A frame changes only if the new name is an existing cell. Replacing "walk" with "run"
        // turns "walk_01" into "run_01" if there is such a cell, and otherwise leaves the frame as
        // it was.
        if (name != oldName && maps.imageMapCellExists(name)) {
            frame.setCell(name);
            markChanged();
        }
    }
}

void AnimationEditor::replaceInCurrent()
{
    if (const DefPtr animation = getCurrentAnimation()) {
        searchAndReplaceFrames(*animation, searchWindow, searchWindow.isOnlySelectedFrame());
        loadAnimation();
    }
}

void AnimationEditor::replaceInAll()
{
    const SearchAndReplaceAllWindow& form = searchAllWindow;
    // The definitions are collected before the loop, so the renames below can change the list's
    // items without disturbing the iteration.
    for (const DefPtr& animation : animationsOf(*animationList)) {
        searchAndReplaceFrames(*animation, form, false);

        std::string name = AnimationDefs::instance().getName(animation.get());
        if (form.isAnimationNameToo())
            searchAndReplace(name, form.getSearchString(), form.getReplaceString());
        // Cuts at the first " copy ", after any replacement: "walk copy 2" becomes "walk". A name
        // without it stays whole, because find then returns npos. If "walk" is still taken, rename
        // refuses and the animation keeps its old name.
        if (form.isRemoveCopyName())
            name = name.substr(0, name.find(" copy "));
        rename(animation, name);
    }
    // rename has already changed the items in place, so the selected string is the new name and
    // the selection survives the reload.
    reloadAndSelect(animationList->getSelectedString());
}

void AnimationEditor::replacePriorities()
{
    const SearchAndReplacePriorityWindow& form = priorityWindow;
    // Adding touches only priorities above 0: with 5 to add, 10 becomes 15 but 0 stays 0.
    // Replacing needs an exact match. The document is marked as changed only if a value really
    // differs.
    const auto replaced = [&](int priority) {
        int result = priority;
        if (form.isAddToPriority() && priority > 0)
            result = roundToInt(double(priority) + form.getReplacePriority()); // cannot overflow
        else if (!form.isAddToPriority() && priority == form.getSearchPriority())
            result = form.getReplacePriority();
        if (result != priority)
            markChanged();
        return result;
    };

    for (const DefPtr& animation : animationsOf(*animationList)) {
        if (form.isAnimPriorityReplace())
            animation->setPriority(replaced(animation->getPriority()));
        for (int i = 0; form.isFramePriorityReplace() && i < animation->getNumFrames(); ++i)
            animation->getFrame(i)->priority = replaced(animation->getFrame(i)->priority);
    }
    reloadAndSelect(animationList->getSelectedString());
}

// Reads the stored extents, which can lag behind edited frames. In this class only write and
// centerFramePositions recalculate them.
WorldBox AnimationEditor::extentsOf(const AnimationDef& animation)
{
    return {double(animation.getExtentX1()), double(animation.getExtentY1()),
            double(animation.getExtentX2()), double(animation.getExtentY2())};
}

std::optional<WorldBox> AnimationEditor::getShowingFrameExtents() const
{
    std::optional<WorldBox> all;
    for (const DefPtr& animation : animationsOf(*showingList)) {
        const WorldBox own = extentsOf(*animation);
        // The first box is joined with itself, so the union starts from a real box and not from
        // the origin: 10 to 20 and 30 to 40 give 10 to 40, not 0 to 40.
        all = all.value_or(own).joinedWith(own);
    }
    return all;
}

// Scales and then moves the offset of every frame of the showing animations.
void AnimationEditor::changeFramePositions(double factor, const Vector2d& step)
{
    for (const DefPtr& animation : animationsOf(*showingList)) {
        for (int i = 0; i < animation->getNumFrames(); ++i) {
            AnimationFrame& frame = *animation->getFrame(i);
            frame.offsetX = frame.offsetX * factor + step.x;
            frame.offsetY = frame.offsetY * factor + step.y;
            markChanged();
        }
    }
    // The current frame may be among those moved, so its offset label is refreshed.
    showFrameOffset();
}

// Moves the frames by as much as the middle of their stored extents is off the origin. The extents
// stay as they are.
void AnimationEditor::centerFramePositions(bool horizontally)
{
    // The shared box is built from stored extents, so these must be brought up to date first.
    for (const DefPtr& animation : animationsOf(*showingList))
        animation->calcExtents();
    const std::optional<WorldBox> box = getShowingFrameExtents();
    if (!box)
        return;
    // One step serves all the animations, which keeps their positions relative to each other. A
    // box from 10 to 30 has its middle at 20, so every frame moves by -20.
    changeFramePositions(1, horizontally ? Vector2d(-(box->left + box->right) / 2, 0)
                                         : Vector2d(0, -(box->top + box->bottom) / 2));
}
