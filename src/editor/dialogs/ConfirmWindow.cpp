/*
 * One form serves as both question and message: ask and tell go through show, which switches
 * between the yes and no buttons and the "Ok" button. Enter and Escape look at which buttons are
 * visible to tell the two uses apart.
 */
#include "editor/dialogs/ConfirmWindow.h"

using namespace BGUI;

ConfirmWindow::ConfirmWindow(Window& parent)
    : Form(parent, "confirmwindow", "", 380, 150),
      message(widgets.addText(Place::top(10), 350, 85)),
      yesButton(widgets.addButton(localText("yes"), Place::bottomLeft(20, 20), 100,
                                  [this] { closeAndRun(yesAction); })),
      noButton(widgets.addButton(localText("no"), Place::bottomRight(20, 20), 100,
                                 [this] { closeAndRun(noAction); })),
      okButton(widgets.addButton("Ok", Place::bottom(20), 100, [this] { close(); }))
{
    setAlwaysOnTop(true);
    setDraggable(false);
    message.setText("no text");

    // Enter only dismisses a message: a second press after a file name must not replace the file.
    enterAction = [this] {
        if (okButton.isVisible())
            close();
    };
    // Escape answers a question with no. A message passes nullptr because noAction may still hold
    // the action of an earlier question, which tell does not clear.
    escapeAction = [this] { closeAndRun(noButton.isVisible() ? noAction : nullptr); };
}

void ConfirmWindow::ask(const std::string& question, Widgets::Action onYes, Widgets::Action onNo)
{
    yesAction = std::move(onYes);
    noAction = std::move(onNo);
    show(question, true);
}

void ConfirmWindow::tell(const std::string& text)
{
    show(text, false);
}

void ConfirmWindow::show(const std::string& text, bool isQuestion)
{
    setLabelText(text);
    yesButton.setVisible(isQuestion);
    noButton.setVisible(isQuestion);
    okButton.setVisible(!isQuestion);
    open();
}

void ConfirmWindow::setLabelText(const std::string& text)
{
    message.setText(text);
}

const std::string& ConfirmWindow::getLabelText() const
{
    return message.getText();
}

void ConfirmWindow::draw()
{
    // Comes before the form so that the form itself is not dimmed. The factor makes the dimming
    // follow the window's opacity.
    dimScreen(Dialog::dimmed * getOpacity());
    Form::draw();
}
