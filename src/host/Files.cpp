#include "host/Files.h"

#include "host/Log.h"

#include <SDL.h>

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <optional>
#include <system_error>

namespace host::files {

namespace {

namespace fs = std::filesystem;

// Both are absolute, without "." and "..", and end in "/".
std::string assets;
std::string writable;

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

// Without a home the game still runs; what it saves is gone with the folder for temporary files.
std::string temporaryFolder()
{
    std::string pattern = "/tmp/morvimarine-XXXXXX";
    log(LogPriority::error, "files", "there is no folder for user data, so nothing will be kept");
    return mkdtemp(pattern.data()) ? pattern : "/tmp";
}

// The place on disk, or none for a path that leaves both roots.
std::optional<std::string> locate(const std::string& path)
{
    const bool isAbsolute = path.starts_with('/');
    const std::string place =
        fs::path(isAbsolute ? path : assetRoot() + path).lexically_normal().string();

    if (path.find('\0') == std::string::npos &&
        (place.starts_with(assetRoot()) || (isAbsolute && place.starts_with(writableFolder()))))
        return place;

    log(LogPriority::warning, "files", "refused, outside the game's folders: " + path);
    return std::nullopt;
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

bool writeNewFile(const std::string& place, std::string_view bytes)
{
    const int file = ::open(place.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
    if (file < 0)
        return false;
    const bool isWhole = writeAll(file, bytes) && ::fsync(file) == 0;
    return ::close(file) == 0 && isWhole;
}

// A rename is on disk only when its folder is.
void flushFolder(const fs::path& folder)
{
    const int handle = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0)
        return;
    ::fsync(handle);
    ::close(handle);
}

}

bool setAssetRoot(const std::string& folder)
{
    assets = folderPath(folder);
    std::error_code error;
    return fs::is_directory(assets, error);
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
    if (::access(path.c_str(), W_OK | X_OK) != 0 || !fs::is_directory(path, error))
        return false;

    writable = path;
    return true;
}

const std::string& writableFolder()
{
    if (writable.empty() && !setWritableFolder(takeSdlPath(SDL_GetPrefPath("", "morvimarine"))))
        writable = folderPath(temporaryFolder());
    return writable;
}

std::string read(const std::string& path)
{
    const auto place = locate(path);
    std::error_code error;
    if (!place || !fs::is_regular_file(*place, error))
        return {};
    const auto size = fs::file_size(*place, error);
    if (error)
        return {};

    std::ifstream file(*place, std::ios::binary);
    std::string bytes(size, '\0');
    file.read(bytes.data(), std::streamsize(bytes.size()));
    return file ? bytes : std::string();
}

bool exists(const std::string& path)
{
    const auto place = locate(path);
    std::error_code error;
    return place && fs::is_regular_file(*place, error);
}

bool writeAtomic(const std::string& path, std::string_view bytes)
{
    const auto place = locate(path);
    if (!place)
        return false;

    const std::string newFile = *place + ".new";
    if (!writeNewFile(newFile, bytes) || ::rename(newFile.c_str(), place->c_str()) != 0) {
        log(LogPriority::error, "files",
            "could not write " + *place + ": " + std::generic_category().message(errno));
        ::unlink(newFile.c_str());
        return false;
    }
    flushFolder(fs::path(*place).parent_path());
    return true;
}

bool rename(const std::string& from, const std::string& to)
{
    const auto source = locate(from);
    const auto target = locate(to);
    return source && target && ::rename(source->c_str(), target->c_str()) == 0;
}

bool remove(const std::string& path)
{
    const auto place = locate(path);
    return place && ::unlink(place->c_str()) == 0;
}

std::vector<std::string> list(const std::string& folder)
{
    std::vector<std::string> names;
    const auto place = locate(folder.empty() ? "./" : folder + "/");
    if (!place)
        return names;

    std::error_code error;
    for (fs::directory_iterator entry(*place, error), end; !error && entry != end;
         entry.increment(error)) {
        std::error_code unreadable;
        if (entry->is_regular_file(unreadable))
            names.push_back(entry->path().filename().string());
    }
    std::sort(names.begin(), names.end());
    return names;
}

}
