/*
 * Exchanges best times between the active profile and the score server's replies. One direction
 * writes the server's limits and gold times into the progress records; the other looks up the
 * player's own time for each board in a reply and gathers the rows to upload. Both work on the
 * records of `LevelProgress`, where times are in milliseconds.
 */
#include "online/scores/BestTimes.h"

#include "profile/LevelDefinitions.h"
#include "profile/LevelProgress.h"

namespace {

using Entry = ScoreReplies::ProfileScores::Entry;

// Returns the player's own time for the board, if the level is won and the time is known.
std::optional<ScoreRow> ownTime(const BoardName& board)
{
    // The level's key is rebuilt from words inside the board's type: "two" means two players,
    // otherwise one, and "deadly" sets the deadly flag.
    const auto typeHas = [&](const char* word) {
        return board.levelType.find(word) != std::string::npos;
    };
    const LevelProgressItem* record = LevelProgress::instance().getLevelProgressItem(
        difficultyToInt(board.difficulty.value_or("")),
        {board.levelName, typeHas("two") ? 2 : 1, typeHas("deadly")});
    if (!record || !record->completed || record->bestTime >= LevelProgressItem::noTime)
        return std::nullopt;
    return ScoreRow{board, record->gameVersion, record->bestTime};
}

std::optional<ScoreUpload::Rows> collect(const std::optional<std::vector<Entry>>& section,
                                         bool mustBeBetter)
{
    // An absent section stays absent in the upload, which differs from a section that is present
    // but yields no rows.
    if (!section)
        return std::nullopt;

    ScoreUpload::Rows rows;
    for (const Entry& entry : *section) {
        const std::optional<ScoreRow> own = ownTime(entry.board);
        // For an update the server's score must be known and slower: 60500 against 61000 is sent,
        // an equal time is not. For an insert any known time of a won level will do.
        if (own && (!mustBeBetter || (entry.score && own->score < *entry.score)))
            rows.push_back(*own);
    }
    return rows;
}

}

void applyLimits(const ScoreReplies::Limits& reply)
{
    HighScoreLimits& limits = HighScoreLimits::instance();
    // The reply replaces the old list even if it is empty. The new limits have to be in place
    // before the limiter runs.
    limits.resetLimits();
    for (const HighScoreLimit& limit : reply.limits)
        limits.addLimit(limit);
    limits.doneFetching();
    limits.runLimiter();

    // This comes after the limiter, so a gold time stands even where a limit is slower. It
    // replaces the best time whether that was better or worse; a gold time of 45 seconds is stored
    // as 45000.
    for (const auto& [level, difficulty] : reply.setToGoldTime) {
        LevelProgressItem* record =
            LevelProgress::instance().getLevelProgressItem(difficulty, level);
        const LevelDefinition* definition = LevelDefinitions::instance().getLevelDefinition(level);
        if (record && definition)
            record->bestTime = definition->getGoldTime(difficulty) * 1000;
    }
}

ScoreUpload collectBetterTimes(const ScoreReplies::ProfileScores& server)
{
    return {.update = collect(server.withScore, true),
            .insert = collect(server.withoutScore, false)};
}
