/*
 * Plays songs through the NewMusicSystem singleton on the silent engine and checks their volume,
 * restarts, names and random choice. The fixture adds four song files before it asks for the
 * singleton, and deletes the singleton after each test so that no song or jukebox list carries
 * over. A song whose file is missing or broken leaves isPlaying() false, and several tests depend
 * on that: by adding or spoiling files they find out which song was drawn, or whether a playing
 * one was started anew.
 */
#include "AudioTest.h"

#include "audio/NewMusicSystem.h"
#include "profile/Options.h"

#include <string>

namespace {

constexpr int unknownSong = 1000;

class NewMusicSystemTest : public AudioTest {
protected:
    NewMusicSystemTest()
    {
        for (const char* file : {"a.ogg", "b.ogg", "g.ogg", "loop.ogg"})
            sounds.add(file, 1);
    }
    // Runs before the destructor of AudioTest, so the music system is gone before the services end
    // and the engine is destroyed.
    ~NewMusicSystemTest() override { NewMusicSystem::deleteInstance(); }

    NewMusicSystem& music() { return NewMusicSystem::instance(); }
};

TEST_F(NewMusicSystemTest, EverySongFollowsThePlayersVolume)
{
    for (const int song : {0, 1, 2, NewMusicSystem::menuSong, NewMusicSystem::noSong}) {
        music().playSong(song);
        const auto percentAt = [&](double volume) {
            Options::instance().setMusicVolume(volume);
            music().setMusicVolumeFromOptions();
            return music().getSDKSoundVolume();
        };
        EXPECT_EQ(percentAt(0), 0) << song;
        EXPECT_NEAR(percentAt(0.5), percentAt(1) / 2, 1) << song;
    }
}

TEST_F(NewMusicSystemTest, NoSongIsMuchQuieterThanTheOthers)
{
    for (const char* file : {"h.ogg", "j.ogg", "ending.ogg"})
        sounds.add(file, 1);
    music().setMusicVolume(1);
    for (int song = 0; song <= NewMusicSystem::menuSong; ++song) {
        music().playSong(song);
        ASSERT_TRUE(music().isPlaying()) << NewMusicSystem::songIntToString(song);
        EXPECT_GT(music().getSDKSoundVolume(), 40) << NewMusicSystem::songIntToString(song);
    }
}

TEST_F(NewMusicSystemTest, ASongThatDidNotStartIsTriedAgainAndOneThatPlaysGoesOn)
{
    music().playSong(5);
    EXPECT_FALSE(music().isPlaying());
    sounds.add("ending.ogg", 1);
    music().playSong(5);
    EXPECT_TRUE(music().isPlaying());
    // A restart would have to read the broken file and end in silence, so isPlaying() shows that
    // the next call leaves the running song alone.
    sounds.write("ending.ogg", "broken"); // so that it can't begin again
    music().playSong(5);
    EXPECT_TRUE(music().isPlaying());

    music().playSong(unknownSong);
    EXPECT_FALSE(music().isPlaying());
}

TEST_F(NewMusicSystemTest, ASongBeginsAgainWhenItEnds)
{
    constexpr int firstId = 1;
    // The file lasts 1 s, so at 1.5 s the device can only be playing if the song began again.
    music().playSong(2);
    engine.audio().advance(1.5); // longer than its file
    EXPECT_EQ(engine.audio().state(firstId), host::Audio::State::playing) << "it is silent";
}

// The songs that may be played by chance in a level.
class JukeboxTest : public NewMusicSystemTest {
protected:
    JukeboxTest() { music().jukeClearAllowedSongs(); }

    // Draws a song and tells by its sound which kind it was: silence means the song without a
    // file, or none at all.
    bool isNextHeard()
    {
        music().playRandomSong();
        return music().isPlaying();
    }

    static constexpr int withFile = 0;
    static constexpr int withoutFile = 5; // so that its turn is silent
};

TEST_F(JukeboxTest, WithoutSongsItStartsNone)
{
    EXPECT_FALSE(isNextHeard());
    music().jukeAddAllowedSong(NewMusicSystem::noSong);
    EXPECT_FALSE(isNextHeard());
}

TEST_F(JukeboxTest, ItsOnlySongGoesOn)
{
    music().jukeAddAllowedSong(withFile);
    EXPECT_TRUE(isNextHeard());
    EXPECT_TRUE(isNextHeard()) << "the only one stops";
    music().jukeAddAllowedSong(withFile);
    music().jukeAddAllowedSong(NewMusicSystem::noSong);
    EXPECT_TRUE(isNextHeard()) << "the only one stops, with nothing else to choose";
}

TEST_F(JukeboxTest, NoSongIsPlayedTwiceInARow)
{
    // The results must alternate. If the double entry counted as two songs, withFile could be
    // heard twice in a row; if noSong were drawn, two silent turns could follow each other.
    for (const int song : {withFile, withFile, NewMusicSystem::noSong, withoutFile})
        music().jukeAddAllowedSong(song);
    bool wasHeard = isNextHeard();
    for (int i = 0; i < 10; ++i) {
        const bool isHeard = isNextHeard();
        EXPECT_NE(isHeard, wasHeard) << "it repeats a song";
        wasHeard = isHeard;
    }
}

TEST_F(JukeboxTest, TellsTheFirstPlaceOfASong)
{
    // withoutFile has the places 1 and 2, and the first counts. noSong gets no place in the list,
    // hence -1.
    for (const int song : {withFile, withoutFile, withoutFile, NewMusicSystem::noSong})
        music().jukeAddAllowedSong(song);
    EXPECT_EQ(music().getSongJukeNum(withoutFile), 1);
    EXPECT_EQ(music().getSongJukeNum(NewMusicSystem::noSong), -1);
}

TEST_F(JukeboxTest, EachSongHasItsTurn)
{
    for (const int song : {0, 1, 2})
        music().jukeAddAllowedSong(song);
    const std::string files[] = {"a.ogg", "b.ogg", "g.ogg"};
    // In each round one file is intact, so a song is heard only when its turn comes. The draw is
    // random, hence up to 50 tries.
    for (const std::string& only : files) {
        for (const std::string& file : files)
            sounds.write(file, "broken");
        sounds.add(only, 1);
        bool isHeard = false;
        for (int i = 0; i < 50 && !isHeard; ++i)
            isHeard = isNextHeard();
        EXPECT_TRUE(isHeard) << only << " is never heard";
        music().stop();
    }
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
