/*
 * Checks the screen that promotes a sibling game: its speech, title, moving screenshots, store
 * button and the way on to the map. Most tests call `promote`, which prepares a product and hands
 * over from the main menu, while one test reaches the screen by winning a level. Screenshots are
 * made here in a single colour, so that counting pixels of that colour tells where they are drawn.
 * The last test runs without settings and checks that nothing is offered and no request reaches a
 * server.
 */
#include "online/OnlineGame.h"

#include "app/GameFlow.h"
#include "core/files/Pathnames.h"
#include "gui/HandOver.h"
#include "gui/widgets/WidgetDrawing.h"
#include "host/drawing/Image.h"
#include "online/promotion/GenericNagScreen.h"
#include "online/promotion/SiblingGames.h"
#include "online/promotion/SplashAds.h"
#include "play/GameWindow.h"
#include "play/dialogs/VictoryWindow.h"
#include "support/RunLua.h"

namespace {

constexpr support::Pixel screenshotColour = {255, 0, 255, 255}; // nothing else has it

// Writes the picture into the game's own graphics folder, where the screen looks for it. This has
// to happen before the promotion is prepared.
void addScreenshot(const std::string& name)
{
    host::Image image{320, 240, 4};
    // Each turn appends the four bytes of one pixel, which makes 320 * 240 * 4 = 307200 bytes.
    for (int i = 0; i < image.width * image.height; ++i)
        image.pixels.insert(image.pixels.end(), screenshotColour.begin(), screenshotColour.end());
    ASSERT_TRUE(host::savePng(image, host::files::assetRoot() +
                                         BGUI::Pathnames::instance().getGraphics() + name +
                                         ".png"));
}

void addScreenshots(const SiblingGame& sibling)
{
    for (int number = 1; number <= 5; ++number)
        addScreenshot(sibling.getScreenshotName(number));
}

// The product must be prepared before the hand-over, since the screen takes its content from it.
// The main menu has to be the current screen.
void promote(OnlineGame& game, int product)
{
    GameFlow().preparePromotion(product, game.map());
    handOver(game.screen(ScreenName::mainMenu), ScreenName::genericNagScreen);
}

bool isScreenshot(const support::Pixel& pixel)
{
    return pixel == screenshotColour;
}

}

TEST(PromotionTest, TalksAboutTheGameAndOpensItsStorePage)
{
    OnlineGame game(std::map<std::string, std::string>{{"store.pw", "https://shop.example/pw"}});
    // Only "pw" has a store address in the settings, so the choice can fall on no other product
    // than 3.
    const int product = VictoryWindow::getGenericUseIndex(getProductsNotToPromote());
    ASSERT_EQ(product, 3) << "a game without a store page is chosen";
    promote(game, product);
    ASSERT_TRUE(game.waitFor(ScreenName::genericNagScreen));

    const auto& speech = game.shown<BGUI::TextBox>("speech");
    // The first key stands at the end again because the speech starts over after its last line.
    for (const char* key : {"talkingpw_1", "talkingpw_2", "talkingpw_1"}) {
        EXPECT_TRUE(game.waitUntil([&] { return speech.getText() == BGUI::localText(key); }, 20))
            << key << " doesn't come";
        // The words have just appeared, and two seconds later they must still be the same.
        game.wait(2);
        EXPECT_EQ(speech.getText(), BGUI::localText(key)) << "the next words come too soon";
    }

    game.choose("getothergame");
    EXPECT_EQ(game.log.count("opening https://shop.example/pw"), 1);
    game.choose("maybelater");
    EXPECT_TRUE(game.isShown(ScreenName::levelSelect));
}

TEST(PromotionTest, ShowsTheTitleAndPassingScreenshotsOfTheGame)
{
    OnlineGame game({});
    const SiblingGame& sibling = *SiblingGame::find(3);
    addScreenshots(sibling);
    promote(game, 3);
    ASSERT_TRUE(game.waitFor(ScreenName::genericNagScreen));
    EXPECT_TRUE(game.isWritten(sibling.getTitle())) << "no title";
    const auto before = game.lookOf(game.root());
    EXPECT_TRUE(std::ranges::any_of(before, isScreenshot)) << "no screenshots";
    game.wait(1);
    const auto after = game.lookOf(game.root());
    // The projection turns each pixel into "screenshot or not". The comparison therefore fails to
    // see other things that move, such as the speech, and reacts to the screenshots alone.
    EXPECT_FALSE(std::ranges::equal(before, after, {}, isScreenshot, isScreenshot))
        << "the screenshots stand still";
}

TEST(PromotionTest, NothingCoversTheSpeech)
{
    for (const support::Device& device : {support::tablet, support::phone}) {
        OnlineGame game({}, device);
        addScreenshots(*SiblingGame::find(3));
        promote(game, 3);
        ASSERT_TRUE(game.waitFor(ScreenName::genericNagScreen));
        game.wait(1);
        game.look("promotion");
        const BGUI::ClipRect speech = BGUI::screenRect(game.shown("speech"));
        EXPECT_FALSE(std::ranges::any_of(game.pixelsIn(speech), isScreenshot))
            << "a screenshot covers it";
        // The goldfish is drawn in a separate pass between the window and the transition, so
        // running just this pass gives its area.
        BGUI::Window& screen = game.screen(ScreenName::genericNagScreen);
        const BGUI::ClipRect goldfish =
            game.drawnArea([&] { screen.drawBetweenWindowAndTransition(); });
        // An empty area would overlap nothing and let the next check pass without a goldfish.
        EXPECT_LT(goldfish.left, goldfish.right) << "there is no goldfish";
        EXPECT_LE(support::overlap(goldfish, speech), 0) << "the goldfish covers it";
    }
}

