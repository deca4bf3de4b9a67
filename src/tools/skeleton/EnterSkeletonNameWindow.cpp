/*
 * One form serves both purposes, and `renamed` tells them apart. ask sets it and resets every
 * widget, so nothing is left from the last use. okAction checks the name, creates or renames
 * through SkeletonManager, and passes the skeleton to `done`.
 */
#include "tools/skeleton/EnterSkeletonNameWindow.h"

#include "tools/skeleton/NameSelector.h"

using namespace BGUI;

EnterSkeletonNameWindow::EnterSkeletonNameWindow(Window& parent,
                                                 std::function<void(const SkeletonPtr&)> onDone)
    : Form(parent, "enterskeletonnamewindow", "", 340, 260),
      done(std::move(onDone)),
      promptLabel(widgets.addLabel("", Place::top(30))),
      nameInput(widgets.addInput("name", Place::top(55), 200,
                                 [this] { nameExistsLabel.setVisible(false); })),
      nameExistsLabel(widgets.addLabel(localText("namealreadyexists"), Place::top(82))),
      copyFromLabel(widgets.addLabel("Copy From:", {20, 120})),
      copyFromSelector(widgets.add<SkeletonSelectorInput>({115, 120})),
      okButton(widgets.addButton(localText("ok"), Place::bottomLeft(30, 30), 100,
                                 [this] { okAction(); }))
{
    setAlwaysOnTop(true);
    enterAction = [this] { okAction(); };
    escapeAction = [this] { close(); };
    widgets.addButton(localText("cancel"), Place::bottomRight(30, 30), 100, escapeAction);
}

void EnterSkeletonNameWindow::ask(const SkeletonPtr& skeleton)
{
    renamed = skeleton;
    promptLabel.setText(renamed ? "Skeleton entity " + renamed->getName() + " name:"
                                : "New skeleton name:");
    nameInput.setText(renamed ? renamed->getName() : "");
    nameInput.moveCursorToEnd();
    nameExistsLabel.setVisible(false);
    // A source to copy from makes sense only for a new skeleton, so both widgets are hidden while
    // renaming.
    copyFromLabel.setVisible(!renamed);
    copyFromSelector.setVisible(!renamed);
    copyFromSelector.setText("");
    copyFromSelector.setActive(false);
    open();
    nameInput.setActive(true);
}

void EnterSkeletonNameWindow::okAction()
{
    const std::string name = trimmed(nameInput.getText());
    if (name.empty())
        return;
    // This has to come before the search for the name, which would find the skeleton itself and
    // report its name as taken. Nothing has changed, so `done` is not called.
    if (renamed && name == renamed->getName())
        return close();

    SkeletonManager& skeletons = SkeletonManager::instance();
    // The form stays open with the remark, which goes away when the text is edited.
    if (skeletons.getSkeleton(name))
        return nameExistsLabel.setVisible(true);

    close();
    if (renamed)
        skeletons.changeName(renamed, name);
    // An empty source is passed on as it is when nothing was entered.
    done(renamed ? renamed : skeletons.createSkeleton(name, trimmed(copyFromSelector.getText())));
}

void EnterSkeletonNameWindow::updateSelf()
{
    // A name of blanks alone hides the button too. The Enter key does not need the button, so
    // okAction tests for an empty name itself.
    okButton.setVisible(!trimmed(nameInput.getText()).empty());
    Form::updateSelf();
}

void EnterSkeletonNameWindow::draw()
{
    dimScreen(Dialog::dimmed * getOpacity());
    Form::draw();
}
