/*
 * Renders layers of sound into samples. For each layer an oscillator makes the wave, which runs
 * through the low, high and band filters and the vowel filters as far as the layer uses them, is
 * scaled by the loudness and is added to the samples made so far. Curves are evaluated once per
 * block of 16 samples; within a block the pitch and filters stand still while the loudness moves
 * in a straight line. play() starts a layer once or scatters it, and playLoop() cuts a seamless
 * piece out of what play() returns.
 */
#include "datamaker/Synth.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <random>

namespace datamaker {

namespace {

constexpr int stride = 16; // samples between two evaluations of the curves
// 19845 Hz, below half the sample rate, where the tangent in Filter::tune() would run to infinity.
constexpr double highest = 0.45 * sampleRate;

// A two-pole filter that stays stable however fast its cutoff moves.
class Filter {
public:
    // A higher resonance means less damping and a narrower band. It must not be 0.
    explicit Filter(double resonance) : damping(1 / resonance) {}

    // Changes the coefficients but keeps the state, so the cutoff can move while a sound runs.
    // Before the first call the coefficients are 0, and split() lets nothing through its low and
    // band outputs.
    void tune(double frequency)
    {
        const double g =
            std::tan(std::numbers::pi * std::clamp(frequency, 5.0, highest) / sampleRate);
        a1 = 1 / (1 + g * (g + damping));
        a2 = g * a1;
        a3 = g * a2;
    }

    struct Bands {
        double low, band, high;
    };

    // Advances the filter by one sample, so call it once per sample. The three outputs add up to
    // the input. The damping factor keeps the band's peak at 1 whatever the resonance.
    Bands split(double in)
    {
        const double v3 = in - state2;
        const double v1 = a1 * state1 + a2 * v3;
        const double v2 = state2 + a2 * state1 + a3 * v3;
        state1 = 2 * v1 - state1;
        state2 = 2 * v2 - state2;
        return {v2, damping * v1, in - damping * v1 - v2};
    }

private:
    double damping;
    double a1 = 0, a2 = 0, a3 = 0;
    double state1 = 0, state2 = 0;
};

// Smooths the jump of a saw or square wave, which would otherwise cause aliasing.
double roundedJump(double phase, double step)
{
    // Just behind the jump the correction runs from -1 to 0, just before it from 0 to 1. With a
    // step of 0.01, a saw at phase 0.995 falls from 0.99 to 0.74, and at 0.005 it rises from -0.99
    // to -0.74, so the jump is spread over two steps.
    if (phase < step) {
        const double t = phase / step;
        return t + t - t * t - 1;
    }
    if (phase > 1 - step) {
        const double t = (phase - 1) / step;
        return t * t + t + t + 1;
    }
    return 0;
}

class Oscillator {
public:
    Oscillator(Wave wave, std::uint32_t seed) : wave(wave), random(seed) {}

    // `step` is the share of a period that passes per sample, the frequency divided by the sample
    // rate. Noise ignores it.
    double next(double step)
    {
        phase += step;
        phase -= std::floor(phase);

        switch (wave) {
        case Wave::sine:
            return std::sin(2 * std::numbers::pi * phase);
        case Wave::triangle:
            return 4 * std::abs(phase - 0.5) - 1;
        case Wave::saw:
            return 2 * phase - 1 - roundedJump(phase, step);
        case Wave::square: {
            // The square also jumps down in mid-period. Shifting the phase by half a period puts
            // that jump at 0, where roundedJump() expects it.
            const double half = phase < 0.5 ? phase + 0.5 : phase - 0.5;
            return (phase < 0.5 ? 1 : -1) + roundedJump(phase, step) - roundedJump(half, step);
        }
        case Wave::noise:
            break;
        }
        return static_cast<double>(random()) / static_cast<double>(std::minstd_rand::max()) * 2 - 1;
    }

private:
    Wave wave;
    double phase = 0;
    std::minstd_rand random;
};

// Feeds the same input to three band filters side by side and adds their outputs, each weighted by
// its own loudness curve. It refers to the layer's vowel without copying it, so the layer must
// outlive it.
class Throat {
public:
    Throat(const std::array<Formant, 3>& vowel, double size) : vowel(vowel), size(size) {}

