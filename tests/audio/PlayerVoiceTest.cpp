/*
 * Checks which sounds of a creature go on when it is eaten, hurt, victorious or fed in quick
 * succession, and what its mouth shows. The fixture adds the effect files, then gives the voice
 * its sounds and ties it to a Creature, whose volume and animateSoundSample() it uses. Tests read
 * the outcome in two ways: playing() asks the SoundEffectSystem by name, and shark.mouth collects
 * the names of the samples that were started. The last test drives EntityYumYumSound, which
 * decides by itself when a meal is worth a sound.
 */
#include "AudioTest.h"

#include "audio/EntityYumYumSound.h"
#include "core/time/Timer.h"

#include <set>

namespace {

class PlayerVoiceTest : public AudioTest {
protected:
    PlayerVoiceTest()
    {
        for (const char* name : {"goodie2", "goohurt2", "goovictory2", "gooyumyum2"})
            sounds.addEffect(name);
        voice.setSharkSounds(shark);
        shark.voice = &voice;
    }

    // The names come in the order of this list, not in that of their start, and each is followed
    // by a space. Expected texts must do the same: victory and then eaten gives "goodie2
    // goovictory2 ".
    static std::string playing()
    {
        std::string names;
        for (const char* name : {"goodie2", "goohurt2", "goovictory2", "gooyumyum2"}) {
            const SoundEffect* effect = SoundEffectSystem::instance().getSoundEffect(name);
            if (effect && effect->isPlaying())
                names += std::string(name) + " ";
        }
        return names;
    }

    // The calls capture the fixture, so they speak with whatever sounds its voice has at that
    // moment, also after a test has given it those of another player.
    struct Occasion {
        const char* name;
        std::string word; // in the name of its sound
        std::function<void()> speak;
    };

    Creature shark;
    EntityGooSounds voice;
    const Occasion eaten = {"eaten", "die", [this] { voice.playEatenSound(); }};
    const Occasion hurt = {"hurt", "hurt", [this] { voice.playDamageSound(); }};
    const Occasion victory = {"victorious", "victory", [this] { voice.playVictorySound(); }};
    const Occasion yumYum = {"enjoying a meal", "yumyum", [this] { voice.playYumYumSound(false); }};
};

// The four sounds of one creature. "goodie2" is its cry when it is eaten.
TEST_F(PlayerVoiceTest, TheVoicesDoNotTalkOverEachOther)
{
    // A second sound can replace the first (hurt, then eaten), be dropped (eaten, then hurt) or
    // join it (victory, then hurt). The order matters: hurt is cut off by a victory, but plays
    // along with one that came before.
    const struct {
        const Occasion &first, &second;
        const char* playing;
    } cases[] = {
        {hurt, eaten, "goodie2 "},
        {yumYum, eaten, "goodie2 "},
        {victory, eaten, "goodie2 goovictory2 "},
        {eaten, hurt, "goodie2 "},
        {yumYum, hurt, "goohurt2 "},
        {victory, hurt, "goohurt2 goovictory2 "},
        {hurt, victory, "goovictory2 "},
        {yumYum, victory, "goovictory2 "},
        {eaten, yumYum, "goodie2 "},
        {victory, yumYum, "goovictory2 "},
        {hurt, yumYum, "gooyumyum2 "},
    };
    for (const auto& c : cases) {
        c.first.speak();
        c.second.speak();
        EXPECT_EQ(playing(), c.playing) << "first " << c.first.name << ", then " << c.second.name;
        SoundEffectSystem::instance().stopAllSounds();
    }
}

TEST_F(PlayerVoiceTest, TheMouthMovesToWhatIsHeard)
{
    voice.playDamageSound();
    voice.playDamageSound(); // still playing
    shark.volume = 0;
    voice.playEatenSound(); // too far away
    // The volume is still 0 here, and yet this one is heard: unlike the cry, the victory sound
    // doesn't depend on how far away the creature is.
    voice.playVictorySound();
    EXPECT_EQ(shark.mouth, "goohurt2 goovictory2 ");

    EntityGooSounds unknown;
    unknown.playEatenSound();
    unknown.setDolphinSounds(shark); // the table has none of them
    unknown.playVictorySound();
    unknown.playYumYumSound(true);
    EXPECT_EQ(shark.mouth, "goohurt2 goovictory2 ");
}

TEST_F(PlayerVoiceTest, EachPlayerHasASoundOfItsOwnForEachOccasion)
{
    for (const char* name : {"goodie1", "goohurt1", "goovictory1", "gooyumyum1", "dolphindie",
                             "dolphinhurt", "dolphinvictory", "dolphinyumyum"})
        sounds.addEffect(name);
    SoundEffectSystem::deleteInstance(); // the next one knows them

    const std::pair<const char*, void (EntityGooSounds::*)(SoundingEntity&)> players[] = {
        {"shark", &EntityGooSounds::setSharkSounds},
        {"goldfish", &EntityGooSounds::setGoldfishSounds},
        {"dolphin", &EntityGooSounds::setDolphinSounds},
    };
    std::set<std::string> heard;
    for (const auto& [player, setSounds] : players) {
        (voice.*setSounds)(shark);
        for (const Occasion* occasion : {&hurt, &eaten, &yumYum, &victory}) {
            // Without this, an earlier occasion could silence the next one: the sound of a meal is
            // dropped while the cry of being eaten plays.
            SoundEffectSystem::instance().stopAllSounds();
            shark.mouth.clear();
            occasion->speak();
            EXPECT_TRUE(shark.mouth.find(occasion->word) != shark.mouth.npos)
                << "the " << player << " says \"" << shark.mouth << "\" when " << occasion->name;
            EXPECT_TRUE(heard.insert(shark.mouth).second)
                << "the " << player << " sounds like somebody else when " << occasion->name;
        }
    }
}

TEST_F(PlayerVoiceTest, ABurstOfEatingIsEnjoyedAloud)
{
    EntityYumYumSound enjoyment;
    Creature prey;
    const auto eat = [&](double area) {
        prey.area = area;
        enjoyment.notifyEntityEaten(shark, prey);
    };
    // Moves only the enjoyment on, not the game clock; 5 s are 500 updates of 0.01 s. It then
    // stops the sounds, so that none holds back the next, and empties the mouth, so that each
    // result covers its own span.
    const auto update = [&](double seconds) {
        for (int step = 0; step < seconds / BGUI::Timer::dt; ++step)
            enjoyment.update(shark);
        SoundEffectSystem::instance().stopAllSounds();
        return std::exchange(shark.mouth, {});
    };

    eat(50);
    EXPECT_EQ(update(0.01), "") << "it enjoys too small a meal";
    eat(1000);
    EXPECT_EQ(update(0.01), "gooyumyum2 ");
    eat(1000);
    EXPECT_EQ(update(5), "") << "it enjoys a meal too soon after the last";
    EXPECT_EQ(update(15), "") << "it enjoys a meal that it has long digested";

    // A dead eater is silent, but its meal isn't lost: the first update after it is alive again
    // plays the sound.
    shark.dead = true;
    eat(1000);
    EXPECT_EQ(update(0.01), "");
    shark.dead = false;
    EXPECT_EQ(update(0.01), "gooyumyum2 ");
}

}
