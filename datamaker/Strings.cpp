/*
 * Converts each language's text file into a spreadsheet-like XML table with one row per key. The
 * rows of the main file come first, then those of its appended parts, and one set of keys spans
 * them all, so that a repetition is found across these files too.
 */
#include "datamaker/Lines.h"
#include "datamaker/Makers.h"
#include "datamaker/Output.h"
#include "datamaker/Problems.h"

#include <fstream>
#include <set>
#include <sstream>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

constexpr const char* stringsFolder = "game/editabledirect/strings";

std::string cell(const std::string& text)
{
    return "<Cell><Data>" + escapedForXml(text) + "</Data></Cell>";
}

// Each line of the source is a key, blanks and the text.
std::string readRows(const fs::path& source, std::set<std::string>& keys, Problems& problems)
{
    std::ifstream lines(source);
    std::string table;
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string key, text;
        // Skips blank lines, from which no key can be read, and comment lines.
        if (!(words >> key) || key.front() == '#')
            continue;

        // Drops the blanks behind the key but keeps those inside the text. With nothing left to
        // read, `text` stays empty.
        std::getline(words >> std::ws, text);
        if (text.empty())
            problems.add(source, "\"" + key + "\" has no text: write one behind it");
        // The row is added even after a problem, so one run can report all the faulty lines.
        if (!keys.insert(key).second)
            problems.add(source, "\"" + key + "\" stands there twice: delete one");
        table += "<Row>" + cell(key) + cell(text) + "</Row>\n";
    }
    return table;
}

void makeLanguage(const fs::path& source, const fs::path& target, Problems& problems)
{
    std::set<std::string> keys;
    std::string table = "<Workbook><Worksheet><Table>\n" + readRows(source, keys, problems);
    for (const fs::path& part : partsOf(source))
        table += readRows(part, keys, problems);
    writeText(target, table + "</Table></Worksheet></Workbook>\n", problems);
}

}

void makeStrings(const fs::path& gamedata, const fs::path& data, Problems& problems)
{
    const fs::path folder = data / stringsFolder;
    prepareFolder(folder);
    for (const fs::path& language : sourcesIn(gamedata / "strings", ".txt", problems))
        makeLanguage(language, folder / (language.stem().string() + "_strings.xml"), problems);
}

}
