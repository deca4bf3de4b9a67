#pragma once

#include "editor/forms/Widgets.h"

// A text input that names something of a registry. Shortly after typing, a list of matching names
// opens below it; a choice from the list becomes the text.
class NameSelector : public BGUI::TextInput, public BGUI::Listener {
public:
    // The action runs on Enter, on a choice, and when the input loses the keyboard.
    void setOnEntered(Widgets::Action action) { onEntered = std::move(action); }

    void updateSelf() override;
    void messageBecomeInvisible() override { listBox.setVisible(false); }

protected:
    static constexpr int searchLimit = 20;

    NameSelector(const std::string& name, int width);

    virtual std::vector<std::string> search() const = 0;
    void setParent(Window* newParent) override;

private:
    void textChanged(TextInput*) override { sinceTyped = 0; }
    void textEntered(TextInput*) override { enter(); }
    void itemSelected(Window*, int index) override;
    void showMatches();
    void enter();

    BGUI::ListBox listBox; // a sibling, so that it takes presses outside the input
    Widgets::Action onEntered;
    std::optional<double> sinceTyped; // seconds, while a search is due
    bool hadKeyboard = false;
    bool itemChosen = false; // since the last update
};

class SkeletonSelectorInput : public NameSelector {
public:
    SkeletonSelectorInput() : NameSelector("skeletonselector", 200) {}

private:
    std::vector<std::string> search() const override;
};

class CellSelector : public NameSelector {
public:
    CellSelector() : NameSelector("cellselector", 250) {}

private:
    std::vector<std::string> search() const override;
};

std::string trimmed(const std::string& text); // without white space at either end
