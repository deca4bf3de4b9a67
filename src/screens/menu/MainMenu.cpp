/*
 * Builds the title screen and sends each press on to the screen it opens. The constructor makes
 * every button and label once and chooses between the tablet and the phone layout; later only the
 * editor buttons change, in `updateSelf`. Presses arrive in `buttonReleased`, while a game pad
 * calls `playButton` directly. Each opening method first finds or makes its target, then prepares
 * it and hands over.
 */
#include "screens/menu/MainMenu.h"

#include "core/files/Pathnames.h"
#include "core/text/Languages.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/text/Font.h"
#include "graphics/text/Fonts.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/input/GamePad.h"
#include "gui/input/Input.h"
#include "gui/widgets/Dialog.h"
#include "gui/widgets/WidgetDrawing.h"
#include "host/Device.h"
#include "play/Cheats.h"
#include "profile/LevelProgress.h"
#include "profile/Options.h"
#include "profile/Profiles.h"
#include "screens/Promotions.h"
#include "screens/levels/LevelSelect.h"
#include "screens/menu/EditorMaker.h"
#include "screens/menu/OutsideFrame.h"
#include "screens/options/OptionsWindow.h"
#include "screens/profiles/ChangePlayerWindow.h"

using BGUI::localText;
using BGUI::Manager;
using BGUI::Transition;

namespace {

// A row describes one editor: its button, the way its screen comes in and what has to be set up
// for it. The index of a row is also the index of its button in `editorButtons`.
struct Editor {
    const char* caption;
    const char* screen;
    bool isFadedIn;
    bool showsLevels; // over the whole window
    bool animatesEntities;
};
constexpr std::array<Editor, 5> editors = {{
    {"Level Editor", ScreenName::levelEditor, true, true, true},
    {"Animations", ScreenName::animationEditor, false, false, false},
    {"Skeleton", ScreenName::skeletonEditor, false, false, false},
    {"Entity Def Editor", ScreenName::elementEntityDefEditor, false, false, true},
    {"Old Ent Def Editor", ScreenName::entityDefEditor, true, false, false},
}};

}

MainMenu::MainMenu()
{
    setName(ScreenName::mainMenu);
    setPixSize(Options::getTitleScreenWidth(), Options::getTitleScreenHeight());
    setAlign(alignCentre, alignCentre);
    setFillOutside(true);
    setSpriteLeft(-400);
    setSpriteRight(400);
    setSpriteTop(-300);
    setSpriteBottom(300);

    addButton(singlePlayerButton,
              {"playbutton", "singleplayer", "singleplayertip", {412, 5}, {390, 15}});
    addButton(twoPlayerButton, {"2playerbutton", "twoplayer", "twoplayertip", {198, 5}, {166, 15}});
    addButton(moreGamesButton, {"moregamesbutton", "moregames", "", {198, 5}, {166, 15}});
    addButton(optionsButton, {"optionsbutton", "options", "optionstip", {643, 4}, {631, 14}});
    addButton(exitButton, {"exitbutton", "exit", "exittip", {847, 17}, {847, 17}});
    addButton(changePlayerButton,
              {"changeplayericon", "", "changeplayertip", {624, 642}, {624, 642}});
    // `addButton` aligns to the bottom, so this must come after it. The 642 is then measured from
    // the top.
    changePlayerButton.setAlign(alignLeft, alignTop);

    // These two buttons have the same places, and exactly one of them is visible.
    twoPlayerButton.setVisible(Options::isIPad());
    moreGamesButton.setVisible(!Options::isIPad());
    // Without an address to open, the button stays in view at half opacity but cannot be pressed.
    moreGamesButton.setDisabled(host::device::setting("moregames").empty());
    moreGamesButton.setDisabledColor(1, 1, 1, 0.5);
    exitButton.setVisible(Options::isIPad()); // a phone has a home button
    changePlayerButton.setVisible(false);

    addLabels();
    addEditorButtons();
    // A frame is made if the display is larger than the menu in either direction. Otherwise
    // `outsideFrame` stays empty, which the drawing code tests for.
    if (getPixWidth() < Options::instance().getWidth() ||
        getPixHeight() < Options::instance().getHeight())
        outsideFrame = addOutsideFrame(*this);
    titlePicture.loadNonChunked(BGUI::Pathnames::instance().getGraphics(),
                                Options::isIPad() ? "main_page_ipad" : "main_page_iphone40");
}

