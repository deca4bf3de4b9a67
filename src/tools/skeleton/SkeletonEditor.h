#pragma once

#include "editor/dialogs/ColourPickerWindow.h"
#include "graphics/skeleton/SkeletonState.h"
#include "graphics/skeleton/TriggerCallback.h"
#include "scripting/ScriptBindings.h"
#include "tools/AssetEditor.h"
#include "tools/skeleton/EnterSkeletonNameWindow.h"
#include "tools/skeleton/NameSelector.h"
#include "tools/skeleton/Timeline.h"

#include <deque>
#include <set>

// Edits the skeletons of SkeletonManager: their bones, the cells on them and the key frames of both.
//
// A pose breaks when bones or cells of its skeleton come or go, and creatures all over the game hold
// poses. So a skeleton is replaced in the registry by a copy before it is edited, and the editor has
// the only pose of that copy. Saving gives the entity definitions copies of the edited skeletons.
class SkeletonEditor : public AssetEditor {
public:
    using SkeletonPtr = SkeletonManager::SkeletonPtr;

    SkeletonEditor();

    // Each of these may return null.
    const SkeletonPtr& getSkeleton() const { return pose.getSkeleton(); }
    SkeletonBoneState* getSelectedBoneState() const { return selectedBoneState; }
    ImageBoneLink* getSelectedBoneLink() const;
    BoneAnimation* getBoneAnimation() const; // of the selection, in the current slot
    CellAnimation* getCellAnimation() const;

    const SkeletonState& getPose() const { return pose; }
    const Timeline& getTimeline() const { return timeline; }
    BGUI::Matrix2d getViewTransform() const; // from the skeleton's space to the screen

    void updateSelf() override;
    void draw() override;
    void messageMousePressed(int x, int y, int button) override;
    void messageMouseDrag(int x, int y, int button, bool moved) override;
    void messageMouseReleased(int x, int y, int button) override;
    void messageMouseReleasedOut(int x, int y, int button) override;
    void messageCallback(BGUI::DEvent& event) override;

private:
    // A labelled number that follows the selection. It is hidden while `get` returns nothing.
    struct ValueField {
        BGUI::Label& label;
        BGUI::TextInput& input;
        std::function<std::optional<float>()> get;
        float before = 0; // the value that typing replaces
    };
    enum class BoneValue { angle, length, translateX, translateY };

    // The window and whole skeletons (SkeletonEditor.cpp)
    void addSkeletonWidgets();
    BGUI::TextInput& addNumberInput(const std::string& name, Place place, const std::string& text);
    void addValueField(const std::string& label, Place place,
                       std::function<std::optional<float>()> get,
                       std::function<void(float value, float before)> set);
    void updateValueFields();
    void chooseSkeleton();
    void activateSkeleton(SkeletonPtr skeleton);
    void askToDelete();
    void updatePose();
    bool write() override;
    void updateDefinitions() const;

    // Bones and cells (SkeletonEditorBones.cpp)
    void addBoneWidgets();
    void addCellWidgets(int x);
    void rebuildPose(const SkeletonBone* boneToSelect);
    void activateSkeletonBone();
    SkeletonBone* getSelectedBone() const;
    void applyBoneName();
    void addBone();
    void removeBone();
    void repopulateCellListBox(int rowToSelect);
    std::vector<ImageBoneLink*> getOrderedLinks() const;
    void setDrawOrder(const std::vector<ImageBoneLink*>& links);
    void addCell();
    void removeCell();
    void changeToCell();
    void moveInDrawOrder(int places);
    void setDefaultPos(const std::vector<ImageBoneLink*>& links);

    // Values and key frames (SkeletonEditorKeyFrames.cpp)
    Timeline::Controls addTimelineWidgets();
    void addKeyFrameWidgets(int x);
    int getCurrentAnimIndex() const;          // -1 for the base pose
    BoneAnimationFrame* getBoneFrame() const; // at the timeline's position, or null
    CellAnimationFrame* getCellFrame() const;
    std::optional<float> getBoneValue(BoneValue which) const;
    void setBoneValue(BoneValue which, float value, float before);
    void activateColourPicker(int corner); // -1 for the colour of the whole cell
    void addKeyFrame();
    void removeKeyFrame();
    void pasteAnimation();
    Timeline::Times getBoneKeyTimes() const;
    Timeline::Times getActiveMarkerTimes() const;
    Timeline::Times getOtherMarkerTimes() const;

    // The pointer and drawing (SkeletonEditorView.cpp)
    bool grabBone(const BGUI::Vector2d& pointer);
    template <class Animation, class Frame>
    void grabMarker(Animation& animation, Frame* frame, const BGUI::Vector2d& pointer);
    void dragTo(int x, int y);
    void moveBoneEnd(SkeletonBoneState& state, const BGUI::Vector2d& target);
    void moveBoneEndUnderCells(SkeletonBoneState& state, const BGUI::Vector2d& target);
    void drawCells(const BGUI::Matrix2df& view);

    // All of these belong to `widgets`.
    SkeletonSelectorInput* skeletonSelector = nullptr;
    CellSelector* cellSelector = nullptr;
    BGUI::ListBox* boneList = nullptr;
    BGUI::ListBox* animationList = nullptr;
    BGUI::ListBox* cellList = nullptr;
    BGUI::TextInput* boneNameInput = nullptr;
    BGUI::CheckBox* translationOnlyBox = nullptr;
    BGUI::CheckBox* triggerBox = nullptr;
    BGUI::Slider* zoomSlider = nullptr;
    std::deque<ValueField> valueFields; // their addresses must not change

    Widgets colourButtons{*this};
    Timeline timeline{addTimelineWidgets()};
    EnterSkeletonNameWindow nameWindow;
    ColourPickerWindow colourPicker{*this};

    struct {
        bool centrePoint = true; // these three only keep their check marks
        bool bounds = false;
        bool showingBounds = false;
        bool bones = true;
        bool onlyActive = false;
        bool activeInFront = false;
    } show;
    double guideLineY = 250; // skeleton units

    std::set<SkeletonPtr> ownSkeletons; // registered ones that no creature has
    SkeletonState pose{nullptr};
    std::vector<SkeletonBoneState*> boneRows; // of the pose; one for each row of the list
    SkeletonBoneState* selectedBoneState = nullptr;
    float lastAnimTime = 0;
    TriggerCallback footstep;
    std::optional<BoneAnimation> copiedAnimation;

    // Moves what the pointer holds. Whatever replaces bones or key frames empties it first.
    std::function<void(const BGUI::Vector2d& pointer)> drag;
    BGUI::Vector2d lastPointer;
    ScriptBindings bindings;
};
