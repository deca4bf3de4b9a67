/*
 * Puts creatures into a flooded pond and checks what the player would hear of them, either by
 * asking a creature for its volume and pan or by letting something happen to it and looking up
 * which named effects play. The effects live in the one SoundEffectSystem, so a test first adds
 * its sounds, then lets creatures make them, and stops them all before it listens for the next
 * case. The motor tests at the end go further: they bid for the boats' shared voice themselves to
 * learn whether a boat still holds it.
 */
#include "EntityTest.h"

#include "audio/EntityGooSounds.h"
#include "audio/EntityYumYumSound.h"
#include "audio/SoundEffectLoop.h"
#include "audio/SoundEffectSystem.h"
#include "support/HeadlessEngine.h"
#include "support/Loudness.h"
#include "support/SoundFolder.h"

namespace {

// A player at the origin hears the creatures of a flooded pond.
class SoundsTest : public EntityTest {
protected:
    SoundsTest() { pond.flood(); }

    struct Heard {
        float volume = 0;
        float pan = 0; // -1 is left, 1 is right
    };
    using Measure = void (ElementEntity::*)(float&, float&) const;

    // Measures a newly added ball of this width, so the three ways to compute a volume can be
    // compared under equal conditions. The outer parentheses are needed because a call binds more
    // tightly than the member pointer operator.
    Heard hear(Measure measure, double x, double width)
    {
        Heard heard;
        (*pond.add(*ball(), {x, 0}, width).*measure)(heard.volume, heard.pan);
        return heard;
    }

    // The result of the lookup is dereferenced at once, so the sound must have been added before.
    static SoundEffect& effect(const std::string& name)
    {
        return *SoundEffectSystem::instance().getSoundEffect(name);
    }

    // Members are made in this order, so the engine is there before the sound folder, and both are
    // there before the constructor floods the pond.
    const support::HeadlessEngine& headless = support::HeadlessEngine::kept();
    support::SoundFolder sounds;
};

}

TEST_F(SoundsTest, SmallAndDistantCreaturesAreQuieter)
{
    for (const Measure measure : {&ElementEntity::getVolumePan, &ElementEntity::getVolumePanSplash,
                                  &ElementEntity::getVolumePanLoopSound}) {
        // The creature at the player's own place is the yardstick. The others must stay below 80%
        // of it, so a tiny difference wouldn't pass, and yet above zero.
        const float usual = hear(measure, 0, 200).volume;
        const float small = hear(measure, 0, 30).volume;
        const float distant = hear(measure, 2000, 200).volume;
        EXPECT_LT(small, 0.8f * usual) << "a small one is as loud";
        EXPECT_LT(distant, 0.8f * usual) << "a distant one is as loud";
        EXPECT_GT(std::min(small, distant), 0) << "one of them is silent";
    }
}

TEST_F(SoundsTest, ACreatureIsHeardOnItsSide)
{
    EXPECT_LT(hear(&ElementEntity::getVolumePan, -300, 70).pan, 0);
    EXPECT_EQ(hear(&ElementEntity::getVolumePan, 0, 70).pan, 0);
    EXPECT_GT(hear(&ElementEntity::getVolumePan, 300, 70).pan, 0);
}

TEST_F(SoundsTest, EnginesAndSplashesAreHeardFartherThanBites)
{
    // Place and width are the same in all three calls, so only the way of measuring can make the
    // difference.
    const float bite = hear(&ElementEntity::getVolumePan, 600, 200).volume;
    EXPECT_GT(hear(&ElementEntity::getVolumePanSplash, 600, 200).volume, bite);
    EXPECT_GT(hear(&ElementEntity::getVolumePanLoopSound, 600, 200).volume, bite);
}

