/*
 * Drives the game as a player would and checks what the main menu shows and where it leads, along
 * with the question before leaving, the loading graphic and the logos. Each test makes a Player,
 * chooses widgets by name and then looks at the windows in sight, the screen manager or singletons
 * such as Options. The settings of the host and the service for ads outlive a Player, so the tests
 * that change them clear or restore them at their end.
 */
#include "screens/Player.h"

#include "audio/NewMusicSystem.h"
#include "core/text/Languages.h"
#include "profile/Profiles.h"
#include "screens/Promotions.h"
#include "screens/menu/InitialLoadingGraphic.h"
#include "screens/menu/LogoScreen.h"

namespace {

// The buttons of the main menu on a tablet or a phone.
std::vector<std::string> buttonsFor(const support::Device& device)
{
    // Only the size is compared, so a device of any other size gets the buttons of a phone.
    if (device.size == support::tablet.size)
        return {"2playerbutton", "playbutton", "optionsbutton", "exitbutton"};
    return {"moregamesbutton", "playbutton", "optionsbutton"};
}

}

TEST(MainMenuTest, HasTheButtonsThatTheDeviceNeeds)
{
    for (const support::Device& device : {support::tablet, support::phone}) {
        Player player(device);
        const std::vector<std::string> needed = buttonsFor(device);
        // Goes through the names of both devices, so a button that shows where it isn't needed
        // fails as well. On a phone "exitbutton" is counted 0 times, and findShown must return
        // null for it.
        for (const char* name :
             {"playbutton", "optionsbutton", "2playerbutton", "moregamesbutton", "exitbutton"})
            EXPECT_EQ(player.findShown(name) != nullptr, std::ranges::count(needed, name) == 1)
                << name << " on a " << device.name;
    }
}

TEST(MainMenuTest, OnAPhoneItsButtonsStandInTheMiddle)
{
    Player player(support::phone);
    // Both edges start at the far side, so that the first button replaces them whatever its place.
    int left = BGUI::display.width;
    int right = 0;
    for (const std::string& name : buttonsFor(support::phone)) {
        left = std::min(left, player.shown(name).getLeft());
        right = std::max(right, player.shown(name).getRight());
    }
    // The buttons are measured as one group. On a display 1000 wide their common middle may lie
    // from 400 to 600.
    EXPECT_NEAR((left + right) / 2, BGUI::display.width / 2, BGUI::display.width / 10);
}

TEST(MainMenuTest, OffersMoreGamesOnlyWithAnAddress)
{
    for (const std::string address : {"", "https://localhost"}) {
        Player player(support::phone, [&] { host::device::setSettings({{"moregames", address}}); });
        EXPECT_EQ(player.shown<BGUI::Button>("moregamesbutton").isEnabled(), !address.empty());
        // The picture's name ends in 1 without an address and in 0 with one.
        player.look("menu_more_games_" + std::to_string(address.empty()));
        player.choose("optionsbutton");
        // Opening the options must not switch the button on or off.
        EXPECT_EQ(player.shown<BGUI::Button>("moregamesbutton").isEnabled(), !address.empty());
    }
    // The address would otherwise still be set for the tests that follow.
    host::device::setSettings({});
}

TEST(MainMenuTest, ItsButtonsStandInTheMenuAndCoverNothing)
{
    for (const support::Device& device : {support::phone, support::tablet}) {
        Player player(device);
        std::vector<const BGUI::Window*> others;
        for (const std::string& name : buttonsFor(device)) {
            const BGUI::Window& button = player.shown(name);
            EXPECT_TRUE(support::isInside(button, player.shown(ScreenName::mainMenu))) << name;
            // Each button is compared with those before it, so every pair is checked once. A
            // button 200 wide passes with an overlap of up to 10, a twentieth of its width.
            for (const BGUI::Window* other : others) // pictures have some space around them
                EXPECT_LE(20 * support::overlap(button, *other), button.getPixWidth())
                    << name << " covers " << other->getName();
            others.push_back(&button);
        }
    }
}

TEST(MainMenuTest, APressedButtonLooksPressed)
{
    Player player;
    const BGUI::Window& play = player.shown("playbutton");
    const auto before = player.lookOf(play);
    const auto [x, y] = player.middleOf(play);
    // There is no release, so the second look is taken with the finger still down.
    player.press(x, y);
    EXPECT_FALSE(player.lookOf(play) == before);
}

