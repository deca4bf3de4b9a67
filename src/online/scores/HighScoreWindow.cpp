/*
 * Shows one page of a level's scoreboard and turns it on request. Opening the board or picking a
 * level sets `needsRank`; the next update asks for the player's rank, and that reply requests the
 * page around it. The arrows go straight to `turnTo`. `selectedLevel` names the board in both
 * requests, and `firstRank` is the rank of the top row. The rows keep their old content until a
 * page reply has been read.
 */
#include "online/scores/HighScoreWindow.h"

#include "core/math/Numbers.h"
#include "core/text/Text.h"
#include "core/text/Utf8.h"
#include "graphics/text/Font.h"
#include "graphics/text/Fonts.h"
#include "gui/HandOver.h"
#include "gui/ScreenNames.h"
#include "gui/buttons/GraphicButton.h"
#include "gui/buttons/TextButton.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/WidgetDrawing.h"
#include "online/scores/HighScoreChangeProfileWindow.h"
#include "online/scores/HighScoreLevels.h"
#include "online/scores/OnlineProfile.h"
#include "profile/Difficulty.h"
#include "profile/Options.h"

#include <algorithm>
#include <utility>

using namespace BGUI;
using enum ConnectionError;

namespace {

constexpr char defaultLevel[] = "sink1part1";

const HighScoreLevel& levelAt(int index)
{
    return HighScoreLevels::instance().getLevel(index);
}

// Returns the text, or as much of it as fits into the width together with three dots.
std::string shortened(std::string text, const Font& font, int width)
{
    constexpr std::size_t mostBytes = 200; // no row holds more, and a server may send any number

    if (text.size() <= mostBytes && font.getStringWidth(text) <= width)
        return text;

    // The search starts one byte below the full length and skips positions inside a UTF-8
    // character, which a cut would split. With the bytes 6E C3 A9, position 2 is skipped and
    // position 1 leaves "n". If no length fits, the first character and the dots are returned all
    // the same.
    for (std::size_t end = std::min(text.size() - 1, mostBytes); end > 0; --end) {
        if (isContinuation(text[end]))
            continue;
        text.resize(end);
        if (font.getStringWidth(text + "...") <= width)
            break;
    }
    return text + "...";
}

}

HighScoreWindow::HighScoreWindow() : Dialog(ScreenName::highScoreWindow, 460, 640, undimmed)
{
    setTitle(localText("highscoretitle"));
    setTitleLinePosY(76);
    setForceAllSides(true);

    addButton("ok", Placement::bottomRight(20, 20), 140, [this] { okAction(); });
    addButton("changehighscorename", Placement::bottomLeft(20, 20), 280,
              [this] { changePlayerNameAction(); });
    difficultyLabel = &addLabel({}, Placement::top(56));
    difficultyLabel->setFont(FontSlot::smaller);

    levelButton = &add<TextButton>(Placement::top(80), TextButton::normal);
    levelButton->setName("changelevel");
    levelButton->setPixWidth(420);
    levelButton->setDrawUsingMultiline(true); // for long names
    levelButton->setTooltip(true, localText("changehighscoreleveltip"));
    setAction(*levelButton, [this] { changeLevelAction(); });

    addArrow("arrow_button_top", 172, localText("topbuttontip"), &HighScoreWindow::goToTopAction);
    addArrow("arrow_button_up", 210, localText("upbuttontip"), &HighScoreWindow::goUpAction);
    addArrow("arrow_button_down", 490, localText("downbuttontip"), &HighScoreWindow::goDownAction);

    // Both dialogs are added after the buttons, so that they lie on top of them.
    connection.attachTo(*this);
    addWindow(&picker);

    // Until the first reply the rows have the ranks 1 to 14, no names and a score of zero.
    fillRows({});
    setSelectedLevel({defaultLevel});
}

void HighScoreWindow::addArrow(const char* cell, int y, const std::string& tooltip,
                               void (HighScoreWindow::*action)())
{
    auto& button = add<GraphicButton>(Placement::topRight(20, y));
    button.setName(cell);
    // The same picture serves all four states, so the pressed button differs only by its down
    // colour.
    button.setGraphic(cell, cell, cell, cell);
    button.setDownColor(0.8, 0.8, 0.8, 1);
    button.setTooltip(true, tooltip);
    setAction(button, [this, action] { (this->*action)(); });
}

HighScoreWindow* HighScoreWindow::findAndInit()
{
    auto* board = findScreen<HighScoreWindow>(ScreenName::highScoreWindow);
    if (board)
        board->initVars();
    return board;
}

void HighScoreWindow::initVars()
{
    const int difficulty = Options::instance().getDifficulty();
    // The chosen level stays for the next opening, unless the difficulty has changed since; then
    // the default level replaces it.
    if (levelAt(selectedLevel).difficulty != difficulty)
        setSelectedLevel({defaultLevel});
    difficultyLabel->setText(
        localText("highscoredifficulty", localText(difficultyToString(difficulty))));
    startAgain();
}

void HighScoreWindow::setSelectedLevel(const LevelKey& level)
{
    const int index =
        HighScoreLevels::instance().findLevelIndex(level, Options::instance().getDifficulty());
    if (index >= 0)
        selectedLevel = index;
}

void HighScoreWindow::startAgain()
{
    // Drops a request for the former level, so that its reply cannot fill the rows of the new one.
    connection.reset();
    levelButton->setText(levelAt(selectedLevel).displayName);
    firstRank = 1;
    needsRank = true;
}

