#pragma once

#include <optional>
#include <string_view>
#include <vector>

namespace datamaker {

// Notes are numbered in semitones; c4, middle C, is 60.
double frequencyOf(int note);
std::optional<int> readNote(std::string_view name); // such as "c4", "f#5" or "bb3"

// A chord and the scale that suits it.
class Chord {
public:
    static std::optional<Chord> read(std::string_view name); // such as "F", "Gm7" or "Bb"

    // Returns the note of a step of the scale. Step 1 is the lowest root that is not below `lowest`.
    int step(int number, int lowest) const;
    // Returns the chord's notes, moved into the octave that begins at `lowest`.
    std::vector<int> notes(int lowest) const;

private:
    struct Kind;
    static const Kind kinds[];

    Chord(int root, const Kind& kind) : root(root), kind(&kind) {}

    int root; // 0 to 11, from C
    const Kind* kind;
};

}
