/*
 * Plays a one-shot sound on one of several variants. Samples are added first and then loaded,
 * either directly or once the effect is marked as needed; until then play refuses. A request
 * passes three stages: it is dropped if too quiet or a repeat, else it gets an idle variant, else
 * it may take over the quietest one.
 */
#include "audio/SoundEffect.h"

#include "core/math/RandomNumbers.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr float quietestAudible = 0.05f; // quieter sounds are inaudible
constexpr float sameLoudness = 0.1f;

}

SoundEffect::SoundEffect(const std::string& file, int count)
{
    for (int i = 0; i < count; ++i)
        addSample(file, 1);
}

void SoundEffect::addSample(const std::string& file, float fileVolume)
{
    variants.emplace_back(file, fileVolume);
}

bool SoundEffect::usesFile(const std::string& file) const
{
    return std::ranges::find(variants, file, &SoundSample::getName) != variants.end();
}

bool SoundEffect::setNeeded(bool yes)
{
    return std::exchange(needed, yes) != yes;
}

void SoundEffect::loadSamples()
{
    for (SoundSample& variant : variants)
        variant.load();
    loaded = true;
}

void SoundEffect::loadIfNeeded()
{
    if (needed && !loaded)
        loadSamples();
}

SoundSample* SoundEffect::play(float volume, float pan)
{
    if (volume < quietestAudible || variants.empty() || !loaded)
        return nullptr;

    // With the default of 0.1 seconds, a request at volume 0.5 is dropped while a variant at 0.45
    // has run for 0.05 seconds. A request at 0.7 would pass, as it differs by more than 0.1.
    const auto isRepeated = [&](const SoundSample& variant) {
        return variant.isPlaying() && variant.getTime() < minTimeApart &&
               std::abs(variant.getEffectiveVolume() - volume) < sameLoudness;
    };
    if (std::ranges::any_of(variants, isRepeated))
        return nullptr;

    const auto play = [&](SoundSample& variant) {
        variant.play(volume, pan);
        return &variant;
    };

    const int count = static_cast<int>(variants.size());
    // The random start varies the sound, and the wrap-around still tries each variant once: with
    // three variants and a start at 2 the order is 2, 0, 1.
    const int first = BGUI::randomInt(0, count);
    for (int i = 0; i < count; ++i) {
        SoundSample& variant = variants[(first + i) % count];
        if (!variant.isPlaying())
            return play(variant);
    }

    // Every variant is busy here, and there is at least one, since an empty list returned early.
    // An equally loud request is dropped.
    SoundSample& quietestVariant = *std::ranges::min_element(
        variants, {}, [](const SoundSample& variant) { return variant.getEffectiveVolume(); });
    return volume > quietestVariant.getEffectiveVolume() ? play(quietestVariant) : nullptr;
}

void SoundEffect::playSpecificSample(int index, float volume, float pan)
{
    // Skips the checks for loudness, repeats and loading that play makes; a bad index is ignored.
    if (index >= 0 && index < static_cast<int>(variants.size()))
        variants[index].play(volume, pan);
}

bool SoundEffect::isPlaying() const
{
    return std::ranges::any_of(variants, &SoundSample::isPlaying);
}

void SoundEffect::stopAllSamples()
{
    for (SoundSample& variant : variants)
        variant.stop();
}