TEST(PromotionTest, StandsBetweenAVictoryAndTheMap)
{
    OnlineGame game(std::map<std::string, std::string>{{"store.qv2", "https://shop.example/2"}});
    support::TestLevel level("sink1part1");
    level.addSubLevel("only").triggerArea = 2050;
    level.addStart({0, 500}, 2000);
    level.addEntity("fish_base", {200, 500}, 1500);
    level.save();
    LevelProgress::instance().setVictoriesUntilNag(1); // the promotion follows the next one

    for (const char* button : {"playbutton", "sink1part1", "playlevelwindowplaybutton"})
        game.choose(button);
    // The press is held until the level is won and released afterwards.
    game.press(800, 384);
    ASSERT_TRUE(game.waitUntil([] { return GameWindow::find()->isWon(); }, 10));
    game.release(800, 384);
    ASSERT_TRUE(game.waitFor(ScreenName::victoryWindow));
    game.choose("continue");

    ASSERT_TRUE(game.isShown(ScreenName::genericNagScreen));
    // The counter was 1 before this victory. It must have been set anew, or the next victory would
    // lead here again.
    EXPECT_GT(LevelProgress::instance().getVictoriesUntilNag(), 1) << "it follows every victory";
    game.choose("getothergame");
    EXPECT_EQ(game.log.count("opening https://shop.example/2"), 1);
    game.choose("maybelater");
    ASSERT_TRUE(game.isShown(ScreenName::levelSelect));
    // The map must take touches again after the promotion, which a level that opens its window
    // proves.
    game.choose("sink1part1");
    EXPECT_TRUE(game.findShown("playlevelwindowplaybutton"));
}

TEST(PromotionTest, HasAllTextsOfEveryGame)
{
    OnlineGame game({});
    // The types 1 to 3 are the sibling games, and each one says how many lines it has. "#####"
    // counts here as the sign of a text that is missing.
    for (int type = 1; type <= 3; ++type) {
        const SiblingGame& sibling = *SiblingGame::find(type);
        EXPECT_NE(sibling.getTitle(), "#####");
        for (int line = 1; line <= sibling.numTalkingLines; ++line)
            EXPECT_NE(sibling.getTalkingLine(line), "#####") << sibling.code << line;
    }
}

// A safeguard: the game opens no promotion without a game to promote.
TEST(PromotionTest, LeadsStraightToTheMapWithoutAGameToPromote)
{
    OnlineGame game({});
    promote(game, 0);
    game.settle();
    EXPECT_TRUE(game.isShown(ScreenName::levelSelect));
}

// The game always names the map as the next window. A promotion at the exit would have none.
TEST(PromotionTest, EndsTheGameWithoutANextWindow)
{
    OnlineGame game({});
    promote(game, 1);
    // Set after the promotion was prepared, because the preparation names the map as the next
    // window.
    game.screen<GenericNagScreen>(ScreenName::genericNagScreen).setMaybeLaterWindow(nullptr);
    ASSERT_TRUE(game.waitFor(ScreenName::genericNagScreen));
    game.wait(1);
    // The game must go on until the button is pressed. Otherwise the check after the press would
    // prove nothing.
    EXPECT_FALSE(game.manager().isExiting());
    game.choose("maybelater");
    EXPECT_TRUE(game.manager().isExiting());
}

TEST(PromotionTest, ScreenshotsStayWithinTheirWindow)
{
    OnlineGame game({}, desktop);
    addScreenshots(*SiblingGame::find(1));
    promote(game, 1);
    ASSERT_TRUE(game.waitFor(ScreenName::genericNagScreen));
    // On a wide display the screen starts to the right of 0. The strip from 0 to `left` lies
    // outside it and must stay free of screenshots.
    const int left = game.screen(ScreenName::genericNagScreen).getLeft(); // a desktop is wider
    // Four steps of 0.7 seconds watch the row for 2.8 seconds.
    for (int i = 0; i < 4; ++i) { // until one has passed the edge
        game.wait(0.7);
        EXPECT_TRUE(std::ranges::any_of(game.lookOf(game.root()), isScreenshot))
            << "no screenshot is in sight";
        EXPECT_FALSE(
            std::ranges::any_of(game.pixelsIn({0, 0, left, BGUI::display.height}), isScreenshot))
            << "a screenshot sticks out on the left";
    }
}

TEST(OfflineTest, OffersNothingAndContactsNobodyWithoutSettings)
{
    // The game isn't told this address by any setting. The server is there to notice a request
    // that should not be made.
    FakeServer server;
    OnlineGame game({});
    // A restart runs the start of the game once more, so requests made at that point would be
    // noticed as well.
    game.restart();
    EXPECT_EQ(BGUI::SplashAds::instance().getState(), BGUI::SplashAds::State::idle);
    EXPECT_EQ(VictoryWindow::getGenericUseIndex(getProductsNotToPromote()), -1);

    game.choose("optionsbutton");
    EXPECT_FALSE(game.findShown("highscores"));
    game.choose("moregamesbutton");
    EXPECT_EQ(game.log.count("opening"), 0);

    // The script names the server itself, yet nothing may be sent, since there is no
    // "printwebsite" setting. The call still returns an empty text.
    EXPECT_EQ(support::evalLua("printWebsite('" + server.address() + "/any') == ''"), "true");
    // Requests are sent while frames run, so the list of paths means something only after some of
    // them.
    game.exchange(50);
    EXPECT_TRUE(server.paths().empty());
}
