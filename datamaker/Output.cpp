/*
 * Empties output folders, escapes text for XML and writes text files; a folder must be prepared
 * before anything is written to it, since matching files are deleted.
 */
#include "datamaker/Output.h"

#include "datamaker/Problems.h"

#include <fstream>

namespace datamaker {

namespace fs = std::filesystem;

void prepareFolder(const fs::path& folder, std::string_view extension)
{
    std::error_code error; // a failure is reported when the first file is written
    fs::create_directories(folder, error);
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error))
        if (extension.empty() || entry.path().extension() == extension)
            fs::remove_all(entry, error);
}

std::string escapedForXml(std::string_view text)
{
    std::string result;
    // A single pass keeps the ampersands that it adds from being escaped again.
    for (const char c : text) {
        if (c == '&')
            result += "&amp;";
        else if (c == '<')
            result += "&lt;";
        else if (c == '"')
            result += "&quot;";
        else
            result += c;
    }
    return result;
}

void writeText(const fs::path& file, std::string_view text, Problems& problems)
{
    // Flushing before the test also catches errors that appear only when buffered text reaches the
    // disk.
    if (!(std::ofstream(file) << text).flush())
        problems.add(file, notWritten);
}

}
