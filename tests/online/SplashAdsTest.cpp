/*
 * Runs the whole game against a fake server to check how ads are fetched, chosen, shown and
 * dismissed. The fixture puts a list and a picture on the server, restarts the game, and follows
 * the loading state until the ad is up or refused. What has been shown is kept in a history file
 * that outlives a restart, so the number and order of restarts matter within a test. The later
 * tests leave out the window and call the list parser, the history and the path check directly.
 */
#include "online/OnlineGame.h"

#include "host/Files.h"
#include "host/drawing/Image.h"
#include "online/promotion/SplashAdWindow.h"
#include "online/promotion/SplashAds.h"

#include <random>

using BGUI::SplashAds;
using BGUI::SplashHistory;
using State = SplashAds::State;

namespace {

// Half-transparent orange. The noise in the top rows keeps the file from being tiny.
std::string makePng(int width, int height, int noisyRows = 20)
{
    host::Image image{width, height, 4};
    // The engine has its default seed, so each call with the same arguments yields the same
    // pixels.
    std::minstd_rand noise;
    for (int i = 0; i < width * height; ++i) {
        const auto blue = static_cast<std::uint8_t>(i < noisyRows * width ? noise() : 0);
        image.pixels.insert(image.pixels.end(), {240, 120, blue, 128});
    }
    return host::encodePng(image);
}

// Where the buttons of an offered ad are on the screen, if its picture has 400 x 100 pixels.
struct Point {
    int x;
    int y;
};
// These points lie in the first three buttons that offer() lists, in the same order. Changing the
// coordinates there or the 400 x 100 size means finding new points here.
constexpr Point shopButton = {100, 370};
constexpr Point localFileButton = {512, 400};
constexpr Point closeButton = {900, 400};

// Returns the ad that this list has for the next run, or a dash if there is none.
std::string chosenName(const std::string& ads, SplashHistory& history)
{
    const auto ad = parseInfoXML("<splashes>" + ads + "</splashes>", history);
    return ad ? ad->name : "-";
}

class SplashAdsTest : public testing::Test {
protected:
    void offer(const std::string& picture)
    {
        // The picture's address is relative to the ads folder: "sale.png" is fetched as
        // ads/sale.png. Some buttons leave out x1 or y1, and the last has no action and reversed
        // corners at the limits of int, so reading and drawing the ad must cope with those too.
        server.answer("ads/splash_release.xml",
                      R"(<splashes><splash splashname="sale" url=")" + picture + R"("><buttons>
            <button x1="10" y1="20" x2="110" y2="70" action="url" url="https://shop.example/a"/>
            <button x1="150" x2="250" y2="100" action="url" url="file:///etc/passwd"/>
            <button x1="300" x2="400" y2="100" action="close"/>
            <button x1="2147483647" x2="-2147483648" y1="-2147483648" y2="2147483647"/>
            </buttons></splash></splashes>)");
    }

    // Starts the game again, and waits until an ad has been loaded or refused.
    State runAgain()
    {
        // Clears the recorded requests, so that paths() afterwards covers the new run alone. The
        // prepared answers have to survive this, because callers set them first.
        server.forget();
        game.restart();
        const auto state = [] { return SplashAds::instance().getState(); };
        // On a timeout this records a failure and goes on, so the caller still gets the state the
        // game is stuck in. An ASSERT would not compile in a function that returns a value.
        EXPECT_TRUE(game.exchangeUntil(
            [&] { return state() != State::loadingList && state() != State::loadingPicture; }));
        return state();
    }

    // Starts the game again with an ad on offer. Returns whether the ad comes.
    bool showAd(int width = 400, int height = 100)
    {
        offer("sale.png");
        server.answer("ads/sale.png", makePng(width, height));
        return runAgain() == State::showing && game.waitFor(ScreenName::splashAd);
    }

    void click(Point point) { game.click(point.x, point.y); }

    // Must be declared before the game, whose settings need the server's address. Members are
    // destroyed in reverse order, so the server also outlives the game.
    FakeServer server;
    OnlineGame game{{{"ads", server.address() + "/ads"}}};
};

}

TEST_F(SplashAdsTest, ShowsAnAdOnceAndNotInTheFirstRun)
{
    EXPECT_EQ(SplashAds::instance().getState(), State::idle) << "a new player gets an ad";
    ASSERT_TRUE(showAd());
    EXPECT_EQ(runAgain(), State::finished) << "an ad that is to be shown once comes again";
    // The one request is the list itself. The history already rules the ad out, so its picture is
    // not asked for.
    EXPECT_EQ(server.paths().size(), 1u) << "its picture is loaded for nothing";
}

TEST_F(SplashAdsTest, AnAdTakesNoPressBeforeItCanBeRead)
{
    ASSERT_TRUE(showAd());
    // There is deliberately no wait after showAd() here; the tests that expect a press to work let
    // a second pass first.
    click(shopButton);
    game.key(host::Key::escape);
    EXPECT_EQ(game.log.count("opening"), 0);
    EXPECT_TRUE(game.isShown(ScreenName::splashAd));
}