TEST(MainMenuTest, OtherLanguagesThanThatOfItsPictureHaveTheNameOfTheGameAboveIt)
{
    Player player;
    BGUI::Window& menu = player.screen(ScreenName::mainMenu);
    // Draws nothing but this one layer of the menu. An area that ends at 0 means that nothing was
    // drawn.
    const auto hasName = [&] {
        return player.drawnArea([&] { menu.drawBetweenWindowAndTransition(); }).right > 0;
    };
    EXPECT_FALSE(hasName()) << "English has it twice";
    BGUI::Languages::instance().setOverrideCurrentLanguage(BGUI::Languages::french);
    EXPECT_TRUE(hasName()) << "French lacks it";
}

TEST(MainMenuTest, TakesNoSecondChoiceWhileItGivesWay)
{
    Player player;
    // A tap instead of choose, so that the second choice comes while the menu is still leaving.
    player.tap(player.shown("playbutton"));
    player.choose("optionsbutton");

    EXPECT_EQ(player.shown().getName(), ScreenName::levelSelect);
    EXPECT_FALSE(player.findShown(ScreenName::mainMenu));
    EXPECT_FALSE(player.findShown(ScreenName::optionsWindow));
}

TEST(MainMenuTest, TheButtonForTwoPlayersLeadsToTheirLevels)
{
    Player player;
    player.choose("2playerbutton");
    EXPECT_TRUE(player.manager().getInTwoPlayerScreen());
    player.choose("levelselectbackbutton");
    // If the mode stayed on, the play button below would lead to the levels for two.
    EXPECT_FALSE(player.manager().getInTwoPlayerScreen()) << "the menu is still for two";

    player.choose("playbutton");
    EXPECT_EQ(player.map().getMap()->getLevels()[0].level.numPlayers, 1)
        << "one player gets the levels for two";
    player.choose("levelselectbackbutton");
    for (const char* widget : {"2playerbutton", "sink1part1", "playlevelwindowplaybutton"})
        player.choose(widget);
    EXPECT_EQ(player.window().getNumPlayers(), 2);
}

TEST(MainMenuTest, TwoPlayersSteerByTouchWhateverIsChosenForOne)
{
    Player player;
    Options::instance().setControlMethod(Options::joystick);
    player.choose("2playerbutton");
    // The effective method differs from the chosen one only while two play. The joystick stays
    // stored and counts again as soon as one player goes on.
    EXPECT_EQ(Options::instance().getEffectiveControlMethod(), Options::touch);

    player.choose("levelselectbackbutton");
    player.choose("playbutton");
    EXPECT_EQ(Options::instance().getEffectiveControlMethod(), Options::joystick)
        << "one player has lost the joystick";
}

// A safeguard: the game makes all its screens at the start.
TEST(MainMenuTest, StaysWhenAScreenIsMissing)
{
    Player player;
    // Without the map the menu has nowhere to lead. The choice must then change nothing, neither
    // the visible screen nor the mode for two, and leave one line in the log.
    player.root().removeWindow(&player.map());
    player.choose("2playerbutton");

    EXPECT_TRUE(player.isShown(ScreenName::mainMenu));
    EXPECT_FALSE(player.manager().getInTwoPlayerScreen());
    EXPECT_EQ(player.log.count("there is no screen \"levelselect\""), 1);
}

// A safeguard: the game has created a player at its start.
TEST(MainMenuTest, TheOptionsCreateAPlayerIfThereIsNone)
{
    Player player;
    // With the profile still there, the last check would pass without any being created.
    ASSERT_TRUE(Profiles::instance().removeProfile("Player 1"));
    player.choose("optionsbutton");
    EXPECT_EQ(Profiles::instance().getActiveName(), "Player 1");
}

