/*
 * Synthesizes each score in the music folder into a stereo Ogg file. makeMusic reads the
 * instruments, empties the folder of old songs and starts one task for each score; all tasks read
 * the same instruments, which must not change meanwhile. makeSong checks the score, mixes its
 * notes into a left and a right side, adds echoes, evens out the loudness and writes the file.
 * Each task fills its own list of problems, and these are joined at the end in the order of the
 * files.
 */
#include "datamaker/Core.h"
#include "datamaker/Harmony.h"
#include "datamaker/LayerReader.h"
#include "datamaker/Lines.h"
#include "datamaker/Makers.h"
#include "datamaker/Output.h"
#include "datamaker/Problems.h"
#include "datamaker/Reverb.h"
#include "datamaker/Score.h"
#include "datamaker/SoundWriter.h"

#include <algorithm>
#include <cmath>
#include <future>
#include <map>
#include <numbers>
#include <tuple>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

constexpr double roomLoudness = 0.16;
constexpr double songLoudness = 0.105; // the song's average level; full scale is 1

struct Instrument {
    double release = 0.1; // seconds that a note goes on after its end
    std::vector<Layer> layers;
};

using Instruments = std::map<std::string, Instrument, std::less<>>;

// Each instrument is a line "instrument NAME release SECONDS" and its layers.
Instruments readInstruments(const fs::path& file, Problems& problems)
{
    Instruments instruments;
    // Points into the map, whose entries do not move when others are added. It is null until the
    // first instrument line, so a layer before that is not understood.
    Instrument* instrument = nullptr;
    for (const Line& line : readLines(file, problems)) {
        Words words(line);
        bool understood = true;
        if (words.take("instrument")) {
            const auto [place, isNew] = instruments.try_emplace(std::string(words.next()));
            // For a repeated name, place is the entry that exists already, and the layers that
            // follow are added to it.
            if (!isNew)
                problems.add(line.place, nameTaken);
            instrument = &place->second;
            understood = words.next() == "release" && words.readNumber(instrument->release);
        } else {
            understood = instrument && readLayer(words, instrument->layers);
        }
        if (!understood)
            problems.add(line.place, words.notUnderstood());
    }
    return instruments;
}

// Synthesizes single notes and caches them, since a song repeats most of its notes.
class Band {
public:
    // The result stays valid as long as the band, since map entries do not move. Loudness is no
    // part of the key: notes are synthesized at 1 and scaled when they are mixed.
    const Samples& play(const Instrument& instrument, const Note& note)
    {
        // Notes of 0.5001 and 0.5004 seconds both count as 500 milliseconds and share their
        // samples.
        const auto milliseconds = std::lround(note.seconds * 1000);
        Samples& samples = played[{&instrument, note.pitch, milliseconds}];
        if (samples.empty()) {
            const double frequency = note.pitch == Note::stroke ? 1 : frequencyOf(note.pitch);
            // Uses the rounded length, so the samples do not depend on which note of the same key
            // came first.
            const double seconds = double(milliseconds) / 1000 + instrument.release;
            samples = datamaker::play(instrument.layers, seconds, frequency, 1);
            smoothEnds(samples, 0, instrument.release);
        }
        return samples;
    }

private:
    std::map<std::tuple<const Instrument*, int, long>, Samples> played;
};

// Sound that runs past the end of the song wraps round to its beginning.
void addAround(Samples& song, const Samples& note, std::size_t begin, double loudness)
{
    const auto factor = static_cast<float>(loudness);
    // In a song of 100 samples, a note of 4 that begins at 98 fills 98, 99, 0 and 1. The song must
    // not be empty, because its size is the divisor.
    for (std::size_t i = 0, place = begin % song.size(); i < note.size(); ++i) {
        song[place] += factor * note[i];
        if (++place == song.size())
            place = 0;
    }
}

void playNotes(const Score& score, const Instruments& instruments, Samples& left, Samples& right)
{
    Band band; // ends here, because its notes take almost as much memory as the song
    for (const Note& note : score.notes) {
        const Part& part = score.parts[note.part];
        // find cannot fail here, because makeSong has checked the instrument of every part.
        const Samples& samples = band.play(instruments.find(part.instrument)->second, note);
        const auto begin = static_cast<std::size_t>(note.begin * sampleRate);
        const double loudness = part.loudness * note.loudness;
        // Side -1 gives the angle 0 and sounds only on the left, 1 only on the right, and 0 gives
        // both sides about 0.707. The squares add up to 1, so a part keeps its power wherever it
        // stands.
        const double angle = (part.side + 1) * std::numbers::pi / 4;
        addAround(left, samples, begin, loudness * std::cos(angle));
        addAround(right, samples, begin, loudness * std::sin(angle));
    }
}

// Normalizes a song's loudness. Peaks are limited softly instead of being clipped.
void master(Samples& left, Samples& right)
{
    double power = 0;
    for (std::size_t i = 0; i < left.size(); ++i)
        power += left[i] * left[i] + right[i] * right[i];
    // A silent song has no level to adjust, and the factor would divide by zero.
    if (power == 0)
        return;

    // Brings the root mean square of both sides together to songLoudness: a song at 0.21 gets the
    // factor 0.5. One common factor keeps the balance between the sides.
    const auto factor =
        static_cast<float>(songLoudness / std::sqrt(power / (2.0 * double(left.size()))));

    // tanh hardly changes quiet samples, 0.1 becoming 0.0997, but bends a peak of 2 down to 0.964.
    for (Samples* side : {&left, &right})
        for (float& sample : *side)
            sample = std::tanh(sample * factor);
}

Problems makeSong(const fs::path& file, const Instruments& instruments, const fs::path& folder)
{
    const Core core;
    Problems problems;
    const Score score = readScore(file, problems);
    for (const Part& part : score.parts)
        if (!instruments.contains(part.instrument))
            problems.add(file, "there is no instrument \"" + part.instrument +
                                   "\": mend the name in its part, or add it to instruments.txt");
    if (!problems.none())
        return problems;

    const auto length = static_cast<std::size_t>(std::lround(score.seconds * sampleRate));
    Samples left(length), right(length);
    playNotes(score, instruments, left, right);
    // The echoes come before master, so that they count towards the level and are limited too.
    addEchoes(left, right, roomLoudness);
    master(left, right);
    writeOgg(left, right, folder / file.stem().concat(".ogg"), problems);
    return problems;
}

}

void makeMusic(const fs::path& gamedata, const fs::path& data, Problems& problems)
{
    const fs::path source = gamedata / "music";
    const Instruments instruments = readInstruments(source / "instruments.txt", problems);
    const fs::path folder = data / soundsFolder;
    // Must be done before the first task starts, or it could delete a finished song.
    prepareFolder(folder, ".ogg");

    std::vector<std::future<Problems>> songs;
    // The tasks hold references to instruments and folder, which live until the loop below has
    // waited for all of them.
    for (const fs::path& file : sourcesIn(source, ".score", problems))
        songs.push_back(std::async(std::launch::async, makeSong, file, std::cref(instruments),
                                   std::cref(folder)));
    for (std::future<Problems>& song : songs)
        problems.add(song.get());
}

}
