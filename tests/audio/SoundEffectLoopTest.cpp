#include "AudioTest.h"

#include "audio/SoundEffectLoop.h"

namespace {

// A motor that two creatures can have at once: it has two voices, 0 and 1. A creature asks in each update to
// play, with its volume, its place between left and right, and the voice that it has, and hears which one it
// has now. -1 is none.
class SoundEffectLoopTest : public AudioTest {
protected:
    SoundEffectLoopTest()
    {
        sounds.add("motor.wav", 1);
        loop.loadSamples();
    }

    SoundEffectLoop loop{"motor", 2, 1};
    Creature a, b, c;
};

TEST_F(SoundEffectLoopTest, ALouderCreatureTakesTheQuietestVoice)
{
    EXPECT_EQ(loop.play(0.5f, 0, -1, a), 0);
    EXPECT_EQ(loop.play(0.3f, 0, -1, b), 1);
    EXPECT_EQ(loop.play(0.3f, 0, -1, c), -1) << "it took a voice without being louder";
    EXPECT_EQ(loop.play(0.4f, 0, -1, c), 1);
    EXPECT_EQ(b.stoppedLoops, 0);

    EXPECT_EQ(loop.play(0.3f, 0, 1, b), -1);
    EXPECT_EQ(loop.play(0.45f, 0, 1, b), 1) << "it can't take its voice back";
    EXPECT_EQ(loop.play(0.2f, 0, 0, a), 0) << "it lost its voice when it became quieter";
    EXPECT_EQ(loop.play(0.3f, 0, -1, c), 0);
}

// A missing file plays 0.1 s of silence once, whose end shows when the voice began.
TEST_F(SoundEffectLoopTest, AVoiceThatIsTakenOverGoesOn)
{
    SoundEffectLoop silence("missing", 1, 1);
    silence.loadSamples();
    ASSERT_EQ(silence.play(0.3f, 0, -1, a), 0);
    engine.audio().advance(0.06);
    ASSERT_EQ(silence.play(0.5f, 0, -1, b), 0);
    engine.audio().advance(0.06);
    EXPECT_EQ(silence.play(0.3f, 0, -1, c), 0) << "the voice began anew when it was taken over";
}

TEST_F(SoundEffectLoopTest, ALoopGoesOnWhenItsFileEnds)
{
    ASSERT_EQ(loop.play(0.5f, 0, -1, a), 0);
    engine.audio().advance(1.5); // longer than its file
    EXPECT_EQ(loop.play(0.5f, 0, -1, b), 1) << "the first voice is silent, and free again";
}

TEST_F(SoundEffectLoopTest, OnlyTheHolderEndsAVoice)
{
    ASSERT_EQ(loop.play(0.5f, 0, -1, a), 0);
    EXPECT_EQ(loop.play(0.05f, 0, 0, b), -1); // who is too quiet loses the voice
    loop.stop(0, b);
    EXPECT_EQ(a.stoppedLoops, 0);
    EXPECT_EQ(loop.play(0.5f, 0, -1, b), 1) << "somebody else has ended the first voice";

    EXPECT_EQ(loop.play(0.05f, 0, 0, a), -1);
    EXPECT_EQ(a.stoppedLoops, 1);
    loop.stop(0, a);
    EXPECT_EQ(a.stoppedLoops, 1);
    EXPECT_EQ(loop.play(0.5f, 0, -1, c), 0) << "the voice isn't free after its holder has ended it";

    loop.stopAllSamples();
    EXPECT_EQ(a.stoppedLoops + b.stoppedLoops + c.stoppedLoops, 3)
        << "b or c isn't told that its voice was stopped";
}

// A safeguard: a creature only names a voice that it got from the loop, or none.
TEST_F(SoundEffectLoopTest, AVoiceThatDoesNotExistCountsAsNone)
{
    EXPECT_EQ(loop.play(0.05f, 0, 99, a), SoundEffectLoop::noVoice); // too quiet to get one
    loop.stop(99, a);
    loop.stop(-1, a);
    EXPECT_EQ(loop.play(0.5f, 0, 99, a), 0);
}

TEST_F(SoundEffectLoopTest, ALoopThatHasNoVoicesOrIsNotLoadedPlaysNothing)
{
    SoundEffectLoop empty("motor", 0, 1);
    empty.loadSamples();
    EXPECT_EQ(empty.play(1, 0, -1, a), -1);
    SoundEffectLoop notLoaded("motor", 1, 1);
    EXPECT_EQ(notLoaded.play(1, 0, -1, a), -1);
}

}
