/*
 * Answers lookups straight from the game's files, holding no state of its own between calls.
 */
#pragma once

#include "platform/files/KResourceArchive.h"

// The game's files themselves, asked when no archive has the resource.
class KResourceArchiveDirect : public KResourceArchive {
public:
    int openArchive(const std::string&, bool, const char*) override { return resourceNotOpen; }
    // Lists nothing; true says that no callback ended the listing, so a caller may go on.
    bool enumerateFolder(const std::string&, const KResourceCallback&) override { return true; }
    bool statFile(const std::string& path, KResourceStat& result) override;
    std::unique_ptr<KResourceFile> openFile(const std::string& path) override;
    bool loadFile(const std::string& path, std::vector<std::uint8_t>& data) override;
};
