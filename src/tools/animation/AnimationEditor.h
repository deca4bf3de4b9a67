#pragma once

#include "graphics/sprites/AnimationDefs.h"
#include "scripting/ScriptBindings.h"
#include "tools/AssetEditor.h"
#include "tools/animation/Nudge.h"
#include "tools/animation/SearchAndReplaceWindows.h"
#include "world/WorldBox.h"

#include <map>
#include <set>

// Edits the flip-book animations of BGUI::AnimationDefs, and previews several of them together. The
// lists are the selection: they report every change at once, and the forms follow.
class AnimationEditor : public AssetEditor {
public:
    using DefPtr = BGUI::AnimationDefs::DefPtr;

    AnimationEditor();

    DefPtr getCurrentAnimation() const;            // or null
    BGUI::AnimationFrame* getCurrentFrame() const; // or null
    double getPreviewTime() const { return previewTime; }
    bool isPlaying() const { return playing; }

    void updateSelf() override;
    void draw() override;
    void messageBecomeVisible() override { loadLists(); }
    void messageCallback(BGUI::DEvent& event) override;

private:
    // The window and whole animations (AnimationEditor.cpp)
    void addLists();
    void addAnimationForm(int x);
    BGUI::TextInput& addInput(const std::string& label, Place place, int width);
    BGUI::TextInput& addDecimalInput(const std::string& label, Place place);
    BGUI::TextInput& addIntegerInput(const std::string& label, Place place);
    static void showNumber(BGUI::TextInput& input, double number);
    static float enteredFloat(const BGUI::TextInput& input); // 0 for one that is too large
    void loadLists();
    void loadCells();
    void loadAnimations();
    void reloadAndSelect(const std::string& name);
    void loadAnimation();
    void saveAnimation();
    void addAnimation();
    void askToDelete();
    void duplicateAnimation();
    void showAnimationAction();
    bool rename(const DefPtr& animation, const std::string& newName);
    bool write() override;

    // Frames (AnimationEditorFrames.cpp)
    void addFrameForm(int x);
    void loadFrames();
    void loadFrame();
    void saveFrame();
    void showFrameOffset();
    void addFrame();
    void removeFrame();
    void moveCurrentFrame(int delta);
    void nudgeFrame(int key, bool fine);

    // Time and drawing (AnimationEditorPreview.cpp)
    void addPlayControls();
    double getTotalTime() const;
    void frameSelected();
    void updatePreviewTime();
    void advancePlayback();
    void updateSliderPos();
    void updateSelectedFrame();
    std::vector<DefPtr> getDrawnAnimations() const;
    void drawOverlays(const DefPtr& animation, const SpriteToScreen& view) const;

    // Changes to many frames or animations (AnimationEditorBulk.cpp)
    void bindScriptCommands();
    static std::vector<DefPtr> animationsOf(const BGUI::ListBox& list);
    void searchAndReplaceFrames(BGUI::AnimationDef& animation, const SearchForm& form,
                                bool onlySelected);
    void replaceInCurrent();
    void replaceInAll();
    void replacePriorities();
    static WorldBox extentsOf(const BGUI::AnimationDef& animation);
    std::optional<WorldBox> getShowingFrameExtents() const; // nothing for an empty list
    void changeFramePositions(double factor, const BGUI::Vector2d& step);
    void centerFramePositions(bool horizontally);

    // All of these belong to `widgets`.
    BGUI::ListBox* cellList = nullptr;
    BGUI::ListBox* animationList = nullptr;
    BGUI::ListBox* showingList = nullptr;
    BGUI::ListBox* frameList = nullptr;
    BGUI::TextInput* filterInput = nullptr;
    BGUI::Label* timeLabel = nullptr;
    BGUI::Slider* timeSlider = nullptr;
    BGUI::Slider* zoomSlider = nullptr;
    struct {
        BGUI::TextInput *name, *time, *priority, *centreX, *centreY;
        BGUI::CheckBox* looping;
    } animationForm{};
    struct {
        BGUI::TextInput *length, *angle, *scale, *opacity, *priority;
        std::vector<std::pair<BGUI::CheckBox*, bool BGUI::AnimationFrame::*>> flags;
        BGUI::Label* offset;
    } frameForm{};

    SearchAndReplaceWindow searchWindow{*this, [this] { replaceInCurrent(); }};
    SearchAndReplaceAllWindow searchAllWindow{*this, [this] { replaceInAll(); }};
    SearchAndReplacePriorityWindow priorityWindow{*this, [this] { replacePriorities(); }};

    bool showCentre = true;
    bool showBounds = false;
    bool showShowingBounds = false;

    double previewTime = 0; // seconds
    bool playing = false;
    bool selectingFrameFromTime = false;
    double lastSliderValue = 0.5;      // any other value was set by the user
    std::map<int, Nudge> nudges;       // by key
    std::set<DefPtr> editedAnimations; // shown since the last save, which checks their extents
    ScriptBindings bindings;
};
