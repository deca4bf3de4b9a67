#pragma once

#include "profile/LevelKey.h"

#include <optional>
#include <string>
#include <vector>

// What the game posts to the score server. ScoreReplies.h reads the answers.
struct ScoreRequest {
    std::string path; // below the server's address
    std::string body;

    std::string getAddress() const;
};

// One scoreboard in the server's words. Scripts give no difficulty.
struct BoardName {
    std::string levelName;
    std::string levelType;
    std::optional<std::string> difficulty;
};

// A best time on its way to the server.
struct ScoreRow {
    BoardName board;
    std::optional<int> gameVersion;
    int score = 0; // milliseconds
};

struct ScoreUpload {
    using Rows = std::vector<ScoreRow>;

    // A section that is present is sent even if it has no rows.
    std::optional<Rows> update; // the server has a worse time
    std::optional<Rows> insert; // the server has no time
    Rows looseRows;             // outside both sections; only the scripts' test upload has any
};

// All texts are escaped. Where a profile id is a text, scripts may pass anything.
namespace ScoreRequests {

std::string levelType(const LevelKey& level); // "one" or "two", with "_deadly" for that variant

ScoreRequest checkProfileName(const std::string& name, std::optional<int> profileID);
ScoreRequest createProfile(const std::string& name);
ScoreRequest renameProfile(const std::string& profileID, const std::string& newName);
ScoreRequest getLimits(const std::string& name, int profileID);
ScoreRequest getProfileScores(int profileID);
ScoreRequest setProfileScores(int profileID, const ScoreUpload& upload);
ScoreRequest getLevelRank(const std::string& profileID, const BoardName& board);
ScoreRequest getLevelScores(int startRank, int endRank, const BoardName& board);

}
