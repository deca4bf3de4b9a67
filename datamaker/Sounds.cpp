/*
 * Turns the text recipes of sound effects into WAV files and the XML list that names them. All
 * recipe files are read first, by one reader, so that a name used twice is noticed across files as
 * well. Then each effect is rendered through play() or playLoop(), levelled and written, while its
 * XML is gathered in a stream that is saved last. A line that can't be understood is reported, and
 * reading goes on with the next one.
 */
#include "datamaker/LayerReader.h"
#include "datamaker/Lines.h"
#include "datamaker/Makers.h"
#include "datamaker/Output.h"
#include "datamaker/Problems.h"
#include "datamaker/SoundWriter.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <set>
#include <sstream>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

constexpr double highestPeak = 0.63; // several sounds and the music must fit into full scale
// The pitch is multiplied once per take: 1, 1.1, 1.21 and so on.
constexpr double pitchOfNextTake = 1.1;
constexpr int voicesOfLoop = 2; // how many owners of a loop are heard at once

// The files made from one recipe. Each take uses other random numbers and is higher than the one before.
struct Sound {
    // Each name serves as the WAV file's name without its ending, as the name in the XML and as
    // the source of the random seed.
    std::vector<std::string> takes;
    double seconds = 0;
    double volume = 1;
    std::vector<Layer> layers;
};

// A line of "soundeffects.xml". The sounds that a source file lists before its first effect are kept
// in an effect without a name, which gets no line.
struct Effect {
    std::string name;
    bool isLoop = false; // then it has one sound with one take
    bool alwaysNeeded = false;
    double secondsApart = 0.1;
    std::vector<Sound> sounds;
};

// Collects the effects line by line. "effect" and "loop" open a new entry, "sound" adds to the
// last entry, and other lines are tried as a layer of the last sound, so the order of lines
// carries the structure.
class EffectReader {
public:
    explicit EffectReader(Problems& problems) : problems(problems) {}

    void read(const fs::path& file)
    {
        // This nameless effect takes the sounds before the file's first effect. It also keeps them
        // from joining the last effect of the file read before, and ensures that effects.back()
        // exists.
        effects.emplace_back();
        for (const Line& line : readLines(file, problems)) {
            Words words(line);
            if (!read(words, line))
                problems.add(line.place, words.notUnderstood());
        }
    }

    std::vector<Effect> effects;

private:
    bool read(Words& words, const Line& line)
    {
        if (words.take("effect"))
            return readEffect(words, line);
        if (words.take("loop"))
            return readLoop(words, line);
        // A loop refuses further sounds because makeLoop() renders just the first one.
        if (words.take("sound"))
            return !effects.back().isLoop && readSound(words, line);
        return readLayerOfSound(words);
    }

    // effect NAME [always] [apart SECONDS]
    bool readEffect(Words& words, const Line& line)
    {
        if (words.atEnd())
            return false;

        Effect& effect = effects.emplace_back();
        effect.name = words.next();
        take("effect " + effect.name, line);
        while (!words.atEnd()) {
            const std::string_view property = words.next();
            if (property == "always")
                effect.alwaysNeeded = true;
            else if (property != "apart" || !words.readNumber(effect.secondsApart))
                return false;
        }
        return true;
    }

    // loop NAME length SECONDS [volume VOLUME]
    bool readLoop(Words& words, const Line& line)
    {
        Effect& loop = effects.emplace_back();
        loop.name = words.next();
        loop.isLoop = true;
        Sound& sound = loop.sounds.emplace_back();
        // The name goes into the same set as the takes of ordinary sounds, because both become
        // files in one folder: a loop "rain" collides with a take called "rain_loop".
        take("sound " + sound.takes.emplace_back(loop.name + "_loop"), line);
        return readLengthAndVolume(words, sound);
    }

    // sound TAKE... length SECONDS [volume VOLUME]
    bool readSound(Words& words, const Line& line)
    {
        Sound& sound = effects.back().sounds.emplace_back();
        // The word "length" ends the list of names, so no take can be called that.
        while (!words.atEnd() && words.peek() != "length") {
            sound.takes.emplace_back(words.next());
            take("sound " + sound.takes.back(), line);
        }
        return !sound.takes.empty() && readLengthAndVolume(words, sound);
    }

    static bool readLengthAndVolume(Words& words, Sound& sound)
    {
        // The length is required and must be above 0; the volume may be missing and then stays 1.
        return words.take("length") && words.readNumber(sound.seconds) && sound.seconds > 0 &&
               (words.atEnd() || (words.next() == "volume" && words.readNumber(sound.volume)));
    }

    bool readLayerOfSound(Words& words)
    {
        // There is no sound yet right after an "effect" line or at the start of a file, so a layer
        // there is refused. A loop brings its sound along and can take layers at once.
        std::vector<Sound>& sounds = effects.back().sounds;
        return !sounds.empty() && readLayer(words, sounds.back().layers);
    }

