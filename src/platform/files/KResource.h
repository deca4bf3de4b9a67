#pragma once

#include "platform/KList.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class KResourceFile;

enum KResourceResult : int {
    resourceOk = 0,
    resourceNotOpen = 1000,
    resourceBadMode = 1001,
    resourceFailed = 1002, // a seek, a tell, or a read that came short
    resourceCannotOpen = 1003,
    resourceArchiveNotAdded = 1004,
};

enum KResourceMode : int { resourceRead = 1000 };
enum KResourceWhence : int { fromStart = 0, fromCurrent = 1, fromEnd = 2 };

struct KResourceStat {
    bool isFolder = false;
    bool inArchive = false;
    std::int64_t modificationTime = 0; // seconds since 1970
    std::int64_t size = 0;
};

// Return false to end the listing.
using KResourceCallback = std::function<bool(const char* name, bool isFolder)>;

// A file to read from. A path is looked for in the mounted archives, in the order in which they were
// added and whatever the case of its letters, and then among the game's files.
class KResource : public KObjectBase {
public:
    KResource();
    ~KResource() override;

    int open(const std::string& path, KResourceMode mode); // closes an open file first
    void close();
    int seek(KResourceWhence whence, int offset);
    int tell(int& position) const;
    int read(void* buffer, std::size_t length);

    static void initialize() {}
    static void cleanup();
    static int addArchive(const std::string& path, bool quiet, const char* extra = nullptr);
    static void logOpens(bool on);

    static bool stat(const std::string& path, KResourceStat& result);
    static bool loadResource(const std::string& path, std::vector<std::uint8_t>& data);
    static void enumerateFolderInArchives(const std::string& folder,
                                          const KResourceCallback& callback);

private:
    std::unique_ptr<KResourceFile> file;
};
