/*
 * Builds comic pages with Lua statements and checks what the comic window keeps, what it draws and
 * which screen follows it. Tests of single pages call the script functions directly and then read
 * or draw the window's ComicManager. Tests of the flow play a level whose start or end comic is a
 * Lua function and press "nextcomic" to get past the pages. A Player has to exist before scripts
 * run or windows are asked for. Order matters within a comic: pages are numbered from 0 as they
 * are created, and a part added later lies in front of an earlier one.
 */
#include "screens/Player.h"

#include "core/text/Languages.h"
#include "gui/HandOver.h"
#include "gui/scrolling/TouchScrollArea.h"
#include "play/GameWindow.h"
#include "profile/MidLevelProgress.h"
#include "screens/story/ComicWindow.h"
#include "support/RunLua.h"

#include <set>

using support::evalLua;
using support::runLua;

namespace {

// Works while the window is hidden too, so a test can look at its pages without starting a level.
ComicWindow& comicWindow(Player& player)
{
    return player.screen<ComicWindow>(ScreenName::comicWindow);
}

// Starts the first level with an opening comic that these statements build.
void startWithComic(Player& player, const std::string& statements)
{
    // This only defines the function, so an error in the statements' logic shows up later, when
    // the level calls it. A failed ASSERT leaves this helper but not the test that called it.
    ASSERT_EQ(runLua("function opening() " + statements + " end"), "");
    // The level file must be written before the presses below, which start the level from it.
    Player::writeLevel("sink1part1", 1,
                       [](MultiLevel& level) { level.setComicStartFunction("opening"); });
    // The way from the main menu to the level: the menu's button, the level on the map, then the
    // button in the level's panel.
    for (const char* widget : {"playbutton", "sink1part1", "playlevelwindowplaybutton"})
        player.choose(widget);
}

}

TEST(ComicsTest, ScriptsAddTextsAndBlocksToThePageWithThisIndex)
{
    Player player;
    ComicManager& comics = comicWindow(player).getComicManager();
    // Page 0 doesn't exist yet, so the text must be dropped and must not bring up a comic by
    // itself.
    runLua("addText(0, 'too early', 0, 0, 9, 9)");
    EXPECT_FALSE(comics.showingComic());

    // Lua hands the indices back as floating-point numbers, and evalLua puts a space between two
    // results, hence "0.0 1.0".
    EXPECT_EQ(evalLua("createComic('white'), createComic('white')"), "0.0 1.0") << "the indices";
    // Only pages 0 and 1 exist, so index 2 is the first one past the end and its text must not
    // land on the last page.
    runLua("addText(1, 'second', 0, 0, 9, 9) addText(2, 'on no page', 0, 0, 9, 9) "
           "addWhiteBlock(-5, 0, 0, 9, 9)"); // a negative index means the first page
    const Comic& first = *comics.getComicByIndex(0);
    const Comic& second = *comics.getComicByIndex(1);
    EXPECT_EQ(first.texts.size(), 0);
    EXPECT_EQ(second.texts.size(), 1);
    EXPECT_EQ(first.whiteBlocks.size(), 1);
}

TEST(ComicsTest, ScriptsTakePicturesOnlyFromTheGraphicsFolder)
{
    Player player;
    ComicManager& comics = comicWindow(player).getComicManager();
    // The second name leaves the folder and comes back to the very picture that the first one
    // loads. It would therefore load too if the name were just appended to the folder's path. The
    // page itself is still created, only without a picture.
    runLua("createComic('white') createComic('../graphics/white')");
    EXPECT_TRUE(comics.getComicByIndex(0)->picture.isImageLoaded());
    EXPECT_FALSE(comics.getComicByIndex(1)->picture.isImageLoaded());
}

