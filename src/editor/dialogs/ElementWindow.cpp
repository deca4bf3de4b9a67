/*
 * Runs the editing cycle shared by the element dialogs: setVars clones the element for editing,
 * each update stores the fields, and makeResult builds the element for both the preview and the
 * "Ok" command.
 */
#include "editor/dialogs/ElementWindow.h"

#include "editor/LevelEditor.h"
#include "editor/commands/ElementCommands.h"

ElementWindow::ElementWindow(LevelEditor& editor, const std::string& name, const std::string& title,
                             int width, int height)
    : Form(editor, name, title, width, height),
      editor(editor)
{
    addOkCancel([this, &editor] {
        // The command's result decides what "Ok" returns.
        return editor.getCommandHistory().run<CommandChangeElements>(editor, original.element,
                                                                     makeResult());
    });
}

void ElementWindow::setVars(const ElementLayerPair& target)
{
    original = target;
    startEditing(target.element->clone());
    open();
}

void ElementWindow::addSubDialog(Form& dialog)
{
    dialog.setPixAlPos(150, 100);
    subDialogs.push_back(&dialog);
}

void ElementWindow::messageBecomeInvisible()
{
    // Otherwise a sub-dialog could stay open without the dialog it edits for.
    for (Form* dialog : subDialogs)
        dialog->close();
}

void ElementWindow::updateSelf()
{
    Form::updateSelf();
    store();
}

void ElementWindow::drawEditedCopy()
{
    drawPreview(*makeResult(), editor.getLayerView(original.layer));
}