TEST_F(SoundsTest, ABiteIsTheWetterTheDeeperThePreyIs)
{
    // A larger y is deeper: the three bites happen above the surface, at it and below it. All
    // three sounds are added before the first bite, since every bite is checked against each of
    // them.
    const std::pair<std::string, double> bites[] = {
        {"puff", -100}, {"shortwaterpuff", 0}, {"shortunderwaterpuff", 100}};
    for (const auto& [name, y] : bites)
        sounds.addEffect(name);

    for (const auto& [sound, y] : bites) {
        // A sound left over from the bite before would still count as playing and fail the check
        // that exactly one does.
        SoundEffectSystem::instance().stopAllSounds();
        pond.add(*shark(), {0, y}, 200)->eatEntity(pond.add(*ball(), {0, y}, 20));
        for (const auto& [other, _] : bites)
            EXPECT_EQ(effect(other).isPlaying(), other == sound) << other << " at " << y;
        EXPECT_TRUE(support::isLouderThan(0.1f, effect(sound)))
            << sound << " is hardly heard for a small meal";
    }
}

TEST_F(SoundsTest, EveryFateHasASoundOfItsOwn)
{
    const char* const names[] = {"gulp", "crunch", "ouch", "bang"};
    for (const char* const name : names)
        sounds.addEffect(name);
    const Entity kind = ball();
    kind->setEatenSound("gulp");
    kind->setEaten2Sound("crunch");
    kind->setDamageSound("ouch");
    kind->setNormalDeathSound("bang");

    // A sound is expected if its name occurs in the text of the last column, so "gulp and crunch"
    // asks for two sounds at once and for silence from "ouch" and "bang". This works as long as no
    // name is part of another one.
    const struct {
        const char* fate;
        void (*meet)(const Entity&);
        std::string heard;
    } fates[] = {
        {"eaten", [](const Entity& boat) { ball()->eatEntity(boat); }, "gulp and crunch"},
        {"hurt", [](const Entity& boat) { boat->takeDamage(*ball()); }, "ouch"},
        {"destroyed", [](const Entity& boat) { boat->destroySelf(); }, "bang"},
    };
    for (const auto& [fate, meet, heard] : fates) {
        SoundEffectSystem::instance().stopAllSounds();
        meet(pond.add(*kind, {}, 100));
        for (const char* const name : names)
            EXPECT_EQ(effect(name).isPlaying(), heard.find(name) != heard.npos)
                << name << " for one that is " << fate;
    }
}

TEST_F(SoundsTest, AnExplosionFarAwayIsHeardButQuieter)
{
    sounds.addEffect("bang");
    const Entity kind = ball();
    kind->setNormalDeathSound("bang");
    pond.add(*kind, {}, 100)->destroySelf();
    EXPECT_TRUE(support::isLouderThan(0.5f, effect("bang")));
    // Both explosions use the same effect, so the near one must be silenced or it would be taken
    // for the distant one.
    SoundEffectSystem::instance().stopAllSounds();

    pond.add(*kind, {1000, 0}, 100)->destroySelf();
    EXPECT_TRUE(effect("bang").isPlaying());
    EXPECT_FALSE(support::isLouderThan(0.5f, effect("bang")));
}

TEST_F(SoundsTest, ACreatureLoadsAllItsSounds)
{
    const char* const names[] = {"gulp", "crunch", "ouch", "bang", "shot"};
    for (const char* const name : names)
        sounds.addEffect(name, false);
    const Entity kind = ball();
    kind->setEatenSound("gulp");
    kind->setEaten2Sound("crunch");
    kind->setDamageSound("ouch");
    kind->setNormalDeathSound("bang");
    kind->setAttackSound("shot");

    // The order matters: the creature first reports the sounds it needs, and loadNeeded() then
    // loads those. A sound that the creature forgets to report shows up by its name in the loop
    // below.
    EXPECT_TRUE(kind->setNeededSounds());
    SoundEffectSystem::instance().loadNeeded();
    for (const char* const name : names)
        EXPECT_TRUE(effect(name).isLoaded()) << name;
}

TEST_F(SoundsTest, APlayerCriesWhenItIsHurt)
{
    sounds.addEffect("goohurt2");
    const Entity player = pond.add(*shark(), {}, 100);
    // The test never hands the name "goohurt2" to the player; it has to follow from the sounds
    // chosen here.
    player->createEntityGooSounds().setSharkSounds(*player);
    player->takeDamage(*ball());
    EXPECT_TRUE(effect("goohurt2").isPlaying());
}

