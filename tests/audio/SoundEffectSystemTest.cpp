/*
 * Writes small tables as soundeffects.xml, lets SoundEffectSystem read them, and checks which
 * effects and loops exist, when they may play and how loud they are. A table has to be written
 * before the first call of instance(), and another one is read only after deleteInstance(). Sounds
 * marked alwaysneeded can play at once, the others after setNeeded(true) and loadNeeded(). The
 * silent tests go by what play() returns (null, or -1 for a loop, is a refusal) and by
 * isPlaying(); one test records real output and compares levels.
 */
#include "AudioTest.h"

#include "audio/NewMusicSystem.h"
#include "profile/Options.h"
#include "support/LogCapture.h"
#include "support/LuaState.h"
#include "support/Recorder.h"

namespace {

using SoundEffectSystemTest = AudioTest;

TEST_F(SoundEffectSystemTest, ReadsEffectsAndLoopsByName)
{
    // Effects and loops have separate names, so "splash" can be both. Entries without a name or a
    // file are skipped without harm to the rest, and a loop that asks for a million voices must
    // still come out usable.
    sounds.write("soundeffects.xml", R"(<?xml version="1.0"?>
        <effects>
            <sound name="splash" mintimeapart="0.5"><sample filename="first"/></sound>
            <!-- The later one of a name counts, and of it only samples with a file. -->
            <sound name="splash" alwaysneeded="true">
                <sample filename="a"/> <sample volume="0.5"/> <other filename="b"/>
            </sound>
            <sound><sample filename="nameless"/></sound>
            <sound name="empty" alwaysneeded="true"/>
            <loopsound name="splash" filename="motor" num="1000000" alwaysneeded="true"/>
            <loopsound name="nothing"/>
        </effects>)");
    SoundEffectSystem& system = SoundEffectSystem::instance();

    SoundEffect* splash = system.getSoundEffect("splash");
    ASSERT_NE(splash, nullptr);
    EXPECT_TRUE(splash->usesFile("a"));
    EXPECT_FALSE(splash->usesFile("first"));
    EXPECT_FALSE(splash->usesFile("b"));
    EXPECT_EQ(system.getSoundEffectName(splash), "splash");
    EXPECT_NE(splash->play(1, 0), nullptr);
    // This effect exists but has no samples, so it is play() that gives null. For a name that
    // isn't in the table, getSoundEffect() itself does.
    EXPECT_EQ(system.getSoundEffect("empty")->play(1, 0), nullptr);

    EXPECT_TRUE(system.getSoundEffectLoop("splash")->usesFile("motor"));
    EXPECT_EQ(system.getSoundEffectLoop("nothing"), nullptr);
    EXPECT_EQ(system.getSoundEffect("unknown"), nullptr);
    EXPECT_EQ(system.getSoundEffectName(nullptr), "");
}

TEST_F(SoundEffectSystemTest, AnEffectPlaysAgainOnlyAfterTheTimeInTheTable)
{
    // There are two samples so that one is free at 0.2 s. With a single one, which would still be
    // playing, the second request could be refused for that reason instead of the 0.25 s in the
    // table. The third comes at 0.3 s and is heard.
    sounds.write("soundeffects.xml",
                 R"(<r><sound name="splash" alwaysneeded="true" mintimeapart="0.25">
                        <sample filename="a"/> <sample filename="a"/></sound></r>)");
    SoundEffect* splash = SoundEffectSystem::instance().getSoundEffect("splash");
    ASSERT_TRUE(splash);
    EXPECT_NE(splash->play(1, 0), nullptr);
    pass(0.2);
    EXPECT_EQ(splash->play(1, 0), nullptr) << "too soon";
    pass(0.1);
    EXPECT_NE(splash->play(1, 0), nullptr) << "too late";
}

TEST_F(SoundEffectSystemTest, AsManyCreaturesHaveALoopAtOnceAsTheTableSays)
{
    sounds.write("soundeffects.xml",
                 R"(<r><loopsound name="motor" filename="a" num="2" alwaysneeded="true"/></r>)");
    SoundEffectLoop* motor = SoundEffectSystem::instance().getSoundEffectLoop("motor");
    ASSERT_TRUE(motor);
    Creature first, second, third;
    // All three are equally loud, so the third can't take over a voice, as a louder one could.
    EXPECT_EQ(motor->play(1, 0, -1, first), 0);
    EXPECT_EQ(motor->play(1, 0, -1, second), 1);
    EXPECT_EQ(motor->play(1, 0, -1, third), -1) << "a third one has a voice";
}

// A level needs only the sounds of what lives in it.
TEST_F(SoundEffectSystemTest, OnlySoundsThatAreNeededAreLoadedAndHeard)
{
    sounds.write("soundeffects.xml", R"(<r><sound name="bite"><sample filename="a"/></sound>
                                           <loopsound name="motor" filename="a"/></r>)");
    SoundEffect* bite = SoundEffectSystem::instance().getSoundEffect("bite");
    SoundEffectLoop* motor = SoundEffectSystem::instance().getSoundEffectLoop("motor");
    ASSERT_TRUE(bite && motor);
    Creature boat;
    SoundEffectSystem::instance().loadNeeded();
    EXPECT_EQ(bite->play(1, 0), nullptr);
    EXPECT_EQ(motor->play(1, 0, -1, boat), -1);

    // The result tells whether the call changed anything, so asking again for the same gives
    // false. The sound is still mute until loadNeeded() runs again.
    EXPECT_TRUE(bite->setNeeded(true));
    EXPECT_FALSE(bite->setNeeded(true));
    motor->setNeeded(true);
    SoundEffectSystem::instance().loadNeeded();
    EXPECT_NE(bite->play(1, 0), nullptr);
    EXPECT_EQ(motor->play(1, 0, -1, boat), 0);
}

TEST_F(SoundEffectSystemTest, AnEmptyOrBrokenTableHasNoSounds)
{
    // One text is an empty file, the other breaks off inside a tag. The instance is deleted after
    // each, or the second text would never be read.
    for (const char* text : {"", "<r><sound name=\"a\""}) {
        sounds.write("soundeffects.xml", text);
        EXPECT_EQ(SoundEffectSystem::instance().getSoundEffect("a"), nullptr);
        SoundEffectSystem::deleteInstance();
    }
}

TEST_F(SoundEffectSystemTest, FollowsThePlayersVolume)
{
    Options::instance().setSoundEffectVolume(0.25);
    // An instance that is created after the option was set starts with it. A later change reaches
    // it through setSoundEffectVolumeFromOptions().
    EXPECT_EQ(SoundEffectSystem::instance().getGlobalEffectVolume(), 0.25);
    Options::instance().setSoundEffectVolume(0);
    SoundEffectSystem::instance().setSoundEffectVolumeFromOptions();
    EXPECT_EQ(SoundEffectSystem::instance().getGlobalEffectVolume(), 0);
}

// This doesn't use the fixture, whose engine is headless and leaves nothing to record. It
// therefore has to set up its own folders and engine and to end the services itself.
TEST(SoundEffectSystem, EffectsAndMusicAreAsLoudAsThePlayerAndTheTableSay)
{
    constexpr int fullVolume = 16'384; // of the level below
    const support::TemporaryFolder folder;
    const support::Recorder recorder(folder.path() + "played");
    support::SoundFolder sounds;
    support::addLevel(sounds, "motor.wav", 192);
    sounds.write("soundeffects.xml", R"(<r><sound name="motor" alwaysneeded="true">
                                           <sample filename="motor" volume="0.5"/></sound>
                                           <loopsound name="motor" alwaysneeded="true"
                                               filename="motor" volume="0.5"/></r>)");
    host::Engine engine({.prefsFolder = folder.path()});
    support::awaitCard(engine.audio(), sounds);
    Options::instance().setSoundEffectVolume(0.5);
    SoundEffect* motor = SoundEffectSystem::instance().getSoundEffect("motor");
    ASSERT_TRUE(motor);
    motor->play(1, 0);
    Creature boat;
    SoundEffectSystem::instance().getSoundEffectLoop("motor")->play(1, 0, -1, boat);
    recorder.listen();
    // Effect and loop play the same level at once, each cut by the player's volume and by that of
    // the table: 2 * 16384 * 0.5 * 0.5 = 8192.
    const double effects = 2 * fullVolume * 0.5 * 0.5;
    EXPECT_NEAR(recorder.played().back(), effects, 100);

    support::addLevel(sounds, "loop.ogg", 192);
    NewMusicSystem& music = NewMusicSystem::instance();
    // The effects still sound, so the song adds to their 8192. At 40 percent, for example, it
    // would add 16384 * 40 / 100, about 6554. In the second round playSong() finds its song
    // playing, so the new volume has to reach a running song.
    for (const double volume : {0.25, 0.75}) { // the second one while the song plays
        Options::instance().setMusicVolume(volume);
        music.setMusicVolumeFromOptions();
        music.playSong(NewMusicSystem::menuSong);
        recorder.listen();
        EXPECT_NEAR(recorder.played().back(),
                    effects + fullVolume * music.getSDKSoundVolume() / 100, 200)
            << "with music at " << volume;
    }
    // Has to come while the engine and the folders still exist, which are destroyed at the end of
    // the scope.
    support::endServices();
}

TEST_F(SoundEffectSystemTest, ScriptsPlayByName)
{
    sounds.write("soundeffects.xml",
                 R"(<r><sound name="bite" alwaysneeded="true"><sample filename="a"/></sound>
                    <sound name="roar"><sample filename="a"/></sound></r>)");
    const support::LuaState state;
    SoundEffectSystem::instance().registerScriptFunctions(state.get());
    const SoundEffect* bite = SoundEffectSystem::instance().getSoundEffect("bite");
    ASSERT_TRUE(bite);

    // Missing arguments, an unknown name, a volume that is too low and values of the wrong type
    // are all ignored. The 0 from luaL_dostring means that the script ran without an error.
    for (const char* silent : {"playSound()", "playSound('none', 1)", "playSound('bite')",
                               "playSound('bite', 0.01)", "playSound({}, {})"}) {
        EXPECT_EQ(luaL_dostring(state.get(), silent), 0) << silent;
        EXPECT_FALSE(bite->isPlaying()) << silent;
    }
    EXPECT_EQ(luaL_dostring(state.get(), "playSound('bite', 0.8)"), 0);
    EXPECT_TRUE(bite->isPlaying());

    // Begins to listen only now, so the calls above don't add to the counts.
    const support::LogCapture log;
    EXPECT_EQ(luaL_dostring(state.get(), "playSound('bite', 1) playSound('roar', 1)"), 0);
    EXPECT_EQ(log.count("roar"), 1) << "no warning that this sound isn't loaded";
    EXPECT_EQ(log.count("bite"), 0) << "a warning about a sound that is loaded";
}

}