void HighScoreWindow::updateSelf()
{
    // The picker comes before the rank, so a level that was just picked is asked for in this same
    // update.
    if (picker.isVisible())
        updatePicker();
    if (std::exchange(needsRank, false))
        fetchRank();
    connection.update();
    Dialog::updateSelf();
}

void HighScoreWindow::updatePicker()
{
    if (picker.getOkClicked()) {
        selectedLevel = picker.getSelectedLevelIndex();
        startAgain();
    }
    if (picker.getOkClicked() || picker.getCancelClicked())
        picker.setVisible(false);
}

void HighScoreWindow::fetchRank()
{
    static constexpr int lastOpeningRank = 100'000;

    const auto onReply = [this](const std::string& reply) {
        const auto rank = ScoreReplies::readRank(reply);
        // Puts the player in the eighth row: rank 50 gives 50 - 7 = 43, so the page runs from 43
        // to 56. Rank 3 gives -4 and a player without a place gives -7, and `turnTo` raises both
        // to 1. The connection is already idle when a handler runs, so `turnTo` does not turn this
        // call away.
        if (rank.value)
            turnTo(std::min(*rank.value - rowsPerPage / 2, lastOpeningRank));
        else
            connection.setConnectionError(rank.hasMarker ? rankMalformed : rankUnexpected);
    };
    connection.send(ScoreRequests::getLevelRank(intToString(OnlineProfile::getID()),
                                                levelAt(selectedLevel).getBoardName()),
                    rankFailed, onReply);
}

void HighScoreWindow::turnTo(int rank)
{
    constexpr int lastRank = 10'000'000;

    // Checked before `firstRank` changes, so that pressing an arrow during a request cannot move
    // it away from the page that was asked for.
    if (!connection.isIdle())
        return;

    const auto onReply = [this](const std::string& reply) {
        const auto places = ScoreReplies::readLevelScores(reply);
        if (places.value)
            fillRows(*places.value);
        else
            connection.setConnectionError(places.hasMarker ? pageMalformed : pageUnexpected);
    };
    // Going up from rank 1 asks for -13 and stays at 1. The upper bound keeps the sum in the next
    // line far from overflow. The end rank is `firstRank` + 14, for example 1 and 15; places
    // beyond the fourteenth are ignored by `fillRows`.
    firstRank = std::clamp(rank, 1, lastRank);
    connection.send(ScoreRequests::getLevelScores(firstRank, firstRank + rowsPerPage,
                                                  levelAt(selectedLevel).getBoardName()),
                    pageFailed, onReply);
}

void HighScoreWindow::fillRows(const std::vector<ScoreReplies::Place>& places)
{
    for (std::size_t i = 0; i < rows.size(); ++i) {
        // Ranks follow from the position, not from the reply: with `firstRank` 43 the third place
        // gets 45. A short reply leaves the remaining rows with a rank but no name, and a negative
        // score becomes zero.
        const auto place = i < places.size() ? places[i] : ScoreReplies::Place();
        rows[i] = {firstRank + static_cast<int>(i), place.name, std::max(place.score, 0)};
    }
}

void HighScoreWindow::okAction()
{
    handOver(*this, ScreenName::optionsWindow, {.seconds = 0.3});
}

void HighScoreWindow::changePlayerNameAction()
{
    auto* dialog =
        findScreen<HighScoreChangeProfileWindow>(ScreenName::highScoreChangeProfileWindow);
    if (!dialog)
        return;
    dialog->initVars();
    connection.switchTo(dialog);
}

void HighScoreWindow::changeLevelAction()
{
    picker.initVars(selectedLevel);
    picker.setVisible(true);
}

// The rows lie between the frame and the children, so that the two dialogs cover them.
void HighScoreWindow::draw()
{
    drawFancyParts();
    for (int i = 0; i < rowsPerPage; ++i)
        drawRow(i);
    Window::draw();
}

void HighScoreWindow::drawRow(int index) const
{
    constexpr int rowHeight = 25;
    constexpr int textLeft = 24;
    constexpr int textRight = 390;
    constexpr int gap = 10; // between a name and its time

    const HighScoreValue& row = rows[static_cast<std::size_t>(index)];
    const int left = getLeft();
    // The first row starts 171 below the window's top and the last at 171 + 25 * 13 = 496, so the
    // rows end at 521.
    const int top = getTop() + 171 + rowHeight * index;
    fillRect({left + 21, top, left + 395, top + rowHeight}, grey(index % 2 == 0 ? 0.8 : 1, 0.3));

    Font& font = *Fonts::instance().getFont(FontSlot::normal);
    // A place carries no profile ID, so the player's own row is recognised by its name and written
    // in green.
    const bool isOwn = row.playerName == OnlineProfile::getName();
    font.setColour(0, isOwn ? 0.5 : 0, 0, 1);
    const std::string time = timeHundredthsToHundredthsDisplay(timeMStoHundredths(row.score));
    // The time is never shortened; the rank and name get what it leaves. A time 60 wide leaves 390
    // - 24 - 60 - 10 = 296.
    const int nameWidth = textRight - textLeft - font.getStringWidth(time) - gap;
    font.drawStringFromLeft(
        shortened(intToString(row.rank) + ". " + row.playerName, font, nameWidth), left + textLeft,
        top + 5);
    font.drawStringFromRight(time, left + textRight, top + 5);
}
