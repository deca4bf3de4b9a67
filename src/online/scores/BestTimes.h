#pragma once

#include "online/scores/ScoreReplies.h"

// Brings the active profile's best times into line with the score server. Nothing is saved here.

// Replaces the stored limits, applies them, and sets the times that the server names to gold times.
void applyLimits(const ScoreReplies::Limits& reply);

// Returns the times of won levels that the server lacks, or that are better than the server's.
ScoreUpload collectBetterTimes(const ScoreReplies::ProfileScores& server);