TEST_F(SoundsTest, APlayerEnjoysALargeMealAloudButNotEachOfThem)
{
    sounds.addEffect("gooyumyum2");
    const Entity player = pond.add(*shark(), {}, 30);
    // Each meal is 100 wide for a player of 30. Growing is switched off so that the second meal is
    // as large for it as the first.
    player->setGrowEat(false);
    player->createEntityGooSounds().setSharkSounds(*player);
    player->createEntityYumYumSound();
    for (const bool isFirst : {true, false}) {
        player->eatEntity(pond.add(*ball(), {}, 100));
        pond.step();
        EXPECT_EQ(effect("gooyumyum2").isPlaying(), isFirst)
            << (isFirst ? "it enjoys a large meal in silence" : "it enjoys the next one aloud too");
        // Without this, the sound of the first meal could still be playing in the second pass,
        // where silence is expected.
        SoundEffectSystem::instance().stopAllSounds();
    }
}

namespace {

// Boats share one motor sound, which only the loudest of them can have.
class MotorSoundTest : public SoundsTest {
protected:
    // Both files must exist before loadNeeded(), and the kind must have its loop sound before it
    // reports what it needs. The single voice (num="1") is what isHeard() relies on.
    MotorSoundTest()
    {
        sounds.add("motor.ogg", 30);
        sounds.write("soundeffects.xml", R"(<soundeffects>
            <loopsound name="motor" filename="motor.ogg" num="1"/></soundeffects>)");
        kind = ball();
        kind->setLoopSound("motor");
        kind->setNeededSounds();
        SoundEffectSystem::instance().loadNeeded();
    }

    // Whether a boat has the sound and is too loud to lose it to one of this volume.
    bool isHeard(float volume = 0.5f)
    {
        SoundEffectLoop& motor = *kind->getLoopSound();
        // This bids for the only voice. If the bid is refused, a louder boat has it; if it
        // succeeds, the voice was free or its holder was quieter, and it is given back at once. A
        // successful bid can thus take the sound from a boat, so tests that expect both answers
        // ask for the refusal first.
        const int voice = motor.play(volume, 0, SoundEffectLoop::noVoice, *kind);
        motor.stop(voice, *kind);
        return voice == SoundEffectLoop::noVoice;
    }

    Entity kind;
};

}

// The sound system reports to the boat that has the sound, so the sanitizers watch this test too.
TEST_F(MotorSoundTest, EndsWithItsBoatHoweverThatLeavesTheLevel)
{
    const std::pair<const char*, std::function<void(const Entity&)>> waysOut[] = {
        {"its life is over", [](const Entity& boat) { boat->setLifeLength(1); }},
        {"it is outside the level",
         [](const Entity& boat) { boat->setBodyTransform({9000, 0}, 0); }},
        {"it is destroyed", [](const Entity& boat) { boat->destroySelf(); }},
        {"it is eaten", [](const Entity& boat) { ball()->eatEntity(boat); }},
    };
    for (const auto& [reason, leave] : waysOut) {
        const Entity boat = pond.add(*kind, {}, 200);
        pond.step();
        // Shows that the motor had started, so that silence afterwards means it has ended.
        EXPECT_TRUE(isHeard());
        leave(boat);
        pond.step(1000);
        EXPECT_FALSE(isHeard()) << "it goes on although " << reason;
    }
}

TEST_F(MotorSoundTest, DoesNotEndWithAnotherBoat)
{
    const Entity boat = pond.add(*kind, {}, 200);
    pond.step();
    // The clone has the same loop sound, but its removal mustn't stop the voice that the first
    // boat holds.
    boat->cloneEntity()->removeSelf();
    EXPECT_TRUE(isHeard());
}

TEST_F(MotorSoundTest, IsQuieterInTheDistance)
{
    const Entity boat = pond.add(*kind, {}, 200);
    pond.step();
    boat->setBodyTransform({1000, 0}, 0); // it drives away
    pond.step(2);
    // The two bids enclose the volume: it is too loud to lose to 0.15, but not to 0.5.
    EXPECT_TRUE(isHeard(0.15f)) << "it is silent";
    EXPECT_FALSE(isHeard()) << "it is as loud as a near one";
}
