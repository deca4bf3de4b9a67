/*
 * Turns the names of notes and chords into semitone numbers, and these into frequencies. Both
 * readers take the letter and its accidental off the front of the name first, and then interpret
 * what is left as an octave or as a kind of chord.
 */
#include "datamaker/Harmony.h"

#include "datamaker/Lines.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace datamaker {

namespace {

constexpr int octave = 12;

// Removes the note's letter and its # or b from the front of the name, and returns their pitch.
std::optional<int> takeLetter(std::string_view& name, char firstLetter)
{
    constexpr int halfTones[] = {9, 11, 0, 2, 4, 5, 7}; // a to g
    if (name.empty() || name[0] < firstLetter || name[0] > firstLetter + 6)
        return {};

    // The result can leave 0 to 11: "cb" gives -1 and "b#" gives 12. firstAbove copes with both.
    int note = halfTones[name[0] - firstLetter];
    name.remove_prefix(1);
    if (!name.empty() && (name[0] == '#' || name[0] == 'b')) {
        note += name[0] == '#' ? 1 : -1;
        name.remove_prefix(1);
    }
    return note;
}

int firstAbove(int lowest, int note)
{
    // The lowest note of this pitch that is not below `lowest`. In C++ the remainder of a negative
    // number is negative, so an octave is added: for lowest 60 and note 10, -50 % 12 = -2 becomes
    // 10, which gives 70.
    return lowest + ((note - lowest) % octave + octave) % octave;
}

}

double frequencyOf(int note)
{
    constexpr int a4 = 69;
    return 440 * std::exp2((note - a4) / 12.0);
}

std::optional<int> readNote(std::string_view name)
{
    const std::optional<int> letter = takeLetter(name, 'a');
    if (!letter || name.size() != 1 || name[0] < '0' || name[0] > '8')
        return {};
    // "bb3" is 10 + 12 * 4 = 58.
    return *letter + octave * (name[0] - '0' + 1);
}

struct Chord::Kind {
    std::string_view name;
    // Semitones above the root for steps 1 to 7. `steps` holds the numbers of those that sound in
    // the chord.
    int scale[7];
    std::vector<int> steps;
};

const Chord::Kind Chord::kinds[] = {
    {"", {0, 2, 4, 5, 7, 9, 11}, {1, 3, 5}},        {"6", {0, 2, 4, 5, 7, 9, 11}, {1, 3, 5, 6}},
    {"maj7", {0, 2, 4, 5, 7, 9, 11}, {1, 3, 5, 7}}, {"7", {0, 2, 4, 5, 7, 9, 10}, {1, 3, 5, 7}},
    {"m", {0, 2, 3, 5, 7, 9, 10}, {1, 3, 5}},       {"m7", {0, 2, 3, 5, 7, 9, 10}, {1, 3, 5, 7}},
    {"sus", {0, 2, 4, 5, 7, 9, 10}, {1, 4, 5}},
};

std::optional<Chord> Chord::read(std::string_view name)
{
    const std::optional<int> root = takeLetter(name, 'A');
    // Must follow takeLetter, which has shortened the name: of "Gm7" only "m7" is left to look up.
    const auto kind = std::ranges::find(kinds, name, &Kind::name);
    if (!root || kind == std::end(kinds))
        return {};
    return Chord(*root, *kind);
}

int Chord::step(int number, int lowest) const
{
    // `number` must be at least 1. Steps above 7 continue in the next octave: step 9 of F from 60
    // is 65 + 12 + 2 = 79.
    const int index = number - 1;
    return firstAbove(lowest, root) + octave * (index / 7) + kind->scale[index % 7];
}

std::vector<int> Chord::notes(int lowest) const
{
    std::vector<int> notes;
    for (const int number : kind->steps)
        notes.push_back(firstAbove(lowest, step(number, lowest)));
    return notes;
}

}