MainMenu::~MainMenu() = default;

void MainMenu::addButton(BGUI::GraphicButton& button, const ButtonLook& look)
{
    button.setName(look.cell);
    button.setGraphic(look.cell, look.cell, look.cell, look.cell);
    button.setDownColor(0.8, 0.8, 0.8, 1);
    // An empty caption or tooltip starts with the terminating zero, so the button gets none and no
    // text is looked up.
    if (*look.caption)
        button.setTranslation(localText(look.caption));
    if (*look.tooltip)
        button.setTooltip(true, localText(look.tooltip));
    button.setAlign(alignLeft, alignBottom);
    setupMainButtonPosSize(button, Options::isIPad() ? look.onTablet : look.onPhone);
    button.setListener(this);
    addWindow(&button);
}

// The menu was laid out for a tablet. On a phone its buttons stand closer together, in the middle.
void MainMenu::setupMainButtonPosSize(BGUI::GraphicButton& button, Place place)
{
    constexpr double phoneScale = 0.8333333333333334;
    constexpr double scaledWidth = 1024 * phoneScale;

    if (!Options::isIPad()) {
        // The tablet width of 1024 shrinks to about 853. On a title screen 1136 wide that leaves a
        // shift of 141, so an x of 390 becomes 325 + 141 = 466.
        const int shift = static_cast<int>((Options::getTitleScreenWidth() - scaledWidth) * 0.5);
        place = {place.x * phoneScale + shift, place.y * phoneScale};
    }
    button.setPixAlPos(static_cast<int>(place.x), static_cast<int>(place.y));
}

void MainMenu::addLabels()
{
    // A phone may be too narrow for the whole picture.
    const int hidden = std::max(0, (getPixWidth() - Options::instance().getWidth()) / 2);
    noticeLabel.setText(localText("copyrightnotice"));
    noticeLabel.setFont(BGUI::FontSlot::tiny);
    noticeLabel.setColour(0, 0, 0, 0.2);
    noticeLabel.setAlign(alignRight, alignTop);
    // The distance is counted from the right edge, so the columns hidden there are added. A menu
    // of 1136 on a display of 960 hides 88 on each side, which puts the notice at 94.
    noticeLabel.setPixAlPos(hidden + 6, 2);
    noticeLabel.setAlwaysOnTop(true);
    addWindow(&noticeLabel);

    versionLabel.setText(getVersionString());
    versionLabel.setPixAlPos(70, 300);
    versionLabel.setAlwaysOnTop(true);
    versionLabel.setVisible(false);
    addWindow(&versionLabel);

    // The holder has a fixed size and the label is centred in it, so a welcome of any length keeps
    // its middle.
    welcomeHolder.setPixAlPos(346, 638);
    welcomeHolder.setPixSize(346, 24);
    welcomeHolder.setVisible(false);
    addWindow(&welcomeHolder);
    welcomeLabel.setText(localText("profilewelcome", Profiles::instance().getDefaultName()));
    welcomeLabel.setFont(BGUI::FontSlot::smaller);
    welcomeLabel.setColour(1, 1, 1, 1);
    welcomeLabel.setShadow(true, -1, -1);
    welcomeLabel.setShadowColour(0, 0, 0, 0.3);
    welcomeLabel.setAlign(alignCentre, alignCentre);
    welcomeHolder.addWindow(&welcomeLabel);
}

void MainMenu::addEditorButtons()
{
    for (std::size_t i = 0; i < editors.size(); ++i) {
        editorButtons[i] = std::make_unique<BGUI::TextButton>(BGUI::TextButton::small);
        BGUI::TextButton& button = *editorButtons[i];
        button.setName(editors[i].screen);
        button.setText(editors[i].caption);
        // The size must be set before the position, which is computed from the height. With 20
        // pixels and a gap of 4 the buttons stand at 200, 224, 248, 272 and 296.
        button.setPixSize(150, 20);
        button.setAlign(alignRight, alignTop);
        button.setPixAlPos(20, 200 + (button.getPixHeight() + 4) * static_cast<int>(i));
        button.setVisible(false);
        button.setListener(this);
        addWindow(&button);
    }
}

