#include "screens/Player.h"

#include "audio/NewMusicSystem.h"
#include "audio/SoundEffectSystem.h"
#include "gui/buttons/CheckBox.h"
#include "gui/input/Input.h"
#include "gui/widgets/Slider.h"
#include "play/GameWindow.h"
#include "profile/DisplayModes.h"
#include "screens/options/NotTabletConfirmWindow.h"
#include "support/FullDisk.h"
#include "support/Labels.h"

#include <map>

using BGUI::CheckBox;
using BGUI::Slider;

namespace {

// Moves the topmost slider that is in sight.
void slideTo(Player& player, double value)
{
    player.shown<Slider>().setSliderValue(value);
    player.step(2);
}

void openDisplayWindow(Player& player)
{
    player.screen(ScreenName::optionsWindow).setChildVisible("difficultywindowbutton", false);
    player.screen(ScreenName::optionsWindow).setChildVisible("displaybutton", true); // in its place
    player.choose("optionsbutton");
    player.choose("displaybutton");
}

}

TEST(OptionsWindowTest, WritesWhatItsSubWindowsChanged)
{
    Player player;
    const auto checkEnds = [&](const BGUI::Window& window, const char* low, const char* high) {
        for (BGUI::Window* child : window.getChildren()) {
            if (auto* slider = dynamic_cast<Slider*>(child)) {
                const auto seen = player.lookOf(*slider);
                slider->setLowHighTextLabels(BGUI::localText(low), BGUI::localText(high));
                EXPECT_TRUE(player.lookOf(*slider) == seen) << "there is more to the right";
            }
        }
    };
    player.choose("optionsbutton");
    EXPECT_FALSE(player.findShown("highscores")) << "there is no score server";
    const BGUI::Window& difficulty = player.shown("difficultywindowbutton");
    const auto look = [&] {
        player.draw();
        return player.pixelsIn({difficulty.getLeft(), difficulty.getBottom() - 30,
                                difficulty.getRight(), difficulty.getBottom()});
    };
    const auto before = look();
    player.choose("difficultywindowbutton");
    EXPECT_GT(player.shown("hard").getTop(), player.shown("easy").getTop());
    player.choose("hard");
    player.choose("ok");
    EXPECT_FALSE(look() == before) << "the difficulty stands on its button, below the caption";
    EXPECT_TRUE(player.isWritten(BGUI::localText("hard"), BGUI::FontSlot::smaller));
    player.choose("bloodbutton");
    slideTo(player, 0.2);
    player.tap(player.shown<Slider>());
    EXPECT_EQ(player.shown<Slider>().getSliderValue(), 0.2) << "there is no blood";
    const auto withoutBlood = player.lookOf(player.shown<Slider>());
    player.choose("bloodcheckbox");
    EXPECT_FALSE(player.lookOf(player.shown<Slider>()) == withoutBlood) << "it can be moved now";
    checkEnds(player.shown("bloodwindow"), "bloodlow", "bloodhigh");
    slideTo(player, 0.75);
    player.choose("ok");
    player.choose("soundbutton");
    slideTo(player, 0);
    EXPECT_EQ(NewMusicSystem::instance().getSDKSoundVolume(), 0); // before OK
    const BGUI::Window& sound = player.shown(ScreenName::soundWindow);
    checkEnds(sound, "quietlabel", "loudlabel");
    for (const BGUI::Label* label : support::labelsIn(sound))
        EXPECT_EQ(label->getTop() > sound.getTop() + 150,
                  label->getText() == BGUI::localText("musicvolume"))
            << "each stands above its slider";
    const int middle = (sound.getLeft() + sound.getRight()) / 2;
    player.press(middle, sound.getTop() + 150); // on the effects' slider
    player.drag(middle, sound.getTop() + 150);
    player.release(middle, sound.getTop() + 150);
    player.choose("ok");
    EXPECT_NEAR(SoundEffectSystem::instance().getGlobalEffectVolume(), 0.5, 0.01);
    for (const char* widget : {"controlsbutton", "joysticktaboptions", "fixedoptions", "ok", "ok"})
        player.choose(widget);

    Options::instance().setDifficulty(0);
    ASSERT_TRUE(Options::instance().readXML()); // OK has written the file, not only the shutdown
    player.restart();
    EXPECT_EQ(NewMusicSystem::instance().getSDKSoundVolume(), 0);
    const auto checkOptions = [] {
        const Options& options = Options::instance();
        EXPECT_EQ(options.getDifficulty(), 3);
        EXPECT_TRUE(options.isBloodOn());
        EXPECT_DOUBLE_EQ(options.getBloodAmount(), 0.75);
        EXPECT_EQ(options.getMusicVolume(), 0);
        EXPECT_NEAR(options.getSoundEffectVolume(), 0.5, 0.01);
        EXPECT_EQ(options.getControlMethod(), Options::joystick);
        EXPECT_FALSE(options.getJoystickFloating());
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

TEST(OptionsWindowTest, LeavesAlsoWhenTheSettingsCannotBeSaved)
{
    Player player;
    player.choose("optionsbutton");
    {
        const support::FullDisk disk;
        player.tap(player.shown("ok"));
    }
    EXPECT_TRUE(player.waitFor(ScreenName::mainMenu));
    EXPECT_EQ(player.log.count("the settings were not saved"), 1);
}

TEST(ControlsWindowTest, StoresOnlyTheSelectedPage)
{
    Player player({"phone", {1280, 720}, 300}); // what "--dpi 300" gives; a tablet has no tilt page
    Options& options = Options::instance();
    options.setControlMethod(Options::accelerometer);
    options.setTiltSensitivity(0.2);
    const double joystickSize = options.getJoystickSize();

    player.choose("optionsbutton");
    player.choose("controlsbutton");
    EXPECT_DOUBLE_EQ(player.shown<Slider>().getSliderValue(), 0.8);
    std::map<std::string, const BGUI::Label*> labels;
    for (const BGUI::Label* label : support::labelsIn(player.shown(ScreenName::controlsWindow)))
        labels[label->getText()] = label;
    const BGUI::Label& low = *labels.at(BGUI::localText("lowsensitivity"));
    EXPECT_LT(low.getLeft(), labels.at(BGUI::localText("highsensitivity"))->getLeft());
    EXPECT_GT(low.getTop(), labels.at(BGUI::localText("sensitivityoptions"))->getTop());
    BGUI::Input::instance().accelX = 1;
    BGUI::Input::instance().accelZ = -1;
    player.choose("calibratebutton");
    EXPECT_NEAR(options.getTiltCalibrationAngle(), -45, 1e-3);

    player.choose("joysticktaboptions");
    slideTo(player, 0.9);
    options.setTrackpadSensitivity(0.3);
    player.choose("trackpadtaboptions");
    EXPECT_EQ(player.shown<Slider>().getSliderValue(), 0.3);
    slideTo(player, 0.6);
    player.choose("autoattractcheckbox");
    player.choose("ok");
    EXPECT_EQ(options.getControlMethod(), Options::trackpad);
    EXPECT_EQ(options.getTrackpadSensitivity(), 0.6);
    EXPECT_FALSE(options.getAllowAttractToEdible());
    EXPECT_EQ(options.getJoystickSize(), joystickSize);

    for (const char* widget : {"controlsbutton", "joysticktaboptions", "fixedoptions"})
        player.choose(widget);
    const auto hasTick = [&](const char* name) {
        auto& button = player.shown<BGUI::TextButton>(name);
        const auto before = player.lookOf(button);
        button.setIconCellPair(nullptr);
        return player.lookOf(button) != before;
    };
    EXPECT_TRUE(hasTick("fixedoptions"));
    EXPECT_FALSE(hasTick("floatingoptions"));
    slideTo(player, 0.9);
    player.choose("ok");
    EXPECT_EQ(options.getControlMethod(), Options::joystick);
    EXPECT_EQ(options.getJoystickSize(), 0.9);
    EXPECT_FALSE(options.getJoystickFloating());
    EXPECT_FALSE(options.getAllowAttractToEdible());

    player.choose("controlsbutton");
    EXPECT_EQ(player.shown<Slider>().getSliderValue(), 0.9);
    player.choose("tilttaboptions");
    slideTo(player, 0.75);
    player.choose("ok");
    EXPECT_EQ(options.getTiltSensitivity(), 0.25);
}

TEST(DifficultyWindowTest, TellsThatALevelInPlayKeepsItsDifficulty)
{
    Player player;
    Player::writeLevel("sink1part1", 1);
    for (const char* widget : {"playbutton", "sink1part1", "playlevelwindowplaybutton"})
        player.choose(widget);
    GameWindow::find()->setPauseTransition();
    player.settle();

    for (const char* widget : {"options", "difficultywindowbutton", "ok"})
        player.choose(widget);
    EXPECT_EQ(player.shown().getName(), ScreenName::optionsWindow);

    for (int time = 0; time < 2; ++time) { // the first answer must not close the second notice
        for (const char* widget : {"difficultywindowbutton", "veryhard", "ok"})
            player.choose(widget);
        ASSERT_TRUE(player.findShown("notifyokwindow"));
        player.look("notice");
        player.choose("ok");
        EXPECT_EQ(player.shown().getName(), ScreenName::optionsWindow);
    }
    EXPECT_EQ(Options::instance().getDifficulty(), 4);
    EXPECT_EQ(GameWindow::find()->getDifficulty(), 1);

    for (const char* widget : {"ok", "resume", "continue"}) // the last closes a tip about pausing
        player.choose(widget);
    player.window().getLevel()->triggerArea = 1000;
    ASSERT_TRUE(player.waitFor(ScreenName::victoryWindow));
    EXPECT_TRUE(LevelProgress::instance().getLevelComplete(1, {"sink1part1"}));
    EXPECT_FALSE(LevelProgress::instance().getLevelComplete(4, {"sink1part1"}));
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

TEST(DisplayWindowTest, OffersOnlyWhatTheModesAllow)
{
    Player player;
    Options::instance().setSaveWindowed(false);
    openDisplayWindow(player);
    for (const char* box : {"32bitcolour", "fullscreen", "horizontalsplit"})
        EXPECT_FALSE(player.shown<CheckBox>(box).isEnabled()) << box;
    player.choose("ok");
    EXPECT_EQ(Options::instance().getSaveDepth(), 32);

    DisplayModes::instance().addDisplay(true, 1024, 768, 32);
    player.choose("displaybutton");
    player.choose("fullscreen");
    EXPECT_TRUE(Options::instance().getSaveWindowed());
}

TEST(NotTabletConfirmWindowTest, KeepsTheFirstAnswer)
{
    Player player;
    NotTabletConfirmWindow window;
    player.root().addWindow(&window);
    window.setVisible(true);
    player.look("pen");

    player.choose("nottabletmouse");
    player.choose("nottablettablet");
    EXPECT_TRUE(window.isMousePressed());
    EXPECT_FALSE(window.isTabletPressed());
}
