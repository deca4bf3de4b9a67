/*
 * Builds the animation editing window and handles whole animations: listing, filtering, adding,
 * renaming, copying, deleting and saving them. The list widgets hold names, not pointers, and the
 * actions look an animation up by its selected name, so the lists must stay in step with
 * AnimationDefs. Selecting a row reports to loadAnimation, which fills the frame list and the
 * form, and saveAnimation takes the form back. Edits change the definitions in memory and call
 * markChanged; write then recalculates extents and saves the registry.
 */
#include "tools/animation/AnimationEditor.h"

#include "core/Display.h"
#include "core/math/RandomNumbers.h"
#include "core/text/Text.h"
#include "editor/Keys.h"
#include "graphics/images/ImageMaps.h"
#include "gui/ScreenNames.h"
#include "gui/input/DEvent.h"
#include "tools/LoadChecks.h"

#include <limits>

using namespace BGUI;

namespace {

// Two inputs fit side by side in a column 245 wide: the first covers 0 to 115, and the second
// starts at 125 and ends at 240.
constexpr int inputWidth = 115;

}

// The load check runs in the initializer because the registry is certain to be unedited by this
// window at that point.
AnimationEditor::AnimationEditor()
    : AssetEditor(ScreenName::animationEditor, animationsFile, animationsLoadedWhole())
{
    addBackgroundMenu(Background::black);
    menus.add("View", {toggle("Center Point", showCentre), toggle("Bounds", showBounds),
                       toggle("Showing Bounds", showShowingBounds)});

    const int rightColumn = display.width - 260;
    // No list is filled during construction. Filling the animation list runs loadAnimation, which
    // writes to inputs that are null until the forms below have been added; messageBecomeVisible
    // loads the lists later.
    addLists();
    addAnimationForm(rightColumn);
    addFrameForm(rightColumn);
    addPlayControls();
    bindScriptCommands();
}

void AnimationEditor::addLists()
{
    addLabel("Cells", {10, 28});
    cellList = &widgets.addList("cells", {10, 48}, 250, 170);

    addLabel("Animations", {10, 222});
    animationList =
        &widgets.addList("animations", {10, 242}, 250, 150, [this] { loadAnimation(); });
    widgets.addButton("Add", {10, 396}, 123, [this] { addAnimation(); });
    widgets.addButton("Delete", {137, 396}, 123, [this] { askToDelete(); });
    widgets.addButton("D(u)plicate", {10, 421}, 123, [this] { duplicateAnimation(); });

    addLabel("Showing Animations", {10, 452});
    showingList = &widgets.addList("showing", {10, 472}, 250, 100);
    widgets.addButton("S(h)ow", {10, 576}, 123, [this] { showAnimationAction(); });
    // A selection in the showing list does not change what the forms edit. This button carries it
    // over to the animation list, which does.
    widgets.addButton("Select", {137, 576}, 123, [this] {
        if (showingList->getSelected() >= 0)
            animationList->setSelected(showingList->getSelectedString());
    });
    widgets.addButton("Hide", {10, 601}, 123,
                      [this] { showingList->removeItem(showingList->getSelected()); });

    filterInput = &widgets.addInput("filter", {10, 642}, 166);
    // Both the cell list and the animation list are filtered by this pattern, so it starts as one
    // that matches every name.
    filterInput->setText("*");
    widgets.addButton("Filter", {180, 640}, 80, [this] { loadLists(); });
    widgets.addButton("Search & Replace All", {10, 680}, 250, [this] { searchAllWindow.open(); });
    widgets.addButton("Search & Replace Priority", {10, 705}, 250,
                      [this] { priorityWindow.open(); });
}

void AnimationEditor::addAnimationForm(int x)
{
    animationForm.name = &addInput("Animation Name:", {x, 28}, 245);
    animationForm.time = &addDecimalInput("Anim Length:", {x, 74});
    animationForm.priority = &addIntegerInput("Animation Priority:", {x + 125, 74});
    animationForm.centreX = &addDecimalInput("Center:", {x, 120});
    animationForm.centreY = &addDecimalInput("", {x + 125, 120});
    animationForm.looping = &addCheckBox("Loop Animation", {x, 168});
    widgets.addButton("Set Anim", {x, 198}, 120, [this] { saveAnimation(); });
}

