/*
 * The base constructor lays out the inputs, labels and buttons, and the derived constructors add a
 * name, a title and, for priorities, an input filter. The check boxes come from member
 * initialisers in the header, which run after the base is built, so their order of declaration is
 * their order on screen.
 */
#include "tools/animation/SearchAndReplaceWindows.h"

namespace {

constexpr int width = 380; // for the longest title

}

SearchForm::SearchForm(Window& parent, const std::string& name, const std::string& title,
                       Widgets::Action onReplace)
    : Form(parent, name, title, width, 330),
      searchInput(widgets.addInput("Search For:", {20, 65}, width - 50)),
      replaceInput(widgets.addInput("Replace With:", {20, 117}, width - 50))
{
    setAlwaysOnTop(true);
    setAlign(alignLeft, alignTop);
    setPixAlPos(100, 100);
    widgets.addLabel("Search For:", {20, 45});
    widgets.addLabel("Replace With:", {20, 97});
    // Both actions are set before the buttons are added, because the buttons are given the same
    // ones.
    enterAction = [this, onReplace] { closeAndRun(onReplace); };
    escapeAction = [this] { close(); };
    widgets.addButton("Replace", Place::bottomLeft(30, 30), 100, enterAction);
    widgets.addButton(BGUI::localText("cancel"), Place::bottomRight(30, 30), 100, escapeAction);
}

BGUI::CheckBox& SearchForm::addOption(const std::string& caption, bool ticked)
{
    // Each call takes the current row and moves nextOptionY on, so three boxes land at y 155, 191
    // and 227.
    constexpr int pitch = 36;
    return widgets.addCheckBox(caption, {20, std::exchange(nextOptionY, nextOptionY + pitch)},
                               ticked);
}

SearchAndReplaceWindow::SearchAndReplaceWindow(Window& parent, Widgets::Action onReplace)
    : SearchForm(parent, "searchandreplacewindow", "Search And Replace", std::move(onReplace))
{}

SearchAndReplaceAllWindow::SearchAndReplaceAllWindow(Window& parent, Widgets::Action onReplace)
    : SearchForm(parent, "searchandreplaceallwindow", "Search And Replace All",
                 std::move(onReplace))
{}

SearchAndReplacePriorityWindow::SearchAndReplacePriorityWindow(Window& parent,
                                                               Widgets::Action onReplace)
    : SearchForm(parent, "searchandreplacepriority", "Search And Replace Priority",
                 std::move(onReplace))
{
    // The getters for the priorities read both inputs as integers.
    searchInput.setIntsOnly(true);
    replaceInput.setIntsOnly(true);
}
