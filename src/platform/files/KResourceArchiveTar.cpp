/*
 * Reads a tar archive into memory once and answers lookups from an index of its entries.
 * openArchive loads the bytes and readEntries walks the header blocks, noting for each file or
 * folder its name and where its data lies. Lookups then scan that index in archive order and hand
 * out views or copies of the bytes. Open files share ownership of the bytes, so they stay readable
 * after the archive object is gone.
 */
#include "platform/files/KResourceArchiveTar.h"

#include "host/Files.h"
#include "platform/KTSL.h"

#include <strings.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace {

constexpr std::size_t blockSize = 512;

// One header block.
struct Header {
    std::string_view block;

    bool isEmpty() const { return block.find_first_not_of('\0') == std::string_view::npos; }

    std::string text(std::size_t offset, std::size_t length) const // up to a zero byte
    {
        const std::string_view field = block.substr(offset, length);
        return std::string(field.substr(0, field.find('\0')));
    }

    std::int64_t number(std::size_t offset) const // octal
    {
        // strtoll stops at the first character that is no octal digit, so "00000001750" gives 1000
        // and a field without digits gives 0.
        return std::strtoll(text(offset, 12).c_str(), nullptr, 8);
    }

    std::string name() const { return text(0, 99); }
    std::int64_t size() const { return number(124); }
    std::int64_t modificationTime() const { return number(136); }
    // The type byte: zero or '0' marks a file and '5' a folder. Entries of other types are left
    // out of the index.
    bool isFile() const { return block[156] == '\0' || block[156] == '0'; }
    bool isFolder() const { return block[156] == '5'; }

    std::string fullName() const
    {
        // The length of 6 makes the zero byte part of the comparison. GNU tar has a space there
        // instead, so its headers don't match and their bytes at 345 are not taken for a prefix. A
        // prefix "Data/Maps" and a name "a.bin" give "Data/Maps/a.bin".
        const std::string prefix =
            block.substr(257, 6) == std::string_view("ustar\0", 6) ? text(345, 155) : std::string();
        return prefix.empty() ? name() : prefix + "/" + name();
    }
};

// Any position may be sought. Reading past the entry's end fails, and reading before its start
// gives zeros.
class KResourceFileTar : public KResourceFile {
public:
    KResourceFileTar(std::shared_ptr<const std::string> archive, std::string_view data)
        : archive(std::move(archive)),
          data(data)
    {}

    int seek(KResourceWhence whence, int offset) override
    {
        const std::int64_t origins[] = {0, position, std::ssize(data)};
        position = origins[whence] + offset;
        return resourceOk;
    }

    int tell(int& result) override
    {
        result = static_cast<int>(position);
        return resourceOk;
    }

    int read(void* buffer, std::size_t length) override
    {
        const std::size_t before = position < 0 ? std::min<std::size_t>(-position, length) : 0;
        // A position past the end is clamped to the end, so nothing is copied and no pointer
        // leaves the data.
        const std::size_t start = std::clamp<std::int64_t>(position, 0, std::ssize(data));
        const std::size_t count = std::min(length - before, data.size() - start);
        std::memset(buffer, 0, before);
        std::memcpy(static_cast<char*>(buffer) + before, data.data() + start, count);

        // Moves by the full length even when fewer bytes were left: with 10 bytes, position 8 and
        // length 4, two bytes are copied, the position becomes 12 and the read fails.
        position += static_cast<std::int64_t>(length);
        return count == length ? resourceOk : resourceFailed;
    }

private:
    std::shared_ptr<const std::string> archive; // what `data` looks into
    std::string_view data;
    std::int64_t position = 0;
};

}

int KResourceArchiveTar::openArchive(const std::string& path, bool, const char*)
{
    // Cleared first, because the entries hold offsets into the bytes. After a failed load there
    // are no entries, so no lookup reaches the null pointer.
    entries.clear();
    bytes.reset();
    std::optional<std::string> content = host::files::tryRead(path);
    if (!content)
        return resourceCannotOpen;

    bytes = std::make_shared<const std::string>(std::move(*content));
    readEntries(path);
    KTSL::logMessage("Resource: added archive '%s' with %d %s", path.c_str(),
                     static_cast<int>(entries.size()), entries.size() == 1 ? "entry" : "entries");
    return resourceOk;
}

