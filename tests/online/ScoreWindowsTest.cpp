/*
 * Plays through the score windows of the whole game against a server in the same process. A
 * sign-in starts from the options and sends a chain of requests: check the name, fetch limits for
 * best times, fetch the profile's scores, upload better ones, ask for the rank and load the rows
 * around it. A dialog covers the game during the chain and also shows errors. Tests change one
 * answer, run frames until the board or an error is there, and then look at the screen, the
 * requests and the stored times.
 */
#include "online/OnlineGame.h"

#include "gui/scrolling/ListBox.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/TextInput.h"
#include "online/scores/HighScoreLevels.h"
#include "online/scores/HighScoreWindow.h"
#include "online/scores/OnlineProfile.h"
#include "profile/Profiles.h"
#include "screens/options/OptionsWindow.h"
#include "support/RunLua.h"

namespace {

using Texts = std::vector<std::string>;

// Difficulties are numbers from 0 to 4 in the game and the words veryeasy, easy, normal, hard and
// veryhard in requests.
constexpr int easy = 1;
const LevelKey firstLevel{"sink1part1"};

// The server takes no time below 30 seconds from this version of the game.
const std::string firstLevelLimit = R"(<highscorelimits><highscorelimit levelname="sink1part1"
    leveltype="one" beforeversion="2" limitbesttime="30000"/>)";

// Each test begins in the options with a server that answers everything well. A test that needs
// another reply sets it before it opens the scores.
class ScoreWindowsTest : public testing::Test {
protected:
    explicit ScoreWindowsTest(const support::Device& device = support::tablet)
        : game({{"scores", server.address()}, {"printwebsite", "some@text"}}, device)
    {
        answerWell();
        game.choose("optionsbutton");
    }

    void answerWell()
    {
        // Fifteen rows fill one page. The player is row 7, the middle one, with the time 41230 +
        // 1370 * 7 = 50820 milliseconds.
        std::string page = "<highscores>";
        for (int i = 0; i < 15; ++i)
            page += "<s name=\"" + (i == 7 ? "Finn" : "Swimmer " + std::to_string(i)) +
                    "\" score=\"" + std::to_string(41230 + 1370 * i) + "\"/>";
        server.answer("validprofilename.htm", "valid");
        server.answer("gethighscorelimits.htm", "<highscorelimits></highscorelimits>");
        server.answer("getprofilescores.htm", "<highscores></highscores>");
        server.answer("setprofilescores.htm", "success");
        server.answer("getlevelrank.htm", "rank:100");
        server.answer("getlevelscores.htm", page + "</highscores>");
    }

    HighScoreWindow& board() { return game.screen<HighScoreWindow>(ScreenName::highScoreWindow); }
    // The same dialog stays open after an error, so this alone doesn't tell waiting from failure.
    bool isWaiting() { return game.findShown("connecthighscorewindow") != nullptr; }
    std::string message() { return game.shown<BGUI::TextBox>().getText(); }

    // The screen may already be shown behind the dialog, so the dialog must be gone as well.
    // Returns false if that takes longer than the time limit of `exchangeUntil`.
    bool reach(const char* screen)
    {
        const bool isThere = game.exchangeUntil([&] {
            game.step();
            return game.isShown(screen) && !isWaiting();
        });
        game.step(2);
        return isThere;
    }
    bool reachBoard() { return reach(ScreenName::highScoreWindow); }
    bool reachError()
    {
        // The text tells an error from the messages that change while a request is on its way.
        return game.exchangeUntil(
            [&] { return isWaiting() && message().starts_with("The score"); });
    }

    // With a stored ID and name the game skips the window for entering a name. The options must be
    // in front, since their button starts the sign-in.
    bool signIn()
    {
        OnlineProfile::store(42, "Finn");
        game.choose("highscores");
        return reachBoard();
    }

    // What the game has sent to this path; of several requests the first.
    std::string sentTo(const std::string& path)
    {
        // Paths and bodies are recorded together, so the same index fits both. If nothing was sent
        // to the path, the index is past the end and `at` throws, which fails the test.
        const Texts paths = server.paths();
        const auto request = std::ranges::find(paths, path) - paths.begin();
        return server.bodies().at(static_cast<std::size_t>(request));
    }

    // Whether the last request to the server has this in it.
    bool wasAskedFor(const std::string& text)
    {
        return server.bodies().back().find(text) != std::string::npos;
    }

    // Opens the list of levels.
    BGUI::ListBox& changeLevel()
    {
        game.choose("changelevel");
        return game.shown<BGUI::ListBox>();
    }

