/*
 * Checks the options and the windows that open from them, from the click on a widget to the value
 * that is stored, heard or shown again. The tests choose widgets by name and set sliders directly,
 * with helpers that find labels by their text and sliders by their place. These look at what is in
 * sight, so the right window or page must be open before they are called. A window hands over its
 * settings with its "ok", and most results are then read from the Options singleton, some of them
 * after a restart or when the window is opened again.
 */
#include "screens/Player.h"

#include "audio/NewMusicSystem.h"
#include "audio/SoundEffectSystem.h"
#include "gui/buttons/CheckBox.h"
#include "gui/input/Input.h"
#include "gui/scrolling/TextBox.h"
#include "gui/widgets/Slider.h"
#include "play/GameWindow.h"
#include "profile/DisplayModes.h"
#include "screens/options/NotTabletConfirmWindow.h"
#include "support/FullDisk.h"
#include "support/Labels.h"

#include <functional>
#include <stdexcept>

using BGUI::CheckBox;
using BGUI::Slider;

namespace {

// Moves the topmost slider that is in sight.
void slideTo(Player& player, double value)
{
    player.shown<Slider>().setSliderValue(value);
    // The value is set without a touch, so the game gets two steps to take it over before anything
    // else happens.
    player.step(2);
}

// Returns the label in sight that has this text of the game.
const BGUI::Label& labelOf(Player& player, const std::string& key)
{
    // Compares with the text in the current language, so a key works in every language. If several
    // labels have the text, the first is taken. Callers use the result without a check, hence an
    // exception instead of null.
    for (const BGUI::Label* label : support::labelsIn(player.root()))
        if (label->getText() == BGUI::localText(key))
            return *label;
    throw std::runtime_error("no label says " + key);
}

// Returns the slider that stands next below this heading.
Slider& sliderBelow(Player& player, const std::string& heading)
{
    const int top = labelOf(player, heading).getTop();
    std::vector<Slider*> sliders = support::widgetsIn<Slider>(player.shown());
    // Sliders that begin above the heading belong to another one. With the heading at 200 and
    // sliders at 150, 220 and 300, the first is dropped and the one at 220 is returned.
    std::erase_if(sliders, [top](const Slider* slider) { return slider->getTop() < top; });
    // In an empty list min_element returns the end, which must not be dereferenced.
    if (sliders.empty())
        throw std::runtime_error("no slider stands below " + heading);
    return **std::ranges::min_element(sliders, {}, &Slider::getTop);
}

// Returns the rows of the screen where lines divide a page. They show at its left edge, beside all settings.
std::vector<int> linesAcross(Player& player, const BGUI::Window& page)
{
    // This many rows are left out at the top and the bottom, so that the border of the page isn't
    // taken for a line.
    constexpr int frame = 20;

    const int x = page.getLeft() + 16;
    const int top = page.getTop() + frame;
    player.draw();
    // The strip is one pixel wide, so entry i is the pixel in row top + i.
    const auto edge = player.pixelsIn({x, top, x + 1, page.getBottom() - frame});
    std::vector<int> lines;
    // Each change of colour between neighbouring rows counts, so a line gives two entries. One
    // that fills only row top + 5 gives top + 5, where it begins, and top + 6, where the page goes
    // on.
    for (std::size_t i = 1; i < edge.size(); ++i)
        if (edge[i] != edge[i - 1])
            lines.push_back(top + static_cast<int>(i));
    return lines;
}

// Starts a level, pauses it and opens the options from there.
void openOptionsInPlay(Player& player)
{
    Player::writeLevel("sink1part1", 1);
    for (const char* widget : {"playbutton", "sink1part1", "playlevelwindowplaybutton"})
        player.choose(widget);
    GameWindow::find()->setPauseTransition();
    // The button for the options can be chosen only when the pause window has come to rest.
    player.settle();
    player.choose("options");
}

// Players can't open the display window: the options hide its button, because it has no use on this platform.
void openDisplayWindow(Player& player)
{
    player.screen(ScreenName::optionsWindow).setChildVisible("difficultywindowbutton", false);
    player.screen(ScreenName::optionsWindow).setChildVisible("displaybutton", true); // in its place
    player.choose("optionsbutton");
    player.choose("displaybutton");
}

}

