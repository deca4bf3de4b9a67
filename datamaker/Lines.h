#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace datamaker {

class Problems;

// What a folder holds, in the order of names; nothing when there is no such folder.
std::vector<std::filesystem::path> entriesOf(const std::filesystem::path& folder);

// The files of a folder that have this extension, in the order of their names. None is a problem.
std::vector<std::filesystem::path> sourcesIn(const std::filesystem::path& folder,
                                             std::string_view extension, Problems& problems);

// The files that belong to the source NAME.EXT: those of that extension in the folder NAME beside it.
std::vector<std::filesystem::path> partsOf(const std::filesystem::path& source);

std::string contentOf(const std::filesystem::path& file); // empty for a missing file

// A line of a source that a person writes, as words.
struct Line {
    std::string place; // file and number, for problems
    std::vector<std::string> words;
};

// The lines that say something, without remarks: a word that begins with # and what follows it.
std::vector<Line> readLines(const std::filesystem::path& file, Problems& problems);

// The problem with a line that no reader understands.
constexpr const char* notUnderstood =
    "cannot be read: gamedata/README.md tells what may stand here";

constexpr const char* nameTaken = "has a name that stands there already: choose another";

std::optional<double> toNumber(std::string_view word);

// Goes through the words of a line. Behind the last one there are only empty ones.
class Words {
public:
    explicit Words(const Line& line) : word(line.words.begin()), end(line.words.end()) {}

    bool atEnd() const { return word == end; }
    std::string_view peek() const { return atEnd() ? std::string_view() : *word; }
    std::string_view next() { return atEnd() ? std::string_view() : *word++; }
    bool readNumber(double& number); // these stay where they are when it is something else
    bool take(std::string_view expected);

private:
    std::vector<std::string>::const_iterator word, end;
};

}
