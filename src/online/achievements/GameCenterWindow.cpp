/*
 * Lays out a dialog whose back button closes the sub-window, below two buttons that are given an
 * empty action.
 */
#include "online/achievements/GameCenterWindow.h"

#include "gui/ScreenNames.h"

using namespace BGUI;

GameCenterWindow::GameCenterWindow() : Dialog(ScreenName::gameCenterWindow, 400, 400, blackedOut)
{
    setTitle(localText("gamecenterwindowtitle"));
    addButton("backoptions", Placement::bottom(30), 200, [this] { closeSubWindow(); });
    addButton("gcachievementsbutton", Placement::top(76), 360, {});
    addButton("gcleaderboardsbutton", Placement::top(162), 360, {});
}
