/*
 * Shows a reminder on top of other windows until its button is pressed, then hides it and sets the
 * level selection always active.
 */
#include "screens/levels/FlashingLevelReminder.h"

#include "gui/HandOver.h"
#include "gui/ScreenNames.h"

using BGUI::Placement;

FlashingLevelReminder::FlashingLevelReminder() : Dialog("flashinglevelreminderwindow", 430, 250)
{
    setAlwaysOnTop(true);
    addText(BGUI::localText("flashingreminder"), Placement::top(16), 380, 126);
    addButton("ok", Placement::bottom(26), 180, [this] { okAction(); });
}

void FlashingLevelReminder::okAction()
{
    setAlwaysActive(false);
    setVisible(false);
    // If that screen isn't found, the reminder just closes.
    if (Window* map = findScreen(ScreenName::levelSelect))
        map->setAlwaysActive(true);
}