// While the pointer is over such a part of a page, a tag shows a text about it.
TEST(ComicsTest, OfTwoPartsUnderThePointerTheFrontOneShowsItsTag)
{
    // The value of activeMouseOver while no part is under the pointer.
    constexpr int none = -1;

    Player player;
    // The numbers are two corners, not a corner and a size. The parts thus share the square from
    // 10 to 20.
    runLua("createComic('none') "
           "addMouseOver(0, 'behind', 0, 0, 20, 20) addMouseOver(0, 'in front', 10, 10, 30, 30)");
    Comic& page = *comicWindow(player).getComicManager().getActiveComic();
    // Position 5 lies only in the first part. Position 15 lies in both, and the one added later,
    // index 1, wins. Position 30 is the far corner of the second part and no longer belongs to it.
    // Over a button no tag shows, even where both parts lie.
    for (const auto& [at, isOverButton, shown] :
         {std::tuple{5, false, 0}, {15, false, 1}, {30, false, none}, {15, true, none}}) {
        page.messageMousePos(at, at, isOverButton);
        EXPECT_EQ(page.activeMouseOver, shown)
            << "at " << at << (isOverButton ? ", over a button" : "");
    }
}

// A picture may hold English words, which marked blocks and texts replace by those of another language.
TEST(ComicsTest, MarkedTextsAndBlocksShowOnlyInOtherLanguages)
{
    Player player;
    ComicManager& comics = comicWindow(player).getComicManager();
    // The closing bracket is left off, so that the loop below can end the call either with the
    // mark or without it.
    for (const std::string part :
         {"addText(0, 'Hic', 10, 20, 90, 90", "addWhiteBlock(0, 10, 20, 90, 50"}) {
        for (const auto& [language, isMarked, isShown] :
             {std::tuple{BGUI::Languages::english, false, true},
              {BGUI::Languages::english, true, false},
              {BGUI::Languages::french, true, true}}) {
            // Each round sets its language before the page is made, since the French of the last
            // round would otherwise still hold when the next part begins with English.
            BGUI::Languages::instance().setOverrideCurrentLanguage(language);
            // The parts are added to page 0. With the old page still there, the new one would get
            // index 1 and the part would join the old page.
            comics.clearComics();
            runLua("createComic('none') " + part + (isMarked ? ", true)" : ")"));
            support::drawFrame(player.headless, [&] { comics.draw(100, 50, 1); });
            // A page without a picture draws nothing itself, so any vertex in the queue comes from
            // the text or the block.
            EXPECT_EQ(!player.headless.engine.queue().vertices().empty(), isShown)
                << part << ", marked: " << isMarked;
        }
    }
}

TEST(ComicsTest, ATagStandsAtItsPlaceOnThePageWhileThePointerIsOverItsPart)
{
    Player player;
    // The last two numbers are the place of the tag on the page, apart from the part that the
    // pointer must be over.
    runLua("createComic('none') addMouseOver(0, 'A shark', 0, 0, 20, 20, 300, 200)");
    ComicManager& comics = comicWindow(player).getComicManager();
    const auto draw = [&] { comics.draw(100, 50, 1); };
    // The right edge of the drawn area is 0 when nothing was drawn at all.
    EXPECT_EQ(player.drawnArea(draw).right, 0) << "the tag shows before the pointer is there";

    ComicWindow& window = comicWindow(player);
    // The pointer reaches the page through its window, which no level has opened here. It must be
    // visible and in front before the hover, and the step lets the window take in the new
    // position.
    window.setVisible(true);
    player.manager().moveChildToTopMes(&window);
    player.hover(window.getLeft() + 5, window.getTop() + 5);
    player.step();
    const BGUI::ClipRect tag = player.drawnArea(draw);
    // The page is drawn at 100, 50 with scale 1, so the place 300, 200 comes to 400, 250 on the
    // screen. The tag is centred on that point and stands above it, which is why its bottom edge
    // is compared and not its top.
    EXPECT_NEAR((tag.left + tag.right) / 2, 100 + 300, 10);
    EXPECT_NEAR(tag.bottom, 50 + 200, 10);
    EXPECT_GT(tag.right - tag.left, 50); // more than an empty tag
}