    // Leaves by the progress dialog's button. The options must take touches again afterwards.
    void expectWayBack()
    {
        EXPECT_TRUE(game.isInFront(game.shown("connecthighscorewindow")))
            << "the scores cover the dialog";
        // From the options the way leads to the main menu and back, which works only if no window
        // is left in front that takes the touches.
        game.choose("cancel");
        ASSERT_TRUE(game.isShown(ScreenName::optionsWindow));
        game.choose("ok");
        ASSERT_TRUE(game.isShown(ScreenName::mainMenu));
        game.choose("optionsbutton");
    }

    static int bestTime(const LevelKey& level, int difficulty = easy)
    {
        // The level needs a progress item for this difficulty, so a test has to store a time
        // first. Times are in milliseconds.
        return LevelProgress::instance().getLevelProgressItem(difficulty, level)->bestTime;
    }

    // Declared before the game because the game's settings need its address. It also outlives the
    // game and its transfers.
    FakeServer server;
    OnlineGame game;
};

// Runs the same fixture on the small screen, where the layout has less room.
struct ScoreWindowsOnAPhoneTest : ScoreWindowsTest {
    ScoreWindowsOnAPhoneTest() : ScoreWindowsTest(support::phone) {}
};

}

TEST_F(ScoreWindowsTest, SignsInAndAsksForTheScoresAroundThePlayer)
{
    server.answer("getlevelrank.htm", "rank:100");
    ASSERT_TRUE(signIn());
    EXPECT_EQ(server.paths(),
              (Texts{"validprofilename.htm", "gethighscorelimits.htm", "getprofilescores.htm",
                     "setprofilescores.htm", "getlevelrank.htm", "getlevelscores.htm"}));

    const std::string who = "<profilename>Finn</profilename><profileid>42</profileid></request>";
    const std::string level = "<levelname>sink1part1</levelname><leveltype>one</leveltype>"
                              "<difficulty>easy</difficulty></request>";
    EXPECT_EQ(sentTo("validprofilename.htm"), "<request>" + who);
    EXPECT_EQ(sentTo("gethighscorelimits.htm"), "<request>" + who);
    EXPECT_EQ(sentTo("getprofilescores.htm"), "<request><profileid>42</profileid></request>");
    EXPECT_EQ(sentTo("getlevelrank.htm"), "<request><profileid>42</profileid>" + level);
    // The player has rank 100, and the page reaches seven places to each side: 93 to 107, fifteen
    // rows.
    EXPECT_EQ(sentTo("getlevelscores.htm"),
              "<request><startrank>93</startrank><endrank>107</endrank>" + level);
}

TEST_F(ScoreWindowsTest, UploadsOnlyTimesThatTheServerLacksOrThatAreBetter)
{
    LevelProgress& progress = LevelProgress::instance();
    // The difficulties 0 to 3 get the same time. The server's replies then differ for each: 5001
    // is slower and gets an update, a row without a number and an equal 5000 get nothing, and
    // "hard" isn't mentioned and gets nothing either.
    for (int difficulty = 0; difficulty < 4; ++difficulty)
        progress.setProgressVars(difficulty, firstLevel, true, 5000);
    // This deadly form has a time and the server lacks it, so it is inserted. The plain form of
    // the same level has no time and must not be sent.
    progress.setProgressVars(easy, {"junk1", 2, true}, true, 7000);
    progress.setProgressVars(easy, {"junk1", 2}, true, LevelProgressItem::noTime);
    // A time without a victory doesn't count, even though the server asks for one.
    progress.setProgressVars(4, firstLevel, false, 100);
    server.answer("getprofilescores.htm", R"(<highscores>
        <hashighscores>
            <l ln="sink1part1" lt="one" d="veryeasy" s="5001"/> <!-- slower than the player's -->
            <l ln="sink1part1" lt="one" d="easy"/>              <!-- no number -->
            <l ln="sink1part1" lt="one" d="normal" s="5000"/>   <!-- the same -->
        </hashighscores>
        <nohighscores>
            <l ln="junk1" lt="two_deadly" d="easy"/>
            <l ln="junk1" lt="two" d="easy"/>                   <!-- the player has none either -->
            <l ln="sink1part1" lt="one" d="veryhard"/>          <!-- the player hasn't won it -->
        </nohighscores>
    </highscores>)");
    ASSERT_TRUE(signIn());
    EXPECT_EQ(sentTo("setprofilescores.htm"),
              R"(<updatescores><profile profileid="42"><update><levelscore levelname="sink1part1" )"
              R"(leveltype="one" difficulty="veryeasy" gameversion="1" score="5000" /></update>)"
              R"(<insert><levelscore levelname="junk1" leveltype="two_deadly" difficulty="easy" )"
              R"(gameversion="1" score="7000" /></insert></profile></updatescores>)");
}

