/*
 * Lists the source files of a folder and reads text files as lines of words. readLines makes a
 * Line from each line that has words, with its place for messages; a caller wraps it in Words,
 * takes words and numbers in turn, and asks notUnderstood for the message when something does not
 * fit. Words keeps iterators and views into the Line, which must therefore outlive it unchanged.
 */
#include "datamaker/Lines.h"

#include "datamaker/Problems.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <sstream>

namespace datamaker {

std::vector<std::filesystem::path> entriesOf(const std::filesystem::path& folder)
{
    // With an error code, a folder that cannot be opened gives an iterator at its end instead of
    // an exception.
    std::error_code missing;
    std::vector<std::filesystem::path> entries;
    for (const auto& entry : std::filesystem::directory_iterator(folder, missing))
        entries.push_back(entry.path());

    // A directory is listed in no fixed order.
    std::ranges::sort(entries);
    return entries;
}

std::vector<std::filesystem::path> sourcesIn(const std::filesystem::path& folder,
                                             std::string_view extension, Problems& problems)
{
    std::vector<std::filesystem::path> sources = entriesOf(folder);
    std::erase_if(sources, [&](const auto& file) { return file.extension() != extension; });
    if (sources.empty())
        problems.add(folder, "holds no sources: bring the folder back");
    return sources;
}

std::vector<std::filesystem::path> partsOf(const std::filesystem::path& source)
{
    std::vector<std::filesystem::path> parts = entriesOf(source.parent_path() / source.stem());
    std::erase_if(parts, [&](const auto& file) { return file.extension() != source.extension(); });
    return parts;
}

std::string contentOf(const std::filesystem::path& file)
{
    std::ostringstream content;
    content << std::ifstream(file, std::ios::binary).rdbuf();
    return content.str();
}

std::vector<Line> readLines(const std::filesystem::path& file, Problems& problems)
{
    std::ifstream in(file);
    if (!in)
        problems.add(file, "is missing: bring it back");

    std::vector<Line> lines;
    std::string text;
    // Lines that are skipped count too, so the number matches the file.
    for (int number = 1; std::getline(in, text); ++number) {
        std::istringstream content(text);
        Line line{file.string() + ":" + std::to_string(number), {}, {}};
        // A line "wall 3 #old x" gives the words wall and 3 and the remark #old, and x is not
        // read. A # inside a word, as in a#b, begins nothing.
        for (std::string word; line.remark.empty() && content >> word;)
            if (word[0] == '#')
                line.remark = word;
            else
                line.words.push_back(word);
        if (!line.words.empty())
            lines.push_back(std::move(line));
    }
    return lines;
}

std::optional<double> toNumber(std::string_view word)
{
    double number = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    // The whole word must be a number: 1.5 is read, while 1.5x stops early and an empty word is an
    // error.
    if (error != std::errc() || end != word.data() + word.size())
        return {};
    return number;
}

std::string_view Words::peek()
{
    // Remembers the answer, since notUnderstood quotes it; an empty one means that the line ended
    // too soon.
    return lookedAt = atEnd() ? std::string_view() : *word;
}

std::string_view Words::next()
{
    const std::string_view read = peek();
    if (!atEnd())
        ++word;
    return read;
}

bool Words::readNumber(double& number)
{
    const std::optional<double> read = toNumber(peek());
    if (read) {
        number = *read;
        next();
    }
    return read.has_value();
}

bool Words::take(std::string_view expected)
{
    // The end matches nothing, not even an empty expected word.
    const bool isNext = !atEnd() && peek() == expected;
    if (isNext)
        next();
    return isNext;
}

bool Words::refuse(std::string_view why)
{
    reason = why;
    return false;
}

std::string Words::notUnderstood(std::string_view guide) const
{
    std::string fault = "cannot be read at \"" + std::string(lookedAt) + '"';
    if (!reason.empty())
        fault = reason;
    else if (lookedAt.empty() && remark.empty())
        fault = "cannot be read, because something is missing at its end";
    else if (lookedAt.empty()) // a colour may have been written as #rrggbb
        fault = "cannot be read, because something is missing before \"" + std::string(remark) +
                "\", which begins a remark";
    return fault + ": " + std::string(guide) + " tells what may stand here";
}

}
