/*
 * Edits the display settings that are saved for the next start and, where possible, switches
 * between full screen and window at once. The list of resolutions belongs to one of these two
 * states and is refilled when the state changes. Actions of the widgets set two flags, which
 * okAction reads to choose the closing notice. Filling the list can set the same flags, so the
 * order of loading, selecting and clearing matters.
 */
#include "screens/options/DisplayWindow.h"

#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/buttons/CheckBox.h"
#include "gui/scrolling/ListBox.h"
#include "gui/widgets/GroupBox.h"
#include "platform/KWindow.h"
#include "profile/Options.h"
#include "screens/options/OptionsWindow.h"

#include <algorithm>
#include <cstdlib>

using namespace BGUI;

namespace {

// Gives the depth to save for a mode. The wish counts only if the mode has both depths; a mode
// with 32 bits alone gives 32 even when the box is off, and a mode with neither gives -1.
int depthOf(const BrenmoDisplayMode& mode, bool wants32Bit)
{
    if (mode.supports32Bit && (wants32Bit || !mode.supports16Bit))
        return 32;
    return mode.supports16Bit ? 16 : -1;
}

}

DisplayWindow::DisplayWindow()
    : OptionsSubWindow(ScreenName::displayWindow, "displaywindowtitle", 680, 500)
{
    setForceAllSides(false);
    addOkButton(Placement::bottomRight(30, 30), 200);

    auto& box = add<GroupBox>(Placement::topLeft(30, 70));
    box.setPixSize(180, 300);
    resolutions = &addTo<ListBox>(box, {});
    resolutions->setUseVirtCoordDim(true, true);
    resolutions->setVirtSize(1, 1);
    resolutions->addColumn(0, 1000, alignLeft);
    resolutions->setMustBeSelected(true);
    resolutions->setListener(this);

    const auto addBox = [this](const char* key, int y, const char* tooltipKey,
                               std::function<void()> action) {
        CheckBox& checkBox = addCheckBox(*this, key, Placement::topLeft(230, y), tooltipKey);
        setAction(checkBox, std::move(action));
        return &checkBox;
    };
    const auto splitChanged = [this] { needsLevelRestart = true; };
    const bool hasCursor = Options::instance().getCustomCursorAvailable();
    // Without a custom cursor its box is hidden and full screen takes its place at 170, with the
    // split boxes at 220 and 270 instead of 270 and 320.
    const int y = hasCursor ? 220 : 170;

    colour32 = addBox("32bitcolour", 70, "", [this] { needsGameRestart = true; });
    // The action reads the member highDetail when it runs, by which time addBox has returned and
    // the pointer is set.
    highDetail = addBox("highdetail", 120, "highdetailtip", [this] {
        needsLevelRestart = true;
        Options::instance().setHighDetail(highDetail->getSelected());
    });
    customCursor = addBox("customcursor", 170, "customcursortip", [this] {
        Options::instance().setCustomCursor(customCursor->getSelected());
    });
    customCursor->setVisible(hasCursor);
    fullScreen = addBox("fullscreen", y, "", [this] { fullScreenChanged(); });
    splitScreen = addBox("splitscreen", y + 50, "splitscreentip", splitChanged);
    horizontalSplit = addBox("horizontalsplit", y + 100, "horizontalsplittip", splitChanged);
}

void DisplayWindow::messageBecomeVisible()
{
    const Options& options = Options::instance();
    repopulateDisplayModeListBox(options.getSaveWindowed());
    highDetail->setSelected(options.getHighDetail());
    customCursor->setSelected(options.getCustomCursor());
    fullScreen->setSelected(!options.getSaveWindowed());
    splitScreen->setSelected(options.getSaveSplitScreen());
    horizontalSplit->setSelected(options.getSaveSplitScreenHorizontal());
    setCorrectColour32State();
    if (options.getSaveDepth() == 32)
        colour32->setSelected(true);
    // Cleared last, because filling the list above can set needsGameRestart although the player
    // has changed nothing.
    needsGameRestart = needsLevelRestart = false;
}

void DisplayWindow::updateSelf()
{
    OptionsSubWindow::updateSelf();

    const DisplayModes& available = DisplayModes::instance();
    // Repeated on every update, since setCorrectColour32State may enable the box for a mode while
    // the game is to run in a window.
    if (!fullScreen->getSelected())
        colour32->disable();
    horizontalSplit->setDisabled(!splitScreen->getSelected());
    // Switching needs modes on both sides, so the box is locked if either list is empty.
    fullScreen->setDisabled(available.getModes(true).empty() || available.getModes(false).empty());
}

