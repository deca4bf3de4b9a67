#pragma once

#include "platform/files/KResource.h"

#include <memory>

// An open file of an archive. The results are those of KResourceResult.
class KResourceFile : public KObjectBase {
public:
    virtual int seek(KResourceWhence whence, int offset) = 0;
    virtual int tell(int& position) = 0;
    virtual int read(void* buffer, std::size_t length) = 0; // fails when fewer bytes are left
};

// A place where resources are looked for. Paths have "/" between the folders.
class KResourceArchive : public KObjectListable {
public:
    static int addArchive(const std::string& path, bool quiet, const char* extra = nullptr)
    {
        return KResource::addArchive(path, quiet, extra);
    }

    virtual int openArchive(const std::string& path, bool quiet, const char* extra) = 0;

    // False when the callback ended the listing.
    virtual bool enumerateFolder(const std::string& folder, const KResourceCallback& callback) = 0;
    virtual bool statFile(const std::string& path, KResourceStat& result) = 0;
    virtual std::unique_ptr<KResourceFile> openFile(const std::string& path) = 0;
    virtual bool loadFile(const std::string& path, std::vector<std::uint8_t>& data) = 0;
};
