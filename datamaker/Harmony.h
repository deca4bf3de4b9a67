#pragma once

#include <optional>
#include <string_view>
#include <vector>

namespace datamaker {

// Notes are numbered in semitones; c4, middle C, is 60.
double frequencyOf(int note);
std::optional<int> readNote(std::string_view name); // such as "c4", "f#5" or "bb3"

// A chord by its name, such as "F", "Gm7" or "Bb", with the scale that suits it.
class Chord {
public:
    static std::optional<Chord> read(std::string_view name);

    // A step of the scale; 1 is the first root above `lowest`.
    int step(int number, int lowest) const;
    std::vector<int> notes(int lowest) const; // all of them, in the octave above `lowest`

private:
    struct Kind;
    static const Kind kinds[];

    Chord(int root, const Kind& kind) : root(root), kind(&kind) {}

    int root; // 0 to 11, from C
    const Kind* kind;
};

}