TextInput& AnimationEditor::addInput(const std::string& label, Place place, int width)
{
    addLabel(label, place);
    return widgets.addInput(label, {place.x, place.y + 20}, width);
}

TextInput& AnimationEditor::addDecimalInput(const std::string& label, Place place)
{
    TextInput& input = addInput(label, place, inputWidth);
    input.setFloatsOnly(true);
    return input;
}

TextInput& AnimationEditor::addIntegerInput(const std::string& label, Place place)
{
    TextInput& input = addInput(label, place, inputWidth);
    input.setIntsOnly(true);
    return input;
}

void AnimationEditor::showNumber(TextInput& input, double number)
{
    input.setText(doubleToStringRemoveZeros(number));
}

// Text beyond the range of a float, such as 1e39, becomes 0. Where a positive number is needed,
// the caller then keeps the old value; elsewhere the 0 is stored.
float AnimationEditor::enteredFloat(const TextInput& input)
{
    const float number = input.getTextFloat();
    return std::isfinite(number) ? number : 0;
}

void AnimationEditor::updateSelf()
{
    // Each nudge measures the time since its key was last pressed. Without this update, slow
    // presses would count as quick repeats and the steps would grow.
    for (auto& [key, nudge] : nudges)
        nudge.update();
    updatePreviewTime();
    AssetEditor::updateSelf();
}

void AnimationEditor::messageCallback(DEvent& event)
{
    // Other shortcut keys go to nudgeFrame, which ignores those without a direction. Window gets
    // the event in either case.
    if (isShortcut(event)) {
        if (event.key == letterKey('F'))
            addFrame();
        else if (event.key == letterKey('H'))
            showAnimationAction();
        else if (event.key == letterKey('U'))
            duplicateAnimation();
        else
            nudgeFrame(event.key, event.shift);
    }
    Window::messageCallback(event);
}

// The name is looked up on every call and no pointer is cached, so a rename or deletion cannot
// leave an outdated selection behind. A negative row means that nothing is selected.
AnimationEditor::DefPtr AnimationEditor::getCurrentAnimation() const
{
    return animationList->getSelected() >= 0
               ? AnimationDefs::get(animationList->getSelectedString())
               : nullptr;
}

void AnimationEditor::loadLists()
{
    loadCells();
    loadAnimations();
}

void AnimationEditor::loadCells()
{
    const ImageMaps& maps = ImageMaps::instance();
    std::vector<const ImageMapCellPair*> pairs;
    // The limit is the largest int so that the result is not cut short; the user's pattern is
    // applied below, to the pair names.
    maps.getSearchedList("", std::numeric_limits<int>::max(), pairs);

    cellList->clear();
    for (const ImageMapCellPair* pair : pairs)
        if (const std::string name = maps.getPairName(pair);
            wildcardMatch(filterInput->getText(), name))
            cellList->addItem(name);
    cellList->setSelected(0);
}

void AnimationEditor::loadAnimations()
{
    animationList->clear();
    for (const auto& [name, animation] : AnimationDefs::instance().getAll())
        if (wildcardMatch(filterInput->getText(), name))
            animationList->addItem(name);
    animationList->setSelected(0);
}

// Loading selects row 0 before the named row, so the form is overwritten on the way. Callers must
// have read what they need from it by then.
void AnimationEditor::reloadAndSelect(const std::string& name)
{
    loadAnimations();
    animationList->setSelected(name);
}

