#pragma once

#include "online/scores/HighScoreLimits.h"
#include "online/scores/ScoreRequests.h"

#include <optional>
#include <string>
#include <vector>

// Reads the score server's replies. Nothing here changes the game, so a bad reply has no effect.
// Replies of one word, such as "valid" and "success", are compared where they are expected.
namespace ScoreReplies {

template <class Value>
struct Parsed {
    bool hasMarker = false;     // the text that tells this kind of reply is there
    std::optional<Value> value; // empty without the marker, and if the rest is malformed
};

struct Limits {
    struct GoldTime {
        LevelKey level;
        int difficulty = 0;
    };

    std::vector<HighScoreLimit> limits;
    std::vector<GoldTime> setToGoldTime;
};

struct ProfileScores {
    struct Entry {
        BoardName board;
        std::optional<int> score; // milliseconds
    };

    std::optional<std::vector<Entry>> withScore;
    std::optional<std::vector<Entry>> withoutScore;
};

struct Place {
    std::string name;
    int score = 0; // milliseconds
};

std::optional<int> readProfileID(const std::string& reply);
Parsed<int> readRank(const std::string& reply); // 0 for a player without a place
Parsed<Limits> readLimits(const std::string& reply);
Parsed<ProfileScores> readProfileScores(const std::string& reply);
Parsed<std::vector<Place>> readLevelScores(const std::string& reply);

}
