#pragma once

#include <string>
#include <string_view>
#include <vector>

// Whole files. A relative path starts at the asset root; an absolute path must lie in the asset root
// or in the writable folder. A path that leaves both is refused like a missing file.
// These need no engine: tools and tests without a window use them too.
namespace host::files {

bool setAssetRoot(const std::string& folder); // false when there is no such folder
const std::string& assetRoot();               // ends in "/"

// The player's own folder exists and ends in "/". It follows the desktop's convention until one is
// set; setting makes the folder, and where that fails the answer is false and the old one stays.
bool setWritableFolder(const std::string& folder);
const std::string& writableFolder();

std::string read(const std::string& path); // missing and empty look alike
bool exists(const std::string& path);

// Writes beside the old file, flushes, renames. True only when all of it is on disk; the old file
// stays whole otherwise.
[[nodiscard]] bool writeAtomic(const std::string& path, std::string_view bytes);
bool rename(const std::string& from, const std::string& to);
bool remove(const std::string& path);

std::vector<std::string> list(const std::string& folder); // file names, sorted

}
