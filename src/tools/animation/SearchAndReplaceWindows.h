#pragma once

#include "editor/forms/Form.h"

// What the animation editor's three search dialogs share: two inputs, a column of check boxes, and
// "Replace", which closes the dialog and runs `onReplace`. They keep their contents between uses.
class SearchForm : public Form {
public:
    const std::string& getSearchString() const { return searchInput.getText(); }
    const std::string& getReplaceString() const { return replaceInput.getText(); }

protected:
    SearchForm(BGUI::Window& parent, const std::string& name, const std::string& title,
               Widgets::Action onReplace);

    BGUI::CheckBox& addOption(const std::string& caption, bool ticked);

    BGUI::TextInput& searchInput;
    BGUI::TextInput& replaceInput;

private:
    int nextOptionY = 155;
};

// For the cell names in the frames of one animation.
class SearchAndReplaceWindow : public SearchForm {
public:
    SearchAndReplaceWindow(BGUI::Window& parent, Widgets::Action onReplace);

    bool isCaseSensitive() const { return matchCase.getSelected(); }
    bool isOnlySelectedFrame() const { return onlySelected.getSelected(); }

private:
    BGUI::CheckBox& matchCase = addOption("Match Case", false);
    BGUI::CheckBox& onlySelected = addOption("Only Affect Selected Frame", false);
};

// For the cell names and the names of all listed animations.
class SearchAndReplaceAllWindow : public SearchForm {
public:
    SearchAndReplaceAllWindow(BGUI::Window& parent, Widgets::Action onReplace);

    bool isCaseSensitive() const { return matchCase.getSelected(); }
    bool isAnimationNameToo() const { return nameToo.getSelected(); }
    bool isRemoveCopyName() const { return removeCopyName.getSelected(); }

private:
    BGUI::CheckBox& matchCase = addOption("Match Case", false);
    BGUI::CheckBox& nameToo = addOption("Animation Name Too", true);
    BGUI::CheckBox& removeCopyName = addOption("Remove Copy Name", true);
};

// For the draw priorities of all listed animations.
class SearchAndReplacePriorityWindow : public SearchForm {
public:
    SearchAndReplacePriorityWindow(BGUI::Window& parent, Widgets::Action onReplace);

    int getSearchPriority() const { return searchInput.getTextInt(); }
    int getReplacePriority() const { return replaceInput.getTextInt(); }
    bool isAnimPriorityReplace() const { return ofAnimations.getSelected(); }
    bool isFramePriorityReplace() const { return ofFrames.getSelected(); }
    bool isAddToPriority() const { return adds.getSelected(); }

private:
    BGUI::CheckBox& ofAnimations = addOption("Replace Animation Priorities", true);
    BGUI::CheckBox& ofFrames = addOption("Replace Frame Priorities", true);
    BGUI::CheckBox& adds = addOption("Add to Priorities", false);
};
