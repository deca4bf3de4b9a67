/*
 * Parses a recipe line into sound layers. readLayer adds a layer if the line starts with a wave,
 * then passes each property name to readProperty, which fills the last layer from the words that
 * follow. Curves and vowels share readPoints, which takes "seconds:value" words until one doesn't
 * fit. That word stays unread, so it becomes the next property name, or makes the line malformed
 * if it is none.
 */
#include "datamaker/LayerReader.h"

#include "datamaker/Lines.h"

#include <algorithm>
#include <iterator>

namespace datamaker {

namespace {

struct NamedWave {
    std::string_view name;
    Wave wave;
};

constexpr NamedWave waves[] = {
    {"sine", Wave::sine},     {"triangle", Wave::triangle}, {"saw", Wave::saw},
    {"square", Wave::square}, {"noise", Wave::noise},
};

struct NamedCurve {
    std::string_view name;
    // A pointer to a member, so one table serves whichever layer is being filled.
    Curve Layer::* curve;
};

constexpr NamedCurve curves[] = {
    {"loud", &Layer::loudness}, {"pitch", &Layer::pitch},   {"low", &Layer::lowPass},
    {"high", &Layer::highPass}, {"band", &Layer::bandPass},
};

// The frequency bands of a vowel, in Hz, and the loudness of each.
struct Vowel {
    char name;
    double frequency[3];
    double loudness[3];
};

constexpr Vowel vowels[] = {
    {'a', {800, 1250, 2700}, {1, 0.6, 0.25}}, {'e', {480, 1900, 2600}, {1, 0.5, 0.3}},
    {'i', {300, 2250, 3000}, {1, 0.4, 0.3}},  {'o', {450, 850, 2600}, {1, 0.55, 0.1}},
    {'u', {320, 700, 2400}, {1, 0.3, 0.06}},  {'m', {240, 900, 2200}, {0.5, 0.03, 0.01}}, // closed
};

// Reads consecutive "seconds:value" words. `add` returns false for a value that it does not accept.
template <class Add>
void readPoints(Words& words, Add add)
{
    for (; !words.atEnd(); words.next()) {
        const std::string_view word = words.peek();
        const std::size_t colon = word.find(':');
        const std::optional<double> seconds = toNumber(word.substr(0, colon));
        // The word is passed only once it is accepted, since the loop's words.next() is skipped by
        // this return. A word without a colon is refused even if it is a number.
        if (colon == std::string_view::npos || !seconds || !add(*seconds, word.substr(colon + 1)))
            return;
    }
}

// Reads points in time order, or one constant value. A frequency must be above 0.
bool readCurve(Words& words, Curve& curve, bool isFrequency)
{
    double constant = 0;
    if (words.readNumber(constant)) {
        curve = constant;
        return true;
    }

    // Points given for a property that was already set replace the old ones.
    curve = {};
    readPoints(words, [&](double seconds, std::string_view word) {
        const std::optional<double> value = toNumber(word);
        // An empty curve ends at 0, so a negative first time is refused. Equal times are accepted
        // and make the value jump.
        const bool fits = value && seconds >= curve.end() && (*value > 0 || !isFrequency);
        if (fits)
            curve.add({seconds, *value});
        return fits;
    });
    return !curve.isEmpty();
}

bool readVowels(Words& words, std::array<Formant, 3>& formants)
{
    readPoints(words, [&](double seconds, std::string_view word) {
        // The space stands for an empty word and matches no vowel.
        const auto vowel = std::ranges::find(vowels, word.empty() ? ' ' : word[0], &Vowel::name);
        if (word.size() != 1 || vowel == std::end(vowels) || seconds < formants[0].frequency.end())
            return false;
        // The word "0.5:a" adds 800, 1250 and 2700 Hz at 0.5 seconds. All three formants get their
        // points together, so checking the first one's end and emptiness is enough.
        for (std::size_t i = 0; i < formants.size(); ++i) {
            formants[i].frequency.add({seconds, vowel->frequency[i]});
            formants[i].loudness.add({seconds, vowel->loudness[i]});
        }
        return true;
    });
    return !formants[0].frequency.isEmpty();
}

bool readProperty(std::string_view name, Words& words, Layer& layer)
{
    const auto named = std::ranges::find(curves, name, &NamedCurve::name);
    // Of the curves in the table, loudness alone may have points of 0. The others are read as
    // frequencies.
    if (named != std::end(curves))
        return readCurve(words, layer.*named->curve, named->curve != &Layer::loudness);
    if (name == "sing")
        return readVowels(words, layer.vowel);
    if (name == "mouth")
        return words.readNumber(layer.mouth);
    if (name == "vibrato" || name == "tremolo") {
        Layer::Swing& swing = name == "vibrato" ? layer.vibrato : layer.tremolo;
        return words.readNumber(swing.rate) && words.readNumber(swing.depth);
    }
    if (name == "scatter")
        return words.readNumber(layer.scatter.count) && words.readNumber(layer.scatter.from) &&
               words.readNumber(layer.scatter.until);
    return false;
}

}

bool readLayer(Words& words, std::vector<Layer>& layers)
{
    // Only peeks, so that a first word which is no wave is still there to be read as a property
    // name.
    const auto wave = std::ranges::find(waves, words.peek(), &NamedWave::name);
    if (wave != std::end(waves)) {
        words.next();
        layers.push_back({.wave = wave->wave});
    }

    while (!words.atEnd()) {
        const std::string_view name = words.next();
        // A property before the first wave has no layer to go to. The check for emptiness must
        // come first, because back() needs a layer. A layer added above stays in the list even
        // when the line fails here.
        if (layers.empty() || !readProperty(name, words, layers.back()))
            return false;
    }
    return true;
}

}