TEST_F(ScoreWindowsTest, ShowsThePlayersRankNameAndTime)
{
    game.look("options_with_scores");
    ASSERT_TRUE(signIn());
    game.look("scoreboard");
    EXPECT_TRUE(game.isWritten("100. Finn"));
    // 50820 milliseconds are 50 seconds and 82 hundredths.
    EXPECT_TRUE(game.isWritten("0:50.82"));
}

TEST_F(ScoreWindowsTest, OnlyThePlayersOwnRowStandsOut)
{
    ASSERT_TRUE(signIn());
    // When the profile gets another name, no row is the player's own any more. The area that
    // changes is thus the row that stood out.
    const BGUI::ClipRect ownRow = game.changedArea([] { OnlineProfile::store(42, "nobody"); });
    EXPECT_GT(ownRow.bottom, ownRow.top) << "the player's row looks like the others";
    EXPECT_LT(ownRow.bottom, ownRow.top + 40) << "other rows stand out as well";
}

TEST_F(ScoreWindowsTest, TurnsPagesOneAtATime)
{
    ASSERT_TRUE(signIn());
    // A page turn moves by 14 ranks, so the last row of one page is the first of the next: 93 + 14
    // = 107, and back to 93. At rank 1 a turn upwards stays at 1 but still loads the page.
    const std::pair<const char*, int> turns[] = {{"arrow_button_down", 107},
                                                 {"arrow_button_up", 93},
                                                 {"arrow_button_top", 1},
                                                 {"arrow_button_up", 1}};
    for (const auto& [arrow, firstRank] : turns) {
        server.forget();
        game.choose(arrow);
        // If this second turn counted, the first rank would be off by a page and the server would
        // see another request.
        board().goDownAction(); // ignored while the page is on its way
        ASSERT_TRUE(reachBoard());
        EXPECT_EQ(board().getRows()[0].rank, firstRank) << arrow;
        EXPECT_EQ(server.paths(), Texts{"getlevelscores.htm"}) << arrow;
    }
}

TEST_F(ScoreWindowsTest, APageWithoutScoresShowsNobodyOfThePageBefore)
{
    ASSERT_TRUE(signIn());
    // The row must have a name first, or an empty one later would prove nothing.
    ASSERT_NE(board().getRows()[0].playerName, "");
    server.answer("getlevelscores.htm", "<highscores></highscores>");
    game.choose("arrow_button_down");
    ASSERT_TRUE(reachBoard());
    EXPECT_EQ(board().getRows()[0].playerName, "");
}

TEST_F(ScoreWindowsTest, AsksForTheLimitsOnlyOnceInARun)
{
    ASSERT_TRUE(signIn());
    game.choose("ok");
    ASSERT_TRUE(game.isShown(ScreenName::optionsWindow));
    server.forget();
    // The game has not been restarted, so the limits from the first sign-in still hold and need no
    // request.
    ASSERT_TRUE(signIn());
    EXPECT_EQ(std::ranges::count(server.paths(), "gethighscorelimits.htm"), 0);
}

TEST_F(ScoreWindowsOnAPhoneTest, ShowsTheLevelThatWasPlayed)
{
    ASSERT_TRUE(game.window().loadLevel("junk1", 2, true));
    // A level that isn't in the list must leave the selection alone. The scores still open with
    // the level that was loaded.
    board().setSelectedLevel({"nosuchlevel"}); // ignored
    ASSERT_TRUE(signIn());
    EXPECT_TRUE(wasAskedFor(">junk1</levelname><leveltype>two_deadly<"));
    game.look("scoreboard");
    // The list has one row for each level whatever the difficulty, so the index for difficulty 0
    // is the row to compare with.
    EXPECT_EQ(changeLevel().getSelected(),
              HighScoreLevels::instance().findLevelIndex({"junk1", 2, true}, 0))
        << "another level is selected in the list";
}

TEST_F(ScoreWindowsOnAPhoneTest, ListsEachLevelOnceInFrontOfTheScores)
{
    ASSERT_TRUE(signIn());
    const BGUI::ListBox& list = changeLevel();
    game.look("scoreboard_picker");
    EXPECT_TRUE(game.isInFront(game.shown("highscorechangelevelwindow")))
        << "the scores cover the list";
    std::set<std::string> names;
    for (int i = 0; i < list.getNumItems(); ++i)
        EXPECT_TRUE(names.insert(list.getString(i)).second)
            << list.getString(i) << " is there twice";
    // The scores know each level once for every difficulty, and the list must merge these into one
    // row.
    EXPECT_EQ(list.getNumItems(), HighScoreLevels::instance().getNumLevels() / numDifficulties);
}

