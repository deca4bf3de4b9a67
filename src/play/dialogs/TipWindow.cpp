/*
 * Lays out the tip dialog and closes it. On activation setupWindows loads the picture, measures
 * the text and then picks one of two layouts: the text alone, or the picture on the left with the
 * text beside it. When the player resumes, the play window becomes active again and learns that no
 * tip is visible. The picture is unloaded once the dialog is invisible.
 */
#include "play/dialogs/TipWindow.h"

#include "core/Display.h"
#include "core/files/Pathnames.h"
#include "gui/HandOver.h"
#include "gui/buttons/TextButton.h"
#include "gui/input/GamePad.h"
#include "gui/scrolling/TextBox.h"
#include "gui/widgets/ChunkedImageWindow.h"
#include "platform/KInput.h"
#include "play/GameWindow.h"
#include "play/controls/Steering.h"

#include <algorithm>

using BGUI::Placement;
using BGUI::Transition;

namespace {

constexpr int margin = 30;
constexpr int textWidth = 460;

}

TipWindow::TipWindow(GameWindow& play)
    : Dialog("tipwindow", 360, 340, 0.5),
      play(play),
      textBox(addText("", Placement::top(margin), textWidth, 300)),
      imageWindow(add<BGUI::ChunkedImageWindow>(Placement::topLeft(margin, margin))),
      continueButton(addButton(
          "continue", Placement::bottom(margin), 250, [this] { resumeGame(); }, "tipcontinuetip"))
{
    setAlwaysOnTop(true);
    textBox.setVerticalSpacing(8);
    textBox.setNeverContains(true);
}

void TipWindow::clearTipVars()
{
    tipTitle.clear();
    tipText.clear();
    tipImage.clear();
}

void TipWindow::loadTipImage()
{
    // The picture of an earlier tip has to go, or setupWindows would choose the layout with a
    // picture.
    if (tipImage.empty()) {
        imageWindow.unloadChunkedImage();
        return;
    }
    if (imageWindow.getNonChunkedName() != tipImage)
        imageWindow.setNonChunkedName(BGUI::Pathnames::instance().getGraphics(), tipImage);
    // Needed even when the name is unchanged, since the picture is unloaded whenever the dialog
    // becomes invisible.
    imageWindow.loadChunkedImage();
}

void TipWindow::setupWindows()
{
    constexpr int ampleHeight = 10000; // so that the text is measured without a scroll bar

    loadTipImage();
    textBox.setText(tipText);
    textBox.setPixHeight(ampleHeight);
    // Updated by hand, so that the new text is laid out before its height is read.
    textBox.updateSelf();
    const int textHeight = textBox.getContentHeight();
    textBox.setPixHeight(textHeight);

    if (!imageWindow.hasChunkedImageLoaded()) {
        // A text 100 pixels high gives a window of 520 by 244. The size must be set first, because
        // standBelowPlayer reads the height.
        setPixSize(textWidth + 2 * margin, textHeight + 144);
        standBelowPlayer();
        Placement::top(margin).apply(textBox);
        textBox.setTextAlign(alignCentre, alignTop);
        Placement::bottom(margin).apply(continueButton);
        return;
    }

    setAlign(alignCentre, alignCentre);
    const int imageWidth = imageWindow.getPixWidth();
    // The width is made up of margin 30, picture, gap 20, text 460 and margin 30. A text 100 high
    // beside a picture of 200 by 300 gives a window of 740 by 360.
    setPixSize(imageWidth + textWidth + 80,
               std::max(textHeight + 164, imageWindow.getPixHeight() + 2 * margin));
    Placement::topLeft(imageWidth + 50, margin).apply(textBox);
    textBox.setTextAlign(alignLeft, alignTop);
    Placement::bottomRight(margin, margin).apply(continueButton);
}

// The player's creature is in the middle of the screen, and a tip may tell what to do with it.
void TipWindow::standBelowPlayer()
{
    constexpr int halfCreature = 50;
    constexpr int leastGap = 10; // to the lower edge

    setAlign(alignCentre, alignBottom);
    // On a screen 768 high, a window of 244 gets 384 - 50 - 244 = 90. On one 600 high only 6 would
    // be left, so it gets 10.
    setPixAlPosY(std::max(BGUI::display.height / 2 - halfCreature - getPixHeight(), leastGap));
}

void TipWindow::resumeGame()
{
    startTransition(*this, Transition::slideOut, 0.3, Transition::opacityOut);
    setAlwaysActive(false);
    play.setAlwaysActive(true);
    play.setTipVisible(false);
    Steering::captureMouse();
}

void TipWindow::dismiss()
{
    clearTipVars();
    // Drops a transition that may still be running, so that the dialog is gone at once.
    setTransition(nullptr);
    setAlwaysActive(false);
    setVisible(false);
    play.setTipVisible(false);
}

void TipWindow::updateSelf()
{
    Dialog::updateSelf();
    if (isPadPressedOn(*this))
        resumeGame();
}

void TipWindow::messageBecomeInvisible()
{
    imageWindow.unloadChunkedImage();
    Dialog::messageBecomeInvisible();
}

void TipWindow::messageCallback(BGUI::DEvent& event)
{
    if (event.type == BGUI::DEvent::keyReleased &&
        (event.key == keyEscape || event.key == keyEnter))
        resumeGame();
    Dialog::messageCallback(event);
}