TEST_F(SplashAdsTest, ButtonsOfAnAdOpenAWebPageOrLeadToTheMenu)
{
    ASSERT_TRUE(showAd());
    game.wait(1);
    // Press and release are separate so that the picture kept in between has the button held down.
    game.press(shopButton.x, shopButton.y);
    game.keepPicture("splash_ad");
    game.release(shopButton.x, shopButton.y);
    click(localFileButton);
    EXPECT_EQ(game.log.count("opening https://shop.example/a"), 1);
    EXPECT_EQ(game.log.count("opening"), 1) << "an ad opens a file of the player's";

    click(closeButton);
    ASSERT_TRUE(game.waitFor(ScreenName::mainMenu));
    EXPECT_FALSE(SplashAds::instance().getSplashImage()) << "the picture stays in memory";
    game.choose("optionsbutton");
    EXPECT_TRUE(game.isShown(ScreenName::optionsWindow)) << "the menu takes no press";
}

TEST_F(SplashAdsTest, AnAdFitsTheScreenWhetherItIsWideOrTall)
{
    for (const auto& [width, height] : {std::pair{400, 100}, {100, 400}}) {
        SplashHistory().writeXML(); // or it would be shown once
        ASSERT_TRUE(showAd(width, height));
        game.wait(1);
        const BGUI::ClipRect ad = game.drawnArea([&] { game.screen(ScreenName::splashAd).draw(); });
        // The expected ratios are 4 for 400 x 100 and 0.25 for 100 x 400. The tolerance of 0.1
        // leaves room for rounding to whole pixels.
        EXPECT_NEAR(double(ad.right - ad.left) / (ad.bottom - ad.top), double(width) / height, 0.1)
            << "it is cut or stretched";
    }
}

TEST_F(SplashAdsTest, AHalfTransparentAdIsHalfAsBright)
{
    ASSERT_TRUE(showAd());
    const int red = game.draw().pixel(512, 450)[0];
    // Alpha 128 of 255 is about 0.502, and 240 x 0.502 is about 120 over a background without red.
    // Applying alpha twice would give about 60, and ignoring it 240.
    EXPECT_NEAR(red, 120, 2) << "too bright or too dark: the picture has 240";
}

TEST_F(SplashAdsTest, TheBackKeyDismissesAnAd)
{
    ASSERT_TRUE(showAd());
    game.wait(1);
    game.key(host::Key::escape);
    EXPECT_TRUE(game.waitFor(ScreenName::mainMenu));
}

TEST_F(SplashAdsTest, AWindowWithoutAnAdLeavesByItself)
{
    auto& window = game.screen<SplashAdWindow>(ScreenName::splashAd);
    // The menu is hidden first, or the wait at the end would succeed at once without the window
    // having done anything.
    game.screen(ScreenName::mainMenu).setVisible(false);
    window.init();
    window.setVisible(true);
    game.draw();
    EXPECT_TRUE(game.waitFor(ScreenName::mainMenu));
}

// This address is meant for an ad that is to end the game.
TEST_F(SplashAdsTest, AnAddressForTheExitEndsTheGameAndIsOpenedOnceAtShutdown)
{
    ASSERT_TRUE(showAd());
    game.wait(1);

    SplashAdWindow::setLaunchURLOnExit("https://shop.example/last");
    game.key(host::Key::escape);
    ASSERT_TRUE(game.waitUntil([&] { return game.manager().isExiting(); }));
    EXPECT_EQ(game.log.count("opening"), 0);
    // The first restart shuts the exiting game down, which opens the address. The second shows
    // that the address is not kept and opened again.
    game.restart();
    game.restart();
    EXPECT_EQ(game.log.count("opening https://shop.example/last"), 1);
}

TEST_F(SplashAdsTest, ShowsNothingWithoutAUsablePicture)
{
    // Files below 4096 bytes are taken for error pages, and pictures above 4096 pixels are too large.
    const std::string tiny = makePng(8, 8, 0);
    // Zero bytes after the picture bring the files to 4095 and 4096 bytes, one on each side of the
    // limit. The bare picture has to be shorter than that, or the unsigned subtraction would wrap
    // round.
    server.answer("ads/tiny.png", tiny + std::string(4095 - tiny.size(), 0));
    server.answer("ads/enough.png", tiny + std::string(4096 - tiny.size(), 0));
    server.answer("ads/wide.png", makePng(4097, 2));
    server.answer("ads/text.png", std::string(5000, 'x'));
    server.answer("outside.png", makePng(400, 100));

    // Has to come before the first offer(), which gives the server a list.
    EXPECT_EQ(runAgain(), State::failed) << "without a list";
    for (const char* picture : {"tiny.png", "wide.png", "text.png", "none.png", "../outside.png"}) {
        offer(picture);
        EXPECT_EQ(runAgain(), State::failed) << picture;
    }
    offer("enough.png");
    // All these ads are named "sale" and may be shown once, so this one would be held back if any
    // earlier failure had been entered in the history.
    EXPECT_EQ(runAgain(), State::showing) << "a failure counted as a showing";
}

