#pragma once

#include <string>
#include <string_view>
#include <vector>

// Whole files. A relative path starts at the asset root; an absolute path must lie in the asset root
// or in the writable folder. A path that leaves both is refused like a missing file.
// These need no engine: tools and tests without a window use them too.
namespace host::files {

void setAssetRoot(const std::string& folder);
const std::string& assetRoot(); // ends in "/"

// Makes the folder; false when that fails, and the old one stays.
bool setWritableFolder(const std::string& folder);
const std::string&
writableFolder(); // exists and ends in "/"; by the desktop's convention until set

std::string read(const std::string& path); // missing and empty look alike
bool exists(const std::string& path);

// Writes beside the old file, flushes, renames. True only when all of it is on disk; the old file
// stays whole otherwise.
[[nodiscard]] bool writeAtomic(const std::string& path, std::string_view bytes);
bool rename(const std::string& from, const std::string& to);
bool remove(const std::string& path);

std::vector<std::string> list(const std::string& folder); // file names, sorted

}
