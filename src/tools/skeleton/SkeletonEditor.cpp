/*
 * Runs the skeleton window as a whole: choosing, copying, deleting and saving skeletons, and
 * refreshing what the window shows. A chosen name goes through chooseSkeleton to activateSkeleton,
 * which registers a copy for editing and has the pose rebuilt from it. An update moves the
 * timeline, applies a finished bone name, refreshes the value fields and animates the pose last,
 * so that it shows the changes made before. Saving writes the registry first and gives the entity
 * definitions their copies only if that succeeded.
 */
#include "tools/skeleton/SkeletonEditor.h"

#include "core/Display.h"
#include "core/text/Text.h"
#include "core/time/Timer.h"
#include "editor/Keys.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "gui/ScreenNames.h"
#include "gui/input/DEvent.h"
#include "tools/LoadChecks.h"

using namespace BGUI;

namespace {

constexpr double zoomMin = 0.02;
constexpr double zoomRange = 2.98;
constexpr int numberWidth = 140;
constexpr int numberLabelWidth = 90;

}

SkeletonEditor::SkeletonEditor()
    : AssetEditor(ScreenName::skeletonEditor, skeletonsFile, skeletonsLoadedWhole()),
      nameWindow(*this, [this](const SkeletonPtr& skeleton) {
          markChanged();
          activateSkeleton(skeleton);
      })
{
    menus.add("View",
              {toggle("Center Point", show.centrePoint), toggle("Bounds", show.bounds),
               toggle("Showing Bounds", show.showingBounds), toggle("Showing Bones", show.bones),
               toggle("Show Only Active", show.onlyActive),
               toggle("Show Active In Front", show.activeInFront)});
    menus.add("Properties",
              {{"Default Pos All Cells", [this] { setDefaultPos(getOrderedLinks()); }}});
    addBackgroundMenu(Background::grey);

    const int rightColumn = display.width - 260;
    addSkeletonWidgets();
    addBoneWidgets();
    addCellWidgets(rightColumn);
    addKeyFrameWidgets(rightColumn);
    // The slider starts where the zoom is 1: (1 - 0.02) / 2.98 is about 0.329, which
    // getViewTransform turns back into 0.02 + 0.329 * 2.98.
    zoomSlider = &addSlider("zoom", Place::bottomRight(20, 20), 200, (1 - zoomMin) / zoomRange);
    footstep.setPlaySoundTrigger("cat_footstep", 0.2);

    bindings.add("copyIdleToOtherAnimations", [this] {
        if (!getSkeleton())
            return;
        // The drag may hold key frames that the copying replaces.
        drag = {};
        getSkeleton()->copyIdleToOtherAnimations();
        markChanged();
    });
}

void SkeletonEditor::addSkeletonWidgets()
{
    addLabel("Skeleton:", {5, 32});
    skeletonSelector = &widgets.add<SkeletonSelectorInput>({105, 32});
    skeletonSelector->setOnEntered([this] { chooseSkeleton(); });
    widgets.addButton("Add", {315, 30}, 80, [this] { nameWindow.askForNew(); })
        .setName("Add Skeleton");
    widgets.addButton("Delete", {397, 30}, 80, [this] { askToDelete(); });
    widgets.addButton("Edit Name", {479, 30}, 90, [this] {
        if (getSkeleton())
            nameWindow.askToRename(getSkeleton());
    });
}

// The input leaves space for a label at `place`.
TextInput& SkeletonEditor::addNumberInput(const std::string& name, Place place,
                                          const std::string& text)
{
    TextInput& input = widgets.addInput(name, {place.x + numberLabelWidth, place.y}, numberWidth);
    input.setFloatsOnly(true);
    input.setText(text);
    return input;
}

// Only typing sets a value, so that it is never rounded by being shown.
void SkeletonEditor::addValueField(const std::string& label, Place place,
                                   std::function<std::optional<float>()> get,
                                   std::function<void(float value, float before)> set)
{
    TextInput& input = addNumberInput(label, place, "");
    // The action below keeps a reference to the new field. It stays valid because a deque doesn't
    // move its elements on push_back.
    valueFields.push_back({addLabel(label, place), input, std::move(get)});
    widgets.setAction(input, [this, &field = valueFields.back(), set = std::move(set)] {
        const float value = field.input.getTextFloat();
        // Asking `get` again lets the setters use the selected bone or key frame without a check
        // of their own. Text that gives no finite number changes nothing.
        if (!field.get() || !std::isfinite(value))
            return;
        set(value, field.before);
        markChanged();
    });
}

void SkeletonEditor::updateValueFields()
{
    colourButtons.setVisible(getCellFrame() != nullptr);
    for (ValueField& field : valueFields) {
        const std::optional<float> value = field.get();
        field.label.setVisible(value.has_value());
        field.input.setVisible(value.has_value());
        if (!value) {
            // A hidden input gives up the keyboard, so that it shows the current value and not the
            // old text when it comes back.
            field.input.setActive(false);
        } else if (!field.input.isActive()) {
            field.input.setText(floatToString(*value));
            // Changes only while nobody types: if 130 was shown, it stays 130 however the text is
            // edited, until the input is left.
            field.before = *value;
        }
    }
}