TEST_F(SplashAdsTest, ChoosesTheFirstAdThatIsMeantForThisDevice)
{
    // Values of one kind are alternatives, while different kinds must all match: the device is a
    // tablet here, yet tablet with another os fails. For dontshowwhen one match is enough, as the
    // store shows. Values are compared exactly, including case and spaces, and an empty block sets
    // no condition.
    const std::pair<const char*, bool> cases[] = {
        {"", true},
        {"<showonlywhen/><dontshowwhen/>", true},
        {"<showonlywhen><device>phone</device><device>tablet</device></showonlywhen>", true},
        {"<showonlywhen><game>morvimarine</game><os>android</os><version>full</version>"
         "<internet>unknown</internet></showonlywhen>",
         true},
        {"<showonlywhen><device>tablet</device><os>other</os></showonlywhen>", false},
        {"<showonlywhen><os>Android</os></showonlywhen>", false},
        {"<showonlywhen><os> android</os></showonlywhen>", false},
        {"<showonlywhen><os/></showonlywhen>", false},
        {"<showonlywhen/><showonlywhen><os>other</os></showonlywhen>", true},
        {"<dontshowwhen><device>phone</device></dontshowwhen>", true},
        {"<dontshowwhen><os>other</os><store>googleplay</store></dontshowwhen><showonlywhen/>",
         false},
    };
    for (const auto& [conditions, passes] : cases) {
        SplashHistory history;
        // The second ad has no conditions, so a refused first ad gives "b" and not a dash.
        EXPECT_EQ(chosenName("<splash splashname='a'>" + std::string(conditions) +
                                 "</splash><splash splashname='b'/>",
                             history),
                  passes ? "a" : "b")
            << conditions;
    }

    SplashHistory history;
    EXPECT_FALSE(parseInfoXML("<splashes><splash splashname='cut'/>", history))
        << "a list without its end is read";
}

// The second column has the ad of each run, and a dash for a run without one.
TEST_F(SplashAdsTest, SpreadsAdsOverRuns)
{
    // In the last case a is due in runs 1, 3 and 5 and b fills run 2. In run 4 neither is due, as
    // b has to wait until run 6. The middle case shows that two entries with one name share their
    // count and do not fill each other's gaps.
    const std::pair<const char*, const char*> cases[] = {
        {"<splash splashname='a' showtimes='2' showfrequency='3'/>", "a--a----"},
        {"<splash splashname='a' showtimes='9' showfrequency='3'/>"
         "<splash splashname='a' showtimes='9' showfrequency='3'/>",
         "a--a--a-"},
        {"<splash splashname='a' showtimes='3' showfrequency='2'/>"
         "<splash splashname='b' showtimes='2' showfrequency='4'/>",
         "aba-ab--"},
    };
    for (const auto& [ads, expected] : cases) {
        SplashHistory().writeXML();
        std::string shown;
        while (shown.size() < 8) {
            // A fresh history per turn stands for a new start of the game, so what it knows must
            // come through the file. It is written after a run without an ad as well, since those
            // runs count towards showfrequency.
            SplashHistory history;
            history.readXML();
            const std::string name = chosenName(ads, history);
            if (name != "-")
                history.messageShowing(name);
            history.writeXML();
            shown += name;
        }
        EXPECT_EQ(shown, expected) << ads;
    }
}

TEST_F(SplashAdsTest, RemembersOnlySoManyAdsThatWereNeverShown)
{
    std::vector<std::string> names;
    for (int i = 0; i < 5000; ++i)
        names.push_back("splash" + std::to_string(i));
    SplashHistory history;
    history.messageNotShowing(names);
    history.messageShowing(names.back());
    EXPECT_FALSE(history.localShouldBeShown(names.back(), 1, 1))
        << "an ad that was shown is forgotten";

    history.writeXML();
    const std::string file = host::files::read(host::files::writableFolder() + "splashads.xml");
    // The names alone come to 48,890 bytes, so storing all 5000 would leave about 10 bytes of
    // markup for each before the limit is passed.
    EXPECT_LT(file.size(), 100'000) << "the file that each start reads has grown too long";
}

TEST(SplashListTest, KeepsPicturesBelowTheServersFolder)
{
    // Two dots are harmless inside a file name or after the question mark. As a whole path segment
    // they are refused, also when percent-encoded in either case, next to a backslash, or directly
    // before the question mark.
    for (const char* path : {"a.png", "2026/a..b.png", "a.png?from=/../"})
        EXPECT_TRUE(BGUI::staysBelowServer(path)) << path;
    for (const char* path : {"../a.png", "a/../../b", "%2E%2e/a", "..%2fa", "..\\a", "..?a", ".."})
        EXPECT_FALSE(BGUI::staysBelowServer(path)) << path;
}