TEST_F(ScoreWindowsOnAPhoneTest, ShowsTheLevelThatIsPicked)
{
    const HighScoreLevel& second = HighScoreLevels::instance().getLevel(1);
    ASSERT_TRUE(signIn());
    changeLevel().setSelected(1);
    server.forget();
    game.choose("ok");
    ASSERT_TRUE(reachBoard());
    // Another level needs a new rank and a new page. The name, the limits and the upload belong to
    // the sign-in and are not repeated.
    EXPECT_EQ(server.paths(), (Texts{"getlevelrank.htm", "getlevelscores.htm"}));
    EXPECT_TRUE(wasAskedFor(">" + second.level.name + "<"));
    EXPECT_EQ(game.shown<BGUI::TextButton>("changelevel").getText(), second.displayName);

    game.choose("changelevel");
    EXPECT_TRUE(game.findShown("highscorechangelevelwindow")) << "no other level can be picked";
}

TEST_F(ScoreWindowsOnAPhoneTest, ShowsTheDifficultyThatIsPlayed)
{
    // The difficulty has to be set before the sign-in, which takes it over for the board.
    Options::instance().setDifficulty(3);
    ASSERT_TRUE(signIn());
    EXPECT_TRUE(wasAskedFor("<difficulty>hard<"));
    EXPECT_TRUE(game.shown<BGUI::Label>().getText().ends_with(BGUI::localText("hard")));
    // The rows of the list carry no difficulty of their own. Picking one must keep "hard" and not
    // fall back to the first.
    changeLevel().setSelected(1);
    game.choose("ok");
    ASSERT_TRUE(reachBoard());
    EXPECT_TRUE(wasAskedFor("<difficulty>hard<"))
        << "the level that was picked has another difficulty";
}

TEST_F(ScoreWindowsTest, HoldsTheNameOfEveryLevel)
{
    ASSERT_TRUE(signIn());
    const HighScoreLevels& levels = HighScoreLevels::instance();
    // The first part of the levels has each level once. `initVars` puts the name of the selected
    // one on the screen, so the layout can be checked without waiting for its scores.
    for (int i = 0; i < levels.getNumLevels() / numDifficulties; ++i) {
        board().setSelectedLevel(levels.getLevel(i).level);
        board().initVars();
        support::checkLayout(game.root());
    }

    board().setSelectedLevel({"mermaid1", 2});
    board().initVars();
    ASSERT_TRUE(reachBoard());
    game.look("scoreboard_long_level");
    game.choose("changelevel");
    game.look("scoreboard_picker_long_level");
}

TEST_F(ScoreWindowsTest, ShowsNoNegativeTime)
{
    // A reply may hold a negative number. It is read as a score of 0 and not refused.
    server.answer("getlevelscores.htm",
                  R"(<highscores><s name="Eve" score="-5000"/></highscores>)");
    ASSERT_TRUE(signIn());
    EXPECT_EQ(board().getRows()[0].score, 0);
}

TEST_F(ScoreWindowsTest, ALongNameLeavesItsTimeFree)
{
    std::string longName;
    // 5000 turns of two letters make a name of 10000 letters, far wider than any row.
    for (int i = 0; i < 5000; ++i)
        longName += "W\u00e9";
    const auto showFirst = [&](const std::string& name, int score) {
        server.answer("getlevelscores.htm", "<highscores><s name=\"" + name + "\" score=\"" +
                                                std::to_string(score) + "\"/></highscores>");
        board().goToTopAction();
        // Until the reply comes, the old row is still there. Waiting for both the name and the
        // score makes sure that the picture shows the new one.
        ASSERT_TRUE(game.exchangeUntil([&] {
            const auto& first = board().getRows()[0];
            return first.playerName == name && first.score == score;
        }));
        ASSERT_TRUE(reachBoard());
    };
    ASSERT_TRUE(signIn());
    showFirst("Al", 61230);
    // From 1:01.23 to 2:52.34 every digit changes while the name stays, so the changed area covers
    // the whole time. The next line changes the name alone and gives the area of the name.
    const BGUI::ClipRect time = game.changedArea([&] { showFirst("Al", 172340); });
    const BGUI::ClipRect name = game.changedArea([&] { showFirst(longName, 172340); });
    // Without this check, a time that isn't drawn would give an empty area, and the comparison
    // below would say nothing.
    EXPECT_LT(time.left, time.right) << "there is no time";
    EXPECT_LE(name.right, time.left) << "the name covers the time";
    game.keepPicture("scoreboard_long_name");
}