// Two empty blocks end the archive. A long name comes as the data of a header of its own, before the
// entry that it belongs to.
void KResourceArchiveTar::readEntries(const std::string& path)
{
    const std::string_view archive = *bytes;
    std::string longName;
    bool wasEmpty = false;

    // A last piece shorter than a block is ignored.
    for (std::size_t offset = 0; offset + blockSize <= archive.size();) {
        const Header header{archive.substr(offset, blockSize)};
        const bool isEmpty = header.isEmpty();
        if (isEmpty && wasEmpty)
            return;
        // A single empty block is stepped over: its size reads as 0 and it adds no entry.
        wasEmpty = isEmpty;

        const std::size_t dataOffset = offset + blockSize;
        const std::int64_t size = header.size();
        // The loop condition keeps dataOffset within the archive, so the subtraction can't wrap.
        // Passing this check is what lets openFile and loadFile use an entry's offset and size
        // unchecked.
        if (size < 0 || static_cast<std::size_t>(size) > archive.size() - dataOffset) {
            KTSL::logMessage("Resource: archive '%s' seems to be invalid, WARNING", path.c_str());
            return;
        }

        if (header.name() == "././@LongLink") {
            longName = archive.substr(dataOffset, size);
            // The name ends at its first zero byte; without one, find gives npos and min keeps the
            // whole text.
            longName.resize(std::min(longName.find('\0'), longName.size()));
        } else {
            const bool isFolder = header.isFolder();
            if (!isEmpty && (isFolder || header.isFile()))
                entries.push_back({longName.empty() ? header.fullName() : longName,
                                   isFolder ? 0 : dataOffset,
                                   isFolder ? 0 : static_cast<std::size_t>(size),
                                   header.modificationTime(), isFolder});
            // Cleared even after a skipped entry, so that a long name can't pass to a later one.
            longName.clear();
        }

        // Data is padded to whole blocks: a size of 700 moves on by 1024, a size of 0 by nothing.
        offset = dataOffset + (size + blockSize - 1) / blockSize * blockSize;
    }
}

bool KResourceArchiveTar::enumerateFolder(const std::string& folder,
                                          const KResourceCallback& callback)
{
    // An empty folder means the top of the archive, where names have no leading slash to check
    // for.
    const bool endsInSlash = folder.empty() || folder.ends_with('/');

    for (const KTarEntry& entry : entries) {
        if (strncasecmp(entry.entryName.c_str(), folder.c_str(), folder.size()) != 0)
            continue;

        std::string_view name = std::string_view(entry.entryName).substr(folder.size());
        if (!endsInSlash && !name.starts_with('/'))
            continue; // another folder whose name has the same beginning

        const std::size_t start = std::min(name.find_first_not_of('/'), name.size());
        // With folder "Data", "Data/a.txt" leaves "a.txt", and "Data/Sub/b.txt" leaves
        // "Sub/b.txt", which is deeper and not reported. Only the front of the view is cut, so
        // name.data() still ends at the string's own zero byte, as the callback needs.
        name.remove_prefix(start);
        const std::size_t slash = name.find('/');
        const bool isInFolder =
            slash == std::string_view::npos || (slash + 1 == name.size() && start == 0);
        if (!name.empty() && isInFolder && !callback(name.data(), entry.isFolder))
            return false;
    }
    return true;
}

const KResourceArchiveTar::KTarEntry* KResourceArchiveTar::findEntry(const std::string& path,
                                                                     bool foldersToo) const
{
    // When a name occurs twice, the entry that comes first in the archive wins.
    const auto found = std::ranges::find_if(entries, [&](const KTarEntry& entry) {
        return (foldersToo || !entry.isFolder) &&
               strcasecmp(entry.entryName.c_str(), path.c_str()) == 0;
    });
    return found == entries.end() ? nullptr : &*found;
}

bool KResourceArchiveTar::statFile(const std::string& path, KResourceStat& result)
{
    const KTarEntry* entry = findEntry(path, true);
    if (!entry)
        return false;

    result = {entry->isFolder, true, entry->modificationTime,
              static_cast<std::int64_t>(entry->dataSize)};
    return true;
}

std::unique_ptr<KResourceFile> KResourceArchiveTar::openFile(const std::string& path)
{
    const KTarEntry* entry = findEntry(path, false);
    if (!entry)
        return nullptr;

    const auto data = std::string_view(*bytes).substr(entry->dataOffset, entry->dataSize);
    // Passing the shared pointer along keeps the view valid for as long as the file is open.
    return std::make_unique<KResourceFileTar>(bytes, data);
}

bool KResourceArchiveTar::loadFile(const std::string& path, std::vector<std::uint8_t>& data)
{
    const KTarEntry* entry = findEntry(path, false);
    if (!entry)
        return false;

    const auto begin = bytes->begin() + static_cast<std::ptrdiff_t>(entry->dataOffset);
    data.assign(begin, begin + static_cast<std::ptrdiff_t>(entry->dataSize));
    return true;
}
