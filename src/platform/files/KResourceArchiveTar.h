#pragma once

#include "platform/files/KResourceArchive.h"

#include <string_view>

// A tar archive, kept in memory while it is mounted. Names are compared without regard to case. A
// damaged archive offers the entries that come before the damage.
class KResourceArchiveTar : public KResourceArchive {
public:
    int openArchive(const std::string& path, bool quiet, const char* extra) override;
    bool enumerateFolder(const std::string& folder, const KResourceCallback& callback) override;
    bool statFile(const std::string& path, KResourceStat& result) override;
    std::unique_ptr<KResourceFile> openFile(const std::string& path) override;
    bool loadFile(const std::string& path, std::vector<std::uint8_t>& data) override;

private:
    struct KTarEntry {
        std::string entryName;
        std::size_t dataOffset;
        std::size_t dataSize;
        std::int64_t modificationTime;
        bool isFolder;
    };

    void readEntries(const std::string& path);
    const KTarEntry* findEntry(const std::string& path, bool foldersToo) const;

    std::shared_ptr<const std::string> bytes; // shared with the files that are open
    std::vector<KTarEntry> entries;           // in the archive's order
};