// Besides answering the animation list's reports, this is called directly after frames are added,
// removed or given new cells, because the selected animation stays the same then.
void AnimationEditor::loadAnimation()
{
    loadFrames();
    const auto& form = animationForm;
    const DefPtr animation = getCurrentAnimation();
    form.looping->setSelected(animation && animation->getLooping());
    if (!animation) {
        for (TextInput* input : {form.name, form.time, form.priority, form.centreX, form.centreY})
            input->setText("");
        return;
    }

    // An animation that reaches the form may be edited, so it is noted here for write.
    editedAnimations.insert(animation);
    form.name->setText(animationList->getSelectedString());
    form.priority->setText(animation->getPriority());
    showNumber(*form.time, animation->getTime());
    showNumber(*form.centreX, animation->getCustomCenterX());
    showNumber(*form.centreY, animation->getCustomCenterY());
}

void AnimationEditor::saveAnimation()
{
    const DefPtr animation = getCurrentAnimation();
    if (!animation)
        return;

    const auto& form = animationForm;
    const std::string name = form.name->getText();
    // The pointer was fetched before the rename, so the fields below go to the same animation
    // under either name. A refused name does not stop them from being saved.
    rename(animation, name);
    if (enteredFloat(*form.time) > 0)
        animation->setTime(form.time->getTextDouble());
    animation->setPriority(form.priority->getTextInt());
    animation->setCustomCenterX(form.centreX->getTextDouble());
    animation->setCustomCenterY(form.centreY->getTextDouble());
    animation->setLooping(form.looping->getSelected());
    markChanged();
    reloadAndSelect(name);
}

// Returns false for a name that is empty or taken.
bool AnimationEditor::rename(const DefPtr& animation, const std::string& newName)
{
    AnimationDefs& defs = AnimationDefs::instance();
    const std::string oldName = defs.getName(animation.get());
    // The registry decides first. If the lists changed without it, they would hold a name that
    // finds no definition.
    if (!defs.changeName(animation, newName))
        return false;
    animationList->changeItem(oldName, newName);
    showingList->changeItem(oldName, newName);
    markChanged();
    return true;
}

// A name of digits passes every filter, so the new animation is always listed.
void AnimationEditor::addAnimation()
{
    const std::string name = intToString(randomInt(0, 500));
    AnimationDefs::instance().addAnimation(name);
    markChanged();
    reloadAndSelect(name);
}

void AnimationEditor::askToDelete()
{
    if (!getCurrentAnimation())
        return;
    const std::string name = animationList->getSelectedString();
    // The name is captured by value, so the answer applies to the animation that was asked about.
    // The showing list can hold a name several times, hence the loop.
    confirmWindow.ask("Delete " + name + "?", [this, name] {
        AnimationDefs::instance().deleteAnimation(name);
        while (showingList->getItem(name) >= 0)
            showingList->removeItem(showingList->getItem(name));
        markChanged();
        loadAnimations();
    });
}

void AnimationEditor::duplicateAnimation()
{
    const DefPtr animation = getCurrentAnimation();
    if (!animation)
        return;

    AnimationDefs& defs = AnimationDefs::instance();
    const std::string name = animationList->getSelectedString();
    const auto copyName = [&name](int number) { return name + " copy " + intToString(number); };
    // Takes the first free number: if "walk copy 1" exists, the next copy of "walk" is "walk copy
    // 2".
    int number = 1;
    while (defs.animationExists(copyName(number)))
        ++number;
    defs.addCopiedAnimation(copyName(number), *animation);
    markChanged();
    reloadAndSelect(name);
}

void AnimationEditor::showAnimationAction()
{
    if (!getCurrentAnimation())
        return;
    showingList->addItem(animationList->getSelectedString());
    // Swapping the new item up row by row keeps the others in order: A B C with D added becomes D
    // A B C.
    for (int row = showingList->getNumItems() - 1; row > 0; --row)
        showingList->swapItems(row, row - 1);
    showingList->setSelected(0);
}

bool AnimationEditor::write()
{
    // After a save has emptied the set, the current animation can be edited further without being
    // loaded again, so it is added here.
    if (const DefPtr current = getCurrentAnimation())
        editedAnimations.insert(current);
    for (const DefPtr& animation : std::exchange(editedAnimations, {}))
        animation->calcExtents();
    return AnimationDefs::instance().writeXML();
}
