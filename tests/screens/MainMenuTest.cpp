#include "screens/Player.h"

#include "audio/NewMusicSystem.h"
#include "core/text/Languages.h"
#include "profile/Profiles.h"
#include "screens/Promotions.h"
#include "screens/menu/InitialLoadingGraphic.h"
#include "screens/menu/LogoScreen.h"

TEST(MainMenuTest, HasTheButtonsThatTheDeviceNeedsInARowAtTheBottom)
{
    const struct {
        support::Device device;
        std::vector<const char*> row;
    } cases[] = {
        {support::tablet, {"2playerbutton", "playbutton", "optionsbutton", "exitbutton"}},
        {support::phone, {"moregamesbutton", "playbutton", "optionsbutton"}},
    };
    for (const auto& [device, row] : cases) {
        Player player(device);
        player.draw();
        EXPECT_NE(player.headless.pixel(2, 300), (support::Pixel{0, 0, 0, 255}))
            << "no picture up to the edge";
        for (const char* other : {"2playerbutton", "exitbutton"})
            EXPECT_EQ(player.findShown(other) != nullptr, Options::isIPad()) << other;
        EXPECT_EQ(player.findShown("moregamesbutton") == nullptr, Options::isIPad());

        int end = 0;
        for (const char* name : row) {
            const BGUI::Window& button = player.shown(name);
            EXPECT_GE(button.getLeft(), end) << name;
            EXPECT_TRUE(support::isInside(button, player.shown(ScreenName::mainMenu))) << name;
            EXPECT_LT(device.size.height - button.getBottom(), 50) << name;
            end = button.getRight();
        }
        if (!Options::isIPad()) {
            EXPECT_NEAR(player.shown(row.front()).getLeft() + end, device.size.width, 60)
                << "on a phone they stand in the middle";
        }
    }
}

TEST(MainMenuTest, OffersMoreGamesOnlyWithAnAddress)
{
    for (const std::string address : {"", "https://localhost"}) {
        Player player(support::phone, [&] { host::device::setSettings({{"moregames", address}}); });
        EXPECT_EQ(player.shown<BGUI::Button>("moregamesbutton").isEnabled(), !address.empty());
        player.look("menu_more_games_" + std::to_string(address.empty()));
        player.choose("optionsbutton");
        EXPECT_EQ(player.shown<BGUI::Button>("moregamesbutton").isEnabled(), !address.empty());
    }
    host::device::setSettings({});
}

TEST(MainMenuTest, NamesTheGameAtTheTopInOtherLanguages)
{
    Player player;
    const auto look = [&] {
        player.draw();
        return player.pixelsIn({412, 0, 612, 50});
    };
    const auto inEnglish = look();
    BGUI::Languages::instance().setOverrideCurrentLanguage(BGUI::Languages::french);
    EXPECT_FALSE(look() == inEnglish);
}

TEST(MainMenuTest, TakesNoSecondChoiceWhileItGivesWay)
{
    Player player;
    const BGUI::Window& play = player.shown("playbutton");
    const auto before = player.lookOf(play);
    const int x = (play.getLeft() + play.getRight()) / 2;
    const int y = (play.getTop() + play.getBottom()) / 2;
    player.press(x, y);
    EXPECT_FALSE(player.lookOf(play) == before) << "it looks pressed";
    player.release(x, y);
    player.choose("optionsbutton");

    EXPECT_EQ(player.shown().getName(), ScreenName::levelSelect);
    EXPECT_FALSE(player.findShown(ScreenName::mainMenu));
    EXPECT_FALSE(player.findShown(ScreenName::optionsWindow));
}

TEST(MainMenuTest, CountsThePlayers)
{
    Player player;
    Options::instance().setControlMethod(Options::joystick);

    player.choose("2playerbutton");
    EXPECT_EQ(Options::instance().getEffectiveControlMethod(), Options::touch); // for two
    EXPECT_EQ(player.map().getMap()->getLevels()[0].level.numPlayers, 2);
    EXPECT_TRUE(player.manager().getInTwoPlayerScreen());

    player.choose("levelselectbackbutton");
    EXPECT_FALSE(player.manager().getInTwoPlayerScreen());
    player.choose("playbutton");
    EXPECT_EQ(Options::instance().getEffectiveControlMethod(), Options::joystick);
}

TEST(MainMenuTest, StaysWhenAScreenIsMissing)
{
    Player player;
    player.root().removeWindow(&player.map());
    player.choose("2playerbutton");

    EXPECT_TRUE(player.isShown(ScreenName::mainMenu));
    EXPECT_FALSE(player.manager().getInTwoPlayerScreen());
    EXPECT_EQ(player.log.count("there is no screen \"levelselect\""), 1);
}

TEST(MainMenuTest, OpensTheOptionsForSomebody)
{
    Player player;
    ASSERT_TRUE(Profiles::instance().removeProfile("Player 1"));
    player.choose("optionsbutton");
    EXPECT_EQ(Profiles::instance().getActiveName(), "Player 1");
}

TEST(MainMenuTest, ShowsAnAdOnceNoFingerIsDown)
{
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
    player.press(20, 20);
    Promotions* const before = std::exchange(Promotions::service, &ad);

    player.step(5);
    EXPECT_EQ(ad.timesShown, 0);
    player.screen(ScreenName::confirmExitWindow).setVisible(true);
    player.release(20, 20);
    player.step(5);
    EXPECT_EQ(ad.timesShown, 0) << "the player is asked something";
    player.screen(ScreenName::confirmExitWindow).setVisible(false);
    player.settle();
    EXPECT_EQ(ad.timesShown, 1);
    EXPECT_TRUE(adWindow.isVisible());
    Promotions::service = before;
}

TEST(ConfirmExitWindowTest, EndsTheGameWhenItHasFaded)
{
    Player player;
    player.choose("exitbutton");
    player.tap(player.shown("yes"));
    player.wait(0.4);
    EXPECT_FALSE(player.manager().isExiting());
    player.wait(0.2);
    EXPECT_TRUE(player.manager().isExiting());
}

TEST(InitialLoadingGraphicTest, StandsInTheMiddleNearTheBottom)
{
    Player player;
    const BGUI::ClipRect area =
        player.drawnArea([] { InitialLoadingGraphic::instance().draw(1, 1, 1); });
    InitialLoadingGraphic::deleteInstance();
    EXPECT_GT(area.right - area.left, 100);
    EXPECT_NEAR((area.left + area.right) / 2, 1024 / 2, 10);
    EXPECT_NEAR(area.top, 768 - 80, 10);
}

TEST(LogoScreensTest, LeadToTheMenuByThemselvesOrAtATap)
{
    Player player;
    for (const bool taps : {false, true}) {
        player.screen(ScreenName::mainMenu).setVisible(false);
        player.screen(ScreenName::mainMenu).setAlwaysActive(false);
        NewMusicSystem::instance().stop();
        player.screen(ScreenName::logoScreens).setVisible(true);
        player.wait(1);
        EXPECT_TRUE(NewMusicSystem::instance().isPlaying())
            << "the music begins with the first logo";
        if (taps)
            player.click(5, 5);
        EXPECT_EQ(player.waitFor(ScreenName::mainMenu, 2), taps);
        EXPECT_TRUE(player.waitFor(ScreenName::mainMenu, 2));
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
    for (const auto& [at, opacity] : {std::pair{0.25, 0.5}, {2, 1}, {3.75, 0.5}, {4.1, 0}}) {
        for (; time < at; time += 0.016)
            logo.update();
        EXPECT_NEAR(logo.getOpacity(), opacity, 0.04) << at;
    }
}
