/*
 * Serves resources from the game's files on disk. Opening a file reads it whole into memory, and
 * the returned object then works on that copy alone, so seeking and reading never go back to the
 * disk.
 */
#include "platform/files/KResourceArchiveDirect.h"

#include "host/Files.h"

#include <sys/stat.h>

#include <algorithm>
#include <cstring>

namespace {

class KResourceFileDirect : public KResourceFile {
public:
    explicit KResourceFileDirect(std::string bytes) : bytes(std::move(bytes)) {}

    int seek(KResourceWhence whence, int offset) override
    {
        // Indexed by whence, so the order must follow KResourceWhence: start, current, end.
        const std::int64_t origins[] = {0, position, std::ssize(bytes)};
        const std::int64_t target = origins[whence] + offset;
        // A target before the start fails and leaves the position alone, while one past the end is
        // accepted.
        if (target < 0)
            return resourceFailed;
        position = target;
        return resourceOk;
    }

    int tell(int& result) override
    {
        result = static_cast<int>(position);
        return resourceOk;
    }

    int read(void* buffer, std::size_t length) override
    {
        // Clamping keeps the subtraction below from wrapping when the position is past the end.
        // With 10 bytes, position 8 and length 4, two bytes are copied, the position becomes 10
        // and the read fails.
        const std::size_t start = std::min<std::size_t>(position, bytes.size());
        const std::size_t count = std::min(length, bytes.size() - start);
        std::memcpy(buffer, bytes.data() + start, count);
        position += static_cast<std::int64_t>(count);
        return count == length ? resourceOk : resourceFailed;
    }

private:
    std::string bytes;
    std::int64_t position = 0;
};

}

bool KResourceArchiveDirect::statFile(const std::string& path, KResourceStat& result)
{
    const auto place = host::files::placeOnDisk(path);
    struct stat info;
    if (!place || ::stat(place->c_str(), &info) != 0)
        return false;

    result = {S_ISDIR(info.st_mode), false, info.st_mtime, info.st_size};
    return true;
}

std::unique_ptr<KResourceFile> KResourceArchiveDirect::openFile(const std::string& path)
{
    std::optional<std::string> bytes = host::files::tryRead(path);
    return bytes ? std::make_unique<KResourceFileDirect>(std::move(*bytes)) : nullptr;
}

bool KResourceArchiveDirect::loadFile(const std::string& path, std::vector<std::uint8_t>& data)
{
    const std::optional<std::string> bytes = host::files::tryRead(path);
    if (!bytes)
        return false;

    data.assign(bytes->begin(), bytes->end());
    return true;
}
