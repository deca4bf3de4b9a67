#include "host/Files.h"

#include "host/Log.h"

#include <SDL.h>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <future>
#include <set>
#include <system_error>
#include <utility>

namespace host::files {

namespace {

namespace fs = std::filesystem;

// Both are absolute, without "." and "..", and end in "/".
std::string assets;
std::string writable;
bool isReadOnly = false;

bool areAssetsProtected = false;

int jointWrites = 0;                 // how many exist, one within the other
std::set<std::string> waitingPlaces; // whose new files are written, but not in place yet

bool isInBackground = false;       // true while a BackgroundWrite exists
std::future<void> backgroundWrite; // the last one

std::string folderPath(const std::string& folder)
{
    std::error_code error;
    std::string path = fs::absolute(folder, error).lexically_normal().string();
    if (!path.ends_with('/'))
        path += '/';
    return path;
}

std::string takeSdlPath(char* path)
{
    const std::string text = path ? path : "";
    SDL_free(path);
    return text;
}

// Without a folder of its own the game still runs, and saves to the one for temporary files.
std::string temporaryFolder(const std::string& reason)
{
    std::string pattern = "/tmp/morvimarine-XXXXXX";
    log(LogPriority::error, "files",
        "there is no folder for user data, so nothing will be kept: " + reason);
    return mkdtemp(pattern.data()) ? pattern : "/tmp";
}

// By the desktops' convention, a folder that isn't absolute counts as not given.
void dropRelativeFolder(const char* variable)
{
    const char* const folder = std::getenv(variable);
    if (folder && *folder != '/')
        ::unsetenv(variable);
}

std::string reasonFor(const std::string& folder)
{
    return folder + ": " + std::generic_category().message(errno);
}

// The desktop's folder for the game. A read-only one is used too, since it may hold progress.
std::string defaultWritableFolder()
{
    dropRelativeFolder("XDG_DATA_HOME");
    dropRelativeFolder("HOME");
    const std::string folder = takeSdlPath(SDL_GetPrefPath("", "morvimarine"));
    if (folder.empty())
        return temporaryFolder(SDL_GetError());
    if (::access(folder.c_str(), X_OK) != 0)
        return temporaryFolder(reasonFor(folder));
    isReadOnly = ::access(folder.c_str(), W_OK) != 0;
    if (isReadOnly)
        log(LogPriority::error, "files", "nothing can be saved: " + reasonFor(folder));
    return folder;
}

// Returns the path on disk, or nothing for a path outside both roots.
std::optional<std::string> locate(const std::string& path)
{
    const bool isAbsolute = path.starts_with('/');
    const std::string place =
        fs::path(isAbsolute ? path : assetRoot() + path).lexically_normal().string();

    // The player's files, which alone have absolute paths, come after what is still being written. Play reads
    // assets meanwhile.
    if (isAbsolute && !isInBackground && backgroundWrite.valid())
        backgroundWrite.get();

    if (path.find('\0') == std::string::npos &&
        (place.starts_with(assetRoot()) || (isAbsolute && place.starts_with(writableFolder()))))
        return place;

    log(LogPriority::warning, "files", "refused, outside the game's folders: " + path);
    return std::nullopt;
}

// The player's own copy of a place in the protected assets; any other place stays as it is.
std::string ownPlace(const std::string& place)
{
    if (!areAssetsProtected || !place.starts_with(assetRoot()))
        return place;

    // Where one root lies inside the other, the inner one counts.
    if (place.starts_with(writableFolder()) && writableFolder().size() >= assetRoot().size())
        return place;
    return writableFolder() + place.substr(assetRoot().size());
}

std::optional<std::string> locateForWriting(const std::string& path)
{
    const auto place = locate(path);
    return place ? std::optional(ownPlace(*place)) : std::nullopt;
}

// Calls `visit` with the path of each file that the directory iterator finds.
template <class Iterator, class Visit>
void forEachFile(const fs::path& folder, Visit visit)
{
    std::error_code error;
    for (Iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        std::error_code unreadable;
        if (entry->is_regular_file(unreadable))
            visit(entry->path());
    }
}

bool writeAll(int file, std::string_view bytes)
{
    while (!bytes.empty()) {
        const ssize_t written = ::write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR)
            continue;
        if (written <= 0)
            return false;
        bytes.remove_prefix(std::size_t(written));
    }
    return true;
}

// Flushes the file before it gets its name. A file system may store the name long before bytes that nobody has
// flushed, and a power cut in between would leave the file empty.
bool writeNewFile(const std::string& place, std::string_view bytes)
{
    const int file = ::open(place.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
    if (file < 0)
        return false;
    const bool isWhole = writeAll(file, bytes) && ::fsync(file) == 0;
    return ::close(file) == 0 && isWhole;
}

// A rename is durable only after its folder has been flushed.
void flushFolder(const fs::path& folder)
{
    const int handle = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0)
        return;
    ::fsync(handle);
    ::close(handle);
}

std::string newFileFor(const std::string& place)
{
    return place + ".new";
}

bool giveUp(const std::string& place)
{
    log(LogPriority::error, "files",
        "could not write " + place + ": " + std::generic_category().message(errno));
    ::unlink(newFileFor(place).c_str());
    return false;
}

// Nothing slow happens between the renames, so that hardly anything can come between them.
bool putInPlace(const std::set<std::string>& places)
{
    bool isDone = true;
    for (const std::string& place : places)
        isDone &= ::rename(newFileFor(place).c_str(), place.c_str()) == 0 || giveUp(place);
    for (const std::string& place : places)
        flushFolder(fs::path(place).parent_path());
    return isDone;
}

bool writeInPlace(const std::string& place, std::string_view bytes)
{
    return writeNewFile(newFileFor(place), bytes) ? putInPlace({place}) : giveUp(place);
}

// Starts a thread, which first waits for the one before it.
void writeInBackground(const std::string& place, std::string_view bytes)
{
    backgroundWrite = std::async(std::launch::async, [place, bytes = std::string(bytes),
                                                      before = std::move(backgroundWrite)] {
        if (before.valid())
            before.wait();
        writeInPlace(place, bytes);
    });
}

}