TEST_F(ScoreWindowsTest, RaisesTimesThatTheServerDoubtsToItsLimit)
{
    Player::win("sink1part1", 25000);
    Player::win("homemade", 4000);
    LevelProgress::instance().setProgressVars(3, firstLevel, true, 35000);
    LevelProgress::instance().setProgressVars(4, firstLevel, true, 29000);
    // This game is version 1. A limit for versions before 2 applies to it, and one for versions
    // before 1 doesn't.
    server.answer("gethighscorelimits.htm",
                  firstLevelLimit +
                      R"(<highscorelimit levelname="homemade" leveltype="one" beforeversion="1"
                          limitbesttime="9000"/></highscorelimits>)");
    ASSERT_TRUE(signIn());
    EXPECT_EQ(bestTime(firstLevel), 30000);
    EXPECT_EQ(bestTime(firstLevel, 3), 35000) << "a time above the limit is changed";
    // The limit names no difficulty, so it holds for all of them: 29000 is raised to 30000 here,
    // just as 25000 is on easy.
    EXPECT_EQ(bestTime(firstLevel, 4), 30000);
    EXPECT_EQ(bestTime({"homemade"}), 4000) << "a limit for older versions counts for this one";
}

TEST_F(ScoreWindowsTest, TheServerCanSetATimeToTheGoldTimeOfItsLevel)
{
    // A level from the game itself, because it needs a gold time. "homemade" stands for a level
    // that has none.
    const LevelDefinition& level = LevelDefinitions::instance().getMainLevels(1)[1];
    Player::win(level.key.name, 10);
    Player::win("homemade", 4000);
    server.answer("gethighscorelimits.htm",
                  R"(<highscorelimits>
                     <settogoldtime levelname="homemade" leveltype="one" difficulty="easy"/>
                     <settogoldtime leveltype="one" difficulty="easy" levelname=")" +
                      level.key.name + "\"/></highscorelimits>");
    ASSERT_TRUE(signIn());
    // The gold time is in seconds and the best time in milliseconds.
    EXPECT_EQ(bestTime(level.key), level.getGoldTime(easy) * 1000);
    EXPECT_EQ(bestTime({"homemade"}), 4000) << "a level without a gold time loses its own";
}

TEST_F(ScoreWindowsTest, LimitsHoldInTheNextRunBeforeTheServerAnswers)
{
    const LevelKey level{"junk1", 2, true}; // a limit counts for one form of a level only
    server.answer("gethighscorelimits.htm",
                  R"(<highscorelimits><highscorelimit levelname="junk1" leveltype="two_deadly"
                     beforeversion="2" limitbesttime="30000"/></highscorelimits>)");
    ASSERT_TRUE(signIn());

    game.restart();
    // The time is stored after the restart, so the limit that raises it must have been kept from
    // the run before.
    LevelProgress::instance().setProgressVars(easy, level, true, 20000);
    game.choose("optionsbutton");
    // No frame with transfers follows, so the server can't have answered yet when the time is
    // checked.
    game.choose("highscores"); // no transfer has run yet
    EXPECT_EQ(bestTime(level), 30000);
}

TEST_F(ScoreWindowsTest, ForgetsALimitThatTheServerHasLifted)
{
    server.answer("gethighscorelimits.htm", firstLevelLimit + "</highscorelimits>");
    ASSERT_TRUE(signIn());

    // The limits are asked for once in a run, so the lifted limit can reach the game only after a
    // restart.
    game.restart();
    server.answer("gethighscorelimits.htm", "<highscorelimits></highscorelimits>");
    game.choose("optionsbutton");
    ASSERT_TRUE(signIn());
    // The time is won after the empty limits have arrived. The next sign-in would raise 20000 to
    // 30000 if the old limit were still remembered.
    Player::win("sink1part1", 20000);
    game.choose("ok");
    ASSERT_TRUE(signIn());
    EXPECT_EQ(bestTime(firstLevel), 20000);
}

TEST_F(ScoreWindowsTest, ANewPlayerMustEnterANameThatIsFree)
{
    game.choose("highscores");
    ASSERT_TRUE(reach(ScreenName::highScoreProfileWindow));
    EXPECT_FALSE(game.findShown("ok")) << "the default name can be taken";
    game.key(host::Key::enter);
    EXPECT_FALSE(isWaiting()) << "the default name can be taken by Enter";

    server.answer("createprofilename.htm", "alreadyexists");
    // Without the brackets this is "Big Fin 123456" with fourteen letters, and the first twelve
    // are "Big Fin 1234".
    game.type("Big <Fin> 123456");
    game.step();
    game.choose("ok");
    ASSERT_TRUE(reach(ScreenName::highScoreProfileWindow));
    EXPECT_EQ(server.bodies(), Texts{"<request><profilename>Big Fin 1234</profilename></request>"})
        << "signs, or more than twelve letters, are sent";
    EXPECT_TRUE(game.findShown("alreadyusedprofilelabel")) << "nothing says that the name is taken";
    game.look("online_name_taken");

    game.shown<BGUI::TextInput>().setText("Fin");
    // The hint about a taken name belongs to the name that was sent, so typing a letter must
    // remove it.
    game.type("n");
    EXPECT_FALSE(game.findShown("alreadyusedprofilelabel")) << "another name looks taken as well";
}

