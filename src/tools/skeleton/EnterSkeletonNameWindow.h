#pragma once

#include "editor/forms/Form.h"
#include "graphics/skeleton/SkeletonManager.h"

class SkeletonSelectorInput;

// Asks for the name of a new skeleton, or for another name for one, and changes the registry. It
// refuses a name that is empty or taken.
class EnterSkeletonNameWindow : public Form {
public:
    using SkeletonPtr = SkeletonManager::SkeletonPtr;

    // `onDone` gets the new or renamed skeleton.
    EnterSkeletonNameWindow(BGUI::Window& parent, std::function<void(const SkeletonPtr&)> onDone);

    void askForNew() { ask(nullptr); }
    void askToRename(const SkeletonPtr& skeleton) { ask(skeleton); }

    void updateSelf() override;
    void draw() override;

private:
    void ask(const SkeletonPtr& skeleton);
    void okAction();

    std::function<void(const SkeletonPtr&)> done;
    SkeletonPtr renamed; // null while it asks for a new skeleton
    BGUI::Label& promptLabel;
    BGUI::TextInput& nameInput;
    BGUI::Label& nameExistsLabel;
    BGUI::Label& copyFromLabel;
    SkeletonSelectorInput& copyFromSelector;
    BGUI::MenuButton& okButton;
};