// Selects the mode nearest to the saved size. Only a different size needs a restart.
void DisplayWindow::repopulateDisplayModeListBox(bool windowed)
{
    // Rows are added in the order of modes, so a row number is also an index into modes. Replace
    // both together.
    modes = DisplayModes::instance().getModes(windowed);
    resolutions->clear();
    for (const BrenmoDisplayMode& mode : modes)
        resolutions->addItem(std::to_string(mode.width) + "x" + std::to_string(mode.height));
    resolutions->resetScrollbar();
    if (modes.empty())
        return;

    const Options& options = Options::instance();
    // Adds the differences in width and height. For a saved 1024x768, 1280x720 is 256 + 48 = 304
    // away and 800x600 is 224 + 168 = 392, so 1280x720 is selected. The first mode wins a tie.
    const auto distance = [&](const BrenmoDisplayMode& mode) {
        return std::abs(mode.width - options.getSaveWidth()) +
               std::abs(mode.height - options.getSaveHeight());
    };
    const auto nearest = std::ranges::min_element(modes, {}, distance);
    // Selecting a row can reach itemSelected, which sets the flag as if the player had chosen. The
    // earlier value is kept here and restored below.
    const bool neededRestart = needsGameRestart;
    resolutions->setSelected(static_cast<int>(nearest - modes.begin()));
    needsGameRestart = neededRestart || distance(*nearest) > 0;
}

const BrenmoDisplayMode* DisplayWindow::selectedMode() const
{
    const int row = resolutions->getSelected();
    return row >= 0 && row < static_cast<int>(modes.size()) ? &modes[row] : nullptr;
}

// The player chooses the depth only for a mode that has both.
void DisplayWindow::setCorrectColour32State()
{
    const BrenmoDisplayMode* mode = selectedMode();
    if (!mode)
        return;
    // With a single depth the box is locked and shows that depth: on for 32 bits, off for 16.
    colour32->setDisabled(!mode->supports16Bit || !mode->supports32Bit);
    if (mode->supports16Bit != mode->supports32Bit)
        colour32->setSelected(mode->supports32Bit);
}

void DisplayWindow::itemSelected(Window*, int)
{
    setCorrectColour32State();
    needsGameRestart = true;
}

bool DisplayWindow::listBoxResolutionIsOurResolution() const
{
    const Options& options = Options::instance();
    // Compares with the size in use, not the saved one, which may already differ from it.
    const BrenmoDisplayMode* mode = selectedMode();
    return mode && mode->width == options.getWidth() && mode->height == options.getHeight();
}

void DisplayWindow::setFullScreenCheckBox()
{
    fullScreen->setSelected(!Options::instance().getWindowed());
}

void DisplayWindow::fullScreenChanged()
{
    const bool windowed = !fullScreen->getSelected();
    if (DisplayModes::instance().getModes(windowed).empty()) {
        // The click has already changed the box, so this puts it back: a box just turned on has
        // windowed false and is turned off again.
        fullScreen->setSelected(windowed);
        return;
    }

    // Must come first: the test below reads the saved depth, and refilling the list looks for the
    // saved size. It also means that this change is saved before OK.
    setDisplayOptions();
    Options& options = Options::instance();
    const BrenmoDisplayMode* mode = selectedMode();
    // The first test fails without a selection, so mode is not null when the second one uses it.
    const bool canSwitchNow = listBoxResolutionIsOurResolution() &&
                              DisplayModes::instance().isValidResolution(
                                  mode->width, mode->height, options.getSaveDepth(), windowed);
    if (canSwitchNow) {
        Manager::instance().getWindow()->toggleFullScreen(!windowed);
        options.setWindowed(windowed);
    } else {
        needsGameRestart = true;
    }
    // The new state has its own modes, so the list is refilled and the mode nearest to the size
    // just saved is selected.
    repopulateDisplayModeListBox(windowed);
    setCorrectColour32State();
}

void DisplayWindow::setDisplayOptions()
{
    Options& options = Options::instance();
    options.setSaveWindowed(!fullScreen->getSelected());
    options.setSaveSplitScreen(splitScreen->getSelected());
    options.setSaveSplitScreenHorizontal(horizontalSplit->getSelected());
    // Without a selection the saved size and depth stay as they are.
    if (const BrenmoDisplayMode* mode = selectedMode()) {
        options.setSaveWidth(mode->width);
        options.setSaveHeight(mode->height);
        options.setSaveDepth(depthOf(*mode, colour32->getSelected()));
    }
    saveSettings();
}

void DisplayWindow::okAction()
{
    setDisplayOptions();
    // Only one notice is shown, and the need to restart the game goes before that of the level.
    if (needsGameRestart)
        closeAfterNotice("displayrestartmessage");
    else if (needsLevelRestart)
        closeAfterNotice("restartleveldisplaychange");
    else
        closeSubWindow();
}
