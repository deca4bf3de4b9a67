#include "AudioTest.h"

#include "audio/NewMusicSystem.h"
#include "profile/Options.h"

#include <set>

namespace {

constexpr int unknownSong = 1000;

class NewMusicSystemTest : public AudioTest {
protected:
    NewMusicSystemTest()
    {
        for (const char* file : {"a.ogg", "b.ogg", "g.ogg", "loop.ogg"})
            sounds.add(file, 1);
    }
    ~NewMusicSystemTest() override { NewMusicSystem::deleteInstance(); }

    NewMusicSystem& music() { return NewMusicSystem::instance(); }

    // The song shows in its own volume: 90 % for the first two, 80 % for the third.
    int playRandom()
    {
        music().playRandomSong();
        return music().getSDKSoundVolume();
    }
};

TEST_F(NewMusicSystemTest, EachSongHasItsOwnVolume)
{
    const struct {
        double volume;
        int song;
        int percent;
    } cases[] = {{0.75, 0, 68}, {0.35, 1, 32}, {1, 2, 80}, {1, 6, 100}, {0.5, -1, 50}};
    for (const auto& c : cases) {
        music().playSong(c.song);
        Options::instance().setMusicVolume(c.volume);
        music().setMusicVolumeFromOptions();
        EXPECT_EQ(music().getSDKSoundVolume(), c.percent) << c.song;
    }

    for (const char* file : {"h.ogg", "j.ogg", "ending.ogg"})
        sounds.add(file, 1);
    music().setMusicVolume(1);
    for (int song = 0; song <= NewMusicSystem::menuSong; ++song) {
        music().playSong(song);
        EXPECT_TRUE(music().isPlaying()) << song;
        EXPECT_GT(music().getSDKSoundVolume(), 65) << "song " << song << " is much quieter";
    }
}

TEST_F(NewMusicSystemTest, ASongThatDidNotStartIsTriedAgainAndOneThatPlaysGoesOn)
{
    music().playSong(5);
    EXPECT_FALSE(music().isPlaying());
    sounds.add("ending.ogg", 1);
    music().playSong(5);
    EXPECT_TRUE(music().isPlaying());
    sounds.write("ending.ogg", "broken"); // so that it can't begin again
    music().playSong(5);
    EXPECT_TRUE(music().isPlaying());

    music().playSong(unknownSong);
    EXPECT_FALSE(music().isPlaying());
}

TEST_F(NewMusicSystemTest, ASongBeginsAgainWhenItEnds)
{
    constexpr int firstId = 1;
    music().playSong(2);
    engine.audio().advance(1.5); // longer than its file
    EXPECT_EQ(engine.audio().state(firstId), host::Audio::State::playing);
}

TEST_F(NewMusicSystemTest, TheJukeboxDoesNotRepeatItself)
{
    music().jukeClearAllowedSongs();
    music().playRandomSong();
    EXPECT_FALSE(music().isPlaying());

    music().jukeAddAllowedSong(2);
    EXPECT_EQ(playRandom(), 80);
    EXPECT_EQ(playRandom(), 80) << "the only one";
    music().jukeAddAllowedSong(2);
    music().jukeAddAllowedSong(-1);
    EXPECT_EQ(playRandom(), 80) << "nothing else to choose, so it goes on";

    music().jukeAddAllowedSong(0);
    EXPECT_EQ(music().getSongJukeNum(0), 3);
    EXPECT_EQ(music().getSongJukeNum(-1), -1);
    for (int i = 0; i < 10; ++i)
        EXPECT_EQ(playRandom(), i % 2 ? 80 : 90);

    music().jukeAddAllowedSong(NewMusicSystem::menuSong);
    std::set<int> heard;
    for (int i = 0; i < 50; ++i)
        heard.insert(playRandom());
    EXPECT_EQ(heard.size(), 3u) << "each has its turn";

    music().jukeClearAllowedSongs();
    music().jukeAddAllowedSong(-1);
    music().playRandomSong();
    EXPECT_FALSE(music().isPlaying());
}

TEST_F(NewMusicSystemTest, ScriptsKnowTheSongsByName)
{
    for (int song = 0; song <= 6; ++song)
        EXPECT_EQ(NewMusicSystem::songStringToInt(NewMusicSystem::songIntToString(song)), song);
    EXPECT_EQ(NewMusicSystem::songStringToInt("menu"), NewMusicSystem::menuSong);
    EXPECT_EQ(NewMusicSystem::songStringToInt("amerry"), NewMusicSystem::endingSong);
    EXPECT_EQ(NewMusicSystem::songStringToInt("Menu"), -1);
    EXPECT_EQ(NewMusicSystem::songIntToString(unknownSong), "none");
    EXPECT_EQ(NewMusicSystem::songIntToString(-1), "none");
}

}
