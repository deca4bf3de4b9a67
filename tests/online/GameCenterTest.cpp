/*
 * Checks how players of a game centre are matched to profiles in the game, and that the matches
 * survive in a file. The fixture rebuilds the mapper again and again, so what a test reads back
 * has been through that file. A last test opens the window for the game centre from the options
 * and leaves it again.
 */
#include "screens/Player.h"

#include "online/achievements/GameCenterProfileMapper.h"
#include "screens/options/OptionsWindow.h"

// This platform has no game centre.

namespace {

// The pairs say which profile in the game belongs to which player of a game centre.
class GameCenterProfileMapperTest : public testing::Test {
protected:
    GameCenterProfileMapperTest()
    {
        // The first "b" gets prof0 and "a" gets prof1. The second "b" is known already and must
        // not take another profile.
        for (const char* id : {"b", "a", "b"})
            reloaded().addPlayerID(id);
    }

    static GameCenterProfileMapper& reloaded()
    {
        GameCenterProfileMapper::deleteInstance();
        return GameCenterProfileMapper::instance();
    }

    Player player;
    const std::string path = host::files::writableFolder() + "gctoprof.bin";
};

}

TEST_F(GameCenterProfileMapperTest, RemembersTheProfileOfEachPlayer)
{
    EXPECT_EQ(reloaded().convertPlayerIDtoProfileName("b"), "prof0");
    EXPECT_EQ(reloaded().convertProfileNameToPlayerID("prof1"), "a");
    EXPECT_EQ(reloaded().convertProfileNameToPlayerID("prof2"), "none");
}

TEST_F(GameCenterProfileMapperTest, ItsFileStaysReadableForOtherVersions)
{
    using namespace std::string_literals;
    // Numbers have four bytes, lowest first. After the count of 2, each text follows its length.
    // The pairs are sorted by player, so "a" precedes "b" although it was added later.
    EXPECT_EQ(host::files::read(path),
              "\0\0\0\0\2\0\0\0\1\0\0\0a\5\0\0\0prof1\1\0\0\0b\5\0\0\0prof0"s);
}

TEST_F(GameCenterProfileMapperTest, KeepsTheWholePairsOfAFileThatWasCut)
{
    const std::string bytes = host::files::read(path);
    // Two bytes less leave "pro" where the length promises five letters, so the pair of "b" is
    // broken and that of "a" is whole.
    ASSERT_TRUE(host::files::writeAtomic(path, bytes.substr(0, bytes.size() - 2)));
    EXPECT_TRUE(reloaded().playerIDExists("a"));
    EXPECT_FALSE(reloaded().playerIDExists("b"));
}

// The options offer this window only where a game centre is signed in.
TEST(GameCenterWindowTest, CoversTheOptionsUntilItIsLeft)
{
    Player player;
    player.choose("optionsbutton");
    EXPECT_FALSE(player.findShown("gcgamecenterbutton"));

    auto& options = player.screen<OptionsWindow>(ScreenName::optionsWindow);
    // The options show no button for this window here, so the test opens it directly.
    options.openSubWindow(ScreenName::gameCenterWindow);
    player.settle();
    player.look("game_centre");
    player.choose("gcachievementsbutton");
    EXPECT_TRUE(options.isCoveredInfront());
    player.choose("backoptions");
    EXPECT_FALSE(options.isCoveredInfront());
    EXPECT_FALSE(player.findShown(ScreenName::gameCenterWindow));
}