TEST_F(ScoreWindowsTest, ANewPlayerGetsTheScoresUnderTheEnteredName)
{
    server.answer("createprofilename.htm", "profileid:57");
    game.choose("highscores");
    ASSERT_TRUE(reach(ScreenName::highScoreProfileWindow));
    game.type("Finn");
    game.key(host::Key::enter);
    // The request is under way, so neither the letters nor the second Enter may count. The stored
    // name would otherwise be "Finnlate", or the name would be sent again.
    game.type("late"); // ignored while the name is on its way
    game.key(host::Key::enter);
    ASSERT_TRUE(reachBoard());
    // The first request creates the name. If Enter had counted twice, the second would do so too.
    // A new player goes straight on to the profile's scores, without a request for the limits.
    EXPECT_EQ(server.paths().at(1), "getprofilescores.htm") << "the name is sent twice";
    EXPECT_EQ(OnlineProfile::getID(), 57);
    EXPECT_EQ(OnlineProfile::getName(), "Finn");
}

TEST_F(ScoreWindowsTest, RenamesAProfileUnlessThePlayerCancels)
{
    ASSERT_TRUE(signIn());
    server.forget();
    game.choose("changehighscorename");
    game.look("online_rename");
    game.choose("cancel");
    ASSERT_TRUE(reachBoard());
    EXPECT_EQ(server.paths(), Texts{}) << "\"cancel\" sends a name";

    server.answer("changeprofilename.htm", "success");
    game.choose("changehighscorename");
    // The window starts with the current name, so one more letter makes "Finny".
    game.type("y");
    game.choose("ok");
    ASSERT_TRUE(reachBoard());
    EXPECT_EQ(server.bodies().at(0),
              "<request><profileid>42</profileid><newprofilename>Finny</newprofilename></request>");
    // The rows hold the old name, so the game has to ask for the rank and the page again.
    EXPECT_EQ(server.paths().at(1), "getlevelrank.htm") << "the scores aren't loaded again";

    // The progress file of the active profile holds the online name too. It must be written at
    // once and not at the next victory.
    const std::string saved = host::files::read(host::files::writableFolder() +
                                                Profiles::getProgressFilename("Player 1") + ".xml");
    EXPECT_NE(saved.find("Finny"), std::string::npos) << "the new name isn't saved";
}

TEST_F(ScoreWindowsTest, AsksForANewNameWhenTheOldOneIsRefused)
{
    OnlineProfile::store(42, "Finn");
    server.answer("validprofilename.htm", "invalid");
    // A refused name leads to the creation of a new profile, whose name can be refused in turn.
    // The window therefore comes up twice.
    server.answer("createprofilename.htm", "alreadyexists");
    game.choose("highscores");
    ASSERT_TRUE(reach(ScreenName::highScoreProfileWindow));
    game.type("Al");
    game.key(host::Key::enter);
    ASSERT_TRUE(reach(ScreenName::highScoreProfileWindow));
    game.choose("cancel");
    ASSERT_TRUE(game.isShown(ScreenName::optionsWindow));

    // The second visit starts with a fresh check of the stored name. The hint from the first visit
    // must be gone, because no new name has been sent yet.
    game.choose("highscores");
    ASSERT_TRUE(reach(ScreenName::highScoreProfileWindow));
    EXPECT_FALSE(game.findShown("alreadyusedprofilelabel"))
        << "a name is refused before one was sent";
}

TEST_F(ScoreWindowsTest, KeepsTheOldNameWhenTheServerDoesNotConfirmTheNewOne)
{
    OnlineProfile::store(42, "Finn");
    server.answer("validprofilename.htm", "invalid");
    // The server accepts the name but gives no ID, so the reply can't be used. The entered name
    // must not replace "Finn" before an ID has come.
    server.answer("createprofilename.htm", "profileid:"); // without a number
    game.choose("highscores");
    ASSERT_TRUE(reach(ScreenName::highScoreProfileWindow));
    game.type("Bo");
    game.key(host::Key::enter);
    ASSERT_TRUE(reachError());
    EXPECT_EQ(message(), BGUI::localText("connectionerror"));
    EXPECT_EQ(OnlineProfile::getName(), "Finn");
    expectWayBack();
}

