#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace datamaker {

class Problems;

// The problem with a file of the game's data that the disk didn't take.
constexpr const char* notWritten = "cannot be written: make room or mend the folder's rights";

// An empty folder to write to: the source of what an earlier build left there may be gone. Kinds that
// share a folder name the extension of their own files, and the others stay.
void prepareFolder(const std::filesystem::path& folder, std::string_view extension = "");

// The text as the content of an element, or as an attribute's value in double quotes.
std::string escapedForXml(std::string_view text);

void writeText(const std::filesystem::path& file, std::string_view text, Problems& problems);

}