TEST(OptionsWindowTest, KeepsWhatWasChosenInEachOfItsWindows)
{
    Player player;
    for (const char* widget :
         {"optionsbutton", "difficultywindowbutton", "hard", "ok", "bloodbutton", "bloodcheckbox"})
        player.choose(widget);
    sliderBelow(player, "bloodslider").setSliderValue(0.75);
    player.choose("ok");
    player.choose("soundbutton");
    sliderBelow(player, "musicvolume").setSliderValue(0);
    sliderBelow(player, "soundeffectvolume").setSliderValue(0.4);
    player.choose("ok");
    for (const char* widget : {"controlsbutton", "joysticktaboptions", "fixedoptions", "ok", "ok"})
        player.choose(widget);

    // Spoils the value in memory, so that the 3 expected below has to come from the file.
    Options::instance().setDifficulty(0);
    ASSERT_TRUE(Options::instance().readXML()); // OK has written the file, not only the shutdown
    player.restart();
    // Runs twice, after the restart and after each window has been opened and closed with OK. A
    // window that opened with a default instead of the stored value would pass the first time and
    // fail the second.
    const auto checkOptions = [] {
        const Options& options = Options::instance();
        EXPECT_EQ(options.getDifficulty(), 3);
        EXPECT_TRUE(options.isBloodOn());
        EXPECT_DOUBLE_EQ(options.getBloodAmount(), 0.75);
        EXPECT_EQ(options.getMusicVolume(), 0);
        EXPECT_DOUBLE_EQ(options.getSoundEffectVolume(), 0.4);
        EXPECT_EQ(options.getControlMethod(), Options::joystick);
        EXPECT_FALSE(options.getJoystickFloating());
        EXPECT_TRUE(options.getAllowAttractToEdible()) << "nobody has switched it off";
    };
    checkOptions();

    player.choose("optionsbutton"); // OK stores what each window shows when it is opened again
    for (const char* widget :
         {"difficultywindowbutton", "bloodbutton", "soundbutton", "controlsbutton"}) {
        player.choose(widget);
        player.choose("ok");
    }
    checkOptions();
}

TEST(OptionsWindowTest, TellsTheDifficultyOnItsButton)
{
    Player player;
    player.choose("optionsbutton");
    // If the text were already in sight, finding it at the end would prove nothing.
    EXPECT_FALSE(player.isWritten(BGUI::localText("veryhard")))
        << "the button tells another difficulty than is chosen";
    for (const char* widget : {"difficultywindowbutton", "veryhard", "ok"})
        player.choose(widget);
    EXPECT_TRUE(player.isWritten(BGUI::localText("veryhard")));
}

TEST(OptionsWindowTest, LeavesAlsoWhenTheSettingsCannotBeSaved)
{
    Player player;
    player.choose("optionsbutton");
    {
        // The disk is full only within this block. The tap has to be inside it, so that the
        // attempt to save fails, while the way back to the menu is awaited outside.
        const support::FullDisk disk;
        player.tap(player.shown("ok"));
    }
    EXPECT_TRUE(player.waitFor(ScreenName::mainMenu));
    EXPECT_EQ(player.log.count("the settings were not saved"), 1);
}

