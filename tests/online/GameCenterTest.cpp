#include "screens/Player.h"

#include "online/achievements/GameCenterProfileMapper.h"
#include "screens/options/OptionsWindow.h"

// The pairs say which profile in the game belongs to which player of the game centre.
TEST(GameCenterProfileMapperTest, KeepsItsPairsAndSurvivesACutFile)
{
    Player player;
    const auto reloaded = []() -> GameCenterProfileMapper& {
        GameCenterProfileMapper::deleteInstance();
        return GameCenterProfileMapper::instance();
    };
    for (const char* id : {"b", "a", "b"})
        reloaded().addPlayerID(id);
    EXPECT_EQ(reloaded().convertPlayerIDtoProfileName("b"), "prof0");
    EXPECT_EQ(reloaded().convertProfileNameToPlayerID("prof1"), "a");
    EXPECT_EQ(reloaded().convertProfileNameToPlayerID("prof2"), "none");

    using namespace std::string_literals;
    const std::string path = host::files::writableFolder() + "gctoprof.bin";
    const std::string bytes = host::files::read(path);
    EXPECT_EQ(bytes, "\0\0\0\0\2\0\0\0\1\0\0\0a\5\0\0\0prof1\1\0\0\0b\5\0\0\0prof0"s);

    ASSERT_TRUE(host::files::writeAtomic(path, bytes.substr(0, bytes.size() - 2)));
    EXPECT_TRUE(reloaded().playerIDExists("a"));
    EXPECT_FALSE(reloaded().playerIDExists("b"));
}

TEST(GameCenterWindowTest, CoversTheOptionsUntilItIsLeft)
{
    Player player;
    player.choose("optionsbutton");
    EXPECT_FALSE(player.findShown("gcgamecenterbutton"));

    auto& options = player.screen<OptionsWindow>(ScreenName::optionsWindow);
    options.openSubWindow(ScreenName::gameCenterWindow);
    player.settle();
    player.look("game_centre");
    player.choose("gcachievementsbutton");
    EXPECT_TRUE(options.isCoveredInfront());
    player.choose("backoptions");
    EXPECT_FALSE(options.isCoveredInfront());
    EXPECT_FALSE(player.findShown(ScreenName::gameCenterWindow));
}
