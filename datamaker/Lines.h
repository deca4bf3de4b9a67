#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace datamaker {

class Problems;

// Returns a folder's entries, sorted by name; empty if the folder does not exist.
std::vector<std::filesystem::path> entriesOf(const std::filesystem::path& folder);

// Returns a folder's files with this extension, sorted by name. Reports a problem if there is none.
std::vector<std::filesystem::path> sourcesIn(const std::filesystem::path& folder,
                                             std::string_view extension, Problems& problems);

// Returns the files that are added to the source NAME.EXT: those with the same extension in the
// folder NAME beside it.
std::vector<std::filesystem::path> partsOf(const std::filesystem::path& source);

// Returns an empty text for a missing file.
std::string contentOf(const std::filesystem::path& file);

// One line of a source file, split into words.
struct Line {
    std::string place; // file name and line number, for error messages
    std::vector<std::string> words;
    std::string remark; // the word that begins its comment, or empty
};

// Reads the non-empty lines of a file. A word that begins with # starts a comment, of which only that
// word is kept.
std::vector<Line> readLines(const std::filesystem::path& file, Problems& problems);

constexpr const char* nameTaken = "has a name that stands there already: choose another";

// Describes the files in gamedata/levels.
constexpr std::string_view levelsGuide = "gamedata/levels/README.md";

std::optional<double> toNumber(std::string_view word);

// Reads the words of a line in turn. After the last word it returns empty words.
class Words {
public:
    explicit Words(const Line& line)
        : word(line.words.begin()),
          end(line.words.end()),
          remark(line.remark)
    {}

    bool atEnd() const { return word == end; }
    std::string_view peek();
    std::string_view next();
    bool readNumber(double& number); // these consume nothing if the word does not match
    bool take(std::string_view expected);

    // Says why words that can be read are wrong all the same, for the error message. Returns false.
    bool refuse(std::string_view why);

    // Returns the error message for a malformed line. It gives the reason or quotes the word that was
    // looked at last, and names the guide that describes the file.
    std::string notUnderstood(std::string_view guide = "gamedata/README.md") const;

private:
    std::vector<std::string>::const_iterator word, end;
    std::string_view lookedAt;
    std::string_view remark;
    std::string reason;
};

}