// In the game, nobody has a name of their own: the main menu hides the icon for choosing one.
TEST_F(ScoreWindowsTest, ProposesThePlayersOwnName)
{
    ASSERT_TRUE(Profiles::instance().addProfile("Nora"));
    ASSERT_TRUE(Profiles::instance().setActiveProfile("Nora"));
    game.choose("highscores");
    ASSERT_TRUE(reach(ScreenName::highScoreProfileWindow));
    EXPECT_EQ(game.shown<BGUI::TextInput>().getText(), "Nora");
}

// Players can report the number, which tells the request that failed and the reason.
TEST_F(ScoreWindowsTest, NumbersEachErrorAndChangesNoTime)
{
    using support::LoopbackServer;
    const auto ok = [](const std::string& body) { return LoopbackServer::answer("200 OK", body); };
    const std::string limits = firstLevelLimit + "</highscorelimits>";
    // The body is a good document with limits, so the status alone must make the game refuse it.
    const std::string broken = LoopbackServer::answer("500 Oops", limits);
    // The length in the head counts the extra space, which is then taken away. The reply ends one
    // byte short, which counts as a failed transfer although the document could be read.
    std::string cut = ok(limits + " ");
    cut.pop_back(); // the document is whole, but one byte is missing
    // Most requests have three numbers in a row: a reply that can't be read, one without the
    // marker, and a failed transfer, as in 10, 11 and 12 for the rank. The limits must come before
    // the later requests here, because once they have arrived the game doesn't ask for them again
    // in the same run.
    const struct {
        const char* path;
        std::string answer;
        int code;
    } cases[] = {
        {"validprofilename.htm", ok("valid\n"), 22},
        {"validprofilename.htm", "", 23},
        {"gethighscorelimits.htm", ok(firstLevelLimit), 100},
        {"gethighscorelimits.htm", ok("<html/>"), 101},
        {"gethighscorelimits.htm", broken, 102},
        {"gethighscorelimits.htm", cut, 102},
        {"getprofilescores.htm", ok("<highscores><a>"), 24},
        {"getprofilescores.htm", ok(""), 25},
        {"getprofilescores.htm", broken, 26},
        {"setprofilescores.htm", ok("no"), 27},
        {"setprofilescores.htm", broken, 28},
        {"getlevelrank.htm", ok("rank:x"), 10},
        {"getlevelrank.htm", ok("x"), 11},
        {"getlevelrank.htm", broken, 12},
        {"getlevelscores.htm", ok("<highscores>"), 13},
        {"getlevelscores.htm", ok("x"), 14},
        {"getlevelscores.htm", broken, 15},
    };

    OnlineProfile::store(42, "Finn");
    Player::win("sink1part1", 25000);
    for (const auto& [path, answer, code] : cases) {
        SCOPED_TRACE(code);
        // Undoes the bad answer of the case before, so that exactly one request fails.
        answerWell();
        server.answerRaw(path, answer);
        game.choose("highscores");
        ASSERT_TRUE(reachError());
        game.wait(0.5);
        EXPECT_TRUE(message().ends_with(" (Code:" + std::to_string(code) + ")")) << message();
        // The broken and the cut replies contain a limit of 30000. If it were used in spite of the
        // error, the time would have been raised.
        EXPECT_EQ(bestTime(firstLevel), 25000);
        if (code == 15)
            game.look("score_error");
        game.choose("cancel");
        ASSERT_TRUE(game.isShown(ScreenName::optionsWindow));
    }
}

TEST_F(ScoreWindowsTest, AfterAnErrorThereIsNothingLeftToCancel)
{
    OnlineProfile::store(42, "Finn");
    server.answer("validprofilename.htm", "nonsense");
    game.choose("highscores");
    ASSERT_TRUE(reachError());
    // The button keeps its name for the test, but its text must change: the request is over, and
    // there is nothing to break off.
    EXPECT_EQ(game.shown<BGUI::TextButton>("cancel").getText(), BGUI::localText("ok"));

    game.choose("cancel");
    game.choose("highscores");
    EXPECT_EQ(game.shown<BGUI::TextButton>("cancel").getText(), BGUI::localText("cancel"))
        << "the next request looks as if it had failed, too";
}

TEST_F(ScoreWindowsTest, ReportsAServerThatRefusesTheConnection)
{
    // The server is gone at the end of this line and its address remains, so nothing listens there
    // any more.
    const std::string closed = FakeServer().address();
    host::device::setSettings({{"scores", closed}});
    OnlineProfile::store(42, "Finn");
    game.choose("highscores");
    ASSERT_TRUE(reachError());
    // A refused connection has the same number as a lost reply to the first request.
    EXPECT_TRUE(message().ends_with("(Code:23)"));
    expectWayBack();
}

