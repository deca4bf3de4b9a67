#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace datamaker {

class Problems;

// One player of the band.
struct Part {
    std::string name;
    std::string instrument;
    int lowest = 0; // the note from which the octave of its chords and steps begins
    double loudness = 1;
    double side = 0; // stereo position, from -1 (left) to 1 (right)
};

struct Note {
    std::size_t part; // index
    int pitch;        // counted in half tones, or `stroke`
    double begin;     // seconds
    double seconds;
    double loudness;

    static constexpr int stroke = -1; // a drum beat, which has no note
};

// A song, ready to be played.
struct Score {
    std::vector<Part> parts;
    std::vector<Note> notes;
    double seconds = 0;
};

// Reads a score as gamedata/README.md describes it.
Score readScore(const std::filesystem::path& file, Problems& problems);

}