void setAssetRoot(const std::string& folder)
{
    assets = folderPath(folder);
}

const std::string& assetRoot()
{
    if (assets.empty())
        assets = folderPath(takeSdlPath(SDL_GetBasePath()) + "data");
    return assets;
}

bool setWritableFolder(const std::string& folder)
{
    if (folder.empty())
        return false;
    const std::string path = folderPath(folder);
    std::error_code error;
    fs::create_directories(path, error);
    if (::access(path.c_str(), W_OK | X_OK) != 0) {
        if (!error)
            error.assign(errno, std::generic_category());
        log(LogPriority::error, "files",
            "can't write to the folder " + path + ": " + error.message());
        return false;
    }

    writable = path;
    isReadOnly = false;
    return true;
}

const std::string& writableFolder()
{
    if (writable.empty())
        writable = folderPath(defaultWritableFolder());
    return writable;
}

bool canSave()
{
    return !isReadOnly;
}

void setAssetsProtected(bool on)
{
    areAssetsProtected = on;
}

// Files directly in the writable folder are settings and progress, so only sub-folders count.
std::vector<std::string> overriddenAssets()
{
    std::set<std::string> paths;
    std::error_code error;
    for (fs::directory_iterator entry(assetRoot(), error), end; !error && entry != end;
         entry.increment(error)) {
        const std::string own = ownPlace(entry->path());
        if (own == entry->path())
            continue;
        forEachFile<fs::recursive_directory_iterator>(own, [&](const fs::path& file) {
            paths.insert(file.lexically_relative(writableFolder()));
        });
    }
    return {paths.begin(), paths.end()};
}

