/*
 * Shows a message that setLabelText can replace at any time; the action of the OK button just sets
 * okPressed.
 */
#include "screens/options/NotifyOkWindow.h"

#include "gui/scrolling/TextBox.h"

using BGUI::Placement;

NotifyOkWindow::NotifyOkWindow() : Dialog("notifyokwindow", 440, 240)
{
    setAlwaysOnTop(true);
    message = &addText("no text", Placement::top(20), 400, 120);
    addButton("ok", Placement::bottomRight(20, 20), 200, [this] { okPressed = true; });
}

void NotifyOkWindow::setLabelText(const std::string& text)
{
    message->setText(text);
}