TEST(ComicsTest, PictureBlockAndTextLieAboveEachOther)
{
    Player player;
    ComicManager& comics = comicWindow(player).getComicManager();
    // The page is drawn at 300, 100. The block and the text from 60, 380 to 260, 440 therefore
    // fill just the area from 360, 480 to 560, 540 that is read here.
    const auto look = [&] {
        support::drawFrame(player.headless, [&] { comics.draw(300, 100, 1); });
        return player.pixelsIn({360, 480, 560, 540});
    };
    std::vector<support::Pixel> before = look();
    // The additions go from back to front. Each has to change the pixels that the one before it
    // left, so a text hidden behind the block would be noticed.
    for (const char* addition :
         {"createComic('main_page_ipad')", "addWhiteBlock(0, 60, 380, 260, 440)",
          "addText(0, 'Moon', 60, 380, 260, 440)"}) {
        runLua(addition);
        const auto after = look();
        EXPECT_FALSE(after == before) << "one can't see " << addition;
        before = after;
    }
}

TEST(ComicsTest, WhoPressesThePageIsShownTheButton)
{
    Player player;
    runLua("createComic('white')");
    handOver(player.screen(ScreenName::mainMenu), ScreenName::comicWindow);
    player.settle();
    // Compares the picture before and after a short wait. An area whose right edge is 0 means that
    // nothing changed.
    const auto isAnythingMoving = [&] {
        return player.changedArea([&] { player.wait(0.2); }).right > 0;
    };
    EXPECT_FALSE(isAnythingMoving()) << "an arrow blinks though nobody pressed the page";
    // Both presses land on the page and miss the button, so the comic stays open and only the hint
    // may appear.
    player.click(100, 100);
    player.click(100, 100);
    EXPECT_TRUE(isAnythingMoving()) << "no arrow points at the button";
}

TEST(ComicsTest, AnEndComicLeadsToTheVictoryOrTheCredits)
{
    for (const auto& [level, next] :
         {std::pair{"ducky1", "victorywindow"}, {"plankton1", "creditswindow"}}) { // the last level
        Player player;
        runLua("function ending() createComic('white') end");
        support::TestLevel won(level);
        // The player starts with a size of 2000, which is beyond the 1000 that the part asks for,
        // so the level is won without a move.
        won.addSubLevel("won").triggerArea = 1000;
        won.addStart({0, 500}, 2000);
        won.multiLevel.setComicEndFunction("ending");
        // The level has to be saved before loadLevel reads it, and the map has to be open, since a
        // script can start a level only from there.
        won.save();
        player.choose("playbutton");
        runLua(std::string("loadLevel('") + level + "')");

        ASSERT_TRUE(player.waitFor(ScreenName::comicWindow, 10));
        player.choose("nextcomic");
        EXPECT_EQ(player.shown().getName(), next);
        // Turning one side into a std::string makes this compare the letters and not two pointers.
        if (next == std::string("creditswindow")) {
            EXPECT_TRUE(Player::playsSong(NewMusicSystem::endingSong))
                << "the credits don't have their song";
        }
    }
}

TEST(ComicsTest, OnlyTheMoonEndsTheLastLevelAndItsComicLeadsToTheCredits)
{
    Player player;
    player.choose("playbutton");
    // This is the game's own level with its own comic, not one written by the test.
    runLua("loadLevel('plankton1')");
    ASSERT_TRUE(player.waitFor(ScreenName::gameWindow, 10));
    player.settle();

    // In the last part, with a player of twenty times the size.
    runLua("startOnSubLevel('plankton1q') mult(20)");
    // Gives a victory by size alone the time to happen before the check below.
    player.wait(1);
    EXPECT_FALSE(player.window().isWon()) << "growing is enough to win";

    runLua("eatEntity('player_0', 'moon')");
    ASSERT_TRUE(player.waitFor(ScreenName::comicWindow, 10));
    player.settle();
    player.look("last_comic");
    player.choose("nextcomic");
    EXPECT_EQ(player.shown().getName(), ScreenName::creditsWindow);
}