    // The prefix in `name` keeps effects and sounds apart, so an effect may share its name with a
    // take. A duplicate is reported but stays in the list.
    void take(const std::string& name, const Line& line)
    {
        if (!taken.insert(name).second)
            problems.add(line.place, "there is another " + name + ": rename or remove one of them");
    }

    Problems& problems;
    std::set<std::string> taken;
};

// Makes the takes of a sound equally loud, which equal peaks would not: one sharp crack would leave
// the rest of its take quiet. The highest peak of all then reaches `highestPeak`.
void level(std::vector<Samples>& takes)
{
    // The root of the summed squares, not divided by the length. This compares fairly because the
    // takes of one sound all have the same length.
    const auto loudnessOf = [](const Samples& take) {
        return std::sqrt(std::inner_product(take.begin(), take.end(), take.begin(), 0.0));
    };
    double highest = 0;
    for (Samples& take : takes) {
        const double loudness = loudnessOf(take);
        for (float& sample : take) {
            // A silent take is divided by 1, since its loudness of 0 would turn the samples into
            // NaN.
            sample /= static_cast<float>(loudness > 0 ? loudness : 1);
            highest = std::max<double>(highest, std::abs(sample));
        }
    }
    // Two takes with peaks of 1 and loudnesses of 2 and 4 now peak at 0.5 and 0.25. Both are
    // multiplied by 0.63 / 0.5 = 1.26 and end at 0.63 and 0.315, still equally loud.
    if (highest > 0)
        for (Samples& take : takes)
            for (float& sample : take)
                sample *= static_cast<float>(highestPeak / highest);
}

// The seed hangs on the name alone, so renaming a take changes its noise, while reordering takes
// does not.
std::uint32_t seedOf(const std::string& take)
{
    return static_cast<std::uint32_t>(std::hash<std::string>()(take));
}

void makeTakes(const Sound& sound, const fs::path& folder, Problems& problems)
{
    std::vector<Samples> takes;
    double pitch = 1;
    for (const std::string& name : sound.takes) {
        takes.push_back(play(sound.layers, sound.seconds, pitch, seedOf(name)));
        // Done before levelling, so that the loudness is measured on the samples that get written.
        smoothEnds(takes.back(), 0.001, 0.01);
        pitch *= pitchOfNextTake;
    }
    level(takes);
    for (std::size_t i = 0; i < takes.size(); ++i)
        writeWav(takes[i], folder / (sound.takes[i] + ".wav"), problems);
}

void makeLoop(const Effect& loop, const fs::path& folder, std::ostream& xml, Problems& problems)
{
    // Both front() calls rely on readLoop(), which adds the sound and its take before it reads
    // anything that can fail.
    const Sound& sound = loop.sounds.front();
    const std::string& take = sound.takes.front();
    // The ends are not smoothed here: a fade would be heard as a gap at each repetition.
    std::vector<Samples> takes = {playLoop(sound.layers, sound.seconds, seedOf(take))};
    level(takes);
    writeWav(takes.front(), folder / (take + ".wav"), problems);
    xml << "    <loopsound name=\"" << escapedForXml(loop.name) << "\" filename=\""
        << escapedForXml(take) << "\" num=\"" << voicesOfLoop << "\" volume=\"" << sound.volume
        << "\" />\n";
}

void describe(const Effect& effect, std::ostream& xml)
{
    // Without boolalpha the flag would appear as 1 or 0 instead of "true" or "false".
    xml << "    <sound name=\"" << escapedForXml(effect.name) << "\" alwaysneeded=\""
        << std::boolalpha << effect.alwaysNeeded << "\" mintimeapart=\"" << effect.secondsApart
        << "\">\n";
    for (const Sound& sound : effect.sounds)
        for (const std::string& take : sound.takes)
            xml << "        <sample filename=\"" << escapedForXml(take) << "\" volume=\""
                << sound.volume << "\" />\n";
    xml << "    </sound>\n";
}

}

void makeSounds(const fs::path& gamedata, const fs::path& data, Problems& problems)
{
    EffectReader reader(problems);
    for (const fs::path& file : sourcesIn(gamedata / "sounds", ".txt", problems))
        reader.read(file);

    const fs::path folder = data / soundsFolder;
    prepareFolder(folder, ".wav");
    std::ostringstream xml;
    xml << "<soundeffects>\n";
    for (const Effect& effect : reader.effects) {
        if (effect.isLoop) {
            makeLoop(effect, folder, xml, problems);
            continue;
        }
        // Takes of a nameless effect get their WAV files below but no entry in the XML.
        if (!effect.name.empty())
            describe(effect, xml);
        for (const Sound& sound : effect.sounds)
            makeTakes(sound, folder, problems);
    }
    xml << "</soundeffects>\n";
    writeText(folder / "soundeffects.xml", xml.str(), problems);
}

}