TEST(BloodWindowTest, TheAmountCanBeChosenOnlyWithBlood)
{
    Player player;
    player.choose("optionsbutton");
    player.choose("bloodbutton");
    auto& amount = player.shown<Slider>();
    // The value must differ from the one that a tap gives, or neither check below could tell
    // whether the slider has moved.
    slideTo(player, 0.2);
    // Taken after the slider was moved, so that only the check box can make the difference to the
    // later look.
    const auto withoutBlood = player.lookOf(amount);
    player.tap(amount);
    EXPECT_EQ(amount.getSliderValue(), 0.2) << "the slider moves though there is no blood";

    player.choose("bloodcheckbox");
    EXPECT_FALSE(player.lookOf(amount) == withoutBlood)
        << "the slider looks as if there was no blood";
    player.tap(amount);
    EXPECT_NE(amount.getSliderValue(), 0.2) << "the slider doesn't move";
}

TEST(SoundWindowTest, MusicAndEffectsGetAsLoudAsTheirSlidersSay)
{
    Player player;
    player.choose("optionsbutton");
    player.choose("soundbutton");
    sliderBelow(player, "musicvolume").setSliderValue(0);
    sliderBelow(player, "soundeffectvolume").setSliderValue(0.4);
    // Music has to follow its slider while the window is still open. The effects are checked only
    // after OK, and the restart shows that the volume of the music is also applied from the stored
    // settings.
    player.step(2);
    EXPECT_EQ(NewMusicSystem::instance().getSDKSoundVolume(), 0)
        << "the music gets quieter only after OK";
    player.choose("ok");
    EXPECT_DOUBLE_EQ(SoundEffectSystem::instance().getGlobalEffectVolume(), 0.4);

    player.restart();
    EXPECT_EQ(NewMusicSystem::instance().getSDKSoundVolume(), 0)
        << "after a restart the music is as loud as before";
}

TEST(ControlsWindowTest, OnlyAPhoneHasATiltPage)
{
    for (const auto& [device, isPhone] :
         {std::pair{support::tablet, false}, {support::phone, true}}) {
        Player player(device);
        player.choose("optionsbutton");
        player.choose("controlsbutton");
        // The tablet is the counterpart: there the tab must be absent, not merely unused.
        EXPECT_EQ(player.findShown("tilttaboptions") != nullptr, isPhone) << device;
    }
}

TEST(ControlsWindowTest, TiltIsCalibratedToTheWayTheDeviceIsHeld)
{
    Player player(support::phone);
    for (const char* widget : {"optionsbutton", "controlsbutton", "tilttaboptions"})
        player.choose(widget);
    // Equal parts along both axes mean a device tilted by half a right angle, hence 45 degrees,
    // with the negative sign for this direction. The values must be set before the button is
    // chosen, because it measures the present position.
    BGUI::Input::instance().accelX = 1;
    BGUI::Input::instance().accelZ = -1;
    player.choose("calibratebutton");
    EXPECT_NEAR(Options::instance().getTiltCalibrationAngle(), -45, 1e-3);
}

TEST(ControlsWindowTest, StoresTheSelectedPageAndShowsItAgain)
{
    Player player(support::phone);
    const Options& options = Options::instance();
    // What is stored is read through a function, because the table is built before any page has
    // been changed. A plain number would keep the old value.
    const struct {
        const char* tab;
        int controlMethod;
        std::function<double()> stored;
    } pages[] = {
        {"tilttaboptions", Options::accelerometer,
         [&] { return 1 - options.getTiltSensitivity(); }}, // a low value is the most sensitive
        {"joysticktaboptions", Options::joystick, [&] { return options.getJoystickSize(); }},
        {"trackpadtaboptions", Options::trackpad, [&] { return options.getTrackpadSensitivity(); }},
    };

    player.choose("optionsbutton");
    for (const auto& page : pages) {
        player.choose("controlsbutton");
        player.choose(page.tab);
        slideTo(player, 0.75);
        player.choose("ok");
        EXPECT_EQ(options.getControlMethod(), page.controlMethod) << page.tab;
        EXPECT_EQ(page.stored(), 0.75) << page.tab;

        // No tab is chosen this time. The window must open by itself on the page that was stored,
        // or the slider in sight would be another one.
        player.choose("controlsbutton");
        EXPECT_EQ(player.shown<Slider>().getSliderValue(), 0.75)
            << page.tab << " forgets its value";
        player.choose("ok");
    }
}

