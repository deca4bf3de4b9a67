#include "datamaker/Score.h"

#include "datamaker/Harmony.h"
#include "datamaker/Lines.h"
#include "datamaker/Problems.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <sstream>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

constexpr const char* harmony = "harmony";      // the line that names the chords
constexpr double secondsBetweenStrings = 0.011; // a chord is strummed, not struck at once

using Bar = std::vector<std::string>;

// What one part plays in a section. If it is shorter than the section, it is repeated.
struct Staff {
    std::string place; // file name and line number, for error messages
    std::vector<Bar> bars;
};

using Section = std::map<std::string, Staff>; // by the part's name

// A score as it is written.
class Sheet {
public:
    Sheet(const fs::path& file, Problems& problems) : problems(problems), models{file}
    {
        read(file);
    }

    double tempo = 100; // beats a minute
    double swing = 0.5; // the share of a beat's time that its first half gets
    double beatsInBar = 4;
    double transpose = 0; // half tones
    std::vector<std::string> order;
    std::vector<Part> parts;
    std::map<std::string, Section> sections;

private:
    void read(const fs::path& file)
    {
        Section* section = nullptr;
        std::set<const Staff*> own; // those that were not inherited through `like`
        for (const Line& line : readLines(file, problems)) {
            Words words(line);
            const std::string_view word = words.next();
            bool understood = true;

            if (line.words.size() > 1 && line.words[1] == "|" && section) {
                Staff& staff = (*section)[line.words[0]];
                if (own.insert(&staff).second)
                    staff = {line.place, {}};
                understood = readBars(words, staff.bars);
            } else if (word == "section") {
                section = &sections[std::string(words.next())];
            } else if (word == "like") {
                const fs::path other = file.parent_path() / (std::string(words.next()) + ".score");
                understood = models.insert(other).second; // refuses a cycle of `like` lines
                if (understood)
                    read(other);
            } else if (word == "part") {
                understood = readPart(words);
            } else if (word == "play") {
                order.assign(line.words.begin() + 1, line.words.end());
            } else {
                understood = readSetting(word, words);
            }
            if (!understood)
                problems.add(line.place, words.notUnderstood());
        }
    }

    // Each bar begins with "|". Another "|" after the last bar is allowed.
    static bool readBars(Words& words, std::vector<Bar>& bars)
    {
        while (!words.atEnd()) {
            const std::string word(words.next());
            if (word != "|")
                bars.back().push_back(word);
            else if (!words.atEnd())
                bars.emplace_back();
        }
        return !bars.empty() && std::ranges::none_of(bars, &Bar::empty);
    }

    // part NAME INSTRUMENT LOWEST LOUDNESS SIDE
    bool readPart(Words& words)
    {
        Part part{std::string(words.next()), std::string(words.next())};
        const std::optional<int> lowest = readNote(words.next());
        part.lowest = lowest.value_or(0);
        const bool complete =
            lowest && words.readNumber(part.loudness) && words.readNumber(part.side);

        const auto known = std::ranges::find(parts, part.name, &Part::name);
        if (known == parts.end())
            parts.push_back(part);
        else
            *known = part;
        return complete;
    }

    bool readSetting(std::string_view name, Words& words)
    {
        if (name == "tempo")
            return words.readNumber(tempo) && tempo > 0;
        if (name == "swing")
            return words.readNumber(swing);
        if (name == "beats")
            return words.readNumber(beatsInBar) && beatsInBar > 0;
        return name == "transpose" && words.readNumber(transpose);
    }

    Problems& problems;
    std::set<fs::path> models;
};

// Turns the sheet's sections into notes, one after the other.
class Performance {
public:
    Performance(const Sheet& sheet, const fs::path& file, Problems& problems)
        : sheet(sheet),
          problems(problems),
          held(sheet.parts.size())
    {
        score.parts = sheet.parts;
        for (const std::string& name : sheet.order) {
            const auto section = sheet.sections.find(name);
            if (section != sheet.sections.end() && section->second.contains(harmony))
                perform(section->second);
            else
                problems.add(file, "has no section \"" + name + "\" with harmony: add it");
        }
        score.seconds = secondsAt(beat);
        if (score.notes.empty() && problems.none())
            problems.add(file, "has no notes: \"play\" tells which sections are heard");
    }

