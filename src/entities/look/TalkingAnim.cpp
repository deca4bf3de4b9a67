/*
 * Turns voice samples into a list of timed mouth openings. A sample that starts is looked up by
 * name, and its openings are appended to those already pending, so the schedules of several
 * samples can overlap. Each update drops the openings that are over and counts down the delays of
 * the rest. The mouth is open while at least one delay has run out. Delays are relative to the
 * moment of adding, which is why a sample has to be announced as it starts.
 */
#include "entities/look/TalkingAnim.h"

#include "audio/SoundSample.h"
#include "core/time/Timer.h"

#include <algorithm>
#include <string_view>

namespace {

// An opening is a delay from the start of the sample and a duration. The second one of
// "gooyummy1", {0.335, 0.17}, starts at 0.335 seconds and ends at about 0.505; the first ended at
// 0.25, so the mouth closes in between.
struct LipSync {
    std::string_view sample;
    std::vector<MouthOpening> openings;
};

// When each voice sample opens the mouth, and for how long.
// clang-format off
const LipSync lipSyncs[] = {
    {"dolphinsqueal1", {{0, 0.15}}},
    {"dolphinsqueal2", {{0, 0.72}}},
    {"dolphinsqueal3", {{0, 0.25}}},
    {"dolphindie1", {{0, 0.25}}},
    {"dolphinlaugh1", {{0, 0.05}, {0.11, 0.05}, {0.25, 0.05}, {0.37, 0.05}, {0.535, 0.05},
                       {0.635, 0.05}, {0.725, 0.05}, {0.813, 0.05}, {0.9, 0.05}, {0.99, 0.05},
                       {1.077, 0.05}, {1.167, 0.05}, {1.256, 0.05}, {1.343, 0.05}}},
    {"dolphinlaugh2", {{0.02, 0.05}, {0.112, 0.05}, {0.2, 0.05}, {0.293, 0.05}, {0.38, 0.05},
                       {0.47, 0.07}}},
    {"dolphinlaugh3", {{0, 0.085}, {0.112, 0.057}, {0.187, 0.07}, {0.276, 0.062}, {0.358, 0.077},
                       {0.458, 0.045}, {0.534, 0.058}}},
    {"goodie1", {{0, 0.23}}},
    {"goodie2", {{0, 0.25}}},
    {"gooyummy1", {{0, 0.25}, {0.335, 0.17}}},
    {"gooyummy2", {{0.024, 0.263}, {0.374, 0.125}}},
    {"gooyumyum1", {{0.038, 0.183}, {0.441, 0.251}}},
    {"gooyumyum2", {{0.029, 0.269}, {0.559, 0.239}}},
    {"goohmm1", {{0, 0.65}}},
    {"goohmm2", {{0, 0.944}}},
    {"oompah1", {{0, 0.12}, {0.319, 0.417}}},
    {"oompah2", {{0, 0.2}, {0.316, 0.382}}},
    {"goohurt1a", {{0, 0.12}}},
    {"goohurt1b", {{0, 0.153}}},
    {"goohurt2a", {{0, 0.16}}},
    {"goohurt2b", {{0.01, 0.2}}},
    {"sharkyumyum7", {{0, 0.18}, {0.264, 0.235}}},
    {"sharkyumyum8", {{0.031, 0.45}}},
    {"sharkyumyum9", {{0, 0.225}}},
    {"sharkyumyum12", {{0.107, 0.15}, {0.386, 0.21}}},
    {"sharkyumyum13", {{0.127, 0.282}, {0.654, 0.248}}},
    {"sharkyumyum14", {{0, 0.191}, {0.257, 0.141}}},
    {"sharkdamage4", {{0.037, 0.214}}},
    {"sharkdamage5", {{0.019, 0.194}}},
    {"sharkdamage6", {{0, 0.28}}},
    {"sharkdamage7", {{0, 0.15}}},
    {"sharkdamage8", {{0.08, 0.19}}},
    {"sharkdamage9", {{0.05, 0.182}}},
    {"sharkdamage10", {{0.057, 0.238}}},
    {"sharkdie2", {{0, 0.4}}},
    {"sharkoompah2", {{0, 0.07}, {0.15, 0.24}}},
    {"sharkoompah3", {{0, 0.13}, {0.176, 0.424}}},
    {"sharkoompah6", {{0, 0.145}, {0.174, 0.286}}},
    {"sharkoompah7", {{0, 0.13}, {0.18, 0.286}}},
};
// clang-format on

constexpr MouthOpening openingOfOtherSamples = {0, 0.2};

}

void TalkingAnim::animateSoundSample(const SoundSample* sample)
{
    if (!sample)
        return;

    // Names must match exactly; a sample that isn't in the table still moves the mouth, with one
    // opening of 0.2 seconds that starts at once.
    const auto known = std::ranges::find(lipSyncs, sample->getName(), &LipSync::sample);
    if (known == std::end(lipSyncs))
        openings.push_back(openingOfOtherSamples);
    else
        openings.insert(openings.end(), known->openings.begin(), known->openings.end());
}

// An opening that had to wait lasts for one update at least, however short it is.
void TalkingAnim::update()
{
    // The delay goes on falling below 0, so delay + duration is the time left. With a step of 0.1,
    // an opening of {0.05, 0.02} is kept by the first update because its delay is still positive,
    // and then has a delay of -0.05, which counts as open. The second update removes it.
    std::erase_if(openings, [](const MouthOpening& opening) {
        return opening.delay <= 0 && opening.delay - BGUI::Timer::dt + opening.duration <= 0;
    });
    // Counting down after the removal is what gives a waiting opening its one update of open
    // mouth.
    for (MouthOpening& opening : openings)
        opening.delay -= BGUI::Timer::dt;
}

bool TalkingAnim::isMouthOpen() const
{
    return std::ranges::any_of(openings,
                               [](const MouthOpening& opening) { return opening.delay <= 0; });
}
