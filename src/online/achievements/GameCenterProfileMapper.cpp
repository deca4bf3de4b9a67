/*
 * Keeps a map from player id to profile name in step with a small binary file. The constructor
 * fills the map through readBinary, lookups use only the map, and addPlayerID rewrites the whole
 * file after a new pair. The file holds a reserved number, the count of pairs, then id and name of
 * each pair, both as a length followed by the bytes.
 */
#include "online/achievements/GameCenterProfileMapper.h"

#include "core/files/BinaryFile.h"
#include "core/files/Pathnames.h"
#include "host/Log.h"

namespace {

constexpr char unknown[] = "none";

std::string mappingPath()
{
    return BGUI::Pathnames::instance().getPreferences() + "gctoprof.bin";
}

// BinaryFile::writeString would add a terminator, which this file doesn't have.
void writeText(BGUI::BinaryFile& file, const std::string& text)
{
    const int size = static_cast<int>(text.size());
    file.writeInt(size);
    file.writeUCharArray(reinterpret_cast<const unsigned char*>(text.data()), size);
}

}

std::string GameCenterProfileMapper::convertPlayerIDtoProfileName(const std::string& playerID) const
{
    const auto found = names.find(playerID);
    return found == names.end() ? unknown : found->second;
}

// Walks the map in ascending id order, so the first match has the lowest id.
std::string
GameCenterProfileMapper::convertProfileNameToPlayerID(const std::string& profileName) const
{
    for (const auto& [playerID, name] : names) {
        if (name == profileName)
            return playerID;
    }
    return unknown;
}

void GameCenterProfileMapper::addPlayerID(const std::string& playerID)
{
    // The size is taken before the insertion: the first player becomes "prof0", the third "prof2".
    // A known id keeps its name and causes no write. If writing fails, the new pair still counts
    // until the program ends.
    const bool isNew = names.emplace(playerID, "prof" + std::to_string(names.size())).second;
    if (isNew && !writeBinary())
        host::log(host::LogPriority::error, "online", "can't write " + mappingPath());
}

// Of a file that is cut short, the whole pairs are kept.
void GameCenterProfileMapper::readBinary()
{
    BGUI::BinaryFile file;
    if (!file.openReadFile(mappingPath()))
        return;

    file.readInt(); // reserved
    for (int left = file.readInt(); left > 0; --left) {
        const std::string playerID = file.readString();
        const std::string name = file.readString();
        // Tested after both reads, so that half a pair never enters the map.
        if (file.hasFailed())
            break;
        names[playerID] = name;
    }
    if (!file.close())
        host::log(host::LogPriority::warning, "online", "damaged: " + mappingPath());
}

bool GameCenterProfileMapper::writeBinary() const
{
    BGUI::BinaryFile file;
    if (!file.openWriteFile(mappingPath()))
        return false;

    file.writeInt(0); // reserved
    file.writeInt(static_cast<int>(names.size()));
    for (const auto& [playerID, name] : names) {
        writeText(file, playerID);
        writeText(file, name);
    }
    // No single write is checked above; the result of closing answers for them all.
    return file.close();
}
