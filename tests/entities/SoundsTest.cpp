#include "EntityTest.h"

#include "audio/EntityGooSounds.h"
#include "audio/EntityYumYumSound.h"
#include "audio/SoundEffectLoop.h"
#include "audio/SoundEffectSystem.h"
#include "support/HeadlessEngine.h"
#include "support/Loudness.h"
#include "support/SoundFolder.h"

using SoundsTest = EntityTest;

TEST_F(SoundsTest, VolumeAndPanFollowSizeAndDistance)
{
    struct Case {
        double x, width;
        float volume, pan;
    };
    for (const Case& c : {Case{0, 70, 1, 0},
                          {100, 20, 0.3f, 0.2f},
                          {-400, 45, 0.325f, -0.8f},
                          {1000, 200, 0.2f, 1}}) {
        float volume = 0, pan = 0;
        pond.add(*ball(), {c.x, 0}, c.width)->getVolumePan(volume, pan);
        EXPECT_FLOAT_EQ(volume, c.volume);
        EXPECT_FLOAT_EQ(pan, c.pan);
    }
}

TEST_F(SoundsTest, EnginesAndSplashesAreHeardFartherThanBites)
{
    const auto volumeOf = [&](auto measure, double x, double width) {
        float volume = 0, pan = 0;
        (*pond.add(*ball(), {x, 0}, width).*measure)(volume, pan);
        return volume;
    };
    const float bite = volumeOf(&ElementEntity::getVolumePan, 600, 200);
    for (const auto measure :
         {&ElementEntity::getVolumePanSplash, &ElementEntity::getVolumePanLoopSound}) {
        EXPECT_GT(volumeOf(measure, 600, 200), bite);
        EXPECT_LT(volumeOf(measure, 3000, 200), bite);
        EXPECT_LT(volumeOf(measure, 600, 30), 0.7f * volumeOf(measure, 600, 200))
            << "what is small is quieter";
    }
}

TEST(BiteSound, IsTheWetterTheDeeperThePreyIs)
{
    support::HeadlessEngine::kept();
    support::SoundFolder sounds;
    const std::pair<std::string, double> bites[] = {
        {"puff", -200}, {"shortwaterpuff", 0}, {"shortunderwaterpuff", 200}};
    for (const auto& [name, y] : bites)
        sounds.addEffect(name);

    const support::EntityServices services;
    support::RecordingHost host;
    support::Pond pond;
    pond.flood();
    SoundEffectSystem& system = SoundEffectSystem::instance();
    for (const auto& [sound, y] : bites) {
        system.stopAllSounds();
        pond.add(*shark(), {0, y}, 200)->eatEntity(pond.add(*ball(), {0, y}, 20));
        for (const auto& [other, _] : bites)
            EXPECT_EQ(system.getSoundEffect(other)->isPlaying(), other == sound) << y;
        EXPECT_TRUE(support::isLouderThan(0.15f, *system.getSoundEffect(sound)))
            << "even a small one is heard";
    }
}

TEST(EntitySound, EveryFateHasItsOwn)
{
    support::HeadlessEngine::kept();
    support::SoundFolder sounds;
    const char* const names[] = {"gulp", "crash", "ouch", "bang", "gooyumyum2", "goohurt2"};
    for (const char* const name : names)
        sounds.addEffect(name, false);

    const support::EntityServices services;
    support::RecordingHost host;
    support::Pond pond;
    const Entity kind = ball();
    kind->setEatenSound("gulp");
    kind->setEaten2Sound("crash");
    kind->setDamageSound("ouch");
    kind->setNormalDeathSound("bang");
    ASSERT_TRUE(kind->setNeededSounds());
    SoundEffectSystem& system = SoundEffectSystem::instance();
    for (const char* const ofPlayer : {"gooyumyum2", "goohurt2"})
        system.getSoundEffect(ofPlayer)->setNeeded(true);
    system.loadNeeded();

    const Entity player = pond.add(*shark(), {500, 0}, 30);
    player->createEntityGooSounds().setSharkSounds(*player);
    player->createEntityYumYumSound();
    const std::pair<std::string, std::function<void(const Entity&)>> fates[] = {
        {"gulp crash", [](const Entity& jet) { ball()->eatEntity(jet); }},
        {"ouch", [](const Entity& jet) { jet->takeDamage(*ball()); }},
        {"bang", [](const Entity& jet) { jet->destroySelf(); }},
        {"goohurt2", [&](const Entity& jet) { player->takeDamage(*jet); }},
        {"gulp crash gooyumyum2",
         [&](const Entity& jet) {
             player->eatEntity(jet);
             pond.step();
         }},
    };
    for (const auto& [heard, meet] : fates) {
        system.stopAllSounds();
        meet(pond.add(*kind, {}, 100));
        for (const char* const name : names)
            EXPECT_EQ(system.getSoundEffect(name)->isPlaying(), heard.find(name) != heard.npos)
                << name;
    }

    pond.step(30);
    system.stopAllSounds();
    player->eatEntity(pond.add(*kind, {}, 400));
    pond.step();
    EXPECT_FALSE(system.getSoundEffect("gooyumyum2")->isPlaying()) << "not after every meal";

    pond.add(*kind, {1000, 0}, 100)->destroySelf();
    ASSERT_TRUE(system.getSoundEffect("bang")->isPlaying());
    EXPECT_FALSE(support::isLouderThan(0.5f, *system.getSoundEffect("bang")))
        << "what is far away is quieter";
}

// The sound system reports to the holder of a voice, so the sanitizers watch this test too.
TEST(EntityLoopSound, IsGivenUpOnEveryWayOutAndOnlyByItsHolder)
{
    support::HeadlessEngine::kept();
    support::SoundFolder sounds;
    sounds.add("motor.ogg", 30);
    sounds.write(
        "soundeffects.xml",
        R"(<soundeffects><loopsound name="motor" filename="motor.ogg" num="1"/></soundeffects>)");
    const support::EntityServices services;
    support::RecordingHost host;
    support::Pond pond;

    const Entity kind = ball();
    kind->setLoopSound("motor");
    ASSERT_TRUE(kind->setNeededSounds());
    SoundEffectSystem::instance().loadNeeded();
    SoundEffectLoop& motor = *kind->getLoopSound();
    const auto isPlaying = [&] {
        const int voice = motor.play(0.5f, 0, SoundEffectLoop::noVoice, *kind);
        motor.stop(voice, *kind);
        return voice == SoundEffectLoop::noVoice;
    };

    const std::function<void(ElementEntity&)> waysOut[] = {
        [](ElementEntity& boat) { boat.setLifeLength(1); },
        [](ElementEntity& boat) { boat.setBodyTransform({9000, 0}, 0); },
        [](ElementEntity& boat) { boat.destroySelf(); },
        [](ElementEntity& boat) { ball()->eatEntity(elementEntityOf(boat.shared_from_this())); },
    };
    for (const auto& leave : waysOut) {
        const Entity boat = pond.add(*kind, {}, 200);
        pond.step();
        boat->cloneEntity()->removeSelf();
        EXPECT_TRUE(isPlaying());

        leave(*boat);
        pond.step(320);
        EXPECT_FALSE(isPlaying());
    }
    pond.add(*kind, {1500, 0}, 200);
    pond.step();
    EXPECT_FALSE(isPlaying()) << "a distant boat is quieter, and gives way";
}