TEST_F(ScoreWindowsTest, KeepsRunningWhileTheServerStallsAndDropsItsLateReply)
{
    OnlineProfile::store(42, "Finn");
    Player::win("sink1part1", 25000);
    server.answer("gethighscorelimits.htm", firstLevelLimit + "</highscorelimits>");
    server.stall("gethighscorelimits.htm");
    game.choose("highscores");
    // Waits until the request has arrived. Leaving earlier would test a request that was never
    // sent.
    ASSERT_TRUE(game.exchangeUntil(
        [&] { return std::ranges::count(server.paths(), "gethighscorelimits.htm") == 1; }));

    // The dialog's text changes while it waits, so more than one text in 60 frames shows that the
    // game is still running.
    std::set<std::string> messages;
    for (int frame = 0; frame < 60; ++frame) {
        game.exchange(1);
        messages.insert(message());
    }
    EXPECT_GT(messages.size(), 1u) << "nothing moves while it waits";
    game.look("score_waiting");
    expectWayBack();

    server.release();
    // Gives the late reply time to arrive. It has a limit of 30000, which would raise the time if
    // the cancelled request were still followed.
    game.exchange(50);
    EXPECT_EQ(bestTime(firstLevel), 25000) << "the late reply changes a time";
    // The two are the check of the name and the stalled request for the limits. A third would mean
    // that the chain went on.
    EXPECT_EQ(server.paths().size(), 2u) << "the sign-in goes on though the player has left";
}

TEST_F(ScoreWindowsTest, LeavesTheOptionsTheirWayBackToThePausedGame)
{
    // The options remember where they were opened from. The scores cover them and return to them,
    // and this must not reset the way back.
    game.screen<OptionsWindow>(ScreenName::optionsWindow).setFromWindow(FromWindow::pauseWindow);
    ASSERT_TRUE(signIn());
    game.choose("ok");
    game.tap(game.shown("ok"));
    EXPECT_TRUE(game.screen(ScreenName::gamePaused).isAlwaysActive()) << "the pause takes no press";
    EXPECT_FALSE(game.screen(ScreenName::mainMenu).isAlwaysActive()) << "the menu takes presses";
}

// A safeguard: the game makes all its windows at the start.
TEST_F(ScoreWindowsTest, ShowsAnErrorWhenTheNextWindowIsMissing)
{
    // Windows are found by their names, so under another name the board counts as missing when the
    // sign-in wants to show it.
    board().setName("elsewhere");
    OnlineProfile::store(42, "Finn");
    game.choose("highscores");
    ASSERT_TRUE(reachError());
    expectWayBack();
}

// These functions are for trying a score server from the console. They drop the replies.
TEST_F(ScoreWindowsTest, ScriptsPostWithoutWaiting)
{
    const std::string level = "<levelname>a</levelname><leveltype>one</leveltype></request>";
    // What each function posts: the page that gets it, and the text.
    const std::pair<std::string, std::multiset<std::string>> cases[] = {
        {"printWebsite('" + server.address() + "/any')", {"any some@text"}},
        {"validProfileName('A&B')",
         {"validprofilename.htm <request><profilename>A&amp;B</profilename></request>"}},
        {"createProfile({})",
         {"createprofilename.htm <request><profilename></profilename></request>"}},
        {"changeProfileName(42.0, 'Bo')",
         {"changeprofilename.htm "
          "<request><profileid>42</profileid><newprofilename>Bo</newprofilename></request>"}},
        {"getLevelRank('007', 'a', 'one')",
         {"getlevelrank.htm <request><profileid>007</profileid>" + level}},
        {"getLevelScores(0.5, 14.4, 'a', 'one')",
         {"getlevelscores.htm <request><startrank>1</startrank><endrank>14</endrank>" + level}},
        {"submitScores(7)",
         {"getprofilescores.htm <request><profileid>7</profileid></request>",
          R"(setprofilescores.htm <updatescores><profile profileid="7"><levelscore )"
          R"(levelname="ant_explode1" leveltype="one" score="100" /><levelscore )"
          R"(levelname="ant_explode1" leveltype="two" score="200" /></profile></updatescores>)"}},
    };
    for (const auto& [call, expected] : cases) {
        server.forget();
        // The call returns an empty text at once, before any frame has moved the transfer.
        EXPECT_EQ(support::evalLua(call + " == ''"), "true");
        // The requests must all be there before the path and the body of each are put together by
        // index.
        ASSERT_TRUE(game.exchangeUntil([&] { return server.bodies().size() == expected.size(); }));
        std::multiset<std::string> sent;
        for (std::size_t i = 0; i < expected.size(); ++i)
            sent.insert(server.paths()[i] + " " + server.bodies()[i]);
        EXPECT_EQ(sent, expected) << call;
    }
}
