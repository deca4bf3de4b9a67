#pragma once

#include "gui/widgets/Dialog.h"

// Asks whether the player wants to steer by touch or with the mouse. It only keeps the first answer;
// the play window reads it and hides the dialog.
class SwitchToTabletWindow : public BGUI::Dialog {
public:
    SwitchToTabletWindow();

    bool isTabletPressed() const { return answer == Answer::tablet; }
    bool isMousePressed() const { return answer == Answer::mouse; }

    void updateSelf() override;
    void messageBecomeVisible() override;

private:
    enum class Answer { none, tablet, mouse };

    void choose(Answer chosen);

    Answer answer = Answer::none;
    double shownTime = 0; // seconds
};
