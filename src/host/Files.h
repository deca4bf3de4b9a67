#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Whole files. A relative path starts at the asset root; an absolute path must lie in the asset root
// or in the writable folder. A path that leaves both is refused like a missing file.
// These need no engine: tools and tests without a window use them too.
namespace host::files {

void setAssetRoot(const std::string& folder);
const std::string& assetRoot(); // ends in "/"

// The player's own folder exists and ends in "/". It follows the desktop's convention until one is
// set. Setting creates the folder; if that fails, it logs why, returns false and the old one stays.
bool setWritableFolder(const std::string& folder);
const std::string& writableFolder();

// Returns false if the player's folder was read-only when it was first used. The log says so then.
bool canSave();

// While the assets are protected, which is while an engine exists, nothing changes the asset root.
// A write goes to the same relative path under the writable folder, reading and listing look there
// first, and renaming and removing only apply to that copy.
void setAssetsProtected(bool on);
std::vector<std::string> overriddenAssets(); // the relative paths of such copies, sorted

// Where a file or folder is read from; nothing for a refused path.
std::optional<std::string> placeOnDisk(const std::string& path);

std::optional<std::string> tryRead(const std::string& path); // nothing if missing or unreadable
std::string read(const std::string& path);                   // empty in those cases
bool exists(const std::string& path);

// Writes beside the old file, flushes, renames. If that fails, the old file stays whole. True only when
// all of it is on disk, except while a BackgroundWrite exists.
[[nodiscard]] bool writeAtomic(const std::string& path, std::string_view bytes);

// For files that belong together. While one exists, each written file waits beside the old one, until
// commit() puts all of them in place. Without it, the old files stay. Within another JointWrite, the
// files wait for the outer commit().
class JointWrite {
public:
    JointWrite();
    ~JointWrite();
    JointWrite(const JointWrite&) = delete;
    JointWrite& operator=(const JointWrite&) = delete;

    [[nodiscard]] bool commit();
};

// While one exists, writeAtomic hands the file to a thread and returns true at once, because the disk can take
// longer than a frame of play. A failure is only logged. Whoever then uses one of the player's files waits until all
// are written.
class BackgroundWrite {
public:
    BackgroundWrite();
    ~BackgroundWrite();
    BackgroundWrite(const BackgroundWrite&) = delete;
    BackgroundWrite& operator=(const BackgroundWrite&) = delete;
};

bool rename(const std::string& from, const std::string& to);
bool remove(const std::string& path);

// Saves a file from being overwritten, as PATH.bad, or PATH.2.bad and so on if that holds something
// else. A file that can't be copied is moved there. Returns the new path, or nothing on failure.
std::optional<std::string> keepCopy(const std::string& path);

std::vector<std::string> list(const std::string& folder); // file names, sorted
bool holdsAssets(
    const std::string& folder); // whether the asset root has any file below this folder

// Claims the writable folder for this process. The system releases the claim if the process dies.
class FolderLock {
public:
    FolderLock();
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    bool isHeldByAnother() const { return heldByAnother; }

private:
    int handle = -1;
    bool heldByAnother = false;
};

}