TEST(ComicsTest, TheOpeningComicIsNotToldToThoseWhoTryAgainOrContinue)
{
    Player player;
    // The second sub-level is needed for the last part of the test, which continues from it.
    Player::writeLevel("sink1part1", 2, [](MultiLevel& level) {
        level.setComicStartFunction("comic_marmalade_start");
    });
    // Presses a widget and names it if the wrong screen follows. The test goes on after a
    // mismatch.
    const auto go = [&](const std::string& widget, const std::string& screen) {
        player.choose(widget);
        EXPECT_EQ(player.shown().getName(), screen) << widget << " leads to another screen";
    };
    const auto openPanel = [&] {
        player.choose("playbutton");
        player.choose("sink1part1");
    };
    openPanel();
    go("playlevelwindowplaybutton", ScreenName::comicWindow);
    go("nextcomic", ScreenName::gameWindow);

    // Three ways back into the level follow: restart from the pause, retry after a defeat, and
    // continue after a new start of the game.
    player.key(host::Key::escape);
    player.settle();
    go("restart", ScreenName::gameWindow);
    runLua("destroyEntity('player_0')");
    ASSERT_TRUE(player.waitFor(ScreenName::failureWindow));
    go("retry", ScreenName::gameWindow);

    // Brings the player back to the main menu, where openPanel begins. The position saved next
    // makes the panel offer "continue" in place of its play button.
    player.restart();
    MidLevelProgress::instance().updateNextLevelInMulti(
        {{"sink1part1"}, Options::instance().getDifficulty(), "sink1part1_1", 12});
    openPanel();
    go("continue", ScreenName::gameWindow);
}

TEST(ComicsTest, ATagStaysOnTheScreen)
{
    Player player;
    MouseOverTag tag; // shows a text about what is under the pointer
    tag.setText("A text that is wider than an empty tag");
    tag.setVisible(true);

    // A tag stands centred above its point, so at 0, 0 it would stick out to the left and at the
    // top. It must be pushed back until it touches both edges.
    tag.setDesiredScreenPos({0, 0});
    EXPECT_EQ(tag.getFrameArea().left, 0);
    EXPECT_EQ(tag.getFrameArea().top, 0);
    // The same for the opposite corner, measured against the size of the display.
    tag.setDesiredScreenPos({1020, 900});
    EXPECT_EQ(tag.getFrameArea().right, BGUI::display.width);
    EXPECT_EQ(tag.getFrameArea().bottom, BGUI::display.height);

    tag.setDesiredScreenPos({500, 300});
    support::drawFrame(player.headless, [&] { tag.draw(1); });
    player.headless.keepPicture("tag");
}

// The tests for other devices come last, since each change of the device loads all pictures anew.
TEST(ComicsTest, TheSixComicsOfTheStoryShowWithAllTheirTexts)
{
    constexpr support::Device widePhone = {"widephone", {1386, 640}, 326};
    constexpr int panelWidth = 814; // of the three that a phone shows one after the other

    for (const support::Device& device : {support::tablet, widePhone, support::phone}) {
        Player player(device);
        ComicWindow& window = comicWindow(player);
        // Puts a check in front of addText and keeps the original in a local variable, so the
        // comics' own scripts run through it unchanged. A failed assert makes runLua return a
        // message, and the ASSERT around the comic's call then reports it.
        ASSERT_EQ(runLua("local add = addText function addText(comic, text, ...) "
                         "assert(not text:find('#####'), 'a text is missing') "
                         "add(comic, text, ...) end"),
                  "");

        for (const std::string name : {"marmalade_start", "marmalade_end", "hopscotch_start",
                                       "hopscotch_end", "crumb_start", "crumb_end"}) {
            SCOPED_TRACE(name + " on a " + device.name);
            // The second page is there to be turned to.
            ASSERT_EQ(runLua("comic_" + name + "() comic_" + name + "()"), "");
            // No level leads here, so the window is shown, raised and set to its first page by
            // hand.
            window.setVisible(true);
            BGUI::Manager::instance().moveChildToTopMes(&window);
            window.initActiveComic();
            // There is nothing to scroll where the whole page fits on the screen. The loop over
            // the panels then has no rounds either.
            if (window.getScrollable()) {
                EXPECT_LT(window.getScrollable()->getContentX(), panelWidth / 2)
                    << "it doesn't begin with its first panel";
            }
            player.look(name + "_0");
            for (int panel = 1; window.getScrollable() && panel < 3; ++panel) {
                // Panel 1 begins at 814 and panel 2 at 1628.
                window.getScrollable()->setContentPosXImmediate(panelWidth * panel);
                player.look(name + "_" + std::to_string(panel));
            }

            // Refers to the first of the two equal pages. The check after the press compares
            // addresses, since the contents of both are the same.
            const Comic& comic = *window.getComicManager().getActiveComic();
            EXPECT_TRUE(comic.picture.isImageLoaded());
            EXPECT_GE(comic.texts.size(), 3);
            for (const ComicText& text : comic.texts)
                EXPECT_TRUE(text.fitsItsArea()) << "a text is too long for its place";
            window.buttonReleased(nullptr);
            EXPECT_NE(window.getComicManager().getActiveComic(), &comic)
                << "a press doesn't turn the page";
            window.setVisible(false);
        }
        for (const auto& line : player.log.lines)
            EXPECT_LT(line.priority, host::LogPriority::warning) << line.text;
    }
}