std::optional<std::string> placeOnDisk(const std::string& path)
{
    const auto place = locate(path);
    if (!place)
        return std::nullopt;

    std::error_code error;
    const std::string own = ownPlace(*place);
    return fs::exists(own, error) ? own : *place;
}

std::optional<std::string> tryRead(const std::string& path)
{
    const auto place = placeOnDisk(path);
    std::error_code error;
    if (!place || !fs::is_regular_file(*place, error))
        return std::nullopt;
    const auto size = fs::file_size(*place, error);
    if (error)
        return std::nullopt;

    std::ifstream file(*place, std::ios::binary);
    std::string bytes(size, '\0');
    file.read(bytes.data(), std::streamsize(bytes.size()));
    return file ? std::optional(std::move(bytes)) : std::nullopt;
}

std::string read(const std::string& path)
{
    return tryRead(path).value_or("");
}

bool exists(const std::string& path)
{
    const auto place = placeOnDisk(path);
    std::error_code error;
    return place && fs::is_regular_file(*place, error);
}

bool writeAtomic(const std::string& path, std::string_view bytes)
{
    const auto asked = locate(path);
    if (!asked)
        return false;

    const std::string place = ownPlace(*asked);
    std::error_code error;
    if (place != *asked)
        fs::create_directories(fs::path(place).parent_path(), error);

    if (isInBackground) {
        writeInBackground(place, bytes);
        return true;
    }
    if (jointWrites == 0)
        return writeInPlace(place, bytes);
    if (!writeNewFile(newFileFor(place), bytes))
        return giveUp(place);
    waitingPlaces.insert(place);
    return true;
}

JointWrite::JointWrite()
{
    ++jointWrites;
}

JointWrite::~JointWrite()
{
    if (--jointWrites > 0)
        return;
    for (const std::string& place : std::exchange(waitingPlaces, {}))
        ::unlink(newFileFor(place).c_str());
}

bool JointWrite::commit()
{
    return jointWrites > 1 || putInPlace(std::exchange(waitingPlaces, {}));
}

BackgroundWrite::BackgroundWrite()
{
    isInBackground = true;
}

BackgroundWrite::~BackgroundWrite()
{
    isInBackground = false;
}

bool rename(const std::string& from, const std::string& to)
{
    const auto source = locateForWriting(from);
    const auto target = locateForWriting(to);
    return source && target && ::rename(source->c_str(), target->c_str()) == 0;
}

bool remove(const std::string& path)
{
    const auto place = locateForWriting(path);
    return place && ::unlink(place->c_str()) == 0;
}

std::optional<std::string> keepCopy(const std::string& path)
{
    const std::optional<std::string> bytes = tryRead(path);
    std::string copy = path + ".bad";
    for (int number = 2; exists(copy); ++number) {
        if (bytes && tryRead(copy) == bytes)
            return copy;
        copy = path + "." + std::to_string(number) + ".bad";
    }
    if ((bytes && writeAtomic(copy, *bytes)) || rename(path, copy))
        return copy;
    return std::nullopt;
}

std::vector<std::string> list(const std::string& folder)
{
    const auto place = locate(folder.empty() ? "./" : folder + "/");
    if (!place)
        return {};

    std::set<std::string> names;
    const auto add = [&](const fs::path& file) { names.insert(file.filename()); };
    forEachFile<fs::directory_iterator>(*place, add);
    forEachFile<fs::directory_iterator>(ownPlace(*place), add);
    return {names.begin(), names.end()};
}

bool holdsAssets(const std::string& folder)
{
    bool isFound = false;
    forEachFile<fs::recursive_directory_iterator>(assetRoot() + folder,
                                                  [&](const fs::path&) { isFound = true; });
    return isFound;
}

// The folder itself is locked, which needs no lock file and works in a read-only folder. On a file
// system without locks the game runs unprotected.
FolderLock::FolderLock()
    : handle(::open(writableFolder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)),
      heldByAnother(::flock(handle, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
{}

FolderLock::~FolderLock()
{
    if (handle >= 0)
        ::close(handle);
}

}
