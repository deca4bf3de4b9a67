#pragma once

#include "core/Singleton.h"

#include <map>
#include <string>

// Gives each player of a game centre a profile name, and keeps the pairs in the player's folder.
class GameCenterProfileMapper : public BGUI::Singleton<GameCenterProfileMapper> {
public:
    // Both return "none" for what is unknown. Of several players of one name, the lowest id counts.
    std::string convertPlayerIDtoProfileName(const std::string& playerID) const;
    std::string convertProfileNameToPlayerID(const std::string& profileName) const;

    bool playerIDExists(const std::string& playerID) const { return names.contains(playerID); }
    void addPlayerID(const std::string& playerID); // names a new player and saves the file

private:
    friend class BGUI::Singleton<GameCenterProfileMapper>;
    GameCenterProfileMapper() { readBinary(); }
    ~GameCenterProfileMapper() = default;

    void readBinary();
    [[nodiscard]] bool writeBinary() const;

    std::map<std::string, std::string> names; // by player id
};