void SkeletonEditor::chooseSkeleton()
{
    const std::string name = trimmed(skeletonSelector->getText());
    if (const SkeletonPtr named = SkeletonManager::instance().getSkeleton(name))
        activateSkeleton(named);
    else if (getSkeleton())
        skeletonSelector->setText(getSkeleton()->getName());
}

void SkeletonEditor::activateSkeleton(SkeletonPtr skeleton)
{
    // Comes before the early return, so that a rename of the current skeleton shows in the
    // selector too.
    skeletonSelector->setText(skeleton ? skeleton->getName() : "");
    if (skeleton == getSkeleton())
        return;

    applyBoneName(); // of the skeleton that is being left
    // A skeleton is copied on its first activation only; later the registered copy is found in
    // ownSkeletons and edited further. Null, as after a deletion, passes through.
    if (skeleton && !ownSkeletons.contains(skeleton)) {
        skeleton = std::make_shared<Skeleton>(*skeleton);
        SkeletonManager::instance().addSkeleton(skeleton);
        ownSkeletons.insert(skeleton);
    }
    selectedBoneState = nullptr;
    pose.setSkeleton(skeleton);
    rebuildPose(nullptr);
}

void SkeletonEditor::askToDelete()
{
    const SkeletonPtr skeleton = getSkeleton();
    if (!skeleton)
        return;
    // The question keeps its own pointer, so the answer deletes the skeleton that was asked about.
    confirmWindow.ask("Delete " + skeleton->getName() + "?", [this, skeleton] {
        SkeletonManager::instance().removeSkeleton(skeleton);
        // Otherwise the next save would still give copies of it to the definitions that use its
        // name.
        ownSkeletons.erase(skeleton);
        activateSkeleton(nullptr);
        markChanged();
    });
}

Matrix2d SkeletonEditor::getViewTransform() const
{
    Matrix2d view;
    view.setTranslate(display.width / 2, display.height / 2);
    view.scale(zoomMin + zoomSlider->getSliderValue() * zoomRange);
    return view;
}

void SkeletonEditor::updateSelf()
{
    timeline.update(getBoneKeyTimes());
    // While the input has the keyboard the name is unfinished, and applying it would rename the
    // bone in the middle of typing.
    if (!boneNameInput->isActive())
        applyBoneName();
    updateValueFields();
    AssetEditor::updateSelf();
    updatePose();
}

void SkeletonEditor::updatePose()
{
    const float time = timeline.getTime();
    if (SkeletonBoneState* root = pose.getRootBoneState())
        root->updateTreeAnim({}, getCurrentAnimIndex(), time, lastAnimTime, &footstep);
    lastAnimTime = time;
}

void SkeletonEditor::messageCallback(DEvent& event)
{
    constexpr double guideSpeed = 100; // skeleton units a second

    if (event.type == DEvent::keyPressed && event.key == keyEnter)
        for (Window* child : std::vector(getChildren()))
            if (dynamic_cast<TextInput*>(child))
                child->setActive(false);

    switch (isShortcut(event) ? event.key : -1) {
    case letterKey('S'):
        save();
        break;
    case letterKey('U'):
        guideLineY -= guideSpeed * Timer::dt;
        break;
    case letterKey('J'):
        guideLineY += guideSpeed * Timer::dt;
        break;
    case letterKey('O'):
        guideLineY -= 1;
        break;
    case letterKey('L'):
        guideLineY += 1;
        break;
    case letterKey('C'):
        if (const BoneAnimation* animation = getBoneAnimation())
            copiedAnimation = *animation;
        break;
    case letterKey('V'):
        pasteAnimation();
        break;
    }
    Window::messageCallback(event);
}

bool SkeletonEditor::write()
{
    // A name that is still being typed is saved too.
    applyBoneName();
    // After a failed save the definitions keep the skeletons they had.
    if (!SkeletonManager::instance().save())
        return false;
    updateDefinitions();
    return true;
}

// Definitions that shared a skeleton share its successor, and so do the creatures of the gallery. Those
// in a level keep the old one.
void SkeletonEditor::updateDefinitions() const
{
    auto definitions = EatenEntityDefs::instance().getDisplayEntities();
    for (const auto& [name, definition] : ElementEntityDefs::instance().getDefs())
        definitions.push_back(definition);

    for (const SkeletonPtr& edited : ownSkeletons) {
        // One successor for each old skeleton: if A and B share one and C has another of the same
        // name, A and B get one copy and C a second. The keys also keep the old skeletons alive,
        // so a new one can't take an old one's address during the loop.
        std::map<SkeletonPtr, SkeletonPtr> successors;
        for (const ElementEntity::Pointer& definition : definitions) {
            const SkeletonPtr old = definition->getSkeleton();
            // Compared by name, since a definition doesn't hold the edited skeleton itself but the
            // one it was copied from or an earlier successor.
            if (!old || old->getName() != edited->getName())
                continue;
            SkeletonPtr& successor = successors[old];
            if (!successor)
                successor = std::make_shared<Skeleton>(*edited);
            definition->setSkeleton(successor);
            // The state belongs to the old skeleton, so it is made anew. A definition without a
            // state stays without.
            if (definition->getSkeletonState())
                definition->setSkeletonState(std::make_unique<SkeletonState>(successor));
        }
    }
}