TEST(MainMenuTest, AnAdWaitsWhileThePlayerPressesOrIsAskedSomething)
{
    // Has an ad to offer until it has been begun once, and counts how often that happens.
    struct OneAd final : Promotions {
        bool hasSplashToShow() const override { return timesShown == 0; }
        void beginSplash() override { ++timesShown; }
        int timesShown = 0;
    } ad;

    Player player;
    BGUI::Window adWindow;
    adWindow.setName(ScreenName::splashAd);
    adWindow.setVisible(false);
    player.root().addWindow(&adWindow);
    // The finger goes down before the ad is on offer, so no step can find the screen untouched.
    player.press(20, 20);
    Promotions* const before = std::exchange(Promotions::service, &ad);

    player.step(5);
    EXPECT_EQ(ad.timesShown, 0) << "an ad comes while a finger is down";
    // The question opens before the finger lifts, so that one obstacle follows the other without a
    // gap in which the ad could come.
    player.screen(ScreenName::confirmExitWindow).setVisible(true);
    player.release(20, 20);
    player.step(5);
    EXPECT_EQ(ad.timesShown, 0) << "an ad covers a question";
    player.screen(ScreenName::confirmExitWindow).setVisible(false);
    player.settle();
    EXPECT_EQ(ad.timesShown, 1);
    EXPECT_TRUE(adWindow.isVisible());
    // The ad is a local object, so the pointer to it must not outlive this test.
    Promotions::service = before;
}

TEST(ConfirmExitWindowTest, EndsTheGameWhenItHasFaded)
{
    Player player;
    player.choose("exitbutton");
    player.tap(player.shown("yes"));
    player.wait(0.1);
    EXPECT_FALSE(player.manager().isExiting()) << "it ends at once";
    EXPECT_TRUE(player.waitUntil([&] { return player.manager().isExiting(); }, 2));
}

TEST(InitialLoadingGraphicTest, StandsInTheMiddleNearTheBottom)
{
    Player player;
    const BGUI::ClipRect area =
        player.drawnArea([] { InitialLoadingGraphic::instance().draw(1, 1, 1); });
    InitialLoadingGraphic::deleteInstance();
    // The middle of an empty area would say nothing, so the test ends here if nothing was drawn.
    ASSERT_LT(area.left, area.right) << "it can't be seen";
    EXPECT_NEAR((area.left + area.right) / 2, BGUI::display.width / 2, 20);
    EXPECT_GT(area.top, BGUI::display.height * 3 / 4);
}

TEST(LogoScreensTest, LeadToTheMenuByThemselvesOrAtATap)
{
    Player player;
    for (const bool taps : {false, true}) {
        // Takes back what the start of the player has already done, so that the logos find neither
        // a menu nor music.
        player.screen(ScreenName::mainMenu).setVisible(false);
        player.screen(ScreenName::mainMenu).setAlwaysActive(false);
        NewMusicSystem::instance().stop();
        player.screen(ScreenName::logoScreens).setVisible(true);
        player.wait(1);
        EXPECT_TRUE(NewMusicSystem::instance().isPlaying()) << "the logos are silent";
        if (taps)
            player.click(5, 5);
        // Without a tap the menu must still be away after about 2.2 seconds, the one second above
        // and 1.2 here. With a tap it must come within those 1.2.
        EXPECT_EQ(player.waitFor(ScreenName::mainMenu, 1.2), taps)
            << (taps ? "a tap doesn't skip the logos" : "the logos go too soon");
        EXPECT_TRUE(player.waitFor(ScreenName::mainMenu, 10));
        EXPECT_TRUE(Player::playsSong(NewMusicSystem::menuSong));
    }
}

TEST(LogoScreensTest, ALogoFadesInStandsAndFadesOut)
{
    Player player;
    LogoScreen logo;
    logo.setFadeInTime(0.5);
    logo.setShowTime(3);
    logo.setFadeOutTime(0.5);
    logo.start();
    EXPECT_TRUE(logo.isDone()); // it has no picture

    double time = 0;
    // The logo fades in until 0.5, stands until 3.5 and is gone at 4. At 3.75 half of the last
    // fade is left, hence 0.5.
    for (const auto& [at, opacity] : {std::pair{0.25, 0.5}, {2, 1}, {3.75, 0.5}, {4.1, 0}}) {
        // The time runs on from one entry to the next, so they must be in ascending order. One
        // update of 0.016 changes a fade by 0.032, which the tolerance of 0.04 allows.
        for (; time < at; time += 0.016)
            logo.update();
        EXPECT_NEAR(logo.getOpacity(), opacity, 0.04) << at;
    }
}