std::string MainMenu::getVersionString()
{
    return std::string("Version: Full 1, 4, 4, 0 ") +
           (Manager::getUsingDirectX() ? "DirectX " : "OpenGL ");
}

void MainMenu::updateSelf()
{
    // This is worked out anew in each update, so the buttons follow when developer mode is
    // switched. The pointer is tested first, and `hasEditor` is not called when it is null.
    const bool offersEditors = editorMaker && Cheats::instance().isDeveloperMode();
    for (std::size_t i = 0; i < editors.size(); ++i)
        editorButtons[i]->setVisible(offersEditors && editorMaker->hasEditor(editors[i].screen));

    Window::updateSelf();

    // The splash begins only if the hand-over to its screen succeeded.
    if (isSplashAdDue() && handOver(*this, ScreenName::splashAd))
        Promotions::service->beginSplash();
    if (isPadPressedOn(*this))
        playButton(&singlePlayerButton);
}

// An ad waits until the player is doing nothing.
bool MainMenu::isSplashAdDue() const
{
    // A game without a promotion service has a null pointer here and never shows an ad.
    if (!Promotions::service || !Promotions::service->hasSplashToShow())
        return false;
    // The question lies over the menu, which can still be visible below it, so it needs a test of
    // its own. It may also not exist.
    const Window* question = Manager::instance().getChild(ScreenName::confirmExitWindow);
    // A held button counts as a press in progress, and a running transition means the menu is
    // already coming or going.
    return !(question && question->isVisible()) &&
           !BGUI::Input::instance().isLeftMouseButtonDown() && isVisible() && !getTransition();
}

void MainMenu::draw()
{
    constexpr int phonePictureWidth = 1136; // a narrower phone shows its middle

    // A title screen 960 wide gives (1136 - 960) / 2 = 88, and the picture starts that far left of
    // the menu's edge.
    const int hidden =
        Options::isIPad() ? 0 : (phonePictureWidth - Options::getTitleScreenWidth()) / 2;
    // The picture goes first, so that whatever `Window::draw` paints lands on top of it.
    titlePicture.blitAlphaRectFx(getLeft() - hidden, getTop(), static_cast<float>(getOpacity()));
    Window::draw();
}

// The title picture is in English; other languages have the name of the game above it.
void MainMenu::drawBetweenWindowAndTransition()
{
    if (!BGUI::Languages::instance().showGraphicButtonTranslation())
        return;
    const std::string title = localText("windowtitle");
    if (title.empty())
        return;

    BGUI::Font& font = *BGUI::Fonts::instance().getFont(BGUI::FontSlot::button);
    const int width = font.getStringWidth(title);
    const int left = (getLeft() + getRight()) / 2 - width / 2;
    const int top = getTop();
    // The dark strip has half the opacity of the menu and fades along with it. It is a pixel wider
    // than the text on both sides.
    BGUI::fillRect({left - 1, top + 5, left + width + 1, top + font.getHeightPix() + 7},
                   BGUI::grey(0, getOpacity() * 0.5));
    font.setColour(1, 1, 1, getOpacity());
    font.drawStringCentered(title, left, left + width, top + 6);
}

void MainMenu::drawBetweenFillOutsideAndTransition()
{
    if (outsideFrame)
        outsideFrame->draw();
}

void MainMenu::messageBecomeVisible()
{
    // The figures are computed again at each appearance, so that they include what was played
    // since the last one.
    LevelProgress::instance().calcLevelCompletionStats();
    BGUI::ImageMaps::instance().loadUnloadNeeded();
}

void MainMenu::messageBecomeInvisible()
{
    BGUI::ImageMaps::instance().loadUnloadNeeded();
}

void MainMenu::transitionFinished(bool isIn)
{
    // `playButton` sets this flag for two players but does not clear it for one. Single play
    // relies on this reset, which comes when the menu has fully arrived.
    if (isIn)
        Manager::instance().setInTwoPlayerScreen(false);
}

