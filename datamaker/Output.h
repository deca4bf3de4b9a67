#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace datamaker {

class Problems;

// The error message for a data file that could not be written.
constexpr const char* notWritten =
    "cannot be written: free some disk space or check the folder's permissions";

// Creates or empties an output folder, so that no file outlives its source. Kinds that share a
// folder give the extension of their own files, and only those are removed.
void prepareFolder(const std::filesystem::path& folder, std::string_view extension = "");

// Escapes a text for the content of an element, or for an attribute's value in double quotes.
std::string escapedForXml(std::string_view text);

void writeText(const std::filesystem::path& file, std::string_view text, Problems& problems);

}