    void tune(double seconds)
    {
        for (std::size_t i = 0; i < vowel.size(); ++i) {
            // A size of 0.5 doubles the three frequencies.
            bands[i].tune(vowel[i].frequency.frequencyAt(seconds) / size);
            loudness[i] = vowel[i].loudness.at(seconds);
        }
    }

    double sing(double in)
    {
        double out = 0;
        for (std::size_t i = 0; i < vowel.size(); ++i)
            out += loudness[i] * bands[i].split(in).band;
        return out * 4; // makes up for the loudness that the narrow bands remove
    }

private:
    const std::array<Formant, 3>& vowel;
    double size;
    std::array<Filter, 3> bands{Filter(6), Filter(9), Filter(10)};
    std::array<double, 3> loudness{};
};

// Turns perceived loudness into amplitude by squaring: 0.5 becomes 0.25. The tremolo only lowers
// the loudness, starting from no reduction; a depth of 1 reaches silence in mid-swing.
double heightAt(const Layer& layer, double seconds)
{
    const double tremolo =
        0.5 - 0.5 * std::cos(2 * std::numbers::pi * layer.tremolo.rate * seconds);
    return std::pow(layer.loudness.at(seconds) * (1 - layer.tremolo.depth * tremolo), 2);
}

double pitchAt(const Layer& layer, double seconds)
{
    const double swing = std::sin(2 * std::numbers::pi * layer.vibrato.rate * seconds);
    // The vibrato grows to its full depth over the first quarter of a second.
    const double depth = layer.vibrato.depth * std::min(1.0, 4 * seconds); // starts without vibrato
    return layer.pitch.frequencyAt(seconds) * (1 + depth * swing);
}

// Renders the layer once and adds it, starting at sample `begin`.
void addTo(Samples& out, std::size_t begin, const Layer& layer, double pitch, double loudness,
           std::uint32_t seed)
{
    Oscillator oscillator(layer.wave, seed);
    Filter low(0.7), high(0.7), band(2.5);
    Throat throat(layer.vowel, layer.mouth);
    // The first formant alone decides whether the layer has a vowel.
    const bool speaks = !layer.vowel[0].frequency.isEmpty();
    double height = loudness * heightAt(layer, 0);

    for (std::size_t i = begin; i < out.size(); i += stride) {
        const double seconds = static_cast<double>(i - begin) / sampleRate;
        // Silence alone does not end the layer, since the curve may rise again; its last point
        // must have passed too.
        if (height == 0 && seconds > layer.loudness.end())
            return;

        const double after = seconds + static_cast<double>(stride) / sampleRate;
        const double newHeight = loudness * heightAt(layer, after);
        // Moving the height a little with each sample avoids the clicks that a jump every 16
        // samples would cause.
        const double heightStep = (newHeight - height) / stride;
        const double step = std::min(pitch * pitchAt(layer, seconds), highest) / sampleRate;
        if (!layer.lowPass.isEmpty())
            low.tune(layer.lowPass.frequencyAt(seconds));
        if (!layer.highPass.isEmpty())
            high.tune(layer.highPass.frequencyAt(seconds));
        if (!layer.bandPass.isEmpty())
            band.tune(layer.bandPass.frequencyAt(seconds));
        if (speaks)
            throat.tune(seconds);

        // The last block may be shorter than the stride.
        const std::size_t end = std::min(i + stride, out.size());
        for (std::size_t j = i; j < end; ++j, height += heightStep) {
            double value = oscillator.next(step);
            if (!layer.lowPass.isEmpty())
                value = low.split(value).low;
            if (!layer.highPass.isEmpty())
                value = high.split(value).high;
            if (!layer.bandPass.isEmpty())
                value = band.split(value).band;
            if (speaks)
                value = throat.sing(value);
            out[j] += static_cast<float>(height * value);
        }
        // Takes the exact value, so that rounding errors of the small steps don't pile up.
        height = newHeight;
    }
}

}

Samples play(const std::vector<Layer>& layers, double seconds, double pitch, std::uint32_t seed)
{
    Samples samples(static_cast<std::size_t>(std::lround(seconds * sampleRate)));
    std::minstd_rand random(seed);

    for (const Layer& layer : layers) {
        // A layer that sounds once starts at 0 and ignores the scatter's two moments.
        if (layer.scatter.count == 1) {
            addTo(samples, 0, layer, pitch, 1, random());
            continue;
        }

        const auto [count, from, until] = layer.scatter;
        // Half an octave down or up, which multiplies the pitch by about 0.71 to 1.41.
        std::uniform_real_distribution<double> octaves(-0.5, 0.5);
        std::uniform_real_distribution<double> evenness(0.5, 1);
        for (int i = 0; i < count; ++i) {
            const double way = std::generate_canonical<double, 32>(random);
            // From 0.2 to 1 second, a `way` of 0.5 gives 0.6 seconds, sample 26460. The loudness
            // is then scaled by 1 - 0.8 * 0.5 = 0.6.
            const auto begin = static_cast<std::size_t>((from + (until - from) * way) * sampleRate);
            const double loudness = evenness(random) * (1 - 0.8 * way); // later ones are quieter
            // Drawn ahead of the call: two draws among its arguments would have no fixed order,
            // and the same seed could give another sound.
            const auto partSeed = static_cast<std::uint32_t>(random());
            addTo(samples, begin, layer, pitch * std::exp2(octaves(random)), loudness, partSeed);
        }
    }
    return samples;
}

Samples playLoop(const std::vector<Layer>& layers, double seconds, std::uint32_t seed)
{
    constexpr double settling = 0.5; // seconds that filters and vibrato need to become steady
    constexpr auto begin = static_cast<std::size_t>(settling * sampleRate);
    Samples loop(static_cast<std::size_t>(std::lround(seconds * sampleRate)));
    const std::size_t overlap = loop.size() / 8;

    for (const Layer& layer : layers) {
        // Layers are rendered one by one because the fade depends on the wave, and each gets its
        // own seed. A loop of 2 seconds renders 3 seconds, 132300 samples; the furthest one needed
        // is at 22050 + 88200 + 11025 = 121275.
        const Samples played = play({layer}, settling + 1.25 * seconds, 1, seed++);
        // The sound that follows the end is faded out over the beginning. The amplitudes of two
        // pieces of one tone add up, but of two pieces of noise only the powers do. To keep the
        // loudness level, each kind therefore needs its own fade.
        const double exponent = layer.wave == Wave::noise ? 0.5 : 1;
        for (std::size_t i = 0; i < overlap; ++i) {
            const double way = static_cast<double>(i) / static_cast<double>(overlap);
            // At i = 0 only the later piece is heard. It directly follows the loop's last sample,
            // so the repetition has no seam.
            loop[i] +=
                static_cast<float>(played[begin + i] * std::pow(way, exponent) +
                                   played[begin + loop.size() + i] * std::pow(1 - way, exponent));
        }
        for (std::size_t i = overlap; i < loop.size(); ++i)
            loop[i] += played[begin + i];
    }
    return loop;
}

void smoothEnds(Samples& samples, double secondsIn, double secondsOut)
{
    const auto fade = [&](double seconds, auto sampleAt) {
        // A short sound limits the fade to its own length. With a count of 0 nothing is divided.
        const auto count = std::min(static_cast<std::size_t>(seconds * sampleRate), samples.size());
        for (std::size_t i = 0; i < count; ++i)
            sampleAt(i) *= static_cast<float>(i) / static_cast<float>(count);
    };
    fade(secondsIn, [&](std::size_t i) -> float& { return samples[i]; });
    // Counts from the end backwards, so the very last sample becomes 0, as the first does above.
    fade(secondsOut, [&](std::size_t i) -> float& { return samples[samples.size() - 1 - i]; });
}

}