TEST(ControlsWindowTest, NoLineRunsThroughASetting)
{
    Player player(support::phone); // a tablet has no tilt page
    player.choose("optionsbutton");
    player.choose("controlsbutton");
    for (const char* tab : {"tilttaboptions", "joysticktaboptions", "trackpadtaboptions"}) {
        player.choose(tab);
        // The text box in sight belongs to the chosen page, so its parent is that page and the
        // children are its settings.
        const BGUI::Window& page = *player.shown<BGUI::TextBox>().getParent();
        for (const int line : linesAcross(player, page))
            for (const BGUI::Window* setting : page.getChildren())
                EXPECT_FALSE(line > setting->getTop() + setting->getPixHeight() / 4 &&
                             line < setting->getBottom() - setting->getPixHeight() / 4)
                    << "through \"" << setting->getName() << "\" of " << tab;
    }
}

TEST(ControlsWindowTest, LeavesTheOtherPagesAsTheyWere)
{
    Player player;
    const double joystickSize = Options::instance().getJoystickSize();
    for (const char* widget : {"optionsbutton", "controlsbutton", "joysticktaboptions"})
        player.choose(widget);
    // The change is made on a page that is then left without OK. When OK comes on the trackpad
    // page, it must not store the joystick's size as well.
    slideTo(player, 0.9);
    player.choose("trackpadtaboptions");
    player.choose("ok");
    EXPECT_EQ(Options::instance().getJoystickSize(), joystickSize);
}

TEST(ControlsWindowTest, AllPagesShareTheHelpTowardsFood)
{
    Player player;
    // The box is switched off on one page and looked at on another. The second OK, given on the
    // joystick page, must not switch the help on again.
    for (const char* widget : {"optionsbutton", "controlsbutton", "trackpadtaboptions",
                               "autoattractcheckbox", "ok", "controlsbutton", "joysticktaboptions"})
        player.choose(widget);
    EXPECT_FALSE(player.shown<CheckBox>("autoattractcheckbox").getSelected());
    player.choose("ok");
    EXPECT_FALSE(Options::instance().getAllowAttractToEdible());
}

TEST(ControlsWindowTest, LowSensitivityIsWrittenOnTheLeftOfHigh)
{
    Player player;
    for (const char* widget : {"optionsbutton", "controlsbutton", "trackpadtaboptions"})
        player.choose(widget);
    EXPECT_LT(labelOf(player, "lowsensitivity").getLeft(),
              labelOf(player, "highsensitivity").getLeft());
}

TEST(ControlsWindowTest, TheChosenPageAndKindOfJoystickCanBeToldFromTheOthers)
{
    Player player;
    player.choose("optionsbutton");
    player.choose("controlsbutton");
    // The order of the pairs matters: the first ends on the joystick page, where the two kinds of
    // the second pair can be chosen.
    for (const auto& [choice, other] : {std::pair{"joysticktaboptions", "trackpadtaboptions"},
                                        {"fixedoptions", "floatingoptions"}}) {
        // Makes sure that the choice isn't selected yet when its first look is taken.
        player.choose(other);
        const auto before = player.lookOf(player.shown(choice));
        player.choose(choice);
        EXPECT_FALSE(player.lookOf(player.shown(choice)) == before) << choice;
    }
}

TEST(DifficultyWindowTest, TellsThatALevelInPlayKeepsItsDifficulty)
{
    Player player;
    openOptionsInPlay(player);
    for (const char* widget : {"difficultywindowbutton", "ok"})
        player.choose(widget);
    EXPECT_EQ(player.shown().getName(), ScreenName::optionsWindow)
        << "a notice comes though nothing has changed";

    for (int time = 0; time < 2; ++time) { // the first answer must not close the second notice
        // In the second round this difficulty is already stored, yet the notice has to come again.
        // What counts is the difference from the level in play, not from the last choice.
        for (const char* widget : {"difficultywindowbutton", "veryhard", "ok"})
            player.choose(widget);
        ASSERT_TRUE(player.findShown("notifyokwindow"));
        player.look("notice");
        player.choose("ok");
        EXPECT_EQ(player.shown().getName(), ScreenName::optionsWindow);
    }
}