    Score score;

private:
    void perform(const Section& section)
    {
        const std::vector<Bar>& chords = section.at(harmony).bars;
        for (const auto& [name, staff] : section) {
            if (name == harmony)
                continue;

            const auto part = std::ranges::find(score.parts, name, &Part::name);
            if (part == score.parts.end()) {
                problems.add(staff.place, "\"" + name + "\" is no part of the band: add it");
                continue;
            }
            const auto index = static_cast<std::size_t>(part - score.parts.begin());
            for (std::size_t i = 0; i < chords.size(); ++i)
                performBar(staff, staff.bars[i % staff.bars.size()], chords[i], index,
                           beat + double(i) * sheet.beatsInBar);
        }
        beat += double(chords.size()) * sheet.beatsInBar;
    }

    // The words of a bar share its time equally, and so do its chords.
    void performBar(const Staff& staff, const Bar& bar, const Bar& chords, std::size_t part,
                    double begin)
    {
        const double beats = sheet.beatsInBar / double(bar.size());
        for (std::size_t i = 0; i < bar.size(); ++i) {
            const double from = begin + double(i) * beats;
            const double until = secondsAt(from + beats);

            if (bar[i] != "-") {
                held[part].clear();
                double moment = secondsAt(from);
                for (const int pitch : pitchesOf(bar[i], chords[i * chords.size() / bar.size()],
                                                 sheet.parts[part].lowest, staff.place)) {
                    held[part].push_back(score.notes.size());
                    score.notes.push_back({part, pitch, moment, 0, accentAt(from - begin)});
                    moment += secondsBetweenStrings;
                }
            }
            for (const std::size_t note : held[part])
                score.notes[note].seconds = until - score.notes[note].begin;
        }
    }

    // A word is notes joined by +. A number is a step of the chord's scale, "x" the whole chord, "o" a
    // drum's stroke, and "." a rest.
    std::vector<int> pitchesOf(const std::string& word, const std::string& chordName, int lowest,
                               const std::string& place)
    {
        const std::optional<Chord> chord = Chord::read(chordName);
        if (!chord)
            problems.add(place, "\"" + chordName + "\" is no chord: correct the harmony");
        if (!chord || word == ".")
            return {};
        if (word == "o")
            return {Note::stroke};

        std::vector<int> pitches;
        std::istringstream names(word);
        for (std::string name; std::getline(names, name, '+');) {
            const std::optional<double> step = toNumber(name);
            const std::optional<int> note = readNote(name);
            if (name == "x")
                pitches = chord->notes(lowest);
            else if (step && *step >= 1)
                pitches.push_back(chord->step(int(*step), lowest));
            else if (note)
                pitches.push_back(*note);
            else
                problems.add(place, "\"" + name + "\" is no note: correct it");
        }
        for (int& pitch : pitches)
            pitch += int(sheet.transpose);
        return pitches;
    }

    // The first beat of a bar is the loudest, and what falls between the beats is light.
    static double accentAt(double beatOfBar)
    {
        const double part = beatOfBar - std::floor(beatOfBar);
        return beatOfBar == 0 ? 1 : part == 0 ? 0.9 : part == 0.5 ? 0.8 : 0.7;
    }

    double secondsAt(double beats) const
    {
        const double whole = std::floor(beats);
        const double part = beats - whole;
        const double swung =
            part < 0.5 ? 2 * part * sheet.swing : 1 - 2 * (1 - part) * (1 - sheet.swing);
        return (whole + swung) * 60 / sheet.tempo;
    }

    const Sheet& sheet;
    Problems& problems;
    double beat = 0;                            // where the next section begins
    std::vector<std::vector<std::size_t>> held; // the notes of each part that "-" makes longer
};

}

Score readScore(const fs::path& file, Problems& problems)
{
    const Sheet sheet(file, problems);
    return problems.none() ? Performance(sheet, file, problems).score : Score();
}

}