// A phone shows a page in parts. The script names the points to which it scrolls one after the other.
TEST(ComicsTest, APhoneStepsThroughTheSnapPoints)
{
    Player player(support::phone);
    // The loop in Lua runs from 455 to 2275 in steps of 910 and so sets three points: 455, 1365
    // and 2275.
    startWithComic(player, "createComic('level_page_iphone') "
                           "for x = 455, 2275, 910 do addSnapPoint(0, x, 320) end");
    auto& button = player.shown<BGUI::TextButton>("nextcomic");
    player.look("comic");
    // Holds the positions seen so far. Inserting one a second time fails, so the page may neither
    // stand still nor go back to an earlier point.
    std::set<int> places; // on the page
    // Three points take three presses. The first two scroll on, and at the last point the caption
    // changes because the next press ends the comic.
    for (const char* caption : {"Skip", "Skip", "Continue"}) {
        ASSERT_EQ(player.shown().getName(), ScreenName::comicWindow);
        EXPECT_EQ(button.getText(), caption);
        EXPECT_TRUE(places.insert(comicWindow(player).getScrollable()->getContentX()).second)
            << "the page doesn't move on";
        player.tap(button);
        // The page needs time to slide to its next point before its position is read again.
        player.wait(2);
    }
    EXPECT_EQ(player.shown().getName(), ScreenName::gameWindow);
}

TEST(ComicsTest, EachPageTakesOnePressAndThenPlayBegins)
{
    Player player(desktop);
    // Leaves the window in the state of an end comic. The opening comic must set this anew, or
    // play would not follow it.
    comicWindow(player).setNextWindow(ComicWindow::Next::victoryWindow); // as after an end comic
    // The error stops the script after its second page. Both pages must still be shown, even
    // though the second one's picture doesn't exist.
    startWithComic(player, "createComic('main_page_ipad') addWhiteBlock(0, 60, 380, 260, 440) "
                           "addText(0, 'You will need a bigger mouth.', 60, 380, 260, 440) "
                           "createComic('missing') error('the pages so far are kept')");
    player.look("comic");
    player.choose("nextcomic");
    ASSERT_EQ(player.shown().getName(), ScreenName::comicWindow);
    // The level is already loaded behind the comic, but its clock must not run while the player
    // reads.
    EXPECT_EQ(GameWindow::find()->getLevelTime(), 0);

    player.choose("nextcomic");
    EXPECT_EQ(player.shown().getName(), ScreenName::gameWindow);
    EXPECT_GT(GameWindow::find()->getLevelTime(), 0);
    EXPECT_FALSE(comicWindow(player).getComicManager().getActiveComic());

    // Goes back to the map and through the same comic once more, to see that the clock also starts
    // after a second comic. The two pages take two presses again.
    GameWindow::find()->setPauseTransition();
    player.settle();
    for (const char* widget :
         {"pauselevelselect", "sink1part1", "playlevelwindowplaybutton", "nextcomic", "nextcomic"})
        player.choose(widget);
    EXPECT_GT(GameWindow::find()->getLevelTime(), 0) << "the next level stands still";
}