TEST(DifficultyWindowTest, AVictoryCountsForTheDifficultyWithWhichTheLevelBegan)
{
    constexpr int easy = 1;
    constexpr int veryHard = 4;

    Player player;
    openOptionsInPlay(player);
    for (const char* widget : {"difficultywindowbutton", "veryhard", "ok", "ok"}) // and the notice
        player.choose(widget);
    EXPECT_EQ(Options::instance().getDifficulty(), veryHard);
    // The level keeps the difficulty it began with, although the options now say another.
    EXPECT_EQ(GameWindow::find()->getDifficulty(), easy);

    for (const char* widget : {"ok", "resume", "continue"}) // the last closes a tip about pausing
        player.choose(widget);
    player.window().getLevel()->triggerArea = 1000; // the player is large enough to win
    ASSERT_TRUE(player.waitFor(ScreenName::victoryWindow));
    EXPECT_TRUE(LevelProgress::instance().getLevelComplete(easy, {"sink1part1"}));
    // Progress is kept for each difficulty, so the victory must be missing here as well as present
    // above.
    EXPECT_FALSE(LevelProgress::instance().getLevelComplete(veryHard, {"sink1part1"}));
}

TEST(DisplayWindowTest, SaysWhatMustBeRestarted)
{
    const struct {
        std::vector<const char*> boxes;
        const char* message;
    } cases[] = {
        {{"highdetail"}, "restartleveldisplaychange"},
        {{"splitscreen", "32bitcolour"}, "displayrestartmessage"},
    };
    for (const auto& c : cases) {
        Player player;
        // Without this further mode the box for 32 bits would be disabled, as in the next test,
        // and could not be chosen.
        DisplayModes::instance().addDisplay(false, 1024, 768, 16);
        Options::instance().setSaveWindowed(false);
        openDisplayWindow(player);
        for (const char* box : c.boxes)
            player.choose(box);
        player.choose("ok");
        player.look("displaynotice");
        EXPECT_EQ(player.shown<BGUI::TextBox>().getText(), BGUI::localText(c.message));
    }
}

TEST(DisplayWindowTest, OffersOnlyWhatTheDisplayCanDo)
{
    Player player;
    Options::instance().setSaveWindowed(false);
    openDisplayWindow(player);
    for (const char* box : {"32bitcolour", "fullscreen", "horizontalsplit"})
        EXPECT_FALSE(player.shown<CheckBox>(box).isEnabled()) << box;
    player.choose("ok");
    // OK must keep the depth when its box could not be used.
    EXPECT_EQ(Options::instance().getSaveDepth(), 32);

    // With this mode added, the box that was disabled before can be switched when the window is
    // opened again. The option is expected to change with the box itself, before OK.
    DisplayModes::instance().addDisplay(true, 1024, 768, 32);
    player.choose("displaybutton");
    player.choose("fullscreen");
    EXPECT_TRUE(Options::instance().getSaveWindowed());
}

// It asks whether the player touches the screen or uses a mouse. Nothing opens it on this platform.
TEST(NotTabletConfirmWindowTest, KeepsTheFirstAnswer)
{
    Player player;
    NotTabletConfirmWindow window;
    player.root().addWindow(&window);
    window.setVisible(true);
    player.look("pen");

    player.choose("nottabletmouse");
    // The second answer comes straight after the first and must neither replace it nor be added to
    // it.
    player.choose("nottablettablet");
    EXPECT_TRUE(window.isMousePressed());
    EXPECT_FALSE(window.isTabletPressed());
}
