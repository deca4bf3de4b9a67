#include "online/OnlineGame.h"

#include "app/GameFlow.h"
#include "core/files/Pathnames.h"
#include "core/text/Text.h"
#include "gui/HandOver.h"
#include "host/drawing/Image.h"
#include "online/promotion/GenericNagScreen.h"
#include "online/promotion/SiblingGames.h"
#include "online/promotion/SplashAds.h"
#include "play/GameWindow.h"
#include "play/dialogs/VictoryWindow.h"
#include "support/RunLua.h"

namespace {

constexpr support::Pixel screenshotColour = {255, 0, 255, 255}; // nothing else has it

void addScreenshot(const std::string& name)
{
    host::Image image{320, 240, 4};
    for (int i = 0; i < image.width * image.height; ++i)
        image.pixels.insert(image.pixels.end(), screenshotColour.begin(), screenshotColour.end());
    ASSERT_TRUE(host::savePng(image, host::files::assetRoot() +
                                         BGUI::Pathnames::instance().getGraphics() + name +
                                         ".png"));
}

void promote(OnlineGame& game, int product)
{
    GameFlow().preparePromotion(product, game.map());
    handOver(game.screen(ScreenName::mainMenu), ScreenName::genericNagScreen);
}

}

TEST(PromotionTest, TalksAboutTheGameAndOpensItsStorePage)
{
    for (const support::Device& device : {support::tablet, support::phone}) {
        OnlineGame game({{"store.pw", "https://shop.example/pw"}}, device);
        for (int number : {1, 2, 3, 5}) // one is missing
            addScreenshot("screen_pw_" + std::to_string(number));

        const int product = VictoryWindow::getGenericUseIndex(getProductsNotToPromote());
        ASSERT_EQ(product, 3) << "the only one with a store page";
        promote(game, product);
        ASSERT_TRUE(game.waitFor(ScreenName::genericNagScreen));
        game.wait(1);
        game.look("promotion");
        EXPECT_TRUE(
            game.isWritten(BGUI::stringToUpper(BGUI::localText("titlepw")), BGUI::FontSlot::title));
        game.draw();
        EXPECT_GT(game.log.count("screen_pw_4"), 0) << "it has five different screenshots";

        // From top to bottom: the title, the speech with the goldfish to its left, the screenshots,
        // the buttons.
        const auto& speech = game.shown<BGUI::TextBox>("speech");
        for (const int y : {speech.getTop(), speech.getBottom() - 1}) {
            const auto edge =
                game.pixelsIn({speech.getLeft() + 20, y, speech.getRight() - 20, y + 1});
            EXPECT_EQ(std::ranges::count(edge, edge[0]), std::ssize(edge)) << "not in the bubble";
        }
        const BGUI::ClipRect screenshots = support::Game::areaWhere(
            [&](int x, int y) { return game.headless.pixel(x, y) == screenshotColour; });
        BGUI::Window& screen = game.screen(ScreenName::genericNagScreen);
        const auto drawGoldfish = [&] { screen.drawBetweenWindowAndTransition(); };
        const BGUI::ClipRect goldfish = game.drawnArea(drawGoldfish);
        const BGUI::ClipRect title = game.drawnArea([&] { screen.getChildren().back()->draw(); });
        EXPECT_LT(title.top, title.bottom) << "no title";
        EXPECT_LT(title.bottom, speech.getTop());
        EXPECT_GT(goldfish.bottom - goldfish.top, speech.getPixHeight()) << "it is large";
        EXPECT_TRUE(game.drawsUpright(drawGoldfish));
        EXPECT_LT(goldfish.right, speech.getLeft());
        EXPECT_LT(goldfish.bottom, screenshots.top);
        EXPECT_LT(speech.getBottom(), screenshots.top);
        EXPECT_LT(screenshots.top, screenshots.bottom) << "no screenshots";
        EXPECT_LT(screenshots.bottom, game.shown("getothergame").getTop());

        const auto middleOfStrip = [&] {
            const int y = (screenshots.top + screenshots.bottom) / 2;
            game.draw();
            return game.pixelsIn({0, y, BGUI::display.width, y + 1});
        };
        const std::vector<support::Pixel> before = middleOfStrip();
        game.wait(0.1);
        const std::vector<support::Pixel> soonAfter = middleOfStrip();
        int changed = 0;
        for (std::size_t x = 0; x < before.size(); ++x)
            changed += (before[x] == screenshotColour) != (soonAfter[x] == screenshotColour);
        EXPECT_LT(changed, BGUI::display.width / 10) << "too fast to look at";
        bool isHeard = false;
        for (const char* key : {"talkingpw_1", "talkingpw_2", "talkingpw_1"}) {
            const auto comes = [&] {
                isHeard |= OnlineGame::isHeard("goovictory1") || OnlineGame::isHeard("gooyumyum1");
                return speech.getText() == BGUI::localText(key);
            };
            EXPECT_TRUE(game.waitUntil(comes, 9));
            game.wait(2);
            const BGUI::ClipRect words =
                game.drawnArea([&] { game.shown<BGUI::TextBox>("speech").draw(); });
            EXPECT_LT(words.left, words.right);
            EXPECT_EQ(speech.getText(), BGUI::localText(key)) << "nobody reads so fast";
        }
        EXPECT_TRUE(isHeard) << "the goldfish makes a sound when it speaks";
        EXPECT_NE(middleOfStrip(), before) << "the screenshots pass by";

        game.choose("getothergame");
        EXPECT_EQ(game.log.count("opening https://shop.example/pw"), 1);
        game.choose("maybelater");
        EXPECT_TRUE(game.isShown(ScreenName::levelSelect));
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
    LevelProgress::instance().setVictoriesUntilNag(1);

    for (const char* button : {"playbutton", "sink1part1", "playlevelwindowplaybutton"})
        game.choose(button);
    game.press(800, 384);
    ASSERT_TRUE(game.waitUntil([] { return GameWindow::find()->isWon(); }, 10));
    game.release(800, 384);
    ASSERT_TRUE(game.waitFor(ScreenName::victoryWindow));
    game.choose("continue");

    ASSERT_TRUE(game.isShown(ScreenName::genericNagScreen));
    game.choose("getothergame");
    EXPECT_EQ(game.log.count("opening https://shop.example/2"), 1);
    game.choose("maybelater");
    ASSERT_TRUE(game.isShown(ScreenName::levelSelect));
    game.choose("sink1part1");
    EXPECT_TRUE(game.findShown("playlevelwindowplaybutton"));
}

TEST(PromotionTest, HasAllTextsOfEveryGame)
{
    OnlineGame game({});
    for (int type = 1; type <= 3; ++type) {
        const SiblingGame& sibling = *SiblingGame::find(type);
        EXPECT_NE(sibling.getTitle(), "#####");
        for (int line = 1; line <= sibling.numTalkingLines; ++line)
            EXPECT_NE(sibling.getTalkingLine(line), "#####") << sibling.code << line;
    }
}

TEST(PromotionTest, GoesStraightOnWithoutAGame)
{
    OnlineGame game({});
    promote(game, 0);
    game.settle();
    EXPECT_TRUE(game.isShown(ScreenName::levelSelect));
}

TEST(PromotionTest, EndsTheGameWithoutANextWindow)
{
    OnlineGame game({}, desktop);
    for (int number = 1; number <= 5; ++number)
        addScreenshot(SiblingGame::find(1)->getScreenshotName(number));
    promote(game, 1);
    game.screen<GenericNagScreen>(ScreenName::genericNagScreen).setMaybeLaterWindow(nullptr);
    ASSERT_TRUE(game.waitFor(ScreenName::genericNagScreen));
    for (int i = 0; i < 4; ++i) {
        game.wait(0.7);
        game.draw();
        const int left = game.screen(ScreenName::genericNagScreen).getLeft();
        EXPECT_EQ(
            std::ranges::count(game.pixelsIn({0, 0, left, BGUI::display.height}), screenshotColour),
            0)
            << "a screenshot beside the screen";
    }
    EXPECT_FALSE(game.manager().isExiting());
    game.choose("maybelater");
    EXPECT_TRUE(game.manager().isExiting());
}

TEST(OfflineTest, OffersNothingAndContactsNobodyWithoutSettings)
{
    FakeServer server;
    OnlineGame game({});
    game.restart();
    EXPECT_EQ(BGUI::SplashAds::instance().getState(), BGUI::SplashAds::State::idle);
    EXPECT_EQ(VictoryWindow::getGenericUseIndex(getProductsNotToPromote()), -1);

    game.choose("optionsbutton");
    EXPECT_FALSE(game.findShown("highscores"));
    game.choose("moregamesbutton");
    EXPECT_EQ(game.log.count("opening"), 0);

    EXPECT_EQ(support::evalLua("printWebsite('" + server.address() + "/any') == ''"), "true");
    game.exchange(50);
    EXPECT_TRUE(server.paths().empty());
}