void MainMenu::buttonReleased(BGUI::Button* button)
{
    // Buttons are told apart by address, not by name or caption, so a new button needs a branch
    // here as well as a listener.
    if (button == &singlePlayerButton || button == &twoPlayerButton)
        playButton(button);
    else if (button == &optionsButton)
        openOptions();
    else if (button == &exitButton)
        askForExit();
    else if (button == &moreGamesButton)
        Manager::moreGamesButtonPressed();
    else if (button == &changePlayerButton)
        openPlayers();

    for (std::size_t i = 0; i < editors.size(); ++i) {
        if (button == editorButtons[i].get())
            openEditor(i);
    }
}

void MainMenu::playButton(const BGUI::Button* pressed)
{
    auto* levelSelect = findScreen<LevelSelect>(ScreenName::levelSelect);
    // Leaving here, before any setting is touched, keeps the player count as it was.
    if (!levelSelect)
        return;

    // Any button other than the two-player one means a single player. That includes the call for
    // the game pad, which passes the single-player button.
    const bool twoPlayers = pressed == &twoPlayerButton;
    if (twoPlayers)
        Manager::instance().setInTwoPlayerScreen(true);
    Options::instance().setNumPlayers(twoPlayers ? 2 : 1);

    levelSelect->setNumPlayers(twoPlayers ? 2 : 1);
    levelSelect->setLevelType(LevelSelect::mainPage);
    // The order matters: the player count and level type are read when the page is built, and the
    // last call needs the finished page to highlight a level and scroll to it.
    levelSelect->calculateScreenState();
    // No level was just played when the map is entered from here.
    levelSelect->setLastPlayedLevel(-1);
    levelSelect->setNextLevelToLastAvailable();
    handOver(*this, *levelSelect, {.onTop = HandOver::next});
}

void MainMenu::openOptions()
{
    auto* options = findScreen<OptionsWindow>(ScreenName::optionsWindow);
    if (!options)
        return;
    // The options window opens only once there is an active profile.
    Profiles::instance().makeSureAProfileIsActive();
    options->setFromWindow(FromWindow::mainMenu);
    handOver(*this, *options, {.onTop = HandOver::leaving});
}

void MainMenu::askForExit()
{
    handOver(*this, ScreenName::confirmExitWindow, HandOver::opening(0.3));
}

void MainMenu::openPlayers()
{
    auto* players = findScreen<ChangePlayerWindow>(ScreenName::changePlayerWindow);
    if (!players)
        return;
    // The buttons are loaded before one is selected, so the selection applies to the current list.
    players->loadPlayerButtons();
    players->setSelectedToActive();
    handOver(*this, *players, {.secondIn = Transition::slideIn, .onTop = HandOver::leaving});
}

void MainMenu::openEditor(std::size_t number)
{
    const Editor& editor = editors[number];
    // The editor has to be made before the hand-over, which looks for its screen by name and fails
    // if there is none.
    if (editorMaker)
        editorMaker->makeEditor(editor.screen);

    constexpr HandOver fade = {
        .out = Transition::opacityOut, .isTogether = true, .onTop = HandOver::leaving};
    // Both screens switch in the same moment, with no time for a fade.
    constexpr HandOver atOnce = {.out = Transition::instantOut,
                                 .in = Transition::instantIn,
                                 .isTogether = true,
                                 .seconds = 0,
                                 .onTop = HandOver::leaving};
    // The setup below changes shared state, so it is done only once the editor is really coming
    // in.
    if (!handOver(*this, editor.screen, editor.isFadedIn ? fade : atOnce))
        return;

    if (editor.animatesEntities)
        ElementEntityDefs::instance().initializeAnimatingEntities();
    // Levels are shown over the whole window here, so the game area takes the full size of the
    // display.
    if (editor.showsLevels) {
        Options& options = Options::instance();
        options.setGameWidth(options.getWidth());
        options.setGameHeight(options.getHeight());
    }

    BGUI::ImageMaps& pictures = BGUI::ImageMaps::instance(); // an editor offers all of them
    // The mark comes first, because the load that follows goes by what is needed.
    pictures.setAllNeeded(true);
    pictures.loadUnloadNeeded();
    ElementEntityDefs::instance().initializeWavyImages();
}
